/*
 * Script commands for the people and things on a map: walking, facing, following, showing, sprites
 * and emotes. Operands are first turned into object indexes by `object_of`, then sent out as
 * events. The player has events of his own for movement and facing. Commands that change
 * visibility or sprites also register an event that undoes them, and `run.last_talked` and
 * `run.emote` carry choices from one command to later ones.
 */
#include "game/data/game_data.h"
#include "game/data/world/map_data.h"
#include "game/world/script/command_table.h"
#include "game/world/script/deeds/movements.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

using Run = ScriptRun;
using Command = ScriptCommand;

/// Lets an object walk as the cartridge's movement says.
void apply_movement(Run& run, int object_index, int address) {
    // A movement that the script's own bank does not hold is taken from the bank of the request.
    const bool own = !run.data.maps().world_movement(run.bank(), address).empty();
    const int bank = own ? run.bank() : run.request->bank;
    if (object_index == PLAYER_OBJECT) {
        run.emit(events::PlayerMovement{.bank = bank, .address = address});
    } else {
        run.emit(events::ObjectMovement{object_index, bank, address});
    }
    run.wait_movement(object_index);
}

void show_object(Run& run, const Command& command, bool shown) {
    const int object = object_of(run, command.object_id);
    run.emit(events::ObjectVisibility{object, shown});
    // The flag is the reverse of visibility: `disappear` sets it, `appear` clears it.
    run.emit(events::ObjectEventFlag{object, !shown});
    stage_object_flag(run, object, !shown);
    const std::vector<bool>& there = run.request->objects_there;
    // An undo is needed only if the object was in the other state when the request was made. If it
    // was there, `disappear` registers showing it again, while `appear` registers nothing. Indexes
    // outside the list get no undo.
    if (object >= 0 && object < std::ssize(there) && there[object] != shown) {
        run.undo_with(events::ObjectVisibility{object, !shown});
    }
}

void change_sprite(Run& run, const Command& command) {
    if (command.value_2 == 0) { // nobody's: the slot keeps its own
        return run.emit(events::VariableSpriteChangeFailed{});
    }
    const int sprite = VariableSprites::FIRST + command.value;
    // The present sprite is read and kept for the undo before the change is emitted; the other way
    // round could record the new one.
    run.undo_with(
        events::VariableSpriteChanged{sprite, run.state.values().variable_sprites.of(sprite)});
    run.emit(events::VariableSpriteChanged{sprite, command.value_2});
}

void follow(Run& run, const Command& command, bool exact) {
    // The operands are crossed: the second object follows the first.
    run.emit(events::ObjectFollow{.object_index = object_of(run, command.object_id_2),
                                  .target_index = object_of(run, command.object_id),
                                  .exact = exact});
}

void face_object(Run& run, const Command& command) {
    const int object = object_of(run, command.object_id),
              target = object_of(run, command.object_id_2);
    // The player is tested first, since he needs a different event. A negative target makes the
    // command do nothing.
    if (object == PLAYER_OBJECT && target >= 0) {
        run.emit(events::PlayerFaceObject{target});
    } else if (object >= 0 && target >= 0) {
        run.emit(events::ObjectFaceObject{object, target});
    }
}

/// The emote that a command names, or the one that the value or the last command left.
constexpr int OTHER_EMOTE = 255;

void show_emote(Run& run, const Command& command) {
    // With 255 the emote stays as `loademote` or an earlier `showemote` left it.
    if (command.value != OTHER_EMOTE) {
        run.emote = command.value;
    }
    // Resolved before `run.last_talked` is written below. If the command names the last one talked
    // to, that stays unchanged.
    const int object = object_of(run, command.object_id), emote = run.emote;
    if (command.object_id != LAST_TALKED) {
        run.last_talked = object;
    }
    run.delay = command.value_2;
    run.emit(events::ObjectEmote{.object_index = object, .emote_id = emote, .visible = true});
    // The emote stands for the operand times `PASS_FRAMES`, then it is hidden. Object and emote
    // are captured by value, as this function has returned by then and `run.emote` may have
    // changed.
    run.wait({.frames = run.delay * Run::PASS_FRAMES}, [object, emote](Run& r) {
        r.emit(events::ObjectEmote{.object_index = object, .emote_id = emote, .visible = false});
    });
}

constexpr CommandRow OBJECT_COMMANDS[] = {
    {"setlasttalked",
     [](Run& run, const Command& c) { run.last_talked = object_of(run, c.object_id); }},
    {"applymovement",
     [](Run& run, const Command& c) {
         apply_movement(run, object_of(run, c.object_id), c.address);
     }},
    {"applymovementlasttalked",
     [](Run& run, const Command& c) { apply_movement(run, run.last_talked, c.address); }},
    {"faceplayer", [](Run& run, const Command&) { run.face_player(); }},
    {"faceobject", face_object},
    {"turnobject",
     [](Run& run, const Command& c) {
         run.emit(events::ObjectFacing{object_of(run, c.object_id), c.facing});
     }},
    {"disappear", [](Run& run, const Command& c) { show_object(run, c, false); }},
    {"appear", [](Run& run, const Command& c) { show_object(run, c, true); }},
    {"follow", [](Run& run, const Command& c) { follow(run, c, true); }},
    {"follownotexact", [](Run& run, const Command& c) { follow(run, c, false); }},
    {"stopfollow", [](Run& run, const Command&) { run.emit(events::ObjectStopFollow{}); }},
    {"moveobject",
     [](Run& run, const Command& c) {
         run.emit(events::ObjectPosition{object_of(run, c.object_id), {c.x, c.y}});
     }},
    {"writeobjectxy",
     [](Run& run, const Command& c) {
         run.emit(events::ObjectWritePosition{object_of(run, c.object_id)});
     }},
    {"variablesprite", change_sprite},
    {"loademote",
     [](Run& run, const Command& c) {
         // Here 255 means the script value, whereas in `showemote` it means the emote already
         // loaded.
         run.emote = c.value == OTHER_EMOTE ? run.value : c.value;
         run.emit(events::EmoteLoaded{run.emote});
     }},
    {"showemote", show_emote},
    {"earthquake", [](Run& run, const Command& c) { shake(run, c.value); }},
};

} // namespace

std::span<const CommandRow> script_table::objects() {
    return OBJECT_COMMANDS;
}

} // namespace tavrel
