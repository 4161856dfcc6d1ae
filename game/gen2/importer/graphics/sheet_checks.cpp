/*
 * Decides whether a dump holds the expected fonts, frames and battle graphics at the offsets of a
 * layout, by testing features that their pixels must have. Each check returns either an empty
 * result or a refusal that names the first mismatch, and the verify functions at the end pass on
 * the first refusal they meet. The checks share no state, so one can be changed without regard to
 * the others. In the font and frame checks, the bounds are tested before any tile is read.
 */
#include <optional>
#include <set>

#include "game/core/text.h"
#include "game/gen2/importer/graphics/palette_reader.h"
#include "game/gen2/importer/layout_checks.h"
#include "game/gen2/layout/screens/screen_offsets.h"
#include "game/import/codecs/tile_rows.h"
#include "game/import/codecs/vell_tiles.h"
#include "game/import/layout/shared_content.h"
#include "game/import/text/gen2_text.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

constexpr int SOLID_ROW = 0xFF; ///< no letter fills a whole row

Result check_extra_font(const RomFile& rom, const LayoutProfile& layout) {
    const int font = font_extra_offset(layout);
    if (!rom.in_bounds(font, FONT_EXTRA_TILES * TILE_BYTES_2BPP)) {
        return Result::refusal("FontExtra runs past the end of the dump.");
    }
    // The sheet starts with the glyph of FONT_EXTRA_FIRST_CODE, so a code becomes a tile by its
    // distance from that one. The bounds test above covers only codes within FONT_EXTRA_TILES.
    const auto glyph = [&](int code) {
        return tile_rows(rom.bytes(), font + (code - FONT_EXTRA_FIRST_CODE) * TILE_BYTES_2BPP, 2);
    };
    // Only this range must have ink. Blank tiles elsewhere in the sheet do not cause a refusal,
    // apart from the ellipsis below.
    for (int code = FONT_EXTRA_LOADED_FIRST; code <= FONT_EXTRA_LOADED_LAST; ++code) {
        if (is_blank(glyph(code))) {
            return Result::refusal(format_text("FontExtra: code $%02X has no glyph.", code));
        }
    }
    // Three dots on the line, nothing above or below.
    constexpr std::size_t DOTS = 6;
    TileRows ellipsis = glyph(Gen2Text::ELLIPSIS_CODE);
    // Takes row 6 out of the copied tile and leaves 0 there, so that one blank test then covers
    // the seven other rows.
    const bool has_dots = std::exchange(ellipsis[DOTS], 0) != 0;
    if (!has_dots || !is_blank(ellipsis)) {
        return Result::refusal(
            format_text("FontExtra: $%02X is not the ellipsis.", Gen2Text::ELLIPSIS_CODE));
    }
    return {};
}

Result check_frame(const RomFile& rom, int offset, int frame) {
    if (!rom.in_bounds(offset, FRAME_TILES * TILE_BYTES_1BPP)) {
        return Result::refusal(format_text("Frame %d runs past the end of the dump.", frame));
    }
    const auto tile = [&](int part) {
        return tile_rows(rom.bytes(), offset + part * TILE_BYTES_1BPP, 1);
    };
    // The upper border may start at the third row at the earliest; ink in row 0 or 1 of any of its
    // three tiles is a refusal.
    for (const int part : {FRAME_TOP_LEFT, FRAME_HORIZONTAL, FRAME_TOP_RIGHT}) {
        for (std::size_t row = 0; row < 2; ++row) {
            if (tile(part)[row] != 0) {
                return Result::refusal(
                    format_text("Frame %d tile %d has ink on row %d of its top edge.", frame, part,
                                static_cast<int>(row)));
            }
        }
    }
    // The first row of a bottom corner continues the side above it. It must therefore have ink,
    // and be the same in both corners.
    const int left = tile(FRAME_BOTTOM_LEFT)[0], right = tile(FRAME_BOTTOM_RIGHT)[0];
    if (left == 0 || left != right) {
        return Result::refusal(format_text("Frame %d corners do not meet its sides ($%02X, $%02X).",
                                           frame, left, right));
    }
    const TileRows side = tile(FRAME_VERTICAL);
    // The row may be anywhere in the tile, since a side can have a pattern: with corners that
    // start with $24, one side row of $24 is enough.
    if (std::ranges::find(side, left) == side.end()) {
        return Result::refusal(
            format_text("Frame %d side never draws $%02X, which its corners do.", frame, left));
    }
    return {};
}

