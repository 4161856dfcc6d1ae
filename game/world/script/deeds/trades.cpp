/*
 * Runs a trade with a person on the map as a chain of continuations: the question, the choice from
 * the party, the check of the creature, the exchange and the closing words. offer_trade builds a
 * Deal from the stored offer and the mod's species, and each later step gets its own copy, since
 * the run goes on only when the player or the game has answered. A branch ends in close_with, in a
 * failed run, in a refused exchange or with the game handling the trade alone. The texts read
 * shared buffers, so name_both has to run before a text is fetched.
 */
#include "game/world/script/deeds/trades.h"

#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/world/facility_data.h"
#include "game/gen2/layout/creatures/trades.h"
#include "game/gen2/layout/texts/text_runs.h"
#include "game/growth/battle_mon.h"
#include "game/import/text/gen2_text_stream.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

using Run = ScriptRun;

// The number goes to trade_text_name to pick the text and is reported when a text is missing
// (WRONG is 2), so the order has to match the layout's table.
enum Dialogue { INTRO, CANCEL, WRONG, COMPLETE, AFTER };

// What the continuations carry: the request for the game, and the offer with the mod's species
// already in it.
struct Deal {
    // Its party_index is filled in only by exchange, once the chosen creature has passed the
    // check.
    requests::Trade trade;
    NpcTrade offer;
};

/// The texts name both creatures.
void name_both(Run& run, const Deal& deal) {
    const std::string& requested = run.data.creatures().species(deal.offer.requested_species).name;
    run.set_text_ram("mon_or_item_name", requested);
    run.set_text_buffer(Gen2Layout::STRING_BUFFER_2,
                        run.data.creatures().species(deal.offer.offered_species).name,
                        "npc_trade_names");
    // Only a trader who asks for one sex gets a sign after the species; with either sex, buffer 1
    // holds the bare name.
    const std::string_view glyph = deal.offer.gender == Gen2Layout::TRADE_GENDER_MALE     ? "♂"
                                   : deal.offer.gender == Gen2Layout::TRADE_GENDER_FEMALE ? "♀"
                                                                                          : "";
    run.set_text_buffer(Gen2Layout::STRING_BUFFER_1, requested + std::string(glyph),
                        "npc_trade_names");
}

// The trader's dialog set and the moment in the talk pick a text name, and that name decides which
// of two groups the text is read from. An empty result means there is no such text; the callers
// check for it.
std::string line(const Run& run, const Deal& deal, Dialogue dialogue) {
    const std::string_view name =
        Gen2Layout::trade_text_name(run.quenloe, dialogue, deal.offer.dialog);
    const bool newbie = std::ranges::find(Gen2Layout::TRADE_NEWBIE_TEXTS, name) !=
                        std::end(Gen2Layout::TRADE_NEWBIE_TEXTS);
    return run.filled_special_text(newbie ? "npc_trade_newbie" : "npc_trade", name);
}

/// The last thing that the trader says.
void close_with(Run& run, const Deal& deal, Dialogue dialogue) {
    std::string text = line(run, deal, dialogue);
    // An empty text fails the run instead of showing an empty box, and the dialogue number tells
    // which text was wanted.
    if (text.empty()) {
        return run.fail("missing_special_text", {{"trade_dialog", int{dialogue}}});
    }
    run.say(std::move(text), Run::end);
}

// Compares with the offer after the mod's changes, not with the stored one. The sex is worked out
// from the creature's DVs.
bool is_wanted(const Run& run, const NpcTrade& offer, const PartyChoice& choice) {
    return choice.species == offer.requested_species &&
           has_wanted_gender(run.data, offer, choice.species, choice.dvs);
}

/// The cable is put away, the music comes back.
void celebrate(Run& run, const Deal& deal) {
    static constexpr int SILENCE = 0, GOT_IT = 10;
    // Each sound starts in the continuation of the one before: first silence, then the jingle,
    // which is waited for, then the map's music from its start. Started side by side they would
    // cut each other off.
    run.play({.kind = requests::Sound::MUSIC, .address = SILENCE}, [deal](Run& silent) {
        silent.play({.kind = requests::Sound::SOUND,
                     .address = GOT_IT,
                     .wait = true,
                     .pause = Gen2TextStream::PAUSE_FRAMES},
                    [deal](Run& sounded) {
                        sounded.play({.kind = requests::Sound::MAP_MUSIC, .restart = true},
                                     [deal](Run& r) { close_with(r, deal, COMPLETE); });
                    });
    });
}

