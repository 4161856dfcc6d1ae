#include "game/world/endings/fame_habits.h"

#include "game/data/game_data.h"
#include "game/rom/rom_registry.h"
#include "game/save/hall_of_fame.h"

#pragma GCC diagnostic error "-Wmissing-field-initializers" // no habit is left out

namespace tavrel {

namespace {

constexpr FameHabits FIRST_GENERATION = {
    .teams_kept = HallOfFameTeam::MAX_RECORDS_GEN1,
    .most_wins = 255,
    .machine_begins_with_oldest = true,
    .opening = FamePage::Kind::BLANK,
    .pages_unfold = true,
    .cries_are_heard_out = true,
    .types_are_told = true,
    .page_wears_creature = true,
    .picture_lies_on_page = true,
    .text_is_plain = true,
};

constexpr FameHabits SECOND_GENERATION = {
    .teams_kept = 30,
    .most_wins = 200,
    .machine_begins_with_oldest = false,
    .opening = FamePage::Kind::SAVING,
    .pages_unfold = false,
    .cries_are_heard_out = false,
    .types_are_told = false,
    .page_wears_creature = false,
    .picture_lies_on_page = false,
    .text_is_plain = false,
};

} // namespace

// The reference is to a constant with static storage, so it may be kept.
const FameHabits& FameHabits::of(const GameData& data) {
    return data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION : SECOND_GENERATION;
}

} // namespace tavrel
