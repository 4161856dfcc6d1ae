/*
 * Answers what a colour turns into under a given light, by table. The tables for dark and bright
 * lights are computed at compile time, with one value for each light and channel level; those for
 * heat are unpacked from the graphics by the constructor. lit() then only looks up: positive
 * lights channel by channel, negative ones with the whole colour.
 */
#include "game/gen3/field/weather/color_maps.h"

#include <algorithm>
#include <array>

#include "game/gen3/world/weather_format.h"

namespace tavrel {

namespace {

constexpr int LIGHTS = Gen3ColorMaps::FLASH, DARKENING = Gen3ColorMaps::DARK;
constexpr int LEVELS = 32, FULL = (LEVELS - 1) << 8; ///< of a channel, with eight bits behind it

/// Dark levels are not raised to white as the others are.
constexpr int BRIGHT_LEVELS = 12;

using LevelMaps = std::array<std::array<std::uint8_t, LEVELS>, LIGHTS>;

constexpr LevelMaps level_maps(bool darkens) {
    LevelMaps maps{};
    for (std::size_t level = 0; level < LEVELS; ++level) {
        int value = static_cast<int>(level) << 8;
        const int darker = darkens ? value / 16 : 0;
        std::size_t light = 0;
        for (; light < DARKENING; ++light) {
            // Level 16 is 4096 here and loses 256 each time, which gives 15, 14 and 13.
            value -= darker;
            maps[light][level] = static_cast<std::uint8_t>(value >> 8);
        }
        // The way from there to full is split evenly over the bright lights: level 16, now 3328,
        // gains 288 at each of sixteen and ends at 7936, which is level 31.
        const int base = value, brighter = (FULL - value) / (LIGHTS - DARKENING);
        for (; light < LIGHTS; ++light) {
            value += brighter;
            // Halving the gain at every light keeps it within a single step: level 0 never gets
            // beyond 1.
            if (level < BRIGHT_LEVELS && value > base) {
                value -= (value - base) / 2;
            }
            maps[light][level] = static_cast<std::uint8_t>(std::min(value >> 8, LEVELS - 1));
        }
    }
    return maps;
}

constexpr LevelMaps DARK_CONTRAST = level_maps(true), CONTRAST = level_maps(false);

/// The first editions keep how each colour differs from the one before it, and each table from the
/// one before that.
constexpr int FIRST_COLOR = 0x0421;

} // namespace

Gen3ColorMaps::Gen3ColorMaps(const Gen3WeatherGraphics* graphics, Gen3Group group) {
    if (!graphics || group == Gen3Group::HAWE) {
        return;
    }
    for (const ByteView stored : graphics->drought) {
        // A table of another size ends the unpacking. Those before it stay in use, and lit()
        // leaves colours alone at hotter lights.
        if (stored.size() != Gen3WeatherFormat::DROUGHT_BYTES) {
            return;
        }
        std::vector<std::uint16_t> table(stored.size() / 2);
        for (std::size_t i = 0; i < table.size(); ++i) {
            int color = stored[2 * i] | stored[2 * i + 1] << 8;
            if (!graphics->summed) {
                // Sums are cut to 16 bits, so a stored 0xFFFF takes one away. The very first word
                // is not used at all.
                color = !heat_.empty() ? color + heat_.back()[i]
                        : i > 0        ? color + table[i - 1]
                                       : FIRST_COLOR;
            }
            table[i] = static_cast<std::uint16_t>(color);
        }
        heat_.push_back(std::move(table));
    }
}

int Gen3ColorMaps::lit(int color, int light, Kind kind) const {
    if (light == 0 || kind == Kind::NONE) {
        return color;
    }
    if (light < 0) {
        // Light -1 takes table 0.
        const auto table = static_cast<std::size_t>(-light - 1);
        return table < heat_.size() ? heat_[table][static_cast<std::size_t>(heat_index(color))]
                                    : color;
    }
    // There is no table beyond FLASH, so the light must not be higher.
    const auto& levels =
        (kind == Kind::CONTRAST ? CONTRAST : DARK_CONTRAST)[static_cast<std::size_t>(light - 1)];
    return levels[color & 31] | levels[color >> 5 & 31] << 5 | levels[color >> 10 & 31] << 10;
}

} // namespace tavrel
