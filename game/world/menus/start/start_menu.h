#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/render/page/services/start_menu_page.h"
#include "game/world/menus/menu_part.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/start/mods_part.h"
#include "game/world/menus/start/start_rows.h"

namespace tavrel {

/// The START menu: opens all that the player can do between two steps. The world remembers the row.
class StartMenu : public MenuPart {
public:
    explicit StartMenu(MenuScreen& menu);

    bool press(Button button) override;
    void uncovered() override { list_rows(); }
    std::vector<Layer> layers(const MenuOver& over) const override;

    /// Its list, in front or behind another menu.
    std::vector<Layer> list(bool behind) const;
    const Gen2StartMenuPage& page() const; ///< in the colours of now
    void take_frame();                     ///< that the player has just chosen

    // For what its rows open: see start_choices.h
    using MenuPart::menu;
    ModsPart::Place mods_place; ///< where the player was there last
    int field_move_row = 0;

private:
    void list_rows(); ///< as they are now: what a mod offers may be gone
    void move(int delta);
    void choose(const Gen2WorldStartMenu::Listed& listed);
    void choose_mod_row(ModMenus::StartRow row);
    int visible_rows() const;

    std::unique_ptr<Gen2StartMenuPage> page_; ///< null without a font
    std::vector<Gen2WorldStartMenu::Listed> rows_;
    std::vector<ModMenus::StartRow> mod_rows_;
    int first_row_ = 0;
    bool contest_ = false;
};

/// Over the map, as START opens it.
std::unique_ptr<MenuScreen> open_start_menu(const MenuWorld& game);

/// The question that is asked before the first soft reset, beside the START menu's list unless
/// something is open already. Whatever the answer, it is not asked again.
std::unique_ptr<MenuScreen> open_reset_question(const MenuWorld& game, bool over_menu = false);

/// Whether the player wants to leave although something would be lost. Closes with LAUNCHER if so.
std::unique_ptr<MenuScreen> open_loss_question(const MenuWorld& game);

} // namespace tavrel
