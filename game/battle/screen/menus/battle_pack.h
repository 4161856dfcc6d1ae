#pragma once

#include <array>
#include <functional>
#include <memory>

#include "game/battle/screen/battle_core.h"
#include "game/render/page/services/pack_page.h"

namespace tavrel {

/// The second generation's pack, opened in a battle: its pockets side by side, and whether an item
/// is used.
class BattlePack {
public:
    explicit BattlePack(BattleCore& core);

    /// False if the cartridge has no pictures for it.
    bool open(std::span<const BattleHost::BagRow> items);
    bool is_open() const { return open_; }

    /// What shall be used; 0 if the player closes the pack. It is closed by then.
    std::function<void(int item)> chosen;

    void handle_button(Button button);
    void draw(ScreenHost& host) const;

private:
    static constexpr int POCKETS = 4;
    struct Pocket {
        std::vector<BattleHost::BagRow> items;
        int cursor = 0, scroll = 0;
        bool on_cancel() const { return cursor >= static_cast<int>(items.size()); }
    };

    void move_cursor(int step);
    void close(int item);
    bool usable(int item) const;
    std::vector<std::string> actions() const;
    PackRow row(const BattleHost::BagRow& held) const;
    std::string description() const;

    Pocket& pocket() { return pockets_[static_cast<std::size_t>(pocket_)]; }
    const Pocket& pocket() const { return pockets_[static_cast<std::size_t>(pocket_)]; }

    BattleCore& core_;
    std::unique_ptr<Gen2PackPage> page_;
    std::array<Pocket, POCKETS> pockets_;
    int pocket_ = 0;
    bool open_ = false;
    int action_ = -1; ///< in the menu of an item; -1: it is closed
};

} // namespace tavrel
