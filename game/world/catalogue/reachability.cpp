/*
 * Joins the maps, warps, map connections, gates and links into one directed graph for a set of
 * field moves, and floods it from where the player stands. The constructor collects the facts of
 * the maps; graph() has the Builder number the vertices and lay the edges when a set of moves is
 * first asked for. A map's components are numbered on from its label's base, and behind those of
 * all maps come the portals, one for each gate or link. A Flood holds the changing part, what is
 * reached and which gates are open, so many floods can share one graph.
 */
#include "game/world/catalogue/reachability.h"

#include <algorithm>
#include <array>
#include <numeric>
#include <set>

#include "game/data/game_data.h"
#include "game/data/world/map_data.h"
#include "game/gen1/layout/field/map_rules.h"
#include "game/rom/rom_registry.h"
#include "game/world/catalogue/map_labels.h"
#include "game/world/overworld/maps/warps.h"

namespace tavrel {

namespace {

// Callers that gather a plain list of vertices pass -1 as from, which equals no vertex, so that
// just the check for duplicates remains.
void join(std::vector<int>& edges, int from, int to) {
    if (from != to && std::ranges::find(edges, to) == edges.end()) {
        edges.push_back(to);
    }
}

/// How each generation tells where a warp leads.
struct WarpNumbers {
    static const WarpNumbers& of(const GameData& data);

    int first;   ///< the number of a map's first warp
    int outside; ///< the map's that stands for wherever the player came from; -1: none does
};

const WarpNumbers& WarpNumbers::of(const GameData& data) {
    // add_warps takes first off a warp's destination to get an index: destination 1 is index 1
    // here, but index 0 in the second generation.
    static constexpr WarpNumbers FIRST_GENERATION = {.first = 0,
                                                     .outside = Gen1Layout::WARP_TO_LAST_MAP};
    static constexpr WarpNumbers SECOND_GENERATION = {.first = 1, .outside = -1};
    return data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION : SECOND_GENERATION;
}

} // namespace

/// Puts the labels of all maps together.
class Gen2WorldReachability::Builder {
public:
    // The order matters. Labels come first, for their component counts fix where the portals
    // begin, and the edge lists need their full size before anything is joined. Gates go before
    // links, so that a gate keeps its index from the story. With two maps of 3 and 2 components
    // the bases are 0 and 3, portals_ is 5 and gate 1 has vertex 6.
    Builder(const Gen2WorldReachability& walk, Moves moves) : walk_(walk), story_(walk.story_) {
        for (const Gen2WorldMap& map : walk.data_.maps().world_maps()) {
            if (const MapFacts* facts = walk.facts(map)) {
                Label label{walk.label(*facts, moves), count_};
                count_ += label.local->components;
                graph_->labels.emplace(map.id(), std::move(label));
            }
        }
        portals_ = count_;
        count_ += static_cast<int>(story_.gates.size() + story_.links.size());
        graph_->edges.resize(count_);
        graph_->into_gate.resize(count_);
        graph_->portal_gate.assign(count_, -1);
        add_gates();
        add_links();
        for (const Gen2WorldMap& map : walk.data_.maps().world_maps()) {
            if (const Label* label = label_of(map.id())) {
                add_warps(map, *label);
                add_connections(map, *label);
                for (const auto& [from, to] : label->local->steps) {
                    lead(label->base + from, label->base + to);
                }
            }
        }
    }

    std::unique_ptr<const Graph> take() { return std::move(graph_); }

private:
    const Label* label_of(MapId map) const {
        const auto found = graph_->labels.find(map);
        return found == graph_->labels.end() ? nullptr : &found->second;
    }

    void lead(int from, int to) { join(graph_->edges[from], from, to); }
    void lead(int from, const std::vector<int>& to) {
        for (const int vertex : to) {
            lead(from, vertex);
        }
    }

