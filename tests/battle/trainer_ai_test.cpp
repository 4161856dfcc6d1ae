/*
 * Puts small made-up battles before the trainers' thinking and compares its scores, switches,
 * items and moves with expected values. TrainerThoughts builds a game with few types, moves and
 * matchups, mon() makes creatures with a fixed 56 HP, and fight() sets them against each other.
 * Chance comes from ScriptedRandom, whose numbers stand in the test, so both sides of a limit can
 * be hit and the draws counted. The last tests build trainer parties and put special moves into
 * them.
 */
#include "game/battle/ai/trainer_ai.h"
#include "battle_fixture.h"
#include "game/battle/ai/gen1_trainer_ai.h"
#include "game/battle/ai/trainer_items.h"
#include "game/battle/ai/trainer_switching.h"
#include "game/battle/rules/trainer_party.h"
#include "game/data/creatures/trainer_data.h"
#include "game/data/game_data.h"

namespace tavrel {
namespace {

// These are types and also the numbers of the species that have them: mon(FIRE, ...) makes species
// 20 of type 20. NORMAL is a type of moves alone and has no species here.
constexpr int NORMAL = 0, GHOST = 8, FIRE = 20, WATER = 21, GRASS = 22;

/// Creatures of one type each, with a move of each type.
class TrainerThoughts : public testing::Test {
protected:
    static constexpr int FLAME = 1, STREAM = 2, LEAF = 3, PUNCH = 4, GLARE = 5;

    explicit TrainerThoughts(const char* edition = "quenloe")
        : game_([edition] {
              TestGameBuilder builder(edition);
              for (const int type : {FIRE, WATER, GRASS, GHOST}) {
                  builder.species(type, {{"name", "ANY"}, {"types", List{type, type}}});
              }
              for (const auto& [move, type] : {std::pair(FLAME, FIRE), std::pair(STREAM, WATER),
                                               std::pair(LEAF, GRASS), std::pair(PUNCH, NORMAL)}) {
                  builder.move(move, {{"type", type}, {"power", 40}});
              }
              builder.move(GLARE, {{"type", NORMAL}, {"gen1_effect", 67}});
              // A matchup of 20 hurts more, 5 less, and 0 does nothing. Pairs not named, such as
              // fire against ghost, are even.
              builder.matchup(FIRE, GRASS, 20).matchup(FIRE, WATER, 5);
              builder.matchup(WATER, FIRE, 20).matchup(WATER, GRASS, 5);
              builder.matchup(GRASS, WATER, 20).matchup(GRASS, FIRE, 5);
              builder.matchup(NORMAL, GHOST, 0);
              // Both trainers serve the first generation's tests, which choose one through
              // enemy_trainer_class. Their counts differ, 3 and 1, so a test can tell whose was
              // loaded.
              builder.trainer(1, {{"attributes", Record{{"ai_routine", "juggler"},
                                                        {"ai_count", 3},
                                                        {"ai_layers", List{1, 3}}}}});
              builder.trainer(
                  2, {{"attributes", Record{{"ai_routine", "cooltrainer_f"}, {"ai_count", 1}}}});
              return builder.build();
          }()) {}

    BattleMon mon(int type, std::vector<int> moves) {
        BattleMon made = *BattleMon::create(*game_, rules_, type, 45, moves, 0);
        // Current and highest HP are both set, whatever the level gives, so that limits are exact:
        // half is 28, a quarter 14.
        made.stats[Stat::HP] = made.hp = 56;
        return made;
    }

    // The battle replaces the one before it, so a reference from an earlier call must not be used
    // after the next.
    Battle& fight(BattleMon player, std::vector<BattleMon> enemy) {
        battle_ = Battle::create(*game_, random_,
                                 {.player = *Party::create({std::move(player)}),
                                  .enemy = *Party::create(std::move(enemy)),
                                  .is_trainer_battle = true});
        return *battle_;
    }

