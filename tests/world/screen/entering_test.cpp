/*
 * Checks in which order a map comes to life when the player enters it over its edge or through a
 * door: its callback first, its scene once the player has arrived, and an event on the first cell
 * only for someone who walked in. Yard holds two maps with three small scripts, each of which
 * leaves a trace, a changed block or an event flag, that the test can look for.
 */
#include <gtest/gtest.h>

#include "game/world/overworld/events/dispatch.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/state/world_state.h"
#include "test_game/test_maps.h"
#include "test_game/test_scripts.h"
#include "tests/world/screen/played_world.h"

namespace tavrel {
namespace {

// These repeat the 40, 101 and 102 written in the script text below and must change with it.
constexpr int WALL = 40, STEPPED = 101, SCENE = 102;

/// A road that leads over its edge, and through a door, into a yard whose callback builds a wall.
struct Yard : SmallWorld {
    Yard() {
        add_block(cartridge(), "####", TestMap::USUAL_TILESET, WALL);
        const auto at = add_scripts(cartridge(), R"(
script furnish
    changeblock 0 0 40
    endcallback
script stepped
    setevent 101
    end
script scene
    setevent 102
    end
)");
        const auto place = [](Cell cell, Record more) {
            more["x"] = cell.x;
            more["y"] = cell.y;
            return more;
        };
        const auto door = [&](MapId map, Cell cell) {
            return List{place(
                cell, {{"destination", 1}, {"map_group", map.group}, {"map_number", map.number}})};
        };
        map(HERE, {"....", "....", "..D.", "...."},
            {{"connections", List{Record{{"direction", "north"},
                                         {"map_group", THERE.group},
                                         {"map_number", THERE.number},
                                         {"x_offset", 0}}}},
             {"events", Record{{"warps", door(THERE, {2, 2})}}}});
        // With an offset of 0, walking north from {1, 0} leads to {1, 3}, the bottom row, where
        // the coord event lies. The door leads to {2, 2} instead.
        map(THERE, {"....", "....", "..D.", "...."},
            {{"events",
              Record{{"bank", SCRIPT_BANK},
                     {"warps", door(HERE, {2, 2})},
                     {"coord_events", List{place({1, 3}, {{"script", at.at("stepped")}})}}}},
             {"scripts",
              Record{{"bank", SCRIPT_BANK},
                     {"callbacks", List{Record{{"type", 1}, {"script", at.at("furnish")}}}},
                     {"scenes", List{Record{{"id", 0}, {"script", at.at("scene")}}}}}}});
    }
};

bool set(PlayedWorld& game, int flag) {
    return game.world().state->is_event_flag_active(flag);
}

TEST(Entering, AMapIsFurnishedBeforeItIsSeen) {
    for (const bool door : {false, true}) {
        SCOPED_TRACE(door ? "through a door" : "over the edge");
        Yard yard;
        PlayedWorld game(yard, HERE, door ? Cell{2, 1} : Cell{1, 0});
        game.turn(door ? Button::DOWN : Button::UP);
        game.hold(door ? Button::DOWN : Button::UP, 4);
        // Single frames, so that the checks below see the new map in the first frame it is there.
        for (int frame = 0; frame < 100 && map_id(game.world()) == HERE; ++frame) {
            game.frames(1);
        }
        ASSERT_EQ(map_id(game.world()), THERE);
        EXPECT_EQ(game.world().changes.blocks, (std::map<Cell, int>{{{0, 0}, WALL}}));
        EXPECT_FALSE(set(game, SCENE)) << "the player has not arrived yet";
        game.frames(60);
        EXPECT_TRUE(set(game, SCENE));
        EXPECT_EQ(set(game, STEPPED), !door) << "the first cell counts for whoever walks on";
    }
}

} // namespace
} // namespace tavrel
