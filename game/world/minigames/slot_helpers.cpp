/*
 * Moves the roller, the layer and the egg that act beside the reels, one frame per call, and puts
 * them into the view. Each exists only while its optional is filled. They work with the rest of
 * the class through word_: landings, the layer's readiness and the end of the rollers are reported
 * there, and the layer takes its orders LAY and DONE from it.
 */
#include "game/core/sound/gen2_sfx.h"
#include "game/gen2/layout/graphics/battle_screen.h"
#include "game/render/picture/wave.h"
#include "game/world/minigames/slot_reels.h"

namespace tavrel {
namespace {

// Spreads each sample over two bytes, the low one first: 0x0102 becomes 2, 1. An array too short
// for the samples would fail to compile.
constexpr auto SINE_BYTES = [] {
    std::array<std::uint8_t, Gen2Layout::BATTLE_ANIM_SINE_BYTES> bytes{};
    for (std::size_t i = 0; const int sample : Gen2Layout::BATTLE_ANIM_SINE_WAVE) {
        bytes[i++] = static_cast<std::uint8_t>(sample & 0xFF);
        bytes[i++] = static_cast<std::uint8_t>(sample >> 8);
    }
    return bytes;
}();
constexpr int LAST_COUNT = 255;

int swing(int angle, int amplitude) {
    return Wave(SINE_BYTES).signed_sine(angle, amplitude);
}

} // namespace

/// As many as bring the reel to sevens, or without those to no line at all.
int SlotReels::count_rollers() {
    constexpr int LEAST = 4;
    int position = at(2).position;
    // Moves on before it looks, so the count is at least 1; sevens three places further give 3.
    // LAST_COUNT ends the search on a strip without them.
    if (chosen == SlotSymbol::SEVEN) {
        int count = 0;
        do {
            ++position;
            ++count;
        } while (line_made(at(2).window_at(position)) != SlotSymbol::SEVEN && count <= LAST_COUNT);
        return count;
    }
    // Draws a number from 4 to 7, or takes 4 if the drawing yields nothing.
    int step = draw_until([this] { return roll() & 7; }, [](int drawn) { return drawn >= LEAST; })
                   .value_or(LEAST);
    do {
        position = (position + step++) & 0xFF;
    } while (line_made(at(2).window_at(position)) != SlotSymbol::NONE && step <= LAST_COUNT);
    return step;
}

void SlotReels::advance_roller() {
    constexpr int FALL_FROM = 48, LANDS_AT = 32, HEIGHT = 112, SWAY = 2, SPEED = 2, LAST_X = 72;
    if (!roller_) {
        return;
    }
    Roller& roller = *roller_;
    ++roller.frames;
    // Runs on into FALL in the same call, so no frame is lost between two rollers.
    if (roller.phase == Roller::NEXT) {
        if (roller.to_come == 0) {
            word_ = Word::ROLLERS_GONE;
            roller_.reset();
            return;
        }
        --roller.to_come;
        roller.phase = Roller::FALL;
        roller.angle = FALL_FROM;
        roller.x = 0;
    }
    if (roller.phase == Roller::FALL) {
        // The angles 48 down to 32 take seventeen calls, and the next one lands the roller.
        if (roller.angle >= LANDS_AT) {
            roller.y = swing(roller.angle--, HEIGHT);
            return;
        }
        roller.phase = Roller::ROLL;
        roller.sway = SWAY;
        word_ = Word::ROLLER_LANDED;
        play(Gen2Sfx::SFX_PLACE_PUZZLE_PIECE_DOWN);
        return;
    }
    const int from = std::exchange(roller.x, roller.x + SPEED);
    // The sway turns round at every multiple of 4 from 0 to 68. 72 is one too, but is caught here
    // first, so the shaking ends at 0.
    if (from >= LAST_X) {
        roller.phase = Roller::NEXT;
        roller.shake = 0;
    } else if (from % 4 == 0) {
        roller.shake = roller.sway = -roller.sway;
    }
}

void SlotReels::advance_layer() {
    constexpr int THERE = 104, HOP = 16, LAY_FRAMES = 8;
    if (!layer_) {
        return;
    }
    Layer& layer = *layer_;
    ++layer.frames;
    if (layer.phase == Layer::WALK) {
        const int from = layer.x++;
        if (from == THERE) {
            layer.phase = Layer::WAIT;
            word_ = Word::LAYER_READY;
        } else if (from % HOP == 0) {
            play(Gen2Sfx::SFX_JUMP_OVER_LEDGE);
        }
    }
    if (layer.phase == Layer::WAIT) {
        if (word_ == Word::DONE) {
            layer_.reset();
            return;
        }
        if (word_ == Word::LAY) {
            layer.phase = Layer::LAY;
            layer.countdown = LAY_FRAMES;
        }
    }
    if (layer.phase == Layer::LAY) {
        // The call that takes the order already counts, so the egg appears in the ninth call.
        if (layer.countdown > 0) {
            --layer.countdown;
        } else {
            layer.phase = Layer::WAIT;
            egg_ = Egg();
        }
    }
    // Has to stay below the WAIT phase, which reads LAY in the same call. Changing the word here
    // keeps one order from laying a second egg.
    if (word_ == Word::LAY) {
        word_ = Word::LAYING;
        layer.has_laid = true;
        layer.frames = 0;
    }
}

void SlotReels::advance_egg() {
    constexpr int LANDS_AT = 120, HEIGHT = 32;
    if (!egg_) {
        return;
    }
    const int angle = egg_->counter--;
    // Only odd counts move the egg sideways, one place in two frames, while its rise follows every
    // count.
    if (angle % 2 != 0) {
        if (egg_->x >= LANDS_AT) {
            egg_.reset();
            word_ = Word::EGG_LANDED;
            play(Gen2Sfx::SFX_PLACE_PUZZLE_PIECE_DOWN);
            return;
        }
        ++egg_->x;
    }
    egg_->rise = swing(angle, HEIGHT);
}

void SlotReels::show(SlotMachineView& view) const {
    // The roller's x and y are offsets from this point; layer and egg have an x of their own and
    // share only the height.
    constexpr Point ROLLER_AT = {104, 96};
    for (std::size_t i = 0; i < REELS; ++i) {
        view.reels[i] = {.x = reels_[i].x, .symbols = reels_[i].symbols, .y = reels_[i].y};
    }
    if (roller_) {
        view.roller = {.at = {ROLLER_AT.x + roller_->x, ROLLER_AT.y + roller_->y},
                       .frames = roller_->frames};
        view.shake = roller_->shake;
    }
    if (layer_) {
        view.layer = {
            .at = {layer_->x, ROLLER_AT.y}, .frames = layer_->frames, .has_laid = layer_->has_laid};
    }
    if (egg_) {
        view.egg = Point{egg_->x, ROLLER_AT.y + egg_->rise};
    }
}

} // namespace tavrel
