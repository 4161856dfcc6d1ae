/*
 * Drives the text box of a menu that speaks. Words go in through `say`, and button presses turn
 * the pages until no text is left; from then on they reach `act` of the derived menu.
 */
#include "game/world/menus/speaking_part.h"

#include "game/world/menus/menu_screen.h"
#include "game/world/menus/pack/pack_menu_habits.h"

namespace tavrel {

void set_speed(Gen2TextBox& box, const MenuScreen& menu, LetterSpeed speed) {
    // Both flags are written each time, so the speed of an earlier text does not linger in the
    // box.
    box.instant =
        speed == LetterSpeed::INSTANT ||
        (speed == LetterSpeed::PACK && PackMenuHabits::of(menu.data()).texts_stand_at_once);
    box.accelerated = speed == LetterSpeed::ACCELERATED;
}

void click_on_pages(Gen2TextBox& box, MenuScreen& menu) {
    box.prompt_answered.listen([&menu](int effect) { menu.play(effect); });
}

SpeakingPart::SpeakingPart(MenuScreen& menu)
    : MenuPart(menu), box_(menu.game().services, menu.data()) {
    drawn_ = box_.redrawn.connect([&menu] { menu.redraw(); });
    click_on_pages(box_, menu);
    box_.visible = true;
}

void SpeakingPart::say(const std::string& text, LetterSpeed speed) {
    set_speed(box_, menu(), speed);
    box_.show_text(text, false);
    menu().redraw();
}

bool SpeakingPart::press(Button button) {
    if (!box_.has_text_left()) {
        return act(button);
    }
    // Other buttons do nothing here but still count as handled.
    if (button == Button::A || button == Button::B) {
        box_.advance();
    }
    return true;
}

} // namespace tavrel
