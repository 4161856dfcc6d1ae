/*
 * Walks through the real maps of the country, driven by short strings of directions such as "l5
 * u6", and compares where the player ends and what happened on the way. The fixture opens a world
 * at a given map and cell and enters the map, and a walker then plays it frame by frame. The story
 * it gathers is taken after a leg, so that a check speaks of the latest events. The last test
 * sends nobody anywhere and just watches the people for a long time.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/world/overworld/field/field_move_requests.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/overworld/party_sources.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/player/bicycle.h"
#include "game/world/overworld/world_api.h"
#include "game/world/rules/field/field_moves.h"
#include "game/world/script/script_result.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/party_summary.h"
#include "game/world/state/world_state.h"
#include "test_game/test_game.h"
#include "tests/world/walker.h"

/// Days in our country, with its real maps and scripts.
namespace tavrel {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::StartsWith;

constexpr MapId HOME{24, 6}, FENMOUTH{24, 4}, SALT_ROAD{24, 3};

class Journey : public testing::Test {
protected:
    Overworld& begin(MapId map, Cell cell) {
        // The country is built once and shared by the tests, since only the world opened on it
        // changes.
        static const TestGame country = TestGameBuilder::on_country("quenloe").build();
        // A second call replaces the world, so references and walkers from an earlier one must not
        // be used after it.
        api_ = Gen2WorldAPI::open(*country, map, cell);
        dispatch_map_entry(api_->world());
        return api_->world();
    }

private:
    std::unique_ptr<Gen2WorldAPI> api_;
};

TEST_F(Journey, LeadsFromTheBreakfastTableToTheGrass) {
    Overworld& world = begin(HOME, {4, 5});
    WorldWalker me(world);
    me.walk("d3");
    EXPECT_THAT(me.take_story(), ElementsAre("warp 24/4"));
    EXPECT_EQ(world.player.cell, (Cell{13, 6})) << "out of the door";

    // Six steps up from (8, 7) would end at y 1, but the way is cut short at y 3.
    me.walk("d l5 u6");
    EXPECT_EQ(world.player.cell, (Cell{8, 3})) << "nobody goes into the grass alone";
    // The scene is moved on by hand, which spares the test the story that would otherwise have to
    // come first.
    world.state->change([](WorldValues& v) { return v.map_scenes.set(FENMOUTH, 1), true; });
    // Three steps reach the top row at y 0, and the fourth crosses to the bottom row of the next
    // map, y 39.
    me.walk("u4");
    EXPECT_THAT(me.take_story(), ElementsAre("over the edge to 24/3"));
    EXPECT_EQ(world.player.cell, (Cell{8, 39}));

    me.walk("u3 l2 u5 l2");
    EXPECT_EQ(world.player.cell, (Cell{4, 31}));
    // The first step goes to y 32, and the second hops over the ledge at y 33 and lands on y 34.
    me.walk("d2");
    EXPECT_THAT(me.take_story(), ElementsAre("hop"));
    EXPECT_EQ(world.player.cell, (Cell{4, 34}));
    me.walk("u");
    EXPECT_EQ(world.player.cell, (Cell{4, 34})) << "ledges lead down only";

    me.walk("r2 u6 l");
    // Encounters are left to chance, so 240 steps in the grass are taken to make at least one all
    // but certain.
    for (int there = 0; there < 40; ++there) {
        me.walk("l3 r3");
    }
    EXPECT_THAT(me.take_story(), Contains(StartsWith("met ")));

    me.walk("r2 u3");
    EXPECT_THAT(me.take_story(), Contains("seen")) << "by a boy who wants to fight";
}

TEST_F(Journey, GoesOnWaterAndOnWheels) {
    Overworld& world = begin(SALT_ROAD, {10, 18});
    WorldWalker me(world);
    const auto frames_for = [&](std::string_view way) {
        const int before = me.frames();
        me.walk(way);
        return me.frames() - before;
    };
    // This step is not measured, so that whatever it takes to get going upwards does not count
    // towards the two that follow.
    frames_for("u");
    const int on_foot = frames_for("u2");
    world.state->set_engine_flag(badge_flag(3, true));
    PartySummary party;
    party.members = {{.species = 158, .moves = {Gen2WorldFieldMove::MOVE_SURF}}};
    set_party_summary(world, party);
    // The three steps down undo the three up. The step to the left meets water, so he only turns
    // towards it.
    me.walk("d3 l");
    ASSERT_EQ(world.player.facing, FACING_LEFT);
    EXPECT_EQ(request_field_move(world, FieldMove::SURF).reason, "");
    EXPECT_TRUE(complete_field_move(world, FieldMove::SURF));
    me.rest();
    EXPECT_EQ(world.player.cell, (Cell{9, 18}));
    // Of the four steps back, three are on water and the last one lands on (10, 18).
    me.walk("l3 r4");
    EXPECT_EQ(world.player.cell, (Cell{10, 18}));
    EXPECT_EQ(world.player.mode, MovementMode::WALK) << "he got off at the shore";

    EXPECT_TRUE(bike_request(world));
    me.walk("u");
    EXPECT_EQ(frames_for("u2") * 2, on_foot);
}

TEST_F(Journey, MeetsPeopleWhoKeepToTheirPlaces) {
    // A boy paces in the town, and somebody strolls on the road.
    for (const auto& [map, cell] : {std::pair{FENMOUTH, Cell{9, 9}}, {SALT_ROAD, Cell{9, 38}}}) {
        Overworld& world = begin(map, cell);
        WorldWalker me(world);
        std::set<int> walked;
        for (int frame = 0; frame < 6000; ++frame) {
            me.frame();
            for (const Gen2WorldObject& object : world.objects) {
                // Measured from the cell in the object's event, not from where it stood last, so a
                // slow drift out of its range is noticed.
                const Cell from_home = object.cell - object.event.cell;
                EXPECT_LE(std::abs(from_home.x), object.event.x_radius);
                EXPECT_LE(std::abs(from_home.y), object.event.y_radius);
                if (from_home != Cell{}) {
                    walked.insert(object.index);
                }
            }
        }
        // Exactly one index shows both that somebody did walk and that the others stayed at home.
        EXPECT_EQ(walked.size(), 1u) << map.number;
    }
}

} // namespace
} // namespace tavrel
