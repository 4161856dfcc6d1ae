/*
 * Fades sprites in and out by walking the stage's blend shares, and lays out the tiles that cover
 * the screen. run() puts the sprites up once and, when the shares are reached, only drifts;
 * wind_down() walks back to unseen and then removes them. exists_ is kept between the two, so a
 * veil called back while it dissolves keeps its sprites and goes on from the shares it has.
 */
#include "game/gen3/field/weather/veil.h"

namespace tavrel {

namespace {

constexpr int SIDE = 64, COLUMNS = 5, ROWS = 4;
constexpr int SCREEN_WIDTH = 240;
constexpr Gen3SpriteShares::Shares UNSEEN{0, 16};

} // namespace

void Gen3Veil::prepare(Gen3Weather) {
    if (!exists_) {
        reset_drift();
        stage_.shares.set(UNSEEN);
    }
}

void Gen3Veil::run() {
    enum { PUT_UP, APPEAR, WAIT, GO_ON };
    drift();
    switch (step_) {
        case PUT_UP:
            if (!exists_) {
                put_up();
                exists_ = true;
            }
            step_ = APPEAR;
            // With at_once the shares get their target in this frame too, but the first step
            // towards it comes in the next.
            if (!look_.at_once) {
                break;
            }
            [[fallthrough]];
        case APPEAR:
            stage_.shares.approach(look_.shares, look_.delay);
            step_ = WAIT;
            break;
        case WAIT:
            if (stage_.shares.step()) {
                built_ = true;
                step_ = GO_ON;
            }
            break;
        default:
            break;
    }
}

bool Gen3Veil::wind_down() {
    enum { DISSOLVE, WAIT, TAKE_DOWN, GONE };
    drift();
    switch (last_step_) {
        case DISSOLVE:
            stage_.shares.approach(UNSEEN, look_.last_delay);
            last_step_ = WAIT;
            return false;
        case WAIT:
            if (!stage_.shares.step()) {
                return false;
            }
            last_step_ = TAKE_DOWN;
            // A veil that lingers is taken down one frame after it has become unseen. Either way,
            // only the call after that returns true.
            if (look_.lingers) {
                return false;
            }
            [[fallthrough]];
        case TAKE_DOWN:
            take_down();
            exists_ = false;
            last_step_ = GONE;
            return false;
        default:
            return true;
    }
}

void Gen3TiledVeil::put_up() {
    const Cloth look = cloth();
    for (int row = 0; row < ROWS; ++row) {
        for (int column = 0; column < COLUMNS; ++column) {
            auto tile = std::make_unique<Tile>(*this, column, row);
            tile->position = {0, row * SIDE};
            // The centre of the row: 32, 96, 160 and 224.
            tile->sunk = row * SIDE + SIDE / 2;
            tile->sheet = stage_.sheet(look.sheet);
            tile->size = {SIDE, SIDE};
            tile->priority = look.priority;
            tile->subpriority = look.subpriority;
            tile->anim.use(look.program);
            tile->blend = true;
            tile->picture_palette = look.picture_palette;
            stage_.sprites.add(std::move(tile));
        }
    }
}

int Gen3TiledVeil::column_x(int base, int column) {
    const int x = signed16(base + SIDE / 2 + column * SIDE);
    // x is the tile's centre, so from 272 on it lies wholly past the right edge. It then goes five
    // tiles, 320 pixels, to the left, modulo 512: with a base of 10, column 4 moves from 298 to
    // 490, which is -22 in 9 bits.
    return x < SCREEN_WIDTH + SIDE / 2
               ? x
               : (base + 2 * SCREEN_WIDTH - (COLUMNS - 1 - column) * SIDE) & 511;
}

const Gen3SpriteAnim::Program& gen3_still_program() {
    static const auto PROGRAM = gen3_weather_program({gen3_weather_frames({{0, 16}})});
    return PROGRAM;
}

} // namespace tavrel
