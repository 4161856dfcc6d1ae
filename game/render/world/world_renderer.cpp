/*
 * Paints the overworld at one moment: first the map's tiles, then a departing ship's band, then
 * the cells that a battle wipe has taken, and last the rows of figures and effects. Picture
 * settles the camera in its constructor, and draw_all() builds the layers that the later steps add
 * to. WorldPieces runs the same code without fractions, so that single rows can also go onto a
 * caller's picture. The renderer keeps sprite frames from one picture to the next, as shades
 * without colours.
 */
#include "game/render/world/world_renderer.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "game/core/handheld.h"
#include "game/data/game_data.h"
#include "game/data/graphics/sprite_data.h"
#include "game/gen1/layout/field_effects.h"
#include "game/render/host/screen_host.h"
#include "game/render/world/effects/effects.h"
#include "game/render/world/map_painter.h"
#include "game/render/world/sprite_image.h"

namespace tavrel {
namespace {

constexpr int CELL = 16;

Point operator+(Point one, Point other) {
    return {one.x + other.x, one.y + other.y};
}
Point operator-(Point one, Point other) {
    return {one.x - other.x, one.y - other.y};
}

// Rounds down below zero too, where plain division would round towards it: floor_div(-1, 8) is -(8
// / 8) = -1, not 0. `by` must be positive.
constexpr int floor_div(int number, int by) {
    return number >= 0 ? number / by : -((by - 1 - number) / by);
}

/// A crossed square stands for a player without a sprite.
const PixelBuffer& player_mark() {
    static const PixelBuffer MARK = [] {
        PixelBuffer mark(CELL, CELL);
        for (int at = 0; at < CELL; ++at) {
            for (const Point dot : {Point{at, 0},
                                    {at, CELL - 1},
                                    {0, at},
                                    {CELL - 1, at},
                                    {at, at},
                                    {at, CELL - 1 - at}}) {
                mark.set(dot.x, dot.y, 1);
            }
        }
        return mark;
    }();
    return MARK;
}
constexpr ShadeColors MARK_COLORS = {Pixel{}, Pixel{0xD3, 0x4A, 0x5A, 0xFF}};

/// A tile all in the darkest shade.
const PixelBuffer& full_tile() {
    static const PixelBuffer FULL(TILE, TILE, 3);
    return FULL;
}

} // namespace

/// One picture while it is being made. Its places are those of the view, of the ground those of the
/// map less the camera.
class Gen2WorldRenderer::Picture {
public:
    Picture(Gen2WorldRenderer& renderer, const WorldScene& scene, const WorldLook& look,
            const Gen2WorldEffects& effects, const Gen2WorldAnimation* animation, int steps,
            int side)
        : renderer_(renderer),
          scene_(scene),
          look_(look),
          effects_(effects),
          map_(scene, look, animation, effects.hidden_tree_cells()),
          screen_(ScreenHost::hardware_corner(scene.view)),
          side_(side) {
        // Snaps to multiples of side / steps pixels. With steps 4 and side 1, 10.3 becomes
        // round(41.2) / 4 = 10.25; with steps 1 and side 4 it becomes round(2.575) * 4 = 12.
        const auto rounded = [&](double at) {
            return std::round(at * steps / side) * side / steps;
        };
        const PointF corner{rounded(scene.corner.x), rounded(scene.corner.y)};
        // Floor keeps the fraction at 0 or more left of the map's origin as well: -0.25 gives
        // camera -1 and fraction 0.75.
        camera_ = {static_cast<int>(std::floor(corner.x)), static_cast<int>(std::floor(corner.y))};
        fraction_ = {corner.x - camera_.x, corner.y - camera_.y};
        ground_ = camera_ + effects.offset();
    }

    /// Moves the camera to the pixel where a picture without fractions shows it.
    void keep_to_pixels() {
        // Half a pixel or more goes on to the next one: camera 10 with fraction 0.75 becomes
        // camera 11. The ground gets the same push, so its shaking is kept.
        const Point nearest{fraction_.x >= 0.5 ? 1 : 0, fraction_.y >= 0.5 ? 1 : 0};
        camera_ = camera_ + nearest;
        ground_ = ground_ + nearest;
        fraction_ = {};
    }

    // Can be called again, as ground and layers are made afresh. The layers must exist before the
    // band and the wipe add to them, and rows come last to lie over both.
    std::vector<Layer> draw_all(const std::vector<DrawRow>& rows) {
        // The fraction shifts the ground by part of a pixel, so one more column or row fills the
        // far edge: a view 160 wide gets 161 pixels at side 1.
        tavrel::Picture ground((scene_.view.width + (fraction_.x > 0 ? 1 : 0)) / side_,
                               (scene_.view.height + (fraction_.y > 0 ? 1 : 0)) / side_);
        std::ranges::fill(ground.pixels, map_.background());
        if (look_.wipe && !look_.wipe->line_offsets.empty()) {
            paint_swaying(ground);
        } else {
            map_.paint(ground, ground_, side_);
        }
        layers_.emplace(std::move(ground), fraction_, scene_.view, side_);
        draw_band();
        draw_wipe();
        for (const DrawRow& row : rows) {
            draw(row);
        }
        return layers_->take();
    }

