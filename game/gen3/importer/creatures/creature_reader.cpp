/*
 * Reads species, evolutions, learnsets, dex entries and matchups from the ROM, for the checks and
 * the import alike. Most fields sit at fixed offsets in rows that the layout locates, while
 * learnsets and descriptions lie behind pointers. read_species gathers the other species readers
 * into one record and turns indexes into national numbers where the record needs them. A list or
 * text without a proper end gives nothing at all, never the part read so far, so callers can tell
 * it from a good one.
 */
#include "game/gen3/importer/creatures/creature_reader.h"

#include "game/core/numbers.h"
#include "game/gen3/codecs/gen3_text.h"
#include "game/gen3/layout/moves.h"
#include "game/gen3/layout/pointers.h"
#include "game/gen3/layout/species.h"

namespace tavrel::Gen3Import {

using namespace Gen3Layout;

namespace {

/// The numbers of all stats, under their names.
template <typename Read>
Record by_stat(Read read) {
    Record stats;
    // The order of EV_YIELD_STATS is also that of the stat bytes and of the yield's bit pairs.
    // Reordering it would put values under the wrong names without any error.
    for (int stat = 0; stat < std::ssize(EV_YIELD_STATS); ++stat) {
        stats[EV_YIELD_STATS[stat]] = read(stat);
    }
    return stats;
}

List read_evolutions(const RomFile& rom, const LayoutProfile& layout, int species) {
    List evolutions;
    for (int slot = 0; slot < EVOS_PER_MON; ++slot) {
        const int at = evolution_offset(layout, species, slot);
        // Method 0 marks an empty slot. The later slots are still read, so a gap does not end the
        // list.
        if (const int method = rom.u16le(at); method != 0) {
            const int target = rom.u16le(at + EVOLUTION_TARGET);
            evolutions.push_back(Record{{"method", method},
                                        {"parameter", rom.u16le(at + EVOLUTION_PARAMETER)},
                                        {"target", national_number(rom, layout, target)}});
        }
    }
    return evolutions;
}

} // namespace

std::string read_name(const RomFile& rom, int at, int size) {
    return Gen3Text(rom.id()).decode(rom.bytes(), at, size);
}

std::optional<std::string> read_pointed_text(const RomFile& rom, int pointer) {
    const Gen3Text text(rom.id());
    const int at = rom_offset(rom.u32le(pointer));
    // The text is measured first, with TEXT_LIMIT as the bound, and just that span is decoded. A
    // span of 0 or less counts as no end.
    const std::int64_t span = text.span(rom.bytes(), at, TEXT_LIMIT);
    return span > 0 ? std::optional(text.decode(rom.bytes(), at, span)) : std::nullopt;
}

std::vector<int> species_by_number(const RomFile& rom, const LayoutProfile& layout) {
    std::vector<int> species(NATIONAL_DEX_COUNT);
    for (int index = 1; index < SPECIES_COUNT; ++index) {
        const int number = national_number(rom, layout, index);
        // Such indexes have no place in the dex and are skipped, not refused. Without this test
        // the subtraction below would reach outside the list.
        if (number < 1 || number > NATIONAL_DEX_COUNT) {
            continue;
        }
        // Number 1 goes to place 0. Indexes start at 1, so a 0 here means that the place is still
        // free and anything else that a second species claims the number.
        int& place = species[static_cast<std::size_t>(number) - 1];
        if (place != 0) {
            return {};
        }
        place = index;
    }
    // A number that no species claims still holds 0 here.
    return species;
}

Record read_species(const RomFile& rom, const LayoutProfile& layout, int species) {
    const int info = species_info_offset(layout, species);
    const auto pair = [&](int at) { return List{rom.u8(info + at), rom.u8(info + at + 1)}; };
    const int yield = rom.u16le(info + INFO_EV_YIELD), color = rom.u8(info + INFO_COLOR);
    const int number = national_number(rom, layout, species);

    Record row;
    row["stats"] = by_stat([&](int stat) { return rom.u8(info + INFO_HP + stat); });
    row["types"] = pair(INFO_TYPES);
    row["catch_rate"] = rom.u8(info + INFO_CATCH_RATE);
    row["base_exp"] = rom.u8(info + INFO_EXP_YIELD);
    // Each stat has two bits, the first stat the lowest. A yield of 0x24 gives 0 for stat 0, 36 >>
    // 2 & 3 = 1 for stat 1 and 36 >> 4 & 3 = 2 for stat 2.
    row["ev_yield"] = by_stat([&](int stat) { return yield >> 2 * stat & 3; });
    row["items"] = List{rom.u16le(info + INFO_ITEMS), rom.u16le(info + INFO_ITEMS + 2)};
    row["gender_ratio"] = rom.u8(info + INFO_GENDER_RATIO);
    row["egg_cycles"] = rom.u8(info + INFO_EGG_CYCLES);
    row["friendship"] = rom.u8(info + INFO_FRIENDSHIP);
    row["growth_rate"] = rom.u8(info + INFO_GROWTH_RATE);
    row["egg_groups"] = pair(INFO_EGG_GROUPS);
    row["abilities"] = pair(INFO_ABILITIES);
    row["safari_flee_rate"] = rom.u8(info + INFO_SAFARI_FLEE_RATE);
    // The flag shares its byte with the colour, so it is masked out here and kept as a field of
    // its own.
    row["body_color"] = color & ~NO_FLIP_BIT;
    row["no_flip"] = (color & NO_FLIP_BIT) != 0;
    row["number"] = number;
    // Both are needed later: the index finds rows in the ROM's tables, the number gives the place
    // in the dex and in the atlases.
    row["index"] = species;
    row["tolquay_number"] = tolquay_number(rom, layout, species);
    row["name"] = read_name(rom, species_name_offset(layout, species), SPECIES_NAME_SIZE);
    row["learnset"] = read_learnset(rom, layout, species);
    row["evolutions"] = read_evolutions(rom, layout, species);
    // Dex entries go by national number, unlike the tables above, which go by index.
    row["dex"] = read_dex_entry(rom, layout, number).value_or(Record());
    return row;
}

int learnset_offset(const RomFile& rom, const LayoutProfile& layout, int species) {
    return rom_offset(rom.u32le(layout.learnsets + species * POINTER_SIZE));
}

List read_learnset(const RomFile& rom, const LayoutProfile& layout, int species) {
    const int at = learnset_offset(rom, layout, species);
    List moves;
    // A negative offset skips the loop and ends in the empty list below, just as LEARNSET_MAX
    // words without an end mark do.
    for (int i = 0; at >= 0 && i < LEARNSET_MAX; ++i) {
        const int word = rom.u16le(at + 2 * i);
        // The whole word is compared before it is split, or the end mark would be taken for a
        // level and a move.
        if (word == LEARNSET_END) {
            return moves;
        }
        moves.push_back(
            Record{{"level", word >> LEARNSET_LEVEL_SHIFT}, {"move", word & LEARNSET_MOVE_MASK}});
    }
    return {};
}

std::optional<Record> read_dex_entry(const RomFile& rom, const LayoutProfile& layout, int number) {
    const int at = dex_entry_offset(layout, number);
    // The scales are found from the end of the row, because the size of an entry and its number of
    // pages depend on the layout.
    const int scales = at + layout.dex_entry_size - DEX_ENTRY_SCALES_FROM_END;
    List pages;
    for (int page = 0; page < layout.dex_pages; ++page) {
        const auto text = read_pointed_text(rom, at + DEX_ENTRY_DESCRIPTION + page * POINTER_SIZE);
        // One bad page gives up the whole entry.
        if (!text) {
            return std::nullopt;
        }
        pages.push_back(Value(*text));
    }
    return Record{{"category", read_name(rom, at, DEX_ENTRY_CATEGORY_SIZE)},
                  {"height", rom.u16le(at + DEX_ENTRY_HEIGHT)},
                  {"weight", rom.u16le(at + DEX_ENTRY_WEIGHT)},
                  {"pages", std::move(pages)},
                  {"mirelk_scale", rom.u16le(scales)},
                  {"mirelk_offset", rom.s16le(scales + 2)},
                  {"trainer_scale", rom.u16le(scales + 4)},
                  {"trainer_offset", rom.s16le(scales + 6)}};
}

List read_matchups(const RomFile& rom, const LayoutProfile& layout) {
    List rows;
    bool foresight = false;
    for (int at = layout.type_effectiveness; rom.in_bounds(at, MATCHUP_SIZE); at += MATCHUP_SIZE) {
        const int attacker = rom.u8(at), defender = rom.u8(at + 1), multiplier = rom.u8(at + 2);
        if (attacker == MATCHUP_END) {
            return rows;
        }
        // This mark stands where an attacker would and is no matchup itself. The flag stays set,
        // so all rows after it are negated by foresight and those before it are not.
        if (attacker == MATCHUP_FORESIGHT) {
            foresight = true;
            continue;
        }
        // The limit on rows, one for each pair of types, stops a table without an end mark from
        // growing on bytes that happen to look like matchups.
        if (attacker >= TYPE_COUNT || defender >= TYPE_COUNT ||
            !is_one_of(multiplier, MATCHUP_MULTIPLIERS) ||
            rows.size() == std::size_t{TYPE_COUNT} * TYPE_COUNT) {
            break;
        }
        rows.push_back(Record{{"attacker", attacker},
                              {"defender", defender},
                              {"multiplier", multiplier},
                              {"negated_by_foresight", foresight}});
    }
    // Reached after a bad row or at the end of the ROM; the rows gathered so far are dropped.
    return {};
}

} // namespace tavrel::Gen3Import
