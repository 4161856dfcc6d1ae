#pragma once

#include <optional>
#include <string_view>

namespace tavrel {

/// What the rules of a game within the game want heard or read. Whoever steps them asks after each
/// step.
struct MinigameEvent {
    enum class Kind {
        SOUND,
        MUSIC,
        TEXT,
        MUSIC_PAUSED, ///< `number` is 0 when it goes on
        WAIT          ///< for the sound that plays; never leaves the rules
    };

    Kind kind = Kind::SOUND;
    int number = 0;              ///< of the sound or the music
    std::string_view text{};     ///< its name on the cartridge
    std::optional<int> payout{}; ///< the text tells of so many coins won

    bool operator==(const MinigameEvent&) const = default;
};

} // namespace tavrel
