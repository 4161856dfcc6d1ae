#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "game/render/picture/wave.h"
#include "game/world/cutscenes/actors.h"

namespace tavrel {

/// Whoever moves in the opening movie of the first two second-generation editions.
class BelvanCorrithActors {
public:
    enum class Object {
        BUBBLE,
        CLAMRIT,
        FLUNDREL,
        GONDRAVE,
        NOTE,
        INVISIBLE_NOTE,
        BAWLINET,
        ZUMBREL,
        ZUMBREL_TAIL,
        FIREBALL,
        FENNISA,
        EMBRISK,
        GNASHLET
    };

    explicit BelvanCorrithActors(Wave wave) : wave_(wave) {}

    void clear();

    /// Nobody comes while all places are taken.
    void spawn(Object object, Point at);

    void advance_frame();
    std::span<const PlacedFigure> shown() const { return shown_; }

    std::uint8_t offset_x = 0, offset_y = 0; ///< of all, as the background scrolls
    bool cue = false; ///< by which actors and scenes tell each other to go on

private:
    struct Actor {
        Object object;
        std::uint8_t number = 0; ///< counted from 1 since the last clear
        std::uint8_t x = 0, y = 0, x_offset = 0, y_offset = 0;
        std::uint8_t step = 0, first = 0, second = 0; ///< what its movement remembers
        const Frameset* frameset = nullptr;
        FramesetPlace place{};
        bool gone = false;

        void show(const Frameset& frames) {
            frameset = &frames;
            place = {};
        }
    };

    // What each does in a frame; false when it is its last.
    using Move = bool (BelvanCorrithActors::*)(Actor&);
    struct Role {
        const Frameset* frameset;
        Move move;
    };
    static const Role ROLES[];
    bool bubble(Actor& actor);
    bool clamrit(Actor& actor);
    bool flundrel(Actor& actor);
    bool gondrave(Actor& actor);
    bool note(Actor& actor);
    bool bawlinet(Actor& actor);
    bool zumbrel(Actor& actor);
    bool zumbrel_tail(Actor& actor);
    bool fireball(Actor& actor);
    bool starter(Actor& actor);
    static void run_in(Actor& actor, const Frameset& waiting);

    Wave wave_;
    Actors<Actor> actors_;
    std::uint8_t spawned_ = 0;
    std::vector<PlacedFigure> shown_;
};

} // namespace tavrel
