/*
 * Works out where the lines and sprites of the opening slide stand in a given frame. advance_frame
 * moves one counter on, and the scrolls, offsets and sprite places are computed afresh from it, so
 * nothing else has to be kept in step. Once the counter reaches FRAMES, the offsets are zero and
 * the sprites are gone.
 */
#include "game/battle/screen/show/battle_intro.h"

#include <algorithm>

#include "game/battle/animation/battle_tile_map.h"
#include "game/battle/screen/screen_habits.h"
#include "game/core/handheld.h"
#include "game/data/game_data.h"

namespace tavrel {

namespace {

constexpr int LINES = 144, BOTTOM_LINE = 96;
constexpr int START = 144, STEP = 2;
constexpr int SPRITE_ROWS = 3;

} // namespace

Gen2BattleIntro::Gen2BattleIntro(const GameData& data)
    : early_(!data.is_quenloe_profile()), large_back_(ScreenHabits::of(data).large_back) {}

bool Gen2BattleIntro::advance_frame() {
    if (finished()) {
        return false;
    }
    ++frame_;
    return true;
}

int Gen2BattleIntro::top_scroll() const {
    return START - STEP * (early_ ? std::max(frame_ - 2, 0) : frame_);
}

int Gen2BattleIntro::middle_scroll() const {
    // After frame 0 the two branches lie close together: frame 1 gives 112 if early_ and 116
    // otherwise. In frame 72 the latter reaches 114 + 144 = 258, which offsets() wraps to 2.
    return lead_frame() ? START : early_ ? 112 + STEP * (frame_ - 1) : 114 + STEP * frame_;
}

std::vector<int> Gen2BattleIntro::offsets() const {
    std::vector<int> offsets(LINES);
    if (!finished()) {
        const auto middle = offsets.begin() + (early_ ? 64 : 62);
        const auto bottom = offsets.begin() + BOTTOM_LINE;
        std::fill(offsets.begin(), middle, top_scroll());
        std::fill(middle, bottom, middle_scroll() % MAP_WIDTH);
        std::fill(bottom, offsets.end(), lead_frame() ? START : 0);
    }
    return offsets;
}

int Gen2BattleIntro::offset(Side side) const {
    return finished() ? 0 : side == Side::ENEMY ? -top_scroll() : MAP_WIDTH - middle_scroll();
}

std::vector<Gen2BattleIntro::Sprite> Gen2BattleIntro::sprites() const {
    std::vector<Sprite> sprites;
    if (finished()) {
        return sprites;
    }
    // They end where the picture stands.
    const BattleTileMap::Box box = BattleTileMap::box(Side::PLAYER, large_back_);
    // In frame 72, the last before finished(), START - STEP * frame_ is 0.
    const int left = (box.at.x * TILE) + START - STEP * frame_;
    for (int column = 0; column < box.side; ++column) {
        for (int row = 0; row < SPRITE_ROWS; ++row) {
            sprites.push_back(
                {column * box.side + row, {left + column * TILE, (box.at.y + row) * TILE}});
        }
    }
    return sprites;
}

} // namespace tavrel
