#include "game/core/text.h"
#include "game/gen2/importer/graphics/palette_reader.h"
#include "game/gen2/importer/layout_checks.h"
#include "game/gen2/importer/screens/movie_reader.h"
#include "game/gen2/layout/graphics/font.h"
#include "game/gen2/layout/screens/cutscenes.h"
#include "game/import/codecs/gen2_lz.h"
#include "game/import/codecs/tile_rows.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

// Values of 15 bits with red lowest. 0x2D68 is red 8, green 11, blue 11, and 0x56B5 is a grey of
// 21 in each part, so the table runs from black to white.
constexpr int COPYRIGHT_COLORS[] = {0x0000, 0x2D68, 0x56B5, 0x7FFF};

// The second pair, 0x03D9, is red 25, green 30 and no blue: a yellow.
constexpr int PRESENTS_OBJECT_COLORS[] = {0x7FFF, 0x7FFF, 0x03D9, 0x03D9};
constexpr int PRESENTS_MORVIP_COLORS[] = {0x7FFF, 0x016D, 0x7197, 0x0000};

/// The first tiles of the shape-shifter's frames, each of 4 x 6 tiles.
constexpr int PRESENTS_MORVIP_OAM_BASES[] = {208, 211, 214, 108, 104, 100, 96, 12, 8, 4, 0};

constexpr int TITLE_BG_FIRST_COLOR = 0x7FFF;
constexpr int TITLE_OB_COLORS[] = {0x7FFF, 0x0CC7, 0x0CC7, 0x0CC7, 0x7FFF, 0x03FF, 0x02DA, 0x0000};
constexpr int TITLE_QUENLOE_FIRST_COLORS[] = {0x0000, 0x0013, 0x7D0F, 0x7D0F};
// The most bytes that may lie between the end of one compressed run and the start of the next.
constexpr int TITLE_RUN_GAP_MAX = 16;

/// The first tiles of the running legend's frames, each of 8 x 6 tiles.
constexpr int TITLE_HALDRITH_FRAMES[] = {0, 8, 128, 136};

// One row down in a frame adds this to the tile number.
constexpr int SHEET_COLUMNS = 16;

// A tile takes 8 bytes a plane, so tile 3 starts at byte 48 of a sheet with two planes and at byte
// 24 of one with a single plane.
bool is_blank_tile(ByteView sheet, int tile, int bits = 2) {
    return is_blank(tile_rows(sheet, std::int64_t{tile} * 8 * bits, bits));
}

/// Whether nothing is drawn in a part of a sheet, which goes on at its top after its last tile.
bool is_blank_frame(ByteView sheet, int first, int columns, int rows) {
    for (int row = 0; row < rows; ++row) {
        for (int column = 0; column < columns; ++column) {
            // The remainder takes a frame from the sheet's end back to its top. At base 208 the
            // six rows start at tiles 208, 224, 240, 0, 16 and 32.
            if (!is_blank_tile(sheet, (first + row * SHEET_COLUMNS + column) % 256)) {
                return false;
            }
        }
    }
    return true;
}

// For an end of 1000 the next run may start from 1000 to 1016. An earlier start would overlap, a
// later one leaves room for something else in between, and a missing offset fails because it is
// negative.
bool follows(std::int64_t next, std::int64_t end) {
    return next >= end && next <= end + TITLE_RUN_GAP_MAX;
}

/// One of the title's compressed sheets, and where it ends in the dump.
struct TitleRun : Result {
    // Owns the unpacked bytes, so a view of them is good only while the run lives.
    Bytes sheet;
    // An offset in the dump, just behind the compressed bytes, not a length.
    std::int64_t end = 0;
};

// Unpacks one sheet and takes its exact size as the proof of its offset. Callers must look at ok
// first, since a run of the wrong size still carries its sheet and its end.
TitleRun read_title_run(const RomFile& rom, const char* name, int at, int tiles) {
    if (at < 0) {
        return {Result::refusal(format_text("The title %s has no address.", name)), {}, {}};
    }
    Gen2Lz lz;
    TitleRun run;
    run.sheet = lz.decompress(rom.bytes(), at);
    // consumed() tells of the call just made, so the decoder has to be kept in a variable here.
    run.end = std::int64_t{at} + lz.consumed();
    const int wanted = tiles * TILE_BYTES_2BPP;
    if (run.sheet.size() != static_cast<std::size_t>(wanted)) {
        // The cast assigns the Result part alone and leaves the other two members as they are.
        static_cast<Result&>(run) = Result::refusal(format_text(
            "The title %s decompressed to %zu bytes, wanted %d.", name, run.sheet.size(), wanted));
    }
    return run;
}

