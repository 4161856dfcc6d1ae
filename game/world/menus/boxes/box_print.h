#pragma once

#include <functional>

#include "game/world/menus/menu_part.h"

namespace tavrel {

/// A box on its way to the printer, which nobody has; B gives up.
class BoxPrint : public MenuPart {
public:
    BoxPrint(MenuScreen& menu, Picture picture, std::function<void()> closed = {});

    bool press(Button button) override;
    std::vector<Layer> layers(const MenuOver& /*over*/) const override { return {{picture_}}; }

private:
    SharedPicture picture_;
    std::function<void()> closed_;
};

} // namespace tavrel
