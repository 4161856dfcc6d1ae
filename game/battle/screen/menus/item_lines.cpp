#include "game/battle/screen/menus/item_lines.h"

#include <algorithm>

#include "game/battle/screen/show/battle_texts.h"
#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/growth/status.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

struct Line {
    std::string_view gen2, gen1;
    std::string_view in(bool first) const { return first ? gen1 : gen2; }
};
constexpr Line HEALED{"%s\nrecovered %dHP!", "%s\nrecovered by %d!"};
constexpr Line REVIVED{"%s\nis revitalized.", "%s\nis revitalized!"};
constexpr Line CLEAR_HEADED{"%s came\nto its senses.", ""};
constexpr Line WELL{"%s's\nhealth returned.", "%s's\nhealth returned!"};

struct Cure {
    int mask;
    Line line;
};
constexpr Cure CURES[] = {
    {Gen2Status::POISON, {"%s's\ncured of poison.", "%s was\ncured of poison!"}},
    {Gen2Status::BURN, {"%s's\nburn was healed.", "%s's\nburn was healed!"}},
    {Gen2Status::FREEZE, {"%s\nwas defrosted.", "%s was\ndefrosted!"}},
    {Gen2Status::SLEEP_MASK, {"%s\nwoke up.", "%s\nwoke up!"}},
    {Gen2Status::PARALYSIS, {"%s's\nrid of paralysis.", "%s's\nrid of paralysis!"}},
};

} // namespace

std::string item_line(const GameData& data, int item, const std::string& name,
                      const ItemEffect& effect) {
    const bool gen1 = data.generation() == RomRegistry::GEN1;
    if (effect.revived.value_or(false)) {
        return filled(REVIVED.in(gen1), {name});
    }
    if (effect.healed.value_or(0) > 0) {
        return filled(HEALED.in(gen1), {name, *effect.healed});
    }
    if (effect.status_cleared.value_or(0) == 0) {
        return effect.unconfused.value_or(false) ? filled(CLEAR_HEADED.in(gen1), {name}) : "";
    }
    const auto* cure = std::ranges::find(CURES, data.items().item(item).status_mask, &Cure::mask);
    return filled((cure == std::end(CURES) ? WELL : cure->line).in(gen1), {name});
}

} // namespace tavrel
