/*
 * Times the way into a menu page and back to the overworld as a list of steps, each lasting a
 * number of frames, with a callback at the end. The public calls build the list from the habits of
 * the game's generation and pass it to start(). advance_frame() then counts the frames down, and
 * finish() clears the list and runs the callback. changed() is raised when a run begins, at each
 * new step and at the end. Where no frames are due, the callback runs at once.
 */
#include "game/render/menu/menu_transition.h"

#include <algorithm>
#include <span>
#include <utility>

#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

/// Frames by second-generation edition.
struct EditionFrames {
    FadedMenu menu;
    int quenloe, belvan, corrith;

    // Any id other than the two compared takes the first column.
    int of(std::string_view game) const {
        return game == RomRegistry::BELVAN    ? belvan
               : game == RomRegistry::CORRITH ? corrith
                                              : quenloe;
    }
};

// One row for whatever menu closes, so its key is NONE and it is read directly rather than looked
// up.
constexpr EditionFrames CLOSE_WHITE_FRAMES = {FadedMenu::NONE, 26, 21, 21};

// clang-format off
constexpr EditionFrames CLEAR_FRAMES[] = {
    {FadedMenu::PC_ITEM_SCREEN, 12, 12, 12},
    {FadedMenu::NAMING_SCREEN,  19, 20, 20},
    {FadedMenu::RIVAL_NAMING,   17, 19, 19},
    {FadedMenu::PARTY,          19, 22, 22},
};

/// The first generation clears the screen before one opens and holds it when it closes; its third
/// edition takes longer.
struct Gen1Frames {
    FadedMenu menu;
    int open, close;
    int ostrin_open, ostrin_close;
};

// For PARTY the closing hold is 34 frames, or 40 when the game is OSTRIN.
constexpr Gen1Frames GEN1_FRAMES[] = {
    {FadedMenu::VELLDEX,           15, 10,  22, 15},
    {FadedMenu::PARTY,             19, 34,  26, 40},
    {FadedMenu::TRAINER_CARD,      47, 21,  54, 26},
    {FadedMenu::DIPLOMA,           13, 36,  38, 45},
    {FadedMenu::TOWN_MAP,          30, 24,  37, 31},
    {FadedMenu::TOWN_MAP_ITEM,     10, 36,  17, 48},
    {FadedMenu::SLOT_MACHINE,      22, 31,  32, 38},
    {FadedMenu::NAMING_SCREEN,     43, 34,  51, 40},
    {FadedMenu::NAME_RATER_NAMING, 43, 44,  51, 57},
    {FadedMenu::VELLDEX_ENTRY,     19, 12,  26, 18},
};
// clang-format on

template <typename Row>
const Row* row_of(std::span<const Row> table, FadedMenu menu) {
    const auto row = std::ranges::find(table, menu, &Row::menu);
    // A menu without a row gives null, which the callers turn into 0 frames and so into no hold.
    // The pointer stays valid because the tables are constants of the whole program.
    return row == table.end() ? nullptr : &*row;
}

} // namespace

/// How a generation leaves the overworld and comes back.
struct Gen2MenuTransition::Habits {
    bool fades; ///< to white before a page opens, and from it at the end
    int (*open_frames)(std::string_view game, FadedMenu menu);
    int (*close_frames)(std::string_view game, FadedMenu menu);
};

// The lambdas capture nothing, so they convert to plain function pointers and the whole table can
// be set up at compile time, as constinit demands.
constinit const Gen2MenuTransition::Habits Gen2MenuTransition::FIRST_GENERATION = {
    .fades = false,
    .open_frames =
        [](std::string_view game, FadedMenu menu) {
            const Gen1Frames* row = row_of<Gen1Frames>(GEN1_FRAMES, menu);
            return !row ? 0 : game == RomRegistry::OSTRIN ? row->ostrin_open : row->open;
        },
    .close_frames =
        [](std::string_view game, FadedMenu menu) {
            const Gen1Frames* row = row_of<Gen1Frames>(GEN1_FRAMES, menu);
            return !row ? 0 : game == RomRegistry::OSTRIN ? row->ostrin_close : row->close;
        },
};

