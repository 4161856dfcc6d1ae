#pragma once

namespace tavrel {

struct WorldStage;

/// What only the first generation shows on the map while a script waits for its end: how the
/// companion answers, in a box, and the song that sends creatures to sleep.

void show_companion_picture(WorldStage& stage, int script);
void sing(WorldStage& stage, int singer); ///< an object of the map, which turns round and round

/// Behind a boulder that the player pushes.
void show_gen1_dust(WorldStage& stage, int facing);

/// The arrows on the floor that spins the player round, once a frame.
void show_spinner_arrows(WorldStage& stage);

/// Once a frame, while a script waits.
void advance_gen1_shows(WorldStage& stage);

} // namespace tavrel
