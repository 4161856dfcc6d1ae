/*
 * Keeps the picture behind the actors as a map of 32 by 32 tiles, scroll values and three
 * palettes, and hands it out through view. A scene calls load first, which fills the map from
 * blocks of two by two tiles; later calls replace parts of it, such as a row above, the waves or
 * the dragon. Palettes are stored in their own order, and the orders set by the scenes are applied
 * only in view, so a fade changes no stored colour.
 */
#include <algorithm>
#include <numeric>
#include <string>

#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/screens/cinema_data.h"
#include "game/import/codecs/vell_palette.h"
#include "game/world/cutscenes/belvan_corrith_intro.h"

/// What the movie does to the handheld's screen: its background, its lines and its colours.
namespace tavrel {

namespace {

constexpr int MAP_SIDE = 32, BLOCKS = 16, BLOCK_TILES = 4;
constexpr int STILL_LINES = 16; ///< at the top, above the swell

} // namespace

// Resets what the pictures share, but leaves counter_, delay_, the palettes and their orders as
// they are; a scene has to set those itself. Without data or a name the map stays empty.
void Gen2BelvanCorrithIntro::load(Cutscene cutscene, std::string_view name, int first_row) {
    cutscene_ = cutscene;
    actors_.clear();
    actors_.cue = false;
    actors_.offset_x = actors_.offset_y = 0;
    scroll_x_ = scroll_y_ = 0;
    second_counter_ = 0;
    lines_.fill(0);
    lines_differ_ = false;
    map_.fill(0);
    map_row_ = first_row;
    map_cell_ = 0;
    blocks_map_ = blocks_ = {};
    if (data_ && !name.empty()) {
        blocks_map_ = data_->cinema().bc_intro_map(std::string(name) + "_tilemap");
        blocks_ = data_->cinema().bc_intro_map(std::string(name) + "_meta");
        for (int row = 0; row < BLOCKS; ++row) {
            draw_blocks(first_row + row, row * 2 * MAP_SIDE);
        }
    }
}

void Gen2BelvanCorrithIntro::draw_blocks(int row, int cell) {
    for (int column = 0; column < BLOCKS; ++column) {
        const auto place = static_cast<std::size_t>(row * BLOCKS + column);
        // Rows above or below the stored map draw nothing, and the cells keep what they held.
        if (row < 0 || place >= blocks_map_.size()) {
            return;
        }
        const std::size_t block = std::size_t{blocks_map_[place]} * BLOCK_TILES;
        // A block without all four tiles is left out, and the row goes on after it.
        if (block + BLOCK_TILES > blocks_.size()) {
            continue;
        }
        for (int part = 0; part < BLOCK_TILES; ++part) {
            // Parts go left to right, then down: part 3 in column 5 lands at cell + 10 + 32 + 1.
            map_[static_cast<std::size_t>(cell + column * 2 + part / 2 * MAP_SIDE + part % 2)] =
                blocks_[block + static_cast<std::size_t>(part)];
        }
    }
}

void Gen2BelvanCorrithIntro::draw_row_above() {
    // The map is a ring: from cell 0 the next row above starts at 960, the last two rows of tiles.
    // The mask works only while the number of cells is a power of two.
    map_cell_ = (map_cell_ - 2 * MAP_SIDE) & (MAP_SIDE * MAP_SIDE - 1);
    draw_blocks(--map_row_, map_cell_);
}

void Gen2BelvanCorrithIntro::draw_waves() {
    constexpr int ROW = 15, FIRST_TILE = 112, WAVE_TILES = 4;
    // In every fourth frame the row is left as it is. Otherwise the picture changes every 16
    // frames: at 40 it is the third, tiles 120 to 123.
    if (second_counter_ % 4 != 3) {
        const int wave = FIRST_TILE + WAVE_TILES * (second_counter_ >> 4 & 3);
        for (int column = 0; column < MAP_SIDE; ++column) {
            map_[static_cast<std::size_t>(ROW * MAP_SIDE + column)] =
                static_cast<std::uint8_t>(wave + column % WAVE_TILES);
        }
    }
}

void Gen2BelvanCorrithIntro::draw_vortaxen(int picture) {
    // Holds actors and scenes for three frames with each new picture.
    delay_ = 3;
    constexpr Rect CLEARED{0, 6, 20, 8};
    constexpr struct {
        int tile;
        // The pictures' tiles follow one another: 8 by 8 make 64, and 9 by 8 more make 136. Row 2
        // of the second picture thus starts at 64 + 18 = 82.
        Rect cells;
    } PICTURES[] = {{0, {10, 6, 8, 8}}, {64, {9, 6, 9, 8}}, {136, {8, 6, 9, 8}}};
    const auto row_at = [this](int x, int y) { return map_.begin() + y * MAP_SIDE + x; };
    const auto& [tile, cells] = PICTURES[picture];
    for (int y = 0; y < CLEARED.height; ++y) {
        // The cleared strip is wider than any picture, so nothing of a larger one stays beside a
        // smaller one.
        std::fill_n(row_at(0, CLEARED.y + y), CLEARED.width, std::uint8_t{0});
        std::iota(row_at(cells.x, cells.y + y), row_at(cells.x + cells.width, cells.y + y),
                  static_cast<std::uint8_t>(tile + y * cells.width));
    }
}

void Gen2BelvanCorrithIntro::move_lines() {
    // Shifting the swell by one each frame makes it travel over the lines. The 128 moving lines
    // need at least as many heights, and there are 129.
    std::rotate(swell_.begin(), swell_.begin() + 1, swell_.end());
    std::fill_n(lines_.begin(), STILL_LINES, scroll_y_);
    std::transform(lines_.begin() + STILL_LINES, lines_.end(), swell_.begin(),
                   lines_.begin() + STILL_LINES, [this](std::uint8_t, std::uint8_t height) {
                       return static_cast<std::uint8_t>(height + scroll_y_);
                   });
}

void Gen2BelvanCorrithIntro::load_palettes(std::string_view background, std::string_view objects) {
    if (!data_) {
        return;
    }
    const auto load = [this](std::string_view name, std::size_t first) {
        const Palette colours = data_->cinema().bc_intro_palette(name);
        // Colours go on into the next palette after each four: colour 6 of a background becomes
        // colour 2 of the first object palette. Those beyond the third palette are dropped.
        for (std::size_t i = 0; i < colours.size() && first + i / 4 < palettes_.size(); ++i) {
            palettes_[first + i / 4][i % 4] = VellPalette::to_packed(colours[i]);
        }
    };
    // The background comes first, as a long one also fills the object palettes, which the second
    // name then overwrites.
    load(background, 0);
    if (!objects.empty()) {
        load(objects, 1);
    }
}

void Gen2BelvanCorrithIntro::load_species_palette(int species) {
    const Palette colours = data_ ? data_->creatures().palette(species) : Palette();
    // With fewer than four colours, or without data, the palette before stays.
    if (colours.size() >= 4) {
        std::transform(colours.begin(), colours.begin() + 4, palettes_[1].begin(),
                       VellPalette::to_packed);
    }
}

void Gen2BelvanCorrithIntro::set_orders(int background, int objects) {
    background_order_ = static_cast<std::uint8_t>(background);
    object_orders_.fill(static_cast<std::uint8_t>(objects));
}

BelvanCorrithIntroView Gen2BelvanCorrithIntro::view() const {
    const auto ordered = [](const Colours& colours, int order) {
        Colours shown;
        for (std::size_t shade = 0; shade < shown.size(); ++shade) {
            // The shift binds before the mask: for order 0x90 and shade 2 it is 9 & 3, so colour
            // 1.
            shown[shade] = colours[static_cast<std::size_t>(order >> 2 * shade & 3)];
        }
        return shown;
    };
    // The lines are passed on only while they differ; an empty view stands for one scroll value
    // for the whole screen. They belong to the movie, and its next frame may change them.
    return {.cutscene = cutscene_,
            .map = map_,
            .scroll_x = scroll_x_,
            .scroll_y = scroll_y_,
            .line_scrolls = lines_differ_ ? ByteView(lines_) : ByteView(),
            .background = ordered(palettes_[0], background_order_),
            .objects = {ordered(palettes_[1], object_orders_[0]),
                        ordered(palettes_[2], object_orders_[1])},
            .figures = actors_.shown()};
}

} // namespace tavrel
