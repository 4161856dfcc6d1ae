#pragma once

#include <optional>
#include <string_view>

#include "game/core/record.h"

namespace tavrel {

/// The numbers, flags and texts that stand in a written record itself, without what lies deeper:
/// for a look at the head of a large file, in a tenth of the time that parse_written_json() takes.
/// Nothing for what is no sound JSON.
std::optional<Record> parse_plain_fields(std::string_view text);

} // namespace tavrel
