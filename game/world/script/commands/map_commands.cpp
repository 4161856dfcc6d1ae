/*
 * Script commands that change blocks, reload maps, move the player between maps and keep the
 * command queues. Most of them just turn their operands into an event. Changes of the whole map go
 * through `run.change_map` rather than `run.emit`, and a warp is first put to the validator, if
 * the run has one.
 */
#include <algorithm>

#include "game/core/fields.h"
#include "game/data/game_data.h"
#include "game/data/world/map_data.h"
#include "game/world/script/command_table.h"
#include "game/world/script/script_run.h"

namespace tavrel {

namespace {

using Run = ScriptRun;
using Command = ScriptCommand;

// `facing` is `Run::UNSET` when the command names no direction.
void warp(Run& run, const Command& command, int facing) {
    const events::ScriptWarp target{
        {command.map_group, command.map_number}, {command.x, command.y}, facing};
    // A refused warp fails the run and returns here, so `run.warp` keeps its former value. Without
    // a validator the target is accepted as it is.
    if (run.validator) {
        if (const Result allowed = run.validator(target.map, target.cell); !allowed.ok) {
            return run.fail("invalid_warp",
                            {{"warp", field_value(target)}, {"validation", allowed.to_record()}});
        }
    }
    run.warp = target;
    run.change_map(events::WarpRequested{target});
}

void write_queue(Run& run, const Command& command) {
    // The first free slot is taken. When all are in use nothing is written and no event is
    // emitted, yet the run goes on.
    const auto slot = std::ranges::find(run.command_queues, Gen2WorldScript::CMDQUEUE_NULL);
    if (slot != run.command_queues.end()) {
        *slot =
            small_int_of(run.data.maps().world_command_queue(run.bank(), command.address), "type");
        run.emit(events::CommandQueueWritten{run.bank(), command.address});
    }
}

void delete_queue(Run& run, const Command& command) {
    const auto slot = std::ranges::find(run.command_queues, command.value);
    // The value is 1 when no such queue exists and 0 when one was deleted, so `iftrue` after this
    // command means that it was not found.
    run.value = slot == run.command_queues.end();
    if (run.value == 0) {
        *slot = Gen2WorldScript::CMDQUEUE_NULL;
        // The slot just emptied can be taken again by `write_queue`.
        run.emit(events::CommandQueueDeleted{command.value});
    }
}

constexpr CommandRow MAP_COMMANDS[] = {
    {"changemapblocks",
     [](Run& run, const Command& c) {
         run.emit(events::MapBlocks{c.bank, c.address});
     }},
    {"changeblock",
     [](Run& run, const Command& c) {
         run.emit(events::MapBlockChanged{c.x, c.y, c.block});
     }},
    {"reloadmap", [](Run& run, const Command&) { run.change_map(events::MapReload{}); }},
    {"refreshmap", [](Run& run, const Command&) { run.emit(events::MapRefresh{}); }},
    {"writecmdqueue", write_queue},
    {"delcmdqueue", delete_queue},
    {"wildon", [](Run& run, const Command&) { run.emit(events::WildEncountersChanged{true}); }},
    {"wildoff", [](Run& run, const Command&) { run.emit(events::WildEncountersChanged{false}); }},

    {"warp", [](Run& run, const Command& c) { warp(run, c, Run::UNSET); }},
    {"warpfacing",
     [](Run& run, const Command& c) {
         // The player turns before the warp is asked for, and the same facing travels with the
         // target.
         run.emit(events::PlayerFacing{c.facing});
         warp(run, c, c.facing);
     }},
    {"warpcheck", [](Run& run, const Command&) { run.emit(events::WarpCheckRequested{}); }},
    {"newloadmap",
     [](Run& run, const Command& c) { run.change_map(events::MapEntryMethod{c.value}); }},
    {"warpmod",
     [](Run& run, const Command& c) {
         run.emit(events::BackupWarpChanged{c.warp_id, {c.map_group, c.map_number}});
     }},
    {"blackoutmod",
     [](Run& run, const Command& c) {
         run.emit(events::BlackoutDestinationChanged{{c.map_group, c.map_number}});
     }},
    {"autoinput",
     [](Run& run, const Command& c) {
         run.emit(events::AutoInput{c.bank, c.address});
     }},
};

} // namespace

std::span<const CommandRow> script_table::maps() {
    return MAP_COMMANDS;
}

} // namespace tavrel
