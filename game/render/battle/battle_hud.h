#pragma once

#include <memory>
#include <span>
#include <string>

#include "game/render/battle/battle_tiles.h"
#include "game/render/text/font.h"

namespace tavrel {

/// What a status box of the battle says.
struct BattlerPanel {
    std::string name;
    int level = 0;
    std::string status; ///< "PSN": shown in place of the level
    std::string gender; ///< "♂", "♀", a space for those without one; empty: no sign at all
    int hp = 0, max_hp = 0;
    bool caught = false; ///< the player has one already

    bool operator==(const BattlerPanel&) const = default;
};

/// Draws status boxes with the cartridge's tiles, at their places on the screen. Everything goes
/// into pages of shades; whoever shows them colours the bars.
class Gen2BattleHud {
public:
    // The label that a bar begins with, in cells.
    static constexpr Point ENEMY_BAR{2, 2}, PLAYER_BAR{10, 9}, EXP_BAR{10, 11};

    /// Null if the cartridge lacks the font or one of the tile sheets.
    static std::shared_ptr<const Gen2BattleHud> from_data(const GameData& data);

    void draw_enemy(PixelBuffer& into, const BattlerPanel& panel) const;
    void draw_player(PixelBuffer& into, const BattlerPanel& panel) const;

    /// An empty bar with its label, and what is lit of it.
    void draw_bar_frame(PixelBuffer& into, Point cell, int cap) const;
    void draw_hp_bar(PixelBuffer& into, Point cell, int hp, int max_hp) const;
    void draw_exp_bar(PixelBuffer& into, int pixels, Point cell = EXP_BAR) const;

    void draw_level(PixelBuffer& into, Point cell, int level) const;

    /// A party's balls: 0 well, 1 with a status, 2 fainted, 3 an empty place.
    struct Ball {
        Point at; ///< in pixels
        int look = 0;
        bool operator==(const Ball&) const = default;
    };
    void draw_party_balls(PixelBuffer& into, std::span<const Ball> balls) const;

    const Gen2BattleTiles& tiles() const { return tiles_; }
    const Gen2Font& font() const { return *font_; }

private:
    struct Habits; ///< of a generation
    static const Habits FIRST_GENERATION, SECOND_GENERATION;

    Gen2BattleHud(const GameData& data, Gen2BattleTiles tiles, std::shared_ptr<const Gen2Font> font,
                  const Habits& habits);

    void draw_name(PixelBuffer& into, Point cell, const std::string& name) const;
    void draw_level_line(PixelBuffer& into, Point cell, Point gender_cell,
                         const BattlerPanel& panel) const;

    Gen2BattleTiles tiles_;
    std::shared_ptr<const Gen2Font> font_;
    const Habits& habits_;
    TileStrip balls_;
};

} // namespace tavrel
