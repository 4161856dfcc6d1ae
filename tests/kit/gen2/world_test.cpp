/*
 * Imports the maps of three cartridges and walks them from one starting cell, by steps, ledges,
 * warps, lifts and connections between maps. Wanderer does the whole search in its constructor,
 * with a queue of spots still to leave and a set of spots already seen; its public methods just
 * read that set. The test then asks for each warp, sign and object on the visited maps whether the
 * player can get at it. Unvisited maps are not examined, so the minimum number of maps guards
 * against a walk that ends early.
 */
#include <gtest/gtest.h>

#include <deque>
#include <set>
#include <tuple>

#include "cartridge_kit/imported_cartridge.h"
#include "game/data/world/map_data.h"
#include "game/import/text/gen2_text_stream.h"
#include "test_game/test_game.h"

namespace tavrel {
namespace {

constexpr int CUT_TREE = 0x12, HOP_DOWN = 0xA3, COUNTER = 0x90;

// The high digit of the code gives the kind of cell and the low one the exceptions. So 0x07 and
// 0x15 block, while 0x23 and all of 0x70 to 0x7F can be entered. CUT_TREE would fall under the
// blocked low digit 2, but counts as passable. A counter, 0x90, is not land.
bool is_land(int code) {
    const int low = code & 7;
    switch (code >> 4) {
        case 0:
            return low != 7;
        case 1:
            return code == CUT_TREE || (low != 2 && low != 5);
        case 2:
            return low == 3;
        case 7:
        case 10:
            return true;
        default:
            return false;
    }
}

/// From doors, stairs and caves one takes a step down, whatever is there.
bool leads_down(int code) {
    return code == 0x71 || code == 0x79 || code == 0x7A || code == 0x7B;
}

bool is_warp(int code) {
    return code >> 4 == 7;
}

/// Walks wherever the player can, from the bed on. People and things stand in the way.
class Wanderer {
public:
    using Spot = std::tuple<const Gen2WorldMap*, int, int>;

    // The search is breadth first: leave() appends spots through visit(), which accepts each one
    // once, so the queue runs dry when nothing new can be reached.
    explicit Wanderer(const GameData& data) : data_(data) {
        visit(data.maps().world_map(24, 7), 3, 3);
        while (!open_.empty()) {
            // The spot is copied, not referenced, because pop_front() destroys the element before
            // leave() uses it.
            const auto [map, x, y] = open_.front();
            open_.pop_front();
            leave(*map, x, y);
        }
    }

    bool was_at(const Gen2WorldMap& map, int x, int y) const {
        // Maps are told apart by address, so the argument must be the very object that GameData
        // hands out, not a copy.
        return seen_.contains({&map, x, y});
    }

    /// Whether one could stand before it, or across a counter.
    bool reaches(const Gen2WorldMap& map, int x, int y) const {
        for (const auto& [dx, dy] : {std::pair(0, 1), {0, -1}, {1, 0}, {-1, 0}}) {
            // With a person at (5, 3) and a counter at (5, 4), it is enough to have stood at (5,
            // 5).
            const bool counter = map.collision_at(x + dx, y + dy) == COUNTER;
            if (was_at(map, x + dx, y + dy) || (counter && was_at(map, x + 2 * dx, y + 2 * dy))) {
                return true;
            }
        }
        // Standing on the cell itself also counts, as it does for a warp that was walked into.
        return was_at(map, x, y);
    }

    std::set<const Gen2WorldMap*> maps() const {
        std::set<const Gen2WorldMap*> maps;
        for (const auto& [map, x, y] : seen_) {
            maps.insert(map);
        }
        return maps;
    }

private:
    void visit(const Gen2WorldMap* map, int x, int y) {
        // ASSERT returns from this visit alone; the walk goes on with the other spots.
        ASSERT_NE(map, nullptr);
        for (const ObjectEvent& object : map->events.objects) {
            if (object.cell == Cell{x, y}) {
                return;
            }
        }
        // Land is tested before the insertion, or walls would enter seen_ and count as visited.
        // The second part of the result is true just for a new spot, which keeps each spot from
        // being queued twice.
        if (is_land(map->collision_at(x, y)) && seen_.insert({map, x, y}).second) {
            open_.emplace_back(map, x, y);
        }
    }