    /// The vertex by which one leaves a cell or lands there; -1 where nobody can stand.
    int vertex_at(const Label& label, Cell cell) const {
        // A component wins over a gate on the same cell. With portals_ at 5, a cell that belongs
        // to gate 2 alone gives vertex 7.
        const int component = label.local->component_at(cell);
        const int gate = label.local->gate_at(cell);
        return component >= 0 ? label.base + component : gate >= 0 ? portals_ + gate : -1;
    }

    // Portals are handed out in step with the gates, so this may run once at most for each gate
    // and link counted in the constructor. The reference it returns lasts until the next gate is
    // added.
    Graph::Gate& add_gate(std::vector<int> from) {
        const int index = static_cast<int>(graph_->gates.size()), portal = portals_ + index;
        graph_->portal_gate[portal] = index;
        for (const int vertex : from) {
            // The same relation as the gate's from, the other way round: Flood::spread uses it to
            // find the gates beside a vertex.
            graph_->into_gate[vertex].push_back(index);
        }
        graph_->gates.push_back({portal, std::move(from)});
        return graph_->gates.back();
    }

    void add_gates() {
        for (const Gen2WorldStory::Gate& gate : story_.gates) {
            const Label* label = label_of(gate.map);
            std::vector<int> beside, other_gates;
            // A gate on a map without a label gets no neighbours but is still added, since leaving
            // it out would shift the numbers of all later gates.
            for (const Cell cell : label ? gate.cells : std::vector<Cell>()) {
                const Local& local = *label->local;
                if (const int component = local.component_at(cell); component >= 0) {
                    beside.push_back(label->base + component);
                }
                for (const Cell step : DIRECTIONS) {
                    const int component = local.component_at(cell + step);
                    // The cells around count just where the cell itself is labelled as a gate;
                    // otherwise its own component, taken above, stands for it.
                    if (local.gate_at(cell) >= 0 && component >= 0) {
                        join(beside, -1, label->base + component);
                    }
                    if (const int other = local.gate_at(cell + step); other >= 0) {
                        other_gates.push_back(portals_ + other);
                    }
                }
            }
            // The vertices beside the gate lead into it and its portal leads back to them, so an
            // open gate joins its sides both ways. Neighbouring gates are joined portal to portal,
            // and the flood still stops at one that is closed.
            const int portal = add_gate(beside).portal;
            lead(portal, beside);
            lead(portal, other_gates);
        }
    }

    void add_links() {
        for (const Gen2WorldStory::Link& link : story_.links) {
            std::vector<int> from;
            for (const StoryPlace& place : link.at) {
                for (const int vertex : graph_->vertices_near(place)) {
                    join(from, -1, vertex);
                }
            }
            // A link works one way: from near one of its places to where it ends. Its gate number
            // is the count of story gates plus its own index.
            const int portal = add_gate(std::move(from)).portal;
            lead(portal, graph_->vertices_at(link.to));
        }
    }

    void add_warps(const Gen2WorldMap& map, const Label& label) {
        const WarpNumbers& numbers = WarpNumbers::of(walk_.data_);
        for (const WarpEvent& warp : map.events.warps) {
            const int from = vertex_at(label, warp.cell);
            if (from < 0) {
                continue;
            }
            const int index = warp.destination - numbers.first;
            if (warp.map.number == numbers.outside) {
                // Such a warp does not name its target, so it leads to each map that has a warp
                // into this one, at the same warp index there.
                for (const MapId outside : maps_into(map.id())) {
                    land(from, outside, index);
                }
            } else {
                land(from, warp.map, index);
            }
        }
    }

    /// Nowhere for a number that no warp has, as with those that lead the player back.
    void land(int from, MapId id, int index) {
        const Gen2WorldMap* map = walk_.data_.maps().world_map(id.group, id.number);
        if (map && index >= 0 && index < std::ssize(map->events.warps)) {
            lead(from, graph_->vertices_at({id, map->events.warps[index].cell}));
        }
    }

