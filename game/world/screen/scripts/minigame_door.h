#pragma once

namespace tavrel {

struct RuntimeRequest;
struct WorldStage;

/// Games within the game that a script asks for; it goes on with what came out. False for all other
/// requests, and where the cartridge lacks the game.
bool open_minigame(WorldStage& stage, const RuntimeRequest& request);

} // namespace tavrel
