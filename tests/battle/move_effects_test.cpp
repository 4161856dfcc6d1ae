/*
 * Checks how a move's effect number becomes a list of steps, and how a turn runs those steps. The
 * first tests ask a MoveEffects object directly for its sequences, its refusals of mod entries and
 * its reading of type matchups. The fixture tests put small sequences under SCRATCH_EFFECT, start
 * a fight, let the player use SCRATCH and compare the events that come out. Commands have to be
 * registered before a sequence names them, and the sequence before the move is used.
 */
#include "battle_fixture.h"
#include "game/battle/moves/gen2_turn.h"
#include "game/battle/moves/move_execution.h"
#include "game/data/creatures/move_data.h"

namespace tavrel {
namespace {

// Takes the command's value as its index into ENGINE_COMMANDS, so it suits built-in sequences;
// once a mod's own step is in one, the tests compare sizes instead.
std::string names_of(std::span<const EffectCommand> sequence) {
    std::vector<std::string> names;
    for (const EffectCommand command : sequence) {
        names.emplace_back(ENGINE_COMMANDS[static_cast<std::size_t>(command)]);
    }
    return join_texts(names, " ");
}

TEST(MoveEffects, SequencesStepByStep) {
    struct Case {
        int effect;
        bool gen1;
        const char* steps;
    };
    // Rows with the same effect show what the gen1 flag changes: effect 69 has a second
    // effectchance, after buildopponentrage, only without it, and so has effect 28 its checkhit.
    // The plain attack must stay first, as the fallback check below compares with cases[0].
    const Case cases[] = {
        {0, false,
         "usedmovetext doturn critical damagestats damagecalc stab damagevariation checkimmune "
         "checkhit moveanim applydamage checkfaint buildopponentrage regalith endmove"},
        {69, false,
         "usedmovetext doturn critical damagestats damagecalc stab damagevariation checkimmune "
         "checkhit effectchance moveanim applydamage checkfaint buildopponentrage effectchance "
         "defensedown statdownmessage endmove"},
        {69, true,
         "usedmovetext doturn critical damagestats damagecalc stab damagevariation checkimmune "
         "checkhit effectchance moveanim applydamage checkfaint buildopponentrage defensedown "
         "statdownmessage endmove"},
        {16, false,
         "usedmovetext doturn lowersub evasionup statupanim lowersubnoanim raisesub statupmessage "
         "statupfailtext endmove"},
        {56, false,
         "usedmovetext doturn evasionup2 lowersub statupanim raisesub statupmessage "
         "statupfailtext endmove"},
        {62, false,
         "usedmovetext doturn checkhit specialdefensedown2 lowersub statdownanim raisesub "
         "statdownmessage statdownfailtext endmove"},
        {145, false,
         "chargemove doturn charge usedmovetext critical damagestats damagecalc stab "
         "damagevariation checkimmune checkhit moveanim applydamage checkfaint buildopponentrage "
         "regalith endturn defenseup statupmessage endmove"},
        {28, true, "usedmovetext doturn gen1forceswitch endmove"},
        {28, false, "usedmovetext doturn checkhit forceswitch endmove"},
    };
    const MoveEffects effects;
    for (const Case& c : cases) {
        EXPECT_EQ(names_of(effects.sequence_for(c.effect, c.gen1)), c.steps) << c.effect;
    }
    int written = 0;
    for (int effect = 0; effect < 256; ++effect) {
        written += effects.is_written(effect) ? 1 : 0;
    }
    EXPECT_EQ(written, 147);
    // Even -1 has to give the plain attack, not an empty sequence. The compared row was asked for
    // without gen1, yet the same steps are expected with it.
    for (const int plain : {-1, 0, 43, 141, 200}) {
        EXPECT_EQ(names_of(effects.sequence_for(plain, true)), cases[0].steps) << plain;
    }
}

TEST(MoveEffects, EveryStepIsBuilt) {
    std::string missing;
    for (int i = 0; i < ENGINE_COMMAND_COUNT; ++i) {
        if (!has_handler(static_cast<EffectCommand>(i))) {
            missing += " " + std::string(ENGINE_COMMANDS[i]);
        }
    }
    EXPECT_EQ(missing, "");
}

TEST(MoveEffects, ModsAddStepsAndSequences) {
    MoveEffects effects;
    const auto nothing = [](Gen2Turn&) {};
    const std::vector<std::string> song = {"usedmovetext", "hum", "endmove"};
    struct Refusal {
        Result result;
        const char* reason;
        const char* detail;
    };
    // The calls run in order while the array is filled, before hum is accepted, so the fourth
    // fails on its unknown step. Effect 29 comes without steps and still answers reserved_effect:
    // that check precedes the one for emptiness. 256 is the first number past the range.
    const Refusal refusals[] = {
        {effects.register_effect("a", 256, song), "invalid_effect", "256"},
        {effects.register_effect("a", 29, {}), "reserved_effect", "29"},
        {effects.register_effect("a", 200, {}), "empty_effect", "200"},
        {effects.register_effect("a", 200, song), "unknown_effect_command", "200: hum"},
        {effects.register_command("a", "", nothing), "invalid_effect_command", ""},
        {effects.register_command("a", "hum", {}), "invalid_effect_handler", "hum"},
        {effects.register_command("a", "floor", nothing), "reserved_effect_command", "floor"},
        {effects.register_command("a", "mist", nothing), "reserved_effect_command", "mist"},
    };
    for (const Refusal& refusal : refusals) {
        EXPECT_FALSE(refusal.result.ok);
        EXPECT_EQ(refusal.result.reason, refusal.reason);
        EXPECT_EQ(refusal.result.detail, refusal.detail);
    }

    EXPECT_TRUE(effects.register_command("a", "hum", nothing).ok);
    // Effect 26 has built-in steps too, but unlike 29 it may be replaced. The first owner then
    // holds it until the reset, which brings the built-in steps back.
    EXPECT_TRUE(effects.register_effect("a", 26, song).ok);
    EXPECT_TRUE(effects.register_effect("a", 26, song).ok) << "its own may be replaced";
    EXPECT_EQ(effects.register_effect("b", 26, song).detail, "effect 26: a and b");
    EXPECT_EQ(effects.register_command("b", "hum", nothing).detail, "command hum: a and b");
    EXPECT_EQ(effects.sequence_for(26, true).size(), 3U);

    effects.reset_registry();
    EXPECT_EQ(effects.sequence_for(26, true).size(), 10U);
    EXPECT_EQ(effects.sequence_for(26, false).size(), 12U);
}

TEST(MoveEffects, TellsWhichMatchupsCount) {
    struct Case {
        const char* what;
        int effect, power, matchup, applied;
    };
    // Matchups are in tenths: 20 is double, 10 neutral, 0 no effect. Without power, 20 counts as
    // 10 but 0 stays 0; fixed damage also flattens 20 to 10, and effect 32 turns even 0 into 10.
    const Case cases[] = {
        {"a hit", 0, 40, 20, 20},
        {"no power", 66, 0, 20, 10},
        {"no power, no effect", 66, 0, 0, 0},
        {"a fixed damage", 41, 40, 20, 10},
        {"no chart at all", 32, 0, 0, 10},
    };
    const MoveEffects effects;
    for (const Case& c : cases) {
        Move move;
        move.effect = c.effect;
        move.power = c.power;
        EXPECT_EQ(effects.applied_effectiveness(c.matchup, move, false), c.applied) << c.what;
    }
}

class MoveExecution : public BattleFixture {
protected:
    /// Gives SCRATCH other steps.
    Battle& with_steps(const std::vector<std::string>& steps) {
        // The same owner may register again, which replaces earlier steps. A step name that is not
        // registered yet is refused and fails here.
        EXPECT_TRUE(hooks_.effects.register_effect("test", SCRATCH_EFFECT, steps).ok);
        return fight({mon(OTTER, 20)}, {mon(HERON, 20)});
    }

