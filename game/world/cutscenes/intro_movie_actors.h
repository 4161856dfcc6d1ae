#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "game/render/page/films/figure.h"
#include "game/render/picture/wave.h"
#include "game/world/cutscenes/frameset.h"

namespace tavrel {

/// Whoever moves in the opening movie of the third second-generation edition. All are shown with
/// forty objects; whoever comes after those are used up stands still.
class IntroMovieActors {
public:
    enum class Object { HALDRITH, ZIBBET, BLUPWEN, GLYVANE_F, HALDRITH_AWAY };

    explicit IntroMovieActors(Wave wave) : wave_(wave) {}

    /// They are seen until hide() or the next frame.
    void clear() { actors_.clear(); }
    void hide() { shown_.clear(); }

    /// `tile` is where its tiles have been loaded.
    void spawn(Object object, Point at, int tile = 0);

    /// Four arcs that fly apart.
    void burst(Point at);

    /// The movie's two counters tell some actors what to do.
    void advance_frame(int counter, int timer);

    std::span<const PlacedFigure> shown() const { return shown_; }

    std::uint8_t offset_x = 0; ///< of all

private:
    enum class Move { RUN, HOP, FLY, UNFOLD, FALL };
    struct Actor {
        Move move;
        const Frameset* frameset;
        std::uint8_t x = 0, y = 0, x_offset = 0, y_offset = 0;
        std::uint8_t angle = 0, distance = 0;
        int tile = 0;
        bool second_bank = false;
        FramesetPlace place{};

        void show(const Frameset& frames) {
            frameset = &frames;
            place = {};
        }
    };
    void move(Actor& actor, int counter, int timer) const;

    Wave wave_;
    std::vector<Actor> actors_;
    std::vector<PlacedFigure> shown_;
};

} // namespace tavrel
