/*
 * Builds an overworld whose required helpers exist from the start, and supplies the Gen1Scripts
 * answers that do nothing. The habit tables are chosen once from the game data and held by
 * reference, as is the data itself, which must therefore outlive the world.
 */
#include "game/world/overworld/overworld.h"

#include "game/core/mod_hooks.h"
#include "game/core/random.h"
#include "game/data/game_data.h"
#include "game/world/overworld/encounters/encounter_habits.h"
#include "game/world/overworld/events/event_habits.h"
#include "game/world/overworld/field/field_habits.h"
#include "game/world/overworld/gen1_ports.h"
#include "game/world/overworld/ground/ground_habits.h"
#include "game/world/overworld/maps/travel_habits.h"
#include "game/world/overworld/people/gen1_companion.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/people/people_habits.h"
#include "game/world/overworld/player/walk_habits.h"
#include "game/world/phone/phone_ring.h"
#include "game/world/phone/radio_show.h"
#include "game/world/rules/encounters/fishing.h"
#include "game/world/script/script_runner.h"

namespace tavrel {

namespace {

// Shared by all worlds until a host sets its own, so that `mods` can be used without a test for
// null.
ModHooks no_mods;

} // namespace

// Map, tileset, state and rules stay null here; whoever opens the world must fill them in before
// the operations run.
Overworld::Overworld(const GameData& data)
    : data(data),
      mods(&no_mods),
      quenloe(data.is_quenloe_profile()),
      wild(EncounterHabits::of(data)),
      events(EventHabits::of(data)),
      field(FieldHabits::of(data)),
      ground(GroundHabits::of(data)),
      people(PeopleHabits::of(data)),
      travel(TravelHabits::of(data)),
      walking(WalkHabits::of(data)),
      player_object(std::make_unique<Gen2WorldObject>()),
      gen1_scripts(std::make_unique<Gen1Scripts>()) {
    encounters.fishing = std::make_unique<Gen2WorldFishing>();
}

// Defined here because the owned types are only declared in the header, and unique_ptr needs them
// complete to delete them.
Overworld::~Overworld() = default;

// This and the five below return empty results and leave the world as it is.
Gen1Scripts::Results Gen1Scripts::advance(Overworld&, int, const RuntimeAnswer*) {
    return {};
}
Gen1Scripts::Results Gen1Scripts::interact(Overworld&) {
    return {};
}
Gen1Scripts::Results Gen1Scripts::look_around(Overworld&) {
    return {};
}
Gen1Scripts::Results Gen1Scripts::run_hidden_event(Overworld&, const HiddenEvent&) {
    return {};
}
Gen1Scripts::Results Gen1Scripts::show_cut(Overworld&, bool) {
    return {};
}
Gen1Scripts::Results Gen1Scripts::play_flute(Overworld&, bool) {
    return {};
}

} // namespace tavrel
