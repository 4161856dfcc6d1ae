#pragma once

#include <string>

#include "game/input/input_event.h"

namespace tavrel {

struct WorldStage;

/// Keys for whoever builds the game: 1 to 3 choose a rod that the player owns, F throws it, P opens
/// the phone, V changes the view, F5 saves. Whether the event was one of them.
bool press_developer_key(WorldStage& stage, const InputEvent& event);

/// What they read beside the picture: where the player stands, what he fishes and catches with, and
/// the last note.
std::string developer_readout(const WorldStage& stage);

} // namespace tavrel
