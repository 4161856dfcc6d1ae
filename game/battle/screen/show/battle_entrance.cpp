/*
 * Brings both sides onto the screen at the start of a battle. begin fills the view and starts the
 * intro, then plan writes the whole entrance into the queue steps_. advance takes steps from its
 * front, runs the immediate ones in a row and stops at one that takes time, so it is to be called
 * again when that has ended. enter can put a further step at the front while the queue is being
 * worked off. The rows of party balls are also used later, when a trainer has to replace a
 * creature.
 */
#include "game/battle/screen/show/battle_entrance.h"

#include <algorithm>

#include "game/battle/rules/entrances.h"
#include "game/battle/rules/questions.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/gen1/layout/field/companion.h"
#include "game/growth/status.h"

namespace tavrel {

namespace {

constexpr int BEFORE_PLAYER_FRAMES = 40, TRAINER_FRAMES = 20;

/// Where a side's party balls lie, in pixels, and the frame under them, in cells.
struct BallRow {
    // The ball of slot 0; the others follow at intervals of step.
    Point first;
    int step;
    // The frame's upper end; its edge runs one row below, towards the middle of the screen.
    TileCell corner;
    int end_tile;
};
// The enemy's row runs to the left, with slot 0 at x 64 and slot 1 at 56; the player's runs to the
// right from 88 to 96 and on.
constexpr BallRow ENEMY_BALLS{{64, 16}, -8, {1, 2}, 120};
constexpr BallRow PLAYER_BALLS{{88, 80}, 8, {18, 10}, 111};
constexpr int EDGE_TILE = 118, EDGE_TILES = 8;

// The result is the number of the ball's look, 0 to 3. An empty slot must be tested first, before
// it is read, and fainting comes before status, so a fainted member with a status left shows as
// fainted.
int ball_of(const Party& party, int slot) {
    enum { WELL, AILING, FAINTED, EMPTY };
    return !party.has(slot)           ? EMPTY
           : party[slot].is_fainted() ? FAINTED
           : party[slot].status != 0  ? AILING
                                      : WELL;
}

} // namespace

void BattleEntrance::begin() {
    BattleStage& stage = core_.stage;
    const Battle& battle = core_.battle;
    stage.set_up(battle);
    // The mark for a species caught before is shown in wild battles only.
    stage.view.battlers[Side::ENEMY].panel.caught = core_.is_wild() && core_.order.caught_before;
    if (core_.order.ghost != BattleOrder::Ghost::NONE) {
        stage.view.special_pic = "ghost";
    }
    // 0 stands for no trainer, so that the creature's own picture is seen.
    stage.view.enemy_trainer = !battle.is_trainer_battle ? 0
                               : battle.is_link_battle && core_.habits.link_opponents_are_players
                                   ? BattleView::LINK_OPPONENT
                                   : battle.enemy_trainer_class;
    const bool girl = core_.order.player_is_girl;
    stage.view.player_colors = girl ? "nerra" : "tovan";
    // The tutor in a tutorial comes before the common look; otherwise the picture has the same
    // name as the colours.
    stage.view.player_backpic = core_.order.tutorial              ? core_.order.tutor
                                : core_.habits.players_look_alike ? "player"
                                                                  : stage.view.player_colors;
    core_.told = battle.annotation_state();
    core_.show_exp(battle.party(Side::PLAYER).active);
    core_.say("");
    stage.begin_intro();
    plan();
}

// The texts are made now, with the names as they stand at the start, and not when their step is
// reached. Where the player sends somebody out, a plain wild battle gives ENTER, SHOW_BALLS, SAY,
// CLEAR_BALLS, SHOW_PANEL and WAIT, then SLIDE, SAY, ENTER and SHOW_PANEL for the player.
void BattleEntrance::plan() {
    const BattleNames names = core_.names();
    const bool trainer = core_.battle.is_trainer_battle;
    const bool ghost = core_.order.ghost != BattleOrder::Ghost::NONE;
    const BattleMon& enemy = core_.battle.enemy();
    core_.meet(enemy.species, glyvane_form_of(enemy));
    steps_.clear();
    // A trainer's creature enters later, after the challenge. A wild ghost gets no ENTER step at
    // all, so show_entrance is not run for it.
    if (trainer) {
        steps_.push_back({Step::SHINE});
    } else if (!ghost) {
        steps_.push_back({Step::ENTER, Side::ENEMY});
    }
    steps_.push_back({Step::SHOW_BALLS});
    steps_.push_back(
        {.kind = Step::SAY,
         .text = trainer ? core_.texts.challenge(names)
                         : core_.texts.wild_announcement(names, core_.battle.battle_type, ghost)});
    // A hidden ghost keeps its picture; another kind is unveiled between two texts, and only the
    // second names the species.
    if (core_.order.ghost == BattleOrder::Ghost::HIDDEN) {
        steps_.push_back({.kind = Step::SAY, .text = "Darn! The GHOST\ncan't be ID'd!"});
    } else if (ghost) {
        steps_.push_back({.kind = Step::SAY,
                          .text = core_.data.items().item(Gen1Layout::ITEM_ORVEX_SCOPE).name +
                                  "\nunveiled the\uE001GHOST's identity!"});
        steps_.push_back({Step::UNVEIL});
        steps_.push_back({.kind = Step::SAY,
                          .text = "Wild " + core_.texts.species_name(core_.battle.enemy().species) +
                                  "\nappeared!"});
    }
    steps_.push_back({Step::CLEAR_BALLS});
    if (trainer) {
        // The trainer has to leave before the creature can take the same place.
        steps_.push_back({Step::SLIDE, Side::ENEMY});
        steps_.push_back({.kind = Step::SAY,
                          .text = core_.texts.sent_out(names, core_.battle.enemy().display_name()),
                          .prompt = false});
        steps_.push_back({Step::ENTER, Side::ENEMY});
    }
    steps_.push_back({Step::SHOW_PANEL, Side::ENEMY});
    steps_.push_back({Step::WAIT});
    // If the player stays back, the plan ends with the enemy's panel and the pause.
    if (!core_.player_stays_back()) {
        steps_.push_back({Step::SLIDE, Side::PLAYER});
        const int line = static_cast<int>(send_out_line(core_.battle, Side::PLAYER));
        steps_.push_back({.kind = Step::SAY,
                          .text = core_.texts.send_out(line, core_.battle.player().display_name()),
                          .prompt = false});
        steps_.push_back({Step::ENTER, Side::PLAYER});
        steps_.push_back({Step::SHOW_PANEL, Side::PLAYER});
    }
}

// True means that a step is under way and has to end before the next call; false means that the
// queue is empty.
bool BattleEntrance::advance() {
    BattleStage& stage = core_.stage;
    while (!steps_.empty()) {
        // Taken out of the queue before it runs, since enter may push a new step to the front.
        const Step step = std::move(steps_.front());
        steps_.pop_front();
        switch (step.kind) {
            case Step::SHOW_BALLS:
                add_balls(Side::PLAYER);
                if (core_.battle.is_trainer_battle) {
                    add_balls(Side::ENEMY);
                }
                break;
            case Step::CLEAR_BALLS:
                stage.view.party_balls.clear();
                stage.view.party_border.clear();
                break;
            case Step::SHINE:
                core_.animator.play_effect(Gen2Sfx::SFX_SHINE, TRAINER_FRAMES);
                return true;
            case Step::SAY:
                core_.say(step.text, step.prompt);
                return true;
            case Step::SLIDE:
                stage.begin_slide(step.side);
                return true;
            case Step::ENTER:
                enter(step.side);
                return true;
            case Step::LIVELY:
            case Step::LIVELY_SLOW:
                // If no picture animation starts, the cry that was kept in the step is played as
                // an ordinary event.
                if (!stage.begin_front_picture(step.kind == Step::LIVELY
                                                   ? Gen2PicAnimation::Kind::MON_NORMAL
                                                   : Gen2PicAnimation::Kind::MON_SLOW)) {
                    core_.play({step.cry});
                }
                return true;
            case Step::SHOW_PANEL:
                stage.view.battlers[step.side].panel_visible = true;
                break;
            case Step::WAIT:
                core_.animator.wait(BEFORE_PLAYER_FRAMES);
                return true;
            case Step::UNVEIL:
                stage.begin_unveiling();
                return true;
        }
    }
    return false;
}

void BattleEntrance::enter(Side side) {
    BattleStage& stage = core_.stage;
    // A wild creature is already in view, while others come out and first displace the picture of
    // their trainer.
    const bool comes_out = side == Side::PLAYER || core_.battle.is_trainer_battle;
    if (comes_out) {
        if (side == Side::ENEMY) {
            stage.view.enemy_trainer = 0;
        } else {
            stage.view.player_backpic.clear();
        }
        stage.clear_entering(side);
    }
    BattleEvents events;
    show_entrance(core_.battle, side, events, comes_out);

    // A picture that comes to life cries by itself.
    const auto cry = std::ranges::find(events, BattleEventType::CRY, &BattleEvent::type);
    // The cry is taken out of the events and kept in a step at the front, so it comes right after
    // them and before the next planned step. It must be copied before erase makes the iterator
    // invalid. Without battle scenes, or on the player's side, it stays among the events.
    if (side == Side::ENEMY && core_.battle.battle_scene_on && cry != events.end()) {
        steps_.push_front({.kind = comes_out ? Step::LIVELY_SLOW : Step::LIVELY, .cry = *cry});
        events.erase(cry);
    }
    core_.play(std::move(events));
}

// Appends to the view without clearing it, so that both sides can be shown together; whoever wants
// a fresh row clears it first.
void BattleEntrance::add_balls(Side side) {
    const BallRow& row = side == Side::ENEMY ? ENEMY_BALLS : PLAYER_BALLS;
    BattleView& view = core_.stage.view;
    for (int slot = 0; slot < Party::MAX_SIZE; ++slot) {
        view.party_balls.push_back({{row.first.x + slot * row.step, row.first.y},
                                    ball_of(core_.battle.party(side), slot)});
    }
    // The enemy's edge grows to the right: corner at 1, 2, edge piece at 1, 3, eight tiles in
    // columns 2 to 9 and the end in 10. The player's grows to the left from column 18 and ends in
    // column 9.
    const int inward = side == Side::ENEMY ? 1 : -1;
    const TileCell corner = row.corner;
    view.party_border.push_back({corner, core_.habits.ball_corner[side]});
    view.party_border.push_back({{corner.x, corner.y + 1}, core_.habits.ball_edge[side]});
    for (int i = 1; i <= EDGE_TILES; ++i) {
        view.party_border.push_back({{corner.x + i * inward, corner.y + 1}, EDGE_TILE});
    }
    view.party_border.push_back(
        {{corner.x + (EDGE_TILES + 1) * inward, corner.y + 1}, row.end_tile});
}

void BattleEntrance::show_enemy_balls() {
    if (core_.battle.is_trainer_battle && must_replace(core_.battle, Side::ENEMY)) {
        // The old balls and frame go first, or the new row would be added on top of them.
        core_.stage.view.party_balls.clear();
        core_.stage.view.party_border.clear();
        add_balls(Side::ENEMY);
    }
}

} // namespace tavrel
