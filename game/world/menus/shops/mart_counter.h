#pragma once

#include <functional>
#include <vector>

#include "game/world/menus/menu_offer.h"
#include "game/world/menus/shops/mart_visit.h"

namespace tavrel {

struct ListRow;

/// The clerk over the map, with BUY, SELL and QUIT. Each generation has its own.
class MartCounter : public MenuOffer {
public:
    /// Shops without the menu greet and show what they have.
    void serve();

    /// The player is back from a list.
    void go_on();

protected:
    MartCounter(MenuScreen& menu, const Gen2MenuBox& box, Gen2WorldMart::Mart mart);

    virtual void show_goods() = 0; ///< opens the list of what is for sale
    virtual void sell() = 0;
    MartVisit& visit() { return visit_; }

private:
    void chosen(int row) override;
    void refused() override { visit_.quit(); }
    int step(Button button) const override;
    void buy();

    MartVisit visit_;
};
MartCounter& open_gen1_counter(MenuScreen& menu, Gen2WorldMart::Mart mart);
MartCounter& open_gen2_counter(MenuScreen& menu, Gen2WorldMart::Mart mart);

/// What is for sale, until the player leaves it. Each generation shows it in its own way, and the
/// first one's bag lies in such a list when the player sells.
class MartList : public MenuPart {
public:
    bool press(Button button) override;
    bool repeats(Button /*direction*/) const override { return true; }

protected:
    using Entry = Gen2WorldMart::Entry;

    /// Its heirs call reload() once they stand.
    MartList(MenuScreen& menu, MartCounter& counter, MartVisit& visit)
        : MenuPart(menu), visit_(visit), counter_(counter) {}

    virtual int window() const = 0; ///< rows in which the cursor goes before the list scrolls

    virtual std::vector<Entry> entries() const;
    virtual int price(const Entry& entry, int quantity) const;
    virtual void choose(const Entry& entry);
    virtual void settle(const Entry& entry, int quantity); ///< the price has been agreed on
    virtual void refused() {} ///< a purchase, and the clerk has said why
    virtual void bought(std::function<void()> thank) { thank(); }

    void ask_how_many(const Entry& entry, int most, std::string_view text,
                      std::string_view price_text);
    void ask_price(const Entry& entry, int quantity, std::string_view text);

    void reload();
    void close();
    int count() const { return static_cast<int>(entries_.size()); }
    const Entry* chosen() const;                ///< null on CANCEL
    std::vector<ListRow> rows(int shown) const; ///< from the first visible one

    MartVisit& visit_;
    std::vector<Entry> entries_;
    int cursor_ = 0, scroll_ = 0;
    std::string price_; ///< the clerk's last question

private:
    int cursor_rows() const;
    void move(int delta);

    MartCounter& counter_;
};

/// Where the player says how many, with the price beside.
Gen2MenuBox priced_dial();

} // namespace tavrel
