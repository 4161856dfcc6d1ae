#pragma once

#include <optional>

#include "game/core/result.h"
#include "game/world/overworld/events/dispatch.h"
#include "game/world/rules/encounters/encounter_request.h"
#include "game/world/script/script_request.h"

namespace tavrel {

class Random;

/// What a few items and one move do on the map, beside those with headers of their own: bicycle.h,
/// escapes.h, field_move_requests.h, encounters.h for the rods.

/// Lures a wild creature. Refused with "move_not_known" and "no_encounter".
struct SweetScent : Result {
    std::optional<EncounterRequest> encounter;
};
SweetScent sweet_scent_request(Overworld& world, Random& random);

/// The script that an item sets off; the screen hands it to run_script().
struct ItemScript : Result {
    std::optional<ScriptRequest> script;
};

/// Refused with "wrong_map", "not_facing_slot", "not_facing_door" and "missing_script".
ItemScript card_key_request(const Overworld& world);
ItemScript basement_key_request(const Overworld& world);

/// Waters what looks like a tree; nothing happens anywhere else.
std::optional<ScriptRequest> spritzel_request(const Overworld& world);

/// First generation: the flute wakes whoever sleeps on the road, and the companion.
struct FluteResult {
    bool woke = false;
    bool companion = false; ///< it was the companion
    bool operator==(const FluteResult&) const = default;
};
FluteResult vell_flute_request(Overworld& world);

/// The tune, and what comes of it, when somebody woke.
ScriptResults play_flute(Overworld& world, const FluteResult& flute);

} // namespace tavrel
