/*
 * Checks the species tables of a ROM against what a layout says of them, and refuses the dump at
 * the first thing that does not fit. The tables are read through the species readers or straight
 * from their offsets. The helpers describe a fault as text, where an empty string means none, and
 * result_of turns that text into a Result. General checks on ranges and counts come first. Values
 * known of single species come after them, since a table read from the wrong place can still hold
 * plausible numbers.
 */
#include <algorithm>
#include <array>
#include <tuple>

#include "game/core/text.h"
#include "game/gen2/importer/creatures/species_reader.h"
#include "game/gen2/importer/layout_checks.h"
#include "game/gen2/layout/creatures/creature_offsets.h"
#include "game/import/job/import_report.h"
#include "game/import/text/gen2_text.h"
#include "game/rom/rom_registry.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

// What is known of single species in every edition.
constexpr int FIRST_EVOLUTION_LEVEL = 16, FIRST_LEARNSET_MOVE = 33;
// The species that evolves by comparing its stats, with one evolution for each of three outcomes.
constexpr int STAT_EVOLUTION_SPECIES = 236, STAT_EVOLUTION_COUNT = 3;
// Heights are feet times 100 plus inches and weights are tenths of a pound, so 204 and 150 mean 2
// feet 4 inches and 15.0 pounds.
constexpr int DEX_FIRST_HEIGHT = 204, DEX_FIRST_WEIGHT = 150;
constexpr int DEX_LAST_HEIGHT = 200, DEX_LAST_WEIGHT = 110;
// The species that stands first in each of the two index orders.
constexpr int DEX_ORDER_NEW_FIRST = 152, DEX_ORDER_ALPHA_FIRST = 63;

// Egg moves of two species that tell the editions apart.
constexpr int ASTROPE = 120;
// The lists are compared whole and in order, so a move out of place counts as a difference. The
// two lists for this species differ by move 204 alone.
const std::vector<int> EGG_MOVES_THORNABEL_BELVAN_CORRITH = {113, 130, 219, 204, 13, 80};
const std::vector<int> EGG_MOVES_THORNABEL_QUENLOE = {113, 130, 219, 13, 80};
const std::vector<int> EGG_MOVES_ASTROPE_BELVAN_CORRITH = {62, 112, 48};
// An empty list is a claim too: in this edition the species must have no egg moves.
const std::vector<int> EGG_MOVES_ASTROPE_QUENLOE = {};

/// What a single evolution claims, or nothing if it can be so.
std::string evolution_fault(int species, const Evolution& evolution) {
    // The names bind by position, so they must follow the field order of Evolution.
    const auto [method, parameter, condition, target] = evolution;
    if (target < 1 || target > SPECIES_COUNT) {
        return format_text("Species %d evolves into %d, which does not exist.", species, target);
    }
    // Both methods keep a level in the parameter, so they share this range check.
    if ((method == EVOLVE_LEVEL || method == EVOLVE_STAT) &&
        (parameter < 1 || parameter > MAX_LEVEL)) {
        return format_text("Species %d evolves at level %d.", species, parameter);
    }
    if (method == EVOLVE_HAPPINESS && (parameter < TRIGGER_ANYTIME || parameter > TRIGGER_NITE)) {
        return format_text("Species %d evolves on happiness trigger %d.", species, parameter);
    }
    // The condition has a meaning for this method alone; the reader stores 0 for the others.
    if (method == EVOLVE_STAT &&
        (condition < ATTACK_OVER_DEFENSE || condition > ATTACK_EQUALS_DEFENSE)) {
        return format_text("Species %d evolves on stat comparison %d.", species, condition);
    }
    // Methods not named above have just their target checked.
    return {};
}

