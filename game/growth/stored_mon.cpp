/*
 * Works out the names, stats, HP and PP of a creature in a save and changes it when it is healed,
 * given a move or boxed. Its stats are optional: stats_in_battle uses the stored ones if complete
 * and otherwise reckons them afresh, and max_hp, heal and boxed depend on that. GrowthHabits
 * decides whether boxes heal and whether catching rates are kept.
 */
#include "game/growth/stored_mon.h"

#include "game/core/numbers.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/move_data.h"
#include "game/data/game_data.h"
#include "game/gen1/layout/editions.h"
#include "game/growth/growth_habits.h"
#include "game/growth/stats.h"
#include "game/growth/status.h"

namespace tavrel {

namespace {

constexpr const char* UNNAMED = "UNKNOWN";

void refill_pp(Gen2SaveMon& mon, const GameData& data) {
    for (int slot = 0; slot < Gen2SaveMon::MAX_MOVES; ++slot) {
        mon.pp[slot] = max_pp(mon, data, slot);
    }
}

} // namespace

std::string display_name(const Gen2SaveMon& mon, const GameData& data) {
    if (!mon.nickname.empty()) {
        return mon.nickname;
    }
    const std::string& name = data.creatures().species(mon.species).name;
    return name.empty() ? UNNAMED : name;
}

std::string species_name(const Gen2SaveMon& mon, const GameData& data) {
    return mon.is_egg ? "EGG" : data.creatures().species(mon.species).name;
}

void calc_stats(Gen2SaveMon& mon, const GameData& data) {
    const Species& species = data.creatures().species(mon.species);
    mon.stats = Gen2Stats::all_stats(species.stats, mon.dvs, mon.stat_exp, mon.level);
}

StatValues stats_in_battle(const Gen2SaveMon& mon, const GameData& data) {
    // One missing value is enough to reckon all of them again. The result is not written back;
    // calc_stats does that.
    if (mon.stats && !is_one_of(MISSING_STAT, mon.stats->values)) {
        return *mon.stats;
    }
    const Species& species = data.creatures().species(mon.species);
    return Gen2Stats::all_stats(species.stats, mon.dvs, mon.stat_exp, mon.level);
}

int max_hp(const Gen2SaveMon& mon, const GameData& data) {
    return stats_in_battle(mon, data)[Stat::HP];
}

int max_pp(const Gen2SaveMon& mon, const GameData& data, int slot) {
    // The slot is checked before it is used as an index. Move 0 marks an empty slot and has no PP,
    // so refill_pp sets such slots to 0.
    if (slot < 0 || slot >= Gen2SaveMon::MAX_MOVES || mon.moves[slot] == 0) {
        return 0;
    }
    return data.moves().move_max_pp(mon.moves[slot], mon.pp_ups[slot]);
}

void set_move(Gen2SaveMon& mon, const GameData& data, int slot, int move) {
    mon.moves[slot] = move;
    // Cleared before max_pp reads it, or the new move would get the maximum raised by the old
    // move's PP ups.
    mon.pp_ups[slot] = 0;
    mon.pp[slot] = max_pp(mon, data, slot);
}

bool has_fainted(const Gen2SaveMon& mon) {
    return !mon.is_egg && mon.hp <= 0;
}

void heal(Gen2SaveMon& mon, const GameData& data) {
    if (!mon.is_egg) {
        mon.status = Gen2Status::NONE;
        mon.hp = max_hp(mon, data);
        refill_pp(mon, data);
    }
}

void boxed(Gen2SaveMon& mon, const GameData& data) {
    if (GrowthHabits::of(data).boxes_heal) {
        mon.status = Gen2Status::NONE;
        // An egg is kept at 0 HP, which has_fainted does not count as fainted.
        mon.hp = mon.is_egg ? 0 : max_hp(mon, data);
    }
}

void deposited(Gen2SaveMon& mon, const GameData& data) {
    // Has to come before boxed: without stored stats, max_hp reckons from current training, so the
    // HP filled in there match the new maximum. Where boxes do not heal, this is the only change,
    // and HP and PP stay as they were.
    mon.stats.reset();
    if (GrowthHabits::of(data).boxes_heal) {
        refill_pp(mon, data);
        boxed(mon, data);
    }
}

int kept_catch_rate(const GameData& data, int species) {
    return GrowthHabits::of(data).catching_rates_are_kept
               ? Gen1Layout::stored_catch_rate(data.id(), species,
                                               data.creatures().species(species).catch_rate)
               : 0;
}

} // namespace tavrel
