#pragma once

#include <string_view>

#include "game/battle/rules/battle_event.h"

namespace tavrel {

/// The line of one type of event.
///
/// `text` is a label of the cartridge's or, in the first generation, the line itself. `values` says
/// what fills it in, a letter each: the battler of the event's [s]ide or [t]arget, the [c]reature
/// that it names, a [m]ove, an [i]tem, a t[y]pe, and the numbers [l]evel, [g]reatness, [a]mount and
/// [n]umber. "<" makes the target the one who acts, ">" makes the side its target.
struct BattleTextRow {
    BattleEventType type;
    std::string_view text, values{};
};

/// Null if the type has no such row.
const BattleTextRow* cartridge_row(BattleEventType type);
const BattleTextRow* gen1_row(BattleEventType type);

} // namespace tavrel