    ScriptedRandom random_{0};
    Gen2Rules rules_;
    TestGame game_;
    // Stands last so that it is destroyed first, before the game and the random numbers it was
    // made with.
    std::unique_ptr<Battle> battle_;
};

TEST_F(TrainerThoughts, AMatchIsWeighedByTypesAndMoves) {
    struct Case {
        const char* what;
        int player, enemy, enemy_move;
        std::vector<int> used;
        int score;
    };
    // Ten is even, more favours the enemy and less the player. The last row is the first with one
    // change: a player seen using nothing but the powerless GLARE is worth 2 more, 10 to 12.
    const Case cases[] = {
        {"even", GHOST, WATER, STREAM, {}, 10},
        {"the player's type hurts", FIRE, GRASS, LEAF, {}, 8},
        {"the enemy's move hurts", FIRE, WATER, STREAM, {}, 11},
        {"no move of the enemy's hits", GHOST, GRASS, PUNCH, {LEAF}, 8},
        {"the player has hurt", FIRE, GRASS, STREAM, {PUNCH, FLAME}, 10},
        {"only moves without power", GHOST, WATER, STREAM, {GLARE}, 12},
    };
    for (const Case& c : cases) {
        Battle& battle = fight(mon(c.player, {}), {mon(c.enemy, {c.enemy_move})});
        // The player's creature is made without moves, so its attacks are known from this list
        // alone. Where the list is empty, its type is judged instead.
        battle.player_used_moves = c.used;
        EXPECT_EQ(Gen2AISwitch::matchup_score(battle), c.score) << c.what;
    }
}

TEST_F(TrainerThoughts, ASwitchNeedsAReasonAndASubstitute) {
    // The grass battler stands badly against fire; water would do better.
    BattleMon bench = mon(WATER, {STREAM});
    // A scratched substitute still counts: 55 of 56 HP is enough, while 52 below is not.
    bench.hp = 55;
    Battle& battle = fight(mon(FIRE, {FLAME}), {mon(GRASS, {LEAF}), bench});
    battle.player().last_counter_move = FLAME;
    EXPECT_EQ(Gen2AISwitch::evaluate(battle).tier, 1);
    // The index is a place in the party counted from 0, so 1 is the bench. decide() returns the
    // same index, or -1 to stay.
    EXPECT_EQ(Gen2AISwitch::evaluate(battle).index, 1);
    ScriptedRandom often{127}, rarely{20};
    EXPECT_EQ(Gen2AISwitch::decide(battle, Gen2Rules::SWITCH_OFTEN, often), 1);
    EXPECT_EQ(Gen2AISwitch::decide(battle, Gen2Rules::SWITCH_RARELY, rarely), -1);
    // Without a switching flag nothing is drawn, so the count below stays at the one draw of the
    // first decide().
    EXPECT_EQ(Gen2AISwitch::decide(battle, 0, often), -1);
    EXPECT_EQ(often.draws(), 1);

    battle.party(Side::ENEMY)[1].hp = 52; // which the cartridge takes for too little
    EXPECT_EQ(Gen2AISwitch::evaluate(battle).tier, 0);
    // The bench still has the 52 HP that gave tier 0 a moment ago. A battler about to perish is
    // reason enough to look past that.
    battle.enemy().set(Gen2Substatus::PERISH);
    battle.enemy().perish_count = 1;
    EXPECT_EQ(Gen2AISwitch::evaluate(battle).tier, 3);
}

TEST_F(TrainerThoughts, TheNextOneAnswersAndIsSafe) {
    struct Case {
        const char* what;
        std::vector<std::pair<int, int>> bench; ///< type and move
        int sent;
    };
    // The player is of fire and uses FLAME. STREAM answers it and LEAF does not; water and ghost
    // are safe from it and grass is not. The numbers sent count the fainted battler as 0, so the
    // bench begins at 1.
    const Case cases[] = {
        {"answers and is safe", {{GRASS, STREAM}, {WATER, STREAM}}, 2},
        {"answers", {{GRASS, LEAF}, {GRASS, STREAM}}, 2},
        {"is safe", {{GRASS, LEAF}, {GHOST, LEAF}}, 2},
        {"nobody is any good", {{GRASS, LEAF}, {GRASS, LEAF}}, 1},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        std::vector<BattleMon> party = {mon(GRASS, {LEAF})};
        for (const auto& [type, move] : c.bench) {
            party.push_back(mon(type, {move}));
        }
        // Needed when nobody is any good, and set anew for each row: 0 is the fainted battler
        // itself, 6 lies beyond a party of three, and 1 can be sent.
        random_ = ScriptedRandom{0, 6, 1};
        Battle& battle = fight(mon(FIRE, {FLAME}), party);
        battle.enemy().hp = 0;
        EXPECT_EQ(Gen2AISwitch::pick_target(battle), c.sent);
    }
}

TEST_F(TrainerThoughts, ItemsAreUsedByTheTrainersWays) {
    constexpr int POTION = 18, FULL_HEAL = 38, X_ATTACK = 49;
    struct Case {
        const char* what;
        int item, flags;
        int hp, status, turns; ///< of 56 HP
        std::initializer_list<std::int64_t> rolls;
        bool used;
        int draws;
    };
    using Rules = Gen2Rules;
    // The draws tell a certain choice from a lucky one. With a potion and no flags, 29 HP is
    // refused and 14 accepted without a draw, while 28 is left to chance: 127 uses it and 128 does
    // not. CONTEXT_USE cures sleep but leaves a burn alone.
    const Case cases[] = {
        {"above half", POTION, 0, 29, 0, 0, {0}, false, 0},
        {"at half", POTION, 0, 28, 0, 0, {127}, true, 1},
        {"at half, but not now", POTION, 0, 28, 0, 0, {128}, false, 1},
        {"a quarter", POTION, 0, 14, 0, 0, {255}, true, 0},
        {"late", POTION, Rules::UNKNOWN_USE, 14, 0, 0, {50}, true, 1},
        {"in context", POTION, Rules::CONTEXT_USE, 28, 0, 0, {50}, false, 1},
        {"asleep", FULL_HEAL, Rules::CONTEXT_USE, 56, 3, 0, {255}, true, 0},
        {"burned", FULL_HEAL, Rules::CONTEXT_USE, 56, Gen2Status::BURN, 0, {0}, false, 0},
        {"first turn", X_ATTACK, Rules::ALWAYS_USE, 56, 0, 0, {255}, true, 0},
        {"first turn, perhaps", X_ATTACK, 0, 56, 0, 0, {128, 128}, true, 2},
        {"later", X_ATTACK, 0, 56, 0, 1, {0}, false, 0},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        BattleMon user = mon(GRASS, {});
        user.hp = c.hp;
        user.status = c.status;
        user.turns_taken = c.turns;
        // A script of its own for each row lets draws() count from zero.
        ScriptedRandom random(c.rolls);
        const int items[] = {c.item};
        EXPECT_EQ(Gen2AIItems::choose(user, items, c.flags, random), c.used ? c.item : 0);
        EXPECT_EQ(random.draws(), c.draws);
    }
}

/// Of an item that somebody is given who is badly hurt and poisoned.
struct Help {
    // The defaults describe no help at all: still 1 HP, still poisoned, no flag and no raised
    // stage. A row names just what its item changes.
    const char* what;
    int item, hp = 1;
    bool cured = false;
    std::uint32_t flag = 0;
    std::optional<Stat> raised{};

