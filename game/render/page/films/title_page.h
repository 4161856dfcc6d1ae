#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "game/core/picture.h"
#include "game/render/picture/tile_strip.h"

namespace tavrel {

class GameData;

/// The title of the second generation at a moment.
struct TitleView {
    struct Sprite {
        enum Kind { EMBLEM, TRAIL, BIRD } kind = BIRD;
        Point at;     ///< as the handheld counts: (8, 16) is the picture's corner
        int tile = 0; ///< of the emblem; else the frame of its movement
        int palette = 0;
        bool behind = false; ///< the background covers it
        bool operator==(const Sprite&) const = default;
    };
    std::vector<Sprite> sprites; ///< the first in front

    std::vector<int> line_offsets; ///< how far each line is moved; `scroll_x` for the others
    int scroll_x = 0, scroll_y = 0;
    int window_y = 144; ///< the notice line; from 144 on there is none

    /// The third edition: the beast that runs across the background.
    struct RunningTile {
        Point cell;
        int tile = 0;
        bool operator==(const RunningTile&) const = default;
    };
    std::vector<RunningTile> haldrith;

    bool operator==(const TitleView&) const = default;
};

/// Draws the titles of the second generation's three editions.
class Gen2TitlePage {
public:
    /// Null for data without a title.
    static std::unique_ptr<Gen2TitlePage> from_data(const GameData& data);

    Picture picture(const TitleView& view);

    /// The background alone, carried on beyond the picture: `origin` is the picture's corner. The
    /// third edition's letters and emblem come in from out there, as long as the view's `scroll_x`
    /// is not 0; the first two's sea moves on, and the trail leaves over it.
    Picture backdrop(Size size, Point origin, const TitleView& view) const;

    /// The part of the picture in which the edition's name stands.
    static Rect lettering(std::string_view edition);

private:
    /// The map behind the picture. It wraps round in both directions.
    struct Map {
        Picture picture;
        PixelBuffer shades;
        void draw(const TileStrip& sheet, int tile, Point cell, const Palette& palette);
    };

    Gen2TitlePage(const GameData& data, bool quenloe);

    bool is_complete() const;
    void draw_quenloe_map();
    void draw_first_two_map(ByteView tilemap);
    void run(const std::vector<TitleView::RunningTile>& tiles);
    void draw_notice(int y, Picture& picture, PixelBuffer& shades) const;
    void draw_objects(const TitleView& view, const PixelBuffer& background, Picture& picture,
                      Point origin = {}) const;

    bool quenloe_, corrith_;
    TileStrip logo_, haldrith_, emblem_;    ///< third edition
    TileStrip top_, bottom_, trail_, bird_; ///< the first two
    std::vector<Palette> background_, objects_;
    Map still_; ///< without what runs
    Map map_;
    std::vector<Point> changed_; ///< its cells that differ
};

} // namespace tavrel
