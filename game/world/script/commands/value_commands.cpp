/*
 * Gives the script commands for the script value, memory, variables, scenes and flags their
 * handlers. Nearly all of them work through run.value, the one register that checks write and
 * later commands read. Scenes and flags are changed in run.staged and read through the run's own
 * accessors.
 */
#include "game/data/game_data.h"
#include "game/rom/rom_registry.h"
#include "game/world/script/command_table.h"
#include "game/world/script/runtime_variables.h"
#include "game/world/script/script_run.h"

namespace tavrel {

namespace {

using Run = ScriptRun;
using Command = ScriptCommand;

// addval keeps the value within a byte: 250 plus 10 gives 4. In checktime the command holds one
// bit for each time of day, and the shift is done before the &: a mask of 4 gives 1 when the time
// of day is 2, and 0 otherwise.
constexpr CommandRow VALUE_COMMANDS[] = {
    // The script value.
    {"setval", [](Run& run, const Command& c) { run.value = c.value; }},
    {"addval", [](Run& run, const Command& c) { run.value = (run.value + c.value) & 0xFF; }},
    {"random",
     [](Run& run, const Command& c) {
         // The upper bound is one less than the command's value, so 6 asks for 0 to 5. A value of
         // 0 would give the bound -1, so it is answered with 0 without drawing a number.
         run.value = c.value == 0 ? 0 : run.random().between(0, c.value - 1);
     }},
    {"checkver",
     [](Run& run, const Command&) { run.value = run.data.id() == RomRegistry::CORRITH; }},
    {"checksave", [](Run& run, const Command&) { run.value = 1; }},
    {"checktime",
     [](Run& run, const Command& c) { run.value = c.value >> script_time_of_day(run) & 1; }},
    {"checkjustbattled", [](Run& run, const Command&) { run.value = run.just_battled(); }},

    // Memory and variables.
    {"readmem", [](Run& run, const Command& c) { run.value = run.script_memory(c.address); }},
    {"writemem", [](Run& run, const Command& c) { run.write_memory(c.address, run.value); }},
    {"loadmem", [](Run& run, const Command& c) { run.write_memory(c.address, c.value); }},
    {"readvar", [](Run& run, const Command& c) { read_variable(run, c.value); }},
    {"writevar", [](Run& run, const Command& c) { write_variable(run, c.value); }},
    {"loadvar", [](Run& run, const Command& c) { load_variable(run, c.value, c.value_2); }},

    // How far the story has come.
    {"checkmapscene",
     [](Run& run, const Command& c) {
         // Names its map by group and number, whereas checkscene takes the map of the request.
         run.value = run.map_scene({c.map_group, c.map_number});
     }},
    {"setmapscene",
     [](Run& run, const Command& c) {
         // Sets the scene for a map that need not be the one the request came from.
         run.staged.scenes.set({c.map_group, c.map_number}, c.scene);
     }},
    {"checkscene", [](Run& run, const Command&) { run.value = run.map_scene(run.request->map); }},
    {"setscene",
     [](Run& run, const Command& c) { run.staged.scenes.set(run.request->map, c.scene); }},
    {"checkevent", [](Run& run, const Command& c) { run.value = run.event_flag(c.flag); }},
    {"clearevent", [](Run& run, const Command& c) { run.staged.event_flags.set(c.flag, false); }},
    {"setevent", [](Run& run, const Command& c) { run.staged.event_flags.set(c.flag, true); }},
    {"checkflag", [](Run& run, const Command& c) { run.value = run.engine_flag(c.flag); }},
    {"clearflag", [](Run& run, const Command& c) { run.staged.engine_flags.set(c.flag, false); }},
    {"setflag", [](Run& run, const Command& c) { run.staged.engine_flags.set(c.flag, true); }},
};

} // namespace

std::span<const CommandRow> script_table::values() {
    return VALUE_COMMANDS;
}

} // namespace tavrel
