#pragma once

#include <cstdint>

#include "game/core/result.h"

namespace tavrel {

/// Whether changed fields have the form of a map's table of wild creatures; names the first that
/// has not ("invalid_encounter_patch"). `number` as Gen2ContentOverlay::encounter_number() gives
/// it.
Result check_encounter_patch(const Record& fields, std::int64_t number, int generation);

} // namespace tavrel
