/*
 * Decides by index number in the third edition, elsewhere by a case-sensitive name prefix, where
 * the number is ignored.
 */
#include "game/gen1/layout/trades.h"

#include "game/gen1/layout/rows.h"
#include "game/rom/rom_registry.h"

namespace tavrel::Gen1Layout {

bool trade_evolves(std::string_view id, int dex, std::string_view name) {
    if (id == RomRegistry::OSTRIN) {
        return lists(TRADE_EVOLUTION_DEX, dex);
    }
    return name.starts_with("G") || name.starts_with("SP");
}

} // namespace tavrel::Gen1Layout
