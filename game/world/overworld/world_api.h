#pragma once

#include <memory>

#include "game/data/records/map_place.h"
#include "game/world/overworld/gen1_ports.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/people/gen1_companion.h"

namespace tavrel {

class Gen2WorldState;
struct Gen2WorldSnapshot;

/// What the rest of the game brings into a world; all of it may be missing.
struct WorldParts {
    std::shared_ptr<const Gen2Rules> rules; ///< the run's own
    ModHooks* mods = nullptr;

    // First generation
    std::unique_ptr<Gen1Scripts> gen1_scripts;
    std::unique_ptr<Gen1Companion> companion;
};

/// Opens and owns a running overworld; its operations are the free functions beside this header.
///
/// After opening, the host sets the seed and the sources of chance, the clock, the hour for the
/// objects and the callbacks for sounds, and then calls dispatch_map_entry(): opening runs no
/// script. Worlds share nothing, so any number can be open at once.
class Gen2WorldAPI {
public:
    /// Null where the map or its tileset is missing. The player stands on the nearest cell of the
    /// map. The state is taken as it is; without one the world begins with an empty one.
    static std::unique_ptr<Gen2WorldAPI> open(const GameData& data, MapId map, Cell start = {},
                                              std::shared_ptr<Gen2WorldState> state = {},
                                              WorldParts parts = {});

    /// Goes on where a game was saved; null if that place cannot be. The world gets a state of its
    /// own: what happens from now on does not reach the save.
    static std::unique_ptr<Gen2WorldAPI> open_snapshot(const GameData& data,
                                                       const Gen2WorldSnapshot& snapshot,
                                                       WorldParts parts = {});

    Gen2WorldSnapshot snapshot() const;

    Overworld& world() { return world_; }
    const Overworld& world() const { return world_; }

private:
    Gen2WorldAPI(const GameData& data, const Gen2WorldMap& map, Cell start,
                 std::shared_ptr<Gen2WorldState> state, WorldParts parts);

    Overworld world_;
};

// Who plays, set whenever the save changes

/// False for a number that no trainer has.
bool set_player_id(Overworld& world, int id);

/// The girl exists in the third edition of the second generation only.
void set_player_gender(Overworld& world, bool female);
int walking_sprite(const Overworld& world);

} // namespace tavrel
