/*
 * Lays out the cartridge's tables about all 251 creatures: stats, growth, egg moves, the index and
 * changes of happiness. A Population comes first: it starts with fillers, puts the country's
 * creatures over those with the same numbers and makes their names known to the kit. The writers
 * then only read it. Growth and egg moves are topped up towards fixed totals with entries for
 * fillers, so a change to our creatures shifts what the fillers get. A name that cannot be found
 * brings a complaint, and the tables keep their shape.
 */
#include <algorithm>
#include <numeric>

#include "cartridge_kit/creatures.h"
#include "cartridge_kit/gen2/gen2_kit.h"
#include "game/core/text.h"

namespace tavrel {

namespace {

// Numbers start at 1, so a creature's place in a vector is its number less one. The orders of the
// index store each number in one byte.
constexpr int SPECIES = 251;

/// What each occasion does to a creature's happiness while it is low, middling and high: a level
/// gained, then medicine, a boost in battle, a leader's battle, a new move, fainting, poison, a
/// strong foe, three haircuts by the elder brother and three by the younger, powder, root, herb,
/// grooming, and a level gained where it was caught.
constexpr int HAPPINESS[][3] = {
    {5, 3, 2},    {4, 3, 1},     {1, 1, 0},       {3, 2, 1}, {2, 1, 1}, {-1, -1, -1}, {-4, -5, -9},
    {-4, -5, -9}, {2, 1, 1},     {3, 2, 2},       {6, 4, 3}, {2, 1, 1}, {3, 2, 1},    {8, 6, 4},
    {-4, -5, -9}, {-8, -9, -14}, {-13, -14, -19}, {4, 3, 2}, {9, 6, 4},
};

/// Who takes the shape of others. All others learn whatever a machine has.
constexpr int TAUGHT_BY_NOBODY = 132;

/// Those that differ from all others in how they have young.
struct Family {
    int species;
    int egg_groups, gender;
};
constexpr int HATCH_CYCLES = 4; ///< 256 steps each: our roads are short
constexpr int ANY_GROUP = 0x55, HALF_AND_HALF = 127, NO_EGGS = 0xFF, NO_GENDER = 255;
// A number missing here gets ANY_GROUP and HALF_AND_HALF in write_stats.
constexpr Family FAMILIES[] = {
    {132, 0xDD, NO_GENDER},    {201, NO_EGGS, NO_GENDER}, {243, NO_EGGS, NO_GENDER},
    {244, NO_EGGS, NO_GENDER}, {245, NO_EGGS, NO_GENDER}, {251, NO_EGGS, NO_GENDER},
};

/// Cartridges hold a fixed number of evolutions and egg moves. What our creatures leave open goes
/// to numbers that nobody meets.
constexpr int EVOLUTIONS = 122;
constexpr int FIRST_MOVE = 33;

// `total` counts the moves in all lists without the closing 255s, `species` the creatures whose
// list holds any move. Both include the pinned lists.
struct EggMoves {
    int total, species;
    std::vector<int> of_first, of_tide_flower;
};
const EggMoves EGG_MOVES = {478, 106, {113, 130, 219, 204, 13, 80}, {62, 112, 48}};
const EggMoves THIRD_EGG_MOVES = {480, 105, {113, 130, 219, 13, 80}, {}};
constexpr int TIDE_FLOWER = 120;

/// Nobody lives here, but the word of the evening may be one of these names.
constexpr std::pair<int, const char*> ONLY_NAMED[] = {
    {25, "FLUFF"}, {74, "GLITTER"}, {96, "LINT"}, {163, "SOOT"}};

/// Who comes first in each order of the index.
constexpr int FIRST_OF_REGION = 152, FIRST_OF_ALPHABET = 63;

/// All 251 by number; `ours` tells the living from the fillers.
class Population {
public:
    explicit Population(Gen2Kit& kit) {
        for (int number = 1; number <= SPECIES; ++number) {
            all_.push_back(plain_creature());
            all_.back().number = number;
        }
        // A creature of ours replaces the whole filler further down, so these names last only
        // where nobody of ours has the number.
        for (const auto& [number, name] : ONLY_NAMED) {
            all_[static_cast<std::size_t>(number) - 1].name = name;
        }
        // Numbers above 251 are passed over. The name goes to the kit before the creature is moved
        // away, as the move may leave it empty.
        for (Creature& creature : read_creatures(kit)) {
            if (creature.number <= SPECIES) {
                ours_.push_back(creature.number);
                kit.names.add("species", creature.name, creature.number);
                all_[static_cast<std::size_t>(creature.number) - 1] = std::move(creature);
            }
        }
    }

