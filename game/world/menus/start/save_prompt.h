#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/result.h"
#include "game/core/sound/sound_port.h"
#include "game/render/menu/yes_no.h"

namespace tavrel {

/// How the cartridges save: they ask, ask again if a save exists, write at a certain frame, and say
/// that it is done. If another window has saved there meanwhile, they ask once more.
///
/// Its owner prints text() whenever `lines` change and tells when it stands, hands over the
/// player's answers, plays the sound when take_sfx() says so, and steps it once a frame.
class Gen2SavePrompt {
public:
    enum class Kind {
        MENU,
        CHANGE_BOX, ///< the storage system saves with every change of box
        MOVE_MON,
        LINK, ///< before a trade or a battle by cable: it does not ask whether to save at all
        GEN1_MENU,
        OSTRIN_MENU, ///< the first generation's third edition
    };
    enum class Step { ASK, OVERWRITE, SAVING, REPLACE, SAVED, FAILED, REASON, REFUSED, DONE };
    enum class Speed { OPTION, MEDIUM, INSTANT }; ///< of the letters; OPTION: as the player likes

    using Write = std::function<Result()>;

    /// Without a write action nothing can be saved, and the player is told so.
    Gen2SavePrompt(Kind kind, std::string player, Write write, bool file_exists = true);

    /// What to do when the player lets go what another window has saved, before it is written.
    void when_replacing(std::function<void()> call) { replacing_ = std::move(call); }

    void advance_frame(SoundPort& sound);

    // Heard only while it reads buttons
    void press(Button button);
    void answer(bool yes);

    bool reads_buttons() const;
    bool finished() const { return step_ == Step::REFUSED || step_ == Step::DONE; }
    bool refused() const { return step_ == Step::REFUSED; }
    Step step() const { return step_; }

    /// What it says now, as a text box takes it; empty while there is nothing to say.
    std::string text() const;
    Speed letter_speed() const;
    void text_printed() { text_pending_ = false; }
    bool text_pending() const { return text_pending_; }

    bool asks() const;                              ///< with YES and NO below
    int cursor() const { return choice_.cursor(); } ///< of YES and NO

    /// True once, in the frame in which the sound of the saved game is due.
    bool take_sfx();

private:
    struct Manner;
    static const Manner& manner_of(Kind kind);
    bool opening() const; ///< the first generation shows its summary first
    bool tells_of_failure() const { return step_ == Step::FAILED || step_ == Step::REASON; }
    void read_on();
    void enter(Step step);
    void write();
    void show_outcome();
    void take_answer(bool yes);

    const Manner& manner_;
    std::string player_;
    Write write_;
    std::function<void()> replacing_;
    bool file_exists_;

    Step step_ = Step::ASK;
    int frames_ = 0; ///< in the step, without those in which its text was printed
    YesNo choice_;
    bool text_pending_ = false, sfx_taken_ = false;
    SoundWatch watch_;
    Result result_;
};

} // namespace tavrel
