#include "game/core/text.h"
#include "game/import/importer/layout_checks.h"

// Checks that belong to parts of the import which do not exist yet. They refuse every dump, so that
// nothing passes unseen. Whoever writes a topic's importer takes its lines out of here.

namespace tavrel::Gen2Import {

#define UNWRITTEN(name)                                                          \
    Result name(const RomFile&, const Gen2Layout::LayoutProfile&) {              \
        return Result::refusal("The check " #name " has not been written yet."); \
    }

// The world
UNWRITTEN(verify_world)
UNWRITTEN(verify_encounters)
UNWRITTEN(verify_services)
UNWRITTEN(verify_battle_anims)

} // namespace tavrel::Gen2Import
