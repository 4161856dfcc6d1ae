/*
 * Settles what a battle leaves behind: the money earned, the party in the save, and the report for
 * the overworld and mods. For a battle that a mod took over, end_taken_over_battle() works out the
 * earnings, lets commit_battle() store them together with the party, and fills in the report only
 * if that succeeded. ended_event() then turns such a report into the record for mods. The earnings
 * are figured out once and passed along, so that save and report agree on them.
 */
#include "game/battle/rules/battle_habits.h"
#include "game/battle/rules/escape.h"
#include "game/data/game_data.h"
#include "game/save/save_battle_adapter.h"
#include "game/save/save_store.h"
#include "game/save/save_validator.h"
#include "game/world/hosts/world_battle.h"
#include "game/world/rules/pack/inventory.h"

namespace tavrel {

namespace {

constexpr int MAX_MONEY = Gen2WorldInventory::MAX_MONEY;

void add_prize(const Battle& battle, const Gen2WorldState& state, Earnings& earned) {
    // Where the mother saves nothing, the whole reward goes to the wallet, and her share and the
    // prize line keep their defaults.
    if (!battle.habits.mother_saves) {
        earned.wallet = earned.prize_shown = battle.battle_reward;
        return;
    }
    const PrizeMoney prize = prize_money_split(battle.battle_reward, battle.amulet_coin,
                                               state.values().mom_savings_flags,
                                               state.money(WorldValues::MOMS_MONEY), MAX_MONEY);
    // Replaces the whole of earned and sets pay_day back to 0, so the prize has to be added before
    // the coins.
    earned = {prize.wallet, prize.mom, prize.shown, prize.line};
}

SaveBattleAdapter::WorldBattle kind_of(const Battle& battle) {
    using enum SaveBattleAdapter::WorldBattle;
    const bool friendly = battle.battle_type == BattleType::TUTORIAL || battle.is_link_battle;
    // Friendly is tested first, so a lesson or a link battle stays friendly even if it is marked
    // as a tower battle as well.
    return friendly ? FRIENDLY : battle.in_battle_tower ? BATTLE_TOWER : ORDINARY;
}

} // namespace

Earnings earnings(const Battle& battle, const Gen2WorldState& state, bool won, bool caught) {
    constexpr int GEN1_WON = 0;
    Earnings earned;
    if (won && battle.battle_reward > 0) {
        add_prize(battle, state, earned);
    }
    const auto result = battle.gen1_battle_result();
    // With a numbered result, only a win that is not a catch brings the coins. Without one, a win
    // or a catch will do. A link battle brings none either way.
    const bool coins_count =
        !battle.is_link_battle && (result ? *result == GEN1_WON && !caught : won || caught);
    if (coins_count && battle.pay_day_money > 0) {
        earned.pay_day =
            battle.amulet_coin ? double_reward(battle.pay_day_money) : battle.pay_day_money;
        // The coins go into the wallet but not into prize_shown: if a prize of 500 went wholly to
        // the wallet, 60 coins make it 560 and the prize shown stays 500.
        earned.wallet += earned.pay_day;
    }
    return earned;
}

void credit(Gen2WorldState& state, const Earnings& earned) {
    ChangeSet changes;
    for (const auto& [account, amount] : {std::pair{WorldValues::YOUR_MONEY, earned.wallet},
                                          std::pair{WorldValues::MOMS_MONEY, earned.mom}}) {
        if (amount > 0) {
            // Caps the balance before adding, so the sum does not pass the limit. If the limit
            // were 1000, 950 held and 100 earned would give min(950, 900) + 100 = 1000.
            changes.money.set(account, std::min(state.money(account), MAX_MONEY - amount) + amount);
        }
    }
    if (earned.any()) {
        state.apply_changes(changes);
    }
}

Result commit_battle(const HostWorld& host, const Battle& battle, const Earnings& earned) {
    if (!host.save || host.save->slot < 0) {
        return {};
    }
    // Everything below works on this new save; host.save stays as it was until copy_into().
    auto fought = SaveBattleAdapter::from_world_battle(host.data(), kind_of(battle),
                                                       battle.party(Side::PLAYER), *host.save);
    if (!fought) {
        return Result::failure("battle_save_failed", "the party does not fit the save");
    }
    // The world as it is played goes in first and the money is added to that. The other way round,
    // the new balance would be overwritten.
    take_world(*fought, host.saved);
    credit(fought->world->world_state, earned);
    const Result kept = keep_with_script(*fought, host.saved);
    // It counts even if the disk is full, or if something else was wrong with the save before.
    const auto sound = [&](const Gen2SaveData& save) {
        return Gen2SaveValidator::validate(save, host.data()).ok;
    };
    // A battle is dropped only if keeping it failed, its save is not valid, and the one before
    // was. The result of keeping it is returned in any case, so a caller may see a failure
    // although the battle counts.
    if (kept || sound(*fought) || !sound(*host.save)) {
        copy_into(*host.save, *fought);
    }
    return kept;
}

EnemyLeft enemy_left(const Battle& battle) {
    const BattleMon& enemy = battle.mon(Side::ENEMY);
    return {enemy.persistent_species(), enemy.hp, enemy.persistent_dvs(), enemy.level,
            enemy.status};
}

BattleReport end_taken_over_battle(const HostWorld& host, Battle& battle, const BattleWish& wish,
                                   BattleOutcome outcome, std::span<const int> levels_before) {
    const bool won = outcome == BattleOutcome::WON, lost = outcome == BattleOutcome::LOST;
    BattleReport report;
    report.wish = wish;
    report.earned = earnings(battle, host.state(), won);
    if (const Result kept = commit_battle(host, battle, report.earned); !kept) {
        // The outcome stays CANCELLED here, and ended_event() makes an empty record of this
        // report.
        static_cast<Result&>(report) = Result::failure("battle_save_failed", kept.message);
        return report;
    }
    // Whatever was neither won nor lost is reported as an escape.
    report.outcome = won || lost ? outcome : BattleOutcome::RAN;
    report.save_written = host.save && host.save->slot >= 0;
    report.roamers_move = roamers_move_on(battle, false);
    report.enemy = enemy_left(battle);
    if (battle.habits.results_are_numbered) {
        report.gen1_result = gen1_result_of(report.outcome);
    }
    if (won) {
        const Party& party = battle.party(Side::PLAYER);
        // The shorter of the two lengths, so that neither the party nor the levels are read past
        // their end.
        const int compared = std::min(party.size(), static_cast<int>(levels_before.size()));
        for (int index = 0; index < compared; ++index) {
            // With levels 12 and 30 before and 13 and 30 now, only index 0 is listed.
            if (party[index].level > levels_before[index]) {
                report.evolvable.push_back(index);
            }
        }
        report.player_active = party.active_mon().persistent_species();
    }
    if (lost) {
        report.recovery = BattleRecovery{.slot = host.save ? host.save->slot : -1};
    }
    return report;
}

Record ended_event(const BattleReport& report, MapId map) {
    if (!report) {
        return {};
    }
    // Indexed by the value of BattleWish::Kind, so the names have to stay in the order of that
    // enum, and a new kind needs its name here.
    constexpr std::string_view KINDS[] = {"wild", "trainer", "battle_tower", "link_battle"};
    const BattleWish& wish = report.wish;
    return {{"type", "ended"},
            {"outcome", enum_names(report.outcome)[static_cast<int>(report.outcome)]},
            {"battle_kind", KINDS[static_cast<int>(wish.kind)]},
            {"battle_type", wish.battle_type},
            {"trainer_class", wish.trainer_class},
            {"trainer_index", wish.trainer_index},
            {"species", report.enemy.species},
            {"level", report.enemy.level},
            {"hp", report.enemy.hp},
            {"dvs", report.enemy.dvs},
            {"status", report.enemy.status},
            {"map_group", map.group},
            {"map_number", map.number},
            {"tag", wish.mod_tag}};
}

} // namespace tavrel
