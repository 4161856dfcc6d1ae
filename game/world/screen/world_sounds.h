#pragma once

#include <vector>

namespace tavrel {

struct RuntimeRequest;
struct WorldStage;
namespace events {
struct ScheduledSound;
}

/// What is heard on the map.

inline constexpr int WARP_MUSIC_FADE_FRAMES = 8;

int effect_of_warp(int collision); ///< by the ground from which it leads away
void play_effect(const WorldStage& stage, int effect, bool waited = false); ///< a Gen2Sfx
void play_stereo_effect(const WorldStage& stage, int effect, int panning);  ///< as in battle
void play_map_music(WorldStage& stage);
void fade_to_map_music(WorldStage& stage);

/// Carries out what a script asks to hear. The script goes on at once, or when the sound has ended
/// and its pause is over. A sound that is not there stops nobody.
void answer_sound_request(WorldStage& stage, const RuntimeRequest& request);
void advance_sound_wait(WorldStage& stage);

/// Sounds of a scene: each waits for its frame and for those before it. One of the last scene that
/// still has to wait for another comes first.
void start_sounds(WorldStage& stage, const std::vector<events::ScheduledSound>& sounds);
void advance_sounds(WorldStage& stage); ///< once a frame

} // namespace tavrel
