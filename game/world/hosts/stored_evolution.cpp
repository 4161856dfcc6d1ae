/*
 * Evolves a creature of the save by way of a battle creature: it is converted, evolved there, and
 * the results are copied back. The version for party members does this on the candidate of a
 * transaction and commits only at the end. Trades call the bare version on a save that they
 * already hold.
 */
#include "game/world/hosts/stored_evolution.h"

#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/growth/evolution.h"
#include "game/growth/stored_mon.h"
#include "game/save/save_battle_adapter.h"
#include "game/world/state/creature_records.h"

namespace tavrel {

std::optional<EvolutionDone> apply_evolution(const GameData& data, const Gen2Rules& rules,
                                             Gen2SaveMon& mon, int target, bool uses_up_item) {
    auto battler = SaveBattleAdapter::to_battle_mon(data, rules, mon);
    // Only the battle copy has changed so far, so nullopt leaves mon as it was.
    if (!battler || !Gen2Evolution::evolve(*battler, target)) {
        return std::nullopt;
    }
    // Species and name are read here because mon.species is overwritten below.
    EvolutionDone done{mon.species, target, display_name(mon, data), {}};
    const auto known = battler->persistent_moves();
    for (const int move : data.creatures().moves_learned_at(target, mon.level)) {
        // With moves 1 and 2 known and 2 and 5 taught at this level, only 5 is offered.
        if (std::ranges::find(known, move) == known.end()) {
            done.move_offers.push_back(move);
        }
    }
    const Gen2SaveMon grown = SaveBattleAdapter::from_battle_mon(*battler);
    // This needs the old species too, so it has to stand before the assignment of the new one.
    mon.nickname = Gen2Evolution::nickname_after_evolution(data, mon.nickname, mon.species, target);
    mon.species = target;
    mon.item = uses_up_item ? 0 : mon.item;
    mon.moves = grown.moves;
    mon.pp = grown.pp;
    mon.pp_ups = grown.pp_ups;
    mon.hp = grown.hp;
    mon.stats = grown.stats;
    return done;
}

MemberEvolution evolve_member(const HostWorld& host, int party_index, int target) {
    Gen2WorldTransaction transaction(host.saved, host.save);
    if (!transaction) {
        return {transaction.result()};
    }
    auto& party = transaction.candidate().party;
    if (party_index < 0 || party_index >= static_cast<int>(party.size())) {
        return {Result::failure("invalid_party_index")};
    }
    Gen2SaveMon& mon = party[party_index];
    auto done = apply_evolution(host.data(), host.rules, mon, target);
    if (!done) {
        return {Result::failure("evolution_failed")};
    }
    register_arrival(host.state(), target, mon.dvs);
    return {transaction.commit(), std::move(*done)};
}

void register_arrival(Gen2WorldState& state, int species, int dvs) {
    set_species_caught(state, species);
    update_glyvane_dex(state, glyvane_form(species, dvs));
}

} // namespace tavrel
