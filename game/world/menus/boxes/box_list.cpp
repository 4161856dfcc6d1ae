/*
 * Lets the player walk through the boxes by name and switch to, rename or print the one under the
 * cursor. A opens a submenu, whose rows lead on to a naming part, a print page or a question about
 * saving. Names, counts and the current box are read from the save whenever layers() runs, so a
 * change shows without being copied here.
 */
#include "game/world/menus/boxes/box_list.h"

#include <algorithm>
#include <iterator>

#include "game/core/sound/gen2_sfx.h"
#include "game/core/text.h"
#include "game/data/game_data.h"
#include "game/data/screens/link_data.h"
#include "game/input/vell_button.h"
#include "game/save/save_data.h"
#include "game/world/endings/diploma_screen.h"
#include "game/world/menus/boxes/box_print.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/menus/start/save_question.h"
#include "game/world/menus/talks/script_talk.h"

namespace tavrel {

namespace {

constexpr Rect CURRENT_BOX{0, 0, 20, 4}, MESSAGE{0, 14, 20, 4};
constexpr Rect COUNT{10, 7, 10, 7}; ///< shares its left edge with the list: the word needs the room

} // namespace

BoxList::BoxList(MenuScreen& menu)
    : MenuPart(menu), page_(Gen2WorldServicePage::from_data(menu.data(), menu.frame_style())) {}

void BoxList::move(int by) {
    const ListPosition before{cursor_, scroll_};
    cursor_ = std::clamp(cursor_ + by, 0, Gen2SaveData::BOX_COUNT); // the last row is CANCEL
    // The window follows the cursor only as far as it must. Going from row 3 to 4 with scroll_ 0,
    // the lower bound is 4 - 4 + 1 = 1, so scroll_ becomes 1; going back to 3 leaves it at 1.
    scroll_ = std::clamp(scroll_, cursor_ - WINDOW + 1, cursor_);
    Gen2ScrollingMenu::after_press(menu().game().services.input, menu().data(), before,
                                   {cursor_, scroll_});
}

bool BoxList::press(Button button) {
    if (button == Button::A || button == Button::B) {
        menu().play(Gen2Sfx::SFX_READ_TEXT_2);
        if (button == Button::A && cursor_ < Gen2SaveData::BOX_COUNT) {
            open_submenu();
        } else {
            menu().close(*this);
        }
        return true;
    }
    move(list_step(button));
    return VellButton::is_direction(button);
}

void BoxList::open_submenu() {
    // uncovered() puts the list back to its top, so the position is copied here and restored
    // before the row is acted on.
    const auto choose = [this, cursor = cursor_, scroll = scroll_](int row) {
        cursor_ = cursor; // the list stays as it is behind what follows
        scroll_ = scroll;
        switch (row) {
            case 0:
                return make_current(cursor);
            case 1:
                return ask_name(cursor);
            case 2:
                return print();
            default:
                // QUIT ends here and sends the cursor to the first box.
                return uncovered();
        }
    };
    menu()
        .open<MenuChoice>(Gen2MenuBox::from_coords(11, 4, 19, 13, Gen2MenuBox::STATICMENU_CURSOR),
                          std::vector<std::string>{"SWITCH", "NAME", "PRINT", "QUIT"}, choose)
        .stop_at_ends();
}

void BoxList::print() {
    constexpr int LINE_FRAMES = 50;
    const Gen2SaveData& save = *menu().game().save;
    // Without page_ the code goes the way of an empty box, but layers() then draws nothing.
    if (!save.boxes[static_cast<std::size_t>(cursor_)].mons.empty() && page_) {
        menu().open<BoxPrint>(
            page_->box_print(menu().data().link().printer_status_string(NO_PRINTER)));
        return;
    }
    // Replaces the message line in layers() until the callback below clears it again.
    empty_ = true;
    menu().play(Gen2Sfx::SFX_WRONG, true);
    menu().hold_for_sound(
        [this] {
            empty_ = false;
            uncovered();
        },
        LINE_FRAMES);
}

void BoxList::ask_name(int box) {
    // The callback keeps its own copy of the box number, since cursor_ can be back at 0 by the
    // time a name is entered.
    menu().open<NamingPart>(
        NamingRequest{.kind = NamingKeyboard::Kind::BOX,
                      .prompt = "BOX NAME?",
                      .sprite = NamingRequest::BALL_SPRITE},
        [&save = *menu().game().save, &data = menu().data(), box](const NamingPart::Entry& entry) {
            save.set_box_name(box, name_or(data, entry.text, save.box_name(box)));
        });
}

/// The game is saved with the change. The first two editions make it when saving begins, the third
/// one when it writes.
void BoxList::make_current(int box) {
    Gen2SaveData& save = *menu().game().save;
    // Choosing the box that is already current asks nothing and saves nothing.
    if (save.current_box == box) {
        uncovered();
        return;
    }
    const auto change = [&save, box] { save.current_box = box; };
    // Makes the change right before storing. Without a store function the writing counts as a
    // success.
    const auto write = [change, store = menu().game().write] {
        change();
        return store ? store() : Result::success();
    };
    // `before` is read now, while the old box is still current. Going from box 2 to 5, a save
    // leaves 5 and anything else puts 2 back, even if the change was already made.
    const auto decided = [&save, box, before = int{save.current_box}](bool saved) {
        save.current_box = saved ? box : before;
    };
    SaveQuestion& question =
        menu().open<SaveQuestion>(Gen2SavePrompt::Kind::CHANGE_BOX, decided, write);
    // Here the change comes early as well; `write` then repeats it, which has no further effect as
    // it sets the same number.
    if (!menu().data().is_quenloe_profile()) {
        question.when_saving(change);
    }
}

std::vector<Layer> BoxList::layers(const MenuOver& over) const {
    if (!page_) {
        return {};
    }
    const Gen2SaveData& save = *menu().game().save;
    Gen2WorldServicePage::View top;
    top.clear = true;
    top.note = {CURRENT_BOX, {{"CURRENT", {1, 2}}, {save.box_name(save.current_box), {11, 2}}}};

    Gen2WorldServicePage::Menu list;
    list.box = Gen2MenuBox::scrolling_menu(1, 5, 9, 12, {0, 4, 11, 10});
    // The page counts from the top of the window: cursor_ 5 with scroll_ 2 is its row 3.
    list.content.cursor = cursor_ - scroll_;
    list.content.hollow = over.speech || over.choice;
    // Row BOX_COUNT is CANCEL, hence the `<=`; it has no name in the save.
    for (int row = scroll_; row <= Gen2SaveData::BOX_COUNT && row < scroll_ + WINDOW; ++row) {
        list.content.items.push_back(row < Gen2SaveData::BOX_COUNT ? save.box_name(row) : "CANCEL");
    }
    Gen2WorldServicePage::View view;
    view.menu = std::move(list);
    view.band = MESSAGE;
    // The refusal comes first, whatever lies over the list. Speech over the list brings back the
    // plain prompt even if a choice is open too.
    view.message = empty_                        ? "There's no #MON."
                   : over.choice && !over.speech ? "What's up?"
                                                 : "Choose a BOX.";
    Gen2WorldServicePage::View below;
    below.note.cells = COUNT;
    // CANCEL stands for no box: its panel stays empty, and the boxes are not read past the last
    // one.
    if (cursor_ < Gen2SaveData::BOX_COUNT) {
        const int count = save.boxes[static_cast<std::size_t>(cursor_)].occupied_count();
        below.note.lines = {{"#MON", {1, 2}},
                            {format_text("%2d/%d", count, Gen2SaveBox::CAPACITY), {3, 4}}};
    }
    std::vector<Layer> layers = page_->layers(top);
    // The count panel goes first, so that the list is drawn over the edge they share.
    for (const auto* part : {&below, &view}) {
        std::ranges::move(page_->layers(*part), std::back_inserter(layers));
    }
    add_over(layers, menu(), over);
    return layers;
}

} // namespace tavrel
