/*
 * Chooses the credits for a cartridge: an empty credits script gives null, otherwise the
 * generation picks the class, and skippable reaches only the second generation's.
 */
#include "game/world/endings/credits.h"

#include "game/data/game_data.h"
#include "game/rom/rom_registry.h"
#include "game/world/endings/gen1_credits.h"
#include "game/world/endings/gen2_credits.h"

namespace tavrel {

std::unique_ptr<Credits> Credits::make(const GameData& data, bool skippable) {
    if (data.cinema().credits_script().empty()) {
        return nullptr;
    }
    if (data.generation() == RomRegistry::GEN1) {
        return std::make_unique<Gen1Credits>(data);
    }
    return std::make_unique<Gen2Credits>(data, skippable);
}

} // namespace tavrel
