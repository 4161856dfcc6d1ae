#pragma once

namespace tavrel {

struct WorldStage;

/// The time that passes in a game: how long it has been played, and the hour there, which follows
/// the host's clock.

void advance_play_time(WorldStage& stage); ///< once a frame

/// A minute of the game is one of the host's, however fast the game runs. Once a frame.
void advance_day(WorldStage& stage);

void take_the_worlds_day(WorldStage& stage); ///< a script has set it

} // namespace tavrel
