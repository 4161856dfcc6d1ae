#include "game/world/rules/creatures/creature_habits.h"

#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/gen1/layout/items.h"
#include "game/gen1/layout/trades.h"
#include "game/rom/rom_registry.h"

#pragma GCC diagnostic error "-Wmissing-field-initializers" // no habit is left out

namespace tavrel {

namespace {

constexpr CreatureHabits FIRST_GENERATION = {
    .balls = Gen1Layout::BALL_ITEMS,
    .nickname_question = "Do you want to\ngive a nickname\uE001to %s?",
    .nickname_title = "%s",
    .sent_off_gift_dvs = std::nullopt,
    .evolves_for_people =
        [](const GameData& data, int species) {
            return Gen1Layout::trade_evolves(data.id(), species,
                                             data.creatures().species(species).name);
        },
    .last_fighter_can_leave = true,
    .grow_fond = false,
    .stand_in = 1,
    .poison_ends_silently = true,
    .ratings_end_early = true,
};

// The tables hold a span on this array, so it has to live as long as they do.
constexpr int BALLS[] = {5, 4, 2, 1, 157, 159, 160, 161, 164, 165, 166};

// The two tables built here differ in nothing but the DVs of gifts sent to a box.
constexpr CreatureHabits second_generation(int sent_off_gift_dvs) {
    return {
        .balls = BALLS,
        .nickname_question = "Give a nickname to\n%s?",
        .nickname_title = "%s'S\nNICKNAME?",
        .sent_off_gift_dvs = sent_off_gift_dvs,
        .evolves_for_people = [](const GameData& /*data*/, int /*species*/) { return false; },
        .last_fighter_can_leave = false,
        .grow_fond = true,
        .stand_in = 155,
        .poison_ends_silently = false,
        .ratings_end_early = false,
    };
}
constexpr CreatureHabits SECOND_GENERATION = second_generation(0xE379);
constexpr CreatureHabits QUENLOE = second_generation(0x3378);

} // namespace

// The reference is to a constant of static lifetime, so callers may keep it.
const CreatureHabits& CreatureHabits::of(const GameData& data) {
    return data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION
           : data.is_quenloe_profile()            ? QUENLOE
                                                  : SECOND_GENERATION;
}

} // namespace tavrel
