/*
 * Turns a wish for a battle into a battle that is ready to be fought. prepare_battle() completes
 * the wish, builds the player's party, checks the wish, builds the enemy's party, and creates the
 * battle from both. After that tell_the_battle() hands over what the world knows, such as the
 * landmark and the time of day. The first step that fails ends it with a reason. Where there is no
 * save, or a lesson finds nobody fit to fight, fallback_party() provides the player's side.
 */
#include "game/world/hosts/world_battle.h"

#include "game/battle/rules/battle_habits.h"
#include "game/battle/rules/escape.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/gen1/layout/items.h"
#include "game/growth/experience.h"
#include "game/save/save_battle_adapter.h"
#include "game/save/save_store.h"
#include "game/world/rules/creatures/creature_habits.h"
#include "game/world/rules/encounters/tree_encounters.h"
#include "game/world/state/progress.h"

namespace tavrel {

namespace {

// Used for a link battle whose wish names no trainer class. As it is above 0, tell_the_battle()
// sets up an enemy trainer for that battle, too.
constexpr int DEFAULT_LINK_TRAINER = 12;

PreparedBattle failure(const char* reason, std::string detail = {}) {
    return {Result::failure(reason, std::move(detail))};
}

std::optional<Party> wild_party(const HostWorld& host, const BattleWish& wish) {
    const GameData& data = host.data();
    const int item = wild_held_item(data, wish, host.random); // before the values are rolled
    // Item and values come from the same source of chance, so swapping the two calls would give
    // different creatures for the same draws.
    const int dvs = wild_dvs(wish, host.random, host.mods);
    auto mon =
        BattleMon::create(data, host.rules, wish.species, wish.level,
                          data.creatures().moves_at_level(wish.species, wish.level), dvs, {}, item);
    if (!mon) {
        return std::nullopt;
    }
    // A status in the wish comes first, then sleep if it asks for that, and otherwise the creature
    // keeps the status it was created with.
    mon->status = wish.status.value_or(wish.asleep ? Gen2WorldTreemon::SLEEP_TURNS : mon->status);
    // Missing hp, or 0, leaves the creature as created, so it cannot enter the battle fainted
    // through the wish. Too much is cut: 50 wished for with a maximum of 32 gives 32.
    if (wish.hp && *wish.hp > 0) {
        mon->hp = std::min(*wish.hp, mon->max_hp());
    }
    return Party::create({std::move(*mon)});
}

/// The party that another player or the tower brings along.
std::optional<Party> brought_party(const HostWorld& host, const BattleWish& wish) {
    std::vector<BattleMon> members;
    for (const Gen2SaveMon& mon : wish.enemy_party) {
        auto battler = SaveBattleAdapter::to_battle_mon(host.data(), host.rules, mon);
        // One member that cannot be converted rejects the whole party, rather than letting the
        // enemy come with fewer.
        if (!battler) {
            return std::nullopt;
        }
        members.push_back(std::move(*battler));
    }
    return Party::create(std::move(members));
}

std::optional<Party> enemy_party(const HostWorld& host, const BattleWish& wish) {
    switch (wish.kind) {
        case BattleWish::Kind::WILD:
            return wild_party(host, wish);
        case BattleWish::Kind::TRAINER:
            return build_trainer_party(host.data(), wish.trainer_class, wish.trainer_index,
                                       host.rules, wish.trainer_moves);
        // The tower and the link cable, whose wish carries the enemy's party with it.
        default:
            return brought_party(host, wish);
    }
}

/// Empty if the wish itself can be granted.
const char* fault_of(const GameData& data, const BattleWish& wish) {
    // Only wild battles are checked beforehand. A trainer who does not exist shows when
    // enemy_party() returns nothing.
    if (wish.kind != BattleWish::Kind::WILD) {
        return "";
    }
    if (data.creatures().species(wish.species).number == 0) {
        return "invalid_wild_species";
    }
    return wish.level < 1 || wish.level > Gen2Experience::MAX_LEVEL ? "invalid_wild_level" : "";
}

std::optional<Party> player_party(const HostWorld& host, const BattleWish& wish) {
    auto party = host.save ? SaveBattleAdapter::to_battle_party(host.data(), host.rules, *host.save)
                           : fallback_party(host.data(), host.rules);
    // A lesson has to work even for a player who has no creature yet, or none that can stand.
    if (wish.tutorial && (!party || party->is_wiped())) {
        return fallback_party(host.data(), host.rules);
    }
    if (party && wish.kind == BattleWish::Kind::BATTLE_TOWER) {
        // Heals the party built for this battle, not the members in the save.
        for (BattleMon& mon : party->mons()) {
            mon.restore_health();
            mon.restore_pp();
        }
    }
    return party;
}

void tell_the_battle(const HostWorld& host, const BattleWish& wish, Battle& battle) {
    battle.battle_type = wish.battle_type;
    battle.in_battle_tower = wish.kind == BattleWish::Kind::BATTLE_TOWER;
    battle.is_link_battle = wish.kind == BattleWish::Kind::LINK;
    battle.gen1_corvallo_cup = wish.corvallo_cup;
    battle.gen1_ghost = wish.gen1_ghost;
    // Without a save a loss is not marked as lasting, whatever the rules say.
    battle.losses_last = host.save && losses_last(host.rules, wish);
    battle.landmark = host.landmark;
    battle.time_of_day = host.object_time_of_day;
    battle.exp_all_in_bag = battle.habits.experience_is_shared_by_bag &&
                            host.state().item_quantity(Gen1Layout::ITEM_EXP_ALL) > 0;
    if (host.save) {
        battle.player_id = host.save->player_id;
        battle.first_slot_speed =
            SaveBattleAdapter::first_slot_speed(host.data(), host.rules, *host.save);
    }
    if (wish.battle_type == BattleType::SAFARI) {
        battle.safari_catch_rate = host.data().creatures().species(wish.species).catch_rate;
    }
    if (wish.trainer_class > 0) {
        battle.init_enemy_trainer(wish.trainer_class, wish.kind == BattleWish::Kind::TRAINER);
    }
}

} // namespace

bool losses_last(const Gen2Rules& rules, const BattleWish& wish) {
    const bool plays_on =
        wish.kind == BattleWish::Kind::WILD || wish.kind == BattleWish::Kind::TRAINER;
    return rules.is_brennock() && plays_on && !wish.tutorial;
}

PreparedBattle prepare_battle(const HostWorld& host, BattleWish wish) {
    const bool quenloe = host.data().is_quenloe_profile();
    // Has to be set before enemy_party(), which passes the wish on to wild_dvs().
    wish.unlocked_glyvanes = unlocked_glyvanes(host.state(), quenloe);
    if (wish.kind == BattleWish::Kind::LINK && wish.trainer_class == 0) {
        wish.trainer_class = DEFAULT_LINK_TRAINER;
    }
    auto player = player_party(host, wish);
    // The player's side is settled first: if nobody can fight, that is the reason given even when
    // the wish has a fault as well. Both tests also come before the draws for a wild creature.
    if (!player || player->is_wiped()) {
        return failure(PreparedBattle::NOBODY_CAN_FIGHT);
    }
    if (const std::string_view fault = fault_of(host.data(), wish); !fault.empty()) {
        // fault_of() returns string literals, so data() ends with a null character, as failure()
        // needs it.
        return failure(fault.data());
    }
    auto enemy = enemy_party(host, wish);
    // Trainers are handled apart to name the class and party that were not found. The test below
    // takes the other kinds, and any enemy party in which nobody can fight.
    if (!enemy && wish.kind == BattleWish::Kind::TRAINER) {
        return failure("invalid_trainer",
                       format_text("class %d, party %d", wish.trainer_class, wish.trainer_index));
    }
    if (!enemy || enemy->is_wiped()) {
        return failure("missing_enemy_party");
    }
    // In the tower and over the cable the mask is 0, as if the player had no badges.
    const bool badges_count =
        wish.kind == BattleWish::Kind::WILD || wish.kind == BattleWish::Kind::TRAINER;
    PreparedBattle prepared;
    prepared.battle =
        Battle::create(host.data(), host.random,
                       {.player = std::move(*player),
                        .enemy = std::move(*enemy),
                        .rules = host.rules,
                        .is_trainer_battle = wish.against_trainer(),
                        .player_badges = badges_count ? badge_mask(host.state(), quenloe) : 0,
                        .hooks = host.battle_mods});
    if (!prepared.battle) {
        return failure("battle_setup_failed");
    }
    tell_the_battle(host, wish, *prepared.battle);
    // Moved only now, because tell_the_battle() still reads the wish.
    prepared.wish = std::move(wish);
    return prepared;
}

std::optional<Party> fallback_party(const GameData& data, const Gen2Rules& rules, int species,
                                    int level, int size) {
    const int known = data.creatures().species_count();
    // Also keeps the remainder below from dividing by zero when the data has no species.
    if (known == 0 || size < 1 || size > Party::MAX_SIZE) {
        return std::nullopt;
    }
    if (species <= 0) {
        species = CreatureHabits::of(data).stand_in;
    }
    std::vector<BattleMon> members;
    for (int i = 0; i < size; ++i) {
        // Numbers start at 1 and wrap around after the last one: with 10 species, a start at 9 and
        // a size of 3, this gives 9, 10 and 1.
        const int next = (species - 1 + i) % known + 1;
        auto mon = BattleMon::create(data, rules, next, level,
                                     data.creatures().moves_at_level(next, level));
        if (!mon) {
            return std::nullopt;
        }
        members.push_back(std::move(*mon));
    }
    return Party::create(std::move(members));
}

} // namespace tavrel
