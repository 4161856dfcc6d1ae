/*
 * Proves several tables of the cartridge against what is known of them and turns each into lists
 * for the cache. The three public readers share no state, and each gives up at its first fault, so
 * a caller gets a whole section or a refusal. Mart lists come in two row formats, bare items and
 * items with prices, and in both the count in front must agree with the terminator behind. Trees,
 * spawns and flypoints are also held against fixed values, which catches a wrong offset even where
 * the bytes look plausible.
 */
#include <algorithm>

#include "game/core/text.h"
#include "game/gen2/importer/world/service_reader.h"
#include "game/gen2/layout/world/services.h"

// Marts, fruit trees, and the places where the player may appear.

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

/// Neither nothing nor the end of a list.
constexpr bool is_item(int byte) {
    return byte != 0 && byte != MART_TERMINATOR;
}

/// What a mart sells. The messages end a sentence that names the mart.
Result read_goods(const RomFile& rom, int at, List& items) {
    // Items read before a fault stay in the list, so a caller must drop it on refusal.
    if (!rom.in_bounds(at)) {
        return Result::refusal("record is outside the cartridge");
    }
    const int count = rom.u8(at++);
    if (count > MART_RECORD_MAX_ITEMS) {
        return Result::refusal(format_text("item count %d is too large", count));
    }
    // One byte more than the items, for the terminator: a count of 3 needs 4 bytes. A count of 0
    // is valid if the terminator follows at once.
    if (!rom.in_bounds(at, count + 1)) {
        return Result::refusal("item list is truncated");
    }
    for (const int item : rom.view(at, count)) {
        if (!is_item(item)) {
            return Result::refusal(format_text("item %d is invalid", item));
        }
        items.push_back(item);
    }
    return rom.u8(at + count) == MART_TERMINATOR ? Result()
                                                 : Result::refusal("missing $FF terminator");
}

/// The same for a mart that has prices of its own.
Result read_priced_goods(const RomFile& rom, int at, const char* name, List& items) {
    constexpr int ROW_SIZE = 3;
    if (!rom.in_bounds(at)) {
        return Result::refusal(format_text("%s mart is outside the cartridge.", name));
    }
    const int count = rom.u8(at++);
    // Item, then a price of two bytes. A count of 4 needs 4 * 3 + 1 = 13 bytes with the
    // terminator.
    if (count > MART_RECORD_MAX_ITEMS || !rom.in_bounds(at, count * ROW_SIZE + 1)) {
        return Result::refusal(format_text("%s mart is truncated.", name));
    }
    for (int i = 0; i < count; ++i, at += ROW_SIZE) {
        if (!is_item(rom.u8(at))) {
            return Result::refusal(format_text("%s mart item %d is invalid.", name, i));
        }
        items.push_back(Record{{"item", rom.u8(at)}, {"price", rom.u16le(at + 1)}});
    }
    // Here `at` has moved with the rows and stands on the terminator; read_goods leaves it at the
    // first item and adds the count.
    return rom.u8(at) == MART_TERMINATOR
               ? Result()
               : Result::refusal(format_text("%s mart is missing its terminator.", name));
}

Result read_special_marts(const RomFile& rom, const LayoutProfile& layout, Record& special) {
    List bargains;
    if (Result read = read_priced_goods(rom, layout.bargain_mart, "bargain", bargains); !read) {
        return read;
    }
    // An empty bargain list leaves its key out, while the rooftop lists below are stored even when
    // empty.
    if (!bargains.empty()) {
        special["bargain"] = std::move(bargains);
    }
    // The count serves only as a switch: above 0, both rooftop lists are read and both must be
    // valid.
    if (layout.rooftop_mart_count > 0) {
        for (const auto& [name, at] : {std::pair("rooftop_mart_1", layout.rooftop_mart_1),
                                       {"rooftop_mart_2", layout.rooftop_mart_2}}) {
            List items;
            if (Result read = read_priced_goods(rom, at, name, items); !read) {
                return read;
            }
            special[name] = std::move(items);
        }
    }
    return {};
}

} // namespace

ServiceRead read_marts(const RomFile& rom, const LayoutProfile& layout) {
    if (!rom.in_bounds(layout.mart_table, MART_COUNT * MART_POINTER_SIZE)) {
        return ServiceRead::refusal("Mart pointer table is outside the cartridge.");
    }
    // The table holds addresses without banks, and its marts are looked up in the bank of the
    // table itself.
    const int bank = RomFile::bank_of(layout.mart_table);
    List marts;
    for (int mart = 0; mart < MART_COUNT; ++mart) {
        const int address = rom.u16le(layout.mart_table + mart * MART_POINTER_SIZE);
        List items;
        // The address is tested before it is turned into an offset. The reason then gets the
        // mart's number in front, as in "Mart 5: item 0 is invalid".
        const Result read = RomFile::is_banked(address)
                                ? read_goods(rom, RomFile::linear(bank, address), items)
                                : Result::refusal(format_text("invalid CPU address $%04X",
                                                              static_cast<unsigned>(address)));
        if (!read.ok) {
            return ServiceRead::refusal(format_text("Mart %d: %s", mart, read.message.c_str()));
        }
        marts.push_back(Record{
            {"index", mart}, {"bank", bank}, {"address", address}, {"items", std::move(items)}});
    }
    List items;
    if (const Result read = read_goods(rom, layout.default_mart, items); !read) {
        return ServiceRead::refusal("Default mart: " + read.message);
    }
    Record special;
    if (Result read = read_special_marts(rom, layout, special); !read) {
        // These messages already name their mart and are passed on unchanged.
        return {std::move(read), {}, {}};
    }
    return {{},
            Record{{"marts", std::move(marts)},
                   {"default", Record{{"bank", bank},
                                      {"offset", layout.default_mart},
                                      {"items", std::move(items)}}},
                   {"special", std::move(special)}},
            {}};
}

