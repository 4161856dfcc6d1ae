#include "game/core/sound/gen2_sfx.h"
#include "game/data/game_data.h"
#include "game/data/text/text_layout.h"
#include "game/render/page/services/mart_page.h"
#include "game/world/hosts/bag.h"
#include "game/world/hosts/shop.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/menus/pack/pack_menu.h"
#include "game/world/menus/shops/mart_counter.h"
#include "game/world/overworld/overworld.h"
#include "game/world/state/world_state.h"

/// The first generation's shops: windows over the map, and the player's money in all of them.
namespace tavrel {
namespace {

/// What is for sale. The list is away while the clerk says something.
class Gen1MartList : public MartList {
public:
    Gen1MartList(MenuScreen& menu, MartCounter& counter, MartVisit& visit)
        : MartList(menu, counter, visit),
          words_(menu.game().services, menu.data()),
          page_(Gen2MartPage::from_data(menu.data(), menu.frame_style())) {
        words_.visible = !visit.below.empty();
        words_.instant = true;
        words_.show_text(visit.below, false);
        reload();
    }

    void uncovered() override { cursor_ = 0; }

    std::vector<Layer> layers(const MenuOver& over) const override {
        std::vector<Layer> layers;
        if (!page_) {
            return layers;
        }
        add_over(layers, menu(), {.speech = over.speech});
        if (!over.speech && words_.visible) {
            layers.push_back(words_.layer());
        }
        Gen2MartPage::Gen1List list{.rows = rows(Gen2MartPage::GEN1_LIST_HEIGHT),
                                    .cursor = over.speech || over.dial ? -1 : cursor_};
        list.listing = !over.speech || over.question || over.dial;
        list.held = held_ < 0 ? -1 : held_ - scroll_;
        if (over.dial) {
            list.quantity = {over.dial->quantity, over.dial->subtotal.value_or(0)};
        }
        for (const PagePanel& panel : page_->gen1_mart(menu().world().state->money(), list)) {
            layers.push_back(panel.layer());
        }
        add_over(layers, menu(), {.choice = over.choice});
        return layers;
    }

protected:
    int window() const override { return Gen2MartPage::GEN1_CURSOR_ROWS; }
    void refused() override { close(); } // the clerk asks anew
    void bought(std::function<void()> thank) override { ring(std::move(thank)); }

    /// The price stands there until the till has been heard.
    void ring(std::function<void()> then) {
        const auto& asked = menu().open<MenuQuestion>(
            Gen2TextLayout::standing_page(price_, Lettering::of(menu().data())),
            std::function<void(bool)>(), LetterSpeed::INSTANT);
        menu().close_when_silent(asked, std::move(then));
    }

    int held_ = -1; ///< the row that is being moved

private:
    Gen2TextBox words_;                        ///< stay under the list
    const std::unique_ptr<Gen2MartPage> page_; ///< null without a font
};

/// What the player could sell. The bag can be sorted here.
class Gen1SaleList : public Gen1MartList {
public:
    Gen1SaleList(MenuScreen& menu, MartCounter& counter, MartVisit& visit)
        : Gen1MartList(menu, counter, visit) {
        reload();
    }

    bool press(Button button) override {
        if (button == Button::SELECT) {
            if (Gen2WorldBagHost::sort_rows(menu().host(), entries_, scroll_ + cursor_, held_)) {
                reload();
            }
            return true;
        }
        return MartList::press(button);
    }
    bool repeats(Button /*direction*/) const override { return false; }

protected:
    std::vector<Entry> entries() const override {
        std::vector<Entry> entries;
        for (const auto& pocket :
             Gen2WorldPack::build(menu().data(), menu().world().state->values().items,
                                  pockets_of_mods(*menu().world().mods))) {
            for (const auto& item : pocket.items) {
                entries.push_back({item.item, item.name,
                                   Gen2WorldMart::sell_price(menu().data(), item.item),
                                   pocket.pocket});
            }
        }
        return entries;
    }

    int price(const Entry& entry, int quantity) const override {
        return Gen2WorldMart::sell_price(menu().data(), entry.item, quantity);
    }

    void choose(const Entry& entry) override {
        held_ = -1;
        if (Gen2WorldMart::can_sell(menu().data(), entry.item)) {
            ask_how_many(entry, menu().world().state->item_quantity(entry.item), "sell_how_many",
                         "sell_price");
        } else {
            visit_.say("cant_buy", [this] { close(); });
        }
    }

    void settle(const Entry& entry, int quantity) override {
        const Shop::Deal deal = Shop::sell(menu().host(), entry.item, quantity);
        if (!deal) {
            menu().open<MenuMessage>(unsaved_or(deal.reason, "Sale failed: " + deal.reason));
            return;
        }
        menu().play(Gen2Sfx::SFX_TRANSACTION, true);
        ring([this, sold_out = deal.owned == 0] {
            if (sold_out) {
                scroll_ = 0;
            }
            reload();
        });
    }
};

class Gen1MartCounter : public MartCounter {
public:
    Gen1MartCounter(MenuScreen& menu, Gen2WorldMart::Mart mart)
        : MartCounter(menu,
                      Gen2MenuBox::from_coords(
                          0, 0, 10, 6,
                          Gen2MenuBox::STATICMENU_CURSOR | Gen2MenuBox::STATICMENU_NO_TOP_SPACING),
                      std::move(mart)),
          page_(Gen2MartPage::from_data(menu.data(), menu.frame_style())) {}

private:
    void show_goods() override { menu().open<Gen1MartList>(*this, visit()); }

    void sell() override {
        if (menu().world().state->values().items.empty()) {
            visit().say("bag_empty", [this] { go_on(); });
        } else {
            visit().say("sell_intro", [this] { menu().open<Gen1SaleList>(*this, visit()); });
        }
    }

    std::vector<Layer> layers(const MenuOver& over) const override {
        std::vector<Layer> layers = MartCounter::layers(over);
        if (page_) {
            for (const PagePanel& panel :
                 page_->gen1_mart(menu().world().state->money(), {.listing = false})) {
                layers.push_back(panel.layer());
            }
        }
        return layers;
    }

    const std::unique_ptr<Gen2MartPage> page_; ///< null without a font
};

} // namespace

MartCounter& open_gen1_counter(MenuScreen& menu, Gen2WorldMart::Mart mart) {
    return menu.open<Gen1MartCounter>(std::move(mart));
}

} // namespace tavrel
