#pragma once

namespace tavrel {

struct WorldStage;

/// The player stands on a cell, and whatever waits there happens in one fixed order: who sees him,
/// what lies on the cell, what steps count, wild creatures, the phone.

/// `stepped` says that he walked there.
void after_map_settled(WorldStage& stage, bool stepped = true);

/// The player has come onto another map, which is not seen yet: its callbacks change it first.
void furnish_map(WorldStage& stage);

/// The day care's creatures grow by the steps that were walked meanwhile.
void spend_day_care_steps(WorldStage& stage);

/// Whether somebody saw the player.
bool show_sight_events(WorldStage& stage);

/// The contest's time, or a call; whether either came.
bool run_time_events(WorldStage& stage);

/// The A button on the map; whether anything answered.
bool interact(WorldStage& stage);

} // namespace tavrel
