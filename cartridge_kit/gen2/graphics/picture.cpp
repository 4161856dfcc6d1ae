/*
 * Draws creatures, trainers and players from sketches, encodes them as tiles and places them, most
 * of them compressed, with the tables that point to them. Tables refer to pictures by label, so
 * one picture can serve several numbers. A Gallery places the front and back of each creature and,
 * in the third edition, gathers how it moves; that is written once the last creature has been
 * added. A missing creature sketch causes a complaint, and the filler's picture takes its place.
 */
#include "cartridge_kit/creatures.h"
#include "cartridge_kit/gen2/gen2_kit.h"
#include "cartridge_kit/gen2/graphics/picture_animation.h"
#include "cartridge_kit/sketch/sketch_book.h"
#include "game/core/handheld.h"
#include "game/core/text.h"
#include "game/import/codecs/gen2_lz.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel {

namespace {

// EGG is also the length of the pointer table, which ends with the egg.
constexpr std::size_t SPECIES = 251, LETTERS = 201, EGG = 253;
constexpr std::size_t TRAINER_CLASSES = 66, THIRD_TRAINER_CLASSES = 67;
// The two sides go to the sketches as they are, while EGG_TILES is a count of tiles and is
// multiplied by TILE first.
constexpr int PERSON_SIDE = 56, BACK_SIDE = 48, EGG_TILES = 5;

Bytes tiles_of(const PixelBuffer& picture) {
    return VellTiles::encode_tiles(picture, VellTiles::TileOrder::COLUMNS);
}

/// Leaves a creature's front "picture.NAME" and its back "picture.NAME.back".
class Gallery {
public:
    explicit Gallery(Gen2Kit& kit) : kit_(kit) {}

    void add(const std::string& name, const Sketch& sketch, int tiles) {
        const PixelBuffer front = sketch.front(tiles * TILE);
        Bytes data = tiles_of(front);
        if (kit_.third()) {
            const Bytes more = animations_.add(kit_, name, sketch, front);
            // Tiles that only the moving frames use go behind the still picture and are compressed
            // with it, because the frames number them onwards from there: after 25 still tiles,
            // the first of them is 25.
            data.insert(data.end(), more.begin(), more.end());
        }
        add(name, data);
        add(name + ".back", tiles_of(sketch.back(BACK_SIDE)));
    }
    void add(const std::string& name, const Bytes& tiles) {
        kit_.place("picture." + name, lz_encode(tiles), kit_.picture_place());
    }

