#pragma once

#include <string>
#include <vector>

#include "game/world/gen1/script_memory.h"
#include "game/world/gen1/step.h"

/// What scripts play. Numbers are the first generation's own.
namespace tavrel::sounds {

using Sound = events::ScheduledSound;

inline constexpr int STOP_ALL = 255; ///< an effect that is silence

/// The script goes on at once.
step::Event play(std::vector<Sound> schedule);
step::Event effect(int id, bool after_the_last = false);
step::Event music(int bank, int id);

/// The script waits until what plays now, or the music, has ended.
step::Wait until_silent(bool music = false, std::vector<Sound> schedule = {});
step::Wait cry(int species);
step::Wait map_music(); ///< begins once the last effect has ended

/// A recorded cry of the companion, as long as it lasts.
step::Wait companion_clip(const Gen1World& gen1, int clip);

/// Another beginning of a map's song, after the fade and the pause that belong to it.
Step alternate_music(const Gen1World& gen1, const std::string& routine);

/// Sounds beside a scene that takes its time.
events::Presentation beside(std::vector<Sound> schedule);

} // namespace tavrel::sounds
