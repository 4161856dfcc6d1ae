#pragma once

#include <string_view>
#include <vector>

#include "game/core/picture.h"
#include "game/data/records/map_place.h"

namespace tavrel {

// Palettes of the map's objects that rules name
inline constexpr int PAL_OW_RED = 0, PAL_OW_GREEN = 2, PAL_OW_EMOTE = 5, PAL_OW_TREE = 6,
                     PAL_OW_ROCK = 7;

/// The short effects of the overworld. Each has a sheet of tiles of the same name.
enum class EffectKind {
    BOULDER_DUST,
    GRASS_RUSTLE,
    HEADBUTT_TREE,
    CUT_TREE,
    CUT_GRASS, ///< a leaf
    SHADOW,
    HEAL_MACHINE,
    FLY_MON,
    THYRWEN,
    SMOKE,
    GEN1_CUT_TREE,
    GEN1_CUT_GRASS,
};
std::string_view name_of(EffectKind kind);

struct EffectTile {
    Point offset; ///< pixels
    int tile = 0;
    bool flip_x = false, flip_y = false; ///< on its place
    bool operator==(const EffectTile&) const = default;
};

/// The four tiles of 16 x 16 pixels, from a first tile and a corner on.
std::vector<EffectTile> square_of_tiles(int first, Point corner, int step = 1, bool flip_x = false);

/// What an effect looks like in one frame.
struct EffectSprite {
    static constexpr int PLAYER = -1, NOBODY = -2; ///< carriers, beside the map's objects

    // Palettes beside those of the map's objects
    static constexpr int HEAL_MACHINE_PALETTE = -1;
    static constexpr int OBP_PALETTE = -2; ///< first generation: `rotation` is an order

    EffectKind kind{};
    int object_index = NOBODY; ///< who carries it; the tiles count from his picture
    Cell cell;                 ///< where it stands if nobody does
    bool screen = false;       ///< the tiles count from the corner of the handheld's screen
    bool under_objects = false;
    int palette = 0;
    int rotation = 0; ///< turns the colours that a sheet brings along
    int icon = 0;     ///< FLY_MON: the menu icon of who flies
    std::vector<EffectTile> tiles;
};

} // namespace tavrel
