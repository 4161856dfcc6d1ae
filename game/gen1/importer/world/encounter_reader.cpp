/*
 * Turns the wild, fishing and trade tables of a ROM into records. read_encounters checks the end
 * mark of the pointer table, then reads each map's grass and water from one moving offset, and the
 * Super Rod table last. The first refusal ends that work and is what the caller gets back.
 * read_trades stands apart from this and returns a plain list, with no result to look at.
 */
#include "game/gen1/importer/world/encounter_reader.h"

#include <map>

#include "game/core/text.h"
#include "game/gen1/layout/editions.h"
#include "game/gen1/layout/field/map_rules.h"
#include "game/gen1/layout/field/wild.h"
#include "game/gen1/layout/offsets.h"
#include "game/gen1/layout/trades.h"
#include "game/import/text/gen1_text.h"

namespace tavrel::Gen1Import {

using namespace Gen1Layout;

namespace {

/// Reads creatures of one map, which stand behind each other as a level and a species, or the other
/// way round.
class SlotReader {
public:
    // Keeps references and the bare pointer `where`, so all of them must outlive the reader;
    // `where` only serves the wording of a refusal.
    SlotReader(const RomFile& rom, const LayoutProfile& layout, int map, const char* where)
        : rom_(rom), layout_(layout), map_(map), where_(where) {}

