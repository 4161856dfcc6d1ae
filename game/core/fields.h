/*
 * Turns objects into records and back by choosing, at compile time, a form for each field's type.
 * fields_to_record() and fields_from_record() walk a type's fields() with a callback;
 * field_value() writes one field and read_value() reads one, and both go back to the record
 * functions for nested described types. The two chains of branches mirror each other, so a form
 * added or changed in one needs its counterpart in the other.
 */
#pragma once

#include <charconv>
#include <concepts>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "game/core/record.h"

namespace tavrel {

/// Types that list their fields once, as
///
///     static void fields(auto& self, auto&& field) { field("x", self.x), field("y", self.y); }
///
/// become records, for mods and files, with fields_to_record() and come back from them with
/// fields_from_record(): a key that is missing or garbled keeps the field's default.
///
/// Optional fields without a value have no key, an enum with an enum_names() stands by its name, a
/// place {x, y} as [x, y], a map {group, number} likewise, bytes as a list of numbers, and numbered
/// entries under decimal keys.
template <typename T>
concept Described = requires(T& value) {
    // The callback takes `auto&`, so each field must be passed as an lvalue, not as a temporary.
    T::fields(value, [](std::string_view, auto&) {});
};

// The value passed to enum_names() only selects the overload. Names are found by index, so the
// enum's values must run from 0 in the order of the names.
template <typename T>
concept NamedEnum = std::is_enum_v<T> && requires(T value) {
    { enum_names(value) } -> std::convertible_to<std::span<const std::string_view>>;
};

// Excluding described types keeps the forms apart: a type with x, y and a fields() of its own
// becomes a record, not a pair.
template <typename T>
concept Place = requires(T value) {
    { value.x } -> std::convertible_to<int>;
    { value.y } -> std::convertible_to<int>;
}
&&!Described<T>;

template <typename T>
concept GroupedNumber = requires(T value) {
    { value.group } -> std::convertible_to<int>;
    { value.number } -> std::convertible_to<int>;
}
&&!Described<T>;

// Declared ahead because read_value() and field_value() call these before their definitions.
template <typename T>
Record fields_to_record(const T& value);
template <typename T>
T fields_from_record(const Record& record);

/// How a field of any such type stands in a record.
template <typename T>
Value field_value(const T& value);

/// The name of an enum's value.
template <NamedEnum T>
std::string_view name_of(T value) {
    const std::span<const std::string_view> names = enum_names(value);
    // A negative value becomes a huge index here and so gets the empty name, as does one past the
    // end.
    const auto index = static_cast<std::size_t>(value);
    return index < names.size() ? names[index] : std::string_view{};
}

/// The value of that name, or the fallback.
template <NamedEnum T>
T enum_of(std::string_view name, T fallback = {}) {
    const std::span<const std::string_view> names = enum_names(fallback);
    for (std::size_t i = 0; i < names.size(); ++i) {
        if (names[i] == name) {
            return static_cast<T>(i);
        }
    }
    return fallback;
}

namespace fields_detail {

template <typename T>
struct IsOptional : std::false_type {};
template <typename T>
struct IsOptional<std::optional<T>> : std::true_type {};
template <typename T>
struct IsShared : std::false_type {};
template <typename T>
struct IsShared<std::shared_ptr<T>> : std::true_type {};
template <typename T>
struct IsNumbered : std::false_type {};
template <typename T>
struct IsNumbered<std::map<int, T>> : std::true_type {};

template <typename T>
void read_value(const Value& from, T& value) {
    // The first branch that fits wins, so narrow cases stand before wide ones: bool and int before
    // the other integers, and std::string before the list at the end, which would also accept it.
    if constexpr (NamedEnum<T>) {
        // The field's present value is the fallback, so an unknown name leaves it as it was.
        value = enum_of<T>(as_text(from), value);
    } else if constexpr (std::is_enum_v<T>) {
        value = static_cast<T>(as_int(from, static_cast<int>(value)));
    } else if constexpr (std::is_same_v<T, bool>) {
        value = as_flag(from, value);
    } else if constexpr (std::is_same_v<T, int>) {
        value = as_small_int(from, value);
    } else if constexpr (std::is_integral_v<T>) {
        value = static_cast<T>(as_int(from, value));
    } else if constexpr (std::is_floating_point_v<T>) {
        value = static_cast<T>(as_real(from, value));
    } else if constexpr (std::is_same_v<T, std::string>) {
        value = as_text(from, value);
    } else if constexpr (std::is_same_v<T, Record>) {
        value = as_record(from);
    } else if constexpr (std::is_same_v<T, List>) {
        value = as_list(from);
    } else if constexpr (std::is_same_v<T, Value>) {
        value = from;
    } else if constexpr (Place<T>) {
        const List& list = as_list(from);
        value = {as_small_int(value_at(list, 0), value.x),
                 as_small_int(value_at(list, 1), value.y)};
    } else if constexpr (GroupedNumber<T>) {
        const List& list = as_list(from);
        value = {as_small_int(value_at(list, 0), value.group),
                 as_small_int(value_at(list, 1), value.number)};
    } else if constexpr (IsShared<T>::value) {
        // Reads into a fresh, mutable object, since the element type may be const. Other holders
        // of the old pointer see no change, and the field is never null afterwards.
        std::remove_const_t<typename T::element_type> shared{};
        read_value(from, shared);
        value = std::make_shared<typename T::element_type>(std::move(shared));
    } else if constexpr (IsNumbered<T>::value) {
        // Entries that the field held by default are dropped, not merged with those read.
        value.clear();
        for (const auto& [key, entry] : as_record(from)) {
            int number = 0;
            const auto read = std::from_chars(key.data(), key.data() + key.size(), number);
            // The whole key must be a number: "12" is taken, while "12a" stops early and "" fails,
            // so both are skipped.
            if (read.ec == std::errc{} && read.ptr == key.data() + key.size()) {
                read_value(entry, value[number]);
            }
        }
    } else if constexpr (Described<T>) {
        // Starts from a new T, so inner keys that are missing take T's own defaults, not values
        // that the enclosing type gave this field.
        value = fields_from_record<T>(as_record(from));
    } else {
        // What remains must be a container with clear(), value_type and push_back(). The list read
        // replaces the old contents.
        value.clear();
        for (const Value& entry : as_list(from)) {
            typename T::value_type next{};
            read_value(entry, next);
            value.push_back(std::move(next));
        }
    }
}

} // namespace fields_detail

template <typename T>
Value field_value(const T& value) {
    if constexpr (NamedEnum<T>) {
        return Value(name_of(value));
    } else if constexpr (std::is_enum_v<T>) {
        return Value(static_cast<int>(value));
    } else if constexpr (std::is_same_v<T, bool> || std::is_arithmetic_v<T>) {
        return Value(value);
    } else if constexpr (std::is_convertible_v<const T&, std::string_view>) {
        return Value(std::string_view(value));
    } else if constexpr (std::is_same_v<T, Record> || std::is_same_v<T, List> ||
                         std::is_same_v<T, Value>) {
        return Value(value);
    } else if constexpr (Place<T>) {
        return List{value.x, value.y};
    } else if constexpr (GroupedNumber<T>) {
        return List{value.group, value.number};
    } else if constexpr (fields_detail::IsShared<T>::value) {
        // A null pointer is written as an empty record, which a described type reads back as an
        // object with its defaults.
        return value ? field_value(*value) : Value(Record{});
    } else if constexpr (fields_detail::IsNumbered<T>::value) {
        Record entries;
        for (const auto& [number, entry] : value) {
            // Writes plain decimal keys, which read_value() accepts whole: 7 becomes "7" and -3
            // becomes "-3".
            entries[std::to_string(number)] = field_value(entry);
        }
        return entries;
    } else if constexpr (Described<T>) {
        return fields_to_record(value);
    } else {
        List list;
        for (const auto& entry : value) {
            list.push_back(field_value(static_cast<const std::decay_t<decltype(entry)>&>(entry)));
        }
        return list;
    }
}

template <typename T>
Record fields_to_record(const T& value) {
    Record record;
    // `value` is const here, so fields() must take its object as `auto&` to serve both this and
    // the mutable one in fields_from_record().
    T::fields(value, [&record](std::string_view key, const auto& field) {
        using Field = std::decay_t<decltype(field)>;
        if constexpr (fields_detail::IsOptional<Field>::value) {
            if (field) {
                record[key] = field_value(*field);
            }
        } else {
            record[key] = field_value(field);
        }
    });
    return record;
}

template <typename T>
T fields_from_record(const Record& record) {
    // The defaults come from this initialization; a key that is not found returns early and leaves
    // its field untouched.
    T value{};
    T::fields(value, [&record](std::string_view key, auto& field) {
        const auto found = record.find(key);
        if (found == record.end()) {
            return;
        }
        if constexpr (fields_detail::IsOptional<std::decay_t<decltype(field)>>::value) {
            // emplace() comes first because read_value() needs an object to fill. The fallback is
            // therefore a fresh value, not what the optional held before, and a key that is
            // present always leaves the optional filled.
            fields_detail::read_value(found->value(), field.emplace());
        } else {
            fields_detail::read_value(found->value(), field);
        }
    });
    return value;
}

} // namespace tavrel