Result check_presents_palettes(const RomFile& rom, const LayoutProfile::KestrunePresents& screen) {
    if (!rom.in_bounds(screen.object_palette, PRESENTS_OBJECT_PALETTE_COLORS * 2)) {
        return Result::refusal("The splash object palette is outside the cartridge.");
    }
    Result colours =
        check_screen_colours(rom, screen.object_palette, PRESENTS_OBJECT_COLORS, "Splash object");
    // The object palette belongs to both kinds of splash. Without a Morvip palette its outcome is
    // final, whether good or bad.
    if (!colours.ok || screen.morvip_palette < 0) {
        return colours;
    }
    if (!rom.in_bounds(screen.morvip_palette, PRESENTS_MORVIP_PALETTE_COLORS * 2)) {
        return Result::refusal("The Morvip palette is outside the cartridge.");
    }
    colours = check_screen_colours(rom, screen.morvip_palette, PRESENTS_MORVIP_COLORS, "Morvip");
    if (!colours.ok) {
        return colours;
    }
    constexpr int FADE_BYTES = PRESENTS_MORVIP_FADE_COLORS * 2;
    if (!rom.in_bounds(screen.morvip_fade, FADE_BYTES)) {
        return Result::refusal("The Morvip fade palette is outside the cartridge.");
    }
    // The fade must touch the logo graphic, so a wrong offset for either is refused.
    if (screen.morvip_fade + FADE_BYTES != screen.gfx) {
        return Result::refusal("The Morvip fade is not in front of the logo graphic.");
    }
    if (rom.u16le(screen.morvip_fade) != PRESENTS_MORVIP_COLORS[PRESENTS_MORVIP_FADE_COLOR]) {
        return Result::refusal("The Morvip fade does not open on the Morvip's own colour.");
    }
    // Both start just outside the range of 0 to 31, so the first colour cannot fail.
    int green = -1, blue = 32;
    for (int i = 0; i < PRESENTS_MORVIP_FADE_COLORS; ++i) {
        const int colour = rom.u16le(screen.morvip_fade + i * 2);
        // Green may not fall and blue may not rise from one colour to the next. The shift comes
        // before the mask: 0x7197 gives green 12 and blue 28, after which green 11 or blue 29
        // would be refused.
        if ((colour >> 5 & 31) < green || (colour >> 10 & 31) > blue) {
            return Result::refusal(
                format_text("Morvip fade colour %d does not run pink to orange.", i));
        }
        green = colour >> 5 & 31;
        blue = colour >> 10 & 31;
    }
    return {};
}

/// Two stars, then a sparkle that closes in from both ends.
Result check_presents_stars(const RomFile& rom, const LayoutProfile::KestrunePresents& screen) {
    if (!rom.in_bounds(screen.stars, PRESENTS_STARS_TILES * TILE_BYTES_2BPP)) {
        return Result::refusal("The splash star graphic is outside the cartridge.");
    }
    // The logo has one plane and the stars have two, so the logo's length is counted with the
    // smaller tile size.
    if (screen.stars != screen.gfx + PRESENTS_GFX_TILES * TILE_BYTES_1BPP) {
        return Result::refusal("The splash stars are not behind the logo graphic.");
    }
    const auto tile = [&](int number) {
        return tile_rows(rom.bytes(), screen.stars + number * TILE_BYTES_2BPP, 2);
    };
    for (int star = 0; star < PRESENTS_STAR_TILES; ++star) {
        if (is_blank(tile(star))) {
            return Result::refusal(format_text("Splash star tile %d is blank.", star));
        }
    }
    // One more than the 64 pixels of a tile, so that the first sparkle passes even when it is
    // full.
    int before = 65;
    for (int sparkle = 0; sparkle < PRESENTS_SPARKLE_TILES; ++sparkle) {
        const TileRows rows = tile(PRESENTS_STAR_TILES + sparkle);
        for (int row = 0; row < 8; ++row) {
            const bool lit = rows[static_cast<std::size_t>(row)] != 0;
            // Sparkle n has ink on rows n to 7 - n and on no others: tile 0 on all eight rows,
            // tile 1 on rows 1 to 6, tile 3 on rows 3 and 4.
            if (lit != (row >= sparkle && row <= 7 - sparkle)) {
                return Result::refusal(
                    format_text("Sparkle tile %d row %d does not close in.", sparkle, row));
            }
        }
        // The rows say nothing about the width, so the number of lit pixels has to shrink as well;
        // an equal number is refused.
        if (lit_pixels(rows) >= before) {
            return Result::refusal(
                format_text("Sparkle tile %d is not smaller than the one before.", sparkle));
        }
        before = lit_pixels(rows);
    }
    return {};
}

