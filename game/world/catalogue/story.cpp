/*
 * Collects the parts of a story, reduces them and stores them as a record. The add_ methods append
 * setters, gates and walls. merge_gates then leaves at most one gate per cell and keeps only walls
 * beside a cell that a gate named, so it has to come after whatever adds gates or objects.
 * to_record and from_record mirror each other: conditions go through their text form, places
 * through lists of numbers.
 */
#include "game/world/catalogue/story.h"

#include <algorithm>

#include "game/data/game_data.h"
#include "game/data/reading.h"
#include "game/data/world/map_data.h"
#include "game/gen1/layout/field_rules.h"
#include "game/gen1/layout/items.h"
#include "game/import/layout/shared_content.h"
#include "game/world/overworld/people/map_object.h"

namespace tavrel {

namespace {

using Kind = Condition::Kind;

// An object that wanders may free its cell by itself, so only these movements count as blocking.
bool stays(int movement) {
    constexpr int STATIONARY[] = {
        Gen2WorldObject::MOVEMENT_STILL,           Gen2WorldObject::MOVEMENT_SPINRANDOM_SLOW,
        Gen2WorldObject::MOVEMENT_FIXED_DOWN,      Gen2WorldObject::MOVEMENT_FIXED_UP,
        Gen2WorldObject::MOVEMENT_FIXED_LEFT,      Gen2WorldObject::MOVEMENT_FIXED_RIGHT,
        Gen2WorldObject::MOVEMENT_SPINRANDOM_FAST, Gen2WorldObject::MOVEMENT_MIRELK,
        Gen2WorldObject::MOVEMENT_BARKMIM,         Gen2WorldObject::MOVEMENT_SPINCOUNTERCLOCKWISE,
        Gen2WorldObject::MOVEMENT_SPINCLOCKWISE,
    };
    return std::ranges::find(STATIONARY, movement) != std::end(STATIONARY);
}

/// People who fight, items and whoever has hours give way some time; a creature has to be beaten.
bool stands(const ObjectEvent& object) {
    return stays(object.movement) &&
           (object.object_type == SharedContent::OBJECTTYPE_SCRIPT || object.species > 0) &&
           object.hour_1 < 0 && object.item == 0 && object.trainer_class == 0;
}

/// What brings an object that comes and goes; none for others.
Condition presence_of(const ObjectEvent& object) {
    const int flag = hiding_flag(object);
    // The toggle goes first, and its index 0 is valid. An event flag hides the object, so with
    // flag 40 the object is there while event 40 is not set.
    return object.toggle_index >= 0 ? Condition(Kind::TOGGLE, object.toggle_index)
           : flag >= 0              ? !Condition(Kind::EVENT, flag)
                                    : Condition();
}

// Stored form

List to_list(const Conditions& conditions) {
    List texts;
    for (const Condition condition : conditions) {
        texts.emplace_back(condition.text());
    }
    return texts;
}

Conditions conditions_from(const List& texts) {
    Conditions read;
    for (const Value& text : texts) {
        // A text that does not parse is left out, and the rest of the list is kept.
        if (const Condition condition = Condition::parse(as_text(text))) {
            read.push_back(condition);
        }
    }
    return read;
}

List to_list(const std::vector<StoryPlace>& places) {
    List rows;
    for (const StoryPlace& place : places) {
        rows.emplace_back(place.to_list());
    }
    return rows;
}

std::vector<StoryPlace> places_from(const List& rows) {
    std::vector<StoryPlace> read;
    for (const Value& row : rows) {
        read.push_back(StoryPlace::from_list(as_list(row)));
    }
    return read;
}

List to_list(const std::vector<Cell>& cells) {
    List rows;
    for (const Cell cell : cells) {
        rows.emplace_back(List{cell.x, cell.y});
    }
    return rows;
}

std::vector<Cell> cells_from(const List& rows) {
    std::vector<Cell> read;
    for (const Value& row : rows) {
        read.push_back(cell_of(as_list(row)));
    }
    return read;
}

MapId map_from(const List& numbers) {
    return {static_cast<int>(int_at(numbers, 0)), static_cast<int>(int_at(numbers, 1))};
}

} // namespace

List StoryPlace::to_list() const {
    // No numbers stand for anywhere, two for a whole map, four for a cell; from_list relies on
    // these lengths.
    return anywhere()    ? List()
           : whole_map() ? List{map.group, map.number}
                         : List{map.group, map.number, cell.x, cell.y};
}

StoryPlace StoryPlace::from_list(const List& numbers) {
    // Fewer than two numbers name no map. Two, such as 3 and 7, give group 3, number 7 with the
    // cell (-1, -1).
    if (numbers.size() < 2) {
        return {};
    }
    return {map_from(numbers),
            {static_cast<int>(int_at(numbers, 2, -1)), static_cast<int>(int_at(numbers, 3, -1))}};
}

int hiding_flag(const ObjectEvent& object) {
    // Flag 0 counts as no flag, and -1 tells the caller so.
    return object.event_flag > 0 ? object.event_flag : -1;
}

void Gen2WorldStory::add_setter(Conditions sets, Conditions requires_all,
                                std::vector<StoryPlace> at) {
    // A setter without facts is dropped. This also happens on reading a record when none of the
    // texts in its sets can be parsed.
    if (!sets.empty()) {
        setters.push_back({std::move(sets), std::move(requires_all), std::move(at)});
    }
}

void Gen2WorldStory::add_objects(const GameData& data) {
    for (const Gen2WorldMap& map : data.maps().world_maps()) {
        for (const ObjectEvent& object : map.events.objects) {
            if (!stands(object)) {
                continue;
            }
            // An object that comes and goes closes its cell while it is there. One without such a
            // condition is there for good and becomes a wall.
            if (const Condition present = presence_of(object)) {
                gates.push_back({map.id(), {object.cell}, {{present}}});
            } else {
                walls[map.id()].push_back(object.cell);
            }
        }
    }
}

void Gen2WorldStory::add_gen1_flutes() {
    for (const Gen1Layout::LummothFlute& row : Gen1Layout::LUMMOTH_FLUTES) {
        // The fight can be started while the flute is held and the row's beat event is not yet
        // set. The place is a map of group 0, given without a cell.
        add_setter(
            {Condition(Kind::EVENT, row.fight)},
            {Condition(Kind::ITEM, Gen1Layout::ITEM_VELL_FLUTE), !Condition(Kind::EVENT, row.beat)},
            {{{0, row.map}}});
    }
}

void Gen2WorldStory::merge_gates() {
    struct Merged {
        std::vector<Conditions> closing;
        std::optional<Conditions> walk_back;
    };
    // Gives the index of a cell in merged, which keeps the order in which cells first came up.
    std::map<std::pair<MapId, Cell>, std::size_t> places;
    std::vector<std::pair<std::pair<MapId, Cell>, Merged>> merged;
    for (const Gate& gate : gates) {
        for (const Cell cell : gate.cells) {
            const auto [place, added] = places.try_emplace({gate.map, cell}, merged.size());
            if (added) {
                merged.push_back({place->first, {}});
            }
            // Taken only after the push above, which may move the elements of merged.
            Merged& at = merged[place->second].second;
            // Only the first list is read, so a gate must bring exactly one. A merged gate may
            // hold several, and a second run would lose the others.
            const Conditions& list = gate.closing.front();
            // Lists of ordinary gates stay side by side, each a way of its own to be closed: {A}
            // and {B} remain two. Those that walk the player back shrink to what they share: {A,
            // B} and {B, C} become {B}.
            if (!gate.walks_back) {
                at.closing.push_back(list);
            } else if (!at.walk_back) {
                at.walk_back = list;
            } else {
                intersect(*at.walk_back, list);
            }
        }
    }
    gates.clear();
    for (auto& [place, at] : merged) {
        if (at.walk_back) {
            at.closing.push_back(std::move(*at.walk_back));
        }
        // An empty list names no condition under which the cell is closed. A cell left without
        // lists gets no gate.
        std::erase_if(at.closing, [](const Conditions& list) { return list.empty(); });
        if (!at.closing.empty()) {
            gates.push_back({place.first, {place.second}, std::move(at.closing)});
        }
    }
    for (auto& wall : walls) {
        // A wall is kept only if a neighbouring cell was named by a gate. The lookup goes by
        // places, which still knows cells whose gate was dropped above.
        std::erase_if(wall.second, [&](Cell cell) {
            return std::ranges::none_of(DIRECTIONS, [&](Cell step) {
                return places.contains({wall.first, cell + step});
            });
        });
    }
    // Emptied maps go in a pass of their own, as erasing them inside the loop above would
    // invalidate its iterator.
    std::erase_if(walls, [](const auto& wall) { return wall.second.empty(); });
}

Record Gen2WorldStory::to_record() const {
    List setter_rows, gate_rows, link_rows;
    for (const Setter& setter : setters) {
        setter_rows.emplace_back(Record{{"sets", to_list(setter.sets)},
                                        {"requires", to_list(setter.requires_all)},
                                        {"at", to_list(setter.at)}});
    }
    // walks_back is not stored, so gates have to go through merge_gates first, which works it into
    // the lists.
    for (const Gate& gate : gates) {
        List closing;
        for (const Conditions& list : gate.closing) {
            closing.emplace_back(to_list(list));
        }
        gate_rows.emplace_back(Record{{"map", List{gate.map.group, gate.map.number}},
                                      {"cells", to_list(gate.cells)},
                                      {"closing", std::move(closing)}});
    }
    for (const Link& link : links) {
        link_rows.emplace_back(Record{{"at", to_list(link.at)},
                                      {"requires", to_list(link.requires_all)},
                                      {"to", link.to.to_list()}});
    }
    Record wall_rows, passed;
    for (const auto& [map, cells] : walls) {
        // Keys of a record are text, so group 3, number 7 becomes 3:7.
        wall_rows[std::to_string(map.group) + ':' + std::to_string(map.number)] = to_list(cells);
    }
    // Stored as keys with the value true; from_record reads the keys alone.
    for (const Condition condition : transient) {
        passed[condition.text()] = true;
    }
    return {{"setters", std::move(setter_rows)}, {"gates", std::move(gate_rows)},
            {"walls", std::move(wall_rows)},     {"initial", to_list(initial)},
            {"links", std::move(link_rows)},     {"transient", std::move(passed)}};
}

Gen2WorldStory Gen2WorldStory::from_record(const Record& row) {
    Gen2WorldStory story;
    for (const Value& value : list_of(row, "setters")) {
        const Record& setter = as_record(value);
        story.add_setter(conditions_from(list_of(setter, "sets")),
                         conditions_from(list_of(setter, "requires")),
                         places_from(list_of(setter, "at")));
    }
    for (const Value& value : list_of(row, "gates")) {
        const Record& gate = as_record(value);
        std::vector<Conditions> closing;
        for (const Value& list : list_of(gate, "closing")) {
            closing.push_back(conditions_from(as_list(list)));
        }
        story.gates.push_back(
            {map_from(list_of(gate, "map")), cells_from(list_of(gate, "cells")), closing});
    }
    for (const auto& [key, cells] : record_of(row, "walls")) {
        const std::string place(key);
        // Without a colon, find gives npos, which min turns into the length of the text, and the
        // map number becomes -1. The key 3:7 has its colon at 1 and splits into 3 and 7.
        const std::size_t colon = std::min(place.find(':'), place.size());
        const MapId map{std::atoi(place.c_str()),
                        colon < place.size() ? std::atoi(place.c_str() + colon + 1) : -1};
        story.walls[map] = cells_from(as_list(cells));
    }
    story.initial = conditions_from(list_of(row, "initial"));
    for (const Value& value : list_of(row, "links")) {
        const Record& link = as_record(value);
        story.links.push_back({places_from(list_of(link, "at")),
                               conditions_from(list_of(link, "requires")),
                               StoryPlace::from_list(list_of(link, "to"))});
    }
    for (const auto& [text, held] : record_of(row, "transient")) {
        if (const Condition condition = Condition::parse(text)) {
            story.transient.insert(condition);
        }
    }
    return story;
}

} // namespace tavrel