// Takes the game's answer to the exchange. The script value and the completion are passed on even
// if the trade was refused; the flag and the closing talk follow only when it was accepted.
void finish_exchange(Run& run, const Deal& deal, const RuntimeRequest& request,
                     const RuntimeAnswer& answer) {
    run.value = answer.script_value.value_or(1);
    run.tell_completed(request, answer);
    // An answer that does not say whether it was accepted counts as refused.
    if (!answer.accepted.value_or(false)) {
        return;
    }
    // Staged, not written to the world state. offer_trade asks the staged flags first, so the
    // trader already knows of the trade within the same script.
    run.staged.npc_trades.set(deal.trade.trade_id, true);
    name_both(run, deal);
    if (std::string text = run.special_text("npc_trade", "traded_for"); !run.failed()) {
        run.say(std::move(text), [deal](Run& r) { celebrate(r, deal); });
    }
}

// Deal comes by value because the party index is written into this copy before the request goes
// out.
void exchange(Run& run, Deal deal, const PartyChoice& choice) {
    name_both(run, deal);
    // A negative index means that nothing was chosen, so this has to be tested before the species
    // is compared.
    if (choice.party_index < 0) {
        return close_with(run, deal, CANCEL);
    }
    if (!is_wanted(run, deal.offer, choice)) {
        return close_with(run, deal, WRONG);
    }
    deal.trade.party_index = choice.party_index;
    if (std::string text = run.special_text("npc_trade", "cable"); !run.failed()) {
        run.say(std::move(text), [deal](Run& r) {
            r.ask_game(
                deal.trade, 0,
                [deal](Run& later, const RuntimeRequest& request, const RuntimeAnswer& answer) {
                    finish_exchange(later, deal, request, answer);
                });
        });
    }
}

} // namespace

// Entry point of the script command. It asks the game directly if there is no offer or no opening
// text, lets a trader who is done say his last words, and otherwise asks the question and starts
// the chain.
void offer_trade(Run& run, const ScriptCommand& command) {
    const requests::Trade trade{.trade_id = command.value,
                                .offered_species = run.mod_change.offered_species,
                                .requested_species = run.mod_change.requested_species};
    std::optional<Deal> deal;
    if (auto offer = offer_of(run.data, trade)) {
        deal = Deal{trade, *std::move(offer)};
        name_both(run, *deal);
    }
    std::string question = deal ? line(run, *deal, INTRO) : "";
    if (question.empty()) {
        // Without a text there is nothing to ask, so the game gets the bare request, with no party
        // index chosen here.
        return run.ask_game(trade, 0);
    }
    if (run.staged.npc_trades.get(trade.trade_id, run.state.npc_trade_done(trade.trade_id))) {
        return close_with(run, *deal, AFTER);
    }
    run.ask({.command = "trade", .text = std::move(question), .printed = false},
            [deal = *deal](Run& r, int row) {
                // Row 0 is yes; any other row declines.
                if (row != 0) {
                    return close_with(r, deal, CANCEL);
                }
                r.ask_game(requests::PartySelection{.routine = requests::Selection::NPC_TRADE,
                                                    .trade = deal.trade},
                           0,
                           [deal](Run& chosen, const RuntimeRequest&, const RuntimeAnswer& answer) {
                               exchange(chosen, deal, answer.choice.value_or(PartyChoice{}));
                           });
            });
}

std::optional<NpcTrade> offer_of(const GameData& data, const requests::Trade& trade) {
    const NpcTrade* stored = data.facilities().npc_trade(trade.trade_id);
    if (!stored) {
        return std::nullopt;
    }
    // A copy, so that the mod's species never reach the stored data. A species of 0 or less keeps
    // the stored one.
    NpcTrade offer = *stored;
    if (trade.requested_species > 0) {
        offer.requested_species = trade.requested_species;
    }
    if (trade.offered_species > 0) {
        offer.offered_species = trade.offered_species;
    }
    // A mod may have him want a creature that is never of the sex which he asks for.
    const auto can_be = [&](int dvs) {
        return has_wanted_gender(data, offer, offer.requested_species, dvs);
    };
    // Tries the lowest and the highest DVs. If neither gives the wanted sex, as with a species
    // without sex when a male is asked for, the demand is dropped; otherwise no creature could
    // ever satisfy the trader. This has to follow the change of species above.
    if (!can_be(0) && !can_be(0xFFFF)) {
        offer.gender = Gen2Layout::TRADE_GENDER_EITHER;
    }
    return offer;
}

// EITHER passes before the sex is worked out, so creatures without sex are accepted too. Any other
// value than MALE counts as FEMALE.
bool has_wanted_gender(const GameData& data, const NpcTrade& offer, int species, int dvs) {
    return offer.gender == Gen2Layout::TRADE_GENDER_EITHER ||
           BattleMon::gender_for(data, species, dvs) ==
               (offer.gender == Gen2Layout::TRADE_GENDER_MALE ? Gender::MALE : Gender::FEMALE);
}

} // namespace tavrel
