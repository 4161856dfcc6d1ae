/*
 * Builds a game with many small scripts, runs the catalogue import on its cache and compares the
 * stored catalogue with one built directly from the game. Restoring the stored one must give the
 * same rows again, so a later start can use it in place of a new build.
 */
#include <gtest/gtest.h>

#include "game/core/text.h"
#include "game/data/game_tables.h"
#include "game/world/catalogue/catalog.h"
#include "game/world/catalogue/catalogue_import.h"
#include "test_game/test_game.h"
#include "test_game/test_scripts.h"

namespace tavrel {

namespace {

TEST(CatalogueImport, TellsItsProgressAndStoresWhatAGameWouldBuild) {
    // Progress is told after every 64 scripts and at the end; 130 is no multiple of 64, so the
    // last report covers the remaining two.
    constexpr int SCRIPTS = 130;
    TestGameBuilder cartridge("quenloe");
    std::string lines;
    for (int number = 1; number <= SCRIPTS; ++number) {
        cartridge.item(number);
        lines += format_text("script giver_%d\n    giveitem %d 1\n    end\n", number, number);
    }
    add_scripts(cartridge, lines);
    const TestGame game = cartridge.build(world_catalogs());
    const RomCache cache = game->tables().cache();

    std::vector<std::string> told;
    // The call hands back a task, and finish() completes it before the reports and the cache are
    // read.
    catalogue_import(game->library())(cache, [&](const std::string& stage, int done, int total) {
        told.push_back(format_text("%s %d/%d", stage.c_str(), done, total));
    })->finish();
    EXPECT_EQ(told, (std::vector<std::string>{"catalogue 64/130", "catalogue 128/130",
                                              "catalogue 130/130"}));
    const auto stored = cache.read_json(RomCache::WORLD_CATALOG);
    ASSERT_TRUE(stored);
    const auto built = Gen2WorldCatalog::build(*game);
    EXPECT_EQ(built->rows()->rows.size(), std::size_t{SCRIPTS});
    EXPECT_EQ(*stored, Value(built->rows()->to_record()));

    const auto opened = world_catalogs().restore(*game, *stored);
    ASSERT_TRUE(opened);
    EXPECT_EQ(Value(opened->rows()->to_record()), *stored) << "as the next start finds it";
}

} // namespace

} // namespace tavrel
