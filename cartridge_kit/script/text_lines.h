#pragma once

#include <span>
#include <string>
#include <string_view>

#include "cartridge_kit/script/source_lines.h"
#include "game/core/result.h"

namespace tavrel {

inline constexpr std::string_view NEW_PAGE = "\uE000"; ///< in a text that is ready to be encoded

struct DisplayLines : Result {
    std::string text;
    int line = 0; ///< where a failure lies
};

/// The lines of a dialogue as one display text. Two lines fill the box, each further one scrolls it
/// up after a button, and a blank line begins a new page. A line that prints nothing, such as a
/// sound, breaks nothing. Fails on a line that is wider than the box.
DisplayLines display_lines(std::span<const SourceLine> lines);

} // namespace tavrel
