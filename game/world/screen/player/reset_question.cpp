/*
 * Decides whether a reset or the closing of the game has to be confirmed first, and puts that
 * question into one overlay slot that both share. True tells the caller that a question is open
 * and it must wait, false that it may go ahead. `closing_asked` remembers which of the two
 * questions was opened last.
 */
#include "game/world/screen/player/reset_question.h"

#include "game/options/options.h"
#include "game/world/menus/start/start_menu.h"
#include "game/world/overworld/events/dispatch.h"
#include "game/world/overworld/events/phone_calls.h"
#include "game/world/screen/battles/battle_door.h"
#include "game/world/screen/map/gates.h"
#include "game/world/screen/player/player_menus.h"
#include "game/world/screen/world_saving.h"
#include "game/world/screen/world_stage.h"

namespace tavrel {
namespace {

bool is_told_something(const WorldStage& stage) {
    return stage.message.shown || script_busy(stage.world);
}

/// A text does not count if the first of the four buttons has brought it up: they never land in one
/// picture.
bool resets_at_once(const WorldStage& stage) {
    return stage.services.options.soft_reset_acknowledged || battle_under_way(stage) ||
           phone_ring_active(stage.world) ||
           (is_told_something(stage) && stage.pressed.acted == Button::NONE);
}

} // namespace

bool ask_before_reset(WorldStage& stage) {
    // A question that is already open stays as it is, whichever of the two it is.
    if (reset_question(stage)) {
        return true;
    }
    if (resets_at_once(stage)) {
        return false;
    }
    MenuWorld game = menu_world(stage);
    game.transition = nullptr; // it can be read in the middle of a fade
    // Worked out before the question opens, as it would otherwise count as an open overlay itself.
    const bool covers = overlay_open(stage) || is_told_something(stage);
    stage.closing_asked = false;
    open_menu(stage, OverlaySlot::RESET_QUESTION, open_reset_question(game, covers),
              [&stage](const MenuExit& exit) {
                  if (exit.kind == MenuExit::SOFT_RESET) {
                      restart(stage);
                  }
              });
    return true;
}

bool ask_before_closing(WorldStage& stage, const Then& close) {
    if (!play_is_unsaved(stage)) {
        return false;
    }
    // Only the question about closing is left standing; an open one about a reset is replaced by
    // it. The slot is checked as well because `closing_asked` stays true after the question has
    // gone.
    if (reset_question(stage) && stage.closing_asked) {
        return true;
    }
    MenuWorld game = menu_world(stage);
    game.transition = nullptr;
    stage.closing_asked = true;
    open_menu(stage, OverlaySlot::RESET_QUESTION, open_loss_question(game),
              [close](const MenuExit& exit) {
                  // Any other end just takes the question away, and `close` is not called.
                  if (exit.kind == MenuExit::LAUNCHER) {
                      close();
                  }
              });
    return true;
}

HandheldScreen* reset_question(const WorldStage& stage) {
    return stage.overlays.host(OverlaySlot::RESET_QUESTION);
}

} // namespace tavrel
