/*
 * Builds the conversations of the day care and of people who trade creatures. Each is a list of
 * texts and questions, and a question carries a callback that builds the next steps from the
 * answer once it arrives. The party, the guest and the trade are changed by requests that are sent
 * out, so texts and payments that depend on success wait in the callback until the request is
 * accepted. The callbacks run after the functions here have returned and therefore hold copies of
 * what they need.
 */
#include <algorithm>
#include <string>

#include "game/core/text.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/screens/text_data.h"
#include "game/data/text/number_text.h"
#include "game/data/world/facility_data.h"
#include "game/gen1/layout/trades.h"
#include "game/import/text/gen2_text_stream.h"
#include "game/import/text/text_filling.h"
#include "game/save/save_data.h"
#include "game/world/gen1/facilities.h"
#include "game/world/gen1/sites.h"
#include "game/world/gen1/sounds.h"
#include "game/world/rules/creatures/day_care.h"
#include "game/world/rules/pack/machines.h"
#include "game/world/state/party_summary.h"
#include "game/world/state/world_state.h"

/// People who take one creature and give back another, or the same one, grown.
namespace tavrel {
namespace {

constexpr int MOVES_IN = 27, MOVES_OUT = 34; ///< what the companion says then

// Nickname and number fill the gaps of the named text. Either may stay empty for texts without
// them.
step::Text says(const Gen1World& gen1, std::string_view name, std::string_view nickname = {},
                std::string_view number = {}) {
    return {with_names(gen1.world, gen1.data().texts().day_care_text(name),
                       {nickname, Filling::digits(number)})};
}

/// Moves somebody in or out. If that could be done, its cry comes between what else follows.
step::Ask move_guest(const requests::DayCareMon& request, Steps before, Steps after) {
    // The steps on both sides are moved into the callback, as the request is answered long after
    // this call.
    return {request, [clip = request.withdraw ? MOVES_OUT : MOVES_IN, before = std::move(before),
                      after = std::move(after)](Gen1World& gen1, const RuntimeAnswer& answer) {
                // A missing answer counts as a refusal. Neither list of steps then runs, so a
                // withdrawal that fails costs nothing.
                if (!answer.accepted.value_or(false)) {
                    return Steps();
                }
                Steps steps = before;
                // The companion speaks with a clip of its own in place of the cry of its species.
                // Without either, the two lists simply follow each other.
                if (answer.companion) {
                    steps.push_back(sounds::companion_clip(gen1, clip));
                } else if (answer.species > 0) {
                    steps.push_back(sounds::cry(answer.species));
                }
                add(steps, after);
                return steps;
            }};
}

Steps take_in(Gen1World& gen1, const RuntimeAnswer& answer) {
    // No choice becomes -1, which ends in the same polite refusal as an index outside the party.
    const int member = answer.choice ? answer.choice->party_index : -1;
    const auto& party = gen1.world.party;
    if (member < 0 || !party || member >= party->count()) {
        return {says(gen1, "all_right_then")};
    }
    // The moves are looked up in the party itself, which is why the index had to be checked first.
    if (Gen2WorldTMHM::knows_hm_move(gen1.data(),
                                     party->members[static_cast<std::size_t>(member)].moves)) {
        return {says(gen1, "knows_hm_move")};
    }
    return {says(gen1, "will_look_after", answer.choice->nickname),
            move_guest({.party_index = member}, {}, {says(gen1, "come_see_me")})};
}

Steps offer(const Gen1World& gen1) {
    // This reply stands unless the party holds at least two, so the last creature cannot be handed
    // over. With one creature, saying yes leads only to this text.
    Steps yes{says(gen1, "only_one_mon")};
    if (gen1.world.party && gen1.world.party->count() > 1) {
        yes = {
            says(gen1, "which_mon"),
            step::Ask{requests::PartySelection{.routine = requests::Selection::DAY_CARE}, take_in}};
    }
    return {step::Choice{says(gen1, "intro").text, std::move(yes), {says(gen1, "come_again")}}};
}

/// The money goes only when the creature has come back.
Steps pay(const Gen1World& gen1, const Gen2WorldDayCare::Visit& guest) {
    // A price equal to the purse is allowed: 500 less 500 leaves 0, and only a negative rest is
    // turned away.
    const int left = gen1.state().money() - guest.price;
    if (left < 0) {
        return {says(gen1, "not_enough_money")};
    }
    // Once the withdrawal is accepted, the order is money, money box, text, cry, closing text. The
    // money step carries the sum that is left, not the price: 3000 less 300 passes 2700.
    return {move_guest({.withdraw = true},
                       {step::Money{left}, step::MoneyBox{}, says(gen1, "heres_your_mon")},
                       {says(gen1, "got_mon_back", guest.nickname)})};
}

Steps give_back(const Gen1World& gen1, const Gen2WorldDayCare::Visit& guest) {
    // The growth is filled into either text, though only a growth above 0 chooses the one about
    // having grown.
    Steps steps{says(gen1, guest.growth > 0 ? "has_grown" : "needs_more_time", guest.nickname,
                     padded_number(guest.growth, 3))};
    // A full party ends the talk before the price is named, so the player is never asked to pay
    // for a creature that he has no room for.
    if (gen1.world.party && gen1.world.party->count() >= Gen2SaveData::MAX_PARTY) {
        steps.push_back(says(gen1, "no_room"));
        return steps;
    }
    steps.push_back(step::MoneyBox{});
    // The steps for yes are worked out now, along with the question, and run only if he agrees.
    steps.push_back(
        step::Choice{says(gen1, "owe_money", guest.nickname, std::to_string(guest.price)).text,
                     pay(gen1, guest),
                     {says(gen1, "all_right_then")}});
    return steps;
}

/// Somebody who wants one species for another.
struct Swap {
    requests::Trade wish; ///< with both species
    int dialog = 0;       ///< the way he talks

