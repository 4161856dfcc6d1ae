#pragma once

#include "game/battle/screen/screen_habits.h"
#include "game/battle/screen/show/battle_colors.h"
#include "game/data/graphics/picture_data.h"
#include "game/render/host/screen_host.h"

namespace tavrel {

/// Draws the battle as the cartridges do.
///
/// Both battlers' pictures are cut from the background's tile map, so that whatever an animation
/// does to the map, hiding, sinking, sliding, is seen by itself. Each part is drawn anew only when
/// something that it shows has changed.
class Gen2BattlePicture {
public:
    /// The game data must outlive it.
    explicit Gen2BattlePicture(const GameData& data);

    /// Puts the view into the host's layers.
    void show(const BattleView& view, ScreenHost& host);

    const Gen2BattleColors& colors() const { return colors_; }

private:
    /// A battler's picture: its box's tiles and, right of them, those of its animation.
    struct Square {
        std::string key; ///< what it was made from
        PixelBuffer tiles;
    };
    /// A layer and what it was drawn from.
    struct Part {
        std::vector<int> key;
        Layer layer;
    };

    void make_square(const BattleView& view, Side side);
    PixelBuffer enemy_tiles(const BattleView& view) const;
    PixelBuffer player_tiles(const BattleView& view) const;
    PixelBuffer back_tiles(const PictureRef& picture) const;
    PixelBuffer doll_tiles(Side side) const;
    PixelBuffer small_tiles(Side side) const;

    bool passes(const BattleView& view, Side side) const;
    Layer passing(const BattleView& view, Side side);
    Layer battler(const BattleView& view, Side side);
    Layer panels(const BattleView& view);
    Layer hp_bar(const BattleView& view, Side side);
    Layer exp_bar(const BattleView& view);
    Layer party_balls(const BattleView& view);
    Layer sprites(const BattleView& view) const;

    void blend_tile(Picture& into, Point corner, const BattleView& view, const PixelBuffer& tile,
                    int attributes, Point at) const;
    PixelBuffer battler_tile(int tile) const;

    /// Redraws a part unless its inputs are the same as last time.
    template <typename Draw>
    Layer part(Part& part, const BattleView& view, std::vector<int> inputs, const Palette& palette,
               Draw draw);

    const GameData& data_;
    const ScreenHabits& habits_;
    Gen2BattleColors colors_;
    std::shared_ptr<const Gen2BattleHud> hud_;
    SharedPicture field_;
    PerSide<Square> squares_;
    bool spread_ = false; ///< what is bent is seen beyond the picture's edges
    PerSide<Part> battlers_, hp_bars_;
    Part panels_, exp_bar_, balls_;
};

} // namespace tavrel
