#pragma once

#include "game/core/record.h"
#include "game/input/input_event.h"

namespace tavrel {

/// An event as mods see it; a key's code is its name.
Record to_record(const InputEvent& event);

} // namespace tavrel
