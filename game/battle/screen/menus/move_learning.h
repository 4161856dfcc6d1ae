#pragma once

#include "game/battle/screen/battle_core.h"
#include "game/data/creatures/move_forget.h"
#include "game/render/menu/yes_no.h"

namespace tavrel {

/// The talk with a creature that knows four moves and could learn another.
class MoveLearning {
public:
    explicit MoveLearning(BattleCore& core) : core_(core), talk_(Gen2MoveForget::of(core.data)) {}

    bool open() const { return stage_ != Stage::NONE; }

    /// Begins the talk about the next move that was offered. False if there is none.
    bool begin();

    void handle_button(Button button);
    void advance_frame(); ///< an answer takes effect a moment after the press
    void draw(ScreenHost& host) const;

private:
    enum class Stage : std::uint8_t { NONE, ASK, LIST, STOP };

    void enter(Stage stage);
    void answer(bool yes);
    void forget();
    void finish(BattleEvents outcome);
    bool question_read() const { return !core_.box.has_text_left(); }

    BattleCore& core_;
    const Gen2MoveForget& talk_;
    Stage stage_ = Stage::NONE;
    std::vector<ForgetOption> moves_;
    int cursor_ = 0;
    YesNo choice_;
};

} // namespace tavrel
