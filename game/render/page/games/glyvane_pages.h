#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string_view>

#include "game/core/picture.h"
#include "game/core/screen_frame.h"
#include "game/render/page/cells/cell_map.h"
#include "game/render/text/font.h"

namespace tavrel {

class GameData;

/// The board of the ruins' sliding puzzle at a moment.
struct GlyvanePuzzleView {
    static constexpr int SIDE = 6, PIECES_ACROSS = 4;

    std::array<int, SIDE * SIDE> pieces{}; ///< from 1 to 16 in each cell, row by row; 0: none
    int cursor = 0;                        ///< the cell
    int held = 0;                          ///< the piece that is moved, or 0
    bool cursor_visible = true;            ///< it blinks
    bool box_text_visible = true;          ///< START and CANCEL

    bool operator==(const GlyvanePuzzleView&) const = default;
};

/// Draws the puzzle: a picture of 16 pieces, its frame, and the cursor or the piece in hand.
class Gen2GlyvanePuzzlePage {
public:
    /// Null for an edition without the puzzle. There are four pictures; further numbers repeat
    /// them.
    static std::unique_ptr<Gen2GlyvanePuzzlePage> from_data(const GameData& data, int puzzle);

    Picture picture(const GlyvanePuzzleView& view) const;
    Color ground() const; ///< of the stone around the board

    /// The tile in each cell of the screen.
    static CellMap tilemap(const GlyvanePuzzleView& view);

private:
    Gen2GlyvanePuzzlePage(PixelBuffer pieces, TileStrip cursor, TileStrip box, Palette palette);

    PixelBuffer pieces_; ///< their tiles side by side
    CodeTiles tiles_;
    Palette palette_;
};

/// The printer of the ruins: a letter form with a menu, or its stamp with the printer's status.
/// Slots 0 to 25 are the forms, the last one is vacant.
class Gen2GlyvanePrinterPage {
public:
    static constexpr int SLOTS = 27;

    /// Null without a font or the printer's signs.
    static std::unique_ptr<Gen2GlyvanePrinterPage> from_data(const GameData& data, int frame_style);

    Picture menu(int slot) const;
    Picture stamp(int slot, std::string_view status) const;

private:
    Gen2GlyvanePrinterPage(const GameData& data, std::shared_ptr<const Gen2Font> font,
                           int frame_style, TileStrip signs);

    void text(PixelBuffer& page, Point cell, std::string_view text) const;
    PixelBuffer form(int slot) const; ///< empty for a vacant slot

    const GameData& data_;
    std::shared_ptr<const Gen2Font> font_;
    int frame_style_;
    TileStrip signs_;
    Palette palette_;
};

/// A word on a wall of the ruins, written in the tiles of the map, in a frame over the screen.
namespace Gen2GlyvaneWall {

/// The palette slot of the map whose colours the letters have.
inline constexpr int PALETTE_SLOT = 5;

/// The four tiles of a letter, row by row, by their number in the map's tileset.
std::optional<std::array<int, 4>> letter_tiles(char letter);

/// None for a word with a letter that no wall has.
std::optional<Layer> layer(const GameData& data, int frame_style, std::string_view word,
                           const TileStrip& map_tiles, const Palette& palette);

} // namespace Gen2GlyvaneWall
} // namespace tavrel
