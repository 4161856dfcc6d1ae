#pragma once

#include "game/gen3/field/objects/object_stage.h"

/// What the ground shows of who stands above it.
namespace tavrel::Gen3Ground {

enum class Reflection { NONE, STILL, WATER };

Reflection reflection_type(int behavior, Gen3Group group);

/// In the cells below an object, where its reflection would lie: the first that reflects decides.
Reflection nearby_reflection_type(const Gen3ObjectStage& stage, const Gen3Object& object);

} // namespace tavrel::Gen3Ground
