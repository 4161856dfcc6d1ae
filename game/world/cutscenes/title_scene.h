#pragma once

#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

#include "game/input/button.h"
#include "game/render/page/films/title_page.h"
#include "game/render/picture/wave.h"
#include "game/world/cutscenes/frameset.h"

namespace tavrel {

/// The title of the second generation, stepped once in every handheld frame: the third edition's
/// entrance with its emblem and the beast that runs, the others' bird with its trail and clouds.
/// After some time, or when a button is pressed, it gives its answer and stands still.
class Gen2TitleScene {
public:
    enum class Answer {
        NONE,
        MAIN_MENU,
        DELETE_SAVE_DATA, ///< UP, B and SELECT
        RESET_CLOCK,      ///< DOWN, B and SELECT
        RESTART           ///< nobody came
    };

    /// The wave looks at the cartridge's sine table; without one nothing swings.
    explicit Gen2TitleScene(std::string_view edition, Wave wave = {});

    void advance_frame(std::span<const Button> held = {});

    Answer answer() const { return answer_; }
    bool finished() const { return answer_ != Answer::NONE; }
    bool entering() const { return scene_ == Scene::ENTRANCE; }

    /// What the title page draws.
    TitleView view() const;

private:
    enum class Scene { ENTRANCE, TIMER, MAIN };

    struct Trail {
        Point at;
        std::uint8_t angle = 0, lift = 0, number = 0;
        bool fresh = true, dead = false;
        FramesetPlace place{};
    };

    void enter();
    void count_down(std::span<const Button> held);
    void fly();
    void move_trails();
    void spawn_trail();
    std::vector<int> line_offsets() const;

    const bool quenloe_, belvan_;
    Wave wave_;
    Scene scene_;
    Answer answer_ = Answer::NONE;
    int frame_ = 0, countdown_ = 0;

    int scroll_x_;
    std::uint8_t emblem_y_;
    std::uint8_t haldrith_frame_ = 0, haldrith_base_ = 0;

    std::uint8_t bird_angle_ = 0, clouds_ = 0;
    FramesetPlace bird_{.frame = 0};
    std::vector<Trail> trails_;
    std::uint8_t trail_number_ = 1;
};

} // namespace tavrel
