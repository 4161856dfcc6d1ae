/*
 * Draws the first generation's dust, cut and departing ship from the tables and counts of
 * Gen1Layout, turning hardware sprite coordinates into screen pixels. Dust and ship compute each
 * frame from its number, while a cut builds all its frames in the constructor, because each grows
 * out of the one before. The rotation() methods give the palette order that goes with a frame, and
 * so make the sprites flash.
 */
#include "game/render/world/effects/gen1_effects.h"

#include <algorithm>

#include "game/gen1/layout/field_effects.h"
#include "game/render/gen1/gen1_lcd.h"

namespace tavrel::effects {
namespace {

using namespace Gen1Layout;

constexpr int OAM_X_ORIGIN = Gen1Lcd::OAM_X_OFFSET, OAM_Y_ORIGIN = Gen1Lcd::OAM_Y_OFFSET;

/// From the sprite table's coordinates, of something that is placed from the player.
Point beside_player(Point offset) {
    return {PLAYER_SPRITE_PIXELS.x + offset.x - OAM_X_ORIGIN,
            PLAYER_SPRITE_PIXELS.y + offset.y - OAM_Y_ORIGIN};
}

/// The order of the second object palette: it flips every other time.
int flashing(bool flipped) {
    // The exclusive or flips just the bits that differ between the two orders, so both come from
    // one base value.
    return flipped ? BOULDER_DUST_OBP1 ^ BOULDER_DUST_OBP1_FLASH : BOULDER_DUST_OBP1;
}

using Frames = std::vector<std::vector<EffectTile>>;

// Moves the tiles before storing them, so the first frame is already one step apart. The tiles are
// changed in place: a second call goes on from where the first ended. Pixels needs an entry for
// every tile.
template <typename Spread>
void spread(std::vector<EffectTile>& tiles, const Spread& pixels, int frames, Frames& into) {
    for (int frame = 0; frame < frames; ++frame) {
        for (std::size_t part = 0; part < tiles.size(); ++part) {
            tiles[part].offset.x += pixels[part];
        }
        into.push_back(tiles);
    }
}

Frames tree_frames(Point corner) {
    std::vector<EffectTile> tiles = square_of_tiles(0, corner);
    for (std::size_t part = 0; part < tiles.size(); ++part) {
        tiles[part].tile = CUT_TREE_TILES[part];
    }
    Frames frames;
    spread(tiles, CUT_TREE_SPREAD, CUT_TREE_FRAMES, frames);
    return frames;
}

Frames grass_frames(Point corner) {
    std::vector<EffectTile> leaves = square_of_tiles(CUT_LEAF_ANIM_TILE, corner, 0);
    for (std::size_t part = 0; part < leaves.size(); ++part) {
        (part % 2 == 0 ? leaves[part].flip_x : leaves[part].flip_y) = true;
    }
    Frames frames;
    // Each pass spreads twice. After the rotation the table's entries apply to the other two
    // leaves, and the second rotation restores the order for the next pass.
    for (int pass = 0; pass < CUT_GRASS_PASSES; ++pass) {
        for (int half = 0; half < 2; ++half) {
            spread(leaves, CUT_GRASS_SPREAD, CUT_GRASS_SPREAD_FRAMES, frames);
            std::rotate(leaves.begin(), leaves.begin() + 2, leaves.end()); // the other row's turn
        }
        // The drop comes after both halves are stored, so it first shows in the next pass.
        for (EffectTile& leaf : leaves) {
            leaf.offset.y += CUT_GRASS_DROP;
        }
    }
    return frames;
}

constexpr int DRIFT_FRAMES = SS_CALEDRA_COLUMNS * SS_CALEDRA_DRIFTS * SS_CALEDRA_DRIFT_FRAMES;

} // namespace

int Gen1Dust::frames() {
    return BOULDER_DUST_STEPS * BOULDER_DUST_STEP_FRAMES;
}

std::vector<EffectTile> Gen1Dust::tiles(int frame) const {
    // Counts from 1, so the dust has already drifted one step in frame 0 and ends
    // BOULDER_DUST_STEPS steps away.
    const int step = frame / BOULDER_DUST_STEP_FRAMES + 1;
    const Point drift = BOULDER_DUST_DRIFT[static_cast<std::size_t>(facing)];
    const Point from = beside_player(place);
    return square_of_tiles(0, {from.x + drift.x * step, from.y + drift.y * step}, 0);
}

int Gen1Dust::rotation(int frame) const {
    return flashing(frame / BOULDER_DUST_STEP_FRAMES % 2 == 0);
}

Gen1Cut::Gen1Cut(int facing, bool grass) {
    const Point corner =
        beside_player(CUT_ANIMATION_OFFSETS[static_cast<std::size_t>(std::clamp(facing, 0, 3))]);
    frames_ = grass ? grass_frames(corner) : tree_frames(corner);
}

int Gen1Cut::rotation(int frame) const {
    return flashing(frame % 2 == 0);
}

int ShipDeparture::frames() {
    return SS_CALEDRA_LEAD_FRAMES + DRIFT_FRAMES + SS_CALEDRA_ERASE_FRAMES + SS_CALEDRA_TAIL_FRAMES;
}

int ShipDeparture::band_offset() const {
    // Before the lead is over the quotient is not above 0, and after the drift it exceeds the
    // reach; the clamp holds the band still at both ends.
    return std::clamp((frame - SS_CALEDRA_LEAD_FRAMES) / SS_CALEDRA_DRIFT_FRAMES, 0, band_reach());
}

int ShipDeparture::band_reach() {
    // One less than the number of drifts, because the first of them has offset 0.
    return SS_CALEDRA_COLUMNS * SS_CALEDRA_DRIFTS - 1;
}

std::vector<std::vector<EffectTile>> ShipDeparture::puffs() const {
    std::vector<std::vector<EffectTile>> puffs;
    const int since = frame - SS_CALEDRA_LEAD_FRAMES;
    // Needed before the division below, which rounds towards zero and would let a frame just
    // before the drift count as drift 0.
    if (since < 0 || since >= DRIFT_FRAMES) {
        return puffs;
    }
    const int drift = since / SS_CALEDRA_DRIFT_FRAMES;
    for (int column = 0; column < SS_CALEDRA_COLUMNS && SS_CALEDRA_DRIFTS * column <= drift;
         ++column) {
        // A column joins after every SS_CALEDRA_DRIFTS drifts and starts with moved at 1. When the
        // third appears, the first has moved 2 * SS_CALEDRA_DRIFTS + 1 times, so older puffs are
        // further along.
        const int moved = drift - SS_CALEDRA_DRIFTS * column + 1;
        const int x = SS_CALEDRA_SMOKE_START_X - SS_CALEDRA_SMOKE_STEP * (column + 1) +
                      SS_CALEDRA_SMOKE_DRIFT * moved;
        puffs.push_back(
            square_of_tiles(0, {x - OAM_X_ORIGIN, SS_CALEDRA_SMOKE_Y - OAM_Y_ORIGIN}, 0));
    }
    return puffs;
}

} // namespace tavrel::effects
