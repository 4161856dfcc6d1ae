/*
 * Carries out trades with people on maps and over the link cable, and counts link battles. Both
 * kinds of trade describe the two creatures for the scene before anything evolves, then erase the
 * member that leaves and append the newcomer, which evolve_arrival() looks for in the last slot. A
 * trade on a map works on the save that it is handed and does not commit it, while a link trade
 * and a link battle each open a transaction of their own.
 */
#include "game/world/hosts/trades.h"

#include "game/core/random.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/world/facility_data.h"
#include "game/gen2/layout/creatures/creatures.h"
#include "game/gen2/layout/creatures/trades.h"
#include "game/growth/experience.h"
#include "game/growth/stats.h"
#include "game/growth/stored_mon.h"
#include "game/save/save_battle_adapter.h"
#include "game/world/hosts/stored_evolution.h"
#include "game/world/overworld/people/companion.h"
#include "game/world/rules/creatures/creature_habits.h"
#include "game/world/script/deeds/trades.h"
#include "game/world/state/creature_records.h"
#include "game/world/state/link_session.h"

namespace tavrel {

namespace {

/// Who has no record of the catch has no place in it either.
TradedMon::Catcher catcher_of(const Gen2SaveMon& mon) {
    constexpr int NO_PLACE = 127;
    using Catcher = TradedMon::Catcher;
    // This comes first, so a nonzero gender gives GIRL even if the place is unknown.
    if (mon.caught_gender != 0) {
        return Catcher::GIRL;
    }
    // A gender of 0 stands for a boy or for no record at all, and the place tells them apart: 0
    // and 127 give UNKNOWN, 5 gives BOY.
    return mon.caught_location == 0 || mon.caught_location == NO_PLACE ? Catcher::UNKNOWN
                                                                       : Catcher::BOY;
}

} // namespace

// Letter and shininess are worked out from the dvs. The letter is filled in whatever the species
// is, so it has a meaning only for the one that has letters.
TradedMon traded(const GameData& data, const Gen2SaveMon& mon, const std::string& sender) {
    return {.species = mon.is_egg ? Gen2Layout::EGG_SPECIES : mon.species,
            .species_name = species_name(mon, data),
            .sender_name = sender,
            .ot_name = mon.original_trainer,
            .ot_id = mon.ot_id,
            .letter = glyvane_form(mon.species, mon.dvs),
            .shiny = Gen2Stats::is_shiny(mon.dvs),
            .catcher = catcher_of(mon)};
}

namespace {

// Picks a member when the request names no valid slot. A member that was named is tested in
// trade() itself, where a wrong species and a wrong gender give different reasons.
bool fits(const GameData& data, const NpcTrade& offer, const Gen2SaveMon& mon) {
    return !mon.is_egg && mon.species == offer.requested_species &&
           has_wanted_gender(data, offer, mon.species, mon.dvs);
}

/// The last member, which has just arrived, evolves if being traded does that to it.
void evolve_arrival(const HostWorld& host, Gen2SaveData& save, bool time_capsule,
                    TradeScene& scene) {
    // Both callers have just appended the arrival, so the party is not empty here.
    const int index = static_cast<int>(save.party.size()) - 1;
    Gen2SaveMon& mon = save.party[index];
    const auto battler = SaveBattleAdapter::to_battle_mon(host.data(), host.rules, mon);
    if (!battler) {
        return;
    }
    const auto evolution = Gen2Evolution::trade_evolution(*battler, time_capsule);
    // The plan is made from the creature as it arrived, before apply_evolution() changes it.
    // Without a matching row there is no plan, and the arrival stays as it is.
    auto plan =
        evolution.row ? Gen2Evolution::plan(*battler, index, evolution.row, false) : std::nullopt;
    if (!plan) {
        return;
    }
    // A consumed_item of 0 means that the evolution needs no item, and then the creature keeps the
    // one it holds.
    if (auto done = apply_evolution(host.data(), host.rules, mon, plan->new_species,
                                    evolution.consumed_item != 0)) {
        // The scene gets the plan only after the stored creature has changed, so it cannot show an
        // evolution that failed.
        scene.evolution = std::move(plan);
        scene.move_offers = std::move(done->move_offers);
    }
}

} // namespace

Trades::Trade Trades::trade(const HostWorld& host, Gen2SaveData& save,
                            const requests::Trade& request) {
    const GameData& data = host.data();
    const auto offer = offer_of(data, request);
    if (!offer) {
        return {PartyChange::failure("unknown_trade")};
    }
    int index = request.party_index;
    // An index outside the party, such as -1, asks for the first member that fits. If none does,
    // that is a refusal, unlike the failures of the other early returns.
    if (index < 0 || index >= static_cast<int>(save.party.size())) {
        const auto first = std::ranges::find_if(
            save.party, [&](const Gen2SaveMon& mon) { return fits(data, *offer, mon); });
        if (first == save.party.end()) {
            return {PartyChange::refusal("requested_mirelk_missing", 0)};
        }
        index = static_cast<int>(first - save.party.begin());
    }
    const Gen2SaveMon given = save.party[index];
    if (given.species != offer->requested_species) {
        return {PartyChange::failure("trade_candidate_mismatch")};
    }
    if (!has_wanted_gender(data, *offer, given.species, given.dvs)) {
        return {PartyChange::failure("trade_candidate_gender_mismatch")};
    }
    // The newcomer takes the level of the member that leaves. A negative dvs in the offer means
    // that no fixed values are passed on.
    auto mon = Gifts::new_mon(host, save, offer->offered_species, given.level, offer->item,
                              offer->dvs < 0 ? std::nullopt : std::optional(offer->dvs));
    if (!mon) {
        return {PartyChange::failure("could_not_create_trade_mirelk")};
    }
    mon->nickname = offer->nickname;
    mon->original_trainer = offer->ot_name;
    // Only a negative id is replaced by a random one from 0 to 65535; an id of 0 in the offer is
    // kept.
    mon->ot_id = offer->ot_id >= 0 ? offer->ot_id : host.random.between(0, 0xFFFF);
    // This has to happen before traded() describes the newcomer, because the catcher in the scene
    // is read from the caught data.
    set_caught_data(data, *mon,
                    CaughtData::gift(offer->dialog >= Gen2Layout::TRADE_DIALOGSET_GIRL));

    Trade done{{.accepted = true, .script_value = 1}};
    // Species and dvs are noted before mon is moved into the party and may evolve. So
    // caught_species is what arrived, and done.species below is what it has become.
    done.caught_species = mon->species;
    done.dvs = mon->dvs;
    done.scene.given = traded(data, given, save.player_name);
    done.scene.received = traded(data, *mon, offer->ot_name);
    done.scene.partner = offer->ot_name;
    done.scene.given_slot = index;
    // Erasing moves the later members up: whoever gives slot 1 of six finds the newcomer in slot
    // 5. Thus given_slot counts in the old order and received_slot in the new one. Appending first
    // would make a full party too long for a moment.
    save.party.erase(save.party.begin() + index);
    save.party.push_back(std::move(*mon));
    done.scene.received_slot = static_cast<int>(save.party.size()) - 1;
    if (CreatureHabits::of(data).evolves_for_people(data, offer->offered_species)) {
        evolve_arrival(host, save, false, done.scene);
    }
    const Gen2SaveMon& arrived = save.party.back();
    done.species = arrived.species;
    done.level = arrived.level;
    done.nickname = arrived.nickname;
    return done;
}

Trades::LinkTrade Trades::commit_link_trade(const HostWorld& host, int party_index,
                                            const Gen2SaveMon& incoming, const std::string& partner,
                                            int link_mode) {
    Gen2WorldTransaction transaction(host.saved, host.save);
    if (!transaction) {
        return {transaction.result()};
    }
    Gen2SaveData& save = transaction.candidate();
    const GameData& data = host.data();
    if (party_index < 0 || party_index >= static_cast<int>(save.party.size())) {
        return {Result::failure("invalid_trade_slot")};
    }
    if (incoming.species <= 0) {
        return {Result::failure("invalid_trade_partner_mon")};
    }
    if (incoming.level > Gen2Experience::MAX_LEVEL) {
        return {Result::failure("abnormal_trade_partner_mon")};
    }
    const CreatureHabits& habits = CreatureHabits::of(data);
    // Judges the party as it would be after the trade: if the others have all fainted, a newcomer
    // without hp would leave nobody to fight. Under habits that let the last fighter go, this test
    // is skipped.
    if (!habits.last_fighter_can_leave && incoming.hp <= 0 &&
        save.others_all_fainted(party_index)) {
        return {Result::failure("trade_would_leave_no_battler")};
    }

    LinkTrade trade;
    // A copy, because the companion is still told about this member after it has been erased.
    const Gen2SaveMon given = save.party[party_index];
    trade.given_species = given.species;
    trade.scene.given = traded(data, given, save.player_name);
    trade.scene.received = traded(data, incoming, partner);
    trade.scene.partner = partner;
    trade.scene.link_mode = link_mode;
    trade.scene.given_slot = party_index;
    save.party.erase(save.party.begin() + party_index);
    save.party.push_back(incoming);
    if (host.rules.is_brennock() && !incoming.is_egg) {
        // Raises 0 to 1 and leaves 35 at 35. The test for a remaining fighter above still goes by
        // the hp that the partner sent.
        save.party.back().hp = std::max(incoming.hp, 1); // it was not this run that it fell in
    }
    trade.scene.received_slot = static_cast<int>(save.party.size()) - 1;
    // An egg does not evolve, keeps the happiness that it was sent with, and does not count as
    // caught.
    if (!incoming.is_egg) {
        evolve_arrival(host, save, link_mode == Gen2LinkSession::LINK_TIMECAPSULE, trade.scene);
        Gen2SaveMon& arrived = save.party.back();
        if (habits.grow_fond) {
            arrived.happiness = BattleMon::BASE_HAPPINESS;
        }
        set_species_caught(host.state(), incoming.species);
        const int form = glyvane_form(arrived.species, arrived.dvs);
        update_glyvane_dex(host.state(), form);
        note_first_glyvane_seen(host.state(), form);
    }
    // Read from the party and not from incoming, since the arrival may have evolved.
    trade.received_species = save.party.back().species;
    // Only the Result part is replaced, so the species and the scene filled in above stay. From
    // here on, trade tests true only if the commit succeeded.
    static_cast<Result&>(trade) = transaction.commit();
    if (trade && host.companion) {
        host.companion->modify_happiness(
            JOY_TRADED, SaveBattleAdapter::is_walking_companion(host.data(), *host.save, given));
    }
    return trade;
}

Result Trades::record_link_battle(const HostWorld& host, const std::string& partner, int partner_id,
                                  BattleOutcome outcome) {
    Gen2WorldTransaction transaction(host.saved, host.save);
    // If the transaction cannot begin, nothing is counted and result() tells why. An outcome other
    // than WON or LOST is counted as a draw.
    if (transaction) {
        transaction.candidate().link_record.add_battle(
            partner, partner_id,
            outcome == BattleOutcome::WON    ? &LinkScore::wins
            : outcome == BattleOutcome::LOST ? &LinkScore::losses
                                             : &LinkScore::draws);
        transaction.commit();
    }
    return transaction.result();
}

} // namespace tavrel
