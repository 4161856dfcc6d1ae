#pragma once

#include "game/gen3/field/objects/collision.h"
#include "game/gen3/field/objects/object_stage.h"

/// What keeps objects from entering a cell.
namespace tavrel::Gen3Collisions {

Gen3Collision at(const Gen3ObjectStage& stage, const Gen3Object& object, Cell cell,
                 Gen3Direction direction);
int flags_at(const Gen3ObjectStage& stage, const Gen3Object& object, Cell cell,
             Gen3Direction direction);

/// Takes the elevation of the ground under the object; bridges and the like change nothing.
void update_elevation(const Gen3ObjectStage& stage, Gen3Object& object);

} // namespace tavrel::Gen3Collisions
