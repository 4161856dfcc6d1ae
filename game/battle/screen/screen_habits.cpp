/*
 * Keeps one constant table for each generation's way of showing a battle and picks between them by
 * the game data. Both tables live as long as the program, so the reference that of() returns can
 * be kept. A new field in ScreenHabits needs a value in both tables, placed in the order of
 * declaration, as designated initializers demand.
 */
#include "game/battle/screen/screen_habits.h"

#include "game/core/sound/gen1_sfx.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/data/game_data.h"
#include "game/gen1/layout/cable_club.h"
#include "game/rom/rom_registry.h"

#pragma GCC diagnostic error "-Wmissing-field-initializers" // no habit is left out

namespace tavrel {

namespace {

// start_rows is indexed by the row used in battle: 0 and 3 lead to the same row of the world's
// menu, while 1 leads to 2 and 2 leads to 1.
constexpr ScreenHabits FIRST_GENERATION = {
    .large_back = true,
    .doll_sprite = 5,
    .doll_at = {{Point{3, 4}, Point{2, 4}}},
    .mini_at = {{Point{3, 4}, Point{3, 4}}},
    .players_look_alike = true,
    .link_opponents_are_players = true,
    .ball_corner = {{115, 115}},
    .ball_edge = {{119, 116}},
    .own_panel_comes_first = true,
    .experience_has_a_bar = false,

    .colors_lie_in_regions = true,

    .caught_sound = Gen1Sfx::SFX_CAUGHT_MON,
    .new_page_sound = Gen1Sfx::SFX_DEX_PAGE_ADDED,
    .catching_has_music = false,
    .victories_have_own_banks = true,
    .own_battler_cries_fainting = true,
    .trainers_battlers_thud = true,
    .running_is_heard_out = false,

    .lessons_have_their_speed = false,
    .several_people_teach = true,
    .link_text_frames = Gen1Layout::LINK_BATTLE_TEXT_FRAMES,
    .trainers_go_by_name = true,
    .thief_frames = 3,
    .defeat_is_told_here = true,
    .start_rows = {0, 2, 1, 3},

    .refused_moves_click = true,
    .moves_can_be_sorted = false,
    .cartridge_has_refusals = true,
    .descriptions_stand_at_once = false,
    .items_are_told_in_the_pack = false,
};

// The empty start_rows is four zeros, so each row of the battle's menu leads to row 0 of the
// world's. The zero in link_text_frames turns the timer off rather than making it instant.
constexpr ScreenHabits SECOND_GENERATION = {
    .large_back = false,
    .doll_sprite = 76,
    .doll_at = {{Point{2, 4}, Point{2, 5}}},
    .mini_at = {{Point{3, 4}, Point{3, 5}}},
    .players_look_alike = false,
    .link_opponents_are_players = false,
    .ball_corner = {{115, 109}},
    .ball_edge = {{92, 116}},
    .own_panel_comes_first = false,
    .experience_has_a_bar = true,

    .colors_lie_in_regions = false,

    .caught_sound = Gen2Sfx::SFX_CAUGHT_MON,
    .new_page_sound = Gen2Sfx::SFX_SLOT_MACHINE_START,
    .catching_has_music = true,
    .victories_have_own_banks = false,
    .own_battler_cries_fainting = false,
    .trainers_battlers_thud = false,
    .running_is_heard_out = true,

    .lessons_have_their_speed = true,
    .several_people_teach = false,
    .link_text_frames = 0,
    .trainers_go_by_name = false,
    .thief_frames = 0,
    .defeat_is_told_here = false,
    .start_rows = {},

    .refused_moves_click = false,
    .moves_can_be_sorted = true,
    .cartridge_has_refusals = false,
    .descriptions_stand_at_once = true,
    .items_are_told_in_the_pack = true,
};

} // namespace

// Whatever is not the first generation gets the second table.
const ScreenHabits& ScreenHabits::of(const GameData& data) {
    return data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION : SECOND_GENERATION;
}

} // namespace tavrel
