/*
 * Runs the writers of the movies in turn and places the tile lists that the fight and the trade
 * share. These two have to come before place_tile_lists(), which takes the lists over.
 */
#include "cartridge_kit/gen1/screens/movie_parts.h"

#include <algorithm>

namespace tavrel::Gen1Topics {

void place_tile_lists(Gen1Kit& kit, std::vector<TileList> lists) {
    constexpr int COUNT = 8;
    KitBlock table, maps;
    for (int number = 0; number < COUNT; ++number) {
        const auto own = std::ranges::find(lists, number, &TileList::number);
        // A number that nobody gave uses the first list, so there must be at least one.
        const TileList& list = own == lists.end() ? lists.front() : *own;
        table.add_near("movies.tiles." + std::to_string(list.number));
        // Both sizes share a byte, so each must stay below 16: 7 rows of 5 columns give 0x75.
        table.add(list.rows << 4 | list.columns);
    }
    for (const TileList& list : lists) {
        maps.mark("movies.tiles." + std::to_string(list.number));
        maps.add(list.tiles);
    }
    table.add(maps);
    kit.place("@tile_id_lists", std::move(table));
}

void write_movies(Gen1Kit& kit) {
    const ScreenArt art(kit);
    write_notice(kit, art);
    write_splash(kit, art);
    std::vector<TileList> lists;
    write_fight(kit, art, lists);
    if (kit.third()) {
        write_third_movie(kit, art);
        write_third_title(kit, art);
    } else {
        write_title(kit, art);
    }
    write_trade_movie(kit, art, lists);
    place_tile_lists(kit, std::move(lists));
    write_credits(kit);
}

} // namespace tavrel::Gen1Topics
