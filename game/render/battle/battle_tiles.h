#pragma once

#include <optional>
#include <string_view>

#include "game/gen1/layout/font.h"
#include "game/render/picture/tile_strip.h"

namespace tavrel {

class GameData;

/// The tiles of a screen under the codes that the cartridge's own screens draw them with: bars,
/// edges of boxes, signs. Each screen has its page of them.
class Gen2BattleTiles {
public:
    // The same in both generations.
    static constexpr int EXP_BAR_FIRST_PARTIAL = 85, CAUGHT_BALL = 93;
    static constexpr int LEVEL = 110, PLAYER_BOTTOM_LEFT = 111, PLAYER_SIDE = 115;
    static constexpr int ENEMY_CORNER = 116, HUD_BOTTOM = Gen1Layout::HUD_BOTTOM_CODE;
    static constexpr int PLAYER_BOTTOM_RIGHT = 119, ENEMY_BOTTOM_RIGHT = 120;

    // Of stats pages.
    static constexpr int STATS_DIVIDER = 49, PAGE_SQUARE_SMALL = 54, PAGE_SQUARE_LARGE = 58;
    static constexpr int SHINY = 63, EXP_BAR_LEFT_CAP = 64, EXP_BAR_RIGHT_CAP = 65;
    static constexpr int GEN1_LINE_ARROW = 111, GEN1_TO = 112, GEN1_ID = 115, GEN1_NUMERO = 116;
    static constexpr int GEN1_LINE_HORIZONTAL = 118, GEN1_LINE_CORNER = 119;
    static constexpr int GEN1_LINE_VERTICAL = 120, GEN1_RULE = 122;

    // What differs.
    int hp_label = 96, hp_label_end = 97;
    int hp_bar_empty = 98; ///< followed by bars with 1 to 8 lit pixels
    int hp_bar_end = 107;  ///< of the foe's bar; the player's is the next
    int enemy_side = 109;

    // Nothing if one of the page's sheets is missing.

    static std::optional<Gen2BattleTiles> battle_page(const GameData& data);
    static std::optional<Gen2BattleTiles> stats_page(const GameData& data);
    static std::optional<Gen2BattleTiles> gen1_index_page(const GameData& data);

    /// Codes that the page lacks draw nothing.
    void draw(int code, PixelBuffer& into, Point at) const;
    void draw_run(int code, int count, PixelBuffer& into, Point at) const;
    void draw_run_down(int code, int count, PixelBuffer& into, Point at) const;

private:
    /// A run of a sheet's tiles, copied to a place of the page. A count of 0 is all of them.
    struct Piece {
        std::string_view sheet;
        int code, first = 0, count = 0;
    };
    static std::optional<Gen2BattleTiles> assemble(const GameData& data, int first, int last,
                                                   std::initializer_list<Piece> pieces);

    int first_ = 0;
    PixelBuffer tiles_; ///< side by side
};

} // namespace tavrel
