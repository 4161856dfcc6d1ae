#pragma once

#include "game/input/button.h"
#include "game/render/page/games/card_flip_page.h"

namespace tavrel {

/// The table of the card game, laid out in cells: the felt on which two cards lie, and the board
/// with a lamp for each deal and a mark for each card that has been turned up.
///
/// A card is 4 x its number, counted from 0, + its creature.
class CardFlipTable {
public:
    explicit CardFlipTable(ByteView board);

    void renew(); ///< with every lamp out and every mark gone
    void light_lamp(int deal);
    void clear_cards();

    void lay_face_down(int slot);
    void lay_face_up(int slot, int card);
    void take_away(int slot);

    /// `pair_marked`: so is the same creature with the other number of the pair.
    void mark_discarded(int card, bool pair_marked);

    const CellMap& cells() const { return cells_; }
    const PixelBuffer& slots() const { return slots_; } ///< the palette of each cell

private:
    static Rect area_of(int slot);
    void lay(int slot, const std::uint8_t (&tiles)[30]);

    Bytes board_;
    CellMap cells_{Gen2CardFlipPage::FELT};
    PixelBuffer slots_{CellMap::COLUMNS, CellMap::ROWS};
};

/// What a bet covers. Bets stand on a grid of 6 x 8 cells: the first two rows are pairs of
/// creatures and creatures, the first two columns pairs of numbers and numbers.
namespace CardFlipBets {

inline constexpr Point START = {2, 2};

/// Coins won when the card is turned up.
int payout(Point bet, int card);

/// Where a direction leads; the same cell where it leads nowhere. A cursor on a pair goes to its
/// first cell all the same, so `from` may change.
Point moved(Point& from, Button direction);

} // namespace CardFlipBets
} // namespace tavrel
