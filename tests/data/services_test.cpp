/*
 * Checks the services that answer for places, wild encounters and sounds from the stored world
 * sections. Each test writes a section as JSON, builds a game and compares the typed results,
 * including the fallbacks for numbers that are not stored. One encounter test also lays patches
 * over the tables through the game's content and reads them again, which shows what a patch
 * replaces and what it leaves alone. The sound tests run in two editions, because a sound is found
 * by its own index in one and by the role it plays in the other.
 */
#include <gtest/gtest.h>

#include "game/core/sound/sound_assets.h"
#include "game/data/world/encounter_data.h"
#include "game/data/world/facility_data.h"
#include "game/data/world/sound_data.h"
#include "test_game/test_game.h"
#include "tests/data/stored_values.h"

namespace tavrel {
namespace {

// Reads one small record of each kind, together with the number just outside its list. The outcome
// there differs by kind: the default mart, an empty list, 0, an empty result or a null pointer.
TEST(FacilityData, HandsOutMartsPlacesAndThePhone) {
    const TestGame game =
        TestGameBuilder()
            .section(RomCache::WORLD_MENUS, parsed(R"({"3:4000": {"top": 2}})"))
            .section(RomCache::WORLD_MARTS,
                     parsed(R"({"marts": [{"items": [1]}], "default": {"items": [5]},
                                "special": {"bargain": [{"item": 3, "price": 9}]}})"))
            .section(RomCache::WORLD_FRUIT_TREES, parsed("[7, 8]"))
            .section(RomCache::WORLD_SPAWNS,
                     parsed(R"({"spawns": [{"map_group": 24, "map_number": 4, "x": 5, "y": 6}],
                                "flypoints": [{"landmark": 1, "spawn": 14}]})"))
            .section(RomCache::WORLD_PHONE, parsed(R"({"contacts": [{"index": 0}], "metadata":
                                {"just_talk_script": {"bank": 1, "address": 2},
                                 "out_of_area_script": {"bank": 3, "address": 4}}})"))
            .build();
    // A reference into the game, so the game must stay alive as long as it is used.
    const FacilityData& services = game->facilities();
    // Menus are keyed by bank and hexadecimal address, so 0x4000 matches the key 3:4000. The next
    // address has no menu.
    EXPECT_EQ(services.script_menu(3, 0x4000)->top, 2);
    EXPECT_FALSE(services.script_menu(3, 0x4001));
    // An ordinary mart stores only items, so the price stays unset. The special mart below brings
    // its own prices.
    EXPECT_EQ(services.mart(0), (std::vector<MartItem>{{1, {}}}));
    EXPECT_EQ(services.mart(1), (std::vector<MartItem>{{5, {}}})) << "the default beyond the list";
    EXPECT_EQ(services.special_mart("bargain"), (std::vector<MartItem>{{3, 9}}));
    EXPECT_TRUE(services.special_mart("rooftop").empty());
    // Trees count from one: tree 2 is the second entry, and tree 0 gives no item.
    EXPECT_EQ(services.fruit_tree_item(2), 8);
    EXPECT_EQ(services.fruit_tree_item(0), 0);
    EXPECT_EQ(services.spawn_point(0), (SpawnPoint{24, 4, 5, 6}));
    EXPECT_FALSE(services.spawn_point(1));
    EXPECT_EQ(services.flypoint(0), (Flypoint{1, 14}));
    EXPECT_EQ(services.phone().just_talk_script, (BankedAddress{1, 2}));
    EXPECT_EQ(services.phone_contact_count(), 1);
    // The contact exists but stores no script, which shows as an empty address and not as a
    // missing contact.
    EXPECT_FALSE(services.phone_contact(0)->callee_script);
    EXPECT_EQ(services.phone_contact(1), nullptr);
}

// Wild tables are keyed by map group and number. The grass of 3:4 has a rate and a slot list for
// each of three times, while its water has one rate and one flat list. The grass of 3:5 has a rate
// but no slots. Two tests share this text, so a change here affects both.
const char* const ENCOUNTERS = R"({
    "grass": {"3:4": {"region": "quessaly", "rate": 10, "rates": [10, 20, 30],
                      "slots": [[{"species": 1}], [{"species": 2}], [{"species": 3, "level": 4}]]},
              "3:5": {"region": "durnholt", "rate": 20}},
    "water": {"3:4": {"rate": 5, "slots": [{"species": 7}]}},
    "fishing": {"groups": [{"chance": 50, "rods": [[], [{"threshold": 255, "time_group": 1}]]}],
                "time_groups": [{}, {"day": {"species": 8}}], "maps": {"12": 3}},
    "roaming": {"maps": [{"map_group": 1, "map_number": 2, "connections": [{"map_group": 3}]}],
                "mons": [{"species": 243}]},
    "treemons": {"tree_maps": [{"map_group": 3, "map_number": 4, "set": 2}],
                 "sets": [{"common": [{"percent": 50, "species": 9}]}],
                 "asleep": {"morn": [1], "day": [2], "nite": [3, 4]}},
    "bug_contest": {"mons": [{"percent": 20, "species": 10, "min_level": 7, "max_level": 18}],
                    "contestants": [{"trainer": 2, "placings": [{"species": 5, "score": 300}]}]}})";

