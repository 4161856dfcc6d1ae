#pragma once

#include <cstdint>
#include <vector>

#include "game/data/records/map_place.h"
#include "game/gen3/world/directions.h"
#include "game/gen3/world/event_format.h"
#include "game/gen3/world/weather_format.h"

/// A map of the third generation. Scripts are named by their places in the cartridge, 0 for none;
/// cells are counted from the map's own corner.
namespace tavrel {

/// The map beside this one. `offset` says where its first column or row lies, in cells of this map.
struct Gen3Connection {
    Gen3Side side = Gen3Side::NONE;
    int offset = 0;
    MapId map;
};

/// From what an object of the field is made.
struct Gen3ObjectTemplate {
    int local_id = 0; ///< by which scripts name it
    int graphics_id = 0;
    int kind = 0; ///< Gen3EventFormat::CLONE for one that takes the rest from `target`
    Cell cell;
    int elevation = 0;
    int movement_type = 0;
    Cell movement_range; ///< how far it walks, by axis
    int trainer_type = 0;
    int sight_or_berry_tree = 0; ///< how far a trainer sees, or the number of a tree
    int script = 0;
    int flag = 0; ///< hides it while set

    // Of a clone: the map that it is borrowed from, and the number of its row there, from 1.
    MapId target;
    int target_row = 0;
    bool is_clone() const { return kind == Gen3EventFormat::CLONE; }
};

struct Gen3WarpEvent {
    Cell cell;
    int elevation = 0;
    MapId map;    ///< Gen3EventFormat names two that are no maps
    int warp = 0; ///< the warp there on which one arrives
};

/// Runs when somebody steps on it while the variable holds the value. Without a script the variable
/// is the number of a weather.
struct Gen3CoordEvent {
    Cell cell;
    int elevation = 0;
    int variable = 0, value = 0, script = 0;
};

/// A sign, a hidden item, a place for a secret base.
struct Gen3BackgroundEvent {
    Cell cell;
    int elevation = 0;
    int kind = 0;
    int script = 0;
    std::int64_t secret_base = 0;
};

/// A script that runs by itself. Types 2 and 4 choose one by the first condition that holds.
struct Gen3MapScript {
    struct Condition {
        int variable = 0, value = 0, script = 0;
    };
    int type = 0, script = 0;
    std::vector<Condition> conditions;
};

struct Gen3Map {
    MapId id;
    int width = 0, height = 0;
    int border_width = 0, border_height = 0;
    int layout_id = 0; ///< by which some rules know a place
    int music = 0, type = 0, region_section = 0;
    Gen3Weather weather = Gen3Weather::NONE;
    bool allow_running = false, allow_cycling = false, allow_escaping = false; ///< not in FP
    bool show_name = false;

    std::vector<Gen3Connection> connections;
    std::vector<Gen3ObjectTemplate> objects;
    std::vector<Gen3WarpEvent> warps; ///< by their numbers
    std::vector<Gen3CoordEvent> coords;
    std::vector<Gen3BackgroundEvent> backgrounds;
    std::vector<Gen3MapScript> scripts;

    // By which the cartridge's data knows what the map is drawn from.
    int layout = -1, primary_tileset = -1, secondary_tileset = -1;

    bool contains(Cell cell) const {
        return cell.x >= 0 && cell.y >= 0 && cell.x < width && cell.y < height;
    }
};

/// The words of a map's cells and of the border around it, row by row.
struct Gen3MapBlocks {
    std::vector<std::uint16_t> blocks, border;
};

} // namespace tavrel
