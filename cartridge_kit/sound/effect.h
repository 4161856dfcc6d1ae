#pragma once

#include <string_view>

#include "cartridge_kit/sound/song.h"

namespace tavrel {

/// A short sound, written step by step for each voice it uses:
///
///     title  A door opens
///     [noise]
///       2   13-1  $41          frames, loudness, colour of the noise
///       8   11-2  $57
///     [square1]  duty=25 sweep=up,2,3
///       4   12-1  c5           frames, loudness, pitch
///       20  9-3   880hz/660hz  a glide
///
/// Voices: square1, square2, wave, noise. Loudness is written as in songs, on the wave voice as
/// 100, 50, 25 or 0. Settings may stand on lines of their own between steps: duty=12 (25, 50, 75),
/// duties=12,25,50,75 to take turns frame by frame, wave=3, and for square1 sweep=up,2,7 (the
/// chip's own glide: a 128th of its number every 2/128 s; or down, or off). Lines between ( and )4
/// sound four times.
///
/// Cries are written alike. The game bends their pitches and stretches their frames for each
/// species, so one cry makes many voices; it must use square1.
ComposedSound compose_effect(std::string_view text);

} // namespace tavrel
