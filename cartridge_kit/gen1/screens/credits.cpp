/*
 * Builds the credits out of a short list of pages: a running order, the creatures, the strings
 * with their pointers, and the tiles of the last picture. Each string gets its number as it is
 * added, and the order calls it by that number. Numbers left over are filled with dots.
 */
#include "cartridge_kit/drawing.h"
#include "cartridge_kit/gen1/screens/movie_parts.h"
#include "game/core/handheld.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel::Gen1Topics {

namespace {

// Commands share the order's bytes with string numbers, which have to stay below 250; 86 strings
// leave room.
enum Command {
    THE_END = 250,
    NOTICE = 251,
    TEXT = 252,
    TEXT_FADE = 253,
    CREATURE = 254,
    CREATURE_FADE = 255
};

/// A heading and who stands below it, and who runs past.
struct Page {
    const char *heading, *name, *creature;
};
constexpr Page PAGES[] = {
    {"HILLS PUT BACK BY", "MOLEHEAP", "MOLEHEAP"},
    {"WEATHER BY POST", "RAINMAKER UNION", "BROLLYFROG"},
    {"BREAD AND PATIENCE", "BAKER MARROW", "KILNKIT"},
    {"LAMPS LIT BY", "SOMEONE TALL", "LANTERNEWT"},
    {"THE SEA, ON LOAN", "FROM FURTHER OUT", "SEAHOUND"},
    {"WOOL, MOSTLY CLEAN", "LULLAMB AND SONS", "LULLAMB"},
    {"QUESTIONS ASKED BY", "HOLLICK", "NOCTERN"},
    {"THE CAT WAS", "NO HELP AT ALL", "FIZZCAT"},
};

} // namespace

void write_credits(Gen1Kit& kit) {
    constexpr int MIDDLE = 1; // cells from where the game begins to write
    const int count = kit.third() ? 86 : 64;
    KitBlock order, creatures, pointers, strings;
    int written = 0;
    const auto add_string = [&](const std::string& text) {
        const std::string label = "credits." + std::to_string(written++);
        pointers.add_near(label);
        strings.mark(label);
        // Half the length is taken off the middle and wraps into a byte: eight letters give 1 - 4
        // = -3, stored as 253.
        strings.add((MIDDLE - static_cast<int>(text.size()) / 2) & 0xFF);
        strings.add(kit.string(text));
        return written - 1;
    };
    for (const auto& [heading, name, creature] : PAGES) {
        // Braces evaluate from left to right, so the heading of the first page is string 0 and its
        // name string 1.
        order.add({add_string(heading), add_string(name), CREATURE_FADE});
        creatures.add(kit.names.find("species", creature).value_or(0));
    }
    order.add({NOTICE, TEXT_FADE, THE_END});
    // Eight pages use 16 numbers, so 48 or 70 are filled up here.
    while (written < count) {
        add_string("...");
    }
    // The strings follow only now, as the pointers must stand together without a gap.
    pointers.add(strings);
    kit.place("@credits_order", std::move(order));
    kit.place("@credits_mons", std::move(creatures));
    kit.place("@credits_text_pointers", std::move(pointers));

    // Five large letters, each an upper and a lower tile. The third one is shown twice: ALL LIT.
    PixelBuffer end(10 * TILE, TILE);
    for (int x = 0; const char letter : std::string_view("ALLIT")) {
        PixelBuffer large(TILE, 2 * TILE);
        draw_letters(large, 1, 3, {&letter, 1}, 3, 2);
        end.blit(large, {0, 0, TILE, TILE}, x, 0);
        // The lower half goes to the right of the upper one, so letter n, counted from 0, takes
        // tiles 2n and 2n + 1.
        end.blit(large, {0, TILE, TILE, TILE}, x + TILE, 0);
        x += 2 * TILE;
    }
    kit.place("@credits_the_end", VellTiles::encode_tiles(end));
}

} // namespace tavrel::Gen1Topics