// Walks the learnset once and returns its first fault. An empty learnset is a fault in itself,
// which known_growth_fault relies on when it takes the first move of species 1.
std::string learnset_fault(int species, const std::vector<LevelMove>& learnset) {
    if (learnset.empty()) {
        return format_text("Species %d learns no moves at all.", species);
    }
    // Zero lies below any valid level, so the first move cannot fail the order check.
    int previous = 0;
    for (const auto [level, move] : learnset) {
        if (level < 1 || level > MAX_LEVEL) {
            return format_text("Species %d learns a move at level %d.", species, level);
        }
        if (move < 1 || move > MOVE_COUNT) {
            return format_text("Species %d learns move %d, which does not exist.", species, move);
        }
        // Equal levels are allowed, falling ones are not: 7, 7, 13 passes, while 13 followed by 7
        // is a fault. One species is exempt because its list is not sorted.
        if (level < previous && species != UNSORTED_LEARNSET_SPECIES) {
            return format_text("Species %d learns at level %d after level %d.", species, level,
                               previous);
        }
        previous = level;
    }
    return {};
}

/// What is known of the first species, the last and the one that compares its stats.
std::string known_growth_fault(const std::vector<Growth>& all) {
    // Species count from 1 and the vector from 0, so species 1 is all[0]. The vector must hold all
    // SPECIES_COUNT entries, in order.
    const auto growth_of = [&](int species) -> const Growth& {
        return all[static_cast<std::size_t>(species - 1)];
    };
    const Growth& first = growth_of(1);
    // The size is tested first, so evolutions[0] is not touched when the list is empty.
    const bool grows = first.evolutions.size() == 1 && first.evolutions[0].method == EVOLVE_LEVEL &&
                       first.evolutions[0].parameter == FIRST_EVOLUTION_LEVEL &&
                       first.evolutions[0].target == 2;
    if (!grows) {
        return format_text("Species 1 should evolve into species 2 at level %d.",
                           FIRST_EVOLUTION_LEVEL);
    }
    // front() needs a list with something in it; learnset_fault has refused empty ones before this
    // runs.
    const auto [level, move] = first.learnset.front();
    if (level != 1 || move != FIRST_LEARNSET_MOVE) {
        return format_text(
            "Species 1 should open with move %d at level 1, not move %d at level %d.",
            FIRST_LEARNSET_MOVE, move, level);
    }
    // The count is also the condition: zero skips the refusal, and any other number goes into the
    // message.
    if (const std::size_t count = growth_of(SPECIES_COUNT).evolutions.size()) {
        return format_text("Species %d should not evolve, and has %zu evolutions.", SPECIES_COUNT,
                           count);
    }
    const auto& by_stat = growth_of(STAT_EVOLUTION_SPECIES).evolutions;
    // Fewer or more than three would mean that an entry was cut short or ran on into other data.
    if (by_stat.size() != STAT_EVOLUTION_COUNT) {
        return format_text("Species %d should have %d evolutions, and has %zu.",
                           STAT_EVOLUTION_SPECIES, STAT_EVOLUTION_COUNT, by_stat.size());
    }
    for (const Evolution& evolution : by_stat) {
        if (evolution.method != EVOLVE_STAT) {
            return format_text("Species %d should evolve on a stat comparison, and uses method %d.",
                               STAT_EVOLUTION_SPECIES, evolution.method);
        }
    }
    return {};
}

// Turns the text of a fault into a refusal, and an empty text into success.
Result result_of(std::string fault) {
    return fault.empty() ? Result() : Result::refusal(std::move(fault));
}

/// Compares one index entry with what is known of it.
Result check_entry(const std::optional<DexEntry>& entry, int species, const ExpectedText& category,
                   int height, int weight) {
    // The entry is used without a test, so the caller must pass one that reads. verify_velldex
    // calls this after its loop has read all entries once.
    if (entry->category == category && entry->height == height && entry->weight == weight) {
        return {};
    }
    return Result::refusal(format_text("Velldex entry %d: expected %s %d %d, read %s %d %d.",
                                       species, category.c_str(), height, weight,
                                       entry->category.c_str(), entry->height, entry->weight));
}

// Checks that a dex order names its known first species and holds no species twice. With
// SPECIES_COUNT places, no repeats and no number out of range, the table must name all species
// exactly once.
std::string order_fault(const char* name, const std::vector<int>& order, int first) {
    if (order.empty()) {
        return format_text("Dex order table %s is outside the ROM.", name);
    }
    if (order.front() != first) {
        return format_text("Dex order table %s: expected species %d first, read %d.", name, first,
                           order.front());
    }
    // The initialiser sets index 0 alone to true and leaves the rest false. A 0 in the table is
    // therefore reported just like a repeated species.
    std::array<bool, SPECIES_COUNT + 1> seen{true};
    for (const int species : order) {
        // The range test must stay on the left, as it keeps the index within the array.
        if (species > SPECIES_COUNT || seen[static_cast<std::size_t>(species)]) {
            return format_text("Dex order table %s is not a permutation: %d.", name, species);
        }
        seen[static_cast<std::size_t>(species)] = true;
    }
    return {};
}

} // namespace