constinit const Gen2MenuTransition::Habits Gen2MenuTransition::SECOND_GENERATION = {
    .fades = true,
    .open_frames =
        [](std::string_view game, FadedMenu menu) {
            const EditionFrames* row = row_of<EditionFrames>(CLEAR_FRAMES, menu);
            return row ? row->of(game) : 0;
        },
    .close_frames = [](std::string_view game,
                       FadedMenu /*menu*/) { return CLOSE_WHITE_FRAMES.of(game); },
};

// Ids that are not of the first generation all get the habits of the second.
Gen2MenuTransition::Gen2MenuTransition(std::string_view game_id)
    : game_(game_id),
      habits_(RomRegistry::is_generation(game_id, RomRegistry::GEN1) ? &FIRST_GENERATION
                                                                     : &SECOND_GENERATION) {}

Gen2MenuTransition::Steps Gen2MenuTransition::hold(int frames) {
    // Zero frames give an empty list instead of a step of no length, so start() can go straight to
    // the callback.
    return frames > 0 ? Steps{{frames, Gen2WorldPalette::FADE_IDENTITY, false, true}} : Steps{};
}

// In the first generation this is the same as clear_screen(), so the menu decides the length. The
// fade takes one step per entry of FADE_OUT_ORDERS and does not look at the menu.
void Gen2MenuTransition::fade_to_menu(Callback open, FadedMenu menu) {
    if (!habits_->fades) {
        clear_screen(std::move(open), menu);
        return;
    }
    Steps steps;
    for (const int order : Gen2WorldPalette::FADE_OUT_ORDERS) {
        steps.push_back({Gen2WorldPalette::FADE_STEP_FRAMES, order, true, false});
    }
    start(std::move(steps), std::move(open));
}

void Gen2MenuTransition::clear_screen(Callback open, FadedMenu menu) {
    start(hold(habits_->open_frames(game_, menu)), std::move(open));
}

// The hold comes first and the fade back in follows it. In the second generation the hold is 26 or
// 21 frames whatever the menu, and the fade is added only if the caller asks for it with faded. In
// the first, a menu missing from the table calls done before this returns.
void Gen2MenuTransition::close_submenu(Callback done, FadedMenu menu, bool faded) {
    Steps steps = hold(habits_->close_frames(game_, menu));
    if (faded && habits_->fades) {
        for (const int order : Gen2WorldPalette::FADE_IN_ORDERS) {
            steps.push_back({Gen2WorldPalette::FADE_STEP_FRAMES, order, false, false});
        }
    }
    start(std::move(steps), std::move(done));
}

void Gen2MenuTransition::start(Steps steps, Callback end) {
    // The callback of the running one may start another, which must not get lost either.
    while (active()) {
        finish();
    }
    // Here the callback runs inside the call that started it, so a caller must have its own state
    // ready beforehand.
    if (steps.empty()) {
        if (end) {
            end();
        }
        return;
    }
    steps_ = std::move(steps);
    step_ = 0;
    frames_left_ = steps_.front().frames;
    end_ = std::move(end);
    changed();
}

void Gen2MenuTransition::advance_frame() {
    // A step of 3 frames lasts three calls: the first two leave 2 and 1 and return, the third
    // reaches 0 and moves on.
    if (!active() || --frames_left_ > 0) {
        return;
    }
    if (step_ + 1 == steps_.size()) {
        finish();
        return;
    }
    frames_left_ = steps_[++step_].frames;
    changed();
}

// The steps are cleared and the callback taken out before it runs, so it can start the next
// transition without having it erased here. changed() comes before it, so listeners hear of this
// end ahead of anything the callback begins.
void Gen2MenuTransition::finish() {
    steps_.clear();
    step_ = 0;
    const Callback end = std::exchange(end_, nullptr);
    changed();
    if (end) {
        end();
    }
}

} // namespace tavrel
