/*
 * Works out a fish's length from two 16-bit numbers and compares or prints it. Both are split into
 * bytes and mixed pairwise, a stepped table turns the result into millimetres, and these become
 * whole inches, split into feet and inches. No random number is drawn, so the same fish and
 * trainer give the same length each time.
 */
#include "game/world/rules/encounters/fish_record.h"

#include <bit>
#include <cstdint>
#include <tuple>

#include "game/core/text.h"
#include "game/world/state/world_records.h"

namespace tavrel {

namespace {

struct Row {
    int threshold, divisor;
};
// The rows have to stay in rising order of threshold, because the search stops at the first one
// above the value and counts the rows it passed.
constexpr Row LENGTHS[] = {{110, 1},     {310, 2},     {710, 4},     {2710, 20},   {7710, 50},
                           {17710, 100}, {32710, 150}, {47710, 150}, {57710, 100}, {62710, 50},
                           {64710, 20},  {65210, 5},   {65410, 2},   {65510, 1}};

int millimetres(int high, int low) {
    const int both = high << 8 | low;
    if (high == 0 && low < 10) {
        return both + 190;
    }
    int step = 2;
    for (const Row& row : LENGTHS) {
        // Only the high bytes are compared, as on the handheld: the first row is never taken.
        if (high < row.threshold >> 8) {
            // High 1 and low 0 make 256 and stop at the row {710, 4} with step 4: 256 - 710 wraps
            // to 65082, a quarter of that is 16270, modulo 256 it is 142, and 400 more gives 542
            // mm.
            return ((both - row.threshold) & 0xFFFF) / row.divisor % 256 + 100 * step;
        }
        ++step;
    }
    return ((both - LENGTHS[std::size(LENGTHS) - 1].threshold) & 0xFFFF) + 1600;
}

/// A byte of the values, mixed with one of the trainer's number.
int mixed(int value, int id) {
    // The casts keep only the low byte, so callers can pass a whole number to get its lower half
    // mixed.
    return std::rotr(static_cast<std::uint8_t>(value), 2) ^
           std::rotr(static_cast<std::uint8_t>(id), 1);
}

} // namespace

FlundrelLength flundrel_length(int dvs, int ot_id) {
    const int inches =
        ((millimetres(mixed(dvs >> 8, ot_id >> 8), mixed(dvs, ot_id)) * 10) & 0xFFFF) / 254;
    // 542 mm become 5420 / 254 = 21 inches, which is 1 foot 9.
    return {inches / 12, inches % 12};
}

bool FlundrelLength::beats(const BestFlundrel& record) const {
    return std::tuple(feet, inches) > std::tuple(int{record.feet}, int{record.inches});
}

std::string FlundrelLength::text() const {
    return format_text("%d′%d″", feet, inches);
}

} // namespace tavrel