// Shade 0 counts as paper and every other shade as ink, however dark.
int ink_of(const PixelBuffer& pixels) {
    return static_cast<int>(pixels.pixels.size() - std::ranges::count(pixels.pixels, 0));
}

/// A bar of tiles, each with two more pixels than the one before.
Result check_bar(const RomFile& rom, int offset, int levels, const char* name) {
    int expected = 0;
    for (int level = 0; level < levels; ++level) {
        // The sum is made in 64 bits, so a large offset cannot overflow an int.
        const int ink = ink_of(
            VellTiles::decode_tile(rom.bytes(), std::int64_t{offset} + level * TILE_BYTES_2BPP));
        // The empty level has nothing to be compared with. It only has to show some ink, its
        // outline, and that number becomes the base for the rest.
        if (level == 0 && ink == 0) {
            return Result::refusal(format_text("%s: the empty level has no ink.", name));
        }
        if (level > 0 && ink != expected) {
            return Result::refusal(format_text("%s: level %d has %d pixels, expected %d.", name,
                                               level, ink, expected));
        }
        // With 14 pixels at level 0, level 1 must have 16 and level 2 must have 18. Only the
        // amount of ink is tested, not where it lies.
        expected = ink + BAR_STEP_PIXELS;
    }
    return {};
}

/// The first pixel, rows first, that is not of the shade that `wanted` gives for it.
template <typename Wanted>
std::optional<Point> first_other_pixel(const PixelBuffer& tile, Wanted wanted) {
    for (int y = 0; y < VellTiles::TILE_HEIGHT; ++y) {
        for (int x = 0; x < VellTiles::TILE_WIDTH; ++x) {
            if (tile.at(x, y) != wanted(x, y)) {
                return Point{x, y};
            }
        }
    }
    return std::nullopt;
}

Result check_minimize_pic(const RomFile& rom, const LayoutProfile& layout) {
    const PixelBuffer tile = VellTiles::decode_tile(rom.bytes(), layout.minimize_pic);
    const auto found = first_other_pixel(tile, [](int x, int y) {
        // The leftmost pixel is bit 7. For a row of 0b00011000, column 3 shifts by 4 and finds a
        // 1, which wants INK, while column 0 shifts by 7 and finds a 0. A shade between the two is
        // a mismatch.
        return MINIMIZE_PIC_ROWS[static_cast<std::size_t>(y)] >> (7 - x) & 1 ? VellTiles::INK : 0;
    });
    return !found ? Result()
                  : Result::refusal(format_text("Minimize pic: row %d column %d is colour %d.",
                                                found->y, found->x, tile.at(found->x, found->y)));
}

Result check_egg_hatch(const RomFile& rom, const LayoutProfile& layout) {
    for (int index = 0; index < EGG_HATCH_TILES; ++index) {
        const auto found =
            first_other_pixel(VellTiles::decode_tile(rom.bytes(), std::int64_t{layout.egg_hatch} +
                                                                      index * TILE_BYTES_2BPP),
                              [index](int x, int y) {
                                  // The expected pixels are digits in strings, eight strings for
                                  // each tile: row 2 of tile 1 is string 10, and a '3' there means
                                  // shade 3.
                                  return EGG_HATCH_ROWS[static_cast<std::size_t>(index * 8 + y)]
                                                       [static_cast<std::size_t>(x)] -
                                         '0';
                              });
        if (found) {
            return Result::refusal(
                format_text("Egg hatch tile %d: row %d column %d.", index, found->y, found->x));
        }
    }
    return {};
}

Result check_stats_tiles(const RomFile& rom, const LayoutProfile& layout) {
    constexpr int DIVIDER = 0b11000000;
    const auto rows = [&](int tile) {
        return tile_rows(rom.bytes(),
                         std::int64_t{stats_tiles_offset(layout)} + tile * TILE_BYTES_2BPP, 2);
    };
    const TileRows divider = rows(0);
    // Each row has to be just the two leftmost pixels, so the number of matching rows must be that
    // of all rows.
    if (std::ranges::count(divider, DIVIDER) != std::ssize(divider)) {
        return Result::refusal("Stats tiles: the vertical divider is not two columns wide.");
    }
    return is_blank(rows(STATS_SHINY_TILE))
               ? Result::refusal("Stats tiles: the shiny icon is blank.")
               : Result();
}

