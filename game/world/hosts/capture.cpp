/*
 * Settles balls thrown in wild battles and in the contest, and handles the names and party changes
 * that go with them. A wild throw opens a transaction on the save, passes the refusal checks,
 * rolls the outcome, stores a catch in the transaction's candidate, spends the ball and commits. A
 * contest throw works on the world state alone and keeps its catch in contest_mon. The two
 * functions that stash and return the party edit the save they are given and leave storing it to
 * the caller.
 */
#include "game/world/hosts/capture.h"

#include "game/battle/rules/battle.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/growth/experience.h"
#include "game/growth/growth_habits.h"
#include "game/growth/stored_mon.h"
#include "game/save/save_battle_adapter.h"
#include "game/world/hosts/stored_evolution.h"
#include "game/world/overworld/people/gen1_companion.h"
#include "game/world/rules/creatures/creature_habits.h"
#include "game/world/rules/creatures/day_care.h"
#include "game/world/rules/pack/pack_rules.h"
#include "game/world/state/creature_records.h"

namespace tavrel {

namespace {

// Safari balls are counted in a world value of their own, not in the pack; spend_ball has to make
// the same distinction.
int balls_owned(const HostWorld& host, const CatchRules::Throw& thrown) {
    return thrown.battle_type == BattleType::SAFARI ? int{host.state().values().safari_balls}
                                                    : host.state().item_quantity(thrown.ball);
}

// The first failing check names the reason. It runs before the outcome is rolled, so a refused
// throw draws nothing. host.save must not be null here; capture_wild has tested that.
Result refusal_of(const HostWorld& host, const CatchRules::Throw& thrown) {
    const GameData& data = host.data();
    const auto balls = CreatureHabits::of(data).balls;
    const Item& ball = data.items().item(thrown.ball);
    // A full party alone is no obstacle: the throw is refused only if there is no box slot to
    // deposit into either.
    if (host.save->party.size() >= Gen2SaveData::MAX_PARTY && !host.save->deposit_box_slot()) {
        return Result::failure(refusals::STORAGE_FULL);
    }
    if (ball.number == 0) {
        return Result::failure("unknown_ball");
    }
    // Without pockets this test is skipped, and the list of balls below decides alone.
    if (GrowthHabits::of(data).bag_has_pockets && !CatchRules::is_ball(data, thrown.ball)) {
        return Result::failure("item_is_not_a_ball");
    }
    if (std::ranges::find(balls, thrown.ball) == balls.end()) {
        return Result::failure("unsupported_ball_effect");
    }
    if (balls_owned(host, thrown) <= 0) {
        return Result::failure("insufficient_ball_quantity");
    }
    // A ghost dodges in any run.
    if (host.rules.is_brennock() && !thrown.ghost && host.brennock_area_open != host.landmark) {
        return Result::failure("brennock_encounter_spent");
    }
    return {};
}

/// A shape-shifter turns back into itself, whoever it looked like.
Gen2SaveMon caught_record(const HostWorld& host, const BattleMon& wild) {
    const GameData& data = host.data();
    Gen2SaveMon mon = SaveBattleAdapter::from_battle_mon(wild);
    // Species, catch rate, moves and stats were those of the copied creature. The level stays, and
    // the moves are those known at that level.
    if (wild.is_transformed()) {
        mon.species = Gen2WorldDayCare::SPECIES_MORVIP;
        mon.catch_rate = kept_catch_rate(data, mon.species);
        auto moves = data.creatures().moves_at_level(mon.species, mon.level);
        // Brings the list to exactly MAX_MOVES entries so that the loop can index every slot;
        // added entries are 0.
        moves.resize(Gen2SaveMon::MAX_MOVES);
        for (int slot = 0; slot < Gen2SaveMon::MAX_MOVES; ++slot) {
            set_move(mon, data, slot, moves[slot]);
        }
        // Has to follow the change of species, since stats depend on it.
        calc_stats(mon, data);
    }
    return mon;
}

Gen2SaveMon captured_mon(const HostWorld& host, const Gen2SaveData& save, const BattleMon& wild,
                         int ball) {
    Gen2SaveMon mon = caught_record(host, wild);
    // Looked up from the record and not from the battler, so a shape-shifter gets its own name and
    // growth rate.
    const Species& species = host.data().creatures().species(mon.species);
    mon.nickname = species.name;
    mon.original_trainer = save.player_name;
    mon.ot_id = save.player_id;
    // Experience is set to the total for the level, whatever the battler carried.
    mon.exp = Gen2Experience::total_exp_at(species.growth_rate, mon.level, host.rules);
    mon.stat_exp = {};
    mon.happiness = ball == CatchRules::FRIEND_BALL ? CatchRules::FRIEND_BALL_HAPPINESS
                                                    : BattleMon::BASE_HAPPINESS;
    set_caught_data(host.data(), mon, host.caught_here(mon.level));
    return mon;
}

// `left` is the number that remains, not the number to take away: with 5 balls owned, capture_wild
// passes 4.
void spend_ball(const HostWorld& host, const CatchRules::Throw& thrown, int left) {
    if (thrown.battle_type == BattleType::SAFARI) {
        host.state().set(&WorldValues::safari_balls, left);
    } else {
        host.state().apply_changes({.items = {{thrown.ball, left}}});
    }
}

// A party index of 0 or more selects the party, a negative one the box. Indexes out of range give
// null. The pointer leads into the save's own storage, so it must not be kept across changes to
// the party or the boxes.
Gen2SaveMon* captured_row(Gen2SaveData& save, const Gen2SaveData::Place& place) {
    if (place.party_index >= 0) {
        return place.party_index < static_cast<int>(save.party.size())
                   ? &save.party[place.party_index]
                   : nullptr;
    }
    return place.box >= 0 && place.box < Gen2SaveData::BOX_COUNT
               ? save.boxes[place.box].at(place.slot)
               : nullptr;
}

ContestMon contest_mon_from(const BattleMon& wild) {
    const Gen2SaveMon mon = SaveBattleAdapter::from_battle_mon(wild);
    // These values are matched to the fields of ContestMon by position. Many are plain numbers, so
    // a changed order there could mix them up without an error.
    return {wild.species,
            wild.level,
            mon.moves,
            mon.pp,
            wild.status,
            wild.hp,
            wild.max_hp(),
            wild.stats[Stat::ATTACK],
            wild.stats[Stat::DEFENSE],
            wild.stats[Stat::SPEED],
            wild.stats[Stat::SP_ATTACK],
            wild.stats[Stat::SP_DEFENSE],
            wild.dvs,
            wild.item};
}

} // namespace

Capture::Thrown Capture::capture_wild(const HostWorld& host, const BattleMon& wild,
                                      const CatchRules::Throw& thrown, bool tutorial_lands) {
    Thrown answer;
    answer.ball = thrown.ball;
    // A lesson returns before the save is looked at: it needs none, spends no ball and records
    // nothing.
    if (thrown.battle_type == BattleType::TUTORIAL) {
        static_cast<CatchRules::Outcome&>(answer) = {tutorial_lands, 255, 3};
        answer.species = wild.species;
        answer.tutorial = true;
        return answer;
    }
    // Replaces only the Result part of the answer. After a late refusal `caught` or `species` may
    // already be filled in, so callers must look at the result first.
    const auto refused = [&](const Result& refusal) {
        static_cast<Result&>(answer) = refusal;
        return answer;
    };
    if (!host.save) {
        return refused(Result::failure("missing_capture_context"));
    }
    Gen2WorldTransaction transaction(host.saved, *host.save);
    if (!transaction) {
        return refused(transaction.result());
    }
    if (const Result refusal = refusal_of(host, thrown); !refusal) {
        return refused(refusal);
    }

    static_cast<CatchRules::Outcome&>(answer) =
        CatchRules::capture_outcome(wild, thrown, host.random);
    // Must use the same test as caught_record, or the species marked as caught would differ from
    // the one stored.
    answer.species = wild.is_transformed() ? Gen2WorldDayCare::SPECIES_MORVIP : wild.species;
    // refusal_of has made sure of at least one ball, so this does not fall below 0. It is the
    // count to be written, worked out before anything is spent.
    answer.quantity = balls_owned(host, thrown) - 1;
    if (answer.caught) {
        Gen2SaveData& save = transaction.candidate();
        answer.place =
            save.add_party_or_box(captured_mon(host, save, wild, thrown.ball), host.data());
        if (!answer.place) {
            return refused(answer.place);
        }
        if (host.rules.is_brennock()) {
            save.brennock.note_caught(host.landmark);
        }
        // The box number is tested before it serves as an index, since a catch may have joined the
        // party.
        answer.box_full = answer.place.box >= 0 && save.boxes[answer.place.box].is_full();
        // Asked before register_arrival marks the species; afterwards the answer would be true for
        // a first catch too.
        answer.known = host.state().has_caught_species(answer.species);
        register_arrival(host.state(), answer.species, wild.persistent_dvs());
    }
    // Outside the branch above: a ball that misses is spent as well.
    spend_ball(host, thrown, answer.quantity);
    if (const Result& committed = transaction.commit(); !committed) {
        return refused(committed);
    }

    // What follows waits for the commit, so a throw that fails to be saved does not touch it. The
    // box flag is written after a miss too, which clears an earlier one.
    host.state().passing.battle_box_full = answer.box_full;
    if (answer.caught) {
        if (thrown.battle_type == BattleType::THYRWEN) {
            host.state().set(&WorldValues::battle_caught_thyrwen, true);
        }
        if (host.companion) {
            host.companion->set_mood("caught");
        }
    }
    return answer;
}

Capture::ContestThrown Capture::capture_contest(const HostWorld& host, const BattleMon& wild) {
    const WorldValues& values = host.state().values();
    if (values.park_balls == 0) {
        return {Result::failure("no_park_balls")};
    }
    // Spent before the outcome is rolled, so a miss costs a ball as well.
    host.state().set(&WorldValues::park_balls, values.park_balls - 1);
    ContestThrown answer;
    static_cast<CatchRules::Outcome&>(answer) =
        CatchRules::capture_outcome(wild, {.ball = CatchRules::PARK_BALL}, host.random);
    answer.quantity = values.park_balls;
    // Copied before contest_mon may be overwritten below, so that the caller sees the earlier
    // catch and not the new one.
    answer.held = values.contest_mon;
    if (answer.caught) {
        answer.mon = contest_mon_from(wild);
        // Has to be asked before the next line marks the species.
        answer.known = host.state().has_caught_species(wild.species);
        set_species_caught(host.state(), wild.species);
        if (answer.held.species == 0) {
            host.state().set(&WorldValues::contest_mon, answer.mon);
        }
    }
    return answer;
}

Result Capture::name_captured_mon(const HostWorld& host, const Gen2SaveData::Place& place,
                                  const std::string& nickname) {
    if (nickname.empty() || !host.save) {
        return Result::failure("missing_nickname_context");
    }
    Gen2WorldTransaction transaction(host.saved, *host.save);
    if (!transaction) {
        return transaction.result();
    }
    Gen2SaveMon* mon = captured_row(transaction.candidate(), place);
    if (!mon) {
        return Result::failure("captured_row_not_found");
    }
    // An unchanged name counts as success and saves a commit.
    if (mon->nickname == nickname) {
        return {};
    }
    mon->nickname = nickname;
    return transaction.commit();
}

Result Capture::rename_party_mon(const HostWorld& host, int party_index,
                                 const std::string& nickname) {
    // Cut to the permitted length first, so the emptiness test sees the name that will be stored.
    std::string name = first_characters(nickname, Gen2SaveMon::MAX_NICKNAME);
    if (name.empty()) {
        return Result::failure("empty_nickname");
    }
    Gen2WorldTransaction transaction(host.saved, host.save,
                                     Gen2WorldTransaction::Check::BEARS_OLD_FAULTS);
    if (!transaction) {
        return transaction.result();
    }
    auto& party = transaction.candidate().party;
    if (party_index < 0 || party_index >= static_cast<int>(party.size())) {
        return Result::failure("invalid_party_index");
    }
    party[party_index].nickname = std::move(name);
    return transaction.finish();
}

// The first member stays. From a party of three the second and third move to the waiting list, and
// the species of the second is returned.
int Capture::contest_drop_off_mons(Gen2SaveData& save) {
    if (save.party.size() <= 1) {
        return 0;
    }
    const int first = save.party[1].species;
    auto& waiting = save.contest_stashed_party;
    // Appends, so anyone already waiting stays in the list. The copy must be made before the party
    // is cut to one.
    waiting.insert(waiting.end(), save.party.begin() + 1, save.party.end());
    save.party.resize(1);
    return first;
}

int Capture::contest_return_mons(Gen2SaveData& save, const GameData& data) {
    // Empties the stored list first, so that those without room can be put back into it while the
    // loop runs over the old one.
    auto waiting = std::exchange(save.contest_stashed_party, {});
    const auto count = static_cast<int>(waiting.size());
    for (Gen2SaveMon& mon : waiting) {
        if (!save.add_anywhere(mon, data)) {
            save.contest_stashed_party.push_back(std::move(mon)); // all boxes are full
        }
    }
    // With three waiting and one left without room the answer is 2.
    return count - static_cast<int>(save.contest_stashed_party.size());
}

} // namespace tavrel
