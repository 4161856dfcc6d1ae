#pragma once

namespace tavrel {

struct WorldStage;

/// A radio in somebody's house. Its programme runs in the map's text box, with its own music, until
/// A or B is pressed; then the map's music returns and the script goes on.

/// False if that station sends nothing.
bool turn_house_radio_on(WorldStage& stage, int station);
void advance_house_radio(WorldStage& stage); ///< once a frame

} // namespace tavrel
