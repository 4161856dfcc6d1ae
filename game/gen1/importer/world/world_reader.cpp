#include "game/gen1/importer/world/world_reader.h"

#include "game/core/text.h"
#include "game/gen1/importer/world/map_reader.h"
#include "game/gen1/layout/editions.h"
#include "game/gen1/layout/field/map_rules.h"

namespace tavrel::Gen1Import {

using namespace Gen1Layout;

namespace {

/// The tables, in the order in which their faults are told.
Result read_tables(const RomFile& rom, const LayoutProfile& layout, WorldRead& world) {
    if (!(world.palettes = read_palettes(rom, layout)).ok) {
        return world.palettes;
    }
    if (!(world.sprites = read_overworld_sprites(rom, layout)).ok) {
        return world.sprites;
    }
    if (!(world.encounters = read_encounters(rom, layout)).ok) {
        return world.encounters;
    }
    if (!(world.effects = read_overworld_effects(rom, layout)).ok) {
        return world.effects;
    }
    return world.icons = read_party_icons(rom, layout);
}

} // namespace

LongStep read_world(const RomFile& rom, const LayoutProfile& layout,
                    const ImportTask::Progress& progress, WorldRead& world,
                    Gen1Translator::WalkLog* log) {
    Result& result = world;
    if (result = read_tables(rom, layout, world); !result.ok) {
        co_return;
    }
    ScriptTranslator translator(rom, layout);
    translator.log = log;
    TilesetsRead tilesets = read_tilesets(translator);
    if (result = tilesets; !result.ok) {
        co_return;
    }
    world.tilesets = std::move(tilesets.tilesets);
    co_await std::suspend_always();

    const int count = map_count(layout.id), real = count - static_cast<int>(UNUSED_MAPS.size());
    std::vector<MapDraft> maps;
    for (int number = 0; number < count; ++number) {
        if (!is_real_map(number)) {
            continue;
        }
        MapRead read = read_map(translator, world.tilesets, number);
        if (result = read; !result.ok) {
            co_return;
        }
        maps.push_back(std::move(read.map));
        if (progress) {
            progress("maps", static_cast<int>(maps.size()), real);
        }
        co_await std::suspend_always();
    }
    reach_states_set_elsewhere(translator, maps);
    const std::vector<int> ends = script_ends(rom, layout);
    for (MapDraft& map : maps) {
        const int end = ends[static_cast<std::size_t>(map.number)];
        world.maps.push_back(finish_map(translator, std::move(map), end));
        co_await std::suspend_always();
    }
    world.trades = read_trades(rom, layout);
}

} // namespace tavrel::Gen1Import
