/*
 * Writes the pictures, palettes and sizes of all creatures for the large views from front and
 * back. portraits first settles who is seen in each row and which sketch shows it; write_pictures
 * then walks through these rows and fills six tables in step, so that one row number serves them
 * all. Pictures and colours are packed under names made from what they depend on, and rows with
 * equal names share the data. If a sketch is missing, none of the six tables is placed.
 */
#include <functional>

#include "cartridge_kit/gen3/creatures/population.h"
#include "cartridge_kit/gen3/graphics/wide_graphics.h"
#include "cartridge_kit/sketch/sketch_book.h"
#include "game/core/handheld.h"

namespace tavrel {

namespace {

// Pixels along each edge of a picture's field, whatever the size of the creature in it.
constexpr int SIDE = 64;
constexpr int ROWS = 440; ///< all species, an empty row, and the letters behind the first

/// Those with several looks: one for each weather, and one that changes with the edition.
constexpr int OF_WEATHER = 385, WEATHERS = 4, CHANGING = 410;

constexpr int LETTERED = 201, SECOND_LETTER = 413;

/// Who is seen in a row of the tables.
struct Portrait {
    // Creature and sketch are borrowed from the population and the sketch books, which have to
    // outlive the rows.
    const Creature* creature;
    std::string drawn_as; ///< the name of the sketch
    const Sketch* sketch;
    int tiles;
};

std::vector<Portrait> portraits(Gen3Kit& kit, const Population& population, const SketchBook& book,
                                const SketchBook& alphabet) {
    std::vector<Portrait> rows;
    for (int row = 0; row < ROWS; ++row) {
        // Row 201 is letter 0, an A, and row 413 is letter 1, a B. The last row, 439, is letter
        // 27, which the remainder turns into B again.
        const int letter = row == LETTERED ? 0 : row - SECOND_LETTER + 1;
        const bool is_letter = letter >= 0;
        const Creature& creature = row < Population::SPECIES ? population.at(row)
                                   : is_letter               ? population.at(LETTERED)
                                                             : plain_creature();
        // The last two forms are no letters; A and B stand in for them.
        std::string drawn_as =
            is_letter ? std::string(1, static_cast<char>('A' + letter % 26)) : creature.name;
        const Sketch* sketch = (is_letter ? alphabet : book).find(drawn_as);
        if (!sketch) {
            // The row is kept with a null sketch and the loop goes on, so one run reports
            // everybody who is missing.
            kit.complain("Nobody has drawn " + creature.name + ".");
        }
        rows.push_back({&creature, std::move(drawn_as), sketch, creature.picture_tiles});
    }
    return rows;
}

/// A picture that stands on the ground in the middle of its field.
PixelBuffer placed(const PixelBuffer& picture) {
    PixelBuffer field(SIDE, SIDE);
    field.blit(picture, (SIDE - picture.width) / 2, SIDE - picture.height);
    return field;
}

int frames_of(const Gen3Kit& kit, int row, bool back) {
    // The order of the cases matters: the one with weathers has four frames even where other
    // fronts have two. The changing one has two frames on both sides, except in the FP group.
    return row == OF_WEATHER                           ? WEATHERS
           : row == CHANGING && !kit.is(Gen3Group::FP) ? 2
           : !back && kit.is(Gen3Group::THESSOL)       ? 2
                                                       : 1;
}

Bytes front_of(const Portrait& who, int frames) {
    Bytes tiles;
    for (int frame = 0; frame < frames; ++frame) {
        // In its second picture it moves as it does on the third 8-bit edition.
        const auto& moves = who.sketch->frames;
        // Odd frames show the first move if the sketch has one; otherwise the standing picture is
        // repeated, so the number of frames stays right.
        const PixelBuffer picture = frame % 2 == 0 || moves.empty()
                                        ? who.sketch->front(who.tiles * TILE)
                                        : who.sketch->front(who.tiles * TILE, moves.front());
        const Bytes more = wide_tiles(painted(placed(picture)));
        tiles.insert(tiles.end(), more.begin(), more.end());
    }
    return tiles;
}

Bytes back_of(const Portrait& who, int frames) {
    // The back does not move, so it is drawn once and copied for each frame.
    const Bytes once = wide_tiles(painted(who.sketch->back(SIDE)));
    Bytes tiles;
    for (int frame = 0; frame < frames; ++frame) {
        tiles.insert(tiles.end(), once.begin(), once.end());
    }
    return tiles;
}

/// As many palettes as it has looks in different weather.
Bytes colours_of(const Creature& creature, bool shiny, int palettes) {
    constexpr Color SKIES[] = {{1, 1, 1}, {1, 0.6F, 0.3F}, {0.3F, 0.5F, 1}, {0.8F, 0.95F, 1}};
    Bytes colours;
    for (int i = 0; i < palettes; ++i) {
        const std::size_t first = shiny ? 2 : 0;
        // The first look keeps its own colours. In the others the first colour takes 0.4 of the
        // sky and the second half of that, 0.2.
        const float share = i == 0 ? 0.0F : 0.4F;
        // Colours 0 and 1 are the normal pair, 2 and 3 the shiny one.
        const Bytes more =
            wide_colours(painted_palette(mixed(creature.colours[first], SKIES[i], share),
                                         mixed(creature.colours[first + 1], SKIES[i], share / 2)));
        colours.insert(colours.end(), more.begin(), more.end());
    }
    return colours;
}

} // namespace

void Gen3Topics::write_pictures(Gen3Kit& kit) {
    // One frame has 64 * 64 / 2 = 2048 bytes at four bits a pixel, and the tables hold this size
    // however many frames there are. Shiny tags run from 500 to 939, clear of the normal ones from
    // 0 to 439.
    constexpr int PICTURE_BYTES = SIDE * SIDE / 2, SHINY_TAG = 500;
    const SketchBook book(kit, "creatures.sketch.txt"), alphabet(kit, "letters.sketch.txt");
    const Population population(kit);
    const auto packed = [&kit](const std::string& name, const std::function<Bytes()>& make) {
        return kit.place_once("picture " + name, [&] { return KitBlock(wide_pack(make())); });
    };
    KitBlock fronts, backs, normal, shiny, front_sizes, back_sizes;
    for (int row = 0; const Portrait& who : portraits(kit, population, book, alphabet)) {
        if (!who.sketch) {
            // Leaves before the tables are placed, since a gap would shift the rows behind it.
            return;
        }
        const auto add_picture = [&](KitBlock& table, bool back) {
            const int frames = frames_of(kit, row, back);
            table.add_pointer(
                packed(who.drawn_as + (back ? " back " : " front ") + std::to_string(frames),
                       [&] { return back ? back_of(who, frames) : front_of(who, frames); }));
            table.add_words({PICTURE_BYTES, row});
        };
        const auto add_colours = [&](KitBlock& table, bool is_shiny) {
            const int palettes = row == OF_WEATHER ? WEATHERS : 1;
            table.add_pointer(
                packed(who.creature->name + (is_shiny ? " shiny " : " ") + std::to_string(palettes),
                       [&] { return colours_of(*who.creature, is_shiny, palettes); }));
            table.add_words({is_shiny ? row + SHINY_TAG : row, 0});
        };
        add_picture(fronts, false);
        add_picture(backs, true);
        add_colours(normal, false);
        add_colours(shiny, true);
        // Width and height in tiles share a byte: 5 tiles give 0x55. The back is drawn to fill the
        // field, 8 tiles each way.
        front_sizes.add({who.tiles << 4 | who.tiles, 0, 0, 0});
        back_sizes.add({0x88, 0, 0, 0});
        // Counts along with portraits, which begins at row 0 and leaves none out.
        ++row;
    }
    kit.place_table("front_pics", std::move(fronts));
    kit.place_table("back_pics", std::move(backs));
    kit.place_table("normal_palettes", std::move(normal));
    kit.place_table("shiny_palettes", std::move(shiny));
    kit.place_table("front_coords", std::move(front_sizes));
    kit.place_table("back_coords", std::move(back_sizes));
}

} // namespace tavrel
