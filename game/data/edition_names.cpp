#include "game/data/edition_names.h"

#include "game/data/game_data.h"
#include "game/import/layout/maps.h"
#include "game/import/layout/tilesets.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

std::string edition_map_name(const GameData& data, int group, int number) {
    return data.generation() == RomRegistry::GEN2
               ? Gen2Layout::map_name(data.is_quenloe_profile(), group, number)
               : std::string();
}

std::string edition_tileset_name(const GameData& data, int number) {
    return data.generation() == RomRegistry::GEN2
               ? std::string(Gen2Layout::tileset_name(data.is_quenloe_profile(), number))
               : std::string();
}

} // namespace tavrel
