/*
 * Times and follows the ways in which a first-generation map is left: through a door, down a hole,
 * by flying, escaping or losing the last creature, and checks that turns are redrawn. Gen1Country
 * offers a room, the map behind its door and a town, with landing cells that differ between
 * falling and flying. Tests start a journey on the stage and then step single frames with frame_of
 * until a condition holds, so a count begins where the one before it ended.
 */
#include "game/world/screen/map/gen1_journeys.h"

#include <gtest/gtest.h>

#include "game/world/overworld/maps/map_identity.h"
#include "game/world/overworld/view.h"
#include "game/world/screen/battles/battle_end.h"
#include "game/world/screen/map/journeys.h"
#include "tests/data/stored_values.h"
#include "tests/world/screen/played_world.h"

namespace tavrel {
namespace {

constexpr MapId ROOM{0, 40}, TOWN{0, 3};

/// A room with a door, a hole in its floor, and a town to fly to.
struct Gen1Country : SmallWorld {
    Gen1Country() : SmallWorld("tarsel") {
        map(ROOM, {"....", ".D..", "....", "...."}, parsed_record(R"({"events": {
            "warps": [{"x": 1, "y": 1, "destination": 0, "map_number": 41}],
            "dungeon_holes": [{"x": 2, "y": 2, "destination": 3}]}})"));
        // Map 41 lies behind the room's door, and map 3 is TOWN, the destination of both the hole
        // and the flight.
        for (const int room : {41, 3}) {
            map({0, room}, {"....", ".D..", "....", "...."},
                parsed_record(R"({"events": {"warps": [{"x": 1, "y": 1}]}})"));
        }
        cartridge()
            .manifest("town_map", parsed_record(R"({"fly_warps": [{"map": 3, "x": 2, "y": 1}]})"))
            .manifest(
                "special_warps",
                parsed_record(R"({"dungeon_warps": [{"map": 3, "warp": 1, "x": 3, "y": 3}]})"));
    }
};

/// The frame in which something becomes true, counted from now.
template <typename Holds>
int frame_of(PlayedWorld& game, const Holds& holds) {
    // The condition is tried before a frame is run, so one that already holds gives 0. After 2000
    // frames the answer is -1, which matches no expected count.
    for (int frame = 0; frame < 2000; ++frame) {
        if (holds()) {
            return frame;
        }
        game.frames(1);
    }
    return -1;
}

TEST(Gen1Journeys, ADoorFadesToBlackAndTheNextMapAppears) {
    Gen1Country country;
    PlayedWorld game(country, ROOM, {1, 1});
    const int& order = game.stage().fade_order;
    leave_map(game.stage());
    // The differences turn counts into frames since the start: 249 comes at 9, 255 at 25, the new
    // map at 36, order 228 at 41, and the fade ends 13 later, at 54.
    EXPECT_EQ(frame_of(game, [&] { return order == 249; }), 9);
    EXPECT_EQ(frame_of(game, [&] { return order == 255; }), 25 - 9);
    EXPECT_EQ(frame_of(game, [&] { return game.world().map->number == 41; }), 36 - 25);
    const int outside = 41, appears = frame_of(game, [&] { return order == 228; }) + 36;
    EXPECT_EQ(appears, outside);
    EXPECT_EQ(frame_of(game, [&] { return !game.stage().map_fade.running(); }), 13);
}

// Even where a defeat costs nothing, in the professor's lab: all have been buried by then.
TEST(Gen1Journeys, TheLastLossEndsARunWithOneCatchPerArea) {
    for (const MapId map : {TOWN, ROOM}) {
        Gen1Country country;
        auto save = std::make_shared<Gen2SaveData>();
        save->run_rules = std::make_shared<Gen2Rules>();
        save->run_rules->set_challenge(Gen2Rules::CHALLENGE_BRENNOCK);
        Gen2SaveMon fallen;
        fallen.species = 1;
        save->party = {fallen};
        PlayedWorld game(country, map, {1, 2}, save);
        FoughtBattle lost;
        lost.report.ok = true;
        lost.report.outcome = BattleOutcome::LOST;
        end_battle(game.stage(), std::move(lost));
        game.read();
        EXPECT_TRUE(save->party.empty());
        EXPECT_TRUE(save->brennock.run_over()) << map.number;
    }
}

TEST(Gen1Journeys, NothingLiesOnSelect) {
    Gen1Country country;
    PlayedWorld game(country, ROOM, {1, 1});
    game.press(Button::SELECT);
    game.frames(20);
    EXPECT_FALSE(game.stage().overlays.is_open(OverlaySlot::START_MENU));
    game.press(Button::START);
    game.frames(20);
    EXPECT_TRUE(game.stage().overlays.is_open(OverlaySlot::START_MENU));
}

// The turn appears one pass after the press, when nothing else may move.
TEST(Gen1Journeys, AMereTurnIsSeen) {
    Gen1Country country;
    PlayedWorld game(country, ROOM, {3, 0});
    game.frames(4);
    int seen = player_drawn_facing(game.world());
    game.stage().redraw = false;
    game.hold(Button::LEFT, 1);
    for (int frame = 0; frame < 8; ++frame) {
        const int now = player_drawn_facing(game.world());
        // Whenever the drawn facing changes, a redraw must be wanted in that same pass. The flag
        // is cleared after each look so that an old wish cannot hide a missing one.
        EXPECT_TRUE(now == seen || game.stage().redraw) << frame;
        seen = now;
        game.stage().redraw = false;
        game.frames(1);
    }
    EXPECT_EQ(seen, FACING_LEFT);
}

TEST(Gen1Journeys, WhoeverTurnsToAWallOnTheWayIsSeenLookingAtIt) {
    Gen1Country country;
    // In the corner {3, 0} both up and right are blocked, so neither button moves the player and
    // the turn alone has to ask for the redraw.
    PlayedWorld game(country, ROOM, {3, 0});
    game.hold(Button::UP, 20);
    game.look();
    game.hold(Button::RIGHT, 2); // a thumb slides over the cross
    EXPECT_EQ(game.world().player.facing, FACING_RIGHT);
    EXPECT_TRUE(game.stage().redraw);
}

TEST(Gen1Journeys, ThePlayerIsSeenFallingAndFlying) {
    Gen1Country country;
    PlayedWorld game(country, ROOM, {2, 2});
    const auto travel = [&] {
        // The pose is gone once the journey ends, so it is gathered frame by frame.
        bool seen = false;
        const int frames = frame_of(game, [&] {
            seen |= game.stage().effects.player_pose().has_value();
            return !game.stage().map_fade.running();
        });
        EXPECT_TRUE(seen);
        EXPECT_FALSE(game.stage().effects.player_pose());
        return frames;
    };
    leave_map(game.stage(), true);
    EXPECT_GT(travel(), 60);
    EXPECT_EQ(map_id(game.world()), TOWN);
    // The fall ends on the cell given by dungeon_warps, not on the hole's own {2, 2}.
    EXPECT_EQ(game.world().player.cell, (Cell{3, 3}));

    start_gen1_journey(game.stage(), Gen1Journey::FLY, TOWN.number);
    EXPECT_GT(travel(), 200);
    EXPECT_EQ(game.world().player.cell, (Cell{2, 1}));

    start_gen1_journey(game.stage(), Gen1Journey::ESCAPE);
    travel();
    EXPECT_EQ(game.world().player.cell, (Cell{2, 1})) << "there was nothing to escape by";
}

} // namespace
} // namespace tavrel
