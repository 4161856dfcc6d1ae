/*
 * Holds one constant table for each of two generations and hands out the one that fits the game
 * data. The pack's actions, pockets and limits read their differences from it. The spans point at
 * arrays that live as long as the program, so a reference from of() can be kept.
 */
#include "game/world/rules/pack/pack_habits.h"

#include "game/data/game_data.h"
#include "game/gen1/layout/items.h"
#include "game/rom/rom_registry.h"

#pragma GCC diagnostic error "-Wmissing-field-initializers" // no habit is left out

namespace tavrel::Gen2WorldPack {

namespace {

using FieldItem = PackHabits::FieldItem;

constexpr int ONE_POCKET[] = {POCKET_ITEM};
// item_submenu hands this out as it stands, so QUIT is not among the actions here.
constexpr Action USE_OR_TOSS[] = {Action::USE, Action::TOSS};
constexpr FieldItem FIRST_FIELD_ITEMS[] = {
    {FieldEffect::BICYCLE, Gen1Layout::ITEM_BICYCLE},
    {FieldEffect::ESCAPE_ROPE, Gen1Layout::ITEM_ESCAPE_ROPE},
    {FieldEffect::DOWSEL, Gen1Layout::ITEM_DOWSEL},
    {FieldEffect::VELL_FLUTE, Gen1Layout::ITEM_VELL_FLUTE},
};

// A capacity above 0 makes receive_check count all owned items together instead of those of one
// pocket.
constexpr PackHabits FIRST_GENERATION = {
    .pockets = ONE_POCKET,
    .capacity = Gen1Layout::BAG_ITEM_CAPACITY,
    .actions = USE_OR_TOSS,
    .sorting_exchanges = true,
    .field_items = FIRST_FIELD_ITEMS,
    .rods = {Gen1Layout::ITEM_OLD_ROD, Gen1Layout::ITEM_GOOD_ROD, Gen1Layout::ITEM_SUPER_ROD},
    .repels_replace_each_other = true,
};

// The order on the screen, not that of the pocket numbers: it runs 1, 3, 2, 4.
constexpr int FOUR_POCKETS[] = {POCKET_ITEM, POCKET_BALL, POCKET_KEY_ITEM, POCKET_TM_HM};
constexpr FieldItem SECOND_FIELD_ITEMS[] = {
    {FieldEffect::BICYCLE, 7},    {FieldEffect::ESCAPE_ROPE, 19},   {FieldEffect::DOWSEL, 55},
    {FieldEffect::CARD_KEY, 127}, {FieldEffect::BASEMENT_KEY, 133}, {FieldEffect::SACRED_ASH, 156},
    {FieldEffect::SPRITZEL, 175},
};

// Capacity 0 sends receive_check to the limit of each pocket, and empty actions let item_submenu
// work them out for each item.
constexpr PackHabits SECOND_GENERATION = {
    .pockets = FOUR_POCKETS,
    .capacity = 0,
    .actions = {},
    .sorting_exchanges = false,
    .field_items = SECOND_FIELD_ITEMS,
    .rods = {58, 59, 61},
    .repels_replace_each_other = false,
};

} // namespace

const PackHabits& PackHabits::of(const GameData& data) {
    return data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION : SECOND_GENERATION;
}

} // namespace tavrel::Gen2WorldPack
