/*
 * Decides where the isle creature flees when the player walks. A step counter in the event
 * variables drives it: it sets when the creature is visible, when it rests, and which of several
 * equal ways it takes, so the same positions and count give the same result. Flight tries its
 * rules in a fixed order: put a rock between itself and the player, move away, sidestep on a
 * shared row or column, then take whatever is free. The count advances separately through
 * count_step_on_isle.
 */
#include "game/gen3/field/objects/isle_creature.h"

#include <array>
#include <cstdlib>
#include <vector>

#include "game/gen3/field/places.h"
#include "game/gen3/world/behaviors.h"

namespace tavrel {

namespace {

constexpr Cell ROCKS[] = {{21, 16}, {25, 16}, {16, 17}, {20, 20}};
// The two rhythms are independent: at step 8 the creature is visible and runs, at step 9 it is
// hidden and rests, and at step 72 it is visible and rests.
constexpr int SEEN_EVERY = 8, RESTS_EVERY = 9; ///< steps of the player

/// Each rule gives a direction or passes.
class Flight {
public:
    Flight(const Gen3ObjectStage& stage, Cell creature, const Gen3Object& player, int steps)
        : stage_(stage),
          creature_(creature),
          player_(player),
          way_(player.previous - creature),
          steps_(steps) {}

    Gen3Direction choose() const {
        for (const Cell rock : ROCKS) {
            // The first rock that yields a free way wins, so the order of ROCKS matters, and for
            // each rock the column is tried before the row.
            for (const bool columns : {true, false}) {
                if (const Gen3Direction way = behind_rock(rock, columns); way != NOWHERE) {
                    return way;
                }
            }
        }
        if (const Gen3Direction way = away(); way != NOWHERE) {
            return way;
        }
        if (const Gen3Direction way = along_axis(); way != NOWHERE) {
            return way;
        }
        const std::vector<Gen3Direction> free = free_among({NORTH, EAST, SOUTH, WEST});
        // The empty case is caught first, since the remainder would otherwise divide by zero.
        return free.empty() ? NOWHERE : free[static_cast<std::size_t>(steps_) % free.size()];
    }

private:
    bool is_free(Gen3Direction direction) const {
        const Cell cell = next_cell(creature_, direction);
        // NOWHERE is never free, which lets the rules pass it in as a candidate that simply fails.
        // The player's cell is refused even if it is grass.
        return direction != NOWHERE && cell != player_.current &&
               Gen3Behavior::is_grass(stage_.behavior_at(cell), stage_.group);
    }

    std::vector<Gen3Direction> free_among(std::array<Gen3Direction, 4> directions) const {
        std::vector<Gen3Direction> free;
        for (const Gen3Direction direction : directions) {
            if (is_free(direction)) {
                free.push_back(direction);
            }
        }
        return free;
    }

    /// Round a rock that stands in line with the player, on the column or on the row.
    Gen3Direction behind_rock(Cell rock, bool column) const {
        // These two swap the axes so that one body serves columns and rows: along is the
        // coordinate shared with the rock, across the one that runs past it.
        const auto along = [=](Cell cell) { return column ? cell.x : cell.y; };
        const auto across = [=](Cell cell) { return column ? cell.y : cell.x; };
        const Cell from = player_.previous;
        // The player must be in line with the rock and the creature strictly beyond it on the far
        // side; being level with the rock is not enough.
        if (along(from) != along(rock) ||
            (across(from) < across(rock) ? across(creature_) <= across(rock)
                                         : across(creature_) >= across(rock))) {
            return NOWHERE;
        }
        Gen3Direction way = NOWHERE;
        // One line off, the creature steps into the rock's line. With the rock at 21,16, the
        // player from 21,18 and the creature at 20,14, way_ is 1,4, so it goes EAST to 21,14.
        // Already in line, it moves further from the player; more than one line off, the rule
        // passes.
        if (std::abs(along(way_)) == 1) {
            way = along(way_) > 0 ? (column ? EAST : SOUTH) : (column ? WEST : NORTH);
        } else if (along(way_) == 0) {
            way = across(way_) > 0 ? (column ? NORTH : WEST) : (column ? SOUTH : EAST);
        }
        return is_free(way) ? way : NOWHERE;
    }

    Gen3Direction away() const {
        std::vector<Gen3Direction> ways;
        for (const Gen3Direction direction : free_among({NORTH, SOUTH, EAST, WEST})) {
            const Cell step = step_of(direction);
            // A negative dot product means the step leads away. For way_ 3,-2 that leaves SOUTH
            // and WEST, and an odd count picks WEST if both are free. No more than two directions
            // can qualify.
            if (way_.x * step.x + way_.y * step.y < 0) {
                ways.push_back(direction);
            }
        }
        return ways.empty()
                   ? NOWHERE
                   : ways[static_cast<std::size_t>(steps_) % std::min<std::size_t>(ways.size(), 2)];
    }

    Gen3Direction along_axis() const {
        const Cell now = player_.current;
        const auto first_free = [this](std::array<Gen3Direction, 3> directions) {
            for (const Gen3Direction direction : directions) {
                if (is_free(direction)) {
                    return direction;
                }
            }
            return NOWHERE;
        };
        // On a shared row the creature leaves it, first to the side away from the player's current
        // row, then NORTH or SOUTH. A NOWHERE in first place is skipped by is_free.
        if (way_.y == 0) {
            const Gen3Direction way = first_free({now.y > creature_.y   ? NORTH
                                                  : now.y < creature_.y ? SOUTH
                                                                        : NOWHERE,
                                                  NORTH, SOUTH});
            if (way != NOWHERE) {
                return way;
            }
        }
        // The same for a shared column. With neither axis shared the rule passes.
        return way_.x != 0 ? NOWHERE
                           : first_free({now.x > creature_.x   ? WEST
                                         : now.x < creature_.x ? EAST
                                                               : NOWHERE,
                                         EAST, WEST});
    }

    const Gen3ObjectStage& stage_;
    const Cell creature_;
    const Gen3Object& player_;
    const Cell way_; ///< to where the player was
    const int steps_;
};

} // namespace

Gen3Direction flight_of_isle_creature(Gen3ObjectStage& stage, const Gen3Object& player) {
    Gen3Object* const creature = stage.by_identity(Gen3Places::ISLE_CREATURE, Gen3Places::ISLE);
    // A player who did not change cells leaves the creature still, and its visibility is not
    // touched.
    if (!creature || player.previous == player.current) {
        return NOWHERE;
    }
    const int steps = stage.events->var_get(Gen3EventData::VAR_ISLE_STEP_COUNTER);
    creature->invisible = steps % SEEN_EVERY != 0;
    return steps % RESTS_EVERY == 0 ? NOWHERE
                                    : Flight(stage, creature->current, player, steps).choose();
}

void count_step_on_isle(Gen3ObjectStage& stage) {
    if (stage.group == Gen3Group::THESSOL && stage.camera->map_id() == Gen3Places::ISLE) {
        const int steps = stage.events->var_get(Gen3EventData::VAR_ISLE_STEP_COUNTER);
        // The remainder keeps the count from reaching 65535: 65534 goes to 0.
        stage.events->var_set(Gen3EventData::VAR_ISLE_STEP_COUNTER, (steps + 1) % 0xFFFF);
    }
}

} // namespace tavrel
