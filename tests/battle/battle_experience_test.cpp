/*
 * Checks who gets experience for a fallen enemy, how much, and what the new levels bring. The
 * helper win marks the enemy as fainted, lets award_experience append to the events, and puts the
 * awards into a short text in the order they were given. Participants therefore have to be set
 * before it is called. Moves that find no free slot stay pending in the battle until they are
 * learned or declined.
 */
#include "game/battle/rules/battle_experience.h"
#include "battle_fixture.h"
#include "game/battle/rules/questions.h"
#include "game/growth/experience.h"

namespace tavrel {
namespace {

class BattleExperience : public BattleFixture {
protected:
    /// Fells the enemy's battler and gives "index:amount" for each award.
    std::string win(Battle& battle) {
        // Both the hit points and the faint event are set by hand, as no attack is played here.
        // The events start afresh, so awards of an earlier call are not counted again.
        battle.enemy().hp = 0;
        events_ = {{.type = BattleEventType::FAINTED, .side = Side::ENEMY}};
        award_experience(battle, events_, 0);
        std::vector<std::string> awards;
        for (const BattleEvent& event : events_) {
            if (event.type == BattleEventType::EXP_GAINED) {
                awards.push_back(std::to_string(event.index) + ":" + std::to_string(event.amount));
            }
        }
        return join_texts(awards, " ");
    }

