#include "game/core/sound/gen2_sfx.h"
#include "game/data/game_data.h"
#include "game/render/page/services/mart_page.h"
#include "game/world/hosts/shop.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/menus/pack/pack_menu.h"
#include "game/world/menus/shops/mart_counter.h"
#include "game/world/overworld/overworld.h"
#include "game/world/rules/pack/pack_pockets.h"
#include "game/world/state/world_state.h"

/// The second generation's shops: a page for what is for sale, and the player sells from the pack.
namespace tavrel {
namespace {

class Gen2MartList : public MartList {
public:
    Gen2MartList(MenuScreen& menu, MartCounter& counter, MartVisit& visit)
        : MartList(menu, counter, visit),
          page_(Gen2MartPage::from_data(menu.data(), menu.frame_style())) {
        reload();
        read_money();
    }

    void uncovered() override { read_money(); }

    std::vector<Layer> layers(const MenuOver& over) const override {
        std::vector<Layer> layers;
        if (!page_) {
            return layers;
        }
        const Entry* entry = chosen();
        Gen2MartPage::Mart mart{.money = money_,
                                .rows = rows(Gen2MartPage::LIST_HEIGHT),
                                .cursor = over.speech || over.dial ? -1 : cursor_};
        mart.scrolled = scroll_ > 0;
        mart.more_below = Gen2MenuBox::window_is_items(scroll_, count(), Gen2MartPage::LIST_HEIGHT);
        mart.box = over.speech;
        mart.text =
            entry && !over.speech ? Gen2WorldPack::row_description(menu().data(), entry->item) : "";
        if (over.dial) {
            mart.quantity = {over.dial->quantity, over.dial->subtotal.value_or(0)};
        }
        layers.push_back(PagePanel{{}, page_->mart(mart)}.layer());
        add_over(layers, menu(), {.choice = over.choice});
        return layers;
    }

private:
    int window() const override { return Gen2MartPage::LIST_HEIGHT; }
    void read_money() { money_ = menu().world().state->money(); }

    int money_ = 0;                            ///< as it was when the list was last in use
    const std::unique_ptr<Gen2MartPage> page_; ///< null without a font
};

class Gen2MartCounter : public MartCounter {
public:
    Gen2MartCounter(MenuScreen& menu, Gen2WorldMart::Mart mart)
        : MartCounter(menu,
                      Gen2MenuBox::from_coords(0, 0, menu.world().quenloe ? 7 : 11, 8,
                                               Gen2MenuBox::STATICMENU_CURSOR),
                      std::move(mart)) {}

private:
    void show_goods() override { menu().open<Gen2MartList>(*this, visit()); }

    void sell() override {
        menu()
            .open<PackMenu>(
                PackMenu::Errand::SELL,
                [this](PackMenu& pack, const PackMenu::ItemRow& row) { sell_from(pack, row); })
            .on_close([this] { go_on(); });
    }

    void sell_from(PackMenu& pack, const PackMenu::ItemRow& row);
};

void Gen2MartCounter::sell_from(PackMenu& pack, const PackMenu::ItemRow& row) {
    MenuScreen& screen = menu();
    pack.read_money();
    pack.show_money(false);
    if (!Gen2WorldMart::can_sell(screen.data(), row.item)) {
        screen.open<MenuMessage>(visit().text("cant_buy"), LetterSpeed::OPTION);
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
            screen.open<MenuMessage>(unsaved_or(sold.reason, "Refused: " + sold.reason));
            return;
        }
        // The money changes with the sound, once all has been said.
        MenuMessage& thanks = screen.open<MenuMessage>(
            visit().text("bought", {row.name, quantity, sold.total}), LetterSpeed::OPTION);
        thanks.end_silently();
        thanks.when_printed([&screen, &pack] {
            screen.play(Gen2Sfx::SFX_TRANSACTION, true);
            pack.read_money();
        });
    };
    const auto ask_price = [this, &screen, &pack, price, sell, row](int quantity) {
        pack.show_money(true);
        screen.open<MenuQuestion>(visit().text("sell_price", {row.name, quantity, price(quantity)}),
                                  [sell, quantity](bool yes) {
                                      if (yes) {
                                          sell(quantity);
                                      }
                                  });
    };
    screen.open<MenuQuantity>(
        visit().text("sell_how_many"), priced_dial(), row.quantity,
        [ask_price](int quantity) {
            if (quantity > 0) {
                ask_price(quantity);
            }
        },
        price, LetterSpeed::OPTION);
}

} // namespace

MartCounter& open_gen2_counter(MenuScreen& menu, Gen2WorldMart::Mart mart) {
    return menu.open<Gen2MartCounter>(std::move(mart));
}

} // namespace tavrel
