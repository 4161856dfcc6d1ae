#include "game/battle/screen/menus/battle_pack.h"

#include <algorithm>

#include "game/core/sound/gen2_sfx.h"
#include "game/data/creatures/item_data.h"
#include "game/data/creatures/move_data.h"
#include "game/data/game_data.h"
#include "game/data/screens/text_data.h"
#include "game/gen2/layout/creatures/items.h"
#include "game/growth/growth_habits.h"
#include "game/growth/item_roles.h"
#include "game/import/layout/shared_content.h"
#include "game/input/vell_button.h"
#include "game/options/options.h"
#include "game/render/menu/scrolling_menu.h"

namespace tavrel {

namespace {

constexpr int MACHINES = 4; ///< their pocket

} // namespace

bool is_counted(const GameData& data, int item) {
    return (data.items().item(item).permissions & SharedContent::ITEM_ATTRIBUTE_CANT_TOSS) == 0;
}

BattlePack::BattlePack(BattleCore& core)
    : core_(core),
      page_(core.battle.growth.bag_has_pockets
                ? Gen2PackPage::from_data(core.data, core.services.options.textbox_frame)
                : nullptr) {}

bool BattlePack::open(std::span<const BattleHost::BagRow> items) {
    if (!page_) {
        return false;
    }
    teachers_place_ = {};
    held_ = action_ = -1;
    fill(items);
    return true;
}

void BattlePack::fill(std::span<const BattleHost::BagRow> items) {
    pockets_.clear();
    for (const int number : core_.host.pockets()) {
        std::ranges::copy_if(items, std::back_inserter(pockets_.emplace_back()),
                             [&](const BattleHost::BagRow& held) {
                                 return core_.data.items().item(held.item).pocket == number;
                             });
    }
    place().cursors.resize(pockets_.size());
    place().scroll.resize(pockets_.size());
    place().pocket = std::clamp(place().pocket, 0, static_cast<int>(pockets_.size()) - 1);
    settle();
}

int BattlePack::item() const {
    const auto row = static_cast<std::size_t>(cursor());
    return row < rows().size() ? rows()[row].item : 0;
}

/// Keeps the cursor in the pocket and the list in its window.
void BattlePack::settle() {
    const int count = static_cast<int>(rows().size()) + 1;
    cursor() = std::clamp(cursor(), 0, count - 1);
    scroll() = std::clamp(scroll(), cursor() - Gen2PackPage::LIST_HEIGHT + 1, cursor());
    scroll() = std::clamp(scroll(), 0, std::max(count - Gen2PackPage::LIST_HEIGHT, 0));
}

void BattlePack::close(int item) {
    action_ = -1;
    chosen(item);
}

// Buttons.

void BattlePack::handle_button(Button button) {
    if (button == Button::A || button == Button::B) {
        core_.click();
    }
    action_ >= 0 ? press_in_actions(button) : press_in_pocket(button);
}

/// The last action is always to leave the item alone.
void BattlePack::press_in_actions(Button button) {
    const int count = static_cast<int>(actions().size());
    action_ = (action_ + VellButton::vector(button).y + count) % count;
    if (button == Button::A && action_ + 1 < count) {
        close(item());
    } else if (VellButton::reads_on(button)) {
        action_ = -1;
    }
}

void BattlePack::press_in_pocket(Button button) {
    const Point way = VellButton::vector(button);
    if (way.y != 0) {
        const ListPosition before{cursor(), scroll()};
        cursor() += way.y;
        settle();
        if (!holds_machines()) { // their list does not hold the pad
            Gen2ScrollingMenu::after_press(core_.services.input, core_.data, before,
                                           {cursor(), scroll()});
        }
    } else if (way.x != 0 && held_ < 0) {
        const int count = static_cast<int>(pockets_.size());
        place().pocket = (place().pocket + way.x + count) % count;
        core_.sounds.effect(Gen2Sfx::SFX_SWITCH_POCKETS);
        settle();
    } else if (button == Button::SELECT || (button == Button::A && held_ >= 0)) {
        sort();
    } else if (button == Button::B && held_ >= 0) {
        held_ = -1;
    } else if (button == Button::A && !core_.lesson && item() != 0) {
        action_ = 0;
    } else if (VellButton::reads_on(button)) {
        close(0);
    }
}

bool BattlePack::holds_machines() const {
    return core_.host.pockets()[pocket()] == MACHINES;
}

/// Picks a row up, or puts it down. Machines always lie by number.
void BattlePack::sort() {
    if (!core_.lesson && !holds_machines() && core_.host.sort_pocket(rows(), cursor(), held_)) {
        held_ = -1;
        fill(core_.host.bag());
        core_.stage.queue_sound({.effect = Gen2Sfx::SFX_SWITCH_MIRELK}); // it is heard twice
        core_.stage.queue_sound({.after_last = true, .effect = Gen2Sfx::SFX_SWITCH_MIRELK});
    }
}

// The picture.

std::vector<std::string> BattlePack::actions() const {
    const Item& chosen = core_.data.items().item(item());
    return chosen.battle_menu != 0 && chosen.pocket != MACHINES
               ? std::vector<std::string>{"USE", "QUIT"}
               : std::vector<std::string>{"QUIT"};
}

PackRow BattlePack::row(const BattleHost::BagRow& held) const {
    const Item& item = core_.data.items().item(held.item);
    PackRow row{.name = item.name};
    if (is_counted(core_.data, held.item)) {
        row.quantity = held.quantity;
    }
    if (item.pocket == MACHINES) {
        const int machine = core_.data.moves().machine_of_item(held.item);
        row.kind = PackRow::Kind::MACHINE;
        row.hm = machine > Gen2Layout::TMHM_TM_COUNT;
        row.machine = row.hm ? machine - Gen2Layout::TMHM_TM_COUNT : machine;
        row.name = core_.texts.move_name(core_.data.moves().tmhm_move(machine));
    }
    return row;
}

void BattlePack::draw(ScreenHost& host) const {
    std::vector<PackRow> shown;
    const int count = static_cast<int>(rows().size());
    for (int i = scroll(); i <= count && i < scroll() + Gen2PackPage::LIST_HEIGHT; ++i) {
        shown.push_back(i == count ? PackRow{.kind = PackRow::Kind::CANCEL}
                                   : row(rows()[static_cast<std::size_t>(i)]));
    }
    const std::string text = held_ >= 0    ? std::string(Gen2PackPage::WHERE_TO)
                             : item() != 0 ? row_description(core_.data, item())
                                           : "";
    CellMap map = page_->pocket_map(shown, cursor() - scroll(), text,
                                    core_.data.texts().pack_pocket_name(place().pocket));
    if (held_ >= 0) {
        page_->mark_row(map, held_ - scroll());
    }
    if (action_ >= 0) {
        const std::vector<std::string> actions = this->actions();
        const int height = 2 * static_cast<int>(actions.size());
        constexpr int FLAGS =
            Gen2MenuBox::STATICMENU_CURSOR | Gen2MenuBox::STATICMENU_NO_TOP_SPACING;
        const bool third = core_.data.is_quenloe_profile();
        page_->draw_menu(map,
                         third ? Gen2MenuBox::from_coords(13, 11 - height, 19, 11, FLAGS)
                               : Gen2MenuBox::from_coords(0, 11 - height, 6, 11, FLAGS),
                         actions, action_);
    }
    host.display({page_->picture(map, place().pocket, core_.order.player_is_girl)});
}

} // namespace tavrel
