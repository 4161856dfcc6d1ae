/*
 * Keeps the START menu's list, moves through it and draws it, and builds the screens that open
 * with it or ask before a reset or a loss. The rows are listed when the menu opens, when it is
 * uncovered and after a mod's call, since the choices may have changed. The cursor lives in the
 * world and outlasts the menu, while the scroll position belongs to the menu. A chosen row opens a
 * part on the same screen or leaves with an exit for the caller.
 */
#include "game/world/menus/start/start_menu.h"

#include <algorithm>

#include "game/core/sound/gen2_sfx.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/screens/text_data.h"
#include "game/gen1/layout/field/map_rules.h"
#include "game/import/text/gen2_text_stream.h"
#include "game/input/vell_button.h"
#include "game/options/options.h"
#include "game/options/options_store.h"
#include "game/save/save_data.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/menus/start/start_choices.h"
#include "game/world/menus/start/start_habits.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/world_api.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

// Empty unless the edition shows these counts and the player stands on a safari map.
std::optional<Gen2StartMenuPage::Safari> safari_of(const MenuScreen& menu) {
    const Overworld& world = menu.world();
    if (!StartHabits::of(world.data).shows_safari ||
        !Gen1Layout::is_safari_map(world.map->number)) {
        return {};
    }
    const WorldValues& values = world.state->values();
    const TextData& texts = menu.data().texts();
    return Gen2StartMenuPage::Safari{values.safari_steps, values.safari_balls,
                                     texts.special_text("safari_labels", "steps"),
                                     texts.special_text("safari_labels", "balls")};
}

// Species 0 means nothing is caught yet: the name is then empty and the level 0, but the balls are
// still counted.
Gen2StartMenuPage::Contest contest_of(const MenuScreen& menu) {
    const WorldValues& values = menu.world().state->values();
    const ContestMon& caught = values.contest_mon;
    return {caught.species > 0 ? menu.data().creatures().species(caught.species).name : "",
            caught.species > 0 ? caught.level : 0, values.park_balls};
}

} // namespace

StartMenu::StartMenu(MenuScreen& menu) : MenuPart(menu) {
    take_frame();
    list_rows();
}

void StartMenu::list_rows() {
    auto facts = Gen2WorldStartMenu::facts_of(menu().world());
    auto rows = Gen2WorldStartMenu::rows(facts);
    if (rows.size() != rows_.size()) {
        first_row_ = 0; // or a shorter list would be read past its end
    }
    // rows_ refers to mod rows by index, so both lists have to be replaced together from the same
    // facts.
    rows_ = std::move(rows);
    mod_rows_ = std::move(facts.mod_rows);
    contest_ = facts.bug_contest;
    int& cursor = menu().world().menus.start_cursor;
    // The remembered row may lie past the end of a shorter list. There has to be at least one row,
    // for this range and for the remainder in move().
    cursor = std::clamp(cursor, 0, static_cast<int>(rows_.size()) - 1);
    // Leaves the cursor where it is and just scrolls it into view.
    move(0);
}

int StartMenu::visible_rows() const {
    return std::min(Gen2StartMenuPage::visible_rows(contest_), static_cast<int>(rows_.size()));
}

// Goes round at both ends, then scrolls no further than needed. With 9 rows and 8 visible, UP from
// row 0 gives (0 - 1 + 9) % 9 = 8, and first_row_ is raised to 8 - 8 + 1 = 1. DOWN from there
// gives row 0 and lowers first_row_ to 0. `delta` must not be below minus the count, or the
// remainder turns negative.
void StartMenu::move(int delta) {
    const int count = static_cast<int>(rows_.size());
    int& cursor = menu().world().menus.start_cursor;
    cursor = (cursor + delta + count) % count;
    first_row_ = std::clamp(first_row_, cursor - visible_rows() + 1, cursor);
}

bool StartMenu::press(Button button) {
    const auto row = static_cast<std::size_t>(menu().world().menus.start_cursor);
    switch (button) {
        case Button::UP:
            move(-1);
            return true;
        case Button::DOWN:
            move(1);
            return true;
        case Button::A:
            menu().play(Gen2Sfx::SFX_READ_TEXT_2);
            choose(rows_[row]);
            return true;
        case Button::B:
        case Button::START:
            if (StartHabits::of(menu().data()).closing_is_heard) {
                menu().play(Gen2Sfx::SFX_READ_TEXT_2);
            }
            menu().leave();
            return true;
        default:
            // Directions without a use here still count as handled; other buttons do not.
            return VellButton::is_direction(button);
    }
}