// Reads a table, lays patches over it and reads again. Fields that a patch names are replaced and
// the others keep their stored values.
TEST(EncounterData, LaysPatchesOverTables) {
    const TestGame game =
        TestGameBuilder().section(RomCache::WORLD_ENCOUNTERS, parsed(ENCOUNTERS)).build();
    // The assertion needs a function that returns nothing, which this lambda is. When it fails it
    // leaves the lambda only, and the test goes on.
    const auto patch = [&game](const char* kind, std::int64_t number, const char* fields) {
        ASSERT_TRUE(game.content().patch(kind, "mod", number, parsed(fields).as_object()));
    };
    // Patches are addressed by one number, so method, map group and map number are folded
    // together. The group is fixed at 3 here.
    const auto place = [](const char* method, int number) {
        return Gen2ContentOverlay::encounter_number(method, 3, number);
    };
    using enum WildMethod;
    const EncounterData& encounters = game->encounters();
    // Time 1 picks the second of the three rates, and not the single rate of 10 beside them.
    EXPECT_EQ(encounters.wild_table(GRASS, {3, 4}).rate_at(1), 20);
    // There are only three lists, and time 3 uses the third, like time 2. A WildMon is written as
    // level and then species, so this is species 3 at level 4.
    EXPECT_EQ(encounters.wild_table(GRASS, {3, 4}).slots_at(3), (std::vector<WildMon>{{4, 3}}));
    EXPECT_TRUE(encounters.wild_table(GRASS, {3, 4}).holds(2));

    // Gives a mon to the last time only. The two empty lists take the place of the stored ones, so
    // nothing is merged from below.
    patch("encounter", place("grass", 4), R"({"slots": [[], [], [{"species": 9}]]})");
    patch("encounter", place("grass", 6), R"({"rate": 99})");
    // Patches call the method surf, while the stored section calls it water.
    patch("encounter", place("surf", 4), R"({"rate": 6})");
    patch("fishing", 1, R"({"chance": 60})");
    patch("fishing_time", 1, R"({"day": {"species": 80}})");
    patch("roaming", 0, R"({"species": 1})");
    patch("treemon", 0, R"({"rare": [{"species": 1}]})");
    patch("bug_contest", 0, R"({"percent": 30})");

    const WildTable& grass = encounters.wild_table(GRASS, {3, 4});
    // The patch gives no level, so it reads as 0 and the stored level 4 is not carried over.
    EXPECT_EQ(grass.slots_at(2), (std::vector<WildMon>{{0, 9}}));
    EXPECT_FALSE(grass.holds(2)) << "lists are replaced whole";
    // The patch did not mention rates, so the stored ones and the region remain.
    EXPECT_EQ(grass.rate_at(0), 10);
    EXPECT_EQ(grass.region, "quessaly");
    EXPECT_FALSE(encounters.wild_table(GRASS, {3, 6})) << "a map cannot be given a table";
    EXPECT_FALSE(encounters.wild_table(GRASS, {-1, -1}));
    EXPECT_EQ(encounters.wild_table(SURF, {3, 4}).rate_at(2), 6);
    // The list of maps still names the two stored ones. The patch for map 6 was accepted but added
    // no map.
    EXPECT_EQ(encounters.wild_maps(GRASS), (std::vector<MapId>{{3, 4}, {3, 5}}));

    // Fishing groups count from one, so patch number 1 reaches the first group. Only its chance
    // changes, and the rods are still there in the next check.
    EXPECT_EQ(encounters.fishing_group(1).chance, 60);
    EXPECT_EQ(encounters.fishing_group(1).rods[1].at(0).time_group, 1);
    EXPECT_EQ(encounters.fishing_group(256).number, 0) << "a rod of the first generation";
    // Time groups count from zero, unlike the groups themselves: 1 is the second entry.
    EXPECT_EQ(encounters.fishing_time_group(1).day.species, 80);
    EXPECT_EQ(encounters.roaming_mons().at(0).mon.species, 1);
    EXPECT_EQ(encounters.roaming_maps().at(0).connections.size(), 1u);
    EXPECT_EQ(encounters.treemon_set(0).common.at(0).percent, 50);
    // The stored set has no rare list, and the patch supplies one without touching the common
    // list.
    EXPECT_EQ(encounters.treemon_set(0).rare.at(0).mon.species, 1);
    // A set that is not stored has the number -1, which tells it from an empty set.
    EXPECT_EQ(encounters.treemon_set(1).number, -1);
    EXPECT_EQ(encounters.contest_bugs().at(0).percent, 30);
    EXPECT_EQ(encounters.contest_bugs().at(0).max_level, 18);
    EXPECT_EQ(encounters.bug_contestants().at(0).showings.at(0).score, 300);
}

