#pragma once

#include <array>
#include <limits>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/bounded.h"
#include "game/core/fields.h"
#include "game/core/numbers.h"
#include "game/core/record.h"
#include "game/core/short_text.h"

/// The stored form of a struct, written down once for both directions.
///
/// A struct that is stored as it is lists its fields as fields.h tells, in the order of the file,
/// and needs no more. One with rules for single fields, or that mends what it reads, has a
/// to_record() and a from_record() beside a function of the same kind, which they call with a
/// StoredWriter or a StoredReader:
///
///     template <typename Gift, typename Visitor>
///     void each_stored(Gift& gift, Visitor&& visit) {
///         visit("item", gift.item);
///         visit("partner_ids", gift.partner_ids, StoredList{5});
///     }
///
/// Reading never fails. A missing key leaves the field as it is, a number is brought into the
/// field's own bounds, and what is of another kind reads as nothing.
namespace tavrel {

/// A field that is stored as a table keyed by numbers: reading takes keys from `lowest`, and the
/// first `most` of them.
struct StoredTable {
    int lowest = 0;
    int most = std::numeric_limits<int>::max();
};

/// A list of which reading takes the first `most` entries.
struct StoredList {
    int most = std::numeric_limits<int>::max();
};

/// Whether a stored value counts as true: a flag, or any number but 0.
bool is_true(const Value& value);

template <typename T>
concept Recordable = requires(const T& value, const Value& stored) {
    { value.to_record() } -> std::convertible_to<Value>;
    { T::from_record(stored) } -> std::convertible_to<T>;
};

template <typename T>
concept Storable = Recordable<T> || Described<T>;

template <Described T>
Record fields_to_stored(const T& value);
template <Described T>
T fields_from_stored(const Value& stored);

// Writing.

inline Value to_stored(bool value) {
    return value;
}
inline Value to_stored(int value) {
    return value;
}
inline Value to_stored(std::int64_t value) {
    return value;
}
inline Value to_stored(double value) {
    return value;
}
inline Value to_stored(const std::string& value) {
    return Value(value);
}
Value to_stored(const NumberSet& value);
Value to_stored(const NumberList& value);
Value to_stored(const NumberList& value, StoredTable table);
Value to_stored(const Counts& value);

template <int LOW, int HIGH>
Value to_stored(Clamped<LOW, HIGH> value) {
    return int{value};
}
template <int BITS>
Value to_stored(Masked<BITS> value) {
    return int{value};
}
template <int MOST>
Value to_stored(const ShortText<MOST>& value) {
    return to_stored(value.str());
}
template <Storable T>
Value to_stored(const T& value) {
    if constexpr (Recordable<T>) {
        return value.to_record();
    } else {
        return fields_to_stored(value);
    }
}
template <Storable T>
Value to_stored(const std::optional<T>& value) {
    return value ? to_stored(*value) : Value(Record{});
}
template <typename Entries>
List list_to_stored(const Entries& entries) {
    List list;
    list.reserve(entries.size());
    for (const auto& entry : entries) {
        list.push_back(to_stored(entry));
    }
    return list;
}
template <typename T, std::size_t N>
Value to_stored(const std::array<T, N>& value) {
    return list_to_stored(value);
}
template <typename T>
Value to_stored(const std::vector<T>& value) {
    return list_to_stored(value);
}

// Reading.

void read_stored(const Value& stored, bool& field);
void read_stored(const Value& stored, int& field);
void read_stored(const Value& stored, std::int64_t& field);
void read_stored(const Value& stored, double& field);
void read_stored(const Value& stored, std::string& field);
void read_stored(const Value& stored, NumberSet& field, StoredTable table = {});
void read_stored(const Value& stored, NumberList& field);
void read_stored(const Value& stored, NumberList& field, StoredTable table);
void read_stored(const Value& stored, Counts& field, StoredTable table = {});

template <int LOW, int HIGH>
void read_stored(const Value& stored, Clamped<LOW, HIGH>& field) {
    field = as_int(stored, field);
}
template <int BITS>
void read_stored(const Value& stored, Masked<BITS>& field) {
    field = as_int(stored, field);
}
template <int MOST>
void read_stored(const Value& stored, ShortText<MOST>& field) {
    field = as_text(stored, field.str());
}
template <Storable T>
void read_stored(const Value& stored, T& field) {
    if constexpr (Recordable<T>) {
        field = T::from_record(stored);
    } else {
        field = fields_from_stored<T>(stored);
    }
}

/// An empty record stands for nothing.
template <Storable T>
void read_stored(const Value& stored, std::optional<T>& field) {
    field.reset();
    if (!as_record(stored).empty()) {
        // clang finds nothing for emplace() where T lies within the class that holds it.
        field = T();
        read_stored(stored, *field);
    }
}

/// The entries that are there; the others keep what they hold.
template <typename T, std::size_t N>
void read_stored(const Value& stored, std::array<T, N>& field) {
    const List& list = as_list(stored);
    for (std::size_t i = 0; i < std::min(N, list.size()); ++i) {
        read_stored(list[i], field[i]);
    }
}

/// Where records are expected, other entries are dropped and do not count.
template <typename T>
void read_stored(const Value& stored, std::vector<T>& field, StoredList list = {}) {
    field.clear();
    for (const Value& entry : as_list(stored)) {
        if (static_cast<int>(field.size()) == list.most) {
            return;
        }
        if (!Storable<T> || entry.is_object()) {
            read_stored(entry, field.emplace_back());
        }
    }
}

class StoredWriter {
public:
    explicit StoredWriter(Record& row) : row_(row) {}

    /// Rules that only reading needs are passed over.
    template <typename Field, typename... Rules>
    void operator()(std::string_view key, const Field& field, const Rules&... rules) const {
        if constexpr (requires { to_stored(field, rules...); }) {
            row_.insert_or_assign(key, to_stored(field, rules...));
        } else {
            row_.insert_or_assign(key, to_stored(field));
        }
    }

private:
    Record& row_;
};

class StoredReader {
public:
    explicit StoredReader(const Record& row) : row_(row) {}

    template <typename Field, typename... Rules>
    void operator()(std::string_view key, Field& field, const Rules&... rules) const {
        if (const auto found = row_.find(key); found != row_.end()) {
            read_stored(found->value(), field, rules...);
        }
    }

private:
    const Record& row_;
};

template <Described T>
Record fields_to_stored(const T& value) {
    Record row;
    T::fields(value, StoredWriter{row});
    return row;
}

template <Described T>
T fields_from_stored(const Value& stored) {
    T value;
    T::fields(value, StoredReader{as_record(stored)});
    return value;
}

} // namespace tavrel
