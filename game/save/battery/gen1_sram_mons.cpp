/*
 * Translates the cartridge's creature records to Gen2SaveMon and back, and reads and writes the
 * Hall of Fame. Gen1MonForm handles a single record, while read_mons and write_mons go through a
 * list with its help, told by a SramMonList where the list lies and how large it is. Party and box
 * records share their first fields, and the form's party flag decides on the level and stats that
 * follow. The hall has a plainer layout without such lists, so its teams are walked here.
 * Creatures whose number has no species are left out and reported through the context.
 */
#include "game/save/battery/gen1_sram_mons.h"

#include "game/gen1/layout/field_rules.h"
#include "game/growth/stored_mon.h"
#include "game/import/text/gen1_text.h"

namespace tavrel {

namespace {

constexpr int NAME_LENGTH = SramMonList::NAME_LENGTH, LIST_END = SramMonList::END;

// A record.
constexpr int AT_HP = 1, AT_BOX_LEVEL = 3, AT_STATUS = 4, AT_TYPES = 5, AT_CATCH_RATE = 7,
              AT_MOVES = 8, AT_OT_ID = 12, AT_EXP = 14, AT_STAT_EXP = 17, AT_DVS = 27, AT_PP = 29;
// These follow the last PP byte, so a box record has no room for them.
constexpr int AT_LEVEL = 33, AT_STATS = 34; ///< in the party

// The hall of fame. A team of fewer than six has an end mark.
constexpr int HALL_MON_SIZE = 16, HALL_TEAM_SIZE = HallOfFameTeam::MAX_MONS * HALL_MON_SIZE;
// Counted from the start of an entry, whose first byte is the species number.
constexpr int HALL_LEVEL_AT = 1, HALL_NAME_AT = 2;

/// Where a stat stands among the cartridge's five. The second special stat has no place.
constexpr Stat STORED_STATS[] = {Stat::HP, Stat::ATTACK, Stat::DEFENSE, Stat::SPEED,
                                 Stat::SP_ATTACK};

// The order is that of the words in a record, since the place in this table gives the offset:
// speed, at place 3, is at 17 + 2 * 3 = 23. STORED_STATS works the same way.
constexpr int Gen2SaveMon::StatExp::*TRAINED[] = {
    &Gen2SaveMon::StatExp::hp, &Gen2SaveMon::StatExp::attack, &Gen2SaveMon::StatExp::defense,
    &Gen2SaveMon::StatExp::speed, &Gen2SaveMon::StatExp::special};

constexpr SramMonList party_list(int at) {
    return {at, HallOfFameTeam::MAX_MONS, Gen1MonForm::PARTY_MON_SIZE};
}
constexpr SramMonList box_list(int at) {
    return {at, Gen1Layout::BOX_CAPACITY, Gen1MonForm::BOX_MON_SIZE};
}

// Those without a name are missing from the result, and the sentence about them says where they
// were. If there are none, the sentence is empty, and leave_out drops it.
std::vector<Gen2SaveMon> read_list(Gen1SramContext& context, const SramMonList& list, bool party,
                                   const std::string& where) {
    SramMons found = read_mons(context, list, Gen1MonForm(context.data, party), context.data);
    context.leave_out(told_of_nameless(found.nameless, where));
    return std::move(found.mons);
}

} // namespace

std::string Gen1MonForm::name(const SramBytes& file, int at) const {
    return Gen1Text::decode(file.raw, at, NAME_LENGTH);
}

Bytes Gen1MonForm::encode(const std::string& text) const {
    return Gen1Text::encode(text);
}

std::string_view Gen1MonForm::character(int code) const {
    return Gen1Text::character(code);
}

// The number that goes into the record's first byte. 0 means that the cartridge has none for this
// species.
int Gen1MonForm::listed(const Gen2SaveMon& mon) const {
    return data_.creatures().species(mon.species).index;
}

Gen2SaveMon Gen1MonForm::read(const SramBytes& file, int at, int listed) const {
    Gen2SaveMon mon;
    mon.species = data_.creatures().gen1_dex_of_index(file.u8(at));
    // The species stands both in the list and in the record. If the record's number means nothing,
    // the list's is tried. If that fails too, the species stays 0.
    if (mon.species == 0) {
        mon.species = data_.creatures().gen1_dex_of_index(listed);
    }
    mon.hp = file.u16(at + AT_HP);
    // A party record has two level bytes, and the one behind the PP counts. A box record has just
    // the early one.
    mon.level = file.u8(at + (party_ ? AT_LEVEL : AT_BOX_LEVEL));
    mon.status = file.u8(at + AT_STATUS);
    mon.catch_rate = file.u8(at + AT_CATCH_RATE);
    for (int slot = 0; slot < Gen2SaveMon::MAX_MOVES; ++slot) {
        // One byte holds both: the PP left in its lower bits and the PP Ups used above them.
        const int pp = file.u8(at + AT_PP + slot);
        mon.moves[slot] = file.u8(at + AT_MOVES + slot);
        mon.pp[slot] = pp & PP_MASK;
        mon.pp_ups[slot] = pp >> PP_UP_SHIFT;
    }
    mon.ot_id = file.u16(at + AT_OT_ID);
    mon.exp = file.u24(at + AT_EXP);
    // Reads five words, from 17 to 25, which end right before the DVs at 27.
    for (int i = 0; const auto trained : TRAINED) {
        mon.stat_exp.*trained = file.u16(at + AT_STAT_EXP + 2 * i++);
    }
    mon.dvs = file.u16(at + AT_DVS);
    // A creature from a box is left without stats. They are worked out in write if it is written
    // to the party.
    if (party_) {
        StatValues& stats = mon.stats.emplace();
        for (int i = 0; const Stat stat : STORED_STATS) {
            stats[stat] = file.u16(at + AT_STATS + 2 * i++);
        }
        // The cartridge has one special stat, which serves for both here. On the way back the
        // special attack is the one written.
        stats[Stat::SP_DEFENSE] = stats[Stat::SP_ATTACK];
    }
    return mon;
}

void Gen1MonForm::write(SramBytes& file, int at, const Gen2SaveMon& mon) const {
    // Types aren't read from a record, so they are taken from the species when writing.
    const auto& types = data_.creatures().species(mon.species).types;
    file.put8(at, listed(mon));
    file.put16(at + AT_HP, mon.hp);
    // Goes into the early level byte for the party too, so that both level bytes agree.
    file.put8(at + AT_BOX_LEVEL, mon.level);
    file.put8(at + AT_STATUS, mon.status);
    file.put8(at + AT_TYPES, types[0]);
    file.put8(at + AT_TYPES + 1, types[1]);
    file.put8(at + AT_CATCH_RATE, mon.catch_rate);
    for (int slot = 0; slot < Gen2SaveMon::MAX_MOVES; ++slot) {
        file.put8(at + AT_MOVES + slot, mon.moves[slot]);
        file.put8(at + AT_PP + slot, packed_pp(mon.pp[slot], mon.pp_ups[slot]));
    }
    file.put16(at + AT_OT_ID, mon.ot_id);
    file.put24(at + AT_EXP, mon.exp);
    for (int i = 0; const auto trained : TRAINED) {
        file.put16(at + AT_STAT_EXP + 2 * i++, mon.stat_exp.*trained);
    }
    file.put16(at + AT_DVS, mon.dvs);
    if (party_) {
        // A copy, because mon is const and calc_stats fills in the stats. Stats that are already
        // there are written as they are, not worked out anew.
        Gen2SaveMon counted = mon;
        if (!counted.stats) {
            calc_stats(counted, data_);
        }
        file.put8(at + AT_LEVEL, mon.level);
        for (int i = 0; const Stat stat : STORED_STATS) {
            file.put16(at + AT_STATS + 2 * i++, (*counted.stats)[stat]);
        }
    }
}

std::vector<Gen2SaveMon> Gen1SramMons::read_party(Gen1SramContext& context, int at) {
    return read_list(context, party_list(at), true, "the party");
}

// Boxes count from 0 in the code and from 1 in what the user reads.
std::vector<Gen2SaveMon> Gen1SramMons::read_box(Gen1SramContext& context, int at, int box) {
    return read_list(context, box_list(at), false, format_text("box %d", box + 1));
}

void Gen1SramMons::write_party(Gen1SramContext& context, int at,
                               const std::vector<Gen2SaveMon>& mons) {
    write_mons(context, party_list(at), Gen1MonForm(context.data, true), context.data, mons,
               context.player);
}

void Gen1SramMons::write_box(Gen1SramContext& context, int at,
                             const std::vector<Gen2SaveMon>& mons) {
    // The adapter finds boxes and sums in steps of BOX_SIZE. If a list had another size,
    // neighbouring boxes would overlap or leave gaps.
    static_assert(box_list(0).size() == BOX_SIZE);
    write_mons(context, box_list(at), Gen1MonForm(context.data, false), context.data, mons,
               context.player);
}

// Compares just what read_hall takes from the file. A team that differs in something else still
// counts as the same, and its bytes can be kept.
bool Gen1SramMons::reads_the_same(const HallOfFameTeam& a, const HallOfFameTeam& b) {
    const auto same_mon = [](const HallOfFameMon& x, const HallOfFameMon& y) {
        return x.species == y.species && x.level == y.level && x.nickname == y.nickname;
    };
    return a.win_count == b.win_count && std::ranges::equal(a.mons, b.mons, same_mon);
}

// The file has the oldest team first, and the result has the newest first, so the places are read
// backwards. Wins beyond the limit have pushed out the oldest teams.
HallOfFame Gen1SramMons::read_hall(Gen1SramContext& context, int at, int wins) {
    const Gen1MonForm form(context.data, false);
    HallOfFame teams;
    const int kept = std::min(wins, HallOfFameTeam::MAX_RECORDS_GEN1);
    for (int place = kept - 1; place >= 0; --place) {
        HallOfFameTeam& team = teams.emplace_back();
        // With 3 wins, places 2, 1 and 0 are wins 3, 2 and 1. With three wins more than the limit,
        // place 0 holds win 4.
        team.win_count = wins - kept + place + 1;
        std::vector<int> nameless;
        for (int index = 0; index < HallOfFameTeam::MAX_MONS; ++index) {
            const int entry = at + place * HALL_TEAM_SIZE + index * HALL_MON_SIZE;
            const int species = context.u8(entry);
            if (species == 0 || species == LIST_END) {
                break;
            }
            HallOfFameMon mon;
            mon.species = context.dex_of(species);
            if (mon.species == 0) {
                // Unlike an end mark, an unknown number doesn't end the team: those behind it are
                // still read. A team may so end up with no members, but it keeps its win.
                nameless.push_back(index);
                continue;
            }
            mon.level = context.u8(entry + HALL_LEVEL_AT);
            mon.nickname = form.name(context, entry + HALL_NAME_AT);
            team.mons.push_back(std::move(mon));
        }
        context.leave_out(told_of_nameless(
            nameless, format_text("the Hall of Fame's team %d", int{team.win_count})));
    }
    return teams;
}

// Takes at most MAX_RECORDS_GEN1 teams, newest first; the adapter refuses more before it calls
// this. Places behind the last team are left as they are.
void Gen1SramMons::write_hall(Gen1SramContext& context, int at, int wins_before,
                              const HallOfFame& teams) {
    const Gen1MonForm form(context.data, false);
    const HallOfFame there = read_hall(context, at, wins_before);
    // A copy is needed because teams can change places: once the oldest drops out, the others move
    // forward, and the loop overwrites places that it may still have to copy from.
    const Bytes before(
        context.raw.begin() + at,
        context.raw.begin() + at + HallOfFameTeam::MAX_RECORDS_GEN1 * HALL_TEAM_SIZE);
    // Starts behind the last place and steps back before each team. Of three teams the newest goes
    // to place 2 and the oldest to place 0.
    int start = at + static_cast<int>(teams.size()) * HALL_TEAM_SIZE;
    for (const HallOfFameTeam& team : teams) {
        start -= HALL_TEAM_SIZE;
        const auto same = std::ranges::find_if(
            there, [&](const HallOfFameTeam& other) { return reads_the_same(other, team); });
        if (same != there.end()) {
            // Turns the index into a place: of three teams, the one at index 0 was read from place
            // 3 - 0 - 1 = 2.
            const auto place = there.end() - same - 1; // the oldest stands first
            // Copying the bytes also keeps what was not read from them, such as creatures without
            // a name.
            std::copy_n(before.begin() + place * HALL_TEAM_SIZE, HALL_TEAM_SIZE,
                        context.raw.begin() + start);
            continue;
        }
        // Clears what another team left here, including the bytes behind its names.
        context.fill(start, HALL_TEAM_SIZE, 0);
        int entry = start;
        for (const HallOfFameMon& mon : team.mons) {
            if (context.index_of(mon.species) == 0) {
                continue; // a mod's, which the cartridge does not know
            }
            context.put8(entry, context.index_of(mon.species));
            context.put8(entry + HALL_LEVEL_AT, mon.level);
            form.put_name(context, entry + HALL_NAME_AT, mon.nickname);
            // Moves on only after an entry is written, so a skipped creature leaves no gap at
            // which reading would stop.
            entry += HALL_MON_SIZE;
        }
        // A full team has no mark. Written then, it would land on the first byte of the next
        // place.
        if (entry < start + HALL_TEAM_SIZE) {
            context.put8(entry, LIST_END);
        }
    }
}

} // namespace tavrel
