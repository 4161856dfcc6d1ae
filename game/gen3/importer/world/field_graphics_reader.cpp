/*
 * Runs the readers of the field's graphics one after another into a single FieldGraphicsRead, and
 * stops at the first that fails.
 */
#include "game/gen3/importer/world/field_graphics_reader.h"

#include "game/gen3/importer/world/effect_reader.h"
#include "game/gen3/importer/world/object_reader.h"

namespace tavrel::Gen3Import {

FieldGraphicsRead read_field_graphics(const RomFile& rom, const Gen3Layout::LayoutProfile& layout) {
    FieldGraphicsRead read;
    SpriteTables tables(rom, layout);
    // Later readers need what the earlier ones have found.
    Result& result = read;
    result = read_movement_types(rom, layout, read.members);
    if (result) {
        result = read_objects(rom, layout, tables, read.members);
    }
    if (result) {
        result = read_berries(rom, layout, tables, read.members);
    }
    if (result) {
        result = read_object_palettes(rom, layout, read.object_palettes, read.members);
    }
    if (result) {
        result = read_effects(rom, layout, tables, read);
    }
    if (result) {
        result = read_banner(rom, layout, read);
    }
    if (result) {
        result = read_weather(rom, layout, read);
    }
    if (!result) {
        return read;
    }
    // Objects, berries and effects are all given `tables`, so it is stored only after the last of
    // them has run.
    tables.store(read.members);
    read.sprite_images = tables.image_bytes();
    return read;
}

} // namespace tavrel::Gen3Import
