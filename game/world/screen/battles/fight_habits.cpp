/*
 * Two constant tables hold what differs between the generations around a battle, as flags, numbers
 * and function pointers. FightHabits::of picks one by the generation of the loaded game data, so
 * callers ask the table and not the generation. The functions behind map_gives_way read the
 * pending wish and the last foe's level from stage.fight and hold them against the player's
 * leading level. The first generation's function also writes there: it keeps the level that a
 * later battle without one is measured by.
 */
#include "game/world/screen/battles/fight_habits.h"

#include <algorithm>

#include "game/data/game_data.h"
#include "game/data/graphics/battle_anim_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/records/map_environment.h"
#include "game/data/screens/screen_palette_data.h"
#include "game/gen1/layout/field/map_rules.h"
#include "game/gen1/layout/field_rules.h"
#include "game/rom/rom_registry.h"
#include "game/save/save_data.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/rules/arrival_texts.h"
#include "game/world/screen/world_stage.h"
#include "game/world/state/world_state.h"

#pragma GCC diagnostic error "-Wmissing-field-initializers" // no habit is left out

namespace tavrel {
namespace {

/// Of the first member who can fight, else of the first.
int lead_level(const WorldStage& stage) {
    // Without a save or with an empty party the level is 1, and front() below can count on a
    // member.
    if (!stage.save() || stage.save()->party.empty()) {
        return 1;
    }
    const auto& party = stage.save()->party;
    const auto fit = std::ranges::find_if(party, [](const auto& mon) { return mon.hp > 0; });
    return fit == party.end() ? party.front().level : fit->level;
}

/// The level from which on a foe is stronger than the player's own.
int scaring_level(const WorldStage& stage) {
    return lead_level(stage) + Gen2BattleTransition::STRONGER_MARGIN;
}

/// A trainer is as strong as the last wild creature was.
Gen2BattleTransition first_transition(WorldStage& stage) {
    const BattleWish& wish = stage.fight.order.wish;
    int& level = stage.fight.last_wild_level;
    // This is a reference into the stage, so the level outlasts the battle. A wish with level 12
    // stores 12; a following wish with level 0 leaves it, and 12 is compared again.
    level = wish.level > 0 ? wish.level : level;
    // An equal level is enough here, while the second generation asks for one more: with a scaring
    // level of 15, a foe of 15 is stronger here and one of 16 there.
    return Gen2BattleTransition::first_generation(
        {.trainer = wish.against_trainer(),
         .stronger = scaring_level(stage) <= level,
         .cave = Gen1Layout::is_dungeon_map(stage.world.map->number)});
}

/// A foe is as strong as the last one was.
Gen2BattleTransition second_transition(WorldStage& stage) {
    using namespace MapEnvironment;
    constexpr int DARK = 3; // of the map's times of day
    const int environment = stage.world.map->environment;
    const bool dark = map_time_of_day(stage.world) == DARK;
    // Only a view; its bytes are copied below, so the transition owns its tile.
    const ByteView tile = stage.data.pictures().tile_indices("battle_transition");
    return {{.trainer = stage.fight.order.wish.against_trainer(),
             .stronger = scaring_level(stage) < stage.fight.last_enemy_level,
             .cave = environment == CAVE || environment == ENVIRONMENT_5 || environment == DUNGEON,
             .darkness = dark},
            {.tile = Bytes(tile.begin(), tile.end()),
             .palette = stage.data.palettes().battle_transition_palette(dark)},
            stage.encounter_random,
            Wave(stage.data.animations().battle_anim_sine())};
}

std::string sent_to_somebody(const WorldStage& stage, std::string_view nickname) {
    // Reached only through the first table, whose owner event is a real flag number and not -1.
    const int owner = FightHabits::of(stage.data).storage_owner_event;
    return gen1_transferred_text(stage.data, nickname,
                                 stage.world.state->is_event_flag_active(owner));
}

// The initialisers must follow the order of the fields in the struct. A new field needs a line at
// the same place in both tables, or the build stops.
constexpr FightHabits FIRST_GENERATION = {
    .map_gives_way = first_transition,
    .lessons_begin_at_once = false,
    .tower_has_ghosts = true,
    .reserves_have_own_battles = true,
    .partner_class = Gen1Layout::LINK_TRAINER_CLASS,
    .partners_have_last_words = true,
    .helpless_lose = false,
    .battles_bring_quiet = true,
    .menus_begin_anew = false,
    .partners_are_remembered = false,
    .storage_owner_event = Gen1Layout::EVENT_MET_TOBRIX,
    .sent_to_storage = sent_to_somebody,
    .fainted_lead_repels = true,
};

constexpr FightHabits SECOND_GENERATION = {
    .map_gives_way = second_transition,
    .lessons_begin_at_once = true,
    .tower_has_ghosts = false,
    .reserves_have_own_battles = false,
    .partner_class = 0,
    .partners_have_last_words = false,
    .helpless_lose = true,
    .battles_bring_quiet = false,
    .menus_begin_anew = true,
    .partners_are_remembered = true,
    .storage_owner_event = -1,
    .sent_to_storage =
        [](const WorldStage& stage, std::string_view nickname) {
            return sent_to_box_text(stage.data, nickname);
        },
    .fainted_lead_repels = false,
};

} // namespace

const FightHabits& FightHabits::of(const GameData& data) {
    // Whatever is not the first generation gets the second table. Both are constants that last as
    // long as the program, so the reference may be kept.
    return data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION : SECOND_GENERATION;
}

} // namespace tavrel
