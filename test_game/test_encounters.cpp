/*
 * Turns a short list of creatures into the grass table of one map, keyed by group and number and
 * shaped for the cartridge's generation.
 */
#include "test_game/test_encounters.h"

#include <algorithm>

#include "game/core/text.h"
#include "game/gen2/layout/world/encounters.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

constexpr int GEN1_SLOTS = 10;

List slots_of(const std::vector<WildMon>& creatures, int count) {
    List slots;
    for (int i = 0; i < count && !creatures.empty(); ++i) {
        // Past the end of the list the index stays on the last creature: with two creatures and
        // ten slots, slots 2 to 9 repeat the second. An empty list gives no slots.
        const auto& [level, species] =
            creatures[std::min(static_cast<std::size_t>(i), creatures.size() - 1)];
        slots.push_back(Record{{"species", species}, {"level", level}});
    }
    return slots;
}

void add_table(TestGameBuilder& cartridge, const char* method, MapId map, Record table) {
    // A second call for the same map replaces its table, while other maps keep theirs.
    Value& tables = cartridge.record(RomCache::WORLD_ENCOUNTERS)[method];
    const std::string key = format_text("%d:%d", map.group, map.number);
    table["map"] = key;
    (tables.is_object() ? tables.get_object() : tables.emplace_object())[key] = std::move(table);
}

} // namespace

void add_grass(TestGameBuilder& cartridge, MapId map, const std::vector<WildMon>& creatures,
               int rate) {
    if (cartridge.generation() == RomRegistry::GEN1) {
        add_table(cartridge, "grass", map,
                  {{"rate", rate}, {"slots", slots_of(creatures, GEN1_SLOTS)}});
        return;
    }
    // Three equal rates and three equal slot lists make the hour irrelevant.
    const List slots = slots_of(creatures, Gen2Layout::WILD_GRASS_SLOT_COUNT);
    add_table(cartridge, "grass", map,
              {{"rate", rate},
               {"rates", List{rate, rate, rate}},
               {"slots", List{slots, slots, slots}},
               {"region", "quessaly"}});
}

} // namespace tavrel