    /// Only for a camera without fractions.
    void put(const DrawRow& row, tavrel::Picture& onto, Point corner, int beyond) {
        // If our corner is to lie at {8, 0} there, theirs lies at {-8, 0} in ours. What may be
        // seen is counted in our own places.
        const Canvas canvas{
            onto,
            {-corner.x, -corner.y},
            {-beyond, -beyond, scene_.view.width + 2 * beyond, scene_.view.height + 2 * beyond}};
        // Points to a local, so it is cleared before returning; otherwise the next draw_all()
        // would send its rows there and not to its layers.
        canvas_ = &canvas;
        draw(row);
        canvas_ = nullptr;
    }

private:
    /// Somebody else's picture: the place of its corner in ours, and what it may show.
    struct Canvas {
        tavrel::Picture& picture;
        Point corner;
        Rect seen;
    };

    /// `still` and `clip` are those of LayerStack::add().
    void add(const Stamp& stamp, bool still, const Rect& clip = {}) {
        if (!canvas_) {
            layers_->add(stamp, still, clip);
            return;
        }
        Stamp cut = stamp;
        // An empty clip stands for the whole stamp. That is also why a stamp with nothing left
        // after the overlap is dropped and not handed on.
        cut.clip = overlap(stamp.clip.empty() ? stamp.area() : stamp.clip, canvas_->seen);
        if (!cut.clip.empty()) {
            tavrel::put(canvas_->picture, canvas_->corner, cut, side_);
        }
    }

    // What stands on the ground

    void draw(const DrawRow& row) {
        const bool still = row.anchor != DrawRow::Anchor::WORLD;
        // All three anchors end as places in the view: a world row loses the camera, a screen row
        // gains the corner of the handheld's screen, and the last kind is there already.
        const Point at = row.anchor == DrawRow::Anchor::WORLD    ? row.place - camera_
                         : row.anchor == DrawRow::Anchor::SCREEN ? row.place + screen_
                                                                 : row.place;
        if (const auto* sprite = std::get_if<SpriteRow>(&row.what)) {
            draw_sprite(*sprite, row.colors, at, still);
        } else if (const auto* tiles = std::get_if<TilesRow>(&row.what)) {
            const TileStrip sheet = sheet_of(*scene_.data, *tiles);
            for (const EffectTile& tile : tiles->tiles) {
                Stamp stamp = Stamp::of(sheet, tile.tile);
                stamp.at = at + tile.offset;
                stamp.colors = row.colors;
                stamp.flip_x = tile.flip_x;
                stamp.flip_y = tile.flip_y;
                add(stamp, still);
            }
        } else {
            // This kind of row has no picture of its own: it lays ground again over the lower half
            // of a cell, so it must come after the figure whose feet it hides.
            cover_with_ground({at.x, at.y + TILE, CELL, TILE}, still);
        }
    }

    void draw_sprite(const SpriteRow& row, const ShadeColors& colors, Point at, bool still) {
        // frame_of() reads through row.sprite, so a player without one must be sorted out first.
        Stamp stamp = Stamp::of(row.sprite ? renderer_.frame_of(*scene_.data, row) : player_mark());
        stamp.at = at;
        stamp.colors = row.sprite ? colors : MARK_COLORS;
        stamp.flip_x = row.flip_x;
        if (row.upper_half) {
            stamp.clip = {at.x, at.y, CELL, TILE};
        }
        add(stamp, still);
    }

    /// The darker shades of the ground hide what stands in it.
    void cover_with_ground(const Rect& area, bool still) {
        const Point from = Point{area.x, area.y} + ground_;
        const bool slides = still && fraction_ != PointF{}; // under a window that does not
        // `slides` counts as 1 or 0: ground that slides under a still area uncovers up to a pixel
        // more at the far edges.
        const Point end = from + Point{area.width + slides, area.height + slides};
        for (int y = floor_div(from.y, TILE); y * TILE < end.y; ++y) {
            for (int x = floor_div(from.x, TILE); x * TILE < end.x; ++x) {
                Stamp tile = map_.tile_at({x, y});
                tile.at = Point{x * TILE, y * TILE} - ground_;
                const Point seen = tile.at - screen_;
                // While a wipe runs, the covering ground must look as the wipe left it, or the
                // map's own tile would show again in a cell already taken.
                if (const auto wiped =
                        wiped_cell({floor_div(seen.x, TILE), floor_div(seen.y, TILE)}, true)) {
                    tile = *wiped;
                }
                // Here the tile moves by the fraction and the area does not, so the area goes to
                // the stack apart from the stamp. Otherwise both move alike and it can be the
                // stamp's own clip.
                if (slides) {
                    add(tile, false, area);
                } else {
                    tile.clip = area;
                    add(tile, still);
                }
            }
        }
    }

