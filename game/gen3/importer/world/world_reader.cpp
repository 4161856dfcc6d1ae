/*
 * Decodes a world in dependent stages: maps group by group, then wild encounters, tilesets,
 * scripts and field graphics. The maps yield the layouts and `map_scripts`, and the layouts yield
 * the offsets of the tilesets. The first failure ends the read with a refusal, which replaces only
 * the `Result` part of `world`; rows read until then stay in it.
 */
#include "game/gen3/importer/world/world_reader.h"

#include "game/gen3/importer/world/encounter_reader.h"

namespace tavrel::Gen3Import {

namespace {

Result refusal(const std::string& detail) {
    Result result = Result::refusal(
        "Map layouts, tilesets, events, script bytecode, script data, movement types, berries, "
        "object graphics, weather palettes or wild encounters did not decode.");
    result.detail = detail;
    return result;
}

} // namespace

LongStep read_world(const RomFile& rom, const Gen3Layout::LayoutProfile& layout, WorldRead& world) {
    const auto refuse = [&](const std::string& detail) {
        static_cast<Result&>(world) = refusal(detail);
    };
    std::vector<int> map_scripts;
    for (int group = 0; group < std::ssize(layout.map_group_sizes); ++group) {
        const std::vector<int> headers = read_map_group(rom, layout, group);
        if (headers.empty()) {
            refuse("map group " + std::to_string(group));
            co_return;
        }
        // `number` restarts at 0 in each group, so the third header of group 2 is stored under
        // `map_key(2, 2)`.
        for (int number = 0; const int header : headers) {
            std::optional<MapRead> map = read_map(rom, layout, group, number, header, map_scripts);
            if (!map) {
                refuse("map " + map_key(group, number));
                co_return;
            }
            world.maps[map_key(group, number)] = std::move(map->row);
            // Maps can share a layout, so the first one read at an offset is kept and repeats are
            // ignored.
            world.layouts.try_emplace(map->layout.offset, map->layout);
            ++number;
        }
        co_await std::suspend_always();
    }
    if (std::optional<Record> encounters = read_encounters(rom, layout, world.maps)) {
        world.encounters = std::move(*encounters);
    } else {
        refuse("wild encounters");
        co_return;
    }
    for (const auto& [_, map_layout] : world.layouts) {
        for (const bool secondary : {false, true}) {
            const int offset =
                secondary ? map_layout.secondary_tileset : map_layout.primary_tileset;
            // A tileset is read once per offset, but its kind is checked at each use. If one
            // layout names offset 4096 as its primary tileset and another names it as its
            // secondary, one of the two uses is refused, since `secondary` cannot match both.
            const auto [place, is_new] = world.tilesets.try_emplace(offset);
            if (is_new) {
                place->second = read_tileset(rom, layout, offset);
                co_await std::suspend_always();
            }
            if (!place->second.ok || place->second.secondary != secondary) {
                refuse(place->second.ok ? "a tileset of the other kind" : place->second.message);
                co_return;
            }
        }
    }
    {
        LongStep reading = read_scripts(rom, layout, map_scripts, world.scripts);
        while (reading.go_on()) {
            co_await std::suspend_always();
        }
    }
    if (!world.scripts.ok) {
        refuse(world.scripts.reason + " at " + world.scripts.detail);
        co_return;
    }
    world.graphics = read_field_graphics(rom, layout);
    if (!world.graphics.ok) {
        refuse(world.graphics.message);
    }
}

} // namespace tavrel::Gen3Import
