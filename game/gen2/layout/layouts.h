#pragma once

#include <memory>
#include <string_view>

#include "game/gen2/layout/layout_profile.h"
#include "game/import/layout/field_table.h"

namespace tavrel {

class EditionFacts;

namespace Gen2Layout {

struct LayoutResult : FactsResult {
    std::shared_ptr<const LayoutProfile> profile; ///< null unless ok
};

/// The profile of one of the three editions, made from the values that are compiled in and those
/// that the edition's facts supply. Make it once for an import and hand it on by reference.
///
/// The second edition differs from the first in a few places only: what its own facts leave out is
/// taken from the first edition's. Texts are put together in the same way. A location that is still
/// missing, or is no location, refuses the profile with a message that names it; it never counts as
/// absent.
LayoutResult for_id(std::string_view id, const EditionFacts& facts);

/// Whether the edition belongs to the second generation, with or without facts.
bool is_characterised(std::string_view id);

/// The bank in which a picture really lies, from the bank byte of its pointer.
int fix_pic_bank(const LayoutProfile& layout, int stored);

} // namespace Gen2Layout
} // namespace tavrel
