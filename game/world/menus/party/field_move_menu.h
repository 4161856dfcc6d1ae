#pragma once

#include "game/world/menus/menu_part.h"
#include "game/world/menus/start/start_menu.h"
#include "game/world/overworld/party_sources.h"

namespace tavrel {

/// Field moves that items in the pack lend, as if a member of the party knew them.
class FieldMoveMenu : public MenuPart {
public:
    /// `row` is remembered beyond this menu.
    FieldMoveMenu(MenuScreen& menu, const StartMenu& start, int& row);

    bool press(Button button) override;
    std::vector<Layer> layers(const MenuOver& over) const override;

private:
    const StartMenu& start_;
    std::vector<FieldMoveOffer> offers_;
    int& cursor_;
};

} // namespace tavrel
