/*
 * Draws fonts, one creature and one tileset in code and puts them into a TestGameBuilder. Each
 * add_ function stores pixels as files named by RomCache and, apart from them, records that tell
 * their size and layout, so the two must be changed together. The small drawings at the top are
 * joined into strips, atlas sheets and animation bytes further down. sample_game runs these
 * functions on one builder, where they write under different keys, so their order is free.
 */
#include "cartridge_kit/data/sample_game.h"

#include "cartridge_kit/art/creature.h"
#include "cartridge_kit/art/letters.h"
#include "game/import/codecs/vell_tiles.h"
#include "game/import/text/gen1_text.h"
#include "game/import/text/gen2_text.h"

namespace tavrel {

namespace {

// Side of an atlas cell in pixels: 7 tiles of 8, which leaves room for the creature's 5 x 5 tiles.
constexpr int ATLAS_CELL = 56;
// Places in the tileset strip, so the water is drawn from pixel 160 on and the flower from pixel
// 24.
constexpr int WATER_TILE = 20, FLOWER_TILE = 3;

List listed(const Bytes& bytes) {
    return List(bytes.begin(), bytes.end());
}

Record byte_run(const Bytes& bytes) {
    return {{"bytes", listed(bytes)}};
}

/// The tile of a drawing of eight rows, one character a pixel: ' ', '.', 'o' and '#'.
PixelBuffer tile(const char* const (&rows)[8]) {
    // Each row must have eight characters, as all eight are read unchecked. Any character besides
    // '#', 'o' and '.' gives shade 0.
    PixelBuffer drawn(8, 8);
    for (int y = 0; y < 8; ++y) {
        for (int x = 0; x < 8; ++x) {
            const char shade = rows[y][x];
            drawn.set(x, y, shade == '#' ? 3 : shade == 'o' ? 2 : shade == '.' ? 1 : 0);
        }
    }
    return drawn;
}

PixelBuffer grass() {
    return tile({"........", "..o.....", ".o.o....", "........", "........", "......o.", ".....o.o",
                 "........"});
}

/// Waves that move on by two pixels from one picture to the next.
PixelBuffer water(int picture) {
    PixelBuffer drawn(8, 8, 2);
    for (int x = 0; x < 8; ++x) {
        // Four pictures with steps of 2 make 8, the width of the tile, so after the last one the
        // first follows without a jump. In picture 1, column 0 draws what column 2 had in picture
        // 0.
        const int along = (x + picture * 2) % 8;
        drawn.set(x, along < 4 ? 2 : 3, along < 6 ? 0 : 1);
        // The second wave runs the same course four rows lower and half a tile further on, one
        // shade darker.
        drawn.set((x + 4) % 8, along < 4 ? 6 : 7, along < 6 ? 1 : 2);
    }
    return drawn;
}

// The leaning flower has its head one row lower. Both share the last row, so the foot stands still
// while the rest sways.
PixelBuffer flower(bool leaning) {
    return leaning ? tile({"........", "...oo...", "..o##o..", "..o##o..", "...ooo..", ".o...oo.",
                           "..o.oo..", "...oo..."})
                   : tile({"...oo...", "..o##o..", "..o##o..", "...oo...", "...oo...", ".o.oo.o.",
                           "..oooo..", "...oo..."});
}

void add_sheet(TestGameBuilder& game, Record& sheets, std::string_view name,
               const PixelBuffer& strip, int first_code) {
    // The strip is a single row of tiles 8 pixels wide, and first_code belongs to the leftmost
    // one.
    sheets[name] = Record{{"width", strip.width},
                          {"height", strip.height},
                          {"tiles", strip.width / 8},
                          {"first_code", first_code},
                          {"bits", 1}};
    game.file(RomCache::tile(name), strip.pixels);
}

void add_font(TestGameBuilder& game, bool gen1) {
    const auto text = [gen1](int code) {
        return gen1 ? Gen1Text::character(code) : Gen2Text::character(code);
    };
    const auto battle_text = [](int code) {
        return Gen2Text::character(code, Gen2Text::FONT_BATTLE_EXTRA);
    };
    Record sheets;
    add_sheet(game, sheets, "font", draw_letters(128, 128, text), 128);
    // These 32 tiles have the codes 96 to 127 and end where the main font begins at 128.
    PixelBuffer extra = draw_letters(96, 32, text);
    if (gen1) {
        // The first generation has one frame, laid over the letters from code 121 on, which is
        // pixel 200 of this strip. The second has eight to choose from and so gets a sheet of its
        // own with the same first code.
        extra.blit(draw_frames(1), (121 - 96) * 8, 0);
    } else {
        add_sheet(game, sheets, "frames", draw_frames(8), 121);
        add_sheet(game, sheets, "phone_icon", draw_letter("☎"), 98);
    }
    add_sheet(game, sheets, "font_extra", extra, 96);
    // Both strips end at code 127: 30 letters from 98 on, or 32 from 96 on. The letters come from
    // the second generation's battle font in either case.
    const int battle_code = gen1 ? 98 : 96;
    add_sheet(game, sheets, "battle_font",
              draw_letters(battle_code, 128 - battle_code, battle_text), battle_code);
    // The finished record goes in as one entry, so a sheet added after this would be missing from
    // the manifest.
    game.manifest("tiles", sheets);
}

void add_creature(TestGameBuilder& game) {
    const PixelBuffer still = draw_bird("still");
    const AnimatedPicture moving = animate(still, {draw_bird("asleep"), draw_bird("calling")});
    Record atlases;
    const auto add_atlas = [&](const char* name, const PixelBuffer& picture) {
        // One row of 16 cells, 896 x 56 pixels. The picture goes into the first cell, that of
        // creature 1.
        PixelBuffer sheet(16 * ATLAS_CELL, ATLAS_CELL);
        sheet.blit(picture, 0, 0);
        atlases[name] = Record{{"width", sheet.width},
                               {"height", sheet.height},
                               {"cell", ATLAS_CELL},
                               {"columns", 16},
                               {"decoded", 1}};
        game.file(RomCache::pic(name), sheet.pixels);
    };
    add_atlas("front", still);
    add_atlas("back", still);
    add_atlas("front_anim", moving.extra_tiles);
    game.manifest("atlases", atlases);

    List frames;
    for (const Bytes& frame : moving.frames) {
        frames.push_back(byte_run(frame));
    }
    // Two calls with raised wings; idle, it nods off.
    game.section(
        RomCache::PIC_ANIMS,
        Record{{"species",
                Record{{"1", Record{{"height", 5},
                                    {"script", byte_run({254, 2, 2, 8, 0, 6, 253, 1, 255, 0})},
                                    {"idle", byte_run({1, 20, 0, 4, 255, 0})},
                                    {"frames", frames}}}}}});
    // The sides of 5 tiles here go with the height of 5 in the animation above.
    game.species(1, {{"name", "PEBBIT"},
                     {"front_tiles", List{5, 5}},
                     {"palette",
                      Record{{"normal", List{0x2F5F, 0x1D34}}, {"shiny", List{0x7F2C, 0x5583}}}}});
}

void add_tileset(TestGameBuilder& game) {
    constexpr int TILES = 224;
    PixelBuffer strip(TILES * 8, 8, 1);
    strip.blit(grass(), 0, 0);
    strip.blit(flower(false), FLOWER_TILE * 8, 0);
    strip.blit(water(0), WATER_TILE * 8, 0);
    game.file(RomCache::world_tile(1), strip.pixels);

    Bytes flowing;
    // The four pictures lie one behind the other, 16 bytes each, in the order in which the waves
    // move.
    for (int i = 0; i < 4; ++i) {
        const Bytes bytes = VellTiles::encode_tiles(water(i));
        flowing.insert(flowing.end(), bytes.begin(), bytes.end());
    }
    // Room for four tiles of 16 bytes. The upright flower fills the second and the leaning one the
    // fourth; the first and third stay zero. The last copy ends exactly at byte 64, so an encoded
    // tile may not be longer.
    Bytes swaying(64);
    std::ranges::copy(VellTiles::encode_tiles(flower(false)), swaying.begin() + 16);
    std::ranges::copy(VellTiles::encode_tiles(flower(true)), swaying.begin() + 48);
    game.section(RomCache::WORLD_ANIMATION_ASSETS,
                 Record{{"water", listed(flowing)}, {"flower", listed(swaying)}});

    // A command that is tied to no tile carries -1.
    const auto command = [](const char* operation, int on_tile = -1) {
        return Record{{"operation", operation}, {"tile", on_tile}};
    };
    game.section(RomCache::WORLD_TILESETS,
                 List{Record{{"number", 1},
                             {"tile_count", TILES},
                             {"animation_commands",
                              List{command("water", WATER_TILE), command("wait"),
                                   command("water_palette"), command("flower"), command("wait"),
                                   command("timer"), command("wait"), command("done")}}}});
}

} // namespace

TestGameBuilder sample_game(std::string_view game_id) {
    TestGameBuilder game(game_id);
    // Only the fonts depend on the edition; creature and tileset are the same for both
    // generations.
    add_font(game, RomRegistry::is_generation(game_id, RomRegistry::GEN1));
    add_creature(game);
    add_tileset(game);
    // The tables are filled up to these numbers, so 32 empty moves and 20 empty items come before
    // them.
    game.move(33, {{"name", "NUDGE"}}).item(21, {{"name", "WARM TEA"}});
    return game;
}

} // namespace tavrel
