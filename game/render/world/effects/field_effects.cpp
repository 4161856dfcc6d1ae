/*
 * Works out which tiles an effect shows in a given frame of its life, as a list of tiles with
 * their offsets. Each tiles() depends only on the frame and on what was set at the start, so
 * frames can be asked for in any order. The passes() methods turn the length of a step into the
 * life of a shadow or of dust. The healing machine has two looks: parts_of picks a function by
 * generation, and that has to be stored in parts before tiles() runs.
 */
#include "game/render/world/effects/field_effects.h"

#include <algorithm>

#include "game/data/game_data.h"
#include "game/gen1/layout/field_effects.h"
#include "game/render/gen1/gen1_lcd.h"
#include "game/rom/rom_registry.h"

namespace tavrel::effects {
namespace {

constexpr int OAM_X_ORIGIN = Gen1Lcd::OAM_X_OFFSET, OAM_Y_ORIGIN = Gen1Lcd::OAM_Y_OFFSET;

Point plus(Point one, Point other) {
    return {one.x + other.x, one.y + other.y};
}

/// The same tile twice, the second one mirrored.
std::vector<EffectTile> mirrored_pair(Point left, int apart) {
    return {{left, 0}, {{left.x + apart, left.y}, 0, true}};
}

// What a healing machine shows: in the first generation it has a monitor, and stands in centres
// only.

std::vector<EffectTile> monitor_and_balls(int /*type*/, int balls) {
    std::vector<EffectTile> tiles;
    // Entry 0 is shown even without a ball, hence <=: three balls take entries 0 to 3.
    for (int part = 0; part <= balls; ++part) {
        const auto& sprite = Gen1Layout::HEAL_MACHINE_OAM[static_cast<std::size_t>(part)];
        tiles.push_back({{sprite.x - OAM_X_ORIGIN, sprite.y - OAM_Y_ORIGIN},
                         sprite.tile - Gen1Layout::HEAL_MACHINE_VTILE,
                         sprite.mirrored});
    }
    return tiles;
}

std::vector<EffectTile> bar_and_balls(int type, int balls) {
    constexpr EffectTile BAR[] = {{{26, 16}, 0}, {{30, 16}, 0}};
    constexpr EffectTile BALLS[] = {{{24, 22}, 1},       {{32, 22}, 1, true}, {{24, 27}, 1},
                                    {{32, 27}, 1, true}, {{24, 32}, 1},       {{32, 32}, 1, true}};
    constexpr Point HALL_OF_FAME_BALLS[] = {{73, 44}, {78, 44}, {69, 43},
                                            {82, 43}, {65, 41}, {85, 41}};
    constexpr Point LAB_OFFSET{16, 32};

    std::vector<EffectTile> tiles;
    // No bar here, only balls in table order. In both looks balls must not exceed the six entries,
    // which HealMachine::tiles ensures with MOST_BALLS.
    if (type == HealMachine::HALL_OF_FAME) {
        for (int ball = 0; ball < balls; ++ball) {
            tiles.push_back({HALL_OF_FAME_BALLS[ball], 1});
        }
        return tiles;
    }
    tiles.assign(std::begin(BAR), std::end(BAR));
    tiles.insert(tiles.end(), std::begin(BALLS), std::begin(BALLS) + balls);
    for (EffectTile& tile : tiles) {
        tile.offset =
            type == HealMachine::DULMARS_LAB ? plus(tile.offset, LAB_OFFSET) : tile.offset;
    }
    return tiles;
}

} // namespace

std::vector<EffectTile> HeadbuttTree::tiles(int frame) const {
    // Twelve frames make a round of four steps: frame 4 gives step 1, frame 10 gives step 3, which
    // has the same tiles but sets the last flag.
    const int step = frame % 12 / 3;
    return square_of_tiles(step % 2 == 0 ? 0 : 4, {0, 0}, 1, step == 3);
}

std::vector<EffectTile> CutTree::tiles(int frame) const {
    constexpr int GONE = -1;
    constexpr struct {
        int from, apart;
    } STEPS[] = {{0, 0}, {3, 2}, {20, GONE}, {22, 4}, {24, GONE}, {26, 8}, {28, GONE}};
    int apart = GONE;
    // The last entry whose start is reached wins, so the table has to ascend: frame 21 ends on
    // GONE, frame 22 on 4.
    for (const auto& step : STEPS) {
        apart = frame >= step.from ? step.apart : apart;
    }
    if (apart == GONE) {
        return {};
    }
    std::vector<EffectTile> tiles = square_of_tiles(0, {0, 0});
    for (EffectTile& tile : tiles) {
        // An offset of 0 marks the left half. At frame 26 each half is 8 pixels from its place,
        // which leaves a gap of 16.
        tile.offset.x += tile.offset.x == 0 ? -apart : apart;
    }
    return tiles;
}

Point CutLeaf::origin_for(int facing, Cell player) {
    constexpr Point ORIGINS[4][4] = {
        {{16, 16}, {0, 16}, {16, 32}, {0, 32}},
        {{16, -16}, {0, -16}, {16, 0}, {0, 0}},
        {{-16, 16}, {0, 16}, {-16, 0}, {0, 0}},
        {{16, 16}, {32, 16}, {16, 0}, {32, 0}},
    };
    const Cell half = place_in_block(player);
    return ORIGINS[facing & 3][half.x + 2 * half.y];
}

std::vector<EffectTile> CutLeaf::tiles(int frame) const {
    // The radius is kept in 256ths and grows by half a pixel per frame: 1152 >> 8 is 4 at frame 0,
    // 5120 >> 8 is 20 at frame 31.
    const int radius = (1024 + (frame + 1) * 128) >> 8, angle = start_angle + 3 * frame;
    return {{{origin.x - 4 + wave.signed_cosine(angle, radius),
              origin.y - 4 + wave.signed_sine(angle, radius)},
             0}};
}

int JumpShadow::passes(int step_passes) {
    // The result is even and at least 2: 7 gives 8, 8 gives 10, and a negative length counts as 0.
    return (std::max(step_passes, 0) / 2 + 1) * 2;
}

std::vector<EffectTile> JumpShadow::tiles(int /*frame*/) const {
    const bool sideways = facing == FACING_LEFT || facing == FACING_RIGHT;
    return mirrored_pair({0, sideways ? 12 : 14}, 8);
}

std::vector<EffectTile> GrassRustle::tiles(int frame) const {
    // Bit 2 changes every four frames. The second pair lies one pixel lower and one further out on
    // both sides.
    return (frame & 4) == 0 ? mirrored_pair({0, 8}, 8) : mirrored_pair({-1, 9}, 10);
}

int BoulderDust::passes(int step_passes) {
    return (std::max(step_passes, 0) + 1) * 2;
}

std::vector<EffectTile> BoulderDust::tiles(int frame) const {
    constexpr Point OFFSETS[] = {{0, -4}, {0, 8}, {6, 2}, {-6, 2}};
    return square_of_tiles((frame & 2) == 0 ? 0 : 1, OFFSETS[facing & 3], 0);
}

std::vector<EffectTile> HealMachine::tiles(int frame) const {
    return parts(type, std::min({frame / BALL_FRAMES + 1, balls, MOST_BALLS}));
}

HealMachine::Parts HealMachine::parts_of(const GameData& data) {
    return data.generation() == RomRegistry::GEN1 ? monitor_and_balls : bar_and_balls;
}

int HealMachine::rotation(int frame) const {
    // Turning starts when the last ball has had its 30 frames: with 2 balls frame 59 gives 0,
    // frame 60 gives 1, and frame 90 is back at 0.
    const int since = frame - balls * BALL_FRAMES;
    return since < 0 ? 0 : (since / FLASH_INTERVAL + 1) & 3;
}

} // namespace tavrel::effects
