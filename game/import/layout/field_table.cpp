#include "game/import/layout/field_table.h"

#include "game/core/bytes.h"
#include "game/core/text.h"
#include "game/rom/edition_facts.h"

namespace tavrel {
namespace {

/// The value at a path such as "velldex.gfx", or null.
const Value* find(const Record& record, std::string_view path) {
    const std::size_t dot = path.find('.');
    const auto found = record.find(path.substr(0, dot));
    if (found == record.end() || dot == std::string_view::npos) {
        return found == record.end() ? nullptr : &found->value();
    }
    const std::string_view rest = path.substr(dot + 1);
    if (const List* list = found->value().if_array()) {
        const std::int64_t index = number_of_text(rest, -1);
        return fits(index, 1, list->size()) ? &(*list)[static_cast<std::size_t>(index)] : nullptr;
    }
    return found->value().is_object() ? find(found->value().get_object(), rest) : nullptr;
}

/// Sets the value at a path, with the records and lists that lead to it.
void put(Record& record, std::string_view path, int value) {
    const std::size_t dot = path.find('.');
    const std::string_view key = path.substr(0, dot);
    if (dot == std::string_view::npos) {
        record[key] = value;
        return;
    }
    const std::string_view rest = path.substr(dot + 1);
    Value& inner = record[key];
    if (number_of_text(rest, -1) >= 0) {
        if (!inner.is_array()) {
            inner = List();
        }
        inner.as_array().push_back(value);
        return;
    }
    if (!inner.is_object()) {
        inner = Record();
    }
    put(inner.as_object(), rest, value);
}

Result refusal(std::string_view id, const char* reason, const std::string& path) {
    Result result = Result::failure(reason, path);
    result.message = format_text("The facts of %s do not say where \"%s\" lies.",
                                 std::string(RomRegistry::title_for(id)).c_str(), path.c_str());
    return result;
}

} // namespace

Result read_places(std::string_view id, const EditionFacts& facts,
                   std::span<const LayoutField> fields) {
    const SharedRecord layout = facts.layout(id);
    for (const LayoutField& field : fields) {
        const Value* value = field.movable ? find(*layout, field.path) : nullptr;
        if (!value) {
            continue;
        }
        const std::int64_t place = as_int(*value, NOT_SUPPLIED);
        if (place <= NOT_SUPPLIED || place >= RomRegistry::size_for(id)) {
            return refusal(id, "wrong_fact", field.path);
        }
        *field.place = static_cast<int>(place);
    }
    return {};
}

Result check_places(std::string_view id, std::span<const LayoutField> fields) {
    const std::vector<std::string> open = open_places(fields);
    return open.empty() ? Result() : refusal(id, "missing_fact", open.front());
}

std::vector<std::string> open_places(std::span<const LayoutField> fields) {
    std::vector<std::string> open;
    for (const LayoutField& field : fields) {
        if (*field.place == NOT_SUPPLIED) {
            open.push_back(field.path);
        }
    }
    return open;
}

Record facts_of(std::span<const LayoutField> fields) {
    Record facts;
    for (const LayoutField& field : fields) {
        if (field.movable && *field.place != NOT_SUPPLIED) {
            put(facts, field.path, *field.place);
        }
    }
    return facts;
}

} // namespace tavrel
