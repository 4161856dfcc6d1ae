#include "game/world/menus/shops/mart_menu.h"

#include <algorithm>

#include "game/core/mod_hooks.h"
#include "game/core/mods/mod_menus.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/data/game_data.h"
#include "game/input/vell_button.h"
#include "game/render/page/services/mart_page.h"
#include "game/world/hosts/bag.h"
#include "game/world/hosts/requests_host.h"
#include "game/world/hosts/shop.h"
#include "game/world/menus/menu_offer.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/menus/pack/pack_menu.h"
#include "game/world/menus/shops/mart_visit.h"
#include "game/world/overworld/overworld.h"
#include "game/world/rules/pack/inventory.h"
#include "game/world/rules/pack/pack_pockets.h"
#include "game/world/state/world_state.h"

namespace tavrel {
namespace {

using Gen2WorldMart::Entry;

const Gen2MenuBox PRICED_DIAL = Gen2MenuBox::from_coords(7, 15, 19, 17, 0);

/// The clerk over the map, with BUY, SELL and QUIT.
class MartCounter : public MenuOffer {
public:
    MartCounter(MenuScreen& menu, Gen2WorldMart::Mart mart);

    /// Shops without the menu greet and show what they have.
    void serve();

    /// The player is back from the list.
    void go_on();

private:
    void chosen(int row) override;
    void refused() override { visit_.quit(); }
    int step(Button button) const override { return VellButton::vector(button).y; }
    void buy();
    void sell();
    void sell_from(PackMenu& pack, const PackMenu::ItemRow& row);

    std::vector<Layer> layers(const MenuOver& over) const override;

    MartVisit visit_;
    std::unique_ptr<Gen2MartPage> page_; ///< for the first generation's money; null in the second
};

/// What is for sale, or in the first generation what the player could sell.
class MartList : public MenuPart {
public:
    MartList(MenuScreen& menu, MartVisit& visit, MartCounter& counter, bool selling);

    bool press(Button button) override;
    bool repeats(Button /*direction*/) const override { return !selling_; }
    void uncovered() override;
    std::vector<Layer> layers(const MenuOver& over) const override;

private:
    int count() const { return static_cast<int>(entries_.size()); }
    int cursor_rows() const;
    const Entry* chosen() const;
    void reload();
    void read_money();
    void move(int delta);
    void sort();
    void choose(const Entry& entry);
    void ask_price(const Entry& entry, int quantity);
    void buy(const Entry& entry, int quantity);
    void sell(const Entry& entry, int quantity);
    void close();
    int price(const Entry& entry, int quantity) const;
    std::vector<ListRow> rows() const;
    void add_gen1_windows(std::vector<Layer>& layers, const MenuOver& over) const;

