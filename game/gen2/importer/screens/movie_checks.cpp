/*
 * Checks that the offsets a layout profile gives for the two intro movies, the trade animation and
 * the credits lead to data of the expected shape in the dump. The functions stop at the first
 * refusal, so a later test may rely on what the earlier ones have shown, above all on ranges
 * already found to be inside the dump. The credits are tied together by address: the palettes lie
 * ahead of the graphics, the graphics end where the script begins, and the script ends where the
 * string table begins. The intros and the credits pass at once when the profile marks them as
 * absent.
 */
#include <algorithm>

#include "game/core/text.h"
#include "game/gen2/importer/layout_checks.h"
#include "game/gen2/importer/screens/movie_reader.h"
#include "game/gen2/importer/screens/section_reader.h"
#include "game/gen2/layout/screens/link_screens.h"
#include "game/gen2/layout/screens/screen_offsets.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

// Exclusive limit for the numbers in the background map: 127 passes, 128 is refused.
constexpr int BACKGROUND_TILES = 128;

/// The palettes that a scene of letter creatures begins with.
Result check_opening_colour(const Bytes& palettes, int colour, const char* scene) {
    // At two bytes a colour the loop reads 16 * INTRO_PALETTE_COLORS bytes, so the block handed in
    // must be at least that long.
    constexpr std::size_t COLOURS = 8 * INTRO_PALETTE_COLORS;
    for (std::size_t i = 0; i < COLOURS; ++i) {
        // Low byte first, and the shift binds tighter than the or: the bytes FF 7F give 0xFF |
        // 0x7F00 = 0x7FFF.
        if ((palettes[i * 2] | palettes[i * 2 + 1] << 8) != colour) {
            return Result::refusal(
                format_text("The intro %s palettes do not open on one colour.", scene));
        }
    }
    return {};
}

Result check_credits_palettes(const RomFile& rom, const LayoutProfile::Credits& credits) {
    // Counted in colours, not bytes. The scenes' shares lie back to back, so scene n starts at
    // colour n * backdrop.
    const int backdrop = credits.scene_palettes * CREDITS_PALETTE_COLORS;
    const int colours = CREDITS_SCENES * backdrop;
    // Covers the whole block at once, which keeps the reads of both loops below inside the dump.
    if (!rom.in_bounds(credits.palettes, colours * 2)) {
        return Result::refusal("The credits palettes are outside the cartridge.");
    }
    if (credits.palettes >= credits.gfx) {
        return Result::refusal("The credits palettes are behind the graphics.");
    }
    const auto colour = [&](int index) { return rom.u16le(credits.palettes + index * 2); };
    for (int i = 0; i < colours; ++i) {
        // Three parts of 5 bits leave bit 15 unused, so a set bit shows that the offset points at
        // something other than colours.
        if (colour(i) & 0x8000) {
            return Result::refusal("A credits palette colour is not 15-bit.");
        }
    }
    for (int scene = 0; scene < CREDITS_SCENES; ++scene) {
        // Looks at the last colour of each scene's first palette only. With 4 colours a palette
        // and 3 palettes a scene, say, scene 2 is tested at index 2 * 12 + 3 = 27.
        if (colour(scene * backdrop + CREDITS_PALETTE_COLORS - 1) != CREDITS_PALETTE_LAST_COLOR) {
            return Result::refusal(
                format_text("Credits scene %d's palette does not close on RGB 07,07,07.", scene));
        }
    }
    return {};
}

/// Tiles as their two planes: bytes of each row, the lower bits first.
Result check_credits_gfx(const RomFile& rom, const LayoutProfile& layout) {
    const LayoutProfile::Credits& credits = layout.credits;
    const int bytes = (CREDITS_BORDER_TILES + credits_mon_tiles(layout)) * TILE_BYTES_2BPP;
    if (!rom.in_bounds(credits.gfx, bytes)) {
        return Result::refusal("The credits graphics are outside the cartridge.");
    }
    // An exact match, with no gap allowed: a wrong tile count shows up here as well as a wrong
    // offset.
    if (credits.gfx + bytes != credits.script) {
        return Result::refusal("The credits script does not follow the graphics.");
    }
    constexpr int BORDER_BYTES = CREDITS_BORDER_TILES * TILE_BYTES_2BPP;
    const ByteView border = rom.view(credits.gfx, BORDER_BYTES);
    // Steps over byte pairs, one pair a row. With the low plane at zero a pixel can only be colour
    // 0 or 2.
    for (std::size_t row = 0; row < BORDER_BYTES; row += 2) {
        if (border[row] != 0) {
            return Result::refusal("The credits border is not drawn in colour 2.");
        }
    }
    // The low plane is known to be zero by now, so 0xFF in the high plane makes all eight pixels
    // of the row colour 2.
    for (std::size_t row = BORDER_BYTES - TILE_BYTES_2BPP; row < BORDER_BYTES; row += 2) {
        if (border[row + 1] != 0xFF) {
            return Result::refusal("The credits border's last tile is not solid.");
        }
    }
    const ByteView the_end = rom.view(credits.the_end, CREDITS_THE_END_TILES * TILE_BYTES_2BPP);
    if (the_end.empty()) {
        return Result::refusal("The End graphic is outside the cartridge.");
    }
    bool is_blank = true;
    for (std::size_t row = 0; row < the_end.size(); row += 2) {
        // A bit set in the high plane but not in the low one is a pixel of colour 2. For low 0x0F
        // and high 0x1F the result is 0x10, which is refused; colours 0, 1 and 3 leave no bit.
        if (the_end[row + 1] & ~the_end[row]) {
            return Result::refusal("The End graphic uses colour 2.");
        }
        // The high plane has no bits of its own here, so a zero low byte is enough to call the row
        // empty.
        is_blank = is_blank && the_end[row] == 0;
    }
    return is_blank ? Result::refusal("The End graphic is blank.") : Result();
}

