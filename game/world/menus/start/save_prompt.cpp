#include "game/world/menus/start/save_prompt.h"

#include <utility>

#include "game/import/text/gen2_text_stream.h"
#include "game/render/menu/world_menu.h"
#include "game/save/save_store.h"

namespace tavrel {

struct Gen2SavePrompt::Times {
    int hold;   ///< before the question
    int write;  ///< in which frame of saving; 0: at once
    int result; ///< when the outcome is shown
    int sfx, done;
};

const Gen2SavePrompt::Times& Gen2SavePrompt::times() const {
    static constexpr Times GEN2 = {0, 16, 48, 0, 30}, GEN1 = {30, 0, 120, 0, 30},
                           OSTRIN = {40, 0, 128, 10, 40};
    return kind_ == Kind::GEN1_MENU ? GEN1 : kind_ == Kind::OSTRIN_MENU ? OSTRIN : GEN2;
}

Gen2SavePrompt::Gen2SavePrompt(Kind kind, std::string player, Write write, bool file_exists)
    : kind_(kind), player_(std::move(player)), write_(std::move(write)), file_exists_(file_exists) {
    enter(kind != Kind::LINK ? Step::ASK : file_exists ? Step::OVERWRITE : Step::SAVING);
}

void Gen2SavePrompt::enter(Step step) {
    step_ = step;
    frames_ = 0;
    sfx_taken_ = false;
    watch_ = {};
    text_pending_ = !lines().empty();
    if (step == Step::SAVING && times().write == 0) {
        write();
    }
}

void Gen2SavePrompt::write() {
    result_ = write_ ? write_() : Result::failure("no_save_action");
}

void Gen2SavePrompt::show_outcome() {
    enter(result_                                              ? Step::SAVED
          : result_.reason == Gen2SaveStore::CHANGED_ELSEWHERE ? Step::REPLACE
                                                               : Step::FAILED);
}

bool Gen2SavePrompt::opening() const {
    return step_ == Step::ASK && frames_ < times().hold;
}

bool Gen2SavePrompt::asks() const {
    return (step_ == Step::ASK && !opening()) || step_ == Step::OVERWRITE ||
           step_ == Step::REPLACE || step_ == Step::FAILED;
}

bool Gen2SavePrompt::reads_buttons() const {
    return asks() && answer_hold_ == 0 && !text_pending_;
}

void Gen2SavePrompt::answer(bool yes) {
    if (!reads_buttons()) {
        return;
    }
    if (step_ == Step::FAILED) {
        enter(Step::REFUSED);
        return;
    }
    answer_ = yes;
    answer_hold_ = Gen2WorldMenu::ANSWER_HOLD_FRAMES;
}

void Gen2SavePrompt::take_answer(bool yes) {
    if (!yes) {
        enter(Step::REFUSED);
    } else if (step_ == Step::ASK && file_exists_ && !gen1()) {
        enter(Step::OVERWRITE);
    } else {
        if (step_ == Step::REPLACE && replacing_) {
            replacing_();
        }
        enter(Step::SAVING);
    }
}

void Gen2SavePrompt::advance_frame(SoundPort& sound) {
    if (text_pending_ || finished()) {
        return;
    }
    if (answer_hold_ > 0) {
        if (--answer_hold_ == 0) {
            take_answer(answer_);
        }
        return;
    }
    if (asks() || (step_ == Step::SAVED && sfx_taken_ && sound.still_waiting(watch_))) {
        return;
    }
    ++frames_;
    if (step_ == Step::ASK && frames_ == times().hold) {
        text_pending_ = true;
    } else if (step_ == Step::SAVING && frames_ == times().write) {
        write();
    } else if (step_ == Step::SAVING && frames_ == times().result) {
        show_outcome();
    } else if (step_ == Step::SAVED && frames_ == times().done) {
        enter(Step::DONE);
    }
}

bool Gen2SavePrompt::take_sfx() {
    const bool due =
        step_ == Step::SAVED && !text_pending_ && !sfx_taken_ && frames_ == times().sfx;
    sfx_taken_ = sfx_taken_ || due;
    return due;
}

Gen2SavePrompt::Speed Gen2SavePrompt::letter_speed() const {
    const bool saving = step_ == Step::SAVING, saved = step_ == Step::SAVED;
    if (step_ == Step::FAILED || (saving && kind_ == Kind::GEN1_MENU)) {
        return Speed::INSTANT;
    }
    return !gen1() && (saving || saved) ? Speed::MEDIUM : Speed::OPTION;
}

std::vector<std::string> Gen2SavePrompt::lines() const {
    switch (step_) {
        case Step::ASK:
            if (opening()) {
                return {};
            }
            if (kind_ == Kind::CHANGE_BOX) {
                return {"When you change a", "#MON BOX, data", "will be saved. OK?"};
            }
            if (kind_ == Kind::MOVE_MON) {
                return {"Each time you move", "a #MON, data", "will be saved. OK?"};
            }
            return {"Would you like to", gen1() ? "SAVE the game?" : "save the game?"};
        case Step::OVERWRITE:
            return {"There is already a", "save file. Is it", "OK to overwrite?"};
        case Step::REPLACE:
            return {"Another window has", "saved here since.", "Replace that save?"};
        case Step::SAVING:
            if (gen1()) {
                return {kind_ == Kind::GEN1_MENU ? "Now saving..." : "Saving..."};
            }
            return {"SAVING… DON'T TURN", "OFF THE POWER."};
        case Step::SAVED:
            return {player_ + " saved", gen1() ? "the game!" : "the game."};
        case Step::FAILED:
            return {"Save failed:", result_.reason.empty() ? "unknown" : result_.reason};
        default:
            return {};
    }
}

std::string Gen2SavePrompt::text() const {
    std::string text;
    const std::vector<std::string> all = lines();
    for (std::size_t line = 0; line < all.size(); ++line) {
        text += line == 0 ? "" : line == 1 ? "\n" : std::string(Gen2TextStream::SCROLL_BREAK);
        text += all[line];
    }
    return text;
}

} // namespace tavrel
