#pragma once

#include <map>
#include <set>
#include <vector>

#include "game/world/catalogue/condition.h"

namespace tavrel {

class GameData;
struct ObjectEvent;

/// A cell, a whole map, or anywhere.
struct StoryPlace {
    static constexpr Cell WHOLE_MAP{-1, -1};

    MapId map; ///< none for anywhere
    Cell cell = WHOLE_MAP;
    auto operator<=>(const StoryPlace&) const = default;

    bool anywhere() const { return map == MapId(); }
    bool whole_map() const { return cell == WHOLE_MAP; }

    List to_list() const; ///< [], [group, number] or [group, number, x, y]
    static StoryPlace from_list(const List& numbers);
};

/// How the world changes as one plays: what makes which fact true, and what blocks the way until
/// then. Made with the catalogue and stored with it; see Gen2WorldProgression for what it answers.
struct Gen2WorldStory {
    /// One action, and where and under which conditions it happens. Without places: anywhere.
    struct Setter {
        Conditions sets, requires_all;
        std::vector<StoryPlace> at;
    };

    /// Cells that are blocked while all conditions of one of the lists hold. Once merged a gate has
    /// a single cell.
    struct Gate {
        MapId map;
        std::vector<Cell> cells;
        std::vector<Conditions> closing;
        bool walks_back = false; ///< a script leads the player off; such gates combine otherwise
    };

    /// A script that takes the player elsewhere.
    struct Link {
        std::vector<StoryPlace> at;
        Conditions requires_all;
        StoryPlace to;
    };

    std::vector<Setter> setters;
    std::vector<Gate> gates;
    std::map<MapId, std::vector<Cell>> walls; ///< people who never leave, beside a gate
    Conditions initial;                       ///< what holds when a game begins
    std::vector<Link> links;
    std::set<Condition> transient; ///< scenes that a script only passes through

    void add_setter(Conditions sets, Conditions requires_all, std::vector<StoryPlace> at);

    /// Everybody who stands still for good, on any map.
    void add_objects(const GameData& data);

    /// The first generation's sleepers: a flute starts their fight.
    void add_gen1_flutes();

    /// One gate for each cell, and only the walls beside one. Once, after all was added.
    void merge_gates();

    Record to_record() const;
    static Gen2WorldStory from_record(const Record& row);
};

/// The event flag that hides an object of the second generation while it is set; -1 for none.
int hiding_flag(const ObjectEvent& object);

} // namespace tavrel
