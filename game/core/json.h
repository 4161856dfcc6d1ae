#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "game/core/record.h"

namespace tavrel {

enum class JsonKeys { KEEP, SORT };
enum class JsonShape { TABBED, ONE_LINE };

/// The value of a JSON text, or nothing if it is not one. Reads everything that write_json()
/// writes, to the last digit. Nesting beyond MAX_JSON_DEPTH is refused.
std::optional<Value> parse_json(std::string_view text);

/// The same, sooner, where the text comes from write_json() and holds hardly any reals: the files
/// that the program writes for itself.
std::optional<Value> parse_written_json(std::string_view text);

/// Writes a value so that it can be read again: broken texts are mended, numbers that JSON lacks
/// become null, reals keep their kind and every digit. KEEP keeps the order of keys.
std::string write_json(const Value& value, JsonKeys keys = JsonKeys::KEEP,
                       JsonShape shape = JsonShape::TABBED);

inline constexpr int MAX_JSON_DEPTH = 512;

} // namespace tavrel
