/*
 * Builds small games in memory and reads their trainers back: parties, attributes, palettes,
 * encounter music and battle tower. Each test feeds JSON records to a TestGameBuilder under a
 * game's id, and the id decides how gaps in the record are filled. Content patches go through the
 * game's content and show up in later calls of trainers().
 */
#include <gtest/gtest.h>

#include <climits>

#include "game/data/creatures/trainer_data.h"
#include "game/import/codecs/vell_palette.h"
#include "test_game/test_game.h"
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
    EXPECT_EQ(game->trainers().trainer_class(1).parties.size(), 2u);
    // Without a second argument the first party is handed out, here JOEY's.
    const TrainerParty* party = game->trainers().trainer_party(1);
    ASSERT_TRUE(party);
    EXPECT_EQ(party->name, "JOEY");
    // Item and iv are absent from the record and read as 0.
    EXPECT_EQ(party->party, (std::vector{TrainerMon{4, 19, 0, 0, {33}}}));
    // The class has parties 0 and 1, so index 2 gives null instead of a party.
    EXPECT_FALSE(game->trainers().trainer_party(1, 2));
    EXPECT_EQ(game->trainers().trainer_class(1).attributes.item1, 3);
    // An unknown class gives a blank one with number 0 instead of failing; its dvs are 65535, all
    // 16 bits set.
    EXPECT_EQ(game->trainers().trainer_class(2).number, 0);
    EXPECT_EQ(game->trainers().trainer_class(1).dvs, 39321);
    EXPECT_EQ(game->trainers().trainer_class(2).dvs, 65535);
    // The class's encounter_music of 1 leads to the music entry with index 1, whose address is 5.
    EXPECT_EQ(game->trainers().trainer_encounter_music(1).address, 5);
    EXPECT_FALSE(game->trainers().trainer_encounter_music(2));
    // The record's two packed colours stand between white and black. A class without a palette
    // gets two whites and two blacks.
    EXPECT_EQ(game->trainers().trainer_class(1).palette,
              (Palette{WHITE, VellPalette::from_packed(1), VellPalette::from_packed(2), BLACK}));
    EXPECT_EQ(game->trainers().trainer_class(2).palette, (Palette{WHITE, WHITE, BLACK, BLACK}));

    // The patch replaces the list of parties as a whole and does not merge it: two parties become
    // one, and index 1 is gone.
    ASSERT_TRUE(game.content().patch("trainer", "mod", 1, parsed_record(R"({"trainers": [
        {"name": "BOB", "party": [{"level": 4, "species": 19}]}]})")));
    EXPECT_EQ(game->trainers().trainer_class(1).parties.size(), 1u);
    EXPECT_FALSE(game->trainers().trainer_party(1, 1));
}

TEST(TrainerData, FollowsTheOtherGenerations) {
    const Record old = parsed_record(R"({"encounter_music": 0, "palette": [], "trainers": [
        {"special_moves": [{"member": 1, "slot": 3, "move": 7},
                           {"member": 6, "slot": 3, "lone": 0,
                            "starter": [{"species": 153, "move": 72}]}]}]})");
    const TestGame first = TestGameBuilder("tarsel").trainer(1, old).build();
    EXPECT_EQ(first->trainers().trainer_class(1).palette, VellPalette::monochrome());
    // The record names no dvs, so this game's default stands: 39048, or 0x9888. The third game
    // below gives 0 in the same case.
    EXPECT_EQ(first->trainers().trainer_class(1).dvs, 39048);
    EXPECT_FALSE(first->trainers().trainer_encounter_music(1));
    // The first entry has no "lone" and becomes ALWAYS. The second keeps its lone of 0, and its
    // missing move reads as 0 beside the starter's choice.
    EXPECT_EQ(
        first->trainers().trainer_party(1)->special_moves,
        (std::vector<SpecialMove>{{1, 3, 7, SpecialMove::ALWAYS, {}}, {6, 3, 0, 0, {{153, 72}}}}));

    // There is no "trainers" list here: the record itself holds one name and one party, and is
    // read as a class with a single party.
    const Record single =
        parsed_record(R"({"name": "MAY", "party": [{"species": 1, "level": 5, "iv": 9}],
        "items": [1, 2, 0, 0], "double_battle": true, "ai_flags": 2147483649, "palette": [1, 2, 3]})");
    const TestGame third = TestGameBuilder("hadrune").trainer(1, single).build();
    EXPECT_EQ(third->trainers().trainer_class(1).parties.size(), 1u);
    EXPECT_EQ(third->trainers().trainer_party(1)->party.at(0).iv, 9);
    EXPECT_FALSE(third->trainers().trainer_party(1, 1));
    EXPECT_TRUE(third->trainers().trainer_class(1).attributes.double_battle);
    // 2147483649 is 2^31 + 1, too big for an int. Its bits are kept, which gives -2147483647.
    EXPECT_EQ(third->trainers().trainer_class(1).attributes.ai_flags, INT_MIN + 1) << "all 32 bits";
    EXPECT_EQ(third->trainers().trainer_class(1).dvs, 0);
    // Three colours stay three; no white or black is added as for "belvan".
    EXPECT_EQ(third->trainers().trainer_class(1).palette.size(), 3u);
}

TEST(TrainerData, ReadsTheBattleTower) {
    const TestGame game = TestGameBuilder("quenloe")
                              .section(RomCache::BATTLE_TOWER,
                                       parsed(R"({"mons": [[{"bytes": [1]}, {"bytes": [2]}]]})"))
                              .build();
    EXPECT_TRUE(game->trainers().has_battle_tower());
    // The first index picks the group and the second the entry within it. A negative group gives
    // empty bytes.
    EXPECT_EQ(copied(game->trainers().battle_tower_mon(0, 1)), (Bytes{2}));
    EXPECT_TRUE(game->trainers().battle_tower_mon(-1, 0).empty());
    EXPECT_FALSE(TestGameBuilder("belvan").build()->trainers().has_battle_tower());
}

} // namespace
} // namespace tavrel
