/*
 * Prepares once what every play of a cartridge has in common: checks with their conditions and
 * gifts, the scripts that matter, the gates closed at the start, machines and wild species. The
 * constructor does this in a fixed order, since gifts are judged by the machines and the choice of
 * scripts begins with the conditions of the checks. A Run then goes through these lists by
 * position, and its own marks for rows, closed gates and wild maps have to line up with them.
 */
#include "game/world/catalogue/progression_plan.h"

#include <algorithm>

#include "game/data/creatures/move_data.h"
#include "game/data/world/encounter_data.h"
#include "game/world/catalogue/scans.h"
#include "game/world/rules/pack/machines.h"

namespace tavrel {

namespace {

using Kind = Condition::Kind;

// Joins both lists into one: map [3, 4] and cell [10, 6] become [3, 4, 10, 6]. Without a cell only
// the numbers of the map are left.
StoryPlace place_of(const Record& row) {
    List numbers = list_of(row, "map");
    const List& cell = list_of(row, "cell");
    numbers.insert(numbers.end(), cell.begin(), cell.end());
    return StoryPlace::from_list(numbers);
}

} // namespace

Gen2WorldProgression::Plan::Plan(const GameData& shared, std::shared_ptr<const CheckRows> checks)
    : data(without_changes(shared)),
      catalog(*data, std::move(checks)),
      walk(*data, catalog.story()),
      start(start_place(*data)),
      initial(catalog.story().initial.begin(), catalog.story().initial.end()),
      items(catalog.item_sources()) {
    // Has to come before the rows, because gift_of() looks in machines to tell whether an item is
    // critical.
    read_machines();
    for (const auto& [id, row] : catalog.rows()->rows) {
        Conditions conditions;
        for (const Value& requirement : list_of(*row, "requires")) {
            // A requirement that yields no condition is dropped, and so does not hold the check
            // back.
            if (const auto condition = Condition::of_requirement(as_record(requirement))) {
                conditions.push_back(condition);
            }
        }
        rows.push_back({id, row, std::move(conditions), place_of(*row), gift_of(*row)});
    }
    keep_setters();
    sort_gates();
    read_wild();
}

// Critical are badges, and HMs found in machines, which has only items with a field move. Run
// calls this for patched rows too, so a check can gain or lose that standing through a patch.
Gen2WorldProgression::Plan::Gift Gen2WorldProgression::Plan::gift_of(const Record& row) const {
    const bool badge = text_of(row, "kind") == name_of(CheckKind::BADGE);
    const int item = small_int_of(row, "item");
    const auto machine = machines.find(item);
    return {item, badge ? small_int_of(row, "badge", -1) : -1,
            badge || (machine != machines.end() && machine->second.hm)};
}

// A negated flag gives -1 and is then judged like any other fact, not by the badges held.
int Gen2WorldProgression::Plan::badge_of(Condition condition) const {
    return condition.kind() == Kind::ENGINE && !condition.negated()
               ? catalog.badge_for_engine_flag(condition.number())
               : -1;
}

// A new game has no badges, so conditions that ask for them fail here even if the flag were among
// the initial facts.
bool Gen2WorldProgression::Plan::holds_at_start(Condition condition) const {
    if (condition.negated()) {
        return !initial.contains(!condition);
    }
    const bool first_scene = condition.kind() == Kind::SCENE && condition.value() == 0;
    return condition.kind() != Kind::BADGES && badge_of(condition) < 0 &&
           (first_scene || initial.contains(condition));
}

// Works backwards from what checks, links and gates ask for, and keeps only scripts that can bring
// some of it about.
void Gen2WorldProgression::Plan::keep_setters() {
    const Gen2WorldStory& story = catalog.story();
    std::unordered_set<Condition> asked;
    const auto ask = [&](const Conditions& conditions) {
        asked.insert(conditions.begin(), conditions.end());
    };
    for (const Row& row : rows) {
        ask(row.requires_all);
    }
    for (const Gen2WorldStory::Link& link : story.links) {
        ask(link.requires_all);
    }
    for (const Gen2WorldStory::Gate& gate : story.gates) {
        for (const Conditions& closing : gate.closing) {
            for (const Condition condition : closing) {
                // A gate opens when its condition ends, so the opposite is what is asked for; for
                // a scene, any scene of that map will do.
                asked.insert(condition.kind() == Kind::SCENE ? any_scene(condition) : !condition);
            }
        }
    }
    std::vector<char> kept(story.setters.size());
    // A kept script adds its own conditions to the question, which may call for scripts already
    // passed over. If a check asks for A, and A is set by a script that requires B, the script
    // that sets B is kept in this pass or the next. It ends because each script is kept at most
    // once.
    for (bool more = true; more;) {
        more = false;
        for (std::size_t i = 0; i < kept.size(); ++i) {
            const Gen2WorldStory::Setter& setter = story.setters[i];
            if (!kept[i] && std::ranges::any_of(setter.sets, [&](Condition fact) {
                    return asked.contains(fact) ||
                           (fact.kind() == Kind::SCENE && asked.contains(any_scene(fact)));
                })) {
                kept[i] = more = true;
                ask(setter.requires_all);
            }
        }
    }
    for (std::size_t i = 0; i < kept.size(); ++i) {
        if (kept[i]) {
            setters.push_back(&story.setters[i]);
            // Only kept scripts count, and Run takes any other fact as given.
            settable.insert(story.setters[i].sets.begin(), story.setters[i].sets.end());
        }
    }
}

void Gen2WorldProgression::Plan::sort_gates() {
    const Gen2WorldStory& story = catalog.story();
    // Gates first, then links; the links stay 0, since Run opens them itself.
    open_at_start.resize(story.gates.size() + story.links.size());
    for (std::size_t i = 0; i < story.gates.size(); ++i) {
        Gate gate{static_cast<int>(i), {}};
        for (const Conditions& closing : story.gates[i].closing) {
            // A list with any condition that fails at the start does not close the gate then, and
            // is left out for good.
            if (std::ranges::all_of(closing, [&](Condition c) { return holds_at_start(c); })) {
                gate.closing.push_back(&closing);
            }
        }
        if (gate.closing.empty()) {
            open_at_start[i] = 1;
            continue;
        }
        for (const Conditions* closing : gate.closing) {
            for (const Condition condition : *closing) {
                const Condition key =
                    condition.kind() == Kind::SCENE ? any_scene(condition) : !condition;
                // This is the position in closed_at_start, not the number of the gate: if gates 0
                // and 1 are open and gate 2 is closed, it is filed as 0, and its index of 2 is
                // kept in the Gate.
                gates_by_key[key].push_back(static_cast<int>(closed_at_start.size()));
            }
        }
        // Badge flags change only through badges, which Run reports under this one key, so each
        // closed gate is looked at again after every new badge.
        gates_by_key[ANY_BADGE].push_back(static_cast<int>(closed_at_start.size()));
        closed_at_start.push_back(std::move(gate));
    }
}

void Gen2WorldProgression::Plan::read_machines() {
    const int count = static_cast<int>(data->moves().tmhm_moves().size());
    for (int number = 1; number <= count; ++number) {
        const int item = Gen2WorldTMHM::item_for_number(*data, number);
        // Machines whose move does nothing in the field are left out, and so are never critical.
        if (const int move = catalog.field_move_for_item(item); move > 0) {
            machines[item] = {move, catalog.badge_for_move(move),
                              Gen2WorldTMHM::is_hm(*data, item)};
        }
    }
}

// Only wild creatures in grass are counted. Slots without a species are skipped, as are maps where
// none is left; duplicates may stay, since Run gathers the species in a set.
void Gen2WorldProgression::Plan::read_wild() {
    for (const MapId map : data->encounters().wild_maps(WildMethod::GRASS)) {
        Wild found{map, {}};
        for (const auto& slots : data->encounters().wild_table(WildMethod::GRASS, map).slots) {
            for (const WildMon& mon : slots) {
                if (mon.species > 0) {
                    found.species.push_back(mon.species);
                }
            }
        }
        if (!found.species.empty()) {
            wild.push_back(std::move(found));
        }
    }
}

} // namespace tavrel
