/*
 * Moves ash and sand, which are laid out as tiles, and the whirls that rise through the sand. Both
 * veils work out a common shift from the map's offset, and move() places each tile by it; ash adds
 * a slow sinking for each tile, sand a drift whose strength follows a sine. The whirls are sprites
 * with a motion of their own, put up and taken down together with the sand's tiles.
 */
#include "game/gen3/field/weather/dust.h"

namespace tavrel {

namespace {

constexpr int SCREEN_WIDTH = 240;
constexpr int SINKING_FRAMES = 6; ///< for a pixel

constexpr int FIRST_WAVE = 8, LOWEST_WAVE = 32, HIGHEST_WAVE = 96, WAVE_FRAMES = 6;
constexpr int WHIRL_DELAYS[] = {0, 120, 80, 160, 40};

enum SandAnim { SAND, WHIRL };

const Gen3SpriteAnim::Program& sand_program() {
    static const auto PROGRAM =
        gen3_weather_program({gen3_weather_frames({{0, 3}}), gen3_weather_frames({{64, 3}})});
    return PROGRAM;
}

} // namespace

// Ash.

void Gen3Ash::prepare(Gen3Weather weather) {
    Gen3TiledVeil::prepare(weather);
    begun_ = false;
}

void Gen3Ash::run() {
    // Set before the base class runs, since move() places the tiles by it. The mask brings
    // negative offsets into range: -1 becomes 511 and then 31.
    x_ = (stage_.map_offset.x & 511) % SCREEN_WIDTH;
    // The first call after prepare() does no more than set x_.
    if (!begun_) {
        begun_ = true;
        return;
    }
    Gen3TiledVeil::run();
}

Gen3TiledVeil::Cloth Gen3Ash::cloth() const {
    static const auto PROGRAM =
        gen3_weather_program({gen3_weather_frames({{0, 60}, {64, 60}}, true)});
    return {"ash", 1, 78, PROGRAM};
}

void Gen3Ash::move(Tile& tile) {
    if (++tile.frames == SINKING_FRAMES) {
        tile.frames = 0;
        ++tile.sunk;
    }
    tile.position = {column_x(x_, tile.column), signed16(stage_.map_offset.y + tile.sunk)};
}

void Gen3Ash::take_down() {
    Gen3TiledVeil::take_down();
    stage_.shares.hide();
}

// Sand.

void Gen3Sandstorm::reset_drift() {
    blown_x_ = blown_y_ = 0;
    wave_ = FIRST_WAVE;
    frames_ = 0;
}

void Gen3Sandstorm::drift() {
    const int wind = sine256(wave_);
    // Both sums have eight bits of fraction and wrap below 0. A wind of 256 takes 1024 from
    // blown_x_, or 4 pixels; from 0 the shifted result ends in 252, which under the mask in move()
    // is the same as -4.
    blown_x_ -= static_cast<std::uint32_t>(wind * 4);
    blown_y_ -= static_cast<std::uint32_t>(wind);
    x_ = stage_.map_offset.x + static_cast<int>(blown_x_ >> 8);
    y_ = stage_.map_offset.y + static_cast<int>(blown_y_ >> 8);
    if (++frames_ == WAVE_FRAMES) {
        frames_ = 0;
        ++wave_;
    }
}

void Gen3Sandstorm::run() {
    Gen3TiledVeil::run();
    // The angle begins at 8 but goes back only to 32, so the weakest wind comes just once; after
    // that it swings around its peak at 64.
    if (wave_ >= HIGHEST_WAVE) {
        wave_ = LOWEST_WAVE;
    }
}

Gen3TiledVeil::Cloth Gen3Sandstorm::cloth() const {
    return {"sandstorm", 1, 1, sand_program(), true};
}

void Gen3Sandstorm::move(Tile& tile) {
    tile.position.x = column_x(x_ & 255, tile.column);
    tile.offset.y = signed16(y_);
}

/// Rises in a circle that grows wider, and comes again from below.
class Gen3Sandstorm::Whirl : public Gen3WeatherSprite {
public:
    // The number picks a delay, so it must be from 0 to 4. Angles 51 apart spread the five whirls
    // over a circle of 256.
    explicit Whirl(int number) : delay_(WHIRL_DELAYS[number]), angle_(number * 51) {
        position = {number * 48 + 24, BELOW};
    }

    void step() override {
        // Even a delay of 0 costs one step.
        if (delay_ >= 0) {
            --delay_;
            return;
        }
        // The way from 208 to beyond -48 takes 257 steps. The first trip starts with a radius of
        // 8, later ones with 4.
        if (--position.y < ABOVE) {
            position.y = BELOW;
            radius_ = 4;
        }
        offset = {radius_ * sine256(angle_) >> 8, radius_ * cosine256(angle_) >> 8};
        angle_ = (angle_ + 10) & 255;
        // The radius grows by a pixel every nine steps.
        if (++frames_ > 8) {
            frames_ = 0;
            ++radius_;
        }
    }

private:
    static constexpr int BELOW = 208, ABOVE = -48;
    int delay_, angle_, radius_ = 8, frames_ = 0;
};

void Gen3Sandstorm::put_up() {
    stage_.colors.load_picture_palette(stage_.sheet("sandstorm_palette"));
    Gen3TiledVeil::put_up();
    for (int number = 0; number < static_cast<int>(std::size(WHIRL_DELAYS)); ++number) {
        auto whirl = std::make_unique<Whirl>(number);
        whirl->sheet = stage_.sheet("sandstorm");
        whirl->size = {32, 32};
        whirl->subpriority = 1;
        whirl->anim.use(sand_program());
        // Tiles and whirls share one sheet and one program; the sequence tells them apart, and
        // this one starts at tile 64.
        whirl->anim.start(WHIRL);
        whirl->blend = whirl->picture_palette = true;
        stage_.sprites.add(std::move(whirl));
    }
}

void Gen3Sandstorm::take_down() {
    Gen3TiledVeil::take_down();
    stage_.sprites.remove_all<Whirl>();
}

} // namespace tavrel
