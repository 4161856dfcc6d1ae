/*
 * Works out the colours of map tiles and overworld sprites. The public functions pick one of two
 * sets of functions by the cartridge's generation: the first gives all eight slots one palette,
 * the second fills each slot by environment and time of day and then applies animation, roofs,
 * white fill and fade in that order. A fade order is a number that packs four two-bit shade
 * indexes. Nothing is kept between calls, so a caller passes the whole state in Light.
 */
#include "game/data/graphics/palettes.h"

#include <algorithm>

#include "game/data/game_data.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/graphics/sprite_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/records/map_environment.h"
#include "game/gen1/layout/field/map_rules.h"
#include "game/gen1/layout/field_effects.h"
#include "game/rom/rom_registry.h"

namespace tavrel::Gen2WorldPalette {
namespace {

// Codes of a map's header
constexpr int PALETTE_DARK = 4, PALETTE_MASK = 7;

/// What a map's code makes of morning, day, night and dark.
constexpr int BRIGHTNESS_LEVELS[8][4] = {
    {0, 1, 2, 3}, // as it is outside
    {1, 1, 1, 1}, // always day
    {2, 2, 2, 2}, // always night
    {0, 0, 0, 0}, // always morning
    {3, 3, 3, 3}, // dark
    {0, 1, 2, 3}, {0, 1, 2, 3}, {0, 1, 2, 3},
};

using Slots = std::array<int, SLOTS>;
// Each row is a time of day and each column a slot; the values are palette numbers. Slot 3 departs
// from the count by eights: 40 in the morning and by day, 41 at night.
constexpr Slots OUTDOORS[4] = {
    {0, 1, 2, 40, 4, 5, 6, 7},
    {8, 9, 10, 40, 12, 13, 14, 15},
    {16, 17, 18, 41, 20, 21, 22, 23},
    {24, 25, 26, 27, 28, 29, 30, 31},
};
// Morning and day are the same here, and slot 7 takes palette 7 at every time.
constexpr Slots ROOMS[4] = {
    {32, 33, 34, 35, 36, 37, 38, 7},
    {32, 33, 34, 35, 36, 37, 38, 7},
    {16, 17, 18, 19, 20, 21, 22, 7},
    {24, 25, 26, 27, 28, 29, 30, 7},
};
// Plain counting: slot s at time t takes palette 8 * t + s.
constexpr Slots CAVES[4] = {
    {0, 1, 2, 3, 4, 5, 6, 7},
    {8, 9, 10, 11, 12, 13, 14, 15},
    {16, 17, 18, 19, 20, 21, 22, 23},
    {24, 25, 26, 27, 28, 29, 30, 31},
};
// Indexed by the environment, so it needs an entry for each value from 0 to 7 that palette_slots
// lets through.
constexpr const Slots* SLOTS_OF_ENVIRONMENT[] = {OUTDOORS, OUTDOORS, OUTDOORS, ROOMS,
                                                 CAVES,    CAVES,    ROOMS,    CAVES};
constexpr std::size_t WATER_SLOT = 3, CAVE_SLOT = 4, ROOF_SLOT = 6;

/// The animation of a tileset moves one of a palette's colours to its lightest place.
void turn(Palette& palette, int color, int last) {
    // A negative colour means that no animation is running. The size check covers the clamped
    // index: with last 2, colour 3 copies palette[2], and colour 0 changes nothing.
    if (color >= 0 && std::ssize(palette) > last) {
        palette[0] = palette[static_cast<std::size_t>(std::min(color, last))];
    }
}

void color_roofs(const GameData& data, const Gen2WorldMap& map, int time_of_day, Palette& slot) {
    if (!MapEnvironment::is_open(map.environment)) {
        return;
    }
    // The dark time comes after night in the numbering, so it takes the night colours too.
    const Palette roof = data.tilesets().roof_palette(map.group, time_of_day >= TIME_NIGHT);
    // The two roof colours replace the middle ones, 1 and 2; the lightest and the darkest stay
    // those of the slot.
    if (roof.size() == 2 && slot.size() >= 3) {
        std::ranges::copy(roof, slot.begin() + 1);
    }
}

std::array<Palette, SLOTS> one_palette(const GameData& data, const Gen2WorldMap& map,
                                       const Light& light) {
    std::array<Palette, SLOTS> palettes;
    // Here the cave's darkness is part of the order, so a single fade_palette call handles both it
    // and a fade.
    palettes.fill(fade_palette(gen1_map_colors(data, map, light.last_map),
                               gen1_fade_order(light.fade_order, light.palette_offset)));
    return palettes;
}

std::array<Palette, SLOTS> eight_palettes(const GameData& data, const Gen2WorldMap& map,
                                          const Light& light) {
    std::array<Palette, SLOTS> palettes;
    const auto own = data.tilesets().special_map_palettes(map.tileset, map.environment);
    const auto numbers = palette_slots(map.environment, light.time_of_day);
    for (std::size_t slot = 0; slot < palettes.size(); ++slot) {
        // A tileset's own palettes win over the numbered ones. They come as eight or none, so the
        // two kinds never mix.
        palettes[slot] =
            slot < own.size() ? own[slot] : data.tilesets().world_palette(numbers[slot]);
    }
    turn(palettes[WATER_SLOT], light.water_color, 2);
    turn(palettes[CAVE_SLOT], light.cave_color, 1);
    color_roofs(data, map, light.time_of_day, palettes[ROOF_SLOT]);
    // This follows the animation, which also writes colour 0, so the white of slot 0 wins in the
    // water and cave slots.
    for (Palette& palette : palettes) {
        if (light.white_fill && !palette.empty() && !palettes[0].empty()) {
            palette[0] = palettes[0][0];
        }
    }
    // The fade comes last because it picks from the finished colours. A roof put in afterwards
    // would stay bright while the rest fades.
    for (Palette& palette : palettes) {
        palette = fade_palette(palette, light.fade_order);
    }
    return palettes;
}

/// Where a generation has its colours from.
struct Colors {
    bool neighbours_have_their_own; ///< otherwise all is seen in those of where one stands
    std::array<Palette, SLOTS> (*map)(const GameData& data, const Gen2WorldMap& map,
                                      const Light& light);
    Palette (*sprite)(const GameData& data, const Gen2WorldMap& map, int palette,
                      const Light& light);
};

constexpr Colors FIRST_GENERATION = {
    .neighbours_have_their_own = false,
    .map = one_palette,
    .sprite =
        [](const GameData& data, const Gen2WorldMap& map, int /*palette*/, const Light& light) {
            // The fade order is left out on purpose of the rule that sprites keep their colours; a
            // cave's darkness still reaches them.
            return gen1_object_colors(gen1_map_colors(data, map, light.last_map),
                                      light.palette_offset);
        },
};

constexpr Colors SECOND_GENERATION = {
    .neighbours_have_their_own = true,
    .map = eight_palettes,
    .sprite =
        [](const GameData& data, const Gen2WorldMap& /*map*/, int palette, const Light& light) {
            return data.sprites().overworld_sprite_palette(palette, light.time_of_day);
        },
};

const Colors& colors_of(const GameData& data) {
    return data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION : SECOND_GENERATION;
}

} // namespace

int map_time_of_day(int map_palette, int clock_time, bool flash) {
    // A dark map ignores the clock: light raises it to night, not to day.
    if (is_dark(map_palette)) {
        return flash ? TIME_NIGHT : TIME_DARK;
    }
    // The mask keeps the row within 0 to 7 and the clamp the column within 0 to 3. Code 1 at night
    // gives day.
    return BRIGHTNESS_LEVELS[map_palette & PALETTE_MASK]
                            [std::clamp(clock_time, TIME_MORNING, TIME_DARK)];
}

bool is_dark(int map_palette) {
    return map_palette == PALETTE_DARK;
}

Palette fade_palette(const Palette& palette, int order) {
    Palette faded = palette;
    for (std::size_t shade = 0; palette.size() >= 4 && shade < 4; ++shade) {
        // Reads from the original, since the copy is already partly changed. Order 249 is 11 11 10
        // 01 in bits, so shades 0 to 3 become 1, 2, 3, 3: one step darker.
        faded[shade] = palette[static_cast<std::size_t>(order >> (2 * shade) & 3)];
    }
    return faded;
}

Palette text_palette(int order) {
    // Under order 144 the shades take entries 0, 0, 1 and 2, which leaves only the darkest one
    // black.
    return fade_palette({WHITE, WHITE, BLACK, BLACK}, order);
}

Palette poison_flash_palette() {
    constexpr float FULL = 31;
    // Four equal entries, so whatever is drawn with them becomes one flat colour. The channels are
    // given in steps of 31.
    return Palette(4, {28 / FULL, 21 / FULL, 31 / FULL, 1});
}

std::array<int, SLOTS> palette_slots(int environment, int time_of_day) {
    return SLOTS_OF_ENVIRONMENT[std::clamp(environment, 0, 7)]
                               [std::clamp(time_of_day, TIME_MORNING, TIME_DARK)];
}

const Gen2WorldMap& colored_like(const GameData& data, const Gen2WorldMap& seen,
                                 const Gen2WorldMap& here) {
    // Returns one of its two arguments by reference, so the result lives no longer than that map.
    return colors_of(data).neighbours_have_their_own ? seen : here;
}

std::array<Palette, SLOTS> map_palettes(const GameData& data, const Gen2WorldMap& map,
                                        const Light& light) {
    return colors_of(data).map(data, map, light);
}

Palette overworld_sprite_colors(const GameData& data, const Gen2WorldMap& map, int palette,
                                const Light& light) {
    return colors_of(data).sprite(data, map, palette, light);
}

Palette gen1_map_colors(const GameData& data, const Gen2WorldMap& map, int last_map) {
    return data.tilesets().world_palette(
        Gen1Layout::overworld_palette(data.id(), map.number, map.tileset, last_map));
}

Palette gen1_object_colors(const Palette& map_colors, int palette_offset) {
    return fade_palette(map_colors,
                        Gen1Layout::vk_palette(palette_offset, Gen1Layout::FADE_PAL_OBJECT));
}

int gen1_fade_order(int order, int palette_offset) {
    // The identity order stands for no fade, and then the cave's order applies. Any other value,
    // such as 144, is returned as it is.
    return order == FADE_IDENTITY
               ? Gen1Layout::vk_palette(palette_offset, Gen1Layout::FADE_PAL_BACKGROUND)
               : order;
}

} // namespace tavrel::Gen2WorldPalette
