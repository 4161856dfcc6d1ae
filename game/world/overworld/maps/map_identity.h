#pragma once

#include "game/data/records/map_place.h"

namespace tavrel {

struct Overworld;
struct Sound;

/// Where the player is in terms of the cartridge, and what is heard there.

MapId map_id(const Overworld& world);

/// The place that a map belongs to; 0 for maps without one.
int landmark(const Overworld& world);

/// The same, but a map without a place counts as the one from which it was entered. Area rules and
/// maps of the region go by it.
int landmark_backup(const Overworld& world);

/// As palettes count: morning 0, day 1, night 2, dark 3.
int map_time_of_day(const Overworld& world);

// The sign that names a place, in the third edition of the second generation

/// After every change of map: leaves the landmark whose sign is to be raised in `map_name_sign`.
void init_map_name_sign(Overworld& world);
inline constexpr int MAP_NAME_SIGN_PASSES = 60; ///< for which a sign stands

// Music

int map_music_track(const Overworld& world);
int map_music_bank(const Overworld& world); ///< first generation

/// The sound to play for the map. In the second generation what the radio has set goes on until the
/// map's music is applied again.
Sound map_music(const Overworld& world);

/// Makes the map's music that of the world's state; false if it was that already.
bool apply_map_music(Overworld& world);

} // namespace tavrel