TEST(EncounterData, AnswersByMapAndTime) {
    const TestGame game =
        TestGameBuilder("tarsel").section(RomCache::WORLD_ENCOUNTERS, parsed(ENCOUNTERS)).build();
    const EncounterData& encounters = game->encounters();
    // The map is listed among the trees alone. With the flag set the same map is looked up in
    // another list and gives 0.
    EXPECT_EQ(encounters.treemon_set_for_map({3, 4}), 2);
    EXPECT_EQ(encounters.treemon_set_for_map({3, 4}, true), 0);
    // Times run morn, day, nite, so 1 is the day. Time 3 shares the night's list.
    EXPECT_EQ(encounters.asleep_treemons(1), (std::vector{2}));
    EXPECT_EQ(encounters.asleep_treemons(3), (std::vector{3, 4}));
    EXPECT_EQ(encounters.gen1_fishing_group_of(12), 3);
    // This group is not in the stored section. It has one slot, species 129 at level 5, and a
    // threshold of -1 because none applies.
    const FishingGroup& old_rod = encounters.fishing_group(EncounterData::GEN1_OLD_ROD_GROUP);
    // Must hold before the slot is indexed below.
    ASSERT_EQ(old_rod.slots.size(), 1u);
    EXPECT_EQ(old_rod.slots[0].mon, (WildMon{5, 129}));
    EXPECT_EQ(old_rod.slots[0].threshold, -1);
    EXPECT_EQ(encounters.fishing_group(257).slots.size(), 2u);
}

// A map may hold several tables under one method, and the last argument picks one by position. The
// empty table in the middle still counts, so the third keeps index 2, and index 3 is past the end.
TEST(EncounterData, HasVariantsInTheThirdGeneration) {
    const TestGame game =
        TestGameBuilder("thessol")
            .section(RomCache::WORLD_ENCOUNTERS,
                     parsed(R"({"land": {"0:1": [{"rate": 1}, {}, {"rate": 3}]}})"))
            .build();
    EXPECT_EQ(game->encounters().gen3_variant_count("land", {0, 1}), 3);
    EXPECT_EQ(int_of(game->encounters().gen3_encounter("land", {0, 1}, 2), "rate"), 3);
    EXPECT_TRUE(game->encounters().gen3_encounter("land", {0, 1}, 3).empty());
}