Result check_status_box(const RomFile& rom, int offset, int tiles, const char* name) {
    std::set<TileRows> seen;
    for (int tile = 0; tile < tiles; ++tile) {
        const TileRows rows =
            tile_rows(rom.bytes(), std::int64_t{offset} + tile * TILE_BYTES_1BPP, 1);
        if (is_blank(rows)) {
            return Result::refusal(format_text("%s tile %d is blank.", name, tile));
        }
        // The set refuses a tile that it already holds, so a run of equal tiles, such as filler,
        // fails at its second one.
        if (!seen.insert(rows).second) {
            return Result::refusal(format_text("%s tile %d repeats an earlier one.", name, tile));
        }
    }
    return {};
}

} // namespace

Result verify_font(const RomFile& rom, const LayoutProfile& layout) {
    const int font = font_offset(layout);
    // The view is empty when the range does not fit the dump, which makes this the bounds test for
    // all glyph reads below.
    const ByteView glyphs = rom.view(font, FONT_TILES * TILE_BYTES_1BPP);
    if (glyphs.empty()) {
        return Result::refusal("Font runs past the end of the dump.");
    }
    const auto has_glyph = [&](int code) {
        return !is_blank(
            tile_rows(glyphs, std::int64_t{code - FONT_FIRST_CODE} * TILE_BYTES_1BPP, 1));
    };
    for (const SharedContent::CodeRun& run : FONT_INK_RUNS) {
        for (int code = run.first; code <= run.last; ++code) {
            if (!has_glyph(code)) {
                return Result::refusal(format_text("Font: code $%02X (%s) has no glyph.", code,
                                                   std::string(Gen2Text::character(code)).c_str()));
            }
        }
    }
    // The opposite test: ink under a code that has no character means that the data is something
    // else or is shifted.
    for (const SharedContent::CodeRun& run : FONT_BLANK_RUNS) {
        for (int code = run.first; code <= run.last; ++code) {
            if (has_glyph(code)) {
                return Result::refusal(
                    format_text("Font: code $%02X has a glyph but no character.", code));
            }
        }
    }
    // At one bit per pixel each byte is one row, so the position in the message leads to the tile:
    // byte 83 is row 3 of tile 10.
    const auto solid = std::ranges::find(glyphs, SOLID_ROW);
    if (solid != glyphs.end()) {
        return Result::refusal(format_text("Font: solid row at byte %d; not font data.",
                                           static_cast<int>(solid - glyphs.begin())));
    }
    return check_extra_font(rom, layout);
}

Result verify_frames(const RomFile& rom, const LayoutProfile& layout) {
    std::set<Bytes> seen;
    for (int frame = 0; frame < FRAME_COUNT; ++frame) {
        const int offset = frame_offset(layout, frame);
        // Comes before the slice below, because it also proves that the whole frame lies within
        // the dump.
        Result result = check_frame(rom, offset, frame);
        if (!result.ok) {
            return result;
        }
        // Whole frames are compared byte by byte; two that share only some tiles are still
        // different.
        if (!seen.insert(rom.slice(offset, FRAME_TILES * TILE_BYTES_1BPP)).second) {
            return Result::refusal(format_text("Frame %d repeats an earlier frame.", frame));
        }
    }
    return {};
}

Result verify_battle_graphics(const RomFile& rom, const LayoutProfile& layout) {
    // These lambdas have the signature of a layout check, so they can stand in the list below
    // beside the named ones. They must capture nothing, or they would not convert to function
    // pointers. The HP bar is part of the battle font, while the exp bar has its own offset.
    const auto bars = [](const RomFile& dump, const LayoutProfile& profile) {
        Result result = check_bar(dump, profile.battle_font + HP_BAR_FIRST_TILE * TILE_BYTES_2BPP,
                                  HP_BAR_LEVELS, "HP bar");
        return result.ok ? check_bar(dump, profile.exp_bar, EXP_BAR_LEVELS, "exp bar") : result;
    };
    const auto boxes = [](const RomFile& dump, const LayoutProfile& profile) {
        Result result = check_status_box(dump, profile.enemy_hud, ENEMY_HUD_TILES, "enemy_hud");
        return result.ok
                   ? check_status_box(dump, profile.player_hud, PLAYER_HUD_TILES, "player_hud")
                   : result;
    };
    // The order decides only which refusal is reported when several checks would fail.
    for (LayoutCheck::Function* check : std::initializer_list<LayoutCheck::Function*>{
             check_battle_palettes, bars, check_minimize_pic, check_egg_hatch, check_stats_tiles,
             boxes}) {
        if (Result result = check(rom, layout); !result.ok) {
            return result;
        }
    }
    return {};
}

} // namespace tavrel::Gen2Import