    // Whoever is helped must start with 1 HP and poison, for the amount healed is taken as hp - 1:
    // 21 HP means 20 healed. Items that heal nothing leave healed empty or at 0. Flags and stages
    // are looked at only where the row names one.
    void expect(const BattleMon& user, const ItemEffect& effect) const {
        EXPECT_EQ(user.hp, hp) << what;
        EXPECT_EQ(effect.healed.value_or(0), hp - 1) << what;
        EXPECT_EQ(user.status == Gen2Status::NONE, cured) << what;
        EXPECT_TRUE(flag == 0 || user.has(flag)) << what;
        EXPECT_TRUE(!raised || user.stages[*raised] == 1) << what;
    }
};

TEST_F(TrainerThoughts, ItemsHelpWhoeverFights) {
    using namespace Gen2Substatus;
    // Item 18 heals 20, from 1 to 21. Item 14 fills up to 56 and cures as well, while 38 cures and
    // leaves the 1 HP as it was.
    for (const Help& help :
         {Help{"a little", 18, 21}, Help{"all of it", 14, 56, true}, Help{"a cure", 38, 1, true},
          Help{"aim", 33, 1, false, X_ACCURACY}, Help{"mist", 41, 1, false, MIST},
          Help{"care", 44, 1, false, FOCUS_ENERGY}, Help{"attack", 49, 1, false, 0, Stat::ATTACK},
          Help{"defence", 51, 1, false, 0, Stat::DEFENSE},
          Help{"speed", 52, 1, false, 0, Stat::SPEED},
          Help{"special", 53, 1, false, 0, Stat::SP_ATTACK}}) {
        BattleMon user = mon(GRASS, {});
        user.hp = 1;
        user.status = Gen2Status::POISON;
        const ItemEffect effect = Gen2AIItems::apply(user, help.item);
        help.expect(user, effect);
    }
}

// Runs the same creatures and moves in another edition, for the thinking of the first generation.
class Gen1TrainerThoughts : public TrainerThoughts {
protected:
    Gen1TrainerThoughts() : TrainerThoughts("tarsel") {}
};

TEST_F(Gen1TrainerThoughts, ItemsHelpWhoeverFights) {
    // The same kinds of help have other item numbers here: what 18 does above, 20 does in this
    // edition.
    for (const Help& help :
         {Help{"a little", 20, 21}, Help{"all of it", 16, 56, true}, Help{"a cure", 52, 1, true},
          Help{"mist", 55, 1, false, Gen2Substatus::MIST},
          Help{"attack", 65, 1, false, 0, Stat::ATTACK}}) {
        // This generation's items are applied to a side of a battle and not to a lone creature, so
        // the harm is done after fight().
        Battle& battle = fight(mon(FIRE, {}), {mon(GRASS, {})});
        battle.enemy().hp = 1;
        battle.enemy().status = Gen2Status::POISON;
        const ItemEffect effect = Gen1TrainerAI::apply_item(battle, Side::ENEMY, help.item);
        help.expect(battle.enemy(), effect);
    }
}

TEST_F(Gen1TrainerThoughts, RoutinesShareOneRoll) {
    struct Case {
        const char* what;
        int trainer, hp, roll;
        std::optional<int> item; ///< 0: a switch
    };
    // Trainer 1 goes by the roll: 64 switches and 65 does not. Trainer 2 goes by HP, and even a
    // roll of 255 does not hold it back. A fifth of 56 is 11 in whole numbers, so 10 HP makes it
    // switch and 11 leaves it content.
    const Case cases[] = {
        {"a juggler switches", 1, 56, 64, 0},      {"or not", 1, 56, 65, std::nullopt},
        {"nearly beaten", 2, 4, 255, 18},          {"badly hurt", 2, 10, 255, 0},
        {"well enough", 2, 11, 255, std::nullopt},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        Battle& battle = fight(mon(FIRE, {}), {mon(GRASS, {}), mon(WATER, {})});
        battle.enemy_trainer_class = c.trainer;
        battle.enemy().hp = c.hp;
        ScriptedRandom random{c.roll};
        const auto action = Gen1TrainerAI::trainer_action(battle, random);
        // Stops here if one of the two is empty, since both are opened below.
        ASSERT_EQ(action.has_value(), c.item.has_value());
        if (action) {
            EXPECT_EQ(action->item, *c.item);
            EXPECT_EQ(action->is_switch(), *c.item == 0);
        }
    }
    // This is the battle of the last row, where trainer 2 did nothing. Its single action is
    // therefore still unspent.
    EXPECT_EQ(battle_->gen1_ai_count, 1);
}

TEST_F(Gen1TrainerThoughts, MovesAreWeighedThenDrawn) {
    Battle& battle = fight(mon(GRASS, {}), {mon(FIRE, {STREAM, FLAME, GLARE, LEAF})});
    // An ailing player makes GLARE pointless, which the scores below show.
    battle.player().status = Gen2Status::POISON;
    ScriptedRandom random{0, 190, 191, 64};
    const auto scores = Gen1TrainerAI::score_slots(battle, {1, 3}, random);
    // Slots start from 10 and the lowest is best. STREAM is weak against grass, 11; FLAME is
    // strong, 9; GLARE meets a player who is already poisoned, 15; LEAF is even and stays at 10.
    EXPECT_EQ(scores, (std::array{11, 9, 15, 10}));
    // Trainer 1 has the layers 1 and 3 in its attributes, the same that were passed by hand above,
    // so slot 1 with its 9 is the only one accepted.
    battle.enemy_trainer_class = 1;
    EXPECT_EQ(Gen1TrainerAI::select_slot(battle, random), 1);
    EXPECT_EQ(random.draws(), 4) << "the others are drawn and refused";
}

TEST_F(TrainerThoughts, APartyIsBuiltAsTheChallengeSays) {
    TestGameBuilder builder;
    builder.species(1, {{"name", "A"}, {"learnset", List{Record{{"level", 5}, {"move", 7}}}}});
    for (const int move : {7, 8}) {
        builder.move(move, {{"pp", 10}});
    }
    // A move of 0 is an empty slot, so member(50, 0) names no moves and has to get them from the
    // learnset.
    const auto member = [](int level, int move = 8) {
        return Record{{"level", level}, {"species", 1}, {"moves", List{move, 0, 0, 0}}};
    };
    builder.trainer(
        1, {{"trainers", List{Record{{"type", 0}, {"party", List{member(50, 0), member(50)}}},
                              Record{{"type", 1}, {"party", List{member(5)}}}}},
            {"dvs", 0x9888}});
    const TestGame game = builder.build();
    Gen2Rules hard;
    hard.set_challenge(Gen2Rules::CHALLENGE_HARD);

    const auto plain = build_trainer_party(*game, 1, 0, rules_);
    ASSERT_TRUE(plain);
    EXPECT_EQ((*plain)[0].level, 50);
    EXPECT_EQ((*plain)[0].dvs, 0x9888);
    EXPECT_EQ((*plain)[0].move_at(0), 7);
    EXPECT_EQ((*plain)[1].move_at(0), 8) << "a mod names it without the type that says so";
    // The hard challenge raises level 5 to 6 and replaces the trainer's own 0x9888 with the
    // highest values. The moves stay as the party names them, with the 10 PP given to move 8
    // above.
    const auto harder = build_trainer_party(*game, 1, 1, hard);
    EXPECT_EQ((*harder)[0].level, 6);
    EXPECT_EQ((*harder)[0].dvs, 0xFFFF);
    EXPECT_EQ((*harder)[0].stat_exp.special, 65535);
    EXPECT_EQ((*harder)[0].moves, (MoveSlots{{8, 10}}));
    // Trainer 1 has the parties 0 and 1, and there is no trainer 9. Both requests give an empty
    // result.
    EXPECT_FALSE(build_trainer_party(*game, 1, 2, rules_));
    EXPECT_FALSE(build_trainer_party(*game, 9, 0, rules_));
}

TEST_F(TrainerThoughts, SpecialMovesGoWhereTheyBelong) {
    std::vector<BattleMon> members = {mon(FIRE, {FLAME}), mon(WATER, {STREAM})};
    SpecialMove starter{.member = 1, .slot = 1};
    // The rival's starter is WATER, so this row gives LEAF and not PUNCH.
    starter.by_starter = {{WATER, LEAF}, {0, PUNCH}};
    // Members and slots count from 1. Of these rows two take effect, the first and the starter's.
    // The others ask for a lone attack of 4 where 3 is given, for the slots 0 and 5, or for a
    // third member of a party of two.
    const SpecialMove rows[] = {
        {.member = 1, .slot = 3, .move = PUNCH}, {.member = 2, .slot = 1, .move = LEAF, .lone = 4},
        {.member = 2, .slot = 0, .move = LEAF},  {.member = 2, .slot = 5, .move = LEAF},
        {.member = 3, .slot = 1, .move = LEAF},  starter,
    };
    apply_special_moves(members, rows, {.lone_attack = 3, .rival_starter = WATER});
    // LEAF has replaced FLAME in the first slot. PUNCH went to the third, and the second stays
    // empty between them because moves are not pushed together.
    EXPECT_EQ(members[0].moves, (MoveSlots{{LEAF, 5}, {}, {PUNCH, 5}}));
    EXPECT_EQ(members[1].moves, (MoveSlots{{STREAM, 5}}));
}

} // namespace
} // namespace tavrel
