/*
 * Reads the whole overworld in a fixed order: tables of sprites, icons, effects, palettes,
 * animations and roofs, then tilesets, maps and standard scripts. Tilesets come before maps
 * because read_map is given them. The first refusal is copied into world and ends the coroutine,
 * leaving the parts read so far in place. With payloads, a collector goes along through maps and
 * scripts and yields the command queues at the end; without them, the same data is only checked.
 */
#include "game/gen2/importer/world/world_reader.h"

#include <algorithm>
#include <optional>

#include "game/core/text.h"
#include "game/gen2/layout/world/world_offsets.h"
#include "game/gen2/script/world_script.h"
#include "game/rom/rom_registry.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

/// Scripts that maps call by their number stand in a table at the very start of a bank.
struct StandardScripts {
    int bank, count;
};
// Three bytes a pointer make tables of 46 * 3 = 138 and 52 * 3 = 156 bytes.
constexpr StandardScripts STANDARD_SCRIPTS{64, 46}, THIRD_STANDARD_SCRIPTS{47, 52};

// The collector may be null only if payloads is null too. Even then each pointer is checked.
Result read_standard_scripts(const RomFile& rom, ReferenceCollector* collector,
                             WorldPayloads* payloads) {
    constexpr int POINTER_BYTES = 3;
    const auto [bank, count] =
        rom.id() == RomRegistry::QUENLOE ? THIRD_STANDARD_SCRIPTS : STANDARD_SCRIPTS;
    const int table = bank * RomFile::BANK_SIZE;
    if (!rom.in_bounds(table, count * POINTER_BYTES)) {
        return Result::refusal("Standard-script table is outside the cartridge.");
    }
    for (int index = 0; index < count; ++index) {
        const BankedAddress at = rom.far_pointer(table + index * POINTER_BYTES);
        const int script = rom.target(at);
        if (script < 0) {
            return Result::refusal(
                format_text("Standard script %d has an invalid far pointer.", index));
        }
        if (payloads) {
            collector->add_script(at);
            // The length of a script is not known here, so stored_script gets a view up to the end
            // of the ROM.
            payloads->standard_scripts.push_back(
                {at, Gen2WorldScript::stored_script(rom.view(script, rom.size() - script),
                                                    rom.id() == RomRegistry::QUENLOE)});
        }
    }
    return {};
}

} // namespace

LongStep read_world(const RomFile& rom, const LayoutProfile& layout, WorldPayloads* payloads,
                    WorldRead& world) {
    // Stores a part and copies its Result into world, so world tells how the latest part went.
    // False means the caller must stop.
    const auto take = [&](auto& place, auto read) {
        place = std::move(read);
        static_cast<Result&>(world) = place;
        return world.ok;
    };
    if (layout.map_group_counts.empty()) {
        static_cast<Result&>(world) =
            Result::refusal(format_text("No world layout for %s.", rom.id().c_str()));
        co_return;
    }
    // The chain stops at the first refusal, so no later table can overwrite its message.
    if (!take(world.sprites, read_overworld_sprites(rom, layout)) ||
        !take(world.icons, read_overworld_icons(rom, layout)) ||
        !take(world.effects, read_overworld_effects(rom, layout)) ||
        !take(world.palettes, read_world_palettes(rom, layout)) ||
        !take(world.animation_assets, read_animation_assets(rom, layout)) ||
        !take(world.roofs, read_roofs(rom, layout))) {
        co_return;
    }
    co_await std::suspend_always();

    for (int number = 0; number < tileset_count(layout); ++number) {
        if (!take(world.tilesets.emplace_back(), read_tileset(rom, layout, number))) {
            co_return;
        }
        co_await std::suspend_always();
    }

    // Lives in the coroutine's frame and so survives the pauses. It exists exactly when payloads
    // are wanted.
    std::optional<ReferenceCollector> collector;
    if (payloads) {
        collector.emplace(rom, *payloads);
    }
    ReferenceCollector* const found = collector ? &*collector : nullptr;
    for (int group = 1; group <= MAP_GROUP_COUNT; ++group) {
        const int entry = map_group_pointer_offset(layout, group), pointer = rom.u16le(entry);
        std::string fault;
        if (!rom.in_bounds(entry, MAP_GROUP_POINTER_SIZE)) {
            fault = format_text("Map group %d pointer is outside the ROM.", group);
        } else if (!RomFile::is_banked(pointer)) {
            fault = format_text("Map group %d starts at invalid address $%04X.", group,
                                static_cast<unsigned>(pointer));
        }
        if (!fault.empty()) {
            static_cast<Result&>(world) = Result::refusal(std::move(fault));
            co_return;
        }
        // Maps count from 1, and a group with a count of 0 adds none.
        for (int number = 1; number <= map_group_count(layout, group); ++number) {
            MapRead map = read_map(rom, layout, group, pointer, number, world.tilesets, found);
            if (!map.ok) {
                // Only the Result part is taken over; the row of a refused map is not added.
                static_cast<Result&>(world) = std::move(map);
                co_return;
            }
            world.maps.push_back(std::move(map.row));
            co_await std::suspend_always();
        }
    }
    // Its Result becomes the final verdict, so it runs after all maps have passed.
    static_cast<Result&>(world) = read_standard_scripts(rom, found, payloads);
    if (world.ok && payloads) {
        co_await std::suspend_always();
        // Asked for last, once maps and standard scripts have gone through the collector.
        world.command_queues = collector->command_queues();
    }
}

} // namespace tavrel::Gen2Import
