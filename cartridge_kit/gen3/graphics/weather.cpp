/*
 * Computes the weather's pictures and colours from formulas instead of reading drawings.
 * write_weather() places a palette, then one block with all sheets, then the colour tables for
 * heat if the cartridge has a place for them. The sheets lie behind each other with nothing
 * between them, so their order and sizes are the layout: a change to one moves all that follow.
 */
#include <algorithm>
#include <array>
#include <cmath>

#include "cartridge_kit/gen3/gen3_kit.h"
#include "cartridge_kit/gen3/graphics/brush.h"
#include "cartridge_kit/gen3/graphics/wide_graphics.h"

namespace tavrel {

namespace {

constexpr int FULL = 64;

/// Sixteen colours from one to another.
Bytes ramp(const Color& from, const Color& to) {
    WidePalette colours;
    for (std::size_t i = 0; i < colours.size(); ++i) {
        // Divided by 15, not 16, so that the last colour is exactly `to`.
        colours[i] = mixed(from, to, static_cast<float>(i) / 15);
    }
    return wide_colours(colours);
}

/// Soft clouds that go on at the other side; `level` of 0 to 1 says how much of the sky is thin.
PixelBuffer haze(double level, int lean, int depth) {
    PixelBuffer picture(FULL, FULL);
    for (int y = 0; y < FULL; ++y) {
        for (int x = 0; x < FULL; ++x) {
            const double turn = 6.28318530717958648 / FULL;
            // Each wave takes x and y times whole numbers, so it repeats after 64 pixels and
            // opposite edges fit together. A broken factor would show a seam.
            const double waves = std::sin((x + lean * y) * turn) + std::sin(y * turn * 2) * 0.7 +
                                 std::sin((2 * x - y) * turn) * 0.5 +
                                 std::cos((3 * x + 2 * y) * turn) * 0.3;
            // Brings the waves to about 0 to 1, takes the thin part off and stretches the rest, so
            // `level` must stay below 1. With level 0.2 and depth 9, waves of 0 give 0.3 * 9 /
            // 0.8, which is colour 3. The lower bound of 1 keeps every pixel from being clear.
            const double thick = (waves / 2.5 + 1) / 2 - level;
            picture.set(x, y,
                        static_cast<std::uint8_t>(
                            std::clamp(static_cast<int>(thick * depth / (1 - level)), 1, 15)));
        }
    }
    return picture;
}

/// Specks that drift: few and small, or a whole storm.
PixelBuffer specks(int side, int step, int first, int length) {
    PixelBuffer picture(side, side);
    for (int i = 0; i < side * side; i += step) {
        // The factors scatter the specks without chance, so each build draws the same ones: on a
        // side of 64, i = 97 lands at x 52, y 1.
        const int x = (i * 7 + i / side * 13) % side, y = i / side;
        for (int part = 0; part < length; ++part) {
            // A speck runs to the right and sinks one row every three pixels. Both remainders
            // carry it over the edge to the other side, and its colour is one of four from `first`
            // on.
            picture.set((x + part) % side, (y + part / 3) % side,
                        static_cast<std::uint8_t>(first + (i / step) % 4));
        }
    }
    return picture;
}

void add(KitBlock& sheets, const PixelBuffer& picture) {
    sheets.add(wide_tiles(picture));
}

/// A drop as it falls, then five pictures of how it bursts.
void add_rain(KitBlock& sheets) {
    constexpr int DROP = 12, PICTURES = 6;
    for (int i = 0; i < PICTURES; ++i) {
        PixelBuffer picture(16, 32);
        if (i == 0) {
            for (int y = 4; y < 28; ++y) {
                // The drop slants from x 10 at the top to x 5 at the bottom, in colours 12 and 13
                // by turns.
                picture.set(11 - y / 4, y, static_cast<std::uint8_t>(DROP + y % 2));
            }
        } else {
            // The ring's sizes grow from 2.9 and 1.7 in the first burst to 6.5 and 3.7 in the
            // fifth, while two splashes move apart.
            Brush{picture}.ring(8, 26, 2 + i * 0.9, 1.2 + i * 0.5, DROP);
            picture.set(6 - i / 2, 23 - i % 3, DROP + 1);
            picture.set(10 + i / 2, 23 - (i + 1) % 3, DROP + 1);
        }
        add(sheets, picture);
    }
}

void write_sheets(Gen3Kit& kit) {
    KitBlock sheets;
    sheets.add(ramp({0.75F, 0.82F, 0.9F}, {1, 1, 1}));              // of the clouds
    sheets.add(ramp({0.62F, 0.48F, 0.26F}, {0.95F, 0.82F, 0.52F})); // of the sand
    add(sheets, haze(0.2, 1, 9));
    add(sheets, haze(0.2, 0, 9));
    PixelBuffer cloud(FULL, FULL);
    for (const auto [x, y, size] : {std::array{22, 36, 16}, {42, 34, 18}, {32, 26, 15}}) {
        Brush{cloud}.disc(x, y, size, size * 0.6, 9);
    }
    // The smaller, brighter discs come second and sit a little higher, which leaves a darker rim
    // below. Drawn first, they would be covered.
    for (const auto [x, y, size] : {std::array{21, 34, 13}, {41, 32, 15}, {32, 24, 12}}) {
        Brush{cloud}.disc(x, y, size, size * 0.55, 14);
    }
    add(sheets, cloud);
    for (const double size : {1.6, 2.4}) { // two flakes
        PixelBuffer flake(8, 8);
        Brush{flake}.disc(4, 4, size, size, 15);
        add(sheets, flake);
    }
    for (const double size : {2.0, 3.0}) { // two bubbles
        PixelBuffer bubble(8, 8);
        Brush{bubble}.ring(4, 4, size, size, 14);
        add(sheets, bubble);
    }
    // Steps of 97 and 89 start 43 and 47 specks, so the two sheets differ.
    add(sheets, specks(FULL, 97, 11, 2));
    add(sheets, specks(FULL, 89, 11, 2));
    add_rain(sheets);
    add(sheets, specks(FULL, 13, 6, 6));
    PixelBuffer swirl(32, 32);
    for (const int size : {14, 10, 6}) {
        Brush{swirl}.ring(16, 16, size, size * 0.5, 6 + size / 2);
    }
    add(sheets, swirl);
    kit.place_table("weather_sheets", std::move(sheets));
}

/// What a colour becomes in the heat: so strong as its table is far along.
using HeatTable = std::array<int, 4096>;
HeatTable heat(int table) {
    HeatTable colours{};
    for (int i = 0; i < std::ssize(colours); ++i) {
        const auto channel = [&](int shift, double glow) {
            // Four bits of the number become an odd value from 1 to 31. Red grows most and blue
            // least: a red of 8 is 17, which becomes 18 in the first table and 24 in the last. The
            // bound of 31 keeps a channel out of its neighbour's bits.
            const int value = (i >> shift & 15) * 2 + 1;
            return std::clamp(static_cast<int>(value * (1 + glow * (table + 1) / 6)), 1, 31);
        };
        colours[static_cast<std::size_t>(i)] =
            channel(0, 0.45) | channel(4, 0.3) << 5 | channel(8, 0.1) << 10;
    }
    return colours;
}

/// The first editions keep how each colour differs from the one before it, and each table from the
/// one before that.
void write_drought(Gen3Kit& kit) {
    constexpr int TABLES = 6;
    KitBlock ready, pointers;
    HeatTable before{};
    for (int table = 0; table < TABLES; ++table) {
        const HeatTable colours = heat(table);
        KitBlock differences;
        for (std::size_t i = 0; i < colours.size(); ++i) {
            ready.add_word(colours[i]);
            // Only the very first entry counts from 0; the rest of the first table needs the entry
            // before it, and later tables need the same entry one table earlier.
            const int base = table > 0 ? before[i] : i > 0 ? colours[i - 1] : 0;
            differences.add_word(colours[i] - base);
        }
        // Must follow the loop, which still compares with the table before.
        before = colours;
        if (kit.has_table("drought_palette_pointers")) {
            pointers.add_pointer(kit.label_of("heat", wide_pack(differences.bytes)));
        }
    }
    // The packed differences go first; the plain colours are placed only where there is no pointer
    // table.
    if (kit.has_table("drought_palette_pointers")) {
        kit.place_table("drought_palette_pointers", std::move(pointers));
    } else if (kit.has_table("drought_colors")) {
        kit.place_table("drought_colors", std::move(ready));
    }
}

} // namespace

void Gen3Topics::write_weather(Gen3Kit& kit) {
    kit.place_table("weather_palette", ramp({0.45F, 0.5F, 0.58F}, {0.95F, 0.98F, 1}));
    write_sheets(kit);
    write_drought(kit);
}

} // namespace tavrel
