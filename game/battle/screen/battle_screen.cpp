/*
 * Decides, again and again, which single thing a battle shows next. Frames and button presses both
 * lead to go_on(), which runs decide() until something has to be waited for: a movement, a text,
 * an open menu or a press. The parts share core_, whose goes_on flag asks for another look and
 * whose held text, lines and pending events are still to be shown. In a frame the parts move first
 * and the decision follows, so that it sees where they now stand.
 */
#include "game/battle/screen/battle_screen.h"

#include "game/battle/rules/escape.h"
#include "game/battle/rules/questions.h"
#include "game/core/mod_hooks.h"
#include "game/core/mods/mod_events.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/input/input_mods.h"
#include "game/input/vell_button.h"
#include "game/render/battle/battle_boxes.h"

namespace tavrel {

namespace {

/// More steps without a frame between them than any battle takes.
constexpr int MAX_STEPS = 1000;

} // namespace

Gen2BattleScreen::Gen2BattleScreen(const Services& services, const GameData& data,
                                   BattleOrder order, BattleHost& host)
    : HandheldScreen(services.options),
      core_(services, data, std::move(order), host),
      picture_(data),
      view_(core_, picture_),
      playback_(core_),
      entrance_(core_),
      menus_(core_),
      learning_(core_),
      switching_(core_, entrance_),
      bag_(core_, switching_),
      capture_(core_, switching_),
      closing_(core_, capture_),
      notes_(core_, menus_) {
    services.mods.events().set_battle_messages_open(true);
    // bag_ is built before capture_, so the way to the throw is tied here, once both exist. An
    // empty string means that the ball was accepted; only then, and only in a safari battle, is
    // the menu told of an action.
    bag_.throw_ball = [this](int ball) {
        std::string refusal = capture_.throw_ball(ball);
        menus_.note_safari_action(refusal.empty() && core_.is_safari());
        return refusal;
    };
    core_.resume = [this] {
        core_.goes_on = true;
        go_on();
    };
    entrance_.begin();
}

Gen2BattleScreen::~Gen2BattleScreen() {
    core_.services.mods.events().set_battle_messages_open(false);
    // An alarm still sounding would otherwise outlast the battle.
    core_.sounds.set_alarm(false);
}

int Gen2BattleScreen::start_menu_row() const {
    return core_.habits.start_rows[static_cast<std::size_t>(menus_.cursor())];
}

bool Gen2BattleScreen::part_open() const {
    return menus_.open() || learning_.open() || switching_.open() || bag_.open();
}

int Gen2BattleScreen::menu_cursor() const {
    return menus_.stage() == BattleMenus::Stage::MAIN ? core_.cursors.menu : -1;
}

int Gen2BattleScreen::move_cursor() const {
    return menus_.stage() == BattleMenus::Stage::MOVES ? core_.cursors.move : -1;
}

// A paused EXP bar counts even while moves() is true, for press_a() is what sets it running again.
bool Gen2BattleScreen::waits() const {
    const bool paused = core_.stage.exp_bar_paused();
    return !core_.text_prints() && (paused || !core_.moves()) &&
           (core_.awaits_press || core_.box.has_pages_left() || part_open() || paused);
}

// Frames.

void Gen2BattleScreen::advance_frame() {
    core_.box.advance_frame();
    if (core_.lesson) {
        press(core_.lesson->advance_frame(lesson_scene()));
    }
    turn_pages_over_the_link();
    learning_.advance_frame();
    switching_.advance_frame();
    bag_.advance_frame();

    // Taken before the stage and the animator move, so that the frame in which the last movement
    // ends can be told from one in which nothing moved.
    const bool moved = core_.moves();
    core_.stage.advance_frame(core_.text_prints());
    if (core_.stage.take_level_reached()) {
        core_.sounds.effect(Gen2Sfx::SFX_HIT_END_OF_EXP_BAR, true); // over that of the bar
        core_.level_due = true;
        if (!core_.awaits_press) { // what was gained is read first
            playback_.show_next();
        }
    }
    core_.animator.advance_frame(core_.text_prints());
    if (moved && !core_.text_prints()) {
        core_.unread = false;
    }
    const bool read = core_.runs_on && !core_.box.has_text_left();
    if ((moved || read) && !core_.moves()) {
        core_.goes_on = true;
    }
    go_on();
    update_alarm();
}

/// Nobody presses anything there: each page stands for a while, and a refusal leads back to its
/// list.
void Gen2BattleScreen::turn_pages_over_the_link() {
    const auto stands = [this] {
        return !core_.text_prints() && !core_.moves() &&
               (core_.awaits_press || core_.box.has_pages_left());
    };
    // The count falls only while a page stands. It must reach 0 before the press, because
    // press_a() ignores A while link_frames is above 0 and a press is awaited. From 3, two frames
    // pass and the third turns the page.
    if (core_.link_frames > 0 && stands() && --core_.link_frames == 0) {
        const bool more = core_.box.has_pages_left();
        press(Button::A);
        if (more) {
            core_.link_frames = core_.habits.link_text_frames;
        }
    }
}

void Gen2BattleScreen::update_alarm() {
    core_.sounds.set_alarm(core_.stage.low_health() && !core_.battle.is_over());
}

void Gen2BattleScreen::go_on() {
    // A call from within decide() returns at once instead of starting a second loop in the middle
    // of a pass; a goes_on raised there is still found by the running one.
    if (!std::exchange(deciding_, true)) { // the world may answer before it is done
        decide();
        deciding_ = false;
    }
}

/// What comes next, for as long as nothing has to be waited for.
void Gen2BattleScreen::decide() {
    // Each pass does one thing, and the loop ends unless something raises goes_on again. If
    // MAX_STEPS runs out, the flag stays raised and the next go_on() takes up from there.
    for (int step = 0; core_.goes_on && step < MAX_STEPS; ++step) {
        if (core_.runs_on && !core_.box.has_text_left()) {
            core_.runs_on = false;
        }
        // goes_on stays raised here, so the decision is only put off.
        if (core_.moves() || core_.stage.exp_bar_paused()) {
            return; // the end of the movement looks again
        }
        // Lowered before anything is done, so that what the steps below raise counts for the next
        // pass.
        core_.goes_on = false;
        if (core_.held) {
            const BattleCore::Held held = *std::exchange(core_.held, std::nullopt);
            core_.say(held.text, held.prompt);
            return;
        }
        if (core_.awaits_press || core_.runs_on || part_open() || finished()) {
            return;
        }
        // Reached only when no press is awaited, so the box with the new stats stands until then.
        core_.stage.level_up.reset();
        // Events still pending are played before the entrance takes its next step. An advance()
        // that returns false asks for another pass at once.
        if (core_.pending.empty() && entrance_.running()) {
            core_.goes_on = !entrance_.advance() || core_.goes_on;
            continue;
        }
        if (core_.pending.empty() && core_.lets_read()) {
            return;
        }
        if (!core_.lines.empty()) {
            core_.say(core_.lines.front());
            core_.lines.pop_front();
            capture_.line_shown();
            return;
        }
        if (core_.lets_mods_speak()) {
            return;
        }
        core_.animator.clear_sprites();
        if (!capture_.finished() && capture_.go_on()) {
            continue;
        }
        // No press was awaited further up, so one that is now was asked for in this very pass; the
        // closing must not begin over it.
        if (capture_.finished() && core_.awaits_press) {
            return;
        }
        // From here the order sets the priority: events first, then moves to learn, then a choice
        // the battle itself is waiting for, then the end, and the menu only when none of these
        // applies.
        if (!core_.pending.empty()) {
            playback_.show_next();
        } else if (learning_.begin()) {
            continue;
        } else if (core_.battle.pending_baton_pass == Side::PLAYER) {
            switching_.pick(BattleSwitching::Reason::BATON_PASS);
        } else if (core_.battle.pending_baton_pass == Side::ENEMY) {
            core_.play(pass_to(core_.battle, replacement_target(core_.battle, Side::ENEMY)));
        } else if (core_.battle.pending_mimic) {
            menus_.open_mimic();
        } else if (capture_.finished() || core_.battle.is_over()) {
            closing_.go_on();
        } else if (switching_.ask_about_offer() || switching_.replace_the_fallen() ||
                   menus_.answer_safari_action()) {
            continue;
        } else if (core_.battle.is_over()) {
            // is_over() was false two conditions up, so the calls in between must have ended the
            // battle; another pass reaches the closing.
            core_.goes_on = true;
        } else {
            menus_.open_menu();
        }
    }
}

// Buttons.

bool Gen2BattleScreen::handle_button(Button button) {
    // The lesson's own presses go to press() straight from advance_frame() and so get past this
    // test; only the player's are dropped.
    if (!core_.lesson || !core_.lesson->holds_pad(lesson_scene())) {
        press(button);
    }
    return true;
}

bool Gen2BattleScreen::handle_input(const InputEvent& event) {
    return !part_open() &&
           (core_.services.mods.of<InputMods>().handle_input(event) || view_.handle_input(event));
}

void Gen2BattleScreen::press(Button button) {
    if (button == Button::NONE) {
        return;
    }
    if (learning_.open()) {
        learning_.handle_button(button);
    } else if (switching_.open()) {
        switching_.handle_button(button);
    } else if (bag_.open()) {
        bag_.handle_button(button);
    } else if (menus_.open()) {
        switch (menus_.handle_button(button)) {
            case BattleMenus::Choice::PARTY:
                switching_.pick(BattleSwitching::Reason::PLAYER);
                break;
            case BattleMenus::Choice::PACK:
                bag_.open_bag();
                break;
            case BattleMenus::Choice::BALL:
                if (const auto balls = core_.host.balls(); balls.empty()) {
                    core_.say("You have no BALL!");
                } else if (const std::string refusal = bag_.throw_ball(balls.front().item);
                           !refusal.empty()) {
                    core_.say(refusal);
                }
                break;
            case BattleMenus::Choice::RUN:
                core_.take_turn(BattleAction::run_away());
                break;
            case BattleMenus::Choice::NONE:
                break;
        }
    } else if (VellButton::reads_on(button)) {
        press_a();
    }
    go_on();
}

void Gen2BattleScreen::press_a() {
    // Only the countdown may close this page. turn_pages_over_the_link() has brought link_frames
    // to 0 by the time it presses.
    if (core_.link_frames > 0 && core_.awaits_press) {
        return;
    }
    // A bar stopped at a level is handled before the test for movement below. Presses turn the
    // remaining pages first, then show a level that is due; with none due, the bar runs on unless
    // mods have something to say.
    if (core_.stage.exp_bar_paused()) {
        if (core_.box.advance()) {
            return;
        }
        core_.awaits_press = false;
        if (core_.level_due) {
            playback_.show_next();
        } else if (!core_.lets_mods_speak()) { // the bar waits for them, too
            core_.stage.resume_exp_bar();
            core_.sounds.effect(Gen2Sfx::SFX_EXP_BAR, true);
        }
        return;
    }
    if (core_.moves() || (core_.runs_on && core_.text_prints())) {
        return;
    }
    if (core_.box.advance()) {
        return;
    }
    if (!std::exchange(core_.awaits_press, false)) {
        return;
    }
    // Emptied before go_on(), so that a sound set there is kept for the following press.
    const int sound = std::exchange(core_.sound_after_press, 0);
    core_.goes_on = true;
    go_on();
    if (sound != 0) {
        core_.sounds.effect(sound, true); // the map's music would have silenced it
    }
}

CatchingLesson::Scene Gen2BattleScreen::lesson_scene() const {
    using Scene = CatchingLesson::Scene;
    return bag_.lists_items()                                            ? Scene::PACK
           : menus_.stage() == BattleMenus::Stage::MAIN                  ? Scene::MENU
           : core_.box.visible && !core_.text_prints() && !core_.moves() ? Scene::TEXT
                                                                         : Scene::NONE;
}

// The picture.

void Gen2BattleScreen::show(ScreenHost& host) {
    if (switching_.covers_screen() || bag_.covers_screen()) {
        core_.box.set_palette({}); // these pages are white
    }
    if (switching_.covers_screen()) {
        switching_.draw(host);
        host.display(core_.box.layer());
        return;
    }
    if (bag_.covers_screen()) {
        bag_.draw(host);
        return;
    }
    const BattleView view = core_.animator.look();
    view_.show(view, host);
    if (core_.habits.colors_lie_in_regions) {
        core_.ink = picture_.colors().gen1_text(view);
        core_.box.set_palette(core_.ink);
    }
    // While the intro slides, the box takes the offsets from entry 96 on, so its first line moves
    // by entry 96 of the view. The view's list must therefore hold at least 96 entries as long as
    // the intro runs.
    core_.box.set_raster_scx(core_.stage.intro_running()
                                 ? std::vector<int>(view.scroll_x.begin() + 96, view.scroll_x.end())
                                 : std::vector<int>());
    host.display(core_.box.layer());
    menus_.draw(host);
    learning_.draw(host);
    capture_.draw(host);
    switching_.draw(host);
    bag_.draw(host);
    if (const auto& stats = core_.stage.level_up; stats && core_.menus) {
        host.display(core_.menus->layer(
            Gen2BattleBoxes::level_up(core_.data),
            {.extras = Gen2BattleBoxes::level_up_texts(core_.data, *stats)}, core_.ink));
    }
    if (!core_.stage.intro_running() && !learning_.open() && !switching_.open() && !bag_.open() &&
        !capture_.asks_for_name()) {
        notes_.draw(host); // over everything
    }
}

} // namespace tavrel
