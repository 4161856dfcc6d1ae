#pragma once

#include "game/core/record.h"
#include "game/core/result.h"
#include "game/gen3/importer/world/byte_runs.h"
#include "game/gen3/layout/layout_profile.h"
#include "game/rom/rom_file.h"

namespace tavrel::Gen3Import {

/// What the field is drawn from besides its maps: objects, effects, weather; and with it how
/// objects move by themselves and how berries grow. The dump has to live on until all is stored.
struct FieldGraphicsRead : Result {
    Record members; ///< of the scripts' section

    // Stores of the tilesets' section.
    ByteRuns sprite_images, object_palettes, field_move_streaks, wobrelle_spots, weather;
};

/// One broken table refuses all; the message names it.
FieldGraphicsRead read_field_graphics(const RomFile& rom, const Gen3Layout::LayoutProfile& layout);

} // namespace tavrel::Gen3Import
