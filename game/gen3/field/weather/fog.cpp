/*
 * Supplies the tiled veil with two kinds of fog, and the murk under water with bubbles. drift()
 * joins the offset of the map with a slow count of pixels, and move() places each tile by the
 * result. Bubbles are sprites of their own beside the tiles, added by run() and taken away once
 * the veil has wound down.
 */
#include "game/gen3/field/weather/fog.h"

#include <iterator>

namespace tavrel {

namespace {

constexpr int FRAMES_WEST = 4;                       ///< for a pixel of the horizontal fog
// In 15 frames this fog goes 5 pixels west and 3 south.
constexpr int DIAGONAL_WEST = 3, DIAGONAL_SOUTH = 5; ///< of the other one

constexpr int BUBBLE_DELAYS[] = {40, 90, 60, 90, 2, 60, 40, 30};
// The 13 places and the 8 delays go round separately, so the same pairs return only after 104
// bubbles.
constexpr Point BUBBLE_PLACES[] = {{120, 160}, {376, 160}, {40, 140},  {296, 140}, {180, 130},
                                   {436, 130}, {60, 160},  {436, 160}, {220, 180}, {476, 180},
                                   {10, 90},   {266, 90},  {256, 160}};
constexpr int BUBBLE_FRAMES = 120;

/// A step of a drift that takes several frames.
void advance(int& drifted, int& frames, int length) {
    // With a length of 4, frames counts 1, 2, 3 and then falls back to 0 as drifted gains a pixel.
    if (++frames == length) {
        frames = 0;
        ++drifted;
    }
}

} // namespace

// Horizontal fog.

namespace {

constexpr Gen3SpriteShares::Shares THICK{12, 8}, MURKY{4, 16};

} // namespace

Gen3HorizontalFog::Gen3HorizontalFog(Gen3WeatherStage& stage)
    : Gen3TiledVeil(stage, {THICK, 3, 3, true}) {}

void Gen3HorizontalFog::prepare(Gen3Weather weather) {
    const bool above = weather == Gen3Weather::FOG_HORIZONTAL;
    // One object serves three weathers, so the look is set each time, and before the veil prepares
    // itself with it.
    look_.shares = above ? THICK : MURKY;
    look_.delay = above ? 3 : 0;
    Gen3TiledVeil::prepare(weather);
    bubbles_ = weather == Gen3Weather::UNDERWATER_BUBBLES;
    if (bubbles_) {
        // The timer starts as if the first delay were over, so the first bubble comes with the
        // first run().
        bubble_timer_ = BUBBLE_DELAYS[0];
        next_delay_ = next_place_ = 0;
        bubble_count_ = 0;
    }
}

void Gen3HorizontalFog::drift() {
    x_ = stage_.map_offset.x - drifted_;
    advance(drifted_, frames_, FRAMES_WEST);
}

Gen3TiledVeil::Cloth Gen3HorizontalFog::cloth() const {
    return {"fog_horizontal", 2, 255, gen3_still_program()};
}

void Gen3HorizontalFog::move(Tile& tile) {
    tile.position = {column_x(x_ & 255, tile.column), tile.sunk};
    tile.offset.y = stage_.map_offset.y & 255;
}

void Gen3HorizontalFog::run() {
    Gen3TiledVeil::run();
    if (bubbles_) {
        add_bubbles();
    }
}

class Gen3HorizontalFog::Bubble : public Gen3WeatherSprite {
public:
    void step() override {
        sway_ += 2;
        if (sway_ > 8) {
            sway_ = 0;
            offset.x += to_left_ ? -1 : 1;
            // It moves a pixel every fifth frame, out to 5 on the right and back to 0, never left
            // of where it began.
            to_left_ = to_left_ ? offset.x > 0 : offset.x > 4;
        }
        position.y = signed16(position.y - 3);
        gone = ++frames_ == BUBBLE_FRAMES;
    }

private:
    int sway_ = 0, frames_ = 0;
    bool to_left_ = false;
};

void Gen3HorizontalFog::add_bubbles() {
    // The count has to pass the delay: after one of 90 the bubble comes in the 91st frame.
    if (++bubble_timer_ <= BUBBLE_DELAYS[next_delay_]) {
        return;
    }
    bubble_timer_ = 0;
    next_delay_ = (next_delay_ + 1) % std::size(BUBBLE_DELAYS);
    static const auto PROGRAM = gen3_weather_program({gen3_weather_frames({{0, 16}, {1, 16}})});
    auto bubble = std::make_unique<Bubble>();
    // The map's offset is added again when the sprite is drawn. Taking it off in y starts the
    // bubble at a fixed height of the screen; in x the place moves with the map.
    bubble->position = signed16(BUBBLE_PLACES[next_place_] - Point{0, stage_.map_offset.y});
    bubble->follows_map = true;
    bubble->sheet = stage_.sheet("bubble");
    bubble->size = {8, 8};
    bubble->anim.use(PROGRAM);
    if (stage_.sprites.add(std::move(bubble))) {
        ++bubble_count_;
    }
    // The place is used up even when no slot was free; only bubble_count_ tells the difference.
    next_place_ = (next_place_ + 1) % std::size(BUBBLE_PLACES);
}

bool Gen3HorizontalFog::wind_down() {
    if (!Gen3TiledVeil::wind_down()) {
        return false;
    }
    // In Thessol those that were there before the weather turned back rise to their end.
    if (bubbles_ && (stage_.objects.group() != Gen3Group::THESSOL || bubble_count_ != 0)) {
        stage_.sprites.remove_all<Bubble>();
        bubble_count_ = 0;
    }
    return true;
}

// Diagonal fog.

void Gen3DiagonalFog::drift() {
    advance(drifted_x_, frames_x_, DIAGONAL_WEST);
    advance(drifted_y_, frames_y_, DIAGONAL_SOUTH);
    x_ = stage_.map_offset.x - drifted_x_;
    y_ = stage_.map_offset.y + drifted_y_;
}

Gen3TiledVeil::Cloth Gen3DiagonalFog::cloth() const {
    return {"fog_diagonal", 2, 255, gen3_still_program()};
}

void Gen3DiagonalFog::move(Tile& tile) {
    tile.position.x = column_x(x_ & 255, tile.column);
    tile.offset.y = signed16(y_);
}

} // namespace tavrel
