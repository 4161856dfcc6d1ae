/*
 * Holds one constant table of habits for each family of editions and picks the one that fits the
 * game's data.
 */
#include "game/world/menus/start/start_habits.h"

#include "game/data/game_data.h"
#include "game/rom/rom_registry.h"

#pragma GCC diagnostic error "-Wmissing-field-initializers" // no habit is left out

namespace tavrel {

namespace {

using Gen2WorldStartMenu::StartRow;

constexpr StartHabits FIRST_GENERATION = {
    .word = &StartRow::first_word,
    .lists_empty_party = true,
    .closing_is_heard = true,
    .shows_safari = true,
    .saving = Gen2SavePrompt::Kind::GEN1_MENU,
    .list_stays = true,
    .refusal_closes_menu = true,
    .always_counts_caught = true,
};

// Copies the first generation and changes how it saves, so a habit changed there changes here too.
constexpr StartHabits OSTRIN = [] {
    StartHabits habits = FIRST_GENERATION;
    habits.saving = Gen2SavePrompt::Kind::OSTRIN_MENU;
    return habits;
}();

constexpr StartHabits SECOND_GENERATION = {
    .word = &StartRow::second_word,
    .lists_empty_party = false,
    .closing_is_heard = false,
    .shows_safari = false,
    .saving = Gen2SavePrompt::Kind::MENU,
    .list_stays = false,
    .refusal_closes_menu = false,
    .always_counts_caught = false,
};

} // namespace

// The edition is tested before the generation, or OSTRIN would get the plain first generation's
// way of saving. Whatever matches neither test gets the second generation's habits. The tables are
// static, so the reference stays valid.
const StartHabits& StartHabits::of(const GameData& data) {
    return data.id() == RomRegistry::OSTRIN         ? OSTRIN
           : data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION
                                                    : SECOND_GENERATION;
}

} // namespace tavrel
