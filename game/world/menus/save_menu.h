#pragma once

#include "game/render/text/text_box.h"
#include "game/world/menus/menu_part.h"
#include "game/world/menus/save_prompt.h"
#include "game/world/menus/start_menu.h"

namespace tavrel {

/// Saves the game from the START menu, with a summary of it beside the questions.
class SaveMenu : public MenuPart {
public:
    SaveMenu(MenuScreen& menu, const StartMenu& start);

    bool press(Button button) override;
    void advance_frame() override;
    std::vector<Layer> layers(const MenuOver& over) const override;

private:
    void follow();

    const StartMenu& start_;
    Gen2SavePrompt prompt_;
    std::string printed_; ///< the text that the box was given last
    Gen2TextBox box_;
    int cursor_ = 0;
    Connection drawn_;
};

} // namespace tavrel
