#pragma once

#include "game/core/record.h"

namespace tavrel {

/// Pixels as a mod gives them: a list of numbers, or a text with a byte for each.
inline List told_pixels(const Record& told, std::string_view key) {
    const Value& value = value_of(told, key);
    if (!value.is_string()) {
        return as_list(value);
    }
    List pixels;
    for (const char byte : value.get_string()) {
        pixels.push_back(static_cast<std::uint8_t>(byte));
    }
    return pixels;
}

} // namespace tavrel
