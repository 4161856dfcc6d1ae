#pragma once

#include <string>
#include <string_view>

#include "game/core/bytes.h"
#include "game/core/json.h"

/// What a cache holds, written as a test can read it.
namespace tavrel {

inline Value parsed(std::string_view json) {
    return *parse_json(json);
}
inline Record parsed_record(std::string_view json) {
    return parsed(json).as_object();
}

/// A run of bytes that can be compared.
inline Bytes copied(ByteView view) {
    return Bytes(view.begin(), view.end());
}

/// The names of all fields that hold nothing, each with a blank behind it.
inline std::string empty_fields(const Record& record) {
    std::string names;
    for (const auto& [key, value] : record) {
        const bool is_empty = (value.is_object() && value.get_object().empty()) ||
                              (value.is_array() && value.get_array().empty()) || value == 0 ||
                              value.is_null();
        names += is_empty ? std::string(key) + " " : "";
    }
    return names;
}

} // namespace tavrel
