/*
 * Finds the routine of a background effect by its number and runs it for one frame. It also holds
 * the two helpers with which routines claim a battler's screen lines and give them back. A BgStep
 * is built anew for every call, so whatever a routine has to remember must be kept in the effect's
 * bytes or in the stage.
 */
#include "game/battle/animation/bg_effect.h"

#include <iterator>

#include "game/battle/animation/bg_routine.h"

namespace tavrel {

namespace {

/// As the third edition counts them. The first two lack one.
constexpr int BODY_SLAM = 37;
// The place in this list is the effect's number, so adding or removing a routine renumbers all
// that follow.
constexpr BgRoutines::Routine* ROUTINES[] = {
    BgRoutines::end,
    BgRoutines::flash_inverted,
    BgRoutines::flash_white,
    BgRoutines::white_hues,
    BgRoutines::black_hues,
    BgRoutines::alternate_hues,
    BgRoutines::cycle_ob_pals,
    BgRoutines::cycle_mid_ob_pals,
    BgRoutines::cycle_bg_pals,
    BgRoutines::hide_mon,
    // 10
    BgRoutines::show_mon,
    BgRoutines::enter_mon,
    BgRoutines::return_mon,
    BgRoutines::surf,
    BgRoutines::whirlpool,
    BgRoutines::teleport,
    BgRoutines::night_shade,
    BgRoutines::battler_obj_1row,
    BgRoutines::battler_obj_2row,
    BgRoutines::double_team,
    // 20
    BgRoutines::acid_armor,
    BgRoutines::rapid_flash,
    BgRoutines::fade_to_light,
    BgRoutines::fade_to_black,
    BgRoutines::fade_to_light_repeating,
    BgRoutines::fade_to_black_repeating,
    BgRoutines::light_dark_repeating,
    BgRoutines::flash_mon_repeating,
    BgRoutines::fade_mons_to_black,
    BgRoutines::fade_to_white_and_back,
    // 30
    BgRoutines::fade_from_white,
    BgRoutines::shake_screen_x,
    BgRoutines::shake_screen_y,
    BgRoutines::withdraw,
    BgRoutines::bounce_down,
    BgRoutines::dig,
    BgRoutines::tackle,
    BgRoutines::body_slam,
    BgRoutines::wobble_mon,
    BgRoutines::remove_mon,
    // 40
    BgRoutines::wave_deform_mon,
    BgRoutines::psychic,
    BgRoutines::beta_send_out_1,
    BgRoutines::beta_send_out_2,
    BgRoutines::flail,
    BgRoutines::beta_pursuit,
    BgRoutines::rollout,
    BgRoutines::vital_throw,
    BgRoutines::start_water,
    BgRoutines::water,
    // 50
    BgRoutines::end_water,
    BgRoutines::vibrate_mon,
    BgRoutines::wobble_player,
    BgRoutines::wobble_screen,
};
static_assert(std::size(ROUTINES) == 54);

} // namespace

bool advance_bg_effect(AnimBgEffect& effect, AnimStage& stage) {
    // Without the third edition's extra effect, 37 means wobble_mon, which is 38 here. There the
    // highest number is 52, and 53 becomes 54 and is refused.
    const bool renumbered = !stage.tables.third_edition && effect.id >= BODY_SLAM;
    const std::size_t number = effect.id + (renumbered ? 1U : 0U);
    if (number >= std::size(ROUTINES)) {
        return false;
    }
    BgStep step{effect, stage};
    ROUTINES[number](step);
    return true;
}

void BgStep::take_lines(int line_register, int player_top) {
    const bool player = side() == Side::PLAYER;
    screen.line_register = static_cast<std::uint8_t>(line_register);
    screen.first_line = static_cast<std::uint8_t>(player ? player_top : 0);
    screen.end_line = player ? 94 : 54;
}

void BgStep::release_lines() {
    // Both belong together: the lines go back to normal, and the effect's id becomes 0, which
    // makes it inactive.
    screen.reset_lines();
    effect.end();
}

} // namespace tavrel
