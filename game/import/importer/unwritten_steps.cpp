#include "game/core/text.h"
#include "game/import/importer/import_steps.h"

// Steps that belong to topics which do not exist yet. They end every import, so that
// nothing is missed unseen. Whoever writes a topic takes its lines out of here.

namespace tavrel::Gen2Import {

#define UNWRITTEN_LONG_STEP(name)                                 \
    LongStep name(ImportJob& job) {                               \
        job.fail("The step " #name " has not been written yet."); \
        co_return;                                                \
    }

// the world's importers, which also count() their rows
UNWRITTEN_LONG_STEP(import_world)
UNWRITTEN_LONG_STEP(import_encounters)
UNWRITTEN_LONG_STEP(import_services)
UNWRITTEN_LONG_STEP(import_battle_anims)

} // namespace tavrel::Gen2Import
