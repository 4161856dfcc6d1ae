#pragma once

#include "game/core/result.h"
#include "game/gen3/importer/world/field_graphics_reader.h"
#include "game/gen3/importer/world/sprite_tables.h"

/// Readers behind read_field_graphics(). A failure names what is broken.
namespace tavrel::Gen3Import {

/// The templates of the field's effects, a member for each kind, and which ground can be surfed on.
Result read_effects(const RomFile& rom, const Gen3Layout::LayoutProfile& layout,
                    SpriteTables& tables, FieldGraphicsRead& read);

/// The band behind a creature that uses a field move, and a Wobrelle's spots.
Result read_banner(const RomFile& rom, const Gen3Layout::LayoutProfile& layout,
                   FieldGraphicsRead& read);

Result read_weather(const RomFile& rom, const Gen3Layout::LayoutProfile& layout,
                    FieldGraphicsRead& read);

} // namespace tavrel::Gen3Import
