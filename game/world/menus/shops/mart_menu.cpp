/*
 * Opens the screen of a shop. The new screen's host is needed to look up the stock, so the screen
 * is built first and dropped again when the lookup finds no shop. Goods from mods join the stock
 * before it is moved into the counter of the cartridge's generation.
 */
#include "game/world/menus/shops/mart_menu.h"

#include <algorithm>

#include "game/core/mod_hooks.h"
#include "game/core/mods/mod_menus.h"
#include "game/data/game_data.h"
#include "game/rom/rom_registry.h"
#include "game/world/hosts/requests_host.h"
#include "game/world/menus/shops/mart_counter.h"

namespace tavrel {
namespace {

/// What mods sell here beside the shop's own goods.
void add_goods_of_mods(Gen2WorldMart::Mart& mart, MapId map, ModHooks& mods) {
    List items;
    for (const MartItem& stock : mart.stock) {
        items.emplace_back(stock.item);
    }
    const Record told{{"dialog", mart.dialog}, {"number", mart.number},  {"variant", mart.variant},
                      {"label", mart.label},   {"map_group", map.group}, {"map_number", map.number},
                      {"items", items}};
    // The mods are told the stock as it was before any addition. The search runs over the growing
    // stock, so the shop's own price wins, and of two mods offering one item the first does.
    for (const ModMenus::Good& good : mods.menus().mart_entries(told)) {
        if (std::ranges::find(mart.stock, good.item, &MartItem::item) == mart.stock.end()) {
            mart.stock.push_back({good.item, good.price});
        }
    }
}

} // namespace

std::unique_ptr<MenuScreen> open_mart(const MenuWorld& game, const requests::Mart& request) {
    auto screen = std::make_unique<MenuScreen>(game);
    Gen2WorldMart::Opening opening = mart_of(screen->host(), request);
    if (!opening) {
        return nullptr;
    }
    add_goods_of_mods(opening.mart, screen->host().map, game.services.mods);
    // Read before the move below, which may leave the mart without its values.
    const bool standard = opening.mart.dialog == Gen2WorldMart::STANDARD;
    const auto open_counter =
        screen->data().generation() == RomRegistry::GEN1 ? open_gen1_counter : open_gen2_counter;
    MartCounter& counter = open_counter(*screen, std::move(opening.mart));
    if (!standard) {
        counter.serve();
    }
    return screen;
}

} // namespace tavrel
