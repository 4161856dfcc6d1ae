/*
 * Turns the species data of a ROM into records and lists and hands them to the job under their
 * cache keys. Fields at fixed places are read straight from the ROM by offset, while lists and
 * entries of varying length come from the species readers. Nothing here refuses a dump: what a
 * reader cannot read becomes an empty value.
 */
#include "game/gen2/importer/creatures/species_reader.h"
#include "game/gen2/importer/import_steps.h"
#include "game/gen2/layout/creatures/creature_offsets.h"
#include "game/import/text/gen2_text.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

// Takes the offset where the species' entry starts, to which the stat offsets are added.
Record base_stats(const RomFile& rom, int base) {
    return {{"hp", rom.u8(base + STAT_HP)},
            {"attack", rom.u8(base + STAT_ATTACK)},
            {"defense", rom.u8(base + STAT_DEFENSE)},
            {"speed", rom.u8(base + STAT_SPEED)},
            {"sp_attack", rom.u8(base + STAT_SP_ATTACK)},
            {"sp_defense", rom.u8(base + STAT_SP_DEFENSE)}};
}

// Keeps the order of the ROM and writes all four keys for each evolution. The condition is 0
// unless the method compares stats.
List evolution_rows(const Growth& growth) {
    List rows;
    for (const Evolution& evolution : growth.evolutions) {
        rows.push_back(Record{{"method", evolution.method},
                              {"parameter", evolution.parameter},
                              {"condition", evolution.condition},
                              {"target", evolution.target}});
    }
    return rows;
}

// Rows stay in stored order, which need not be by level for the one species whose learnset is
// unsorted.
List learnset_rows(const Growth& growth) {
    List rows;
    for (const LevelMove& row : growth.learnset) {
        rows.push_back(Record{{"level", row.level}, {"move", row.move}});
    }
    return rows;
}

// Copies plain numbers into the list type that records hold; no numbers give an empty list.
List numbers(const std::vector<int>& values) {
    return List(values.begin(), values.end());
}

// Height and weight keep their stored units, so a height of 204 still means 2 feet 4 inches.
Record dex_row(const DexEntry& entry) {
    return {{"category", entry.category},
            {"height", entry.height},
            {"weight", entry.weight},
            {"pages", List(entry.pages.begin(), entry.pages.end())}};
}

// Builds the whole record of one species from its base stats entry, its palette and its lists.
Record species_row(const RomFile& rom, const LayoutProfile& layout, int species) {
    const int base = base_stats_offset(layout, species);
    const int colours = palette_offset(layout, species);
    const auto byte = [&](int field) { return rom.u8(base + field); };
    // Some bytes hold two values of four bits: 0x57 gives 7 from low and 5 from high.
    const auto low = [&](int field) { return byte(field) & 15; };
    const auto high = [&](int field) { return byte(field) >> 4; };
    // A colour takes two bytes, so colour(3) is read six bytes after the start of the palette.
    const auto colour = [&](int index) { return rom.u16le(colours + index * 2); };

    // Growth that does not read becomes an empty one, which leaves both the evolutions and the
    // learnset empty.
    const Growth growth = read_evos_attacks(rom, layout, species).value_or(Growth());
    // The two split bytes are listed in opposite order: egg_groups puts the high half first,
    // front_tiles the low half. A byte of 0x65 would give 6, 5 in the one and 5, 6 in the other.
    return {
        {"number", species},
        {"name", Gen2Text::decode(rom, species_name_offset(layout, species), NAME_LENGTH)},
        {"stats", base_stats(rom, base)},
        {"types", List{byte(OFFSET_TYPE1), byte(OFFSET_TYPE2)}},
        {"catch_rate", byte(OFFSET_CATCH_RATE)},
        {"base_exp", byte(OFFSET_BASE_EXP)},
        {"held_items", List{byte(OFFSET_ITEM1), byte(OFFSET_ITEM2)}},
        {"gender_ratio", byte(OFFSET_GENDER_RATIO)},
        {"hatch_cycles", byte(OFFSET_HATCH_CYCLES)},
        {"growth_rate", byte(OFFSET_GROWTH_RATE)},
        {"egg_groups", List{high(OFFSET_EGG_GROUPS), low(OFFSET_EGG_GROUPS)}},
        {"tmhm", number_list(rom.view(base + OFFSET_TMHM, TMHM_BYTES))},
        {"evolutions", evolution_rows(growth)},
        {"learnset", learnset_rows(growth)},
        {"egg_moves", numbers(read_egg_moves(rom, layout, species).value_or(std::vector<int>()))},
        {"front_tiles", List{low(OFFSET_PIC_SIZE), high(OFFSET_PIC_SIZE)}},
        {"dex", dex_row(read_dex_entry(rom, layout, species).value_or(DexEntry()))},
        {"palette",
         Record{{"normal", List{colour(0), colour(1)}}, {"shiny", List{colour(2), colour(3)}}}},
    };
}

} // namespace

// Rows are added in species order, so the row at index 0 is species 1.
void import_species(Gen2Job& job) {
    List rows;
    for (int species = 1; species <= SPECIES_COUNT; ++species) {
        rows.push_back(species_row(job.rom, job.layout, species));
        job.progress("species", species, SPECIES_COUNT);
    }
    job.keep(RomCache::SPECIES, std::move(rows));
}

// Keeps both dex orders or neither.
void import_dex_orders(Gen2Job& job) {
    const auto by_region = read_dex_order(job.rom, job.layout.velldex.order_new);
    const auto by_name = read_dex_order(job.rom, job.layout.velldex.order_alpha);
    Record orders;
    // If one of them cannot be read, the record stays empty and is still kept, so there is never
    // just one order in it.
    if (!by_region.empty() && !by_name.empty()) {
        orders = {{"new", numbers(by_region)}, {"alpha", numbers(by_name)}};
    }
    job.keep(RomCache::DEX_ORDERS, std::move(orders));
}

// A table that the reader rejects gives no rows, and an empty list is kept.
void import_happiness_changes(Gen2Job& job) {
    List rows;
    for (const auto& changes : read_happiness_changes(job.rom, job.layout)) {
        rows.push_back(numbers(changes));
    }
    job.keep(RomCache::HAPPINESS_CHANGES, std::move(rows));
}

} // namespace tavrel::Gen2Import
