#pragma once

#include <functional>

#include "game/world/cutscenes/evolution_screen.h"
#include "game/world/menus/menu_part.h"

namespace tavrel {

/// An evolution that an item brings about, over the menu in which it was used.
class EvolutionPart : public MenuPart {
public:
    /// `ended` hears whether it was stopped.
    EvolutionPart(MenuScreen& menu, const EvolutionPlan& plan, std::function<void(bool)> ended);

    bool press(Button button) override { return screen_->handle_button(button); }
    void advance_frame() override;
    std::vector<Layer> layers(const MenuOver& over) const override;

private:
    std::unique_ptr<EvolutionScreen> screen_;
    std::function<void(bool)> ended_;
    bool stopped_ = false, over_ = false;
};

} // namespace tavrel
