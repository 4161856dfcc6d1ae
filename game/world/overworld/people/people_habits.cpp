#include "game/world/overworld/people/people_habits.h"

#include "game/data/game_data.h"
#include "game/gen1/layout/field/events.h"
#include "game/rom/rom_registry.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/people/object_passes.h"

#pragma GCC diagnostic error "-Wmissing-field-initializers" // no habit is left out

namespace tavrel {

namespace {

/// Counts from 8 on both axes and lets an object go up to where it reaches 0, but sideways and down
/// only from 5 on. In the last column and row of the screen it goes nowhere but back.
bool strays_up_and_left(const Overworld& world, const Gen2WorldObject& object, Cell direction) {
    constexpr int ORIGIN = Gen1Layout::OBJECT_WALK_ORIGIN, FLOOR = Gen1Layout::OBJECT_WALK_FLOOR;
    const Cell place = object.cell - world.player.cell;
    if ((place.y == SCREEN_LAST.y && direction != UP) ||
        (place.x == SCREEN_LAST.x && direction != LEFT)) {
        return false;
    }
    const Cell walked = object.cell - object.event.cell + Cell{ORIGIN, ORIGIN};
    return direction == UP ? walked.y > 0
                           : walked.y + direction.y >= FLOOR && (direction != LEFT || walked.x > 0);
}

bool strays_within_radius(const Overworld& /*world*/, const Gen2WorldObject& object,
                          Cell direction) {
    return object.can_leave_to(object.cell + direction);
}

constexpr PeopleHabits FIRST_GENERATION = {
    .sleep_off_screen = true,
    .decide_with_steps = true,
    .look_back = true,
    .hold_cells_they_leave = false,
    .heed_flags_at_once = true,
    .may_stray = strays_up_and_left,
};

constexpr PeopleHabits SECOND_GENERATION = {
    .sleep_off_screen = false,
    .decide_with_steps = false,
    .look_back = false,
    .hold_cells_they_leave = true,
    .heed_flags_at_once = false,
    .may_stray = strays_within_radius,
};

} // namespace

const PeopleHabits& PeopleHabits::of(const GameData& data) {
    return data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION : SECOND_GENERATION;
}

} // namespace tavrel
