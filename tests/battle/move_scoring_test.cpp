/*
 * Checks how the trainer AI rates moves and picks one of them. Each scoring case builds a small
 * game with two equal parties, lets an optional function change the battle, scores the enemy's
 * moves with the chosen layers and looks at slot 0, which holds the move under test. Scores start
 * at 20 and lower is better, so 18 is encouraged and 30 is all but ruled out. Random numbers are
 * scripted and counted, so a case fixes both the result and how often the rules draw. The last
 * test covers the choice among the best slots.
 */
#include "battle_fixture.h"
#include "game/battle/ai/trainer_ai.h"
#include "game/gen2/layout/creatures/trainers.h"

namespace tavrel {
namespace {

/// What a layer of rules makes of one move. Both battlers are alike, unhurt and new on the field,
/// and both sides have somebody else.
struct ScoreCase {
    const char* what;
    int effect;
    int score; ///< 20 is nothing
    // Handed out in the order in which the rules draw. The number of draws must match exactly, so
    // an empty list also claims that the rule decides without chance.
    std::vector<std::int64_t> rolls;
    // A plain function pointer, so only lambdas without captures fit. Null leaves the battle as it
    // was created.
    void (*prepare)(Battle& battle) = nullptr;
    Record move; ///< its data besides the effect
};

class MoveScoring : public testing::Test {
protected:
    static constexpr int NUMBER = 1, HIT = 2, USEFUL = 38, WATER_MOVE = 57, REVENGE = 175,
                         SHELTER = 182;

