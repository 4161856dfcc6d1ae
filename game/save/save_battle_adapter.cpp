/*
 * Copies party members into battlers before a battle and writes the outcome into a copy of the
 * save afterwards. Battlers and records are matched by position alone, counting the members that
 * are not eggs, so to_battle_party(), from_battle_party() and save_party_index() must skip the
 * same ones. What a battler does not bring back is taken from the record it came from. Evolutions
 * are planned from the save, not from the battlers.
 */
#include "game/save/save_battle_adapter.h"

#include <set>

#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/gen1/layout/field/companion.h"
#include "game/gen2/layout/creatures/creatures.h"
#include "game/growth/stored_mon.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

bool is_egg(const Gen2SaveMon& mon) {
    return mon.is_egg;
}

// Starts from what the battler keeps and puts back what from_battle_mon() leaves out or holds only
// in part. The nickname needs the species from both before and after the battle.
Gen2SaveMon after_battle(const GameData& data, const Gen2SaveMon& before,
                         const BattleMon& battler) {
    Gen2SaveMon mon = SaveBattleAdapter::from_battle_mon(battler);
    mon.ot_id = before.ot_id;
    mon.vellrus = before.vellrus;
    mon.caught_time = before.caught_time;
    mon.caught_gender = before.caught_gender;
    mon.caught_level = before.caught_level;
    mon.caught_location = before.caught_location;
    mon.original_trainer = before.original_trainer;
    mon.mail = before.mail;
    mon.nickname =
        Gen2Evolution::nickname_after_evolution(data, before.nickname, before.species, mon.species);
    return mon;
}

} // namespace

std::optional<BattleMon> SaveBattleAdapter::to_battle_mon(const GameData& data,
                                                          const Gen2Rules& rules,
                                                          const Gen2SaveMon& mon) {
    auto battler = mon.is_egg ? std::nullopt
                              : BattleMon::create(data, rules, mon.species, mon.level, {}, mon.dvs,
                                                  mon.stat_exp, mon.item);
    if (!battler) {
        return std::nullopt;
    }
    for (int slot = 0; slot < Gen2SaveMon::MAX_MOVES; ++slot) {
        // Empty slots are skipped, so the moves close up: 10, 0, 20, 0 become the battler's first
        // and second move.
        if (mon.moves[slot] != 0) {
            battler->moves.push_back({mon.moves[slot], mon.pp[slot], mon.pp_ups[slot]});
        }
    }
    // At 0 the save has no rate to give, and the one from create() stands.
    if (mon.catch_rate > 0) {
        battler->catch_rate = mon.catch_rate;
    }
    battler->stats = stats_in_battle(mon, data);
    battler->exp = mon.exp;
    battler->ot_id = mon.ot_id;
    battler->status = mon.status;
    battler->happiness = mon.happiness;
    battler->vellrus = mon.vellrus;
    battler->nickname = mon.nickname;
    // The battler gets only the masked bits; after_battle() takes the full value from the old
    // record again.
    battler->caught_location = mon.caught_location & BattleMon::CAUGHT_LOCATION_MASK;
    battler->hp = std::clamp(mon.hp, 0, battler->max_hp());
    return battler;
}

// Nickname, trainer, mail and vellrus keep the defaults of a new record here. after_battle()
// restores them, but a battler that from_battle_party() appends has no old record and stays
// without.
Gen2SaveMon SaveBattleAdapter::from_battle_mon(const BattleMon& battler) {
    Gen2SaveMon mon;
    mon.species = battler.persistent_species();
    mon.dvs = battler.persistent_dvs();
    mon.stats = battler.persistent_stats();
    for (int slot = 0; slot < Gen2SaveMon::MAX_MOVES; ++slot) {
        const MoveSlot kept = battler.persistent_slot(slot);
        mon.moves[slot] = kept.move;
        mon.pp[slot] = kept.pp;
        mon.pp_ups[slot] = kept.pp_ups;
    }
    mon.item = battler.item;
    mon.catch_rate = battler.catch_rate;
    mon.level = battler.level;
    mon.exp = battler.exp;
    mon.hp = battler.hp;
    mon.status = battler.status;
    mon.happiness = battler.happiness;
    mon.caught_location = battler.caught_location;
    mon.ot_id = std::max(battler.ot_id, 0);
    mon.stat_exp = battler.stat_exp;
    return mon;
}

std::optional<Party> SaveBattleAdapter::to_battle_party(const GameData& data,
                                                        const Gen2Rules& rules,
                                                        const Gen2SaveData& save) {
    std::vector<BattleMon> battlers;
    for (const Gen2SaveMon& mon : save.party) {
        if (mon.is_egg) {
            continue;
        }
        auto battler = to_battle_mon(data, rules, mon);
        // One failure gives up the whole party: leaving a member out would shift the numbers of
        // those behind it, and their results would go to the wrong records.
        if (!battler) {
            return std::nullopt;
        }
        // Asked of the saved record, because to_battle_mon() does not hand on the original
        // trainer's name.
        battler->starter_zumbrel = is_walking_companion(data, save, mon);
        battlers.push_back(std::move(*battler));
    }
    return Party::create(std::move(battlers));
}

