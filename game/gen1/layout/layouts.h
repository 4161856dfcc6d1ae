#pragma once

#include <memory>
#include <string_view>

#include "game/gen1/layout/layout_profile.h"
#include "game/import/layout/field_table.h"

namespace tavrel {

class EditionFacts;

namespace Gen1Layout {

struct LayoutResult : FactsResult {
    std::shared_ptr<const LayoutProfile> profile; ///< null unless ok
};

/// The profile of one of the three editions, made from the values that are compiled in and those
/// that the edition's facts supply. Make it once for an import and hand it on by reference.
///
/// The second edition is the first with eight places moved by a byte or two: what its own facts
/// leave out is taken from the first edition's and moved. A place that is still missing, or is
/// none, refuses the profile with a message that names it; it never counts as absent.
LayoutResult for_id(std::string_view id, const EditionFacts& facts);

/// Whether the edition belongs to the first generation, with or without facts.
bool is_characterised(std::string_view id);

} // namespace Gen1Layout
} // namespace tavrel
