/*
 * Turns numbers, flags, texts, number sets, number lists and counts into stored values and back;
 * the header's templates choose among these overloads by the type of a field. Sets and counts
 * become records keyed by decimal numbers, while a number list becomes a plain list or, with a
 * table rule, such a record. Keyed records are read through each_number, which sifts the keys
 * before its caller judges the values.
 */
#include "game/core/stored_form.h"

#include "game/core/text.h"

namespace tavrel {

namespace {

/// Calls back with each number and value of a stored table whose key qualifies, until one call
/// answers that it has enough.
template <typename Take>
void each_number(const Value& stored, StoredTable table, Take take) {
    for (const auto& entry : as_record(stored)) {
        // A key that is no number reads as -1, which the default lowest of 0 passes over. One too
        // large for int, such as "5000000000", is held at 2147483647 before the cast.
        const int number = static_cast<int>(std::min<std::int64_t>(
            number_of_text(entry.key(), -1), std::numeric_limits<int>::max()));
        if (number >= table.lowest && !take(number, entry.value())) {
            return;
        }
    }
}

// The numbers 3 and 7 become {"3": true, "7": true}.
template <typename Numbers>
Record flags_to_stored(const Numbers& numbers) {
    Record row;
    row.reserve(numbers.size());
    for (const int number : numbers) {
        row.emplace(std::to_string(number), true);
    }
    return row;
}

} // namespace

bool is_true(const Value& value) {
    return as_flag(value) || as_real(value) != 0.0;
}

Value to_stored(const NumberSet& value) {
    return flags_to_stored(value);
}

Value to_stored(const NumberList& value) {
    return list_to_stored(value);
}

// The table only selects this keyed form over the plain list; its limits play no part in writing.
Value to_stored(const NumberList& value, StoredTable) {
    return flags_to_stored(value);
}

Value to_stored(const Counts& value) {
    Record row;
    row.reserve(value.size());
    for (const auto& entry : value) {
        row.emplace(std::to_string(entry.number), entry.value);
    }
    return row;
}

void read_stored(const Value& stored, bool& field) {
    field = as_flag(stored, field);
}

void read_stored(const Value& stored, int& field) {
    field = as_small_int(stored, field);
}

void read_stored(const Value& stored, std::int64_t& field) {
    field = as_int(stored, field);
}

void read_stored(const Value& stored, double& field) {
    field = as_real(stored, field);
}

void read_stored(const Value& stored, std::string& field) {
    field = as_text(stored, field);
}

void read_stored(const Value& stored, NumberSet& field, StoredTable table) {
    std::vector<int> numbers;
    each_number(stored, table, [&](int number, const Value& value) {
        // A number stored with false or 0 counts as absent.
        if (is_true(value)) {
            numbers.push_back(number);
        }
        return true;
    });
    field = NumberSet(std::move(numbers));
}

void read_stored(const Value& stored, NumberList& field) {
    field = {};
    for (const Value& number : as_list(stored)) {
        field.set(as_small_int(number));
    }
}

void read_stored(const Value& stored, NumberList& field, StoredTable table) {
    field = {};
    each_number(stored, table, [&](int number, const Value& value) {
        // Checked before adding too, so that a most of 0 takes nothing. Entries that are not true
        // use up no place.
        if (field.size() < table.most && is_true(value)) {
            field.set(number);
        }
        return field.size() < table.most;
    });
}

void read_stored(const Value& stored, Counts& field, StoredTable table) {
    field = {};
    each_number(stored, table, [&](int number, const Value& value) {
        // Counts of 0 or less are dropped.
        if (const int count = as_small_int(value); count > 0 && field.size() < table.most) {
            field.set(number, count);
        }
        return field.size() < table.most;
    });
}

} // namespace tavrel
