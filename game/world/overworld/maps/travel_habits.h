#pragma once

#include "game/data/records/map_place.h"

namespace tavrel {

class GameData;
struct FlyRequest;
struct Overworld;
struct WarpEvent;

/// The warp on which one arrives, by its place in the list of its map; or why there is none.
struct WarpTarget {
    MapId map = {};
    int index = 0;
    const char* reason = nullptr;
};

/// In what the generations differ when the player goes from map to map.
struct TravelHabits {
    static const TravelHabits& of(const GameData& data);

    // Warps

    /// Whether the floor under a warp lets the player through.
    bool (*lets_warp)(const Overworld& world, Cell cell);

    WarpTarget (*leads_to)(const Overworld& world, const WarpEvent& warp);

    bool warps_lead_back;       ///< some do, to the warp from which one came
    bool walls_push_into_warps; ///< a step that is refused may end in the warp underfoot
    bool doors_let_out;         ///< whoever comes through one takes a step down by himself

    /// Between rooms that look alike a warp leads to the cell that one leaves.
    bool alike_rooms_keep_the_place;

    // Coming onto a map

    bool last_map_is_kept;        ///< the last one under the open sky, to which doors lead back
    bool maps_have_reload_flags;  ///< events that are forgotten whenever a map is loaded
    bool strength_ends_with_maps; ///< and so do the orders to ride
    bool towns_open_on_arrival;   ///< for flights; otherwise scripts open them

    /// A road for riders puts everybody on the bicycle; otherwise certain cells do.
    bool riding_roads_mount;

    // Escapes

    /// Why nobody gets out of here by a rope or a hole, or null.
    const char* (*no_way_out)(const Overworld& world);

    FlyRequest (*places_to_fly)(const Overworld& world);

    bool one_refuge; ///< all escapes lead to the town where the player last rested

    // What a map is called and plays

    bool signs_greet;        ///< with the name of a place that is entered
    bool songs_follow_story; ///< those of some maps; otherwise each has one for good
};

} // namespace tavrel
