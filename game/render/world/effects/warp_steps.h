#pragma once

#include <optional>
#include <string_view>
#include <vector>

namespace tavrel {

/// How the player of the first generation is drawn while he flies, escapes or is whirled away.
struct Gen1PlayerPose {
    int image = 0;      ///< facing times 4 plus the walking frame
    int x = 64, y = 60; ///< pixels of the handheld's screen, where he stands at first
    bool bird = false;  ///< the bird that carries him
    bool hidden = false;
    bool half = false; ///< his upper half, lower: he sinks into a hole
    bool operator==(const Gen1PlayerPose&) const = default;
};

/// One step of such a journey. What it does not name stays as it was; steps without a hold take no
/// time.
struct Gen1WarpStep {
    std::optional<int> image, x, y;
    std::optional<bool> bird, hidden, half;

    int hold = 0;       ///< frames until the next step
    int sfx = -1;       ///< to be played
    int fade = -1;      ///< the order that the screen takes
    int stop_music = 0; ///< fades the music out, at this speed

    enum Wait { NOTHING, MUSIC, SFX } wait = NOTHING; ///< what has to end first
    bool swap = false;                                ///< the map changes now
    bool music = false;                               ///< that of the map plays

    /// Whether it changed the pose.
    bool apply(Gen1PlayerPose& pose) const;
};

enum class Gen1Journey { FLY, ESCAPE, PAD, HOLE };

/// The way off a map, which ends with the change of map, and the way onto the next one. `image` is
/// the player's when he stands.
std::vector<Gen1WarpStep> gen1_leave_steps(Gen1Journey kind, std::string_view game_id, int image);
std::vector<Gen1WarpStep> gen1_enter_steps(Gen1Journey kind, std::string_view game_id, int image,
                                           bool on_pad);

} // namespace tavrel
