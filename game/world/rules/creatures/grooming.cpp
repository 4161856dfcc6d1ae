#include "game/world/rules/creatures/grooming.h"

#include <array>

namespace tavrel {

namespace {

struct Row {
    int weight; ///< of 256
    GroomOutcome outcome;
};

// The lady's list lacks a last row for 255: the handheld reads on into what follows it, and
// scripts see what it finds there.
constexpr GroomOutcome BEYOND_THE_LIST = {115, 208}, BEYOND_THE_FIRST_LIST = {107, 207};

constexpr std::array<Row, 3> LISTS[] = {
    {{{76, {2, 9}}, {128, {3, 10}}, {52, {4, 11}}}},
    {{{154, {2, 12}}, {76, {3, 13}}, {26, {4, 14}}}},
    {{{255, {2, 18}}, {0, {}}, {0, {}}}},
};

} // namespace

GroomOutcome groom_outcome(Groomer groomer, int roll, bool quenloe) {
    int left = roll & 0xFF;
    for (const Row& row : LISTS[static_cast<int>(groomer)]) {
        if (left < row.weight) {
            return row.outcome;
        }
        left -= row.weight;
    }
    return quenloe ? BEYOND_THE_LIST : BEYOND_THE_FIRST_LIST;
}

} // namespace tavrel
