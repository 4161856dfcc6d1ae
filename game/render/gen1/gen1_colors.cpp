/*
 * Colours frames of shades in three steps: palettes are read from the opening's record, rectangles
 * are painted into a map of palette numbers, and a lookup joins that map with the shades. The
 * colour tables are built before the pixel loop, which then just indexes them.
 */
#include "game/render/gen1/gen1_colors.h"

#include <array>

#include "game/core/handheld.h"
#include "game/data/reading.h"
#include "game/render/page/cells/cell_map.h"
#include "game/render/picture/pic_image.h"

namespace tavrel::Gen1Colors {

std::vector<Palette> of_scene(const Record& opening, std::string_view scene) {
    std::vector<Palette> palettes;
    for (const Value& packed : list_of(record_of(opening, "palettes"), scene)) {
        palettes.push_back(colors_of(as_list(packed)));
    }
    return palettes;
}

PixelBuffer regions(const List& rectangles) {
    enum { INSIDE = 1, EDGE = 2, OUTSIDE = 4 };
    PixelBuffer cells(CellMap::COLUMNS, CellMap::ROWS);
    for (const Value& entry : rectangles) {
        const std::vector<int> set = numbers_of(entry);
        // An entry holds control, numbers, left, top, right and bottom, with the bounds inside the
        // rectangle; shorter entries are skipped.
        if (set.size() < 6) {
            continue;
        }
        const int control = set[0], numbers = set[1];
        for (int y = 0; y < cells.height; ++y) {
            for (int x = 0; x < cells.width; ++x) {
                const bool within = x >= set[2] && x <= set[4] && y >= set[3] && y <= set[5];
                const bool strictly = x > set[2] && x < set[4] && y > set[3] && y < set[5];
                int part = strictly ? INSIDE : within ? EDGE : OUTSIDE;
                // A rectangle that colours just its inside or just its outside gives its edge the
                // same number. With a control of 3 the edge has its own.
                if (part == EDGE && (control == INSIDE || control == OUTSIDE)) {
                    part = control;
                }
                if ((control & part) != 0) {
                    // Two bits a part: numbers of 39 give 3 inside, 1 on the edge and 2 outside.
                    // Later rectangles overwrite earlier ones where they colour a cell.
                    const int shift = part == INSIDE ? 0 : part == EDGE ? 2 : 4;
                    cells.set(x, y, static_cast<std::uint8_t>(numbers >> shift & 3));
                }
            }
        }
    }
    return cells;
}

Picture picture(const PixelBuffer& shades, const PixelBuffer& slots,
                std::span<const Palette> palettes) {
    constexpr std::size_t PALETTES = 4;
    static const Palette greys = {WHITE, color_of_pixel({153, 153, 153, 255}),
                                  color_of_pixel({85, 85, 85, 255}), BLACK};
    std::array<Gen2PicImage::ColorTable, PALETTES> tables;
    for (std::size_t i = 0; i < PALETTES; ++i) {
        tables[i] =
            Gen2PicImage::lookup(i < palettes.size() && !palettes[i].empty() ? palettes[i] : greys);
    }
    // With slots for cells, pixel (17, 9) takes its palette from cell (2, 1).
    const int cell = slots.width == shades.width ? 1 : TILE;
    Picture colored(shades.width, shades.height);
    std::size_t at = 0;
    for (int y = 0; y < shades.height; ++y) {
        for (int x = 0; x < shades.width; ++x, ++at) {
            colored.pixels[at] = tables[slots.at(x / cell, y / cell) & 3U][shades.pixels[at]];
        }
    }
    return colored;
}

} // namespace tavrel::Gen1Colors
