/*
 * Compares samples of the ROM's creature tables with what the layout expects, so that a wrong dump
 * or table offset ends in a refusal and not in bad records. The checks read through the same
 * functions as the import, which keeps the two in agreement on offsets. Several first compare the
 * ends of a table and then walk all its rows for texts without an end or for impossible values. A
 * default Result means success, and the first mismatch ends a check with a message, mostly one
 * that quotes what was read.
 */
#include <utility>

#include "game/core/text.h"
#include "game/gen3/codecs/vka_header.h"
#include "game/gen3/importer/creatures/creature_reader.h"
#include "game/gen3/importer/creatures/trainer_reader.h"
#include "game/gen3/importer/layout_checks.h"
#include "game/gen3/layout/moves.h"
#include "game/gen3/layout/species.h"
#include "game/import/job/import_report.h"
#include "game/rom/rom_registry.h"

namespace tavrel::Gen3Import {

using namespace Gen3Layout;

namespace {

/// Numbers in the two tables of numbers.
struct DexNumbers {
    const char* name; ///< in the edition's facts
    int species;
};
// Each row ties a species index to the fact that holds its two dex numbers. The fact must list the
// national number first and the Tolquay number second, as verify_dex_numbers reads them.
constexpr DexNumbers DEX_NUMBERS[] = {
    {"first_dex_numbers", 1}, {"new_dex_numbers", 277}, {"last_dex_numbers", 411}};

// The bytes are widened to int so that they compare directly with the layout's lists of numbers.
std::vector<int> bytes_at(const RomFile& rom, int at, int count) {
    std::vector<int> bytes;
    for (int i = 0; i < count; ++i) {
        bytes.push_back(rom.u8(at + i));
    }
    return bytes;
}

// The format is printf-style, so strings have to be handed over as c_str(). Temporaries made in
// the call live until the message is built.
template <typename... Arguments>
Result refusal(const char* format, Arguments... arguments) {
    return Result::refusal(format_text(format, arguments...));
}

/// A table's first and last names.
Result check_names(const char* table, const std::string& first, const std::string& last,
                   const ExpectedText& expected_first, const ExpectedText& expected_last) {
    // Both names go into the message even if just one differs: two garbled names hint at a wrong
    // offset, a single one at a wrong count or fact.
    return all_as_expected<std::string>({first, last}, {expected_first, expected_last})
               ? Result()
               : refusal("%s reads '%s' and '%s'.", table, first.c_str(), last.c_str());
}

} // namespace

Result verify_header(const RomFile& rom, const LayoutProfile& layout) {
    // Without facts for this layout there is nothing to compare with, so this comes before any
    // lookup of the code and version.
    const Record& known = expected_texts(layout.id);
    if (known.empty()) {
        return refusal("No Generation 3 layout for %s.", rom.id().c_str());
    }
    const ExpectedText code = layout.text("game_code");
    // A version in the layout's own texts goes first; the one known for the edition is handed in
    // as the fallback.
    const ExpectedValue<int> version(
        small_int_of(layout.texts, "version", small_int_of(known, "version")), {"texts.version"});
    const VkaHeader header = VkaHeader::parse(rom);
    const bool is_code = header.game_code == code, is_version = header.version == version;
    if (is_code && is_version) {
        return {};
    }
    return refusal("%s claims to be %s revision %d, not %s revision %d.",
                   std::string(RomRegistry::title_for(layout.id)).c_str(), header.game_code.c_str(),
                   header.version, code.c_str(), version.value());
}

Result verify_species_names(const RomFile& rom, const LayoutProfile& layout) {
    const auto name = [&](int species) {
        return read_name(rom, species_name_offset(layout, species), SPECIES_NAME_SIZE);
    };
    // Index 0 is counted in SPECIES_COUNT but is no species, so the names compared are those at 1
    // and SPECIES_COUNT - 1. A wrong row size would leave the first right and spoil the last.
    return check_names("SpeciesNames", name(1), name(SPECIES_COUNT - 1),
                       layout.text("first_species"), layout.text("last_species"));
}

Result verify_species_info(const RomFile& rom, const LayoutProfile& layout) {
    const ExpectedValue<std::vector<int>> first = layout.numbers("first_species_bytes");
    // The expected list sets how many bytes are read, so a longer fact widens the check without a
    // change here.
    const auto read =
        bytes_at(rom, species_info_offset(layout, 1), static_cast<int>(first.value().size()));
    return read == first ? Result()
                         : refusal("Thornabel's species info reads %s.", in_brackets(read).c_str());
}

Result verify_dex_numbers(const RomFile& rom, const LayoutProfile& layout) {
    for (const DexNumbers& known : DEX_NUMBERS) {
        const std::vector<int> read = {national_number(rom, layout, known.species),
                                       tolquay_number(rom, layout, known.species)};
        if (read != layout.numbers(known.name)) {
            return refusal("Species %d has dex numbers %s.", known.species,
                           in_brackets(read).c_str());
        }
    }
    // The list is empty if two species share a number, and holds 0 where no species claims one.
    // Testing for both therefore demands that each number from 1 to NATIONAL_DEX_COUNT is claimed
    // exactly once. Species with a number outside that range are passed over and do not fail the
    // check.
    const std::vector<int> species = species_by_number(rom, layout);
    return species.empty() || std::ranges::find(species, 0) != species.end()
               ? refusal("The national dex table does not name %d species once each.",
                         NATIONAL_DEX_COUNT)
               : Result();
}

Result verify_moves(const RomFile& rom, const LayoutProfile& layout) {
    constexpr int LAST = MOVES_COUNT - 1;
    const auto name = [&](int move) {
        return read_name(rom, move_name_offset(layout, move), MOVE_NAME_SIZE);
    };
    const Result names = check_names("MoveNames", name(1), name(LAST), layout.text("first_move"),
                                     layout.text("last_move"));
    // The names are settled first, so a refusal about bytes means that the name table has already
    // matched.
    if (!names) {
        return names;
    }
    const std::vector<int> first = bytes_at(rom, move_offset(layout, 1), 5);
    // The last move is compared from its power onwards, for four bytes, while the first is
    // compared from the start of its row, for five. Both facts must have just these lengths, or
    // the lists can never be equal.
    const std::vector<int> last = bytes_at(rom, move_offset(layout, LAST) + MOVE_POWER, 4);
    return all_as_expected<std::vector<int>>({first, last}, {layout.numbers("first_move_bytes"),
                                                             layout.numbers("last_move_bytes")})
               ? Result()
               : refusal("BattleMoves reads %s and %s.", in_brackets(first).c_str(),
                         in_brackets(last).c_str());
}

Result verify_type_names(const RomFile& rom, const LayoutProfile& layout) {
    std::vector<std::string> names;
    // Types count from 0, unlike species and moves, so the first sample is type 0.
    for (const int type : {0, TYPE_MYSTERY, TYPE_COUNT - 1}) {
        names.push_back(read_name(rom, type_name_offset(layout, type), TYPE_NAME_SIZE));
    }
    return all_as_expected(names, {layout.text("first_type"), layout.text("mystery_type"),
                                   layout.text("last_type")})
               ? Result()
               : refusal("TypeNames reads %s.", in_brackets(names).c_str());
}

// The reader gives an empty list for a bad row and for a table without an end. A table whose first
// row is already the end mark looks the same and is refused as well.
Result verify_matchups(const RomFile& rom, const LayoutProfile& layout) {
    return read_matchups(rom, layout).empty()
               ? Result::refusal("TypeEffectiveness has a row that is not a matchup, or no end.")
               : Result();
}

Result verify_learnsets(const RomFile& rom, const LayoutProfile& layout) {
    const std::vector<int> first = {rom.u16le(learnset_offset(rom, layout, 1))};
    // A word holds a level and a move together, so this one number settles both.
    if (first != layout.numbers("first_learnset_word")) {
        return Result::refusal("LevelUpLearnsets does not open Thornabel's list on Tackle.");
    }
    // What the lists contain is not compared; each must only have an entry and an end mark within
    // LEARNSET_MAX words. Index 0 is no species and is left out.
    for (int species = 1; species < SPECIES_COUNT; ++species) {
        if (read_learnset(rom, layout, species).empty()) {
            return refusal("Species %d's level-up list is empty or has no end.", species);
        }
    }
    return {};
}

Result verify_evolutions(const RomFile& rom, const LayoutProfile& layout) {
    const int at = evolution_offset(layout, 1, 0);
    const std::vector<int> first = {rom.u16le(at), rom.u16le(at + EVOLUTION_PARAMETER),
                                    rom.u16le(at + EVOLUTION_TARGET)};
    // The target is compared as it stands in the ROM, as a species index. It becomes a national
    // number only in the imported record.
    if (first != layout.numbers("first_evolution")) {
        return refusal("Thornabel's evolution reads %s.", in_brackets(first).c_str());
    }
    for (int species = 1; species < SPECIES_COUNT; ++species) {
        for (int slot = 0; slot < EVOS_PER_MON; ++slot) {
            const int method = rom.u16le(evolution_offset(layout, species, slot));
            // No lower bound is needed: an unsigned word cannot be negative, and 0 marks an empty
            // slot, which the import skips.
            if (method > EVOLUTION_METHOD_LAST) {
                return refusal("Species %d's evolution %d has method %d.", species, slot, method);
            }
        }
    }
    return {};
}

Result verify_items(const RomFile& rom, const LayoutProfile& layout) {
    const std::vector<std::string> names = {read_name(rom, item_offset(layout, 0), ITEM_NAME_SIZE),
                                            read_name(rom, item_offset(layout, 1), ITEM_NAME_SIZE)};
    if (!all_as_expected(names, {layout.text("unused_item"), layout.text("first_item")})) {
        return refusal("Items opens on %s.", in_brackets(names).c_str());
    }
    for (int item = 0; item < layout.item_count; ++item) {
        const int row = item_offset(layout, item), number = rom.u16le(row + ITEM_ID);
        // A row that names item 0 is an unused one, which import_items marks as such. Any other
        // row must name its own place: if row 5 names item 6, the table's start or its row size is
        // wrong.
        if (number != 0 && number != item) {
            return refusal("Item %d's row names item %d.", item, number);
        }
        // The import would quietly put an empty string in place of a description without an end,
        // so this is where it has to be caught.
        if (!read_pointed_text(rom, row + ITEM_DESCRIPTION)) {
            return refusal("Item %d's description has no end.", item);
        }
    }
    return {};
}

Result verify_abilities(const RomFile& rom, const LayoutProfile& layout) {
    std::vector<std::string> names;
    for (const int ability : {1, ABILITY_COUNT - 1}) {
        names.push_back(read_name(rom, ability_name_offset(layout, ability), ABILITY_NAME_SIZE));
    }
    if (!all_as_expected(names, {layout.text("first_ability"), layout.text("last_ability")})) {
        return refusal("AbilityNames reads %s.", in_brackets(names).c_str());
    }
    // Names are compared from ability 1, but descriptions are walked from 0, because the import
    // keeps ability 0 too.
    for (int ability = 0; ability < ABILITY_COUNT; ++ability) {
        if (!read_pointed_text(rom, ability_description_pointer(layout, ability))) {
            return refusal("Ability %d's description has no end.", ability);
        }
    }
    return {};
}

Result verify_dex_entries(const RomFile& rom, const LayoutProfile& layout) {
    // Reads one entry and compares its category and measures. The fact for the measures must list
    // the height before the weight.
    const auto reads = [&](int number, const ExpectedText& category,
                           const ExpectedValue<std::vector<int>>& size) {
        // An entry with an endless page is read as an empty record, so the comparison and its
        // message need no separate case for it.
        const Record entry = read_dex_entry(rom, layout, number).value_or(Record());
        const std::string read = text_of(entry, "category");
        const std::vector<int> measures = {small_int_of(entry, "height"),
                                           small_int_of(entry, "weight")};
        const bool is_category = read == category, is_size = measures == size;
        return is_category && is_size ? Result()
                                      : refusal("Dex entry %d reads [\"%s\", %d, %d].", number,
                                                read.c_str(), measures[0], measures[1]);
    };
    if (const Result first =
            reads(1, layout.text("first_category"), layout.numbers("first_measures"));
        !first) {
        return first;
    }
    if (const Result last = reads(NATIONAL_DEX_COUNT, layout.text("last_category"),
                                  layout.numbers("last_measures"));
        !last) {
        return last;
    }
    // Entries between the two ends have no expected values; for them it is enough that each page
    // has an end.
    for (int number = 1; number <= NATIONAL_DEX_COUNT; ++number) {
        if (!read_dex_entry(rom, layout, number)) {
            return refusal("Dex entry %d has a page with no end.", number);
        }
    }
    return {};
}

Result verify_trainers(const RomFile& rom, const LayoutProfile& layout) {
    // The rows are thrown away, as only the outcome of the read counts here.
    List rows;
    return read_trainers(rom, layout, rows);
}

} // namespace tavrel::Gen3Import
