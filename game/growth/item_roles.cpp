#include "game/growth/item_roles.h"

#include <algorithm>
#include <iterator>
#include <span>

#include "game/data/creatures/item_data.h"
#include "game/data/creatures/move_data.h"
#include "game/data/game_data.h"
#include "game/data/game_tables.h"
#include "game/growth/status.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

using Kind = ItemRole::Kind;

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

constexpr ItemRole GEN1_ROLES[] = {
    {30, Kind::REPEL, 100},
    {56, Kind::REPEL, 200},
    {57, Kind::REPEL, 250},
    {53, Kind::REVIVE},
    {54, Kind::REVIVE, 0, true},
    {35, Kind::VITAMIN, 0, false, Stat::HP},
    {36, Kind::VITAMIN, 0, false, Stat::ATTACK},
    {37, Kind::VITAMIN, 0, false, Stat::DEFENSE},
    {38, Kind::VITAMIN, 0, false, Stat::SPEED},
    {39, Kind::VITAMIN, 0, false, Stat::SP_ATTACK},
    {80, Kind::RESTORE_PP, 10},
    {81, Kind::RESTORE_PP, 0},
    {82, Kind::RESTORE_PP, 10, true},
    {83, Kind::RESTORE_PP, 0, true},
    {79, Kind::PP_UP},
    {40, Kind::RARE_CANDY},
    {65, Kind::X_STAT, 0, false, Stat::ATTACK},
    {66, Kind::X_STAT, 0, false, Stat::DEFENSE},
    {67, Kind::X_STAT, 0, false, Stat::SPEED},
    {68, Kind::X_STAT, 0, false, Stat::SP_ATTACK},
    {46, Kind::X_SUBSTATUS, 0, false, Stat::HP, Gen2Substatus::X_ACCURACY},
    {55, Kind::X_SUBSTATUS, 0, false, Stat::HP, Gen2Substatus::MIST},
    {58, Kind::X_SUBSTATUS, 0, false, Stat::HP, Gen2Substatus::FOCUS_ENERGY},
    {51, Kind::DOLL},
    {73, Kind::FLUTE},
};

constexpr int EXP_SHARE = 57, NO_EVOLUTION = 112; ///< without a fact

bool is_gen1(const GameData& data) {
    return data.generation() == RomRegistry::GEN1;
}

/// The number that the edition's facts give an item.
int named_item(const GameData& data, std::string_view name, int fallback) {
    return small_int_of(record_of(data.tables().manifest(), "named_items"), name, fallback);
}

} // namespace

const ItemRole& item_role(const GameData& data, int item) {
    static constexpr ItemRole NOTHING;
    const std::span<const ItemRole> roles =
        is_gen1(data) ? std::span<const ItemRole>(GEN1_ROLES) : GEN2_ROLES;
    const auto found = std::ranges::find(roles, item, &ItemRole::item);
    return found == roles.end() ? NOTHING : *found;
}

std::optional<int> pp_after_item(const GameData& data, int item, int move, int pp, int pp_ups) {
    const ItemRole& role = item_role(data, item);
    const int most = data.moves().move_max_pp(move, pp_ups);
    const bool fills = role.amount == 0;
    const bool always_helps = is_gen1(data) && fills && pp_ups > 0;
    if (role.kind != Kind::RESTORE_PP || (pp >= most && !always_helps)) {
        return std::nullopt;
    }
    return fills ? most : std::min(pp + role.amount, most);
}

std::optional<HappinessChange> bitter_taste(int item) {
    switch (item) {
        case 121:
        case 123:
            return HappinessChange::BITTER_POWDER;
        case 122:
            return HappinessChange::ENERGY_ROOT;
        case 124:
            return HappinessChange::REVIVAL_HERB;
        default:
            return std::nullopt;
    }
}

bool is_ball(const GameData& data, int item) {
    constexpr int BALL_POCKET = 3, SAFARI_BALL = 8;
    return is_gen1(data) ? (item >= 1 && item <= 4) || item == SAFARI_BALL
                         : data.items().item(item).pocket == BALL_POCKET;
}

bool shares_experience(const GameData& data, int item) {
    return item != 0 && item == named_item(data, "exp_share", EXP_SHARE);
}

bool stops_evolution(const GameData& data, int item) {
    return item != 0 && item == named_item(data, "no_evolution", NO_EVOLUTION);
}

} // namespace tavrel
