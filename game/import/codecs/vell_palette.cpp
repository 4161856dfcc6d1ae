/*
 * Converts between packed colour words and float colours and builds palettes from them. Both
 * directions use the same 31 steps a channel, so a word survives the round trip except for its top
 * bit. Missing data and indexes out of range give a fallback colour, not an error.
 */
#include "game/import/codecs/vell_palette.h"

#include <algorithm>
#include <cmath>

namespace tavrel::VellPalette {

namespace {

constexpr int CHANNEL_MAX = 31;

float channel(int packed, int shift) {
    return static_cast<float>(packed >> shift & CHANNEL_MAX) / CHANNEL_MAX;
}

// Clamps first, so that no channel spills into its neighbour, then rounds: 0.5 gives 15.5 and so
// 16.
int packed_channel(float value) {
    return static_cast<int>(std::lround(std::clamp(value, 0.0F, 1.0F) * CHANNEL_MAX));
}

Color at_or(const Palette& colors, std::int64_t index, const Color& fallback) {
    return index >= 0 && index < static_cast<std::int64_t>(colors.size())
               ? colors[static_cast<std::size_t>(index)]
               : fallback;
}

} // namespace

Color from_packed(int packed) {
    return {channel(packed, 0), channel(packed, 5), channel(packed, 10), 1};
}

std::uint16_t to_packed(const Color& color) {
    return static_cast<std::uint16_t>(packed_channel(color.r) | packed_channel(color.g) << 5 |
                                      packed_channel(color.b) << 10);
}

Color decode_color(ByteView data, std::int64_t offset) {
    if (!fits(offset, COLOR_BYTES, data.size())) {
        return MAGENTA;
    }
    const auto at = static_cast<std::size_t>(offset);
    // The low byte comes first: 0x1F 0x00 is pure red.
    return from_packed(data[at] | data[at + 1] << 8);
}

// Each colour is checked by itself, so an entry cut short keeps those that are still whole.
Entry decode_entry(ByteView data, std::int64_t offset) {
    const auto pair = [&](std::int64_t at) {
        return Palette{decode_color(data, at), decode_color(data, at + COLOR_BYTES)};
    };
    return {pair(offset), pair(offset + PAIR_BYTES)};
}

Palette pic_palette(std::span<const Color> middle) {
    Palette palette{WHITE};
    palette.insert(palette.end(), middle.begin(), middle.end());
    palette.push_back(BLACK);
    return palette;
}

Palette monochrome() {
    constexpr float LIGHT = 0.66F, DARK = 0.33F;
    return {WHITE, {LIGHT, LIGHT, LIGHT}, {DARK, DARK, DARK}, BLACK};
}

Palette derived_shiny_pair(const Palette& colors) {
    // A third of the circle takes red to green, green to blue and blue to red: nothing to convert.
    const auto turned = [](const Color& color) {
        // Red (1, 0, 0) becomes green (0, 1, 0).
        return Color{color.b, color.r, color.g, color.a};
    };
    // Indexes 1 and 2 fit a palette laid out as by pic_palette(), with white in front; a bare pair
    // from decode_entry() would be read one place off.
    return {turned(at_or(colors, 1, WHITE)), turned(at_or(colors, 2, WHITE))};
}

Palette through_shades(const Palette& colors, std::span<const int> shades) {
    Palette chosen;
    for (const int shade : shades) {
        chosen.push_back(at_or(colors, shade, MAGENTA));
    }
    return chosen;
}

} // namespace tavrel::VellPalette
