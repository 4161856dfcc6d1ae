#include "game/battle/screen/menus/battle_pack.h"

#include <algorithm>

#include "game/core/sound/gen2_sfx.h"
#include "game/data/creatures/item_data.h"
#include "game/data/creatures/move_data.h"
#include "game/data/game_data.h"
#include "game/data/screens/text_data.h"
#include "game/gen2/layout/creatures/items.h"
#include "game/options/options.h"

namespace tavrel {

namespace {

/// The pockets' numbers in the order in which they lie side by side.
constexpr int ITEMS = 1, KEY_ITEMS = 2, BALLS = 3, MACHINES = 4;
constexpr int ORDER[] = {ITEMS, BALLS, KEY_ITEMS, MACHINES};

int machine_of(const GameData& data, int item) {
    return Gen2Layout::tmhm_number_for_item(item,
                                            static_cast<int>(data.moves().tmhm_moves().size()));
}

} // namespace

BattlePack::BattlePack(BattleCore& core)
    : core_(core),
      page_(core.gen1() ? nullptr
                        : Gen2PackPage::from_data(core.data, core.services.options.textbox_frame)) {
}

bool BattlePack::open(std::span<const BattleHost::BagRow> items) {
    if (!page_) {
        return false;
    }
    for (std::size_t i = 0; i < pockets_.size(); ++i) {
        Pocket& pocket = pockets_[i];
        pocket.items.clear();
        std::ranges::copy_if(items, std::back_inserter(pocket.items), [&](const auto& held) {
            return core_.data.items().item(held.item).pocket == ORDER[i];
        });
    }
    open_ = true;
    action_ = -1;
    pocket_ = core_.lesson ? 0 : pocket_;
    move_cursor(0);
    return true;
}

void BattlePack::close(int item) {
    open_ = false;
    action_ = -1;
    chosen(item);
}

bool BattlePack::usable(int item) const {
    const Item& row = core_.data.items().item(item);
    return row.battle_menu != 0 && row.pocket != MACHINES;
}

std::vector<std::string> BattlePack::actions() const {
    const int item = pocket().items[static_cast<std::size_t>(pocket().cursor)].item;
    return usable(item) ? std::vector<std::string>{"USE", "QUIT"}
                        : std::vector<std::string>{"QUIT"};
}

void BattlePack::move_cursor(int step) {
    Pocket& now = pocket();
    const int rows = static_cast<int>(now.items.size()) + 1;
    now.cursor = std::clamp(now.cursor + step, 0, rows - 1);
    now.scroll = std::clamp(now.scroll, now.cursor - Gen2PackPage::LIST_HEIGHT + 1, now.cursor);
    now.scroll = std::clamp(now.scroll, 0, std::max(rows - Gen2PackPage::LIST_HEIGHT, 0));
}

void BattlePack::handle_button(Button button) {
    const int step = button == Button::UP ? -1 : button == Button::DOWN ? 1 : 0;
    const int turn = button == Button::LEFT ? -1 : button == Button::RIGHT ? 1 : 0;
    const bool accepts = button == Button::A, leaves = button == Button::B;
    if (accepts || leaves) {
        core_.click();
    }
    if (action_ >= 0) {
        const std::vector<std::string> actions = this->actions();
        const int count = static_cast<int>(actions.size());
        action_ = (action_ + step + count) % count;
        if (accepts && action_ + 1 < count) {
            close(pocket().items[static_cast<std::size_t>(pocket().cursor)].item);
        } else if (accepts || leaves) {
            action_ = -1;
        }
    } else if (leaves || (accepts && (core_.lesson || pocket().on_cancel()))) {
        close(0);
    } else if (accepts) {
        action_ = 0;
    } else if (turn != 0) {
        pocket_ = (pocket_ + turn + POCKETS) % POCKETS;
        core_.sounds.effect(Gen2Sfx::SFX_SWITCH_POCKETS);
        move_cursor(0);
    } else {
        move_cursor(step);
    }
}

PackRow BattlePack::row(const BattleHost::BagRow& held) const {
    const Item& item = core_.data.items().item(held.item);
    PackRow row{.name = item.name};
    if ((item.permissions & Gen2Layout::ITEM_ATTRIBUTE_CANT_TOSS) == 0) {
        row.quantity = held.quantity;
    }
    if (item.pocket == MACHINES) {
        const int machine = machine_of(core_.data, held.item);
        row.kind = PackRow::Kind::MACHINE;
        row.hm = machine > Gen2Layout::TMHM_TM_COUNT;
        row.machine = row.hm ? machine - Gen2Layout::TMHM_TM_COUNT : machine;
        row.name = core_.texts.move_name(core_.data.moves().tmhm_move(machine));
    }
    return row;
}

std::string BattlePack::description() const {
    if (pocket().on_cancel()) {
        return "";
    }
    const int item = pocket().items[static_cast<std::size_t>(pocket().cursor)].item;
    if (core_.data.items().item(item).pocket != MACHINES) {
        return core_.data.items().item(item).description;
    }
    const MoveData& moves = core_.data.moves();
    return moves.move(moves.tmhm_move(machine_of(core_.data, item))).description;
}

void BattlePack::draw(ScreenHost& host) const {
    std::vector<PackRow> rows;
    const Pocket& now = pocket();
    const int count = static_cast<int>(now.items.size());
    for (int i = now.scroll; i <= count && i < now.scroll + Gen2PackPage::LIST_HEIGHT; ++i) {
        rows.push_back(i == count ? PackRow{.kind = PackRow::Kind::CANCEL}
                                  : row(now.items[static_cast<std::size_t>(i)]));
    }
    CellMap map = page_->pocket_map(rows, now.cursor - now.scroll, description(),
                                    core_.data.texts().pack_pocket_name(pocket_));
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
    host.display({page_->picture(map, pocket_, core_.order.player_is_girl)});
}

} // namespace tavrel
