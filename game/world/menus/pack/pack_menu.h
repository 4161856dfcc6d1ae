#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/data/records/pack_place.h"
#include "game/world/menus/menu_part.h"
#include "game/world/menus/pack/pack_face.h"
#include "game/world/rules/pack/pack_pockets.h"

namespace tavrel {

class ModHooks;
struct PackMenuHabits;

/// The pack with its pockets: browsing, sorting, and a menu for each item. The world remembers
/// where the player left it.
class PackMenu : public MenuPart {
public:
    using ItemRow = Gen2WorldPack::ItemRow;

    /// What A does instead of opening the item's menu.
    using Choose = std::function<void(PackMenu&, const ItemRow&)>;

    /// Why it was opened. Those who sell or store items begin with the first pocket.
    enum class Errand { NONE, GIVE, SELL, STORE };

    explicit PackMenu(MenuScreen& menu, Errand errand = Errand::NONE, Choose choose = {});

    bool press(Button button) override;
    bool repeats(Button /*direction*/) const override { return true; }
    std::vector<Layer> layers(const MenuOver& over) const override;

    /// The player's items are others now.
    void reload();

    /// The item under the cursor; null on CANCEL.
    const ItemRow* item() const;

    /// Puts the cursor on an item; false if the pack has none.
    bool select(int item);

    /// Hears when the player has left the pack.
    void on_close(std::function<void()> closed) { closed_ = std::move(closed); }
    void leave();

    /// Money is shown while the player sells: beside the dial, and `beside_texts` beside all that
    /// is said. It is what the player had when it was last read.
    void read_money();
    void show_money(bool beside_texts) { money_beside_texts_ = beside_texts; }

private:
    struct Place; ///< of the list
    int& cursor();
    int cursor() const;
    int& scroll();
    int scroll() const;
    const Gen2WorldPack::PocketRows& pocket() const;
    int rows() const { return static_cast<int>(pocket().items.size()); } ///< CANCEL is the next

    void settle();
    void move(int delta);
    void turn(int delta);
    void sort();
    void choose();
    bool is_service() const { return errand_ == Errand::SELL || errand_ == Errand::STORE; }

    Errand errand_;
    Choose choose_;
    std::function<void()> closed_;
    std::vector<Gen2WorldPack::PocketRows> pockets_;
    PackPlace place_;
    int held_ = -1; ///< the row that is being moved
    int money_ = -1;
    bool money_beside_texts_ = false;

    const PackMenuHabits& habits_;
    const std::unique_ptr<PackFace> face_;
};

/// Pockets that mods add to the pack.
std::vector<Gen2WorldPack::ModPocket> pockets_of_mods(ModHooks& mods);

} // namespace tavrel
