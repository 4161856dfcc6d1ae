#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/data/records/gen2_world_map.h"
#include "test_game/test_game.h"

namespace tavrel {

/// A map for a game in memory, drawn as text, a letter for each cell:
///
///     TestMap town({24, 7}, {"....",
///                            ".#w."});
///     town.events.objects = {{.cell = {3, 0}, .sprite = 4, .script = at.find("fisher")->second}};
///     add_map(cartridge, town);
///
///     .  land        w  tall grass   v  ledge down    D  door        T  tree to cut
///     #  wall        W  long grass   >  ledge right   P  pit         H  tree to headbutt
///     ~  water       i  ice          _  carpet down   C  counter     F  waterfall
///     @  whirlpool   ]  wall on its right side        p  a PC
///
/// In the first generation a letter is a tile: land, wall, water, grass, ledge down, door, counter
/// and tree work there too.
///
/// Width and height have to be even. A route on tileset 1 (0 in the first generation) unless the
/// test says otherwise; scripts lie in the bank of add_scripts().
struct TestMap : Gen2WorldMap {
    static constexpr int USUAL_TILESET = -1;

    TestMap(MapId id, std::vector<std::string> rows);

    /// Puts a map beside this one, and this one beside it. `shift` says where the first row or
    /// column of the other lies, in cells of this map; it has to be even.
    void join(Cell direction, TestMap& other, int shift = 0);

    std::vector<std::string> cells;
    Record more = {}; ///< fields of a stored map that have no other name here
};

void add_map(TestGameBuilder& cartridge, const TestMap& map);

/// A map of our country where the player can stand at {8, 8}. Where there is none, as in the first
/// generation, it becomes a meadow.
MapId place_to_stand(TestGameBuilder& cartridge);

/// The number of the block that shows these four cells, row by row. A tileset makes its blocks as
/// they are needed; a test may ask for one under a number that means something to the game.
int add_block(TestGameBuilder& cartridge, std::string_view cells,
              int tileset = TestMap::USUAL_TILESET, int number = 0);

} // namespace tavrel
