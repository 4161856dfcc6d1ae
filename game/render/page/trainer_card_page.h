#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>

#include "game/core/picture.h"
#include "game/gen1/layout/field/events.h"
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
/// Each generation has a class of its own.
class Gen2TrainerCardPage {
public:
    enum class Side { STATUS, LEADERS };

    /// Null without the font or any of the card's tiles.
    static std::unique_ptr<Gen2TrainerCardPage> from_data(const GameData& data, bool female);
    virtual ~Gen2TrainerCardPage() = default;

    virtual Picture picture(const TrainerCard& card, Side side = Side::STATUS) const = 0;

    /// The same in shades.
    virtual PixelBuffer draw(const TrainerCard& card, Side side = Side::STATUS) const = 0;

protected:
    Gen2TrainerCardPage(const GameData& data, std::shared_ptr<const Gen2Font> font)
        : data_(data), font_(std::move(font)) {}

    static constexpr int BADGES = Gen1Layout::BADGE_COUNT;

    /// Where the eight leaders stand, four to a row.
    static constexpr Point badge_cell(int badge, int first_row) {
        return {2 + badge % 4 * 4, first_row + badge / 4 * 3};
    }

    TileStrip sheet(std::string_view name) const;
    void put(CellMap& map, Point cell, std::string_view text) const {
        map.put(cell, font_->encode(text));
    }
    void put_name(CellMap& map, std::string_view name) const;

    const GameData& data_;
    std::shared_ptr<const Gen2Font> font_;
};

} // namespace tavrel
