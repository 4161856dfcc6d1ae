/*
 * Lets walkers turn gates that pivot on the corner between four cells, and keeps how the gates
 * stand in the map's variables. load() picks the table for the camera's map and, on a reset,
 * stores the first orientations. ask() finds the arm that a step would cross and tests whether the
 * gate has room to turn; the push it answers with goes to turn(), which requests the show and
 * stores the new orientation. Shapes are written for a gate at orientation 0, so lookups have to
 * bring in the stored one.
 */
#include "game/gen3/field/player/rotating_gates.h"

#include <algorithm>
#include <iterator>

namespace tavrel {

namespace {

constexpr int QUARTERS = 4, WALL = 1; ///< only this kind of collision stops an arm

/// The inner and the outer half of an arm.
enum Half { INNER, OUTER, HALVES };

/// Which halves a gate's arms have, by its shape. An arm points where its place here and the gate's
/// orientation say.
constexpr bool ARMS[][QUARTERS][HALVES] = {
    {{true, false}, {true, false}, {}, {}},
    {{true, true}, {true, false}, {}, {}},
    {{true, false}, {true, true}, {}, {}},
    {{true, true}, {true, true}, {}, {}},
    {{true, false}, {true, false}, {true, false}, {}},
    {{true, true}, {true, false}, {true, false}, {}},
    {{true, false}, {true, true}, {true, false}, {}},
    {{true, false}, {true, false}, {true, true}, {}},
};

/// The cells, counted from the centre, that a half sweeps through: by the way the gate turns and by
/// where its arm points.
constexpr Cell SWEEPS[][QUARTERS][HALVES] = {
    {{{-1, -1}, {-1, -2}}, {{0, -1}, {1, -1}}, {{0, 0}, {0, 1}}, {{-1, 0}, {-2, 0}}},
    {{{0, -1}, {1, -2}}, {{0, 0}, {1, 0}}, {{-1, 0}, {-1, 1}}, {{-1, -1}, {-2, -1}}},
};

} // namespace

/// Where somebody has to come from, and which half gives way.
struct Gen3RotatingGates::Pushed {
    Gen3Direction direction;
    // The cell being entered, not the one left. The pivot is the upper left corner of cell {0, 0},
    // so a step west into {-1, -1} crosses the inner half of the arm that points up.
    Cell from_center;
    // The arm is given by where it points on the map: 0 up, 1 right, 2 down, 3 left.
    int rotation, arm;
    Half half;
};

std::span<const Gen3RotatingGates::Gate> Gen3RotatingGates::gates_of(Gen3Group group, MapId map) {
    constexpr MapId FIRST{12, 1}, SECOND{29, 8};
    // The place of a row decides which byte of the variables its gate gets, so reordering or
    // inserting rows changes what scripts read. The tables are static because the spans handed out
    // outlive this call.
    static constexpr Gate FP_FIRST[] = {{{12, 5}, 3, 0},  {{14, 7}, 3, 3},  {{16, 4}, 5, 1},
                                        {{15, 14}, 1, 0}, {{18, 13}, 4, 2}, {{8, 20}, 4, 2},
                                        {{16, 20}, 7, 1}};
    static constexpr Gate FP_SECOND[] = {
        {{13, 3}, 4, 3}, {{12, 6}, 4, 2}, {{3, 6}, 4, 2},  {{3, 9}, 5, 3},  {{8, 8}, 0, 1},
        {{2, 12}, 6, 2}, {{9, 13}, 1, 0}, {{3, 14}, 2, 1}, {{9, 15}, 3, 2}, {{3, 18}, 5, 2},
        {{2, 19}, 4, 0}, {{5, 21}, 0, 0}, {{9, 19}, 3, 3}, {{12, 20}, 4, 1}};
    static constexpr Gate THESSOL_FIRST[] = {{{6, 7}, 5, 1},   {{9, 15}, 5, 2}, {{3, 19}, 5, 1},
                                             {{2, 6}, 4, 1},   {{9, 12}, 4, 0}, {{6, 23}, 4, 0},
                                             {{12, 22}, 4, 0}, {{6, 3}, 3, 2}};
    static constexpr Gate THESSOL_SECOND[] = {{{14, 5}, 4, 1}, {{10, 6}, 1, 2}, {{6, 6}, 3, 1},
                                              {{14, 8}, 4, 1}, {{3, 10}, 2, 3}, {{9, 14}, 0, 1},
                                              {{3, 15}, 6, 0}, {{2, 17}, 1, 2}, {{12, 18}, 6, 3},
                                              {{5, 18}, 3, 1}, {{10, 19}, 2, 2}};

    if (group == Gen3Group::HAWE || (map != FIRST && map != SECOND)) {
        return {};
    }
    // The arrays differ in length and so in type; naming the span on one side gives both branches
    // a common type.
    return group == Gen3Group::FP
               ? (map == FIRST ? std::span<const Gate>(FP_FIRST) : FP_SECOND)
               : (map == FIRST ? std::span<const Gate>(THESSOL_FIRST) : THESSOL_SECOND);
}

void Gen3RotatingGates::load(bool reset) {
    map_ = camera_.map_id();
    gates_ = gates_of(events_.group(), map_);
    for (int gate = 0; reset && gate < static_cast<int>(gates_.size()); ++gate) {
        store(gate, gates_[static_cast<std::size_t>(gate)].orientation);
    }
}

// Two gates share a variable.

int Gen3RotatingGates::orientation(int gate) const {
    // The even gate has the low byte, the odd one the high byte: gate 3 is in the second variable,
    // shifted down by 8.
    return events_.var_get(Gen3EventData::VARS_START + gate / 2) >> (gate % 2 * 8) & 255;
}

// Clears the gate's own byte before setting it, so the neighbour in the same variable keeps its
// orientation.
void Gen3RotatingGates::store(int gate, int orientation) {
    const int id = Gen3EventData::VARS_START + gate / 2, shift = gate % 2 * 8;
    events_.var_set(id, (events_.var_get(id) & ~(255 << shift)) | orientation << shift);
}

Gen3RotatingGates::Answer Gen3RotatingGates::ask(Cell at, Gen3Direction direction,
                                                 bool looks_only) const {
    static constexpr Pushed PUSHED[] = {
        {SOUTH, {-2, 0}, 1, 3, OUTER},  {SOUTH, {-1, 0}, 1, 3, INNER},
        {SOUTH, {0, 0}, 2, 1, INNER},   {SOUTH, {1, 0}, 2, 1, OUTER},
        {NORTH, {-2, -1}, 2, 3, OUTER}, {NORTH, {-1, -1}, 2, 3, INNER},
        {NORTH, {0, -1}, 1, 1, INNER},  {NORTH, {1, -1}, 1, 1, OUTER},
        {WEST, {-1, -2}, 1, 0, OUTER},  {WEST, {-1, -1}, 1, 0, INNER},
        {WEST, {-1, 0}, 2, 2, INNER},   {WEST, {-1, 1}, 2, 2, OUTER},
        {EAST, {0, -2}, 2, 0, OUTER},   {EAST, {0, -1}, 2, 0, INNER},
        {EAST, {0, 0}, 1, 2, INNER},    {EAST, {0, 1}, 1, 2, OUTER},
    };
    // After a change of map the old gates stay here until load(); they must not answer for cells
    // of the new map.
    if (map_ != camera_.map_id()) {
        return {};
    }
    for (int index = 0; index < static_cast<int>(gates_.size()); ++index) {
        const Gate& gate = gates_[static_cast<std::size_t>(index)];
        const Cell from_center = at - gate.center - Gen3MapGrid::CORNER;
        const auto pushed = std::ranges::find_if(PUSHED, [&](const Pushed& row) {
            return row.direction == direction && row.from_center == from_center;
        });
        // Subtracting the orientation turns a direction on the map into a place in the shape. An
        // arm pointing up (0) on a gate at orientation 1 is place 3, since -1 & 3 is 3.
        if (pushed == std::end(PUSHED) ||
            !ARMS[gate.shape][(pushed->arm - orientation(index)) & 3][pushed->half]) {
            continue;
        }
        if (is_blocked(gate, index, pushed->rotation)) {
            return {.blocked = true, .push = {}};
        }
        if (!looks_only) {
            return {.blocked = false, .push = Push{index, pushed->rotation}};
        }
    }
    return {};
}

// Tests all arms, not just the pushed one, because the gate turns as a whole. The rotation has to
// be 1 or 2, as it picks the row of SWEEPS.
bool Gen3RotatingGates::is_blocked(const Gate& gate, int index, int rotation) const {
    const Cell center = gate.center + Gen3MapGrid::CORNER;
    for (int place = 0; place < QUARTERS; ++place) {
        for (const Half half : {INNER, OUTER}) {
            const Cell swept = SWEEPS[rotation - 1][(place + orientation(index)) & 3][half];
            if (ARMS[gate.shape][place][half] &&
                camera_.grid->collision_at(center + swept) == WALL) {
                return true;
            }
        }
    }
    return false;
}

void Gen3RotatingGates::turn(const Push& push, Gen3Requests& requests) {
    Gen3Request request{Gen3Request::Kind::ROTATE_GATE};
    request.gate = push.gate;
    request.orientation = orientation(push.gate);
    request.rotation = push.rotation;
    requests.push_back(request);
    // Rotation 1 is counterclockwise and takes a quarter off, with 3 standing in for -1: 0 becomes
    // 3. Rotation 2 adds one, and 3 becomes 0. The request above holds the orientation from before
    // the turn.
    store(push.gate, (request.orientation + (push.rotation == 1 ? 3 : 1)) & 3);
}

} // namespace tavrel
