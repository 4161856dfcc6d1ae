/*
 * Turns the item tables and the traded creatures of a ROM into cache rows. import_items joins
 * names, descriptions, attributes and healing data by item number; the healing tables cover some
 * items only, so they are first indexed by item. Odd healing values are reported through the job,
 * and the rows are stored regardless. import_world_trades copies records of fixed size, while
 * read_named_items passes on two values of the layout and leaves the ROM alone.
 */
#include <algorithm>
#include <map>
#include <string>

#include "game/gen2/importer/creatures/move_reader.h"
#include "game/gen2/importer/import_steps.h"
#include "game/gen2/layout/creatures/creatures.h"
#include "game/gen2/layout/creatures/items.h"
#include "game/gen2/layout/creatures/trades.h"
#include "game/import/text/gen2_text.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

// Stands for "none" in the parameter byte. It is stored as -1, which no byte read from the ROM can
// be.
constexpr int NO_PARAMETER = 0xFF;

/// A table of what some items heal: the offset of each item's row in the dump.
std::map<int, int> healing_rows(const RomFile& rom, int table) {
    std::map<int, int> rows;
    for (int row = 0; row < MAX_ITEM_HEALING_ROWS; ++row) {
        const int at = record_offset(table, row, ITEM_HEALING_ROW_SIZE);
        const int item = rom.u8(at);
        // A zero item ends the table just as the end mark does. If neither turns up, the row limit
        // stops the scan.
        if (item == 0 || item == ITEM_HEALING_END) {
            break;
        }
        // If an item is listed twice, its later row wins.
        rows[item] = at;
    }
    return rows;
}

} // namespace

void import_items(Gen2Job& job) {
    const RomFile& rom = job.rom;
    const std::vector<std::string> names =
        Gen2Text::decode_sequence(rom, job.layout.item_names, ITEM_COUNT, MAX_NAME_LENGTH);
    const std::vector<std::string> descriptions =
        read_descriptions(rom, job.layout.item_descriptions, ITEM_COUNT);
    const auto status_rows = healing_rows(rom, job.layout.item_status_actions);
    const auto amount_rows = healing_rows(rom, job.layout.item_healing_hp);

    constexpr int MOST_HEALED = 999; // nobody has more
    // The amount is a little-endian word behind the item byte. 999 still passes, 1000 is counted.
    const auto overdone = std::ranges::count_if(
        amount_rows, [&](const auto& row) { return rom.u16le(row.second + 1) > MOST_HEALED; });
    if (overdone > 0) {
        job.wonder(std::to_string(overdone) + " items heal more than any creature has");
    }
    // This also holds for a table without rows, so an offset that leads straight to an end mark is
    // reported too.
    if (std::ranges::none_of(status_rows,
                             [&](const auto& row) { return rom.u8(row.second + 2) != 0; })) {
        job.wonder("no item heals a status");
    }
    List rows;
    for (int item = 1; item <= ITEM_COUNT; ++item) {
        // Items count from 1 but the table from 0, so item 1 has row 0.
        const int at = record_offset(job.layout.item_attributes, item - 1, ITEM_ATTRIBUTE_SIZE);
        const auto index = static_cast<std::size_t>(item) - 1;
        const int parameter = rom.u8(at + ITEM_ATTRIBUTE_PARAM);
        // Two menus share this byte: 0x56 gives 5 for the field and 6 for battle.
        const int help = rom.u8(at + ITEM_ATTRIBUTE_HELP);
        Record row{{"number", item},
                   {"name", index < names.size() ? names[index] : std::string()},
                   {"price", rom.u16le(at)},
                   {"effect", rom.u8(at + 2)},
                   {"parameter", parameter == NO_PARAMETER ? -1 : parameter},
                   {"permissions", rom.u8(at + ITEM_ATTRIBUTE_PERMISSIONS)},
                   {"pocket", rom.u8(at + ITEM_ATTRIBUTE_POCKET)},
                   {"field_menu", help >> 4},
                   {"battle_menu", help & 15}};
        // The key is left out when there is no text, whereas a missing name is stored as an empty
        // string. read_descriptions returns nothing if one of its texts is broken, so then no item
        // gets this key.
        if (index < descriptions.size()) {
            row["description"] = descriptions[index];
        }
        // The two healing keys exist only on items that their table lists; their absence is not
        // the same as a zero.
        if (const auto status = status_rows.find(item); status != status_rows.end()) {
            row["status_mask"] = rom.u8(status->second + 2);
        }
        if (const auto amount = amount_rows.find(item); amount != amount_rows.end()) {
            row["heal_amount"] = rom.u16le(amount->second + 1);
        }
        rows.push_back(std::move(row));
        job.progress("items", item, ITEM_COUNT);
    }
    job.keep(RomCache::ITEMS, std::move(rows));
}

Value read_named_items(const RomFile&, const Gen2Layout::LayoutProfile& layout) {
    return Record{{"exp_share", layout.named_items.exp_share},
                  {"no_evolution", layout.named_items.no_evolution}};
}

void import_world_trades(Gen2Job& job) {
    const RomFile& rom = job.rom;
    List rows;
    for (int trade = 0; trade < job.layout.world_trade_count; ++trade) {
        const int at = record_offset(job.layout.world_trades, trade, TRADE_RECORD_SIZE);
        const auto name = [&](int field) {
            return Gen2Text::decode(rom, at + field, TRADE_NAME_LENGTH);
        };
        // The two bytes of the dvs are joined with the high one first, unlike the little-endian
        // ot_id: 0x12 and 0x34 give 0x1234 here, but 0x3412 there.
        rows.push_back(Record{{"trade_id", trade},
                              {"dialog", rom.u8(at)},
                              {"requested_species", rom.u8(at + 1)},
                              {"offered_species", rom.u8(at + 2)},
                              {"nickname", name(3)},
                              {"dvs", rom.u8(at + 14) << 8 | rom.u8(at + 15)},
                              {"item", rom.u8(at + 16)},
                              {"ot_id", rom.u16le(at + 17)},
                              {"ot_name", name(19)},
                              {"gender", rom.u8(at + 30)}});
    }
    job.keep(RomCache::WORLD_TRADES, std::move(rows));
}

} // namespace tavrel::Gen2Import
