/*
 * Runs the saving dialogue as a chain of steps, from the first question through the writing to the
 * outcome. The kind picks a table of words and frame numbers, and the same step code reads
 * whichever table was picked. enter() sets up a step; the player's answers and a frame counter
 * lead to the next. The counter stands still while text is being printed or a question waits, so
 * the owner has to report printed text with text_printed() or nothing moves on.
 */
#include "game/world/menus/start/save_prompt.h"

#include <utility>

#include "game/input/vell_button.h"
#include "game/save/save_store.h"
#include "game/world/menus/menu_talk.h"

namespace tavrel {

/// How each kind goes about it.
struct Gen2SavePrompt::Manner {
    struct Line {
        std::string_view words;
        Speed speed;
    };

    std::string_view question; ///< whether to save at all; empty: it is not asked
    bool asks_to_overwrite;
    bool cursor_goes_round; ///< from YES to NO
    Line saving, saved;     ///< `saved` begins with the player's name

    // In frames
    int hold;   ///< before the question
    // Has to be smaller than `result`, because show_outcome() reads what write() has stored.
    int write;  ///< in which frame of saving; 0: at once
    int result; ///< when the outcome is shown
    // Both count within SAVED. `sfx` has to be smaller than `done`, or the step ends before
    // take_sfx() can report the sound.
    int sfx, done;
};

const Gen2SavePrompt::Manner& Gen2SavePrompt::manner_of(Kind kind) {
    static constexpr Manner MENU_MANNER = {
        .question = "Would you like to\nsave the game?",
        .asks_to_overwrite = true,
        .cursor_goes_round = false,
        .saving = {"SAVING… DON'T TURN\nOFF THE POWER.", Speed::MEDIUM},
        .saved = {" saved\nthe game.", Speed::MEDIUM},
        .hold = 0,
        .write = 16,
        .result = 48,
        .sfx = 0,
        .done = 30,
    };
    // Starts from a copy of MENU_MANNER, so a change to the menu's timing also reaches the box,
    // move and link kinds.
    static constexpr auto ASKING = [](std::string_view question) {
        Manner manner = MENU_MANNER;
        manner.question = question;
        manner.cursor_goes_round = true;
        return manner;
    };
    static constexpr Manner GEN1_MANNER = {
        .question = "Would you like to\nSAVE the game?",
        .asks_to_overwrite = false,
        .cursor_goes_round = false,
        .saving = {"Now saving...", Speed::INSTANT},
        .saved = {" saved\nthe game!", Speed::OPTION},
        .hold = 30,
        .write = 0,
        .result = 120,
        .sfx = 0,
        .done = 30,
    };
    static constexpr Manner OSTRIN_MANNER = {
        .question = GEN1_MANNER.question,
        .asks_to_overwrite = false,
        .cursor_goes_round = false,
        .saving = {"Saving...", Speed::OPTION},
        .saved = GEN1_MANNER.saved,
        .hold = 40,
        .write = 0,
        .result = 128,
        .sfx = 10,
        .done = 40,
    };
    static constexpr Manner CHANGE_BOX_MANNER =
                                ASKING("When you change a\n#MON BOX, data\uE001will be saved. OK?"),
                            MOVE_MON_MANNER =
                                ASKING("Each time you move\na #MON, data\uE001will be saved. OK?"),
                            LINK_MANNER = ASKING("");
    switch (kind) {
        case Kind::MENU:
            return MENU_MANNER;
        case Kind::CHANGE_BOX:
            return CHANGE_BOX_MANNER;
        case Kind::MOVE_MON:
            return MOVE_MON_MANNER;
        case Kind::GEN1_MENU:
            return GEN1_MANNER;
        case Kind::OSTRIN_MENU:
            return OSTRIN_MANNER;
        case Kind::LINK:
            break;
    }
    return LINK_MANNER;
}

Gen2SavePrompt::Gen2SavePrompt(Kind kind, std::string player, Write write, bool file_exists)
    : manner_(manner_of(kind)),
      player_(std::move(player)),
      write_(std::move(write)),
      file_exists_(file_exists) {
    // An empty question skips ASK: LINK begins at OVERWRITE if there is a file and at SAVING if
    // not. `asks_to_overwrite` has no say in this; it is looked at when ASK is answered with YES.
    enter(!manner_.question.empty() ? Step::ASK : file_exists ? Step::OVERWRITE : Step::SAVING);
}

// The one way to change the step, so that counter, sound flag, cursor and pending text start
// afresh together.
void Gen2SavePrompt::enter(Step step) {
    step_ = step;
    frames_ = 0;
    sfx_taken_ = false;
    watch_ = {};
    // Nobody says YES by habit where somebody else's save would go.
    choice_ =
        YesNo(step == Step::REPLACE ? YesNo::ON_NO : YesNo::ON_YES, manner_.cursor_goes_round);
    // Comes after step_ and frames_ are set, since text() reads both. During the opening hold the
    // text is empty, nothing is pending, and the frames can run.
    text_pending_ = !text().empty();
    // advance_frame() counts up before it compares, so it would never meet frame 0; a write due at
    // once has to happen here.
    if (step == Step::SAVING && manner_.write == 0) {
        write();
    }
}

void Gen2SavePrompt::write() {
    result_ = write_ ? write_() : Result::failure("no_save_action");
}

// A save changed elsewhere leads to a question instead of a failure, and YES there goes through
// SAVING a second time.
void Gen2SavePrompt::show_outcome() {
    enter(result_                                              ? Step::SAVED
          : result_.reason == Gen2SaveStore::CHANGED_ELSEWHERE ? Step::REPLACE
                                                               : Step::FAILED);
}

bool Gen2SavePrompt::opening() const {
    return step_ == Step::ASK && frames_ < manner_.hold;
}

bool Gen2SavePrompt::asks() const {
    return (step_ == Step::ASK && !opening()) || step_ == Step::OVERWRITE || step_ == Step::REPLACE;
}

bool Gen2SavePrompt::reads_buttons() const {
    // Deaf while text is still being printed and while a given answer is held, so one question
    // cannot be answered twice.
    return (asks() || tells_of_failure()) && !choice_.holding() && !text_pending_;
}

void Gen2SavePrompt::answer(bool yes) {
    if (!reads_buttons()) {
        return;
    }
    // A failure has no YES or NO, so either answer just reads on.
    tells_of_failure() ? read_on() : choice_.answer(yes);
}

/// Some disks say why.
void Gen2SavePrompt::read_on() {
    // FAILED goes to REASON if there is a detail to tell. Otherwise, and from REASON itself, the
    // dialogue ends as REFUSED, which the owner hears as not saved.
    enter(step_ == Step::FAILED && !result_.detail.empty() ? Step::REASON : Step::REFUSED);
}

void Gen2SavePrompt::press(Button button) {
    if (!reads_buttons()) {
        return;
    }
    if (!tells_of_failure()) {
        choice_.press(button);
    } else if (VellButton::reads_on(button)) {
        read_on();
    }
}

void Gen2SavePrompt::take_answer(bool yes) {
    if (!yes) {
        enter(Step::REFUSED);
    } else if (step_ == Step::ASK && file_exists_ && manner_.asks_to_overwrite) {
        enter(Step::OVERWRITE);
    } else {
        // Has to run before enter(), which writes immediately for the kinds whose `write` is 0.
        if (step_ == Step::REPLACE && replacing_) {
            replacing_();
        }
        enter(Step::SAVING);
    }
}

// One frame does one thing: it waits for text, holds an answer, or counts. With MENU the count in
// SAVING writes at 16 and shows the outcome at 48.
void Gen2SavePrompt::advance_frame(SoundPort& sound) {
    if (text_pending_ || finished()) {
        return;
    }
    if (choice_.holding()) {
        if (const auto yes = choice_.advance_frame()) {
            take_answer(*yes);
        }
        return;
    }
    // The count also rests while the sound is waited for. OSTRIN_MENU takes its sound at 10 and is
    // done at 40, so 30 counted frames follow however long the sound lasts.
    if (asks() || tells_of_failure() ||
        (step_ == Step::SAVED && sfx_taken_ && sound.still_waiting(watch_))) {
        return;
    }
    ++frames_;
    // The opening hold is over, so text() now returns the question and it has to be printed.
    if (step_ == Step::ASK && frames_ == manner_.hold) {
        text_pending_ = true;
    } else if (step_ == Step::SAVING && frames_ == manner_.write) {
        write();
    } else if (step_ == Step::SAVING && frames_ == manner_.result) {
        show_outcome();
    } else if (step_ == Step::SAVED && frames_ == manner_.done) {
        enter(Step::DONE);
    }
}

// Compares with the exact frame, so the owner has to ask after each advance_frame(), and also
// between text_printed() and the next advance_frame(), or a sound due at frame 0 is missed. The
// flag keeps it from sounding again while the counter rests on that frame.
bool Gen2SavePrompt::take_sfx() {
    const bool due =
        step_ == Step::SAVED && !text_pending_ && !sfx_taken_ && frames_ == manner_.sfx;
    sfx_taken_ = sfx_taken_ || due;
    return due;
}

Gen2SavePrompt::Speed Gen2SavePrompt::letter_speed() const {
    return tells_of_failure()      ? Speed::INSTANT
           : step_ == Step::SAVING ? manner_.saving.speed
           : step_ == Step::SAVED  ? manner_.saved.speed
                                   : Speed::OPTION;
}

std::string Gen2SavePrompt::text() const {
    switch (step_) {
        case Step::ASK:
            return opening() ? "" : std::string(manner_.question);
        case Step::OVERWRITE:
            return "There is already a\nsave file. Is it\uE001OK to overwrite?";
        case Step::REPLACE:
            return "Another window has\nsaved here since.\uE001Replace that save?";
        case Step::SAVING:
            return std::string(manner_.saving.words);
        case Step::SAVED:
            return player_ + std::string(manner_.saved.words);
        case Step::FAILED:
            return SAVE_FAILED;
        case Step::REASON:
            return result_.detail;
        default:
            return {};
    }
}

} // namespace tavrel