    MartVisit& visit_;
    MartCounter& counter_;
    const bool selling_;
    std::vector<Entry> entries_;
    int cursor_ = 0, scroll_ = 0;
    int held_ = -1;                      ///< the row that is being moved
    int money_ = 0;                      ///< as it was when the list was last in use
    Gen2TextBox words_;                  ///< stay under the first generation's lists
    std::unique_ptr<Gen2MartPage> page_; ///< null without a font
};

/// What mods sell here beside the shop's own goods.
void add_goods_of_mods(Gen2WorldMart::Mart& mart, ModHooks& mods) {
    List items;
    for (const MartItem& stock : mart.stock) {
        items.emplace_back(stock.item);
    }
    const Record told{{"dialog", mart.dialog}, {"number", mart.number}, {"items", items}};
    for (const ModMenus::Good& good : mods.menus().mart_entries(told)) {
        if (std::ranges::find(mart.stock, good.item, &MartItem::item) == mart.stock.end()) {
            mart.stock.push_back({good.item, good.price});
        }
    }
}

Gen2MenuBox counter_box(const MenuScreen& menu) {
    constexpr int FLAGS = Gen2MenuBox::STATICMENU_CURSOR;
    return menu.gen1() ? Gen2MenuBox::from_coords(0, 0, 10, 6,
                                                  FLAGS | Gen2MenuBox::STATICMENU_NO_TOP_SPACING)
                       : Gen2MenuBox::from_coords(0, 0, menu.world().quenloe ? 7 : 11, 8, FLAGS);
}

MartCounter::MartCounter(MenuScreen& menu, Gen2WorldMart::Mart mart)
    : MenuOffer(menu, counter_box(menu), {"BUY", "SELL", "QUIT"}, false),
      visit_{menu, std::move(mart)} {
    if (menu.gen1()) {
        page_ = Gen2MartPage::from_data(menu.data(), menu.frame_style());
    }
    if (visit_.standard()) {
        ask(visit_.text("intro"));
    }
}

/// The first generation always shows the money.
std::vector<Layer> MartCounter::layers(const MenuOver& over) const {
    std::vector<Layer> layers = MenuOffer::layers(over);
    if (page_) {
        for (const PagePanel& panel :
             page_->gen1_mart(menu().world().state->money(), {.listing = false})) {
            layers.push_back(panel.layer());
        }
    }
    return layers;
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
    MenuScreen& screen = menu();
    screen.fade_to_page([&screen, this] { screen.open<MartList>(visit_, *this, false); });
}

void MartCounter::sell() {
    MenuScreen& screen = menu();
    if (!screen.gen1()) {
        // The second generation sells from the pack.
        screen
            .open<PackMenu>(
                PackMenu::Errand::SELL,
                [this](PackMenu& pack, const PackMenu::ItemRow& row) { sell_from(pack, row); })
            .on_close([this] { go_on(); });
    } else if (screen.world().state->values().items.empty()) {
        visit_.say("bag_empty", [this] { go_on(); });
    } else {
        visit_.say("sell_intro", [this, &screen] { screen.open<MartList>(visit_, *this, true); });
    }
}

void MartCounter::sell_from(PackMenu& pack, const PackMenu::ItemRow& row) {
    MenuScreen& screen = menu();
    pack.read_money();
    pack.show_money(false);
    if (!Gen2WorldMart::can_sell(screen.data(), row.item)) {
        screen.open<MenuMessage>(visit_.text("cant_buy"), LetterSpeed::OPTION);
        return;
    }
    const auto price = [&screen, row](int quantity) {
        return Gen2WorldMart::sell_price(screen.data(), row.item, quantity);
    };
    const auto sell = [this, &screen, &pack, row](int quantity) {
        const Shop::Deal sold = Shop::sell(screen.host(), row.item, quantity);
        pack.reload();
        if (!sold) {
            pack.show_money(false);
            screen.open<MenuMessage>("Refused: " + sold.reason);
            return;
        }
        // The money changes with the sound, once all has been said.
        MenuMessage& thanks = screen.open<MenuMessage>(
            visit_.text("bought", {row.name, quantity, sold.total}), LetterSpeed::OPTION);
        thanks.end_silently();
        thanks.when_printed([&screen, &pack] {
            screen.play(Gen2Sfx::SFX_TRANSACTION, true);
            pack.read_money();
        });
    };
    const auto ask_price = [this, &screen, &pack, price, sell, row](int quantity) {
        pack.show_money(true);
        screen.open<MenuQuestion>(visit_.text("sell_price", {row.name, quantity, price(quantity)}),
                                  [sell, quantity](bool yes) {
                                      if (yes) {
                                          sell(quantity);
                                      }
                                  });
    };
    screen.open<MenuQuantity>(
        visit_.text("sell_how_many"), PRICED_DIAL, row.quantity,
        [ask_price](int quantity) {
            if (quantity > 0) {
                ask_price(quantity);
            }
        },
        price, LetterSpeed::OPTION);
}

MartList::MartList(MenuScreen& menu, MartVisit& visit, MartCounter& counter, bool selling)
    : MenuPart(menu),
      visit_(visit),
      counter_(counter),
      selling_(selling),
      words_(menu.game().services, menu.data()),
      page_(Gen2MartPage::from_data(menu.data(), menu.frame_style())) {
    words_.visible = !visit.below.empty();
    words_.instant = true;
    words_.show_text(visit.below, false);
    reload();
    read_money();
}

void MartList::read_money() {
    money_ = menu().world().state->money();
}

/// Back from the dial, a question or the clerk's words.
void MartList::uncovered() {
    read_money();
    if (menu().gen1()) {
        cursor_ = 0;
    }
}

void MartList::reload() {
    entries_.clear();
    if (!selling_) {
        entries_ = Gen2WorldMart::entries(menu().data(), visit_.mart);
    } else {
        for (const auto& pocket :
             Gen2WorldPack::build(menu().data(), menu().world().state->values().items,
                                  pockets_of_mods(*menu().world().mods))) {
            for (const auto& item : pocket.items) {
                entries_.push_back({item.item, item.name,
                                    Gen2WorldMart::sell_price(menu().data(), item.item),
                                    pocket.pocket});
            }
        }
    }
    scroll_ = std::clamp(scroll_, 0, std::max(count() + 1 - cursor_rows(), 0));
}

int MartList::cursor_rows() const {
    return std::min(count() + 1,
                    menu().gen1() ? Gen2MartPage::GEN1_CURSOR_ROWS : Gen2MartPage::LIST_HEIGHT);
}

const Entry* MartList::chosen() const {
    const int index = scroll_ + cursor_;
    return index < count() ? &entries_[static_cast<std::size_t>(index)] : nullptr;
}

int MartList::price(const Entry& entry, int quantity) const {
    return selling_ ? Gen2WorldMart::sell_price(menu().data(), entry.item, quantity)
                    : static_cast<int>(std::min<std::int64_t>(std::int64_t{entry.price} * quantity,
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
    Gen2ScrollingMenu::after_press(menu().game().services.input, menu().gen1(), before,
                                   {cursor_, scroll_});
}

/// The first generation's bag can be sorted here.
void MartList::sort() {
    if (Gen2WorldBagHost::sort_rows(menu().host(), entries_, scroll_ + cursor_, held_)) {
        reload();
    }
}

bool MartList::press(Button button) {
    if (const int step = VellButton::vector(button).y; step != 0) {
        move(step);
    } else if (button == Button::SELECT && selling_) {
        sort();
    } else if (button == Button::A || button == Button::B) {
        menu().play(Gen2Sfx::SFX_READ_TEXT_2);
        const Entry* entry = button == Button::A ? chosen() : nullptr;
        if (entry) {
            held_ = -1;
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
        return;
    }
    if (selling_ && !Gen2WorldMart::can_sell(menu().data(), entry.item)) {
        visit_.say("cant_buy", [this] { close(); });
        return;
    }
    if (visit_.mart.dialog == Gen2WorldMart::BARGAIN) {
        ask_price(entry, 1); // of each there is one
        return;
    }
    const int most =
        selling_ ? menu().world().state->item_quantity(entry.item) : Gen2WorldPack::MAX_ITEM_STACK;
    menu().open<MenuQuantity>(
        visit_.text(selling_ ? "sell_how_many" : "how_many"), PRICED_DIAL, most,
        [this, entry](int quantity) {
            if (quantity > 0) {
                ask_price(entry, quantity);
            }
        },
        [this, entry](int quantity) { return price(entry, quantity); }, LetterSpeed::OPTION);
}

void MartList::ask_price(const Entry& entry, int quantity) {
    menu().open<MenuQuestion>(visit_.text(selling_ ? "sell_price" : "final_price",
                                          {entry.name, quantity, price(entry, quantity)}),
                              [this, entry, quantity](bool yes) {
                                  if (yes) {
                                      selling_ ? sell(entry, quantity) : buy(entry, quantity);
                                  }
                              });
}

void MartList::buy(const Entry& entry, int quantity) {
    const int before = money_;
    const Shop::Deal deal = Shop::purchase(menu().host(), visit_.mart, entry.item, quantity);
    if (!deal) {
        // In the first generation the clerk then asks anew.
        const auto then = [this] {
            if (menu().gen1()) {
                close();
            }
        };
        const std::string_view slot =
            deal.reason == "insufficient_money"                                ? "no_money"
            : deal.reason == "item_stack_full" || deal.reason == "pocket_full" ? "pack_full"
            : deal.reason == "bargain_item_sold_out"                           ? "sold_out"
                                                                               : "";
        if (slot.empty()) {
            menu().open<MenuMessage>("Purchase failed: " + deal.reason);
        } else {
            visit_.say(slot, then, {entry.name});
        }
        return;
    }
    visit_.purchased = true;
    menu().play(Gen2Sfx::SFX_TRANSACTION, true);
    reload();
    money_ = before; // until the list is in use again
    const auto thank = [this, name = entry.name, quantity, total = deal.total] {
        visit_.say("thanks", [] {}, {name, quantity, total});
    };
    if (menu().gen1()) {
        menu().hold_for_sound(thank);
    } else {
        thank();
    }
}

void MartList::sell(const Entry& entry, int quantity) {
    const Shop::Deal deal = Shop::sell(menu().host(), entry.item, quantity);
    if (!deal) {
        menu().open<MenuMessage>("Sale failed: " + deal.reason);
        return;
    }
    menu().play(Gen2Sfx::SFX_TRANSACTION, true);
    menu().hold_for_sound([this, sold_out = deal.owned == 0] {
        if (sold_out) {
            scroll_ = 0;
        }
        reload();
    });
}

void MartList::close() {
    MenuScreen& screen = menu();
    MartCounter& counter = counter_;
    screen.close(*this);
    screen.fade_from_page();
    counter.go_on();
}

std::vector<ListRow> MartList::rows() const {
    const int shown = menu().gen1() ? Gen2MartPage::GEN1_LIST_HEIGHT : Gen2MartPage::LIST_HEIGHT;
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

/// The list is away while the clerk says something.
void MartList::add_gen1_windows(std::vector<Layer>& layers, const MenuOver& over) const {
    Gen2MartPage::Gen1List list{.rows = rows(), .cursor = over.speech || over.dial ? -1 : cursor_};
    list.listing = !over.speech || over.question || over.dial;
    list.held = held_ < 0 ? -1 : held_ - scroll_;
    if (over.dial) {
        list.quantity = {over.dial->quantity, over.dial->subtotal.value_or(0)};
    }
    if (!over.speech && words_.visible) {
        layers.push_back(words_.layer());
    }
    for (const PagePanel& panel : page_->gen1_mart(menu().world().state->money(), list)) {
        layers.push_back(panel.layer());
    }
}

std::vector<Layer> MartList::layers(const MenuOver& over) const {
    std::vector<Layer> layers;
    if (!page_) {
        return layers;
    }
    MenuOver menus = over;
    if (menu().gen1()) {
        menus.choice.reset();
        menus.dial.reset();
        add_over(layers, menu(), menus);
        add_gen1_windows(layers, over);
    } else {
        const Entry* entry = chosen();
        Gen2MartPage::Mart mart{
            .money = money_, .rows = rows(), .cursor = over.speech || over.dial ? -1 : cursor_};
        mart.scrolled = scroll_ > 0;
        mart.more_below = Gen2MenuBox::window_is_items(scroll_, count(), Gen2MartPage::LIST_HEIGHT);
        mart.box = over.speech;
        mart.text =
            entry && !over.speech ? Gen2WorldPack::row_description(menu().data(), entry->item) : "";
        if (over.dial) {
            mart.quantity = {over.dial->quantity, over.dial->subtotal.value_or(0)};
        }
        layers.push_back(PagePanel{{}, page_->mart(mart)}.layer());
    }
    add_over(layers, menu(), {.choice = over.choice});
    return layers;
}

} // namespace

std::unique_ptr<MenuScreen> open_mart(const MenuWorld& game, const requests::Mart& request) {
    auto screen = std::make_unique<MenuScreen>(game);
    Gen2WorldMart::Opening opening = mart_of(screen->host(), request);
    if (!opening) {
        return nullptr;
    }
    add_goods_of_mods(opening.mart, game.services.mods);
    const bool standard = opening.mart.dialog == Gen2WorldMart::STANDARD;
    MartCounter& counter = screen->open<MartCounter>(std::move(opening.mart));
    if (!standard) {
        counter.serve();
    }
    return screen;
}

} // namespace tavrel
