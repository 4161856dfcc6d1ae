#pragma once

#include <string_view>

#include "game/core/record.h"

namespace tavrel {

/// What a field that mods fill holds, or what they answer.
enum class FieldForm {
    NUMBER,
    TEXT,
    FLAG,
    NUMBERS, ///< a list of them
    ROWS,    ///< a list of tables with keys, or of such lists
    TABLE,   ///< one table with keys
    ANY      ///< checked elsewhere, or one of several
};

/// "a number", for whoever wrote something else.
std::string_view name_of(FieldForm form);

bool has_form(const Value& value, FieldForm form);

} // namespace tavrel
