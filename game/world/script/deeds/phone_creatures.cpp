/*
 * Chooses a creature for a phone call to mention and writes its name to a text buffer. The
 * caller's contact leads either to the grass of a route or to a trainer's party, chance picks a
 * species from there, and tell publishes it as buffer text and event. Species 0 means that nothing
 * was found. The rare creature is also spoken of here and sets the script value, which the other
 * two leave alone.
 */
#include "game/world/script/deeds/phone_creatures.h"

#include <algorithm>
#include <array>

#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/trainer_data.h"
#include "game/data/game_data.h"
#include "game/data/world/encounter_data.h"
#include "game/data/world/facility_data.h"
#include "game/gen2/layout/texts/text_runs.h"
#include "game/import/text/gen2_text_stream.h"
#include "game/world/script/runtime_variables.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

using Run = ScriptRun;

constexpr int SLOTS = 7, COMMON_SLOTS = 4; ///< the rest are rare

/// Null if nobody real calls.
const PhoneContact* caller(const Run& run) {
    // The caller's number is preferred and the contact's stands in when it is negative. Without a
    // call the lookup gets UNSET.
    const int contact = !run.phone                  ? Run::UNSET
                        : run.phone->caller_id >= 0 ? run.phone->caller_id
                                                    : run.phone->contact_id;
    return run.data.facilities().phone_contact(contact);
}

/// The species in the grass of the caller's route at a time of day; none if there is no such grass.
std::vector<int> species_in_grass(const Run& run, int time_of_day) {
    const PhoneContact* contact = caller(run);
    std::vector<int> species;
    if (contact) {
        for (const WildMon& mon : run.data.encounters()
                                      .wild_table(WildMethod::GRASS, contact->map)
                                      .slots_at(time_of_day)) {
            species.push_back(mon.species);
        }
    }
    // A list with fewer than seven entries is returned as empty, so whoever gets a filled one may
    // index slots 0 to 6 without a further check.
    return static_cast<int>(species.size()) >= SLOTS ? species : std::vector<int>();
}

void tell(Run& run, int special, std::string_view kind, int species) {
    std::string name = species > 0 ? run.data.creatures().species(species).name : "";
    run.set_text_buffer(Gen2Layout::STRING_BUFFER_4, name, std::string(kind),
                        {{"species", species}});
    run.emit(events::PhoneSpecial{special, std::string(kind), species, std::move(name), run.value});
}

/// One of the three rarest; 0 if chance never allows it.
int rare_species(Run& run, const std::vector<int>& now) {
    constexpr int TRIES = 128;
    for (int i = 0; i < TRIES; ++i) {
        // A 0 is drawn again, and 1 to 3 lead to indices 4 to 6: a draw of 2 gives now[5]. The
        // limit on tries keeps a random source that gives only zeros from holding the loop
        // forever.
        if (const int slot = run.random().between(0, 3); slot != 0) {
            return now[COMMON_SLOTS - 1 + slot];
        }
    }
    return 0;
}

} // namespace

void name_rare_mirelk(Run& run, int special) {
    constexpr int MORNING = 0;
    const std::vector<int> morning = species_in_grass(run, MORNING),
                           now = species_in_grass(run, script_time_of_day(run));
    const int species = morning.empty() || now.empty() ? 0 : rare_species(run, now);
    const auto common_end = morning.begin() + std::min<std::size_t>(COMMON_SLOTS, morning.size());
    // The rare species of the present hour must not be among the first four of the morning, must
    // have a number and must be unseen. There is one draw only: if it fails a condition, nothing
    // is told, even if another rare slot would have fitted.
    const bool told =
        species > 0 && std::find(morning.begin(), common_end, species) == common_end &&
        run.data.creatures().species(species).number != 0 && !run.state.has_seen_species(species);
    // The value is inverted: 0 when a creature is told, 1 when not. It is set before tell, which
    // copies it into the event.
    run.value = !told;
    if (told) {
        tell(run, special, "random_unseen_wild_mon", species);
        run.say("I've just seen\nsomething rare:" + std::string(Gen2TextStream::SCROLL_BREAK) +
                "a wild " + run.data.creatures().species(species).name + "!");
    } else {
        // Unlike tell with species 0, this leaves the text buffer as it was.
        run.emit(events::PhoneSpecial{special, "random_unseen_wild_mon", 0, {}, run.value});
    }
}

void name_wild_mirelk(Run& run, int special) {
    const std::vector<int> now = species_in_grass(run, script_time_of_day(run));
    // Only the four common slots are drawn from, and a species that fills two of them is twice as
    // likely.
    tell(run, special, "random_phone_wild_mon",
         now.empty() ? 0 : now[run.random().between(0, COMMON_SLOTS - 1)]);
}

void name_own_mirelk(Run& run, int special) {
    const PhoneContact* contact = caller(run);
    // Contacts count trainers from 1, the lookup from 0.
    const TrainerParty* party = contact ? run.data.trainers().trainer_party(
                                              contact->trainer_class, contact->trainer_number - 1)
                                        : nullptr;
    std::vector<int> own;
    if (party) {
        // Species without a number are left out. Doubles stay in the list and raise their chance.
        for (const TrainerMon& mon : party->party) {
            if (run.data.creatures().species(mon.species).number != 0) {
                own.push_back(mon.species);
            }
        }
    }
    tell(run, special, "random_phone_mon",
         own.empty() ? 0 : own[run.random().between(0, static_cast<int>(own.size()) - 1)]);
}

} // namespace tavrel
