#pragma once

#include <memory>
#include <vector>

#include "game/world/menus/menu_part.h"
#include "game/world/rules/pack/pack_pockets.h"

namespace tavrel {

/// How the pack looks. Each generation has its own.
class PackFace {
public:
    static std::unique_ptr<PackFace> make(const MenuScreen& menu);
    virtual ~PackFace() = default;

    struct View {
        const Gen2WorldPack::PocketRows& pocket;
        int pocket_place; ///< among all
        int cursor, scroll;
        int held;  ///< the row that is being moved; -1: none
        int money; ///< -1: not shown
        bool money_beside_texts;
    };
    virtual std::vector<Layer> layers(const View& view, const MenuOver& over) const = 0;

    virtual int cursor_rows() const = 0; ///< in which the cursor goes before the list scrolls

protected:
    explicit PackFace(const MenuScreen& menu) : menu_(menu) {}
    const MenuScreen& menu() const { return menu_; }

private:
    const MenuScreen& menu_;
};

} // namespace tavrel
