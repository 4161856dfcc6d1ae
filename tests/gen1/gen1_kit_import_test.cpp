/*
 * Takes composed cartridges through the complete import and looks at what comes out. One test
 * works on files in a temporary folder, from the search for the dump to the opened game; the other
 * compares, edition by edition, which fields of the manifest stay empty.
 */
#include <gtest/gtest.h>

#include "cartridge_kit/imported_cartridge.h"
#include "game/core/files/files.h"
#include "game/data/game_data.h"
#include "game/data/game_library.h"
#include "game/data/screens/town_map_data.h"
#include "game/gen1/importer/gen1_importer.h"
#include "game/rom/rom_verifier.h"
#include "tests/data/stored_values.h"

namespace tavrel {
namespace {

/// The road that a user's dump takes: a file and its edition's facts in folders, identified,
/// verified, imported, opened.
TEST(Gen1KitImport, GoesTheWholeRoad) {
    // Declared first and so destroyed last, after all that works in it.
    const TemporaryFolder folder;
    const Folders folders = folder.folders();
    // Written before the facts and the search below, as both start from these folders.
    ASSERT_TRUE(compose_cartridge("ostrin").write(folders.user).ok);
    const EditionFacts facts(folders);
    const auto dumps = RomVerifier::candidates_in(folders.user);
    ASSERT_EQ(dumps.size(), 1u);
    const auto rom = RomFile::open_verified(dumps[0], facts);
    ASSERT_TRUE(rom);

    const RomImport importers({gen1_importer(folders, facts)});
    EXPECT_EQ(importers.verify_layout(*rom).message, "Layout verified.");
    const auto task = importers.import_rom(*rom);
    const Record& result = task->finish();
    ASSERT_TRUE(flag_of(result, "ok")) << text_of(result, "message");
    EXPECT_TRUE(RomImport::ready_message(result).starts_with(
        "151 species and 47 trainer classes are ready."));

    // The library gets only the folders and the facts, so it has to find the import's result there
    // by itself.
    GameLibrary library(folders, facts);
    const auto game = library.open("ostrin");
    ASSERT_TRUE(game);
    EXPECT_EQ(game->sha1(), rom->sha1());
    EXPECT_EQ(game->town_map().landmark_name(0), "FENMOUTH");
}

TEST(Gen1KitImport, EveryEditionFillsItsManifest) {
    for (const char* id : {"tarsel", "miravo", "ostrin"}) {
        // The list is exact: a field that is filled unexpectedly fails as much as one that is
        // empty.
        EXPECT_EQ(empty_fields(imported_cartridge(id).read_manifest()),
                  std::string_view(id) == "ostrin" ? "" : "zumbrel surfing printer_strings ")
            << id << " lacks more or less than it should";
    }
}

} // namespace
} // namespace tavrel