// Walks the script command by command and notes the first and the highest string it names. The
// script must not be empty and must still have its end code, as read_credits_script returns it.
Result check_credits_script(ByteView script, const LayoutProfile::Credits& credits) {
    if (script[0] != CREDITS_CLEAR) {
        return Result::refusal("The credits script does not open on a clear.");
    }
    int first = -1, highest = -1;
    std::size_t at = 0;
    while (at < script.size() && script[at] != CREDITS_END) {
        const int command = script[at++];
        if (command == CREDITS_THEEND || command == CREDITS_MUSIC || command == CREDITS_CLEAR) {
            continue;
        }
        ++at; // an operand
        // A command found in this list has had its operand skipped and needs no more. Whatever is
        // left over counts as a string number.
        if (std::ranges::find(CREDITS_OPERAND_COMMANDS, command) !=
            CREDITS_OPERAND_COMMANDS.end()) {
            continue;
        }
        if (command >= credits.string_count) {
            return Result::refusal(format_text("The credits script names string %d of %d.", command,
                                               int{credits.string_count}));
        }
        first = first < 0 ? command : first;
        highest = std::max(highest, command);
    }
    // The walk must rest on the last byte. If the end value is really the operand of the command
    // before it, the walk steps over it: in a script of 3 bytes it stops at 3 instead of 2, and 4
    // != 3 is refused.
    if (at + 1 != script.size()) {
        return Result::refusal("The credits script's last command is cut short.");
    }
    // The loop catches a string count that is too small, this test one that is too large: with a
    // count of 100, string 99 must be named somewhere.
    if (highest != credits.string_count - 1) {
        return Result::refusal(format_text("The credits script's highest string is %d, not %d.",
                                           highest, credits.string_count - 1));
    }
    if (first != credits.staff) {
        return Result::refusal(format_text("The credits script opens on string %d, not STAFF %d.",
                                           first, int{credits.staff}));
    }
    return {};
}

Result check_credits_strings(const RomFile& rom, const LayoutProfile& layout) {
    const LayoutProfile::Credits& credits = layout.credits;
    for (int i = 0; i < credits.string_count; ++i) {
        const int offset = credits_string_offset(rom, layout, i);
        // The division gives the bank in which the string begins; where it ends is not looked at.
        if (offset / RomFile::BANK_SIZE != credits.strings_bank) {
            return Result::refusal(format_text("Credits string %d leaves bank $%02X.", i,
                                               static_cast<unsigned>(credits.strings_bank)));
        }
        // A string that consists of its terminator alone also comes back empty and is refused
        // here.
        if (read_credits_string(rom, layout, i).empty()) {
            return Result::refusal(format_text("Credits string %d has no terminator.", i));
        }
    }
    if (!std::ranges::equal(read_credits_string(rom, layout, credits.copyright),
                            read_copyright_codes(rom, layout))) {
        return Result::refusal("The credits copyright string is not the copyright screen's.");
    }
    return {};
}

} // namespace

Result verify_intro_movie(const RomFile& rom, const LayoutProfile& layout) {
    // Binds by position: the three names hold only while the profile's struct keeps its members in
    // this order.
    const auto& [section, fade, letters] = layout.intro_movie;
    if (section < 0) {
        return {}; // the first two editions have another
    }
    const SectionData movie = read_section(rom, section, INTRO_SECTION);
    if (movie.empty()) {
        return Result::refusal("The intro movie section does not walk.");
    }
    if (std::ranges::max(movie.at("background_map")) >= BACKGROUND_TILES) {
        return Result::refusal("The intro background map names a tile outside its sheet.");
    }
    Result colours = check_opening_colour(movie.at("glyvanes_palette"), 0, "Glyvane");
    if (colours.ok) {
        colours =
            check_opening_colour(movie.at("quenloe_glyvanes_palette"), 0x7FFF, "quenloe Glyvane");
    }
    if (!colours.ok) {
        return colours;
    }
    constexpr int PALETTE_BYTES = INTRO_PALETTE_COLORS * 2;
    // Both runs are measured in full, as read_intro_movie reads all of them, although only the
    // first palette of each is compared below.
    if (!rom.in_bounds(fade, INTRO_FADE_PALETTES * PALETTE_BYTES) ||
        !rom.in_bounds(letters, INTRO_GLYVANE_PALETTES * PALETTE_BYTES)) {
        return Result::refusal("The intro fade palettes are outside the cartridge.");
    }
    if (!std::ranges::equal(rom.view(fade, PALETTE_BYTES), rom.view(letters, PALETTE_BYTES))) {
        return Result::refusal("The intro fade does not open on the first Glyvane palette.");
    }
    return {};
}

