/*
 * Builds each of four countries with its world catalogue and checks that a player can finish it as
 * it stands, with no placement changed.
 */
#include <gtest/gtest.h>

#include "game/world/catalogue/catalog.h"
#include "game/world/catalogue/progression.h"
#include "test_game/test_game.h"

namespace tavrel {

namespace {

TEST(Gen2WorldProgression, OurCountryCanBeCompleted) {
    for (const char* id : {"tarsel", "ostrin", "belvan", "quenloe"}) {
        SCOPED_TRACE(id);
        const TestGame game = TestGameBuilder::on_country(id).build(world_catalogs());
        const Gen2WorldProgression progression(*game);
        const PlacementVerdict verdict = progression.validate();
        EXPECT_TRUE(verdict.ok) << boost::json::serialize(verdict.to_record());
        EXPECT_GE(verdict.critical, 3) << "badges and machines";
        // Both sides count checks, so a single row out of reach fails the test.
        EXPECT_EQ(verdict.reached, std::ssize(game->catalog()->rows()->rows))
            << "there is nothing that nobody can get";
    }
}

} // namespace

} // namespace tavrel
