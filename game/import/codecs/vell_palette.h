#pragma once

#include <cstdint>
#include <span>

#include "game/core/bytes.h"
#include "game/core/picture.h"

namespace tavrel {

/// Colours as cartridges store them: words of fifteen bits, five a channel with red lowest, and the
/// four-colour palettes of pictures: white, two stored colours, black.
namespace VellPalette {

inline constexpr int COLOR_BYTES = 2;
inline constexpr int PAIR_BYTES = 4;
inline constexpr int ENTRY_BYTES = 8; ///< the normal pair, then the shiny one
inline constexpr int COLORS_PER_PIC = 4;

/// The highest bit is ignored.
Color from_packed(int packed);

/// The word that gives this colour, or the nearest one.
std::uint16_t to_packed(const Color& color);

/// MAGENTA where the data has no two bytes.
Color decode_color(ByteView data, std::int64_t offset);

struct Entry {
    Palette normal, shiny; ///< two colours each
};
Entry decode_entry(ByteView data, std::int64_t offset);

/// White, the given colours, black.
Palette pic_palette(std::span<const Color> middle);

/// Greys, for pictures that are shown without colour.
Palette monochrome();

/// The two middle colours of a shiny palette for a picture that has none of its own: those of the
/// normal palette, a third of the colour circle further on.
Palette derived_shiny_pair(const Palette& colors);

/// The colour of each shade index in turn; MAGENTA for one beyond the palette.
Palette through_shades(const Palette& colors, std::span<const int> shades);

} // namespace VellPalette

} // namespace tavrel
