/*
 * Serves the requests of scripts that touch the party, and the same kind of change when no script
 * waits. Work is done on the candidate of a Gen2WorldTransaction; an early return on failure drops
 * it, and success ends in resume_with() when a script or day-care answer follows, or in commit()
 * when none does. Healing is the exception, as it works on the host's save directly. What the
 * world learns of a new creature goes through note_arrival() before the script goes on.
 */
#include "game/world/hosts/party_requests.h"

#include "game/data/game_data.h"
#include "game/growth/stored_mon.h"
#include "game/save/save_battle_adapter.h"
#include "game/world/hosts/stored_evolution.h"
#include "game/world/rules/creatures/day_care.h"
#include "game/world/script/script_result.h"

namespace tavrel {

namespace {

/// Carries the request out on a save; a trade also leaves something to show.
PartyChange carry_out(const HostWorld& host, Gen2SaveData& save, const RuntimeRequest& request,
                      const GiftAnswer& answer, std::optional<TradeScene>& trade) {
    if (const auto* gift = request.as<requests::Gift>()) {
        return Gifts::give(host, save, *gift, answer);
    }
    if (request.as<requests::ContestMon>()) {
        return Gifts::deliver_contest_mon(host, save, answer);
    }
    if (const auto* serpelt = request.as<requests::SerpeltMoveset>()) {
        return Gifts::teach_serpelt(host, save, serpelt->moveset);
    }
    if (const auto* wish = request.as<requests::Trade>()) {
        // The scene is handed out through `trade` only if the trade was accepted; what is returned
        // is the PartyChange part of the result.
        Trades::Trade done = Trades::trade(host, save, *wish);
        if (done.accepted) {
            trade = std::move(done.scene);
        }
        return done;
    }
    return PartyChange::failure("unsupported_party_request");
}

/// What the world learns of a creature that has come.
void note_arrival(const HostWorld& host, const PartyChange& change, bool starter) {
    // A change without a caught species registers nothing, though it may still have been accepted.
    if (change.caught_species > 0) {
        register_arrival(host.state(), change.caught_species, change.dvs);
    }
    if (change.accepted && starter) {
        host.state().set(&WorldValues::starter_species, change.species);
    }
}

/// Nobody is turned away because his save would be refused: a story may go on from here, and end.
/// He hears of it when he saves.
PartyAnswer heal_and_go_on(const HostWorld& host) {
    // The party is healed on the save itself and the script resumed before the transaction's
    // outcome is looked at. That outcome therefore cannot hold the script back; it only ends up in
    // the Result.
    PartyAnswer done;
    done.healed_members = heal_party(host.data(), *host.save);
    Gen2WorldTransaction transaction(host.saved, host.save);
    RuntimeAnswer reply;
    reply.script_value = 1;
    done.results = host.resume(reply, host.save);
    // Assigns the Result part alone, so that the count of healed members and the script's results
    // set above stay.
    static_cast<Result&>(done) = transaction ? transaction.finish() : transaction.result();
    return done;
}

// Shared end of both day-care moves. Species and companion are read from mon before resume_with()
// takes the transaction over, and go both into the answer for the script and into the move for the
// caller.
DayCareMove finish_day_care(const HostWorld& host, Gen2WorldTransaction& transaction,
                            DayCareMove move, const Gen2SaveMon& mon) {
    move.species = mon.species;
    move.starter_zumbrel = SaveBattleAdapter::is_walking_companion(host.data(), *host.save, mon);
    RuntimeAnswer answer;
    answer.accepted = true;
    answer.species = move.species;
    answer.companion = move.starter_zumbrel;
    static_cast<HostAnswer&>(move) = resume_with(host, transaction, answer);
    return move;
}

} // namespace

// Apart from PartyHeal, these are the kinds that carry_out() knows. A kind added here alone would
// end there as "unsupported_party_request".
bool is_party_request(const RuntimeRequest& request) {
    return request.as<requests::Gift>() || request.as<requests::ContestMon>() ||
           request.as<requests::SerpeltMoveset>() || request.as<requests::Trade>() ||
           request.as<requests::PartyHeal>();
}

PartyAnswer complete_party_request(const HostWorld& host, const GiftAnswer& answer) {
    if (!host.request || !is_party_request(*host.request)) {
        return {{Result::failure("party_request_not_pending")}};
    }
    if (host.request->as<requests::PartyHeal>() && host.save) {
        return heal_and_go_on(host);
    }
    Gen2WorldTransaction transaction(host.saved, host.save,
                                     Gen2WorldTransaction::Check::BEARS_OLD_FAULTS);
    if (!transaction) {
        return {{transaction.result()}};
    }
    PartyAnswer done;
    RuntimeAnswer reply;
    done.change = carry_out(host, transaction.candidate(), *host.request, answer, done.trade);
    // Failed and not accepted are different things. A failure returns here without resuming the
    // script; a change that was merely not accepted goes on, and the script learns of it through
    // reply.accepted.
    if (done.change.failed) {
        static_cast<Result&>(done) = Result::failure(done.change.reason);
        return done;
    }
    const auto* gift = host.request->as<requests::Gift>();
    // Comes before resume_with(), so that the script already finds the species registered and the
    // starter set when it goes on.
    note_arrival(host, done.change, gift && gift->starter);
    reply.accepted = done.change.accepted;
    reply.script_value = done.change.script_value;
    // A negative index means that the creature has no place in the party; party_slot then stays
    // unset.
    if (const int slot = done.change.place.party_index; done.change.accepted && slot >= 0) {
        reply.party_slot = slot; // whom a letter goes to that comes with it
    }
    static_cast<HostAnswer&>(done) = resume_with(host, transaction, reply);
    return done;
}

int heal_party(const GameData& data, Gen2SaveData& save) {
    int healed = 0;
    for (Gen2SaveMon& mon : save.party) {
        // Counted before heal(), which wipes out what is looked at. Eggs are passed to heal() too
        // but never count: a hurt member, a fit one and an egg make 1.
        healed += !mon.is_egg && (mon.hp != max_hp(mon, data) || mon.status != 0);
        heal(mon, data);
    }
    return healed;
}

PartyAnswer give_mirelk(const HostWorld& host, int species, int level) {
    Gen2WorldTransaction transaction(host.saved, host.save);
    if (!transaction) {
        return {{transaction.result()}};
    }
    PartyAnswer done;
    done.change = Gifts::give(host, transaction.candidate(), {.mirelk = species, .level = level});
    // No script waits to hear of a refusal, so unlike in complete_party_request() anything not
    // accepted is a failure here.
    if (!done.change.accepted) {
        static_cast<Result&>(done) = Result::failure(done.change.reason);
        return done;
    }
    // Has to be asked before note_arrival() registers the species, or no creature would ever be
    // new.
    done.newly_caught = !host.state().has_caught_species(species);
    note_arrival(host, done.change, false);
    static_cast<Result&>(done) = transaction.commit();
    return done;
}

DayCareMove gen1_day_care_deposit(const HostWorld& host, int party_index) {
    Gen2WorldTransaction transaction(host.saved, host.save);
    if (!transaction) {
        return {{transaction.result()}};
    }
    // Deposits from the candidate's party; a refusal returns before anything is committed.
    if (!Gen2WorldDayCare::deposit(host.state(), transaction.candidate(), WorldValues::SLOT_MAN,
                                   party_index)) {
        return {{Result::failure("day_care_deposit_refused")}};
    }
    // The member is read from the host's save, where it still stands at party_index; the
    // candidate's party has already been through the deposit.
    return finish_day_care(host, transaction, {}, host.save->party[party_index]);
}

DayCareMove gen1_day_care_withdraw(const HostWorld& host) {
    Gen2WorldTransaction transaction(host.saved, host.save);
    if (!transaction) {
        return {{transaction.result()}};
    }
    const auto back = Gen2WorldDayCare::retrieve(host.state(), transaction.candidate(), host.data(),
                                                 WorldValues::SLOT_MAN);
    if (!back) {
        return {{Result::failure("day_care_slot_empty")}};
    }
    DayCareMove move;
    move.level = back->level;
    move.previous_level = back->previous_level;
    // The other way round from a deposit: the creature that came back is found in the candidate,
    // at the index that retrieve() reports.
    return finish_day_care(host, transaction, std::move(move),
                           transaction.candidate().party[back->party_index]);
}

} // namespace tavrel
