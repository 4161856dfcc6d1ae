/*
 * Translates movement steps into bytes, one statement after the other, and closes them with an end
 * byte. A step's name is looked up in a table that gives its code and tells whether a direction, a
 * number or nothing follows. A direction is added to the code, while a number gets a byte of its
 * own. The first mistake stops the work and is returned with its line.
 */
#include "cartridge_kit/script/movement_writer.h"

#include <algorithm>

#include "game/core/text.h"

namespace tavrel {

namespace {

// Counts the closing byte too, so 127 bytes are left for the steps.
constexpr std::size_t LONGEST = 128;
// Waits of 1 to 8 have codes of their own, 62 to 69: SHORT_WAIT plus the length.
constexpr int END = 71, SHORT_WAIT = 61, LONGEST_SHORT_WAIT = 8, WAIT = 70;

struct Step {
    std::string_view name;
    // For a step with a direction this is the code for down; up, left and right are the next
    // three, in the order of DIRECTIONS.
    int code;
    enum Takes { NOTHING, DIRECTION, NUMBER } takes = NOTHING;
};

// Written down on its own, like the table of commands.
// clang-format off
constexpr Step STEPS[] = {
    {"turn_head", 0, Step::DIRECTION},        {"turn_step", 4, Step::DIRECTION},
    {"slow_step", 8, Step::DIRECTION},        {"step", 12, Step::DIRECTION},
    {"big_step", 16, Step::DIRECTION},        {"slow_slide_step", 20, Step::DIRECTION},
    {"slide_step", 24, Step::DIRECTION},      {"fast_slide_step", 28, Step::DIRECTION},
    {"turn_away", 32, Step::DIRECTION},       {"turn_in", 36, Step::DIRECTION},
    {"turn_waterfall", 40, Step::DIRECTION},  {"slow_jump_step", 44, Step::DIRECTION},
    {"jump_step", 48, Step::DIRECTION},       {"fast_jump_step", 52, Step::DIRECTION},
    {"remove_sliding", 56},                   {"set_sliding", 57},
    {"remove_fixed_facing", 58},              {"fix_facing", 59},
    {"show_object", 60},                      {"hide_object", 61},
    {"wait", WAIT, Step::NUMBER},             {"step_wait_end", 72, Step::NUMBER},
    {"remove_object", 73},                    {"step_loop", 74},
    {"step_stop", 75},                        {"teleport_from", 76},
    {"teleport_to", 77},                      {"skyfall", 78},
    {"step_dig", 79, Step::NUMBER},           {"step_bump", 80},
    {"fish_got_bite", 81},                    {"fish_cast_rod", 82},
    {"hide_emote", 83},                       {"show_emote", 84},
    {"step_shake", 85, Step::NUMBER},         {"tree_shake", 86},
    {"rock_smash", 87, Step::NUMBER},         {"return_dig", 88, Step::NUMBER},
    {"skyfall_top", 89},
};
// clang-format on

constexpr std::string_view DIRECTIONS[] = {"down", "up", "left", "right"};

} // namespace

WrittenMovement write_movement(std::span<const Statement> steps) {
    WrittenMovement movement;
    // Marks the whole movement as failed; the bytes written so far stay in it.
    const auto fail = [&](const Statement& step, const std::string& message) {
        movement.ok = false;
        movement.line = step.line;
        movement.message = message;
        return movement;
    };
    const auto add = [&](std::int64_t byte) {
        movement.bytes.push_back(static_cast<std::uint8_t>(byte));
    };
    for (const Statement& statement : steps) {
        const std::vector<std::string_view> words = words_of(statement);
        const auto step = std::ranges::find(STEPS, words[0], &Step::name);
        if (step == std::end(STEPS)) {
            return fail(statement, "there is no step \"" + std::string(words[0]) + "\"");
        }
        if (step->takes == Step::DIRECTION) {
            const auto direction =
                words.size() > 1 ? std::ranges::find(DIRECTIONS, words[1]) : std::end(DIRECTIONS);
            const std::int64_t times = words.size() > 2 ? number_of_text(words[2]) : 1;
            // A missing direction and an unknown one both arrive here as the end of the list, so
            // the subtraction below works on a real one.
            if (direction == std::end(DIRECTIONS) || times < 1 || times > 99 || words.size() > 3) {
                return fail(statement, "write it as \"" + std::string(words[0]) + " left\" or \"" +
                                           std::string(words[0]) + " left 3\"");
            }
            for (std::int64_t i = 0; i < times; ++i) {
                // "step left 3" adds 12 + 2 = 14 three times.
                add(step->code + (direction - DIRECTIONS));
            }
            continue;
        }
        const std::int64_t number = words.size() > 1 ? number_of_text(words[1], -1) : -1;
        if (step->takes == Step::NOTHING ? words.size() > 1
                                         : words.size() != 2 || number < 0 || number > 255) {
            return fail(statement,
                        step->takes == Step::NOTHING
                            ? "nothing can follow \"" + std::string(words[0]) + "\""
                            : "a number up to 255 must follow \"" + std::string(words[0]) + "\"");
        }
        // "wait 3" becomes the single byte 64, "wait 20" the two bytes 70 and 20. A wait of 0
        // takes the long form as well, since 61 is the code of hide_object.
        if (step->code == WAIT && number >= 1 && number <= LONGEST_SHORT_WAIT) {
            add(SHORT_WAIT + number);
            continue;
        }
        add(step->code);
        if (step->takes == Step::NUMBER) {
            add(number);
        }
    }
    add(END);
    if (movement.bytes.size() > LONGEST) {
        // There is a last step to name here: without steps the movement is one byte long and
        // cannot be too long.
        return fail(steps.back(), "this movement is too long: cut it into two");
    }
    return movement;
}

} // namespace tavrel
