/*
 * Turns a request into a run that is ready to go on. start_script chooses by trainer phase first
 * and by kind second: stored scripts are called at their bank and address, while other starts
 * assemble bytes with WrittenScript and call them like stored ones, or set up a chain of waits
 * whose steps lead from one to the next. Nothing is returned; a start that cannot find its script
 * marks the run as failed.
 */
#include "game/world/script/script_starts.h"

#include <algorithm>

#include "game/core/sound/gen2_sfx.h"
#include "game/gen2/script/script_opcodes.h"
#include "game/world/script/deeds/field_move_prompts.h"
#include "game/world/script/deeds/finds.h"
#include "game/world/script/deeds/movements.h"
#include "game/world/script/script_run.h"

namespace tavrel {

namespace {

using Run = ScriptRun;

constexpr int WRITTEN_HERE = 0x4000; ///< where scripts of the runner's own pretend to lie

/// A script of the runner's own. Commands have the numbers of the first two editions.
class WrittenScript {
public:
    // The edition is noted once, because the same command can have a different number in each.
    explicit WrittenScript(const Run& run) : quenloe_(run.quenloe) {}

    WrittenScript& add(int command, std::initializer_list<int> operands = {}) {
        // The command number is translated for the edition at hand. Operands go in unchanged, one
        // byte each, so the caller has to split anything wider.
        bytes_.push_back(static_cast<std::uint8_t>(Gen2WorldScript::raw_opcode(command, quenloe_)));
        bytes_.insert(bytes_.end(), operands.begin(), operands.end());
        return *this;
    }
    // Moves the bytes out and leaves the builder empty, so it comes last in the chain.
    Bytes take() { return std::move(bytes_); }

private:
    bool quenloe_;
    Bytes bytes_;
};

void missing_script(Run& run) {
    run.fail("missing_script", {{"bank", run.request->bank}, {"address", run.request->script}});
}

// People who fight.

/// A trainer who saw the player from afar walks up once the music plays.
void approach(Run& run) {
    const ScriptRequest& request = *run.request;
    // The event that the walk is over goes out only with the game's answer, not when the walk is
    // asked for.
    run.ask_game(
        requests::TrainerApproach{request.object_index, request.distance, request.direction}, 0,
        [](Run& r, const RuntimeRequest&, const RuntimeAnswer&) {
            r.emit(events::TrainerApproachCompleted{r.request->object_index});
        });
}

void meet_trainer(Run& run) {
    using namespace Gen2WorldScript;
    const ScriptRequest& request = *run.request;
    // The walk is only hung up here, to be run after the encounter music. A direction that is no
    // facing leaves the hook as it was, and the script goes on without it.
    if (facing_of(request.direction) >= 0) {
        run.after_encounter_music = approach;
    }
    const BankedAddress seen = request.trainer->seen_text;
    // A text without a bank of its own lies in the bank of the script.
    const int bank = seen.bank > 0 ? seen.bank : request.bank;
    // The text's address goes in low byte first: 0x4A10 becomes 0x10, 0x4A. The flag action stands
    // behind the battle and the map reload, so it is not reached before both are done.
    const Bytes script = WrittenScript(run)
                             .add(BELVAN_LOADTEMPTRAINER)
                             .add(BELVAN_ENCOUNTERMUSIC)
                             .add(FARWRITETEXT, {bank, seen.address & 0xFF, seen.address >> 8})
                             .add(BELVAN_WAITBUTTON)
                             .add(BELVAN_LOADTEMPTRAINER)
                             .add(BELVAN_STARTBATTLE)
                             .add(BELVAN_RELOADMAPAFTERBATTLE)
                             .add(BELVAN_TRAINERFLAGACTION, {1})
                             .add(BELVAN_SCRIPTTALKAFTER)
                             .add(BELVAN_END)
                             .take();
    if (!run.call_written(request.bank, request.script, script)) {
        missing_script(run);
    }
}

// Things that the cartridge has no script for.

/// The player lands below a pit.
void fall(Run& run) {
    constexpr int QUAKE = 16;
    const Bytes SKYFALL = {78, 71};
    // Each step starts only when the one before has ended: sound, fall, second sound, quake. The
    // movement is captured by value because the steps run long after this function has returned.
    run.play_sound(Gen2Sfx::SFX_KINESIS, [SKYFALL](Run& falling) {
        move_object(falling, PLAYER_OBJECT, SKYFALL, [](Run& landed) {
            landed.play_sound(Gen2Sfx::SFX_STRENGTH, [](Run& r) { shake(r, QUAKE); });
        });
    });
}

void say_for_mod(Run& run) {
    const std::string& text = run.request->text;
    if (!run.request->yes_no) {
        return run.say(text);
    }
    // A question is printed as a plain text first, without a prompt. The choice then comes with
    // standing_text, what still stands in the box, and not with the whole text again.
    run.show({.text = text, .prompt = false},
             [](Run& r) { r.ask({.command = "yesorno", .text = r.standing_text}); });
}

void begin_bc_ball(Run& run) {
    using namespace Gen2WorldScript;
    run.call_written(run.request->bank, WRITTEN_HERE,
                     WrittenScript(run).add(BELVAN_RELOADMAPAFTERBATTLE).add(BELVAN_END).take());
    carry_bc_ball(run);
}

/// The caller's script, and below it what ends every call.
void take_call(Run& run) {
    using namespace Gen2WorldScript;
    constexpr int BELVAN_HANGUP = 152;
    // Laid down first and therefore lying below the caller's script, this runs when that script
    // has ended. It closes the call the same way whatever the caller said.
    const Bytes ending = WrittenScript(run)
                             .add(BELVAN_WAITBUTTON)
                             .add(BELVAN_HANGUP)
                             .add(CLOSETEXT)
                             .add(BELVAN_END)
                             .take();
    // The order matters, as the script called last is the one that runs first. If the ending
    // cannot be laid down, the caller's script is not tried.
    if (!run.call_written(run.request->bank, WRITTEN_HERE, ending) ||
        !run.call(run.request->bank, run.request->script)) {
        missing_script(run);
    }
}

void run_stored_script(Run& run) {
    const ScriptRequest& request = *run.request;
    // The length can be checked only after the call, which puts the script on top of the frames.
    // With 10 bytes, offsets up to 9 are accepted and 10 fails the run.
    if (!run.call(request.bank, request.script) ||
        request.offset >= static_cast<int>(run.frames.back().data.size())) {
        return missing_script(run);
    }
    // A negative offset means the beginning.
    run.frames.back().offset = std::max(request.offset, 0);
}

} // namespace

void start_script(Run& run) {
    const ScriptRequest& request = *run.request;
    // Only the script that goes on after the battle knows of it, and so do those that furnish the
    // map in between.
    if (request.kind != ScriptKind::CALLBACK && run.just_battled()) {
        run.staged.just_battled = false;
    }
    // Asked before the kind, so a first meeting with a trainer takes this way whatever the kind
    // says. Without trainer data the kind decides after all.
    if (request.trainer_phase == ScriptRequest::Phase::INITIAL && request.trainer) {
        return meet_trainer(run);
    }
    switch (request.kind) {
        case ScriptKind::ITEM_BALL:
            return find_item_ball(run);
        case ScriptKind::HIDDEN_ITEM:
            return find_hidden_item(run);
        case ScriptKind::FIELD_MOVE_PROMPT:
            return ask_for_field_move(run);
        case ScriptKind::PITFALL:
            return fall(run);
        case ScriptKind::BC_BALL:
            return begin_bc_ball(run);
        case ScriptKind::ITEM_GIFT:
            return receive_item_gift(run);
        case ScriptKind::MOD_TEXT:
            return say_for_mod(run);
        case ScriptKind::ROCK_SMASH_USED:
            return smash_rock(run);
        case ScriptKind::PHONE_INCOMING:
        case ScriptKind::PHONE_SPECIAL:
            return take_call(run);
        // Any kind not named above is expected to have a script at the request's bank and address.
        default:
            return run_stored_script(run);
    }
}

} // namespace tavrel
