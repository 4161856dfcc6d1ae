/*
 * Turns the world a ROM describes into cache records and sections, in two phases: a read that can
 * refuse, then a write that uses up what was read. The reading is parked in `job.world`, so both
 * phases work on one object. Storing runs as nested coroutines that are resumed step by step, with
 * a pause of the job in between. Verification does the same read without a job and writes nothing.
 */
#include "game/core/json_text.h"
#include "game/gen3/importer/import_steps.h"
#include "game/gen3/importer/layout_checks.h"
#include "game/gen3/importer/world/world_reader.h"

namespace tavrel::Gen3Import {

namespace {

/// What maps are drawn from, which many of them share.
LongStep store_graphics(const WorldRead& world, Record& section, SectionBytes& bytes) {
    Record layouts, tilesets;
    for (const auto& [offset, layout] : world.layouts) {
        layouts[std::to_string(offset)] = Record{{"blocks", stored_run(bytes, layout.blocks)},
                                                 {"border", stored_run(bytes, layout.border)}};
    }
    co_await std::suspend_always();
    for (const auto& [offset, tileset] : world.tilesets) {
        tilesets[std::to_string(offset)] = tileset.stored(bytes);
        co_await std::suspend_always();
    }
    section["layouts"] = std::move(layouts);
    section["tilesets"] = std::move(tilesets);
    section["sprite_images"] = world.graphics.sprite_images.stored(bytes);
    section["object_palettes"] = world.graphics.object_palettes.stored(bytes);
    section["field_move_streaks"] = world.graphics.field_move_streaks.stored(bytes);
    section["wobrelle_spots"] = world.graphics.wobrelle_spots.stored(bytes);
    section["weather"] = world.graphics.weather.stored(bytes);
}

LongStep write_world(Gen3Job& job, WorldRead& world) {
    const auto& texts = world.scripts.data[static_cast<std::size_t>(ScriptTable::TEXTS)];
    // The counts have to be taken before the moves below, because `world.maps` gives up its rows
    // there.
    job.count("map_count", std::ssize(world.maps));
    job.count("script_instruction_count", std::ssize(world.scripts.instructions));
    job.count("script_text_count", std::ssize(texts));
    job.keep(RomCache::WORLD_MAPS, std::move(world.maps));
    job.keep(RomCache::WORLD_ENCOUNTERS, std::move(world.encounters));

    {
        Record section;
        SectionBytes bytes;
        // The coroutine keeps references to `section` and `bytes`, so both may be moved away only
        // once `go_on()` has returned false.
        LongStep storing = store_graphics(world, section, bytes);
        while (storing.go_on()) {
            co_await job.pause();
        }
        job.write_section(RomCache::WORLD_TILESETS, std::move(section), std::move(bytes),
                          "map graphics");
        co_await job.pause();
    }
    JsonText section; // tens of thousands of small rows
    SectionBytes bytes;
    LongStep storing = store_scripts(job.rom, job.layout, world.scripts, section, bytes);
    while (storing.go_on()) {
        co_await job.pause();
    }
    for (const auto& member : world.graphics.members) {
        section.value(member.key(), member.value());
    }
    job.write_section(RomCache::WORLD_SCRIPTS, section, bytes, "script bytecode");
}

} // namespace

Result verify_world(const RomFile& rom, const Gen3Layout::LayoutProfile& layout) {
    WorldRead world;
    read_world(rom, layout, world).finish();
    // Only the `Result` part is returned; the rows that were read go away with the local.
    return world;
}

// The reading holds a reference to the world beyond this call, so the world has to belong to the
// job and not to this function.
LongStep check_world(Gen3Job& job, Result& result) {
    job.world = std::make_unique<WorldRead>();
    return tell_result(read_world(job.rom, job.layout, *job.world), *job.world, result);
}

LongStep import_world(Gen3Job& job) {
    return write_checked(job, job.world, check_world, write_world);
}

} // namespace tavrel::Gen3Import
