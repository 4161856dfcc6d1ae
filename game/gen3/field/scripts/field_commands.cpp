/*
 * Carries out the script commands that touch the field: messages, locking, movements, objects,
 * metatiles and warps. run() does a command's work or hands it to a helper; one that has to wait
 * notes in wait_ what it waits for, and is_done() tells when that has come about. step() meanwhile
 * advances the scripted movements and any unfinished halt. The two sides meet in a few flags and
 * in the last moved object, while the selected object comes from the stage that they share with
 * the rest of the field.
 */
#include "game/gen3/field/scripts/field_commands.h"

#include "game/gen3/layout/pointers.h"

namespace tavrel {

namespace {

using Command = Gen3Command;

constexpr int DOWN_THE_HOLE = 255; ///< in place of a map: where the hole leads

} // namespace

// The player is found whatever map is asked for. Others may be missing, so callers have to test
// for null.
Gen3Object* Gen3FieldCommands::find(int local_id, MapId map) {
    return local_id == Gen3Object::PLAYER ? &stage_.player->object()
                                          : stage_.objects->by_identity(local_id, map);
}

// A slot out of range and an object that is no longer active both give null, so callers treat a
// vanished object like none selected.
Gen3Object* Gen3FieldCommands::selected() {
    if (stage_.selected < 0 || stage_.selected >= Gen3ObjectStage::COUNT) {
        return nullptr;
    }
    Gen3Object& object = stage_.objects->object(stage_.selected);
    return object.active ? &object : nullptr;
}

/// An operand, or what the variable holds that it names.
int Gen3FieldCommands::value(const Gen3Instruction& command, std::size_t operand) const {
    return stage_.events->var_get(static_cast<int>(command.operands[operand]));
}

/// The map that two operands name, or the player's where the command has none.
MapId Gen3FieldCommands::map_in(const Gen3Instruction& command, std::size_t operand) const {
    // Both operands must be there: for operand 2 the command needs at least four, otherwise the
    // player's map is taken.
    return command.operand_count < operand + 2
               ? stage_.map().id
               : MapId{static_cast<int>(command.operands[operand]),
                       static_cast<int>(command.operands[operand + 1])};
}

void Gen3FieldCommands::run(const Gen3Instruction& command, Gen3ScriptContext& script,
                            bool at_once) {
    // Refused before any state changes, so a script that runs at once leaves neither a wait nor a
    // warp behind.
    if (at_once &&
        (Gen3ScriptContext::is_waited_for(command.command) || is_warp(command.command))) {
        return script.fail("immediate_script_wait", &command);
    }
    switch (command.command) {
        case Command::MESSAGE:
        case Command::MESSAGEAUTOSCROLL:
        case Command::MESSAGEINSTANT:
        case Command::VELLNAVCALL:
            return show_message(command, script);
        case Command::CLOSEMESSAGE:
            return close_message();
        case Command::WAITMESSAGE:
            wait_ = Wait::MESSAGE;
            return;
        case Command::WAITBUTTONPRESS:
            wait_ = Wait::BUTTON;
            return;
        case Command::LOCK:
        case Command::LOCKALL:
            return halt(command.command == Command::LOCK);
        case Command::RELEASE:
        case Command::RELEASEALL:
            return release();
        // Turns the object against the player's own facing, without comparing their places: if the
        // player looks north, it looks south.
        case Command::FACEPLAYER:
            if (Gen3Object* const object = selected()) {
                stage_.objects->hold(*object,
                                     gen3_action(stage_.objects->group(), Gen3Action::FACE,
                                                 opposite(stage_.player->object().facing)));
            }
            return;
        case Command::TURNOBJECT:
            if (Gen3Object* const object = find(Byte(value(command, 0)), stage_.map().id)) {
                Gen3ObjectEvents::turn(*object,
                                       gen3_direction(static_cast<int>(command.operands[1])));
            }
            return;
        case Command::APPLYMOVEMENT:
        case Command::APPLYMOVEMENTAT:
            return move(command, script);
        case Command::WAITMOVEMENT:
        case Command::WAITMOVEMENTAT:
            // Zero stands for the object of the last movement command: after a movement for object
            // 5, waiting for 0 waits for 5. The map is set anew in either case.
            if (const int id = Byte(value(command, 0)); id != 0) {
                moved_id_ = id;
            }
            moved_map_ = map_in(command, 1);
            wait_ = Wait::MOVEMENT;
            return;
        case Command::SETMETATILE:
            return set_metatile(command);
        // These operands are the numbers of the variables to write, so they are taken as they are
        // and not looked up by value().
        case Command::GETPLAYERXY: {
            const Cell cell = stage_.player_cell();
            stage_.events->var_set(static_cast<int>(command.operands[0]), cell.x);
            stage_.events->var_set(static_cast<int>(command.operands[1]), cell.y);
            return;
        }
        // Relies on the order of Gen3Command: what comes from SETWARP on is treated as a warp, the
        // rest as a change to an object. A new command needs its own case or a place on the right
        // side.
        default:
            return command.command >= Command::SETWARP ? choose_warp(command, script)
                                                       : change_object(command);
    }
}

bool Gen3FieldCommands::is_done(int keys) {
    switch (wait_) {
        case Wait::MESSAGE:
            return !printing_;
        case Wait::BUTTON:
            return (keys & (Gen3Key::A | Gen3Key::B)) != 0;
        case Wait::MOVEMENT: {
            // An object that cannot be found counts as finished; otherwise a script would wait
            // forever for one that was removed.
            const Gen3Object* const object = find(moved_id_, moved_map_);
            return !object || movements_.finished(*stage_.objects, *object);
        }
        // The player is stopped for the script only once everybody concerned has come to rest,
        // just before the script goes on.
        case Wait::HALT:
            if (!halting_) {
                stage_.player->stop_for_script();
            }
            return !halting_;
        // With no wait set the answer is false, not true.
        case Wait::NOTHING:
            break;
    }
    return false;
}

void Gen3FieldCommands::step() {
    movements_.step(*stage_.objects);
    if (halting_) {
        step_halt();
    }
}

// The two flags for who has halted may stay as they are: halt() sets both again, and they are read
// only while halting_ is set.
void Gen3FieldCommands::reset() {
    movements_ = {};
    wait_ = Wait::NOTHING;
    printing_ = halting_ = false;
}

// Messages.

void Gen3FieldCommands::show_message(const Gen3Instruction& command, Gen3ScriptContext& script) {
    const bool instant = command.command == Command::MESSAGEINSTANT;
    // While a message is printing, another is dropped without an error, unless it is an instant
    // one.
    if (printing_ && !instant) {
        return;
    }
    const auto text = stage_.data.text(Gen3Layout::rom_offset(command.operands[0]));
    if (!text) {
        return script.fail("missing_text", &command);
    }
    // An instant message does not count as printing, so waiting for it alone ends at once; it also
    // leaves the flag set if an earlier message is still printing.
    printing_ = printing_ || !instant;
    Gen3Request message{Gen3Request::Kind::MESSAGE};
    message.command = command.command;
    message.text_bytes = *text;
    message.text = text_.decode(*text, 0, static_cast<std::int64_t>(text->size()));
    stage_.requests.push_back(std::move(message));
}

// Clearing the flag also ends a wait for the message.
void Gen3FieldCommands::close_message() {
    printing_ = false;
    stage_.requests.push_back({Gen3Request::Kind::CLOSE_MESSAGE});
}

// Who moves and who stands still.

void Gen3FieldCommands::halt(bool selected_too) {
    // Null for LOCKALL and also for LOCK with nothing selected; then all but the player are frozen
    // here and only the player is left to wait for.
    Gen3Object* const object = selected_too ? selected() : nullptr;
    stage_.objects->freeze_except_player(object ? stage_.selected : -1);
    movements_.halt();
    halting_ = true;
    player_halted_ = false;
    selected_halted_ = !object;
    // An object that stands still is frozen right away. One in the middle of a movement is left to
    // finish it, and step_halt() freezes it afterwards.
    if (object && !object->single_movement_active) {
        Gen3ObjectEvents::freeze(*object);
        selected_halted_ = true;
    }
    wait_ = Wait::HALT;
}

// Freezes the player and the selected object independently, each when its own movement is over. If
// the player rests in the first frame and the object in the fifth, the halt ends in the fifth.
void Gen3FieldCommands::step_halt() {
    if (!player_halted_ && stage_.player->tile_state() != Gen3Player::Tile::TRANSITION) {
        stage_.player->freeze_for_script();
        player_halted_ = true;
    }
    // An object that has vanished since halt() counts as halted, or the lock would never end.
    if (Gen3Object* const object = selected();
        !selected_halted_ && (!object || !object->single_movement_active)) {
        if (object) {
            Gen3ObjectEvents::freeze(*object);
        }
        selected_halted_ = true;
    }
    halting_ = !player_halted_ || !selected_halted_;
}

// Ends LOCK and LOCKALL alike. The selected object gets an empty movement in place of what it was
// doing, and scripted movements are let go before everybody is unfrozen.
void Gen3FieldCommands::release() {
    close_message();
    if (Gen3Object* const object = selected()) {
        movements_.start(*stage_.objects, *object, {}); // it may still be turning to the player
    }
    Gen3ObjectEvents::clear_held_if_finished(stage_.player->object());
    movements_.release(*stage_.objects);
    stage_.objects->unfreeze_all();
}

void Gen3FieldCommands::move(const Gen3Instruction& command, Gen3ScriptContext& script) {
    // Noted before the object is looked up, so a later wait for 0 refers to this one even if no
    // movement begins.
    moved_id_ = Byte(value(command, 0));
    Gen3Object* const object = find(moved_id_, map_in(command, 2));
    // A missing object, or one still busy with an earlier movement, makes the command do nothing;
    // the script does not fail.
    if (!object || !movements_.finished(*stage_.objects, *object)) {
        return;
    }
    const auto movements = stage_.data.movement(Gen3Layout::rom_offset(command.operands[1]));
    if (!movements) {
        return script.fail("missing_movement", &command);
    }
    movements_.start(*stage_.objects, *object, *movements);
}

// Objects and the ground.

void Gen3FieldCommands::change_object(const Gen3Instruction& command) {
    Gen3ObjectEvents& objects = *stage_.objects;
    const int id = Byte(value(command, 0));
    // The same operands are read in two ways before the command is known: 1 and 2 are a cell for
    // SETOBJECTXYPERM but a map for ADDOBJECTAT. Each branch must use the reading that fits it.
    // The cut to 16 bits makes 65535 a coordinate of -1.
    const Cell cell{signed16(value(command, 1)), signed16(value(command, 2))};
    const MapId here = stage_.map().id;
    const MapId there{static_cast<int>(command.operands[1]), static_cast<int>(command.operands[2])};
    const auto add = [&](MapId map) {
        // Without a template for this id and map, nothing is spawned.
        if (const Gen3ObjectTemplate* const from = objects.template_by_id(id, map)) {
            objects.spawn(*from, map);
        }
    };
    const auto show = [&](bool visible) {
        if (Gen3Object* const object = find(id, there)) {
            object->invisible = !visible;
        }
    };
    switch (command.command) {
        case Command::REMOVEOBJECT:
            return objects.remove(id, here);
        case Command::REMOVEOBJECTAT:
            return objects.remove(id, there);
        case Command::ADDOBJECT:
            return add(here);
        case Command::ADDOBJECTAT:
            return add(there);
        case Command::SHOWOBJECTAT:
            return show(true);
        case Command::HIDEOBJECTAT:
            return show(false);
        case Command::SETOBJECTXYPERM:
            return objects.set_template_coords(id, cell);
        case Command::SETOBJECTMOVEMENTTYPE:
            return objects.set_template_movement_type(id, static_cast<int>(command.operands[1]));
        default:
            break;
    }
    // What remains needs an object that is present on this map. Scripts count cells from the map's
    // corner, the grid has a border before it, hence the added CORNER.
    if (Gen3Object* const object = find(id, here)) {
        if (command.command == Command::SETOBJECTXY) {
            Gen3ObjectEvents::move_to_map_coords(*object, cell + Gen3MapGrid::CORNER);
        } else if (command.command == Command::COPYOBJECTXYTOPERM) {
            objects.override_template_coords(*object);
        }
    }
}

void Gen3FieldCommands::set_metatile(const Gen3Instruction& command) {
    const Cell cell{signed16(value(command, 0)), signed16(value(command, 1))};
    // Any value but zero sets all collision bits; zero adds none to the metatile.
    const int collision = value(command, 3) != 0 ? Gen3MapGrid::COLLISION_MASK : 0;
    stage_.camera().grid->set_metatile_id(cell + Gen3MapGrid::CORNER,
                                          value(command, 2) | collision);
}

// Leaving the map.

void Gen3FieldCommands::choose_warp(const Gen3Instruction& command, Gen3ScriptContext& script) {
    Gen3Warp& warps = stage_.warps;
    const MapId map = map_in(command, 0);
    const bool falls = command.command == Command::WARPHOLE;
    // A fall keeps the player's cell and names no warp (-1), unless both map operands are 255:
    // then the destination set for holes decides. For other commands the warp number is taken as
    // it is, while the cell may come from variables.
    const Gen3WarpTarget target = !falls
                                      ? Gen3Warp::record(map, static_cast<int>(command.operands[2]),
                                                         {value(command, 3), value(command, 4)})
                                  : map == MapId{DOWN_THE_HOLE, DOWN_THE_HOLE}
                                      ? warps.fall_destination(stage_.player_cell())
                                      : Gen3Warp::record(map, -1, stage_.player_cell());
    // The SET commands just remember the target and return, without testing that its map exists;
    // the rest go on to leave the map.
    switch (command.command) {
        case Command::SETWARP:
            warps.destination = target;
            return;
        case Command::SETDYNAMICWARP:
            warps.dynamic = target;
            return;
        case Command::SETDIVEWARP:
            warps.dive = target;
            return;
        case Command::SETHOLEWARP:
            warps.hole = target;
            return;
        case Command::SETESCAPEWARP:
            warps.escape = target;
            return;
        default:
            break;
    }
    // Tested before the destination is replaced, so a failed warp keeps the earlier one.
    if (!warps.exists(target)) {
        return script.fail("missing_warp_map", &command);
    }
    warps.destination = target;
    stage_.begin_warp(name_of(command.command), true);
}

} // namespace tavrel
