#pragma once

#include <array>
#include <optional>

#include "game/rom/rom_file.h"
#include "game/world/overworld/events/dispatch.h"
#include "game/world/overworld/maps/map_changes.h"

namespace tavrel {

struct Gen2WorldObject;

/// Standing orders of the map's script. The only kind there is runs a script when a boulder has
/// been pushed into a pit.

/// Takes a free place; false if there is none, and nothing is stored.
bool write_command_queue(Overworld& world, int bank, int address);

/// Ends the first one of a type; false if there is none.
bool delete_command_queue(Overworld& world, int type);

/// By their places, 0 for a free one.
std::array<int, CommandQueue::CAPACITY> command_queue_types(const Overworld& world);

/// Once in every pass: runs the script of the first boulder that lies on its pit.
ScriptResults run_command_queues(Overworld& world);

/// The script that a boulder sets off where it lies.
std::optional<BankedAddress> stone_queue_script(const Overworld& world,
                                                const Gen2WorldObject& object);

} // namespace tavrel
