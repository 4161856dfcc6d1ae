/*
 * Checks how stored creatures are moved, how changes to a save and its running world are committed
 * together, and how a party goes into battle and back. Storage calls take a context of save and
 * game, with a store and a world added where writing matters. A transaction hands out a candidate
 * save while the world state is changed in place, and commit keeps both or neither. The battle
 * tests make battlers from the party and lay the results over the save again. Steps within a test
 * build on the ones before them.
 */
#include "game/data/game_library.h"
#include "game/data/overlay/content_overlay.h"
#include "game/save/save_battle_adapter.h"
#include "game/save/save_storage.h"
#include "game/save/world_transaction.h"
#include "save_fixture.h"

namespace tavrel {
namespace {

// Levels serve as name tags: the storage fixture gives its creatures different levels, so a list
// of levels shows which of them stands where.
std::vector<int> levels_of(const std::vector<Gen2SaveMon>& mons) {
    std::vector<int> levels;
    for (const Gen2SaveMon& mon : mons) {
        levels.push_back(mon.level);
    }
    return levels;
}

/// A save with a world that is being played.
struct PlayedSave : SaveFixture {
    // Declared before world because the initialiser of world uses it, and members are built in the
    // order of declaration.
    Gen2WorldState state;
    SavedWorld world{*game, state,
                     [this] {
                         // The snapshot joins the live state with everything else from the save,
                         // so save.world must hold a value by the time this is called.
                         Gen2WorldSnapshot now = *save.world;
                         now.world_state = state;
                         return now;
                     },
                     &store};
};

struct SaveStorage : PlayedSave {
    SaveStorage() {
        // Party levels 1 to 4 and box levels 11 to 13 do not overlap, so a creature is still
        // recognised after changing lists.
        save.party = {mon(OTTER, 1), mon(OTTER, 2), mon(OTTER, 3), mon(OTTER, 4)};
        for (const int level : {11, 12, 13}) {
            save.boxes[0].put(mon(HERON, level));
        }
    }
    Gen2SaveStorage::Context context() { return {save, *game}; }
};

TEST_F(SaveStorage, MovesWithinAndBetweenLists) {
    // List 0 is the party and list 1 the first box. The target is counted before the creature is
    // taken out: moving slot 0 to 3 in {1, 2, 3, 4} puts it in front of 4, which gives {2, 3, 1,
    // 4}. A target past the end, such as 9 in a box of three, means the end. Slot 3 of that box is
    // one past its last creature and so no source, and list 15 lies behind the last box, which is
    // list 14.
    struct Case {
        const char* what;
        int from_list, from, to_list, to;
        std::vector<int> party, box;
        const char* reason = "";
    };
    const Case cases[] = {
        {"down the party", 0, 0, 0, 3, {2, 3, 1, 4}, {11, 12, 13}},
        {"up the party", 0, 3, 0, 0, {4, 1, 2, 3}, {11, 12, 13}},
        {"into a box", 0, 1, 1, 1, {1, 3, 4}, {11, 2, 12, 13}},
        {"behind its last", 0, 1, 1, 9, {1, 3, 4}, {11, 12, 13, 2}},
        {"out of a box", 1, 2, 0, 0, {13, 1, 2, 3, 4}, {11, 12}},
        {"from an empty slot", 1, 3, 0, 0, {1, 2, 3, 4}, {11, 12, 13}, "invalid_source_slot"},
        {"to no list", 0, 0, 15, 0, {1, 2, 3, 4}, {11, 12, 13}, "invalid_loaded_list"},
    };
    const Gen2SaveData before = save;
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        // Without this reset a case would start from the lists the previous one left behind.
        save = before;
        const auto moved =
            Gen2SaveStorage::move_mon(context(), c.from_list, c.from, c.to_list, c.to);
        EXPECT_EQ(moved.reason, c.reason);
        EXPECT_EQ(levels_of(save.party), c.party);
        EXPECT_EQ(levels_of(save.boxes[0].mons), c.box);
    }
}

TEST_F(SaveStorage, DepositsHealAndWithdrawalsGrow) {
    save.party[0].hp = 1;
    save.party[0].status = 8;
    // Going in at slot 2 turns 11, 12, 13 into 11, 12, 1, 13. Equality with a fresh creature shows
    // that hp and status were reset on the way.
    const auto put = Gen2SaveStorage::deposit_party_to_box(context(), 0, 0, 2);
    EXPECT_EQ(std::pair(put.box, put.slot), std::pair(0, 2));
    EXPECT_EQ(save.boxes[0].mons[2], mon(OTTER, 1));

    // It rejoins behind the last member, at index 3, and not at its old place in front.
    const auto taken = Gen2SaveStorage::withdraw_box_to_party(context(), 0, 2);
    ASSERT_TRUE(taken) << taken.reason;
    EXPECT_TRUE(save.party[3].stats);
    EXPECT_EQ(levels_of(save.party), (std::vector{2, 3, 4, 1}));
    EXPECT_EQ(Gen2SaveStorage::withdraw_box_to_party(context(), 0, 9).reason, "empty_box_slot");
    EXPECT_EQ(Gen2SaveStorage::release_box_slot(context(), 14, 0).reason, "invalid_box_index");
    EXPECT_TRUE(Gen2SaveStorage::release_box_slot(context(), 0, 0));
    EXPECT_EQ(levels_of(save.boxes[0].mons), (std::vector{12, 13}));
    // With one member left, both ways out of the party are refused.
    save.party.resize(1);
    EXPECT_EQ(Gen2SaveStorage::release_party_member(context(), 0).reason, "last_party_member");
    EXPECT_EQ(Gen2SaveStorage::deposit_party_to_box(context(), 0).reason, "last_party_member");
}

TEST_F(SaveStorage, WritesAtOnceOnlyOutsideTheWorld) {
    auto inside = context();
    inside.store = &store;
    // With a world in the context the release changes the save in memory but writes no file.
    inside.world.emplace(world);
    EXPECT_FALSE(Gen2SaveStorage::release_box_slot(inside, 0, 0).persisted);
    EXPECT_FALSE(store.exists(dump, save.slot));
    inside.world.reset();
    // Slot 0 has been released twice by now, first 11 and then 12, so only 13 is read back.
    EXPECT_TRUE(Gen2SaveStorage::release_box_slot(inside, 0, 0).persisted);
    EXPECT_EQ(levels_of(store.load_result(save.slot, *game).save->boxes[0].mons), std::vector{13});
    // Nothing can be stored below /dev/null, so the write fails. The release must then be undone
    // in memory too, and the box keeps its one creature.
    Gen2SaveStore nowhere("/dev/null", clock, log);
    inside.store = &nowhere;
    EXPECT_EQ(Gen2SaveStorage::release_box_slot(inside, 0, 0).reason, "save_failed");
    EXPECT_EQ(save.boxes[0].occupied_count(), 1);
}

TEST_F(SaveStorage, KeepsTheWorldAsItIsWithTheMove) {
    save.run_rules = std::make_shared<Gen2Rules>();
    // With this challenge set, the deposit below is written at once although a world is present.
    save.run_rules->set_challenge(Gen2Rules::CHALLENGE_BRENNOCK);
    save.mystery_gift.backup_item = BERRY;
    // From here the live state runs ahead of the save: it has the berry and no gift, while
    // save.mystery_gift still holds BERRY. The write must take both from the state, or the gift
    // would return beside the berry.
    state.mystery_gift = save.mystery_gift;
    state.mystery_gift.restore();
    state.mystery_gift.item = 0; // the player has fetched it
    state.apply_changes({.items = {{BERRY, 1}}});
    auto inside = context();
    inside.store = &store;
    inside.world.emplace(world);
    ASSERT_TRUE(Gen2SaveStorage::deposit_party_to_box(inside, 0).persisted);
    const auto again = store.load_result(save.slot, *game).save;
    ASSERT_TRUE(again);
    EXPECT_EQ(again->world->world_state.item_quantity(BERRY), 1);
    EXPECT_EQ(again->mystery_gift.backup_item, 0) << "it would be given twice";
}

using WorldTransaction = PlayedSave;

TEST_F(WorldTransaction, CommitsAllOrNothing) {
    int told = 0;
    const auto listener = state.changed.connect([&] { ++told; });
    {
        Gen2WorldTransaction purchase(world, save);
        ASSERT_TRUE(purchase);
        purchase.candidate().party[0].item = BERRY;
        state.apply_changes({.money = {{0, 900}}});
        // This goes to the save itself after the candidate was made. Commit must not put the
        // candidate's older clock over it.
        save.game_time.advance_frame(PlayTimeEnd::of(*game)); // the game goes on
        EXPECT_TRUE(purchase.commit());
    }
    EXPECT_EQ(save.party[0].item, BERRY);
    EXPECT_EQ(save.world->world_state.money(), 900);
    EXPECT_EQ(save.game_time.frames, 1);
    EXPECT_FALSE(store.exists(dump, save.slot)) << "the player has not saved";

    Gen2WorldTransaction greed(world, save);
    greed.candidate().party[0].item = 0;
    state.apply_changes({.money = {{0, 1000000}}});
    // Forgets the notice for the change to 1000000, so the one counted below comes from commit
    // putting the money back.
    told = 0;
    EXPECT_EQ(greed.commit().reason, "candidate_save_invalid");
    EXPECT_EQ(greed.result().message, "the saved world money balance is invalid");
    EXPECT_EQ(told, 1);
    EXPECT_EQ(state.money(), 900);
    EXPECT_EQ(save.party[0].item, BERRY);

    { // given up halfway
        // Commit is not called: the end of the block destroys the transaction, and that alone
        // brings back the 900.
        Gen2WorldTransaction dropped(world, save);
        state.apply_changes({.money = {{0, 1}}});
    }
    EXPECT_EQ(state.money(), 900);
    // Content may change under a valid save. Commit fits the save to the new limit of 10 pp
    // instead of refusing it.
    game.content().patch("move", "lamp", BITE, {{"pp", 10}});
    EXPECT_TRUE(Gen2WorldTransaction(world, save).commit()) << "a mod changed it meanwhile";
    EXPECT_EQ(save.party[0].pp[0], 10);
    // An invalid save is refused on opening, so the reason is there before any commit.
    save.party[0].level = 0;
    EXPECT_EQ(Gen2WorldTransaction(world, save).result().reason, "invalid_save");
}

TEST_F(WorldTransaction, AFetchedGiftIsNotThereAgain) {
    save.run_rules = rules.duplicate_rules();
    // The challenge makes commit write to the store as well, which the purchase above did not do,
    // so the save can be loaded afterwards.
    save.run_rules->set_challenge(Gen2Rules::CHALLENGE_BRENNOCK);
    save.mystery_gift.backup_item = BERRY;
    state.mystery_gift = save.mystery_gift;
    state.mystery_gift.restore();

    Gen2WorldTransaction fetch(world, save);
    state.mystery_gift.item = 0;
    state.apply_changes({.items = {{BERRY, 1}}});
    ASSERT_TRUE(fetch.commit());
    const auto loaded = store.load_result(save.slot, *game).save;
    EXPECT_EQ(loaded->world->world_state.item_quantity(BERRY), 1);
    EXPECT_EQ(loaded->mystery_gift.backup_item, 0);
}

// The egg in front shifts the party by one: battler 0 is save.party[1] and battler 1 is
// save.party[2]. One of these has a given nickname, the other just the name of its species.
struct BattleAdapter : SaveFixture {
    BattleAdapter() {
        Gen2SaveMon egg = mon(HERON, 5);
        egg.is_egg = true;
        egg.hp = 0;
        save.party.insert(save.party.begin(), egg);
        save.party[1].nickname = "SPLASHY";
        save.party[2].nickname = "HERON";
        save.party[2].original_trainer = "TULVO";
        save.party[2].caught_location = 200;
    }
};

TEST_F(BattleAdapter, EggsStayOutAndEverybodyComesBack) {
    auto party = SaveBattleAdapter::to_battle_party(*game, rules, save);
    ASSERT_TRUE(party);
    ASSERT_EQ(party->size(), 2);
    // The stored 200 is 128 + 72, and only the 72 reaches the battler.
    EXPECT_EQ((*party)[1].caught_location, 72);
    (*party)[0].take_damage(3);
    (*party)[1].species = OTTER; // it evolved
    // Battlers are matched in order with the members that are not eggs, and the egg is carried
    // over unchanged.
    const auto after = SaveBattleAdapter::from_battle_party(*game, *party, save);
    ASSERT_TRUE(after);
    EXPECT_EQ(after->party[0], save.party[0]);
    EXPECT_EQ(after->party[1].hp, save.party[1].hp - 3);
    EXPECT_EQ(after->party[1].nickname, "SPLASHY");
    EXPECT_EQ(after->party[2].nickname, "OTTER") << "a name that nobody gave follows the species";
    EXPECT_EQ(after->party[2].original_trainer, "TULVO");

    // The same damaged battlers come back from the tower with full hp.
    const auto tower = SaveBattleAdapter::from_world_battle(
        *game, SaveBattleAdapter::WorldBattle::BATTLE_TOWER, *party, save);
    EXPECT_EQ(tower->party[1].hp, max_hp(save.party[1], *game));
    // Two battlers now face a single member that is not an egg, so nothing is returned. By the
    // same count battle index 0 means save index 2, and index 1 finds nobody, which gives -1.
    save.party[1].is_egg = true;
    EXPECT_FALSE(SaveBattleAdapter::from_battle_party(*game, *party, save));
    EXPECT_EQ(SaveBattleAdapter::save_party_index(save, 0), 2);
    EXPECT_EQ(SaveBattleAdapter::save_party_index(save, 1), -1);
    EXPECT_GT(SaveBattleAdapter::first_slot_speed(*game, rules, save), 0);
}

TEST_F(BattleAdapter, PlansTheEvolutionsOfWhoeverGrew) {
    save.party[1].level = 36;
    save.party.push_back(mon(OTTER, 40));
    // The battlers are battle indices, the plans hold save indices. Behind the egg, 0, 1 and 2
    // stand for slots 1, 2 and 3, and 7 for nobody. Plans follow the party's order although the
    // list runs backwards.
    const auto plans = SaveBattleAdapter::evolutions_after_battle(
        *game, rules, save, {.battlers = {7, 2, 1, 0}, .time_of_day = 1});
    ASSERT_EQ(plans.size(), 2u);
    EXPECT_EQ(plans[0].index, 1);
    EXPECT_EQ(plans[0].evolving_name, "SPLASHY");
    EXPECT_EQ(plans[1].index, 3);
    EXPECT_EQ(plans[1].new_species, HERON);
}

TEST_F(BattleAdapter, ReadsWhatIsThere) {
    Gen2SaveMon odd = mon(OTTER, 9);
    // The gap closes for battle: the move in slot 2 becomes number 1 and must bring its own 7 pp
    // along.
    odd.moves = {BITE, 0, SPLASH, 0};
    odd.pp = {25, 0, 7, 0};
    odd.hp = 999;
    // One missing value discards the whole set. The maximum is worked out anew, and the hp of 999
    // is cut down to it.
    odd.stats.emplace().values = {MISSING_STAT, 1, 1, 1, 1, 1};
    const auto battler = SaveBattleAdapter::to_battle_mon(*game, rules, odd);
    ASSERT_TRUE(battler);
    EXPECT_EQ(battler->pp_left(1), 7);
    EXPECT_EQ(battler->hp, max_hp(mon(OTTER, 9), *game)) << "stats that are not whole do not count";

    auto wild = BattleMon::create(*game, rules, OTTER, 5);
    EXPECT_EQ(SaveBattleAdapter::from_battle_mon(*wild).ot_id, 0);
}

TEST(WalkingCompanion, IsOnesOwnInTheThirdEditionOnly) {
    constexpr int ZUMBREL = 25;
    Gen2SaveData save;
    save.player_name = "MIRA";
    Gen2SaveMon own;
    own.species = ZUMBREL;
    own.original_trainer = save.player_name;
    // Differs from own in the trainer's name alone, so that name decides the refusal in each
    // edition.
    Gen2SaveMon strange = own;
    strange.original_trainer = "TULVO";
    for (const char* edition : {"ostrin", "tarsel", "quenloe"}) {
        const TestGame game = TestGameBuilder(edition).build();
        EXPECT_EQ(SaveBattleAdapter::is_walking_companion(*game, save, own),
                  std::string_view(edition) == "ostrin")
            << edition;
        EXPECT_FALSE(SaveBattleAdapter::is_walking_companion(*game, save, strange));
    }
}

} // namespace
} // namespace tavrel
