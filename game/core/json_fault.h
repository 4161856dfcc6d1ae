#pragma once

#include <string>
#include <string_view>

namespace tavrel {

/// Where a text stops being JSON, as in "line 4 at 'xBD4E8,'"; empty if it is sound. For files that
/// people write: parse_json() only says that something is wrong.
std::string place_of_json_fault(std::string_view text);

} // namespace tavrel