    /// A lift leads to wherever one can enter it.
    void leave_lift(const Gen2WorldMap& lift) {
        constexpr int LIGHTHOUSE_GROUP = 24, MAPS = 13;
        // A lift's own warps name no destination, so the search runs backwards: a warp in this
        // group that leads into the lift is also a place to get out.
        for (int number = 1; number <= MAPS; ++number) {
            const Gen2WorldMap* there = data_.maps().world_map(LIGHTHOUSE_GROUP, number);
            for (const WarpEvent& warp : there->events.warps) {
                if (warp.map == lift.id()) {
                    visit(there, warp.cell.x, warp.cell.y);
                }
            }
        }
    }

    void leave(const Gen2WorldMap& map, int x, int y) {
        constexpr int BACK = 255;
        for (const WarpEvent& warp : map.events.warps) {
            if (warp.cell == Cell{x, y}) {
                EXPECT_TRUE(is_warp(map.collision_at(x, y))) << map.name << " " << x << " " << y;
                if (warp.destination == BACK) {
                    leave_lift(map);
                    // 255 is a marker and not an index, so it must not reach the lookup below.
                    continue;
                }
                const Gen2WorldMap* there = data_.maps().world_map(warp.map.group, warp.map.number);
                const Cell door =
                    there->events.warps.at(static_cast<std::size_t>(warp.destination - 1)).cell;
                visit(there, door.x, door.y);
                // This reads as "if the arrival leads down, the cell below is land". Arriving at
                // (4, 7) on code 0x71 requires land at (4, 8).
                EXPECT_TRUE(!leads_down(there->collision_at(door.x, door.y)) ||
                            is_land(there->collision_at(door.x, door.y + 1)))
                    << there->name << " " << door.x << " " << door.y << " leads into a wall";
            }
        }
        if (map.collision_at(x, y) == HOP_DOWN) {
            // The hop passes over the cell directly below and lands two cells down.
            visit(&map, x, y + 2);
        }
        for (const Cell side : DIRECTIONS) {
            const auto [dx, dy] = side;
            const int to_x = x + dx, to_y = y + dy;
            if (to_x >= 0 && to_y >= 0 && to_x < map.collision_width &&
                to_y < map.collision_height) {
                visit(&map, to_x, to_y);
                continue;
            }
            for (const MapConnection& connection : map.connections) {
                // From here on the step leaves the map, and just the connections on that side
                // apply.
                if (connection.direction != side) {
                    continue;
                }
                const Gen2WorldMap* there =
                    data_.maps().world_map(connection.map.group, connection.map.number);
                const int shift_x = connection.x_offset, shift_y = connection.y_offset;
                // The axis of the step starts at the near edge of the other map, and the other
                // axis is shifted by the connection's offset. Going east from y = 5 with a
                // y_offset of -2 arrives at (0, 3); going west arrives at the last column instead.
                visit(there,
                      dx == 0  ? x + shift_x
                      : dx < 0 ? there->collision_width - 1
                               : 0,
                      dy == 0  ? y + shift_y
                      : dy < 0 ? there->collision_height - 1
                               : 0);
            }
        }
    }

    // Kept as a reference, so the game data must outlive the Wanderer; the spots also point to its
    // maps.
    const GameData& data_;
    std::set<Spot> seen_;
    std::deque<Spot> open_;
};

TEST(Country, OneCanWalkEverywhereAndSpeakToEveryone) {
    for (const char* id : {"belvan", "corrith", "quenloe"}) {
        SCOPED_TRACE(id);
        const ImportedCountry imported = import_country_maps(id);
        ASSERT_TRUE(imported) << imported.message;
        const TestGame game(imported.cache);
        const Wanderer wanderer(*game);
        EXPECT_GE(wanderer.maps().size(), 21u);
        for (const Gen2WorldMap* map : wanderer.maps()) {
            const auto all_reached = [&, map](const auto& events, const char* what) {
                for (const auto& event : events) {
                    const auto [x, y] = event.cell;
                    EXPECT_TRUE(wanderer.reaches(*map, x, y))
                        << map->name << ": " << what << " at " << x << " " << y;
                }
            };
            all_reached(map->events.warps, "warp");
            all_reached(map->events.bg_events, "sign");
            all_reached(map->events.objects, "object");
        }
    }
}

} // namespace
} // namespace tavrel
