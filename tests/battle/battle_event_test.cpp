/*
 * Checks what a battle tells and remembers without playing whole turns. Events are turned into
 * records and compared as text, or stamped with the state of a battle first. The other tests set
 * hit points, flags and moves directly on a battle made by the fixture and then ask for its
 * winner, its active battlers or its remembered damage.
 */
#include "battle_fixture.h"

namespace tavrel {
namespace {

TEST(BattleEvent, ModsSeeWhatBelongsToTheType) {
    struct Case {
        BattleEvent event;
        const char* record;
    };
    // Which fields are written depends on the type. A hit always names its critical flag and
    // effectiveness, even at their defaults, while a failed move names a target and a miss only
    // when they are set. The end of a battle writes its winner as null when there is none, and
    // leaves out the side. The records are compared as text, so the order of the fields counts
    // too.
    const Case cases[] = {
        {{.type = BattleEventType::HIT, .side = Side::PLAYER, .target = Side::ENEMY, .amount = 5},
         R"({"type":"hit","side":0,"target":1,"amount":5,"critical":false,"effectiveness":10})"},
        {{.type = BattleEventType::MOVE_FAILED, .side = Side::ENEMY},
         R"({"type":"move_failed","side":1})"},
        {{.type = BattleEventType::MOVE_FAILED,
          .side = Side::ENEMY,
          .target = Side::PLAYER,
          .missed = true},
         R"({"type":"move_failed","side":1,"target":0,"missed":true})"},
        {{.type = BattleEventType::OVER}, R"({"type":"over","winner":null})"},
        {{.type = BattleEventType::OVER, .winner = Side::ENEMY, .fled = true},
         R"({"type":"over","winner":1,"fled":true})"},
        {{.type = BattleEventType::CANNOT_MOVE,
          .side = Side::PLAYER,
          .reason = BattleReason::BEGAN_TO_NAP},
         R"({"type":"cannot_move","side":0,"reason":"began_to_nap"})"},
        {{.type = BattleEventType::STAT_CHANGE_FAILED,
          .side = Side::PLAYER,
          .target = Side::PLAYER,
          .by = 1},
         R"({"type":"stat_change_failed","side":0,"target":0,"stat":"ability","by":1})"},
        {{.type = BattleEventType::FLED,
          .side = Side::PLAYER,
          .how = RunMeans::SPEED,
          .attempts = 1},
         R"({"type":"fled","side":0,"how":"speed","attempts":1})"},
        {{.type = BattleEventType::MINIMIZED, .side = Side::PLAYER},
         R"({"type":"minimized","side":0})"},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(boost::json::serialize(c.event.to_record()), c.record);
    }
}

class BattleState : public BattleFixture {};

TEST_F(BattleState, SomeEventsCarryTheStateOfBoth) {
    Battle& battle = fight({mon(OTTER, 20)}, {mon(HERON, 20)});
    battle.enemy().status = Gen2Status::POISON;
    battle.player().change_stage(Stat::SPEED, 2);
    const Record cleared = battle.stamped({.type = BattleEventType::STAGES_CLEARED}).to_record();
    // The player comes first in the list: no status is 0, and the enemy's poison is 8.
    EXPECT_EQ(cleared.at("statuses"), (List{0, 8}));
    const Record& state = record_of(cleared, "annotation_state");
    EXPECT_EQ(int_of(record_of(state, "player_stages"), "speed"), 2);
    EXPECT_EQ(list_of(state, "enemy_types"), (List{21, 2}));
    // A hit is given no statuses, though the battle is the same; the stamp depends on the type of
    // the event.
    EXPECT_FALSE(battle.stamped({.type = BattleEventType::HIT}).statuses);
}

TEST_F(BattleState, BeginsWithWhoCanFight) {
    std::vector<BattleMon> player = {mon(OTTER, 20), mon(HERON, 5)};
    // The first in the party has fallen, so both sides must begin with index 1.
    player[0].hp = 0;
    Battle& battle = fight(player, player);
    EXPECT_EQ(battle.party(Side::PLAYER).active, 1);
    EXPECT_EQ(battle.party(Side::ENEMY).active, 1);
    // Only the fallen one is left now. A party without anyone able to fight gives no battle at
    // all.
    player.pop_back();
    EXPECT_EQ(Battle::create(*game_, random_, {*Party::create(player), *Party::create(player)}),
              nullptr);
}

TEST_F(BattleState, TellsHowItEnded) {
    struct Case {
        const char* what;
        bool link, player_down, enemy_down, fled;
        Side forced_out, winner;
        bool draw;
    };
    // No winner has two meanings, told apart by is_draw: the battle goes on, or it ended without
    // one, as after fleeing or being forced out. When both are down the enemy wins, except over
    // the link, where it is a draw.
    const Case cases[] = {
        {"goes on", false, false, false, false, Side::NONE, Side::NONE, false},
        {"won", false, false, true, false, Side::NONE, Side::PLAYER, false},
        {"both down", false, true, true, false, Side::NONE, Side::ENEMY, false},
        {"both down over the link", true, true, true, false, Side::NONE, Side::NONE, true},
        {"ran away", false, false, false, true, Side::NONE, Side::NONE, true},
        {"blown away", false, false, false, false, Side::ENEMY, Side::NONE, true},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        Battle& battle = fight({mon(OTTER, 20)}, {mon(HERON, 20)});
        // The battle is new for every case, so flags of the case before cannot leak into this one.
        battle.is_link_battle = c.link;
        battle.fled = c.fled;
        if (c.forced_out != Side::NONE) {
            battle.force_out(c.forced_out);
        }
        battle.player().hp = c.player_down ? 0 : 5;
        battle.enemy().hp = c.enemy_down ? 0 : 5;
        EXPECT_EQ(battle.winner(), c.winner);
        EXPECT_EQ(battle.is_draw(), c.draw);
    }
}

TEST_F(BattleState, RemembersDamageAndMoves) {
    Battle& battle = fight({mon(OTTER, 20)}, {mon(HERON, 20)});
    battle.player().set(Gen2Substatus::BIDE);
    // Damage adds up over the hits and stops at 16 bits: 60000 + 6000 would be 66000 and is kept
    // as 65535. The move is that of the latest hit. With BIDE set, the same sum is gathered a
    // second time for it.
    battle.record_damage_taken(Side::PLAYER, Side::ENEMY, SCRATCH, 0, 60000);
    battle.record_damage_taken(Side::PLAYER, Side::ENEMY, QUICK, 31, 6000);
    EXPECT_EQ(battle.side(Side::PLAYER).damage_taken.damage, 65535);
    EXPECT_EQ(battle.side(Side::PLAYER).damage_taken.move, QUICK);
    EXPECT_EQ(battle.player().bide_damage, 65535);
    EXPECT_TRUE(battle.schedule_future_sight(Side::ENEMY, 30, SCRATCH));
    // While one attack is pending a second is refused, and it leaves the first as it was: 30 comes
    // out below, not 90.
    EXPECT_FALSE(battle.schedule_future_sight(Side::ENEMY, 90, SCRATCH));
    EXPECT_EQ(battle.take_future_sight_damage(Side::ENEMY), 30);
    // Four different moves are kept. The second 1 is already known and changes nothing, not even
    // its place, so the list is 1, 2, 3, 4 until 5 pushes out the oldest. Had the repeat moved 1
    // to the end, 3, 1, 4, 5 would be left.
    for (const int move : {1, 2, 3, 1, 4, 5}) {
        battle.record_used_move(Side::PLAYER, move);
    }
    EXPECT_EQ(battle.player_used_moves, (std::vector{2, 3, 4, 5}));
}

} // namespace
} // namespace tavrel
