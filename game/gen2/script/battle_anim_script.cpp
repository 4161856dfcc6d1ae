/*
 * Steps a byte-coded program one frame at a time. advance_frame() first counts down a pending
 * wait, then decodes and runs commands from the current address until a wait, the final return or
 * an error ends the frame, and hands back the commands it ran. decode_command() turns program
 * bytes into a command without touching the script's state; run() steers by overwriting the
 * address. A stop is final: later frames come back empty.
 */
#include "game/gen2/script/battle_anim_script.h"

#include <algorithm>

namespace tavrel {

namespace {

using Script = Gen2BattleAnimScript;

// A row's place is its opcode minus 0xD0, so rows can't be reordered. {3, 1} is one plain operand
// followed by an address, low byte first; a row may not exceed the five operands that Command
// holds.
struct Form {
    int operands;
    int target_at = -1; ///< the operand with which a two-byte address begins
};

// clang-format off
constexpr Form FORMS[] = {
    // OBJ, five of GFX, INC_OBJ, SET_OBJ
    {4}, {1}, {2}, {3}, {4}, {5}, {1}, {2},
    // INC_BG_EFFECT, two of BATTLER_GFX, CHECK_VELLBALL, TRANSFORM, RAISE_SUB, DROP_SUB, RESET_OBP0
    {1}, {0}, {0}, {0}, {0}, {0}, {0}, {0},
    // SOUND, CRY, MINIMIZE_OPP, OAM_ON, OAM_OFF, CLEAR_OBJS, BEAT_UP, E7
    {2}, {1}, {0}, {0}, {0}, {0}, {0}, {0},
    // UPDATE_ACTOR_PIC, MINIMIZE, EA, EB, EC, ED, IF_PARAM_AND, JUMP_UNTIL
    {0}, {0}, {0}, {0}, {0}, {0}, {3, 1}, {2, 0},
    // BG_EFFECT, BGP, OBP0, OBP1, KEEP_SPRITES, F5, F6, F7
    {4}, {1}, {1}, {1}, {0}, {0}, {0}, {0},
    // IF_PARAM_EQUAL, SET_VAR, INC_VAR, IF_VAR_EQUAL, JUMP, LOOP, CALL, RET
    {3, 1}, {1}, {0}, {3, 1}, {2, 0}, {3, 1}, {2, 0}, {0},
};
// clang-format on
static_assert(std::size(FORMS) == 0x100 - Script::FIRST_COMMAND);

constexpr int PLAYER_SIDE = 0xF0, ENEMY_SIDE = 0x0F;

constexpr int CRY_LENGTH_OFFSETS[] = {192, 64, 0, 0};

} // namespace

Gen2BattleAnimScript::Gen2BattleAnimScript(ByteView region, int base, int start, int parameter,
                                           std::deque<int> wobbles)
    : region_(region),
      base_(base),
      address_(start),
      parameter_(static_cast<std::uint8_t>(parameter)),
      wobbles_(std::move(wobbles)) {
    // A start outside the region fails at once, so even the first frame is empty. Subtracting in
    // 64 bits keeps the offset from overflowing.
    if (!fits(std::int64_t{start} - base, 1, region.size())) {
        stop(true);
    }
}

void Gen2BattleAnimScript::stop(bool failed) {
    stopped_ = true;
    failed_ = failed;
}

Gen2BattleAnimScript::Command Gen2BattleAnimScript::decode_command(ByteView region, int base,
                                                                   int address) {
    Command command;
    const std::int64_t offset = std::int64_t{address} - base;
    if (!fits(offset, 1, region.size())) {
        return command;
    }
    const ByteView bytes = region.subspan(static_cast<std::size_t>(offset));
    command.byte = bytes[0];
    command.size = 1;
    if (command.byte < FIRST_COMMAND) {
        command.ok = true;
        command.operands[0] = command.byte;
        return command;
    }
    const Form& form = FORMS[command.byte - FIRST_COMMAND];
    const auto operands = static_cast<std::size_t>(form.operands);
    // The opcode counts too: four operands need five bytes, so a size equal to the operand count
    // is one short.
    if (bytes.size() <= operands) {
        return {};
    }
    command.ok = true;
    command.name = static_cast<Name>(command.byte);
    command.size += form.operands;
    std::ranges::copy(bytes.subspan(1, operands), command.operands.begin());
    if (form.target_at >= 0) {
        const auto at = static_cast<std::size_t>(form.target_at);
        command.target = command.operands[at] | command.operands[at + 1] << 8;
    }
    return command;
}

std::vector<Gen2BattleAnimScript::Command> Gen2BattleAnimScript::advance_frame() {
    std::vector<Command> commands;
    if (stopped_) {
        return commands;
    }
    // WAIT 3 ends its own frame, three empty frames follow, and the next one runs commands again.
    // WAIT 0 merely ends the frame.
    if (delay_ > 0) {
        --delay_;
        return commands;
    }
    // A program that loops without waiting would never leave here; after 256 commands it counts as
    // failed, though those commands are still returned.
    while (commands.size() < MAX_COMMANDS_PER_FRAME) {
        const Command command = decode_command(region_, base_, address_);
        if (!command.ok) {
            stop(true);
            return commands;
        }
        // Must move before run(): a jump overwrites this address, and CALL saves it as the place
        // to return to.
        address_ += command.size;
        commands.push_back(command);
        if (!run(command)) {
            return commands;
        }
    }
    stop(true);
    return commands;
}

bool Gen2BattleAnimScript::run(const Command& command) {
    const int operand = command.operands[0];
    const auto jump_if = [&](bool condition) {
        if (condition) {
            address_ = command.target;
        }
    };
    switch (command.name) {
        case WAIT:
            delay_ = operand;
            return false;
        // Outside a subroutine this is the regular end. A CALL within a subroutine replaces the
        // saved address, so the RET after the next one ends the script.
        case RET:
            if (!in_subroutine_) {
                stop(false);
                return false;
            }
            in_subroutine_ = false;
            address_ = parent_;
            break;
        case CALL:
            parent_ = address_;
            in_subroutine_ = true;
            address_ = command.target;
            break;
        case JUMP:
            address_ = command.target;
            break;
        // With a parameter of 2 it jumps twice and falls through the third time; later IF_PARAM
        // tests see the lowered value.
        case JUMP_UNTIL:
            if (parameter_ > 0) {
                --parameter_;
                address_ = command.target;
            }
            break;
        case IF_PARAM_AND:
            jump_if(parameter_ & operand);
            break;
        case IF_PARAM_EQUAL:
            jump_if(parameter_ == operand);
            break;
        case IF_VAR_EQUAL:
            jump_if(variable_ == operand);
            break;
        case SET_VAR:
            variable_ = static_cast<std::uint8_t>(operand);
            break;
        case INC_VAR:
            ++variable_;
            break;
        case CHECK_VELLBALL:
            variable_ = WOBBLE_ESCAPED;
            if (!wobbles_.empty()) {
                variable_ = static_cast<std::uint8_t>(wobbles_.front());
                wobbles_.pop_front();
            }
            break;
        case LOOP:
            // The count is read on the first arrival only. With 3, passes_left_ starts at 2, so
            // LOOP jumps back twice and then falls through: the body runs three times. A count of
            // 0 jumps back without setting in_loop_.
            if (!in_loop_) {
                if (operand == 0) {
                    address_ = command.target;
                    break;
                }
                in_loop_ = true;
                passes_left_ = operand - 1;
            }
            if (passes_left_ > 0) {
                --passes_left_;
                address_ = command.target;
            } else {
                in_loop_ = false;
            }
            break;
        default:
            break;
    }
    return true;
}

int Gen2BattleAnimScript::sound_panning(int selector, bool enemy_turn) {
    return (selector & 1) == (enemy_turn ? 1 : 0) ? PLAYER_SIDE : ENEMY_SIDE;
}

Sound Gen2BattleAnimScript::cry_with_offsets(Sound cry, int variant) {
    if (const int longer = CRY_LENGTH_OFFSETS[variant & 3]; longer > 0) {
        // A cry without a length counts as 0, and the sum is kept to 16 bits: 0xFFF0 + 64 becomes
        // 0x30.
        cry.cry_length = (cry.cry_length.value_or(0) + longer) & 0xFFFF;
    }
    return cry;
}

} // namespace tavrel
