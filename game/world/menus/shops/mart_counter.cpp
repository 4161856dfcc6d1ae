#include "game/world/menus/shops/mart_counter.h"

#include <algorithm>

#include "game/core/sound/gen2_sfx.h"
#include "game/input/vell_button.h"
#include "game/render/page/services/mart_page.h"
#include "game/world/hosts/shop.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/rules/pack/inventory.h"
#include "game/world/rules/pack/pack_rules.h"

namespace tavrel {

Gen2MenuBox priced_dial() {
    return Gen2MenuBox::from_coords(7, 15, 19, 17, 0);
}

// The counter

MartCounter::MartCounter(MenuScreen& menu, const Gen2MenuBox& box, Gen2WorldMart::Mart mart)
    : MenuOffer(menu, box, {"BUY", "SELL", "QUIT"}, false), visit_{menu, std::move(mart)} {
    if (visit_.standard()) {
        ask(visit_.text("intro"));
    }
}

void MartCounter::serve() {
    visit_.say("intro", [this] {
        leave_standing(visit_.below);
        buy();
    });
}

void MartCounter::go_on() {
    if (visit_.standard()) {
        ask(visit_.text("ask_more"));
    } else {
        visit_.quit();
    }
}

int MartCounter::step(Button button) const {
    return VellButton::vector(button).y;
}

void MartCounter::chosen(int row) {
    if (row == 0) {
        visit_.say("buy_intro", [this] { buy(); });
    } else if (row == 1) {
        sell();
    } else {
        visit_.quit();
    }
}

void MartCounter::buy() {
    menu().fade_to_page([this] { show_goods(); });
}

// The list

std::vector<MartList::Entry> MartList::entries() const {
    return Gen2WorldMart::entries(menu().data(), visit_.mart);
}

void MartList::reload() {
    entries_ = entries();
    scroll_ = std::clamp(scroll_, 0, std::max(count() + 1 - cursor_rows(), 0));
}

int MartList::cursor_rows() const {
    return std::min(count() + 1, window());
}

const MartList::Entry* MartList::chosen() const {
    const int index = scroll_ + cursor_;
    return index < count() ? &entries_[static_cast<std::size_t>(index)] : nullptr;
}

int MartList::price(const Entry& entry, int quantity) const {
    return static_cast<int>(std::min<std::int64_t>(std::int64_t{entry.price} * quantity,
                                                   Gen2WorldInventory::MAX_MONEY));
}

void MartList::move(int delta) {
    const ListPosition before{cursor_, scroll_};
    const int next = cursor_ + delta;
    if (next >= 0 && next < cursor_rows()) {
        cursor_ = next;
    } else {
        scroll_ = std::clamp(scroll_ + delta, 0, std::max(count() + 1 - cursor_rows(), 0));
    }
    Gen2ScrollingMenu::after_press(menu().game().services.input, menu().data(), before,
                                   {cursor_, scroll_});
}

bool MartList::press(Button button) {
    if (const int step = VellButton::vector(button).y; step != 0) {
        move(step);
    } else if (button == Button::A || button == Button::B) {
        menu().play(Gen2Sfx::SFX_READ_TEXT_2);
        const Entry* entry = button == Button::A ? chosen() : nullptr;
        if (entry) {
            choose(Entry(*entry));
        } else {
            close();
        }
    }
    return true;
}

void MartList::choose(const Entry& entry) {
    if (entry.sold_out) {
        visit_.say("sold_out", [] {}, {entry.name});
    } else if (visit_.mart.dialog == Gen2WorldMart::BARGAIN) {
        ask_price(entry, 1, "final_price"); // of each there is one
    } else {
        ask_how_many(entry, Gen2WorldPack::MAX_ITEM_STACK, "how_many", "final_price");
    }
}

void MartList::ask_how_many(const Entry& entry, int most, std::string_view text,
                            std::string_view price_text) {
    menu().open<MenuQuantity>(
        visit_.text(text), priced_dial(), most,
        [this, entry, price_text](int quantity) {
            if (quantity > 0) {
                ask_price(entry, quantity, price_text);
            }
        },
        [this, entry](int quantity) { return price(entry, quantity); }, LetterSpeed::OPTION);
}

void MartList::ask_price(const Entry& entry, int quantity, std::string_view text) {
    price_ = visit_.text(text, {entry.name, quantity, price(entry, quantity)});
    menu().open<MenuQuestion>(price_, [this, entry, quantity](bool yes) {
        if (yes) {
            settle(entry, quantity);
        }
    });
}

void MartList::settle(const Entry& entry, int quantity) {
    const Shop::Deal deal = Shop::purchase(menu().host(), visit_.mart, entry.item, quantity);
    if (deal) {
        visit_.purchased = true;
        menu().play(Gen2Sfx::SFX_TRANSACTION, true);
        reload();
        bought([this, name = entry.name, quantity, total = deal.total] {
            visit_.say("thanks", [] {}, {name, quantity, total});
        });
        return;
    }
    const std::string_view slot =
        deal.reason == refusals::INSUFFICIENT_MONEY ? "no_money"
        : deal.reason == refusals::ITEM_STACK_FULL || deal.reason == refusals::POCKET_FULL
            ? "pack_full"
        : deal.reason == refusals::BARGAIN_ITEM_SOLD_OUT ? "sold_out"
                                                         : "";
    if (slot.empty()) {
        menu().open<MenuMessage>(unsaved_or(deal.reason, "Purchase failed: " + deal.reason));
    } else {
        visit_.say(slot, [this] { refused(); }, {entry.name});
    }
}

void MartList::close() {
    MenuScreen& screen = menu();
    MartCounter& counter = counter_;
    screen.close(*this);
    screen.fade_from_page();
    counter.go_on();
}

std::vector<ListRow> MartList::rows(int shown) const {
    std::vector<ListRow> rows;
    for (int index = scroll_; index <= count() && index < scroll_ + shown; ++index) {
        ListRow& row = rows.emplace_back();
        if (index == count()) {
            row.cancel = true;
        } else {
            row.name = entries_[static_cast<std::size_t>(index)].name;
            row.price = entries_[static_cast<std::size_t>(index)].price;
        }
    }
    return rows;
}

} // namespace tavrel