    // The ship that leaves: rows of the screen move left, and its last two columns fill the gap.

    void draw_band() {
        constexpr int TOP = Gen1Layout::SS_CALEDRA_BAND_TOP,
                      BOTTOM = Gen1Layout::SS_CALEDRA_BAND_BOTTOM;
        const auto offset = effects_.ss_caledra_band_offset();
        if (!offset) {
            return;
        }
        const Rect band{0, screen_.y + TOP, scene_.view.width, BOTTOM - TOP};
        for (int y = TOP / TILE; y < BOTTOM / TILE; ++y) {
            // One column more than fits, because the rest of the offset pulls the row left by up
            // to TILE - 1 pixels.
            for (int x = -screen_.x / TILE; x * TILE <= scene_.view.width - screen_.x; ++x) {
                // Whole tiles of the offset choose the column and the rest shifts it: with tiles
                // of 8 pixels, offset 13 shows column x + 1, 5 pixels further left.
                int column = x + *offset / TILE;
                // Past the end an even column takes COLUMNS - 2 and an odd one COLUMNS - 1, so the
                // last two repeat in turn.
                column =
                    column < BattleWipe::COLUMNS ? column : BattleWipe::COLUMNS - 2 + (column & 1);
                Stamp tile = map_.tile_at(scene_.screen_tile + Cell{column, y});
                tile.at = screen_ + Point{x * TILE - *offset % TILE, y * TILE};
                tile.opaque = true;
                tile.clip = band;
                layers_->add(tile, true);
            }
        }
    }

    // The battle that takes over

    void paint_swaying(tavrel::Picture& ground) const {
        constexpr int FURTHEST = BattleWipe::FURTHEST;
        const std::vector<int>& offsets = look_.wipe->line_offsets;
        // The ground is painted wider by FURTHEST on both sides, so that a swaying line never runs
        // out of map. Offsets must therefore stay within FURTHEST either way.
        const int margin = FURTHEST / side_;
        tavrel::Picture wide(ground.width + 2 * margin, ground.height);
        std::ranges::fill(wide.pixels, map_.background());
        map_.paint(wide, ground_ - Point{FURTHEST, 0}, side_);
        for (int y = 0; y < ground.height; ++y) {
            // The offsets repeat above and below the handheld's screen. With screen_.y 3, side 1
            // and 144 offsets, y 0 is line -3 and takes offset 141; a plain % would give a
            // negative index.
            const int line = y * side_ - screen_.y, period = static_cast<int>(offsets.size());
            const int offset =
                offsets[static_cast<std::size_t>(line - floor_div(line, period) * period)] / side_;
            const auto from = wide.pixels.begin() + std::ptrdiff_t{y} * wide.width + margin;
            std::copy_n(from + offset, ground.width,
                        ground.pixels.begin() + std::ptrdiff_t{y} * ground.width);
        }
    }

    void draw_wipe() {
        if (!look_.wipe) {
            return;
        }
        // In a view larger than the handheld's screen the cells start below zero; wiped_cell()
        // treats those like the nearest cell at the edge.
        for (int y = -screen_.y / TILE; y * TILE < scene_.view.height - screen_.y; ++y) {
            for (int x = -screen_.x / TILE; x * TILE < scene_.view.width - screen_.x; ++x) {
                if (const auto stamp = wiped_cell({x, y}, false)) {
                    layers_->add(*stamp, true);
                }
            }
        }
    }