    void run(int layer, std::span<const ScoreCase> cases, const char* edition = "quenloe",
             const Gen2Rules& rules = {}) {
        for (const ScoreCase& c : cases) {
            SCOPED_TRACE(c.what);
            run_case(layer, c, edition, rules);
        }
    }

private:
    static void run_case(int layer, const ScoreCase& c, const char* edition,
                         const Gen2Rules& rules) {
        // The key "number" is not move data: it decides under which number the move is stored, for
        // rules that look at the move itself and not at its effect. The other keys are laid over
        // the defaults below and may replace them.
        const int number = small_int_of(c.move, "number", NUMBER);
        Record fields{{"pp", 20}, {"accuracy", 255}, {"type", 0}, {"effect", c.effect}};
        for (const auto& [key, value] : c.move) {
            if (key != "number") {
                fields[key] = value;
            }
        }
        const auto each = [](int base) {
            return Record{{"hp", base},    {"attack", base},    {"defense", base},
                          {"speed", base}, {"sp_attack", base}, {"sp_defense", base}};
        };
        // The matchups are for type 0, the default of the tested move: no effect on type 8, half
        // on 5, double on 22. Cases set the player's battle type to one of these to get the
        // matchup they want. WATER_MOVE is of type 21 and has no row here, so it stays apart from
        // them.
        const TestGame game = TestGameBuilder(edition)
                                  .species(1, {{"name", "ANY"}, {"stats", each(50)}})
                                  .move(HIT, {{"pp", 20}, {"power", 40}, {"accuracy", 255}})
                                  .move(USEFUL, {{"pp", 20}, {"power", 40}, {"accuracy", 255}})
                                  .move(WATER_MOVE, {{"pp", 20}, {"power", 40}, {"type", 21}})
                                  .move(REVENGE, {{"effect", 99}})
                                  .move(SHELTER, {{"effect", 111}})
                                  .move(number, fields)
                                  .matchup(0, 8, 0, true)
                                  .matchup(0, 5, 5)
                                  .matchup(0, 22, 20)
                                  .build();
        // HIT in slot 1 gives the tested move something to be compared with. Each call makes a
        // separate battler, so a change to one does not reach the other three.
        const auto battler = [&] {
            const int moves[] = {number, HIT};
            return *BattleMon::create(*game, rules, 1, 20, moves, 0);
        };
        ScriptedRandom random{std::span(c.rolls)};
        const auto battle = Battle::create(*game, random,
                                           {.player = *Party::create({battler(), battler()}),
                                            .enemy = *Party::create({battler(), battler()}),
                                            .rules = rules,
                                            .is_trainer_battle = true});
        if (c.prepare != nullptr) {
            c.prepare(*battle);
        }
        // Both checks are needed: a rule can reach the right score by the wrong branch, and then
        // often only the count of draws gives it away.
        EXPECT_EQ(Gen2BattleAI::score_slots(*battle, layer, random)[0], c.score);
        EXPECT_EQ(random.draws(), static_cast<int>(c.rolls.size()));
    }
};

// Both battlers start with equal speed, so rules that ask whether the enemy goes first need this
// to say yes.
void faster(Battle& battle) {
    battle.enemy().stats[Stat::SPEED] = 99;
}
// Full health is 50 HP here, so 10 and 20 land on different sides of the limits that the rules use
// for being weak and being merely hurt.
void weak(Battle& battle) { // a fifth
    battle.enemy().hp = 10;
}
void hurt(Battle& battle) { // two fifths
    battle.enemy().hp = 20;
}
void foe_weak(Battle& battle) {
    battle.player().hp = 10;
}
void foe_hurt(Battle& battle) {
    battle.player().hp = 20;
}
void no_bench(Battle& battle) {
    battle.party(Side::ENEMY)[1].hp = 0;
}

TEST_F(MoveScoring, SmartShortRules) {
    // Many rolls lie close to a limit. For sleep, 128 brings the score from 20 to 18 while 127
    // leaves it at 20, so the two rows together pin the limit down. Where a row has a roll and an
    // unchanged neighbour has none, the condition is checked before chance comes in.
    const ScoreCase cases[] = {
        {"sleep", 1, 18, {128}},
        {"sleep, not now", 1, 20, {127}},
        {"toxic", 33, 21, {}, foe_hurt},
        {"skull bash", 145, 21},
        {"reversal, when it counts", 99, 20, {}, weak},
        {"driving off a poor match", 28, 20, {}, [](Battle& b) { b.player().set_battle_type(5); }},
        {"driving off an even one", 28, 21},
        {"thief", 105, 50},
        {"dream eater", 8, 17, {25}},
        {"bide", 26, 21, {25}, hurt},
        {"a screen, late", 65, 21, {20}, hurt},
        {"seeds", 84, 21, {}, foe_hurt},
        {"half of little", 40, 21, {}, foe_weak},
        {"substitute", 79, 30, {}, hurt},
        {"frozen: the foe's fire", 96, 17, {}, [](Battle& b) { b.enemy().status = 32; }},
        {"nightmare", 107, 19, {128}},
        {"frozen: own fire", 108, 15, {}, [](Battle& b) { b.enemy().status = 32; }},
        {"safeguard", 124, 21, {50}, foe_hurt},
        {"future sight on who hides",
         148,
         18,
         {},
         [](Battle& b) {
             // Being faster and facing a target in the air are set together, here and for the
             // other moves that deal with a hidden target.
             faster(b);
             b.player().set(Gen2Substatus::FLYING);
         }},
        {"stomp", 150, 19, {50}, [](Battle& b) { b.player().minimized = true; }},
        {"hiding from who hides",
         155,
         17,
         {},
         [](Battle& b) {
             faster(b);
             b.player().set(Gen2Substatus::FLYING);
         }},
        {"sleep talk", 97, 17, {}, [](Battle& b) { b.enemy().status = 2; }},
        {"sleep talk, about to wake", 97, 23, {}, [](Battle& b) { b.enemy().status = 1; }},
        {"conversion", 93, 21, {25}, [](Battle& b) { b.player().last_move_used = HIT; }},
        {"a ray in the sun", 151, 18, {50}, [](Battle& b) { b.weather = Weather::SUN; }},
        {"a ray in the rain", 151, 22, {25}, [](Battle& b) { b.weather = Weather::RAIN; }},
        {"thunder in the sun", 152, 21, {25}, [](Battle& b) { b.weather = Weather::SUN; }},
        {"healing", 32, 18, {25}, weak},
        {"healing, early", 132, 21},
        {"sharing pain", 91, 21},
        {"pursuit", 128, 21, {50}},
        {"pursuit of the weak", 128, 18, {128}, foe_weak},
        {"a sure hit", 17, 18, {50}, [](Battle& b) { b.player().stages[Stat::EVASION] = 3; }},
        {"all at once, below", 38, 30, {}, [](Battle& b) { b.player().level = 21; }},
        {"slowing", 70, 18, {30}, nullptr, {{"number", 196}}},
        {"slowing with another move", 70, 20},
        {"attraction", 120, 19, {199}},
        {"attraction, late", 118, 21, {50}, [](Battle& b) { b.player().turns_taken = 1; }},
        {"spinning free", 129, 18, {50}, [](Battle& b) { b.enemy().trapped_turns = 1; }},
        {"hidden power, weak", 135, 21}, // 31
        {"a quake under ground",
         147,
         18,
         {},
         [](Battle& b) {
             faster(b);
             b.player().last_counter_move = 91;
             b.player().set(Gen2Substatus::UNDERGROUND);
         }},
        {"a gust before it flies again",
         149,
         19,
         {128},
         [](Battle& b) { b.player().last_counter_move = 19; }},
        {"the last blow", 103, 17, {}, [](Battle& b) { b.player().hp = 9; }, {{"power", 40}}},
        {"confusion, late", 49, 22, {25}, foe_weak},
        {"paralysis", 67, 18, {50}},
        {"haze without need", 25, 21},
        {"haze", 25, 19, {40}, [](Battle& b) { b.player().stages[Stat::SPEED] = 3; }},
        {"belly drum", 142, 26, {}, hurt},
        {"draining, resisted", 3, 21, {100}, [](Battle& b) { b.player().set_battle_type(5); }},
        {"draining, super effective",
         3,
         19,
         {50},
         [](Battle& b) {
             // Type 22 takes double from type 0, and the enemy has health to regain, so draining
             // gains a point and gets 19. Against type 5 the matchup is half and the score goes to
             // 21.
             hurt(b);
             b.player().set_battle_type(22);
         }},
        {"special defense", 54, 18, {50}, [](Battle& b) { b.player().set_battle_type(22); }},
        {"rolling", 117, 18, {199}},
        {"rolling, risky", 117, 21, {50}, weak},
        {"cutting again", 119, 12, {0}, [](Battle& b) { b.enemy().fury_cutter_count = 3; }},
    };
    run(Gen2Layout::AI_SMART, cases);
}

TEST_F(MoveScoring, SmartLongRules) {
    const ScoreCase cases[] = {
        {"mirroring nothing", 9, 30, {}, faster},
        {"mirroring something good",
         9,
         18,
         {128, 25},
         [](Battle& b) {
             // The speed is the same as in the row before; what differs is the move to mirror.
             // With none the score is 30, with USEFUL and two good rolls it is 18.
             faster(b);
             b.player().last_counter_move = USEFUL;
         }},
        {"mimicking nothing", 82, 21},
        {"mimicking something good",
         82,
         19,
         {128},
         [](Battle& b) { b.player().last_counter_move = USEFUL; }},
        {"a tiring beam", 80, 22, {40, 128}},
        {"a last beam", 80, 19, {128}, weak},
        {"protecting again", 111, 23, {20}, [](Battle& b) { b.enemy().protect_count = 1; }},
        {"protecting while it suffers",
         111,
         19,
         {50},
         [](Battle& b) { b.player().toxic_counter = 1; }},
        {"enduring unhurt", 116, 22},
        {"enduring for revenge",
         116,
         17,
         {50},
         [](Battle& b) {
             // Enduring needs both: little health left and a move with effect 99 in the other
             // slot. Unhurt and without such a move it gets 22.
             weak(b);
             b.enemy().moves[1].move = REVENGE;
         }},
        {"copying less", 143, 22},
        {"copying more", 143, 19, {50}, [](Battle& b) { b.player().stages[Stat::ATTACK] = 1; }},
        {"a sandstorm on rock", 115, 22, {}, [](Battle& b) { b.player().set_battle_type(5); }},
        {"a sandstorm", 115, 19, {128}},
        {"rain for water", 136, 23, {}, [](Battle& b) { b.player().set_battle_type(21); }},
        {"rain on fire", 136, 18, {}, [](Battle& b) { b.player().set_battle_type(20); }},
        {"rain for its own moves",
         136,
         19,
         {128},
         [](Battle& b) { b.enemy().moves[1].move = WATER_MOVE; }},
        {"binding a newcomer", 42, 18, {128}},
        {"a song alone", 114, 25, {}, no_bench},
        {"a song for who cannot leave",
         114,
         19,
         {128},
         [](Battle& b) { b.player().set(Gen2Substatus::CANT_RUN); }},
        {"aiming with sure moves", 94, 21},
        {"aiming at who dodges",
         94,
         18,
         {128},
         [](Battle& b) { b.player().stages[Stat::EVASION] = 3; }},
        {"aiming twice", 94, 30, {}, [](Battle& b) { b.player().set(Gen2Substatus::LOCK_ON); }},
        {"spite for plenty", 100, 21, {}, [](Battle& b) { b.player().last_counter_move = HIT; }},
        {"spite for the rest",
         100,
         18,
         {100},
         [](Battle& b) {
             // HIT sits in slot 1 and begins with 20 PP. With all 20 left spite is discouraged to
             // 21 without a roll; with 5 left a roll of 100 brings it to 18.
             b.player().last_counter_move = HIT;
             b.player().moves[1].pp = 5;
         }},
        {"seeing a ghost", 113, 18, {100}, [](Battle& b) { b.player().set_battle_type(8); }},
        {"seeing nothing", 113, 21, {20}},
        {"holding who has nobody", 106, 30, {}, [](Battle& b) { b.party(Side::PLAYER)[1].hp = 0; }},
        {"holding while poisoned itself",
         106,
         17,
         {50},
         [](Battle& b) { b.enemy().toxic_counter = 1; }},
        {"a blast in health", 7, 23},
        {"a blast, all but beaten", 7, 20, {}, weak},
        {"dodging at best", 16, 18, {177}},
        {"dodging no more", 16, 30, {}, [](Battle& b) { b.enemy().stages[Stat::EVASION] = 6; }},
        {"dodging, weak", 16, 23, {}, weak},
        {"blinding who is seeded",
         23,
         21,
         {128},
         [](Battle& b) {
             foe_weak(b);
             b.player().set(Gen2Substatus::LEECH_SEED);
         }},
        {"a slow wind against protection",
         39,
         26,
         {},
         [](Battle& b) { b.player_used_moves = {SHELTER}; }},
        {"rage", 81, 19, {49}},
        {"more rage",
         81,
         17,
         {128},
         [](Battle& b) {
             b.enemy().set(Gen2Substatus::RAGE);
             b.enemy().rage_count = 3;
         }},
        {"disabling something good",
         86,
         19,
         {100},
         [](Battle& b) {
             faster(b);
             b.player().last_counter_move = USEFUL;
         }},
        {"nothing to give back", 89, 21},
        {"giving back",
         89,
         19,
         {100},
         [](Battle& b) {
             b.player_used_moves = {HIT};
             b.player().last_counter_move = HIT;
         }},
        {"giving back what is not special",
         144,
         21,
         {},
         [](Battle& b) { b.player_used_moves = {HIT}; }},
        {"an encore, too slow", 90, 23},
        {"an encore for a good move",
         90,
         23,
         {},
         [](Battle& b) {
             // HIT has power, so forcing its repetition gets 23 even when the enemy goes first,
             // the same as when it is too slow. Only the next row, with another move repeated,
             // comes down to 18.
             faster(b);
             b.player().last_move_used = b.player().last_counter_move = HIT;
         }},
        {"an encore for a harmless one",
         90,
         18,
         {70},
         [](Battle& b) {
             faster(b);
             b.player().last_move_used = b.player().last_counter_move = 150;
         }},
        {"a bell for nobody", 102, 30},
        {"a bell while asleep", 102, 17, {128}, [](Battle& b) { b.enemy().status = 3; }},
        {"a curse", 109, 18, {50}},
        {"a ghost's curse, alone",
         109,
         24,
         {},
         [](Battle& b) {
             no_bench(b);
             b.enemy().set_battle_type(8);
         }},
    };
    run(Gen2Layout::AI_SMART, cases);
    // The same situations in the other edition, where the rules differ: the beam draws once and
    // not twice, copying costs one point and not two, and the lone ghost's curse goes from a
    // discouraged 24 to an encouraged 18.
    const ScoreCase early_cases[] = {
        {"a tiring beam", 80, 20, {89}},
        {"a ghost's curse, alone",
         109,
         18,
         {128},
         [](Battle& b) {
             no_bench(b);
             b.enemy().set_battle_type(8);
         }},
        {"copying less", 143, 21},
    };
    run(Gen2Layout::AI_SMART, early_cases, "belvan");
}

TEST_F(MoveScoring, OtherLayers) {
    // This layer adds 10 to a move that would achieve nothing and draws no random numbers in these
    // cases. The rows that stay at 20 show the same effect when it does have a use.
    const ScoreCase basic[] = {
        {"a second screen",
         65,
         30,
         {},
         [](Battle& b) { b.side(Side::ENEMY).screens = Gen2Screens::REFLECT; }},
        {"the first", 65, 20},
        {"teleporting", 153, 30},
        {"bad dreams for the poisoned", 107, 20, {}, [](Battle& b) { b.player().status = 8; }},
        {"bad dreams for the healthy", 107, 30},
        {"sleep for the guarded",
         1,
         30,
         {},
         [](Battle& b) { b.side(Side::PLAYER).screens = Gen2Screens::SAFEGUARD; }},
        {"healing in health", 32, 30},
        {"a song heard before",
         114,
         30,
         {},
         [](Battle& b) { b.player().set(Gen2Substatus::PERISH); }},
    };
    run(Gen2Layout::AI_BASIC, basic);
    // Raising a stat depends on the enemy's own turns: 18 on its first, 22 later. Lowering one
    // depends on the player's, so the last row still gives 18 although the enemy has already taken
    // a turn.
    const ScoreCase setup[] = {
        {"first turn", 50, 18, {128}},
        {"later", 50, 22, {30}, [](Battle& b) { b.enemy().turns_taken = 1; }},
        {"lowering goes by the foe's turns",
         18,
         18,
         {128},
         [](Battle& b) { b.enemy().turns_taken = 1; }},
    };
    run(Gen2Layout::AI_SETUP, setup);
    const auto ghost = [](Battle& b) { b.player().set_battle_type(8); };
    // Power is given in each row because the default move has none. A matchup of 0 adds 10, a
    // double one takes off 1.
    const ScoreCase types[] = {
        {"no effect", 0, 30, {}, ghost, {{"power", 40}}},
        {"super effective",
         0,
         19,
         {},
         [](Battle& b) { b.player().set_battle_type(22); },
         {{"power", 40}}},
        {"resisted, with nothing else",
         0,
         20,
         {},
         [](Battle& b) { b.player().set_battle_type(5); },
         {{"power", 40}}},
        {"resisted, with another type",
         0,
         21,
         {},
         [](Battle& b) {
             // The matchup is half in this row and in the one before. Only here is there a move of
             // another type to turn to, and that is what costs the point: 21 and not 20.
             b.player().set_battle_type(5);
             b.enemy().moves[1].move = WATER_MOVE;
         },
         {{"power", 40}}},
    };
    run(Gen2Layout::AI_TYPES, types);
    // Layers are bits and their results add up: 20, plus 10 from each of the two, makes 40.
    run(Gen2Layout::AI_TYPES | Gen2Layout::AI_STATUS,
        std::array<ScoreCase, 1>{{{"no effect, twice", 0, 40, {}, ghost, {{"power", 40}}}}});
    run(Gen2Layout::AI_OFFENSIVE, std::array<ScoreCase, 1>{{{"no power", 32, 22}}});
    // The effect stays 0, so it is the number 14 that marks the move as stalling. Two fifths of
    // the health still leaves it to a roll; one fifth decides it without one.
    const ScoreCase opportunist[] = {
        {"stalling when hurt", 0, 21, {128}, hurt, {{"number", 14}}},
        {"stalling when weak", 0, 21, {}, weak, {{"number", 14}}},
    };
    run(Gen2Layout::AI_OPPORTUNIST, opportunist);
    // The rival is HIT with power 40. Power 30 loses a point, and so does 40, because the later
    // slot wins a tie; only 60 beats it and stays at 20.
    const ScoreCase aggressive[] = {
        {"the weaker hit", 0, 21, {}, nullptr, {{"power", 30}}},
        {"of two equals the later is best", 0, 21, {}, nullptr, {{"power", 40}}},
        {"the stronger hit", 0, 20, {}, nullptr, {{"power", 60}}},
    };
    run(Gen2Layout::AI_AGGRESSIVE, aggressive);
    // A blow that finishes the player takes off 5. Effect 7 gets nothing for it while the enemy is
    // unhurt, even with the player at 1 HP.
    const ScoreCase risky[] = {
        {"the last blow", 0, 15, {}, [](Battle& b) { b.player().hp = 9; }, {{"power", 40}}},
        {"a blast in health", 7, 20, {}, [](Battle& b) { b.player().hp = 1; }, {{"power", 40}}},
    };
    run(Gen2Layout::AI_RISKY, risky);
}

TEST_F(MoveScoring, TheCautiousMayForgetTheRest) {
    const auto second_lasting = [](Battle& b) {
        b.enemy().turns_taken = 1;
        // After the swap and the push the slots hold 54, HIT and 73, so the tested move is gone
        // and its data do not matter. The two outer moves are the ones this layer rolls for; HIT
        // in between draws nothing.
        b.enemy().moves = {{HIT, 20}, {54, 20}};
        std::swap(b.enemy().moves[0], b.enemy().moves[1]);
        b.enemy().moves.push_back({73, 20});
    };
    Gen2Rules forgetful;
    forgetful.set_flag(Quirk::CAUTIOUS_AI_ABANDONS_REMAINING_MOVES, true);
    // Slot 0 scores 20 either way, so the draws make the difference. Normally 230 spares the first
    // move and the 0 is drawn for the third; with the quirk, that first 230 ends the layer and no
    // second roll follows.
    const ScoreCase both[] = {{"goes on", 0, 20, {230, 0}, second_lasting}};
    const ScoreCase one[] = {{"stops", 0, 20, {230}, second_lasting}};
    run(Gen2Layout::AI_CAUTIOUS, both);
    run(Gen2Layout::AI_CAUTIOUS, one, "quenloe", forgetful);
}

class MoveChoice : public BattleFixture {};

TEST_F(MoveChoice, OneOfTheBestIsDrawn) {
    Battle& battle = fight({mon(OTTER, 20)}, {mon(HERON, 20, {SCRATCH, QUICK, SLOW, SONG})}, true);
    // Slots 0, 2 and 3 are left, and a draw of 1 counts from zero among them, which gives slot 2.
    // Counting all slots would have given 1, the empty one.
    battle.enemy().moves[1].pp = 0;
    ScriptedRandom random{1};
    EXPECT_EQ(Gen2BattleAI::choose_slot(battle, 0, random), 2) << "the second that can be used";
    EXPECT_EQ(Gen2BattleAI::choose_slot(battle, Gen2Layout::AI_OFFENSIVE, random), 2);
    // With no PP anywhere the answer is slot 0 instead of an error. Three choices with two draws
    // in total show that this one needs no chance.
    for (MoveSlot& slot : battle.enemy().moves) {
        slot.pp = 0;
    }
    EXPECT_EQ(Gen2BattleAI::choose_slot(battle, 0, random), 0);
    EXPECT_EQ(random.draws(), 2);
}

} // namespace
} // namespace tavrel
