/*
 * Moves the player and the objects of the current map for scripts. Walks set the final cell at
 * once, queue the steps that show the way there, and report moves that would leave the map in the
 * reply list. Stored walks are first decoded into legs for the player and direction codes for
 * objects. A led walk is begun once, lives in the script memory, and is carried on by repeated
 * calls that wait for queued movement to finish, until the last stage clears it.
 */
#include "game/world/gen1/movement.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "game/data/game_data.h"
#include "game/data/reading.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/world/map_data.h"
#include "game/gen1/layout/field/events.h"
#include "game/gen1/layout/script/memory.h"
#include "game/world/overworld/events/script_waits.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/people/followers.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/people/object_clock.h"
#include "game/world/overworld/people/object_passes.h"
#include "game/world/overworld/people/script_objects.h"
#include "game/world/overworld/player/player_steps.h"
#include "game/world/state/world_state.h"

namespace tavrel {
namespace {

template <typename List>
auto* entry_of(List& list, int index) {
    return index >= 0 && index < std::ssize(list) ? &list[static_cast<std::size_t>(index)]
                                                  : nullptr;
}

void reply_blocked(const Gen1World& gen1, int index, Cell cell, Replies& replies) {
    replies.push_back({events::MovementBlocked{index, cell}, gen1.world.map->id()});
}

} // namespace

const ObjectEvent* object_row(const Gen1World& gen1, int index) {
    return entry_of(gen1.world.map->events.objects, index);
}

Gen2WorldObject* object_at(const Gen1World& gen1, int index) {
    return entry_of(gen1.world.objects, index);
}

// Each step is measured from the cell that the one before it reached. A negative direction stands
// still, one queued pass per step. The first step off the map turns the player that way, is
// reported, and drops all that is left of the legs, unlike in `walk_object`.
void walk_player(Gen1World& gen1, const std::vector<WalkLeg>& legs, Replies& replies) {
    Overworld& world = gen1.world;
    for (const WalkLeg& leg : legs) {
        const Cell way = leg.direction < 0 ? NO_DIRECTION : DIRECTIONS[leg.direction & 3];
        for (int step = 0; step < leg.steps; ++step) {
            if (way == NO_DIRECTION) {
                queue_player_step(world, NO_DIRECTION, 1);
                continue;
            }
            const Cell to = world.player.cell + way;
            if (!cell_in_bounds(world, to)) {
                queue_player_step(world, NO_DIRECTION, 0, false, way);
                reply_blocked(gen1, Gen2WorldObject::PLAYER_INDEX, to, replies);
                return;
            }
            world.player.cell = to;
            queue_player_step(world, way, STEP_PASSES_WALK, false, way);
        }
    }
}

// The low two bits of a move are its direction; codes from `NPC_RUN_FIRST` up take fast steps. A
// move off the map turns the object and is reported, but the moves after it still run. Even an
// empty list records cell and facing at the end.
void walk_object(Gen1World& gen1, int index, const std::vector<int>& moves, Replies& replies) {
    Gen2WorldObject* object = object_at(gen1, index);
    if (!object) {
        return;
    }
    stand_object(gen1, index);
    // The exchange reads and clears the mark in one go, so the masks are reloaded just when the
    // object had been marked.
    if (std::exchange(object->deleted, false)) { // he had made room for the player of a saved game
        load_object_masks(gen1.world);
    }
    int facing = object->facing;
    for (const int move : moves) {
        const Cell way = DIRECTIONS[move & 3], from = object->cell, to = from + way;
        facing = move & 3;
        if (!cell_in_bounds(gen1.world, to)) {
            object->queue_step({.facing = way});
            reply_blocked(gen1, index, to, replies);
            continue;
        }
        const int passes = move >= Gen1Layout::NPC_RUN_FIRST ? STEP_PASSES_FAST : STEP_PASSES_WALK;
        object->cell = to;
        object->queue_step(
            {.direction = way, .passes = passes, .facing = way, .kind = StepKind::STEP});
        advance_followers(gen1.world, index, from, passes);
    }
    const ObjectKey key{gen1.world.map->id(), index};
    gen1.world.object_overrides.cells[key] = object->cell;
    gen1.world.object_overrides.facings[key] = facing;
}

void stand_object(Gen1World& gen1, int index) {
    if (Gen2WorldObject* object = object_at(gen1, index)) {
        object->event.movement = Gen2WorldObject::MOVEMENT_SPINRANDOM_SLOW;
    }
}

void turn_object(Gen1World& gen1, int index, int facing, Replies& replies) {
    if (!object_at(gen1, index)) {
        return;
    }
    const MapId map = gen1.world.map->id();
    turn_object(gen1.world, map, index, facing);
    replies.push_back({events::ObjectFacing{index, facing}, map});
}

void place_object(Gen1World& gen1, int index, Cell cell) {
    if (Gen2WorldObject* object = object_at(gen1, index)) {
        object->cell = cell;
        remember_object_position(gen1.world, *object);
    }
}

// The axis with more left to go comes first, and a tie goes to the vertical. With the player three
// columns right and one row down, `towards` set and no adjustment, the moves are right, right,
// down, right. Without `towards` the directions are reversed. The list is cut at
// `NPC_MOVEMENT_MAX` moves, and an unknown target gives an empty one.
std::vector<int> path_to_player(const Gen1World& gen1, const step::ObjectPath& asked) {
    const Gen2WorldObject* from = object_at(gen1, asked.target);
    if (!from) {
        return {};
    }
    const Cell way = gen1.world.player.cell - from->cell;
    const bool up = (way.y > 0) != asked.towards, left = (way.x > 0) != asked.towards;
    const int rows = std::abs(way.y) + asked.y_adjust, columns = std::abs(way.x);
    std::vector<int> moves;
    for (Cell walked; moves.size() < Gen1Layout::NPC_MOVEMENT_MAX;) {
        const int y = std::abs(rows - walked.y), x = std::abs(columns - walked.x);
        if (x == 0 && y == 0) {
            break;
        }
        if (x > y) {
            moves.push_back(left ? FACING_LEFT : FACING_RIGHT);
            ++walked.x;
        } else {
            moves.push_back(up ? FACING_UP : FACING_DOWN);
            ++walked.y;
        }
    }
    return moves;
}

int toggle_index_of(const Gen1World& gen1, int object) {
    const Gen2WorldObject* found = object_at(gen1, object);
    return found ? found->event.toggle_index : -1;
}

void toggle_object(Gen1World& gen1, int toggle, bool hidden) {
    if (toggle < 0) {
        return;
    }
    const bool shown_at_first = gen1.data().maps().gen1_toggle_on(toggle);
    gen1.state().change([&](WorldValues& values) {
        // An entry marks a departure from the state in the map data, not visibility: hiding an
        // object that is shown at first sets it, hiding one that is hidden at first clears it.
        return values.toggled_objects.set(toggle, hidden == shown_at_first);
    });
    load_object_masks(gen1.world);
}

namespace {

/// What a led walk is made of, from the map.
struct LedWalkLists {
    std::vector<WalkLeg> player;
    std::vector<int> object;
    const List* approaches;
};
LedWalkLists lists_of(const Gen1World& gen1, int table) {
    const auto& scripts = gen1.world.map->movement_scripts;
    // Static because `approaches` may point into it after the return. For a known table it points
    // into the map's own records, so the lists must not outlive the map.
    static const Value NONE;
    const auto found = scripts.find(table);
    const Record& row = as_record(found == scripts.end() ? NONE : found->second);
    return {legs_of(list_of(row, "player")), moves_of(list_of(row, "object")),
            &list_of(row, "approaches")};
}

/// The professor leads the player home; both first go to the left side of the way.
void advance_home(Gen1World& gen1, LedWalk& walk, Replies& replies) {
    switch (walk.stage) {
        case 0:
            // If the player is two columns right of the left column, the object first takes two
            // steps left, then the player does. At zero both walks are skipped by going to stage
            // 3; a negative difference makes them empty.
            walk.steps = gen1.world.player.cell.x - Gen1Layout::BRISBY_PATH_LEFT_COLUMN;
            if (walk.steps != 0) {
                walk_object(gen1, walk.object,
                            std::vector<int>(static_cast<std::size_t>(std::max(walk.steps, 0)),
                                             FACING_LEFT),
                            replies);
            }
            walk.stage = walk.steps == 0 ? 3 : 1;
            return;
        case 1:
            if (!object_movement_running(gen1.world)) {
                walk_player(gen1, {{FACING_LEFT, walk.steps}}, replies);
                walk.stage = 2;
            }
            return;
        case 2:
            if (player_movement_running(gen1.world)) {
                return;
            }
            [[fallthrough]];
        case 3: {
            const LedWalkLists lists = lists_of(gen1, walk.table);
            walk_player(gen1, lists.player, replies);
            walk_object(gen1, walk.object, lists.object, replies);
            walk.stage = 4;
            return;
        }
        default:
            if (!player_movement_running(gen1.world)) {
                // Copied before the reset, because `walk` refers into the memory that is cleared
                // there.
                const int toggle = walk.toggle_index;
                gen1.memory.led_walk.reset();
                toggle_object(gen1, toggle, true);
            }
    }
}

/// Somebody leads the player through the city, from wherever he was met.
void advance_city(Gen1World& gen1, LedWalk& walk, Replies& replies) {
    if (walk.stage > 0) {
        if (!player_movement_running(gen1.world)) {
            gen1.memory.led_walk.reset();
        }
        return;
    }
    LedWalkLists lists = lists_of(gen1, walk.table);
    const Cell here = gen1.world.player.cell;
    for (const Value& value : *lists.approaches) {
        const Record& row = as_record(value);
        // From a listed cell the player walks that row's presses, then the stored legs with the
        // first one shortened by a step: five steps become four. From other cells the stored legs
        // are walked as they are.
        if (Cell{small_int_of(row, "x"), small_int_of(row, "y")} == here) {
            if (!lists.player.empty()) {
                --lists.player.front().steps;
            }
            const std::vector<WalkLeg> before = legs_of(list_of(row, "presses"));
            lists.player.insert(lists.player.begin(), before.begin(), before.end());
            break;
        }
    }
    walk.stage = 1;
    walk_player(gen1, lists.player, replies);
    walk_object(gen1, walk.object, lists.object, replies);
}

} // namespace

// The toggle index is looked up now, so that the last stage of the way home can hide the object by
// it. It is -1 for an object without one, which `toggle_object` ignores.
void begin_led_walk(Gen1World& gen1, int table, int object) {
    gen1.memory.led_walk =
        LedWalk{.table = table, .object = object, .toggle_index = toggle_index_of(gen1, object)};
}

void advance_led_walk(Gen1World& gen1, Replies& replies) {
    if (auto& walk = gen1.memory.led_walk) {
        walk->table == Gen1Layout::MOVEMENT_SCRIPT_BRISBY ? advance_home(gen1, *walk, replies)
                                                          : advance_city(gen1, *walk, replies);
    }
}

std::vector<WalkLeg> legs_of(const List& rows) {
    constexpr int LONGEST = 255;
    std::vector<WalkLeg> legs;
    for (const Value& value : rows) {
        const Record& row = as_record(value);
        // Steps are held between 0 and 255, so 300 becomes 255 and -1 becomes 0. The direction
        // stays as it is, since a negative one means standing still.
        legs.push_back(
            {small_int_of(row, "direction"), std::clamp(small_int_of(row, "steps"), 0, LONGEST)});
    }
    return legs;
}

std::vector<int> moves_of(const List& codes) {
    return numbers_of(Value(codes));
}

} // namespace tavrel
