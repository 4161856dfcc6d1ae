#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "game/world/menus/menu_screen.h"
#include "game/world/rules/pack/mart.h"

namespace tavrel {

/// What a clerk speaks of: an item, how many, and what they cost.
struct MartDeal {
    std::string_view name = {};
    int quantity = 0, total = 0;
};

/// One visit to a shop, and what its clerk says.
struct MartVisit {
    MenuScreen& menu;
    Gen2WorldMart::Mart mart;
    bool purchased = false;
    std::string below = {}; ///< words that stay when a list opens

    bool standard() const { return mart.dialog == Gen2WorldMart::STANDARD; }

    /// Some shops have words of their own, and some say nothing.
    std::string text(std::string_view slot, const MartDeal& deal = {}) const;

    /// The visit goes on with `then`, at once where nothing is said.
    void say(std::string_view slot, std::function<void()> then, const MartDeal& deal = {});
    void quit();
};

} // namespace tavrel
