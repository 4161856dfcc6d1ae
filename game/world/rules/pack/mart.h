#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/result.h"
#include "game/data/world/facility_data.h"

namespace tavrel {

class GameData;
class Gen2WorldState;

/// Shops of both generations: their stock, prices and what they say.
namespace Gen2WorldMart {

/// As scripts number the ways to be served.
enum Dialog { STANDARD, BITTER, BARGAIN, PHARMACY, ROOFTOP };

/// An open shop.
struct Mart {
    int dialog = STANDARD, number = 0;
    std::string_view variant, label; ///< "bargain", "BARGAIN SHOP"
    std::vector<MartItem> stock;
    std::vector<int> sold_out; ///< bargains that were bought since it opened
};

struct Opening : Result {
    Mart mart;
};

/// The trader in bargains has sold his one thing of the day.
inline constexpr std::string_view CLOSED_TODAY = "bargain_mart_closed";

/// The shop that a script asks for; `own_stock` stands in for the cartridge's list. Fails with
/// "unsupported_mart_dialog", CLOSED_TODAY or "mart_variant_unavailable".
Opening resolve_mart(const GameData& data, const Gen2WorldState& state, int dialog, int number,
                     std::vector<MartItem> own_stock = {});

struct Entry {
    int item = 0;
    std::string name;
    int price = 0, pocket = 0;
    bool sold_out = false;
};
std::vector<Entry> entries(const GameData& data, const Mart& mart);

bool can_sell(const GameData& data, int item);
int sell_price(const GameData& data, int item, int quantity = 1);

} // namespace Gen2WorldMart

} // namespace tavrel
