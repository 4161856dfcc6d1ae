/*
 * Turns the state of the pack into layers, in one of two looks chosen by the generation of the
 * game data. The faces keep no cursor or scroll of their own: each drawing gets a `View` with
 * positions in the whole pocket, asks the rules for the rows from the scroll position on, and
 * converts cursor and held row to places in that window. Speech, menus and the quantity dial come
 * in through `MenuOver`. A face whose page could not be made gives no layers.
 */
#include "game/world/menus/pack/pack_face.h"

#include <algorithm>
#include <iterator>

#include "game/data/game_data.h"
#include "game/data/screens/text_data.h"
#include "game/render/page/services/mart_page.h"
#include "game/render/page/services/pack_page.h"
#include "game/rom/rom_registry.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/menus/pack/pack_texts.h"
#include "game/world/overworld/overworld.h"

namespace tavrel {
namespace {

using Row = Gen2WorldPack::ListRow;

// The rules count the rows and the page draws them, so the build stops if their heights ever
// differ.
static_assert(Gen2WorldPack::LIST_HEIGHT == Gen2PackPage::LIST_HEIGHT);

/// A list over the map.
class Gen1PackFace : public PackFace {
public:
    explicit Gen1PackFace(const MenuScreen& menu)
        : PackFace(menu), page_(Gen2MartPage::from_data(menu.data(), menu.frame_style())) {}

    int cursor_rows() const override { return Gen2MartPage::GEN1_CURSOR_ROWS; }

    std::vector<Layer> layers(const View& view, const MenuOver& over) const override {
        std::vector<Layer> layers;
        if (!page_) {
            return layers;
        }
        Gen2MartPage::Gen1List list;
        // Counted from the top of the window: cursor 7 with scroll 5 is row 2.
        list.cursor = view.cursor - view.scroll;
        // -1 is kept out of the subtraction, since it means that no row is held and must not shift
        // with the scroll.
        list.held = view.held < 0 ? -1 : view.held - view.scroll;
        for (const Row& row : Gen2WorldPack::list_rows(menu().data(), view.pocket, view.scroll,
                                                       true, Gen2MartPage::GEN1_LIST_HEIGHT)) {
            ListRow& shown = list.rows.emplace_back();
            shown.name = row.name;
            shown.cancel = row.kind == Row::Kind::CANCEL;
            // The quantity stays unset for rows that show none.
            if (row.show_quantity) {
                shown.quantity = row.quantity;
            }
        }
        if (over.dial) {
            list.quantity = Gen2MartPage::Quantity{over.dial->quantity};
        }
        for (const PagePanel& panel : page_->gen1_pack(list)) {
            layers.push_back(panel.layer());
        }
        // The menus work on a copy because `over` is const; a dial left in it would be handed on a
        // second time, beside the one in the list.
        MenuOver menus = over;
        menus.dial.reset(); // the list has it
        add_over(layers, menu(), menus);
        return layers;
    }

private:
    const std::unique_ptr<Gen2MartPage> page_; ///< null without a font
};

/// A page of its own, on which the pockets turn.
class Gen2PackFace : public PackFace {
public:
    explicit Gen2PackFace(const MenuScreen& menu)
        : PackFace(menu), page_(Gen2PackPage::from_data(menu.data(), menu.frame_style())) {}

    int cursor_rows() const override { return Gen2PackPage::LIST_HEIGHT; }

    std::vector<Layer> layers(const View& view, const MenuOver& over) const override {
        if (!page_) {
            return {};
        }
        constexpr Rect MONEY{0, 11, 9, 3};
        std::vector<PackRow> rows;
        std::ranges::transform(Gen2WorldPack::list_rows(menu().data(), view.pocket, view.scroll),
                               std::back_inserter(rows), shown);
        const int row = view.cursor - view.scroll;
        const Bytes name = menu().data().texts().pack_pocket_name(view.pocket_place);
        // Speech takes the place of the item's description; the two are never shown together.
        CellMap map = over.speech ? page_->pocket_map(rows, row, *over.speech, name)
                                  : page_->pocket_map(rows, row, description(view), name);
        // From here on each part is drawn into the same map, so the order counts wherever parts
        // overlap: the held row, the menu, the dial, then the money.
        if (view.held >= 0) {
            page_->mark_row(map, view.held - view.scroll);
        }
        if (over.choice) {
            page_->draw_menu(map, over.choice->box, over.choice->items, over.choice->cursor);
        }
        if (over.dial) {
            page_->draw_quantity(map, over.dial->box, over.dial->quantity, over.dial->subtotal);
        }
        // A dial brings the money with it, while a text does so if the view asks for it. Negative
        // money is not drawn in either case.
        if (view.money >= 0 && (over.dial || (over.speech && view.money_beside_texts))) {
            page_->draw_money(map, MONEY, view.money);
        }
        return {{page_->picture(map, view.pocket_place, menu().world().player.female)}};
    }

private:
    static PackRow shown(const Row& row) {
        // Kinds other than machine and cancel are drawn as plain items.
        return {.kind = row.kind == Row::Kind::MACHINE  ? PackRow::Kind::MACHINE
                        : row.kind == Row::Kind::CANCEL ? PackRow::Kind::CANCEL
                                                        : PackRow::Kind::ITEM,
                .name = row.name,
                .quantity = row.show_quantity ? std::optional(row.quantity) : std::nullopt,
                .machine = row.number,
                .hm = row.hm};
    }

    std::string description(const View& view) const {
        // While a row is being moved the question where to put it replaces the description,
        // whatever the cursor stands on.
        if (view.held >= 0) {
            return std::string(Gen2PackPage::WHERE_TO);
        }
        // The cursor may be one past the last item, on the cancel row, which has no description.
        // `ssize` keeps the comparison signed.
        return view.cursor < std::ssize(view.pocket.items)
                   ? Gen2WorldPack::row_description(
                         menu().data(),
                         view.pocket.items[static_cast<std::size_t>(view.cursor)].item)
                   : "";
    }

    const std::unique_ptr<Gen2PackPage> page_; ///< null without its tiles
};

} // namespace

std::unique_ptr<PackFace> PackFace::make(const MenuScreen& menu) {
    // Every generation other than the first gets the page with turning pockets.
    if (menu.data().generation() == RomRegistry::GEN1) {
        return std::make_unique<Gen1PackFace>(menu);
    }
    return std::make_unique<Gen2PackFace>(menu);
}

} // namespace tavrel
