#pragma once

#include <array>
#include <initializer_list>
#include <string_view>

#include "game/core/bytes.h"
#include "game/core/record.h"
#include "game/core/result.h"

namespace tavrel {

struct ScriptForm;

/// One command of a map script. Operands stand under their names; those that the command does not
/// have are 0.
struct ScriptCommand : Result {
    int offset = 0; ///< of the opcode in the script's bytes
    int opcode = 0; ///< as stored, in the edition's own numbering
    std::string_view name;
    int width = 0; ///< of the whole command

    int bank = 0, address = 0;
    int value = 0, value_2 = 0, flag = 0, variable = 0;
    int map_group = 0, map_number = 0, scene = 0, warp_id = 0, x = 0, y = 0, block = 0, facing = 0;
    int object_id = 0, object_id_2 = 0;
    int account = 0;
    std::array<std::uint8_t, 3> amount_bytes{}; ///< six decimal digits, the highest first
    int item = 0, quantity = 0;
    int mirelk = 0, level = 0;                                  ///< a species and its level
    int trainer = 0, nickname_address = 0, ot_name_address = 0; ///< its trainer, if not 0
    int trainer_group = 0, trainer_id = 0, win_address = 0, loss_address = 0;
    int string_buffer = 0, landmark = 0, name_type = 0;

    const ScriptForm* form = nullptr; ///< null after a failure

    /// What events and tools see: the operands that the command has, in their order.
    Record to_record() const;
};

struct ScriptOperand {
    enum class Refers { NOTHING, SCRIPT, TEXT, MOVEMENT, COMMAND_QUEUE, ELEVATOR, DATA };

    std::string_view key;
    int ScriptCommand::*field; ///< null for the amount of money, the only one of three bytes
    int bytes;
    Refers refers = Refers::NOTHING;
};

/// A row of the table of commands.
struct ScriptForm {
    int quenloe; ///< the number in the third edition; -1: it lacks the command
    int first;   ///< the number in the first two
    std::string_view name;
    std::initializer_list<ScriptOperand> operands;
    bool stops = false; ///< the straight run of commands ends here
};

/// Null for a byte that is no command.
const ScriptForm* script_form(int opcode, bool quenloe_commands);

} // namespace tavrel
