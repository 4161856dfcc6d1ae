#pragma once

#include "game/world/menus/start/save_question.h"
#include "game/world/menus/start/start_menu.h"

namespace tavrel {

/// Saves the game from the START menu, with a summary of it beside the questions.
class SaveMenu : public SaveQuestion {
public:
    SaveMenu(MenuScreen& menu, const StartMenu& start);

    std::vector<Layer> layers(const MenuOver& over) const override;

private:
    const StartMenu& start_;
};

} // namespace tavrel
