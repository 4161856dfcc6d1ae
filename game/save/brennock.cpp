/*
 * Keeps the record of a run: which areas had their encounter, who died and how it ended. An area
 * is claimed by its first encounter and may later be marked as caught. When a save is made in
 * battle, the fallen move from the party to the graveyard, and the run ends if nobody able is
 * left. The whole record goes to stored form and back, and entries that make no sense are dropped
 * on the way in.
 */
#include "game/save/brennock.h"

#include "game/core/stored_form.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/screens/town_map_data.h"
#include "game/data/world/map_data.h"
#include "game/growth/stored_mon.h"
#include "game/import/text/gen2_text_stream.h"
#include "game/save/save_data.h"
#include "game/world/state/progress.h"

namespace tavrel {

void Gen2Brennock::end_run(int landmark, int day) {
    // The first end stays; a later call changes neither its place nor its day.
    if (!run_over()) {
        ended = End{ENDED_WIPED, Natural{landmark}, Natural{day}};
    }
}

bool Gen2Brennock::area_spent(int landmark) const {
    return areas.contains(std::max(landmark, 0));
}

bool Gen2Brennock::claim_area(int landmark, int species) {
    // try_emplace leaves an existing entry alone, so a second claim returns false and the first
    // species stays. A negative landmark is refused before the map is touched.
    return landmark >= 0 && areas.try_emplace(landmark, Area{Natural{species}}).second;
}

void Gen2Brennock::note_caught(int landmark) {
    // Looks the area up without creating it, so a catch in an unclaimed area leaves no entry.
    if (const auto area = areas.find(std::max(landmark, 0)); area != areas.end()) {
        area->second.caught = true;
    }
}

std::vector<Gen2Brennock::Grave> Gen2Brennock::reap(Gen2SaveData& save, const std::string& cause,
                                                    int landmark) {
    std::vector<Grave> graves;
    for (const Gen2SaveMon& mon : save.party) {
        if (!mon.is_missing() && has_fainted(mon)) {
            graves.push_back(
                {Natural{mon.species}, ShortText<Gen2SaveMon::MAX_NICKNAME>{mon.nickname},
                 Clamped<1, Gen2Experience::MAX_LEVEL>{mon.level}, cause, Natural{landmark}});
        }
    }
    if (graves.empty()) {
        return graves;
    }
    // Only now may the party shrink, as the graves were copied from its members.
    std::erase_if(save.party, has_fainted);
    auto& yard = save.brennock.graveyard;
    yard.insert(yard.end(), graves.begin(), graves.end());
    // The oldest graves go first: 35 and 3 new ones make 38, so the first two are erased. The
    // caller still gets all the new ones.
    if (yard.size() > MAX_GRAVEYARD) {
        yard.erase(yard.begin(), yard.end() - MAX_GRAVEYARD);
    }
    return graves;
}

bool Gen2Brennock::bury_fallen(Gen2SaveData& save, const GameData& data) {
    // A save without a world gets the landmark and day of an empty snapshot.
    const Gen2WorldSnapshot nowhere{};
    const Gen2WorldSnapshot& world = save.world ? *save.world : nowhere;
    const auto map_at = [&](MapId id) { return data.maps().world_map(id.group, id.number); };
    const int landmark = data.town_map().map_landmark(
        map_at(world.map_id), world.backup_warp ? map_at(world.backup_warp->map) : nullptr);
    if (reap(save, CAUSE_BATTLE, landmark).empty()) {
        return false;
    }
    // Asked after reap, so the fallen have already left the party that is checked.
    if (save.others_all_fainted(-1) &&
        !bug_contest_active(world.world_state, data.is_quenloe_profile())) {
        save.brennock.end_run(landmark, world.world_day);
    }
    return true;
}

std::string Gen2Brennock::grave_name(const GameData& data, const Grave& grave) {
    // The nickname comes first, then the name of the species, and "?" if both are empty.
    const std::string& name = grave.nickname.empty() ? data.creatures().species(grave.species).name
                                                     : grave.nickname.str();
    return name.empty() ? "?" : name;
}

std::string Gen2Brennock::death_text(const std::string& name) {
    return name + " is gone\nfor good...";
}

std::string Gen2Brennock::run_over_text(const std::string& player_name) {
    return player_name + " is out of\nuseable #MON!" + std::string(Gen2TextStream::PAGE_BREAK) +
           player_name + "'s\nBRENNOCK is over.";
}

std::string Gen2Brennock::area_spent_text(const std::string& area_name) {
    return area_name.empty() ? "You already met this area's #MON!"
                             : area_name + " has already\ngiven its #MON!";
}

Record Gen2Brennock::to_record() const {
    // A record equal to a fresh one is stored as nothing at all.
    if (*this == Gen2Brennock{}) {
        return {};
    }
    Record met;
    for (const auto& [landmark, area] : areas) {
        met.emplace(std::to_string(landmark), to_stored(area));
    }
    return {{"areas", std::move(met)},
            {"graveyard", to_stored(graveyard)},
            {"ended", to_stored(ended)}};
}

Gen2Brennock Gen2Brennock::from_record(const Value& stored) {
    const Record& row = as_record(stored);
    const StoredReader read{row};
    Gen2Brennock brennock;
    for (const auto& entry : record_of(row, "areas")) {
        // A key that is no number becomes -1 and is dropped by the range check, which also comes
        // before the cast to int so that no large number is cut short.
        const auto landmark = number_of_text(entry.key(), -1);
        if (landmark >= 0 && landmark <= Natural::HIGH && entry.value().is_object()) {
            brennock.areas[static_cast<int>(landmark)] = fields_from_stored<Area>(entry.value());
        }
    }
    read("graveyard", brennock.graveyard, StoredList{MAX_GRAVEYARD});
    read("ended", brennock.ended);
    return brennock;
}

} // namespace tavrel
