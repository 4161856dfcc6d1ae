#pragma once

namespace tavrel {

struct WorldStage;

/// Who may act now. Each part of the world screen asks here before it begins anything.

/// Something covers the map, or is about to.
bool screens_up(const WorldStage& stage);
bool overlay_open(const WorldStage& stage); ///< or the map gives way to a menu

/// A script moves the player, or somebody for whom he has to wait.
bool scripted_walk_goes_on(const WorldStage& stage);

/// A script lets somebody walk, and the player has to wait for it.
bool scripted_walk_holds_player(const WorldStage& stage);

/// A script, or what it has set going, has not come to its end: no moment to save.
bool map_is_changing(const WorldStage& stage);

/// Neither START nor SELECT open their menu.
bool start_menu_blocked(const WorldStage& stage);

/// People walk about, and the player may begin a step.
bool objects_may_move(const WorldStage& stage);

/// Every press is lost, but for those of a battle.
bool input_locked(const WorldStage& stage);

/// Nothing goes on but walking about, and nothing is read.
bool map_at_rest(const WorldStage& stage);

/// The running script wants a press or an answer.
bool script_asks(const WorldStage& stage);

} // namespace tavrel
