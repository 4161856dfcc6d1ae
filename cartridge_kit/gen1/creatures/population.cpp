/*
 * Fits creatures with later numbers, types and ways of changing into the 151 places of the first
 * generation. read_population starts with plain creatures everywhere, then renumbers and
 * simplifies each one read, registers its name and puts it in its place. The picture functions
 * work from the resulting number and name, and give the plain ones shared labels. Moves are
 * renumbered by the same lookup as creatures.
 */
#include "cartridge_kit/gen1/creatures/population.h"

#include <algorithm>

namespace tavrel {

namespace {

constexpr std::size_t SPECIES = 151;
constexpr int STEEL = 9, DARK = 27;

struct Moved {
    int from, to;
};
// The table goes before the number itself: 46 moves to 47, which leaves 46 to number 152.
constexpr Moved CREATURES[] = {{46, 47},   {152, 46},  {155, 58},  {158, 60}, {167, 69}, {183, 33},
                               {194, 25},  {213, 118}, {236, 66},  {237, 67}, {238, 68}, {239, 106},
                               {243, 145}, {244, 146}, {245, 144}, {251, 151}};
constexpr Moved MOVES[] = {{168, 6},  {172, 126}, {181, 8},  {183, 5},  {185, 129},
                           {196, 59}, {202, 72},  {205, 21}, {211, 17}, {225, 83},
                           {230, 23}, {242, 158}, {249, 24}};
constexpr int LAST_MOVE = 165;

template <std::size_t N>
int moved(const Moved (&moves)[N], int number, int last) {
    for (const Moved& move : moves) {
        if (move.from == number) {
            return move.to;
        }
    }
    // Numbers outside the table stay as they are up to the last one; beyond it, 0 says that there
    // is no place. Creature 100 stays 100, and 200 becomes 0.
    return number <= last ? number : 0;
}

bool came_later(int type) {
    return type == STEEL || type == DARK;
}

/// Whoever grew with affection or a stone grows with age; of several ways, and of several who are
/// compared, only the first is left.
void simplify(Creature& creature) {
    constexpr int GROWN = 28;
    auto& [first, second] = creature.types;
    // A later type gives way to the other of the pair: {9, 0} and {0, 27} both become {0, 0}.
    first = came_later(first) ? second : first;
    second = came_later(second) ? first : second;
    // Must come before the loop, which turns these words into "level" and would make them
    // impossible to tell apart.
    std::erase_if(creature.changes,
                  [](const auto& change) { return change.how == "tough" || change.how == "even"; });
    for (Creature::Change& change : creature.changes) {
        if (change.how != "traded") {
            // A level given in the file is kept; only changes without one get 28.
            change.level = change.level == 0 ? GROWN : change.level;
            change.how = "level";
        }
    }
    // unique compares neighbours only, so several ways to the same creature must stand side by
    // side. Changes into different creatures all remain.
    const auto again =
        std::unique(creature.changes.begin(), creature.changes.end(),
                    [](const auto& one, const auto& other) { return one.into == other.into; });
    creature.changes.erase(again, creature.changes.end());
}

} // namespace

std::vector<Creature> read_population(Gen1Kit& kit) {
    std::vector<Creature> all(SPECIES, plain_creature());
    for (std::size_t i = 0; i < SPECIES; ++i) {
        all[i].number = static_cast<int>(i) + 1;
    }
    for (Creature& creature : read_creatures(kit)) {
        creature.number = moved(CREATURES, creature.number, SPECIES);
        if (creature.number > 0) {
            simplify(creature);
            // The name is read here, before the creature is moved away. If two lead to the same
            // number, the later one takes the place.
            kit.names.add("species", creature.name, Gen1Kit::index_of(creature.number));
            all[static_cast<std::size_t>(creature.number) - 1] = std::move(creature);
        }
    }
    return all;
}

bool is_inhabitant(const Creature& creature) {
    return creature.name != plain_creature().name;
}

int picture_bank(const Gen1Kit& kit, int index) {
    constexpr int APART = 21, LIMITS[] = {31, 74, 116, 153}, FIRST = 9;
    if (index == APART && kit.layout.pic_quibb_bank > 0) {
        return kit.layout.pic_quibb_bank;
    }
    // Each limit is the first index of the next bank: 30 gives bank 9, 31 gives 10, and 153 or
    // more gives 13.
    return FIRST + static_cast<int>(std::ranges::upper_bound(LIMITS, index) - LIMITS);
}

std::string picture_label(const Gen1Kit& kit, const Creature& creature, bool back) {
    std::string label = "picture." + creature.name;
    if (!is_inhabitant(creature)) {
        // Plain creatures share one name, so the bank is added: those in the same bank get the
        // same label, and those in another bank a different one.
        label += "." + std::to_string(picture_bank(kit, Gen1Kit::index_of(creature.number)));
    }
    return back ? label + ".back" : label;
}

int first_move_number(int number) {
    // Gives 0 for a move without an older number, so callers must test for it before using it as
    // an index.
    return moved(MOVES, number, LAST_MOVE);
}

} // namespace tavrel
