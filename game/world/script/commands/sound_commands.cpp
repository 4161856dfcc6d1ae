/*
 * Gives the script commands for music, cries, sound effects and timed pauses their handlers. The
 * sound rows fill in a Sound request with just the fields its kind needs, taken from the command
 * or from what the run remembers, and pass it to run.play. The pauses turn their units into
 * frames, emit a timing event and then make the run wait.
 */
#include "game/world/script/command_table.h"
#include "game/world/script/script_run.h"

namespace tavrel {

namespace {

using Run = ScriptRun;
using Command = ScriptCommand;
using requests::Sound;

/// A pause of 0 repeats the last one.
void pause(Run& run, const Command& command, bool runs_the_map) {
    // The length stays in run.delay for later pauses: after a pause of 10, a pause of 0 also lasts
    // 10 * PASS_FRAMES. The event carries the 0 as written, next to the frames that really pass.
    if (command.value != 0) {
        run.delay = command.value;
    }
    const int frames = run.delay * Run::PASS_FRAMES;
    run.emit(
        events::ScriptTiming{runs_the_map ? "deactivate_facing" : "pause", command.value, frames});
    run.wait({.frames = frames, .runs_the_map = runs_the_map});
}

void wait(Run& run, const Command& command) {
    // A wait of 5 lasts 30 frames. Unlike pause, it neither reads nor changes run.delay.
    constexpr int FRAMES_PER_UNIT = 6;
    const int frames = command.value * FRAMES_PER_UNIT;
    run.emit(events::ScriptTiming{"wait", command.value, frames});
    run.wait_frames(frames);
}

// For the encounter music, std::exchange empties after_encounter_music while handing it over, so
// the same step is not started again by a later encounter.
constexpr CommandRow SOUND_COMMANDS[] = {
    {"playmusic",
     [](Run& run, const Command& c) { run.play({.kind = Sound::MUSIC, .address = c.address}); }},
    {"encountermusic",
     [](Run& run, const Command&) {
         // Somebody who saw the player from afar walks up while the music begins.
         run.play({.kind = Sound::ENCOUNTER_MUSIC, .trainer_class = run.battle.trainer_group},
                  std::exchange(run.after_encounter_music, {}));
     }},
    {"musicfadeout",
     [](Run& run, const Command& c) {
         run.play({.kind = Sound::MUSIC_FADEOUT, .music = c.value, .fade_time = c.value_2});
     }},
    {"playmapmusic", [](Run& run, const Command&) { run.play({.kind = Sound::MAP_MUSIC}); }},
    {"dontrestartmapmusic",
     [](Run& run, const Command&) { run.emit(events::MapMusicRestartDisabled{}); }},
    {"cry", [](Run& run, const Command& c) { run.play({.kind = Sound::CRY, .species = c.value}); }},
    {"playsound", [](Run& run, const Command& c) { run.play_sound(c.value); }},
    {"waitsfx", [](Run& run, const Command&) { run.play({.kind = Sound::SOUND_WAIT}); }},
    {"warpsound",
     [](Run& run, const Command&) {
         // The collision comes from the request that the run works on, not from the command.
         run.play({.kind = Sound::WARP_SOUND, .collision = run.request->collision});
     }},
    {"specialsound",
     [](Run& run, const Command&) {
         // last_item is the item that change_item dealt with last, even if the pack refused it.
         run.play({.kind = Sound::SPECIAL_SOUND, .item = run.last_item});
     }},

    {"pause", [](Run& run, const Command& c) { pause(run, c, false); }},
    {"deactivatefacing", [](Run& run, const Command& c) { pause(run, c, true); }},
    {"wait", wait},
};

} // namespace

std::span<const CommandRow> script_table::sounds() {
    return SOUND_COMMANDS;
}

} // namespace tavrel
