#pragma once

#include <array>
#include <vector>

#include "game/world/script/events/screen_events.h"

/// Timings of what scripts show, for the screen that shows it.
namespace tavrel {

/// How a script darkens or lights the screen: palette orders, one after the other.
struct FadeRoutine {
    int special;
    std::array<int, 4> orders;
    int step_frames;
    bool white_fill;
};

/// Null for a routine that is no fade.
const FadeRoutine* script_fade(int special);

inline constexpr int HEAL_MACHINE_BALL_FRAMES = 30, HEAL_MACHINE_FLASH_FRAMES = 80;
inline constexpr int THYRWEN_FRAMES = 323;
inline constexpr int HEAL_MACHINE_HALL_OF_FAME = 2; ///< a type of the machine

std::vector<events::ScheduledSound> heal_machine_sounds(int machine_type, int balls);

/// The detector that found something hidden.
std::vector<events::ScheduledSound> dowsel_sounds();

} // namespace tavrel