    // The caller must have checked count * 2 bytes from `at`. With `at` 100 and species_first
    // false, slot 1 takes its level from 102 and its species index from 103.
    Result read(int at, int count, bool species_first, List& slots) const {
        for (int slot = 0; slot < count; ++slot, at += 2) {
            const int index = rom_.u8(species_first ? at : at + 1);
            const int species = dex_of_index(rom_, layout_, index);
            // The ROM holds internal indexes, and one without a dex number ends the reading here.
            // Slots before it stay in the list, so callers must look at the result.
            if (species < 1) {
                return Result::refusal(
                    format_text("Map %d's %s slot %d names index %d.", map_, where_, slot, index));
            }
            slots.push_back(
                Record{{"level", rom_.u8(species_first ? at + 1 : at)}, {"species", species}});
        }
        return {};
    }

private:
    const RomFile& rom_;
    const LayoutProfile& layout_;
    int map_;
    const char* where_;
};

/// Grass or water of one map; `at` moves on behind it.
Result read_wild(const RomFile& rom, const LayoutProfile& layout, int map, int& at, Record& rows) {
    if (!rom.in_bounds(at)) {
        return Result::refusal(format_text("Map %d's wild data is outside the ROM.", map));
    }
    const int rate = rom.u8(at);
    // A rate of zero stands alone, without slots behind it. Moving on by more than this one byte
    // would make the water of the same map start at the wrong place.
    if (rate == 0) {
        ++at;
        return {};
    }
    if (!rom.in_bounds(at, WILD_DATA_LENGTH)) {
        return Result::refusal(format_text("Map %d's wild slots are outside the ROM.", map));
    }
    List slots;
    const Result read =
        SlotReader(rom, layout, map, "wild").read(at + 1, WILD_SLOT_COUNT, false, slots);
    // The key is group and number, and the group is always 0: map 12 becomes "0:12".
    const std::string key = "0:" + std::to_string(map);
    rows[key] = Record{{"map", key}, {"rate", rate}, {"slots", std::move(slots)}};
    at += WILD_DATA_LENGTH;
    return read;
}

// Reads one group and appends it to `groups`. A flat group has a fixed number of slots with the
// species first; the other kind begins with a count byte and has the level first.
Result read_rod_group(const RomFile& rom, const LayoutProfile& layout, int map, int at,
                      List& groups) {
    const bool flat = flat_super_rod(layout.id);
    // Only the counted kind moves `at` on, so that in both cases it now points to the first slot.
    const int count = flat ? SUPER_ROD_SLOTS_OSTRIN : rom.u8(at++);
    if (count < 1 || count > SUPER_ROD_MAX_SLOTS) {
        return Result::refusal(format_text("Map %d's fishing group holds %d slots.", map, count));
    }
    if (!rom.in_bounds(at, count * 2)) {
        return Result::refusal(format_text("Map %d's fishing group is outside the ROM.", map));
    }
    List slots;
    const Result read = SlotReader(rom, layout, map, "fishing").read(at, count, flat, slots);
    // Only flat groups get thresholds. The loop goes by the slots that were read, which are fewer
    // than `count` after a refusal.
    for (std::size_t slot = 0; flat && slot < slots.size(); ++slot) {
        slots[slot].as_object()["threshold"] = SUPER_ROD_THRESHOLDS_OSTRIN[slot];
    }
    groups.push_back(Record{{"slots", std::move(slots)}});
    return read;
}

Result read_super_rod(const RomFile& rom, const LayoutProfile& layout, Record& fishing) {
    const bool flat = flat_super_rod(layout.id);
    const int size = flat ? SUPER_ROD_ROW_SIZE_OSTRIN : SUPER_ROD_ROW_SIZE;
    // Goes from the offset of a group to its number, so a group that several maps point to is read
    // once.
    std::map<int, std::size_t> known; // maps may share a group
    Record maps;
    List groups;
    for (int row = layout.super_rod; rom.in_bounds(row, size) && rom.u8(row) != ROD_LIST_END;
         row += size) {
        const int map = rom.u8(row);
        if (map >= map_count(layout.id) || !is_real_map(map)) {
            return Result::refusal(format_text("The Super Rod names map %d.", map));
        }
        // A flat row holds its group right behind the map number; otherwise the row holds a
        // pointer into the bank of the table itself.
        const int at =
            flat ? row + 1 : banked(RomFile::bank_of(layout.super_rod), rom.u16le(row + 1));
        if (!known.contains(at)) {
            if (Result read = read_rod_group(rom, layout, map, at, groups); !read.ok) {
                return read;
            }
            // Taken after the group was appended, so numbers count from 1: the first group is 1,
            // and a second map with the same pointer gets 1 as well.
            known[at] = groups.size();
        }
        maps[std::to_string(map)] = known[at];
    }
    if (groups.empty()) {
        return Result::refusal("The Super Rod table is empty.");
    }
    fishing = {{"maps", std::move(maps)}, {"groups", std::move(groups)}};
    return {};
}

} // namespace

EncountersRead read_encounters(const RomFile& rom, const LayoutProfile& layout) {
    const int maps = map_count(layout.id), table = layout.wild_data;
    EncountersRead encounters;
    // Refers to the Result part of `encounters`, so assigning to it sets the outcome and leaves
    // the rows alone.
    Result& result = encounters;
    // One pointer for each map, then the end word. Checking it first shows that the map count and
    // the table's address fit this ROM before any pointer is followed.
    if (rom.u16le(table + maps * POINTER_SIZE) != WILD_POINTERS_END) {
        result =
            Result::refusal(format_text("WildDataPointers does not end behind map %d.", maps - 1));
        return encounters;
    }
    Record grass, water, fishing;
    for (int map = 0; result.ok && map < maps; ++map) {
        // Both reads share `at`: water has no pointer of its own and begins where read_wild left
        // off behind the grass.
        int at = banked(RomFile::bank_of(table), rom.u16le(table + map * POINTER_SIZE));
        result = read_wild(rom, layout, map, at, grass);
        if (result.ok) {
            result = read_wild(rom, layout, map, at, water);
        }
    }
    if (result.ok) {
        result = read_super_rod(rom, layout, fishing);
    }
    encounters.rows = {
        {"grass", std::move(grass)}, {"water", std::move(water)}, {"fishing", std::move(fishing)}};
    return encounters;
}

List read_trades(const RomFile& rom, const LayoutProfile& layout) {
    constexpr int DRAWN_LATER = -1, EITHER_GENDER = 0;
    // One name serves all trades, so it is decoded once, outside the loop.
    const std::string trainer = Gen1Text::decode(rom, layout.trade_ot_name, TRADE_NAME_LENGTH);
    List trades;
    for (int trade = 0; trade < TRADE_COUNT; ++trade) {
        const int row = layout.trade_mons + trade * TRADE_RECORD_SIZE;
        // A row holds the requested species, the offered species, the dialog and the nickname, in
        // that order. The ROM row gives nothing for the other fields, which are filled with fixed
        // values, -1 for those drawn later.
        trades.push_back(Record{{"trade_id", trade},
                                {"dialog", rom.u8(row + 2)},
                                {"requested_species", dex_of_index(rom, layout, rom.u8(row))},
                                {"offered_species", dex_of_index(rom, layout, rom.u8(row + 1))},
                                {"nickname", Gen1Text::decode(rom, row + 3, TRADE_NAME_LENGTH)},
                                {"dvs", DRAWN_LATER},
                                {"item", 0},
                                {"ot_id", DRAWN_LATER},
                                {"ot_name", trainer},
                                {"gender", EITHER_GENDER}});
    }
    return trades;
}

} // namespace tavrel::Gen1Import
