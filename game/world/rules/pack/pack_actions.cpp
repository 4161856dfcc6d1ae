#include "game/world/rules/pack/pack_actions.h"

#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/gen1/layout/items.h"
#include "game/gen2/layout/creatures/items.h"
#include "game/rom/rom_registry.h"

namespace tavrel::Gen2WorldPack {

namespace {

constexpr int RODS[][2] = {{58, Gen1Layout::ITEM_OLD_ROD},
                           {59, Gen1Layout::ITEM_GOOD_ROD},
                           {61, Gen1Layout::ITEM_SUPER_ROD}}; ///< second generation, first

struct EffectRow {
    FieldEffect effect;
    int gen2, gen1; ///< items; 0: none
};
constexpr EffectRow EFFECTS[] = {
    {FieldEffect::BICYCLE, 7, Gen1Layout::ITEM_BICYCLE},
    {FieldEffect::ESCAPE_ROPE, 19, Gen1Layout::ITEM_ESCAPE_ROPE},
    {FieldEffect::DOWSEL, 55, Gen1Layout::ITEM_DOWSEL},
    {FieldEffect::ROD, RODS[0][0], RODS[0][1]},
    {FieldEffect::ROD, RODS[1][0], RODS[1][1]},
    {FieldEffect::ROD, RODS[2][0], RODS[2][1]},
    {FieldEffect::CARD_KEY, 127, 0},
    {FieldEffect::BASEMENT_KEY, 133, 0},
    {FieldEffect::SACRED_ASH, 156, 0},
    {FieldEffect::SPRITZEL, 175, 0},
    {FieldEffect::VELL_FLUTE, 0, Gen1Layout::ITEM_VELL_FLUTE},
};

constexpr struct { int item, decoration; } TROPHIES[] = {{167, 44}, {168, 43}};

bool is_gen1(const GameData& data) {
    return data.generation() == RomRegistry::GEN1;
}

} // namespace

std::string_view label_of(Action action) {
    constexpr std::string_view LABELS[] = {"USE", "GIVE", "TOSS", "SEL", "QUIT"};
    return LABELS[static_cast<int>(action)];
}

std::vector<Action> item_submenu(const GameData& data, int item) {
    const Item& row = data.items().item(item);
    if (row.number == 0) {
        return {};
    }
    if (is_gen1(data)) {
        return {Action::USE, Action::TOSS};
    }
    const bool tossable = can_toss(data, item), machine = row.pocket == POCKET_TM_HM;
    std::vector<Action> actions;
    const auto offer = [&](bool offered, Action action) {
        if (offered) {
            actions.push_back(action);
        }
    };
    offer(machine || !tossable || row.field_menu != FIELD_NOUSE, Action::USE);
    offer(tossable, Action::GIVE);
    offer(tossable && !machine, Action::TOSS);
    offer(!machine && can_select(data, item), Action::SELECT);
    offer(true, Action::QUIT);
    return actions;
}

bool can_toss(const GameData& data, int item) {
    const Item& row = data.items().item(item);
    return row.number != 0 && (row.permissions & Gen2Layout::ITEM_ATTRIBUTE_CANT_TOSS) == 0;
}

bool can_select(const GameData& data, int item) {
    const Item& row = data.items().item(item);
    return row.number != 0 && (row.permissions & Gen2Layout::ITEM_ATTRIBUTE_CANT_SELECT) == 0;
}

bool can_hold(const GameData& data, int item) {
    return !is_gen1(data) && can_toss(data, item) &&
           data.items().item(item).pocket != POCKET_KEY_ITEM;
}

int field_use_kind(const GameData& data, int item) {
    const int menu = data.items().item(item).field_menu;
    return menu >= FIELD_CURRENT ? menu : FIELD_NOUSE;
}

FieldEffect field_effect(const GameData& data, int item) {
    if (item > 0 && field_use_kind(data, item) == FIELD_CLOSE) {
        for (const EffectRow& row : EFFECTS) {
            if ((is_gen1(data) ? row.gen1 : row.gen2) == item) {
                return row.effect;
            }
        }
    }
    return FieldEffect::NONE;
}

int item_for_rod(Rod rod, int generation) {
    return RODS[static_cast<int>(rod)][generation == RomRegistry::GEN1];
}

std::optional<Rod> rod_for_item(int item, int generation) {
    for (const Rod rod : {Rod::OLD, Rod::GOOD, Rod::SUPER}) {
        if (item_for_rod(rod, generation) == item) {
            return rod;
        }
    }
    return std::nullopt;
}

int trophy_in(int item) {
    for (const auto& [box, decoration] : TROPHIES) {
        if (box == item) {
            return decoration;
        }
    }
    return -1;
}

} // namespace tavrel::Gen2WorldPack
