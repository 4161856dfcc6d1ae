#pragma once

#include "game/battle/screen/battle_core.h"

namespace tavrel {

/// What the player does with a turn: the battle's menu and the list of moves.
class BattleMenus {
public:
    enum class Stage : std::uint8_t { NONE, MAIN, MOVES, MIMIC, REFUSED };

    /// What was chosen that others carry out.
    enum class Choice : std::uint8_t { NONE, PARTY, PACK, BALL, RUN };

    explicit BattleMenus(BattleCore& core) : core_(core) {}

    Stage stage() const { return stage_; }
    bool open() const { return stage_ != Stage::NONE; }

    /// Begins the turn and opens the menu, or acts at once where the player has no choice.
    void open_menu();

    /// The player picks one of the foe's moves.
    void open_mimic();

    Choice handle_button(Button button);

    /// The foe's answer to bait, rock or ball. False if there is nothing to say.
    bool answer_safari_action();
    void note_safari_action(bool pending) { safari_pending_ = pending; }

    void close();
    void draw(ScreenHost& host) const;

    int cursor() const { return core_.cursors.menu; }

    // For mods that write notes beside the rows.

    struct MoveRow {
        int slot = 0, move = 0;
        std::string name;
        int type = 0, pp = 0, max_pp = 0;
        bool disabled = false;
    };
    /// Of the list that is open, also while it says why it refuses a move.
    const std::vector<MoveRow>& move_rows() const { return rows_; }
    std::string_view stage_name() const; ///< "main", "move"; empty while it is closed

private:
    std::vector<MoveRow> rows_of(const BattleMon& mon) const;

    Choice choose();
    Choice choose_in_safari();
    void open_moves();
    void press_in_moves(Button button);
    void press_in_mimic(Button button);
    void swap_moves();
    void fight(int slot);
    std::vector<std::string> main_items() const;
    int balls_left() const;

    BattleCore& core_;
    Stage stage_ = Stage::NONE;
    int marked_row_ = -1; ///< to be swapped with another
    std::vector<MoveRow> rows_;
    bool struggles_ = false; ///< nothing else is left
    bool safari_pending_ = false;
};

} // namespace tavrel
