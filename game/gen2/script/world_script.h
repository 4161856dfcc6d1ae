#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/core/bytes.h"
#include "game/gen2/script/script_commands.h"
#include "game/import/text/gen2_text_stream.h"
#include "game/rom/rom_file.h"

namespace tavrel {

/// What the straight run of a script names, in the order of the run, repeats included.
struct ScriptReferences {
    std::vector<BankedAddress> scripts, texts, movements, command_queues, elevators, data;
    std::size_t length = 0; ///< of the run, in bytes
};

struct CommandQueueEntry : Result {
    int type = 0, address = 0;
};

/// Which script runs when a boulder drops through a pit.
struct StoneRow {
    int warp = 0, object = 0, script = 0;
    bool operator==(const StoneRow&) const = default;
};
struct StoneTable : Result {
    std::vector<StoneRow> rows;
    int bytes = 0;
};

struct ElevatorFloor {
    int floor = 0, warp = 0, map_group = 0, map_number = 0;
    bool operator==(const ElevatorFloor&) const = default;
};
struct ElevatorFloors : Result {
    std::vector<ElevatorFloor> floors;
    int bytes = 0;
    int count = 0; ///< as stored
};

/// Reads the second generation's map scripts: the byte code of everything that people, signs and
/// places do. The third edition numbers the commands otherwise than the first two, so nearly every
/// function is told which numbering holds. Nothing reads outside the bytes it is given.
namespace Gen2WorldScript {

inline constexpr int MAX_COMMANDS = 512;      ///< in one run of a script
inline constexpr int MAX_CALL_DEPTH = 8;      ///< scripts that call each other
inline constexpr int MAX_SCRIPT_BYTES = 4096; ///< searched for a script's end
inline constexpr int MAX_TEXT_BYTES = 4096;   ///< searched for a text's end
inline constexpr int TEXT_TERMINATOR = 0x57, TEXT_PROMPT = 0x58;

inline constexpr int CMDQUEUE_NULL = 0, CMDQUEUE_STONETABLE = 2;
inline constexpr int CMDQUEUE_CAPACITY = 4, CMDQUEUE_ENTRY_SIZE = 5;
inline constexpr int STONETABLE_ROW_SIZE = 4, MAX_STONETABLE_ROWS = 16, STONETABLE_TERMINATOR = 255;
inline constexpr int ELEVATOR_FLOOR_SIZE = 4, MAX_ELEVATOR_FLOORS = 16, ELEVATOR_TERMINATOR = 255;

/// The key under which scripts, texts, movements and menus are stored: "12:4A0F".
std::string pointer_key(int bank, int address);
inline std::string pointer_key(BankedAddress at) {
    return pointer_key(at.bank, at.address);
}

/// Decodes one command. Fails with "truncated_opcode", "unsupported_command" or
/// "truncated_operands".
ScriptCommand command_at(ByteView bytes, std::int64_t offset, bool quenloe_commands = true);

/// Walks a script from its first byte up to the first command that does not go on to the next one.
/// Branches are listed, not walked.
ScriptReferences scan_references(ByteView bytes, int bank, bool quenloe_commands = true);

/// What a cache keeps of the script with which the bytes begin: its straight run, and some of what
/// follows a short one, since other scripts and data are looked up in there.
ByteView stored_script(ByteView bytes, bool quenloe_commands = true);

/// Empty for a byte that is no command.
std::string_view command_name(int opcode, bool quenloe_commands = true);

/// 0 for a byte that is no command, and for `givevell`, whose width only command_at() can tell.
int command_width(int opcode, bool quenloe_commands = true);

/// False after jumps, ends and texts that end a script.
bool continues_after(int opcode, bool quenloe_commands = true);

bool is_end(int opcode, bool quenloe_commands = true);
bool is_endcallback(int opcode, bool quenloe_commands = true);
bool is_terminal(int opcode, bool quenloe_commands = true); ///< either of the two
bool is_text_jump(int opcode, bool quenloe_commands = true);
bool is_text_pointer_command(int opcode, bool quenloe_commands = true);
bool is_waitbutton(int opcode, bool quenloe_commands = true);
bool is_promptbutton(int opcode, bool quenloe_commands = true);

/// The number under which tables of later commands file an opcode, and the way back. For most it is
/// the number of the first two editions, but 159 and 164 to 169 of the third share numbers with
/// others: settle those first.
int source_opcode(int opcode, bool quenloe_commands = true);
int raw_opcode(int source, bool quenloe_commands = true);

/// The third edition's number of a special routine, -1 for one that it lacks.
int special_index(int raw_special, bool quenloe_commands = true);

/// The small tables that commands point to.
CommandQueueEntry decode_command_queue_entry(ByteView bytes);
StoneTable decode_stone_table(ByteView bytes);
ElevatorFloors decode_elevator_floors(ByteView bytes);

} // namespace Gen2WorldScript

} // namespace tavrel
