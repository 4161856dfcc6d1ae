/*
 * Reads and changes the creature index, the day care and the contest through Gen2WorldState.
 * Species and letters out of range are ignored without a sign to the caller. The day care keeps a
 * flag byte and a stored creature for each slot, set by separate calls, so whoever changes one
 * must see to the other.
 */
#include "game/world/state/creature_records.h"

#include "game/world/state/progress.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

constexpr int LETTERS = 26;
constexpr int CONTESTANTS = 10;

bool is_letter(int form) {
    return form >= 1 && form <= LETTERS;
}

// Every slot but SLOT_MAN yields the lady's byte, so callers have to pass a valid one.
auto flags_byte(int slot) {
    return slot == WorldValues::SLOT_MAN ? &WorldValues::day_care_man : &WorldValues::day_care_lady;
}

bool is_slot(int slot) {
    return slot == WorldValues::SLOT_MAN || slot == WorldValues::SLOT_LADY;
}

} // namespace

void set_species_seen(Gen2WorldState& state, int species, bool seen) {
    if (species > 0) {
        state.change([&](WorldValues& values) {
            values.seen_species.set(species, seen);
            return false;
        });
    }
}

void set_species_caught(Gen2WorldState& state, int species, bool caught) {
    if (species > 0) {
        state.change([&](WorldValues& values) {
            values.caught_species.set(species, caught);
            return false;
        });
        // Taking the caught mark away leaves the seen mark as it was.
        if (caught) {
            set_species_seen(state, species);
        }
    }
}

void update_glyvane_dex(Gen2WorldState& state, int form) {
    if (is_letter(form)) {
        state.change([&](WorldValues& values) {
            values.glyvane_dex.set(form);
            return false;
        });
    }
}

void note_first_glyvane_seen(Gen2WorldState& state, int form) {
    // 0 means that none was seen yet; once a letter stands there, later ones change nothing.
    if (is_letter(form) && state.values().first_glyvane_seen == 0) {
        state.set(&WorldValues::first_glyvane_seen, form);
    }
}

bool day_care_has_mon(const Gen2WorldState& state, int slot) {
    return state.values().*flags_byte(slot) & DAY_CARE_HAS_MON;
}

void set_day_care_has_mon(Gen2WorldState& state, int slot, bool held) {
    // Keeps the other bits, since the man's byte also tells whether he has an egg.
    const int others = state.values().*flags_byte(slot) & ~DAY_CARE_HAS_MON;
    state.set(flags_byte(slot), held ? others | DAY_CARE_HAS_MON : others);
}

const std::optional<Gen2SaveMon>& day_care_mon(const Gen2WorldState& state, int slot) {
    // Lives as long as the program, so a bad slot can be answered with a reference too.
    static const std::optional<Gen2SaveMon> NOBODY;
    return is_slot(slot) ? state.values().day_care_mons[slot] : NOBODY;
}

void set_day_care_mon(Gen2WorldState& state, int slot, std::optional<Gen2SaveMon> mon) {
    if (is_slot(slot)) {
        state.change([&](WorldValues& values) {
            values.day_care_mons[slot] = std::move(mon);
            return true;
        });
    }
}

void set_day_care_egg(Gen2WorldState& state, std::optional<Gen2SaveMon> egg) {
    state.change([&](WorldValues& values) {
        values.day_care_egg = std::move(egg);
        return true;
    });
}

NumberSet withdrawn_bug_contestants(const Gen2WorldState& state) {
    NumberSet withdrawn;
    for (int contestant = 0; contestant < CONTESTANTS; ++contestant) {
        if (state.is_event_flag_active(EVENT_BUG_CATCHING_CONTESTANT_FIRST + contestant)) {
            withdrawn.set(contestant);
        }
    }
    return withdrawn;
}

} // namespace tavrel
