#pragma once

#include <functional>
#include <memory>

#include "game/render/page/creatures/move_page.h"
#include "game/world/menus/menu_part.h"

namespace tavrel {

struct Gen2SaveMon;

/// The moves of a member of the party, one member after the other, where the player puts them in
/// another order.
class MoveMenu : public MenuPart {
public:
    /// `member` follows the player's choice.
    MoveMenu(MenuScreen& menu, int& member);

    /// One of this member's moves is chosen; -1 for none.
    MoveMenu(MenuScreen& menu, int& member, std::function<void(int)> chosen);

    bool press(Button button) override;
    void advance_frame() override { move_icon(); }
    void advance_waiting(bool /*covered*/) override { move_icon(); }
    std::vector<Layer> layers(const MenuOver& over) const override;

private:
    Gen2SaveMon& mon() const;
    int move_count() const;
    int neighbour(int way) const; ///< the next member that is no egg; -1: none
    void move_icon();
    void choose();
    void go_back();

    void close_with(int slot);

    int& member_;
    std::function<void(int)> chosen_;
    int row_ = 0;
    int held_ = -1; ///< the move that is being moved
    int frames_ = 0;
    std::unique_ptr<Gen2MoveScreenPage> page_; ///< null without its pieces
};

} // namespace tavrel