// Compares the first and the last name. A wrong start shows at species 1, and a wrong entry width
// adds up until it shows at the last one.
Result verify_species_names(const RomFile& rom, const LayoutProfile& layout) {
    // The expected names come from the layout, as they can differ between games.
    const std::pair<int, ExpectedText> known[] = {
        {1, layout.text("first_species")},
        {SPECIES_COUNT, layout.text("last_species")},
    };
    for (const auto& [species, expected] : known) {
        const std::string name =
            Gen2Text::decode(rom, species_name_offset(layout, species), NAME_LENGTH);
        if (name != expected) {
            return Result::refusal(format_text("Species name table: expected %s, read %s.",
                                               expected.c_str(), name.c_str()));
        }
    }
    return {};
}

// Uses the species number that opens each base stats entry. With a wrong table start or entry size
// the numbers would stop running 1, 2, 3 and so on.
Result verify_base_stats(const RomFile& rom, const LayoutProfile& layout) {
    for (int species = 1; species <= SPECIES_COUNT; ++species) {
        const int number = rom.u8(base_stats_offset(layout, species));
        if (number != species) {
            return Result::refusal(
                format_text("Base stats entry %d claims to be %d.", species, number));
        }
    }
    return {};
}

// Reads the evolutions and learnset of all species, checks each entry by itself, then the total of
// evolutions, and last the species whose data is known.
Result verify_evos_attacks(const RomFile& rom, const LayoutProfile& layout) {
    std::vector<Growth> all;
    int evolutions = 0;
    for (int species = 1; species <= SPECIES_COUNT; ++species) {
        std::optional<Growth> growth = read_evos_attacks(rom, layout, species);
        if (!growth) {
            return Result::refusal(
                format_text("Species %d has no readable evolution and learnset entry.", species));
        }
        std::string fault;
        for (const Evolution& evolution : growth->evolutions) {
            // Once a fault is found it is kept, so the message names the first bad evolution and
            // not the last.
            fault = fault.empty() ? evolution_fault(species, evolution) : fault;
        }
        // The learnset is looked at only when the evolutions have no fault.
        fault = fault.empty() ? learnset_fault(species, growth->learnset) : fault;
        if (!fault.empty()) {
            return Result::refusal(fault);
        }
        // The count must be taken before the next line moves the lists away.
        evolutions += static_cast<int>(growth->evolutions.size());
        all.push_back(std::move(*growth));
    }
    // Entries that each look valid can still belong to the wrong data; the total over all species
    // catches that.
    if (evolutions != EVOLUTION_COUNT) {
        return Result::refusal(
            format_text("Read %d evolutions, expected %d.", evolutions, EVOLUTION_COUNT));
    }
    // This needs the full list, as it looks up species 1, the last one and one in between by
    // number.
    return result_of(known_growth_fault(all));
}