Result verify_bc_intro(const RomFile& rom, const LayoutProfile& layout) {
    const LayoutProfile::BcIntro& intro = layout.bc_intro;
    if (intro.section < 0) {
        return {}; // the third edition has another
    }
    const SectionData movie = read_section(rom, intro.section, BC_INTRO_SECTION);
    if (movie.empty()) {
        return Result::refusal("The Belvan and Corrith intro section does not walk.");
    }
    // The first row spells out std::tuple because the list's element type is deduced from it; the
    // braced row converts to that type.
    for (const auto& [name, map, blocks] : {std::tuple("water", "water_tilemap", "water_meta"),
                                            {"grass", "grass_tilemap", "grass_meta"}}) {
        // The quotient is the number of metatiles in the table. With 640 bytes at 16 each, say,
        // there are 40, and 39 is the highest number allowed.
        if (std::ranges::max(movie.at(map)) >= movie.at(blocks).size() / BC_INTRO_META_BYTES) {
            return Result::refusal(
                format_text("The %s map names a metatile outside its own table.", name));
        }
    }
    constexpr int STUDIO = BC_INTRO_PREDEF_KESTRUNE_LOGO_OB * BC_INTRO_PREDEF_SIZE;
    // The table is confirmed through one row whose address is known from elsewhere: the logo's row
    // must lie exactly at the splash screen's object palette.
    if (intro.predef_pals < 0 ||
        intro.predef_pals + STUDIO != layout.kestrune_presents.object_palette) {
        return Result::refusal("The predef palettes do not hold the Kestrune logo's own.");
    }
    constexpr int PALETTE_BYTES = INTRO_PALETTE_COLORS * 2;
    for (const auto& [name, offset, palettes] :
         {std::tuple("flundrel_palettes", intro.flundrel_palettes, BC_INTRO_FLUNDREL_PALETTES),
          {"clamrit_gondrave_palettes", intro.clamrit_gondrave_palettes,
           BC_INTRO_CLAMRIT_GONDRAVE_PALETTES}}) {
        if (!rom.in_bounds(offset, palettes * PALETTE_BYTES)) {
            return Result::refusal(
                format_text("The Belvan and Corrith intro %s are outside the cartridge.", name));
        }
    }
    return {};
}

Result verify_trade_anim(const RomFile& rom, const LayoutProfile& layout) {
    // There is no early exit for a profile without this section: an empty result is refused.
    const SectionData art = read_section(rom, layout.trade_anim, TRADE_ANIM_SECTION);
    if (art.empty()) {
        return Result::refusal("The trade animation section does not walk.");
    }
    for (const char* name : {"vesko_tilemap", "link_cable_tilemap"}) {
        // The numbers count from the sheet's first tile, not from zero. With a first tile of 16
        // and 32 tiles, say, 16 to 47 are allowed.
        const auto [lowest, highest] = std::ranges::minmax(art.at(name));
        if (lowest < TRADE_ANIM_SHEET_FIRST_TILE ||
            highest >= TRADE_ANIM_SHEET_FIRST_TILE + TRADE_ANIM_SHEET_TILES) {
            return Result::refusal(
                format_text("The trade %s names a tile outside its sheet.", name));
        }
    }
    return {};
}

Result verify_credits(const RomFile& rom, const LayoutProfile& layout) {
    const LayoutProfile::Credits& credits = layout.credits;
    // Both offsets must be negative. Graphics without a script are refused at the latest where the
    // script has to follow them.
    if (credits.gfx < 0 && credits.script < 0) {
        return {}; // no credits on this cartridge
    }
    Result result = check_credits_palettes(rom, credits);
    if (result.ok) {
        result = check_credits_gfx(rom, layout);
    }
    if (!result.ok) {
        return result;
    }
    const ByteView script = read_credits_script(rom, layout);
    if (script.empty()) {
        return Result::refusal("The credits script has no terminator.");
    }
    // The script still holds its end code, so its size reaches exactly to the byte behind it.
    if (credits.script + std::ssize(script) != credits.strings) {
        return Result::refusal("The credits string table does not follow the script.");
    }
    result = check_credits_script(script, credits);
    // The strings come last because their loop runs to string_count, which the script has just
    // confirmed.
    return result.ok ? check_credits_strings(rom, layout) : result;
}

} // namespace tavrel::Gen2Import
