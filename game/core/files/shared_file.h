#pragma once

#include <filesystem>
#include <functional>

#include "game/core/json.h"
#include "game/core/result.h"

namespace tavrel {

/// Changes a JSON file that another program may be changing, too: `change` gets what stands there
/// now, and nobody else writes until it is stored. Without a file it gets `fresh`.
///
/// Whoever keeps a copy in memory changes only what it has decided itself, so that the decisions of
/// both programs stay. A file that cannot be understood, or is of another kind than `fresh`, is
/// kept beside the new one, as "NAME.unreadable", or with a number if there is one already.
Result change_json_file(const std::filesystem::path& path, Value fresh,
                        const std::function<void(Value&)>& change, JsonKeys keys = JsonKeys::KEEP);

} // namespace tavrel
