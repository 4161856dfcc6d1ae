/*
 * Creates a creature for battle and keeps its health, growth and identity consistent afterwards.
 * Stats are derived from species, DVs, training and level, so recalculate() has to follow a change
 * to any of these. Growth rate, gender and yields are read from the lasting form, while types and
 * name_text() follow the form currently worn. When the creature leaves the field, reset_volatile()
 * drops the passing state, and apply_passed_state() puts a captured baton onto a battler.
 */
#include "game/growth/battle_mon.h"

#include "game/core/random.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/growth/experience.h"
#include "game/growth/growth_habits.h"
#include "game/growth/stored_mon.h"
#include "game/options/rules.h"

namespace tavrel {

namespace {

constexpr int GENDER_F0 = 0, GENDER_F100 = 254;

} // namespace

std::optional<BattleMon> BattleMon::create(const GameData& data, const Gen2Rules& rules,
                                           int species, int level, std::span<const int> moves,
                                           int dvs, const StatExp& stat_exp, int item) {
    const Species& row = data.creatures().species(species);
    if (row.number == 0) {
        return std::nullopt;
    }
    BattleMon mon;
    mon.data = &data;
    mon.species = species;
    mon.level = std::max(level, 1);
    mon.dvs = dvs;
    mon.stat_exp = stat_exp;
    mon.item = item;
    // Moves beyond MAX_MOVES are dropped, as the slots have no room for more.
    for (const int move : moves.first(std::min<std::size_t>(moves.size(), MAX_MOVES))) {
        mon.moves.push_back({move});
    }
    mon.catch_rate = kept_catch_rate(data, species);
    // The order matters: max_hp() reads the stats set here, and recalculate() only ever lowers HP,
    // so the HP, still 0, are filled afterwards.
    mon.recalculate();
    mon.hp = mon.max_hp();
    mon.restore_pp();
    mon.exp = Gen2Experience::total_exp_at(mon.growth_rate(), mon.level, rules);
    return mon;
}

int BattleMon::random_dvs(Random& random) {
    int dvs = 0;
    for (int i = 0; i < 4; ++i) {
        // Four bits for each draw, the first ending up highest: 1, 2, 3, 4 gives 0x1234.
        dvs = dvs << 4 | random.between(0, Gen2Stats::MAX_DV);
    }
    return dvs;
}

const GrowthHabits& BattleMon::habits() const {
    return GrowthHabits::of(*data);
}

void BattleMon::cure_confusion() {
    clear(Gen2Substatus::CONFUSED);
    confusion_turns = 0;
}

int BattleMon::take_damage(int amount) {
    // The inner max keeps the upper bound from falling below 0, which std::clamp requires. A hit
    // of 30 on 12 HP takes and returns 12; a negative amount takes nothing.
    const int taken = std::clamp(amount, 0, std::max(hp, 0));
    hp -= taken;
    return taken;
}

int BattleMon::heal(int amount) {
    const int added = std::clamp(amount, 0, std::max(max_hp() - hp, 0));
    hp += added;
    return added;
}

void BattleMon::restore_health() {
    hp = max_hp();
    status = Gen2Status::NONE;
    restore_pp();
}

// Works from the species and DVs of the current form, not the lasting ones. HP are capped at the
// new maximum but never raised; level_up() adds the difference itself.
void BattleMon::recalculate() {
    stats = Gen2Stats::all_stats(data->creatures().species(species).stats, dvs, stat_exp, level);
    hp = std::min(hp, max_hp());
    gen1_renew_stats();
}

void BattleMon::level_up() {
    if (level >= Gen2Experience::MAX_LEVEL) {
        return;
    }
    const int before = max_hp();
    ++level;
    recalculate();
    // With 20 of 50 HP and a new maximum of 53, the creature has 23 and still lacks 30.
    hp += max_hp() - before;
}

void BattleMon::gain_exp(int amount) {
    // Experience stops at the total for the highest level. The level itself is left alone;
    // level_for_exp() tells which one the new total has reached.
    const int most = Gen2Experience::total_exp_at(growth_rate(), Gen2Experience::MAX_LEVEL, {});
    exp = std::clamp(exp + amount, 0, most);
}

void BattleMon::gain_stat_exp(const StatExp& gains) {
    const auto train = [](int& trained, int gain) {
        trained = std::clamp(trained + gain, 0, Gen2Stats::MAX_STAT_EXP);
    };
    train(stat_exp.hp, gains.hp);
    train(stat_exp.attack, gains.attack);
    train(stat_exp.defense, gains.defense);
    train(stat_exp.speed, gains.speed);
    train(stat_exp.special, gains.special);
}

int BattleMon::level_for_exp() const {
    return Gen2Experience::level_for_exp(growth_rate(), exp);
}

int BattleMon::growth_rate() const {
    return data->creatures().species(persistent_species()).growth_rate;
}

int BattleMon::base_exp() const {
    return data->creatures().species(persistent_species()).base_exp;
}

StatExp BattleMon::base_stat_exp_shape() const {
    const StatValues& base = data->creatures().species(persistent_species()).stats;
    // Training knows a single special value, which is taken from the base special attack.
    return {base[Stat::HP], base[Stat::ATTACK], base[Stat::DEFENSE], base[Stat::SPEED],
            base[Stat::SP_ATTACK]};
}

Gender BattleMon::gender() const {
    return gender_for(*data, persistent_species(), persistent_dvs());
}

Gender BattleMon::gender_for(const GameData& data, int species, int dvs) {
    const int ratio = data.creatures().species(species).gender_ratio;
    switch (ratio) {
        case Species::GENDERLESS:
            return Gender::NONE;
        case GENDER_F0:
            return Gender::MALE;
        case GENDER_F100:
            return Gender::FEMALE;
        default:
            break;
    }
    // The attack DV forms the high four bits and the speed DV the low ones: 7 and 15 give 127,
    // which is female at a ratio of 127 and male at 126. The fixed ratios are settled before this,
    // because 255 would still exceed 254 and 0 does not exceed 0.
    const int value = Gen2Stats::attack_dv(dvs) << 4 | Gen2Stats::speed_dv(dvs);
    return value > ratio ? Gender::MALE : Gender::FEMALE;
}

std::string_view BattleMon::gender_glyph(Gender gender) {
    switch (gender) {
        case Gender::MALE:
            return "♂";
        case Gender::FEMALE:
            return "♀";
        default:
            return " ";
    }
}

std::string_view BattleMon::gender_name(Gender gender) {
    static constexpr std::string_view NAMES[] = {"male", "female", "genderless"};
    // Indexed by the enum's value, so the names must keep the order of Gender.
    return NAMES[static_cast<std::size_t>(gender)];
}

std::array<int, 2> BattleMon::types() const {
    // Types set during battle take precedence over those of the species until reset_volatile()
    // clears them.
    return battle_types ? *battle_types : data->creatures().species(species).types;
}

bool BattleMon::has_type(int type) const {
    const auto own = types();
    return own[0] == type || own[1] == type;
}

std::string BattleMon::name_text() const {
    return data->creatures().species(species).name;
}

std::string BattleMon::display_name() const {
    return nickname.empty() ? data->creatures().species(persistent_species()).name : nickname;
}

void BattleMon::reset_volatile() {
    restore_transform();
    restore_mimic();
    release_stats();
    battle_types.reset();
    gen1_stats.reset();
    // Assigning through the base class resets just that part to its defaults, such as -1 for the
    // disabled and encored slots, and leaves HP, experience and stages untouched.
    static_cast<PassedState&>(*this) = {};
    static_cast<FieldState&>(*this) = {};
}

// Takes over stages and PassedState only; FieldState stays as it is. The baton must be captured
// before its giver goes through reset_volatile(), which wipes the state it copies.
void BattleMon::apply_passed_state(const Baton& baton) {
    stages = baton.stages;
    static_cast<PassedState&>(*this) = baton.state;
}

} // namespace tavrel
