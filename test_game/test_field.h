#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "game/data/records/gen3_map.h"
#include "test_game/test_game.h"

namespace tavrel {

/// A map of the third generation for a game in memory, drawn as text, a letter for each cell:
///
///     TestFieldMap meadow({0, 1}, {"..ww",
///                                  ".#.v"});
///     meadow.events.objects = {{.local_id = 1, .graphics_id = 5, .cell = {3, 0}}};
///     const TestGame game = field_game("thessol", {meadow});
///
///     .  land        w  tall grass   ^ v < >  ledges   D  door
///     #  wall        W  long grass   s        sand     ~  water
///     _  puddle      ,  land at every height
///
/// Other letters mean nothing until the test gives them a ground. Walls and all land but the last
/// lie at elevation 3, water at 1.
struct TestFieldMap {
    struct Ground {
        int behavior = 0;
        int collision = 0;
        int elevation = 3;
        int metatile = -1; ///< its number, if that matters; below 256 each has its own behaviour
    };

    TestFieldMap(MapId id, std::vector<std::string> rows);

    std::vector<std::string> rows;
    std::map<char, Ground> letters;

    /// Scripts of trainers by their places: all that they hold is a battle.
    struct Battle {
        int mode = 0, trainer = 0;
    };
    std::map<int, Battle> battles;

    /// Objects, warps, connections, scripts and whatever else a map says of itself.
    Gen3Map events;
};

/// The maps on a cartridge where everything can be seen. It has 240 object graphics of 16 x 32
/// pixels: people, who stand and walk for ever, and some things (the trees 82 and 95, the rocks 86
/// and 96, berries from 10 on), whose animations come to an end. Every field effect has a template,
/// and objects of each type look and move as they do in the editions.
TestGameBuilder field_cartridge(std::string_view edition, const std::vector<TestFieldMap>& maps);
TestGame field_game(std::string_view edition, const std::vector<TestFieldMap>& maps);

} // namespace tavrel