Result check_presents_morvip(const RomFile& rom, const LayoutProfile::KestrunePresents& screen) {
    // Reached only when the profile has no star, which is why the message speaks of both.
    if (screen.morvip < 0) {
        return Result::refusal("This cartridge has neither a splash star nor a Morvip.");
    }
    const Bytes sheet = Gen2Lz().decompress(rom.bytes(), screen.morvip);
    constexpr int BYTES = PRESENTS_MORVIP_TILES * TILE_BYTES_2BPP;
    if (sheet.size() != BYTES) {
        return Result::refusal(format_text(
            "The Morvip graphic decompressed to %zu bytes, wanted %d.", sheet.size(), BYTES));
    }
    if (!is_blank_tile(sheet, 0)) {
        return Result::refusal("The Morvip sheet's first tile is not blank.");
    }
    // One drawn tile is enough for a frame to pass. The sheet's size is settled above.
    for (const int base : PRESENTS_MORVIP_OAM_BASES) {
        if (is_blank_frame(sheet, base, 4, 6)) {
            return Result::refusal(format_text("The Morvip sheet is blank at OAM base $%02X.",
                                               static_cast<unsigned>(base)));
        }
    }
    return {};
}

/// The third edition's.
Result check_quenloe_title(const RomFile& rom, const LayoutProfile::Title& title) {
    // Follows the runs in the order of the dump: Haldrith, logo, quenloe, palettes. Each has to be
    // unpacked before the next offset can be judged, because only the decoder knows where it ends.
    const TitleRun legend = read_title_run(rom, "haldrith", title.haldrith, TITLE_HALDRITH_TILES);
    if (!legend.ok) {
        // Only the Result part is returned; the unpacked sheet is dropped.
        return legend;
    }
    constexpr const char* GAP = "The title %s run does not end in front of the next symbol.";
    if (!follows(title.logo, legend.end)) {
        return Result::refusal(format_text(GAP, "haldrith"));
    }
    const TitleRun logo = read_title_run(rom, "logo", title.logo, TITLE_LOGO_TILES);
    if (!logo.ok) {
        return logo;
    }
    if (!follows(title.quenloe, logo.end)) {
        return Result::refusal(format_text(GAP, "logo"));
    }
    const TitleRun edition = read_title_run(rom, "quenloe", title.quenloe, TITLE_QUENLOE_TILES);
    if (!edition.ok) {
        return edition;
    }
    if (!follows(title.palettes, edition.end)) {
        return Result::refusal(format_text(GAP, "quenloe"));
    }
    // Tile 0 must be empty and tile 1 drawn, so a sheet shifted by one tile does not pass.
    if (!is_blank_tile(edition.sheet, 0) || is_blank_tile(edition.sheet, 1)) {
        return Result::refusal("The title quenloe does not open on a blank corner.");
    }
    for (const int frame : TITLE_HALDRITH_FRAMES) {
        if (is_blank_frame(legend.sheet, frame, 8, 6)) {
            return Result::refusal(format_text("The Haldrith sheet is blank at frame $%02X.",
                                               static_cast<unsigned>(frame)));
        }
    }
    // The whole block has to fit, as read_title reads all of it, but only the colours in the table
    // are compared.
    if (!rom.in_bounds(title.palettes, TITLE_PALETTES * TITLE_PALETTE_COLORS * 2)) {
        return Result::refusal("The title palettes are outside the cartridge.");
    }
    return check_screen_colours(rom, title.palettes, TITLE_QUENLOE_FIRST_COLORS, "Title");
}

