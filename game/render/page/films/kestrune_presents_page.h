#pragma once

#include <memory>
#include <span>

#include "game/render/page/films/figure.h"

namespace tavrel {

class GameData;

/// The studio's movie at a moment.
struct PresentsView {
    /// Numbers of its figures. Up to the star each has several pictures, counted on from here.
    enum Figures { MORVIP = 0, SPARKLE = 11, STAR = 14, LOGO = 15 };
    std::span<const PlacedFigure> figures;

    int words = 0;         ///< how many are read
    int fade_step = -1;    ///< of the shape-shifter's colour, once it changes
    int logo_order = 0xF8; ///< in which the logo takes its colours
};

/// Draws the studio's movie of the second generation: the third edition's shape-shifter, or the
/// others' logo with its stars.
class Gen2KestrunePresentsPage {
public:
    /// Null without the movie's graphics.
    static std::unique_ptr<Gen2KestrunePresentsPage> from_data(const GameData& data);

    Picture picture(const PresentsView& movie) const;

private:
    Gen2KestrunePresentsPage(const GameData& data, bool quenloe);

    Palette palette_of(const ScreenObject& object, const PresentsView& movie) const;

    bool quenloe_;
    TileStrip words_;   ///< and the logo behind them
    TileStrip sprites_; ///< the shape-shifter, or stars
    Palette paper_, colours_, fade_;
};

} // namespace tavrel
