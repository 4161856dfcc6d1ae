#pragma once

#include <map>
#include <optional>
#include <unordered_map>
#include <vector>

#include "game/gen2/script/world_script.h"
#include "game/world/catalogue/story.h"

namespace tavrel {

struct Gen2WorldMap;

/// What a command asks: an event, an engine flag or an item held; none for any other.
Condition asked_by(const ScriptCommand& command);

/// Follows the second generation's scripts through all their branches, from every person, sign,
/// floor cell, map and phone call, without playing them. It finds where each command is reached
/// from and what then always holds.
///
///     const Gen2WorldScriptFlow flow = Gen2WorldScriptFlow::build(data, START_MAP);
///     flow.conditions_at(bank, address); // nothing if no script leads there
///     flow.write_to(story);
class Gen2WorldScriptFlow {
public:
    static Gen2WorldScriptFlow build(const GameData& data, MapId start);

    std::optional<Conditions> conditions_at(int bank, int address) const;

    /// Only where every way into the script begins on one map, or on one cell.
    std::optional<MapId> map_at(int bank, int address) const;
    std::optional<Cell> cell_at(int bank, int address, MapId map) const;

    /// What scripts change, where they stop the player, and where they take him.
    void write_to(Gen2WorldStory& story) const;

private:
    static constexpr int MAX_STEPS = 800'000; ///< of the walk, which comes to rest far earlier
    static constexpr std::size_t MAX_ORIGINS = 8;
    static constexpr int MAX_GATE_COMMANDS = 512;
    static constexpr int ANYWHERE = 0; ///< several origins in one, or the phone

    /// From where a script was entered.
    struct Origin {
        StoryPlace place;
        bool callback = false; ///< of a map that is loaded
        auto operator<=>(const Origin&) const = default;
    };
    using Incoming = std::vector<std::pair<int, Conditions>>; ///< by origin

    struct Location;
    struct Successor {
        Location* to;
        Condition test; ///< holds on this way; none if nothing is tested
    };
    struct Location {
        BankedAddress at;
        ByteView bytes;
        std::int64_t offset = 0;
        Incoming state;
        bool waits = false; ///< to be visited

        // Known once it was visited
        std::optional<ScriptCommand> command;
        Condition forgotten; ///< the command changes this flag
        std::vector<Successor> next;
    };
    struct BeatenTrainer {
        Condition fact;
        Conditions seen_while;
        StoryPlace at;
    };
    using Implications = std::unordered_map<Condition, Conditions>;

    Gen2WorldScriptFlow(const GameData& data, MapId start, Implications implied);

    // Ways in
    void enter_all();
    void enter_map(const Gen2WorldMap& map);
    void enter_phone();
    void enter(int bank, int address, Conditions conditions, const Origin& origin);
    int number_of(const Origin& origin);

    // The walk
    void walk();
    void merge(Location& location, const Incoming& incoming);
    Conditions closed(const Conditions& set) const;
    void decode(Location& location);
    bool add_test(Location& location);
    void lead(Location& location, Location* to, Condition test = {});

    // Finding commands
    Location* known(int bank, int address);
    Location* place(int bank, int address, ByteView bytes, std::int64_t offset);
    Location* after(const Location& location, int width);
    Location* target(int bank, int address, const Location* source);
    Location* standard_script(int index);

    // What was found
    const Location* reached(int bank, int address) const;
    std::optional<Condition> fact_of(const Location& location, const Origin& origin) const;
    Implications implications() const;
    std::optional<Conditions> pushed_back(int bank, int script, int origin) const;
    void write_setters(Gen2WorldStory& story) const;
    void write_coord_gates(Gen2WorldStory& story) const;
    void write_block_gates(Gen2WorldStory& story) const;
    std::vector<StoryPlace> destinations(const Location& location) const;
    void write_links(Gen2WorldStory& story) const;

    const GameData* data_;
    MapId start_;
    bool quenloe_;
    Implications implied_;
    std::vector<Origin> origins_{{}};
    std::map<Origin, int> origin_numbers_{{{}, ANYWHERE}};
    std::map<std::pair<int, int>, Location> locations_; ///< by bank and address
    std::vector<Location*> waiting_;
    std::vector<BeatenTrainer> trainers_;
};

} // namespace tavrel
