/*
 * Keeps flags, variables and counters in containers that hold only what was set; what is absent
 * reads as clear or 0. Flags and variables go through word() first, so reading and writing agree
 * on the same 16-bit key. clear_temp() drops what belongs to one map and leaves the counters
 * alone.
 */
#include "game/gen3/field/events/event_data.h"

#include <algorithm>
#include <span>

namespace tavrel {

namespace {

constexpr int MOST_OF_A_STAT = 0xFFFFFF;

// Flags that hold for one map like the temporary ones; the one for strength stands among them.
constexpr int FP_CLEARED[] = {2125, 2126, 2089, 2145},
              HAWE_CLEARED[] = {2051, 2052, 2053, 2055, 2114},
              THESSOL_CLEARED[] = {2221, 2222, 2185, 2241, 2176};
// A position in each of the three lists, so their order matters: for FP it gives 2089.
constexpr int STRENGTH = 2;

std::span<const int> cleared_flags(Gen3Group group) {
    switch (group) {
        case Gen3Group::FP:
            return FP_CLEARED;
        case Gen3Group::HAWE:
            return HAWE_CLEARED;
        case Gen3Group::THESSOL:
            break;
    }
    return THESSOL_CLEARED;
}

// Wraps instead of clamping: -1 becomes 65535.
constexpr std::uint16_t word(int value) {
    return static_cast<std::uint16_t>(value);
}

} // namespace

Gen3EventData::Gen3EventData(std::string_view game_id)
    : game_(game_id), group_(gen3_group(game_id)) {}

bool Gen3EventData::flag_get(int flag) const {
    return flags_.contains(word(flag));
}

void Gen3EventData::flag_set(int flag) {
    // Tested after the cut to 16 bits, so 65536 is refused as well.
    if (word(flag) != 0) {
        flags_.insert(word(flag));
    }
}

void Gen3EventData::flag_clear(int flag) {
    flags_.erase(word(flag));
}

int Gen3EventData::var_get(int id) const {
    // Lets callers pass a number or a variable alike: 5 gives 5, 0x4000 gives what is stored
    // there.
    if (word(id) < VARS_START) {
        return word(id);
    }
    const auto found = variables_.find(word(id));
    return found == variables_.end() ? 0 : found->second;
}

void Gen3EventData::var_set(int id, int value) {
    if (word(id) >= VARS_START) {
        variables_[word(id)] = word(value);
    }
}

void Gen3EventData::clear_temp() {
    for (int flag = 0; flag < TEMP_FLAGS; ++flag) {
        flag_clear(flag);
    }
    for (int variable = 0; variable < TEMP_VARS; ++variable) {
        variables_.erase(word(VARS_START + variable));
    }
    for (const int flag : cleared_flags(group_)) {
        flag_clear(flag);
    }
}

void Gen3EventData::increment_stat(int stat) {
    int& count = stats_[stat];
    // Stays at the limit and never wraps to 0.
    count = std::min(count + 1, MOST_OF_A_STAT);
}

int Gen3EventData::stat(int stat) const {
    const auto found = stats_.find(stat);
    return found == stats_.end() ? 0 : found->second;
}

int Gen3EventData::strength_flag() const {
    return cleared_flags(group_)[STRENGTH];
}

} // namespace tavrel
