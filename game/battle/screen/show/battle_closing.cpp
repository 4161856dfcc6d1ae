/*
 * Ends a battle through a fixed row of steps, which go_on runs until one of them has something to
 * see or read. The caller calls again when that is done, and the loop picks up at the following
 * step. The first step fetches the earnings, which the prize, the pay day, the saving and the
 * final report then share. The capture, read but never changed here, decides whether the steps
 * about winning and losing apply. The last step hands the outcome to the host.
 */
#include "game/battle/screen/show/battle_closing.h"

#include "game/battle/rules/escape.h"
#include "game/core/log.h"
#include "game/core/text.h"
#include "game/gen1/layout/maps.h"

namespace tavrel {

void BattleClosing::go_on() {
    while (!finished()) {
        const Step step = step_;
        // Moved on before the step runs, so that a return resumes behind it. This relies on the
        // order of the enumerators: TELL is 7 and leads to FINISHED, 8, where the loop stops.
        step_ = static_cast<Step>(static_cast<int>(step_) + 1);
        switch (step) {
            case Step::MUSIC:
                // BattleCapture queues its own music for a catch. A draw is passed on as if
                // somebody had fled.
                if (!capture_.finished()) {
                    core_.play_victory_music(
                        {.winner = core_.battle.winner(),
                         .fled = core_.battle.has_fled() || core_.battle.is_draw()});
                }
                // Must come before the steps that read earnings_. A battle that was fled does not
                // count as won here, whoever the winner is.
                earnings_ =
                    core_.host.earnings(won() && !core_.battle.has_fled(), capture_.finished());
                break;
            case Step::PICTURE:
                if (decided() && show_trainer()) {
                    return;
                }
                break;
            case Step::LAST_WORD:
                if (decided() && last_word()) {
                    return;
                }
                break;
            case Step::BLACKOUT:
                if (decided() && black_out()) {
                    return;
                }
                break;
            case Step::PRIZE:
                if (decided() && prize()) {
                    return;
                }
                break;
            case Step::PAY_DAY:
                // Not tied to decided(), so scattered money is also picked up after a catch or a
                // draw.
                if (pay_day()) {
                    return;
                }
                break;
            case Step::KEEP:
                keep();
                // Without a message to confirm, the same call goes on to TELL.
                if (core_.awaits_press) {
                    return;
                }
                break;
            case Step::TELL:
                tell();
                return;
            case Step::FINISHED:
                return;
        }
    }
}

// This one defeat still brings the trainer back and keeps the screen from turning black before the
// last word.
bool BattleClosing::lost_to_first_rival() const {
    return core_.habits.defeat_is_told_here && !won() && !core_.battle.is_link_battle &&
           core_.battle.enemy_trainer_class == Gen1Layout::RIVAL1_CLASS;
}

bool BattleClosing::show_trainer() {
    const Battle& battle = core_.battle;
    // After a defeat the trainer comes back only where the battle goes on to mean something: in
    // the tower, where losing is allowed, or against the first rival.
    const bool returns =
        won() || battle.in_battle_tower || core_.order.can_lose || lost_to_first_rival();
    if (!battle.is_trainer_battle || battle.is_link_battle || !returns) {
        return false;
    }
    if (!won()) {
        core_.stage.view.map.clear({0, 0}, BattleTileMap::COLUMNS, 8);
    }
    core_.stage.view.enemy_trainer = battle.enemy_trainer_class;
    core_.stage.begin_trainer_return();
    return true;
}

bool BattleClosing::last_word() {
    // The screen turns black even if there is no text to say afterwards.
    if (core_.habits.defeat_is_told_here && !won() && !lost_to_first_rival()) {
        core_.stage.view.black = true;
    }
    const bool heard = won() || core_.habits.defeat_is_told_here || core_.battle.in_battle_tower ||
                       core_.order.can_lose;
    const std::string& text = won() ? core_.order.win_text : core_.order.loss_text;
    if (!heard || text.empty()) {
        return false;
    }
    core_.say(text);
    return true;
}

bool BattleClosing::black_out() {
    if (!core_.habits.defeat_is_told_here || won() || core_.battle.is_link_battle ||
        !core_.order.blacks_out) {
        return false;
    }
    core_.stage.view.black = true;
    // Unlike the other texts, this one holds up the steps only if it leaves something to press
    // for.
    core_.say(core_.order.blackout_text);
    return core_.awaits_press;
}

bool BattleClosing::prize() {
    const PrizeMoney& prize = earnings_.prize;
    // A prize of 0 or less is passed over together with its line about MOM.
    if (prize.shown <= 0) {
        return false;
    }
    const std::string line =
        filled("%s got ¥%d\nfor winning!", {core_.order.player_name, prize.shown});
    switch (prize.line) {
        case PrizeMoney::Line::KEPT_IT_ALL:
            core_.say(line);
            break;
        case PrizeMoney::Line::SENT_SOME_TO_MOM:
            core_.say(line + "\uE001Sent some to MOM!");
            break;
        // The last two cases replace the sentence with the amount; SENT_SOME_TO_MOM adds to it on
        // a new line.
        case PrizeMoney::Line::SENT_HALF_TO_MOM:
            core_.say("Sent half to MOM!");
            break;
        case PrizeMoney::Line::SENT_ALL_TO_MOM:
            core_.say("Sent all to MOM!");
            break;
    }
    return true;
}

bool BattleClosing::pay_day() {
    if (earnings_.pay_day <= 0) {
        return false;
    }
    core_.say(filled("%s picked up\n¥%d!", {core_.order.player_name, earnings_.pay_day}));
    return true;
}

// A failure is logged and told but not returned, so the steps still reach TELL and the host gets
// the same earnings.
void BattleClosing::keep() {
    // A save that cannot be written never takes back what was won.
    if (const Result kept = core_.host.keep(earnings_); !kept) {
        core_.services.log.error("battle", "Could not save battle result: " + kept.message);
        core_.say("The battle could\nnot be saved.\uE001It still counts.");
    }
}

void BattleClosing::tell() {
    using Outcome = BattleEnding::Outcome;
    const Battle& battle = core_.battle;
    const bool caught = capture_.finished();
    const bool forfeited = battle.is_link_battle && battle.has_fled();
    step_ = Step::FINISHED;
    // The order of the tests matters: a catch comes before everything, and fleeing a link battle
    // is a defeat even if the battle also counts as a draw. Only then does a draw become RAN.
    core_.host.finished({.outcome = caught             ? Outcome::CAUGHT
                                    : forfeited        ? Outcome::LOST
                                    : battle.is_draw() ? Outcome::RAN
                                    : won()            ? Outcome::WON
                                                       : Outcome::LOST,
                         .winner = battle.winner(),
                         .earnings = earnings_,
                         .roamers_move = roamers_move_on(core_.battle, caught),
                         .victory_music = core_.victory_music,
                         .nickname = capture_.nickname(),
                         .replaces = capture_.replaces()});
}

} // namespace tavrel
