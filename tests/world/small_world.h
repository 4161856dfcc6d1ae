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
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/world_api.h"
#include "test_game/test_game.h"

namespace tavrel {

class Gen2ContentOverlay;
class Gen2WorldState;

/// Two maps, for tests that don't care which.
inline constexpr MapId HERE{1, 1}, THERE{1, 2};

/// A little country for one test. Maps are drawn as text, a letter for each cell:
///
///     SmallWorld country("quenloe");
///     country.map({1, 1}, {"....",
///                          ".#w."});
///     country.open({1, 1}, {0, 1});
///     country->player.cell;
///
/// test_maps.h lists the letters.
class SmallWorld {
public:
    explicit SmallWorld(std::string_view edition = "quenloe") : builder_(edition) {}

    /// `fields` are those of a stored map.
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
    Gen2ContentOverlay& content(); ///< for what mods change

private:
    TestGameBuilder builder_;
    std::unique_ptr<TestGame> game_;
    std::unique_ptr<Gen2WorldAPI> api_;
};

} // namespace tavrel
