#pragma once

#include <vector>

#include "game/core/bounded.h"
#include "game/core/record.h"
#include "game/core/short_text.h"
#include "game/data/records/gen2_save_mon.h"
#include "game/growth/experience.h"

namespace tavrel {

/// A creature as the hall of fame remembers it.
struct HallOfFameMon {
    Natural species;
    Word ot_id, dvs;
    Clamped<0, Gen2Experience::MAX_LEVEL> level;
    ShortText<Gen2SaveMon::MAX_NICKNAME> nickname;

    static void fields(auto& self, auto&& field) {
        field("species", self.species);
        field("ot_id", self.ot_id);
        field("dvs", self.dvs);
        field("level", self.level);
        field("nickname", self.nickname);
    }
    bool operator==(const HallOfFameMon&) const = default;
};

/// A team that became champion, and the how-manieth win it was.
struct HallOfFameTeam {
    static constexpr int MAX_MONS = 6;
    static constexpr int MAX_RECORDS_GEN1 = 50; ///< the most that any save keeps

    Clamped<0, 255> win_count;
    std::vector<HallOfFameMon> mons;

    Record to_record() const;
    static HallOfFameTeam from_record(const Value& stored);
    bool operator==(const HallOfFameTeam&) const = default;
};

/// The newest first.
using HallOfFame = std::vector<HallOfFameTeam>;

inline int win_count(const HallOfFame& teams) {
    return teams.empty() ? 0 : int{teams.front().win_count};
}

} // namespace tavrel
