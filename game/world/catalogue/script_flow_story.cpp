/*
 * Turns the finished walk through the scripts into setters, gates and links of a story. The
 * writers read the locations, with their conditions per origin, and the beaten trainers, so the
 * walk must have come to rest first. They only append to the story. A gate made here carries a
 * single list of conditions, the form in which merge_gates takes it, so merging belongs after
 * these writers.
 */
#include <algorithm>

#include "game/data/game_data.h"
#include "game/data/world/map_data.h"
#include "game/world/catalogue/script_flow.h"

/// What the flow of scripts means for the story.
namespace tavrel {

void Gen2WorldScriptFlow::write_to(Gen2WorldStory& story) const {
    write_setters(story);
    write_coord_gates(story);
    write_block_gates(story);
    write_links(story);
}

void Gen2WorldScriptFlow::write_setters(Gen2WorldStory& story) const {
    for (const BeatenTrainer& trainer : trainers_) {
        story.add_setter({trainer.fact}, trainer.seen_while, {trainer.at});
    }
    for (const auto& [key, location] : locations_) {
        for (const auto& [number, conditions] : location.state) {
            const Origin& origin = origins_[number];
            const auto fact = fact_of(location, origin);
            if (!fact) {
                continue;
            }
            // What a callback of the start map changes counts as given from the beginning, so its
            // conditions are dropped.
            if (origin.callback && origin.place.map == start_) {
                add_once(story.initial, *fact);
            } else {
                story.add_setter({*fact}, conditions,
                                 origin.place.anywhere() ? std::vector<StoryPlace>()
                                                         : std::vector{origin.place});
            }
        }
    }
}

/// What always holds where the script of a floor cell moves the player; nothing if it never does.
std::optional<Conditions> Gen2WorldScriptFlow::pushed_back(int bank, int script, int origin) const {
    constexpr int PLAYER = 0;
    // Stays unset until a command moves the player. Set but empty means that he is moved, though
    // the moves share no condition.
    std::optional<Conditions> closing;
    const Location* first = reached(bank, script);
    std::vector<const Location*> ahead;
    std::set<const Location*> seen;
    if (first) {
        ahead.push_back(first);
    }
    while (!ahead.empty() && seen.size() < MAX_GATE_COMMANDS) {
        const Location* location = ahead.back();
        ahead.pop_back();
        const auto state = std::ranges::find(location->state, origin, &Incoming::value_type::first);
        // Without an entry for this origin the location was not reached from the cell, and the
        // path ends. Testing that first keeps such locations out of the limit; the insertion ends
        // loops.
        if (state == location->state.end() || !seen.insert(location).second) {
            continue;
        }
        const ScriptCommand* command = location->command ? &*location->command : nullptr;
        if (command && ((command->name == "applymovement" && command->object_id == PLAYER) ||
                        (command->name == "follow" && command->object_id_2 == PLAYER))) {
            // Only what holds at every move found is kept: {A, B} at one and {A, C} at another
            // leave {A}.
            if (closing) {
                intersect(*closing, state->second);
            } else {
                closing = state->second;
            }
        }
        for (const Successor& next : location->next) {
            ahead.push_back(next.to);
        }
    }
    return closing;
}

void Gen2WorldScriptFlow::write_coord_gates(Gen2WorldStory& story) const {
    for (const Gen2WorldMap& map : data_->maps().world_maps()) {
        for (const CoordEvent& event : map.events.coord_events) {
            const auto origin = origin_numbers_.find({{map.id(), event.cell}});
            if (origin == origin_numbers_.end()) {
                continue;
            }
            if (auto closing = pushed_back(map.events.bank, event.script, origin->second)) {
                story.gates.push_back({map.id(), {event.cell}, {std::move(*closing)}});
            }
        }
    }
}

void Gen2WorldScriptFlow::write_block_gates(Gen2WorldStory& story) const {
    std::set<Condition> written;
    for (const auto& [key, location] : locations_) {
        // ANYWHERE gives no single map on which the block could lie. The test for an empty state
        // guards front().
        if (!location.command || location.command->name != "changeblock" ||
            (!location.state.empty() && location.state.front().first == ANYWHERE)) {
            continue;
        }
        for (const auto& [number, conditions] : location.state) {
            const auto fact = fact_of(location, origins_[number]);
            // Several origins or commands may change the same block; each fact gets one gate.
            if (fact && written.insert(*fact).second) {
                // A block spans two by two cells: corner (4, 6) takes in (5, 6), (4, 7) and (5,
                // 7). They are closed until the change is a fact, hence the negation.
                const Cell corner = fact->cell();
                story.gates.push_back(
                    {fact->map(),
                     {corner, corner + RIGHT, corner + DOWN, corner + RIGHT + DOWN},
                     {{!*fact}}});
            }
        }
    }
}

/// Where a command takes the player: a lift has several floors.
std::vector<StoryPlace> Gen2WorldScriptFlow::destinations(const Location& location) const {
    std::vector<StoryPlace> places;
    if (!location.command) {
        return places;
    }
    const ScriptCommand& command = *location.command;
    // A negative warp means that the cell is given directly; otherwise it is an index from 0 into
    // the target map's warps. Unknown maps and indices past the end add nothing. The signed size
    // matters, as -1 would fail against an unsigned one.
    const auto add = [&](int group, int number, int warp, Cell cell) {
        const Gen2WorldMap* map = data_->maps().world_map(group, number);
        if (map && warp < std::ssize(map->events.warps)) {
            places.push_back({map->id(), warp < 0 ? cell : map->events.warps[warp].cell});
        }
    };
    if (command.name == "warp" || command.name == "warpfacing") {
        add(command.map_group, command.map_number, -1, {command.x, command.y});
    } else if (command.name == "elevator") {
        const ElevatorFloors list = Gen2WorldScript::decode_elevator_floors(
            data_->maps().world_script_at(location.at.bank, command.address));
        for (const ElevatorFloor& floor : list.floors) {
            // Floors count warps from 1, so 1 becomes index 0. A 0 would turn into -1 and be taken
            // for a given cell.
            if (floor.warp > 0) {
                add(floor.map_group, floor.map_number, floor.warp - 1, {});
            }
        }
    }
    return places;
}

void Gen2WorldScriptFlow::write_links(Gen2WorldStory& story) const {
    for (const auto& [key, location] : locations_) {
        for (const StoryPlace& to : destinations(location)) {
            for (const auto& [number, conditions] : location.state) {
                // ANYWHERE names no place to set out from. A lift with three valid floors, reached
                // from two other origins, gives six links.
                if (number != ANYWHERE) {
                    story.links.push_back({{origins_[number].place}, conditions, to});
                }
            }
        }
    }
}

} // namespace tavrel
