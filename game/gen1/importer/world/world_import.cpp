/*
 * Turns what was read of the world into cache entries, and remarks on unlikely results without
 * stopping for them. A check fills the WorldRead that the job keeps, and the writing step then
 * empties it: remarks and counts come first, since tables are moved out as they are written, and
 * the pictures follow. Verifying runs the same reading by itself and writes nothing.
 */
#include "game/core/text.h"
#include "game/gen1/importer/layout_checks.h"
#include "game/gen1/importer/world/world_reader.h"
#include "game/gen1/layout/audio.h"

namespace tavrel::Gen1Import {

using namespace Gen1Layout;

namespace {

void write_tables(Gen1Job& job, WorldRead& world) {
    const auto write = [&](const char* file, Value rows) {
        job.write_json(file, std::move(rows), file);
    };
    List tilesets;
    for (Tileset& tileset : world.tilesets) {
        // Only the row is moved out; write_world still needs the pixels of the same tileset
        // afterwards.
        tilesets.push_back(std::move(tileset.row));
    }
    write(RomCache::WORLD_TILESETS, std::move(tilesets));
    write(RomCache::WORLD_PALETTES, std::move(world.palettes.rows));
    write(RomCache::OVERWORLD_SPRITES, std::move(world.sprites.rows));
    write(RomCache::WORLD_ENCOUNTERS, std::move(world.encounters.rows));
    write(RomCache::WORLD_TRADES, std::move(world.trades));
    job.write_section(RomCache::OVERWORLD_EFFECTS, std::move(world.effects.rows),
                      std::move(world.effects.pixels), "overworld effect sprites");
}

/// Songs, texts, and what lies and stands there. A few texts hold nothing for good reason; many do
/// where the routines that print lie elsewhere.
void wonder_at_maps(Gen1Job& job, const List& maps) {
    constexpr int FEW = 5; // one in so many
    int all = 0, empty = 0, silent = 0, hidden = 0, idle = 0, toggled = 0;
    for (const Value& map : maps) {
        const int songs = small_int_of(as_record(map), "music_bank");
        silent += std::ranges::find(AUDIO_BANK_ROM, songs) == AUDIO_BANK_ROM.end() ? 1 : 0;
        for (const Value& text : list_of(as_record(map), "texts")) {
            ++all;
            // A text counts as empty only when it has neither words nor a script, since a script
            // alone is content too.
            empty += text_of(as_record(text), "text").empty() &&
                     list_of(as_record(text), "script").empty();
        }
        const Record& events = record_of(as_record(map), "events");
        for (const Value& event : list_of(events, "hidden_events")) {
            ++hidden;
            idle += list_of(as_record(event), "script").empty();
        }
        for (const Value& object : list_of(events, "objects")) {
            toggled += has(as_record(object), "toggle_index");
        }
    }
    // Multiplying avoids a division by zero where there are no texts: 20 empty ones of 100 pass,
    // 21 are remarked on, and 0 of 0 says nothing.
    if (empty * FEW > all) {
        job.wonder(format_text("%d of %d texts of maps are empty", empty, all));
    }
    if (silent > 0) {
        job.wonder(format_text("%d maps name a song in a bank without songs", silent));
    }
    if (idle > 0) {
        job.wonder(format_text("%d of %d hidden things have no script", idle, hidden));
    }
    if (toggled == 0) {
        job.wonder("no object of a map is ever shown or hidden");
    }
}

void wonder_at_trades(Gen1Job& job, const List& trades) {
    // Species 0 stands for none, and one side without a species is enough to make a trade odd.
    const auto lacks = [](const Value& trade) {
        return int_of(as_record(trade), "requested_species") == 0 ||
               int_of(as_record(trade), "offered_species") == 0;
    };
    if (const auto odd = std::ranges::count_if(trades, lacks); odd > 0) {
        job.wonder(std::to_string(odd) + " trades are for no species");
    }
}

LongStep write_world(Gen1Job& job, WorldRead& world) {
    job.progress("maps", world.maps.size());
    // These look through the maps and trades, so they must run before either is moved into the
    // cache.
    wonder_at_maps(job, world.maps);
    wonder_at_trades(job, world.trades);
    if (!world.log.refusals.empty()) {
        const Gen1Translator::WalkLog::Refusal& first = world.log.refusals.front();
        job.wonder(format_text("%zu scripts of maps cannot be read, the first on map %d at $%05X",
                               world.log.refusals.size(), first.map,
                               static_cast<unsigned>(first.at)));
    }
    if (!world.unmet.empty()) {
        job.wonder("no script of a map names " + join_texts(world.unmet, ", "));
    }
    // A reference into the world, not a copy: its sizes must be counted before write_tables moves
    // the rows away.
    const Record& encounters = world.encounters.rows;
    job.count("map_count", std::ssize(world.maps));
    job.count("tileset_count", std::ssize(world.tilesets));
    job.count("overworld_sprite_count", std::ssize(world.sprites.rows));
    job.count("encounter_count", std::ssize(record_of(encounters, "grass")) +
                                     std::ssize(record_of(encounters, "water")));
    // The maps leave the world here, so nothing below may read them.
    job.write_json(RomCache::WORLD_MAPS, std::move(world.maps), RomCache::WORLD_MAPS);
    co_await job.pause();
    write_tables(job, world);
    co_await job.pause();

    const auto write_strip = [&](const std::string& file, ByteView strip, const char* what,
                                 int number) {
        job.write_indices(file, strip, std::string(what) + " " + std::to_string(number));
    };
    // Tileset pictures are numbered from 0, as their rows are, and sprite pictures from 1. The
    // number comes from the position alone, so both vectors must keep the order of reading.
    for (int number = 0; const Tileset& tileset : world.tilesets) {
        write_strip(RomCache::world_tile(number), tileset.pixels, "overworld tileset", number);
        ++number;
        co_await job.pause();
    }
    for (int number = 1; const Bytes& sprite : world.sprites.pixels) {
        write_strip(RomCache::overworld_sprite(number), sprite, "overworld sprite", number);
        ++number;
        co_await job.pause();
    }
    // Icons bring their numbers along as keys, so one that is left out does not shift those after
    // it.
    for (const auto& [number, icon] : world.icons.pixels) {
        write_strip(RomCache::overworld_icon(number), icon, "party menu icon", number);
    }
    job.write_indices(RomCache::MON_MENU_ICONS, world.icons.of_species, "the species icon table");
}

} // namespace

Result verify_world(const RomFile& rom, const LayoutProfile& layout) {
    WorldRead world;
    // The reading holds only references, so it is finished here while the local world lives. The
    // return then keeps the verdict and drops the tables.
    read_world(rom, layout, world).finish();
    return world;
}

LongStep check_world(Gen1Job& job, Result& result) {
    // The job owns the world because the reading may go on after this function returns, and the
    // writing needs it later. A new one replaces whatever an earlier check left.
    job.world = std::make_shared<WorldRead>();
    return tell_result(read_world(job.rom, job.layout, *job.world), *job.world, result);
}

LongStep import_world(Gen1Job& job) {
    // The two steps meet in job.world: the first fills it and the second writes it out.
    return write_checked(job, job.world, check_world, write_world);
}

} // namespace tavrel::Gen1Import
