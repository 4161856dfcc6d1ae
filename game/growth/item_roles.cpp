/*
 * Tells what items do beyond their own records, by looking an item number up in a table of roles
 * for the game's generation. The second generation's table is written out, while the first's is
 * put together once from layout tables; item_role searches whichever applies, and pp_after_item
 * builds on it. The other functions answer single questions from item numbers, item records, the
 * edition's facts or GrowthHabits, which holds the differences between games.
 */
#include "game/growth/item_roles.h"

#include <algorithm>
#include <iterator>
#include <span>
#include <vector>

#include "game/data/creatures/item_data.h"
#include "game/data/creatures/move_data.h"
#include "game/data/game_data.h"
#include "game/data/game_tables.h"
#include "game/gen1/layout/items.h"
#include "game/growth/growth_habits.h"
#include "game/growth/status.h"
#include "game/import/layout/shared_content.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

using Kind = ItemRole::Kind;

// Fields follow the order of ItemRole: item, kind, amount, whole, stat, substatus. Those left out
// keep their defaults, and where a later one is needed the earlier ones are only filled in, as
// Stat::HP is before a substatus. Each item number has one row, since the search stops at the
// first match.
constexpr ItemRole GEN2_ROLES[] = {
    {20, Kind::REPEL, 100},
    {42, Kind::REPEL, 200},
    {43, Kind::REPEL, 250},
    {39, Kind::REVIVE},
    {40, Kind::REVIVE, 0, true},
    {124, Kind::REVIVE, 0, true},
    {26, Kind::VITAMIN, 0, false, Stat::HP},
    {27, Kind::VITAMIN, 0, false, Stat::ATTACK},
    {28, Kind::VITAMIN, 0, false, Stat::DEFENSE},
    {29, Kind::VITAMIN, 0, false, Stat::SPEED},
    {31, Kind::VITAMIN, 0, false, Stat::SP_ATTACK},
    {63, Kind::RESTORE_PP, 10},
    {64, Kind::RESTORE_PP, 0},
    {150, Kind::RESTORE_PP, 5},
    {65, Kind::RESTORE_PP, 10, true},
    {21, Kind::RESTORE_PP, 0, true},
    {62, Kind::PP_UP},
    {32, Kind::RARE_CANDY},
    {156, Kind::SACRED_ASH},
    {49, Kind::X_STAT, 0, false, Stat::ATTACK},
    {51, Kind::X_STAT, 0, false, Stat::DEFENSE},
    {52, Kind::X_STAT, 0, false, Stat::SPEED},
    {53, Kind::X_STAT, 0, false, Stat::SP_ATTACK},
    {33, Kind::X_SUBSTATUS, 0, false, Stat::HP, Gen2Substatus::X_ACCURACY},
    {41, Kind::X_SUBSTATUS, 0, false, Stat::HP, Gen2Substatus::MIST},
    {44, Kind::X_SUBSTATUS, 0, false, Stat::HP, Gen2Substatus::FOCUS_ENERGY},
    {83, Kind::CURE_CONFUSION},
    {37, Kind::DOLL},
};

/// The first generation's, put together from the tables of its layout.
std::vector<ItemRole> gen1_roles() {
    using namespace Gen1Layout;
    std::vector<ItemRole> roles = {
        {ITEM_REVIVE, Kind::REVIVE},  {ITEM_MAX_REVIVE, Kind::REVIVE, 0, true},
        {ITEM_PP_UP, Kind::PP_UP},    {ITEM_RARE_CANDY, Kind::RARE_CANDY},
        {ITEM_VELL_DOLL, Kind::DOLL}, {ITEM_VELL_FLUTE, Kind::FLUTE},
    };
    for (const auto& [item, steps] : ITEM_REPEL_STEPS) {
        roles.push_back({item, Kind::REPEL, steps});
    }
    for (const auto& [item, all_moves] : ITEM_PP_RESTORE) {
        // 0 means a full refill to pp_after_item, so items in the list of full restorers get it in
        // place of a number of steps.
        const int steps =
            lists(ITEM_PP_RESTORE_MAX, item) ? 0 : value_for(ITEM_PP_RESTORE_STEPS, item, 0);
        roles.push_back({item, Kind::RESTORE_PP, steps, all_moves});
    }
    for (const auto& [item, stat] : ITEM_VITAMINS) { // "special" is both
        // A key that stat_of_key does not know becomes SP_ATTACK, which stands for both specials
        // in a role.
        roles.push_back(
            {item, Kind::VITAMIN, 0, false, stat_of_key(stat).value_or(Stat::SP_ATTACK)});
    }
    for (const auto& [item, stat] : ITEM_X_STATS) {
        roles.push_back(
            {item, Kind::X_STAT, 0, false, stat_of_key(stat).value_or(Stat::SP_ATTACK)});
    }
    for (const auto& [item, bit] : ITEM_X_SUBSTATUSES) {
        roles.push_back(
            {item, Kind::X_SUBSTATUS, 0, false, Stat::HP, static_cast<std::uint32_t>(bit)});
    }
    return roles;
}

