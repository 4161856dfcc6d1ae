/*
 * Makes up a game from formulas and plays random battles in it without a screen, noting states and
 * events that the rules should not bring about. tournament_game fills in species, moves, items,
 * trainers and matchups, and the draws in Tournament keep to the numbers filled there. play draws
 * a battle and then loops: an open question is answered first, otherwise both sides choose and
 * take a turn, and the events of either go to look_at. Findings gather in problems_, while battles
 * that run too long only raise stalemates_.
 */
#include "tests/battle/tournament.h"

#include <map>

#include "game/battle/ai/gen1_trainer_ai.h"
#include "game/battle/ai/trainer_ai.h"
#include "game/battle/moves/move_effect.h"
#include "game/battle/rules/battle_items.h"
#include "game/battle/rules/questions.h"
#include "game/battle/rules/turn_flow.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/gen1/layout/moves.h"

namespace tavrel {

namespace {

constexpr int SPECIES[] = {1, 2, 3, 4, 5, 6, 7, 8, 25, 83, 104, 113, 132, 201, 243};
// The % 17 used for species and moves relies on these 17 entries; list and number have to change
// together.
constexpr int TYPES[] = {0, 1, 2, 3, 4, 5, 7, 8, 9, 20, 21, 22, 23, 24, 25, 26, 27};
// 157 is prime, so move * 5 % 157 gives the moves 1 to 157 a different effect each, before
// KNOWN_MOVES replaces some. Move 32 gets 160 % 157 = 3.
constexpr int EFFECT_COUNT = 157;
constexpr int MAX_TURNS = 3000;
constexpr int STRUGGLE = 165;
constexpr int RECOIL_BYTE = 48; ///< the first generation's

/// Moves that the rules know by number have their own effect; all others share the rest.
const std::map<int, int> KNOWN_MOVES = {
    {13, 39},   {16, 149},  {18, 28},   {19, 155},  {46, 28},   {68, 89},   {76, 151}, {87, 152},
    {89, 147},  {90, 38},   {91, 155},  {98, 103},  {99, 81},   {100, 153}, {102, 82}, {107, 16},
    {118, 83},  {119, 9},   {130, 145}, {143, 75},  {156, 32},  {165, 48},  {166, 95}, {173, 92},
    {182, 111}, {203, 116}, {205, 117}, {214, 97},  {222, 126}, {227, 90},  {233, 17}, {239, 146},
    {243, 144}, {248, 148}, {172, 108}, {221, 125}, {196, 70}};

int effect_of_move(int move) {
    const auto known = KNOWN_MOVES.find(move);
    return known != KNOWN_MOVES.end() ? known->second : move * 5 % EFFECT_COUNT;
}

Record stats_of(int species) {
    // The remainder is taken before 30 is added, so stats lie between 30 and 139. Species 25 gets
    // 30 + 175 % 110 = 95 HP.
    const auto stat = [species](int factor) { return 30 + species * factor % 110; };
    return {{"hp", stat(7)},     {"attack", stat(11)},    {"defense", stat(13)},
            {"speed", stat(17)}, {"sp_attack", stat(19)}, {"sp_defense", stat(23)}};
}

List learnset_of(int species) {
    List learnset;
    for (int level = 5; level <= 95; level += 6) {
        // The moves stay within 1 to 165, so the first generation has them too. Species 1 learns
        // 36 % 165 + 1 = 37 at level 5.
        learnset.push_back(Record{{"level", level}, {"move", (species * 31 + level) % 165 + 1}});
    }
    return learnset;
}

/// Whether something still counts that is over, or counts no more though it is not.
bool miscounts(const BattleMon& mon) {
    using namespace Gen2Substatus;
    // Nightmare and confusion are checked one way: the flag needs its cause, but a count left over
    // without the flag passes. The other lines compare two truths, so either without the other is
    // reported, for example disabled_slot 0 with disable_turns 0.
    return (mon.has(NIGHTMARE) && !Gen2Status::is_asleep(mon.status)) ||
           (mon.has(CONFUSED) && mon.confusion_turns <= 0) ||
           (mon.disabled_slot >= 0) != (mon.disable_turns > 0) ||
           (mon.encored_slot >= 0) != (mon.encore_turns > 0) ||
           (mon.trapping_move != 0) != (mon.trapped_turns > 0) ||
           mon.has(RAMPAGING) != (mon.rampage_turns > 0) ||
           mon.has(PERISH) != (mon.perish_count > 0);
}

} // namespace

// The fields are worked out from the move number alone, so each build gives the same moves.
// Outside the first generation move 8 has effect 40, power 20 + 8 = 28, type TYPES[8] = 9,
// accuracy 255 and 5 + 2 * 5 = 15 PP. Struggle is set apart: its type 0 is the one for which the
// matchups leave out the multiplier 0.
Record tournament_move(int move, bool gen1) {
    const int byte = move == STRUGGLE
                         ? RECOIL_BYTE
                         : move * 5 % static_cast<int>(Gen1Layout::MOVE_EFFECTS.size());
    return {{"name", "M" + std::to_string(move)},
            {"effect", gen1 ? Gen1Layout::move_effect(move, byte) : effect_of_move(move)},
            {"gen1_effect", gen1 ? byte : 0},
            {"power", move % 7 == 0 ? 0 : 20 + move % 90},
            {"type", move == STRUGGLE ? 0 : TYPES[move % 17]},
            {"accuracy", move % 3 == 0 ? 180 : 255},
            {"pp", 5 + move % 6 * 5},
            {"effect_chance", move % 256}};
}

TestGame tournament_game(std::string_view edition) {
    TestGameBuilder builder(edition);
    // Told from the name, as the game is not built yet and cannot be asked. Another
    // first-generation edition has to be added here.
    const bool gen1 = edition == "tarsel" || edition == "miravo" || edition == "ostrin";
    for (const int species : SPECIES) {
        builder.species(species, {{"name", "S" + std::to_string(species)},
                                  {"stats", stats_of(species)},
                                  {"types", List{TYPES[species % 17], TYPES[species * 3 % 17]}},
                                  {"base_exp", 60 + species % 150},
                                  {"growth_rate", species % 6},
                                  {"gender_ratio", species % 3 == 0 ? 255 : 127},
                                  {"learnset", learnset_of(species)}});
    }
    for (int move = 1; move <= (gen1 ? Gen1Layout::MOVE_COUNT : 251); ++move) {
        builder.move(move, tournament_move(move, gen1));
    }
    for (int item = 1; item <= 200; ++item) {
        builder.item(item, {{"name", "I"},
                            {"effect", item % 80},
                            {"parameter", 10 + item % 60},
                            {"battle_menu", item % 3},
                            {"heal_amount", item % 5 == 0 ? 50 : 0},
                            {"status_mask", item % 4 == 0 ? 255 : 0}});
    }
    for (int trainer = 1; trainer <= 40; ++trainer) {
        constexpr const char* ROUTINES[] = {"juggler", "wraithe", "cooltrainer_f", "generic"};
        // % binds tighter than <<, so ai_item_switch has exactly one bit set, from 1 to 64:
        // trainer 10 gets 1 << 3 = 8.
        builder.trainer(trainer, {{"attributes", Record{{"item1", 14 + trainer % 5},
                                                        {"item2", 38},
                                                        {"base_reward", trainer},
                                                        {"ai_move_weights", 1023},
                                                        {"ai_item_switch", 1 << trainer % 7},
                                                        {"ai_layers", List{1, 2, 3}},
                                                        {"ai_count", trainer % 4},
                                                        {"ai_routine", ROUTINES[trainer % 4]}}}});
    }
    for (const int attacker : TYPES) {
        for (const int defender : TYPES) {
            constexpr int MULTIPLIERS[] = {20, 5, 0};
            // Struggle hurts everybody, or a battle need not end.
            if (const int pick = (attacker * 7 + defender * 3) % 9;
                pick < (attacker == 0 ? 2 : 3)) {
                // pick runs from 0 to 8, and only 0 to 2 can make an entry. Attacker 1 on defender
                // 1 gives 10 % 9 = 1, multiplier 5; attacker 2 on defender 2 gives 20 % 9 = 2,
                // multiplier 0. For attacker 0 the bound is 2, which keeps that last multiplier
                // out.
                builder.matchup(attacker, defender, MULTIPLIERS[pick], pick == 2);
            }
        }
    }
    return builder.build();
}

// The battle is given random_, while parties, settings and actions draw from choices_, so a change
// in what the rules draw does not use up numbers meant for the choices.
Tournament::Tournament(const GameData& data, std::uint64_t seed)
    : data_(data), choices_(seed), random_(seed + 1) {}

Party Tournament::random_party(int size) {
    std::vector<BattleMon> mons;
    // 95 plus at most 8 is 103, the highest level that look_at accepts; if one is raised, the
    // other has to follow.
    const int level = choices_.between(5, 95);
    while (static_cast<int>(mons.size()) < size) {
        std::vector<int> moves;
        for (int count = choices_.between(1, 4); count > 0; --count) {
            moves.push_back(choices_.between(1, data_.generation() == 1 ? 165 : 251));
        }
        const int species = SPECIES[choices_.between(0, std::size(SPECIES) - 1)];
        mons.push_back(*BattleMon::create(data_, rules_, species, level + choices_.between(0, 8),
                                          moves, BattleMon::random_dvs(choices_), {},
                                          chance(60) ? choices_.between(1, 200) : 0));
        mons.back().ot_id = choices_.between(1, 2);
    }
    return *Party::create(std::move(mons));
}

void Tournament::set_scene(Battle& battle) {
    // Has to be settled first, since the tower and init_enemy_trainer below depend on it. Wild
    // battles stop at the && and make no draw here.
    battle.is_link_battle = battle.is_trainer_battle && chance(10);
    battle.in_battle_tower = battle.is_trainer_battle && !battle.is_link_battle && chance(10);
    battle.battle_style_set = chance(30);
    battle.battle_scene_on = chance(80);
    battle.exp_all_in_bag = chance(20);
    battle.time_of_day = choices_.between(0, 3);
    battle.player_id = 1;
    if (battle.is_trainer_battle) {
        battle.init_enemy_trainer(choices_.between(1, 40), !battle.is_link_battle);
    } else if (chance(20)) {
        battle.battle_type = choices_.between(0, 12);
    }
}

BattleAction Tournament::player_action() {
    if (chance(5)) {
        return BattleAction::run_away();
    }
    Party& party = battle_->party(Side::PLAYER);
    const int other = choices_.between(0, Party::MAX_SIZE - 1);
    if (chance(10) && party.can_send_out(other)) {
        return BattleAction::switch_to(other);
    }
    if (chance(10)) {
        const int item = choices_.between(1, 200);
        // The item works at once, before the turn is taken. If it ends the battle, the move
        // returned below is not played, because play asks is_over again.
        if (use_bag_item(*battle_, item, other, choices_.between(0, 3)) && !battle_->is_over()) {
            return BattleAction::use_item(item);
        }
    }
    // The slot is not held against the moves known, and random_party gives as few as one, so the
    // rules are asked for empty slots too.
    return BattleAction::use_move(choices_.between(0, 3));
}

BattleAction Tournament::enemy_action() {
    if (battle_->data.generation() == 1) {
        return BattleAction::use_move(Gen1TrainerAI::select_slot(*battle_, choices_));
    }
    if (!battle_->is_trainer_battle) {
        return BattleAction::use_move(choices_.between(0, 3));
    }
    const auto policy =
        Gen2BattleAI::trainer_policy(data_, battle_->enemy_trainer_class, battle_->in_battle_tower);
    // Weights and item habits pass through rules_, which the battle was made with, so mode and
    // challenge have a say in them.
    BattleAction action = BattleAction::use_move(
        Gen2BattleAI::choose_slot(*battle_, rules_.ai_move_weights(policy.move_weights), choices_));
    action.ai_item_switch = rules_.ai_item_switch(policy.item_switch);
    return action;
}

BattleEvents Tournament::answer_question() {
    Battle& battle = *battle_;
    // Drawn without a look at the party, so it may not fit. A question still open afterwards comes
    // back in the next pass of play, with a new draw.
    const int any = choices_.between(0, Party::MAX_SIZE - 1);
    if (pending_learn(battle) != nullptr) {
        // No events means that nothing was learned; declining then closes the question.
        BattleEvents events = learn_move(battle, any % 4);
        return events.empty() ? decline_move(battle) : events;
    }
    if (battle.pending_baton_pass != Side::NONE) {
        return pass_to(battle, any);
    }
    if (battle.pending_mimic) {
        return answer_mimic(battle, any % 4);
    }
    if (battle.pending_switch_offer >= 0) {
        return answer_switch_offer(battle, chance(50) ? -1 : any);
    }
    if (asking_use_next(battle)) {
        return answer_use_next(battle, chance(80));
    }
    return replace_fallen(battle, any);
}

void Tournament::complain(const std::string& what) {
    problems_.push_back("turn " + std::to_string(turns_) + ": " + what);
}

void Tournament::look_at(const BattleEvents& events) {
    // down_ follows the events in order: a move before the faint is fine, one after it is reported
    // until SENT_OUT clears that side.
    for (const BattleEvent& event : events) {
        if (event.type == BattleEventType::FAINTED && !event.pursuit) {
            down_[event.side] = true;
        } else if (event.type == BattleEventType::SENT_OUT) {
            down_[event.side] = false;
        } else if (event.type == BattleEventType::USED_MOVE && down_[event.side]) {
            complain("a fainted battler uses a move");
        }
        if (keeps_transcript) {
            transcript += boost::json::serialize(event.to_record()) + "\n";
        }
    }
    // Both parties are checked whole, the bench included, but only as they stand after the last
    // event of the batch.
    for (const Side side : SIDES) {
        for (const BattleMon& mon : battle_->party(side).mons()) {
            if (mon.hp < 0 || mon.hp > mon.max_hp()) {
                complain("HP " + std::to_string(mon.hp) + " of " + std::to_string(mon.max_hp()));
            }
            for (const MoveSlot& slot : mon.moves) {
                if (slot.pp < 0 || slot.pp > 64) {
                    complain("PP " + std::to_string(slot.pp));
                }
            }
            for (const int stage : mon.stages.values) {
                if (stage < -6 || stage > 6) {
                    complain("stage " + std::to_string(stage));
                }
            }
            if (!mon.is_fainted() && miscounts(mon)) {
                complain(mon.display_name() + " is counted for what is over");
            }
            if (mon.level < 1 || mon.level > 103) {
                complain("level " + std::to_string(mon.level));
            }
        }
    }
}

std::unique_ptr<Battle> Tournament::random_battle() {
    constexpr std::string_view MODES[] = {Gen2Rules::MODE_CURRENT, Gen2Rules::MODE_VANILLA,
                                          Gen2Rules::MODE_QOL};
    // Back to the defaults first, or a hard challenge would carry over from the battle before. The
    // rules must be complete before random_party runs, as it hands them to each creature.
    rules_ = {};
    rules_.set_mode(MODES[choices_.between(0, 2)]);
    if (chance(30)) {
        rules_.set_challenge(Gen2Rules::CHALLENGE_HARD);
    }
    const bool trainer = chance(60);
    auto battle = Battle::create(data_, random_,
                                 {.player = random_party(choices_.between(1, 6)),
                                  .enemy = random_party(trainer ? choices_.between(1, 6) : 1),
                                  .rules = rules_,
                                  .is_trainer_battle = trainer,
                                  .player_badges = choices_.between(0, 0xFFFF)});
    set_scene(*battle);
    return battle;
}

void Tournament::play() {
    battle_ = random_battle();
    down_ = {};
    // play does not set turns_ back, so the limit counts from here, while the turns named in
    // complaints run on across battles.
    const int first = turns_;
    int calls = 0;
    // Questions do not count as turns, so the passes are limited as well, to 20 * 3000 = 60000.
    // Running out of turns is a stalemate; running out of passes before that means the loop hung
    // on a question, which is a problem.
    while (!battle_->is_over() && turns_ - first < MAX_TURNS && ++calls < 20 * MAX_TURNS) {
        if (has_open_question(*battle_)) {
            look_at(answer_question());
            continue;
        }
        const BattleAction player = player_action();
        if (!battle_->is_over()) {
            ++turns_;
            look_at(take_actions(*battle_, player, enemy_action()));
        }
    }
    if (turns_ - first >= MAX_TURNS) {
        ++stalemates_;
    } else if (!battle_->is_over()) {
        complain("a question stays open whatever the answer");
    }
}

} // namespace tavrel
