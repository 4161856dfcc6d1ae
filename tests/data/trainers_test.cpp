#include <gtest/gtest.h>

#include "cartridge_kit/data/test_game.h"
#include "game/import/codecs/vell_palette.h"
#include "tests/data/stored_values.h"

namespace tavrel {
namespace {

TEST(TrainerData, HandsOutParties) {
    const Record trainer = parsed_record(R"({"palette": [1, 2], "dvs": 39321, "encounter_music": 1,
        "attributes": {"item1": 3, "base_reward": 20}, "trainers": [
            {"name": "JOEY", "type": 1, "party": [{"level": 4, "species": 19, "moves": [33]}]},
            {"name": "ANN"}]})");
    const TestGame game = TestGameBuilder("belvan")
                              .trainer(1, trainer)
                              .section(RomCache::WORLD_AUDIO,
                                       parsed(R"({"music": [{}, {"index": 1, "address": 5}]})"))
                              .build();
    EXPECT_EQ(game->trainer_party_count(1), 2);
    const auto party = game->trainer_party(1);
    ASSERT_TRUE(party);
    EXPECT_EQ(party->name, "JOEY");
    EXPECT_EQ(party->party, (std::vector{TrainerMon{4, 19, 0, 0, {33}}}));
    EXPECT_FALSE(game->trainer_party(1, 2));
    EXPECT_EQ(game->trainer_attributes(1)->item1, 3);
    EXPECT_FALSE(game->trainer_attributes(2));
    EXPECT_EQ(game->trainer_dvs(1), 39321);
    EXPECT_EQ(game->trainer_dvs(2), 65535);
    EXPECT_EQ(int_of(game->trainer_encounter_music(1), "address"), 5);
    EXPECT_TRUE(game->trainer_encounter_music(2).empty());
    EXPECT_EQ(game->trainer_palette(1),
              (Palette{WHITE, VellPalette::from_packed(1), VellPalette::from_packed(2), BLACK}));
    EXPECT_EQ(game->trainer_palette(2), (Palette{WHITE, WHITE, BLACK, BLACK}));

    ASSERT_TRUE(game.content().patch("trainer", "mod", 1,
                                     parsed_record(R"({"trainers": [{"name": "BOB"}]})")));
    EXPECT_EQ(game->trainer_party_count(1), 1);
    EXPECT_FALSE(game->trainer_party(1, 1));
}

TEST(TrainerData, FollowsTheOtherGenerations) {
    const Record old = parsed_record(R"({"encounter_music": 0, "trainers": [{}], "palette": []})");
    const TestGame first = TestGameBuilder("tarsel").trainer(1, old).build();
    EXPECT_EQ(first->trainer_palette(1), VellPalette::monochrome());
    EXPECT_EQ(first->trainer_dvs(1), 39048);
    EXPECT_TRUE(first->trainer_encounter_music(1).empty());

    const Record single =
        parsed_record(R"({"name": "MAY", "party": [{"species": 1, "level": 5, "iv": 9}],
        "items": [1, 2, 0, 0], "double_battle": true, "palette": [1, 2, 3]})");
    const TestGame third = TestGameBuilder("hadrune").trainer(1, single).build();
    EXPECT_EQ(third->trainer_party_count(1), 1);
    EXPECT_EQ(third->trainer_party(1)->party.at(0).iv, 9);
    EXPECT_FALSE(third->trainer_party(1, 1));
    EXPECT_TRUE(third->trainer_attributes(1)->double_battle);
    EXPECT_EQ(third->trainer_palette(1).size(), 3u);
}

TEST(TrainerData, ReadsTheBattleTower) {
    const TestGame game = TestGameBuilder("quenloe")
                              .section(RomCache::BATTLE_TOWER,
                                       parsed(R"({"mons": [[{"bytes": [1]}, {"bytes": [2]}]]})"))
                              .build();
    EXPECT_TRUE(game->has_battle_tower());
    EXPECT_EQ(copied(game->battle_tower_mon(0, 1)), (Bytes{2}));
    EXPECT_TRUE(game->battle_tower_mon(-1, 0).empty());
    EXPECT_FALSE(TestGameBuilder("belvan").build()->has_battle_tower());
}

} // namespace
} // namespace tavrel
