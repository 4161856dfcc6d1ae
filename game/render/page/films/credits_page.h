#pragma once

#include <memory>

#include "game/core/picture.h"
#include "game/gen2/layout/screens/cutscenes.h"
#include "game/render/page/cells/cell_map.h"
#include "game/render/text/font.h"

namespace tavrel {

class GameData;

/// How the ending credits stand at a moment.
struct CreditsView {
    static constexpr int NO_BANNER = -1;

    CellMap map{CellMap::BLANK};
    int scroll = 0; ///< to the left: of the borders; in the first generation of the middle

    // Second generation
    int scene = 0;          ///< which colours
    int banner = NO_BANNER; ///< the block of tiles of the creature above

    // First generation
    enum class Sheet { NONE, COPYRIGHT, THE_END };
    Sheet sheet = Sheet::NONE; ///< whose tiles the map's higher codes mean
    int order = 0;             ///< in which the four colours stand
    int mon = 0;               ///< the species that comes in behind the text

    bool operator==(const CreditsView&) const = default;
};

/// Draws the credits. Each generation has a class of its own. The game data must outlive it.
class CreditsPage {
public:
    // Codes of the map besides the letters.
    static constexpr int BANNER = 0, BANNER_TILES = Gen2Layout::CREDITS_MON_FRAME_TILES,
                         BORDER_BOTTOM = Gen2Layout::CREDITS_BORDER_FIRST_CODE,
                         BORDER_TOP = BORDER_BOTTOM + 4,
                         THE_END = Gen2Layout::CREDITS_THE_END_FIRST_CODE, SHEET = 96;
    static constexpr int BLACK_CELL = 126; ///< first generation

    static constexpr int BORDER_ROW = 4;
    static int lower_border_row(bool quenloe) { return quenloe ? 17 : 13; }

    /// The first generation's middle, in cells: that which moves.
    static constexpr Rect GEN1_MIDDLE{0, 4, CellMap::COLUMNS, 10};

    /// Null where the cartridge lacks a piece.
    static std::unique_ptr<CreditsPage> from_data(const GameData& data);
    virtual ~CreditsPage() = default;

    virtual Picture picture(const CreditsView& view) const = 0;

    /// What stands around that picture on a larger screen, where its corner is at `at`: creatures
    /// and borders go on to the edges. The first generation's come and go, so there only the bands
    /// go on, in the shade.
    virtual Picture surroundings(const CreditsView& view, Size size, Point at) const = 0;

protected:
    static constexpr int WIDTH = CellMap::COLUMNS * TILE, HEIGHT = CellMap::ROWS * TILE; ///< pixels
    static constexpr std::size_t COLORS = 4;

    CreditsPage(const GameData& data, std::shared_ptr<const Gen2Font> font);

    const GameData& data_;
    std::shared_ptr<const Gen2Font> font_;
    TileStrip copyright_, the_end_;
};

} // namespace tavrel
