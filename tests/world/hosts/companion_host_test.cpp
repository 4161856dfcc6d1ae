/*
 * Checks that the companion behind the player notices what the item and move functions do. The
 * fixture makes it the first party member, owned by the player, and hands the host a pointer to
 * it; each test then compares its happiness or mood before and after.
 */
#include "game/world/gen1/companion/gen1_zumbrel.h"
#include "game/world/hosts/item_use.h"
#include "tests/world/hosts/host_fixture.h"

namespace tavrel {
namespace {

/// A party whose first member walks behind the player.
struct WithCompanion : HostFixture {
    static constexpr int GEN1_REPEL = 30, THUNDER = 87;

    WithCompanion() : HostFixture(with_companion()) {
        save.party[0] = mon(ZUMBREL, 5);
        // Name and id of the player together make it the player's own and not one that was traded
        // in.
        save.party[0].original_trainer = save.player_name;
        save.party[0].ot_id = save.player_id;
        host.companion = &companion;
    }
    // Static, because it is called for the argument of the base constructor, before the fixture
    // exists.
    static TestGame with_companion() {
        return host_rows("ostrin")
            .species(ZUMBREL, {{"name", "ZUMBREL"},
                               {"index", 0x54},
                               {"growth_rate", Gen2Experience::GROWTH_MEDIUM_SLOW}})
            .item(GEN1_REPEL, {{"name", "REPEL"}})
            .move(THUNDER, {{"pp", 10}})
            .build();
    }
    static constexpr int ZUMBREL = 25;

    Gen1Zumbrel companion;
};

TEST_F(WithCompanion, ItHearsOfItemsThatAreUsedOnNobody) {
    put(GEN1_REPEL, 1);
    const int before = companion.stored().happiness;
    ASSERT_TRUE(use_item(host, GEN1_REPEL));
    EXPECT_GT(companion.stored().happiness, before);
}

TEST_F(WithCompanion, ItIsProudOfThunder) {
    const int before = companion.stored().mood;
    // Member 1 learns the move first: a mood that rose for just any pupil would show here.
    ASSERT_TRUE(learn_move(host, 1, THUNDER, -1));
    EXPECT_EQ(companion.stored().mood, before) << "another one has learned it";
    ASSERT_TRUE(learn_move(host, 0, THUNDER, -1));
    EXPECT_GT(companion.stored().mood, before);
}

} // namespace
} // namespace tavrel
