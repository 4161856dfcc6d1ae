#pragma once

#include <memory>
#include <span>
#include <utility>
#include <vector>

#include "game/data/records/gen2_world_map.h"
#include "game/world/catalogue/reachability.h"
#include "game/world/overworld/ground/ground.h"

namespace tavrel {

/// What is the same on a map whatever moves the player has.
struct Gen2WorldReachability::MapFacts {
    MapFacts(const GameData& data, const Gen2WorldMap& map, const Gen2WorldStory& story,
             std::span<const std::pair<Cell, int>> gates);

    Ground ground;
    std::vector<int> codes; ///< collision by cell
    std::vector<char> walls;
    std::vector<int> gates;       ///< of the story by cell, or -1
    std::vector<char> only_block; ///< by cell: the gate is a block that a script changes
    std::vector<int> counters;    ///< by cell: 0 for one across which people talk, or -1
    std::vector<std::pair<Cell, Moves>> moved; ///< boulders and rocks, by what moves them
    Moves tested = 0;                          ///< moves that change anything here

    int width() const { return ground.map.collision_width; }
    bool holds(Cell cell) const { return cell_in_bounds(ground, cell); }
    std::size_t index(Cell cell) const {
        return static_cast<std::size_t>(cell.y) * static_cast<std::size_t>(width()) +
               static_cast<std::size_t>(cell.x);
    }
    bool standable(int code, Moves moves) const;
    bool side_blocked(Cell cell, Cell step) const;
};

/// The parts of a map within which one can walk to and fro.
struct Gen2WorldReachability::Local {
    Local(const MapFacts& map, Moves moves);

    int component_at(Cell cell) const { return at(component, cell); } ///< -1 for none
    int gate_at(Cell cell) const { return at(gate, cell); } ///< of the story, if it blocks the cell

    bool counter_at(Cell cell) const { return at(counters, cell) >= 0; }

    int width, height;
    const std::vector<int>& counters;
    int components = 0;
    std::vector<int> component, gate;       ///< by cell
    std::vector<std::pair<int, int>> steps; ///< one-way, between parts

private:
    int at(const std::vector<int>& cells, Cell cell) const {
        const bool inside = cell.x >= 0 && cell.y >= 0 && cell.x < width && cell.y < height;
        return inside ? cells[static_cast<std::size_t>(cell.y * width + cell.x)] : -1;
    }
};

/// A map within a graph.
struct Gen2WorldReachability::Label {
    std::shared_ptr<const Local> local;
    int base = 0; ///< the vertex of its first part
};

} // namespace tavrel
