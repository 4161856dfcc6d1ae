#pragma once

#include <memory>
#include <vector>

#include "game/core/bytes.h"
#include "game/core/picture.h"
#include "game/render/page/cells/cell_map.h"
#include "game/render/page/films/figure.h"
#include "game/render/text/font.h"

namespace tavrel {

class GameData;

/// The trade movie of the second generation at a moment, as the handheld's video memory holds it.
struct TradeMovieView {
    static constexpr int MAP_SIDE = 32;      ///< of both tile maps, row by row
    static constexpr int PLAIN_ORDER = 0xE4; ///< colours in their own order

    ByteView background, window;
    int scroll_x = 0;        ///< of the background
    Point window_at{7, 144}; ///< as its registers hold it: 7 is the left edge

    /// Things that fly about, the first in front.
    std::vector<PlacedFigure> figures;

    int background_order = PLAIN_ORDER, object_order = PLAIN_ORDER;
    bool in_tube = false; ///< the cable has colours of its own

    // The creature that is shown: its box of 7 x 7 tiles, and which of them each code takes.
    const PixelBuffer* creature = nullptr;
    ByteView creature_tiles;
    Palette creature_palette;

    enum class Objects { BALL, BUBBLE } objects = Objects::BALL; ///< what is loaded
    int icon_species = 0; ///< who rides the cable; 253 is an egg
};

/// Draws the trade movie frame by frame.
class Gen2TradeAnimationPage {
public:
    /// What flies about, by number.
    static std::span<const Figure> figures();

    /// Null without the movie's graphics or a font.
    static std::unique_ptr<Gen2TradeAnimationPage> from_data(const GameData& data, int frame_style);

    Picture picture(const TradeMovieView& movie);

private:
    Gen2TradeAnimationPage(const GameData& data, std::shared_ptr<const Gen2Font> font,
                           int frame_style);

    /// Tiles that objects take their numbers from.
    struct Loaded {
        int first = 0;
        TileStrip sheet;
    };
    std::vector<Loaded> loaded_objects(const TradeMovieView& movie);
    void draw_background(const TradeMovieView& movie, PixelBuffer& shades) const;
    void draw_tile(const TradeMovieView& movie, int code, PixelBuffer& into, Point at) const;
    void draw_objects(const TradeMovieView& movie, const PixelBuffer& background, Picture& picture);

    const GameData& data_;
    std::shared_ptr<const Gen2Font> font_;
    int frame_style_;
    CodeTiles tiles_;
    TileStrip ball_, poof_, cable_, bubble_;
    Palette tube_;
    int icon_species_ = -1;
    SharedBytes icon_;
};

} // namespace tavrel