    /// What a cell of the screen shows instead of its tile; nothing for one that is left alone.
    /// Beyond the handheld's screen go on what happens to the cells at its edge.
    std::optional<Stamp> wiped_cell(Cell cell, bool over_figures) const {
        if (!look_.wipe) {
            return std::nullopt;
        }
        const BattleWipe& wipe = *look_.wipe;
        const Cell like{std::clamp(cell.x, 0, BattleWipe::COLUMNS - 1),
                        std::clamp(cell.y, 0, BattleWipe::ROWS - 1)};
        const int index = like.y * BattleWipe::COLUMNS + like.x;
        const auto at = static_cast<std::size_t>(index);
        // A missing entry means no change: the look is NONE, and the source is the cell itself. A
        // BLACK cell ignores its source.
        const int look = at < wipe.cells.size() ? wipe.cells[at] : int{BattleWipe::NONE};
        const int source =
            look != BattleWipe::BLACK && at < wipe.sources.size() && wipe.sources[at] >= 0
                ? wipe.sources[at]
                : index;
        if (look == BattleWipe::NONE && source == index) {
            return std::nullopt;
        }
        // A cell beyond the screen is shifted as its likeness is. With 20 columns, index 45 is
        // cell {5, 2} and source 43 is {3, 2}, so the tile comes from two cells further left.
        const Cell moved = Cell{source % BattleWipe::COLUMNS, source / BattleWipe::COLUMNS} - like;
        Stamp stamp = map_.tile_at(scene_.screen_tile + cell + moved);
        stamp.opaque = true;
        // A tile from another cell wins over the look; only a cell that is its own source turns
        // dark or square. The colours are saved first, because Stamp::of() replaces the whole
        // stamp.
        if (source == index) {
            const ShadeColors colors = stamp.colors;
            const bool square = look == BattleWipe::SQUARE && wipe.tile.size() >= TILE * TILE;
            stamp = Stamp::of(full_tile());
            stamp.colors = colors;
            if (square) {
                // Points into the wipe, which must outlive the stamp. Over figures it is not
                // opaque, so that it covers them as the ground's tiles do.
                stamp.shades = wipe.tile.data();
                stamp.opaque = !over_figures;
            }
        }
        stamp.at = screen_ + Point{cell.x * TILE, cell.y * TILE};
        return stamp;
    }

    // References, not copies: WorldPieces keeps a Picture, and scene, look and effects are read
    // again in later calls.
    Gen2WorldRenderer& renderer_;
    const WorldScene& scene_;
    const WorldLook& look_;
    const Gen2WorldEffects& effects_;
    const MapPainter map_;
    const Point screen_; ///< the corner of the handheld's screen in the view
    const int side_;     ///< of what one pixel stands for
    Point camera_;       ///< the map's pixel in the corner of the view
    PointF fraction_;    ///< by which the camera stands further
    Point ground_;       ///< the same for the ground, which may shake
    std::optional<LayerStack> layers_;
    const Canvas* canvas_ = nullptr; ///< takes what is drawn in place of the layers
};

std::vector<Layer> Gen2WorldRenderer::draw(const WorldScene& scene, const WorldLook& look,
                                           const Gen2WorldEffects& effects,
                                           const Gen2WorldAnimation* animation, int steps,
                                           int side) {
    return Picture(*this, scene, look, effects, animation, std::max(steps, 1), std::max(side, 1))
        .draw_all(draw_rows(scene, look, effects));
}

// The rows are settled once, so rows() and whole() agree. The camera goes to whole pixels before
// anything is drawn, as ground(), whole() and put() rely on it.
WorldPieces::WorldPieces(Gen2WorldRenderer& renderer, const WorldScene& scene,
                         const WorldLook& look, const Gen2WorldEffects& effects,
                         const Gen2WorldAnimation* animation, int steps, int side)
    : rows_(draw_rows(scene, look, effects)),
      picture_(std::make_unique<Gen2WorldRenderer::Picture>(renderer, scene, look, effects,
                                                            animation, steps, side)) {
    picture_->keep_to_pixels();
}

// Defaulted here, where Picture is a complete type; unique_ptr needs that to delete it.
WorldPieces::~WorldPieces() = default;

// Leaves out the rows only: the ship's band and the wipe are still painted, as draw_all() adds
// them itself.
Picture WorldPieces::ground() {
    return *picture_->draw_all({}).at(0).picture; // without fractions there is one layer
}

Picture WorldPieces::whole() {
    return *picture_->draw_all(rows_).at(0).picture;
}

void WorldPieces::put(const DrawRow& row, Picture& onto, Point corner, int beyond) {
    picture_->put(row, onto, corner, beyond);
}

const PixelBuffer& Gen2WorldRenderer::frame_of(const GameData& data, const SpriteRow& row) {
    const Gen2WorldSprite& sprite = *row.sprite;
    const bool icon = sprite.sprite_type == Gen2WorldSprite::TYPE_MON_ICON;
    // A new entry is empty until it is filled below. std::map does not move its entries, so a
    // returned reference stays good while more frames are added. Colours are not in the key, as
    // the frame holds only shades.
    const auto [frame, is_new] = frames_.try_emplace(
        {sprite.sprite_type, sprite.number, row.facing, row.frame, row.big_shape});
    if (is_new) {
        const SpriteData& sprites = data.sprites();
        const TileStrip tiles(icon ? sprites.overworld_icon_indices(sprite.icon_number)
                                   : sprites.overworld_sprite_indices(sprite.number));
        frame->second = row.big_shape == Gen2WorldSprite::BIG_SHAPE_NONE
                            ? SpriteImage::frame(sprite, tiles, row.facing, row.frame)
                            : SpriteImage::big_doll(tiles, row.big_shape);
    }
    return frame->second;
}

} // namespace tavrel