    // The table is filled in one pass over the warps at the first call. A map that no warp leads
    // to gets an empty set.
    const std::set<MapId>& maps_into(MapId target) {
        if (sources_.empty()) {
            for (const Gen2WorldMap& map : walk_.data_.maps().world_maps()) {
                for (const WarpEvent& warp : map.events.warps) {
                    sources_[warp.map].insert(map.id());
                }
            }
        }
        return sources_[target];
    }

    void add_connections(const Gen2WorldMap& map, const Label& label) {
        for (const MapConnection& connection : map.connections) {
            const Gen2WorldMap* target =
                walk_.data_.maps().world_map(connection.map.group, connection.map.number);
            const Label* there = label_of(connection.map);
            const Cell out = connection.direction;
            if (!target || !there || out == NO_DIRECTION) {
                continue;
            }
            // A connection up or down is crossed along a row, one to the side along a column. On a
            // map 20 cells wide and 18 high, the way down is tried from x 0 to 19 at y 17. The
            // edges lead outwards; the way back has to come from the other map's own connection.
            const bool along_x = out.y != 0;
            const int length = along_x ? map.collision_width : map.collision_height;
            for (int i = 0; i < length; ++i) {
                const Cell cell = along_x ? Cell{i, out == UP ? 0 : map.collision_height - 1}
                                          : Cell{out == LEFT ? 0 : map.collision_width - 1, i};
                const int from = vertex_at(label, cell);
                const int to = vertex_at(*there, connection_landing(*target, connection, cell));
                if (from >= 0 && to >= 0) {
                    lead(from, to);
                }
            }
        }
    }

