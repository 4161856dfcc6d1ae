/*
 * Puts the saving dialogue on the screen as a menu part. The prompt decides what is said and when,
 * the text box prints it, and follow() brings the two together after a frame or a button handed to
 * the prompt. When the prompt has finished, the part closes itself and reports whether the game
 * was saved.
 */
#include "game/world/menus/start/save_question.h"

#include <utility>

#include "game/core/sound/gen2_sfx.h"
#include "game/input/vell_button.h"
#include "game/options/options.h"
#include "game/save/save_store.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/menus/speaking_part.h"
#include "game/world/overworld/overworld.h"

namespace tavrel {

SaveQuestion::SaveQuestion(MenuScreen& menu, Gen2SavePrompt::Kind kind,
                           std::function<void(bool)> decided, std::function<Result()> write)
    : MenuPart(menu),
      prompt_(kind, menu.world().player.name, std::move(write),
              !menu.game().save || menu.game().save->save_file_exists),
      decided_(std::move(decided)),
      box_(menu.game().services, menu.data()) {
    drawn_ = box_.redrawn.connect([&menu] { menu.redraw(); });
    click_on_pages(box_, menu);
    if (menu.game().store && menu.game().save) {
        // Holds references to the store and the save, so both have to live as long as the prompt
        // may call this.
        prompt_.when_replacing([&store = *menu.game().store, &save = *menu.game().save] {
            store.accept({save.game_id, save.rom_sha1}, save.slot);
        });
    }
    // Shows the first question at once. If the prompt already starts in SAVING, saving_ is still
    // unset here and is called by a later follow().
    follow();
}

// May close this part through end(), so callers do nothing with its members afterwards.
void SaveQuestion::follow() {
    if (prompt_.take_sfx()) {
        menu().play(Gen2Sfx::SFX_SAVE, true);
    }
    if (prompt_.finished()) {
        linger_ > 0 ? menu().hold_for_sound([this] { end(); }, linger_) : end();
        return;
    }
    if (saving_ && prompt_.step() == Gen2SavePrompt::Step::SAVING) {
        // Emptied as it is called, so it runs once even if a replaced save goes through SAVING
        // again.
        std::exchange(saving_, nullptr)();
    }
    const std::string text = prompt_.text();
    // Without this the box would start the same words anew with each frame.
    if (text == printed_) {
        return;
    }
    printed_ = text;
    box_.visible = true;
    box_.take_settings(menu().game().services.options);
    box_.instant = prompt_.letter_speed() == Gen2SavePrompt::Speed::INSTANT;
    // Comes after take_settings(), so that this speed wins over the player's own.
    if (prompt_.letter_speed() == Gen2SavePrompt::Speed::MEDIUM) {
        box_.letter_frames = Gen2Options::TEXT_DELAY_MED;
    }
    box_.show_text(text, false);
    menu().redraw();
}

// Takes what it needs into locals first, because the part may be gone after close().
void SaveQuestion::end() {
    const auto decided = std::move(decided_);
    const bool saved = !prompt_.refused();
    menu().close(*this);
    decided(saved);
}

bool SaveQuestion::press(Button button) {
    if (!box_.has_text_left()) {
        prompt_.press(button);
        follow();
    } else if (VellButton::reads_on(button)) {
        box_.advance();
    }
    return true;
}

void SaveQuestion::advance_frame() {
    box_.advance_frame();
    if (!prompt_.text_pending()) {
        // Not in the same frame as text_printed(): follow() has to see the prompt at frame 0,
        // where some kinds have their sound.
        prompt_.advance_frame(menu().game().services.sound);
    } else if (!box_.has_text_left()) {
        prompt_.text_printed();
    }
    follow();
}

std::vector<Layer> SaveQuestion::layers(const MenuOver& /*over*/) const {
    MenuOver over{.speech = speaker()};
    // Not negative only once the question stands in full, so YES and NO appear after its last
    // letter.
    if (answer_cursor() >= 0) {
        Gen2MenuBox box = Gen2MenuBox::yes_no();
        if (prompt_.step() == Gen2SavePrompt::Step::OVERWRITE || // where the START menu asks
            prompt_.step() == Gen2SavePrompt::Step::REPLACE) {
            box = Gen2MenuBox::from_coords(0, 7, 5, 11, box.flags);
        }
        over.choice = {box, YesNo::options(), answer_cursor()};
    }
    return over_menu(menu(), *this, over);
}

} // namespace tavrel
