#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/core/bytes.h"
#include "game/core/picture.h"
#include "game/core/record.h"
#include "game/data/records/map_place.h"

namespace tavrel {

/// The entry of a list as a record, empty where there is none.
const Record& record_at(const List& list, std::int64_t index);

/// Whole numbers of a list; nothing for anything else.
std::vector<int> numbers_of(const Value& value);
std::vector<int> numbers_of(const Record& row, std::string_view key);

/// A list of column and row; 0 for what is missing.
Cell cell_of(const List& pair);

/// Short byte runs that stand as numbers in a row: codes, tilemaps.
Bytes byte_list_of(const Record& row, std::string_view key);
std::vector<Bytes> byte_lists_of(const List& rows);

std::vector<std::string> texts_of(const Record& row, std::string_view key);

/// The colours of packed words; a part of them where the list is long enough, or nothing.
Palette colors_of(const List& packed);
Palette colors_of(const List& packed, std::int64_t first, std::int64_t count);

/// White, the first two colours of a list, black. Without two colours the plain palette.
Palette pair_palette(const List& packed);

/// White, white, black, black: what a picture without colours is shown in.
Palette plain_palette();

} // namespace tavrel
