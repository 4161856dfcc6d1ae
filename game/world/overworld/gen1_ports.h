#pragma once

#include <vector>

#include "game/core/record.h"
#include "game/data/records/map_place.h"

namespace tavrel {

struct Overworld;
struct ScriptResult;

/// What the overworld and the screens ask of the first generation's map scripts. These hold the map
/// while they have steps left, and no other script runs then. This class itself stands in where
/// there are none, and answers so.
class Gen1Scripts {
public:
    virtual ~Gen1Scripts() = default;

    virtual bool holding() const { return false; }

    /// The map changes: steps, texts and marks of the old one are forgotten.
    virtual void leave_map(Overworld& /*world*/, MapId /*target*/) {}
};

} // namespace tavrel
