#include "game/data/records/gen2_save_mon.h"

#include "game/import/text/gen2_text.h"

namespace tavrel {

std::optional<Gen2SaveMon> Gen2MonBytes::read_party_mon(ByteView data, std::int64_t start) {
    if (!fits(start, PARTYMON_SIZE, data.size())) {
        return std::nullopt;
    }
    const ByteView raw = data.subspan(static_cast<std::size_t>(start), PARTYMON_SIZE);
    const auto word = [raw](int place) { return raw[place] << 8 | raw[place + 1]; };

    Gen2SaveMon mon;
    mon.species = raw[0];
    mon.item = raw[1];
    for (int i = 0; i < Gen2SaveMon::MAX_MOVES; ++i) {
        mon.moves[i] = raw[2 + i];
        mon.pp[i] = raw[23 + i] & 0x3F;
        mon.pp_ups[i] = raw[23 + i] >> 6;
    }
    mon.ot_id = word(6);
    mon.exp = raw[8] << 16 | word(9);
    mon.stat_exp = {word(11), word(13), word(15), word(17), word(19)};
    mon.dvs = word(21);
    mon.happiness = raw[27];
    mon.vellrus = raw[28];
    mon.caught_time = raw[29] >> 6;
    mon.caught_level = raw[29] & 0x3F;
    mon.caught_gender = raw[30] >> 7;
    mon.caught_location = raw[30] & 0x7F;
    mon.level = raw[31];
    mon.status = raw[32];
    mon.hp = word(34);
    constexpr const char* STATS[] = {"hp", "attack", "defense", "speed", "sp_attack", "sp_defense"};
    for (int i = 0; i < 6; ++i) {
        mon.stats[STATS[i]] = word(36 + 2 * i);
    }
    return mon;
}

std::optional<Gen2SaveMon> Gen2MonBytes::read_nicknamed_mon(ByteView data, std::int64_t start) {
    if (!fits(start, NICKNAMED_MON_SIZE, data.size())) {
        return std::nullopt;
    }
    auto mon = read_party_mon(data, start);
    mon->nickname = Gen2Text::decode_fixed(data, start + PARTYMON_SIZE, MON_NAME_LENGTH);
    return mon;
}

} // namespace tavrel
