#pragma once

#include <optional>
#include <string_view>

namespace tavrel {

/// How the player gets about.
enum class MovementMode { WALK, SURF, BIKE };

/// As stored games and mods write it: "walk", "surf" or "bike".
constexpr std::string_view name_of(MovementMode mode) {
    constexpr std::string_view NAMES[] = {"walk", "surf", "bike"};
    return NAMES[static_cast<int>(mode)];
}

/// Nothing for any other text.
constexpr std::optional<MovementMode> movement_mode_of(std::string_view name) {
    for (const MovementMode mode : {MovementMode::WALK, MovementMode::SURF, MovementMode::BIKE}) {
        if (name_of(mode) == name) {
            return mode;
        }
    }
    return {};
}

} // namespace tavrel
