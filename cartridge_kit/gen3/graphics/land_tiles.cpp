/*
 * Turns land tiles of four shades into pictures of up to seven colours, and builds the palettes
 * those colours index. Both rest on one layout: two kinds of land share a palette, the even kind
 * from index 1 and the odd one from index 8, with four plain shades followed by three mixtures. If
 * the numbering in softened changes, land_palettes has to change with it. The figure tiles stand
 * apart and use two fixed indexes.
 */
#include "cartridge_kit/gen3/graphics/land_tiles.h"

#include <algorithm>

#include "cartridge_kit/country_words.h"
#include "cartridge_kit/gen3/graphics/wide_graphics.h"
#include "game/core/handheld.h"

namespace tavrel {

namespace {

/// Two kinds of land share a palette: four shades each, and what lies between those.
constexpr int KINDS = 8, SHADES = 4, RAMP = 7;

} // namespace

PixelBuffer softened(const LandTile& tile, bool clear) {
    PixelBuffer picture(TILE, TILE);
    // Kind 3 starts at 1 + 1 * 7 = 8, the second half of palette 1, which land_palette_of(3)
    // gives.
    const int first = 1 + tile.colours % 2 * RAMP;
    const auto shade = [&](int x, int y) {
        // Beyond the edge the nearest pixel answers, so a border pixel meets its own shade there,
        // which does not count towards melting.
        return tile.picture.at(std::clamp(x, 0, TILE - 1), std::clamp(y, 0, TILE - 1));
    };
    for (int y = 0; y < TILE; ++y) {
        for (int x = 0; x < TILE; ++x) {
            const int own = shade(x, y);
            // At least two of the four neighbours must be exactly one shade higher. Shade 1
            // between two pixels of shade 2 becomes 4 + 1 = 5, the mixture of shades 1 and 2.
            const bool melts = own + 1 < SHADES &&
                               (shade(x - 1, y) == own + 1) + (shade(x + 1, y) == own + 1) +
                                       (shade(x, y - 1) == own + 1) + (shade(x, y + 1) == own + 1) >
                                   1;
            const int colour = melts ? SHADES + own : own;
            // The test is on the original shade, so with clear a melting pixel of shade 0 is left
            // out too.
            picture.set(x, y, static_cast<std::uint8_t>(clear && own == 0 ? 0 : first + colour));
        }
    }
    return picture;
}

Bytes land_palettes(Gen3Kit& kit, std::string_view place) {
    std::array<std::array<Color, SHADES>, KINDS> kinds{};
    // The second file is read later, so its row for the same place and land wins.
    for (const char* file : {"land/colours.txt", "wide/land_colours.txt"}) {
        const std::vector<SourceLine> lines = kit.country(file);
        for (const Statement& section : statements_of(lines)) {
            for (const Statement& row : statements_of(section.below)) {
                const std::vector<std::string_view> words = words_of(row);
                const auto kind = std::ranges::find(land_colours(), words[0]);
                // The word count keeps the copy within four shades. Rows that do not fit are
                // passed over without a complaint.
                if (section.text == place && kind != land_colours().end() &&
                    words.size() == SHADES + 1) {
                    std::transform(
                        words.begin() + 1, words.end(),
                        kinds[static_cast<std::size_t>(kind - land_colours().begin())].begin(),
                        colour_word);
                }
            }
        }
    }
    Bytes bytes;
    for (std::size_t first = 0; first < KINDS; first += 2) {
        WidePalette palette;
        palette.fill(BLACK);
        for (std::size_t kind = 0; kind < 2; ++kind) {
            const auto& shades = kinds[first + kind];
            for (std::size_t i = 0; i < SHADES; ++i) {
                palette[1 + kind * RAMP + i] = shades[i];
                if (i + 1 < SHADES) {
                    palette[1 + kind * RAMP + SHADES + i] = mixed(shades[i], shades[i + 1], 0.45F);
                }
            }
        }
        const Bytes colours = wide_colours(palette);
        bytes.insert(bytes.end(), colours.begin(), colours.end());
    }
    return bytes;
}

int land_palette_of(int kind) {
    return kind / 2;
}

PixelBuffer digit_tile(int number) {
    constexpr std::string_view DIGITS[] = {"####.##.##.####", ".#.##..#..#.###", "##...#.#.#..###",
                                           "##...#.#...###.", "#.##.####..#..#", "####..##...###.",
                                           ".###..####.####", "###..#.#..#..#.", "####.#####.####",
                                           "####.####..###."};
    constexpr int LIGHT = 1, LINE = 4;
    PixelBuffer picture(TILE, TILE);
    // The light field leaves one pixel around the figure, which spans columns 2 to 4 and rows 2 to
    // 6.
    picture.fill({1, 1, 5, 7}, LIGHT);
    for (int i = 0; i < 15; ++i) {
        if (DIGITS[number][static_cast<std::size_t>(i)] == '#') {
            picture.set(2 + i % 3, 2 + i / 3, LINE);
        }
    }
    return picture;
}

} // namespace tavrel
