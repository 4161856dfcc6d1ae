#pragma once

#include <optional>

#include "game/core/result.h"
#include "game/world/overworld/dispatch.h"
#include "game/world/overworld/field_move_state.h"

namespace tavrel {

class Random;
struct EncounterRequest;

/// Field moves in two steps: a request looks whether the move can be used here and keeps its plan,
/// completing it after its text carries the plan out.

/// A plan, or why there is none: "move_not_known", "badge_required", "nothing_to_cut" ...
struct FieldMoveRequest : Result {
    FieldMove move{};
    FieldMovePlan plan;
    Record to_record() const;
};

/// `species` is that of the member who uses the move.
FieldMoveRequest request_field_move(Overworld& world, FieldMove move, int species = 0);

/// Nothing if that move doesn't wait for its text.
const std::optional<FieldMovePlan>& pending_field_move(const Overworld& world, FieldMove move);

/// What a field move has done.
struct FieldMoveEffect : Result {
    FieldMove move{};
    FieldMovePlan plan;
    int steps = 0;       ///< waterfall: cells climbed
    int time_of_day = 0; ///< flash: of the map, now that it is lit
    Record to_record() const;
};

/// Every move but headbutt and rock smash, which bring something about.
FieldMoveEffect complete_field_move(Overworld& world, FieldMove move);

/// What falls out of the tree, or nothing.
struct HeadbuttEffect : Result {
    Cell cell;
    std::shared_ptr<EncounterRequest> encounter;
};
HeadbuttEffect complete_headbutt(Overworld& world, Random& random);

/// Runs the script of the rock that was asked for.
ScriptResults smash_rock_from_menu(Overworld& world);

/// Strength is on: boulders can be pushed.
bool strength_active(const Overworld& world);

/// The event if the player stands in the chamber of the ruins whose wall it opens, else -1.
int glyvane_wall_event(const Overworld& world, int event);

} // namespace tavrel
