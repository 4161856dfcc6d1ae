#pragma once

#include <memory>
#include <optional>
#include <string>

#include "game/render/menu/menu_page.h"
#include "game/render/page/cells/cell_map.h"

namespace tavrel {

class GameData;

/// The card table at a moment.
struct CardFlipView {
    CellMap cells;
    PixelBuffer slots; ///< the palette of each cell
    int coins = 0;
    std::optional<int> framed_card; ///< 0 or 1, then no bet is marked
    std::optional<Point> bet;       ///< its cell on the board, 6 x 8
    std::string text;
    bool arrow = false; ///< the text waits for a press
    int yes_no = -1;    ///< the row of the question's cursor

    bool operator==(const CardFlipView&) const = default;
};

/// Draws the card game of the game corner.
class Gen2CardFlipPage {
public:
    static constexpr int FELT = 41;
    static constexpr Point CARD_AT[] = {{2, 0}, {2, 6}}; ///< cells of the two cards
    static constexpr Size BETS = {6, 8};

    /// Null for an edition without the game.
    static std::shared_ptr<const Gen2CardFlipPage> from_data(const GameData& data, int frame_style);

    /// The tiles of the board that the cartridge draws beside the cards, 11 x 12.
    const Bytes& board() const { return board_; }

    /// Frames and cursors are objects with colours of their own, as sprites on the map have them.
    Picture picture(const CardFlipView& view, const Palette& objects) const;

private:
    explicit Gen2CardFlipPage(std::shared_ptr<const Gen2MenuPage> menus)
        : menus_(std::move(menus)) {}

    void draw_code(int code, PixelBuffer& page, Point at) const;
    void draw_boxes(const CardFlipView& view, PixelBuffer& page) const;

    std::shared_ptr<const Gen2MenuPage> menus_;
    bool digits_lifted_ = false; ///< by a pixel, in the third edition
    Bytes board_;
    CodeTiles tiles_;
    TileStrip objects_;
    std::vector<Palette> palettes_;
};

} // namespace tavrel
