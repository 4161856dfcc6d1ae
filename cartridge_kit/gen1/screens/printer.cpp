/*
 * Fills the kit with the pictures and texts that the third edition uses for printing: a high score
 * sheet, a portrait's labels, the printer's answers and a diploma. On the other editions
 * write_printer returns at once and places nothing. For the third it calls its helpers, which pass
 * nothing to one another, and then adds the diploma itself. The high score and the diploma both
 * take their border from edges(), but store its five tiles in a different order.
 */
#include "cartridge_kit/drawing.h"
#include "cartridge_kit/gen1/gen1_kit.h"
#include "cartridge_kit/gen2/graphics/sheet_parts.h"
#include "cartridge_kit/gen2/screens/screen_art.h"
#include "game/core/handheld.h"
#include "game/gen1/layout/pages.h"
#include "game/gen1/layout/surfing.h"
#include "game/import/codecs/vell_tiles.h"

/// What the third edition sends to the printer, and what that answers.
namespace tavrel {

namespace {

using namespace Gen1Layout;

/// The edges of a sheet: a corner, then two tiles for the level edges and two for the upright ones,
/// which take turns.
PixelBuffer edges() {
    constexpr int TILES = 5;
    PixelBuffer strip(TILES * TILE, TILE);
    strip.fill({0, 0, TILE, TILE}, 2);
    for (int tile = 1; tile < TILES; ++tile) {
        // Odd tiles have their square at the left and two lines down, even ones two pixels in and
        // at the top: tile 1 has it at 8, 2 and tile 2 at 18, 0.
        strip.fill({tile * TILE + (tile % 2 == 0 ? 2 : 0), tile % 2 == 0 ? 0 : 2, 4, 4}, 2);
        strip.fill({tile * TILE + 4, 4, 3, 3}, 1);
    }
    return strip;
}

void place_high_score(Gen1Kit& kit, const ScreenArt& art) {
    TileBook tiles(SURFING_PRINT_GFX_TILES);
    const PixelBuffer border = edges();
    // Here the four edge tiles come first and the corner is tile 4, while the strip from edges()
    // begins with the corner.
    tiles.put(0, cut(border, {TILE, 0, 4 * TILE, TILE}));
    tiles.put(4, cut(border, {0, 0, TILE, TILE}));
    const auto place_map = [&](const char* place, Size cells, const PixelBuffer& picture) {
        PixelBuffer map(cells.width * TILE, cells.height * TILE);
        map.blit(picture, 0, 0);
        kit.place(place, tiles.lay(kit, map));
    };
    place_map("@high_score_tilemap_1", HIGH_SCORE_TILEMAP_1, art.picture("BROLLYFROG", {24, 24}));
    PixelBuffer sea(HIGH_SCORE_TILEMAP_2.width * TILE, 3 * TILE, 1);
    const PixelBuffer& waves = art.tiles("waves");
    for (int x = 0; x < sea.width; x += 4 * TILE) {
        sea.blit(waves, {0, 0, 4 * TILE, TILE}, x, 0);
    }
    place_map("@high_score_tilemap_2", HIGH_SCORE_TILEMAP_2, sea);
    // Has to follow both maps, whose pictures add their tiles to the same book.
    kit.place("@high_score_gfx", tiles.bytes());
    kit.place("@high_score_beach_text", kit.string("FENMOUTH BEACH"));
    kit.place("@high_score_hi_text", kit.string("'s best"));
    kit.place("@high_score_points_text", kit.string("points"));
}

void place_portrait(Gen1Kit& kit) {
    kit.place("@portrait_ot_text", kit.string("OT/"));
    kit.place("@portrait_id_text", kit.string("ID/"));
    kit.place("@portrait_stats_text", kit.rows("ATTACK\nDEFENSE\nSPEED\nSPECIAL"));
    kit.place("@portrait_blank_text", kit.string("-"));
    for (const auto& [place, letters] :
         {std::pair("@portrait_hp_gfx", "HP"), {"@portrait_lv_gfx", "LV"}}) {
        PixelBuffer tile(TILE, TILE);
        draw_letters(tile, 0, 2, letters, 3);
        kit.place(place, VellTiles::encode_tiles(tile, VellTiles::TileOrder::ROWS, 1));
    }
}

void place_answers(Gen1Kit& kit) {
    // An answer's place is its number, so the order counts. Number 0 is empty but still gets a
    // pointer and a text.
    constexpr const char* ANSWERS[PRINTER_STRINGS] = {
        "",
        "Looking for the\nprinter...",
        "Telling it what\nto print...",
        "Printing...",
        "The printer has\nno strength left.",
        "There is no\nprinter here.",
        "The paper is\nstuck.",
        "The printer is\ntoo warm.",
        "This is no\nprinter.",
    };
    KitBlock table, texts;
    for (int number = 0; const char* answer : ANSWERS) {
        const std::string label = "printer." + std::to_string(number++);
        table.add_near(label);
        texts.mark(label);
        texts.add(kit.rows(answer));
    }
    // The texts go behind the finished pointers, so the table starts the block and can be indexed
    // by number.
    table.add(texts);
    kit.place("@printer_strings", std::move(table));
    kit.place("@printer_press_b", kit.string("Press B to stop"));
}

} // namespace

void Gen1Topics::write_printer(Gen1Kit& kit) {
    if (!kit.third()) {
        return;
    }
    const ScreenArt art(kit);
    place_high_score(kit, art);
    place_portrait(kit);
    place_answers(kit);
    constexpr int RING = 112; // beside its name
    TileBook diploma(DIPLOMA_GFX_TILES);
    diploma.put(0, edges());
    diploma.put(RING, tile_strip(kit, read_tile_sheets(kit, "first/tiles.txt"), "ring"));
    kit.place("@diploma_gfx", diploma.bytes());
    // The program knows the routine by the call behind its first instruction.
    constexpr int LD_HL = 0x21, CALL = 0xCD, RET = 0xC9;
    // LD HL takes a two-byte operand, so CALL lies at offset 3 and RET at 6. A first instruction
    // of another length would move the call.
    kit.place("@print_diploma", Bytes{LD_HL, 0, 0, CALL, 0, 0, RET});
}

} // namespace tavrel
