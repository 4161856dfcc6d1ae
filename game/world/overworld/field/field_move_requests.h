#pragma once

#include <optional>
#include <string_view>

#include "game/core/result.h"
#include "game/world/overworld/events/dispatch.h"
#include "game/world/overworld/field/field_move_state.h"
#include "game/world/rules/encounters/encounter_request.h"

namespace tavrel {

namespace refusals {
inline constexpr char BADGE_REQUIRED[] = "badge_required", NOTHING_TO_CUT[] = "nothing_to_cut",
                      ALREADY_SURFING[] = "already_surfing", CANNOT_SURF[] = "cannot_surf",
                      CYCLING_IS_FUN[] = "cycling_is_fun", CURRENT_TOO_FAST[] = "current_too_fast",
                      NO_PLACE_TO_GET_OFF[] = "no_place_to_get_off";
} // namespace refusals

class Random;

/// Field moves in two steps: a request looks whether the move can be used here and keeps its plan,
/// completing it after its text carries the plan out.

/// As it stands in refusals: "cut", "rock_smash" ...
std::string_view name_of(FieldMove move);

/// A plan, or why there is none: "move_not_known", "badge_required", "nothing_to_cut" ...
struct FieldMoveRequest : Result {
    FieldMove move{};
    FieldMovePlan plan;
};

/// `species` is that of the member who uses the move.
FieldMoveRequest request_field_move(Overworld& world, FieldMove move, int species = 0);

/// The plan that waits, if there is one.
std::optional<FieldMovePlan>& pending_field_move(Overworld& world, FieldMove move);

/// What a field move has done. Fails with "no_pending_cut" and the like, or as the block's change.
struct FieldMoveEffect : Result {
    FieldMove move{};
    FieldMovePlan plan;
    int steps = 0; ///< waterfall: cells climbed
};

/// Every move but headbutt and rock smash, which bring something about.
FieldMoveEffect complete_field_move(Overworld& world, FieldMove move);

/// What falls out of the tree, or nothing.
struct HeadbuttEffect : Result {
    Cell cell;
    std::optional<EncounterRequest> encounter;
};
HeadbuttEffect complete_headbutt(Overworld& world, Random& random);

/// Runs the script of the rock that was asked for.
ScriptResults smash_rock_from_menu(Overworld& world);

/// Strength is on: boulders can be pushed.
bool strength_active(const Overworld& world);

inline constexpr int EVENT_WALL_OPENED_IN_DOMELISK_CHAMBER = 807,
                     EVENT_WALL_OPENED_IN_PTERASK_CHAMBER = 809;

/// The event if the player stands in the chamber of the ruins whose wall it opens, else -1.
int glyvane_wall_event(const Overworld& world, int event);

} // namespace tavrel
