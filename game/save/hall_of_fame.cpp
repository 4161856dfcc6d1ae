#include "game/save/hall_of_fame.h"

#include "game/core/stored_form.h"

namespace tavrel {

namespace {

template <typename Mon, typename Visitor>
void each_stored(Mon& mon, Visitor&& visit) {
    visit("species", mon.species);
    visit("ot_id", mon.ot_id);
    visit("dvs", mon.dvs);
    visit("level", mon.level);
    visit("nickname", mon.nickname);
}

} // namespace

Record HallOfFameMon::to_record() const {
    Record row;
    each_stored(*this, StoredWriter{row});
    return row;
}

HallOfFameMon HallOfFameMon::from_record(const Value& stored) {
    HallOfFameMon mon;
    each_stored(mon, StoredReader{as_record(stored)});
    return mon;
}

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
