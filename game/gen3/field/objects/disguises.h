#pragma once

#include "game/gen3/field/objects/object_stage.h"

/// Trainers who hide behind a tree or a rock of their own. The field shows the disguise; it is told
/// when one appears and when it has been thrown off.
namespace tavrel::Gen3Disguises {

/// Once a frame for an object that is there: puts the disguise up when it is due.
void set_up(Gen3Object& object, int slot, Gen3Requests& requests);

void start_reveal(Gen3Object& object);

/// Whether the trainer stands there without it.
bool update_reveal(Gen3Object& object);

/// Once a frame for every slot.
void step(Gen3Object& object, int slot, Gen3Requests& requests);

} // namespace tavrel::Gen3Disguises
