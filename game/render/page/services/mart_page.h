#pragma once

#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/record.h"
#include "game/render/page/cells/page_panel.h"
#include "game/render/text/font.h"

namespace tavrel {

class GameData;
class Gen2TextBox;

/// A row of a mart's list, and of the first generation's lists of items, floors and creatures. The
/// second line shows the first of price, quantity and level that there is.
struct ListRow {
    std::string name;
    std::optional<int> price, quantity, level;
    bool cancel = false; ///< the closing row
};

/// The windows in which the player buys, sells and counts money, and the first generation's item
/// lists. Owners keep cursors and scroll places; a cursor of -1 is not drawn.
///
/// The second generation's window fills the screen. Those of the first are panels that lie over
/// whatever the owner shows, from the bottom up.
class Gen2MartPage {
public:
    static constexpr int LIST_HEIGHT = 4; ///< rows in a window
    static constexpr int GEN1_LIST_HEIGHT = 4,
                         GEN1_CURSOR_ROWS = 3; ///< the last row takes no cursor

    /// Null without a usable font.
    static std::unique_ptr<Gen2MartPage> from_data(const GameData& data, int frame_style);

    struct Quantity {
        int count = 0;
        int subtotal = 0;
    };

    struct Mart {
        int money = 0;
        std::vector<ListRow> rows;
        int cursor = -1;
        bool scrolled = false, more_below = false;
        const Gen2TextBox* box = nullptr; ///< who speaks; without it `text` stands there
        std::string text;
        std::optional<Quantity> quantity;
    };
    PixelBuffer mart(const Mart& mart) const;

    struct Gen1List {
        bool listing = true; ///< whether the list is shown
        std::vector<ListRow> rows;
        int cursor = -1;
        int held = -1; ///< the row that is being moved
        std::optional<Quantity> quantity;
    };
    std::vector<PagePanel> gen1_mart(int money, const Gen1List& list) const;
    std::vector<PagePanel> gen1_pack(const Gen1List& list) const;

    struct Offer {
        std::string name;
        int price = 0;
    };
    std::vector<PagePanel> gen1_vending(int money, std::span<const Offer> offers, int cursor) const;
    std::vector<PagePanel> gen1_prizes(int coins, std::span<const Offer> offers, int cursor) const;

    /// A menu whose frames and texts a map's script places: "box", "boxes", "entries_at", "rows",
    /// "labels" and "cursor_labels" as they were imported. `held`: the entry has been chosen.
    std::vector<PagePanel> gen1_script_menu(const Record& menu, int cursor, bool held) const;

    // Money alone.

    enum class Balance { MONEY, COINS, MONEY_AND_COINS, GAME_CORNER };
    PagePanel balance_window(Balance kind, int money, int coins) const;

    /// Mom's bank. The digit under the dial is left out while `blink` is set.
    struct Bank {
        std::string word; ///< "DEPOSIT" or "WITHDRAW"
        int saved = 0, held = 0, amount = 0;
        int digit = 0; ///< from the highest
        bool blink = false;
    };
    PagePanel bank_window(const Bank& bank) const;

private:
    class Panel;

    Gen2MartPage(std::shared_ptr<const Gen2Font> font, int frame_style, const GameData& data);

    PagePanel titled_money(int money) const;
    PagePanel gen1_list(const Gen1List& list) const;

    std::shared_ptr<const Gen2Font> font_;
    int frame_style_;
    TileStrip up_arrow_;
    bool money_has_title_; ///< wherever it stands alone
};

} // namespace tavrel
