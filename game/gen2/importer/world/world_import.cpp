/*
 * Checks the overworld of a dump and writes it to the cache. check_world reads everything into
 * job.maps and lets the payloads gather in job.world; import_world pairs that check with
 * write_world, which empties the result into the cache piece by piece. import_world_payloads
 * writes what stands in job.world, so the reading must have filled it before. verify_world needs
 * no job and keeps only the verdict. The long steps pause between writes.
 */
#include "game/gen2/importer/layout_checks.h"
#include "game/gen2/importer/world/world_reader.h"

namespace tavrel::Gen2Import {

namespace {

void write_tables(Gen2Job& job, WorldRead& world) {
    job.write_json(RomCache::OVERWORLD_SPRITES, std::move(world.sprites.rows),
                   "overworld sprite data");
    job.write_json(RomCache::OVERWORLD_SPRITE_PALETTES, std::move(world.sprites.palettes),
                   "overworld sprite palettes");
    job.write_section(RomCache::OVERWORLD_EFFECTS, std::move(world.effects.rows),
                      std::move(world.effects.pixels), "overworld effect sprites");
    List tilesets;
    // Only the rows move out. The pixels stay in world.tilesets, where write_world still needs
    // them for the strips.
    for (TilesetRead& tileset : world.tilesets) {
        tilesets.push_back(std::move(tileset.row));
    }
    job.write_json(RomCache::WORLD_TILESETS, std::move(tilesets), "overworld tileset data");
    // Both calls must come before the writes below, which move the rows away.
    job.wonder_at(world.palettes.rows, RomCache::WORLD_PALETTES);
    job.wonder_at(world.roofs.rows, RomCache::WORLD_ROOFS);
    job.write_json(RomCache::WORLD_PALETTES, std::move(world.palettes.rows),
                   "overworld palette data");
    job.write_json(RomCache::WORLD_ROOFS, std::move(world.roofs.rows), "overworld roof data");
    job.write_json(RomCache::WORLD_ANIMATION_ASSETS, std::move(world.animation_assets.rows),
                   "overworld animation data");
}

void write_standard_scripts(Gen2Job& job) {
    Record rows;
    SectionBytes bytes;
    // The index becomes the key, "0" for the first script, so the order in which
    // read_standard_scripts adds them is what the cache is keyed by.
    for (std::size_t index = 0; index < job.world.standard_scripts.size(); ++index) {
        const StandardScriptPlace& script = job.world.standard_scripts[index];
        Record row{{"bank", script.at.bank}, {"address", script.at.address}};
        // The row goes through put beside its bytes, and only then into the table, as the move
        // leaves nothing to fill in.
        bytes.put(row, script.bytes);
        rows[std::to_string(index)] = std::move(row);
    }
    job.write_section(RomCache::WORLD_STANDARD_SCRIPTS, std::move(rows), std::move(bytes),
                      "standard overworld script data");
}

void write_icon_tables(Gen2Job& job, IconsRead& icons) {
    job.write_indices(RomCache::MON_MENU_ICONS, icons.of_species, "the species icon table");
    job.write_indices(RomCache::HELD_ITEM_ICONS, icons.held_items, "the held item icons");
    job.write_json(RomCache::PARTY_MENU_ICON_PALETTES, std::move(icons.palettes),
                   "the party menu icon palettes");
}

LongStep write_world(Gen2Job& job, WorldRead& world) {
    // Sizes are taken before anything is written, since the writes below move maps and rows out
    // and their sizes would no longer count.
    job.progress("world_tilesets", world.tilesets.size());
    job.progress("world_maps", world.maps.size());
    job.count("world_map_count", std::ssize(world.maps));
    job.count("world_tileset_count", std::ssize(world.tilesets));
    job.count("overworld_sprite_count", std::ssize(world.sprites.rows));
    job.count("overworld_effect_count", std::ssize(world.effects.rows));

    write_tables(job, world);
    co_await job.pause();
    job.write_json(RomCache::WORLD_MAPS, std::move(world.maps), "overworld map data");
    co_await job.pause();
    job.write_json(RomCache::WORLD_COMMAND_QUEUES, std::move(world.command_queues),
                   "overworld command queue data");
    write_icon_tables(job, world.icons);
    co_await job.pause();

    const auto write_strip = [&](const std::string& file, ByteView strip, const char* what,
                                 int number) {
        job.write_indices(file, strip, std::string(what) + " " + std::to_string(number));
    };
    // Tilesets are numbered from 0, but sprites and icons below from 1, so the first sprite strip
    // goes to overworld_sprite(1). The numbers choose the cache files.
    for (int number = 0; const TilesetRead& tileset : world.tilesets) {
        write_strip(RomCache::world_tile(number), tileset.pixels.pixels, "overworld tileset",
                    number);
        ++number;
        co_await job.pause();
    }
    for (int number = 1; const Bytes& sprite : world.sprites.pixels) {
        write_strip(RomCache::overworld_sprite(number), sprite, "overworld sprite", number);
        ++number;
        co_await job.pause();
    }
    for (int number = 1; const Bytes& icon : world.icons.pixels) {
        write_strip(RomCache::overworld_icon(number), icon, "overworld icon", number);
        ++number;
        co_await job.pause();
    }
}

} // namespace

Result verify_world(const RomFile& rom, const Gen2Layout::LayoutProfile& layout) {
    WorldRead world;
    read_world(rom, layout, nullptr, world).finish();
    // Only the Result part of world is returned; all that was read is dropped with the local.
    return world;
}

LongStep check_world(Gen2Job& job, Result& result) {
    // The reading works on references into the job and this object, so the job must outlive the
    // returned step and keep hold of job.maps until it has ended.
    job.maps = std::make_shared<WorldRead>();
    return tell_result(read_world(job.rom, job.layout, &job.world, *job.maps), *job.maps, result);
}

LongStep import_world(Gen2Job& job) {
    return write_checked(job, job.maps, check_world, write_world);
}

// Writes nothing of its own reading: scripts, texts and movements come from job.world, which
// read_world fills when check_world passes it on.
LongStep import_world_payloads(Gen2Job& job) {
    job.write_payload_map(RomCache::WORLD_SCRIPTS, job.world.scripts, "overworld script data");
    co_await job.pause();
    write_standard_scripts(job);
    co_await job.pause();
    job.write_payload_map(RomCache::WORLD_TEXT, job.world.text, "overworld text data");
    co_await job.pause();
    job.write_payload_map(RomCache::WORLD_MOVEMENTS, job.world.movements,
                          "overworld movement data");
}

} // namespace tavrel::Gen2Import
