#pragma once

#include "game/battle/animation/anim_player.h"
#include "game/battle/screen/show/battle_intro.h"
#include "game/growth/battle_mon.h"
#include "game/render/battle/battle_hud.h"

namespace tavrel {

/// Everything that the battle's picture shows, as it is now.
struct BattleView {
    using Screen = Gen2BattleAnimBackground;

    static constexpr int LINK_OPPONENT = -1; ///< in place of a trainer's class

    struct Battler {
        int species = 0;
        int form = 0; ///< of a letter creature, from 1
        bool shiny = false;
        bool substitute = false, minimized = false; ///< the doll, or the small picture

        int status = 0; ///< Gen2Status; its panel shows it as a word
        Gender gender = Gender::NONE;
        BattlerPanel panel;
        bool panel_visible = false;

        bool picture_visible = true; ///< for the next animation; the map holds what is seen

        // For renderers that draw whoever stands there in one piece.
        PointF offset;           ///< in pixels, from the usual place
        double scale = 1;        ///< while it grows out of its ball or shrinks into it
        bool walked_off = false; ///< the trainer
    };
    PerSide<Battler> battlers;

    int enemy_trainer = 0;      ///< whose picture stands for the enemy; 0: its battler
    std::string special_pic;    ///< "ghost" while the enemy is one
    int enemy_shades = -1;      ///< palette byte in place of the screen's; -1 for none
    std::string player_backpic; ///< who stands for the player; empty: the battler
    std::string player_colors = "tovan";

    /// A trainer is seen there, and no creature.
    bool shows_person(Side side) const {
        return side == Side::ENEMY ? enemy_trainer != 0 : !player_backpic.empty();
    }

    int exp_pixels = 0;
    std::vector<Gen2BattleHud::Ball> party_balls;
    struct BorderCell {
        TileCell cell;
        int code;
        bool operator==(const BorderCell&) const = default;
    };
    std::vector<BorderCell> party_border;

    bool grayscale = false; ///< while the battle opens
    bool black = false;     ///< the first generation after a loss

    BattleTileMap map;
    bool enemy_animated = false;         ///< the enemy's cells hold tiles of its moving picture
    std::vector<int> scroll_x, scroll_y; ///< of each line; empty: none
    Screen::PaletteMaps bg_palette_maps, ob_palette_maps;
    int obp0 = 240; ///< first generation

    std::vector<AnimSprite> sprites;
    std::vector<AnimTile> tiles; ///< for them
    std::vector<Gen2BattleIntro::Sprite> intro_sprites;

    /// Nobody reads there what a ghost really is.
    BattlerPanel shown_panel(Side side) const {
        BattlerPanel panel = battlers[side].panel;
        if (side == Side::ENEMY && !special_pic.empty()) {
            panel.name = GHOST_NAME;
        }
        return panel;
    }
    static constexpr std::string_view GHOST_NAME = "GHOST";

    BattleView() {
        bg_palette_maps.fill(Screen::IDENTITY);
        ob_palette_maps.fill(Screen::IDENTITY);
    }
};

} // namespace tavrel
