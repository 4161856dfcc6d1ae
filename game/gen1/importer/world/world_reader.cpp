/*
 * Gathers the whole world in one WorldRead, stopping at the first refusal. Tables that stand alone
 * are read first, then the tilesets, then the maps in two passes that share one translator: a
 * draft of each, and the finished form once every draft exists. The translator remembers which
 * addresses it has met, so the list of unmet places is made last.
 */
#include "game/gen1/importer/world/world_reader.h"

#include "game/core/text.h"
#include "game/gen1/importer/world/map_reader.h"
#include "game/gen1/layout/editions.h"
#include "game/gen1/layout/field/map_rules.h"
#include "game/gen1/layout/layout_fields.h"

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

/// The layout knows routines and bytes because scripts name them: one that none names lies
/// elsewhere. High memory is named by a single byte, which could be anything.
std::vector<std::string> unmet_places(const ScriptTranslator& translator) {
    constexpr int HIGH_MEMORY = 0xFF00;
    std::vector<std::string> unmet;
    for (const PlaceRow& row : place_rows()) {
        const int place = translator.layout.*row.place;
        const bool named = row.kind == FactKind::FIXED_BANK || row.kind == FactKind::MEMORY;
        // Scripts name code by address, not by its place in the ROM: offset 0x8123 becomes 0x4000
        // + 0x0123 = 0x4123. Offsets in the first bank, and the kinds FIXED_BANK and MEMORY, are
        // used as they are.
        const int address = named || place < RomFile::BANK_SIZE
                                ? place
                                : RomFile::BANK_SIZE + place % RomFile::BANK_SIZE;
        if ((named || row.kind == FactKind::CODE) && place > 0 && place < HIGH_MEMORY &&
            !translator.has_met(address)) {
            unmet.emplace_back(row.name);
        }
    }
    return unmet;
}

} // namespace

LongStep read_world(const RomFile& rom, const LayoutProfile& layout, WorldRead& world) {
    Result& result = world;
    if (result = read_tables(rom, layout, world); !result.ok) {
        co_return;
    }
    ScriptTranslator translator(rom, layout);
    // Set before the tilesets are read, because their bookshelves already go through the
    // translator.
    translator.log = &world.log;
    TilesetsRead tilesets = read_tilesets(translator);
    if (result = tilesets; !result.ok) {
        co_return;
    }
    world.tilesets = std::move(tilesets.tilesets);
    co_await std::suspend_always();

    const int count = map_count(layout.id);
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
        co_await std::suspend_always();
    }
    // Takes the drafts of all maps at once, so no map can be finished in the loop above.
    reach_states_set_elsewhere(translator, maps);
    const std::vector<int> ends = script_ends(rom, layout);
    for (MapDraft& map : maps) {
        // Looked up by the map's number, not its position, since numbers without a real map have
        // no draft.
        const int end = ends[static_cast<std::size_t>(map.number)];
        world.maps.push_back(finish_map(translator, std::move(map), end));
        co_await std::suspend_always();
    }
    world.trades = read_trades(rom, layout);
    world.unmet = unmet_places(translator);
}

} // namespace tavrel::Gen1Import