constexpr int EXP_SHARE = 57, NO_EVOLUTION = 112; ///< without a fact

std::span<const ItemRole> roles_of(const GameData& data) {
    // Built on the first call and unchanged from then on, so the spans and references handed out
    // stay valid while the program runs.
    static const std::vector<ItemRole> GEN1_ROLES = gen1_roles();
    return data.generation() == RomRegistry::GEN1 ? std::span<const ItemRole>(GEN1_ROLES)
                                                  : GEN2_ROLES;
}

/// The number that the edition's facts give an item.
int named_item(const GameData& data, std::string_view name, int fallback) {
    return small_int_of(record_of(data.tables().manifest(), "named_items"), name, fallback);
}

} // namespace

const ItemRole& item_role(const GameData& data, int item) {
    // Static because the function returns a reference: callers get this empty role, of kind NONE,
    // for an item without a row and need no null check.
    static constexpr ItemRole NOTHING;
    const std::span<const ItemRole> roles = roles_of(data);
    const auto found = std::ranges::find(roles, item, &ItemRole::item);
    return found == roles.end() ? NOTHING : *found;
}

std::optional<int> pp_after_item(const GameData& data, int item, int move, int pp, int pp_ups) {
    const ItemRole& role = item_role(data, item);
    const int most = data.moves().move_max_pp(move, pp_ups);
    const bool fills = role.amount == 0;
    // Where the habit is set, a filling item works on a move with PP ups even if its PP are full.
    // The result is then the same number of PP, but not nullopt, so the item counts as having
    // helped.
    const bool always_helps =
        fills && pp_ups > 0 && GrowthHabits::of(data).raised_pp_takes_any_fill;
    // The kind has to be tested as well, since roles of other kinds also have an amount of 0 and
    // would look like full refills.
    if (role.kind != Kind::RESTORE_PP || (pp >= most && !always_helps)) {
        return std::nullopt;
    }
    // With 12 of 15 PP, an item of 10 gives min(22, 15) = 15; with 3 PP, one of 5 gives 8.
    return fills ? most : std::min(pp + role.amount, most);
}

std::optional<HappinessChange> bitter_taste(int item) {
    switch (item) {
        case 121:
        case 123:
            return HappinessChange::BITTER_POWDER;
        case 122:
            return HappinessChange::ENERGY_ROOT;
        // This item also has a row in GEN2_ROLES, as a revival to full HP; the two answers are
        // independent, and a caller has to ask for both.
        case 124:
            return HappinessChange::REVIVAL_HERB;
        default:
            return std::nullopt;
    }
}

std::string row_description(const GameData& data, int item) {
    const MoveData& moves = data.moves();
    // A machine is followed from item to machine number, then to the move it teaches, whose
    // description replaces the item's own.
    return GrowthHabits::of(data).is_machine(item)
               ? moves.move(moves.tmhm_move(moves.machine_of_item(item))).description
               : data.items().item(item).description;
}

bool is_ball(const GameData& data, int item) {
    // With pockets, the item's record decides by its pocket; without them, a fixed list of balls
    // does.
    return GrowthHabits::of(data).bag_has_pockets
               ? data.items().item(item).pocket == SharedContent::ITEM_POCKET_BALL
               : Gen1Layout::lists(Gen1Layout::BALL_ITEMS, item);
}

bool shares_experience(const GameData& data, int item) {
    // 0 stands for no item and is turned away first, so an empty hand cannot match whatever number
    // the facts give.
    return item != 0 && item == named_item(data, "exp_share", EXP_SHARE);
}

bool stops_evolution(const GameData& data, int item) {
    return item != 0 && item == named_item(data, "no_evolution", NO_EVOLUTION);
}

} // namespace tavrel
