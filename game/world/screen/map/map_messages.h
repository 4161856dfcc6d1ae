#pragma once

#include <string>
#include <vector>

#include "game/world/screen/screen_state.h"

namespace tavrel {

struct WorldStage;

/// Texts on the map that no script shows: what a field move says, who has fainted, a repel that has
/// worn off. Meanwhile nobody moves.

/// One text. An empty one shows nothing, but has to be read all the same.
struct MapText {
    std::string text;
    bool waits = true;   ///< for A or B
    bool arrow = true;   ///< asks for the press, which clicks then
    int hold_frames = 0; ///< for which one that does not wait stands once it is printed
};
void show_map_text(WorldStage& stage, const MapText& text);

/// One after the other, then what follows. Without texts it follows at once. Takes the place of
/// what was still to be shown.
void show_map_texts(WorldStage& stage, std::vector<std::string> texts, Then after = {});

/// A or B while one is shown.
void read_map_text(WorldStage& stage);
void advance_map_text(WorldStage& stage); ///< once a frame: some go by themselves

} // namespace tavrel