// Checks that the layout describes egg moves, reads all lists, compares two totals with the
// layout, and then compares two species move by move with the lists of the edition.
Result verify_egg_moves(const RomFile& rom, const LayoutProfile& layout) {
    // The first pair is spelled out to fix the element type for the braced ones. An offset of 0
    // counts as present, but a count must be above zero.
    for (const auto& [key, missing] :
         {std::pair("egg_move_pointers", layout.egg_move_pointers < 0),
          {"egg_move_count", layout.egg_move_count <= 0},
          {"egg_move_species_count", layout.egg_move_species_count <= 0}}) {
        if (missing) {
            return Result::refusal(format_text("No egg-move layout field %s.", key));
        }
    }
    std::vector<std::vector<int>> all;
    int moves = 0, species_with_moves = 0;
    for (int species = 1; species <= SPECIES_COUNT; ++species) {
        std::optional<std::vector<int>> list = read_egg_moves(rom, layout, species);
        if (!list) {
            return Result::refusal(
                format_text("Species %d has no readable egg-move list.", species));
        }
        moves += static_cast<int>(list->size());
        // Adds 1 for a species that has egg moves and 0 for an empty list, which is valid.
        species_with_moves += !list->empty();
        all.push_back(std::move(*list));
    }
    if (moves != layout.egg_move_count) {
        return Result::refusal(
            format_text("Read %d egg moves, expected %d.", moves, int{layout.egg_move_count}));
    }
    // A second total, because the same number of moves could be spread over the wrong number of
    // species.
    if (species_with_moves != layout.egg_move_species_count) {
        return Result::refusal(format_text("%d species have egg moves, expected %d.",
                                           species_with_moves, int{layout.egg_move_species_count}));
    }
    const bool is_third = layout.id == RomRegistry::QUENLOE;
    // Without this check an unknown game would be compared with the Belvan and Corrith lists, as
    // is_third would be false.
    if (!is_third && layout.id != RomRegistry::BELVAN && layout.id != RomRegistry::CORRITH) {
        return Result::refusal(format_text("No egg-move profile for %s.", layout.id.c_str()));
    }
    const std::tuple<const char*, int, std::vector<int>> known[] = {
        {"Thornabel", 1,
         is_third ? EGG_MOVES_THORNABEL_QUENLOE : EGG_MOVES_THORNABEL_BELVAN_CORRITH},
        {"Astrope", ASTROPE,
         is_third ? EGG_MOVES_ASTROPE_QUENLOE : EGG_MOVES_ASTROPE_BELVAN_CORRITH},
    };
    for (const auto& [name, species, expected] : known) {
        // The list at index 0 belongs to species 1.
        const std::vector<int>& read = all[static_cast<std::size_t>(species - 1)];
        if (read != expected) {
            return Result::refusal(format_text("%s egg moves are %s, expected %s.", name,
                                               in_brackets(read).c_str(),
                                               in_brackets(expected).c_str()));
        }
    }
    return {};
}

// Reads all index entries first, then compares the first and last with known values, and checks
// the two orders at the end. The order matters, as check_entry expects entries that read.
Result verify_velldex(const RomFile& rom, const LayoutProfile& layout) {
    // A negative offset marks a layout without these tables.
    if (layout.velldex.entry_pointers < 0) {
        return Result::refusal("No Velldex offsets for this game.");
    }
    for (int species = 1; species <= SPECIES_COUNT; ++species) {
        const std::optional<DexEntry> entry = read_dex_entry(rom, layout, species);
        if (!entry) {
            return Result::refusal(
                format_text("Velldex entry %d does not read as an entry.", species));
        }
        if (entry->category.empty()) {
            return Result::refusal(format_text("Velldex entry %d has no category.", species));
        }
        // Finds the first page without text. The message counts pages from 1, so a blank at index
        // 0 is reported as page 1.
        const auto blank = std::ranges::find(entry->pages, "");
        if (blank != entry->pages.end()) {
            return Result::refusal(format_text("Velldex entry %d has an empty page %d.", species,
                                               static_cast<int>(blank - entry->pages.begin()) + 1));
        }
    }
    Result result = check_entry(read_dex_entry(rom, layout, 1), 1, layout.text("first_category"),
                                DEX_FIRST_HEIGHT, DEX_FIRST_WEIGHT);
    // The last entry is compared only if the first one fits, so an earlier refusal is not
    // overwritten.
    if (result.ok) {
        result = check_entry(read_dex_entry(rom, layout, SPECIES_COUNT), SPECIES_COUNT,
                             layout.text("last_category"), DEX_LAST_HEIGHT, DEX_LAST_WEIGHT);
    }
    if (!result.ok) {
        return result;
    }
    const std::string by_region = order_fault(
        "order_new", read_dex_order(rom, layout.velldex.order_new), DEX_ORDER_NEW_FIRST);
    // The second order is read only when the first has no fault, and its own result then decides.
    return result_of(by_region.empty()
                         ? order_fault("order_alpha",
                                       read_dex_order(rom, layout.velldex.order_alpha),
                                       DEX_ORDER_ALPHA_FIRST)
                         : by_region);
}

} // namespace tavrel::Gen2Import
