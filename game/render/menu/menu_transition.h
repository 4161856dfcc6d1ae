#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/signal.h"
#include "game/data/graphics/fades.h"

namespace tavrel {

/// What may open or close so. Those that no table of times names take the usual ones.
enum class FadedMenu {
    NONE,
    PARTY,
    SELECT_PARTY, ///< for the item that is registered
    TRAINER_CARD,
    VELLDEX,
    VELLDEX_ENTRY,
    VELLGEAR,
    TOWN_MAP,
    TOWN_MAP_ITEM,
    PC_ITEM_SCREEN,
    NAMING_SCREEN,
    NAME_RATER_NAMING,
    RIVAL_NAMING,
    MOVE_TUTOR,
    HATCH,
    DIPLOMA,
    SLOT_MACHINE,
    CARD_FLIP,
    GLYVANE_PUZZLE,
    GLYVANE_PRINTER,
    LINK_RECORD,
};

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
    void fade_to_menu(Callback open, FadedMenu menu = FadedMenu::NONE);

    /// Holds a cleared screen for as long as that menu takes to set up, then opens.
    void clear_screen(Callback open, FadedMenu menu);

    /// Holds white, fades the overworld back in, then goes on.
    void close_submenu(Callback done = {}, FadedMenu menu = FadedMenu::NONE, bool faded = true);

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
