#pragma once

#include <span>
#include <string>

#include "cartridge_kit/kit_block.h"
#include "cartridge_kit/script/source_lines.h"
#include "game/core/result.h"

namespace tavrel {

/// Adds a menu to a block: its frame, sized to its options, and the options, one a line. `settings`
/// are any of "at LEFT TOP", "columns N", "wrap" (the cursor goes round) and "must_choose" (B does
/// not close it). The label is the menu's own. Fails with a message for the writer.
Result write_menu(KitBlock& block, const std::string& label,
                  std::span<const std::string_view> settings, std::span<const Statement> options);

} // namespace tavrel
