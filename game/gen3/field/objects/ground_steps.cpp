/*
 * Turns a moment in an object's movement into effects on the ground. A run first refreshes the
 * object's height and the behaviours of its current and previous cells, then works through grass,
 * reflection, water, tracks, sand, landing and bubbles by those numbers, and ends with a request
 * that names the moment. Flags kept in the object remember what it already stands in, so that a
 * lasting effect begins on entry and not on each step. Whatever would be shown for the isle
 * creature is first put to is_seen.
 */
#include "game/gen3/field/objects/ground_steps.h"

#include <algorithm>

#include "game/gen3/field/objects/collisions.h"
#include "game/gen3/field/objects/ground.h"
#include "game/gen3/field/places.h"
#include "game/gen3/world/behaviors.h"
#include "game/gen3/world/effects.h"

namespace tavrel {

namespace {

// As a counter value this turns the traces off. Counting up does not run into it, because
// count_step_on_isle wraps 65534 to 0.
constexpr int ISLE_COUNTER_OFF = 65535;

/// The sequence of a tire track, by the way that the bike came (rows) and the way that it goes.
constexpr int TIRE_TRACKS[4][4] = {{1, 2, 7, 8}, {1, 2, 6, 5}, {5, 8, 3, 4}, {6, 7, 3, 4}};

constexpr Gen3Request::Kind request_of(Gen3GroundSteps::Moment moment) {
    using Moment = Gen3GroundSteps::Moment;
    return moment == Moment::SPAWN        ? Gen3Request::Kind::GROUND_AT_SPAWN
           : moment == Moment::STEP_BEGIN ? Gen3Request::Kind::GROUND_AT_STEP_BEGIN
                                          : Gen3Request::Kind::GROUND_AT_STEP_END;
}

} // namespace

/// The creature of the isle hides its traces most of the time.
bool Gen3GroundSteps::is_seen(const Gen3Object& object) const {
    if (!stage_.is_isle_creature(object)) {
        return true;
    }
    // Traces show on multiples of 4, while the creature itself shows on multiples of 8, so at step
    // 12 it leaves a trace without being visible.
    const int steps = stage_.events->var_get(Gen3EventData::VAR_ISLE_STEP_COUNTER);
    return steps != ISLE_COUNTER_OFF && steps % 4 == 0;
}

void Gen3GroundSteps::start(const Gen3Object& object, int effect, bool follow) {
    if (is_seen(object)) {
        effects_.start(object, effect, -1, follow, requests_);
    }
}

// A fixed priority keeps the object's own layer and subsprite table from following the elevation.
// The behaviours below are read in either case, since run and its helpers rely on them.
void Gen3GroundSteps::take_height(Gen3Object& object, bool covering) {
    if (!object.fixed_priority) {
        Gen3Collisions::update_elevation(stage_, object);
        const int elevation = object.previous_elevation;
        object.subsprite_table = Gen3ObjectSprites::ELEVATION_SUBSPRITE_TABLE[elevation];
        object.priority = Gen3ObjectSprites::ELEVATION_PRIORITY[elevation];
    }
    object.current_behavior = stage_.behavior_at(object.current);
    object.previous_behavior = stage_.behavior_at(object.previous);
    // Long grass must lie under both cells, and this comes after the elevation tables because it
    // replaces the one chosen there.
    if (covering && is_tolquay(stage_.group) &&
        object.current_behavior == Gen3Behavior::TOLQUAY_LONG_GRASS &&
        object.previous_behavior == Gen3Behavior::TOLQUAY_LONG_GRASS) {
        const bool high = Gen3ObjectSprites::ELEVATION_PRIORITY[object.previous_elevation] == 1;
        object.subsprite_table =
            high ? Gen3ObjectSprites::LONG_GRASS_TABLE_HIGH : Gen3ObjectSprites::LONG_GRASS_TABLE;
    }
}

/// Kinds of flowing water; 0 for none.
int Gen3GroundSteps::flow(int behavior) const {
    if (behavior == 23) {
        return 1;
    }
    if (!is_tolquay(stage_.group)) {
        return 0;
    }
    // Callers compare kinds, not behaviours: going from 27 to 28 stays within kind 1, but going
    // from 23 to 116 changes from kind 1 to kind 2.
    return behavior == 27 || behavior == 28 ? 1 : behavior >= 116 && behavior <= 119 ? 2 : 0;
}

void Gen3GroundSteps::run(Gen3Object& object, Moment moment, Feet feet) {
    const bool tolquay = is_tolquay(stage_.group);
    take_height(object, feet.covering);
    const int now = object.current_behavior, before = object.previous_behavior;
    // Requires the same behaviour in both cells, so an object that is still half outside does not
    // count as standing in it.
    const auto stands_in = [&](int behavior) {
        return feet.covering && now == behavior && before == behavior;
    };
    // An effect that stays with the object begins when it gets in.
    const auto enter = [&](bool& inside, bool is_inside, int effect) {
        // The flag follows the ground even when is_seen suppresses the effect, so it says where
        // the object stands and not whether an effect is running.
        if (is_inside && !inside) {
            start(object, effect, true);
        }
        inside = is_inside;
    };

    const int grass = effects_.grass_effect(now);
    // An object in the air does not stir tall grass by passing over it, but other kinds of grass
    // rustle all the same.
    const bool rustles = feet.covering || grass != Gen3Effect::TALL_GRASS;
    if (grass >= 0 && moment != Moment::STEP_END && rustles && is_seen(object)) {
        // Grass under an object that has just appeared starts settled; at the beginning of a step
        // it starts rustling.
        effects_.start_grass(object, grass, moment == Moment::SPAWN, requests_);
    }
    if (moment != Moment::STEP_END) {
        using Reflection = Gen3Ground::Reflection;
        const Reflection reflection = Gen3Ground::nearby_reflection_type(stage_, object);
        if (reflection != Reflection::NONE && !object.has_reflection && is_seen(object)) {
            sprites_.start_reflection(object, reflection == Reflection::STILL);
        }
        object.has_reflection = reflection != Reflection::NONE;
    }
    // Both cells must have the same kind of flow. A change of kind clears the flag for that run,
    // so the effect can begin anew on the next one.
    enter(object.in_flowing_water, feet.covering && flow(now) != 0 && flow(now) == flow(before),
          Gen3Effect::FLOWING_WATER);
    if (moment == Moment::STEP_BEGIN) {
        leave_tracks(object);
    }
    if (moment == Moment::STEP_END && (now == 16 || now == 22 || (tolquay && now == 20))) {
        start(object, Gen3Effect::RIPPLE, false);
    }
    // A landing is left out because land makes its own splash in a puddle.
    if (moment != Moment::SPAWN && !feet.landing && now == Gen3Behavior::PUDDLE &&
        before == Gen3Behavior::PUDDLE) {
        start(object, Gen3Effect::PUDDLE_SPLASH, true);
    }
    enter(object.in_sand_pile, tolquay && stands_in(Gen3Behavior::TOLQUAY_DEEP_SAND),
          Gen3Effect::SAND_PILE);
    if (feet.landing) {
        land(object);
    }
    const bool in_short_grass = tolquay && stands_in(Gen3Behavior::TOLQUAY_SHORT_GRASS);
    if (in_short_grass && !object.in_short_grass && is_seen(object)) {
        effects_.start_grass(object, Gen3Effect::SHORT_GRASS, false, requests_);
    }
    // Written after the test above, which needs the value from the previous run to notice the
    // entry.
    object.in_short_grass = in_short_grass;
    enter(object.in_hot_springs, stands_in(Gen3Behavior::HOT_SPRING), Gen3Effect::HOT_SPRING);
    if (moment == Moment::STEP_END && (now == 34 || (tolquay && now == 42))) {
        start(object, Gen3Effect::BUBBLES, false);
    }
    requests_.push_back(Gen3Request::of_object(request_of(moment), stage_.slot_of(object)));
}

void Gen3GroundSteps::leave_tracks(const Gen3Object& object) {
    const bool tolquay = is_tolquay(stage_.group);
    // Tracks are left in the cell that the object is leaving, hence the previous behaviour.
    const int behavior = object.previous_behavior;
    const bool deep = tolquay && behavior == Gen3Behavior::TOLQUAY_DEEP_SAND;
    const Gen3Tracks tracks = stage_.graphics_of(object).tracks;
    if ((!deep && behavior != Gen3Behavior::SAND && behavior != (tolquay ? 37 : 43)) ||
        tracks == Gen3Tracks::NONE || !is_seen(object)) {
        return;
    }
    if (tracks == Gen3Tracks::FOOT) {
        const int effect = deep ? Gen3Effect::DEEP_FOOTPRINTS : Gen3Effect::FOOTPRINTS;
        if (const auto print = effects_.start(object, effect, -1, false, requests_)) {
            print->anim.start(object.facing);
        }
    } else if (object.current != object.previous) {
        const auto print = effects_.start(object, Gen3Effect::TIRE_TRACKS, -1, false, requests_);
        const Gen3Direction from = object.previous_movement_direction, to = object.facing;
        // The track is already started here. Without a sprite or with a direction that is not
        // straight, no sequence is picked; otherwise the old way gives the row and the new one the
        // column, so SOUTH to SOUTH is sequence 1.
        if (print && is_straight(from) && is_straight(to)) {
            print->anim.start(TIRE_TRACKS[from - SOUTH][to - SOUTH]);
        }
    }
}

bool Gen3GroundSteps::has_grass_here(const Gen3Object& object) const {
    // The map is compared as well as the number, because equal local ids can occur on different
    // maps.
    return std::ranges::any_of(stage_.effects, [&](const auto& sprite) {
        return sprite->request.effect == Gen3Effect::TALL_GRASS &&
               sprite->request.local_id == object.local_id && sprite->request.map == object.map &&
               sprite->cell == object.current;
    });
}

void Gen3GroundSteps::land(const Gen3Object& object) {
    const int behavior = object.current_behavior;
    const int grass = effects_.grass_effect(behavior);
    // Ground without grass is tried in order: puddle, surfable water, flow of kind 1, and dust for
    // what remains.
    if (grass < 0) {
        start(object,
              behavior == Gen3Behavior::PUDDLE ? Gen3Effect::SMALL_SPLASH
              : stage_.data.surfable(behavior) ? Gen3Effect::BIG_SPLASH
              : flow(behavior) == 1            ? Gen3Effect::SMALL_SPLASH
                                               : Gen3Effect::DUST,
              false);
    } else if (is_seen(object)) {
        const bool tall = grass == Gen3Effect::TALL_GRASS;
        effects_.start_grass(
            object, tall ? Gen3Effect::JUMP_INTO_TALL_GRASS : Gen3Effect::JUMP_INTO_LONG_GRASS,
            false, requests_);
        // At the end of a step run starts no tall grass, so a jump that ends in it gets its
        // standing grass here, already settled, unless this cell has some from the same object.
        if (tall && !has_grass_here(object)) {
            effects_.start_grass(object, grass, true, requests_);
        }
    }
}

} // namespace tavrel
