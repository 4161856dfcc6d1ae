/*
 * Checks what happens when battlers change places, and the questions that hold a battle up
 * meanwhile. The first tests call the entrance rules directly on a battle set up by hand. The
 * later ones follow a question through its life: an action or a fallen battler opens it, the
 * battle keeps it as pending state, other calls give back no events until it is answered, and the
 * answer carries the interrupted turn or replacement on.
 */
#include "game/battle/rules/entrances.h"
#include "battle_fixture.h"
#include "game/battle/rules/questions.h"

namespace tavrel {
namespace {

class Entrances : public BattleFixture {};

TEST_F(Entrances, LinesGoByWhatIsLeftOfTheFoe) {
    struct Case {
        int at_switch, now;
        WithdrawLine back;
        SendOutLine out;
    };
    // Calling back goes by the HP the foe lost since the switch, sending out by what it has left
    // of its maximum. So 100 to 72 is a loss of 28 and COME_BACK, while 72 left still gives GO.
    // The rows with equal numbers lose nothing and get ENOUGH however weak the foe is.
    const Case cases[] = {
        {100, 100, WithdrawLine::ENOUGH, SendOutLine::GO},
        {100, 72, WithdrawLine::COME_BACK, SendOutLine::GO},
        {100, 39, WithdrawLine::OK, SendOutLine::GO_FOR_IT},
        {100, 25, WithdrawLine::GOOD, SendOutLine::GO_FOR_IT},
        {60, 60, WithdrawLine::ENOUGH, SendOutLine::DO_IT},
        {9, 9, WithdrawLine::ENOUGH, SendOutLine::FOES_WEAK},
    };
    Battle& battle = fight({mon(OTTER, 20)}, {mon(HERON, 20)});
    // With a maximum of 100, the HP in the table can be read as percentages.
    battle.enemy().stats[Stat::HP] = 100;
    for (const Case& c : cases) {
        SCOPED_TRACE(c.now);
        battle.enemy_hp_at_switch = c.at_switch;
        battle.enemy().hp = c.now;
        EXPECT_EQ(withdraw_line(battle), c.back);
        EXPECT_EQ(send_out_line(battle, Side::PLAYER), c.out);
    }
}

TEST_F(Entrances, SpikesHurtWhoWalks) {
    struct Case {
        int species, hp, left;
        const char* told;
    };
    // Spikes take an eighth of the maximum, 50 / 8 = 6, so 50 becomes 44. With 4 HP left the loss
    // stops at 0 and the fall is told at once. HERON goes unhurt and causes no event.
    const Case cases[] = {
        {OTTER, 50, 44, "0 hurt_by_spikes, 0 hp_bar"},
        {OTTER, 4, 0, "0 hurt_by_spikes, 0 hp_bar, 0 fainted"},
        {HERON, 50, 50, ""},
    };
    for (const Case& c : cases) {
        Battle& battle = fight({mon(c.species, 20)}, {mon(HERON, 20)});
        battle.side(Side::PLAYER).screens = Gen2Screens::SPIKES;
        battle.player().hp = c.hp;
        BattleEvents events;
        hurt_by_spikes(battle, Side::PLAYER, events);
        EXPECT_EQ(told(events), c.told);
        EXPECT_EQ(battle.player().hp, c.left);
    }
}

TEST_F(Entrances, WhoIsDraggedInComesQuietly) {
    Battle& battle = fight({mon(OTTER, 20), mon(STONE, 20)}, {mon(HERON, 20)});
    battle.player().change_stage(Stat::SPEED, 2);
    battle.player_used_moves = {SCRATCH};
    // These marks on the foe depend on the battler that leaves, so they have to go with it.
    battle.enemy().set(Gen2Substatus::ATTRACTED | Gen2Substatus::CANT_RUN);
    battle.player().status = Gen2Status::POISON;
    BattleEvents events;
    // Sending out the one already in the field is refused and adds no event, as the list compared
    // below shows.
    EXPECT_FALSE(send_out(battle, Side::PLAYER, 0, events));
    EXPECT_TRUE(send_out(battle, Side::PLAYER, 1, events, Entrance::DRAGGED));
    EXPECT_EQ(told(events), "0 withdrew, 0 sent_out, 0 cry, 0 hud_drawn, 1 dragged_out");
    EXPECT_TRUE(find(events, BattleEventType::SENT_OUT)->quiet);
    EXPECT_FALSE(battle.enemy().has(Gen2Substatus::ATTRACTED | Gen2Substatus::CANT_RUN));
    EXPECT_TRUE(battle.player_used_moves.empty());
    EXPECT_EQ(battle.party(Side::PLAYER)[0].stages, StageValues());
    // Whoever left still counts as a participant beside the newcomer.
    EXPECT_EQ(battle.participants.indexes(), (std::vector{0, 1}));
}

class Gen1Entrances : public Gen1BattleFixture {};

TEST_F(Gen1Entrances, ATrainersUsesComeBackWithEveryNewcomer) {
    Battle& battle =
        fight({mon(OTTER, 20), mon(STONE, 20)}, {mon(HERON, 20), mon(OTTER, 20)}, true);
    for (const Side side : SIDES) {
        // Set anew in each round, so that a newcomer on either side has to bring the count back to
        // -1 by itself.
        battle.gen1_ai_count = 1;
        BattleEvents events;
        send_out(battle, side, 1, events);
        EXPECT_EQ(battle.gen1_ai_count, -1);
    }
}

class Questions : public BattleFixture {};

TEST_F(Questions, AFallenBattlerIsReplacedOrThePlayerRuns) {
    Battle& battle = fight({mon(OTTER, 20), mon(STONE, 20)}, {mon(HERON, 20)});
    battle.player().hp = 0;
    EXPECT_TRUE(asking_use_next(battle));
    // With the question open, neither a turn nor the choice of the fallen battler itself gets
    // anywhere.
    EXPECT_TRUE(take_actions(battle, move(), move()).empty());
    EXPECT_TRUE(replace_fallen(battle, 0).empty());
    // A trap blocks the escape. The question is closed all the same, but a replacement must still
    // be chosen before the battle has none open.
    battle.battle_type = BattleType::TRAP;
    EXPECT_EQ(told(answer_use_next(battle, false)), "0 run_blocked");
    EXPECT_FALSE(asking_use_next(battle));
    EXPECT_EQ(told(replace_fallen(battle, 1)), "0 sent_out, 0 cry, 0 hud_drawn");
    EXPECT_FALSE(has_open_question(battle));
}

TEST_F(Questions, ATrainerTellsWhomItSends) {
    for (const bool accept : {false, true}) {
        SCOPED_TRACE(accept);
        Battle& battle =
            fight({mon(OTTER, 20), mon(STONE, 20)}, {mon(HERON, 20), mon(OTTER, 20)}, true);
        battle.enemy().hp = 0;
        battle.side(Side::ENEMY).screens = Gen2Screens::SPIKES;
        EXPECT_EQ(told(replace_fallen(battle)), "0 switch_offered");
        EXPECT_EQ(battle.pending_switch_offer, 1);
        // Asking again while the offer stands must not send anybody out or repeat the offer.
        EXPECT_TRUE(replace_fallen(battle).empty());
        // The answer is a party index, or -1 to decline. The spikes come last in both cases, after
        // the player's own switch.
        EXPECT_EQ(told(answer_switch_offer(battle, accept ? 1 : -1)),
                  accept ? "1 sent_out, 1 cry, 1 hud_drawn, 0 withdrew, 0 sent_out, 0 cry, 0 "
                           "hud_drawn, 1 hurt_by_spikes, 1 hp_bar"
                         : "1 sent_out, 1 cry, 1 hud_drawn, 1 hurt_by_spikes, 1 hp_bar");
        // Participants start afresh with the new foe, so just the player's battler now in the
        // field counts. The braces make a vector of one element.
        EXPECT_EQ(battle.participants.indexes(), std::vector{accept ? 1 : 0});
    }
}

TEST_F(Questions, ANewcomerThatFallsToSpikesPaysExperience) {
    std::vector<BattleMon> enemies = {mon(HERON, 20), mon(OTTER, 20)};
    enemies[1].hp = 1;
    // The player has nobody to switch to, so no offer interrupts and a single call runs from the
    // entrance to the victory.
    Battle& battle = fight({mon(OTTER, 20)}, enemies, true);
    battle.enemy().hp = 0;
    battle.side(Side::ENEMY).screens = Gen2Screens::SPIKES;
    EXPECT_NE(find(replace_fallen(battle), BattleEventType::EXP_GAINED), nullptr);
    EXPECT_EQ(battle.winner(), Side::PLAYER);
}

TEST_F(Questions, ABatonPassGoesOnWithTheTurn) {
    hooks_.effects.register_command(
        "test", "pass", [](Gen2Turn& turn) { request_baton_pass(turn.battle, turn.side); });
    const std::vector<std::string> steps = {"usedmovetext", "pass"};
    ASSERT_TRUE(hooks_.effects.register_effect("test", 103, steps).ok);
    Battle& battle = fight({mon(OTTER, 20, {QUICK}), mon(STONE, 20)}, {mon(HERON, 20)});
    BattleMon& player = battle.player();
    player.change_stage(Stat::ATTACK, 2);
    player.set(Gen2Substatus::SUBSTITUTE | Gen2Substatus::ENCORED);
    player.substitute_hp = 12;
    player.minimized = true;
    player.status = Gen2Status::POISON;
    player.toxic_counter = 3;

    EXPECT_EQ(told(take_actions(battle, move(), move())), "0 used_move");
    EXPECT_TRUE(pass_to(battle, 0).empty()) << "never to itself";
    const BattleEvents events = pass_to(battle, 1);
    // The first 77 characters end with the "1 " of the enemy's first event. This proves that its
    // delayed action follows the whole entrance without fixing what it does.
    EXPECT_EQ(told(events).substr(0, 77),
              "0 withdrew, 0 sent_out, 0 cry, 0 hud_drawn, 0 substitute_pic, 0 minimized, 1 ");
    EXPECT_TRUE(find(events, BattleEventType::SUBSTITUTE_PIC)->raised);
    EXPECT_EQ(battle.player().stages[Stat::ATTACK], 2);
    EXPECT_FALSE(battle.player().has(Gen2Substatus::ENCORED));
    EXPECT_EQ(battle.player().toxic_counter, 3)
        << "the count goes on with whoever is poisoned next";
    EXPECT_LT(battle.player().substitute_hp, 12) << "the enemy acted on it";
    EXPECT_FALSE(battle.pending_turn);
}

class Gen1Questions : public Gen1BattleFixture {};

TEST_F(Gen1Questions, AMimicAsksWhichMove) {
    TestGameBuilder builder("tarsel");
    const TestGame game = builder.species(OTTER, {{"name", "OTTER"}})
                              .move(SCRATCH, {{"effect", SCRATCH_EFFECT}})
                              .move(102, {{"effect", 82}})
                              .build();
    hooks_.effects.register_command(
        "test", "ask", [](Gen2Turn& turn) { request_mimic(turn.battle, turn.side, turn.slot); });
    // The effect consists of the question alone, so the turn stops there with no event told.
    const std::vector<std::string> steps = {"ask"};
    ASSERT_TRUE(hooks_.effects.register_effect("test", 82, steps).ok);
    const int mimic[] = {102}, scratch[] = {SCRATCH};
    const auto battle = Battle::create(
        *game, random_,
        {.player = *Party::create({*BattleMon::create(*game, rules_, OTTER, 50, mimic)}),
         .enemy = *Party::create({*BattleMon::create(*game, rules_, OTTER, 5, scratch)}),
         .hooks = &hooks_});
    EXPECT_EQ(told(take_actions(*battle, move(), move())), "");
    EXPECT_EQ(mimic_choices(*battle).size(), 1U);
    // The foe knows a single move, so index 3 is no choice. It is refused and leaves the question
    // open for the next answer.
    EXPECT_TRUE(answer_mimic(*battle, 3).empty());
    EXPECT_EQ(told(answer_mimic(*battle, 0)), "0 mimic_learned, 1 used_move, 0 hp_bar, 1 hit");
    EXPECT_EQ(battle->player().move_at(0), SCRATCH);
}

} // namespace
} // namespace tavrel
