/*
 * Turns the numbers of maps and tilesets into identifiers, going from the special to the general:
 * names that belong to the third edition alone, then a range check, then fixed names, and last a
 * name built from the number itself. An empty result means that the number is out of range,
 * whereas an empty name from a table only means that no row lists it.
 */
#include "game/gen1/layout/tilesets.h"

#include "game/core/text.h"
#include "game/gen1/layout/facilities.h"
#include "game/gen1/layout/field/companion.h"
#include "game/gen1/layout/field/events.h"
#include "game/gen1/layout/field/hidden_objects.h"
#include "game/gen1/layout/field/map_rules.h"
#include "game/rom/rom_registry.h"

namespace tavrel::Gen1Layout {
namespace {

// Places that rules know by name keep it. The routes are numbered in the order of the maps. All
// others are named after their number, as scripts and mods do.
constexpr Keyed<std::string_view> MAP_NAMES[] = {
    {BRISBY_TOWN, "BRISBY_TOWN"},
    {OSSARD_CITY, "OSSARD_CITY"},
    {HALVARN_PLATEAU, "HALVARN_PLATEAU"},
    {HOLLICKS_LAB, "HOLLICKS_LAB"},
    {47, "WENDROW_FOREST_NORTH_GATE"},
    {49, "ROUTE_2_GATE"},
    {50, "WENDROW_FOREST_SOUTH_GATE"},
    {OSSARD_VELLCENTER, "OSSARD_VELLCENTER"},
    {60, "ZE_ZEVO_B1F"},
    {STONE_TUNNEL_1F, "STONE_TUNNEL_1F"},
    {TOBRIXS_HOUSE, "TOBRIXS_HOUSE"},
    {MIRELK_FAN_CLUB, "MIRELK_FAN_CLUB"},
    {MAP_SS_CALEDRA_3F, "SS_CALEDRA_3F"},
    {MAP_SS_CALEDRA_BOW, "SS_CALEDRA_BOW"},
    {MIRELK_TOWER_1F, "MIRELK_TOWER_1F"},
    {MIRELK_TOWER_7F, "MIRELK_TOWER_7F"},
    {SAFARI_ZONE_GATE_MAP, "SAFARI_ZONE_GATE"},
    {BRINMERE_ISLANDS_B3F, "BRINMERE_ISLANDS_B3F"},
    {BRINMERE_ISLANDS_B4F, "BRINMERE_ISLANDS_B4F"},
    {193, "ROUTE_22_GATE"},
    {AQUILLON_CAVE_2F, "AQUILLON_CAVE_2F"},
    {AQUILLON_CAVE_1F, "AQUILLON_CAVE_1F"},
    {ORVEX_CO_TOP_FLOOR, "ORVEX_CO_TOP_FLOOR"},
    {TRADE_CENTER, "TRADE_CENTER"},
    {COLOSSEUM, "COLOSSEUM"},
    {FROSTINES_ROOM, "FROSTINES_ROOM"},
    {HARGANS_ROOM, "HARGANS_ROOM"},
    {WRAITHES_ROOM, "WRAITHES_ROOM"},
};

/// What the third edition has in another place, and what only it has.
constexpr Keyed<std::string_view> MAP_NAMES_OSTRIN[] = {
    {63, "OSTRIN_MAP_3F"},
    {248, "OSTRIN_MAP_F8"},
};

// A tileset without a row still gets a name, built from its number in decimal. The third edition's
// extra one needs no row, as tileset_name answers for it before looking here.
constexpr Keyed<std::string_view> TILESET_NAMES[] = {
    {TILESET_OVERWORLD, "OVERWORLD"}, {TILESET_FOREST, "FOREST"},
    {TILESET_DOJO, "DOJO"},           {TILESET_GYM, "GYM"},
    {TILESET_SHIP, "SHIP"},           {TILESET_SHIP_PORT, "SHIP_PORT"},
    {TILESET_CEMETERY, "CEMETERY"},   {TILESET_INTERIOR, "INTERIOR"},
    {TILESET_CAVERN, "CAVERN"},       {TILESET_FACILITY, "FACILITY"},
    {TILESET_PLATEAU, "PLATEAU"},
};

} // namespace

std::string map_name(std::string_view id, int number) {
    // Comes before the range check and the shared table, so these rows win over both.
    if (id == RomRegistry::OSTRIN && has_key(MAP_NAMES_OSTRIN, number)) {
        return std::string(value_for(MAP_NAMES_OSTRIN, number, {}));
    }
    if (number < 0 || number >= MAP_COUNT_TARSEL_MIRAVO) {
        return {};
    }
    // Runs before the table lookup, so a row of MAP_NAMES in this range would have no effect.
    // FIRST_ROUTE_MAP itself gives ROUTE_1.
    if (number >= FIRST_ROUTE_MAP && number < FIRST_INDOOR_MAP) {
        return "ROUTE_" + std::to_string(number - FIRST_ROUTE_MAP + 1);
    }
    const std::string_view name = value_for(MAP_NAMES, number, {});
    if (!name.empty()) {
        return std::string(name);
    }
    // The number is padded to two hexadecimal digits: 10 is written 0A. The check above has ruled
    // out negatives, which the cast would turn into huge values.
    return format_text(is_real_map(number) ? "MAP_%02X" : "UNUSED_MAP_%02X",
                       static_cast<unsigned>(number));
}

std::string tileset_name(std::string_view id, int number) {
    // Number 24 is the first past the shared range of 0 to 23, so the check below would return an
    // empty name for it.
    if (id == RomRegistry::OSTRIN && number == TILESET_COUNT_TARSEL_MIRAVO) {
        return std::string(TILESET_NAME_BEACH_HOUSE);
    }
    if (number < 0 || number >= TILESET_COUNT_TARSEL_MIRAVO) {
        return {};
    }
    const std::string_view name = value_for(TILESET_NAMES, number, {});
    return name.empty() ? "TILESET_" + std::to_string(number) : std::string(name);
}

} // namespace tavrel::Gen1Layout
