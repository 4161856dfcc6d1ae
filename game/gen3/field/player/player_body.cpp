/*
 * Answers questions about the ground around the player, gives its object movements, and chooses
 * graphics, sounds and the helper's banner by edition. Movements for the player go through act(),
 * which leaves a busy object alone, so callers may ask again without breaking a movement that is
 * under way.
 */
#include "game/gen3/field/player/player_body.h"

#include "game/core/numbers.h"
#include "game/gen3/field/places.h"
#include "game/gen3/world/behaviors.h"
#include "game/gen3/world/effects.h"

namespace tavrel {

namespace {

constexpr int NONE = -1;

/// The player's graphics by state, for both genders.
constexpr int TOLQUAY_GRAPHICS[][2] = {{0, 89}, {1, 90},    {63, 91},   {2, 92},     {111, 112},
                                       {3, 93}, {137, 138}, {191, 192}, {NONE, NONE}};
// Rows follow the order of Gen3PlayerState and columns the gender, so the empty pairs must stay:
// FAST_BIKE is row 1 and gives 1 or 8.
constexpr int HAWE_GRAPHICS[][2] = {{0, 7},  {1, 8},  {NONE, NONE}, {2, 9}, {NONE, NONE},
                                    {3, 10}, {4, 11}, {NONE, NONE}, {5, 12}};

// Ground in Tolquay on which nobody runs or rides.
constexpr int TOLQUAY_NO_RUNNING[] = {Gen3Behavior::NO_RUNNING,
                                      Gen3Behavior::TOLQUAY_LONG_GRASS,
                                      Gen3Behavior::HOT_SPRING,
                                      116,
                                      117,
                                      118,
                                      119};
constexpr int ULVENNA_BRIDGE = 120; ///< nor there, on its lower way

} // namespace

bool Gen3PlayerBody::refuses_running(int behavior) const {
    if (group == Gen3Group::HAWE) {
        return behavior == Gen3Behavior::NO_RUNNING;
    }
    // An even elevation means the lower way: at 4 the bridge refuses running, at 3 it does not.
    return is_one_of(behavior, TOLQUAY_NO_RUNNING) ||
           (behavior == ULVENNA_BRIDGE && object().previous_elevation % 2 == 0);
}

// Both directions mean the same edge, that between a stair cell and its northern neighbour: going
// north the player stands on the stairs, going south they lie ahead.
bool Gen3PlayerBody::on_rock_stairs(Gen3Direction direction) const {
    return group == Gen3Group::HAWE && (direction == NORTH || direction == SOUTH) &&
           (direction == NORTH ? behavior_here() : behavior_ahead(direction)) ==
               Gen3Behavior::HAWE_ROCK_STAIRS;
}

bool Gen3PlayerBody::bumps_into_isle_creature(Gen3Direction direction) const {
    if (group != Gen3Group::THESSOL) {
        return false;
    }
    const Gen3Object* const creature =
        objects.by_identity(Gen3Places::ISLE_CREATURE, Gen3Places::ISLE);
    // The two cells differ while the creature is between them; the one it is leaving is compared
    // with the cell ahead. No creature found means no.
    return creature && creature->current != creature->previous &&
           creature->previous == ahead(direction);
}

void Gen3PlayerBody::act(Gen3Action action, Gen3Direction direction, int copied) {
    if (!Gen3ObjectEvents::is_overridden(object())) {
        // Set together with the movement, so that while the player is busy the value still fits
        // the movement that is running.
        object().player_copyable_movement = copied;
        objects.hold(object(), gen3_action(group, action, direction));
    }
}

void Gen3PlayerBody::jump_ledge(Gen3Direction direction, Gen3Requests& requests) {
    requests.push_back(Gen3Request::sound("ledge"));
    act(Gen3Action::JUMP_FAR, direction, Gen3Copied::JUMP_FAR);
}

// Pushing towards a warp from its own cell, or north against a door, is the way out and stays
// silent; any other direction there sounds like a wall.
void Gen3PlayerBody::sound_bump(Gen3Direction direction, Gen3Requests& requests) const {
    const int here = object().current_behavior;
    if (Gen3Behavior::arrow_warp(here, group) != direction &&
        Gen3Behavior::stair_warp(here, group) != direction &&
        (direction != NORTH || behavior_ahead(NORTH) != Gen3Behavior::WARP_DOOR)) {
        requests.push_back(Gen3Request::sound("wall_hit"));
    }
}

int Gen3PlayerBody::graphics(Gen3Group group, Gen3PlayerState state, int gender) {
    const auto& table = group == Gen3Group::HAWE ? HAWE_GRAPHICS : TOLQUAY_GRAPHICS;
    // Neither index is checked: the gender must be 0 or 1.
    return table[static_cast<int>(state)][gender];
}

void Gen3PlayerBody::bob(Gen3Bob how) const {
    if (object().field_effect_sprite) {
        object().field_effect_sprite->bob = how;
    }
}

void Gen3PlayerBody::show_helper(const Gen3Helper& helper, bool no_ducking,
                                 Gen3Requests& requests) const {
    Gen3FieldRunners::start(objects.runners.banner,
                            {.effect = Gen3Effect::SHOW_CREATURE,
                             .player = slot,
                             .helper = helper,
                             .outdoors = Gen3Places::is_outdoors(objects.camera().map().type),
                             .no_ducking = no_ducking},
                            requests);
}

bool Gen3PlayerBody::is_helper_shown() const {
    return objects.field_effect_active(Gen3Effect::SHOW_CREATURE);
}

} // namespace tavrel
