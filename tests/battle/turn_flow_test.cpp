/*
 * Plays single turns and checks who acts first, what is told and in which order, and what is left
 * of the battlers. Most tests set up a battle with fight(), pass one action for each side to
 * take_actions() and compare the events, written as text by told(). Tests that depend on chance
 * create the battle themselves around a ScriptedRandom. Effects are replaced through hooks_, so
 * that a turn contains just the steps in question.
 */
#include "battle_fixture.h"
#include "game/battle/rules/action_order.h"
#include "game/battle/rules/questions.h"

namespace tavrel {
namespace {

class TurnFlow : public BattleFixture {};
class Gen1TurnFlow : public Gen1BattleFixture {};

TEST_F(TurnFlow, BothSidesActTheFasterFirst) {
    Battle& battle = fight({mon(OTTER, 20)}, {mon(HERON, 20)});
    // The digit before an event is the side, 0 for the player and 1 for the enemy. The bar belongs
    // to whoever is struck, the hit to whoever strikes.
    EXPECT_EQ(told(take_actions(battle, move(), move())),
              "1 used_move, 0 hp_bar, 1 hit, 0 used_move, 1 hp_bar, 0 hit");
    EXPECT_TRUE(battle.enemy_goes_first);
    EXPECT_EQ(battle.player().hp, 40);
    EXPECT_EQ(battle.enemy().hp, 56);
}

TEST_F(TurnFlow, WhoFaintsDoesNotActAndThatEndsIt) {
    Battle& battle = fight({mon(OTTER, 20)}, {mon(HERON, 20)});
    battle.player().hp = 10;
    const BattleEvents events = take_actions(battle, move(), move());
    EXPECT_EQ(told(events), "1 used_move, 0 hp_bar, 1 hit, 0 fainted, over");
    EXPECT_EQ(events.back().winner, Side::ENEMY);
    // A battle that is over takes no more actions and tells nothing.
    EXPECT_TRUE(take_actions(battle, move(), move()).empty());
    ASSERT_EQ(battle.party_log.faints.size(), 1U);
    // The log keeps the level of the foe beside the faint, here that of the HERON.
    EXPECT_EQ(battle.party_log.faints[0].foe_level, 20);
}

TEST_F(TurnFlow, OrderGoesByActionPriorityItemAndSpeed) {
    struct Case {
        const char* what;
        int player_move, enemy_move;
        int player_item, enemy_item;
        std::initializer_list<std::int64_t> rolls;
        Side first;
        int draws;
    };
    // The HERON is faster, so the enemy is first unless something else decides. The claw fires at
    // 59 and not at 60. With two claws the enemy's takes the first number, 60, and fails; the
    // player's takes 59 and fires.
    const Case cases[] = {
        {"the faster", SCRATCH, SCRATCH, 0, 0, {0}, Side::ENEMY, 0},
        {"a quick move", QUICK, SCRATCH, 0, 0, {0}, Side::PLAYER, 0},
        {"a slow move", SCRATCH, SLOW, 0, 0, {0}, Side::PLAYER, 0},
        {"the claw fires", SCRATCH, SCRATCH, CLAW, 0, {59}, Side::PLAYER, 1},
        {"the claw does not", SCRATCH, SCRATCH, CLAW, 0, {60}, Side::ENEMY, 1},
        {"two claws: the enemy's first", SCRATCH, SCRATCH, CLAW, CLAW, {60, 59}, Side::PLAYER, 2},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        ScriptedRandom random(c.rolls);
        // Built without fight(), because the battle must draw from this row's own numbers.
        const auto battle = Battle::create(
            *game_, random, {*Party::create({mon(OTTER, 20)}), *Party::create({mon(HERON, 20)})});
        battle->player().item = c.player_item;
        battle->enemy().item = c.enemy_item;
        const auto order = action_order(*battle, {c.player_move, c.enemy_move}, {move(), move()});
        EXPECT_EQ(order[0], c.first);
        EXPECT_EQ(random.draws(), c.draws);
    }
}

TEST_F(TurnFlow, EqualSpeedIsChance) {
    // The OTTER and the STONE are equally fast, and the numbers are split in halves: up to 127 the
    // player is first, from 128 the enemy.
    for (const auto& [roll, first] : {std::pair(127, Side::PLAYER), std::pair(128, Side::ENEMY)}) {
        ScriptedRandom random{roll};
        const auto battle = Battle::create(
            *game_, random, {*Party::create({mon(OTTER, 20)}), *Party::create({mon(STONE, 20)})});
        EXPECT_EQ(action_order(*battle, {SCRATCH, SCRATCH}, {move(), move()})[0], first);
    }
}

TEST_F(Gen1TurnFlow, TwoMovesHaveAPlaceOfTheirOwn) {
    Battle& battle = fight({mon(OTTER, 20)}, {mon(HERON, 20)});
    const auto first = [&](int player, int enemy) {
        return action_order(battle, {player, enemy}, {move(), move()})[0];
    };
    // Move 98 lets the slower OTTER go before the HERON. Move 68 does the reverse and makes the
    // HERON wait.
    EXPECT_EQ(first(98, SCRATCH), Side::PLAYER);
    EXPECT_EQ(first(98, 98), Side::ENEMY) << "speed decides";
    EXPECT_EQ(first(SCRATCH, 68), Side::PLAYER);
    EXPECT_EQ(first(68, 98), Side::ENEMY);
}

TEST_F(TurnFlow, ATrappedBattlerIsNotCalledBack) {
    Battle& battle = fight({mon(OTTER, 20), mon(STONE, 20)}, {mon(HERON, 20)});
    // The flag stands with the one who holds, so the enemy's flag keeps the player in.
    battle.enemy().set(Gen2Substatus::CANT_RUN);
    // A refused switch ends the call at once: the enemy does not move either.
    EXPECT_EQ(told(take_actions(battle, BattleAction::switch_to(1), move())), "0 switch_blocked");
    battle.enemy().clear(Gen2Substatus::CANT_RUN);
    // The switch comes before the attack, so the newcomer takes the blow.
    EXPECT_EQ(told(take_actions(battle, BattleAction::switch_to(1), move())),
              "0 withdrew, 0 sent_out, 0 cry, 0 hud_drawn, 1 used_move, 0 hp_bar, 1 hit");
    EXPECT_EQ(battle.player().hp, 40);
}

TEST_F(TurnFlow, PursuitStrikesWhoeverLeaves) {
    // Has no step that doubles the damage, so that this test is about the order of events alone.
    const std::vector<std::string> steps = {"usedmovetext", "doturn", "scratch", "applydamage"};
    ASSERT_TRUE(hooks_.effects.register_effect("test", 128, steps).ok);
    Battle& battle = fight({mon(OTTER, 20), mon(STONE, 20)}, {mon(HERON, 20, {CHASE})});
    // Few enough that the plain strike fells it on its way out.
    battle.player().hp = 5;
    const BattleEvents events = take_actions(battle, BattleAction::switch_to(1), move());
    EXPECT_EQ(told(events),
              "0 withdrew, 1 used_move, 0 hp_bar, 1 hit, 0 fainted, 0 sent_out, 0 "
              "cry, 0 hud_drawn")
        << "and does not attack again";
    const BattleEvent* fainted = find(events, BattleEventType::FAINTED);
    // Marks a faint that happened while leaving. The index is that of the one who left, although
    // another is active by now.
    EXPECT_TRUE(fainted->pursuit);
    EXPECT_EQ(fainted->index, 0);
    // The newcomer is unhurt, since the enemy's move was spent on the one before it.
    EXPECT_EQ(battle.player().hp, 50);
}

TEST_F(TurnFlow, WhoFallsWhileItPursuesIsBeaten) {
    // Stands for a pursuer that goes down by its own move: the attacker loses all its HP and the
    // one who leaves is not touched.
    hooks_.effects.register_command("test", "fall", [](Gen2Turn& turn) { turn.attacker().hp = 0; });
    const std::vector<std::string> steps = {"usedmovetext", "fall"};
    ASSERT_TRUE(hooks_.effects.register_effect("test", 128, steps).ok);
    Battle& battle = fight({mon(OTTER, 20), mon(STONE, 20)}, {mon(HERON, 20, {CHASE})});
    const BattleEvents events = take_actions(battle, BattleAction::switch_to(1), move());
    // The faint is the enemy's, so it counts as an ordinary victory with music and experience.
    EXPECT_FALSE(find(events, BattleEventType::FAINTED)->pursuit);
    EXPECT_NE(find(events, BattleEventType::VICTORY_MUSIC), nullptr);
    EXPECT_NE(find(events, BattleEventType::EXP_GAINED), nullptr);
}

TEST_F(TurnFlow, PursuitStrikesTwiceAsHardWhomATrainerCallsBack) {
    // The pursuit step works on the damage that scratch has set, so it has to stand before
    // applydamage.
    const std::vector<std::string> steps = {"usedmovetext", "scratch", "pursuit", "applydamage"};
    ASSERT_TRUE(hooks_.effects.register_effect("test", 128, steps).ok);
    for (const int enemy : {HERON, STONE}) { // the faster, and the slower by its move
        SCOPED_TRACE(enemy);
        // Gives both rounds the same random numbers, so that they differ by the enemy alone.
        random_.reseed(7);
        Battle& battle =
            fight({mon(OTTER, 20, {CHASE})}, {mon(enemy, 20, {SLOW}), mon(OTTER, 20)}, true);
        battle.enemy().set(Gen2Substatus::PERISH);
        battle.enemy().perish_count = 1; // reason enough to call it back
        BattleAction wish = move();
        // The enemy asks for a move, and its switch is decided within the turn. Pursuit has to
        // notice it there, whichever side would have been first.
        wish.ai_item_switch = Gen2Rules::SWITCH_OFTEN;
        take_actions(battle, move(), wish);
        EXPECT_EQ(battle.party(Side::ENEMY).active, 1);
        const BattleMon& left = battle.party(Side::ENEMY)[0];
        // A plain scratch takes 10. The loss is read from the party, since the one called back is
        // no longer active.
        EXPECT_EQ(left.max_hp() - left.hp, 20);
    }
}

TEST_F(TurnFlow, SomeWildCreaturesLeave) {
    struct Case {
        const char* what;
        int species, status, roll;
        bool flees;
    };
    // The rolls lie on both sides of each limit: species 104 leaves up to 127, species 81 up to
    // 25, and 243 even at 255 unless it sleeps. The last row shows that a species which never
    // leaves stays even at 0.
    const Case cases[] = {
        {"always", 243, 0, 255, true},          {"asleep", 243, 2, 255, false},
        {"often", 104, 0, 127, true},           {"often, but not now", 104, 0, 128, false},
        {"sometimes", 81, 0, 25, true},         {"sometimes, but not now", 81, 0, 26, false},
        {"others draw too", OTTER, 0, 0, false}};
    TestGameBuilder builder;
    for (const int species : {OTTER, 81, 104, 243}) {
        builder.species(species, {{"name", "WILD"}});
    }
    const TestGame game = builder.move(SCRATCH, {{"effect", SCRATCH_EFFECT}}).build();
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        ScriptedRandom random{c.roll};
        const int moves[] = {SCRATCH};
        BattleMon player = *BattleMon::create(*game, rules_, OTTER, 50, moves);
        BattleMon wild = *BattleMon::create(*game, rules_, c.species, 5, moves);
        wild.status = c.status;
        const auto battle = Battle::create(*game, random,
                                           {.player = *Party::create({player}),
                                            .enemy = *Party::create({wild}),
                                            .hooks = &hooks_});
        const BattleEvents events = take_actions(*battle, move(), move());
        EXPECT_EQ(find(events, BattleEventType::WILD_FLED) != nullptr, c.flees);
        // The flag on the battle must agree with the event.
        EXPECT_EQ(battle->was_forced_out(), c.flees);
    }
}

TEST_F(TurnFlow, WhatHasBegunGoesOn) {
    // The states below are added one after another and never cleared, so each line shows that the
    // newest outranks those before it: disabled, encored, rolling, charged. Another order of these
    // steps would test something else.
    Battle& battle = fight({mon(OTTER, 20, {SCRATCH, QUICK})}, {mon(HERON, 20)});
    BattleMon& player = battle.player();
    EXPECT_EQ(move_for(battle, Side::PLAYER, 1), QUICK);
    player.disabled_slot = 1;
    EXPECT_EQ(move_for(battle, Side::PLAYER, 1), 165);
    player.encored_slot = 0;
    EXPECT_EQ(move_for(battle, Side::PLAYER, 1), SCRATCH);
    // An encore takes away the choice of the move but still leaves the first menu, for items or a
    // switch. Rollout takes away both.
    EXPECT_TRUE(player_move_menu_skipped(battle));
    EXPECT_FALSE(player_menu_skipped(battle));
    player.set(Gen2Substatus::ROLLOUT);
    player.rollout_move = QUICK;
    EXPECT_EQ(move_for(battle, Side::PLAYER, 1), QUICK);
    EXPECT_TRUE(player_menu_skipped(battle));
    player.charged_move = 19;
    EXPECT_EQ(move_for(battle, Side::PLAYER, 1), 19);
}

TEST_F(TurnFlow, AForeseenAttackStrikesTwoTurnsLater) {
    constexpr int FORESEEING = 60; // a mod's
    const std::vector<std::string> steps = {"usedmovetext"};
    ASSERT_TRUE(hooks_.effects.register_effect("test", 148, steps).ok);
    TestGameBuilder builder;
    const TestGame game =
        builder.species(OTTER, {{"name", "OTTER"}}).move(FORESEEING, {{"effect", 148}}).build();
    // Made without moves, so the actions of both sides tell nothing and the foreseen attack stands
    // alone in the text.
    const BattleMon otter = *BattleMon::create(*game, rules_, OTTER, 50);
    const auto battle = Battle::create(
        *game, random_,
        {.player = *Party::create({otter}), .enemy = *Party::create({otter}), .hooks = &hooks_});
    battle->schedule_future_sight(Side::PLAYER, 20, FORESEEING);
    // Two quiet turns, the strike in the third, and a fourth to show that it does not come again.
    for (const char* turn : {"", "", "0 future_sight_hit, 0 used_move", ""}) {
        EXPECT_EQ(told(take_actions(*battle, move(), move())), turn);
    }
}

TEST_F(TurnFlow, WhoeverStrikesItselfDownInsteadOfAForeseenAttackFaints) {
    ScriptedRandom random{0xA0, 10, 0xA0}; // does not obey, nor uses another move, nor naps
    const auto battle = Battle::create(*game_, random,
                                       {.player = *Party::create({mon(OTTER, 20), mon(STONE, 20)}),
                                        .enemy = *Party::create({mon(HERON, 20)}),
                                        .hooks = &hooks_});
    battle->player_id = 1;
    // Another trainer's creature, since the two numbers differ; its own would have no reason to
    // disobey.
    battle->player().ot_id = 2;
    // One blow against itself is enough to bring it down.
    battle->player().hp = 1;
    battle->schedule_future_sight(Side::PLAYER, 20, SCRATCH);
    battle->side(Side::PLAYER).future_sight.count = 2; // due
    // Both sides spend the turn on items, so no chosen move is mixed with the foreseen one.
    BattleAction rests = BattleAction::use_item(POTION);
    // The battle does not end here, because the STONE is still waiting in the party.
    EXPECT_EQ(told(take_actions(*battle, rests, BattleAction::use_item(0))),
              "0 future_sight_hit, 0 cannot_move, 0 hurt_itself, 0 hp_bar, 0 fainted");
    EXPECT_EQ(battle->party_log.faints.size(), 1U);
}

} // namespace
} // namespace tavrel
