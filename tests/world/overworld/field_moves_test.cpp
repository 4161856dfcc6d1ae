/*
 * Checks the field move rules that need no world: which moves count in a generation, their badges,
 * their texts and the blocks they leave behind. Passing a game to is_field_move asks for that
 * game's own moves.
 */
#include "game/world/rules/field/field_moves.h"

#include <gtest/gtest.h>

#include "test_game/test_game.h"

namespace tavrel {
namespace {

using namespace Gen2WorldFieldMove;

TEST(FieldMoves, EveryGenerationHasItsOwn) {
    const TestGame old = TestGameBuilder("tarsel").build();
    EXPECT_TRUE(is_field_move(MOVE_WHIRLPOOL) && !is_field_move(MOVE_WHIRLPOOL, &*old));
    EXPECT_TRUE(is_field_move(MOVE_YOLKSHARE) && is_field_move(MOVE_YOLKSHARE, &*old));
    EXPECT_FALSE(is_field_move(1) || is_field_move(1, &*old));
    EXPECT_EQ(badge_for_move(MOVE_SURF), BADGE_MURKEN);
    EXPECT_EQ(badge_for_move(MOVE_HEADBUTT), -1);
    EXPECT_TRUE(is_hm_field_move(MOVE_FLASH) && !is_hm_field_move(MOVE_DIG));
}

TEST(FieldMoves, SayWhoUsesThem) {
    EXPECT_EQ(used_text(MOVE_HEADBUTT, "PIP"), "PIP did a\nHEADBUTT!");
    EXPECT_EQ(used_text(MOVE_TELEPORT, "PIP"), "Return to the last\n#MON CENTER.");
    EXPECT_EQ(used_text(MOVE_FLY, "PIP"), "");
    EXPECT_EQ(move_boulders_text("%s"), "%s can\nmove boulders.");
}

TEST(FieldMoves, TurnBlocksIntoOthers) {
    struct Case {
        int tileset, block;
        bool quenloe;
        int becomes; ///< -1 for nothing
    };
    // Tileset 25 shows why the flag is there: block 3 becomes 4 with quenloe set and nothing
    // without it, while tileset 1 gives 2 either way.
    const Case cases[] = {
        {1, 3, true, 2},     {1, 3, false, 2},  {25, 3, true, 4},
        {25, 3, false, -1},  {22, 3, false, 4}, {31, 15, true, 23},
        {28, 15, false, 23}, {0, 3, true, -1},  {2, 91, true, -1},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.tileset);
        const auto cut = cut_replacement(c.tileset, c.block, c.quenloe);
        EXPECT_EQ(cut ? cut->block : -1, c.becomes);
    }
    EXPECT_EQ(cut_replacement(1, 91, true)->animation, CutAnimation::TREE);
    EXPECT_EQ(whirlpool_replacement(1, 7)->block, 54);
    // Tileset and block must both match: block 7 turns into 54 in tileset 1, but neither 7 in
    // tileset 2 nor 8 in tileset 1 has a replacement.
    EXPECT_FALSE(whirlpool_replacement(2, 7) || whirlpool_replacement(1, 8));
}

} // namespace
} // namespace tavrel
