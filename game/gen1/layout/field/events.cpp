/*
 * Turns a battle-type byte into script values by searching BATTLE_TYPES row by row.
 */
#include "game/gen1/layout/field/events.h"

namespace tavrel::Gen1Layout {

Record battle_type_values(int raw) {
    for (const BattleType& type : BATTLE_TYPES) {
        if (type.raw != raw) {
            continue;
        }
        // Bytes 1 and 4 both become shared type 3, so the raw byte is kept to tell them apart.
        Record values{{"battle_type", type.shared}, {"gen1_battle_type", raw}};
        if (!type.tutor.empty()) {
            values["tutorial"] = true;
            values["can_lose"] = false;
        }
        return values;
    }
    return {};
}

} // namespace tavrel::Gen1Layout
