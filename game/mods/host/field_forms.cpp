#include "game/mods/host/field_forms.h"

#include <algorithm>

namespace tavrel {

std::string_view name_of(FieldForm form) {
    constexpr std::string_view NAMES[] = {"a number",
                                          "a text",
                                          "true or false",
                                          "a list of numbers",
                                          "a list of tables with keys",
                                          "a table with keys",
                                          ""};
    return NAMES[static_cast<int>(form)];
}

/// In Lua an empty list and an empty table are the same.
bool has_form(const Value& value, FieldForm form) {
    const bool empty = value.is_object() && value.get_object().empty();
    const List& list = as_list(value);
    switch (form) {
        case FieldForm::NUMBER:
            return value.is_number();
        case FieldForm::TEXT:
            return value.is_string();
        case FieldForm::FLAG:
            return value.is_bool();
        case FieldForm::NUMBERS:
            return empty || (value.is_array() && std::ranges::all_of(list, &Value::is_number));
        case FieldForm::ROWS:
            return empty || (value.is_array() && std::ranges::all_of(list, [](const Value& row) {
                                 return row.is_object() || has_form(row, FieldForm::ROWS);
                             }));
        case FieldForm::TABLE:
            return value.is_object();
        case FieldForm::ANY:
            return true;
    }
    return true;
}

} // namespace tavrel
