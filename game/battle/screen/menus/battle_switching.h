#pragma once

#include <functional>

#include "game/battle/screen/battle_core.h"
#include "game/battle/screen/show/battle_entrance.h"
#include "game/render/battle/battle_boxes.h"
#include "game/render/menu/party_page.h"
#include "game/render/menu/yes_no.h"

namespace tavrel {

/// Everything that is chosen from the party in a battle: who comes in, now or for a fallen one, and
/// whom an item is for; with the questions that lead there.
class BattleSwitching {
public:
    /// Why the list is open. Only the first three can be left.
    enum class Reason : std::uint8_t { PLAYER, OFFER, ITEM, BATON_PASS, REPLACE };

    BattleSwitching(BattleCore& core, BattleEntrance& entrance);

    bool open() const { return stage_ != Stage::NONE; }
    bool asks() const { return stage_ == Stage::QUESTION; }

    void pick(Reason reason);

    /// The item's target was chosen, or none; -1.
    std::function<void(int party_index)> target_chosen;

    /// An item does nothing for that member. When the player has read it, no target was chosen.
    void refuse_item(int battler, std::string_view text);

    /// Asks what the battle wants to know; false if it asks nothing.
    bool ask_about_offer();
    bool replace_the_fallen();

    /// A question, perhaps somebody else's, answered in that box.
    void ask(std::string_view question, std::function<void(bool)> answered,
             const Gen2MenuBox& box = Gen2BattleBoxes::yes_no());

    void handle_button(Button button);
    void advance_frame();
    void draw(ScreenHost& host) const;
    bool covers_screen() const;

    /// The party as its list shows it, with its eggs, and where a battler stands there.
    std::vector<PartyRow> rows() const;
    int row_of(int battler) const;
    const std::shared_ptr<Gen2PartyPage>& page() const { return page_; }
    std::string prompt() const; ///< what the list asks

private:
    enum class Stage : std::uint8_t { NONE, QUESTION, PICK, ACTION, REFUSED };

    void close();
    void press_in_list(Button button);
    void press_in_actions(Button button);
    void confirm();
    void cancel();
    void commit(int index);
    void refuse(std::string_view text);
    int members() const;
    int battler() const; ///< under the cursor; -1: an egg

    BattleCore& core_;
    BattleEntrance& entrance_;
    std::shared_ptr<Gen2PartyPage> page_;
    Stage stage_ = Stage::NONE;
    Reason reason_ = Reason::PLAYER;
    int cursor_ = 0, remembered_ = 0;
    int action_ = 0;
    YesNo choice_;
    Gen2MenuBox question_box_;
    std::function<void(bool)> answered_;
};

} // namespace tavrel
