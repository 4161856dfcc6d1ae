#pragma once

#include <array>

#include "game/battle/animation/battle_tile_map.h"
#include "game/core/screen_frame.h"

namespace tavrel {

/// What a running animation changes on the screen besides its sprites: how far the picture is
/// scrolled, as a whole or line by line, its palettes, its tiles, and what has become of each
/// battler's picture.
///
/// The fields are the handheld's own registers: bytes that wrap.
class Gen2BattleAnimBackground {
public:
    using Lines = std::array<std::uint8_t, 256>;
    using PaletteMaps = std::array<std::uint8_t, 8>;

    static constexpr int SCREEN_LINES = 144;

    /// Which register the lines replace while the screen is drawn.
    static constexpr int NO_REGISTER = 0, SCY = 66, SCX = 67, BGP = 71;

    /// A palette byte names the colour that each of four shades shows. This one changes nothing.
    static constexpr int IDENTITY = 228;

    /// A line with this value shows nothing.
    static constexpr int OFF_SCREEN = 144;

    Lines lines{};  ///< as shown
    Lines backup{}; ///< as effects prepare them for the end of the frame
    std::uint8_t line_register = NO_REGISTER;
    std::uint8_t first_line = 0, end_line = 0; ///< the window that an effect works on

    std::uint8_t scx = 0, scy = 0;
    std::uint8_t bgp = IDENTITY, obp0 = IDENTITY, obp1 = IDENTITY;

    /// How each palette shows its shades. Of the background's, 0 belongs to the player's picture
    /// and 1 to the enemy's; an object's is that of its attributes.
    PaletteMaps bg_palette_maps, ob_palette_maps;

    BattleTileMap map;

    struct Battler {
        bool visible = true;
        PointF shift;     ///< in pixels
        double scale = 1; ///< of its full size
    };
    PerSide<Battler> battlers;

    Gen2BattleAnimBackground();

    /// How many lines the window has; 0 stands for all 256 where lines are filled.
    int window_length() const { return static_cast<std::uint8_t>(end_line - first_line); }

    /// Writes one value into all lines that the screen may show.
    void set_lines(int value);

    /// Writes one value into the window.
    void fill_window(int value);

    /// Lowers the picture in the window, whose first lines then show nothing.
    void sink_window(int depth);

    /// Shows the lines that have been prepared, if they replace a register. The handheld changes
    /// it at the end of a line, so each counts from the next line on.
    void push_lines();

    /// Brings the palette maps up to date with the registers that have changed.
    void request_palettes();
    void set_bg_palettes(int value);
    void set_ob_palettes(int value);

    /// Changes one battler's colours, and those of objects cut from its picture. The registers know
    /// nothing of it.
    void set_battler_palettes(Side side, int value);

    void reset_lines();
    void reset_video();

    /// What each visible line adds to a scroll register, SCX or SCY; empty if nothing is scrolled.
    std::vector<int> scrolled_lines(int scroll_register) const;

    /// For renderers that draw a battler in one piece: how far its lines are moved on average.
    PointF window_offset(Side side) const;

private:
    std::uint8_t applied_bgp_ = IDENTITY, applied_obp0_ = IDENTITY;
};

} // namespace tavrel
