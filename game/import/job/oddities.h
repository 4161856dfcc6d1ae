#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/core/picture.h"
#include "game/core/record.h"

/// What looks odd in an import. No rule of the cartridges forbids it, so it refuses nothing; but
/// mostly a number in the edition's facts is wrong, and the answer of the import names it.
namespace tavrel::Oddities {

/// Whether tiles of two bits a pixel have been read a byte off: then the two bits of one row have
/// less in common than the second bit has with the first of the row below.
bool is_shifted(const PixelBuffer& pixels);

/// Colours of more than 15 bits and characters that no text has, below a value of the cache.
std::vector<std::string> in_values(const Value& value, std::string_view where);

/// Empty texts and lists below a value that should have none; "" if it has none.
std::string gaps_in(const Value& value, std::string_view where);

} // namespace tavrel::Oddities
