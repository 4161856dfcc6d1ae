#pragma once

#include <boost/json.hpp>
#include <memory>
#include <string>
#include <string_view>

namespace tavrel {

/// What a mod or a stored file can see. Keys keep the order in which they were added; take one out
/// with stable_erase(), since erase() moves the last key into its place.
using Record = boost::json::object;
using Value = boost::json::value;
using List = boost::json::array;
using SharedRecord = std::shared_ptr<const Record>;

/// Tolerant reading: a key that is missing or of another kind gives the fallback. Numbers of either
/// kind are accepted, reals are cut towards zero and saturate. Nothing here raises.
std::int64_t int_of(const Record& row, std::string_view key, std::int64_t fallback = 0);
double real_of(const Record& row, std::string_view key, double fallback = 0.0);
bool flag_of(const Record& row, std::string_view key, bool fallback = false);
std::string text_of(const Record& row, std::string_view key, std::string_view fallback = {});
const List& list_of(const Record& row, std::string_view key);
const Record& record_of(const Record& row, std::string_view key);

/// The same for a value taken on its own, such as an entry of a list.
std::int64_t as_int(const Value& value, std::int64_t fallback = 0);
double as_real(const Value& value, double fallback = 0.0);
bool as_flag(const Value& value, bool fallback = false);
std::string as_text(const Value& value, std::string_view fallback = {});
const List& as_list(const Value& value);
const Record& as_record(const Value& value);

/// The value under a key, or null.
const Value& value_of(const Record& row, std::string_view key);

/// The entry of a list, or null beyond its ends.
const Value& value_at(const List& list, std::int64_t index);
std::int64_t int_at(const List& list, std::int64_t index, std::int64_t fallback = 0);

/// int_of() for callers that keep an int: saturated to its range.
int small_int_of(const Record& row, std::string_view key, int fallback = 0);
int as_small_int(const Value& value, int fallback = 0);

/// A real cut towards zero and held within the range of the whole numbers; not-a-number gives 0.
std::int64_t saturate(double value);

inline bool has(const Record& row, std::string_view key) {
    return row.find(key) != row.end();
}

} // namespace tavrel
