/*
 * Takes composed generation 3 cartridges through the import and checks what comes out. The first
 * test walks one edition through each stage, and every stage needs the one before: files in a
 * temporary folder, facts, a verified ROM, the import task, and the library that opens the result.
 * The second looks only at the manifests of five editions, to see that the counts are right and
 * the import is marked complete.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "cartridge_kit/imported_cartridge.h"
#include "game/core/files/files.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/trainer_data.h"
#include "game/data/creatures/type_data.h"
#include "game/data/game_data.h"
#include "game/data/game_library.h"
#include "game/gen3/importer/gen3_importer.h"
#include "game/rom/rom_verifier.h"

namespace tavrel {
namespace {

using testing::ElementsAre;
using testing::Pair;

/// The road that a user's dump takes: a file and its edition's facts in folders, identified,
/// verified, imported, opened.
TEST(Gen3KitImport, GoesTheWholeRoad) {
    // Declared first and so destroyed last: all that follows works on files inside it.
    const TemporaryFolder folder;
    const Folders folders = folder.folders();
    // Must come before the facts and the candidates are looked up, as both are taken from these
    // folders.
    ASSERT_TRUE(compose_cartridge("thessol").write(folders.user).ok);
    const EditionFacts facts(folders);
    const auto dumps = RomVerifier::candidates_in(folders.user);
    ASSERT_EQ(dumps.size(), 1u);
    const auto rom = RomFile::open_verified(dumps[0], facts);
    ASSERT_TRUE(rom);

    const RomImport importers({gen3_importer(folders, facts)});
    EXPECT_THAT(importers.describe_header(*rom),
                testing::MatchesRegex(".*code=KRTA.*ver=0\nheader complement ok"));
    EXPECT_EQ(importers.verify_layout(*rom).message, "Layout verified.");
    std::vector<std::pair<std::string, int>> stages;
    // Records how often each stage reports. A new entry starts only when the name changes, so 386
    // calls for "species" become one pair, and a stage that came back after another would appear
    // twice and fail the comparison.
    const auto task = importers.import_rom(*rom, [&](const std::string& stage, int, int total) {
        if (stages.empty() || stages.back().first != stage) {
            stages.emplace_back(stage, 0);
        }
        ++stages.back().second;
        // The picture stages report just once each, but still with the number of species as their
        // total.
        EXPECT_EQ(total, stage == "moves" ? 354 : 386);
    });
    // The stages are compared only after this, when the task has run to its end and no more
    // reports can come.
    const Record& result = task->finish();
    ASSERT_TRUE(flag_of(result, "ok")) << text_of(result, "message") << text_of(result, "detail");
    EXPECT_EQ(RomImport::ready_message(result), "386 species and 854 trainers are ready.");
    EXPECT_THAT(stages, ElementsAre(Pair("species", 386), Pair("front pictures", 1),
                                    Pair("back pictures", 1), Pair("moves", 354)));

    GameLibrary library(folders, facts);
    const auto game = library.open("thessol");
    ASSERT_TRUE(game);
    // Ties the opened game to the very dump that was imported.
    EXPECT_EQ(game->sha1(), rom->sha1());

    const Species& species = game->creatures().species(386);
    // The index is a number of its own and differs from the one that the species is asked for by.
    EXPECT_EQ(species.index, 383);
    EXPECT_GT(species.front_place.size.width, 0);
    EXPECT_LE(species.back_place.size.height, 64);
    // 2048 bytes are a picture of 64 by 64 pixels at four bits each.
    EXPECT_EQ(game->trainers().trainer_class(854).pic_size, 2048);
    EXPECT_GT(game->trainers().trainer_class(854).pic_place.size.height, 0);
    // Types 9 and 10 are the two sides of the border between physical and special types.
    EXPECT_FALSE(game->types().type(9).special);
    EXPECT_TRUE(game->types().type(10).special);
}

TEST(Gen3KitImport, EveryEditionIsWhole) {
    struct Case {
        const char* id;
        int items, trainers, maps;
    };
    // Falvik and Pellisk share their counts, as do Hadrune and Wenthal. Numbers that are the same
    // in all five stand in the loop instead.
    const Case cases[] = {{"falvik", 348, 693, 394},
                          {"pellisk", 348, 693, 394},
                          {"hadrune", 374, 742, 425},
                          {"wenthal", 374, 742, 425},
                          {"thessol", 376, 854, 518}};
    for (const Case& c : cases) {
        SCOPED_TRACE(c.id);
        const Record manifest = imported_cartridge(c.id).read_manifest();
        EXPECT_EQ(int_of(manifest, "generation"), 3);
        EXPECT_EQ(int_of(manifest, "species_count"), 386);
        EXPECT_EQ(int_of(manifest, "move_count"), 354);
        EXPECT_EQ(int_of(manifest, "type_count"), 18);
        EXPECT_EQ(int_of(manifest, "ability_count"), 78);
        EXPECT_EQ(int_of(manifest, "item_count"), c.items);
        EXPECT_EQ(int_of(manifest, "trainer_count"), c.trainers);
        EXPECT_EQ(int_of(manifest, "map_count"), c.maps);
        EXPECT_GT(int_of(manifest, "script_text_count"), 0);
        EXPECT_TRUE(flag_of(manifest, "complete"));
    }
}

} // namespace
} // namespace tavrel
