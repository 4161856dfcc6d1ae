#pragma once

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

} // namespace tavrel
