#include "game/data/graphics/palettes.h"

#include <gtest/gtest.h>

#include "game/data/records/gen2_world_map.h"
#include "test_game/test_game.h"

namespace tavrel {
namespace {

using namespace Gen2WorldPalette;

/// Palette n has the colours 4n to 4n + 3, by their red.
List palettes(int count) {
    List rows;
    for (int number = 0; number < count; ++number) {
        List row;
        for (int color = 0; color < 4; ++color) {
            // Packs the number into red, the low five bits, and green, the next five. Palette 41
            // starts at 164: red 4, green 5.
            row.push_back((number * 4 + color) % 32 | (number * 4 + color) / 32 << 5);
        }
        rows.push_back(row);
    }
    return rows;
}

// Undoes the packing above; rounding absorbs the error of the float channels.
int number_of(const Color& color) {
    return static_cast<int>(std::lround(color.r * 31)) +
           32 * static_cast<int>(std::lround(color.g * 31));
}

TEST(Palettes, MapsSetTheirOwnTimeOfDay) {
    EXPECT_EQ(map_time_of_day(0, TIME_NIGHT), TIME_NIGHT);
    EXPECT_EQ(map_time_of_day(9, TIME_NIGHT), TIME_DAY);
    EXPECT_EQ(map_time_of_day(4, TIME_DAY), TIME_DARK);
    // The extra flag lifts the dark of setting 4 to night.
    EXPECT_EQ(map_time_of_day(4, TIME_DAY, true), TIME_NIGHT);
    EXPECT_EQ(map_time_of_day(7, 9), TIME_DARK);
}

TEST(Palettes, FadeByOrder) {
    Palette five = {WHITE, BLACK, MAGENTA, {0, 1, 0, 1}, {0, 0, 1, 1}};
    EXPECT_EQ(fade_palette(five, FADE_IDENTITY), five);
    // An order holds two bits per colour, lowest first, and leaves a fifth colour alone. 144 is
    // binary 10010000, so the third colour takes entry 1, black.
    EXPECT_EQ(fade_palette(five, 0), (Palette{WHITE, WHITE, WHITE, WHITE, five[4]}));
    EXPECT_EQ(fade_palette(five, 144)[2], BLACK);
    EXPECT_EQ(text_palette(255), Palette(4, BLACK));
    EXPECT_EQ(text_palette(0), Palette(4, WHITE));
}

TEST(Palettes, ColourAMapByItsSurroundings) {
    const TestGame game =
        TestGameBuilder("quenloe")
            .section(RomCache::WORLD_PALETTES, palettes(42))
            .section(RomCache::WORLD_ROOFS,
                     Record{{"palettes", List{List(), List{1000, 1001, 1002, 1003}}}})
            .build();
    Gen2WorldMap town;
    town.group = 1;
    town.environment = 1;
    auto slots = map_palettes(*game, town, {.time_of_day = TIME_NIGHT});
    // The number 65 means palette 16, colour 1.
    EXPECT_EQ(number_of(slots[0][1]), 16 * 4 + 1);
    EXPECT_EQ(number_of(slots[3][0]), 41 * 4) << "the sea has colours of its own";
    const Palette by_night = slots[6];
    slots = map_palettes(*game, town, {.time_of_day = TIME_DAY, .water_color = 5});
    // A water colour of 5 is held at index 2.
    EXPECT_EQ(slots[3][0], slots[3][2]) << "no further than the third";
    EXPECT_NE(slots[6][1], by_night[1]);

    town.environment = 3;
    slots = map_palettes(*game, town, {.time_of_day = TIME_DAY, .white_fill = true});
    EXPECT_EQ(number_of(slots[6][1]), 38 * 4 + 1) << "no roofs indoors";
    EXPECT_EQ(number_of(slots[5][0]), 32 * 4);
}

TEST(Palettes, Gen1DarkensCavesUnlessAFadeRuns) {
    EXPECT_EQ(gen1_fade_order(FADE_IDENTITY, 0), FADE_IDENTITY);
    // In 254 the first colour takes entry 2 and the rest entry 3; the running fade 64 is left as
    // it is.
    EXPECT_EQ(gen1_fade_order(FADE_IDENTITY, 6), 254);
    EXPECT_EQ(gen1_fade_order(64, 6), 64);
    const Palette map = {WHITE, MAGENTA, {0, 1, 0, 1}, BLACK};
    // Objects take the entries 0, 0, 1 and 3 of the map's palette.
    EXPECT_EQ(gen1_object_colors(map), (Palette{WHITE, WHITE, MAGENTA, BLACK}));
}

} // namespace
} // namespace tavrel