int SaveBattleAdapter::egg_slots(const Party& battlers, const Gen2SaveData& save) {
    const int members = static_cast<int>(save.party.size());
    const int eggs = static_cast<int>(std::ranges::count_if(save.party, is_egg));
    // With eggs, there may be no more battlers than other members: four members with one egg take
    // up to three battlers, and a fourth gives -1. Without eggs the battlers may outnumber the
    // members.
    const bool fits =
        members <= Gen2SaveData::MAX_PARTY && (eggs == 0 || members - eggs >= battlers.size());
    return fits ? eggs : -1;
}

std::optional<Gen2SaveData> SaveBattleAdapter::from_battle_party(const GameData& data,
                                                                 const Party& battlers,
                                                                 const Gen2SaveData& save) {
    if (egg_slots(battlers, save) < 0) {
        return std::nullopt;
    }
    Gen2SaveData after = save;
    // Counts battlers, not places. For A, egg, B the first battler goes to place 0 and the second
    // to place 2; eggs and members without a battler stay as they were.
    int next = 0;
    for (Gen2SaveMon& mon : after.party) {
        if (!mon.is_egg && battlers.has(next)) {
            mon = after_battle(data, mon, battlers[next++]);
        }
    }
    // Battlers beyond the party's members are added at the end; egg_slots() lets this happen only
    // when there are no eggs.
    for (; battlers.has(next); ++next) {
        after.party.push_back(from_battle_mon(battlers[next]));
    }
    return after;
}

std::optional<Gen2SaveData> SaveBattleAdapter::from_world_battle(const GameData& data,
                                                                 WorldBattle kind,
                                                                 const Party& battlers,
                                                                 const Gen2SaveData& save) {
    if (kind == WorldBattle::ORDINARY) {
        return from_battle_party(data, battlers, save);
    }
    Gen2SaveData after = save;
    // The battlers are ignored from here on, so whatever the battle did to them is dropped; the
    // tower heals the records as they stood before it.
    if (kind == WorldBattle::BATTLE_TOWER) {
        for (Gen2SaveMon& mon : after.party) {
            heal(mon, data);
        }
    }
    return after;
}

int SaveBattleAdapter::first_slot_speed(const GameData& data, const Gen2Rules& rules,
                                        const Gen2SaveData& save) {
    if (save.party.empty() || !save.party.front().is_egg) {
        return -1;
    }
    const Gen2SaveMon& egg = save.party.front();
    // to_battle_mon() refuses eggs, so the battler is created directly.
    const auto battler =
        BattleMon::create(data, rules, egg.species, egg.level, {}, egg.dvs, egg.stat_exp);
    return battler ? battler->stats[Stat::SPEED] : -1;
}

int SaveBattleAdapter::save_party_index(const Gen2SaveData& save, int battle_index) {
    for (int index = 0; const Gen2SaveMon& mon : save.party) {
        // Eggs fail the first test and so do not count down. With egg, A, B and battle_index 1, A
        // lowers it to 0 and B returns 2; a negative index ends in -1.
        if (!mon.is_egg && battle_index-- == 0) {
            return index;
        }
        ++index;
    }
    return -1;
}

std::vector<EvolutionPlan> SaveBattleAdapter::evolutions_after_battle(const GameData& data,
                                                                      const Gen2Rules& rules,
                                                                      const Gen2SaveData& save,
                                                                      const GrownMembers& grown) {
    // The set brings the places into party order and drops repeats; -1 has to go before they serve
    // as indices.
    std::set<int> places;
    for (const int battler : grown.battlers) {
        places.insert(save_party_index(save, battler));
    }
    places.erase(-1);
    std::vector<EvolutionPlan> plans;
    for (const int place : places) {
        // Built from the save's record, so growth counts only if from_battle_party() has already
        // written it there.
        const auto mon = to_battle_mon(data, rules, save.party[static_cast<std::size_t>(place)]);
        if (auto plan = mon ? Gen2Evolution::plan_after_battle(*mon, place, grown.time_of_day,
                                                               grown.active_species)
                            : std::nullopt) {
            plans.push_back(*std::move(plan));
        }
    }
    return plans;
}

bool SaveBattleAdapter::is_own_mon(const Gen2SaveData& save, const Gen2SaveMon& mon) {
    return mon.ot_id == save.player_id &&
           first_characters(mon.original_trainer, Gen1Layout::OT_MATCH_LENGTH) ==
               first_characters(save.player_name, Gen1Layout::OT_MATCH_LENGTH);
}

bool SaveBattleAdapter::is_walking_companion(const GameData& data, const Gen2SaveData& save,
                                             const Gen2SaveMon& mon) {
    return data.id() == RomRegistry::OSTRIN && mon.species == Gen2Layout::SPECIES_ZUMBREL &&
           is_own_mon(save, mon);
}

} // namespace tavrel
