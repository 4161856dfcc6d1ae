#pragma once

#include <functional>
#include <memory>

#include "game/world/endings/hall_of_fame_screen.h"
#include "game/world/menus/menu_part.h"

namespace tavrel {

/// The machine on a PC that shows all teams of the hall of fame, one after the other.
class FamePart : public MenuPart {
public:
    /// `closed`: what follows, where it was not opened through a fade.
    explicit FamePart(MenuScreen& menu, std::function<void()> closed = {});

    bool press(Button button) override;
    void advance_frame() override;
    std::vector<Layer> layers(const MenuOver& over) const override;

private:
    bool show_next_team();

    std::function<void()> closed_;
    int next_ = 0;
    std::unique_ptr<HallOfFameScreen> team_;
    enum class Ended { NO, TEAM, ALL } ended_ = Ended::NO;
};

} // namespace tavrel
