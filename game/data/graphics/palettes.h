#pragma once

#include <array>

#include "game/core/picture.h"
#include "game/data/graphics/fades.h"

namespace tavrel {

class GameData;
struct Gen2WorldMap;

/// Which colours the overworld takes: by the map, the time of day, a cave's darkness and a fade.
/// Many pages and screens ask here too.
namespace Gen2WorldPalette {

/// The time of day in which a map is drawn. `map_palette` is the code in its header; `flash` says
/// that somebody lights the way.
int map_time_of_day(int map_palette, int clock_time, bool flash = false);
bool is_dark(int map_palette); ///< without light

/// A palette under an order. Those of fewer than four colours never fade.
Palette fade_palette(const Palette& palette, int order);

/// What text boxes are drawn in.
Palette text_palette(int order = FADE_IDENTITY);
Palette poison_flash_palette();

/// The numbers of the cartridge's palettes that the eight slots of a map take.
inline constexpr int SLOTS = 8;
std::array<int, SLOTS> palette_slots(int environment, int time_of_day);

/// What a map looks like at a moment.
struct Light {
    int time_of_day = TIME_MORNING;
    int fade_order = FADE_IDENTITY;
    bool white_fill = false; ///< the lightest colour of all slots is that of the first

    int water_color = -1, cave_color = -1; ///< as the tileset's animation has them now

    // First generation
    int last_map = -1;      ///< under the open sky, from which rooms take their colours
    int palette_offset = 0; ///< of a dark cave

    bool operator==(const Light&) const = default;
};

/// The colours of a map's tiles, by slot. In the first generation all slots are alike.
std::array<Palette, SLOTS> map_palettes(const GameData& data, const Gen2WorldMap& map,
                                        const Light& light);

/// The map whose colours another takes that is seen from `here`. In the first generation all wear
/// those of the map where one stands.
const Gen2WorldMap& colored_like(const GameData& data, const Gen2WorldMap& seen,
                                 const Gen2WorldMap& here);

/// Those of people and things, which no fade of the map changes.
Palette overworld_sprite_colors(const GameData& data, const Gen2WorldMap& map, int palette,
                                const Light& light);

// First generation

Palette gen1_map_colors(const GameData& data, const Gen2WorldMap& map, int last_map = -1);
Palette gen1_object_colors(const Palette& map_colors, int palette_offset = 0);

/// The order of a map's background: a fade wins over the darkness of a cave.
int gen1_fade_order(int order, int palette_offset);

} // namespace Gen2WorldPalette
} // namespace tavrel
