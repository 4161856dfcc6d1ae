#include "cartridge_kit/gen2/gen2_kit.h"

// Topics whose importers do not exist yet. Their places stay open in the cartridge's layout, where
// ComposedCartridge::open_places names them. Whoever writes a topic takes its line out of here.

namespace tavrel {

// clang-format off
#define UNWRITTEN(name) void name(Gen2Kit&) {}

UNWRITTEN(write_battle_anims)
// clang-format on

} // namespace tavrel
