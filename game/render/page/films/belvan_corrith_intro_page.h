#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <span>

#include "game/render/page/films/figure.h"

namespace tavrel {

class GameData;

/// The opening movie of the first two second-generation editions at a moment.
struct BelvanCorrithIntroView {
    enum class Cutscene { NONE, WATER, GRASS, FIRE } cutscene = Cutscene::NONE;

    ByteView map; ///< 32 x 32 tile numbers
    int scroll_x = 0, scroll_y = 0;
    ByteView line_scrolls; ///< `scroll_y` of each line, where they differ

    using Colours = std::array<std::uint16_t, 4>;
    Colours background{};
    std::array<Colours, 2> objects{};

    std::span<const PlacedFigure> figures;
};

/// Draws that movie: shellfish and a sea serpent, a singer in the grass, and the three starters
/// before a dragon's fire.
class Gen2BelvanCorrithIntroPage {
public:
    /// What its actors look like, by number.
    static std::span<const Figure> figures();

    /// Null without the movie's graphics.
    static std::unique_ptr<Gen2BelvanCorrithIntroPage> from_data(const GameData& data);

    Picture picture(const BelvanCorrithIntroView& movie) const;

private:
    explicit Gen2BelvanCorrithIntroPage(const GameData& data);

    /// What a cutscene has loaded.
    struct Sheets {
        TileStrip low, high; ///< of the background: the tiles up to 127, and those behind them
        TileStrip objects;
    };
    std::array<Sheets, 4> sheets_;
    std::array<PixelBuffer, 3> starters_; ///< their pictures, tile by tile
};

} // namespace tavrel
