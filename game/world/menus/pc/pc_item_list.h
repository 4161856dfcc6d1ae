#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/render/page/services/service_page.h"
#include "game/world/menus/menu_part.h"
#include "game/world/rules/pack/pack_pockets.h"

namespace tavrel {

/// The items in the player's PC, to take out or to throw away.
class PcItemList : public MenuPart {
public:
    enum class Purpose { WITHDRAW, TOSS };

    /// Where the list was left, which may have shrunk since.
    struct Place {
        int scroll = 0, row = 0; ///< the row within the window
    };

    /// `place` is remembered beyond the list.
    PcItemList(MenuScreen& menu, Purpose purpose, Place& place);

    bool press(Button button) override;
    bool repeats(Button /*direction*/) const override { return true; }
    void uncovered() override { open_at_place(); }
    std::vector<Layer> layers(const MenuOver& over) const override;

private:
    using ItemRow = Gen2WorldPack::ItemRow;
    static constexpr int WINDOW = 4;

    int count() const { return static_cast<int>(items_.size()); }
    const ItemRow* item() const;
    void reload();
    void open_at_place();
    void move(int delta);
    void sort();
    void leave_for(const ItemRow* chosen); ///< null: the player's PC
    void choose(const ItemRow& row);
    void ask_to_toss(const ItemRow& row, int quantity);
    void finish(const ItemRow& row, int quantity);
    void close();

    const Purpose purpose_;
    Place& place_;
    std::vector<ItemRow> items_;
    int cursor_ = 0, scroll_ = 0;
    int held_ = -1;                              ///< the row that is being moved
    std::unique_ptr<Gen2WorldServicePage> page_; ///< null without a font
};

/// A text of the cartridge's PCs, with an item's name and a quantity filled in.
std::string pc_text(const MenuScreen& menu, std::string_view name, std::string_view item = {},
                    int quantity = 0);

} // namespace tavrel
