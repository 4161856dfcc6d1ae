/*
 * Gives a mod a whole battle to play through: it reads both parties, sends one action for a turn
 * and gets back what happened as a list of event records. Between turns the battle may wait for an
 * answer from the player's side. The table of questions finds the first one open and carries the
 * reply into the battle rules, and no turn is played until it is settled. Positions and slots
 * count from 1 on the mod's side and from 0 in the battle, so numbers are shifted here on their
 * way in and out.
 */
#include "game/battle/ai/enemy_choice.h"
#include "game/battle/rules/questions.h"
#include "game/battle/rules/turn_flow.h"
#include "game/mods/api/mod_apis.h"

namespace tavrel {

namespace {

Battle& battle(const ModCall& call) {
    return call.self<Battle>();
}

// Both `turn` and `answer` reply through this. No events make an empty list and not nil, so a mod
// can loop over the reply without a test.
void answer_events(ModCall& call, const BattleEvents& events) {
    List told;
    for (const BattleEvent& event : events) {
        told.push_back(event.to_record());
    }
    call.answer(told);
}

// Whatever is not exactly "enemy" means the player's side; a misspelt word raises no error.
Side side_of(const ModCall& call, int argument) {
    return call.text(argument) == "enemy" ? Side::ENEMY : Side::PLAYER;
}

List moves_of(const BattleMon& mon) {
    List moves;
    for (const auto& slot : mon.moves) {
        moves.push_back(Record{{"move", slot.move}, {"pp", slot.pp}});
    }
    return moves;
}

/// Places count from 1 for mods.
BattleAction action_of(const Record& wish) {
    // The keys are tried in this order, so a table with both `switch` and `move` switches.
    // {switch=2} becomes index 1, and a table with none of the keys becomes move slot 0, through
    // the default of 1.
    return has(wish, "switch") ? BattleAction::switch_to(small_int_of(wish, "switch") - 1)
           : has(wish, "run")  ? BattleAction::run_away()
                               : BattleAction::use_move(small_int_of(wish, "move", 1) - 1);
}

// Judges an action of the player's side only. The bounds must be tested before the party is
// indexed, since the number comes straight from the mod: {switch=0} arrives as -1 and is refused.
// Whoever is already on the field or has fainted cannot be switched in. Running is let through
// here.
bool is_possible(const Battle& fight, const BattleAction& action) {
    const Party& party = fight.party(Side::PLAYER);
    return action.is_switch()
               ? action.index >= 0 && action.index < party.size() && action.index != party.active &&
                     !party[action.index].is_fainted()
           : action.is_move() ? action.slot >= 0 &&
                                    action.slot < static_cast<int>(party[party.active].moves.size())
                              : true;
}

// One thing that the battle can wait for: the name the mod sees, the test whether it is open, and
// the reply. `number` arrives as the mod gave it, and each reply turns it into an index itself.
struct Question {
    const char* name;
    bool (*is_open)(const Battle&);
    BattleEvents (*answer)(Battle&, int number);
};
/// In the order in which they are asked.
constexpr Question QUESTIONS[] = {
    {"learn_move", [](const Battle& b) { return pending_learn(b) != nullptr; },
     [](Battle& b, int number) {
         // 1 is the first slot, index 0; 0 turns the new move down.
         return number > 0 ? learn_move(b, number - 1) : decline_move(b);
     }},
    {"baton_pass", [](const Battle& b) { return b.pending_baton_pass == Side::PLAYER; },
     [](Battle& b, int number) { return pass_to(b, number - 1); }},
    {"mimic", [](const Battle& b) { return b.pending_mimic.has_value(); },
     [](Battle& b, int number) { return answer_mimic(b, number - 1); }},
    {"switch_offer", [](const Battle& b) { return b.pending_switch_offer >= 0; },
     [](Battle& b, int number) { return answer_switch_offer(b, number - 1); }},
    {"use_next", asking_use_next,
     [](Battle& b, int number) { return answer_use_next(b, number > 0); }},
    {"replace", [](const Battle& b) { return must_replace(b, Side::PLAYER); },
     [](Battle& b, int number) { return replace_fallen(b, number - 1); }},
};

const Question* open_question(const Battle& fight) {
    // The first open entry wins, so the table's order decides when two are open at once.
    // `question` and `answer` both search this way, so a reply goes to the question that was
    // named.
    const auto* const question =
        std::ranges::find_if(QUESTIONS, [&](const Question& one) { return one.is_open(fight); });
    return question == std::end(QUESTIONS) ? nullptr : question;
}

constexpr ModMethod BATTLE_METHODS[] = {
    {"party", "(side) -> list",
     "\"player\" or \"enemy\": species, name, level, hp, max_hp, status, item and moves of each.",
     [](ModCall& call) {
         const Party& party = battle(call).party(side_of(call, 1));
         List rows;
         for (int i = 0; i < party.size(); ++i) {
             const BattleMon& mon = party[i];
             rows.push_back(Record{{"species", mon.species},
                                   {"name", mon.display_name()},
                                   {"level", mon.level},
                                   {"hp", mon.hp},
                                   {"max_hp", mon.max_hp()},
                                   {"status", mon.status},
                                   {"item", mon.item},
                                   {"moves", moves_of(mon)}});
         }
         call.answer(rows);
     }},
    {"active", "(side) -> position", "Who is on the field, from 1.",
     [](ModCall& call) { call.answer(battle(call).party(side_of(call, 1)).active + 1); }},
    {"turn", "(action) -> events",
     "Plays a turn: {move=1}, {switch=2} or {run=true}. The foe decides for itself. Nothing "
     "happens while a question is open.",
     [](ModCall& call) {
         Battle& fight = battle(call);
         const BattleAction action = action_of(call.record(1));
         BattleEvents events;
         // A refused action leaves the battle as it was and answers with an empty list.
         if (!fight.is_over() && !has_open_question(fight) && is_possible(fight, action)) {
             events = begin_turn(fight);
             // The foe chooses only after begin_turn has run, so its choice sees what that
             // changed. The events of both parts are joined in the order in which they happened.
             const BattleEvents turn =
                 take_actions(fight, action, enemy_action(fight, choose_enemy_slot(fight)));
             events.insert(events.end(), turn.begin(), turn.end());
         }
         answer_events(call, events);
     }},
    {"question", "() -> name",
     "What the battle waits for: \"learn_move\", \"baton_pass\", \"mimic\", \"switch_offer\", "
     "\"use_next\", \"replace\"; nil for nothing.",
     [](ModCall& call) {
         const Question* const question = open_question(battle(call));
         call.answer(question ? Value(question->name) : Value());
     }},
    {"answer", "(number) -> events", "A position or a slot from 1; 0 for no.",
     [](ModCall& call) {
         const Question* const question = open_question(battle(call));
         answer_events(call,
                       question ? question->answer(battle(call), call.number(1)) : BattleEvents());
     }},
    {"over", "() -> flag", "", [](ModCall& call) { call.answer(battle(call).is_over()); }},
    {"winner", "() -> side", "nil while it goes on, and after a draw.",
     [](ModCall& call) {
         // nil stands for two cases; `over` tells a draw from a battle that still goes on.
         const Side winner = battle(call).winner();
         call.answer(winner == Side::NONE     ? Value()
                     : winner == Side::PLAYER ? Value("player")
                                              : Value("enemy"));
     }},
};
constexpr ModTopic BATTLE_TOPICS[] = {{"", BATTLE_METHODS}};

} // namespace

constinit const ModApi MOD_BATTLE_API{
    "battle", "A battle that a mod plays, by the game's rules; see register_battle_takeover.",
    BATTLE_TOPICS};

} // namespace tavrel
