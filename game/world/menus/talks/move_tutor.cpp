/*
 * Starts the lesson of a tutor and ends the screen with a value for the script: 0 if a text comes
 * back, 255 if it is empty.
 */
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/pack/move_teaching.h"
#include "game/world/menus/talks/service_talks.h"

namespace tavrel {

void talk_with_move_tutor(MenuScreen& menu, int move) {
    constexpr int LEARNED = 0, CANCELLED = 255;
    teach_from_tutor(menu, move, [&menu](const std::string& text) {
        menu.party_changed();
        menu.leave({.script_value = text.empty() ? CANCELLED : LEARNED,
                    .last_text = text,
                    .read_first = true});
    });
}

} // namespace tavrel