    BattleEvents events_;
};

class Gen1BattleExperience : public BattleExperience {
protected:
    // Replaces the game before a test makes its battle, so the same helpers run under the rules of
    // the first generation.
    Gen1BattleExperience() { game_ = small_game("tarsel"); }
};

TEST_F(BattleExperience, IsSharedByWhoFoughtAndWhoHoldsTheItem) {
    struct Case {
        const char* what;
        std::array<int, 3> items;
        std::vector<int> fought;
        bool trainer;
        const char* awards;
    };
    // Each division drops its remainder. With half for the fighters and half for two holders, 50 *
    // 10 / 7 = 71 and 25 * 10 / 7 = 35; one who fought and holds gets two awards, not a sum. The
    // trainer and the egg each add a half: 142 becomes 213 and then 319.
    const Case cases[] = {
        // 100 * 10 / 7 = 142
        {"alone", {}, {0}, false, "0:142"},
        {"two fought", {}, {0, 1}, false, "0:71 1:71"},
        {"in the order of coming in", {}, {1, 0}, false, "1:71 0:71"},
        {"half goes to holders", {0, 0, SHARER}, {0}, false, "0:71 2:71"},
        {"who fought and holds gets both", {SHARER, 0, SHARER}, {0}, false, "0:71 0:35 2:35"},
        {"a revive shares nothing", {0, 0, REVIVE}, {0}, false, "0:142"},
        {"from a trainer", {LUCKY_EGG}, {0}, true, "0:319"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        std::vector<BattleMon> party = {mon(STONE, 50), mon(STONE, 50), mon(STONE, 50)};
        for (int i = 0; i < 3; ++i) {
            party[i].item = c.items[i];
        }
        Battle& battle = fight(party, {mon(OTTER, 10), mon(OTTER, 10)}, c.trainer);
        battle.participants.begin_with(c.fought[0]);
        // When one alone fought, this names the same one again. It must not count twice, or the
        // award would be 71 instead of 142.
        battle.participants.join(c.fought.back());
        EXPECT_EQ(win(battle), c.awards);
    }
}

TEST_F(BattleExperience, FollowsWhoComesAndFalls) {
    Battle& battle = fight({mon(STONE, 50), mon(STONE, 50)}, {mon(OTTER, 10)});
    // Both have fought, but the first falls as well. It gets nothing and takes no share, so the
    // second has the full 142.
    battle.participants.join(1);
    battle.player().hp = 0;
    battle.enemy().hp = 0;
    events_ = {{.type = BattleEventType::FAINTED, .side = Side::PLAYER},
               {.type = BattleEventType::FAINTED, .side = Side::ENEMY}};
    award_experience(battle, events_, 0);
    EXPECT_EQ(told(events_),
              "0 fainted, 1 fainted, victory_music, 0 exp_gained, 0 stat_exp_gained");
    EXPECT_EQ(events_[3].index, 1);
    EXPECT_EQ(events_[3].amount, 142);
}

TEST_F(BattleExperience, LinkAndTowerTeachNothing) {
    Battle& battle = fight({mon(STONE, 50)}, {mon(OTTER, 10)});
    battle.in_battle_tower = true;
    EXPECT_EQ(win(battle), "");
}

TEST_F(BattleExperience, LevelsTeachMovesAndRaiseStats) {
    Battle& battle =
        fight({mon(OTTER, 20, {SCRATCH, CHASE, SONG})}, {mon(HERON, 100), mon(HERON, 100)}, true);
    battle.player().hp = 10;
    // A cube curve fits these numbers: 20 cubed is 8000, 22 cubed is 10648 and 23 cubed is 12167.
    win(battle); // 3000 more make 11000: level 22
    // Three moves leave one slot free. The first new move goes there without asking, and the
    // second can only be offered.
    EXPECT_EQ(told(events_),
              "1 fainted, 0 exp_gained, 0 stat_exp_gained, 0 grew_level, 0 grew_level, "
              "0 move_learned, 0 move_offered");
    EXPECT_EQ(battle.player().level, 22);
    EXPECT_EQ(battle.player().hp, 14);
    EXPECT_EQ(battle.evolvable, std::vector{0});

    // No turn is played while an offer is open, so actions give no events.
    EXPECT_TRUE(take_actions(battle, move(), move()).empty());
    ASSERT_NE(pending_learn(battle), nullptr);
    EXPECT_EQ(pending_learn(battle)->move, SLOW);
    // A slot that does not exist is refused and the offer stays open, which is why the next call
    // can still answer it.
    EXPECT_TRUE(learn_move(battle, 7).empty());
    const BattleEvents events = learn_move(battle, 1);
    EXPECT_EQ(told(events), "0 move_forgotten");
    EXPECT_EQ(events[0].forgot, CHASE);
    EXPECT_EQ(battle.player().move_at(1), SLOW);
    // The log counts both moves, the one that found a free slot and the one that replaced another.
    EXPECT_EQ(battle.party_log.learned.size(), 2U);
}

TEST_F(BattleExperience, AHiddenMachineMoveStays) {
    Battle& battle = fight({mon(OTTER, 20, {15, 19})}, {mon(HERON, 20)});
    // The offer is put in by hand, for party index 0. Slot 0 holds a hidden machine move, so it
    // cannot be given up; declining is what closes the offer.
    battle.move_offers = {{0, SLOW, 21}};
    EXPECT_TRUE(learn_move(battle, 0).empty());
    EXPECT_EQ(told(decline_move(battle)), "0 move_declined");
    EXPECT_EQ(pending_learn(battle), nullptr);
}

TEST_F(Gen1BattleExperience, AnItemInTheBagSharesWithAll) {
    Battle& battle = fight({mon(STONE, 50), mon(STONE, 50), mon(STONE, 50)}, {mon(OTTER, 10)});
    battle.exp_all_in_bag = true;
    // The base is divided before the level is applied: 50 / 3 = 16, and 16 * 10 / 7 = 22. Dividing
    // the finished 71 by three would give 23. The one who fought gets its own half as well.
    EXPECT_EQ(win(battle), "0:71 0:22 1:22 2:22");
}

TEST_F(Gen1BattleExperience, SkippedLevelsTeachNothing) {
    Battle& battle = fight({mon(OTTER, 20)}, {mon(HERON, 100)}, true);
    win(battle);
    // The same climb from 20 to 22 as above, where a move was learned on the way before SLOW. Here
    // SLOW comes straight into the second slot.
    EXPECT_EQ(battle.player().level, 22);
    EXPECT_EQ(battle.player().moves.size(), 2U);
    EXPECT_EQ(battle.player().move_at(1), SLOW);
}

TEST_F(BattleExperience, ModsScaleItWithinReason) {
    struct Generous : BattleHooks {
        double share = 0, scale = 1;
        double experience_bystander_share(const ExperienceContext&) override { return share; }
        double experience_scale() override { return scale; }
    };
    struct Case {
        double share, scale;
        const char* awards;
    };
    // The share is for those who did not fight and is held to at most 1, so 7 gives the bystander
    // the full 142 and no more. The scale stops at 10, making 1420 out of a billion. What is not a
    // number counts as the default, no share and a scale of 1.
    const Case cases[] = {
        {0.5, 1, "0:142 1:71"}, {7, 1, "0:142 1:142"}, {NAN, NAN, "0:142"},
        {0, 0.5, "0:71"},       {0, 1e9, "0:1420"},
    };
    for (const Case& c : cases) {
        Generous hooks;
        hooks.share = c.share;
        hooks.scale = c.scale;
        // Made here and not by the fixture's fight, because the hooks are handed over when a
        // battle is created.
        battle_ = Battle::create(*game_, random_,
                                 {.player = *Party::create({mon(STONE, 50), mon(STONE, 50)}),
                                  .enemy = *Party::create({mon(OTTER, 10)}),
                                  .hooks = &hooks});
        EXPECT_EQ(win(*battle_), c.awards);
    }
}

} // namespace
} // namespace tavrel
