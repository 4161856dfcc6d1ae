/*
 * Lets the player pick a party member and hands the pick to a routine that measures, grooms,
 * photographs or returns it. The table calls choose, or a visit routine that first shows a text
 * and then calls it; choose asks the game and, on the answer, runs either the given handler or the
 * refusal. Handlers run after the script call has returned, so what they need later is captured by
 * value. The result for the script is left in run.value, with a refusal value that each caller
 * picks.
 */
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/gen2/layout/texts/text_runs.h"
#include "game/world/rules/creatures/grooming.h"
#include "game/world/rules/creatures/krellie.h"
#include "game/world/rules/encounters/fish_record.h"
#include "game/world/script/command_table.h"
#include "game/world/script/deeds/phone_creatures.h"
#include "game/world/script/deeds/seer.h"
#include "game/world/state/world_state.h"

/// Routines for which the player chooses a member of the party.
namespace tavrel {

namespace {

using Run = ScriptRun;
using requests::Selection;

using Chosen = void (*)(Run& run, int special, const PartyChoice& choice);

/// Opens the party. Who chooses nobody gives the script the refusal value.
void choose(Run& run, int special, Selection routine, int refusal, Chosen chosen,
            std::string_view refusal_run = {}, std::string_view refusal_text = {}) {
    // The lambda copies the two string views, not their characters. The texts passed in must
    // outlive the question, as string literals do.
    run.ask_game(requests::PartySelection{.routine = routine}, special,
                 [=](Run& r, const RuntimeRequest& request, const RuntimeAnswer& answer) {
                     r.tell_completed(request, answer);
                     // An answer without a choice is replaced by a default PartyChoice, and the
                     // sign of party_index then decides. Zero is a valid pick, the first member.
                     const PartyChoice choice = answer.choice.value_or(PartyChoice{});
                     if (choice.party_index >= 0) {
                         // Set before the handler runs, so the handler and later script commands
                         // can use the species.
                         r.party_species = choice.species;
                         return chosen(r, special, choice);
                     }
                     r.value = refusal;
                     // Without a refusal run the player sees nothing and only the value tells the
                     // script.
                     if (!refusal_run.empty()) {
                         r.say_special(refusal_run, refusal_text, special);
                     }
                 });
}

void name_chosen(Run& run, int special, int slot, std::string name) {
    run.set_text_buffer(Gen2Layout::STRING_BUFFER_3, std::move(name), "chosen_party_mon",
                        {{"special", special}, {"slot", slot}});
}

// Haircuts.

struct GroomerRow {
    int special;
    Selection routine;
    Groomer groomer;
};
constexpr GroomerRow GROOMERS[] = {
    {97, Selection::OLDER_HAIRCUT, Groomer::OLDER_BROTHER},
    {98, Selection::YOUNGER_HAIRCUT, Groomer::YOUNGER_BROTHER},
    {99, Selection::GROOMING, Groomer::LADY},
};

const GroomerRow& groomer_row(int special) {
    // The result is used without a test for the end, so special must be one of the numbers in
    // GROOMERS. A new groomer needs a row here and one in SELECTION_SPECIALS.
    return *std::ranges::find(GROOMERS, special, &GroomerRow::special);
}

void groom(Run& run, int special, const PartyChoice& choice) {
    // An egg answers 1 and ends here: no name is stored, no random byte is drawn and no happiness
    // changes.
    if (choice.species == PartySummary::SPECIES_EGG) {
        run.value = 1;
        return;
    }
    name_chosen(run, special, choice.party_index, choice.nickname);
    // One random byte and the groomer decide both the script's value and the kind of happiness
    // change, so the two belong to the same outcome.
    const GroomOutcome outcome =
        groom_outcome(groomer_row(special).groomer, run.random().byte(), run.quenloe);
    run.value = outcome.script_value;
    run.emit(events::PartyHappinessChanged{choice.party_index, outcome.happiness_kind});
}

void ask_for_haircut(Run& run, int special) {
    choose(run, special, groomer_row(special).routine, 0, groom);
}

// The others.

void show_to_grandfather(Run& run, int special, const PartyChoice& choice) {
    // The species itself is the answer. The 0 passed to choose for a refusal stays apart from it
    // as long as species numbers start above 0.
    run.value = choice.species;
    name_chosen(run, special, choice.party_index, choice.species_name);
}

void measure_fish(Run& run, int special, const PartyChoice& choice) {
    // The order gives the values 0 to 3 that the script tests. REFUSED is not assigned here; it
    // matches the 1 that row 25 passes to choose.
    enum { NOT_THE_FISH, REFUSED, TOO_SHORT, BEAT_RECORD };
    if (choice.species != SPECIES_FLUNDREL) {
        run.value = NOT_THE_FISH;
        return;
    }
    // The length is worked out from the fish's own dvs and trainer number, so measuring the same
    // fish again gives the same result.
    const FlundrelLength length = flundrel_length(choice.dvs, choice.ot_id);
    run.set_text_buffer(Gen2Layout::STRING_BUFFER_1, length.text(), "flundrel_length");
    run.value = TOO_SHORT;
    // TOO_SHORT stands unless the saved record is beaten. The new record is staged with its
    // trainer's name, and the measuring text follows in both cases.
    if (length.beats(run.state.values().best_flundrel)) {
        run.value = BEAT_RECORD;
        run.staged.best_flundrel =
            BestFlundrel{Byte{length.feet}, Byte{length.inches}, choice.original_trainer};
    }
    run.say_special("flundrel", "measure", special);
}

void tell_fish_record(Run& run, int special) {
    const BestFlundrel& best = run.state.values().best_flundrel;
    // The length goes into the same buffer that measure_fish uses, and both it and the holder's
    // name are in place before the text is said.
    run.set_text_buffer(Gen2Layout::STRING_BUFFER_1, FlundrelLength{best.feet, best.inches}.text(),
                        "flundrel_length");
    run.set_text_ram("flundrel_record_holder", best.ot);
    run.say_special("flundrel", "record", special);
}

void return_krellie(Run& run, int, const PartyChoice& choice) {
    // Values 0 to 4 in this order. REFUSED is the 1 that row 76 hands to choose.
    enum { WRONG_MON, REFUSED, RETURNED, HAPPY, FAINTED };
    constexpr int HAPPY_WITH_PLAYER = 150;
    // The order of the tests decides the answer. A fainted creature with happiness 200 gives
    // FAINTED, not HAPPY; a healthy one with 150 is HAPPY and stays, while 149 goes on to the last
    // test.
    if (!Krellie::is_she(choice.species, choice.ot_id)) {
        run.value = WRONG_MON;
    } else if (choice.fainted) {
        run.value = FAINTED;
    } else if (choice.happiness >= HAPPY_WITH_PLAYER) {
        run.value = HAPPY;
    } else if (!choice.others_can_fight()) {
        run.value = FAINTED; // everybody else has
    } else {
        // Only this branch removes the member, after it is known that another one can still fight.
        run.value = RETURNED;
        run.emit(events::PartyMemberRemoved{choice.party_index, Selection::RETURN_KRELLIE});
    }
}

/// The creature stands still, the picture is printed, and it was nothing after all.
void take_photo(Run& run, int special, const PartyChoice& choice) {
    if (choice.species == PartySummary::SPECIES_EGG) {
        return run.say_special("photo_studio", "egg", special);
    }
    // Three steps follow each other by callbacks: the text, the print, the closing text. The slot
    // is copied out of choice, since the reference may not last until the text is read.
    run.say_special(
        "photo_studio", "hold_still", special, [special, slot = choice.party_index](Run& posed) {
            posed.ask_game(requests::PartyPrint{slot}, special,
                           [special](Run& r, const RuntimeRequest&, const RuntimeAnswer&) {
                               r.say_special("photo_studio", "no_photo", special);
                           });
        });
}

void visit_photo_studio(Run& run, int special) {
    run.say_special("photo_studio", "which_mon", special, [special](Run& r) {
        // The party opens only once the question has been read. A refusal ends with the same text
        // as a finished photo.
        choose(r, special, Selection::PHOTO_STUDIO, 0, take_photo, "photo_studio", "no_photo");
    });
}

void visit_seer(Run& run, int special) {
    std::string greeting = run.special_text("vell_seer", "see_all", special);
    // A missing greeting has already failed the script, so nothing is shown and no party opens.
    if (run.failed()) {
        return;
    }
    run.show({.text = std::move(greeting), .joy_wait = true}, [special](Run& r) {
        choose(r, special, Selection::VELL_SEER, 0, see_past, "vell_seer", "do_nothing");
    });
}

// Numbers 97 to 99 share one routine, which finds its groomer by the number it is given. The
// refusal value in each row has to match what the script for that number expects.
constexpr SpecialRow SELECTION_SPECIALS[] = {
    {25, [](Run& run,
            int special) { choose(run, special, Selection::FLUNDREL_LENGTH, 1, measure_fish); }},
    {26, tell_fish_record},
    {76, [](Run& run,
            int special) { choose(run, special, Selection::RETURN_KRELLIE, 1, return_krellie); }},
    {77,
     [](Run& run, int special) {
         choose(run, special, Selection::TOBRIXS_GRANDFATHER, 0, show_to_grandfather);
     }},
    {91, name_rare_mirelk},
    {92, name_wild_mirelk},
    {93, name_own_mirelk},
    {97, ask_for_haircut},
    {98, ask_for_haircut},
    {99, ask_for_haircut},
    {104, visit_photo_studio},
    {145, visit_seer},
};

} // namespace

std::span<const SpecialRow> script_table::selection_specials() {
    return SELECTION_SPECIALS;
}

} // namespace tavrel
