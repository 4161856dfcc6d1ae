#pragma once

#include "game/battle/screen/menus/battle_pack.h"
#include "game/battle/screen/menus/battle_switching.h"
#include "game/render/page/services/mart_page.h"

namespace tavrel {

struct BagItemResult;

/// The player's bag in a battle: what is taken out, for whom, and what the player reads of it.
/// Balls go to the BattleCapture.
class BattleBag {
public:
    BattleBag(BattleCore& core, BattleSwitching& switching);

    /// Throws a ball from the bag, or answers why it stays there.
    std::function<std::string(int ball)> throw_ball;

    bool open() const { return stage_ != Stage::NONE; }
    void open_bag();

    void handle_button(Button button);
    void advance_frame();
    void draw(ScreenHost& host) const;
    bool covers_screen() const {
        return stage_ == Stage::PACK || stage_ == Stage::MOVE || stage_ == Stage::RESULT;
    }
    bool lists_items() const {
        return !speaks() &&
               (stage_ == Stage::LIST || (stage_ == Stage::PACK && pack_.lists_items()));
    }

private:
    enum class Stage : std::uint8_t { NONE, PACK, LIST, MOVE, RESULT, FLUTE };

    void describe();
    void scroll_to_cursor();
    void choose_target(int target);
    void draw_list(ScreenHost& host) const;
    void draw_moves(ScreenHost& host) const;
    void draw_result(ScreenHost& host) const;
    void press_in_list(Button button);
    void press_in_moves(Button button);
    void close();
    void choose(int item);
    void use(int item, int target, int move_slot);
    void refuse(std::string_view text);
    void use_on_battler();
    void play_flute(int woken);
    void show_result(const BagItemResult& result);
    void tell_result();
    void clear_and_take_turn();
    void take_turn();

    /// Texts over whatever is open, one after another, and what comes when they are read.
    void speak(std::deque<std::string> texts, std::function<void()> read);
    void go_on_speaking();
    bool speaks() const { return read_ != nullptr; }
    std::string text_or(std::string_view run, std::string_view key, std::string_view words) const;

    BattleCore& core_;
    BattleSwitching& switching_;
    BattlePack pack_;
    Stage stage_ = Stage::NONE;
    Stage bag_ = Stage::LIST; ///< how the cartridge shows it: PACK or LIST

    // The first generation's bag.
    std::unique_ptr<Gen2MartPage> list_;
    std::vector<BattleHost::BagRow> rows_;
    int cursor_ = 0, scroll_ = 0;

    int item_ = 0, target_ = -1;
    std::vector<int> move_slots_; ///< of the target's own moves
    int move_cursor_ = 0;

    std::deque<std::string> texts_;
    std::function<void()> read_;

    BattleEvents events_; ///< of the item, before its turn
    std::string result_;
    bool bitter_ = false;
    std::optional<Gen2HpBarAnimation> bar_;
    int hold_ = 0; ///< frames until the result can be read away
    std::optional<BattleSounds::Tune> tune_;
};

} // namespace tavrel
