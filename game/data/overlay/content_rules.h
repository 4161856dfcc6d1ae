#pragma once

#include <map>
#include <string>

#include "game/core/bytes.h"
#include "game/core/record.h"
#include "game/core/result.h"
#include "game/data/overlay/content_overlay.h"

namespace tavrel {

/// Whether a mod's fields can be used. Only fields that could not be drawn or reckoned with are
/// looked at; readers take all others as they take the cartridge's.
Result check_content(ContentKind kind, const Record& fields);

/// The plain row that a mod's new row starts from.
const Record& default_content(ContentKind kind);

/// Moves the shades of pictures out of fields that have passed the check.
std::map<std::string, SharedBytes, std::less<>> take_pictures(ContentKind kind, Record& fields);

} // namespace tavrel
