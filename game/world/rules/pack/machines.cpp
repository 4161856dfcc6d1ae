/*
 * Connects machine items with their numbers and the moves they teach, and words what is said about
 * teaching. Lookups run from item to number to move, or back, through the move data. What differs
 * between the generations, the test for an HM and the texts, is kept in two constant records, and
 * habits_of() picks one by the generation of the data, so a new difference belongs in Habits
 * rather than in the functions below.
 */
#include "game/world/rules/pack/machines.h"

#include <algorithm>

#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/move_data.h"
#include "game/data/game_data.h"
#include "game/gen1/layout/items.h"
#include "game/gen2/layout/creatures/items.h"
#include "game/growth/growth_habits.h"
#include "game/import/text/text_filling.h"
#include "game/rom/rom_registry.h"

namespace tavrel::Gen2WorldTMHM {

namespace {

/// Which machines are HMs, and how each generation talks of them.
struct Habits {
    // A plain function pointer, so a lambda that is put here must not capture anything.
    bool (*is_hm)(int item);
    std::string_view teach; ///< %s: "a TM", its move, once more
    // A function rather than a text because the blanks come in another order: creature, move, move
    // in the first generation, but move, creature, move in the second.
    std::string (*not_compatible)(std::string_view creature, std::string_view move);
    std::string_view knows_move; ///< %s: the creature, the move
};

constexpr Habits FIRST_GENERATION = {
    .is_hm = Gen1Layout::is_hm_item,
    .teach = "Booted up %s!\uE003It contained\n%s!\uE000Teach %s\nto a #MON?",
    .not_compatible =
        [](std::string_view creature, std::string_view move) {
            return filled("%s is not\ncompatible with\uE001%s.\uE000It can't learn\n%s.",
                          {creature, move, move});
        },
    .knows_move = "%s knows\n%s!",
};
constexpr Habits SECOND_GENERATION = {
    .is_hm =
        [](int item) { return item >= Gen2Layout::ITEM_HM01 && item <= Gen2Layout::ITEM_BYTE_MAX; },
    .teach = "Booted up %s.\uE003It contained\n%s.\uE000Teach %s\nto a #MON?",
    .not_compatible =
        [](std::string_view creature, std::string_view move) {
            return filled("%s is not compatible with %s. It can't learn %s.",
                          {move, creature, move});
        },
    .knows_move = "%s knows %s.",
};

const Habits& habits_of(const GameData& data) {
    // Whatever is not the first generation gets the habits of the second.
    return data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION : SECOND_GENERATION;
}

} // namespace

bool is_tm_hm(const GameData& data, int item) {
    return GrowthHabits::of(data).is_machine(item);
}

bool is_hm(const GameData& data, int item) {
    return habits_of(data).is_hm(item);
}

int number_for_item(const GameData& data, int item) {
    return data.moves().machine_of_item(item);
}

int item_for_number(const GameData& data, int number) {
    return data.moves().item_of_machine(number);
}

int move_for_item(const GameData& data, int item) {
    const int number = number_for_item(data, item);
    // An item without a machine number gives move 0, which teach_prompt() answers with an empty
    // text.
    return number > 0 ? data.moves().tmhm_move(number) : 0;
}

bool can_learn(const GameData& data, int species, int move) {
    // A species is asked about machine numbers, not moves, so the move is turned into its number
    // first. A move that no machine teaches gives false, even if the species learns it in another
    // way.
    const int machine = data.moves().tmhm_number_for_move(move);
    return machine > 0 && data.creatures().species(species).learns_machine(machine);
}

bool knows_hm_move(const GameData& data, std::span<const int> moves) {
    return std::ranges::any_of(moves, [&](int move) {
        const int machine = move > 0 ? data.moves().tmhm_number_for_move(move) : 0;
        // The test for an HM works on items, so the move goes to its machine's number and from
        // there to the item. A move of 0 or less is left out without a lookup.
        return machine > 0 && is_hm(data, item_for_number(data, machine));
    });
}

std::string teach_prompt(const GameData& data, int item) {
    const int move = move_for_item(data, item);
    if (move == 0) {
        return {};
    }
    const std::string& name = data.moves().move(move).name;
    // The article comes with the first filling, "an HM" or "a TM", so the text must not have one
    // of its own. The name is passed twice because the text has it in two blanks.
    return filled(habits_of(data).teach, {is_hm(data, item) ? "an HM" : "a TM", name, name});
}

std::string not_compatible_text(const GameData& data, std::string_view creature,
                                std::string_view move) {
    return habits_of(data).not_compatible(creature, move);
}

std::string knows_move_text(const GameData& data, std::string_view creature,
                            std::string_view move) {
    // Both generations name the creature before the move here, so a text is enough and no function
    // is needed.
    return filled(habits_of(data).knows_move, {creature, move});
}

} // namespace tavrel::Gen2WorldTMHM
