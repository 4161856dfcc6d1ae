/*
 * Plays field moves through on small maps, in two halves: request_field_move tests the conditions
 * and leaves a pending move, and complete_field_move carries that out and uses it up. Party,
 * badges, items and event flags are set in between, because a refusal names the first condition
 * that fails and so reveals their order. The tests also follow the player's cell, mode and step
 * afterwards. Worlds made with "tarsel" cover the first generation, which has its own badge flags
 * and block numbers.
 */
#include <gtest/gtest.h>

#include "game/core/random.h"
#include "game/world/overworld/field/field_move_requests.h"
#include "game/world/overworld/ground/blocks.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/party_sources.h"
#include "game/world/overworld/player/player_steps.h"
#include "game/world/rules/field/field_moves.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/party_summary.h"
#include "game/world/state/world_state.h"
#include "test_game/test_maps.h"
#include "tests/world/small_world.h"

namespace tavrel {
namespace {

using namespace Gen2WorldFieldMove;

// Replaces the whole party with a single member, so a later call also takes away the moves given
// by an earlier one.
void knows(SmallWorld& country, std::vector<int> moves, bool egg = false) {
    PartySummary party;
    PartySummary::Member member;
    member.moves = std::move(moves);
    member.egg = egg;
    party.members = {member};
    set_party_summary(*country, party);
}

// The flag numbers depend on country->quenloe. The first generation's worlds do not use this
// helper and set gen1_badge_flag themselves.
void has_all_badges(SmallWorld& country) {
    for (int badge = 0; badge < 8; ++badge) {
        country->state->set_engine_flag(badge_flag(badge, country->quenloe));
    }
}

/// The refusal of a move used on the cell ahead, or "" if it can be.
std::string refusal(SmallWorld& country, FieldMove move) {
    const std::string reason = request_field_move(*country, move).reason;
    // A request that succeeds stays pending, and the next one would then be refused as in
    // progress, so the pending move is dropped once the reason has been read.
    pending_field_move(*country, move).reset();
    return reason;
}

TEST(FieldMoves, TestTheirConditionsInOrder) {
    // The three reasons follow the stages of the loop: nobody knows the move, somebody knows it
    // but there are no badges, and both are there so that only the place can refuse.
    struct Case {
        const char* what;
        FieldMove move;
        int number;
        char ahead;
        const char* unknown;
        const char* without_badge;
        const char* refused;
    };
    // Where the first reason is already "badge_required", the badge is tested before the party, as
    // for surf and strength; the others ask for the move first.
    const Case cases[] = {
        {"cut asks for the move first", FieldMove::CUT, MOVE_CUT, 'T', "move_not_known",
         "badge_required", "nothing_to_cut"}, // this tileset has no block for a cut tree
        {"surf for the badge", FieldMove::SURF, MOVE_SURF, '~', "badge_required", "badge_required",
         ""},
        {"surf needs water", FieldMove::SURF, MOVE_SURF, '.', "badge_required", "badge_required",
         "cannot_surf"},
        {"a waterfall is climbed upwards", FieldMove::WATERFALL, MOVE_WATERFALL, 'F',
         "move_not_known", "badge_required", "wrong_facing"},
        {"headbutt needs no badge", FieldMove::HEADBUTT, MOVE_HEADBUTT, 'H', "move_not_known", "",
         ""},
        {"strength needs nobody who knows it", FieldMove::STRENGTH, MOVE_STRENGTH, '.',
         "badge_required", "badge_required", ""},
        {"flash is for the dark", FieldMove::FLASH, MOVE_FLASH, '.', "move_not_known",
         "badge_required", "not_dark"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        SmallWorld country;
        // The tested ground lands at {2, 0}, right in front of a player at {1, 0} who faces right.
        // That sideways look is also why the waterfall ends in "wrong_facing".
        country.map(HERE, {std::string("..") + c.ahead + ".", "...."}).open(HERE, {1, 0});
        country->player.facing = FACING_RIGHT;
        EXPECT_EQ(refusal(country, c.move), c.unknown);
        knows(country, {c.number}, true);
        EXPECT_EQ(refusal(country, c.move), c.unknown) << "eggs know nothing";
        knows(country, {c.number});
        EXPECT_EQ(refusal(country, c.move), c.without_badge);
        has_all_badges(country);
        EXPECT_EQ(refusal(country, c.move), c.refused);
    }
}

TEST(FieldMoves, CarryOutOnceWhatWasAskedFor) {
    SmallWorld country;
    country.map(HERE, {"..~~", "..~~"}).open(HERE, {1, 0});
    country->player.facing = FACING_RIGHT;
    has_all_badges(country);
    knows(country, {MOVE_SURF});
    ASSERT_TRUE(request_field_move(*country, FieldMove::SURF, 25).ok);
    EXPECT_EQ(request_field_move(*country, FieldMove::SURF).reason, "surf_in_progress");
    // Completing puts the player on the water cell at once, while the step still has 16 remaining
    // to play out.
    ASSERT_TRUE(complete_field_move(*country, FieldMove::SURF).ok);
    EXPECT_EQ(country->player.cell, (Cell{2, 0}));
    EXPECT_EQ(country->player.mode, MovementMode::SURF);
    EXPECT_EQ(country->player.sprite, 52);
    EXPECT_EQ(country->step.remaining, 16);
    // The first completion used up the pending move, so there is nothing left to carry out twice.
    EXPECT_FALSE(complete_field_move(*country, FieldMove::SURF).ok);
    EXPECT_EQ(refusal(country, FieldMove::SURF), "already_surfing");
}

TEST(FieldMoves, ClimbAWaterfallToItsTop) {
    SmallWorld country;
    // From {0, 4} the climb crosses the three waterfall cells and ends on the water above them,
    // four steps in all, at {0, 0}. The cell is final right away; the loop below then counts the
    // sixteen passes in which the movement plays out.
    country.map(HERE, {"~~", "FF", "FF", "FF", "~~", "~~"}).open(HERE, {0, 4});
    country->player.facing = FACING_UP;
    country->player.mode = MovementMode::SURF;
    has_all_badges(country);
    knows(country, {MOVE_WATERFALL});
    ASSERT_TRUE(request_field_move(*country, FieldMove::WATERFALL).ok);
    EXPECT_EQ(complete_field_move(*country, FieldMove::WATERFALL).steps, 4);
    EXPECT_EQ(country->player.cell, (Cell{0, 0}));
    int passes = 0;
    while (advance_player_step_pass(*country)) {
        ++passes;
    }
    EXPECT_EQ(passes, 16);
    EXPECT_EQ(country->player.mode, MovementMode::SURF);
}

TEST(FieldMoves, LightACaveOnce) {
    SmallWorld country;
    // Palette 4 makes the map dark. Without it the request would be refused with "not_dark", as in
    // the table of conditions above.
    country.map(HERE, {"....", "...."}, {{"palette", 4}}).open(HERE, {1, 0});
    has_all_badges(country);
    knows(country, {MOVE_FLASH});
    ASSERT_TRUE(request_field_move(*country, FieldMove::FLASH).ok);
    complete_field_move(*country, FieldMove::FLASH);
    EXPECT_EQ(refusal(country, FieldMove::FLASH), "already_lit");

    // Flash is allowed on this map although no palette makes it dark, because using it here sets
    // an event flag.
    SmallWorld ruins;
    ruins.map({3, 26}, {"....", "...."}).open({3, 26}, {1, 0});
    has_all_badges(ruins);
    knows(ruins, {MOVE_FLASH});
    ASSERT_TRUE(request_field_move(*ruins, FieldMove::FLASH).ok) << "though it is not dark";
    complete_field_move(*ruins, FieldMove::FLASH);
    EXPECT_TRUE(ruins->state->is_event_flag_active(809)) << "the wall opens";
}

TEST(FieldMoves, AreCarriedByItemsIfNobodyKnowsThem) {
    SmallWorld country;
    country.cartridge().item(7, {{"field_move", MOVE_SURF}});
    country.map(HERE, {"....", "...."}).open(HERE, {0, 0});
    country->state->change([](WorldValues& values) { return values.items.set(7, 1); });
    // The item is found as a source even without the badge, but it is offered only with it. A
    // party member who knows the move takes precedence, and the offer goes away.
    EXPECT_EQ(field_move_source(*country, MOVE_SURF).item, 7);
    EXPECT_TRUE(item_field_move_offers(*country).empty()) << "without the badge";
    has_all_badges(country);
    EXPECT_EQ(item_field_move_offers(*country), (std::vector<FieldMoveOffer>{{MOVE_SURF, 7}}));
    knows(country, {MOVE_SURF});
    EXPECT_EQ(field_move_source(*country, MOVE_SURF).kind, FieldMoveSource::PARTY);
    EXPECT_TRUE(item_field_move_offers(*country).empty());
}

TEST(FieldMoves, Gen1CutsBlocksAndLandsWhereItSurfs) {
    constexpr int TREE_BLOCK = 50, STUMP_BLOCK = 109;
    SmallWorld country("tarsel");
    // The cut goes by block numbers, so both patterns get theirs before the map is built. Block
    // {1, 0} of the map, cells {2, 0} to {3, 1}, then matches "T..." and is number 50.
    add_block(country.cartridge(), "T...", TestMap::USUAL_TILESET, TREE_BLOCK);
    add_block(country.cartridge(), "....", TestMap::USUAL_TILESET, STUMP_BLOCK);
    // The border is plain ground, so the later refusal to land south of the map comes from its
    // edge and not from what lies there.
    country.map({0, 1}, {"..T.", "~~.."}, {{"border_block", STUMP_BLOCK}}).open({0, 1}, {1, 0});
    Overworld& world = *country;
    world.player.facing = FACING_RIGHT;
    EXPECT_EQ(request_field_move(world, FieldMove::CUT).reason, "badge_required");
    for (int badge = 0; badge < 8; ++badge) {
        world.state->set_engine_flag(gen1_badge_flag(badge));
    }
    // No party was ever set in this test, so the badges alone let the request through.
    const FieldMoveRequest cut = request_field_move(world, FieldMove::CUT);
    EXPECT_EQ(cut.reason, "");
    EXPECT_EQ(cut.plan.animation, CutAnimation::TREE);
    EXPECT_TRUE(complete_field_move(world, FieldMove::CUT));
    EXPECT_EQ(block_at(world, {1, 0}), STUMP_BLOCK);
    EXPECT_EQ(complete_field_move(world, FieldMove::CUT).reason, "no_pending_cut");

    const auto surf = [&](int facing) {
        world.player.facing = facing;
        const FieldMoveRequest request = request_field_move(world, FieldMove::SURF);
        complete_field_move(world, FieldMove::SURF);
        // The step begun by completing is cleared, so the next request starts from a player at
        // rest.
        clear_player_step(world);
        return request.reason;
    };
    // The player starts at {1, 0}, surfs down onto {1, 1}, finds water on the left and the edge
    // below, and gets off to the right at {2, 1}.
    EXPECT_EQ(surf(FACING_UP), "cannot_surf");
    EXPECT_EQ(surf(FACING_DOWN), "");
    EXPECT_EQ(world.player.mode, MovementMode::SURF);
    EXPECT_EQ(world.player.cell, (Cell{1, 1}));
    EXPECT_EQ(surf(FACING_LEFT), "no_place_to_get_off");
    EXPECT_EQ(surf(FACING_DOWN), "no_place_to_get_off") << "nobody can stand beyond the edge";
    EXPECT_EQ(surf(FACING_RIGHT), "");
    EXPECT_EQ(world.player.mode, MovementMode::WALK);
    EXPECT_EQ(world.player.cell, (Cell{2, 1}));
}

TEST(FieldMoves, OnlyTwoBouldersCalmTheCurrentBelowTheIslands) {
    SmallWorld country("tarsel");
    std::vector<std::string> rows(12, "........");
    // Twelve rows of land are followed by two of water, so a player at {7, 11} facing down looks
    // straight at the water.
    rows.resize(14, "~~~~~~~~");
    country.map({0, 162}, rows).open({0, 162}, {7, 11});
    country->player.facing = FACING_DOWN;
    country->state->set_engine_flag(gen1_badge_flag(4));
    const auto refusal = [&] { return request_field_move(*country, FieldMove::SURF).reason; };
    EXPECT_EQ(refusal(), "current_too_fast");
    // One of the two flags is not enough: the current gives way only when both 2512 and 2513 are
    // set.
    country->state->set_event_flag(2512);
    EXPECT_EQ(refusal(), "current_too_fast");
    country->state->set_event_flag(2513);
    EXPECT_EQ(refusal(), "");
}

} // namespace
} // namespace tavrel