/// The trail of the first two editions' bird, and the bird itself.
Result check_title_trail(const RomFile& rom, const LayoutProfile::Title& title) {
    const int trail_bytes = title.trail_tiles * TILE_BYTES_2BPP;
    if (!rom.in_bounds(title.trail, trail_bytes)) {
        return Result::refusal("The title trail is outside the cartridge.");
    }
    const ByteView trail = rom.bytes().subspan(static_cast<std::size_t>(title.trail));
    for (int tile = 0; tile < std::max(TITLE_TRAIL_DRAWN_TILES, int{title.trail_tiles}); ++tile) {
        const bool drawn = tile < TITLE_TRAIL_DRAWN_TILES;
        // Equal values mean a fault: a drawn tile that is blank, or a tile behind the drawn ones
        // that is not.
        if (is_blank_tile(trail, tile) == drawn) {
            return Result::refusal(
                format_text("Title trail tile %d is %sblank.", tile, drawn ? "" : "not "));
        }
    }
    // The trail is not compressed and its length is known, so the bird must follow at once,
    // without the gap that follows() allows.
    if (title.bird != title.trail + trail_bytes) {
        return Result::refusal("The title bird is not behind the trail.");
    }
    return read_title_run(rom, "bird", title.bird, title.bird_tiles);
}

Result check_title_palettes(const RomFile& rom, const LayoutProfile::Title& title) {
    constexpr int BG_BYTES = TITLE_BG_PALETTES * TITLE_PALETTE_COLORS * 2;
    if (!rom.in_bounds(title.bg_palette, BG_BYTES)) {
        return Result::refusal("The title palettes are outside the cartridge.");
    }
    // The object palettes are compared colour by colour, the background's only at its first
    // colour. Lying side by side, the two blocks confirm each other's offset.
    if (title.ob_palette != title.bg_palette + BG_BYTES) {
        return Result::refusal("The title object palettes do not follow the background's.");
    }
    if (rom.u16le(title.bg_palette) != TITLE_BG_FIRST_COLOR) {
        return Result::refusal("The title background palette does not open on white.");
    }
    return check_screen_colours(rom, title.ob_palette, TITLE_OB_COLORS, "Title object");
}

/// The first two editions'.
Result check_bc_title(const RomFile& rom, const LayoutProfile& layout) {
    const LayoutProfile::Title& title = layout.title;
    // The bottom half lies ahead of the top half in the dump, so the chain runs from bottom to top
    // to tilemap.
    const TitleRun bottom =
        read_title_run(rom, "logo bottom", title.logo_bottom, TITLE_LOGO_BOTTOM_TILES);
    if (!bottom.ok) {
        return bottom;
    }
    if (!follows(title.logo_top, bottom.end)) {
        return Result::refusal("The title logo's halves are not consecutive.");
    }
    const TitleRun top = read_title_run(rom, "logo top", title.logo_top, TITLE_LOGO_TOP_TILES);
    if (!top.ok) {
        return top;
    }
    // The index needs no test, since read_title_run has insisted on exactly this many tiles.
    if (is_blank_tile(bottom.sheet, TITLE_LOGO_BOTTOM_TILES - 1)) {
        return Result::refusal("The title logo's bottom half ends on a blank tile.");
    }
    if (!follows(title.tilemap, top.end)) {
        return Result::refusal("The title tilemap does not follow the logo.");
    }
    const ByteView tilemap = read_title_tilemap(rom, layout);
    if (tilemap.empty()) {
        return Result::refusal("The title tilemap has no terminator in range.");
    }
    // The end code is already cut off; left in, it would upset the count. With 20 columns, say,
    // 140 bytes are seven whole rows and 141 are refused.
    if (tilemap.size() % TITLE_TILEMAP_COLUMNS != 0) {
        return Result::refusal(
            format_text("The title tilemap is %zu bytes, not whole rows.", tilemap.size()));
    }
    Result trail = check_title_trail(rom, title);
    return trail.ok ? check_title_palettes(rom, title) : trail;
}

} // namespace

