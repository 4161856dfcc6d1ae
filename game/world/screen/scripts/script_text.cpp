/*
 * Puts what a script says or asks into the text box and hands the player's press back to the event
 * queue. What the script waits for is read afresh from the world's pending input each time, while
 * stage.script_text keeps what must last in between: whether a press is due, a question whose menu
 * is still to come, and a text that stands until a sound ends. Going on runs the queue, shows its
 * results, and only then decides whether the box closes.
 */
#include "game/world/screen/scripts/script_text.h"

#include <memory>
#include <utility>

#include "game/core/sound/gen2_sfx.h"
#include "game/data/game_data.h"
#include "game/data/text/text_layout.h"
#include "game/world/overworld/events/dispatch.h"
#include "game/world/screen/scripts/script_habits.h"
#include "game/world/screen/scripts/script_menu.h"
#include "game/world/screen/scripts/script_requests.h"
#include "game/world/screen/scripts/script_results.h"
#include "game/world/screen/world_sounds.h"
#include "game/world/screen/world_stage.h"
#include "game/world/script/script_result.h"

namespace tavrel {
namespace {

template <typename T>
const T* awaited(const WorldStage& stage) {
    // The result points into the pending input itself and is no copy. It is null both when nothing
    // is pending and when the script waits for something other than T.
    const Pending* pending = pending_script_input(stage.world);
    return pending ? std::get_if<T>(pending) : nullptr;
}

/// The script goes on once a sound or a cry has ended.
bool somebody_listens(const WorldStage& stage) {
    const auto* wait = awaited<pending::Wait>(stage);
    return wait && (wait->is_heard || wait->what == pending::Wait::For::SOUND);
}

/// Where scripts close no text, it stays while they still speak, wait for a press, or let time
/// pass.
void close_text_if_over(WorldStage& stage) {
    // A shown message, an open menu and a question whose menu is still to come keep the box open
    // as well.
    if (!ScriptHabits::of(stage.data).texts_stay && !awaited<pending::Text>(stage) &&
        !awaited<pending::Button>(stage) && !awaited<pending::Wait>(stage) &&
        !stage.message.shown && !script_menu_open(stage) && stage.script_text.question.empty()) {
        stage.text_box.visible = false;
    }
    stage.redraw = true;
}

void go_on(WorldStage& stage) {
    // Raised before the results are shown, so that a text which arrives with them can still lower
    // it in show_script_text. Set afterwards, it would make a text that waits for nobody wait for
    // a press.
    stage.script_text.awaits_press = true;
    if (std::exchange(stage.windows.wall, std::nullopt)) {
        play_effect(stage, Gen2Sfx::SFX_READ_TEXT_2);
    }
    show_script_results(stage, run_event_queue(stage.world, true));
    // Has to come after the results, because it asks what the script waits for now, not what it
    // waited for before the press.
    close_text_if_over(stage);
}

// The text is only a view, so the string behind it must outlive the Question.
struct Question {
    std::string_view text;
    bool printed = true;
};

Question question_of(const WorldStage& stage) {
    if (const auto* choice = awaited<pending::Choice>(stage)) {
        return {choice->text, choice->printed};
    }
    const auto* menu = awaited<pending::Menu>(stage);
    return menu ? Question{menu->text, menu->printed} : Question{};
}

void open_menu(WorldStage& stage) {
    // Cleared first, or open_menu_of_printed_question would open the menu a second time and
    // close_text_if_over would keep the box for it.
    stage.script_text.question.clear();
    // The answer comes back later through this callback, which holds the stage by reference; the
    // stage must therefore outlive the menu.
    show_script_menu(stage, [&stage](const ScriptResults& results) {
        show_script_results(stage, results);
        close_text_if_over(stage);
    });
}

} // namespace

void show_script_text(WorldStage& stage, const pending::Text& text) {
    // A negative glyvane_wall means that no wall is involved. If the word cannot be shown on the
    // wall, the text goes into the box like any other.
    if (text.glyvane_wall >= 0 && show_wall_word(stage, text.text)) {
        stage.script_text.awaits_press = true;
        stage.text_box.visible = false;
        return;
    }
    // With neither flag set nobody has to press, and go_on_after_printed_text carries the script
    // on.
    stage.script_text.awaits_press = text.joy_wait || text.prompt;
    // The message keeps its box for now. The text is not lost: it is still pending, and
    // show_script_text_again can print it later.
    if (stage.message.shown && stage.message.keeps_box) {
        return;
    }
    stage.text_box.take_settings(stage.services.options);
    // A prompt alone passes true; a prompt together with joy_wait passes false, although a press
    // is due in both cases.
    stage.text_box.show_text(text.text, text.prompt && !text.joy_wait);
    if (text.at_once) {
        stage.text_box.finish();
    }
    stage.text_box.visible = true;
}

void show_script_text_again(WorldStage& stage) {
    if (const auto* text = awaited<pending::Text>(stage)) {
        show_script_text(stage, *text);
    }
}

void ask_question(WorldStage& stage) {
    const Question question = question_of(stage);
    // Without a waiting choice or menu the Question is empty, which leads here as well.
    if (question.text.empty() || question.printed) {
        open_menu(stage);
        return;
    }
    stage.script_text.awaits_press = true;
    // A question that is not empty marks that its menu is still owed;
    // open_menu_of_printed_question looks for it once the text has run out.
    stage.script_text.question =
        Gen2TextLayout::standing_page(question.text, Lettering::of(stage.data));
    stage.text_box.take_settings(stage.services.options);
    stage.text_box.show_text(question.text, false);
    stage.text_box.visible = true;
}

bool go_on_after_printed_text(WorldStage& stage) {
    // Each of these holds the script back. Once true is returned the queue has already run, so the
    // pending input may be another one.
    if (!stage.text_box.visible || stage.message.shown || stage.script_text.awaits_press ||
        stage.text_box.has_text_left() || !awaited<pending::Text>(stage)) {
        return false;
    }
    go_on(stage);
    return true;
}

void open_menu_of_printed_question(WorldStage& stage) {
    if (!stage.script_text.question.empty() && !stage.text_box.has_text_left()) {
        open_menu(stage);
    }
}

void press_on_script(WorldStage& stage) {
    // A press during a wait is dropped, not kept for later.
    if (pending_script_wait(stage.world) || stage.sound_wait.waiting) {
        return;
    }
    // The box has used up this press, so the same press does not also answer the script. Only a
    // text that waits for nobody goes on from here.
    if (stage.text_box.visible && stage.text_box.advance()) {
        go_on_after_printed_text(stage);
        return;
    }
    if (awaited<pending::Choice>(stage) || awaited<pending::Menu>(stage)) {
        open_menu(stage);
    } else if (pending_runtime_request(stage.world)) {
        answer_request(stage);
    } else {
        // Asked before go_on, since the button is no longer what the script waits for afterwards.
        if (awaited<pending::Button>(stage) && ScriptHabits::of(stage.data).presses_are_asked_for) {
            play_effect(stage, Gen2Sfx::SFX_READ_TEXT_2);
        }
        const bool stood = stage.text_box.visible;
        // The script may lead to another map, and a text that was read on the old one must not
        // come back there.
        const auto said_on = stage.world.map;
        stage.text_box.visible &= ScriptHabits::of(stage.data).texts_stay;
        go_on(stage);
        // Where texts do not stay, the box was hidden just above. If the script brought no new
        // text and now waits for a sound, the text that was read is put back until
        // close_text_once_heard takes it away.
        if (stood && !stage.text_box.visible && stage.world.map == said_on &&
            somebody_listens(stage)) {
            stage.text_box.visible = stage.script_text.stands_until_heard = true;
        }
    }
}

void close_text_once_heard(WorldStage& stage) {
    // The flag falls together with the box, so a text that was put back is closed once and later
    // calls do nothing.
    if (stage.script_text.stands_until_heard && !somebody_listens(stage)) {
        stage.text_box.visible = stage.script_text.stands_until_heard = false;
    }
}

} // namespace tavrel
