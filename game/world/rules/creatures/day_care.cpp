/*
 * Runs the day care: guests come and go, gain experience as the player walks, and may produce an
 * egg. A deposited creature keeps its old level while steps raise its experience; the difference
 * gives the price and what it learns on its return. For eggs, init_breeding judges the pair and
 * stores a finished egg with a countdown, step counts down and decides when it is found, and
 * give_egg hands it over. Two flags in day_care_man mark these stages. The first generation has
 * its own step and visit, which use the man's slot alone.
 */
#include "game/world/rules/creatures/day_care.h"

#include "game/battle/rules/battle_habits.h"
#include "game/core/random.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/learnset.h"
#include "game/data/creatures/move_data.h"
#include "game/data/game_data.h"
#include "game/growth/experience.h"
#include "game/growth/held_item.h"
#include "game/growth/stored_mon.h"
#include "game/rom/rom_registry.h"
#include "game/save/save_data.h"
#include "game/world/state/creature_records.h"

namespace tavrel {

namespace {

constexpr int SPECIES_TUBRIK_F = 29, SPECIES_TUBRIK_M = 32;
constexpr int EGG_GROUP_NONE = 15;
constexpr int PRICE = 100, PRICE_PER_LEVEL = 100;
constexpr int FIRST_EGG_STEPS_MINIMUM = 150;
// A marker rather than a degree of liking: init_breeding refuses it just as it refuses 0.
constexpr int LIKE_TWINS = 255;

/// What an egg takes over from one parent, and what it keeps of its own.
constexpr int OWN_DVS = 0xF0F8, INHERITED_DVS = 0x0F07;

int growth_rate(const GameData& data, int species) {
    return data.creatures().species(species).growth_rate;
}

/// One more; at some heights the cartridge's test sends it back to its highest value.
int day_care_exp_after(int exp) {
    constexpr int MAX_DAY_CARE_EXP = 0x500000;
    // Experience is kept to 24 bits, so 0xFFFFFF is followed by 0.
    exp = (exp + 1) & 0xFFFFFF;
    // The test looks for a low half of zero, so 0x50FFFF goes back to 0x500000 while 0x500001
    // passes on.
    return (exp & 0xFFFF) == 0 && exp >= MAX_DAY_CARE_EXP ? MAX_DAY_CARE_EXP : exp;
}

bool is_morvip(const Gen2SaveMon& mon) {
    return mon.species == Gen2WorldDayCare::SPECIES_MORVIP;
}

Gender gender_of(const GameData& data, const Gen2SaveMon& mon) {
    return BattleMon::gender_for(data, mon.species, mon.dvs);
}

// A creature whose two groups are both EGG_GROUP_NONE breeds with nobody, not even with
// SPECIES_MORVIP. Otherwise that species fits any group, and other pairs need one group in common.
// Gender is left to compatibility.
bool groups_compatible(const GameData& data, const Gen2SaveMon& man, const Gen2SaveMon& lady) {
    const auto& first = data.creatures().species(man.species).egg_groups;
    const auto& second = data.creatures().species(lady.species).egg_groups;
    const auto breeds = [](const std::array<int, 2>& groups) {
        return groups != std::array{EGG_GROUP_NONE, EGG_GROUP_NONE};
    };
    return breeds(first) && breeds(second) &&
           (is_morvip(man) || is_morvip(lady) ||
            std::ranges::find_first_of(first, second) != first.end());
}

/// The two guests by what each gives to their egg.
struct Parents {
    // These refer to the guests themselves and must not outlive them.
    const Gen2SaveMon &mother, &father; ///< the father's moves are offered
    const Gen2SaveMon& shared;          ///< who must know a move that the egg would learn itself
    const Gen2SaveMon* morvip;          ///< gives its DVs; null: the parent of the other gender
};

// Expects a pair that compatibility has accepted: without a SPECIES_MORVIP, the lady is taken for
// the mother whenever the man's guest is not female.
Parents parents_of(const GameData& data, const Gen2SaveMon& man, const Gen2SaveMon& lady) {
    const auto is_female = [&](const Gen2SaveMon& mon) {
        return gender_of(data, mon) == Gender::FEMALE;
    };
    const Gen2SaveMon* morvip = is_morvip(man) ? &man : is_morvip(lady) ? &lady : nullptr;
    if (!morvip) {
        const bool man_is_mother = is_female(man);
        const Gen2SaveMon& mother = man_is_mother ? man : lady;
        return {mother, man_is_mother ? lady : man, mother, nullptr};
    }
    const Gen2SaveMon& other = morvip == &man ? lady : man;
    // The other parent decides the egg's species whatever its gender. If it is not female it is
    // also the father, so that its own moves are offered and not those of the SPECIES_MORVIP.
    return {other, is_female(other) ? *morvip : other, *morvip, morvip};
}

int egg_species(const GameData& data, int mother, Random& random) {
    using Gen2WorldDayCare::pre_evolution;
    // Two steps back reach the start of a line of three. pre_evolution returns a species without a
    // forerunner unchanged, so shorter lines come out right too.
    const int species = pre_evolution(data, pre_evolution(data, mother));
    // The byte is drawn for SPECIES_TUBRIK_F alone; half of its values turn the egg into the male
    // species.
    return species == SPECIES_TUBRIK_F && random.byte() >= 128 ? SPECIES_TUBRIK_M : species;
}

bool knows(const Gen2SaveMon& mon, int move) {
    return std::ranges::find(mon.moves, move) != mon.moves.end();
}

// The father's knowledge of the move is taken for granted, since make_egg offers his moves only.
// An egg move or a machine move needs nothing more; a move from the learnset must also be known by
// the shared parent.
bool inherits_move(const GameData& data, const Species& egg, int move, const Gen2SaveMon& shared) {
    const bool learns_later =
        std::ranges::find(egg.learnset, move, &LearnsetMove::move) != egg.learnset.end();
    return std::ranges::find(egg.egg_moves, move) != egg.egg_moves.end() ||
           (learns_later && knows(shared, move)) ||
           egg.learns_machine(data.moves().tmhm_number_for_move(move));
}

/// Into the first free slot; without one the oldest move goes.
void load_egg_move(Gen2SaveMon& egg, int move) {
    auto slot = std::ranges::find(egg.moves, 0);
    if (slot == egg.moves.end()) {
        // Moves 1, 2, 3, 4 become 2, 3, 4 and the new one. Only the move numbers shift, so PP must
        // be set afterwards, as make_egg does.
        std::shift_left(egg.moves.begin(), egg.moves.end(), 1);
        slot = egg.moves.end() - 1;
    }
    *slot = move;
}

// A SPECIES_MORVIP gives its DVs whatever the egg's gender. Without one, the gender of the rolled
// DVs picks the donor: a daughter takes from the father, a son from the mother, and an egg without
// gender keeps its roll whole.
int inherited_dvs(const GameData& data, int species, int rolled, const Parents& parents) {
    const Gen2SaveMon* donor = parents.morvip;
    if (!donor) {
        const Gender gender = BattleMon::gender_for(data, species, rolled);
        if (gender == Gender::NONE) {
            return rolled;
        }
        donor = gender == Gender::FEMALE ? &parents.father : &parents.mother;
    }
    // The two masks share no bit and together cover all sixteen. A roll of 0x1234 and a donor with
    // 0xABCD give 0x1030 | 0x0B05 = 0x1B35.
    return (rolled & OWN_DVS) | (donor->dvs & INHERITED_DVS);
}

/// What a guest that has grown a level or more takes home.
using CatchUp = void (*)(const GameData& data, Gen2SaveMon& mon, int previous_level);

/// It learns what it has missed; a full set of moves turns round, so that the oldest gives way.
void gen1_catch_up(const GameData& data, Gen2SaveMon& mon, int previous_level) {
    for (const LearnsetMove& row : data.creatures().species(mon.species).learnset) {
        // Stopping here relies on a learnset sorted by level.
        if (row.level > mon.level) {
            return;
        }
        if (row.level <= previous_level || knows(mon, row.move)) {
            continue;
        }
        int slot = static_cast<int>(std::ranges::find(mon.moves, 0) - mon.moves.begin());
        if (slot == Gen2SaveMon::MAX_MOVES) {
            // Swapping slot 0 with 3, 2 and 1 in turn makes b, c, d, a out of a, b, c, d. The
            // oldest move then stands last, where the new one replaces it.
            for (--slot; slot > 0; --slot) {
                mon.swap_move_slots(0, slot);
            }
            slot = Gen2SaveMon::MAX_MOVES - 1;
        }
        set_move(mon, data, slot, row.move);
    }
}

/// It also loses its ailments, and the experience above its level.
void gen2_catch_up(const GameData& data, Gen2SaveMon& mon, int previous_level) {
    // The copy is needed because moves may change their slots, and the PP ups have to be looked up
    // by move in the old order.
    const Gen2SaveMon before = mon;
    std::vector<int> moves(mon.moves.begin(), mon.moves.end());
    Gen2Learnset::fill_moves(data.creatures().species(mon.species).learnset, moves, mon.level,
                             previous_level);
    for (int slot = 0; slot < Gen2SaveMon::MAX_MOVES; ++slot) {
        const auto kept = std::ranges::find(before.moves, moves[slot]) - before.moves.begin();
        mon.moves[slot] = moves[slot];
        // A kept move brings its PP ups along, while a new move or an empty slot gets 0. Both
        // fields are written before max_pp reads the creature.
        mon.pp_ups[slot] =
            moves[slot] != 0 && kept < Gen2SaveMon::MAX_MOVES ? before.pp_ups[kept] : 0;
        mon.pp[slot] = max_pp(mon, data, slot);
    }
    mon.exp = Gen2Experience::total_exp_at(growth_rate(data, mon.species), mon.level, {});
    mon.status = Gen2Status::NONE;
}

CatchUp catch_up_of(const GameData& data) {
    return data.generation() == RomRegistry::GEN1 ? gen1_catch_up : gen2_catch_up;
}

} // namespace

// The first test that applies names the reason. The index is checked before the party is read with
// it, and mail matters only where held items work.
std::string_view Gen2WorldDayCare::deposit_refusal(const GameData& data, const Gen2SaveData& save,
                                                   int party_index) {
    if (save.party.size() < 2) {
        return "only_one_mon";
    }
    if (party_index < 0 || party_index >= static_cast<int>(save.party.size())) {
        return "oh_fine_then";
    }
    const Gen2SaveMon& mon = save.party[party_index];
    if (mon.is_egg) {
        return "cant_accept_egg";
    }
    if (save.others_all_fainted(party_index)) {
        return "last_healthy_mon";
    }
    const bool has_mail = BattleHabits::of(data).held_items_work && Gen2HeldItem::is_mail(mon.item);
    return has_mail ? "remove_mail" : "";
}

// Only the index is checked here, so deposit_refusal has to be asked beforehand. Later party
// members move up by one place, which makes indexes kept by the caller stale.
bool Gen2WorldDayCare::deposit(Gen2WorldState& state, Gen2SaveData& save, int slot,
                               int party_index) {
    if (party_index < 0 || party_index >= static_cast<int>(save.party.size())) {
        return false;
    }
    Gen2SaveMon mon = std::move(save.party[party_index]);
    save.party.erase(save.party.begin() + party_index);
    mon.stats.reset(); // reckoned anew when it returns
    set_day_care_mon(state, slot, std::move(mon));
    set_day_care_has_mon(state, slot, true);
    return true;
}

int Gen2WorldDayCare::grown_level(const GameData& data, const Gen2SaveMon& mon) {
    return Gen2Experience::level_for_exp(growth_rate(data, mon.species), mon.exp);
}

int Gen2WorldDayCare::level_growth(const GameData& data, const Gen2SaveMon& mon) {
    // The difference wraps as a byte: from 20 to 23 is 3, but one level less would be 255.
    return (grown_level(data, mon) - mon.level) & 0xFF;
}

int Gen2WorldDayCare::price_to_retrieve(int levels_grown) {
    // Three levels cost 100 + 300 = 400; even a guest that has not grown costs 100.
    return PRICE + PRICE_PER_LEVEL * (levels_grown & 0xFF);
}

// Gives nothing back and changes nothing if the slot is empty or the party full. No money is taken
// here; that is left to the caller.
std::optional<Gen2WorldDayCare::Retrieved> Gen2WorldDayCare::retrieve(Gen2WorldState& state,
                                                                      Gen2SaveData& save,
                                                                      const GameData& data,
                                                                      int slot) {
    if (!day_care_mon(state, slot) || save.party.size() >= Gen2SaveData::MAX_PARTY) {
        return std::nullopt;
    }
    Gen2SaveMon mon = *day_care_mon(state, slot);
    const int previous_level = std::exchange(mon.level, grown_level(data, mon));
    // This runs even without growth. The first generation then learns nothing, but the second
    // still refills PP and clears the status.
    catch_up_of(data)(data, mon, previous_level);
    // The stats were dropped at the deposit, so they are reckoned before the HP are filled, and
    // after the level has been raised.
    calc_stats(mon, data);
    mon.hp = max_hp(mon, data);
    // The size before push_back is the index of the newcomer, and its species is read before the
    // creature is moved away.
    const Retrieved retrieved{static_cast<int>(save.party.size()), mon.species, mon.level,
                              previous_level};
    save.party.push_back(std::move(mon));
    set_day_care_mon(state, slot, std::nullopt);
    set_day_care_has_mon(state, slot, false);
    return retrieved;
}

int Gen2WorldDayCare::compatibility(const GameData& data, const Gen2SaveMon& man,
                                    const Gen2SaveMon& lady) {
    if (!groups_compatible(data, man, lady)) {
        return 0;
    }
    const Gender first = gender_of(data, man), second = gender_of(data, lady);
    const bool opposite = first != Gender::NONE && second != Gender::NONE && first != second;
    // Without opposite genders, exactly one of the two must be a SPECIES_MORVIP.
    if (!opposite && is_morvip(man) == is_morvip(lady)) {
        return 0;
    }
    // Equal inheritable DVs are taken as a sign of kinship, whatever the species or trainer.
    if ((man.dvs & INHERITED_DVS) == (lady.dvs & INHERITED_DVS)) {
        return LIKE_TWINS;
    }
    // Four values can come out: 254 or 177 for the same species, 128 or 51 for different ones, the
    // lower of each pair when the trainer IDs agree.
    return (man.species == lady.species ? 254 : 128) - (man.ot_id == lady.ot_id ? 77 : 0);
}

// LIKE_TWINS is tested first, since 255 would also pass the test for 230. Of the values from
// compatibility, 254 appears to care, 177 and 128 are friendly and 51 shows interest.
std::string_view Gen2WorldDayCare::compatibility_text_key(int value) {
    return value == LIKE_TWINS ? "brimming_with_energy"
           : value == 0        ? "no_interest"
           : value >= 230      ? "appears_to_care"
           : value >= 70       ? "friendly"
                               : "shows_interest";
}

// Searches the species in order of number and takes the first that evolves into this one. If there
// is none, the species itself comes back, so the result can be passed in again.
int Gen2WorldDayCare::pre_evolution(const GameData& data, int species) {
    for (int number = 1; number <= data.creatures().species_count(); ++number) {
        const auto& rows = data.creatures().species(number).evolutions;
        if (std::ranges::find(rows, species, &Evolution::target) != rows.end()) {
            return number;
        }
    }
    return species;
}

Gen2SaveMon Gen2WorldDayCare::make_egg(const GameData& data, const Gen2SaveMon& man,
                                       const Gen2SaveMon& lady, const Gen2SaveData& player,
                                       Random& random) {
    const Parents parents = parents_of(data, man, lady);
    Gen2SaveMon egg;
    egg.species = egg_species(data, parents.mother.species, random);
    const Species& species = data.creatures().species(egg.species);
    egg.is_egg = true;
    egg.nickname = "EGG";
    egg.original_trainer = player.player_name;
    egg.ot_id = player.player_id;
    egg.level = EGG_LEVEL;
    for (const int move : Gen2Learnset::moves_at_level(species.learnset, EGG_LEVEL)) {
        load_egg_move(egg, move);
    }
    for (const int move : parents.father.moves) {
        // Moves fill the slots from the front, so the first empty one ends the list.
        if (move == 0) {
            break;
        }
        if (!knows(egg, move) && inherits_move(data, species, move, parents.shared)) {
            load_egg_move(egg, move);
        }
    }
    // PP wait until the last move is loaded, because load_egg_move may shift the slots.
    for (int slot = 0; slot < Gen2SaveMon::MAX_MOVES; ++slot) {
        egg.pp[slot] = max_pp(egg, data, slot);
    }
    egg.exp = Gen2Experience::total_exp_at(species.growth_rate, EGG_LEVEL, {});
    // Each declarator is finished before the next, so the high byte is drawn first.
    const int high = random.byte(), low = random.byte();
    egg.dvs = inherited_dvs(data, egg.species, high << 8 | low, parents);
    // While it is an egg, this field holds the cycles left to hatch, not fondness.
    egg.happiness = species.hatch_cycles;
    return egg;
}

bool Gen2WorldDayCare::init_breeding(Gen2WorldState& state, const GameData& data,
                                     const Gen2SaveData& player, Random& random) {
    if (state.values().day_care_man & DAY_CARE_MAN_HAS_EGG) {
        return false; // it stays that egg, whoever comes or goes
    }
    const auto& man = day_care_mon(state, WorldValues::SLOT_MAN);
    const auto& lady = day_care_mon(state, WorldValues::SLOT_LADY);
    const int liking = man && lady ? compatibility(data, *man, *lady) : 0;
    if (liking == 0 || liking == LIKE_TWINS) {
        return false;
    }
    // Bytes below 150 are drawn again, so the first countdown lasts 150 to 255 steps.
    const int steps = draw_until([&] { return random.byte(); },
                                 [](int byte) { return byte >= FIRST_EGG_STEPS_MINIMUM; })
                          .value_or(FIRST_EGG_STEPS_MINIMUM);
    // The egg is made in full now, so its species, moves and DVs are settled long before step
    // finds it.
    Gen2SaveMon egg = make_egg(data, *man, *lady, player, random);
    state.change([&](WorldValues& values) {
        values.day_care_man = values.day_care_man | DAY_CARE_MAN_COMPATIBLE;
        values.steps_to_egg = steps;
        values.day_care_egg = std::move(egg);
        return true;
    });
    return true;
}

bool Gen2WorldDayCare::step(Gen2WorldState& state, const GameData& data, Random& random) {
    bool found = false;
    state.change([&](WorldValues& values) {
        for (auto& mon : values.day_care_mons) {
            // A guest deposited at the highest level gains nothing. Others gain one point a step,
            // and their level field stays as it was.
            if (mon && mon->level < Gen2Experience::MAX_LEVEL) {
                mon->exp = day_care_exp_after(mon->exp);
            }
        }
        if (!(values.day_care_man & DAY_CARE_MAN_COMPATIBLE)) {
            return false;
        }
        values.steps_to_egg = values.steps_to_egg - 1;
        if (values.steps_to_egg > 0) {
            return false;
        }
        // Set before the chance is tried, so that a failure waits up to 255 steps for the next
        // attempt; a 0 tries again on the very next step.
        values.steps_to_egg = random.byte();
        const auto& [man, lady] = values.day_care_mons;
        const int liking = man && lady ? compatibility(data, *man, *lady) : 0;
        // Out of 256, a liking of 254 gives 80, 177 gives 40, 128 gives 30 and 51 gives 10.
        const int chance = liking >= 230 ? 80 : liking >= 170 ? 40 : liking >= 110 ? 30 : 10;
        found = random.byte() < chance;
        if (found) {
            // Trading one flag for the other ends the countdown and keeps init_breeding from
            // replacing the egg until give_egg has cleared it.
            values.day_care_man =
                (values.day_care_man & ~DAY_CARE_MAN_COMPATIBLE) | DAY_CARE_MAN_HAS_EGG;
        }
        return found;
    });
    return found;
}

// Returns the egg's party index, or -1 without an egg or room. The stored egg exists from
// init_breeding on, so callers go by the DAY_CARE_MAN_HAS_EGG flag to know that it has been found.
int Gen2WorldDayCare::give_egg(Gen2WorldState& state, Gen2SaveData& save) {
    const auto& egg = state.values().day_care_egg;
    if (!egg || save.party.size() >= Gen2SaveData::MAX_PARTY) {
        return -1;
    }
    // Copied into the party before the reset, since egg refers to the stored one.
    save.party.push_back(*egg);
    state.change([](WorldValues& values) {
        values.day_care_egg.reset();
        values.day_care_man = values.day_care_man & ~DAY_CARE_MAN_HAS_EGG;
        return true;
    });
    return static_cast<int>(save.party.size()) - 1;
}

// Unlike step, this has no check for the highest level; gen1_visit trims the surplus.
void Gen2WorldDayCare::gen1_step(Gen2WorldState& state) {
    state.change([](WorldValues& values) {
        if (auto& mon = values.day_care_mons[WorldValues::SLOT_MAN]) {
            mon->exp = day_care_exp_after(mon->exp);
        }
        return false;
    });
}

std::optional<Gen2WorldDayCare::Visit> Gen2WorldDayCare::gen1_visit(Gen2WorldState& state,
                                                                    const GameData& data) {
    const auto& mon = day_care_mon(state, WorldValues::SLOT_MAN);
    if (!mon) {
        return std::nullopt;
    }
    const int level = grown_level(data, *mon);
    if (level == Gen2Experience::MAX_LEVEL) {
        Gen2SaveMon grown = *mon;
        // Experience beyond the highest level is cut back to what that level needs. The level
        // field is left alone, so growth is still counted from the deposit.
        grown.exp = Gen2Experience::total_exp_at(growth_rate(data, mon->species), level, {});
        set_day_care_mon(state, WorldValues::SLOT_MAN, std::move(grown));
    }
    // Held at 0, where level_growth would wrap to a large number and raise the price.
    const int growth = std::max(level - mon->level, 0);
    return Visit{level, growth, price_to_retrieve(growth), mon->species, display_name(*mon, data)};
}

} // namespace tavrel
