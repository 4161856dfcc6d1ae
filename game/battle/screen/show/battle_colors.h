#pragma once

#include <optional>

#include "game/battle/screen/battle_view.h"
#include "game/battle/screen/screen_habits.h"

namespace tavrel {

/// All colours of a battle: what each part of the view wears in its generation.
///
/// Palettes have four colours, the lightest first. A palette byte rearranges them: it names the
/// colour that each shade shows.
class Gen2BattleColors {
public:
    explicit Gen2BattleColors(const GameData& data);

    Palette picture(const BattleView& view, Side side) const;
    Palette panels(const BattleView& view) const;
    Palette hp_bar(const BattleView& view, int hp, int max_hp) const;
    Palette exp_bar() const;
    Palette party_balls() const;
    Color field() const { return field_; } ///< behind everything

    /// What the first generation's text is printed in.
    Palette gen1_text(const BattleView& view) const { return gen1_screen(view, PLAYER_MON); }

    /// For a pixel of a sprite, which in the first generation takes its colours from the place
    /// where it lands.
    Palette sprite(const BattleView& view, int attributes, Point at) const;

    static Palette remapped(Palette palette, int shades);

private:
    // Regions of the first generation's screen.
    static constexpr int PLAYER_BAR = 0, ENEMY_BAR = 1, PLAYER_MON = 2, ENEMY_MON = 3;

    std::optional<Palette> override_of(const BattleView& view) const;
    Palette species(const BattleView& view, Side side) const;
    Palette gen1_screen(const BattleView& view, int region) const;
    int region_at(Point at) const;

    const GameData& data_;
    const ScreenHabits& habits_;
    bool has_colors_ = false;
    Color field_ = WHITE;
    PixelBuffer regions_; ///< first generation: which palette each cell takes
};

} // namespace tavrel
