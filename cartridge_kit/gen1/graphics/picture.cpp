/*
 * Packs the large pictures of creatures, trainers and the player. Each is drawn from a sketch at
 * the size its use asks for, cut into tiles, compressed and placed. Creatures and trainers are
 * placed in the banks that their kind demands, and a sketch that several of them share goes in
 * once. The player and a few special pictures have labels of their own in the layout and name no
 * bank.
 */
#include <set>

#include "cartridge_kit/gen1/creatures/population.h"
#include "cartridge_kit/gen1/creatures/trainer_classes.h"
#include "cartridge_kit/sketch/sketch_book.h"
#include "game/core/handheld.h"
#include "game/import/codecs/gen1_sprite_codec.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel {

namespace {

constexpr int BACK_SIDE = 32, PERSON_SIDE = 56;

// Tiles go column by column into the codec, which is told the size in tiles: a picture of 56
// pixels is passed on as 7 by 7.
Bytes packed(const PixelBuffer& picture) {
    return encode_pic(VellTiles::encode_tiles(picture, VellTiles::TileOrder::COLUMNS),
                      picture.width / TILE, picture.height / TILE);
}

/// The game draws backs twice as large and leaves out the last four pixels of each row and column.
PixelBuffer back_of(const Sketch& sketch) {
    // The drawing covers 28 of the 32 pixels from the top left corner. Doubled, these 28 give 56,
    // the side of a person's front.
    constexpr int SHOWN = BACK_SIDE - 4;
    PixelBuffer picture(BACK_SIDE, BACK_SIDE);
    picture.blit(sketch.back(SHOWN), 0, 0);
    return picture;
}

void write_creatures(Gen1Kit& kit, const SketchBook& book) {
    // Creatures may share a label. The first one with a sketch places the pictures, and later ones
    // are passed over, so that no label is placed twice.
    std::set<std::string> drawn;
    for (const Creature& creature : read_population(kit)) {
        const std::string label = picture_label(kit, creature, false);
        const Sketch* sketch = book.find(creature.name);
        if (!sketch) {
            kit.complain("Nobody has drawn " + creature.name + ".");
        } else if (drawn.insert(label).second) {
            // The bank follows from the cartridge's own number of the species and not from its
            // number in the index. Front and back must both lie there.
            const Place place =
                Place::in_bank(picture_bank(kit, Gen1Kit::index_of(creature.number)));
            kit.place(label, packed(sketch->front(creature.picture_tiles * TILE)), place);
            kit.place(picture_label(kit, creature, true), packed(back_of(*sketch)), place);
        }
    }
}

void write_people(Gen1Kit& kit, const SketchBook& people) {
    // Classes that look alike share one picture, found again by its label "person." and the name
    // of the look.
    std::set<std::string> drawn;
    for (const FirstTrainerClass& trainers : read_first_trainers(kit)) {
        const Sketch* sketch = people.find(trainers.looks);
        if (!sketch) {
            kit.complain("Nobody has drawn " + trainers.looks + ".");
        } else if (drawn.insert(trainers.looks).second) {
            kit.place("person." + trainers.looks, packed(sketch->front(PERSON_SIDE)),
                      Place::in_bank(kit.layout.trainer_pics_bank));
        }
    }
}

} // namespace

void Gen1Topics::write_pictures(Gen1Kit& kit) {
    const SketchBook creatures(kit, "creatures.sketch.txt"), people(kit, "people.sketch.txt");
    write_creatures(kit, creatures);
    write_people(kit, people);

    // For pictures outside the two lists. The last argument turns the sketch into pixels, so any
    // of the ways of drawing below can be handed over.
    const auto place = [&](const char* name, const SketchBook& book, const char* who, auto draw) {
        const Sketch* sketch = book.find(who);
        if (!sketch) {
            return kit.complain("Nobody has drawn " + std::string(who) + ".");
        }
        kit.place(name, packed(draw(*sketch)));
    };
    // The size is given in tiles: 6 makes a picture of 48 pixels, 7 one of 56.
    const auto front = [](int tiles) {
        return [tiles](const Sketch& sketch) { return sketch.front(tiles * TILE); };
    };
    // The second display cuts the player's face out of the picture: 18 lines, from the third on.
    constexpr double PLAYER = 0.8;
    const auto shrunk = [](int stage) {
        return [stage](const Sketch& sketch) { return sketch.shrunk(stage, PLAYER); };
    };
    place("@pic_player_back", people, "BOY", back_of);
    place("@pic_old_man_back", people, "DUDE", back_of);
    // The third edition has one more label for a back, filled with the same drawing as the old
    // man's.
    if (kit.third()) {
        place("@pic_prof_hollick_back", people, "DUDE", back_of);
    }
    place("@pic_player_front", people, "BOY",
          [](const Sketch& sketch) { return sketch.portrait(PLAYER); });
    place("@pic_shrink_1", people, "BOY", shrunk(1));
    place("@pic_shrink_2", people, "BOY", shrunk(2));
    // Two prints in stone, and somebody whom nobody sees clearly.
    place("@pic_fossil_domeliskar", creatures, "SHANTYCRAB", front(6));
    place("@pic_fossil_pterask", creatures, "LEVIAFIN", front(7));
    place("@pic_ghost", creatures, "GLOAMLET", front(6));
}

} // namespace tavrel
