/*
 * Decodes map scripts and the small tables they point to from raw bytes. command_at() reads one
 * command by the layout that script_form() gives for the edition; scan_references() repeats it
 * along the straight run and sorts the addresses it meets by what they lead to, and
 * stored_script() uses the length of that run to cut a script out. The decoders report trouble
 * through the ok and reason of their result. Questions about an opcode need the edition's flag,
 * because the same command can have another number there.
 */
#include "game/gen2/script/world_script.h"

#include <algorithm>

#include "game/core/text.h"
#include "game/gen2/script/script_opcodes.h"

namespace tavrel {

namespace {

// Low byte first. The caller must have made sure that both bytes exist.
int word_at(ByteView bytes, std::size_t offset) {
    return bytes[offset] | bytes[offset + 1] << 8;
}

template <typename T>
T failed(T result, const char* reason) {
    result.ok = false;
    result.reason = reason;
    return result;
}

} // namespace

Record ScriptCommand::to_record() const {
    Record record{{"ok", ok}};
    if (!ok) {
        record["reason"] = reason;
    }
    record["offset"] = offset;
    record["opcode"] = opcode;
    record["name"] = name;
    record["width"] = width;
    if (form) {
        int read = 1;
        for (const ScriptOperand& operand : form->operands) {
            // A givevell without a trainer is five bytes wide but has six operands in its row:
            // `read` goes 2, 3, 4, 5, then 7, and the last two names are left out.
            if ((read += operand.bytes) > width) {
                break;
            }
            if (operand.field) {
                record[operand.key] = this->*operand.field;
            } else {
                record[operand.key] = List{amount_bytes[0], amount_bytes[1], amount_bytes[2]};
            }
        }
    }
    return record;
}

namespace Gen2WorldScript {

std::string pointer_key(int bank, int address) {
    return format_text("%d:%04X", bank, static_cast<unsigned>(address));
}

ScriptCommand command_at(ByteView bytes, std::int64_t offset, bool quenloe_commands) {
    ScriptCommand command;
    command.offset = static_cast<int>(offset);
    if (!fits(offset, 1, bytes.size())) {
        return failed(command, "truncated_opcode");
    }
    auto at = static_cast<std::size_t>(offset);
    command.opcode = bytes[at++];
    const ScriptForm* form = script_form(command.opcode, quenloe_commands);
    if (!form) {
        return failed(command, "unsupported_command");
    }
    command.name = form->name;
    command.width = command_width(command.opcode, quenloe_commands);
    // The only command whose length depends on its own content: a trainer byte other than 0 adds
    // two addresses. `at` is already past the opcode, so at + 3 is the fifth byte, and the fit is
    // tested before it is read. With fewer than five bytes the width stays 5 and the next test
    // fails.
    if (command.opcode == GIVEVELL) {
        constexpr int ALONE = 5, WITH_TRAINER = 9;
        const bool trainer = fits(offset, ALONE, bytes.size()) && bytes[at + 3] != 0;
        command.width = trainer ? WITH_TRAINER : ALONE;
    }
    if (!fits(offset, command.width, bytes.size())) {
        return failed(command, "truncated_operands");
    }
    const std::size_t end = static_cast<std::size_t>(offset + command.width);
    for (const ScriptOperand& operand : form->operands) {
        if (at == end) {
            break;
        }
        if (!operand.field) {
            command.amount_bytes = {bytes[at], bytes[at + 1], bytes[at + 2]};
        } else {
            command.*operand.field = operand.bytes == 2 ? word_at(bytes, at) : bytes[at];
        }
        at += static_cast<std::size_t>(operand.bytes);
    }
    // Set last, so a failure leaves it null and to_record() shows no operands.
    command.form = form;
    return command;
}

ScriptReferences scan_references(ByteView bytes, int bank, bool quenloe_commands) {
    using Refers = ScriptOperand::Refers;
    ScriptReferences found;
    while (true) {
        const ScriptCommand command =
            command_at(bytes, static_cast<std::int64_t>(found.length), quenloe_commands);
        if (!command.ok) {
            break;
        }
        // Addresses lie in the script's own bank unless the command names one first, as farscall
        // does; BANK therefore has to precede the address in a row.
        int target_bank = bank;
        for (const ScriptOperand& operand : command.form->operands) {
            if (operand.field == &ScriptCommand::bank) {
                target_bank = command.bank;
            }
            std::vector<BankedAddress>* list = nullptr;
            switch (operand.refers) {
                case Refers::NOTHING:
                    // Goes on with the next operand and skips the code after the switch, where the
                    // list would still be null.
                    continue;
                case Refers::SCRIPT:
                    list = &found.scripts;
                    break;
                case Refers::TEXT:
                    list = &found.texts;
                    break;
                case Refers::MOVEMENT:
                    list = &found.movements;
                    break;
                case Refers::COMMAND_QUEUE:
                    list = &found.command_queues;
                    break;
                case Refers::ELEVATOR:
                    list = &found.elevators;
                    break;
                case Refers::DATA:
                    list = &found.data;
                    break;
            }
            list->push_back({target_bank, command.*operand.field});
        }
        // Grows only by commands that decode, so the length ends after the stopping command or
        // just before the first unreadable one.
        found.length += static_cast<std::size_t>(command.width);
        if (command.form->stops) {
            break;
        }
    }
    return found;
}

ByteView stored_script(ByteView bytes, bool quenloe_commands) {
    constexpr std::size_t LEAST = 512;
    const std::size_t run =
        scan_references(bytes.first(std::min<std::size_t>(MAX_SCRIPT_BYTES, bytes.size())), 0,
                        quenloe_commands)
            .length;
    // A run of 40 bytes still yields 512 if that many are there; a run longer than 512 is kept
    // whole.
    return bytes.first(std::min(std::max(run, LEAST), bytes.size()));
}

std::string_view command_name(int opcode, bool quenloe_commands) {
    const ScriptForm* form = script_form(opcode, quenloe_commands);
    return form ? form->name : std::string_view{};
}

int command_width(int opcode, bool quenloe_commands) {
    const ScriptForm* form = script_form(opcode, quenloe_commands);
    // 0 stands for no fixed width: an unknown byte, or givevell, which command_at() measures
    // itself.
    if (!form || opcode == GIVEVELL) {
        return 0;
    }
    int width = 1;
    for (const ScriptOperand& operand : form->operands) {
        width += operand.bytes;
    }
    return width;
}

bool continues_after(int opcode, bool quenloe_commands) {
    const ScriptForm* form = script_form(opcode, quenloe_commands);
    // An unknown byte answers true, as only a row can mark a stop.
    return !form || !form->stops;
}

bool is_end(int opcode, bool quenloe_commands) {
    return opcode == (quenloe_commands ? END : BELVAN_END);
}

bool is_endcallback(int opcode, bool quenloe_commands) {
    return opcode == (quenloe_commands ? ENDCALLBACK : BELVAN_ENDCALLBACK);
}

bool is_terminal(int opcode, bool quenloe_commands) {
    return is_end(opcode, quenloe_commands) || is_endcallback(opcode, quenloe_commands);
}

bool is_text_jump(int opcode, bool quenloe_commands) {
    return quenloe_commands ? opcode == FARJUMPTEXT || opcode == JUMPTEXT
                            : opcode == JUMPTEXTFACEPLAYER || opcode == BELVAN_JUMPTEXT;
}

bool is_text_pointer_command(int opcode, bool quenloe_commands) {
    return opcode == FARWRITETEXT || opcode == WRITETEXT || opcode == JUMPTEXTFACEPLAYER ||
           is_text_jump(opcode, quenloe_commands);
}

bool is_waitbutton(int opcode, bool quenloe_commands) {
    return opcode == (quenloe_commands ? WAITBUTTON : BELVAN_WAITBUTTON);
}

bool is_promptbutton(int opcode, bool quenloe_commands) {
    return opcode == (quenloe_commands ? PROMPTBUTTON : BELVAN_PROMPTBUTTON);
}

int source_opcode(int opcode, bool quenloe_commands) {
    return !quenloe_commands || opcode < 86 ? opcode : opcode < 160 ? opcode - 1 : opcode - 2;
}

int raw_opcode(int source, bool quenloe_commands) {
    // Follows the gaps in the table of commands: 81 stays, 82 becomes 83, 157 becomes 158, and 158
    // becomes 160.
    return !quenloe_commands || source < 82 ? source : source < 158 ? source + 1 : source + 2;
}

int special_index(int raw_special, bool quenloe_commands) {
    // Up to 46 a number stays as it is; beyond that it usually moves up by one, 47 to 48. The
    // cases below break this pattern, and 110 answers -1 in place of an index.
    if (quenloe_commands || raw_special <= 46) {
        return raw_special;
    }
    switch (raw_special) {
        case 108:
            return 166;
        case 109:
            return 167;
        case 110:
            return -1;
        case 111:
            return 168;
        default:
            return raw_special + 1;
    }
}

CommandQueueEntry decode_command_queue_entry(ByteView bytes) {
    CommandQueueEntry entry;
    if (bytes.size() < CMDQUEUE_ENTRY_SIZE) {
        return failed(entry, "short_command_queue_entry");
    }
    if (bytes[0] == CMDQUEUE_NULL) {
        return failed(entry, "null_command_queue");
    }
    entry.type = bytes[0];
    entry.address = word_at(bytes, 1);
    return entry;
}

StoneTable decode_stone_table(ByteView bytes) {
    StoneTable table;
    for (std::size_t at = 0; at < bytes.size(); at += STONETABLE_ROW_SIZE) {
        // Tested before the row limit and the row size, since the terminator is a lone byte: it
        // may follow a full table or be the last byte there is.
        if (bytes[at] == STONETABLE_TERMINATOR) {
            table.bytes = static_cast<int>(at) + 1;
            return table;
        }
        if (table.rows.size() == MAX_STONETABLE_ROWS || bytes.size() - at < STONETABLE_ROW_SIZE) {
            break;
        }
        table.rows.push_back({bytes[at], bytes[at + 1], word_at(bytes, at + 2)});
    }
    return failed(table, "unterminated_stone_table");
}

ElevatorFloors decode_elevator_floors(ByteView bytes) {
    ElevatorFloors list;
    if (bytes.empty()) {
        return failed(list, "short_elevator_list");
    }
    list.count = bytes[0];
    if (list.count == 0 || list.count > MAX_ELEVATOR_FLOORS) {
        return failed(list, "unsupported_elevator_count");
    }
    std::size_t at = 1;
    for (int i = 0; i < list.count; ++i, at += ELEVATOR_FLOOR_SIZE) {
        // Room for a whole floor is tested first, so that the terminator test doesn't read past
        // the end. A terminator here means fewer floors than the count promised.
        if (bytes.size() - at < ELEVATOR_FLOOR_SIZE || bytes[at] == ELEVATOR_TERMINATOR) {
            return failed(list, "short_elevator_list");
        }
        list.floors.push_back({bytes[at], bytes[at + 1], bytes[at + 2], bytes[at + 3]});
    }
    if (at == bytes.size() || bytes[at] != ELEVATOR_TERMINATOR) {
        return failed(list, "unterminated_elevator_list");
    }
    list.bytes = static_cast<int>(at) + 1;
    return list;
}

} // namespace Gen2WorldScript

} // namespace tavrel
