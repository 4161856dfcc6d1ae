/*
 * Takes a hidden trainer from disguised to revealed. The phase lives in the object's
 * direction_sequence_index, the progress of the fall in its disguise record. After the reveal has
 * been started, the step per frame counts the fall and sets ready, and the reveal is polled until
 * it reports true. Without that step ready stays unset and the poll goes on waiting.
 */
#include "game/gen3/field/objects/disguises.h"

#include "game/gen3/field/objects/movement_types.h"
#include "game/gen3/world/effects.h"

namespace tavrel {

namespace {

// How far it is, in the object's direction_sequence_index.
enum Phase { NOT_YET, HIDDEN, REVEALED };

// States of the disguise itself.
enum State { STANDS, STARTS_TO_FALL, FALLS, GONE };

constexpr int FALL_FRAMES = 28, MOST_FRAMES = 30;

Gen3Request request_of(const Gen3Object& object, int slot, Gen3Request::Kind kind) {
    Gen3Request request = Gen3Request::of_object(kind, slot);
    request.effect = object.disguise.effect;
    request.local_id = object.local_id;
    request.map = object.map;
    return request;
}

} // namespace

void Gen3Disguises::set_up(Gen3Object& object, int slot, Gen3Requests& requests) {
    const bool is_tree = object.movement_type == Gen3MovementTypes::TREE_DISGUISE;
    if (!is_tree && object.movement_type != Gen3MovementTypes::MOUNTAIN_DISGUISE) {
        return;
    }
    int& phase = object.direction_sequence_index;
    // A trainer who is still HIDDEN but whose disguise was taken down, as step() does for an
    // inactive object, gets a new one. A REVEALED one does not.
    if (phase == NOT_YET || (phase == HIDDEN && !object.disguise.spawned)) {
        phase = HIDDEN;
        object.disguise = {
            .spawned = true,
            .effect = is_tree ? Gen3Effect::TREE_DISGUISE : Gen3Effect::MOUNTAIN_DISGUISE};
        requests.push_back(request_of(object, slot, Gen3Request::Kind::FIELD_EFFECT));
    }
}

void Gen3Disguises::start_reveal(Gen3Object& object) {
    if (object.direction_sequence_index == HIDDEN) {
        // Moves STANDS on to STARTS_TO_FALL. Call it once for a reveal, since each further call
        // skips a state.
        ++object.disguise.state;
    }
}

bool Gen3Disguises::update_reveal(Gen3Object& object) {
    if (object.direction_sequence_index == HIDDEN) {
        if (!object.disguise.ready) {
            return false;
        }
        object.direction_sequence_index = REVEALED;
        object.disguise.state = GONE;
    }
    // Also true when there was nothing to throw off, so a caller does not wait in vain.
    return true;
}

void Gen3Disguises::step(Gen3Object& object, int slot, Gen3Requests& requests) {
    Gen3Object::Disguise& disguise = object.disguise;
    if (!disguise.spawned) {
        return;
    }
    if (disguise.state == STARTS_TO_FALL) {
        disguise.state = FALLS;
        disguise.frame = 0;
    }
    if (disguise.state == FALLS) {
        // The frame is compared before it is raised, so ready comes in the 30th step of the fall,
        // when it reads 29. The cap then holds it at 30.
        disguise.ready = disguise.ready || disguise.frame > FALL_FRAMES;
        disguise.frame = std::min(disguise.frame + 1, MOST_FRAMES);
    }
    if (disguise.state == GONE || !object.active) {
        requests.push_back(request_of(object, slot, Gen3Request::Kind::STOP_FIELD_EFFECT));
        // Clearing spawned makes the stop request go out once.
        disguise.spawned = false;
    }
}

} // namespace tavrel
