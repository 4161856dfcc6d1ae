/*
 * Decides what a cast of the rod catches and then reveals it step by step. resolve_fishing() takes
 * one of two paths: a group with its own slots is rolled by thresholds or by coins, while any
 * other group first rolls against its chance and then searches the rows of the rod used. The
 * finished request goes to begin(), which stores it, and repeated calls of advance() lead from the
 * cast to the bite and on to the battle. No dice are rolled after begin(), so the outcome is fixed
 * before the player sees anything.
 */
#include "game/world/rules/encounters/fishing.h"

#include <algorithm>
#include <utility>

#include "game/battle/rules/battle_type.h"
#include "game/core/random.h"
#include "game/data/game_data.h"
#include "game/data/graphics/fades.h"
#include "game/data/world/encounter_data.h"
#include "game/world/rules/encounters/wild_encounters.h"

namespace tavrel {

namespace {

// Bounds the rerolls of a plain table, so that a forced cast or a short table cannot loop for
// ever; when the tries run out, nothing bites.
constexpr int GEN1_ROLL_LIMIT = 64;

// Counts from the old rod as 0 to index the rods of a group, so it must be given a rod and no
// other method.
int rod_index(EncounterMethod rod) {
    return static_cast<int>(rod) - static_cast<int>(EncounterMethod::OLD_ROD);
}

/// The first row whose threshold a roll does not pass; -1 if it passes them all.
int row_for(const std::vector<FishingSlot>& rows, int roll) {
    // The threshold itself still belongs to its row: with thresholds 99 and 255, a roll of 99
    // takes row 0 and 100 takes row 1.
    const auto row =
        std::ranges::find_if(rows, [&](const FishingSlot& slot) { return slot.threshold >= roll; });
    return row == rows.end() ? -1 : static_cast<int>(row - rows.begin());
}

EncounterRequest bite_on(EncounterMethod rod, bool forced) {
    EncounterRequest request;
    request.method = rod;
    request.source = EncounterSource::FISHING;
    request.battle_type = BattleType::FISH;
    request.forced = forced;
    return request;
}

/// The bite with the creature of a row, if there can be such a one.
std::optional<EncounterRequest> caught(const GameData& data, EncounterRequest request,
                                       const WildMon& mon) {
    request.species = mon.species;
    request.level = mon.level;
    return Gen2WorldEncounter::valid_mon(data, request.species, request.level)
               ? std::optional(std::move(request))
               : std::nullopt;
}

/// A table with thresholds: one roll for the slot, one for the bite.
std::optional<EncounterRequest> cast_by_thresholds(const GameData& data,
                                                   const std::vector<FishingSlot>& slots,
                                                   EncounterRequest request, Random& random) {
    request.slot_roll = random.byte();
    request.slot = row_for(slots, request.slot_roll);
    // A roll beyond the last threshold takes the last row here, whereas resolve_fishing() treats
    // it as no bite.
    if (request.slot < 0) {
        request.slot = static_cast<int>(slots.size()) - 1;
    }
    // The byte is drawn before `forced` is looked at, so a forced cast uses up as many random
    // numbers as a plain one.
    const bool bites = random.byte() % 2 == 1 || request.forced;
    return bites ? caught(data, request, slots[request.slot].mon) : std::nullopt;
}

/// A plain table: each roll says whether something bites, and what; slots that are missing roll
/// again.
std::optional<EncounterRequest> cast_by_coins(const GameData& data,
                                              const std::vector<FishingSlot>& slots,
                                              EncounterRequest request, Random& random) {
    for (int attempt = 0; attempt < GEN1_ROLL_LIMIT; ++attempt) {
        const int roll = random.byte();
        // Keeps the first roll on record, even if a later one picks the slot.
        request.slot_roll = attempt == 0 ? roll : request.slot_roll;
        if (roll % 2 == 1) {
            // An odd roll means no bite; a forced cast ignores it and rolls again.
            if (request.forced) {
                continue;
            }
            return {};
        }
        // The lowest bit has already decided the bite, so the next two choose the slot: a roll of
        // 6 gives 6 / 2 % 4 = 3. In a table of three slots that one is missing, and the next
        // attempt rolls for the bite anew.
        request.slot = roll / 2 % 4;
        if (request.slot < static_cast<int>(slots.size())) {
            return caught(data, request, slots[request.slot].mon);
        }
    }
    return {};
}

/// First generation.
std::optional<EncounterRequest> cast_for_slots(const GameData& data,
                                               const std::vector<FishingSlot>& slots,
                                               EncounterRequest request, Random& random) {
    request.time_group = 0;
    if (request.method == EncounterMethod::OLD_ROD) {
        // The old rod takes the first slot without any roll, so it always has a bite if that
        // creature is valid. The caller has made sure that the table is not empty.
        request.slot = 0;
        return caught(data, request, slots[0].mon);
    }
    // A negative threshold in the first slot marks a table without thresholds.
    return slots[0].threshold >= 0 ? cast_by_thresholds(data, slots, request, random)
                                   : cast_by_coins(data, slots, request, random);
}

} // namespace

std::optional<EncounterRequest> resolve_fishing(const GameData& data, const FishingGroup& group,
                                                EncounterMethod rod, int time_of_day,
                                                Random& random, bool forced) {
    EncounterRequest request = bite_on(rod, forced);
    if (!group.slots.empty()) {
        return cast_for_slots(data, group.slots, request, random);
    }
    request.rate = group.chance;
    if (request.rate <= 0) {
        return {};
    }
    // Forcing skips this roll but not the check for a chance of zero above, nor the search for a
    // row below.
    if (!forced) {
        request.encounter_roll = random.byte();
        if (request.encounter_roll >= request.rate) {
            return {};
        }
    }
    const std::vector<FishingSlot>& rows = group.rods[rod_index(rod)];
    if (rows.empty()) {
        return {};
    }
    request.slot_roll = random.byte();
    request.slot = row_for(rows, request.slot_roll);
    if (request.slot < 0) {
        return {};
    }
    const FishingSlot& row = rows[request.slot];
    // A negative time group means that the row names its creature itself; otherwise the creature
    // depends on the time of day.
    if (row.time_group < 0) {
        return caught(data, request, row.mon);
    }
    request.time_group = row.time_group;
    const FishingTimeGroup& by_time = data.encounters().fishing_time_group(row.time_group);
    // The comparison is "at least night", so the dark counts as night too.
    return caught(data, request,
                  time_of_day >= Gen2WorldPalette::TIME_NIGHT ? by_time.night : by_time.day);
}

// Leaves a running cast untouched. `no_fish` matters only without an encounter, since advance()
// looks at the encounter first.
bool Gen2WorldFishing::begin(std::optional<EncounterRequest> encounter, bool no_fish) {
    if (is_busy()) {
        return false;
    }
    state_ = State::CASTING;
    encounter_ = std::move(encounter);
    no_fish_ = no_fish;
    return true;
}

Gen2WorldFishing::Outcome Gen2WorldFishing::advance() {
    // With a bite the first call keeps the encounter and stays busy, so that a second call can
    // start the battle with it.
    if (state_ == State::CASTING && encounter_) {
        state_ = State::BITE;
        return {Step::BITE, encounter_};
    }
    // All other paths end the cast: the object goes back to idle before the result is returned, so
    // a new begin() works at once. Without a cast the result is NOT_STARTED.
    const Gen2WorldFishing over = std::exchange(*this, {});
    switch (over.state_) {
        case State::CASTING:
            return {over.no_fish_ ? Step::NO_FISH : Step::NO_BITE, {}};
        case State::BITE:
            return {Step::BATTLE, over.encounter_};
        case State::IDLE:
            break;
    }
    return {};
}

} // namespace tavrel
