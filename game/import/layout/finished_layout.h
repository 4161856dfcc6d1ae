#pragma once

#include <memory>
#include <utility>

#include "game/import/layout/field_table.h"

namespace tavrel {

/// The last step of each generation's for_id(): the profile that the facts have filled in, or why
/// they do not. The fields are those of the profile.
template <typename LayoutResult, typename Profile>
LayoutResult finished_layout(FactsReader& reader, std::span<const LayoutField> fields,
                             Profile& layout, const Record& expected) {
    LayoutResult result;
    static_cast<FactsResult&>(result) = reader.finish(layout.id, fields, expected);
    if (result.ok) {
        layout.texts = reader.texts();
        if constexpr (requires { layout.words; }) {
            layout.words = reader.words(layout.id);
        }
        result.profile = std::make_shared<const Profile>(std::move(layout));
    }
    return result;
}

} // namespace tavrel
