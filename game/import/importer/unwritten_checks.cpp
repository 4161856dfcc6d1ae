#include "game/core/text.h"
#include "game/import/importer/layout_checks.h"

// Checks that belong to parts of the import which do not exist yet. They refuse every dump, so that
// nothing passes unseen. Whoever writes a topic's importer takes its lines out of here.

namespace tavrel::Gen2Import {

#define UNWRITTEN(name)                                                          \
    Result name(const RomFile&, const Gen2Layout::LayoutProfile&) {              \
        return Result::refusal("The check " #name " has not been written yet."); \
    }

// Movies
UNWRITTEN(verify_copyright)
UNWRITTEN(verify_kestrune_presents)
UNWRITTEN(verify_title)
UNWRITTEN(verify_intro_movie)
UNWRITTEN(verify_bc_intro)
UNWRITTEN(verify_trade_anim)

// Minigames, credits and link
UNWRITTEN(verify_glyvane_puzzle)
UNWRITTEN(verify_slots)
UNWRITTEN(verify_card_flip)
UNWRITTEN(verify_magnet_train)
UNWRITTEN(verify_credits)
UNWRITTEN(verify_mystery_gift)
UNWRITTEN(verify_printer)
UNWRITTEN(verify_link_border)

} // namespace tavrel::Gen2Import
