/*
 * Holds three constant tables of how the party's menus behave, and of() picks the one for the game
 * data at hand. The tables live as long as the program, so a caller may keep the reference, as
 * PartyMenu does.
 */
#include "game/world/menus/party/party_menu_habits.h"

#include "game/core/sound/gen1_sfx.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/data/game_data.h"
#include "game/rom/rom_registry.h"

#pragma GCC diagnostic error "-Wmissing-field-initializers" // no habit is left out

namespace tavrel {

namespace {

constexpr PartyMenuHabits FIRST_GENERATION = {
    .pack_can_be_cancelled = false,
    .choice_is_heard_out = false,
    .prompt_stays = true,
    .icons_rest = true,
    .only_pack_sees_who_can = true,
    .stats_only_go_on = true,
    .level_sound = Gen1Sfx::SFX_LEVEL_UP,
    .evolving_sound = Gen1Sfx::SFX_HEAL_AILMENT,
    .refused_stone_sound = Gen1Sfx::SFX_HEAL_AILMENT,
    .raised_pp_is_heard = false,
    .new_level = "%s grew\nto level %d!",
    .raise_pp = "Raise PP of which\ntechnique?",
    .restore_pp = "Restore PP of\nwhich technique?",
    .givers_are_passed_over = true,
    .shared_health_frames = 50,
    .too_weak_to_give = {"field_move", "not_healthy_enough"},
    .cannot_take = {"item_use", "no_effect"},
};

// Copies the first table at compile time, so a change there carries over to here, except for the
// two fields set below.
constexpr PartyMenuHabits OSTRIN = [] {
    PartyMenuHabits habits = FIRST_GENERATION;
    habits.refused_stone_sound = 0;
    habits.raised_pp_is_heard = true;
    return habits;
}();

// Gives the last two lines as plain words through .ours, where the first table names a text by two
// keys.
constexpr PartyMenuHabits SECOND_GENERATION = {
    .pack_can_be_cancelled = true,
    .choice_is_heard_out = true,
    .prompt_stays = false,
    .icons_rest = false,
    .only_pack_sees_who_can = false,
    .stats_only_go_on = false,
    .level_sound = Gen2Sfx::SFX_DEX_FANFARE_50_79,
    .evolving_sound = 0,
    .refused_stone_sound = 0,
    .raised_pp_is_heard = true,
    .new_level = "%s grew to\nlevel %d!",
    .raise_pp = "Raise the PP of\nwhich move?",
    .restore_pp = "Restore the PP of\nwhich move?",
    .givers_are_passed_over = false,
    .shared_health_frames = 0,
    .too_weak_to_give = {.ours = "Not enough HP!"},
    .cannot_take = {.ours = "That can't be used\non this #MON."},
};

} // namespace

const PartyMenuHabits& PartyMenuHabits::of(const GameData& data) {
    // The id is asked before the generation; the other way round, OSTRIN would get the plain first
    // table if it counts as GEN1.
    return data.id() == RomRegistry::OSTRIN         ? OSTRIN
           : data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION
                                                    : SECOND_GENERATION;
}

} // namespace tavrel