    BattleEvents use() {
        BattleEvents events;
        use_move(*battle_, Side::PLAYER, 0, SCRATCH, events);
        return events;
    }
};

TEST_F(MoveExecution, APlainAttackIsToldStepByStep) {
    Battle& battle = fight({mon(OTTER, 20)}, {mon(HERON, 20)});
    const BattleEvents events = use();
    EXPECT_EQ(told(events), "0 used_move, 1 hp_bar, 0 hit");
    EXPECT_EQ(events.back().amount, 10);
    EXPECT_EQ(battle.enemy().hp, 56);
    EXPECT_EQ(battle.player().pp_left(0), 34);
    EXPECT_EQ(battle.player().last_move_used, SCRATCH);
    EXPECT_EQ(battle.side(Side::ENEMY).damage_taken.damage, 10);

    battle.enemy().hp = 3;
    EXPECT_EQ(told(use()), "0 used_move, 1 hp_bar, 0 hit, 1 fainted");
    EXPECT_EQ(battle.winner(), Side::PLAYER);
}

TEST_F(MoveExecution, GoesOnWithTheStepsWithWhichItBegan) {
    int hums = 0;
    hooks_.effects.register_command("test", "hum", [&hums](Gen2Turn&) { ++hums; });
    hooks_.effects.register_command("test", "change", [this](Gen2Turn&) {
        // Forty steps against the three now running: a turn that read on from the registry would
        // meet "change" again, or storage that has moved, and the two hums would be missing.
        const std::vector<std::string> others(40, "change");
        EXPECT_TRUE(hooks_.effects.register_effect("test", SCRATCH_EFFECT, others).ok);
    });
    with_steps({"change", "hum", "hum"});
    use();
    EXPECT_EQ(hums, 2);
}

TEST_F(MoveExecution, StepsSteerTheWay) {
    int calls = 0;
    // True at the first two calls and false at the third, so the looped steps run three times and
    // give three pairs of hp_bar and hit.
    hooks_.effects.register_command("test", "again",
                                    [&](Gen2Turn& turn) { turn.loop_back = ++calls < 3; });
    hooks_.effects.register_command(
        "test", "skip", [](Gen2Turn& turn) { turn.skip_through("applydamage"_command); });
    // The skip passes over the second applydamage, so no fourth hit is told, and endmove keeps the
    // last usedmovetext from being reached.
    with_steps({"startloop", "critical", "scratch", "applydamage", "again", "skip", "applydamage",
                "usedmovetext", "endmove", "usedmovetext"});
    EXPECT_EQ(told(use()), "1 hp_bar, 0 hit, 1 hp_bar, 0 hit, 1 hp_bar, 0 hit, 0 used_move");
}

TEST_F(MoveExecution, AStepThatAlwaysLoopsIsStopped) {
    hooks_.effects.register_command("test", "again", [](Gen2Turn& turn) { turn.loop_back = true; });
    // Nothing in these steps ends the loop. As usedmovetext is not told either, the whole move is
    // given up, not just the loop.
    with_steps({"critical", "again", "usedmovetext"});
    EXPECT_EQ(told(use()), "");
}

TEST_F(MoveExecution, MovesCallMovesOnlySoDeep) {
    // SCRATCH has this very sequence, so each call leads to another until the depth limit answers
    // with MOVE_FAILED as the last event.
    hooks_.effects.register_command("test", "call",
                                    [](Gen2Turn& turn) { turn.called_move_number = SCRATCH; });
    Battle& battle = with_steps({"usedmovetext", "doturn", "call", "applydamage"});
    const BattleEvents events = use();
    EXPECT_EQ(events.size(), 18U);
    EXPECT_EQ(events.back().type, BattleEventType::MOVE_FAILED);
    EXPECT_EQ(battle.player().pp_left(0), 34) << "only the first costs PP";
}

} // namespace
} // namespace tavrel
