/*
 * Brings pictures and colours into the handheld's byte forms and makes richer pictures out of four
 * shades. wide_colours(), wide_tiles() and wide_pack() each turn their input into bytes and keep
 * no state. painted() and painted_palette() belong together: both go by the numbers in Paint, so a
 * change there alters pixels and colours alike.
 */
#include "cartridge_kit/gen3/graphics/wide_graphics.h"

#include <algorithm>
#include <unordered_map>

#include "game/core/handheld.h"
#include "game/import/codecs/vell_palette.h"

namespace tavrel {

namespace {

/// Colours of a painted picture, by their number.
enum Paint : std::uint8_t { CLEAR, WHITE_PAINT, LIGHT, DARK, LINE, GLEAM, MIDDLE, DEEP };
// Indexed by the shade, 0 to 3, of the drawing.
constexpr Paint PAINTS[] = {WHITE_PAINT, LIGHT, DARK, LINE};

/// Two neighbouring shades and what lies between them, on the first one's side.
struct Blend {
    Paint of, beside, result;
};
// Only the first shade of a pair changes: a LIGHT pixel beside a DARK one becomes MIDDLE, while
// the DARK one stays unless it touches LINE.
constexpr Blend BLENDS[] = {{WHITE_PAINT, LIGHT, GLEAM}, {LIGHT, DARK, MIDDLE}, {DARK, LINE, DEEP}};

constexpr Point SIDES[] = {{0, 1}, {1, 0}, {0, -1}, {-1, 0}};

// Floods inwards from all four edges, so white that other shades enclose stays white. Each pixel
// is cleared before its neighbours are pushed and no longer matches when met again, which ends the
// loop.
void clear_outside(PixelBuffer& picture) {
    std::vector<Point> open;
    for (int x = 0; x < picture.width; ++x) {
        open.insert(open.end(), {{x, 0}, {x, picture.height - 1}});
    }
    for (int y = 0; y < picture.height; ++y) {
        open.insert(open.end(), {{0, y}, {picture.width - 1, y}});
    }
    while (!open.empty()) {
        const Point at = open.back();
        open.pop_back();
        // Neighbours are pushed unchecked, so contains() has to come before at().
        if (picture.contains(at.x, at.y) && picture.at(at.x, at.y) == WHITE_PAINT) {
            picture.set(at.x, at.y, CLEAR);
            for (const Point side : SIDES) {
                open.push_back({at.x + side.x, at.y + side.y});
            }
        }
    }
}

} // namespace

Bytes wide_colours(const WidePalette& colours) {
    Bytes bytes;
    for (const Color& colour : colours) {
        const std::uint16_t packed = VellPalette::to_packed(colour);
        // The low byte goes first.
        bytes.push_back(static_cast<std::uint8_t>(packed));
        bytes.push_back(static_cast<std::uint8_t>(packed >> 8));
    }
    return bytes;
}

Bytes wide_tiles(const PixelBuffer& picture) {
    Bytes bytes;
    for (int top = 0; top < picture.height; top += TILE) {
        for (int left = 0; left < picture.width; left += TILE) {
            for (int y = top; y < top + TILE; ++y) {
                for (int x = left; x < left + TILE; x += 2) {
                    // The left pixel takes the low four bits: 3 and then 5 give 0x53. Values above
                    // 15 would spill over, and the picture must consist of whole tiles.
                    bytes.push_back(
                        static_cast<std::uint8_t>(picture.at(x, y) | picture.at(x + 1, y) << 4));
                }
            }
        }
    }
    return bytes;
}

// Replaces repeated stretches by copies from earlier output. After a head of 0x10 and the size in
// three bytes come groups of up to eight units, each a plain byte or a two-byte copy, with a flag
// byte before them. Ten equal bytes become one plain byte and a copy of nine, 0x60 0x00, under the
// flags 0x40.
Bytes wide_pack(ByteView bytes) {
    constexpr std::size_t SHORTEST = 3, LONGEST = 18, FURTHEST = 4096, UNITS = 8;
    const std::size_t size = bytes.size();
    Bytes packed = {0x10, static_cast<std::uint8_t>(size), static_cast<std::uint8_t>(size >> 8),
                    static_cast<std::uint8_t>(size >> 16)};
    // Only the latest place is kept, so the search is quick but may miss a longer match further
    // back.
    std::unordered_map<std::uint32_t, std::size_t> last; // where these three bytes stood last
    // Starting full makes the first round open a flag byte.
    std::size_t flags = 0, units = UNITS;
    for (std::size_t at = 0; at < size;) {
        if (units == UNITS) {
            // An index, since a pointer would not survive the growth of `packed`.
            flags = packed.size();
            packed.push_back(0);
            units = 0;
        }
        std::size_t length = 0, from = 0;
        const auto note = [&](std::size_t place) {
            if (place + SHORTEST <= size) {
                last[bytes[place] | bytes[place + 1] << 8 | bytes[place + 2] << 16] = place;
            }
        };
        if (at + SHORTEST <= size) {
            const auto known = last.find(bytes[at] | bytes[at + 1] << 8 | bytes[at + 2] << 16);
            if (known != last.end() && at - known->second <= FURTHEST) {
                from = known->second;
                // The source may run into the bytes being matched, which is how a run of one value
                // copies itself. Length less 3 has to fit four bits, hence the limit of 18.
                while (length < LONGEST && at + length < size &&
                       bytes[from + length] == bytes[at + length]) {
                    ++length;
                }
            }
        }
        if (length < SHORTEST) {
            packed.push_back(bytes[at]);
            length = 1;
        } else {
            // Stored less one, so that 4096 still fits twelve bits.
            const std::size_t distance = at - from - 1;
            packed[flags] |= static_cast<std::uint8_t>(0x80 >> units);
            packed.push_back(static_cast<std::uint8_t>((length - SHORTEST) << 4 | distance >> 8));
            packed.push_back(static_cast<std::uint8_t>(distance));
        }
        for (const std::size_t end = at + length; at < end; ++at) {
            // Bytes inside a copy are noted too, so later matches can begin there.
            note(at);
        }
        ++units;
    }
    return packed;
}

PixelBuffer painted(const PixelBuffer& four_shades) {
    PixelBuffer flat = four_shades;
    for (std::uint8_t& pixel : flat.pixels) {
        pixel = PAINTS[pixel & 3];
    }
    clear_outside(flat);
    // Blends are judged on `flat` and written to a copy; otherwise a changed pixel would alter
    // what its neighbours touch.
    PixelBuffer picture = flat;
    for (int y = 0; y < flat.height; ++y) {
        for (int x = 0; x < flat.width; ++x) {
            for (const Blend& blend : BLENDS) {
                const bool touches = std::ranges::any_of(SIDES, [&](Point side) {
                    return flat.at(x + side.x, y + side.y) == blend.beside;
                });
                if (flat.at(x, y) == blend.of && touches) {
                    picture.set(x, y, blend.result);
                }
            }
        }
    }
    return picture;
}

WidePalette painted_palette(const Color& light, const Color& dark) {
    const Color line = mixed(dark, BLACK, 0.78F);
    WidePalette colours;
    colours.fill(BLACK);
    colours[CLEAR] = {0.55F, 0.75F, 0.6F};
    colours[WHITE_PAINT] = mixed(WHITE, light, 0.06F);
    colours[LIGHT] = light;
    colours[DARK] = dark;
    colours[LINE] = line;
    colours[GLEAM] = mixed(WHITE, light, 0.5F);
    colours[MIDDLE] = mixed(light, dark, 0.45F);
    colours[DEEP] = mixed(dark, line, 0.4F);
    return colours;
}

Color mixed(const Color& first, const Color& second, float share) {
    // `share` is not bounded: 0 gives the first colour, and values outside 0 to 1 go beyond the
    // two.
    return {first.r + (second.r - first.r) * share, first.g + (second.g - first.g) * share,
            first.b + (second.b - first.b) * share};
}

} // namespace tavrel
