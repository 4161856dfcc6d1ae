/*
 * Turns a movement's bytes into a list of commands up to the end code, and adds helpers for a spin
 * counter packed in one number and for a ready-made shake movement in the same byte format.
 * decode() finds each code in a table of ranges, which gives name and width, then derives
 * direction, length or value from the code or its operand.
 */
#include "game/gen2/script/movement.h"

#include <algorithm>

namespace tavrel::Gen2WorldMovement {

namespace {

constexpr int FIRST_WITHOUT_DIRECTION = 56, SHORT_SLEEP = 62, SLEEP = 70, SHAKE = 85;

/// A kind holds from its first code up to the next row's.
struct Kind {
    // Rows must ascend by this, since decode() searches them in halves. An empty name marks what
    // is no movement: 71 is the end code, and the row at 90 catches all codes from there up.
    int first;
    std::string_view name;
    int width = 1;
};
// clang-format off
constexpr Kind KINDS[] = {
    {0, "turn_head"},             {4, "turn_step"},    {8, "slow_step"},
    {12, "step"},                 {16, "big_step"},    {20, "slow_slide_step"},
    {24, "slide_step"},           {28, "fast_slide_step"},
    {32, "turn_away"},            {36, "turn_in"},     {40, "turn_waterfall"},
    {44, "slow_jump_step"},       {48, "jump_step"},   {52, "fast_jump_step"},
    {56, "remove_sliding"},       {57, "set_sliding"},
    {58, "remove_fixed_facing"},  {59, "fix_facing"},
    {60, "show_object"},          {61, "hide_object"},
    {62, "step_sleep"},           {70, "step_sleep", 2},
    {STEP_END, ""},               {72, "step_wait_end", 2},
    {73, "remove_object"},        {74, "step_loop"},   {75, "step_stop"},
    {76, "teleport_from"},        {77, "teleport_to"}, {78, "skyfall"},
    {79, "step_dig", 2},          {80, "step_bump"},
    {81, "fish_got_bite"},        {82, "fish_cast_rod"},
    {83, "hide_emote"},           {84, "show_emote"},
    {85, "step_shake", 2},        {86, "tree_shake"},
    {87, "rock_smash", 2},        {88, "return_dig", 2},
    {89, "skyfall_top"},          {90, ""},
};
// clang-format on

constexpr int SPIN_FACINGS[] = {0, 3, 1, 2}; // down, right, up, left

} // namespace

DecodedMovement decode(ByteView bytes) {
    DecodedMovement movement;
    const auto fail = [&](const char* reason) {
        movement.ok = false;
        movement.reason = reason;
        return movement;
    };
    const auto fail_at = [&](const MovementCommand& command, const char* reason) {
        movement.commands.clear();
        movement.offset = command.offset;
        movement.opcode = command.opcode;
        return fail(reason);
    };
    if (bytes.empty()) {
        return fail("missing_movement");
    }
    for (std::size_t at = 0; at < bytes.size() && movement.commands.size() < MAX_COMMANDS;) {
        const int code = bytes[at];
        // Takes the last row that doesn't begin above the code: 14 lands on the row of 12, a step.
        // The row at 0 guarantees that there is one.
        const Kind& kind = *(std::ranges::upper_bound(KINDS, code, {}, &Kind::first) - 1);
        MovementCommand command{code, static_cast<int>(at), kind.width, kind.name};
        // Has to come before the test for an empty name, which the end code's row has too.
        if (code == STEP_END) {
            movement.bytes = command.offset + 1;
            return movement;
        }
        if (kind.name.empty()) {
            return fail_at(command, "unsupported_movement_command");
        }
        if (bytes.size() - at < static_cast<std::size_t>(kind.width)) {
            return fail_at(command, "truncated_movement_operands");
        }
        if (code < FIRST_WITHOUT_DIRECTION) {
            command.direction = code % 4;
        } else if (code >= SHORT_SLEEP && code < SLEEP) {
            // 62 gives a length of 1, 69 gives 8.
            command.length = code - SHORT_SLEEP + 1;
        } else if (kind.width == 2) {
            (code == SLEEP ? command.length : command.value) = bytes[at + 1];
        }
        at += static_cast<std::size_t>(kind.width);
        movement.commands.push_back(command);
    }
    return fail(movement.commands.size() == MAX_COMMANDS ? "movement_command_limit"
                                                         : "movement_terminator_missing");
}

int spin_advance(int spin) {
    // The low four bits count passes, bits 4 and 5 the turns: 0x02 becomes 0x03, 0x03 becomes
    // 0x10, and 0x33 wraps to 0.
    const int passes = (spin & 0x0F) + 1;
    return passes < 4 ? (spin & 0x30) | passes : (spin + 0x10) & 0x30;
}

int spin_facing(int spin) {
    return SPIN_FACINGS[spin >> 4 & 3];
}

Bytes earthquake_stream(int value) {
    // A value of 0x50 shakes with 0x50 and sleeps for its low six bits, 16.
    return {SHAKE, static_cast<std::uint8_t>(value), SLEEP, static_cast<std::uint8_t>(value & 0x3F),
            STEP_END};
}

} // namespace tavrel::Gen2WorldMovement