    const std::vector<Creature>& all() const { return all_; }
    const Creature& at(int number) const { return all_[static_cast<std::size_t>(number) - 1]; }
    // Searches by halves, so read_creatures must deliver the creatures by rising number: `ours_`
    // keeps the order in which they came.
    bool is_ours(int number) const { return std::ranges::binary_search(ours_, number); }

private:
    std::vector<Creature> all_;
    std::vector<int> ours_;
};

// Each creature gets a name field of 10 and a record of 32 bytes, added below as 7 + 4 + 6 + 7 +
// 8. A value more or less would shift all that follows.
void write_stats(Gen2Kit& kit, const Population& population) {
    KitBlock names, stats;
    for (const Creature& creature : population.all()) {
        names.add_field(kit.string(creature.name), 10, 0x50);

        Family family{creature.number, ANY_GROUP, HALF_AND_HALF};
        for (const Family& other : FAMILIES) {
            family = other.species == creature.number ? other : family;
        }
        const auto [hp, attack, defence, speed, special_attack, special_defence] = creature.stats;
        const int sum = std::accumulate(creature.stats.begin(), creature.stats.end(), 0);
        stats.add({creature.number, hp, attack, defence, speed, special_attack, special_defence});
        // The last value grows with the sum of the stats but must fit a byte: a sum of 300 gives
        // 120, while 640 would give 256 and is cut to 255.
        stats.add({creature.types[0], creature.types[1], creature.catch_rate,
                   std::min(sum * 2 / 5, 255)});
        stats.add({0, 0, family.gender, 100, HATCH_CYCLES, 5});
        // Times 0x11 puts the same number into both halves of the byte: 7 becomes 0x77.
        stats.add({creature.picture_tiles * 0x11, 0, 0, 0, 0, 0, family.egg_groups});
        // 57 machines, and three moves of the third's tutor
        const int all = creature.number == TAUGHT_BY_NOBODY ? 0 : 255;
        // One bit for each: seven full bytes make 56, and the eighth adds 1 for 57 or, with 15, 4
        // for 60.
        stats.add({all, all, all, all, all, all, all, all & (kit.third() ? 15 : 1)});
    }
    kit.place("@species_names", std::move(names));
    kit.place("@base_stats", std::move(stats));
}

/// One evolution as the cartridge stores it.
void add_change(Gen2Kit& kit, KitBlock& list, const Creature& creature,
                const Creature::Change& change) {
    // Looked up before anything is written, so an unknown target leaves no half entry in the list.
    const auto target = kit.names.find("species", change.into);
    if (!target) {
        kit.complain(creature.name + " becomes " + change.into + ", whom nobody knows.");
        return;
    }
    if (change.how == "level") {
        list.add({1, change.level});
    } else if (change.how == "item") {
        const auto item = kit.names.find("item", change.item);
        if (!item) {
            kit.complain(creature.name + " grows up with " + change.item + ", which is no item.");
        }
        // An unknown item is written as 0, which keeps the entry's length.
        list.add({2, item.value_or(0)});
    } else if (change.how == "traded") {
        list.add({3, 255});
    } else if (change.how == "happy") {
        list.add({4, change.time == "day" ? 2 : change.time == "night" ? 3 : 1});
    } else {
        // Any other word lands here, and what is neither strong nor tough counts as 3. This form
        // has four values with its target, the others three.
        list.add({5, change.level, change.how == "strong" ? 1 : change.how == "tough" ? 2 : 3});
    }
    list.add(*target);
}

// Each list holds the evolutions, a 0, pairs of level and move, and another 0. `open` is what our
// creatures leave of the 122 evolutions: if they use 100, fillers may take 22. At 0 or below,
// fillers get none.
void write_growth(Gen2Kit& kit, const Population& population) {
    int open = EVOLUTIONS;
    for (const Creature& creature : population.all()) {
        open -= static_cast<int>(creature.changes.size());
    }
    KitBlock pointers, lists;
    for (const Creature& creature : population.all()) {
        const std::string label = "species.growth." + std::to_string(creature.number);
        pointers.add_near(label);
        lists.mark(label);
        for (const Creature::Change& change : creature.changes) {
            add_change(kit, lists, creature, change);
        }
        const int next = creature.number + 1;
        // Both this number and the next must be fillers, so that no filler grows into one of ours.
        if (open > 0 && next <= SPECIES && !population.is_ours(creature.number) &&
            !population.is_ours(next)) {
            lists.add({1, 100, next});
            --open;
        }
        lists.add(0);
        if (creature.lessons.empty()) {
            lists.add({1, FIRST_MOVE});
        }
        for (const Creature::Lesson& lesson : creature.lessons) {
            // An unknown move becomes FIRST_MOVE after the complaint, so that levels and moves
            // stay in pairs.
            const auto move = kit.names.find("move", lesson.move);
            if (!move) {
                kit.complain(creature.name + " learns " + lesson.move + ", which is no move.");
            }
            lists.add({lesson.level, move.value_or(FIRST_MOVE)});
        }
        lists.add(0);
    }
    pointers.add(lists);
    kit.place("@evos_attacks", std::move(pointers));
}

// Pinned lists come off the totals first: 478 - 9 leaves 469 moves for 106 - 2 = 104 fillers. Each
// share is what is left, divided and rounded up, so 53 fillers get 5 moves and 51 get 4, exactly
// 469 together. With fewer than 104 fillers outside the pinned numbers the total would not be
// reached.
void write_egg_moves(Gen2Kit& kit, const Population& population) {
    const EggMoves& known = kit.third() ? THIRD_EGG_MOVES : EGG_MOVES;
    int moves = known.total - static_cast<int>(known.of_first.size() + known.of_tide_flower.size());
    // An empty list for the flower does not count: the third edition has 105 - 1 = 104 fillers to
    // serve.
    int species = known.species - 1 - (known.of_tide_flower.empty() ? 0 : 1);

    KitBlock pointers, lists;
    for (int number = 1; number <= SPECIES; ++number) {
        const std::string label = "species.eggs." + std::to_string(number);
        pointers.add_near(label);
        lists.mark(label);
        // A pinned number keeps its list even if it is empty or the creature is ours: in the third
        // edition 120 gets the closing 255 and no share.
        const std::vector<int>* pinned = number == 1             ? &known.of_first
                                         : number == TIDE_FLOWER ? &known.of_tide_flower
                                                                 : nullptr;
        for (const int move : pinned ? *pinned : std::vector<int>()) {
            lists.add(move);
        }
        if (!pinned && species > 0 && !population.is_ours(number)) {
            const int share = (moves + species - 1) / species;
            for (int i = 0; i < share; ++i) {
                lists.add(FIRST_MOVE + i);
            }
            moves -= share;
            --species;
        }
        lists.add(255);
    }
    pointers.add(lists);
    kit.place("@egg_move_pointers", std::move(pointers));
}

// Entries go into four blocks, of 64 numbers each but for the last with 59, and each block into
// the bank that the layout names for it. The pointers stay together in one table by number.
void write_index(Gen2Kit& kit, const Population& population) {
    constexpr int GROUP = 64;
    KitBlock pointers;
    for (int group = 0; group * GROUP < SPECIES; ++group) {
        KitBlock entries;
        for (int number = group * GROUP + 1; number <= std::min((group + 1) * GROUP, SPECIES);
             ++number) {
            const Creature& creature = population.at(number);
            const std::string label = "species.entry." + std::to_string(number);
            pointers.add_address(label);
            entries.mark(label);
            entries.add(kit.string(creature.kind));
            // Feet and inches share one word: 5 feet 7 become 507.
            entries.add_words({creature.feet * 100 + creature.inches, creature.tenths});
            for (const std::string& page : creature.pages) {
                entries.add(kit.rows(page));
            }
        }
        kit.place("species.entries." + std::to_string(group), std::move(entries),
                  Place::in_bank(kit.layout.velldex.entry_banks[static_cast<std::size_t>(group)]));
    }
    kit.place("@velldex.entry_pointers", std::move(pointers));

    std::vector<int> order(SPECIES);
    std::iota(order.begin(), order.end(), 1);
    // The sort is stable, so numbers keep rising within each rank. 152 leads whether it is ours or
    // not.
    std::ranges::stable_sort(order, {}, [&](int number) { // the fillers last
        return number == FIRST_OF_REGION ? 0 : population.is_ours(number) ? 1 : 2;
    });
    kit.place("@velldex.order_new", Bytes(order.begin(), order.end()));

    // Numbers must rise again before the stable sort by name, so that creatures with equal names
    // follow each other by number.
    std::ranges::sort(order);
    std::ranges::stable_sort(order, {}, [&](int number) { return population.at(number).name; });
    if (order.front() != FIRST_OF_ALPHABET) {
        kit.complain(format_text("The first of the alphabet must have number %d, not %d.",
                                 FIRST_OF_ALPHABET, order.front()));
    }
    kit.place("@velldex.order_alpha", Bytes(order.begin(), order.end()));
}

} // namespace

// The population must be built before write_growth looks up whom a creature becomes. Items and
// moves must be known to the kit by then too.
void write_species(Gen2Kit& kit) {
    const Population population(kit);
    const Creature &first = population.at(1), &last = population.at(SPECIES);
    kit.expect_text("first_species", first.name);
    kit.expect_text("last_species", last.name);
    kit.expect_text("first_category", first.kind);
    kit.expect_text("last_category", last.kind);

    write_stats(kit, population);
    write_growth(kit, population);
    write_egg_moves(kit, population);
    write_index(kit, population);

    KitBlock happiness;
    for (const auto& row : HAPPINESS) {
        // The last row is for the third edition only. It is told by its address, so `row` has to
        // be a reference: a copy would never match.
        if (kit.third() || &row != std::end(HAPPINESS) - 1) {
            happiness.add({row[0], row[1], row[2]});
        }
    }
    kit.place("@happiness_changes", std::move(happiness));
}

} // namespace tavrel
