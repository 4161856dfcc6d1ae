/*
 * Divides a map into parts within which one can walk to and fro, and lists the one-way steps
 * between them, for a given set of field moves. MapFacts first gathers what the moves do not
 * change: collision codes, walls and gates by cell, and which move each boulder or rock needs.
 * Local then decides cell by cell what can be walked on with the moves at hand, floods those cells
 * into numbered parts, and looks for hops and one-sided walls that lead from one part to another.
 */
#include "game/world/catalogue/map_labels.h"

#include <algorithm>
#include <array>
#include <set>

#include "game/data/game_data.h"
#include "game/world/overworld/ground/ground_habits.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/rules/field/collision.h"
#include "game/world/rules/field/field_moves.h"

namespace tavrel {

namespace {

using namespace Gen2WorldFieldMove;

// The position of a move here is its bit in Moves: MOVE_SURF is bit 0, MOVE_ROCK_SMASH bit 5. A
// new order changes the masks, so they have to come from bit_of().
constexpr int GATE_MOVES[] = {MOVE_SURF,      MOVE_CUT,      MOVE_WHIRLPOOL,
                              MOVE_WATERFALL, MOVE_STRENGTH, MOVE_ROCK_SMASH};
constexpr Cell STEPS[] = {UP, DOWN, LEFT, RIGHT};

} // namespace

// A move outside GATE_MOVES gives 0, which adds nothing to a mask. MOVE_WHIRLPOOL, third in the
// list, gives 1 << 2 = 4.
Gen2WorldReachability::Moves Gen2WorldReachability::bit_of(int move) {
    const auto* found = std::ranges::find(GATE_MOVES, move);
    return found == std::end(GATE_MOVES) ? 0 : static_cast<Moves>(1 << (found - GATE_MOVES));
}

Gen2WorldReachability::MapFacts::MapFacts(const GameData& data, const Gen2WorldMap& map,
                                          const Gen2WorldStory& story,
                                          std::span<const std::pair<Cell, int>> story_gates)
    : ground(data, map) {
    const auto size = static_cast<std::size_t>(map.collision_width) *
                      static_cast<std::size_t>(map.collision_height);
    codes.reserve(size);
    // Row by row, as index() counts: on a map 20 wide, cell (3, 2) is entry 2 * 20 + 3 = 43. Local
    // looks its cells up by the same sum.
    for (int y = 0; y < map.collision_height; ++y) {
        for (int x = 0; x < map.collision_width; ++x) {
            codes.push_back(collision_code_at(ground, {x, y}));
        }
    }
    for (const int code : codes) {
        counters.push_back(ground.tileset && ground.habits.is_counter(ground, code) ? 0 : -1);
    }
    walls.resize(size);
    gates.assign(size, -1);
    only_block.resize(size);
    if (const auto standing = story.walls.find(map.id()); standing != story.walls.end()) {
        for (const Cell cell : standing->second) {
            // index() checks nothing, so a cell off the map would mark a wrong entry or run past
            // the end.
            if (holds(cell)) {
                walls[index(cell)] = 1;
            }
        }
    }
    for (const auto& [cell, gate] : story_gates) {
        // Where two gates name the same cell, the later one replaces the earlier.
        if (holds(cell)) {
            gates[index(cell)] = gate;
            // Holds if each closing list begins with a BLOCK condition; front() needs every list
            // to have at least one entry.
            only_block[index(cell)] =
                std::ranges::all_of(story.gates[gate].closing, [](const Conditions& closing) {
                    return closing.front().kind() == Condition::Kind::BLOCK;
                });
        }
    }
    for (const ObjectEvent& object : map.events.objects) {
        const int move =
            object.movement == Gen2WorldObject::MOVEMENT_STRENGTH_BOULDER ? MOVE_STRENGTH
            : object.movement == Gen2WorldObject::MOVEMENT_SMASHABLE_ROCK ? MOVE_ROCK_SMASH
                                                                          : 0;
        if (move != 0 && holds(object.cell)) {
            moved.emplace_back(object.cell, bit_of(move));
            tested |= bit_of(move);
        }
    }
    // Each code depends on one move at most, so trying the moves singly against none finds those
    // that matter. The set spares asking again for every cell with the same code.
    for (const int code : std::set<int>(codes.begin(), codes.end())) {
        for (const int move : GATE_MOVES) {
            if (ground.tileset && standable(code, bit_of(move)) != standable(code, 0)) {
                tested |= bit_of(move);
            }
        }
    }
}

// Water needs exactly one move, by its kind: a waterfall asks for MOVE_WATERFALL, without asking
// for MOVE_SURF as well. What is neither land nor water can be entered only as a tree, with
// MOVE_CUT.
bool Gen2WorldReachability::MapFacts::standable(int code, Moves moves) const {
    const int permission = ground.habits.permission(code, ground.tileset);
    if (permission == Gen2WorldCollision::LAND_TILE) {
        return true;
    }
    if (permission == Gen2WorldCollision::WATER_TILE) {
        const int known = ground.habits.cells_have_codes ? code : -1;
        const int move = waterfall_tile(known)   ? MOVE_WATERFALL
                         : whirlpool_tile(known) ? MOVE_WHIRLPOOL
                                                 : MOVE_SURF;
        return (moves & bit_of(move)) != 0;
    }
    return (moves & bit_of(MOVE_CUT)) != 0 && ground.habits.is_tree(ground, code);
}

// Asks about one direction only; the way back is a question of its own. The full test runs only if
// one of the two cells has a side wall.
bool Gen2WorldReachability::MapFacts::side_blocked(Cell cell, Cell step) const {
    const auto walled = [&](Cell at) {
        return holds(at) && Gen2WorldCollision::side_wall_face_mask(codes[index(at)]) != 0;
    };
    return ground.habits.cells_have_codes && (walled(cell) || walled(cell + step)) &&
           step_blocked_from(ground, cell, step);
}

// Keeps a reference to the counters of the MapFacts, which therefore has to outlive it.
Gen2WorldReachability::Local::Local(const MapFacts& map, Moves moves)
    : width(map.width()),
      height(map.ground.map.collision_height),
      counters(map.counters),
      component(map.codes.size(), -1),
      gate(map.codes.size(), -1) {
    constexpr int CODES = 257; // and none
    std::array<signed char, CODES> known;
    known.fill(-1);
    std::vector<char> walkable(map.codes.size());
    for (std::size_t i = 0; i < walkable.size(); ++i) {
        // Remembers the answer by code, with -1 for not asked yet. Adding one gives code -1 entry
        // 0 and code 255 entry 256.
        signed char& answer = known[static_cast<std::size_t>((map.codes[i] + 1) % CODES)];
        if (answer < 0) {
            answer = map.standable(map.codes[i], moves) ? 1 : 0;
        }
        // A gate made only of blocks does not close a cell whose present tile can be stood on
        // already. Any other gate closes its cell whatever the tile.
        if (map.gates[i] >= 0 && !(map.only_block[i] && answer)) {
            gate[i] = map.gates[i];
        }
        walkable[i] = answer && !map.walls[i] && gate[i] < 0;
    }
    for (const auto& [cell, needed] : map.moved) {
        if ((moves & needed) == 0) {
            walkable[map.index(cell)] = 0;
        }
    }
    std::vector<Cell> ahead;
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            if (!walkable[map.index({x, y})] || component[map.index({x, y})] >= 0) {
                continue;
            }
            // Cells are marked when they are put on the stack, not when taken off, so none is put
            // there twice.
            component[map.index({x, y})] = components;
            ahead.push_back({x, y});
            while (!ahead.empty()) {
                const Cell cell = ahead.back();
                ahead.pop_back();
                for (const Cell step : STEPS) {
                    const Cell next = cell + step;
                    // Both directions have to be free, or the part would hold cells from which one
                    // cannot get back. Steps free in one direction are left to the search below.
                    if (map.holds(next) && walkable[map.index(next)] &&
                        component[map.index(next)] < 0 && !map.side_blocked(cell, step) &&
                        !map.side_blocked(next, -step)) {
                        component[map.index(next)] = components;
                        ahead.push_back(next);
                    }
                }
            }
            ++components;
        }
    }
    // Many cells can border on the same two parts; the set keeps each pair once.
    std::set<std::pair<int, int>> found;
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            const Cell cell{x, y};
            const int from = component_at(cell);
            for (const Cell step : STEPS) {
                // Off the map component_at() gives -1, so cells at the edge need no check.
                const int beside = component_at(cell + step),
                          beyond = component_at(cell + step * 2);
                if (from >= 0 && beyond >= 0 && beyond != from &&
                    allows_hop_at(map.ground, cell, step)) {
                    found.emplace(from, beyond);
                }
                // Walkable neighbours in different parts are blocked in at least one direction, or
                // the flood would have joined them. This keeps the direction that is free.
                if (from >= 0 && beside >= 0 && beside != from && !map.side_blocked(cell, step)) {
                    found.emplace(from, beside);
                }
            }
        }
    }
    steps.assign(found.begin(), found.end());
}

} // namespace tavrel
