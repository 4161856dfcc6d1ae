/*
 * Takes composed cartridges through the real importer and looks at what the rest of the program
 * gets from them. The first test is one chain in which each stage uses what the one before left in
 * the folders: write, find, identify, open, verify, import, and at last open as a game. The second
 * reads the manifest of each edition and names the fields that may be empty there.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "cartridge_kit/gen2/gen2_kit.h"
#include "cartridge_kit/imported_cartridge.h"
#include "game/data/game_data.h"
#include "game/data/game_library.h"
#include "game/data/screens/town_map_data.h"
#include "game/gen2/importer/gen2_importer.h"
#include "game/rom/rom_verifier.h"
#include "tests/data/stored_values.h"

namespace tavrel {
namespace {

/// The road that a user's dump takes: a file and its edition's facts in folders, identified,
/// verified, imported, opened.
TEST(Gen2KitImport, GoesTheWholeRoad) {
    const TemporaryFolder folder;
    const Folders folders = folder.folders();
    const ComposedCartridge cartridge = compose_gen2("corrith");
    ASSERT_TRUE(cartridge.write(folders.user).ok);
    const EditionFacts facts(folders);

    const auto dumps = RomVerifier::candidates_in(folders.user);
    // An assertion, since the lines below index dumps[0].
    ASSERT_EQ(dumps.size(), 1u);
    EXPECT_EQ(RomVerifier::identify(dumps[0], facts).id, "corrith");
    const auto rom = RomFile::open_verified(dumps[0], facts);
    ASSERT_TRUE(rom);

    const RomImport importers({gen2_importer(folders, facts)});
    EXPECT_EQ(importers.verify_layout(*rom).message, "Layout verified.");
    std::vector<std::string> stages;
    const auto task =
        importers.import_rom(*rom, [&](const std::string& stage, int done, int total) {
            // A stage reports its progress many times over, so a name is noted only when it
            // changes. One that came back later would be listed again and fail the exact order
            // below.
            if (stages.empty() || stages.back() != stage) {
                stages.push_back(stage);
            }
            EXPECT_LE(done, total);
        });
    const Record& result = task->finish();
    ASSERT_TRUE(flag_of(result, "ok")) << text_of(result, "message");
    EXPECT_EQ(RomImport::ready_message(result), "251 species and 66 trainer classes are ready.");
    EXPECT_EQ(int_of(result, "evolutions"), 122);
    EXPECT_EQ(int_of(result, "egg_moves"), 478);
    EXPECT_EQ(int_of(result, "maps"), 368);
    EXPECT_THAT(stages,
                testing::ElementsAre("species", "pics", "trainer pics", "tiles", "moves", "items",
                                     "types", "trainers", "world_tilesets", "world_maps"));

    GameLibrary library(folders, facts);
    const auto game = library.open("corrith");
    ASSERT_TRUE(game);
    // Ties the opened game to the very dump that was imported.
    EXPECT_EQ(game->sha1(), rom->sha1());
    EXPECT_EQ(game->town_map().landmark_name(1), "FENMOUTH");
}

TEST(Gen2KitImport, EveryEditionFillsItsManifest) {
    for (const char* id : {"belvan", "corrith", "quenloe"}) {
        const Record manifest = imported_cartridge(id).read_manifest();
        EXPECT_EQ(manifest.size(), 97u);
        // The names come in one string with a space after each, the last included, so the closing
        // spaces here count.
        EXPECT_EQ(empty_fields(manifest),
                  std::string_view(id) == "quenloe"
                      ? "world_swarm_water_encounter_count bc_intro "
                      : "gender_screen_palette intro_movie glyvane_walls odd_eggs "
                        "text_bg_palette ")
            << id << " lacks more or less than it should";
    }
}

} // namespace
} // namespace tavrel
