#pragma once

namespace tavrel {

struct FlyRequest;
struct WorldStage;

/// The map of the region on which the player chooses where to fly. False if the cartridge lacks it
/// or the player has been nowhere.
bool open_fly_map(WorldStage& stage, const FlyRequest& fly);

} // namespace tavrel
