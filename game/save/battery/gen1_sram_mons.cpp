#include "game/save/battery/gen1_sram_mons.h"

#include "game/data/records/gen2_save_mon.h"
#include "game/growth/stored_mon.h"
#include "game/import/text/gen1_text.h"

namespace tavrel {

namespace {

constexpr int NAME_LENGTH = Gen2MonBytes::MON_NAME_LENGTH, LIST_END = 255;

// A record.
constexpr int AT_HP = 1, AT_BOX_LEVEL = 3, AT_STATUS = 4, AT_TYPES = 5, AT_CATCH_RATE = 7,
              AT_MOVES = 8, AT_OT_ID = 12, AT_EXP = 14, AT_STAT_EXP = 17, AT_DVS = 27, AT_PP = 29;
constexpr int AT_LEVEL = 33, AT_STATS = 34; ///< in the party

// The hall of fame. A team of fewer than six has an end mark.
constexpr int HALL_MON_SIZE = 16, HALL_TEAM_SIZE = HallOfFameTeam::MAX_MONS * HALL_MON_SIZE;
constexpr int HALL_LEVEL_AT = 1, HALL_NAME_AT = 2;

/// Where a stat stands among the cartridge's five. The second special stat has no place.
constexpr Stat STORED_STATS[] = {Stat::HP, Stat::ATTACK, Stat::DEFENSE, Stat::SPEED,
                                 Stat::SP_ATTACK};

constexpr int Gen2SaveMon::StatExp::*TRAINED[] = {
    &Gen2SaveMon::StatExp::hp, &Gen2SaveMon::StatExp::attack, &Gen2SaveMon::StatExp::defense,
    &Gen2SaveMon::StatExp::speed, &Gen2SaveMon::StatExp::special};

/// What the file tells of a team: neither trainers nor DVs.
bool reads_the_same(const HallOfFame& a, const HallOfFame& b) {
    const auto same_mon = [](const HallOfFameMon& x, const HallOfFameMon& y) {
        return x.species == y.species && x.level == y.level && x.nickname == y.nickname;
    };
    return std::ranges::equal(a, b, [&](const HallOfFameTeam& x, const HallOfFameTeam& y) {
        return x.win_count == y.win_count && std::ranges::equal(x.mons, y.mons, same_mon);
    });
}

} // namespace

int Gen1SramMons::ListForm::record(int at, int index) const {
    return at + capacity + 2 + index * record_size;
}
int Gen1SramMons::ListForm::trainer(int at, int index) const {
    return record(at, capacity) + index * NAME_LENGTH;
}
int Gen1SramMons::ListForm::nickname(int at, int index) const {
    return trainer(at, capacity) + index * NAME_LENGTH;
}
int Gen1SramMons::ListForm::size() const {
    return nickname(0, capacity);
}

std::string Gen1SramMons::read_name(const Gen1SramContext& context, int at) {
    return Gen1Text::decode_fixed(context.raw, at, NAME_LENGTH);
}

void Gen1SramMons::write_name(Gen1SramContext& context, int at, const std::string& name) {
    if (read_name(context, at) != name) {
        context.put_name(at, NAME_LENGTH, Gen1Text::encode(name), Gen1Text::TERMINATOR);
    }
}

std::optional<Gen2SaveMon> Gen1SramMons::read_mon(Gen1SramContext& context, int at,
                                                  const ListForm& form) {
    Gen2SaveMon mon;
    mon.species = context.dex_of(context.u8(at));
    if (mon.species == 0) {
        context.refuse(
            format_text("a Mirelk is species $%02X, which no Velldex entry names", context.u8(at)));
        return std::nullopt;
    }
    mon.hp = context.u16(at + AT_HP);
    mon.level = context.u8(at + (form.party ? AT_LEVEL : AT_BOX_LEVEL));
    mon.status = context.u8(at + AT_STATUS);
    mon.catch_rate = context.u8(at + AT_CATCH_RATE);
    for (int slot = 0; slot < Gen2SaveMon::MAX_MOVES; ++slot) {
        const int pp = context.u8(at + AT_PP + slot);
        mon.moves[slot] = context.u8(at + AT_MOVES + slot);
        mon.pp[slot] = pp & PP_MASK;
        mon.pp_ups[slot] = pp >> PP_UP_SHIFT;
    }
    mon.ot_id = context.u16(at + AT_OT_ID);
    mon.exp = context.u24(at + AT_EXP);
    for (int i = 0; const auto trained : TRAINED) {
        mon.stat_exp.*trained = context.u16(at + AT_STAT_EXP + 2 * i++);
    }
    mon.dvs = context.u16(at + AT_DVS);
    if (form.party) {
        StatValues& stats = mon.stats.emplace();
        for (int i = 0; const Stat stat : STORED_STATS) {
            stats[stat] = context.u16(at + AT_STATS + 2 * i++);
        }
        stats[Stat::SP_DEFENSE] = stats[Stat::SP_ATTACK];
    }
    return mon;
}

void Gen1SramMons::write_mon(Gen1SramContext& context, int at, const ListForm& form,
                             const Gen2SaveMon& mon) {
    const auto& types = context.data.creatures().species(mon.species).types;
    context.put8(at, context.index_of(mon.species));
    context.put16(at + AT_HP, mon.hp);
    context.put8(at + AT_BOX_LEVEL, mon.level);
    context.put8(at + AT_STATUS, mon.status);
    context.put8(at + AT_TYPES, types[0]);
    context.put8(at + AT_TYPES + 1, types[1]);
    context.put8(at + AT_CATCH_RATE, mon.catch_rate);
    for (int slot = 0; slot < Gen2SaveMon::MAX_MOVES; ++slot) {
        context.put8(at + AT_MOVES + slot, mon.moves[slot]);
        context.put8(at + AT_PP + slot, packed_pp(mon.pp[slot], mon.pp_ups[slot]));
    }
    context.put16(at + AT_OT_ID, mon.ot_id);
    context.put24(at + AT_EXP, mon.exp);
    for (int i = 0; const auto trained : TRAINED) {
        context.put16(at + AT_STAT_EXP + 2 * i++, mon.stat_exp.*trained);
    }
    context.put16(at + AT_DVS, mon.dvs);
    if (form.party) {
        Gen2SaveMon counted = mon;
        if (!counted.stats) {
            calc_stats(counted, context.data);
        }
        context.put8(at + AT_LEVEL, mon.level);
        for (int i = 0; const Stat stat : STORED_STATS) {
            context.put16(at + AT_STATS + 2 * i++, (*counted.stats)[stat]);
        }
    }
}

std::vector<Gen2SaveMon> Gen1SramMons::read_list(Gen1SramContext& context, int at,
                                                 const ListForm& form) {
    const int count = context.u8(at);
    if (count > form.capacity || context.u8(at + 1 + count) != LIST_END) {
        context.refuse(format_text("a Mirelk list holds %d entries or no end marker", count));
        return {};
    }
    std::vector<Gen2SaveMon> mons;
    for (int index = 0; index < count; ++index) {
        const int record = form.record(at, index);
        auto mon = read_mon(context, record, form);
        if (!mon) {
            return {};
        }
        if (context.u8(record) != context.u8(at + 1 + index)) {
            context.refuse("a Mirelk list names a species its struct does not hold");
            return {};
        }
        mon->original_trainer = read_name(context, form.trainer(at, index));
        mon->nickname = read_name(context, form.nickname(at, index));
        mons.push_back(std::move(*mon));
    }
    return mons;
}

void Gen1SramMons::write_list(Gen1SramContext& context, int at, const ListForm& form,
                              const std::vector<Gen2SaveMon>& mons) {
    Gen1SramContext there(context.raw, context.data);
    if (read_list(there, at, form) == mons && there.ok()) {
        return;
    }
    const int count = static_cast<int>(mons.size());
    context.put8(at, count);
    context.fill(at + 1, form.capacity + 1, LIST_END);
    context.fill(form.record(at, 0), form.capacity * form.record_size, 0);
    for (int index = 0; index < form.capacity; ++index) {
        const Gen2SaveMon* mon = index < count ? &mons[index] : nullptr;
        if (mon) {
            context.put8(at + 1 + index, context.index_of(mon->species));
            write_mon(context, form.record(at, index), form, *mon);
        }
        write_name(context, form.trainer(at, index), mon ? mon->original_trainer : "");
        write_name(context, form.nickname(at, index), mon ? mon->nickname : "");
    }
}

HallOfFame Gen1SramMons::read_hall(Gen1SramContext& context, int at, int wins) {
    HallOfFame teams;
    const int kept = std::min(wins, HallOfFameTeam::MAX_RECORDS_GEN1);
    for (int place = kept - 1; place >= 0; --place) {
        HallOfFameTeam& team = teams.emplace_back();
        team.win_count = wins - kept + place + 1;
        for (int index = 0; index < HallOfFameTeam::MAX_MONS; ++index) {
            const int entry = at + place * HALL_TEAM_SIZE + index * HALL_MON_SIZE;
            const int species = context.u8(entry);
            if (species == 0 || species == LIST_END) {
                break;
            }
            HallOfFameMon mon;
            mon.species = context.dex_of(species);
            if (mon.species == 0) {
                context.refuse(format_text(
                    "the Hall of Fame holds species $%02X, which no Velldex entry names", species));
                return {};
            }
            mon.level = context.u8(entry + HALL_LEVEL_AT);
            mon.nickname = read_name(context, entry + HALL_NAME_AT);
            team.mons.push_back(std::move(mon));
        }
    }
    return teams;
}

void Gen1SramMons::write_hall(Gen1SramContext& context, int at, int wins, const HallOfFame& teams) {
    Gen1SramContext there(context.raw, context.data);
    if (reads_the_same(read_hall(there, at, wins), teams) && there.ok()) {
        return;
    }
    int start = at + static_cast<int>(teams.size()) * HALL_TEAM_SIZE;
    for (const HallOfFameTeam& team : teams) {
        start -= HALL_TEAM_SIZE;
        context.fill(start, HALL_TEAM_SIZE, 0);
        int entry = start;
        for (const HallOfFameMon& mon : team.mons) {
            if (context.index_of(mon.species) == 0) {
                continue; // a mod's, which the cartridge does not know
            }
            context.put8(entry, context.index_of(mon.species));
            context.put8(entry + HALL_LEVEL_AT, mon.level);
            write_name(context, entry + HALL_NAME_AT, mon.nickname);
            entry += HALL_MON_SIZE;
        }
        if (entry < start + HALL_TEAM_SIZE) {
            context.put8(entry, LIST_END);
        }
    }
}

} // namespace tavrel
