#include "cartridge_kit/gen1/screens/movie_parts.h"

#include <algorithm>

namespace tavrel::Gen1Topics {

KitBlock palette_packet(std::initializer_list<int> palettes) {
    constexpr int SET = 0x51;
    constexpr std::size_t SIZE = 16;
    KitBlock packet;
    packet.add(SET);
    packet.add_words(palettes);
    packet.fill_to(SIZE);
    return packet;
}

KitBlock area_packet(std::initializer_list<ColourArea> areas) {
    constexpr int BLOCKS = 0x22, INSIDE_AND_EDGE = 3;
    constexpr std::size_t UNIT = 16;
    KitBlock packet;
    packet.add({BLOCKS, static_cast<int>(areas.size())});
    for (const auto& [palette, left, top, right, bottom] : areas) {
        packet.add({INSIDE_AND_EDGE, palette * 5, left, top, right, bottom});
    }
    packet.fill_to((packet.size() + UNIT - 1) / UNIT * UNIT);
    return packet;
}

void write_screen_colours(Gen1Kit& kit) {
    const auto palettes = [&kit](const char* place, std::initializer_list<int> numbers) {
        kit.place(place, palette_packet(numbers));
    };
    const auto areas = [&kit](const char* place, std::initializer_list<ColourArea> rectangles) {
        kit.place(place, area_packet(rectangles));
    };
    // A starry night over the studio's name.
    palettes("@pal_packet_splash", {13, 24, 17, 25});
    areas("@blk_packet_splash", {{0, 0, 0, 19, 17}, {1, 5, 9, 14, 11}, {2, 0, 12, 19, 17}});
    // Two who fight.
    palettes("@pal_packet_intro", {25, 18, 17, 25});
    areas("@blk_packet_intro", {{0, 0, 0, 19, 17}, {1, 0, 4, 8, 13}, {2, 9, 4, 19, 13}});
    // The name, the edition, and those below.
    palettes("@pal_packet_title", {14, 13, 16, 25});
    areas("@blk_packet_title", {{0, 0, 0, 19, 7}, {1, 0, 8, 19, 9}, {2, 0, 10, 19, 17}});
    palettes("@pal_packet_generic", {16, 16, 16, 16});
    areas("@blk_packet_generic", {{0, 0, 0, 19, 17}});
    // The player's bar, the foe's, the player's creature, the foe's.
    areas("@blk_packet_battle", {{0, 0, 0, 19, 17},
                                 {1, 0, 0, 10, 3},
                                 {2, 0, 5, 8, 11},
                                 {3, 11, 0, 19, 6},
                                 {0, 0, 12, 19, 17}});
}

void place_tile_lists(Gen1Kit& kit, std::vector<TileList> lists) {
    constexpr int COUNT = 8;
    KitBlock table, maps;
    for (int number = 0; number < COUNT; ++number) {
        const auto own = std::ranges::find(lists, number, &TileList::number);
        const TileList& list = own == lists.end() ? lists.front() : *own;
        table.add_near("movies.tiles." + std::to_string(list.number));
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
    write_title(kit, art);
    write_trade_movie(kit, art, lists);
    place_tile_lists(kit, std::move(lists));
    write_credits(kit);
    write_screen_colours(kit);
}

} // namespace tavrel::Gen1Topics
