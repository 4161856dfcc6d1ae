/*
 * Reads and builds script records through typed fields: the field's type picks the overload, and
 * with it the kind of value expected. Only numbers and flags carry a fallback of their own.
 */
#include "game/gen1/nodes/node_fields.h"

namespace tavrel::Node {

int read(const Record& row, const Number& field) {
    return small_int_of(row, field.name, field.fallback);
}

bool read(const Record& row, const Flag& field) {
    return flag_of(row, field.name, field.fallback);
}

std::string read(const Record& row, const Text& field) {
    return text_of(row, field.name);
}

const List& read(const Record& row, const Entries& field) {
    return list_of(row, field.name);
}

const Record& read(const Record& row, const Row& field) {
    return record_of(row, field.name);
}

// Tells a stored number from a fallback: read gives 1 for an absent NUMBER just as for a stored 1.
bool has(const Record& row, const Number& field) {
    return value_of(row, field.name).is_number();
}

bool has(const Record& row, const Flag& field) {
    return value_of(row, field.name).is_bool();
}

bool has(const Record& row, const Text& field) {
    return value_of(row, field.name).is_string();
}

bool has(const Record& row, const Entries& field) {
    return value_of(row, field.name).is_array();
}

bool has(const Record& row, const Row& field) {
    return value_of(row, field.name).is_object();
}

Record row(std::initializer_list<Filled> fields) {
    Record record;
    for (const Filled& field : fields) {
        // Fields that share a name, such as TABLE and TABLE_BYTES, overwrite each other; the later
        // one stays.
        record[field.name] = field.value;
    }
    return record;
}

} // namespace tavrel::Node
