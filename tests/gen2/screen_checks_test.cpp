/*
 * Breaks the screens of a test cartridge in one spot at a time and checks that the matching layout
 * check reports exactly that fault. Two tests keep the places right and change the bytes there;
 * the last keeps the bytes and moves a place or takes it away. Since the messages are compared
 * word for word, the damage must trip the intended rule and no other one first. same_size helps
 * with this by replacing a packed graphic without leaving a gap that another rule would notice.
 */
#include <gtest/gtest.h>

#include "game/gen2/importer/layout_checks.h"
#include "game/gen2/importer/screens/movie_reader.h"
#include "game/gen2/importer/screens/section_reader.h"
#include "game/gen2/layout/screens/cutscenes.h"
#include "game/gen2/layout/screens/link_screens.h"
#include "game/gen2/layout/screens/minigames.h"
#include "game/import/codecs/gen2_lz.h"
#include "tests/gen2/screen_dump.h"

namespace tavrel::Gen2Import {
namespace {

using namespace Gen2Layout;

/// A compressed block that fills the place of the one at an offset and unpacks to as many bytes,
/// all of them alike.
Bytes same_size(const KitDump& dump, int at, int value) {
    // A command keeps its length in five bits as length - 1, so it can write 1 to 32 bytes.
    constexpr std::size_t LONGEST = 32;
    Gen2Lz lz;
    // This has to run first, because consumed() on the next line tells how many packed bytes this
    // call has read.
    const std::size_t bytes = lz.decompress(dump.bytes, at).size();
    // One packed byte is the terminator, and a command built below takes two: the opcode with its
    // length, then the value. A block of 101 bytes therefore makes room for 50 commands. The
    // division rounds down, so the new block never reaches past the end of the old one and leaves
    // what follows it untouched.
    const std::size_t commands = static_cast<std::size_t>(lz.consumed() - 1) / 2;
    Bytes block;
    for (std::size_t done = 0, command = 0; command < commands; ++command) {
        // Shares the bytes still to be written among the commands still to come. For 70 bytes in 3
        // commands this gives 23, then 47 / 2 = 23, then 24. The last command divides by 1 and
        // takes the whole rest, so the sum is exact.
        const std::size_t length = (bytes - done) / (commands - command);
        // Reports a block that cannot be imitated this way, because it would need more than 32
        // bytes from a command or has more commands than bytes.
        EXPECT_TRUE(length > 0 && length <= LONGEST);
        block.push_back(static_cast<std::uint8_t>(Gen2Lz::ITERATE << 5 | (length - 1)));
        block.push_back(static_cast<std::uint8_t>(value));
        done += length;
    }
    block.push_back(Gen2Lz::TERMINATOR);
    return block;
}

TEST(ScreenChecks, FindFaultsInTheFirstTwoEditions) {
    const KitDump& dump = screens("belvan");
    // Palette rows count two bytes for a colour, low byte first, and four colours for a credits
    // scene. So credits.palettes + 3 is the high byte of colour 1, where 0x80 sets the bit that a
    // 15-bit colour leaves clear, and 2 * 8 + 6 is colour 3 of scene 2.
    const LayoutProfile& places = *dump.layout;
    // std::tie yields references, so these names stand for the parts of the profile itself. They
    // are matched by position alone and must keep the same order on both sides. The studio's word
    // strip has 8 bytes a tile, so 12 * 8 + 1 is row 1 of tile 12 and the logo starts at 13 * 8.
    // Its stars have 16 bytes a tile, so 48 is where the fourth tile starts.
    const auto& [notice, studio, title, credits] =
        std::tie(places.copyright, places.kestrune_presents, places.title, places.credits);
    // The three sections are read while the dump is still whole. Their parts have no place of
    // their own in the profile, so place_of has to find the offsets that the rows damage.
    const auto movie = read_section(dump.rom(), places.bc_intro.section, BC_INTRO_SECTION);
    const auto trade = read_section(dump.rom(), places.trade_anim, TRADE_ANIM_SECTION);
    const auto cards = read_section(dump.rom(), places.card_flip.section, CARD_FLIP_SECTION);
    // A reel takes 18 bytes, so slots + 18 + 15 is entry 15 of the second reel, where its first
    // symbols come round again. In the credits, script + 4 holds the first string number: 76 is
    // one too many for strings 0 to 75, while 50 exists but is not the one that must open the
    // credits.
    const int slots = places.slots.section, script = credits.script;
    // A row goes back three bytes from this end and puts a command there, too close to the end for
    // the operands it needs.
    const auto script_end = static_cast<int>(read_credits_script(dump.rom(), places).size());
    const int board = place_of(dump, cards.at("tilemap"));
    // Holds the offset at which page1 starts; the row that uses it adds 719 to reach a byte
    // further on.
    const int diploma_end =
        place_of(dump, read_section(dump.rom(), places.diploma, DIPLOMA_SECTION).at("page1"));

    const auto strings = dump.bytes.begin() + credits.strings;
    const Bytes first_string(strings, strings + 2);

    // clang-format off
    expect_faults(
        dump,
        {
            {verify_copyright, notice.gfx, Bytes(480), "The copyright graphic is blank."},
            {verify_copyright, notice.string, {80}, "The copyright string has no terminator."},
            {verify_copyright, notice.string, Bytes(64, 96),
             "The copyright string has no terminator."},
            {verify_copyright, notice.string, {126},
             "Copyright string code $7E is outside its 30 tiles."},
            {verify_copyright, notice.palette + 2, {0, 0},
             "Copyright palette colour 1 is $0000, expected $2D68."},
            {verify_copyright, notice.string, {96, 78, 96, 80},
             "The copyright string has 2 rows, expected 3."},

            {verify_kestrune_presents, studio.gfx + 7, {1},
             "The Kestrune word strip does not start on a tile."},
            {verify_kestrune_presents, studio.gfx + 8, Bytes(8), "Kestrune word tile 1 is blank."},
            {verify_kestrune_presents, studio.gfx + 12 * 8 + 1, {1},
             "\"PRESENTS\" tile 12 has ink on row 1."},
            {verify_kestrune_presents, studio.gfx + 13 * 8, {1},
             "The Kestrune logo's first tile is not blank."},
            {verify_kestrune_presents, studio.gfx + 13 * 8, Bytes(15 * 8),
             "The Kestrune logo graphic is blank."},
            {verify_kestrune_presents, studio.object_palette + 4, {0, 0},
             "Splash object colour 2 is $0000, expected $03D9."},
            {verify_kestrune_presents, studio.stars + 16, Bytes(16),
             "Splash star tile 1 is blank."},
            {verify_kestrune_presents, studio.stars + 48, {1},
             "Sparkle tile 1 row 0 does not close in."},
            {verify_kestrune_presents, studio.stars + 48 + 2, Bytes(12, 255),
             "Sparkle tile 1 is not smaller than the one before."},

            {verify_title, title.logo_bottom, {255},
             "The title logo bottom decompressed to 0 bytes, wanted 1792."},
            {verify_title, title.logo_bottom, same_size(dump, title.logo_bottom, 0),
             "The title logo's bottom half ends on a blank tile."},
            {verify_title, title.logo_bottom, lz_encode(Bytes(1792, 1)),
             "The title logo's halves are not consecutive."},
            {verify_title, title.tilemap, {255}, "The title tilemap has no terminator in range."},
            {verify_title, title.tilemap + 33, {255},
             "The title tilemap is 33 bytes, not whole rows."},
            {verify_title, title.trail + 48, Bytes(16), "Title trail tile 3 is blank."},
            {verify_title, title.trail + 64, {1}, "Title trail tile 4 is not blank."},
            {verify_title, title.bird, {255},
             "The title bird decompressed to 0 bytes, wanted 1408."},
            {verify_title, title.bg_palette, {0},
             "The title background palette does not open on white."},
            {verify_title, title.ob_palette + 14, {1},
             "Title object colour 7 is $0001, expected $0000."},

            {verify_bc_intro, places.bc_intro.section, {255},
             "The Belvan and Corrith intro section does not walk."},
            {verify_bc_intro, place_of(dump, movie.at("water_tilemap")), {68},
             "The water map names a metatile outside its own table."},
            {verify_bc_intro, place_of(dump, movie.at("grass_tilemap")), {28},
             "The grass map names a metatile outside its own table."},

            {verify_trade_anim, place_of(dump, trade.at("vesko_tilemap")), {48},
             "The trade vesko_tilemap names a tile outside its sheet."},
            {verify_trade_anim, place_of(dump, trade.at("link_cable_tilemap")), {98},
             "The trade link_cable_tilemap names a tile outside its sheet."},

            {verify_credits, credits.palettes + 3, {0x80},
             "A credits palette colour is not 15-bit."},
            {verify_credits, credits.palettes + 2 * 8 + 6, {0},
             "Credits scene 2's palette does not close on RGB 07,07,07."},
            {verify_credits, credits.gfx + 2, {1}, "The credits border is not drawn in colour 2."},
            {verify_credits, credits.gfx + 8 * 16 + 1, {254},
             "The credits border's last tile is not solid."},
            {verify_credits, credits.the_end, {0, 1}, "The End graphic uses colour 2."},
            {verify_credits, credits.the_end, Bytes(256), "The End graphic is blank."},
            {verify_credits, script, Bytes(1024, 1), "The credits script has no terminator."},
            {verify_credits, script + 1, {255},
             "The credits string table does not follow the script."},
            {verify_credits, script, {251}, "The credits script does not open on a clear."},
            {verify_credits, script + 4, {76}, "The credits script names string 76 of 76."},
            {verify_credits, script + script_end - 3, {249, 254},
             "The credits script's last command is cut short."},
            {verify_credits, script + 4, {50},
             "The credits script opens on string 50, not STAFF 51."},
            {verify_credits, credits.strings, {0, 0}, "Credits string 0 has no terminator."},
            {verify_credits, credits.strings + 71 * 2, first_string,
             "The credits copyright string is not the copyright screen's."},

            {verify_glyvane_puzzle, places.glyvane_puzzle.section + 64, {255},
             "The Glyvane puzzle section does not walk."},
            {verify_slots, slots + 18 + 15, {99}, "Reel 2 does not repeat its own first symbols."},
            {verify_slots, slots + 54 + 240, {255}, "The slot machine section does not walk."},
            {verify_slots, places.slots_result_text + 5, {0},
             "The slot machine's darn text is not one."},
            {verify_card_flip, places.card_flip.section, {255},
             "The card flip section does not walk."},
            {verify_card_flip, board + 11, {0}, "The card flip tilemap is not one."},
            {verify_card_flip, board + 131, {128}, "The card flip tilemap is not one."},
            {verify_card_flip, places.card_flip_text, {0x50}, "The card flip's texts do not walk."},
            {verify_magnet_train, places.magnet_train.bg + 33, {9},
             "The magnet train's bushes do not repeat."},
            {verify_magnet_train, places.magnet_train.fg + 79, {96},
             "The magnet train's fg tilemap names tile $60."},

            {verify_mystery_gift, places.mystery_gift.items + 36, {1},
             "MysteryGift items row 36 is $01, expected $BD."},
            {verify_mystery_gift, places.mystery_gift.decos, {1},
             "MysteryGift decos row 0 is $01, expected $16."},
            {verify_mystery_gift, places.mystery_gift.palette, {0, 0},
             "The Mystery Gift palette opens on $0000, not white."},
            {verify_mystery_gift, places.mystery_gift.prompt, {0x80, 0x50},
             "The Mystery Gift prompt reads \"A\"."},
            {verify_printer, diploma_end + 719, {112},
             "The diploma's art and tilemaps do not walk."},
            {verify_printer, places.printer_strings, {0x80, 0x50},
             "The printer's status strings do not walk."},
            {verify_printer, places.printer_strings + 1, {0x80, 0x50},
             "The printer's status run opens on \"A\"."},
        });
    // clang-format on
}

// Packed graphics are damaged step by step to get further into a check. {255} is a lone terminator
// and unpacks to 0 bytes. Bytes(4096, 1) has the right size, but its first tile is not blank;
// Bytes(4096) satisfies that rule and fails on a blank sheet. For haldrith, 4096 zeros pack into a
// shorter block, so the gap before the next symbol is reported. same_size closes that gap and
// brings out the blank frame.
TEST(ScreenChecks, FindFaultsInTheThirdEdition) {
    const KitDump& dump = screens("quenloe");
    const LayoutProfile& places = *dump.layout;
    // Offsets into the colours are two bytes each here as well: morvip_palette + 4 is colour 2,
    // and morvip_fade + 20 is colour 10, which {0xFF, 0x7F} turns into $7FFF.
    const auto& [studio, title, movie] =
        std::tie(places.kestrune_presents, places.title, places.intro_movie);
    const auto art = read_section(dump.rom(), movie.section, INTRO_SECTION);
    // art holds this map unpacked, while the dump holds it packed. It is packed again to get the
    // bytes to look for, which works only as long as lz_encode gives the same block that the dump
    // contains.
    const int background = place_of(dump, lz_encode(art.at("background_map")));

    // clang-format off
    expect_faults(
        dump,
        {
            {verify_kestrune_presents, studio.morvip_palette + 4, {0, 0},
             "Morvip colour 2 is $0000, expected $7197."},
            {verify_kestrune_presents, studio.morvip_fade, {0, 0},
             "The Morvip fade does not open on the Morvip's own colour."},
            {verify_kestrune_presents, studio.morvip_fade + 20, {0xFF, 0x7F},
             "Morvip fade colour 10 does not run pink to orange."},
            {verify_kestrune_presents, studio.morvip, {255},
             "The Morvip graphic decompressed to 0 bytes, wanted 4096."},
            {verify_kestrune_presents, studio.morvip, lz_encode(Bytes(4096, 1)),
             "The Morvip sheet's first tile is not blank."},
            {verify_kestrune_presents, studio.morvip, lz_encode(Bytes(4096)),
             "The Morvip sheet is blank at OAM base $D0."},

            {verify_title, title.haldrith, lz_encode(Bytes(4096)),
             "The title haldrith run does not end in front of the next symbol."},
            {verify_title, title.haldrith, same_size(dump, title.haldrith, 0),
             "The Haldrith sheet is blank at frame $00."},
            {verify_title, title.logo, {255},
             "The title logo decompressed to 0 bytes, wanted 2496."},
            {verify_title, title.quenloe, same_size(dump, title.quenloe, 0),
             "The title quenloe does not open on a blank corner."},
            {verify_title, title.palettes + 2, {0}, "Title colour 1 is $0000, expected $0013."},

            {verify_intro_movie, movie.section, {255}, "The intro movie section does not walk."},
            {verify_intro_movie, background, same_size(dump, background, 128),
             "The intro background map names a tile outside its sheet."},
            {verify_intro_movie, place_of(dump, art.at("glyvanes_palette")) + 62, {1},
             "The intro Glyvane palettes do not open on one colour."},
            {verify_intro_movie, place_of(dump, art.at("quenloe_glyvanes_palette")), {1},
             "The intro quenloe Glyvane palettes do not open on one colour."},
            {verify_intro_movie, movie.fade + 6, {1},
             "The intro fade does not open on the first Glyvane palette."},

            {verify_link_border, places.link_trade_tilemaps + 439, {70},
             "The trade screen's border does not walk."},
            {verify_link_border, places.link_border + 48 * 16, Bytes(128),
             "The trade border's own textbox tiles are blank."},
        });
    // clang-format on
}

/// Places that the facts give wrongly or not at all.
TEST(ScreenChecks, FindWrongPlaces) {
    struct Case {
        const char* id;
        LayoutCheck::Function* check;
        // Returns the address of one number inside the layout it is given. The loop can thus
        // change a number in a nested part of its own copy without knowing which one it is.
        LayoutNumber* (*place)(LayoutProfile&);
        int change;          ///< added to the place; 0 takes it away
        const char* message; ///< none: an edition may lack the thing
    };
    // clang-format off
#define PLACE(name) [](LayoutProfile& layout) { return &layout.name; }
    // A shift is chosen to break one rule. string_count is 76: with -1 the script's string 75 is
    // too high for 75 strings, and with 1 the table claims a string 76 that the script does not
    // name. 0x200000 pushes a graphic past the end of the cartridge. Rows without a message take
    // away the whole section of a screen, and the check must then pass. Where the section stays
    // and only its palettes go, as for the slots, that is a fault.
    const Case cases[] = {
        {"belvan", verify_copyright, PLACE(copyright.gfx), 0,
         "The copyright graphic is outside the cartridge."},
        {"belvan", verify_kestrune_presents, PLACE(kestrune_presents.stars), 1,
         "The splash stars are not behind the logo graphic."},
        {"belvan", verify_kestrune_presents, PLACE(kestrune_presents.stars), 0,
         "This cartridge has neither a splash star nor a Morvip."},
        {"quenloe", verify_kestrune_presents, PLACE(kestrune_presents.morvip_fade), -2,
         "The Morvip fade is not in front of the logo graphic."},
        {"belvan", verify_title, PLACE(title.logo_top), 0,
         "The title logo's halves are not consecutive."},
        {"belvan", verify_title, PLACE(title.tilemap), 17,
         "The title tilemap does not follow the logo."},
        {"belvan", verify_title, PLACE(title.bird), 16, "The title bird is not behind the trail."},
        {"belvan", verify_title, PLACE(title.ob_palette), 2,
         "The title object palettes do not follow the background's."},
        {"belvan", verify_bc_intro, PLACE(bc_intro.predef_pals), 8,
         "The predef palettes do not hold the Kestrune logo's own."},
        {"belvan", verify_bc_intro, PLACE(bc_intro.flundrel_palettes), 0,
         "The Belvan and Corrith intro flundrel_palettes are outside the cartridge."},
        {"quenloe", verify_intro_movie, PLACE(intro_movie.fade), 0,
         "The intro fade palettes are outside the cartridge."},
        {"belvan", verify_trade_anim, PLACE(trade_anim), 0,
         "The trade animation section does not walk."},
        {"belvan", verify_credits, PLACE(credits.palettes), 0,
         "The credits palettes are outside the cartridge."},
        {"belvan", verify_credits, PLACE(credits.palettes), 64,
         "The credits palettes are behind the graphics."},
        {"belvan", verify_credits, PLACE(credits.gfx), -16,
         "The credits script does not follow the graphics."},
        {"belvan", verify_credits, PLACE(credits.string_count), -1,
         "The credits script names string 75 of 75."},
        {"belvan", verify_credits, PLACE(credits.string_count), 1,
         "The credits script's highest string is 75, not 76."},
        {"belvan", verify_credits, PLACE(credits.strings_bank), 1,
         "Credits string 0 has no terminator."},
        {"belvan", verify_glyvane_puzzle, PLACE(predef_pals), 0,
         "No PredefPals pin for the Glyvane puzzle palette."},
        {"belvan", verify_slots, PLACE(slots.palettes), 0,
         "No pin for the slot machine's palettes."},
        {"belvan", verify_card_flip, PLACE(card_flip.palettes), 0,
         "No pin for the card flip's palettes."},
        {"belvan", verify_magnet_train, PLACE(magnet_train.bg), 0,
         "The magnet train's tilemaps do not walk."},
        {"belvan", verify_mystery_gift, PLACE(mystery_gift.items), 0,
         "MysteryGift items is outside the cartridge."},
        {"belvan", verify_mystery_gift, PLACE(mystery_gift.gfx), 0,
         "MysteryGiftGFX runs past the cartridge."},
        {"belvan", verify_mystery_gift, PLACE(mystery_gift.gfx2), 0x200000,
         "MysteryGift gfx2 runs past the cartridge."},
        {"belvan", verify_mystery_gift, PLACE(mystery_gift.palette), 0,
         "The Mystery Gift palette is out of bounds."},
        {"belvan", verify_printer, PLACE(glyvane_printer_glyphs), 0,
         "No pin for the Glyvane printer's own glyphs."},
        {"belvan", verify_link_border, PLACE(link_border), 0,
         "No pin for the trade screen's border."},
        {"quenloe", verify_link_border, PLACE(link_trade_tilemaps), 0,
         "The trade border carries no a screen tilemap."},

        {"quenloe", verify_intro_movie, PLACE(intro_movie.section), 0, nullptr},
        {"belvan", verify_bc_intro, PLACE(bc_intro.section), 0, nullptr},
        {"belvan", verify_glyvane_puzzle, PLACE(glyvane_puzzle.section), 0, nullptr},
        {"belvan", verify_slots, PLACE(slots.section), 0, nullptr},
        {"belvan", verify_card_flip, PLACE(card_flip.section), 0, nullptr},
        {"belvan", verify_printer, PLACE(diploma), 0, nullptr},
    };
#undef PLACE
    // clang-format on
    for (const Case& c : cases) {
        // The message is null in rows that must pass, so a real string has to stand in for it,
        // both here and in the comparison at the end of the loop.
        SCOPED_TRACE(c.message ? c.message : "may be absent");
        const KitDump& dump = screens(c.id);
        // Works on a copy, because the dump is only lent by screens() and the next case must start
        // from the right places again.
        LayoutProfile layout = *dump.layout;
        LayoutNumber& place = *c.place(layout);
        // A shift by 0 would change nothing, which leaves that value free to mean that the place
        // is taken away. Other changes count from the place the edition really has.
        place = c.change == 0 ? ABSENT : place + c.change;
        const Result result = c.check(dump.rom(), layout);
        EXPECT_EQ(result.ok, c.message == nullptr);
        // A check that passes must also leave its message empty, so both fields are compared in
        // each case.
        EXPECT_EQ(result.message, c.message ? c.message : "");
    }
    // With 256 zero bytes and a default layout there is nothing to find. The four checks below
    // must take that as an edition without the screen and pass, not try to read at a place that
    // was never given.
    const RomFile nothing = RomFile::from_bytes(Bytes(0x100));
    for (const auto& check :
         {verify_copyright, verify_kestrune_presents, verify_title, verify_credits}) {
        EXPECT_TRUE(check(nothing, {}).ok) << "an edition without the screen";
    }
    // Mystery Gift is held to a stricter rule than the four screens above: on the same empty
    // layout its missing block is itself the fault.
    EXPECT_EQ(verify_mystery_gift(nothing, {}).message, "The cartridge has no Mystery Gift block.");
}

} // namespace
} // namespace tavrel::Gen2Import
