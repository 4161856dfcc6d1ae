#pragma once

namespace tavrel {

class Random;

/// Sources of chance. The host sets them after opening; where one is missing nothing is drawn, and
/// what needs it stands still.
struct WorldRandom {
    int seed = 0;               ///< of the run
    Random* schedule = nullptr; ///< roamers and daily resets
    Random* script = nullptr;
    Random* radio = nullptr;
};

} // namespace tavrel
