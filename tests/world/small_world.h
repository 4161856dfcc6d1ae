#pragma once

#include <initializer_list>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/mod_hooks.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/records/gen2_world_tileset.h"
#include "game/world/overworld/gen1_companion.h"
#include "game/world/overworld/gen1_ports.h"
#include "game/world/overworld/map_object.h"
#include "game/world/overworld/world_api.h"
#include "test_game/test_game.h"

namespace tavrel {

/// A little country for one test. Maps are drawn as text, a letter for each cell:
///
///     SmallWorld country("quenloe");
///     country.map({1, 1}, {"....",
///                          ".#w."});
///     country.open({1, 1}, {0, 1});
///     country->player.cell;
///
///     .  land        w  tall grass   v  ledge down    D  door        T  tree to cut
///     #  wall        W  long grass   >  ledge right   P  pit         H  tree to headbutt
///     ~  water       i  ice          _  carpet down   C  counter     F  waterfall
///     @  whirlpool   ]  wall on its right side        p  a PC
///
/// In the first generation a letter is a tile: land, wall, water, grass, ledge down, door, counter
/// and tree work there too.
class SmallWorld {
public:
    explicit SmallWorld(std::string_view edition = "quenloe");

    /// Widths and heights have to be even. `fields` are those of a stored map.
    SmallWorld& map(MapId id, const std::vector<std::string>& rows, const Record& fields = {});

    /// For everything else that the cartridge has.
    TestGameBuilder& cartridge() { return builder_; }

    /// The number of the block with these four cells, row by row.
    int block(std::string_view cells);

    void open(MapId map, Cell cell, std::shared_ptr<Gen2WorldState> state = {},
              WorldParts parts = {});

    Overworld* operator->() { return &api_->world(); }
    Overworld& operator*() { return api_->world(); }
    Gen2WorldAPI& api() { return *api_; }
    const GameData& data();

private:
    void build();
    int code_of(char letter) const;

    bool gen1_;
    TestGameBuilder builder_;
    std::map<std::string, int, std::less<>> blocks_;
    std::unique_ptr<TestGame> game_;
    std::unique_ptr<Gen2WorldAPI> api_;
};

} // namespace tavrel