    step::Text says(const Gen1World& gen1, const std::string& name) const {
        const CreatureData& creatures = gen1.data().creatures();
        TextContext names;
        // The names are seen from the player's side: he gives the species that is wished for and
        // receives the one on offer.
        names.ram = {
            {Gen1Layout::TRADE_GIVE_NAME, creatures.species(wish.requested_species).name},
            {Gen1Layout::TRADE_RECEIVE_NAME, creatures.species(wish.offered_species).name}};
        return {Gen2TextStream::fill_context(special_text(gen1, "npc_trade", name), names)};
    }
    step::Text answers(const Gen1World& gen1, const char* moment) const {
        // Texts are numbered from 1 and there are three ways to talk. Dialog 1 with "cancel" gives
        // "cancel_2", and a dialog of 7 is held to "cancel_3".
        return says(gen1, format_text("%s_%d", moment, std::clamp(dialog, 0, 2) + 1));
    }

    /// The trade is done once the creature has changed hands.
    Steps trade(const Gen1World& gen1, const RuntimeAnswer& answer) const {
        if (!answer.choice || answer.choice->party_index < 0) {
            return {answers(gen1, "cancel")};
        }
        // The list lets him point at any member, so the species is compared here before anything
        // is sent.
        if (answer.choice->species != wish.requested_species) {
            return {answers(gen1, "wrong")};
        }
        // The wish stays as it is. Only the copy that is sent names the member to give away.
        requests::Trade request = wish;
        request.party_index = answer.choice->party_index;
        // The trade is marked as done before the two closing texts. If the exchange is refused,
        // the callback returns no steps and the trade stays open.
        const Steps done{step::TradeDone{wish.trade_id}, says(gen1, "traded_for"),
                         answers(gen1, "complete")};
        return {says(gen1, "cable"),
                step::Ask{request, [done](Gen1World&, const RuntimeAnswer& traded) {
                              return traded.accepted.value_or(false) ? done : Steps();
                          }}};
    }
};

} // namespace

Steps day_care_steps(Gen1World& gen1) {
    // Whether somebody is being looked after decides the whole talk: a guest is given back or a
    // new one is offered a place, never both in one visit.
    const auto guest = Gen2WorldDayCare::gen1_visit(gen1.state(), gen1.data());
    return guest ? give_back(gen1, *guest) : offer(gen1);
}

Steps trade_steps(Gen1World& gen1, const ScriptNode& node) {
    const int id = node.get(Node::TRADE_ID);
    const NpcTrade* row = gen1.data().facilities().npc_trade(id);
    if (!row) {
        return {};
    }
    const Record placed = site_of(gen1, {CheckKind::TRADE}, node,
                                  {{"trade", id},
                                   {"species", row->offered_species},
                                   {"requested_species", row->requested_species}});
    // Both species are read from the placed record and not from the row. The texts, the check of
    // the chosen creature and the request thus all speak of the same pair.
    const Swap swap{{.trade_id = id,
                     .offered_species = small_int_of(placed, "species"),
                     .requested_species = small_int_of(placed, "requested_species")},
                    row->dialog};
    // A finished trade leaves only small talk, so it cannot be made twice.
    if (gen1.state().npc_trade_done(id)) {
        return {swap.answers(gen1, "after")};
    }
    const requests::PartySelection selection{.routine = requests::Selection::NPC_TRADE,
                                             .trade = swap.wish};
    // The callback copies the swap, since the local one is gone by the time a creature has been
    // chosen.
    return {step::Choice{swap.answers(gen1, "intro").text,
                         {step::Ask{selection,
                                    [swap](Gen1World& gen1, const RuntimeAnswer& answer) {
                                        return swap.trade(gen1, answer);
                                    }}},
                         {swap.answers(gen1, "cancel")}}};
}

} // namespace tavrel
