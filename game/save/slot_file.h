#pragma once

#include <string>
#include <string_view>

#include "game/core/result.h"

namespace tavrel {

/// The form of a slot's file: a line with a checksum, then the record as JSON.
namespace SlotFile {

std::string wrap(std::string_view json);

/// The JSON of a file, or what is wrong with it. A file without such a line is all JSON.
struct Unwrapped : Result {
    std::string_view json; ///< a part of the text that was handed in
};
Unwrapped unwrap(std::string_view text);

} // namespace SlotFile

} // namespace tavrel
