#pragma once

#include <algorithm>
#include <array>
#include <cstdint>

namespace tavrel {

/// What lies over one side of the field: a word of flags. Screens and safeguard last five turns.
namespace Gen2Screens {

inline constexpr int NONE = 0;
inline constexpr int SPIKES = 1;
inline constexpr int SAFEGUARD = 4;
inline constexpr int LIGHT_SCREEN = 8; ///< doubles the defence against special moves
inline constexpr int REFLECT = 16;     ///< and this one against physical ones

inline constexpr int TURNS = 5;

constexpr bool has(int screens, int flags) {
    return (screens & flags) != 0;
}
constexpr int guarding_flag(bool physical) {
    return physical ? REFLECT : LIGHT_SCREEN;
}
constexpr int spikes_damage(int max_hp) {
    return std::max(max_hp / 8, 1);
}
bool spikes_spare(const std::array<int, 2>& types);

} // namespace Gen2Screens

enum class Weather : std::int8_t { NONE, RAIN, SUN, SANDSTORM };

namespace Gen2Weather {

inline constexpr int TURNS = 5;

/// What the weather makes of a move's damage, in tenths.
int damage_modifier(Weather weather, int move_type, int move_effect);
int apply_damage_modifier(int damage, int tenths);

constexpr int sandstorm_damage(int max_hp) {
    return std::max(max_hp / 8, 1);
}
bool hits_in_sandstorm(const std::array<int, 2>& types, std::uint32_t substatus);

} // namespace Gen2Weather

} // namespace tavrel