// Here a record's own index identifies a sound. A cry takes two steps: the species, counted from
// one, picks an entry of mon_cries, and that entry's index picks the cry to play.
TEST(SoundData, PlaysTheSecondGenerationsRecords) {
    const TestGame game = TestGameBuilder("corrith")
                              .section(RomCache::WORLD_AUDIO, parsed(R"({
                "music": [{"index": 0, "bank": 58, "address": 1, "bytes": [1, 2]},
                          {"index": 1, "bank": 58, "address": 7, "bytes": [1, 2]}],
                "cries": [{"index": 0, "bank": 60, "address": 9, "data_address": 16384, "bytes": [3]}],
                "mon_cries": [{"index": 0, "pitch": -5, "length": 100}, {"index": 9}],
                "wave_samples": {"bytes": [4]}, "drumkits": {"address": 20000, "bytes": [5, 6]}})"))
                              .build();
    EXPECT_EQ(game->sounds().music(1).address, 7);
    EXPECT_FALSE(game->sounds().music(2));
    // The same song can be found by bank and address.
    EXPECT_EQ(game->sounds().music_at(58, 7).index, 1);
    const Sound cry = game->sounds().cry(1);
    EXPECT_EQ(cry.address, 9);
    // The pitch is kept as 16 bits without a sign: 65536 - 5 = 65531, which is 0xFFFB.
    EXPECT_EQ(cry.cry_pitch, 0xFFFB) << "-5";
    // Species 2 has an entry, but it points at cry 9, which is not stored. Species 3 has no entry
    // at all.
    EXPECT_FALSE(game->sounds().cry(2)) << "no such cry";
    EXPECT_FALSE(game->sounds().cry(3));

    const auto assets = game->sounds().audio_assets();
    // A second call returns the same assets and does not gather them anew.
    EXPECT_EQ(assets, game->sounds().audio_assets());
    // Both songs lie in bank 58 and the cry in bank 60, so three records make two banks.
    ASSERT_EQ(assets->banks.size(), 2u) << "each bank once";
    EXPECT_EQ(*assets->bank(60)->bytes, (Bytes{3}));
    EXPECT_EQ(*assets->wave_samples, (Bytes{4}));
    EXPECT_EQ(assets->drumkits_address, 20000);
}

// In this edition numbers such as effect 14 are translated into the sound that plays the same
// role, 154, which is then looked up among the stored records. A role without a stored counterpart
// gives no sound.
TEST(SoundData, FindsSoundsThatPlayTheSameRole) {
    const TestGame game = TestGameBuilder("ostrin")
                              .section(RomCache::WORLD_AUDIO, parsed(R"({
                "audio_banks": [{"bank": 2, "bytes": [1], "wave_pointers": 17249, "max_sfx_id": 185}],
                "music": [{"index": 195, "bank": 31}, {"index": 240, "bank": 8}],
                "sfx": [{"index": 35, "bank": 2}, {"index": 154, "bank": 2},
                        {"index": 233, "bank": 8}],
                "mon_cries": [{"index": 5, "pitch": 1, "length": 2}],
                "zumbrel_cries": [{"bytes": [7, 7]}], "vell_flute": [1, 2, 3],
                "alternate_music": {"rival": {"bank": 8, "id": 240, "pointers": [[1, 2]],
                                              "fade_frames": 4}}})"))
                              .build();
    EXPECT_EQ(game->sounds().music(1).sound_id, 195) << "the title";
    EXPECT_EQ(game->sounds().music(0).sound_id, 255) << "silence";
    EXPECT_EQ(game->sounds().effect(14).sound_id, 154) << "the PC goes off";
    EXPECT_EQ(game->sounds().effect(94).bank, 8) << "elsewhere its number is a song";
    EXPECT_FALSE(game->sounds().effect(3));
    // Sound 154 is stored for bank 2 only, so asking for it in bank 8 finds nothing.
    EXPECT_FALSE(game->sounds().gen1_sound(8, 154));
    // A bank of -1 leaves the bank open, and the result keeps it open. Number 0 is refused even
    // then.
    EXPECT_EQ(game->sounds().gen1_sound(-1, 154).bank, -1);
    EXPECT_EQ(game->sounds().gen1_sound(-1, 240).kind, SoundKind::EFFECT) << "of whatever plays";
    EXPECT_FALSE(game->sounds().gen1_sound(-1, 0));
    // Species 1 uses cry 5, which is played as effect 35 of bank 2.
    EXPECT_EQ(game->sounds().cry(1).sound_id, 35);
    EXPECT_EQ(game->sounds().gen1_zumbrel_cry(0).size(), 2u);
    EXPECT_EQ(game->sounds().gen1_vell_flute().channels.size(), 3u);
    EXPECT_EQ(game->sounds().gen1_alternate_music("rival").fade_frames, 4);
    EXPECT_FALSE(game->sounds().gen1_alternate_music("none"));

    // The assets carry a flag for this edition, and its banks bring the highest effect number
    // along.
    const auto assets = game->sounds().audio_assets();
    EXPECT_TRUE(assets->ostrin);
    EXPECT_EQ(assets->bank(2)->max_sfx_id, 185);
}

} // namespace
} // namespace tavrel