    const Gen2WorldReachability& walk_;
    const Gen2WorldStory& story_;
    std::unique_ptr<Graph> graph_ = std::make_unique<Graph>();
    std::map<MapId, std::set<MapId>> sources_;
    int count_ = 0, portals_ = 0;
};

// A gate is known by its index in story.gates from here on: the labels report it through gate_at
// and the Builder turns it into a portal.
Gen2WorldReachability::Gen2WorldReachability(const GameData& data, const Gen2WorldStory& story)
    : data_(data), story_(story) {
    std::map<MapId, std::vector<std::pair<Cell, int>>> gates;
    for (std::size_t index = 0; index < story.gates.size(); ++index) {
        for (const Cell cell : story.gates[index].cells) {
            gates[story.gates[index].map].emplace_back(cell, static_cast<int>(index));
        }
    }
    for (const Gen2WorldMap& map : data.maps().world_maps()) {
        auto facts = std::make_unique<MapFacts>(data, map, story, gates[map.id()]);
        // A map without a tileset gets no facts and so no label or vertices, and warps or
        // connections to it add no edges.
        if (facts->ground.tileset) {
            facts_.emplace(map.id(), std::move(facts));
        }
    }
}

// Defined here because facts_ owns MapFacts through unique_ptr and the header just declares that
// type.
Gen2WorldReachability::~Gen2WorldReachability() = default;

const Gen2WorldReachability::MapFacts* Gen2WorldReachability::facts(const Gen2WorldMap& map) const {
    const auto found = facts_.find(map.id());
    return found == facts_.end() ? nullptr : found->second.get();
}

std::shared_ptr<const Gen2WorldReachability::Local> Gen2WorldReachability::label(
    const MapFacts& map, Moves moves) const {
    // Moves that the map does not test are masked out, so that graphs share a label where they
    // can. If tested is 0b0010, the moves 0b0110 and 0b0010 give the same entry.
    const Moves matter = moves & map.tested;
    auto& local = locals_[{map.ground.map.id(), matter}];
    if (!local) {
        local = std::make_shared<const Local>(map, matter);
    }
    return local;
}

const Gen2WorldReachability::Graph& Gen2WorldReachability::graph(Moves moves) const {
    auto& graph = graphs_[moves];
    if (!graph) {
        graph = Builder(*this, moves).take();
    }
    return *graph;
}

// Tries the cell's own component, then those of its neighbours, then the whole map. A map without
// a label gives an empty list. Answers are cached, and the references stay good while others are
// added, as places is a std::map.
const std::vector<int>& Gen2WorldReachability::Graph::vertices_at(const StoryPlace& place) const {
    const auto [found, added] = places.try_emplace(place);
    const auto label = labels.find(place.map);
    std::vector<int>& vertices = found->second;
    if (!added || label == labels.end()) {
        return vertices;
    }
    const Local& local = *label->second.local;
    const int base = label->second.base;
    if (const int component = local.component_at(place.cell); component >= 0) {
        vertices = {base + component};
    } else if (!place.whole_map()) {
        for (const Cell step : DIRECTIONS) {
            if (const int beside = local.component_at(place.cell + step); beside >= 0) {
                join(vertices, -1, base + beside);
            }
        }
    }
    if (vertices.empty()) {
        // With base 3 and 2 components this gives vertices 3 and 4.
        vertices.resize(local.components);
        std::iota(vertices.begin(), vertices.end(), base);
    }
    return vertices;
}

const std::vector<int>& Gen2WorldReachability::Graph::vertices_near(const StoryPlace& place) const {
    const auto [found, added] = near.try_emplace(place);
    std::vector<int>& vertices = found->second;
    if (!added) {
        return vertices;
    }
    vertices = vertices_at(place);
    const auto label = labels.find(place.map);
    if (label != labels.end() && !place.whole_map()) {
        const Local& local = *label->second.local;
        for (const Cell step : DIRECTIONS) {
            // Somebody behind a counter is dealt with from two cells away. For a clerk at (5, 3)
            // and a counter at (5, 4), the component at (5, 5) is added.
            const int beyond = local.component_at(place.cell + step * 2);
            if (beyond >= 0 && local.counter_at(place.cell + step)) {
                join(vertices, -1, label->second.base + beyond);
            }
        }
    }
    return vertices;
}

// Flooding

Gen2WorldReachability::Flood::Flood(const Graph& graph)
    : graph(&graph), reached(graph.edges.size()), open(graph.gates.size()) {}

// Can be called again as more becomes known. A vertex enters fresh once, when it is first reached,
// and portals are among those listed.
void Gen2WorldReachability::Flood::spread(std::span<const int> from) {
    std::vector<int> frontier;
    const auto reach = [&](int vertex) {
        if (!reached[vertex]) {
            reached[vertex] = 1;
            fresh.push_back(vertex);
            frontier.push_back(vertex);
        }
    };
    for (const int vertex : from) {
        // A vertex reached earlier is gone through again, because its gate may have been opened
        // since; open_gate relies on this for a portal that was reached while closed.
        if (reached[vertex]) {
            frontier.push_back(vertex);
        }
        reach(vertex);
    }
    while (!frontier.empty()) {
        const int vertex = frontier.back();
        frontier.pop_back();
        if (const int gate = graph->portal_gate[vertex]; gate >= 0 && !open[gate]) {
            continue; // arrived in front of it, over the edge of a map
        }
        std::ranges::for_each(graph->edges[vertex], reach);
        // Closed gates are passed over here; open_gate looks at their from vertices when their
        // turn comes.
        for (const int gate : graph->into_gate[vertex]) {
            if (open[gate]) {
                reach(graph->gates[gate].portal);
            }
        }
    }
}

void Gen2WorldReachability::Flood::open_gate(int gate) {
    // Has to be set before spreading, which stops at closed portals. If nothing beside the gate is
    // reached yet, the flag is enough: a later spread comes through into_gate.
    open[gate] = 1;
    const Graph::Gate& opened = graph->gates[gate];
    const auto is_reached = [&](int vertex) { return reached[vertex] != 0; };
    if (is_reached(opened.portal) || std::ranges::any_of(opened.from, is_reached)) {
        spread(std::array{opened.portal});
    }
}

bool Gen2WorldReachability::Flood::reaches(const StoryPlace& place) const {
    // A place on a map without a label has no vertices and so is not reached.
    return place.anywhere() || std::ranges::any_of(graph->vertices_near(place), [&](int vertex) {
               return reached[vertex] != 0;
           });
}

} // namespace tavrel
