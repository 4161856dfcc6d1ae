#pragma once

#include "game/render/page/trainer_card_page.h"

namespace tavrel {

/// The first generation's trainer card: a page with the player's picture, money, time and badges.
class Gen1TrainerCardPage : public Gen2TrainerCardPage {
public:
    Gen1TrainerCardPage(const GameData& data, std::shared_ptr<const Gen2Font> font);
    bool complete() const { return !tiles_.empty(); }

    Picture picture(const TrainerCard& card, Side side) const override;
    PixelBuffer draw(const TrainerCard& card, Side side) const override;

    /// The world palette of a quarter of a badge, in which signs show it too. Quarters count from
    /// 0, row by row.
    static int badge_palette(int badge, int quarter);

private:
    CellMap map(const TrainerCard& card) const;

    CodeTiles tiles_;
};

} // namespace tavrel
