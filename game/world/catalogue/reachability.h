#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "game/world/catalogue/story.h"

namespace tavrel {

struct Ground;
struct Gen2WorldMap;
struct MapConnection;
struct WarpEvent;

/// Where the player can walk, for each set of field moves. Cells that one reaches from each other
/// are one vertex; doors, map edges, ledges and one-way walls lead from vertex to vertex. What the
/// story blocks is a gate: it has a vertex of its own that leads nowhere until the caller opens it.
///
///     Gen2WorldReachability::Flood flood(walk.graph(moves));
///     flood.spread(flood.graph->vertices_at(start));
///     flood.open_gate(3);
class Gen2WorldReachability {
public:
    /// Moves that open ways, as bits.
    using Moves = std::uint8_t;
    static Moves bit_of(int move); ///< 0 for any other move

    struct Label;
    struct Graph {
        struct Gate {
            int portal = 0;
            std::vector<int> from; ///< vertices that lead to it
        };

        std::map<MapId, Label> labels;
        std::vector<std::vector<int>> edges;     ///< by vertex
        std::vector<Gate> gates;                 ///< those of the story, then its links
        std::vector<std::vector<int>> into_gate; ///< gates by vertex
        std::vector<int> portal_gate;            ///< the gate whose portal a vertex is, or -1

        /// Those where one arrives at a place. Where nobody can stand it is the whole map.
        const std::vector<int>& vertices_at(const StoryPlace& place) const;

        /// Those from which one can deal with who or what is there, also over a counter.
        const std::vector<int>& vertices_near(const StoryPlace& place) const;

        mutable std::map<StoryPlace, std::vector<int>> places, near; ///< asked for so far
    };

    /// What has been reached in a graph.
    struct Flood {
        explicit Flood(const Graph& graph);

        /// Reaches vertices and all that they lead to.
        void spread(std::span<const int> from);
        void open_gate(int gate);
        bool reaches(const StoryPlace& place) const; ///< or what is near it

        const Graph* graph;
        std::vector<char> reached;
        std::vector<char> open; ///< gates
        std::vector<int> fresh; ///< newly reached; the caller empties it
    };

    /// Both must live longer.
    Gen2WorldReachability(const GameData& data, const Gen2WorldStory& story);
    ~Gen2WorldReachability();

    /// Made when it is first asked for.
    const Graph& graph(Moves moves) const;

private:
    struct Local;
    struct MapFacts;
    class Builder;

    const MapFacts* facts(const Gen2WorldMap& map) const;
    std::shared_ptr<const Local> label(const MapFacts& map, Moves moves) const;

    const GameData& data_;
    const Gen2WorldStory& story_;
    std::map<MapId, std::unique_ptr<MapFacts>> facts_;
    mutable std::map<std::pair<MapId, Moves>, std::shared_ptr<const Local>> locals_;
    mutable std::map<Moves, std::unique_ptr<const Graph>> graphs_;
};

} // namespace tavrel
