/*
 * Turns what an item did to a member into the one line the player reads. The effects are checked
 * in a fixed order and the first that holds decides, so a member both revived and healed reads
 * only of the revival.
 */
#include "game/battle/screen/menus/item_lines.h"

#include <algorithm>

#include "game/battle/screen/battle_words.h"
#include "game/battle/screen/show/battle_texts.h"
#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/growth/status.h"

namespace tavrel {

namespace {

struct Cure {
    int mask;
    std::string_view BattleWords::*line;
};
constexpr Cure CURES[] = {
    {Gen2Status::POISON, &BattleWords::unpoisoned},
    {Gen2Status::BURN, &BattleWords::unburned},
    {Gen2Status::FREEZE, &BattleWords::defrosted},
    {Gen2Status::SLEEP_MASK, &BattleWords::woken},
    {Gen2Status::PARALYSIS, &BattleWords::unparalysed},
};

} // namespace

std::string item_line(const GameData& data, int item, const std::string& name,
                      const ItemEffect& effect) {
    const BattleWords& words = BattleWords::of(data);
    if (effect.revived.value_or(false)) {
        return filled(words.revived, {name});
    }
    if (effect.healed.value_or(0) > 0) {
        return filled(words.healed, {name, *effect.healed});
    }
    // With no status cleared, confusion is the last thing left to tell of; without that either,
    // the line is empty.
    if (effect.status_cleared.value_or(0) == 0) {
        return effect.unconfused.value_or(false) ? filled(words.came_to_its_senses, {name}) : "";
    }
    // The item's mask has to equal a row's mask exactly. One that joins several conditions finds
    // no row and gets the general line.
    const auto* cure = std::ranges::find(CURES, data.items().item(item).status_mask, &Cure::mask);
    return filled(cure == std::end(CURES) ? words.well : words.*cure->line, {name});
}

} // namespace tavrel
