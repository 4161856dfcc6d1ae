/*
 * Fights a battle with the party of a stored save and puts the party back afterwards. open() turns
 * the save into battle parties and builds the battle; the object is both the screen and the host
 * that the screen reports to. keep() then translates the party back and stores it, and the end of
 * the battle is passed on as closed.
 */
#include "game/world/outside/stored_battle.h"

#include "game/battle/rules/battle_mods.h"
#include "game/core/mod_hooks.h"
#include "game/core/services.h"
#include "game/save/save_battle_adapter.h"
#include "game/save/save_store.h"
#include "game/world/hosts/world_battle.h"
#include "game/world/screen/battles/battle_door.h"

namespace tavrel {

Result StoredPartyHost::keep(const BattleEarnings& /*earnings*/) {
    // In play a lost battle leads on, and in a run with one catch per area somebody might be lost.
    const bool costly = save_.run_rules && save_.run_rules->is_brennock();
    // This counts as success although nothing is written: the slot and the save in memory stay as
    // they were before the battle.
    if (costly || battle_->party(Side::PLAYER).is_wiped()) {
        return Result::success();
    }
    auto fought = SaveBattleAdapter::from_battle_party(data_, battle_->party(Side::PLAYER), save_);
    if (!fought) {
        return Result::failure("battle_save_failed", "the party does not fit the save");
    }
    // The slot comes first. Only once it is written does the save in memory take over the party,
    // so after a failure it still holds the old one.
    const Result kept = store_.save(*fought, data_);
    if (kept) {
        save_.party = std::move(fought->party);
    }
    return kept;
}

std::unique_ptr<StoredBattle> StoredBattle::open(const Services& services, const GameData& data,
                                                 Gen2SaveStore& store, Gen2SaveData& save) {
    constexpr int SPECIES = 16, LEVEL = 5, COUNT = 2;
    // A set of rules has to be active by now, as the pointer is followed unchecked.
    const Gen2Rules& rules = *services.rules.active();
    auto party = SaveBattleAdapter::to_battle_party(data, rules, save);
    auto enemy = fallback_party(data, rules, SPECIES, LEVEL, COUNT);
    // A party that does not convert, or has nobody left to fight, ends it here, before a battle is
    // made.
    if (!party || party->is_wiped() || !enemy) {
        return nullptr;
    }
    BattleOrder order{
        .battle = Battle::create(data, services.random,
                                 {.player = std::move(*party),
                                  .enemy = std::move(*enemy),
                                  .rules = rules,
                                  .hooks = services.mods.of<BattleMods>().battle_hooks()}),
        .player_is_girl = save.gender == Gen2SaveData::GENDER_FEMALE};
    if (!order.battle) {
        return nullptr;
    }
    // Has to come before the order is moved into the screen.
    add_player(order, save, data);
    return std::unique_ptr<StoredBattle>(
        new StoredBattle(services, data, store, save, std::move(order)));
}

// The host is the first base, so it is complete when the screen is handed a reference to it. The
// battle belongs to the screen, the second base, so battle_ can be set only in the body; keep()
// relies on it.
StoredBattle::StoredBattle(const Services& services, const GameData& data, Gen2SaveStore& store,
                           Gen2SaveData& save, BattleOrder order)
    : StoredPartyHost(data, store, save),
      Gen2BattleScreen(services, data, std::move(order), static_cast<StoredPartyHost&>(*this)) {
    battle_ = &battle();
}

} // namespace tavrel
