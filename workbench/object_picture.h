#pragma once

#include "game/core/picture.h"
#include "game/gen3/world/directions.h"

namespace tavrel {

class Gen3FieldData;

namespace workbench {

/// How an object of the third generation looks while it stands and faces a way; things face none.
/// Empty for a number without an object.
Picture object_picture(const Gen3FieldData& field, int number, Gen3Direction facing);

} // namespace workbench

} // namespace tavrel
