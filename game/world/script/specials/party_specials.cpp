/*
 * Answers script questions about the party, hands out gifts and opens hidden walls. A script
 * reaches a routine by its number in the table at the end, and the two talk through run.value: it
 * often carries the question in, and the answer overwrites it. Flags and caught species are
 * written to run.staged rather than to the world state, while the gift lock is changed in the
 * state directly. Screens and gifts that the game has to carry out go through ask_game, after the
 * changes they depend on.
 */
#include <algorithm>

#include "game/core/sound/gen2_sfx.h"
#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/gen2/layout/texts/text_runs.h"
#include "game/import/text/gen2_text_stream.h"
#include "game/world/rules/creatures/krellie.h"
#include "game/world/script/command_table.h"
#include "game/world/script/deeds/belongings.h"
#include "game/world/state/steps.h"
#include "game/world/state/world_state.h"

/// Questions about the party, gifts, and walls that open.
namespace tavrel {

namespace {

using Run = ScriptRun;
using requests::Gift;

/// Answers a question about the party; a script that asks without one fails.
template <typename Question>
void ask_party(Run& run, int special, Question&& question) {
    // Without a party summary run.value keeps what it held. A yes or no answer is stored as 1 or
    // 0.
    if (const PartySummary* party = run.party({{"special", special}})) {
        run.value = question(*party);
    }
}

// Looks in owned_species, which is a separate list from the members that find_party_mon walks
// through.
bool owns(const PartySummary& party, int species) {
    return std::ranges::find(party.owned_species, species) != party.owned_species.end();
}

/// The first creature of the species that is no egg; only that one decides whose it is.
void find_party_mon(Run& run, int special, bool own) {
    // run.value holds the wanted species until the question returns, and only then does the answer
    // replace it, so the lambda may still read it here.
    ask_party(run, special, [&run, own](const PartySummary& party) {
        const auto found = std::ranges::find_if(party.members, [&run](const auto& member) {
            return !member.egg && member.species == run.value;
        });
        // With own set, a first match from another trainer gives 0 even if a later member of the
        // same species is the player's own.
        return found != party.members.end() && (!own || found->own_ot);
    });
}

// A slot equal to the count is allowed and writes an empty name. check_happiness passes it when
// nobody but eggs is there, and check_first_is_egg passes slot 0 for an empty party.
void name_first(Run& run, int special, const PartySummary& party, int slot) {
    run.set_text_buffer(Gen2Layout::STRING_BUFFER_3,
                        slot < party.count() ? party.members[slot].name : "", "first_party_mon",
                        {{"special", special}, {"slot", slot}});
}

void check_happiness(Run& run, int special) {
    ask_party(run, special, [&run, special](const PartySummary& party) {
        // Searches for the first member whose egg field is false. With an egg in slot 0 and a
        // creature in slot 1, slot 1 gives both the name and the happiness.
        const auto first = std::ranges::find(party.members, false, &PartySummary::Member::egg);
        name_first(run, special, party, static_cast<int>(first - party.members.begin()));
        return first == party.members.end() ? 0 : first->happiness;
    });
}

void check_first_is_egg(Run& run, int special) {
    ask_party(run, special, [&run, special](const PartySummary& party) {
        // The name is stored whether or not the member is an egg, so the script can print it after
        // either answer.
        name_first(run, special, party, 0);
        return !party.members.empty() && party.members.front().egg;
    });
}

/// 1, or the first of the three that is missing.
void check_beasts(Run& run, int special) {
    // With 243 and 245 owned the answer is 244. The 1 for a full set cannot be mistaken for a
    // missing species, as the three numbers are far above it.
    ask_party(run, special, [](const PartySummary& party) {
        constexpr int BEASTS[] = {243, 244, 245};
        for (const int beast : BEASTS) {
            if (!owns(party, beast)) {
                return beast;
            }
        }
        return 1;
    });
}

/// The sleeper wakes when the radio plays the flute beside him.
void check_sleeper(Run& run, int) {
    constexpr int FLUTE_CHANNEL = 64;
    constexpr Cell BESIDE[] = {{33, 8}, {34, 10}, {35, 10}, {36, 8}, {36, 9}};
    // Music, a known player cell and a listed cell are all needed. The cell is tested for presence
    // before it is read; without one the answer is 0.
    run.value = run.state.values().map_music == FLUTE_CHANNEL && run.request->player_cell &&
                std::ranges::find(BESIDE, *run.request->player_cell) != std::end(BESIDE);
}

void open_bird_chamber(Run& run, int special) {
    constexpr int BIRD = 250, WALL_OPENED = 806;
    const PartySummary* party = run.party({{"special", special}});
    // Only the front member counts, so the same species further back opens nothing. The empty test
    // has to come before front().
    if (party && !party->members.empty() && party->members.front().species == BIRD) {
        run.staged.event_flags.set(WALL_OPENED, true);
    }
}

void open_water_chamber(Run& run, int special) {
    constexpr int WATER_STONE = 24, WALL_OPENED = 808;
    // An open wall ends the routine before the party is asked for, so a later visit needs no party
    // summary.
    if (run.event_flag(WALL_OPENED)) {
        return;
    }
    const PartySummary* party = run.party({{"special", special}});
    // One stone in the pack is enough; otherwise one held by a member will do. The stone is only
    // looked for and stays where it is.
    if (party && (run.item_quantity(WATER_STONE) > 0 ||
                  std::ranges::find(party->members, WATER_STONE,
                                    &PartySummary::Member::held_item) != party->members.end())) {
        run.staged.event_flags.set(WALL_OPENED, true);
    }
}

void receive_mystery_gift(Run& run, int) {
    // Once the gift has been taken in this script the item reads as 0, so a second call ends with
    // 0 instead of giving it twice.
    const int item = run.takes_mystery_gift ? 0 : int{run.state.mystery_gift.item};
    if (item == 0) {
        run.value = 0;
        return;
    }
    // The taken mark is set only after the item has gone in. If change_item refuses, the gift can
    // still be asked for and no text is shown.
    if (!change_item(run, item, 1)) {
        return;
    }
    run.takes_mystery_gift = true;
    const std::string& name = run.data.items().item(item).name;
    run.set_text_buffer(Gen2Layout::STRING_BUFFER_4, name, "item_name", {{"item", item}});
    run.say("<PLAYER> received\n" + name + "!" + Gen2TextStream::sound_token(Gen2Sfx::SFX_ITEM));
}

/// A prize of the game corner shows its page, if the player has never caught one.
void register_prize(Run& run, int special) {
    // The species comes in through run.value, and zero or less fails the script before anything is
    // staged.
    const int species = run.value;
    if (species <= 0) {
        return run.fail("invalid_prize_species", {{"special", special}});
    }
    // A species already caught in the world state skips both the mark and the page.
    if (!run.state.has_caught_species(species)) {
        run.staged.caught_species.set(species, true);
        if (run.keep_changes()) { // the page has to know it
            run.ask_game(requests::VelldexEntry{species}, special);
        }
    }
}

void give_odd_egg(Run& run, int special) {
    constexpr int EGG_TICKET = 81;
    if (run.item_quantity(EGG_TICKET) > 0) {
        // run.value is put back after the ticket is removed, so the script finds the value it had
        // before, whatever change_item leaves there.
        const int value = run.value;
        change_item(run, EGG_TICKET, -1);
        run.value = value;
    }
    // The egg is asked for with or without a ticket; the ticket is merely used up first if there
    // is one.
    run.ask_game(Gift{.kind = Gift::Kind::ODD_EGG, .party_only = true}, special);
}

// Species, level, item and trainer number come from the Krellie constants. return_krellie later
// tests species and trainer number through Krellie::is_she, so a change here must agree with that
// test.
void lend_krellie(Run& run, int special) {
    run.ask_game(Gift{.kind = Gift::Kind::KRELLOP,
                      .mirelk = Krellie::SPECIES,
                      .level = Krellie::LEVEL,
                      .item = Krellie::ITEM,
                      .party_only = true,
                      .named = true,
                      .nickname = run.data.words().lent_creature,
                      .original_trainer = run.data.words().lender,
                      .ot_id = Krellie::OT_ID},
                 special);
}

// Ties each number to its routine. The routine is handed the number as well, which goes into
// requests and failure reports.
constexpr SpecialRow PARTY_SPECIALS[] = {
    {17,
     [](Run& run, int) {
         const int item = run.takes_mystery_gift ? 0 : int{run.state.mystery_gift.item};
         // Item 10 is reported as 11, while 0 means that there is no gift or that it was already
         // taken in this script.
         run.value = item == 0 ? 0 : (item + 1) & 0xFF;
     }},
    {18, receive_mystery_gift},
    {19, [](Run& run, int) { run.state.mystery_gift.unlock(); }},
    {57, register_prize},
    {66, [](Run& run, int special) { find_party_mon(run, special, false); }},
    {67, [](Run& run, int special) { find_party_mon(run, special, true); }},
    {75, lend_krellie},
    {78,
     [](Run& run, int special) {
         ask_party(run, special, [](const PartySummary& party) { return party.vellrus; });
     }},
    {89, check_happiness},
    {90, check_first_is_egg},
    {96, check_sleeper},
    {102, [](Run& run, int) { run.value = 2; }}, // a handheld with colours
    {103, [](Run& run, int) { run.value = run.state.mystery_gift.trainer_house_flag; }},
    {125, give_odd_egg},
    {132, open_water_chamber},
    {141, open_bird_chamber},
    {144, [](Run& run, int) { run.value = run.state.values().battle_caught_thyrwen; }},
    {148,
     [](Run& run, int special) {
         // Only values up to 1 reach the game; a higher one passes without a request.
         if (run.value <= 1) {
             run.ask_game(requests::SerpeltMoveset{run.value}, special);
         }
     }},
    {149,
     [](Run& run, int) { run.staged.jarrik_break_timer = jarrik_break_countdown(run.random()); }},
    {150, check_beasts},
    {151,
     [](Run& run, int special) {
         // Here too the species is read from run.value before the answer overwrites it.
         ask_party(run, special,
                   [&run](const PartySummary& party) { return owns(party, run.value); });
     }},
};

} // namespace

std::span<const SpecialRow> script_table::party_specials() {
    return PARTY_SPECIALS;
}

} // namespace tavrel
