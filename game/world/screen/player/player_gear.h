#pragma once

#include "game/world/screen/screen_state.h"

namespace tavrel {

struct FlyRequest;
struct WorldStage;

/// What the player carries to look things up: the creature index, the gear and the map. From the
/// START menu each leads back there.
void open_index(WorldStage& stage);
void open_gear(WorldStage& stage);
void open_phone(WorldStage& stage); ///< the gear on its phone card
void open_town_map(WorldStage& stage);

// False where the cartridge lacks them.

/// The map on a wall, or the entry of a species, before a script goes on. `whole` tells all of one
/// that was never caught.
bool open_town_map(WorldStage& stage, Then closed);
bool open_index_entry(WorldStage& stage, int species, bool whole, Then closed);

/// On which the player chooses where to fly, or nowhere; also false if he has been nowhere.
bool open_fly_map(WorldStage& stage, const FlyRequest& fly, Then cancelled);

} // namespace tavrel
