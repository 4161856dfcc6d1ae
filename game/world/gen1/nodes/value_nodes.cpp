/*
 * Resolves the nodes that work with small numbers: scratch bytes, named bytes, marks, random
 * numbers and the index of a found cell. Setters of scratch bytes, marks and the saved index write
 * the value into `to.run` and also add a step, since that step takes effect only later and a test
 * further on in the same script must see the value now. Tests work out a condition and hand it to
 * take_side(), which resolves the matching arm. The table at the end ties each handler to its node
 * kind.
 */
#include <algorithm>

#include "game/world/gen1/node_table.h"
#include "game/world/state/world_state.h"

namespace tavrel {
namespace {

bool add_scratch(Resolution& to, const ScriptNode& node) {
    const int address = node.get(Node::ADDRESS);
    const int offset = node.get(Node::OFFSET);
    // A literal VALUE wins, then the index of the found cell, then a byte of memory. The last two
    // wrap to a byte: index 3 with offset -4 gives 255.
    const int value = node.has(Node::VALUE) ? node.get(Node::VALUE)
                      : node.has(Node::FROM_NAME)
                          ? (to.run.coord_index + offset) & 0xFF // of the cell just found
                          : scratch_at(to, node.get(Node::FROM), offset);
    to.run.scratch.set(address, value);
    to.steps.push_back(step::Scratch{address, value});
    return true;
}

/// A random number, or again the one that the script has loaded.
int drawn_for(Resolution& to, const ScriptNode& node) {
    // Without ROLLED each call draws anew and replaces the stored number. With it the stored one
    // is used again, and drawn only if this script has none yet.
    if (!node.get(Node::ROLLED) || !to.run.roll) {
        to.run.roll = roll(to);
    }
    return *to.run.roll;
}

/// The part of it that a script looks at.
int random_part(const ScriptNode& node, int drawn) {
    // The mask comes before the shift: 0xB6 with mask 0x30 and shift 4 gives 3. Without a mask the
    // shift is ignored, too.
    return node.has(Node::MASK)
               ? (drawn & node.get(Node::MASK)) >> std::clamp(node.get(Node::SHIFT), 0, 7)
               : drawn;
}

bool add_byte(Resolution& to, const ScriptNode& node) {
    int value = node.get(Node::VALUE);
    if (node.get(Node::RANDOM)) {
        value = random_part(node, drawn_for(to, node));
    }
    to.steps.push_back(step::NamedByte{node.get(Node::NAME), value});
    return true;
}

bool add_mark(Resolution& to, const ScriptNode& node) {
    const std::string name = node.get(Node::NAME);
    const int value = node.has(Node::VALUE) ? node.get(Node::VALUE) : int{node.get(Node::SET)};
    to.run.marks[name] = value;
    to.steps.push_back(step::Volatile{name, value});
    return true;
}

bool index_matches(const ScriptNode& node, int index) {
    return node.get(Node::TEST) == "below" ? index < node.get(Node::INDEX)
                                           : index == node.get(Node::INDEX);
}

constexpr NodeRow VALUE_NODES[] = {
    {NodeOp::VOLATILE, add_mark},
    {NodeOp::VOLATILE_TEST,
     [](Resolution& to, const ScriptNode& node) {
         const std::string name = node.get(Node::NAME);
         // A mark cleared by this script is found here with 0 and so hides the older value, which
         // is asked for only when there is no entry.
         const auto changed = to.run.marks.find(name);
         return take_side(
             to, node,
             (changed != to.run.marks.end() ? changed->second : volatile_value(to, name)) != 0);
     }},
    {NodeOp::STORE_BYTE, add_byte},
    {NodeOp::SCRATCH, add_scratch},
    {NodeOp::SCRATCH_TEST,
     [](Resolution& to, const ScriptNode& node) {
         return take_side(to, node,
                          to.run.scratch[node.get(Node::ADDRESS)] == node.get(Node::VALUE));
     }},
    {NodeOp::RANDOM,
     [](Resolution& to, const ScriptNode& node) {
         const int value = random_part(node, drawn_for(to, node));
         // With VALUE the part must be equal, otherwise below BELOW: an unmasked number and a
         // BELOW of 64 hold for 0 to 63.
         return take_side(to, node,
                          node.has(Node::VALUE) ? value == node.get(Node::VALUE)
                                                : value < node.get(Node::BELOW));
     }},
    {NodeOp::RANDOM_BIT,
     [](Resolution& to, const ScriptNode& node) {
         return take_side(to, node, (drawn_for(to, node) >> (node.get(Node::BIT) & 7) & 1) != 0);
     }},
    {NodeOp::COORD_INDEX,
     [](Resolution& to, const ScriptNode& node) {
         return take_side(to, node, index_matches(node, to.run.coord_index));
     }},
    {NodeOp::SAVE_COORD_INDEX,
     [](Resolution& to, const ScriptNode& node) {
         const int value = node.get(Node::VALUE);
         // A negative VALUE stands for the cell just found: index 2 with offset 1 saves 3.
         to.run.saved_coord_index =
             value < 0 ? (to.run.coord_index + node.get(Node::OFFSET)) & 0xFF : value;
         to.steps.push_back(step::SavedCoordIndex{*to.run.saved_coord_index});
         return true;
     }},
    {NodeOp::SAVED_COORD_INDEX,
     [](Resolution& to, const ScriptNode& node) {
         // An index saved by this script goes before the one in memory, as its step has not run
         // yet.
         return take_side(
             to, node,
             index_matches(node, to.run.saved_coord_index.value_or(to.memory.saved_coord_index)));
     }},
};

} // namespace

std::span<const NodeRow> node_table::values() {
    return VALUE_NODES;
}

} // namespace tavrel
