/*
 * Checks that screens painted into test dumps come back unchanged from the import. Two tests build
 * small byte arrays and call the section readers directly, to pin where entries begin and how far
 * a reader looks for an end code. The other two take a dump from screens(), which keeps one per id
 * for all tests, run it through imported() with the tables of steps and sections, and question the
 * resulting game. Pictures are compared by turning tile sheet and tile map back into pixels with
 * shown() and holding them against the kit's art.
 */
#include <gtest/gtest.h>

#include "cartridge_kit/gen2/screens/screen_art.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/screens/cinema_data.h"
#include "game/data/screens/link_data.h"
#include "game/data/screens/minigame_data.h"
#include "game/data/screens/text_data.h"
#include "game/gen2/importer/import_steps.h"
#include "game/gen2/importer/layout_checks.h"
#include "game/gen2/importer/screens/movie_reader.h"
#include "game/gen2/importer/screens/section_reader.h"
#include "game/gen2/layout/screens/link_screens.h"
#include "game/import/codecs/gen2_lz.h"
#include "game/import/codecs/vell_tiles.h"
#include "game/import/text/gen2_text.h"
#include "tests/gen2/screen_dump.h"

namespace tavrel::Gen2Import {
namespace {

using namespace Gen2Layout;

// Each row pairs a name with the function of that name. A check without a row here is not handed
// to imported(), so a new screen needs its row in every table that applies to it.
constexpr LayoutCheck CHECKS[] = {
    {"verify_copyright", verify_copyright},
    {"verify_kestrune_presents", verify_kestrune_presents},
    {"verify_title", verify_title},
    {"verify_intro_movie", verify_intro_movie},
    {"verify_bc_intro", verify_bc_intro},
    {"verify_trade_anim", verify_trade_anim},
    {"verify_credits", verify_credits},
    {"verify_glyvane_puzzle", verify_glyvane_puzzle},
    {"verify_slots", verify_slots},
    {"verify_card_flip", verify_card_flip},
    {"verify_magnet_train", verify_magnet_train},
    {"verify_mystery_gift", verify_mystery_gift},
    {"verify_printer", verify_printer},
    {"verify_link_border", verify_link_border},
};
constexpr ImportStep STEPS[] = {
    {"import_species", import_species},
    {"import_morvip_sheet", import_morvip_sheet},
    {"import_title_sheets", import_title_sheets},
    {"import_intro_sheets", import_intro_sheets},
    {"import_bc_intro_sheets", import_bc_intro_sheets},
    {"import_trade_anim_sheets", import_trade_anim_sheets},
    {"import_glyvane_puzzle_sheets", import_glyvane_puzzle_sheets},
    {"import_slots_sheets", import_slots_sheets},
    {"import_card_flip_sheets", import_card_flip_sheets},
    {"import_diploma_sheet", import_diploma_sheet},
    {"import_link_border_sheet", import_link_border_sheet},
    {"import_mystery_gift_sheet", import_mystery_gift_sheet},
    {"import_tiles", import_tiles},
};
// The row for tiles has a null reader, so whatever walks a table of sections must allow for null.
constexpr ManifestSection SECTIONS[] = {
    {"tiles", nullptr},
    {"copyright_string", read_copyright_string},
    {"copyright_palette", read_copyright_palette},
    {"presents_palettes", read_presents_palettes},
    {"title", read_title},
    {"intro_movie", read_intro_movie},
    {"bc_intro", read_bc_intro},
    {"trade_anim", read_trade_anim},
    {"credits", read_credits},
    {"glyvane_puzzle", read_glyvane_puzzle},
    {"slots", read_slots},
    {"slots_text", read_slots_text},
    {"card_flip", read_card_flip},
    {"card_flip_text", read_card_flip_text},
    {"magnet_train", read_magnet_train},
    {"other_player_link_mode", read_other_player_link_mode},
    {"mystery_gift", read_mystery_gift},
    {"diploma", read_diploma},
    {"printer_strings", read_printer_strings},
    {"link_border", read_link_border},
};

// Lays the same three entries out with different gaps and asks whether the reader finds the last
// one. The packed block is 17 bytes long on purpose: one more than 16, so rounding up to sixteens
// gives 32 and cannot be mistaken for no rounding. With LENGTH_TO_16 the packed entry starts at 16
// and the last at 16 + 32 = 48; with NONE they start at 2 and 2 + 17 = 19.
TEST(ScreenSections, EntriesLieAsTheirGapSays) {
    static constexpr SectionRow ROWS[] = {{"raw", SectionKind::MAP, 2},
                                          {"packed", SectionKind::LZ_MAP, 20},
                                          {"last", SectionKind::MAP, 1}};
    struct Case {
        const char* what;
        SectionGap gap;
        int packed, last; ///< where they begin; the block takes 17 bytes
        int read;         ///< first byte of the last one; -1: the section does not read
    };
    // In the fifth case the 7 lies at 20 but the entry is due at 19, so the zero there is read as
    // its value and not skipped. In the sixth, zeros lie behind the raw entry, where
    // ZEROS_AFTER_LZ does not skip them, so the packed entry is sought at 2 instead of 5 and the
    // whole section comes back empty.
    const Case cases[] = {
        {"one right behind the other", SectionGap::NONE, 2, 19, 7},
        {"lengths count in sixteens", SectionGap::LENGTH_TO_16, 16, 48, 7},
        {"zeros do not count", SectionGap::ZEROS, 5, 25, 7},
        {"zeros behind packed entries", SectionGap::ZEROS_AFTER_LZ, 2, 25, 7},
        {"a zero may belong to a map", SectionGap::NONE, 2, 20, 0},
        {"a packed entry elsewhere", SectionGap::ZEROS_AFTER_LZ, 5, 25, -1},
    };
    Bytes block;
    for (const int length : {3, 3, 3, 3, 3, 2, 2, 1}) { // twenty bytes by eight commands
        // The top three bits hold the command and the low five the length less one, so a run of
        // three nines is ITERATE with 2, followed by the 9. Eight such pairs and the terminator
        // make the 17 bytes.
        block.push_back(static_cast<std::uint8_t>(Gen2Lz::ITERATE << 5 | (length - 1)));
        block.push_back(9);
    }
    block.push_back(Gen2Lz::TERMINATOR);
    ASSERT_EQ(block.size(), 17u);
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        // The buffer starts as zeros, which serve as the filler between entries. The raw entry is
        // set to 5 so that it cannot be taken for filler itself.
        Bytes data(64);
        data[0] = data[1] = 5;
        std::ranges::copy(block, data.begin() + c.packed);
        data[static_cast<std::size_t>(c.last)] = 7;
        const SectionData read = read_section(RomFile::from_bytes(data), 0, {c.gap, ROWS});
        EXPECT_EQ(read.empty(), c.read < 0);
        if (c.read >= 0) {
            EXPECT_EQ(read.at("packed"), Bytes(20, 9));
            EXPECT_EQ(read.at("last")[0], c.read);
        }
    }
}

// Pins the furthest place where an end code still counts. The notice must end within its first 64
// bytes, the title map and the credits script within 1024; beyond that the result is empty instead
// of cut short. The script's size includes its end code, the other two leave theirs out: an end at
// 63 gives 63, 63 and 64.
TEST(ScreenStrings, EndInTimeOrNotAtAll) {
    struct Case {
        int end; ///< offset of the end code
        std::size_t notice, map, script;
    };
    // The last case names just the offset; the sizes left out are zero, so nothing may be read
    // when the end code lies at 1024.
    for (const Case& c : {Case{63, 63, 63, 64}, {64, 0, 64, 65}, {1023, 0, 1023, 1024}, {1024}}) {
        LayoutProfile layout;
        layout.copyright.string = layout.title.tilemap = layout.credits.script = 0;
        // The filler 1 is neither of the two end codes, and 2048 bytes reach past both limits, so
        // it is the limit that stops a reader and not the end of the data.
        Bytes data(2048, 1);
        data[static_cast<std::size_t>(c.end)] = 80;
        EXPECT_EQ(read_copyright_codes(RomFile::from_bytes(data), layout).size(), c.notice);
        // Overwrites the 80 at the same offset, because the map and the script end with 255 while
        // the notice ends with 80.
        data[static_cast<std::size_t>(c.end)] = 255;
        const RomFile rom = RomFile::from_bytes(data);
        EXPECT_EQ(read_title_tilemap(rom, layout).size(), c.map);
        EXPECT_EQ(read_credits_script(rom, layout).size(), c.script);
    }
    // What is asked for a gift may be longer, and ends with the dump at the latest.
    for (const auto& [codes, more, length] :
         {std::tuple(256, 10, 256), {257, 10, 0}, {100, 0, 100}}) {
        // Up to 256 codes are accepted and 257 give an empty prompt. The third case appends no
        // terminator at all: its 100 codes run to the end of the dump and are still taken whole.
        LayoutProfile layout;
        layout.mystery_gift.gfx = layout.mystery_gift.prompt = 0;
        Bytes data(static_cast<std::size_t>(codes), 0x80);
        data.resize(data.size() + static_cast<std::size_t>(more), Gen2Text::TERMINATOR);
        const Value gift = read_mystery_gift(RomFile::from_bytes(data), layout);
        EXPECT_EQ(text_of(as_record(gift), "prompt").size(), static_cast<std::size_t>(length));
    }
}

/// What a map of tile numbers shows.
PixelBuffer shown(ByteView tiles, ByteView map, int columns) {
    // Tiles hold one byte per pixel, so the size divided by the pixels of a tile is the number of
    // tiles.
    const auto count = static_cast<int>(tiles.size()) / VellTiles::TILE_PIXELS;
    PixelBuffer strip(count * 8, 8),
        picture(columns * 8, static_cast<int>(map.size()) / columns * 8);
    // The bytes are taken over as they lie, so the sheet must already be ordered as one strip
    // eight pixels high.
    strip.pixels.assign(tiles.begin(), tiles.end());
    // Fills the picture row by row: with 20 columns, entry 21 lands at x 8, y 8. The map should
    // hold whole rows, as the height is rounded down to them.
    for (int i = 0; const std::uint8_t tile : map) {
        picture.blit(VellTiles::strip_tile(strip, tile), i % columns * 8, i / columns * 8);
        ++i;
    }
    return picture;
}

// Imports all three editions and compares each with art painted by one kit, so the shared screens
// must look alike in all of them. What differs by edition is chosen through `third`.
TEST(ScreenImport, GivesBackWhatTheKitHasPainted) {
    Gen2Kit kit("belvan");
    const ScreenArt art(kit);
    for (const std::string id : {"belvan", "corrith", "quenloe"}) {
        SCOPED_TRACE(id);
        const bool third = id == "quenloe";
        const TestGame game = screens(id).imported({CHECKS, STEPS, SECTIONS});

        // The text has 16 characters of eight pixels each, hence 128 pixels and the cut to 16
        // codes below.
        PixelBuffer notice(128, 8);
        art.write(notice, 0, 0, "Made by the fire");
        Bytes codes = game->texts().copyright_string();
        codes.resize(16);
        for (std::uint8_t& code : codes) {
            // Text codes for this sheet begin at 96, so code 96 becomes tile 0. The codes are a
            // copy; the full string is fetched again further down to compare it with the credits.
            code -= 96;
        }
        EXPECT_EQ(shown(game->pictures().tile_indices("copyright"), codes, 16), notice);

        const Bytes page = game->link().diploma_tilemap(1);
        PixelBuffer diploma = art.scene("diploma", {160, 144});
        // The seal is laid over the expected picture at tile column 14, row 13, since the tile map
        // yields the finished page with the seal in it.
        overlay(diploma, art.scene("seal", {32, 32}), 112, 104);
        EXPECT_EQ(shown(game->link().diploma_indices(), page, 20), diploma);

        EXPECT_EQ(game->cinema().has_intro_movie(), third);
        EXPECT_EQ(game->cinema().has_bc_intro(), !third);
        if (third) {
            const ByteView heath = game->cinema().intro_map("background_map");
            ASSERT_EQ(heath.size(), 1024u);
            // The map is 32 by 32 tiles, but just the upper 16 rows, 128 pixels, are held against
            // the painted scene.
            EXPECT_EQ(cut(shown(game->pictures().tile_indices("intro_background"), heath, 32),
                          {0, 0, 256, 128}),
                      art.scene("heath", {256, 128}));
            const ByteView leap = game->cinema().intro_map("haldrith_jump_map");
            Bytes turned;
            // Cuts a window of 8 by 7 tiles out of a map 32 tiles wide, from entry 6 * 32 + 6 =
            // 198 on, which gives the 64 by 56 pixels of the picture.
            for (int row = 6; row < 13; ++row) {
                for (int column = 6; column < 14; ++column) {
                    const std::uint8_t tile = leap[static_cast<std::size_t>(row * 32 + column)];
                    // Flipping the bit worth 8 swaps the halves of each group of 16 tiles, so 3
                    // becomes 11 and 11 becomes 3. Tile 0 is left alone, or it would turn into
                    // tile 8.
                    turned.push_back(tile == 0 ? 0 : tile ^ 8);
                }
            }
            EXPECT_EQ(shown(game->pictures().tile_indices("intro_haldrith_jump"), turned, 8),
                      art.picture("BROOKELPIE", {64, 56}, 1));
            EXPECT_EQ(game->cinema().intro_palette("fade").size(), 32u);
            EXPECT_EQ(game->pictures().tile_indices("kestrune_morvip").size(), 256u * 64);
            EXPECT_EQ(game->link().link_border_tilemap("cable_top").size(), 40u);
        } else {
            EXPECT_EQ(game->cinema().bc_intro_map("water_tilemap").size(), 512u);
            EXPECT_EQ(game->cinema().bc_intro_palette("pack").size(), 4u);
            EXPECT_EQ(game->pictures().tile_indices("title_bird").size(),
                      (id == "belvan" ? 88u : 128u) * 64);
            EXPECT_TRUE(game->link().link_border_tilemap("cable_top").empty());
        }
        EXPECT_EQ(game->link().mystery_gift_indices().size(), (third ? 67u : 62u) * 64);
        EXPECT_EQ(game->link().mystery_gift_palette().size(), third ? 8u : 4u);

        // The map numbers its tiles from 49, so that is taken off to get places in the sheet. It
        // is done on a copy because the map is a view of bytes it does not own; the copy lives
        // until the call to shown() is over.
        EXPECT_EQ(shown(
                      game->pictures().tile_indices("trade_anim_vesko_cable"),
                      [&] {
                          const ByteView map = game->cinema().trade_anim_tilemap("vesko_tilemap");
                          Bytes tiles(map.begin(), map.end());
                          for (std::uint8_t& code : tiles) {
                              code -= 49;
                          }
                          return tiles;
                      }(),
                      6),
                  art.scene("handheld", {48, 64}));
        EXPECT_EQ(game->cinema().trade_anim_palette("tube").size(), 4u);

        const Bytes heading = game->cinema().credits_string(game->cinema().credits_index("staff"));
        EXPECT_EQ(Gen2Text::decode(heading, 0, std::ssize(heading)),
                  " Those who live in\n this small country");
        EXPECT_EQ(game->cinema().credits_string(game->cinema().credits_index("copyright")),
                  game->texts().copyright_string());
        EXPECT_EQ(game->cinema().credits_frame_block(3, 3), third ? 15 : 12);

        EXPECT_EQ(game->minigames().slots_text("darn"), "Well, nearly.");
        EXPECT_EQ(game->minigames().slots_reel(2).size(), 18u);
        EXPECT_EQ(game->minigames().card_flip_text("shuffled"), "Shuffled! All are\nback.");
        EXPECT_EQ(game->minigames().card_flip_tilemap().size(), 132u);
        EXPECT_EQ(game->minigames().glyvane_puzzle_indices("tile_borders").size(), 8u * 64);
        EXPECT_TRUE(game->minigames().has_magnet_train());
        EXPECT_EQ(game->link().mystery_gift_prompt(), "Press A to\nswap gifts.");
        EXPECT_EQ(game->link().printer_status_string("error_3"), "It has run out of\npaper.");
        EXPECT_EQ(game->link().other_player_link_mode_address(), third ? 0xCF51 : 0xCE51);
    }
}

// Damages one packed sheet and expects the whole trade animation to be missing, its other sheets
// included, while unrelated screens still arrive.
TEST(ScreenImport, ABrokenEntryLeavesItsScreenOutWhole) {
    // This has to be a copy: screens() hands out a reference to the dump other tests use, and the
    // byte written below would break them too.
    KitDump dump = screens("belvan");
    // Finds the entry by its content. This needs bytes that stand unpacked in the dump and occur
    // nowhere earlier, because place_of gives the first match, or -1 if there is none.
    const int ball = place_of(
        dump, read_section(dump.rom(), dump.layout->trade_anim, TRADE_ANIM_SECTION).at("ball"));
    dump.bytes[static_cast<std::size_t>(ball) - 1] = 0; // the end of the sheet before it
    // The empty list stands in place of CHECKS, so no layout check runs on the damaged dump and
    // the outcome rests on the steps and sections.
    const TestGame game = dump.imported({{}, STEPS, SECTIONS});
    EXPECT_FALSE(game->cinema().has_trade_anim());
    EXPECT_TRUE(game->pictures().tile_indices("trade_anim_arrow_right").empty());
    EXPECT_TRUE(game->minigames().has_slots()) << "the others are there";
}

} // namespace
} // namespace tavrel::Gen2Import