ServiceRead read_fruit_trees(const RomFile& rom, const LayoutProfile& layout) {
    const ByteView trees = rom.view(layout.fruit_trees, FRUIT_TREE_COUNT);
    if (layout.fruit_trees <= 0 || trees.empty()) {
        return ServiceRead::refusal("Fruit tree item table is outside the cartridge.");
    }
    // Counts from 1, for the message only.
    for (int tree = 1; const int item : trees) {
        if (!is_item(item)) {
            return ServiceRead::refusal(
                format_text("Fruit tree %d holds invalid item %d.", tree, item));
        }
        ++tree;
    }
    const ByteView nuts = trees.subspan(FRUIT_TREE_FIRST_NUTRELLE, FRUIT_TREE_NUTRELLES.size());
    // The seven may stand in any order, but each must be there exactly once.
    if (!std::ranges::is_permutation(nuts, FRUIT_TREE_NUTRELLES)) {
        return ServiceRead::refusal("Fruit tree rows 17 to 23 are not the seven nutrelles.");
    }
    const auto gives_nuts = [](int item) {
        return std::ranges::find(FRUIT_TREE_NUTRELLES, item) != FRUIT_TREE_NUTRELLES.end();
    };
    // The run itself is proved by now, so what this finds is a nutrelle outside of it. One in the
    // very first row is reported as tree 1.
    for (auto tree = trees.begin(); tree != trees.end(); ++tree) {
        const bool in_the_run = tree >= nuts.begin() && tree < nuts.end();
        if (gives_nuts(*tree) != in_the_run) {
            return ServiceRead::refusal(
                format_text("Fruit tree %td breaks the nutrelle run.", tree - trees.begin() + 1));
        }
    }
    constexpr std::size_t ALIKE = 4;
    // The first tree is counted too, so 4 means that all of them are equal.
    if (std::ranges::count(trees.first(ALIKE), trees[0]) != ALIKE) {
        return ServiceRead::refusal("The first four fruit trees do not share one berry.");
    }
    return {{}, number_list(trees), {}};
}

ServiceRead read_spawns(const RomFile& rom, const LayoutProfile& layout) {
    int at = layout.spawn_points;
    // Room for one record more than there are spawns, because the end is marked by a full record.
    if (at <= 0 || !rom.in_bounds(at, (SPAWN_COUNT + 1) * SPAWN_RECORD_SIZE)) {
        return ServiceRead::refusal("Spawn point table is outside the cartridge.");
    }
    List spawns, flypoints;
    // Unlike the events of a map, a spawn stores x before y. The message counts spawns from 0.
    for (const Point& known : SPAWN_COORDINATES) {
        const int x = rom.u8(at + 2), y = rom.u8(at + 3);
        if (x != known.x || y != known.y) {
            return ServiceRead::refusal(
                format_text("Spawn %zu is not at the coordinates the table pins.", spawns.size()));
        }
        spawns.push_back(
            Record{{"map_group", rom.u8(at)}, {"map_number", rom.u8(at + 1)}, {"x", x}, {"y", y}});
        at += SPAWN_RECORD_SIZE;
    }
    // `at` now stands behind the last spawn, where every byte of the closing record must be the
    // terminator.
    if (std::ranges::count(rom.view(at, SPAWN_RECORD_SIZE), SPAWN_TERMINATOR) !=
        SPAWN_RECORD_SIZE) {
        return ServiceRead::refusal("The spawn point table does not end where it should.");
    }
    at = layout.flypoints;
    // This table ends with a single byte, hence the 1.
    if (at <= 0 || !rom.in_bounds(at, FLYPOINT_COUNT * FLYPOINT_RECORD_SIZE + 1)) {
        return ServiceRead::refusal("Flypoint table is outside the cartridge.");
    }
    for (const int known : FLYPOINT_SPAWNS) {
        // Only the spawn is compared; the landmark is taken as it is found.
        if (rom.u8(at + 1) != known) {
            return ServiceRead::refusal(format_text(
                "Flypoint %zu does not name the spawn the table pins.", flypoints.size()));
        }
        flypoints.push_back(Record{{"landmark", rom.u8(at)}, {"spawn", known}});
        at += FLYPOINT_RECORD_SIZE;
    }
    if (rom.u8(at) != FLYPOINT_TERMINATOR) {
        return ServiceRead::refusal("The flypoint table does not end where it should.");
    }
    return {{}, Record{{"spawns", std::move(spawns)}, {"flypoints", std::move(flypoints)}}, {}};
}

} // namespace tavrel::Gen2Import
