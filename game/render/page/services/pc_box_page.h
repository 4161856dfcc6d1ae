#pragma once

#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "game/core/picture.h"
#include "game/render/page/cells/cell_map.h"
#include "game/render/text/font.h"

namespace tavrel {

class GameData;

/// The storage box of the PC: its name, five creatures, a prompt, and what is known of the chosen
/// one. The creature's picture and the cursor are laid over the page by its owner.
class Gen2PcBoxPage {
public:
    static constexpr int LIST_HEIGHT = 5;
    static constexpr Rect PICTURE{8, 32, 56, 56}; ///< pixels in which the creature stands

    /// Null without a usable font.
    static std::unique_ptr<Gen2PcBoxPage> from_data(const GameData& data, int frame_style);

    struct Row {
        std::string name;
        bool cancel = false;
    };
    struct Mon {
        int level = 0;
        std::string gender; ///< "♂", "♀" or nothing
        std::string species;
        enum class Holds { NOTHING, ITEM, MAIL } holds = Holds::NOTHING;
    };
    struct Box {
        std::string name;
        bool arrows = false; ///< another box can be reached at either side
        std::vector<Row> rows;
        std::string prompt;
        std::optional<Mon> mon; ///< eggs tell nothing
    };
    PixelBuffer draw(const Box& box) const;

    /// The frame around a row, in tiles of the sheet "pc_select".
    std::vector<TileSprite> cursor(int row) const;

    /// Shows between which rows a creature is put.
    std::vector<TileSprite> insert_cursor(int row) const;

private:
    Gen2PcBoxPage(std::shared_ptr<const Gen2Font> font, int frame_style, TileStrip marks,
                  bool quenloe)
        : font_(std::move(font)), frame_style_(frame_style), marks_(marks), quenloe_(quenloe) {}

    std::shared_ptr<const Gen2Font> font_;
    int frame_style_;
    TileStrip marks_; ///< mail, item, arrow right, arrow left
    bool quenloe_;
};

} // namespace tavrel
