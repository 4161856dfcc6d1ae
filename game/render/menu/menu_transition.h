#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/signal.h"
#include "game/render/world/fades.h"

namespace tavrel {

/// Takes as long as the edition does to leave the overworld for a menu and to come back.
///
/// A request starts a few steps, each with a look of its own: a palette order, or a screen covered
/// by white. The owner steps it once a frame and shows the look whenever `changed` speaks. When the
/// last step ends the request's callback runs; a new request ends the running one first, callback
/// and all. Where the edition takes no time at all the callback runs at once.
class Gen2MenuTransition {
public:
    using Callback = std::function<void()>;

    explicit Gen2MenuTransition(std::string_view game_id = "quenloe");

    /// Fades the overworld to white, then opens. The first generation clears the screen instead.
    void fade_to_menu(Callback open, std::string_view screen = {});

    /// Holds a cleared screen for as long as that screen takes to set up, then opens.
    void clear_screen(Callback open, std::string_view screen);

    /// Holds white, fades the overworld back in, then goes on.
    void close_submenu(Callback done = {}, std::string_view screen = {}, bool faded = true);

    void advance_frame();

    bool active() const { return step_ < steps_.size(); }
    int order() const { return active() ? steps_[step_].order : Gen2WorldPalette::FADE_IDENTITY; }
    bool white_fill() const { return active() && steps_[step_].white_fill; }
    bool covered() const { return active() && steps_[step_].covered; }

    /// A transition has started, come to its next step or ended.
    Signal<> changed;

private:
    struct Habits;
    static const Habits FIRST_GENERATION, SECOND_GENERATION;

    struct Step {
        int frames;
        int order;
        bool white_fill; ///< the fade fills towards white
        bool covered;    ///< the screen is plain white
    };
    using Steps = std::vector<Step>;

    static Steps hold(int frames);
    void start(Steps steps, Callback end);
    void finish();

    const std::string game_;
    const Habits* const habits_;
    Steps steps_;
    std::size_t step_ = 0;
    int frames_left_ = 0;
    Callback end_;
};

} // namespace tavrel
