/*
 * Gives each overworld effect the name of its sheet and builds 16 x 16 pictures out of four tiles.
 */
#include "game/render/world/effects/effect_sprite.h"

#include <iterator>

#include "game/core/handheld.h"

namespace tavrel {

std::string_view name_of(EffectKind kind) {
    constexpr std::string_view NAMES[] = {"boulder_dust", "grass_rustle",  "headbutt_tree",
                                          "cut_tree",     "cut_grass",     "shadow",
                                          "heal_machine", "fly_mon",       "thyrwen",
                                          "smoke",        "gen1_cut_tree", "gen1_cut_grass"};
    // Only the count is checked, so the names must follow the enum's order.
    static_assert(std::size(NAMES) == static_cast<int>(EffectKind::GEN1_CUT_GRASS) + 1);
    return NAMES[static_cast<int>(kind)];
}

// From first 4 with step 1, tiles 4 and 5 lie above 6 and 7; `flip_x` doesn't swap the columns.
std::vector<EffectTile> square_of_tiles(int first, Point corner, int step, bool flip_x) {
    std::vector<EffectTile> tiles;
    for (int part = 0; part < 4; ++part) {
        tiles.push_back({{corner.x + part % 2 * TILE, corner.y + part / 2 * TILE},
                         first + part * step,
                         flip_x});
    }
    return tiles;
}

} // namespace tavrel
