/*
 * Stores and restores a creature as a record, and unpacks one from the bytes of a cartridge's
 * save. Records go through each_stored(), which names the fields for both directions. The byte
 * readers check the range first and return nothing if the data is too short; after that they use
 * fixed offsets from the start of the creature.
 */
#include "game/data/records/gen2_save_mon.h"

#include "game/core/numbers.h"
#include "game/core/stored_form.h"
#include "game/gen2/layout/creatures/battle_tower.h"
#include "game/gen2/layout/creatures/items.h"
#include "game/import/text/gen2_text.h"

namespace tavrel {

static_assert(Gen2MonBytes::NICKNAMED_MON_SIZE == Gen2Layout::NICKNAMED_MON_BYTES);

namespace {

// Reader and writer both walk this list, so the names cannot differ between them. A renamed key
// would no longer find the value in records stored before. The list has 24 fields, the number that
// to_record() reserves.
template <typename Mon, typename Visitor>
void each_stored(Mon& mon, Visitor&& visit) {
    visit("species", mon.species);
    visit("item", mon.item);
    visit("catch_rate", mon.catch_rate);
    visit("moves", mon.moves);
    visit("pp", mon.pp);
    visit("pp_ups", mon.pp_ups);
    visit("ot_id", mon.ot_id);
    visit("exp", mon.exp);
    visit("stat_exp", mon.stat_exp);
    visit("dvs", mon.dvs);
    visit("happiness", mon.happiness);
    visit("vellrus", mon.vellrus);
    visit("caught_time", mon.caught_time);
    visit("caught_gender", mon.caught_gender);
    visit("caught_level", mon.caught_level);
    visit("caught_location", mon.caught_location);
    visit("level", mon.level);
    visit("hp", mon.hp);
    visit("status", mon.status);
    visit("nickname", mon.nickname);
    visit("original_trainer", mon.original_trainer);
    visit("is_egg", mon.is_egg);
    visit("stats", mon.stats);
    visit("mail", mon.mail);
}

} // namespace

Gen2SaveMon Gen2SaveMon::missing() {
    Gen2SaveMon mon;
    // Species -1 marks the absence of a creature. to_record() writes one as an empty record, and
    // from_record() returns one for a value that is not a dictionary.
    mon.species = -1;
    return mon;
}

// PP and PP ups belong to the move in the same slot, so all three lists must be swapped together.
// Both slots must be below MAX_MOVES.
void Gen2SaveMon::swap_move_slots(int first, int second) {
    std::swap(moves[first], moves[second]);
    std::swap(pp[first], pp[second]);
    std::swap(pp_ups[first], pp_ups[second]);
}

Record Gen2SaveMon::to_record() const {
    Record row;
    if (!is_missing()) {
        row.reserve(24);
        each_stored(*this, StoredWriter{row});
    }
    return row;
}

Gen2SaveMon Gen2SaveMon::from_record(const Value& stored) {
    if (!stored.is_object()) {
        return missing();
    }
    Gen2SaveMon mon;
    each_stored(mon, StoredReader{stored.get_object()});
    // Cartridges' own saves come without their letters. What is left is a blank sheet.
    if (!mon.mail && is_one_of(mon.item, Gen2Layout::MAIL_ITEMS)) {
        mon.mail.emplace();
        mon.mail->species = mon.species;
        mon.mail->item = mon.item;
    }
    return mon;
}

std::optional<Gen2SaveMon> Gen2MonBytes::read_party_mon(ByteView data, std::int64_t start) {
    // This check covers every offset used below, none of which is checked again.
    if (!fits(start, PARTYMON_SIZE, data.size())) {
        return std::nullopt;
    }
    const ByteView raw = data.subspan(static_cast<std::size_t>(start), PARTYMON_SIZE);
    // Words are stored with the high byte first: 0x12 0x34 reads as 0x1234.
    const auto word = [raw](int place) { return raw[place] << 8 | raw[place + 1]; };

    Gen2SaveMon mon;
    mon.species = raw[0];
    mon.item = raw[1];
    for (int i = 0; i < Gen2SaveMon::MAX_MOVES; ++i) {
        mon.moves[i] = raw[2 + i];
        // One byte holds both values: 0xD4 means 20 PP in the low six bits and 3 PP ups in the
        // high two.
        mon.pp[i] = raw[23 + i] & 0x3F;
        mon.pp_ups[i] = raw[23 + i] >> 6;
    }
    mon.ot_id = word(6);
    // Experience takes three bytes, the highest first: 0x01 0x86 0xA0 is 100000.
    mon.exp = raw[8] << 16 | word(9);
    mon.stat_exp = {word(11), word(13), word(15), word(17), word(19)};
    mon.dvs = word(21);
    mon.happiness = raw[27];
    mon.vellrus = raw[28];
    // The two bytes on capture are packed as well. 0x45 in the first gives time 1 and level 5; the
    // second has the gender in its top bit and the location in the other seven.
    mon.caught_time = raw[29] >> 6;
    mon.caught_level = raw[29] & 0x3F;
    mon.caught_gender = raw[30] >> 7;
    mon.caught_location = raw[30] & 0x7F;
    mon.level = raw[31];
    mon.status = raw[32];
    mon.hp = word(34);
    // The stats are optional and must exist before the loop writes into them. The words lie at 36,
    // 38 and so on, in the order of ALL_STATS, so changing that order would assign them wrongly.
    mon.stats.emplace();
    for (std::size_t i = 0; i < ALL_STATS.size(); ++i) {
        (*mon.stats)[ALL_STATS[i]] = word(36 + 2 * static_cast<int>(i));
    }
    return mon;
}

std::optional<Gen2SaveMon> Gen2MonBytes::read_nicknamed_mon(ByteView data, std::int64_t start) {
    if (!fits(start, NICKNAMED_MON_SIZE, data.size())) {
        return std::nullopt;
    }
    // The check above asks for the creature and its name together, so the shorter read inside
    // cannot fail, and the result is used without another test.
    auto mon = read_party_mon(data, start);
    mon->nickname = Gen2Text::decode(data, start + PARTYMON_SIZE, MON_NAME_LENGTH);
    return mon;
}

} // namespace tavrel
