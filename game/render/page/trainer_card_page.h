#pragma once

#include <array>
#include <memory>
#include <string>

#include "game/core/picture.h"
#include "game/render/page/cells/cell_map.h"
#include "game/render/text/font.h"

namespace tavrel {

class GameData;

/// What a trainer card tells.
struct TrainerCard {
    std::string name;
    int id = 0, money = 0;
    bool has_velldex = false;
    int caught = 0; ///< species
    int hours = 0, minutes = 0;
    bool colon = true; ///< it blinks

    std::array<bool, 8> badges{}; ///< first generation
};

/// Draws the player's trainer card: one page in the first generation, a page of figures and one of
/// gym leaders in the second. Badges that the player owns are laid over the leaders by the screen.
class Gen2TrainerCardPage {
public:
    enum class Side { STATUS, LEADERS };

    /// Null without the font or any of the card's tiles.
    static std::unique_ptr<Gen2TrainerCardPage> from_data(const GameData& data, bool female);

    Picture picture(const TrainerCard& card, Side side = Side::STATUS) const;

    /// The same in shades.
    PixelBuffer draw(const TrainerCard& card, Side side = Side::STATUS) const;

    /// The world palette of a quarter of a badge in the first generation, where signs show it too.
    /// Quarters count from 0, row by row.
    static int gen1_badge_palette(int badge, int quarter);

private:
    Gen2TrainerCardPage(const GameData& data, std::shared_ptr<const Gen2Font> font, bool female);

    void load_gen1();
    void load_gen2();
    CellMap status_map(const TrainerCard& card) const;
    CellMap leaders_map(const TrainerCard& card) const;
    CellMap upper_half(const TrainerCard& card) const;
    CellMap gen1_map(const TrainerCard& card) const;

    const GameData& data_;
    std::shared_ptr<const Gen2Font> font_;
    bool gen1_, quenloe_, female_;
    CodeTiles status_tiles_, leader_tiles_; ///< the first generation has the former only
};

} // namespace tavrel
