/*
 * Rolls the chances and durations of ailments and finds the text for a status byte. Chances
 * compare one random byte with a threshold out of 256, durations are drawn from a range. The
 * functions only return what was rolled; storing it in a creature and counting it down is left to
 * the caller.
 */
#include "game/growth/status.h"

#include <span>

#include "game/core/random.h"

namespace tavrel {

namespace {

struct StatusLabel {
    int flags;
    std::string_view text;
};

// The order of the labels decides when several flags are set. A label matches if any of its bits
// is set, so SLEEP_MASK covers each count of sleep turns from 1 to 7.
std::string_view first_label(std::span<const StatusLabel> labels, int status) {
    for (const StatusLabel& label : labels) {
        if (Gen2Status::has(status, label.flags)) {
            return label.text;
        }
    }
    return {};
}

} // namespace

namespace Gen2Status {

int roll_sleep(Random& random, SleepRules rules) {
    if (rules.corvallo_cup) {
        return random.between(2, 3);
    }
    // Tested before the tower's rule, so with both set the range is 1 to 7 and the tower's limit
    // of 4 has no effect.
    if (rules.can_be_short) {
        return random.between(1, 7);
    }
    return random.between(2, rules.battle_tower ? 4 : 7);
}

bool rolls_full_paralysis(Random& random) {
    // 63 of 256 is a little under a quarter.
    return random.byte() < 63;
}

bool rolls_thaw(Random& random) {
    return random.byte() < 25;
}

std::string_view abbreviation(int status) {
    static constexpr StatusLabel LABELS[] = {
        {POISON, "PSN"}, {BURN, "BRN"}, {FREEZE, "FRZ"}, {PARALYSIS, "PAR"}, {SLEEP_MASK, "SLP"}};
    return first_label(LABELS, status);
}

std::string_view name_of(int status) {
    static constexpr StatusLabel LABELS[] = {{SLEEP_MASK, "sleep"},
                                             {FREEZE, "freeze"},
                                             {PARALYSIS, "paralysis"},
                                             {BURN, "burn"},
                                             {POISON, "poison"}};
    return first_label(LABELS, status);
}

} // namespace Gen2Status

namespace Gen2Substatus {

int roll_confusion(Random& random) {
    return random.between(2, 5);
}

int roll_rampage_turns(Random& random, bool long_rampage) {
    return long_rampage ? random.between(2, 3) : random.between(1, 2);
}

int roll_rampage_confusion(Random& random, bool long_rampage) {
    return long_rampage ? roll_confusion(random) : random.between(2, 3);
}

bool rolls_confusion_hit(Random& random) {
    return random.byte() < 128;
}

int roll_disable(Random& random, bool can_be_short) {
    // A 0 is drawn again unless short durations are allowed. The 1 added below makes 1 to 7 into 2
    // to 8 turns, and an accepted 0 into 1; if no draw is accepted, the result is 2.
    const auto turns = draw_until([&] { return random.between(0, 7); },
                                  [can_be_short](int drawn) { return can_be_short || drawn != 0; });
    return turns.value_or(1) + 1;
}

int roll_encore(Random& random) {
    return random.between(0, 3) + 3;
}

bool rolls_attract_immobile(Random& random) {
    return random.byte() < 128;
}

int roll_trap_turns(Random& random) {
    return random.between(3, 6);
}

int roll_gen1_trap_turns(Random& random) {
    int turns = random.byte() & 3;
    // A second draw replaces a first of 2 or 3, which favours short traps: 1 and 2 turns come up
    // 3/8 of the time each, 3 and 4 turns 1/8 each.
    if (turns >= 2) {
        turns = random.byte() & 3;
    }
    return turns + 1;
}

} // namespace Gen2Substatus

} // namespace tavrel
