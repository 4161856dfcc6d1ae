/*
 * Interprets event scripts, at most one run of instructions per frame. tick() fetches the
 * instruction at offset_, moves offset_ on to the following one and lets execute() carry it out,
 * so a jump merely overwrites offset_ and a call saves it first. The state steers the loop: as
 * soon as it is no longer RUNNING, the frame is over for the script. Commands without a case of
 * their own go through run_on_field() to the handler. False from execute() or its helpers becomes
 * a fault.
 */
#include "game/gen3/field/scripts/script_context.h"

#include <algorithm>

#include "game/gen3/layout/pointers.h"

namespace tavrel {

namespace {

using Command = Gen3Command;

constexpr std::size_t STACK_LIMIT = 19;

/// What makes a conditional jump: the results of a comparison, a bit for each.
constexpr int LESS = 1, EQUAL = 2, GREATER = 4;
// The first operand of a conditional command is the index here, and comparison_ is the number of
// the bit that is tested.
constexpr int CONDITIONS[] = {LESS, EQUAL, GREATER, LESS | EQUAL, GREATER | EQUAL, LESS | GREATER};

constexpr bool is_conditional(Command command) {
    return command == Command::CALL_IF || command == Command::GOTO_IF ||
           command == Command::CALLSTD_IF || command == Command::GOTOSTD_IF;
}

// Relies on the order of the enum: whatever stands between these two commands counts as standard.
constexpr bool is_standard(Command command) {
    return command >= Command::CALLSTD && command <= Command::GOTOSTD_IF;
}

constexpr bool is_call(Command command) {
    return command == Command::CALL || command == Command::CALL_IF || command == Command::CALLSTD ||
           command == Command::CALLSTD_IF;
}

} // namespace

// run_on_field() puts the script into NATIVE_WAIT for these, and a tick with done set lets it go
// on. After other field commands the script may continue in the same frame.
bool Gen3ScriptContext::is_waited_for(Command command) {
    switch (command) {
        case Command::WAITMESSAGE:
        case Command::WAITBUTTONPRESS:
        case Command::LOCK:
        case Command::LOCKALL:
        case Command::WAITMOVEMENT:
        case Command::WAITMOVEMENTAT:
            return true;
        default:
            return false;
    }
}

// Drops the calls, locals and comparison of whatever ran before; flags and variables live in
// events_ and stay. The first instruction runs at the next tick.
void Gen3ScriptContext::start(int script) {
    state_ = State::RUNNING;
    offset_ = script;
    comparison_ = 0;
    locals_.fill(0);
    stack_.clear();
}

// When this returns false, the state and position of the context are untouched.
bool Gen3ScriptContext::start_map_script(const Gen3Map& map, int type) {
    const auto entry = std::ranges::find(map.scripts, type, &Gen3MapScript::type);
    if (entry == map.scripts.end()) {
        return false;
    }
    if (type != FRAME_TABLE && type != ARRIVAL_TABLE) {
        start(entry->script);
        return true;
    }
    // The expected value is looked up through var_get too, just like the variable.
    const auto met = std::ranges::find_if(entry->conditions, [this](const auto& condition) {
        return events_.var_get(condition.variable) == events_.var_get(condition.value);
    });
    if (met == entry->conditions.end()) {
        return false;
    }
    start(met->script);
    return true;
}

// Wakes no script that is in a delay or waits for the field, and revives none that has ended.
void Gen3ScriptContext::resume() {
    if (state_ == State::WAITING) {
        state_ = State::RUNNING;
    }
}

void Gen3ScriptContext::fail(std::string_view reason, const Gen3Instruction* command) {
    state_ = State::FAULT;
    Gen3Request error{Gen3Request::Kind::SCRIPT_ERROR, reason};
    // Without a command this is offset_, which tick() has already moved past the last instruction
    // fetched.
    error.script = command ? command->offset : offset_;
    error.command = command ? command->command : Command::OTHER;
    requests_.push_back(error);
}

void Gen3ScriptContext::tick(bool done, const Handler& handler) {
    // The return spends this frame, so the next instruction runs one tick after the field was
    // done.
    if (state_ == State::NATIVE_WAIT && done) {
        state_ = State::RUNNING;
        return;
    }
    if (state_ == State::DELAY) {
        // Counts down before the test: after a delay of 3, three ticks only count and the fourth
        // runs the next instruction.
        if (--events_.script_delay == 0) {
            state_ = State::RUNNING;
        }
        return;
    }
    for (int step = 0; state_ == State::RUNNING; ++step) {
        // A script that loops without ever waiting would hold up the frame forever; after 10000
        // instructions it becomes a fault.
        if (step == BUDGET) {
            return fail("instruction_budget");
        }
        // Reached after a RETURN with nothing left to return to, which is the ordinary end of a
        // script that was not called.
        if (offset_ < 0) {
            state_ = State::STOPPED;
            return;
        }
        const Gen3Instruction* const row = data_.instruction(offset_);
        if (!row) {
            return fail("missing_instruction");
        }
        // Has to come before execute(), since a branch overwrites this offset and a call pushes it
        // as its return address.
        offset_ = row->next;
        if (!execute(*row, handler)) {
            return fail("unsupported_command", row);
        }
        if (state_ == State::WAITING) {
            Gen3Request wait{Gen3Request::Kind::WAITSTATE};
            wait.script = row->offset;
            requests_.push_back(wait);
        }
        if (is_warp(row->command)) {
            return; // what follows waits for the next map
        }
    }
}

/// False for what cannot be done.
bool Gen3ScriptContext::execute(const Gen3Instruction& row, const Handler& handler) {
    const int operand = static_cast<int>(row.operands[0]);
    switch (row.command) {
        case Command::OTHER:
            return false;
        case Command::NOP:
            return true;
        case Command::END:
            state_ = State::STOPPED;
            return true;
        case Command::RETURN:
            offset_ = stack_.empty() ? -1 : stack_.back();
            if (!stack_.empty()) {
                stack_.pop_back();
            }
            return true;
        case Command::CALL:
        case Command::GOTO:
        case Command::CALL_IF:
        case Command::GOTO_IF:
        case Command::CALLSTD:
        case Command::GOTOSTD:
        case Command::CALLSTD_IF:
        case Command::GOTOSTD_IF:
            return branch(row);
        case Command::DELAY:
            events_.script_delay = static_cast<std::uint16_t>(operand);
            state_ = State::DELAY;
            return true;
        case Command::WAITSTATE:
            state_ = State::WAITING;
            return true;
        case Command::SETFLAG:
            events_.flag_set(operand);
            return true;
        case Command::CLEARFLAG:
            events_.flag_clear(operand);
            return true;
        case Command::CHECKFLAG:
            // A set flag counts as equal and a clear one as less, so condition 1 jumps if the flag
            // is set and condition 0 if it is clear.
            comparison_ = events_.flag_get(operand) ? 1 : 0;
            return true;
        case Command::INCREMENTGAMESTAT:
            events_.increment_stat(operand);
            return true;
        case Command::RANDOM: {
            // The limit goes through var_get as well. Zero would divide by zero, so it is reported
            // as a command that cannot be done.
            const int limit = events_.var_get(operand);
            if (limit != 0) {
                events_.var_set(Gen3EventData::VAR_RESULT, events_.random.next() % limit);
            }
            return limit != 0;
        }
        case Command::SETVAR:
        case Command::ADDVAR:
        case Command::SUBVAR:
        case Command::COPYVAR:
        case Command::SETORCOPYVAR:
        case Command::COMPARE_VAR_TO_VALUE:
        case Command::COMPARE_VAR_TO_VAR:
            return row.operand_count == 2 && execute_on_variable(row);
        case Command::LOADWORD:
        case Command::LOADBYTE:
        case Command::COPYLOCAL:
        case Command::COMPARE_LOCAL_TO_LOCAL:
        case Command::COMPARE_LOCAL_TO_VALUE:
            return execute_on_locals(row);
        default:
            run_on_field(row, handler);
            return true;
    }
}

bool Gen3ScriptContext::execute_on_variable(const Gen3Instruction& row) {
    const int variable = static_cast<int>(row.operands[0]),
              value = static_cast<int>(row.operands[1]);
    const int before = events_.var_get(variable);
    switch (row.command) {
        case Command::SETVAR:
            events_.var_set(variable, value);
            return true;
        case Command::ADDVAR:
            events_.var_set(variable, before + value);
            return true;
        case Command::SUBVAR: // unlike the sum, this looks into a variable
            events_.var_set(variable, before - events_.var_get(value));
            return true;
        case Command::COMPARE_VAR_TO_VALUE:
            return compare(before, value);
        case Command::COMPARE_VAR_TO_VAR:
            return compare(before, events_.var_get(value));
        // COPYVAR and SETORCOPYVAR both read their source through var_get, whereas SETVAR stores
        // the operand as it is.
        default:
            events_.var_set(variable, events_.var_get(value));
            return true;
    }
}

bool Gen3ScriptContext::execute_on_locals(const Gen3Instruction& row) {
    const std::uint32_t first = row.operands[0], second = row.operands[1];
    const bool copies = row.command == Command::COPYLOCAL;
    // For the other commands the second operand is the value itself, so only these two need it to
    // be a valid index.
    const bool names_two = copies || row.command == Command::COMPARE_LOCAL_TO_LOCAL;
    if (first >= locals_.size() || (names_two && second >= locals_.size())) {
        return false;
    }
    const std::uint32_t value = names_two ? locals_[second] : second;
    if (row.command != Command::COMPARE_LOCAL_TO_LOCAL &&
        row.command != Command::COMPARE_LOCAL_TO_VALUE) {
        locals_[first] = value;
        return true;
    }
    // Locals hold 32 bits, but only the low byte is compared: 257 and 1 are equal here.
    return compare(locals_[first] & 255, value & 255);
}

bool Gen3ScriptContext::branch(const Gen3Instruction& row) {
    if (is_conditional(row.command)) {
        if (row.operands[0] >= std::size(CONDITIONS)) {
            return false;
        }
        // Condition 3 is LESS | EQUAL, which is 3. With comparison_ 1, 3 >> 1 & 1 is 1 and the
        // jump is made; with 2, 3 >> 2 & 1 is 0 and the script simply goes on.
        if ((CONDITIONS[row.operands[0]] >> comparison_ & 1) == 0) {
            return true;
        }
    }
    const std::uint32_t last = row.operands[is_conditional(row.command) ? 1 : 0];
    int target = Gen3Layout::rom_offset(last);
    if (is_standard(row.command)) {
        // For standard commands the operand is a number and not an address, so it replaces the
        // target above. An unknown number is passed over without a fault.
        target = data_.standard_script(static_cast<int>(last));
        if (target < 0) {
            return true;
        }
    }
    // With 19 addresses on the stack a further call still jumps but saves nothing, so its RETURN
    // takes the address of the call before.
    if (is_call(row.command) && stack_.size() < STACK_LIMIT) {
        stack_.push_back(offset_);
    }
    offset_ = target;
    return true;
}

void Gen3ScriptContext::run_on_field(Gen3Instruction row, const Handler& handler) {
    const bool shows_text = row.command >= Command::MESSAGE && row.command <= Command::VELLNAVCALL;
    // A text operand of 0 stands for the address in local 0, which LOADWORD can have put there.
    // The row is a copy, so the script data stays as it is.
    if (shows_text && row.operands[0] == 0) {
        row.operands[0] = locals_[0];
    }
    // Set before the handler runs, so that a fail() from inside the handler is not overwritten by
    // the wait.
    if (is_waited_for(row.command)) {
        state_ = State::NATIVE_WAIT;
    }
    if (handler) {
        handler(row);
    }
}

} // namespace tavrel
