#pragma once

#include <functional>
#include <memory>

#include "game/battle/screen/battle_core.h"
#include "game/render/page/services/pack_page.h"

namespace tavrel {

/// The second generation's pack, opened in a battle: its pockets side by side, how the player sorts
/// them, and whether an item is used.
class BattlePack {
public:
    explicit BattlePack(BattleCore& core);

    /// False if the cartridge has no pictures for it. It opens where it was left.
    bool open(std::span<const BattleHost::BagRow> items);

    /// What shall be used; 0 if the player closes the pack. It is closed by then.
    std::function<void(int item)> chosen;

    void handle_button(Button button);
    void draw(ScreenHost& host) const;

    bool lists_items() const { return action_ < 0; } ///< no item's menu lies over them

private:
    using Rows = std::vector<BattleHost::BagRow>;

    void fill(std::span<const BattleHost::BagRow> items);
    void settle();
    void sort();
    void press_in_actions(Button button);
    void press_in_pocket(Button button);
    void close(int item);
    std::vector<std::string> actions() const;
    PackRow row(const BattleHost::BagRow& held) const;

    PackPlace& place() const { return core_.lesson ? teachers_place_ : core_.host.pack_place(); }
    std::size_t pocket() const { return static_cast<std::size_t>(place().pocket); }
    int& cursor() const { return place().cursors[pocket()]; }
    int& scroll() const { return place().scroll[pocket()]; }
    const Rows& rows() const { return pockets_[pocket()]; }
    bool holds_machines() const;
    int item() const; ///< under the cursor; 0 on CANCEL

    BattleCore& core_;
    std::unique_ptr<Gen2PackPage> page_;
    std::vector<Rows> pockets_;
    mutable PackPlace teachers_place_; ///< in a lesson
    int held_ = -1;                    ///< the row that is being moved
    int action_ = -1;                  ///< in the menu of an item; -1: it is closed
};

/// Items that can be thrown away are counted.
bool is_counted(const GameData& data, int item);

} // namespace tavrel
