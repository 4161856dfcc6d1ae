/*
 * Opens the five-row menu of the storage system, either on a screen that already stands or on a
 * new one, and sends the chosen row on to the box pages or the list of boxes. Both ways in turn
 * away a player without a save or with an empty party, and the rows rely on that: the check for
 * mail reads the party without asking whether there is a save. Withdrawing and depositing open at
 * once, while moving has to pass the mail check and then the question about saving.
 */
#include "game/world/menus/boxes/storage_menu.h"

#include <algorithm>
#include <iterator>

#include "game/growth/held_item.h"
#include "game/import/text/gen2_text_stream.h"
#include "game/save/save_data.h"
#include "game/world/menus/boxes/box_list.h"
#include "game/world/menus/boxes/box_menu.h"
#include "game/world/menus/menu_offer.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/menus/start/save_question.h"

namespace tavrel {

namespace {

class StorageMenu : public MenuOffer {
public:
    explicit StorageMenu(MenuScreen& menu)
        : MenuOffer(menu, Gen2MenuBox::from_coords(0, 0, 19, 11, Gen2MenuBox::STATICMENU_CURSOR),
                    {"WITHDRAW <MRLK>", "DEPOSIT <MRLK>", "CHANGE BOX", "MOVE <MRLK> W/O MAIL",
                     "SEE YA!"},
                    false) {
        ask("What?", true);
    }

    /// Nothing of the map is seen behind it, and it stays in sight behind questions.
    std::vector<Layer> layers(const MenuOver& over) const override {
        std::vector<Layer> layers{Layer::solid(WHITE, {0, 0, 160, 144})};
        // The rows are asked for with an empty MenuOver; what lies over the menu is added once,
        // after them, so that it ends up on top.
        std::ranges::move(MenuOffer::layers({}), std::back_inserter(layers));
        add_over(layers, menu(), over);
        return layers;
    }

private:
    void chosen(int row) override {
        MenuScreen& screen = menu();
        switch (row) {
            case 0:
                return open_boxes(BoxMenu::Mode::WITHDRAW);
            case 1:
                return open_boxes(BoxMenu::Mode::DEPOSIT);
            case 2:
                screen.open<BoxList>();
                return;
            case 3:
                return ask_to_move();
            default:
                // The last row, SEE YA!, goes the same way as a refusal.
                return refused();
        }
    }
    void refused() override {
        MenuScreen& screen = menu();
        screen.close(*this);
        screen.fade_from_page();
    }

    void open_boxes(BoxMenu::Mode mode) { menu().open<BoxMenu>(mode); }

    /// Creatures go where they are put at once, so the game is saved before.
    void ask_to_move() {
        MenuScreen& screen = menu();
        // One letter in the party is enough to stop here, before anything is saved.
        const bool mail = std::ranges::any_of(screen.game().save->party, [](const auto& mon) {
            return Gen2HeldItem::is_mail(mon.item);
        });
        if (mail) {
            screen.open<MenuMessage>("There is a #MON\nholding MAIL." +
                                         std::string(Gen2TextStream::PAGE_BREAK) +
                                         "Please remove the\nMAIL.",
                                     LetterSpeed::OPTION);
            return;
        }
        screen.open<SaveQuestion>(
            Gen2SavePrompt::Kind::MOVE_MON,
            [this](bool saved) {
                // Unless the save went through, the boxes do not open and this menu stays.
                if (saved) {
                    open_boxes(BoxMenu::Mode::MOVE);
                }
            },
            screen.game().write);
    }
};

} // namespace

void open_storage(MenuScreen& menu) {
    if (!menu.game().save || menu.game().save->party.empty()) {
        menu.open<MenuMessage>("You gotta have\n#MON to call!", LetterSpeed::OPTION);
        return;
    }
    // The menu opens from the callback, so the screen has to outlive the clearing.
    menu.clear_to_page([&menu] { menu.open<StorageMenu>(); });
}

std::unique_ptr<MenuScreen> open_storage(const MenuWorld& game) {
    if (!game.save || game.save->party.empty()) {
        return nullptr;
    }
    auto opened = std::make_unique<MenuScreen>(game);
    opened->open<StorageMenu>();
    return opened;
}

} // namespace tavrel