/// It has a copy of the row: what is called may list them anew.
void StartMenu::choose_mod_row(const ModMenus::StartRow row) {
    using enum ModMenus::StartAction;
    // Nothing happens, though press() has already played its sound.
    if (!row.available) {
        return;
    }
    switch (row.action) {
        case CALL:
            if (row.choose) {
                row.choose();
            }
            // The call may have changed what the mods offer.
            return list_rows();
        case OPEN_TOBRIXS_PC:
            return menu().leave({MenuExit::STORAGE});
        case OPEN_PC:
            return menu().leave({MenuExit::PC});
        case OPEN_MOD_PAGE:
            return menu().leave({.kind = MenuExit::MOD_PAGE, .page = row.page});
    }
}

// `listed` lies in rows_, which the call may refill, so it must not be read afterwards. Without a
// built-in row it stands for a mod's row, found by its index.
void StartMenu::choose(const Gen2WorldStartMenu::Listed& listed) {
    if (listed.row) {
        listed.row->open.value(*this);
    } else {
        choose_mod_row(mod_rows_[static_cast<std::size_t>(listed.mod_row)]);
    }
}

void StartMenu::take_frame() {
    page_ = Gen2StartMenuPage::from_data(menu().data(), menu().frame_style());
}

// Needs page_, so list() and layers() test it first. The palette is set anew at each call because
// it may have changed since the page was made.
const Gen2StartMenuPage& StartMenu::page() const {
    page_->palette = menu().palette();
    return *page_;
}

std::vector<Layer> StartMenu::list(bool behind) const {
    if (!page_) {
        return {};
    }
    const int cursor = menu().world().menus.start_cursor;
    Gen2StartMenuPage::List list;
    // The page counts from the first visible row: cursor 8 with first_row_ 1 is drawn at 7.
    list.cursor = cursor - first_row_;
    list.hollow = behind;
    list.first = first_row_;
    list.count = static_cast<int>(rows_.size());
    list.safari = safari_of(menu());
    for (int row = first_row_; row < first_row_ + visible_rows(); ++row) {
        list.labels.push_back(rows_[static_cast<std::size_t>(row)].label);
    }
    const auto* chosen = rows_[static_cast<std::size_t>(cursor)].row;
    // Mod rows have no built-in row and so no description.
    if (chosen && menu().game().services.options.menu_account) {
        list.description = menu().data().texts().menu_description(chosen->name.value);
    }
    if (contest_) {
        list.contest = contest_of(menu());
    }
    return page().list(list);
}

// The speech box goes after the list, so it lies on top. A cursor of -1 stands for no choice to
// draw.
std::vector<Layer> StartMenu::layers(const MenuOver& over) const {
    if (!over.speech) {
        return list(false);
    }
    std::vector<Layer> layers = list(false);
    if (page_) {
        std::ranges::move(page().save({.info = false,
                                       .box = over.speech,
                                       .cursor = over.choice ? over.choice->cursor : -1}),
                          std::back_inserter(layers));
    }
    return layers;
}

std::unique_ptr<MenuScreen> open_start_menu(const MenuWorld& game) {
    auto screen = std::make_unique<MenuScreen>(game);
    screen->open<StartMenu>();
    return screen;
}

std::unique_ptr<MenuScreen> open_reset_question(const MenuWorld& game, bool over_menu) {
    auto opened = std::make_unique<MenuScreen>(game);
    // Refers to the screen itself, not to the pointer, so the callback's reference holds after
    // `opened` is handed to the caller.
    MenuScreen& screen = *opened;
    if (over_menu) {
        screen.open<MenuGround>();
    } else {
        screen.open<StartMenu>();
    }
    const std::string text = "You pressed the\nRESET buttons." +
                             std::string(Gen2TextStream::SCROLL_BREAK) + "Reset the game?";
    screen.open<MenuQuestion>(text, [&screen](bool yes) {
        const Services& services = screen.game().services;
        // Noted and stored before leaving, whichever answer was given. NO closes the whole screen,
        // including the list beside the question.
        services.options.soft_reset_acknowledged = true;
        services.settings.save();
        screen.leave({yes ? MenuExit::SOFT_RESET : MenuExit::CLOSED});
    });
    return opened;
}

std::unique_ptr<MenuScreen> open_loss_question(const MenuWorld& game) {
    auto opened = std::make_unique<MenuScreen>(game);
    MenuScreen& screen = *opened;
    screen.open<MenuGround>();
    // Just the ground lies below, so staying has to close the screen; ask_to_quit() instead falls
    // back to its list.
    ask_about_loss(screen, [&screen] { screen.leave(); });
    return opened;
}

} // namespace tavrel
