/*
 * Builds the scene of a small world and checks which blocks, figures and player it takes in. Two
 * meadows of 20 by 20 cells lie side by side; the test then changes one thing at a time, such as
 * the view, a flag, the hour or the player, and builds the scene anew. The counts build on each
 * other, so the steps cannot be reordered freely.
 */
#include "game/world/screen/map/world_scene.h"

#include <gtest/gtest.h>

#include "game/data/records/gen2_world_map.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/people/object_clock.h"
#include "game/world/overworld/player/player_steps.h"
#include "game/world/state/world_state.h"
#include "tests/data/stored_values.h"
#include "tests/world/small_world.h"

namespace tavrel {
namespace {

constexpr MapId NEXT{1, 2};

TEST(WorldScene, TakesInWhatTheScreenShows) {
    const std::vector<std::string> meadow(20, std::string(20, '.'));
    Record joined = parsed_record(R"({"connections": [{"direction": "west", "map_group": 1,
        "map_number": 2}], "events": {"objects": [{"sprite": 1, "x": 8, "y": 8},
                                                  {"sprite": 9, "x": 9, "y": 8}]}})");
    SmallWorld country;
    // Sprite 1 alone is known, so the object with sprite 9 gets no figure.
    country.cartridge().section(RomCache::OVERWORLD_SPRITES,
                                List{Record{{"number", 1}, {"type", 1}, {"tiles", 24}}});
    // Of these three, the first is there at any time, the second while flag 9 is clear, the third
    // from 20 to 21 o'clock.
    country.map(HERE, meadow, joined).map(NEXT, meadow, parsed_record(R"({"events": {"objects": [
            {"sprite": 1, "x": 18, "y": 8}, {"sprite": 1, "x": 18, "y": 9, "event_flag": 9},
            {"sprite": 1, "x": 18, "y": 10, "hour_1": 20, "hour_2": 21}]}})"));
    auto state = std::make_shared<Gen2WorldState>();
    state->set_event_flag(9);
    country.open(HERE, {4, 8}, state);
    country->player.cell += RIGHT;
    start_player_step(*country, RIGHT, 8);

    const WorldScene scene = world_scene(*country);
    // The cell is already (5, 8), but the scene still shows (4, 8): 64 and 128 map pixels, less
    // the player's place at (64, 64), give (0, 64).
    EXPECT_EQ(scene.corner, (PointF{0, 64})) << "the step has only begun";
    EXPECT_EQ(scene.block_at({0, 2}).map, country->map);
    EXPECT_FALSE(scene.block_at({-4, 2}).map);
    EXPECT_TRUE(world_scene(*country, 0, 128).block_at({-4, 2}).map) << "while lines sway";
    ASSERT_TRUE(scene.player);
    EXPECT_EQ(scene.player->pixel, (Point{64, 64}));
    EXPECT_EQ(scene.player->cells, (PointF{4, 8}));
    ASSERT_EQ(scene.figures.size(), 1u) << "nobody without a sprite";
    EXPECT_EQ(scene.figures[0].pixel, (Point{128, 128}));

    country->view_pixels = {320, 240};
    const WorldScene wide = world_scene(*country);
    ASSERT_EQ(wide.figures.size(), 2u) << "and whoever is seen on the next map";
    // The western map is 20 cells wide, so x 18 there is -2 here, and -2 times 16 is -32.
    EXPECT_EQ(wide.figures[1].pixel, (Point{-32, 128}));
    EXPECT_EQ(wide.block_at({-1, 4}).map, country->map) << "the handheld held that much of it";
    country->state->set_event_flag(9, false);
    EXPECT_EQ(world_scene(*country).figures.size(), 3u) << "who comes there later, too";
    set_object_time(*country, 20, Gen2WorldPalette::TIME_NIGHT);
    EXPECT_EQ(world_scene(*country).figures.size(), 4u);
    country->player.cell = {0, 8};
    clear_player_step(*country);
    EXPECT_EQ(world_scene(*country).block_at({-4, 4}).map->number, NEXT.number);
    country->player_object->deleted = true;
    EXPECT_FALSE(world_scene(*country).player);
}

} // namespace
} // namespace tavrel
