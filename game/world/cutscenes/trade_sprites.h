#pragma once

#include <cstdint>
#include <vector>

#include "game/core/picture.h"
#include "game/render/page/films/trade_movie_page.h"
#include "game/render/picture/wave.h"
#include "game/world/cutscenes/actors.h"

namespace tavrel {

class SoundPort;

/// What flies about in the trade movie of the second generation: the ball and its smoke, the bulge
/// in the cable, the creature's icon in its bubble. Each moves by itself until it is gone.
class TradeSprites {
public:
    enum class Object { BALL, SMOKE, BULGE, ICON, BUBBLE };

    /// What an object does first.
    enum class Act : std::uint8_t {
        ROCK,      ///< the ball wobbles, rises and vanishes
        DROP,      ///< the ball falls and bounces
        LEAVE,     ///< icon and bubble stand, then go right and down
        ARRIVE,    ///< they come up and go left, then stand
        BE_STILL,  ///< nothing but its pictures
        RUN_ALONG, ///< the bulge
        // What follows by itself
        WOBBLE,
        RISE,
        BOUNCE,
        WAIT,
        GO_RIGHT,
        GO_DOWN,
        GO_LEFT,
        REST,
        VANISH
    };

    TradeSprites(const GameData& data, SoundPort& sound);

    void put(Object object, Point at, Act act);
    void clear();
    void advance_frame();

    const std::vector<PlacedFigure>& shown() const { return shown_; }

private:
    struct Actor {
        Object object = Object::BALL;
        Point at;
        Act act = Act::BE_STILL;
        int y_offset = 0;
        int left = 0;   ///< frames of the act, or the angle of a flight
        int height = 0; ///< of a bounce
        bool wobbles = false;
        FramesetPlace place{};
        bool gone = false;
    };

    /// False once it has nothing left to do.
    bool act(Actor& actor);
    bool rise(Actor& actor);
    bool bounce(Actor& actor);
    bool run_along(Actor& actor);
    void play(int effect);

    const GameData& data_;
    SoundPort& sound_;
    Wave wave_;
    int bulge_speed_;
    Actors<Actor> actors_;
    std::vector<PlacedFigure> shown_;
};

} // namespace tavrel
