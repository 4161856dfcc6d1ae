/*
 * Script commands that steer a run through its stack of frames: calls, jumps, branches and ends.
 * An end pops the top frame, so that the frame below it goes on, while a jump redirects the run
 * without coming back. Conditions compare `run.value`, left by an earlier command, with an
 * operand. Addresses without a bank belong to the bank of the running script.
 */
#include "game/data/game_data.h"
#include "game/data/world/map_data.h"
#include "game/world/script/command_table.h"
#include "game/world/script/deeds/field_move_prompts.h"
#include "game/world/script/script_run.h"

namespace tavrel {

namespace {

using Run = ScriptRun;
using Command = ScriptCommand;

void call(Run& run, int bank, int address, std::string_view missing = {}) {
    if (!run.call(bank, address)) {
        run.fail(std::string(missing), {{"bank", bank}, {"address", address}});
    }
}

// When not taken nothing happens, and the script goes on with the next command, behind which the
// frame already stands.
void branch(Run& run, const Command& command, bool taken) {
    if (taken) {
        run.jump(run.bank(), command.address);
    }
}

/// Scripts that many maps share. Boulders and rocks are asked about in code.
void standard_script(Run& run, const Command& command, bool returns) {
    constexpr int STRENGTH_BOULDER = 14, SMASH_ROCK = 15;
    if (!returns) {
        // Popped before the new script is entered, so `jumpstd` does not return to its caller. It
        // precedes the boulder and rock cases, which obey the same rule.
        run.frames.pop_back();
    }
    if (command.address == STRENGTH_BOULDER) {
        return ask_for_strength(run);
    }
    if (command.address == SMASH_ROCK) {
        return ask_for_rock_smash(run);
    }
    const auto script = run.data.maps().world_standard_script(command.address);
    // A script that is listed but has no bytes counts as missing.
    if (!script || script->data.empty()) {
        return run.fail("missing_standard_script", {{"standard_index", command.address}});
    }
    if (!run.call_stored(script->bank, script->address, script->data)) {
        run.fail("missing_jump_target", {{"bank", script->bank}, {"address", script->address}});
    }
}

/// The script that the request names for an address in the handheld's memory.
const BankedAddress* memory_pointer(Run& run, const Command& command) {
    const auto found = run.request->memory_pointers.find(command.address);
    if (found == run.request->memory_pointers.end()) {
        // The run fails here, so callers need only skip their work on null.
        run.fail("missing_runtime_pointer", {{"address", command.address}});
        return nullptr;
    }
    return &found->second;
}

void end_frame(Run& run, const Command&) {
    run.frames.pop_back();
}

constexpr CommandRow FLOW_COMMANDS[] = {
    {"scall", [](Run& run, const Command& c) { call(run, run.bank(), c.address); }},
    {"farscall", [](Run& run, const Command& c) { call(run, c.bank, c.address); }},
    {"memcall",
     [](Run& run, const Command& c) {
         if (const BankedAddress* script = memory_pointer(run, c)) {
             call(run, script->bank, script->address, "missing_runtime_script");
         }
     }},
    {"sjump", [](Run& run, const Command& c) { run.jump(run.bank(), c.address); }},
    {"farsjump", [](Run& run, const Command& c) { run.jump(c.bank, c.address); }},
    {"memjump",
     [](Run& run, const Command& c) {
         if (const BankedAddress* script = memory_pointer(run, c)) {
             run.jump(script->bank, script->address);
         }
     }},
    {"ifequal", [](Run& run, const Command& c) { branch(run, c, run.value == c.value); }},
    {"ifnotequal", [](Run& run, const Command& c) { branch(run, c, run.value != c.value); }},
    {"iffalse", [](Run& run, const Command& c) { branch(run, c, run.value == 0); }},
    {"iftrue", [](Run& run, const Command& c) { branch(run, c, run.value != 0); }},
    {"ifgreater", [](Run& run, const Command& c) { branch(run, c, run.value > c.value); }},
    {"ifless", [](Run& run, const Command& c) { branch(run, c, run.value < c.value); }},
    {"jumpstd", [](Run& run, const Command& c) { standard_script(run, c, false); }},
    {"callstd", [](Run& run, const Command& c) { standard_script(run, c, true); }},
    {"special",
     [](Run& run, const Command& c) {
         // The operand is numbered by edition; it is translated to the numbers that the table of
         // specials uses.
         run_special(run, Gen2WorldScript::special_index(c.value, run.quenloe));
     }},

    {"sdefer",
     [](Run& run, const Command& c) {
         run.deferred = true;
         call(run, run.bank(), c.address, "missing_deferred_script");
     }},
    {"stopandsjump",
     [](Run& run, const Command& c) {
         run.jump(run.bank(), c.address);
         // A failed jump must not leave the run waiting. Otherwise it pauses for one pass while
         // the map goes on.
         if (!run.failed()) {
             run.wait({.frames = Run::PASS_FRAMES, .runs_the_map = true});
         }
     }},
    {"end", end_frame},
    {"endcallback", end_frame},
    {"endall", [](Run& run, const Command&) { run.frames.clear(); }},
    {"endifjustbattled",
     [](Run& run, const Command& c) {
         // Outside the aftermath of a battle the script simply continues.
         if (run.just_battled()) {
             end_frame(run, c);
         }
     }},
    {"scripttalkafter",
     [](Run& run, const Command&) {
         // Taken before the frames are cleared, because the call below still needs the bank of
         // this script. Without a trainer `after` is 0 and only the event is emitted.
         const int bank = run.bank(),
                   after = run.request->trainer ? run.request->trainer->after_script : 0;
         run.emit(events::TrainerTalkAfter{bank, after});
         if (after > 0 && run.keep_changes()) { // he stays beaten, whatever becomes of the talk
             // The whole stack goes, so nothing resumes once the talk has ended.
             run.frames.clear();
             call(run, bank, after, "missing_trainer_after_script");
         }
     }},
    {"reloadend",
     [](Run& run, const Command& c) {
         // The frame is gone before the map changes, so the script does not continue behind this
         // command.
         end_frame(run, c);
         run.change_map(events::MapEntryMethod{c.value});
     }},
    {"xycompare", [](Run&, const Command&) {}},
};

} // namespace

std::span<const CommandRow> script_table::flow() {
    return FLOW_COMMANDS;
}

} // namespace tavrel
