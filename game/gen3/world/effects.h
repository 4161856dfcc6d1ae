#pragma once

#include <span>

#include "game/gen3/gen3_group.h"

namespace tavrel {

/// The cartridges' numbers of field effects: what scripts wait for, what requests name and what the
/// stored templates of their sprites are found by.
namespace Gen3Effect {

// Seen in the world.
inline constexpr int EXCLAMATION_MARK = 0, SHADOW = 3, TALL_GRASS = 4, RIPPLE = 5, SURF_BLOB = 8,
                     DUST = 10, JUMP_INTO_TALL_GRASS = 12, FOOTPRINTS = 13, BIG_SPLASH = 14,
                     PUDDLE_SPLASH = 15, SMALL_SPLASH = 16, LONG_GRASS = 17,
                     JUMP_INTO_LONG_GRASS = 18, BERRY_SPARKLE = 23, DEEP_FOOTPRINTS = 24,
                     TREE_DISGUISE = 28, MOUNTAIN_DISGUISE = 29, FLOWING_WATER = 34,
                     TIRE_TRACKS = 35, SAND_PILE = 39, SHORT_GRASS = 41, HOT_SPRING = 42,
                     ASH_PUFF = 49, BUBBLES = 53, CAVE_ENTRANCE = 55, TREE_ENTRANCE = 56,
                     SHRUB_ENTRANCE = 57, CUT_GRASS = 58;

// Something that somebody does, for as long as it takes.
inline constexpr int CUT_AROUND = 1, CUT_TREE = 2, SHOW_CREATURE = 6, SURF = 9, OPEN_CAVE = 11,
                     OPEN_TREE = 26, OPEN_SHRUB = 27, FLY_OUT = 31, FLY_IN = 32, BREAK_ROCK = 37,
                     STRENGTH = 40, CLIMB_WATERFALL = 43;

/// The icons over people's heads, in the order of the movements that show them.
inline constexpr int ICONS[] = {EXCLAMATION_MARK, 33, 46, 66, 64};
constexpr std::span<const int> icons(Gen3Group group) {
    return std::span(ICONS).first(is_tolquay(group) ? 3 : 5);
}

/// The entry of the bird in the table of sprite templates; its template is stored under it.
inline constexpr int BIRD_TEMPLATE = 26;

/// How the cartridges' table of sprite templates describes an effect on the ground. All are 16
/// pixels wide.
struct Template {
    int effect, entry; ///< its number, and its place in the table of templates
    int frames, animations, height;
    bool grass_colors; ///< the palette of grass (tag 4101), not the general one (tag 4100)
};

inline constexpr Template GRASS_TEMPLATES[] = {
    {TALL_GRASS, 4, 5, 1, 16, true},   {JUMP_INTO_TALL_GRASS, 10, 4, 1, 8, true},
    {LONG_GRASS, 15, 4, 1, 16, true},  {JUMP_INTO_LONG_GRASS, 16, 6, 1, 16, true},
    {SHORT_GRASS, 30, 2, 1, 16, true},
};

/// Without the sparkle of berry trees (entry 22) and the puff of ash (entry 32), which some
/// editions lack or colour differently.
inline constexpr Template MAP_TEMPLATES[] = {
    {RIPPLE, 5, 5, 1, 16, true},
    {DUST, 9, 3, 1, 8, false},
    {FOOTPRINTS, 11, 2, 5, 16, false},
    {BIG_SPLASH, 12, 4, 1, 16, false},
    {PUDDLE_SPLASH, 13, 2, 2, 8, false},
    {SMALL_SPLASH, 14, 3, 1, 8, false},
    {DEEP_FOOTPRINTS, 23, 2, 5, 16, false},
    {TIRE_TRACKS, 27, 4, 9, 16, false},
    {SAND_PILE, 29, 3, 1, 8, false},
    {HOT_SPRING, 31, 1, 1, 16, true},
    {BUBBLES, 34, 8, 1, 32, false},
};

} // namespace Gen3Effect

} // namespace tavrel
