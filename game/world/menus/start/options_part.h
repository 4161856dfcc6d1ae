#pragma once

#include "game/world/menus/menu_part.h"
#include "game/world/menus/start/option_rows.h"

namespace tavrel {

class StartMenu;

/// The OPTION menu on its page. Every change is in force, and stored, at once.
class OptionsPart : public MenuPart {
public:
    OptionsPart(MenuScreen& menu, StartMenu& start);

    bool press(Button button) override;
    bool repeats(Button direction) const override {
        return direction == Button::UP || direction == Button::DOWN;
    }
    std::vector<Layer> layers(const MenuOver& over) const override;

private:
    void close();

    StartMenu& start_;
    Gen2WorldOptionsMenu rows_;
};

} // namespace tavrel
