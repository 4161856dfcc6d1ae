#pragma once

#include <string_view>
#include <vector>

namespace tavrel {

struct Overworld;
struct Pending;
struct RuntimeAnswer;
struct RuntimeRequest;
struct ScriptRequest;
struct ScriptResult;
namespace pending {
struct Wait;
}

/// Runs the scripts of the overworld, one after the other.
///
/// Each call answers the results of all scripts that ended during it and, last, that of the one
/// that waits now. A script that leads onto another map is followed by that map's callbacks and its
/// scene script, in the same answer.
using ScriptResults = std::vector<ScriptResult>;

// What happens on the map. Nothing new starts while a script runs or waits.

ScriptResults interact(Overworld& world); ///< the A button

/// After a step has settled: first whoever sees the player, then what lies on the cell. With
/// `coord_events` false only what waits goes on.
ScriptResults dispatch_sight_events(Overworld& world);
ScriptResults dispatch_script_events(Overworld& world, bool coord_events = true);

/// Once when a world has been opened.
ScriptResults dispatch_map_entry(Overworld& world);

/// On the way onto another map, before it is seen: its callbacks alone. The scene's script waits
/// until the player stands there.
ScriptResults run_entry_callbacks(Overworld& world);

/// The map's callbacks of a type; -1 for all.
ScriptResults dispatch_callbacks(Overworld& world, int type = -1);

/// After the fall into a pit has been shown.
ScriptResults run_pitfall_landing(Overworld& world);

// What the script waits for, null for nothing of the kind, and the answers

const Pending* pending_script_input(const Overworld& world);
const pending::Wait* pending_script_wait(const Overworld& world);
const RuntimeRequest* pending_runtime_request(const Overworld& world);

/// Goes on. `acknowledge` says that the player has read the text; only complete_runtime_request()
/// answers a request.
ScriptResults run_event_queue(Overworld& world, bool acknowledge = false, int choice = -1);
ScriptResults choose_script_input(Overworld& world, int choice);
ScriptResults cancel_script_input(Overworld& world);
ScriptResults complete_runtime_request(Overworld& world, const RuntimeAnswer& answer);
ScriptResults complete_script_wait(Overworld& world); ///< advance_script_wait_frame() calls it

// What the scripts are doing

bool script_busy(const Overworld& world); ///< one runs, waits or stands in line

/// No object may move.
bool script_stops_the_map(const Overworld& world);

/// Who has the party while a script waits: "day_care", "trade", "heal_machine" or "hall_of_fame",
/// empty for the player.
std::string_view party_holder(const Overworld& world);

/// Whether the last press of A found something to run; told once.
bool take_talk_click(Overworld& world);

// For the rest of the overworld

/// Puts a script in line and notes the moment it was asked for. A request without a script is
/// dropped, unless the runner writes the script itself.
void enqueue_script(Overworld& world, ScriptRequest request);

/// The usual way to run one script: in line, and off.
ScriptResults run_script(Overworld& world, ScriptRequest request);

/// Runs one at once, beside all others, while the map is built; if it wants to wait it is given up.
void run_script_aside(Overworld& world, ScriptRequest request);

} // namespace tavrel
