/*
 * Turns a champion team into its stored record and back; reading fills a default team and hands
 * MAX_MONS to the list reader.
 */
#include "game/save/hall_of_fame.h"

#include "game/core/stored_form.h"

namespace tavrel {

Record HallOfFameTeam::to_record() const {
    return {{"win_count", int{win_count}}, {"mons", to_stored(mons)}};
}

HallOfFameTeam HallOfFameTeam::from_record(const Value& stored) {
    const StoredReader read{as_record(stored)};
    HallOfFameTeam team;
    read("win_count", team.win_count);
    read("mons", team.mons, StoredList{MAX_MONS});
    return team;
}

} // namespace tavrel
