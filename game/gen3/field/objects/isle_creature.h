#pragma once

#include "game/gen3/field/objects/object_stage.h"

namespace tavrel {

/// Where the creature of Vudavaz Erezez runs as the player takes a step; NOWHERE if it keeps still.
/// It shows itself only now and then.
Gen3Direction flight_of_isle_creature(Gen3ObjectStage& stage, const Gen3Object& player);

/// Once for each step of the player: the creature goes by their number.
void count_step_on_isle(Gen3ObjectStage& stage);

} // namespace tavrel
