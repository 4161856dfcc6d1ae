/*
 * Plays the queue of battle events, core_.pending, onto the stage. show_next takes events from the
 * front until one needs time or reading, then returns; the next call goes on from there. An event
 * either goes to the animator through show_at_length, or apply changes the stage and its line is
 * said. Lines that meet a running bar or a fainting battler are put into core_.held. Experience
 * and levels also look ahead in the queue, so they rely on the current event having been taken off
 * it.
 */
#include "game/battle/screen/show/battle_playback.h"

#include <algorithm>

#include "game/battle/rules/battle_music.h"
#include "game/battle/rules/entrances.h"
#include "game/battle/screen/battle_mods.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/growth/experience.h"
#include "game/growth/status.h"

namespace tavrel {

namespace {

using Event = BattleEventType;

/// Lines of a hit, said as soon as its bar has run.
constexpr Event HIT_LINES[] = {Event::ENDURED_HIT, Event::ENDURED, Event::CRITICAL_HIT,
                               Event::EFFECTIVENESS};

} // namespace

void BattlePlayback::show_next() {
    while (!core_.pending.empty()) {
        if (core_.lets_mods_speak()) { // of what went by without words
            return;
        }
        core_.stage.level_up.reset();
        // Looks at the front event without taking it. If the item's line or the sound needs no
        // wait, the loop comes back to the same event with flight_ one stage further.
        if (tell_flight(core_.pending.front())) {
            if (core_.animator.running() || core_.awaits_press) {
                return;
            }
            continue;
        }
        // Text still unread must not be replaced by the next line. The event stays in the queue
        // and is met again on the next call.
        if (core_.unread &&
            !core_.texts.line(core_.pending.front(), core_.text_context()).empty()) {
            core_.lets_read();
            return;
        }
        // Taken off before it is applied, because award_end and levels_ahead count what is still
        // to come and must not find this event itself.
        BattleEvent event = std::move(core_.pending.front());
        core_.pending.pop_front();
        core_.level_due &= event.type != Event::GREW_LEVEL;
        event = told_to_mods(core_, std::move(event));
        if (!show_at_length(event)) {
            apply(event);
            const std::string line = core_.texts.line(event, core_.text_context());
            const bool prompt = !Gen2BattleTexts::runs_on(event);
            // Asked after apply, which may just have started a bar or a faint. The line is then
            // held instead of being said over it.
            const bool bars = core_.stage.hp_bars_running() || core_.stage.fainting();
            if (!line.empty() && bars) {
                core_.held = {line, prompt};
                return;
            }
            if (!line.empty()) {
                core_.say(line, prompt);
                return;
            }
            if (waits_on_bars()) {
                return;
            }
            continue;
        }
        if (core_.animator.running() || core_.awaits_press) {
            return; // a step that has ended already needs no wait
        }
    }
    // Reached when the queue has run dry without a stop; the returns above leave goes_on as it
    // was.
    core_.goes_on = true;
}

/// What goes before a flight's own line: first the item, then the sound.
bool BattlePlayback::tell_flight(const BattleEvent& event) {
    // flight_ keeps the place between calls. With an item, the first call names it, the second
    // plays the sound, and the third returns false and sets BEGINS again, so show_next goes on to
    // the flight's own line. Without an item the sound comes first.
    if (event.type != Event::FLED || flight_ == Flight::HEARD) {
        flight_ = Flight::BEGINS;
        return false;
    }
    if (event.how == RunMeans::ITEM && flight_ == Flight::BEGINS) {
        flight_ = Flight::ITEM_NAMED;
        core_.say(core_.texts.fled_with_item(event, core_.names()));
        return true;
    }
    flight_ = Flight::HEARD;
    core_.sounds.effect(Gen2Sfx::SFX_RUN, true);
    if (core_.habits.running_is_heard_out) {
        core_.animator.wait_for_sound();
    }
    return true;
}

// True means that the event has been handed over and show_next won't call apply for it. Statuses,
// annotation state or sfx carried by these types are therefore not applied.
bool BattlePlayback::show_at_length(const BattleEvent& event) {
    BattleAnimator& animator = core_.animator;
    switch (event.type) {
        case Event::CRY:
            core_.sounds.cry(event.side, event.species, event.zumbrel_clip);
            animator.wait_for_sound();
            return true;
        case Event::DELAY:
            animator.wait(event.frames);
            return true;
        case Event::SCREEN_SHAKE:
            animator.shake_screen(event.amplitude);
            return true;
        case Event::APPEAR_USER:
            animator.appear(event.side, event.raised);
            return true;
        case Event::DISAPPEAR_USER:
            animator.disappear(event.side);
            return true;
        case Event::ANIMATION:
            animator.begin(BattleAnimation::of(event));
            return true;
        default:
            return false;
    }
}

/// While a bar runs, the line of the hit is already taken off the queue.
bool BattlePlayback::waits_on_bars() {
    if (!core_.stage.hp_bars_running() && !core_.stage.fainting()) {
        return false;
    }
    // Takes one line of the hit at most; with a critical hit followed by effectiveness, the second
    // stays queued. The event is used up even if its line turns out empty.
    if (!core_.pending.empty() &&
        std::ranges::find(HIT_LINES, core_.pending.front().type) != std::end(HIT_LINES)) {
        BattleEvent hit = std::move(core_.pending.front());
        core_.pending.pop_front();
        hit = told_to_mods(core_, std::move(hit));
        const std::string line = core_.texts.line(hit, core_.text_context());
        if (!line.empty()) {
            core_.held = {line, true};
        }
    }
    return true;
}

void BattlePlayback::apply(const BattleEvent& event) {
    BattleStage& stage = core_.stage;
    if (event.statuses) {
        for (const Side side : SIDES) {
            stage.set_status(side, (*event.statuses)[side]);
        }
    }
    // An event without a state keeps the one told last.
    core_.told = event.annotation_state.value_or(core_.told);
    switch (event.type) {
        case Event::HP_BAR: {
            // Copied before set_hp overwrites the panel, as the bar runs from the old values. With
            // snap it doesn't run.
            const BattlerPanel before = stage.view.battlers[event.side].panel;
            stage.set_hp(event.side, event.hp, event.max_hp);
            if (!event.snap) {
                stage.run_hp_bar(event.side, before.hp, before.max_hp);
            }
            break;
        }
        case Event::FAINTED: {
            constexpr int CLIP_FAINTED = 3;
            const BattleEvent cry =
                cry_event(event.side, core_.battle.mon(event.side), CLIP_FAINTED);
            const bool cries =
                core_.habits.own_battler_cries_fainting && event.side == Side::PLAYER;
            stage.begin_faint(event.side, cries ? &cry : nullptr);
            break;
        }
        case Event::SUBSTITUTE_PIC:
            stage.view.battlers[event.side].substitute = event.raised;
            break;
        case Event::MINIMIZED:
            stage.view.battlers[event.side].minimized = true;
            break;
        case Event::BELL_CHIMED:
            stage.set_status(event.side, Gen2Status::NONE);
            break;
        case Event::SENT_OUT:
            apply_sent_out(event);
            break;
        case Event::HUD_DRAWN:
            stage.view.battlers[event.side].panel_visible = true;
            break;
        case Event::WILD_FLED:
            core_.sound_after_press = Gen2Sfx::SFX_RUN;
            break;
        case Event::TRANSFORMED: {
            BattleView::Battler& battler = stage.view.battlers[event.side];
            battler.species = event.species;
            battler.form = event.glyvane_form;
            battler.shiny = event.shiny;
            if (event.side == Side::PLAYER) {
                core_.cursors.move = 0;
            }
            break;
        }
        case Event::ENCORE_INFLICTED:
            // A negative slot leaves the cursor where it is.
            if (event.target == Side::PLAYER && event.slot >= 0) {
                core_.cursors.move = event.slot;
            }
            break;
        case Event::VICTORY_MUSIC:
            core_.play_victory_music(event);
            break;
        case Event::EXP_GAINED: {
            // Read before show_exp, which may move exp_pixels to the new place; the bar needs both
            // ends.
            const int before = stage.view.exp_pixels;
            if (event.index == core_.battle.party(Side::PLAYER).active) {
                core_.show_exp(event.index, award_end());
            }
            apply_exp(event, before);
            break;
        }
        case Event::GREW_LEVEL:
            apply_level(event);
            break;
        default:
            break;
    }
    if (event.sfx != 0) {
        core_.sounds.own_effect(event.sfx);
    }
}

void BattlePlayback::apply_sent_out(const BattleEvent& event) {
    BattleStage& stage = core_.stage;
    const bool enemy = event.side == Side::ENEMY;
    if (enemy) {
        core_.meet(event.species, event.glyvane_form);
        stage.view.party_balls.clear();
        stage.view.party_border.clear();
    } else {
        core_.cursors = {};
    }
    stage.clear_entering(event.side);
    BattleView::Battler& battler = stage.view.battlers[event.side];
    battler.species = event.species;
    battler.form = event.glyvane_form;
    battler.shiny = event.shiny;
    battler.substitute = battler.minimized = false;
    // The enemy's panel waits for HUD_DRAWN; the player's does too unless the habit shows it at
    // once.
    battler.panel_visible = !enemy && core_.habits.own_panel_comes_first;
    battler.panel.name = event.name;
    battler.panel.level = event.level;
    battler.gender = event.gender;
    battler.panel.gender = BattleMon::gender_glyph(event.gender);
    stage.set_hp(event.side, event.hp, event.max_hp);
    if (!enemy) {
        core_.show_exp(event.index);
    }
}

// The number of queued events before the next award, or the whole queue if there is none. Two
// GREW_LEVEL events followed by EXP_GAINED give 2.
std::size_t BattlePlayback::award_end() const {
    return static_cast<std::size_t>(
        std::ranges::find(core_.pending, Event::EXP_GAINED, &BattleEvent::type) -
        core_.pending.begin());
}

int BattlePlayback::levels_ahead(int index) const {
    return static_cast<int>(std::count_if(
        core_.pending.begin(), core_.pending.begin() + static_cast<std::ptrdiff_t>(award_end()),
        [index](const BattleEvent& event) {
            return event.type == Event::GREW_LEVEL && event.index == index;
        }));
}

void BattlePlayback::apply_exp(const BattleEvent& event, int before) {
    const int levels = levels_ahead(event.index);
    if (!core_.habits.experience_has_a_bar ||
        event.index != core_.battle.party(Side::PLAYER).active ||
        core_.stage.view.battlers[Side::PLAYER].panel.level >= Gen2Experience::MAX_LEVEL) {
        return;
    }
    // The bar fills once for each level gained and then runs to its final place: two levels and 10
    // pixels left over give full, full, 10. With no level and no change, neither bar nor sound
    // starts.
    std::vector<int> targets(static_cast<std::size_t>(levels), EXP_BAR_PIXELS);
    targets.push_back(core_.stage.view.exp_pixels);
    if (levels > 0 || targets.back() != before) {
        core_.stage.run_exp_bar(before, std::move(targets));
        core_.sounds.effect(Gen2Sfx::SFX_EXP_BAR, true);
    }
}

void BattlePlayback::apply_level(const BattleEvent& event) {
    if (event.index == core_.battle.party(Side::PLAYER).active) {
        BattlerPanel& panel = core_.stage.view.battlers[Side::PLAYER].panel;
        panel.level = event.new_level;
        const int max_hp = event.new_stats[Stat::HP];
        // HP grows by as much as the maximum does: 30 of 50 becomes 33 of 53.
        core_.stage.set_hp(Side::PLAYER, panel.hp + max_hp - event.old_stats[Stat::HP], max_hp);
    }
    if (core_.habits.experience_has_a_bar &&
        !core_.stage.exp_bar_paused()) { // else heard when the bar was full
        core_.sounds.effect(Gen2Sfx::SFX_HIT_END_OF_EXP_BAR, true);
    }
    // With several levels in one award, the new stats are set at the last one.
    if (levels_ahead(event.index) == 0) {
        core_.stage.level_up = event.new_stats;
    }
}

} // namespace tavrel
