#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>

#include "game/core/bytes.h"
#include "game/core/handheld.h"
#include "game/core/record.h"
#include "game/data/records/gen2_save_mail.h"
#include "game/data/records/stat_values.h"

namespace tavrel {

/// One creature as a save keeps it between battles, for the first two generations.
struct Gen2SaveMon {
    static constexpr int MAX_MOVES = MOVE_SLOTS, PERFECT_DVS = 0xFFFF;
    static constexpr int MAX_NICKNAME = 10;

    /// What training has added, 0 to 65535 each.
    struct StatExp {
        int hp = 0, attack = 0, defense = 0, speed = 0, special = 0;

        static void fields(auto& self, auto&& field) {
            field("hp", self.hp);
            field("attack", self.attack);
            field("defense", self.defense);
            field("speed", self.speed);
            field("special", self.special);
        }
        bool operator==(const StatExp&) const = default;
    };

    int species = 0;
    int item = 0;
    int catch_rate = 0; ///< first generation
    std::array<int, MAX_MOVES> moves{}, pp{}, pp_ups{};
    int ot_id = 0;
    int exp = 0;
    StatExp stat_exp;
    int dvs = PERFECT_DVS;
    int happiness = 0;
    int vellrus = 0;
    int caught_time = 0, caught_gender = 0, caught_level = 0, caught_location = 0;
    int level = 1;
    int hp = 0;
    int status = 0;
    std::string nickname; ///< empty: the name of its species
    std::string original_trainer;
    bool is_egg = false;
    std::optional<StatValues> stats; ///< none: reckoned when needed
    std::optional<Gen2SaveMail> mail;

    /// A party member that a damaged file lost: it keeps its place, and no save with one passes.
    static Gen2SaveMon missing();
    bool is_missing() const { return species < 0; }

    void swap_move_slots(int first, int second);

    Record to_record() const;
    static Gen2SaveMon from_record(const Value& stored);
    bool operator==(const Gen2SaveMon&) const = default;
};

/// How the second generation's cartridges write a creature: 48 bytes, and 11 more with its
/// nickname.
namespace Gen2MonBytes {

inline constexpr int PARTYMON_SIZE = 48, MON_NAME_LENGTH = Gen2SaveMon::MAX_NICKNAME + 1,
                     NICKNAMED_MON_SIZE = PARTYMON_SIZE + MON_NAME_LENGTH;

/// Nothing where the data ends too early.
std::optional<Gen2SaveMon> read_party_mon(ByteView data, std::int64_t start = 0);
std::optional<Gen2SaveMon> read_nicknamed_mon(ByteView data, std::int64_t start = 0);

} // namespace Gen2MonBytes

} // namespace tavrel
