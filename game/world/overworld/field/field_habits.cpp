/*
 * Holds one constant table of field rules for each kind of game and picks the table that fits the
 * loaded data. Code elsewhere reads the flags and calls the function pointers, as fishing does for
 * its group, and need not ask for the generation itself. The small functions above the tables fill
 * those pointers.
 */
#include "game/world/overworld/field/field_habits.h"

#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/records/gen2_world_sprite.h"
#include "game/data/world/encounter_data.h"
#include "game/gen1/layout/field_rules.h"
#include "game/gen1/layout/script/memory.h"
#include "game/gen2/layout/creatures/creatures.h"
#include "game/rom/rom_registry.h"
#include "game/world/overworld/overworld.h"
#include "game/world/rules/encounters/encounter_request.h"
#include "game/world/rules/field/field_moves.h"
#include "game/world/state/engine_flags.h"

#pragma GCC diagnostic error "-Wmissing-field-initializers" // no habit is left out

namespace tavrel {

namespace {

// A move without a badge must leave before the offset is added, or -1 would become the number just
// below DURNHOLT_BADGE_FIRST. A badge of 2 becomes DURNHOLT_BADGE_FIRST + 2.
int first_region_badge(int move) {
    constexpr int NONE = -1;
    const int badge = Gen1Layout::value_for(Gen1Layout::FIELD_MOVE_BADGES, move, NONE);
    return badge == NONE ? NONE : DURNHOLT_BADGE_FIRST + badge;
}

// The old and the good rod reach the same group on every map; for other rods the map number
// decides.
int group_of_rod(const Overworld& world, EncounterMethod rod) {
    return rod == EncounterMethod::OLD_ROD ? EncounterData::GEN1_OLD_ROD_GROUP
           : rod == EncounterMethod::GOOD_ROD
               ? EncounterData::GEN1_GOOD_ROD_GROUP
               : world.data.encounters().gen1_fishing_group_of(world.map->number);
}

// The rod makes no difference here, but the parameter stays because both functions must fit the
// fishing_group pointer.
int group_of_map(const Overworld& world, EncounterMethod /*rod*/) {
    return world.map->fish_group;
}

constexpr FieldHabits FIRST_GENERATION = {
    .badge_for_move = first_region_badge,
    .surf_sprite = Gen2WorldSprite::SPRITE_PUPNAP,
    .zumbrel_surf_sprite = Gen2WorldSprite::SPRITE_PUPNAP,
    .strength_flag = Gen1Layout::status_flag_1(Gen1Layout::STRENGTH_ACTIVE_BIT),
    .caves_fade = true,
    .flash_always_works = true,
    .ruins_have_chambers = false,
    .fishing_group = group_of_rod,
    .empty_water_is_told = true,
};

constexpr FieldHabits SECOND_GENERATION = {
    .badge_for_move = Gen2WorldFieldMove::badge_for_move,
    .surf_sprite = Gen2WorldSprite::SPRITE_SURF,
    .zumbrel_surf_sprite = Gen2WorldSprite::SPRITE_SURFING_ZUMBREL,
    .strength_flag = ENGINE_STRENGTH_ACTIVE,
    .caves_fade = false,
    .flash_always_works = false,
    .ruins_have_chambers = false,
    .fishing_group = group_of_map,
    .empty_water_is_told = false,
};

// Copied from SECOND_GENERATION, so a change to that table reaches this one too, except for the
// chambers.
constexpr FieldHabits QUENLOE = [] {
    FieldHabits habits = SECOND_GENERATION;
    habits.ruins_have_chambers = true;
    return habits;
}();

} // namespace

int FieldHabits::surf_sprite_with(int species) const {
    return species == Gen2Layout::SPECIES_ZUMBREL ? zumbrel_surf_sprite : surf_sprite;
}

// The generation is asked first, so the profile counts only for data that is not of the first.
const FieldHabits& FieldHabits::of(const GameData& data) {
    return data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION
           : data.is_quenloe_profile()            ? QUENLOE
                                                  : SECOND_GENERATION;
}

} // namespace tavrel
