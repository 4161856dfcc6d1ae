/*
 * Keeps the command queues that are set for a map and starts a script when a boulder has come to
 * rest on a pit. write_command_queue copies a stored table into a free slot; run_command_queues
 * then goes through the objects and lets stone_queue_script look for a row that fits. The slots
 * are a fixed array in the world, and the used flag tells which are taken.
 */
#include "game/world/overworld/events/command_queues.h"

#include <algorithm>

#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/world/map_data.h"
#include "game/world/overworld/events/event_selection.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/rules/field/collision.h"
#include "game/world/script/script_result.h"

namespace tavrel {

namespace {

// Added to an object's index before it is compared with a row: index 0 is object 2 in the table,
// index 3 is object 5.
constexpr int FIRST_STONE_OBJECT = 2; ///< how the cartridge numbers the map's first object

} // namespace

bool write_command_queue(Overworld& world, int bank, int address) {
    const auto free = std::find_if(world.command_queues.begin(), world.command_queues.end(),
                                   [](const CommandQueue& queue) { return !queue.used; });
    // With all slots taken, nothing is overwritten and the caller learns of it. An address that is
    // already queued is not looked for, so writing it twice takes two slots.
    if (free == world.command_queues.end()) {
        return false;
    }
    const Record& stored = world.data.maps().world_command_queue(bank, address);
    *free = {true, bank, address, small_int_of(stored, "type"), {}};
    for (const Value& row : list_of(stored, "rows")) {
        const Record& stone = as_record(row);
        free->stones.push_back({small_int_of(stone, "warp"), small_int_of(stone, "object"),
                                small_int_of(stone, "script")});
    }
    return true;
}

bool delete_command_queue(Overworld& world, int type) {
    for (CommandQueue& queue : world.command_queues) {
        // The used flag is asked too, so an empty slot is never taken for a match. Only the first
        // queue of the type is cleared; a second one stays.
        if (queue.used && queue.type == type) {
            queue = {};
            return true;
        }
    }
    return false;
}

// The order is that of the slots, with gaps left where they are.
std::array<int, CommandQueue::CAPACITY> command_queue_types(const Overworld& world) {
    std::array<int, CommandQueue::CAPACITY> types{};
    std::transform(world.command_queues.begin(), world.command_queues.end(), types.begin(),
                   [](const CommandQueue& queue) { return queue.type; });
    return types;
}

std::optional<BankedAddress> stone_queue_script(const Overworld& world,
                                                const Gen2WorldObject& object) {
    // A boulder still on its way does not count yet, so the script cannot start before it lies on
    // the pit.
    if (!object.is_strength_boulder() || object.is_stepping() ||
        !Gen2WorldCollision::is_pit_tile(gen2_code_at(world, object.cell))) {
        return {};
    }
    const int warp = warp_index_at(world, object.cell);
    for (const CommandQueue& queue : world.command_queues) {
        // Warp 0 means that the cell has none, and then no queue can match.
        if (warp == 0 || queue.type != CommandQueue::STONE_TABLE) {
            continue;
        }
        for (const CommandQueue::Stone& stone : queue.stones) {
            // Both must fit: the right boulder on another warp, or another boulder on this one,
            // starts nothing. The row holds only an address; the bank is the queue's.
            if (stone.warp == warp && stone.object == object.index + FIRST_STONE_OBJECT) {
                return BankedAddress{queue.bank, stone.script};
            }
        }
    }
    return {};
}

ScriptResults run_command_queues(Overworld& world) {
    const bool armed = std::any_of(world.command_queues.begin(), world.command_queues.end(),
                                   [](const CommandQueue& queue) { return queue.used; });
    // While another script is busy nothing is started. The boulder is not marked in any way, so a
    // later call can still find it.
    if (!armed || script_busy(world)) {
        return {};
    }
    for (const Gen2WorldObject& object : world.objects) {
        const auto script =
            object.active && !object.deleted ? stone_queue_script(world, object) : std::nullopt;
        // The first boulder that fits ends the search, so one call starts at most one script.
        if (script) {
            ScriptRequest request;
            request.kind = ScriptKind::STONE_TABLE;
            request.map = world.map->id();
            request.cell = object.cell;
            request.bank = script->bank;
            request.script = script->address;
            // The request carries the object's own index, without the 2 added for the table.
            request.object_index = object.index;
            return run_script(world, std::move(request));
        }
    }
    return {};
}

} // namespace tavrel
