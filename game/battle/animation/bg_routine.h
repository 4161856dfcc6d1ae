#pragma once

#include <span>

#include "game/battle/animation/bg_effect.h"

namespace tavrel {

/// One frame of one effect, with what effects have in common.
struct BgStep {
    using Screen = Gen2BattleAnimBackground;

    AnimBgEffect& effect;
    AnimStage& stage;
    AnimScene& scene = stage.scene;
    Screen& screen = scene.background;

    std::uint8_t sine(int angle, int height) const { return stage.tables.wave.sine(angle, height); }
    std::uint8_t cosine(int angle, int height) const {
        return stage.tables.wave.cosine(angle, height);
    }

    /// Whom the effect happens to. Later stages may have changed the byte that says so.
    Side side() const {
        return (effect.turn ^ (scene.enemy_turn ? 1 : 0)) == 0 ? Side::ENEMY : Side::PLAYER;
    }

    /// Begins to move the lines of that side's picture. Those of the player begin at `player_top`.
    void take_lines(int line_register, int player_top = 47);

    /// Leaves the lines as they were and ends.
    void release_lines();
};

/// The effects by what they do; the table in bg_effect.cpp has their numbers.
namespace BgRoutines {

using Routine = void(BgStep&);

// bg_palettes.cpp
Routine flash_inverted, flash_white, white_hues, black_hues, alternate_hues, cycle_ob_pals,
    cycle_mid_ob_pals, cycle_bg_pals, rapid_flash, fade_to_light, fade_to_black,
    fade_to_light_repeating, fade_to_black_repeating, light_dark_repeating, flash_mon_repeating,
    fade_mons_to_black, fade_to_white_and_back, fade_from_white;

// bg_pictures.cpp
Routine end, hide_mon, show_mon, enter_mon, return_mon, battler_obj_1row, battler_obj_2row,
    remove_mon;

// bg_lines.cpp: something that is set up first and then done in every frame
Routine surf, whirlpool, teleport, night_shade, psychic, double_team, acid_armor, withdraw,
    bounce_down, dig, wave_deform_mon, start_water, water, end_water, beta_send_out_1,
    beta_send_out_2;

// bg_shakes.cpp
Routine shake_screen_x, shake_screen_y, tackle, body_slam, wobble_mon, flail, beta_pursuit, rollout,
    vital_throw, vibrate_mon, wobble_player, wobble_screen;

} // namespace BgRoutines

} // namespace tavrel
