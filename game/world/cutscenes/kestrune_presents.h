#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "game/render/page/films/kestrune_presents_page.h"
#include "game/render/picture/wave.h"
#include "game/world/cutscenes/frameset.h"
#include "game/world/cutscenes/movie.h"

namespace tavrel {

/// The studio's name, between the notice and the opening movie. In the third edition a
/// shape-shifter hops in and changes colour; in the others a star circles in, and sparkles burst
/// from the logo.
class Gen2KestrunePresents : public Movie {
public:
    explicit Gen2KestrunePresents(std::string_view edition, Wave wave = {});

    void advance_frame() override;
    bool finished() const override { return finished_; }
    bool cancel() override;

    PresentsView view() const;

private:
    enum class Kind { MORVIP, STAR, SPARKLE, LOGO };
    struct Actor {
        Kind kind;
        Point at;
        std::uint8_t x = 0, y = 0; ///< offset from there
        std::uint8_t step = 0;     ///< of the shape-shifter
        std::uint8_t height = 0;   ///< of its hops; how far the star still is from the centre
        std::uint8_t angle = 0, turn = 0;
        std::uint16_t speed = 0, radius = 0; ///< of sparkles, in 256ths of a pixel
        FramesetPlace place{};
    };

    void spawn(const Actor& actor);
    void move_actors();
    bool move(Actor& actor); ///< false: this is its last frame
    void hop(Actor& morvip);
    bool circle(Actor& star);
    bool fly(Actor& sparkle);
    void change_logo();

    void advance_quenloe();
    void advance_others();
    void sparkle(int timer);
    bool count_up(int end); ///< true once the timer has reached it

    const bool quenloe_;
    Wave wave_;
    std::uint8_t timer_ = 0;
    int words_ = 0;
    bool leaving_ = false, finished_ = false;
    int end_frames_ = 0; ///< that are left; 0 before the end
    bool star_done_ = false;
    std::uint8_t logo_register_ = 0x24, logo_order_ = 0xF8;
    int fade_step_ = -1;

    std::array<std::optional<Actor>, 10> actors_;
    std::vector<PlacedFigure> shown_;
};

} // namespace tavrel
