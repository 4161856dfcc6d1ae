#pragma once

#include "cartridge_kit/kit_block.h"

namespace tavrel {

/// Scripts and what belongs to them are laid out like everything else in a cartridge.
using ScriptBlock = KitBlock;

} // namespace tavrel
