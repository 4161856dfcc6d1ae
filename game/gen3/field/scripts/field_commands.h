#pragma once

#include "game/gen3/codecs/gen3_text.h"
#include "game/gen3/field/scripts/script_context.h"
#include "game/gen3/field/scripts/script_movements.h"
#include "game/gen3/field/scripts/script_stage.h"

namespace tavrel {

/// Does to the field what scripts ask for: shows messages, moves objects and brings them to a halt,
/// changes the ground, leaves the map.
class Gen3FieldCommands {
public:
    explicit Gen3FieldCommands(Gen3ScriptStage& stage)
        : stage_(stage), text_(stage.events->game()) {}

    /// A script that has to end at once may neither wait nor leave the map.
    void run(const Gen3Instruction& command, Gen3ScriptContext& script, bool at_once);

    /// Whether that has happened for which the last command waits; `keys` were just pressed.
    bool is_done(int keys);

    /// One frame of movements and of bringing all to a halt.
    void step();

    /// The text of the last message has been printed.
    void finish_message() { printing_ = false; }

    /// Closes the message and lets everybody move again.
    void release();

    /// No command is waited for any more.
    void forget_wait() { wait_ = Wait::NOTHING; }

    /// Forgets all that was going on, as on another map.
    void reset();

private:
    enum class Wait { NOTHING, MESSAGE, BUTTON, MOVEMENT, HALT };

    Gen3Object* find(int local_id, MapId map);
    Gen3Object* selected();
    int value(const Gen3Instruction& command, std::size_t operand) const;
    MapId map_in(const Gen3Instruction& command, std::size_t operand) const;

    void show_message(const Gen3Instruction& command, Gen3ScriptContext& script);
    void close_message();
    void halt(bool selected_too);
    void step_halt();
    void move(const Gen3Instruction& command, Gen3ScriptContext& script);
    void change_object(const Gen3Instruction& command);
    void set_metatile(const Gen3Instruction& command);
    void choose_warp(const Gen3Instruction& command, Gen3ScriptContext& script);

    Gen3ScriptStage& stage_;
    Gen3Text text_;
    Gen3ScriptMovements movements_;
    Wait wait_ = Wait::NOTHING;
    bool printing_ = false;

    int moved_id_ = 0; ///< whose movements a script waits for
    MapId moved_map_;

    bool halting_ = false, player_halted_ = false, selected_halted_ = false;
};

} // namespace tavrel
