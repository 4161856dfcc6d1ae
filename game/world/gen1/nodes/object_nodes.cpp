/*
 * Turns the script nodes that move, turn, place or toggle the player and the objects of a map into
 * steps queued on a Resolution, and answers what a script asks about them. The handlers queue work
 * instead of doing it, so what a node decides about the player is also noted in to.run. Later
 * nodes read row, column, facing and riding there first and fall back to the world. Cell searches
 * leave a place in coord_index, which a later walk can turn into a number of steps. Questions end
 * in take_side, which gets the node and the answer.
 */
#include <algorithm>
#include <utility>

#include "game/data/records/gen2_world_map.h"
#include "game/gen1/layout/field/companion.h"
#include "game/gen1/layout/script/memory.h"
#include "game/world/gen1/movement.h"
#include "game/world/gen1/node_table.h"
#include "game/world/overworld/events/script_waits.h"
#include "game/world/overworld/people/map_object.h"

namespace tavrel {
namespace {

constexpr int FACING_CODE = 4; ///< scripts number facings in steps of four

/// Where the player stands, or will when the script has put him there.
Cell players_cell(const Resolution& to) {
    // The axes are replaced separately: with the player at x 5, y 7 and a script that has set row
    // 3, the result is x 5, y 3.
    const Cell stands = to.world.player.cell;
    return {to.run.column.value_or(stands.x), to.run.row.value_or(stands.y)};
}

Cell cell_of(const Record& row) {
    return {Node::read(row, Node::X), Node::read(row, Node::Y)};
}

/// The first row of a list whose cell that is, from 0; -1 for none.
int place_of(const List& rows, Cell cell) {
    const auto found = std::ranges::find_if(
        rows, [cell](const Value& row) { return cell_of(as_record(row)) == cell; });
    return found == rows.end() ? -1 : static_cast<int>(found - rows.begin());
}

/// Notes the place, from 1, for the nodes that follow.
bool find_cell(Resolution& to, const List& cells, Cell cell) {
    const int place = place_of(cells, cell);
    if (place >= 0) {
        // Place 0 is noted as 1. On a miss the number of an earlier search stays, so a node that
        // ignores the result goes on with the old one.
        to.run.coord_index = place + 1;
    }
    return place >= 0;
}

bool coordinate_holds(const Resolution& to, const ScriptNode& node) {
    const Cell here = players_cell(to);
    // Axis 0 tests the row, any other number the column.
    const int stands = node.get(Node::AXIS) == 0 ? here.y : here.x;
    const int value = node.get(Node::VALUE);
    const std::string test = node.get(Node::TEST);
    // The shift comes before the mask: for "bit", position 6 and value 1 give 3, whose lowest bit
    // is set, so the test holds. The clamp keeps the shift between 0 and 7. Any other name than
    // these two compares for equality.
    return test == "below" ? stands < value
           : test == "bit" ? (stands >> std::clamp(value, 0, 7) & 1) != 0
                           : stands == value;
}

/// A walk that leads somewhere also decides where the player looks: what the script says of that
/// was said before he set out.
void lead(Resolution& to, step::Walk walk) {
    // A mark once set stays, even if a later walk has no leg with a direction and at least one
    // step. The legs must be looked at before the walk is moved into the list below.
    to.run.walks |= std::ranges::any_of(
        walk.legs, [](const WalkLeg& leg) { return leg.direction >= 0 && leg.steps > 0; });
    to.steps.push_back(std::move(walk));
}

/// Arrows on the floor take the player along, turning round and round.
bool spin_along(Resolution& to, const ScriptNode& node) {
    const List& cells = node.get(Node::CELLS);
    const int place = place_of(cells, players_cell(to));
    // Away from the arrows no walk is queued, but the node still takes a side, the one for false.
    if (place >= 0) {
        const Record& row = as_record(value_at(cells, place));
        lead(to, {legs_of(Node::read(row, Node::MOVES)), true});
    }
    return take_side(to, node, place >= 0);
}

bool walk(Resolution& to, const ScriptNode& node) {
    step::Walk walk{legs_of(node.get(Node::MOVES))};
    if (node.has(Node::STEPS_OFFSET) && !walk.legs.empty()) {
        // The length of the first leg follows from the last cell search: coord_index 3 with an
        // offset of -1 gives 2 steps. With coord_index 1 it would be 0, and then the whole walk is
        // dropped, later legs included, while the node still reports true.
        walk.legs.front().steps = to.run.coord_index + node.get(Node::STEPS_OFFSET);
        if (walk.legs.front().steps < 1) {
            return true;
        }
    }
    lead(to, std::move(walk));
    return true;
}

bool move_object(Resolution& to, const ScriptNode& node) {
    step::ObjectMove move{object_of(to, node), moves_of(node.get(Node::MOVES))};
    // A fill replaces the listed moves by one direction repeated. Its count is either read from
    // the script's scratch memory, where an earlier node may have left it, or fixed in the node.
    if (const Record& fill = node.get(Node::FILL); !fill.empty()) {
        const int count = Node::has(fill, Node::FROM) ? scratch_at(to, Node::read(fill, Node::FROM),
                                                                   Node::read(fill, Node::OFFSET))
                                                      : Node::read(fill, Node::COUNT);
        // The clamp has to come before the cast, since a negative count would turn into a huge
        // size. A count of 0 or less leaves an empty list, and the move is queued all the same.
        move.moves.assign(
            static_cast<std::size_t>(std::clamp(count, 0, Gen1Layout::NPC_MOVEMENT_MAX)),
            Node::read(fill, Node::DIRECTION));
    }
    to.steps.push_back(std::move(move));
    return true;
}

/// Each object has four rows: the way that it goes from where the player stands.
bool move_by_players_cell(Resolution& to, const ScriptNode& node) {
    constexpr int ROWS_OF_OBJECT = 4;
    const int object = object_of(to, node);
    const List& rows = node.get(Node::ROWS);
    // Object 2 owns rows 8 to 11. The first of them whose cell is the player's decides the way; if
    // none fits, nothing is queued.
    for (int row = object * ROWS_OF_OBJECT; row < (object + 1) * ROWS_OF_OBJECT; ++row) {
        const Record& way = as_record(value_at(rows, row));
        // An empty row has no cell, so it is passed over before its fields are read.
        if (!way.empty() && cell_of(way) == players_cell(to)) {
            to.steps.push_back(step::ObjectMove{object, moves_of(Node::read(way, Node::MOVES))});
            break;
        }
    }
    return true;
}

bool movement_runs(const Resolution& to, const ScriptNode& node) {
    const bool object = node.get(Node::WHO) == Gen1Layout::MOVEMENT_TEST_OBJECT;
    // With a number of remaining steps the node asks whether exactly that many are left, not
    // whether the movement is still running.
    if (node.has(Node::REMAINING)) {
        return node.get(Node::REMAINING) ==
               (object ? object_steps_remaining(to.world) : player_steps_remaining(to.world));
    }
    return object ? object_movement_running(to.world) : player_movement_running(to.world);
}

bool boulder_lies_on(Resolution& to, const ScriptNode& node) {
    const Gen2WorldObject* boulder = object_at(to, to.world.first.walk.last_boulder);
    // Without a boulder the search is skipped and coord_index stays as it was. With one, a hit
    // also notes which cell it lies on.
    return boulder && find_cell(to, node.get(Node::CELLS), boulder->cell);
}

// Keeping and restoring a position differ just in the type of step, so the two table rows share
// this handler.
template <typename Kept>
bool keep_or_restore(Resolution& to, const ScriptNode& node) {
    to.steps.push_back(Kept{node.get(Node::OBJECT)});
    return true;
}

// Pairs an operation with the handler that resolves it. A handler keeps nothing between calls;
// what has to outlast it goes into the Resolution.
constexpr NodeRow OBJECT_NODES[] = {
    {NodeOp::WALK, walk},
    {NodeOp::ARROW_MOVEMENT, spin_along},
    {NodeOp::PLAYER_FACING,
     [](Resolution& to, const ScriptNode& node) {
         // The script's 8 becomes facing 2. It is noted even when no step is queued, so that a
         // later FACING node sees it.
         to.run.facing = node.get(Node::FACING) / FACING_CODE;
         // After a walk that leads somewhere the step is left out, because it would turn the
         // player away from where the walk has left him looking.
         if (!to.run.walks) {
             to.steps.push_back(step::PlayerFacing{*to.run.facing});
         }
         return true;
     }},
    {NodeOp::SET_PLAYER_COORD,
     [](Resolution& to, const ScriptNode& node) {
         // The same axis test chooses the field to overwrite and tells the step which coordinate
         // it gets, so the noted cell and the queued change agree.
         const bool row = node.get(Node::AXIS) == 0;
         (row ? to.run.row : to.run.column) = node.get(Node::VALUE);
         to.steps.push_back(step::PlayerCoord{row, node.get(Node::VALUE)});
         return true;
     }},
    {NodeOp::SET_RIDING,
     [](Resolution& to, const ScriptNode& node) {
         constexpr MovementMode MODES[] = {MovementMode::WALK, MovementMode::BIKE,
                                           MovementMode::SURF};
         const int mode = node.get(Node::MODE);
         // Modes 0, 1 and 2 stand for the entries above in that order. Any other number changes
         // nothing and makes the node report false.
         const bool known = mode >= 0 && mode < std::ssize(MODES);
         if (known) {
             to.run.riding = MODES[mode];
             to.steps.push_back(step::Riding{MODES[mode]});
         }
         return known;
     }},
    {NodeOp::RIDING,
     [](Resolution& to, const ScriptNode& node) {
         // Riding means any mode but walking, so surfing counts too.
         return take_side(to, node,
                          to.run.riding.value_or(to.world.player.mode) != MovementMode::WALK);
     }},
    {NodeOp::FACING,
     [](Resolution& to, const ScriptNode& node) {
         // The facing is multiplied here, not the script's code divided: facing 2 matches 8 alone,
         // while 9 matches nothing.
         return take_side(to, node,
                          to.run.facing.value_or(to.world.player.facing) * FACING_CODE ==
                              node.get(Node::FACING));
     }},
    {NodeOp::PLAYER_COORD,
     [](Resolution& to, const ScriptNode& node) {
         return take_side(to, node, coordinate_holds(to, node));
     }},
    {NodeOp::PLAYER_IN_ARRAY,
     [](Resolution& to, const ScriptNode& node) {
         // Besides the answer, a hit leaves its place in coord_index for the nodes of the side
         // that is taken.
         return take_side(to, node, find_cell(to, node.get(Node::CELLS), players_cell(to)));
     }},
    {NodeOp::COORD_LOOKUP,
     [](Resolution& to, const ScriptNode& node) {
         // The result is dropped on purpose of the operation itself: it looks up a place and takes
         // no side.
         find_cell(to, node.get(Node::CELLS), players_cell(to));
         return true;
     }},
    {NodeOp::BOULDER_ON,
     [](Resolution& to, const ScriptNode& node) {
         return take_side(to, node, boulder_lies_on(to, node));
     }},
    {NodeOp::TALKING_TO,
     [](Resolution& to, const ScriptNode& node) {
         return take_side(to, node, was_talked_to(to, node.get(Node::OBJECT)));
     }},
    {NodeOp::OBJECT_MOVE, move_object},
    {NodeOp::OBJECT_COORD_MOVE, move_by_players_cell},
    {NodeOp::OBJECT_PATH,
     [](Resolution& to, const ScriptNode& node) {
         const int object = object_of(to, node);
         // A node without a target hands over the object's own number in its place.
         to.steps.push_back(
             step::ObjectPath{object, node.has(Node::TARGET) ? node.get(Node::TARGET) : object,
                              node.get(Node::PERSPECTIVE) != 0, node.get(Node::Y_ADJUST)});
         return true;
     }},
    {NodeOp::OBJECT_STAY,
     [](Resolution& to, const ScriptNode& node) {
         to.steps.push_back(step::ObjectStay{object_of(to, node)});
         return true;
     }},
    {NodeOp::OBJECT_FACING,
     [](Resolution& to, const ScriptNode& node) {
         to.steps.push_back(
             step::ObjectFacing{object_of(to, node), node.get(Node::FACING) / FACING_CODE});
         return true;
     }},
    {NodeOp::OBJECT_POSITION,
     [](Resolution& to, const ScriptNode& node) {
         // The axis comes as a name here, not as the number that SET_PLAYER_COORD reads; whatever
         // is not "y" counts as the column.
         to.steps.push_back(step::ObjectPosition{
             node.get(Node::OBJECT), node.get(Node::AXIS_NAME) == "y", node.get(Node::VALUE)});
         return true;
     }},
    {NodeOp::OBJECT_POSITION_SAVE, keep_or_restore<step::KeepPosition>},
    {NodeOp::OBJECT_POSITION_RESTORE, keep_or_restore<step::RestorePosition>},
    {NodeOp::TOGGLE_OBJECT,
     [](Resolution& to, const ScriptNode& node) {
         // An index in the node wins; otherwise it is looked up from the object.
         to.steps.push_back(step::Toggle{node.has(Node::INDEX)
                                             ? node.get(Node::INDEX)
                                             : toggle_index_of(to, object_of(to, node)),
                                         node.get(Node::HIDDEN)});
         return true;
     }},
    {NodeOp::EMOTE,
     [](Resolution& to, const ScriptNode& node) {
         to.steps.push_back(step::Emote{object_of(to, node), node.get(Node::EMOTE_KIND)});
         // The wait follows the emote in the list, so the steps after it are held back for that
         // many frames.
         to.steps.push_back(wait_frames(Gen1Layout::EMOTE_FRAMES));
         return true;
     }},
    {NodeOp::NPC_MOVEMENT_SCRIPT,
     [](Resolution& to, const ScriptNode& node) {
         to.steps.push_back(step::LedWalk{node.get(Node::TABLE), node.get(Node::OBJECT)});
         return true;
     }},
    {NodeOp::MOVEMENT_SCRIPT_RUNNING,
     [](Resolution& to, const ScriptNode& node) {
         // This looks at the memory, not at the queued steps: the NPC_MOVEMENT_SCRIPT handler
         // above merely queues a LedWalk and leaves the memory alone.
         return take_side(to, node, to.memory.led_walk.has_value());
     }},
    {NodeOp::MOVEMENT_RUNNING,
     [](Resolution& to, const ScriptNode& node) {
         return take_side(to, node, movement_runs(to, node));
     }},
};

} // namespace

// The span points at a table with static storage, so it stays valid as long as the program runs.
std::span<const NodeRow> node_table::objects() {
    return OBJECT_NODES;
}

} // namespace tavrel
