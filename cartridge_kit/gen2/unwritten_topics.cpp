#include "cartridge_kit/gen2/gen2_kit.h"

// Topics whose importers do not exist yet. Their places stay open in the cartridge's layout, where
// ComposedCartridge::open_places names them. Whoever writes a topic takes its line out of here.

namespace tavrel {

#define UNWRITTEN(name) \
    void name(Gen2Kit&) {}

UNWRITTEN(write_encounters)
UNWRITTEN(write_world_services)
UNWRITTEN(write_battle_anims)
UNWRITTEN(write_world)

} // namespace tavrel
