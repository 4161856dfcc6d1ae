#pragma once

#include <string_view>

namespace tavrel {

/// The line, from 1, at which a text stops being JSON; 0 if it is sound. For files that people
/// write: parse_json() only says that something is wrong.
int line_of_json_fault(std::string_view text);

} // namespace tavrel