    // Complete only when every creature has been added.
    const PictureAnimations& animations() const { return animations_; }

private:
    Gen2Kit& kit_;
    PictureAnimations animations_;
};

/// A front and a back for each name.
KitBlock pointers_to(const std::vector<std::string>& names) {
    // Number n has its front at entry 2n - 2 and its back right behind, so the names must come in
    // order of number without gaps.
    KitBlock pointers;
    for (const std::string& name : names) {
        pointers.add_far_picture("picture." + name);
        pointers.add_far_picture("picture." + name + ".back");
    }
    return pointers;
}

void write_creatures(Gen2Kit& kit) {
    const SketchBook book(kit, "creatures.sketch.txt"), alphabet(kit, "letters.sketch.txt");
    const std::string filler = plain_creature().name, egg = "EGG";
    const Sketch *plain = book.find(filler), *shell = book.find(egg);
    // The filler stands in for every gap and the egg ends the table. Without both, no creature
    // pictures or tables are placed.
    if (!plain || !shell) {
        kit.complain("Nobody has drawn " + filler + " or the " + egg + ".");
        return;
    }
    Gallery gallery(kit);
    gallery.add(filler, *plain, plain_creature().picture_tiles);
    gallery.add(egg, *shell, EGG_TILES);

    // Gives the name whose picture the tables should use: the creature's own or, after a
    // complaint, the filler's, which is already in the gallery.
    const auto draw = [&](const SketchBook& from, const std::string& name, int tiles) {
        const Sketch* sketch = from.find(name);
        if (!sketch) {
            kit.complain("Nobody has drawn " + name + ".");
            return filler;
        }
        gallery.add(name, *sketch, tiles);
        return name;
    };
    std::vector<std::string> species(SPECIES, filler), letters;
    for (const Creature& creature : read_creatures(kit)) {
        const auto number = static_cast<std::size_t>(creature.number);
        if (number == LETTERS) {
            for (char letter = 'A'; letter <= 'Z'; ++letter) {
                letters.push_back(draw(alphabet, std::string(1, letter), creature.picture_tiles));
            }
            // This creature has a picture for each letter. Its ordinary entry, index 200, shares
            // the one for A.
            species[number - 1] = letters.front();
        } else if (number <= SPECIES) {
            species[number - 1] = draw(book, creature.name, creature.picture_tiles);
        }
    }
    if (kit.third()) {
        // Has to come before the resize below, as the movement tables take the 251 species alone
        // and get the egg separately.
        gallery.animations().write(kit, species, letters, egg);
    } else {
        kit.place("@egg_pic", lz_encode(tiles_of(shell->front(EGG_TILES * TILE))));
    }
    // The list grows from 251 to 253 names, so 252 and 253 both show the egg.
    species.resize(EGG, egg);
    kit.place("@pic_pointers", pointers_to(species));
    kit.place("@glyvane_pic_pointers", pointers_to(letters));
}

/// Who stands where among the classes: the names of their sketches.
std::vector<std::string> trainer_sketches(Gen2Kit& kit, const SketchBook& people) {
    // Class n is entry n - 1. A class that no statement mentions stays a TOURIST.
    std::vector<std::string> classes(kit.third() ? THIRD_TRAINER_CLASSES : TRAINER_CLASSES,
                                     "TOURIST");
    const std::vector<SourceLine> lines = kit.country("trainers.txt");
    for (const Statement& statement : statements_of(lines)) {
        const std::vector<std::string_view> words = words_of(statement);
        // The second word is the name and the third the number. Shorter statements count as 0 and
        // are skipped like numbers out of range. If a number comes twice, the later statement
        // wins.
        const auto number = words.size() < 3 ? 0 : number_of_text(words[2]);
        if (number < 1 || number > std::ssize(classes)) {
            continue;
        }
        const std::string name(words[1]);
        // The woman's sketch is taken only if it exists. Otherwise the plain name stays, without a
        // complaint here.
        const bool differs = words.back() == "woman" && people.find(name + ".woman");
        classes[static_cast<std::size_t>(number) - 1] = differs ? name + ".woman" : name;
    }
    return classes;
}

void write_people(Gen2Kit& kit, const SketchBook& people) {
    KitBlock pointers;
    std::set<std::string> drawn;
    for (const std::string& name : trainer_sketches(kit, people)) {
        const Sketch* sketch = people.find(name);
        if (!sketch) {
            kit.complain("Nobody has drawn " + name + ".");
            continue;
        }
        // Several classes can share a sketch, so its picture is placed at first use only, while
        // each of those classes still gets a pointer.
        if (drawn.insert(name).second) {
            kit.place("person." + name, lz_encode(tiles_of(sketch->front(PERSON_SIDE))),
                      kit.picture_place());
        }
        pointers.add_far_picture("person." + name);
    }
    kit.place("@trainer_pic_pointers", std::move(pointers));
}

} // namespace

void write_pictures(Gen2Kit& kit) {
    write_creatures(kit);
    const SketchBook people(kit, "people.sketch.txt");
    write_people(kit, people);

    const Sketch *boy = people.find("BOY"), *girl = people.find("GIRL"),
                 *either = people.find("SOMEBODY"), *dude = people.find("DUDE");
    // All four are required in every edition, though GIRL and SOMEBODY are used only in the third.
    if (!boy || !girl || !either || !dude) {
        kit.complain("The players have no pictures.");
        return;
    }
    kit.place("@player_backpic.tovan", lz_encode(tiles_of(boy->back(BACK_SIDE))));
    kit.place("@player_backpic.dude", lz_encode(tiles_of(dude->back(BACK_SIDE))));
    if (kit.third()) {
        // These three are placed as bare tiles, unlike the compressed pictures around them.
        kit.place("@player_backpic.nerra", tiles_of(girl->back(BACK_SIDE)));
        kit.place("@intro_player.pic_male", tiles_of(boy->front(PERSON_SIDE)));
        kit.place("@intro_player.pic_female", tiles_of(girl->front(PERSON_SIDE)));
    }
    // There is one shrinking pair for both BOY and GIRL in the third edition, so it is drawn from
    // SOMEBODY there.
    const Sketch& smaller = kit.third() ? *either : *boy;
    kit.place("@shrink_pics.first", lz_encode(tiles_of(smaller.shrunk(1))));
    kit.place("@shrink_pics.second", lz_encode(tiles_of(smaller.shrunk(2))));
}

} // namespace tavrel
