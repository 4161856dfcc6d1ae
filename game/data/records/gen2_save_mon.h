#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <string>

#include "game/core/bytes.h"

namespace tavrel {

/// A letter, held by a creature or kept in the PC.
struct Gen2SaveMail {
    static constexpr int BUFFER_LENGTH = 33;

    std::array<std::uint8_t, BUFFER_LENGTH> message{}; ///< two lines in the cartridge's characters
    std::string author;
    int author_id = 0;
    int species = 0; ///< of the creature that held it
    int item = 0;
    bool operator==(const Gen2SaveMail&) const = default;
};

/// One creature as a save keeps it between battles, for the first two generations.
struct Gen2SaveMon {
    static constexpr int MAX_MOVES = 4, PERFECT_DVS = 0xFFFF;

    struct StatExp {
        int hp = 0, attack = 0, defense = 0, speed = 0, special = 0;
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
    std::map<std::string, int> stats; ///< empty: reckoned when needed
    std::optional<Gen2SaveMail> mail;

    bool operator==(const Gen2SaveMon&) const = default;
};

/// How the second generation's cartridges write a creature: 48 bytes, and 11 more with its
/// nickname.
namespace Gen2MonBytes {

inline constexpr int PARTYMON_SIZE = 48, MON_NAME_LENGTH = 11,
                     NICKNAMED_MON_SIZE = PARTYMON_SIZE + MON_NAME_LENGTH;

/// Nothing where the data ends too early.
std::optional<Gen2SaveMon> read_party_mon(ByteView data, std::int64_t start = 0);
std::optional<Gen2SaveMon> read_nicknamed_mon(ByteView data, std::int64_t start = 0);

} // namespace Gen2MonBytes

} // namespace tavrel
