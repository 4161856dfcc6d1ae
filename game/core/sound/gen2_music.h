#pragma once

/// Songs of the second generation that several places play.
namespace tavrel::Gen2Music {

inline constexpr int MUSIC_TITLE = 1;
inline constexpr int MUSIC_GAME_CORNER = 18;
inline constexpr int MUSIC_EVOLUTION = 34;
inline constexpr int MUSIC_MIRELK_LULLABY = 80;
inline constexpr int MUSIC_MIRELK_MARCH = 81;

} // namespace tavrel::Gen2Music
