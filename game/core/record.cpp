/*
 * Reads values out of JSON objects and arrays whose shape is not known beforehand. Readers that
 * take a key go through value_of(), those that take an index through value_at(), and both hand the
 * value to an as_ function that checks its kind. Whatever is missing becomes one shared null,
 * which fails those checks and so ends in the fallback. Lists and records are returned by
 * reference, into the source or to a shared empty one.
 */
#include "game/core/record.h"

#include <cmath>
#include <limits>

namespace tavrel {

namespace {

const List NO_LIST;
const Record NO_RECORD;
// Its kind is null, so no if_ test matches it. A key stored as null therefore reads like a missing
// one; has() tells them apart.
const Value NO_VALUE;

// Clamps before the cast, so 3000000000 becomes 2147483647 instead of wrapping to a negative
// number.
int to_int(std::int64_t value) {
    return static_cast<int>(std::clamp<std::int64_t>(value, std::numeric_limits<int>::min(),
                                                     std::numeric_limits<int>::max()));
}

} // namespace

// The reference points into the row, so it must not be kept past a change to the row or its end.
const Value& value_of(const Record& row, std::string_view key) {
    const auto found = row.find(key);
    return found == row.end() ? NO_VALUE : found->value();
}

std::int64_t saturate(double value) {
    // Two to the 63rd, one more than the largest int64. A double holds it exactly but not that
    // largest value, hence the test with >= above and < below.
    constexpr double limit = 9223372036854775808.0;
    if (std::isnan(value)) {
        return 0;
    }
    if (value >= limit) {
        return std::numeric_limits<std::int64_t>::max();
    }
    if (value < -limit) {
        return std::numeric_limits<std::int64_t>::min();
    }
    return static_cast<std::int64_t>(value);
}

std::int64_t as_int(const Value& value, std::int64_t fallback) {
    if (const auto* whole = value.if_int64()) {
        return *whole;
    }
    if (const auto* large = value.if_uint64()) {
        // Compared while still unsigned: a cast first would turn the upper half of the range
        // negative.
        return static_cast<std::int64_t>(
            std::min<std::uint64_t>(*large, std::numeric_limits<std::int64_t>::max()));
    }
    if (const auto* real = value.if_double()) {
        // Checked here because saturate() would give 0 and lose the caller's fallback.
        return std::isnan(*real) ? fallback : saturate(*real);
    }
    return fallback;
}

double as_real(const Value& value, double fallback) {
    if (const auto* real = value.if_double()) {
        return std::isnan(*real) ? fallback : *real; // a mod may divide by nothing
    }
    if (const auto* large = value.if_uint64()) {
        // Beyond two to the 53rd neighbouring whole numbers can share one double.
        return static_cast<double>(*large);
    }
    if (const auto* whole = value.if_int64()) {
        return static_cast<double>(*whole);
    }
    return fallback;
}

bool as_flag(const Value& value, bool fallback) {
    // Numbers do not count as flags: a stored 1 gives the fallback.
    const auto* flag = value.if_bool();
    return flag ? *flag : fallback;
}

std::string as_text(const Value& value, std::string_view fallback) {
    const auto* text = value.if_string();
    return text ? std::string(text->data(), text->size()) : std::string(fallback);
}

const List& as_list(const Value& value) {
    const auto* list = value.if_array();
    return list ? *list : NO_LIST;
}

const Record& as_record(const Value& value) {
    const auto* record = value.if_object();
    return record ? *record : NO_RECORD;
}

std::int64_t int_of(const Record& row, std::string_view key, std::int64_t fallback) {
    return as_int(value_of(row, key), fallback);
}

double real_of(const Record& row, std::string_view key, double fallback) {
    return as_real(value_of(row, key), fallback);
}

bool flag_of(const Record& row, std::string_view key, bool fallback) {
    return as_flag(value_of(row, key), fallback);
}

std::string text_of(const Record& row, std::string_view key, std::string_view fallback) {
    return as_text(value_of(row, key), fallback);
}

const List& list_of(const Record& row, std::string_view key) {
    return as_list(value_of(row, key));
}

const Record& record_of(const Record& row, std::string_view key) {
    return as_record(value_of(row, key));
}

// The index stays signed until it is checked, so -1 gives null rather than a huge position. With
// three entries, 0 to 2 are valid.
const Value& value_at(const List& list, std::int64_t index) {
    return index >= 0 && index < static_cast<std::int64_t>(list.size())
               ? list[static_cast<std::size_t>(index)]
               : NO_VALUE;
}

std::int64_t int_at(const List& list, std::int64_t index, std::int64_t fallback) {
    return as_int(value_at(list, index), fallback);
}

int small_int_of(const Record& row, std::string_view key, int fallback) {
    return to_int(int_of(row, key, fallback));
}

int as_small_int(const Value& value, int fallback) {
    return to_int(as_int(value, fallback));
}

} // namespace tavrel
