/*
 * Holds what the parts of a battle's screen share, and queues what the rules have decided until it
 * is shown. open_turn() and take_turn() get a list of events from the rules, which play() puts
 * into `pending` before it sets `goes_on`. Texts go through say(), whose flags tell whether the
 * box waits for a press, runs on or is still unread. Since the battle is ahead of the picture,
 * names() reads the stage's panels, and show_exp() undoes what is still pending.
 */
#include "game/battle/screen/battle_core.h"

#include <algorithm>

#include "game/battle/ai/enemy_choice.h"
#include "game/battle/rules/battle_habits.h"
#include "game/battle/rules/battle_music.h"
#include "game/battle/rules/turn_flow.h"
#include "game/core/mod_hooks.h"
#include "game/core/mods/mod_events.h"
#include "game/core/numbers.h"
#include "game/core/random.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/trainer_data.h"
#include "game/data/game_data.h"
#include "game/data/world/sound_data.h"
#include "game/gen1/layout/audio.h"
#include "game/gen1/layout/field/events.h"
#include "game/gen2/layout/creatures/trainers.h"
#include "game/growth/status.h"
#include "game/options/options.h"

namespace tavrel {

// Members are built in the order the header declares them: `order` has to precede `battle`, which
// refers to what order.battle points to, and `sounds` and `stage` the animator that is given both.
// The listener below captures `this`, so a core must stay where it was built.
BattleCore::BattleCore(const Services& services, const GameData& data, BattleOrder the_order,
                       BattleHost& host)
    : services(services),
      data(data),
      host(host),
      order(std::move(the_order)),
      battle(*order.battle),
      habits(ScreenHabits::of(data)),
      words(BattleWords::of(data)),
      sounds(data, services.sound),
      texts(data),
      box(services, data),
      menus(Gen2MenuPage::from_data(data, services.options.textbox_frame)),
      stage(data, sounds),
      animator(data, stage, sounds) {
    battle.battle_scene_on = services.options.battle_scene;
    battle.battle_style_set = services.options.battle_style_set;
    animator.wild_battle = is_wild();
    animator.scenes_on = battle.battle_scene_on;
    box.prompt_answered.listen([this](int effect) {
        if (!battle.is_link_battle) {
            sounds.effect(effect);
        }
    });
    box.visible = true;
    box.show_text("", false);
    if (order.tutorial) {
        lesson.emplace(data, order.tutor);
        order.player_name = lesson->teacher_name;
        if (habits.lessons_have_their_speed) {
            box.letter_frames = Gen2Options::TEXT_DELAY_MED;
        }
    }
}

void BattleCore::play(BattleEvents events) {
    if (battle.losses_last && std::ranges::any_of(events, [](const BattleEvent& event) {
            return event.type == BattleEventType::FAINTED && event.side == Side::PLAYER;
        })) {
        host.somebody_lost(); // before it is seen: whoever leaves now must not get him back
    }
    // assign() replaces the queue, so events still pending would be lost. take_turn() therefore
    // appends the turn to what came before it and plays both at once. An empty list sets `goes_on`
    // too.
    pending.assign(std::make_move_iterator(events.begin()), std::make_move_iterator(events.end()));
    goes_on = true;
}

bool BattleCore::open_turn() {
    if (battle.turn_begun) {
        return false;
    }
    BattleEvents opening = begin_turn(battle);
    // The slot is kept for next_enemy_action(). Without this habit it stays at -1, and the enemy
    // chooses when the turn is played.
    if (battle.habits.enemies_choose_early) {
        enemy_slot_ = choose_enemy_slot(battle);
    }
    if (opening.empty()) {
        return false;
    }
    play(std::move(opening));
    return true;
}

void BattleCore::take_turn(const BattleAction& action, BattleEvents before) {
    // If the battle is over by now, no turn is played and only `before` is shown.
    if (!battle.is_over()) {
        const BattleAction enemy = next_enemy_action();
        BattleEvents events = take_actions(battle, action, enemy);
        std::ranges::move(events, std::back_inserter(before));
    }
    play(std::move(before));
}

BattleAction BattleCore::next_enemy_action() {
    // The slot is taken out, so that it serves for one turn. With 2 kept and the turn still begun,
    // the enemy uses 2; with -1, or if turn_begun is off, it chooses now.
    const int chosen = std::exchange(enemy_slot_, -1);
    return enemy_action(battle,
                        chosen >= 0 && battle.turn_begun ? chosen : choose_enemy_slot(battle));
}

void BattleCore::say(std::string_view text, bool prompt) {
    awaits_press = prompt && !text.empty();
    runs_on = unread = !prompt && !text.empty();
    // With link frames to count, the box is told not to prompt although awaits_press stays true:
    // the text goes on by itself. At 0 it prompts as usual.
    link_frames = battle.is_link_battle ? habits.link_text_frames : 0;
    box.visible = true;
    box.show_text(text, awaits_press && link_frames == 0);
}

bool BattleCore::lets_read() {
    constexpr int READING_FRAMES = 40;
    if (!std::exchange(unread, false)) {
        return false;
    }
    animator.wait(READING_FRAMES);
    return true;
}

bool BattleCore::lets_mods_speak() {
    const std::string said = services.mods.events().take_battle_message();
    if (said.empty()) {
        return false;
    }
    // If the line before has only now begun its pause, say() would replace it in the box. The new
    // one is held instead, with the prompt that Held has by default.
    if (lets_read()) {
        held = {said};
    } else {
        say(said);
    }
    return true;
}

std::string BattleCore::enemy_trainer_name() const {
    if (!order.trainer_name.empty()) {
        return order.trainer_name;
    }
    const TrainerParty* party =
        data.trainers().trainer_party(battle.enemy_trainer_class, order.trainer_index);
    return party == nullptr ? "" : party->name;
}

std::string BattleCore::enemy_trainer_label() const {
    const int number = battle.enemy_trainer_class;
    // A number of 0 or less has to be settled here, since below it would be looked up as a class.
    // There, "Sailor" and "Huey" would become "Sailor Huey".
    const bool by_name = number <= 0 || battle.is_link_battle || habits.trainers_go_by_name ||
                         is_one_of(number, Gen2Layout::RIVAL_CLASSES);
    const std::string name = enemy_trainer_name();
    if (by_name) {
        return name.empty() ? "Enemy" : name;
    }
    return data.trainers().trainer_class(number).name + " " + name;
}

BattleNames BattleCore::names() const {
    return {stage.view.shown_panel(Side::ENEMY).name, stage.view.battlers[Side::PLAYER].panel.name,
            enemy_trainer_label(), order.player_name};
}

BattleTextContext BattleCore::text_context() const {
    return {.names = names(),
            .trainer_battle = battle.is_trainer_battle,
            .link_battle = battle.is_link_battle,
            .winner = battle.winner(),
            .faints_for_good = battle.losses_last,
            .defeated_text = order.defeated_text};
}

void BattleCore::meet(int species, int glyvane_form) {
    enemy_seen_before = order.seen_before.contains(species);
    if (!battle.in_battle_tower && !battle.is_link_battle) {
        host.enemy_seen(species, glyvane_form);
    }
}

bool BattleCore::player_stays_back() const {
    return is_safari() || battle.battle_type == BattleType::TUTORIAL ||
           battle.battle_type == BattleType::DEBUG;
}

void BattleCore::play_victory_music(const BattleEvent& event) {
    if (victory_music_spent_ || event.fled || event.winner == Side::ENEMY ||
        battle.is_link_battle) {
        return;
    }
    // Set before the silent case, so silence uses up the one chance as well.
    victory_music_spent_ = true;
    if (event.silent) {
        sounds.music(0);
        return;
    }
    if (habits.victories_have_own_banks) {
        const bool leader =
            order.leads_gym || battle.enemy_trainer_class == Gen1Layout::RIVAL3_CLASS;
        victory_music = is_wild() ? Gen1Layout::MUSIC_DEFEATED_WILD_MON
                        : leader  ? Gen1Layout::MUSIC_DEFEATED_GYM_LEADER
                                  : Gen1Layout::MUSIC_DEFEATED_TRAINER;
        Sound music = data.sounds().gen1_sound(Gen1Layout::VICTORY_MUSIC_BANK, victory_music);
        music.kind = SoundKind::MUSIC;
        music.restart = true;
        sounds.port().play(music);
        return;
    }
    // The member of the same name hides the function, hence the qualified call.
    victory_music = tavrel::victory_music(battle.enemy_trainer_class);
    sounds.music(victory_music);
}

void BattleCore::click() {
    sounds.effect(Gen2Sfx::SFX_READ_TEXT_2);
}

void BattleCore::refresh_panels() {
    for (const Side side : SIDES) {
        stage.set_status(side, battle.mon(side).status);
    }
}

void BattleCore::show_exp(int index, std::size_t ahead) {
    // The rules know the end of the turn already. What is still to be told undoes it.
    const BattleMon& mon = battle.party(Side::PLAYER)[index];
    int level = mon.level, exp = mon.exp;
    // Goes from the last event back, so the earliest untold one decides. Say the member has level
    // 6 and 150 EXP, and EXP_GAINED (amount 50, exp 150) and GREW_LEVEL (old_level 5) are pending:
    // the bar shows level 5 with 100 EXP. With `ahead` at 1 the gain counts as told, and only the
    // level is undone.
    for (std::size_t i = pending.size(); i > ahead; --i) {
        const BattleEvent& later = pending[i - 1];
        if (later.index == index && later.type == BattleEventType::GREW_LEVEL) {
            level = later.old_level;
        } else if (later.index == index && later.type == BattleEventType::EXP_GAINED) {
            exp = later.exp - later.amount;
        }
    }
    stage.set_exp(exp_bar_pixels(mon.growth_rate(), level, exp, battle.rules));
}

} // namespace tavrel
