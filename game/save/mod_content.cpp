/*
 * Collects from a save the species, items and moves numbered from FIRST_MOD_NUMBER up and compares
 * them with today's game data. owners() notes which mod each belongs to; missing() takes such a
 * list later and returns the first number that is gone or has changed hands. settle() works apart
 * from both and fits stored values to today's limits.
 */
#include "game/save/mod_content.h"

#include <algorithm>
#include <map>
#include <set>

#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/item_data.h"
#include "game/data/creatures/move_data.h"
#include "game/data/game_data.h"
#include "game/data/game_tables.h"
#include "game/growth/experience.h"
#include "game/growth/stored_mon.h"
#include "game/save/save_data.h"

namespace tavrel::ModContent {

namespace {

using Number = std::pair<ContentKind, int>;

/// All creatures that are in the save or can come back into it.
template <typename Save, typename Visitor>
void each_mon(Save& save, Visitor&& visit) {
    const auto visit_all = [&](auto& mons) {
        for (auto& mon : mons) {
            visit(mon);
        }
    };
    visit_all(save.party);
    visit_all(save.contest_stashed_party);
    for (auto& box : save.boxes) {
        visit_all(box.mons);
    }
}

std::set<Number> modded_numbers(const Gen2SaveData& save) {
    std::set<Number> numbers;
    const auto add = [&](ContentKind kind, int number) {
        if (number >= Gen2ContentOverlay::FIRST_MOD_NUMBER) {
            numbers.emplace(kind, number);
        }
    };
    const auto add_mon = [&](const Gen2SaveMon& mon) {
        add(ContentKind::SPECIES, mon.species);
        add(ContentKind::ITEM, mon.item);
        for (const int move : mon.moves) {
            add(ContentKind::MOVE, move);
        }
    };
    each_mon(save, add_mon);
    // each_mon() reaches the party, the contest party and the boxes; the day care and the items
    // belong to the world, which a save may lack.
    if (save.world) {
        const WorldValues& world = save.world->world_state.values();
        for (const auto* const guest :
             {&world.day_care_mons[0], &world.day_care_mons[1], &world.day_care_egg}) {
            if (*guest) {
                add_mon(**guest);
            }
        }
        for (const auto* const items : {&world.items, &world.pc_items}) {
            for (const auto& [item, quantity] : *items) {
                add(ContentKind::ITEM, item);
            }
        }
    }
    return numbers;
}

bool is_known(const Number& what, const GameData& data) {
    // An entry whose own number is 0 stands for one that the tables do not have.
    const auto [kind, number] = what;
    return (kind == ContentKind::SPECIES ? data.creatures().species(number).number
            : kind == ContentKind::MOVE  ? data.moves().move(number).number
                                         : data.items().item(number).number) != 0;
}

std::string owner_of(const Number& number, const GameData& data) {
    const auto& content = data.tables().content();
    return content ? content->owner_of(number.first, number.second) : std::string();
}

} // namespace

void settle(Gen2SaveMon& mon, const GameData& data) {
    const Species& species = data.creatures().species(mon.species);
    const bool damaged = mon.level < 1 || mon.level > Gen2Experience::MAX_LEVEL;
    // A level outside 1 to MAX_LEVEL or an unknown species gives no range to fit into, so the
    // record stays exactly as it was.
    if (damaged || mon.species <= 0 || species.number == 0) {
        return;
    }
    mon.exp = Gen2Experience::moved_to_level(species.growth_rate, mon.level, mon.exp);
    // The inner max keeps the upper bound from falling below 0, since std::clamp is undefined when
    // its bounds are crossed.
    mon.hp = std::clamp(mon.hp, 0, std::max(max_hp(mon, data), 0));
    for (std::size_t slot = 0; slot < mon.moves.size(); ++slot) {
        // The points of a move that is absent today are left alone, so they are still there if it
        // returns.
        if (data.moves().move(mon.moves[slot]).number != 0) {
            mon.pp[slot] = std::clamp(mon.pp[slot], 0, max_pp(mon, data, static_cast<int>(slot)));
        }
    }
}

void settle(Gen2SaveData& save, const GameData& data) {
    each_mon(save, [&](Gen2SaveMon& mon) { settle(mon, data); });
}

List owners(const Gen2SaveData& save, const GameData& data) {
    List rows;
    for (const Number& number : modded_numbers(save)) {
        // A number that no mod claims today gets no row; missing() then has no former owner to
        // compare and only asks whether the number is known.
        if (const std::string mod = owner_of(number, data); !mod.empty()) {
            rows.push_back(
                Record{{"kind", name_of(number.first)}, {"number", number.second}, {"mod", mod}});
        }
    }
    return rows;
}

std::optional<Missing> missing(const Gen2SaveData& save, const List& owners, const GameData& data) {
    std::map<Number, std::string> noted;
    for (const Value& value : owners) {
        const Record& row = as_record(value);
        if (const auto kind = content_kind_of(text_of(row, "kind"))) {
            noted[{*kind, small_int_of(row, "number")}] = text_of(row, "mod");
        }
    }
    for (const Number& number : modded_numbers(save)) {
        // For a number that was never noted, operator[] gives an empty text, and the owner is not
        // compared. If species 300 was noted for one mod and now belongs to another, it is
        // reported under the former.
        const std::string& before = noted[number];
        if (!is_known(number, data) || (!before.empty() && before != owner_of(number, data))) {
            return Missing{
                before, std::string(name_of(number.first)) + " " + std::to_string(number.second)};
        }
    }
    return std::nullopt;
}

} // namespace tavrel::ModContent