Result verify_copyright(const RomFile& rom, const LayoutProfile& layout) {
    const LayoutProfile::Copyright& screen = layout.copyright;
    if (screen.gfx < 0 && screen.string < 0) {
        return {}; // no such screen on this cartridge
    }
    const ByteView tiles = rom.view(screen.gfx, screen.tiles * TILE_BYTES_2BPP);
    if (tiles.empty()) {
        return Result::refusal("The copyright graphic is outside the cartridge.");
    }
    // Every byte is zero when the count of zeros equals the size.
    if (std::ranges::count(tiles, 0) == std::ssize(tiles)) {
        return Result::refusal("The copyright graphic is blank.");
    }
    const ByteView codes = read_copyright_codes(rom, layout);
    if (codes.empty()) {
        return Result::refusal("The copyright string has no terminator.");
    }
    for (const int code : codes) {
        // The line break is no tile and passes by itself. Other codes number the tiles from the
        // first code on: with a first code of $60 and 29 tiles, say, $60 to $7C are allowed.
        if (code != COPYRIGHT_STRING_NEXT &&
            (code < COPYRIGHT_FIRST_CODE || code >= COPYRIGHT_FIRST_CODE + screen.tiles)) {
            return Result::refusal(
                format_text("Copyright string code $%02X is outside its %d tiles.",
                            static_cast<unsigned>(code), int{screen.tiles}));
        }
    }
    if (!rom.in_bounds(screen.palette, COPYRIGHT_PALETTE_COLORS * 2)) {
        return Result::refusal("The copyright palette is outside the cartridge.");
    }
    Result colours =
        check_screen_colours(rom, screen.palette, COPYRIGHT_COLORS, "Copyright palette");
    // Breaks stand between rows, so two of them make three rows.
    const auto rows = static_cast<int>(std::ranges::count(codes, COPYRIGHT_STRING_NEXT)) + 1;
    // A refusal of the colours comes first and is not overwritten by the row count.
    if (colours.ok && rows != COPYRIGHT_STRING_ROWS) {
        return Result::refusal(format_text("The copyright string has %d rows, expected %d.", rows,
                                           COPYRIGHT_STRING_ROWS));
    }
    return colours;
}

Result verify_kestrune_presents(const RomFile& rom, const LayoutProfile& layout) {
    const LayoutProfile::KestrunePresents& screen = layout.kestrune_presents;
    if (screen.gfx < 0 && screen.object_palette < 0) {
        return {}; // no such screen on this cartridge
    }
    const ByteView art = rom.view(screen.gfx, PRESENTS_GFX_TILES * TILE_BYTES_1BPP);
    if (art.empty()) {
        return Result::refusal("The Kestrune logo graphic is outside the cartridge.");
    }
    // With one plane a byte is a row. Ink on the first tile's top row and none on its bottom row
    // rules out an offset that is a few bytes off.
    if (art[0] == 0 || art[7] != 0) {
        return Result::refusal("The Kestrune word strip does not start on a tile.");
    }
    for (int tile = 0; tile < PRESENTS_WORD_TILES; ++tile) {
        if (is_blank_tile(art, tile, 1)) {
            return Result::refusal(format_text("Kestrune word tile %d is blank.", tile));
        }
    }
    // These tiles must be empty at the top, which tells them from the taller ones before them and
    // pins where the second word begins.
    for (int i = 0; i < PRESENTS_SECOND_WORD_TILES; ++i) {
        const int tile = PRESENTS_SECOND_WORD_FIRST + i;
        for (int row = 0; row < PRESENTS_SECOND_WORD_CLEAR_ROWS; ++row) {
            if (art[static_cast<std::size_t>(tile * TILE_BYTES_1BPP + row)] != 0) {
                return Result::refusal(
                    format_text("\"PRESENTS\" tile %d has ink on row %d.", tile, row));
            }
        }
    }
    // Tiles count from zero, so this index is the first one behind the words.
    if (!is_blank_tile(art, PRESENTS_WORD_TILES, 1)) {
        return Result::refusal("The Kestrune logo's first tile is not blank.");
    }
    const ByteView logo = art.subspan(PRESENTS_WORD_TILES * TILE_BYTES_1BPP);
    if (std::ranges::count(logo, 0) == std::ssize(logo)) {
        return Result::refusal("The Kestrune logo graphic is blank.");
    }
    Result palettes = check_presents_palettes(rom, screen);
    if (!palettes.ok) {
        return palettes;
    }
    // The star's offset alone picks the variant; a profile without one must have a Morvip.
    return screen.stars >= 0 ? check_presents_stars(rom, screen)
                             : check_presents_morvip(rom, screen);
}

Result verify_title(const RomFile& rom, const LayoutProfile& layout) {
    const LayoutProfile::Title& title = layout.title;
    if (title.haldrith >= 0) {
        return check_quenloe_title(rom, title);
    }
    // The largest of the four is negative only if all of them are. A single offset that is present
    // calls for the complete title.
    const bool has_none =
        std::max({title.logo_bottom, title.trail, title.bg_palette, title.palettes}) < 0;
    return has_none ? Result() : check_bc_title(rom, layout);
}

} // namespace tavrel::Gen2Import
