#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "game/core/picture.h"

namespace tavrel {

/// Words that several files of our country share.

/// A whole number; -1 for anything else.
int number_word(std::string_view word);

/// A type by its number, which cartridges of both 8-bit generations share.
std::optional<int> type_word(std::string_view word);

/// Red, green and blue in two digits each: "8CC152".
Color colour_word(std::string_view word);

/// A name as the game shows it: "OLD_ROD" is "OLD ROD".
std::string name_word(std::string_view word);

} // namespace tavrel
