#include "game/world/menus/pack/pack_menu.h"

#include <algorithm>
#include <iterator>

#include "game/core/mod_hooks.h"
#include "game/core/mods/mod_menus.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/data/game_data.h"
#include "game/data/screens/text_data.h"
#include "game/gen1/layout/items.h"
#include "game/input/vell_button.h"
#include "game/world/hosts/bag.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/menus/pack/item_menu.h"
#include "game/world/overworld/overworld.h"
#include "game/world/rules/pack/pack_texts.h"
#include "game/world/state/world_state.h"

namespace tavrel {
namespace {

PackRow shown(const Gen2WorldPack::ListRow& row) {
    return {.kind = row.kind == Gen2WorldPack::ListRow::Kind::MACHINE  ? PackRow::Kind::MACHINE
                    : row.kind == Gen2WorldPack::ListRow::Kind::CANCEL ? PackRow::Kind::CANCEL
                                                                       : PackRow::Kind::ITEM,
            .name = row.name,
            .quantity = row.show_quantity ? std::optional(row.quantity) : std::nullopt,
            .machine = row.number,
            .hm = row.hm};
}

} // namespace

PackMenu::PackMenu(MenuScreen& menu, Errand errand, Choose choose)
    : MenuPart(menu), errand_(errand), choose_(std::move(choose)) {
    if (menu.gen1()) {
        gen1_page_ = Gen2MartPage::from_data(menu.data(), menu.frame_style());
    } else {
        page_ = Gen2PackPage::from_data(menu.data(), menu.frame_style());
    }
    place_ = menu.world().menus.pack.value_or(PackPlace{});
    if (is_service()) {
        place_.pocket = 0;
    }
    reload();
}

void PackMenu::reload() {
    pockets_ = Gen2WorldPack::build(menu().data(), menu().world().state->values().items,
                                    pockets_of_mods(*menu().world().mods));
    place_.cursors.resize(pockets_.size());
    place_.scroll.resize(pockets_.size());
    place_.pocket = std::clamp(place_.pocket, 0, static_cast<int>(pockets_.size()) - 1);
    held_ = -1;
    settle();
    menu().redraw();
}

int& PackMenu::cursor() {
    return place_.cursors[static_cast<std::size_t>(place_.pocket)];
}
int PackMenu::cursor() const {
    return place_.cursors[static_cast<std::size_t>(place_.pocket)];
}
int& PackMenu::scroll() {
    return place_.scroll[static_cast<std::size_t>(place_.pocket)];
}
int PackMenu::scroll() const {
    return place_.scroll[static_cast<std::size_t>(place_.pocket)];
}
const Gen2WorldPack::PocketRows& PackMenu::pocket() const {
    return pockets_[static_cast<std::size_t>(place_.pocket)];
}

const PackMenu::ItemRow* PackMenu::item() const {
    return cursor() < rows() ? &pocket().items[static_cast<std::size_t>(cursor())] : nullptr;
}

/// Keeps the cursor in the list and the list in the window, and has the world remember both.
void PackMenu::settle() {
    const int window = menu().gen1() ? Gen2MartPage::GEN1_CURSOR_ROWS : Gen2PackPage::LIST_HEIGHT;
    cursor() = std::clamp(cursor(), 0, rows());
    scroll() = std::clamp(scroll(), cursor() - (window - 1), cursor());
    scroll() = std::clamp(scroll(), 0, std::max(rows() + 1 - window, 0));

    std::optional<PackPlace>& memory = menu().world().menus.pack;
    const int pocket = is_service() && memory ? memory->pocket : place_.pocket;
    memory = place_;
    memory->pocket = pocket;
}

bool PackMenu::select(int item) {
    for (std::size_t pocket = 0; pocket < pockets_.size(); ++pocket) {
        const auto& items = pockets_[pocket].items;
        const auto row = std::ranges::find(items, item, &ItemRow::item);
        if (row != items.end()) {
            place_.pocket = static_cast<int>(pocket);
            cursor() = static_cast<int>(row - items.begin());
            scroll() = 0;
            settle();
            return true;
        }
    }
    return false;
}

void PackMenu::read_money() {
    money_ = menu().world().state->values().money.of(WorldValues::YOUR_MONEY);
    menu().redraw();
}

// Buttons

bool PackMenu::press(Button button) {
    const Point step = VellButton::vector(button);
    if (step.y != 0) {
        move(step.y);
    } else if (step.x != 0) {
        turn(step.x);
    } else if (button == Button::SELECT) {
        sort();
    } else if (button == Button::A || button == Button::B) {
        menu().play(Gen2Sfx::SFX_READ_TEXT_2);
        if (button == Button::A) {
            choose();
        } else {
            leave();
        }
    }
    return button != Button::START;
}

void PackMenu::move(int delta) {
    const ListPosition before{cursor(), scroll()};
    cursor() += delta;
    settle();
    if (pocket().pocket != Gen2WorldPack::POCKET_TM_HM) {
        Gen2ScrollingMenu::after_press(menu().game().services.input, menu().gen1(), before,
                                       {cursor(), scroll()});
    }
}

void PackMenu::turn(int delta) {
    if (menu().gen1() || held_ >= 0) {
        return;
    }
    const int count = static_cast<int>(pockets_.size());
    place_.pocket = (place_.pocket + delta + count) % count;
    menu().play(Gen2Sfx::SFX_SWITCH_POCKETS);
    settle();
}

/// Picks a row up, or puts it down.
void PackMenu::sort() {
    if (errand_ != Errand::NONE) {
        return;
    }
    if (Gen2WorldBagHost::sort_rows(menu().host(), pocket().items, cursor(), held_)) {
        reload();
        if (!menu().gen1()) {
            // It is heard twice.
            menu().play(Gen2Sfx::SFX_SWITCH_MIRELK, true);
            MenuScreen& screen = menu();
            screen.hold_for_sound([&screen] { screen.play(Gen2Sfx::SFX_SWITCH_MIRELK, true); });
        }
    }
}

void PackMenu::choose() {
    const ItemRow* chosen = item();
    if (held_ >= 0) {
        sort();
    } else if (!chosen) {
        leave();
    } else if (choose_) {
        choose_(*this, *chosen);
    } else {
        open_item_menu(menu(), *this, *chosen);
    }
}

void PackMenu::leave() {
    if (held_ >= 0) {
        held_ = -1;
        return;
    }
    MenuScreen& screen = menu();
    const auto closed = std::move(closed_);
    const bool faded = errand_ == Errand::NONE || errand_ == Errand::STORE;
    screen.close(*this);
    if (faded) {
        screen.fade_from_page();
    }
    if (closed) {
        closed();
    }
}

// Pictures

std::string PackMenu::description() const {
    const ItemRow* chosen = item();
    return held_ >= 0 ? std::string(Gen2PackPage::WHERE_TO)
           : chosen   ? Gen2WorldPack::row_description(menu().data(), chosen->item)
                      : "";
}

std::vector<Layer> PackMenu::layers(const MenuOver& over) const {
    if (menu().gen1()) {
        return gen1_layers(over);
    }
    if (!page_) {
        return {};
    }
    constexpr Rect MONEY{0, 11, 9, 3};
    std::vector<PackRow> rows;
    std::ranges::transform(Gen2WorldPack::list_rows(menu().data(), pocket(), scroll()),
                           std::back_inserter(rows), shown);
    const int row = cursor() - scroll();
    const Bytes name = menu().data().texts().pack_pocket_name(place_.pocket);
    CellMap map = over.speech ? page_->pocket_map(rows, row, *over.speech, name)
                              : page_->pocket_map(rows, row, description(), name);
    if (over.choice) {
        page_->draw_menu(map, over.choice->box, over.choice->items, over.choice->cursor);
    }
    if (over.dial) {
        page_->draw_quantity(map, over.dial->box, over.dial->quantity, over.dial->subtotal);
    }
    if (money_ >= 0 && (over.dial || (over.speech && money_beside_texts_))) {
        page_->draw_money(map, MONEY, money_);
    }
    return {{page_->picture(map, place_.pocket, menu().world().player.female)}};
}

std::vector<Layer> PackMenu::gen1_layers(const MenuOver& over) const {
    std::vector<Layer> layers;
    if (!gen1_page_) {
        return layers;
    }
    Gen2MartPage::Gen1List list;
    list.cursor = cursor() - scroll();
    list.held = held_ < 0 ? -1 : held_ - scroll();
    for (const auto& row : Gen2WorldPack::list_rows(menu().data(), pocket(), scroll(), true,
                                                    Gen2MartPage::GEN1_LIST_HEIGHT)) {
        ListRow& shown = list.rows.emplace_back();
        shown.name = row.name;
        shown.cancel = row.kind == Gen2WorldPack::ListRow::Kind::CANCEL;
        if (row.show_quantity) {
            shown.quantity = row.quantity;
        }
    }
    if (over.dial) {
        list.quantity = Gen2MartPage::Quantity{over.dial->quantity};
    }
    for (const PagePanel& panel : gen1_page_->gen1_pack(list)) {
        layers.push_back(panel.layer());
    }
    MenuOver menus = over;
    menus.dial.reset(); // the list has it
    add_over(layers, menu(), menus);
    return layers;
}

std::vector<Gen2WorldPack::ModPocket> pockets_of_mods(ModHooks& mods) {
    std::vector<Gen2WorldPack::ModPocket> pockets;
    for (const ModMenus::Pocket& pocket : mods.menus().pack_pockets()) {
        pockets.push_back({pocket.number, pocket.label});
    }
    return pockets;
}

} // namespace tavrel
