#pragma once

#include <set>
#include <unordered_map>
#include <unordered_set>

#include "game/data/game_data.h"
#include "game/world/catalogue/catalog.h"
#include "game/world/catalogue/progression.h"
#include "game/world/catalogue/reachability.h"

namespace tavrel {

/// What the cartridge alone decides; every question starts from it.
struct Gen2WorldProgression::Plan {
    /// Somebody who waits for one of these is asked again when any badge or species came.
    static constexpr Condition ANY_BADGE{Condition::Kind::BADGES, -1};
    static constexpr Condition ANY_SPECIES{Condition::Kind::OWNED, -1};

    /// For those who wait for a map to leave a scene, whatever the next one is.
    static constexpr Condition any_scene(Condition scene) {
        return Condition::scene(scene.map(), 0xFFFF);
    }

    /// What a check gives as far as it matters here.
    struct Gift {
        int item = 0, badge = -1;
        bool critical = false;
    };
    struct Row {
        std::int64_t id;
        SharedRecord row;
        Conditions requires_all;
        StoryPlace place;
        Gift gift;
    };
    struct Gate {
        int index;
        std::vector<const Conditions*> closing;
    };
    struct Machine {
        int move = 0;
        int badge = -1; ///< that the move needs
        bool hm = false;
    };
    struct Wild {
        MapId map;
        std::vector<int> species;
    };

    Plan(const GameData& data, std::shared_ptr<const CheckRows> rows);

    Gift gift_of(const Record& row) const;
    int badge_of(Condition condition) const; ///< -1 unless it asks for a badge's flag
    bool holds_at_start(Condition condition) const;

    std::unique_ptr<GameData> data; ///< without anybody's changes
    Gen2WorldCatalog catalog;
    Gen2WorldReachability walk;
    StoryPlace start;
    std::vector<Row> rows;                              ///< by number
    std::vector<const Gen2WorldStory::Setter*> setters; ///< whose facts somebody asks for
    std::unordered_set<Condition> settable, initial;
    std::set<int> items; ///< that some check gives
    std::vector<char> open_at_start;
    std::vector<Gate> closed_at_start;
    std::unordered_map<Condition, std::vector<int>> gates_by_key; ///< indexes of closed_at_start
    std::map<int, Machine> machines;                              ///< by item
    std::vector<Wild> wild;

private:
    void keep_setters();
    void sort_gates();
    void read_machines();
    void read_wild();
};

} // namespace tavrel
