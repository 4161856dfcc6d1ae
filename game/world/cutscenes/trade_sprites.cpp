/*
 * Keeps the trade's moving figures in slots. put() fills a free one, and advance_frame() lets
 * act() move each actor by a step, picks its frameset and collects the figures to draw. act() is a
 * state machine: an act runs until its count or its goal is reached and then names the next, and
 * returning false removes the actor after this frame. The movie's commands count their waits
 * separately, so speeds and distances here must suit them.
 */
#include "game/world/cutscenes/trade_sprites.h"

#include <algorithm>
#include <span>

#include "game/core/sound/gen2_sfx.h"
#include "game/core/sound/sound_port.h"
#include "game/data/game_data.h"
#include "game/data/graphics/battle_anim_data.h"
#include "game/data/world/sound_data.h"

namespace tavrel {

namespace {

constexpr int BYTE = 0xFF;

using End = Frameset::End;

constexpr FigureFrame UPRIGHT[] = {{0, 32}};
constexpr FigureFrame WOBBLING[] = {{0, 3}, {1, 3}, {0, 3}, {1, 3, {.x = true}}};
constexpr FigureFrame SMOKE[] = {{2, 4}, {3, 4}, {4, 4}};
constexpr FigureFrame BULGE[] = {{5, 3}, {6, 3}};
constexpr FigureFrame ICON[] = {{7, 7}, {8, 7}};
constexpr FigureFrame BUBBLE[] = {{9, 32}};

/// By object.
constexpr Frameset FRAMESETS[] = {
    {UPRIGHT}, {SMOKE, End::DELETE}, {BULGE, End::RESTART}, {ICON, End::RESTART}, {BUBBLE}};
constexpr Frameset ROCKING{WOBBLING, End::RESTART};

// Flights follow a wave. A ball that rises stops at its crest, one that falls begins there.
constexpr int ROCK_FRAMES = 32, RISE_HEIGHT = 40, BOUNCE_HEIGHT = 36, LOWER_EACH_TIME = 12;
constexpr int BULGE_END = 176, BULGE_SOUND = 4;

constexpr int STAND_FRAMES = 128;
constexpr int TUBE_RIGHT = 148, TUBE_LEFT = 88, TUBE_TOP = 44, TUBE_BOTTOM = 76;

} // namespace

TradeSprites::TradeSprites(const GameData& data, SoundPort& sound)
    : data_(data),
      sound_(sound),
      wave_(data.animations().battle_anim_sine()),
      bulge_speed_(data.is_quenloe_profile() ? 2 : 1) {}

void TradeSprites::play(int effect) {
    sound_.play(data_.sounds().effect(effect));
}

void TradeSprites::put(Object object, Point at, Act act) {
    const auto free = std::ranges::find_if(actors_, [](const auto& slot) { return !slot; });
    // With no slot free the new figure is simply left out.
    if (free != actors_.end()) {
        *free = Actor{.object = object, .at = at, .act = act};
        // In its first frame act() only sets up the bounce, so without this the ball would be seen
        // on the ground for one frame before it falls.
        if (act == Act::DROP) {
            (*free)->y_offset = -BOUNCE_HEIGHT;
        }
    }
}

void TradeSprites::clear() {
    actors_ = {};
    shown_.clear();
}

void TradeSprites::advance_frame() {
    const auto play = [this](Actor& actor) -> const Frameset& {
        actor.gone = !act(actor); // it is still seen in this frame
        return actor.wobbles ? ROCKING : FRAMESETS[static_cast<int>(actor.object)];
    };
    const auto at = [](const Actor& actor) {
        return Point{actor.at.x, (actor.at.y + actor.y_offset) & BYTE};
    };
    shown_ = act_for_a_frame(actors_, Gen2TradeAnimationPage::figures(), play, at);
}

bool TradeSprites::act(Actor& actor) {
    const auto go_on_with = [&](Act next, int left = 0) {
        actor.act = next;
        actor.left = left;
    };
    /// One pixel toward a place; what comes next begins once it is there.
    const auto walk = [&](int& place, int goal, Act next, int left = 0) {
        if (place != goal) {
            place += place < goal ? 1 : -1;
            return true;
        }
        // The next act usually takes its first step in this same frame, so there is no pause at a
        // corner: 60 pixels right and 32 down take 92 frames. VANISH ends the actor at once, and
        // REST starts counting in the next frame.
        go_on_with(next, left);
        return next != Act::VANISH && (next == Act::REST || act(actor));
    };
    switch (actor.act) {
        case Act::ROCK:
            actor.wobbles = true;
            actor.place = {};
            go_on_with(Act::WOBBLE, ROCK_FRAMES);
            return true;
        case Act::WOBBLE:
            if (actor.left > 0) {
                --actor.left;
                return true;
            }
            go_on_with(Act::RISE, Wave::TURN);
            return rise(actor);
        case Act::RISE:
            return rise(actor);
        case Act::DROP:
            go_on_with(Act::BOUNCE, Wave::HALF + Wave::QUARTER);
            actor.height = BOUNCE_HEIGHT;
            return true;
        case Act::BOUNCE:
            return bounce(actor);
        case Act::RUN_ALONG:
            return run_along(actor);

        case Act::LEAVE:
            go_on_with(Act::WAIT, STAND_FRAMES);
            return true;
        case Act::WAIT:
            if (actor.left-- > 0) {
                return true;
            }
            go_on_with(Act::GO_RIGHT);
            return act(actor);
        case Act::GO_RIGHT:
            return walk(actor.at.x, TUBE_RIGHT, Act::GO_DOWN);
        case Act::GO_DOWN:
            return walk(actor.at.y, TUBE_BOTTOM, Act::VANISH);
        case Act::ARRIVE:
            return walk(actor.at.y, TUBE_TOP, Act::GO_LEFT);
        case Act::GO_LEFT:
            return walk(actor.at.x, TUBE_LEFT, Act::REST, STAND_FRAMES);
        case Act::REST:
            return actor.left-- != 0;
        case Act::BE_STILL:
            return true;
        case Act::VANISH:
            break;
    }
    return false;
}

bool TradeSprites::rise(Actor& actor) {
    // left counts down from a whole turn to three quarters of one, where the sine goes from 0 to
    // its lowest point, so the offset runs from 0 to -40, which is upward.
    if (actor.left < Wave::HALF + Wave::QUARTER) {
        play(Gen2Sfx::SFX_GOT_SAFARI_BALLS);
        return false;
    }
    actor.y_offset = wave_.signed_sine(actor.left--, RISE_HEIGHT);
    return true;
}

bool TradeSprites::bounce(Actor& actor) {
    // Heights go 36, 24, 12, 0, so LOWER_EACH_TIME must divide BOUNCE_HEIGHT or this test would
    // never hold. The first fall covers the last quarter of a turn; each later hop runs from half
    // a turn to a whole one, up and down again. One more frame on the ground follows before the
    // actor goes.
    if (actor.height == 0) {
        actor.y_offset = 0;
        actor.act = Act::VANISH;
        return true;
    }
    actor.y_offset = wave_.signed_sine(actor.left, actor.height);
    if (++actor.left % Wave::TURN == 0) {
        actor.left = Wave::HALF;
        actor.height -= LOWER_EACH_TIME;
        play(Gen2Sfx::SFX_SWITCH_MIRELK);
    }
    return true;
}

bool TradeSprites::run_along(Actor& actor) {
    const int from = actor.at.x;
    actor.at.x += bulge_speed_;
    // The place before the step decides both the end and the sound. From 88 the bulge needs 44
    // steps of 2 or 88 of 1 to reach 176. Either way it meets every multiple of 4 between them, so
    // the sound plays 22 times.
    if (from >= BULGE_END) {
        return false;
    }
    if (from % BULGE_SOUND == 0) {
        play(Gen2Sfx::SFX_VELLBALLS_PLACED_ON_TABLE);
    }
    return true;
}

} // namespace tavrel
