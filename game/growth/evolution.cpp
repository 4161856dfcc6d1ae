/*
 * Finds the evolution that a battler is due and carries it out. The searches by level, item and
 * trade go through the species' rows in table order, and the first that fits wins. plan turns such
 * a row into what the screen needs and changes nothing; evolve alone changes the battler.
 */
#include "game/growth/evolution.h"

#include "game/core/numbers.h"
#include "game/core/text.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/gen2/layout/creatures/creatures.h"
#include "game/growth/growth_habits.h"
#include "game/growth/item_roles.h"

namespace tavrel::Gen2Evolution {

namespace {

using namespace Gen2Layout;

constexpr int HAPPY = 220;
constexpr int NO_ITEM = 255;

const std::vector<Evolution>& rows_of(const BattleMon& mon) {
    return mon.data->creatures().species(mon.species).evolutions;
}

// The pointer leads into the species' own rows, so it holds only as long as the game data does.
template <typename Fits>
const Evolution* first_row(const BattleMon& mon, Fits fits) {
    const auto& rows = rows_of(mon);
    const auto found = std::ranges::find_if(rows, fits);
    return found == rows.end() ? nullptr : &*found;
}

// TRIGGER_MORNDAY takes anything but night, so a time_of_day that is no proper time, such as -1,
// passes too.
bool is_time(int trigger, int time_of_day) {
    return trigger == TRIGGER_ANYTIME || (trigger == TRIGGER_MORNDAY && time_of_day != NIGHT) ||
           (trigger == TRIGGER_NITE && time_of_day == NIGHT);
}

// Compares the stats themselves rather than stat(), so stages, badges and ailments have no say.
bool stats_fit(const BattleMon& mon, int condition) {
    const int attack = mon.stats[Stat::ATTACK], defense = mon.stats[Stat::DEFENSE];
    return (condition == ATTACK_OVER_DEFENSE && attack > defense) ||
           (condition == ATTACK_UNDER_DEFENSE && attack < defense) ||
           (condition == ATTACK_EQUALS_DEFENSE && attack == defense);
}

bool is_due(const BattleMon& mon, const Evolution& row, int time_of_day) {
    switch (row.method) {
        case EVOLVE_LEVEL:
            // A level already passed still counts: a row for 16 is due at 18, for instance after a
            // stopped evolution.
            return mon.level >= row.parameter;
        case EVOLVE_HAPPINESS:
            return mon.happiness >= HAPPY && is_time(row.parameter, time_of_day);
        case EVOLVE_STAT:
            return mon.level >= row.parameter && stats_fit(mon, row.condition);
        default:
            // Rows for items and trades are never due by growing; item_evolution and
            // trade_evolution look for them.
            return false;
    }
}

} // namespace

const Evolution* level_evolution(const BattleMon& mon, int time_of_day) {
    // A held item that stops evolution beats every row here and in trades; item_evolution does not
    // ask about it.
    if (stops_evolution(*mon.data, mon.item)) {
        return nullptr;
    }
    return first_row(mon, [&](const Evolution& row) { return is_due(mon, row, time_of_day); });
}

const Evolution* item_evolution(const BattleMon& mon, int item) {
    return first_row(mon, [item](const Evolution& row) {
        return row.method == EVOLVE_ITEM && row.parameter == item;
    });
}

TradeEvolution trade_evolution(const BattleMon& mon, bool time_capsule) {
    if (stops_evolution(*mon.data, mon.item)) {
        return {};
    }
    for (const Evolution& row : rows_of(mon)) {
        if (row.method != EVOLVE_TRADE) {
            continue;
        }
        // Such a row fits whatever is held, even through a time capsule, and the 0 tells the
        // caller that no item is used up.
        if (row.parameter == NO_ITEM) {
            return {&row, 0};
        }
        if (row.parameter == mon.item && !time_capsule) {
            return {&row, mon.item};
        }
    }
    return {};
}

const Evolution* tarsel_miravo_stone_row(const BattleMon& mon, int active_species) {
    if (!mon.habits().battlers_pass_for_stones || active_species <= 0) {
        return nullptr;
    }
    // The battler's index stands in for an item number: an index of 10 fits an EVOLVE_ITEM row
    // whose parameter is 10.
    return item_evolution(mon, mon.data->creatures().species(active_species).index);
}

bool is_stone(const GameData& data, int item) {
    return is_one_of(item, GrowthHabits::of(data).stones);
}

bool evolve(BattleMon& mon, int target) {
    if (target <= 0 || target == mon.species || mon.data->creatures().species(target).number == 0) {
        return false;
    }
    // Taken before recalculate changes the maximum: 30 of 50 HP lack 20, so a new maximum of 65
    // gives 45.
    const int lacking = mon.max_hp() - mon.hp;
    mon.species = target;
    // Types set during a battle would otherwise outlive the old species.
    mon.battle_types.reset();
    mon.recalculate();
    mon.hp = std::clamp(mon.max_hp() - lacking, 0, mon.max_hp());
    return true;
}

std::string nickname_after_evolution(const GameData& data, const std::string& nickname,
                                     int old_species, int new_species) {
    const std::string& old_name = data.creatures().species(old_species).name;
    const std::string& new_name = data.creatures().species(new_species).name;
    // An empty nickname counts as the species' name. A new species without a name leaves the
    // nickname alone.
    const bool keeps = old_species == new_species || new_name.empty() ||
                       (!nickname.empty() && nickname != old_name);
    return keeps ? nickname : new_name;
}

std::string evolving_text(std::string_view name) {
    return "What? " + std::string(name) + " is evolving!";
}

std::string evolved_text(std::string_view name, std::string_view new_species) {
    return "Congratulations! Your " + std::string(name) + " evolved into " +
           std::string(new_species) + "!";
}

std::string stopped_evolving_text(std::string_view name) {
    return "Huh? " + std::string(name) + " stopped evolving!";
}

std::optional<EvolutionPlan> plan(const BattleMon& mon, int index, const Evolution* row,
                                  bool can_cancel) {
    // These are the targets that evolve refuses too; the two tests must agree, or a planned
    // evolution could fail.
    if (row == nullptr || row->target <= 0 || row->target == mon.species ||
        mon.data->creatures().species(row->target).number == 0) {
        return std::nullopt;
    }
    // Burn, poison and paralysis do not count here, only fainting, freezing and sleep.
    const bool statused = mon.is_fainted() ||
                          Gen2Status::has(mon.status, Gen2Status::FREEZE | Gen2Status::SLEEP_MASK);
    return EvolutionPlan{index,
                         mon.species,
                         row->target,
                         mon.level,
                         mon.display_name(),
                         statused,
                         Gen2Stats::is_shiny(mon.dvs),
                         can_cancel};
}

std::optional<EvolutionPlan> plan_after_battle(const BattleMon& mon, int index, int time_of_day,
                                               int active_species) {
    const Evolution* row = level_evolution(mon, time_of_day);
    // The stone row is only a fallback. A level row whose target plan refuses does not lead to it.
    return plan(mon, index, row != nullptr ? row : tarsel_miravo_stone_row(mon, active_species));
}

} // namespace tavrel::Gen2Evolution
