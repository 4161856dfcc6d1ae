#include "game/core/text.h"
#include "game/import/importer/import_steps.h"

// Steps and sections that belong to topics which do not exist yet. They end every import, so that
// nothing is missed unseen. Whoever writes a topic takes its lines out of here.

namespace tavrel::Gen2Import {

#define UNWRITTEN_STEP(name)                                      \
    void name(ImportJob& job) {                                   \
        job.fail("The step " #name " has not been written yet."); \
    }

/// Null stands for "not written": every real section is a list, a record or a number.
#define UNWRITTEN_SECTION(name)                                    \
    Value name(const RomFile&, const Gen2Layout::LayoutProfile&) { \
        return nullptr;                                            \
    }

// movie_import.cpp
UNWRITTEN_STEP(import_morvip_sheet)
UNWRITTEN_STEP(import_title_sheets)
UNWRITTEN_STEP(import_intro_sheets)
UNWRITTEN_STEP(import_bc_intro_sheets)
UNWRITTEN_STEP(import_trade_anim_sheets)

// minigame_import.cpp
UNWRITTEN_STEP(import_glyvane_puzzle_sheets)
UNWRITTEN_STEP(import_slots_sheets)
UNWRITTEN_STEP(import_card_flip_sheets)

// link_import.cpp
UNWRITTEN_STEP(import_diploma_sheet)
UNWRITTEN_STEP(import_link_border_sheet)
UNWRITTEN_STEP(import_mystery_gift_sheet)

// movie_import.cpp
UNWRITTEN_SECTION(read_copyright_string)
UNWRITTEN_SECTION(read_copyright_palette)
UNWRITTEN_SECTION(read_presents_palettes)
UNWRITTEN_SECTION(read_title)
UNWRITTEN_SECTION(read_intro_movie)
UNWRITTEN_SECTION(read_bc_intro)
UNWRITTEN_SECTION(read_trade_anim)

// minigame_import.cpp
UNWRITTEN_SECTION(read_glyvane_puzzle)
UNWRITTEN_SECTION(read_slots)
UNWRITTEN_SECTION(read_slots_text)
UNWRITTEN_SECTION(read_card_flip)
UNWRITTEN_SECTION(read_card_flip_text)
UNWRITTEN_SECTION(read_magnet_train)
UNWRITTEN_SECTION(read_credits)

// link_import.cpp
UNWRITTEN_SECTION(read_other_player_link_mode)
UNWRITTEN_SECTION(read_diploma)
UNWRITTEN_SECTION(read_mystery_gift)
UNWRITTEN_SECTION(read_link_border)
UNWRITTEN_SECTION(read_printer_strings)

} // namespace tavrel::Gen2Import
