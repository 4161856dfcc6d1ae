/*
 * Resolves a search in one of the trash cans that hide the two locks of a gym door. Two event
 * flags tell how far the player has come, and the bytes of the world name the cans that hold the
 * locks. A find sets flags, queues the bytes for the next search and chooses the arm of the node
 * with which the script goes on.
 */
#include "game/gen1/layout/field/hidden_objects.h"
#include "game/gen1/layout/script/memory.h"
#include "game/world/gen1/node_table.h"
#include "game/world/state/world_state.h"

namespace tavrel {
namespace {

using namespace Gen1Layout;

constexpr const char *FIRST_CAN = "first_lock_trash_can", *SECOND_CAN = "second_lock_trash_can",
                     *OTHER_CAN = "second_lock_trash_can_alt";

/// The door of a gym has two locks, each hidden in one of its trash cans.
class TrashCan {
public:
    TrashCan(Resolution& to, const ScriptNode& node)
        : to_(to), node_(node), can_(node.get(Node::CAN)) {}

    bool search() { return resolve(to_, arm_of(node_, find())); }

private:
    Arm find() {
        // With the second lock open there is nothing left to find.
        if (is_flag_set(to_, LOCK_2ND_EVENT)) {
            return Arm::TRASH;
        }
        if (!is_flag_set(to_, LOCK_1ST_EVENT)) {
            // Before the first lock is found a wrong can costs nothing.
            if (can_ != byte(FIRST_CAN)) {
                return Arm::TRASH;
            }
            set_flag(to_, LOCK_1ST_EVENT, true);
            hide_second_lock();
            return Arm::FIRST_LOCK;
        }
        if (can_ == byte(SECOND_CAN) || (has_two_cans() && can_ == byte(OTHER_CAN))) {
            set_flag(to_, LOCK_2ND_EVENT, true);
            to_.steps.push_back(step::MapLoad{MAP_LOADED_2_BIT});
            return Arm::SECOND_LOCK;
        }
        // A wrong can now closes the first lock again and draws a new place for it.
        set_flag(to_, LOCK_1ST_EVENT, false);
        to_.steps.push_back(step::NamedByte{FIRST_CAN, roll(to_) & TRASH_FIRST_MASK});
        return Arm::RESET;
    }

    /// In one of the cans that the first one's row of the table names. The draw may read beyond the
    /// table, as the cartridge does.
    void hide_second_lock() {
        const int row = can_ * node_.get(Node::ROW_SIZE);
        // The swap exchanges the halves of the byte: 0x2F becomes 0xF2.
        const int drawn = roll(to_), swapped = (drawn & 15) << 4 | drawn >> 4;
        if (!has_two_cans()) {
            // The row starts with a mask. Mask 3 and swapped 0x12 give 2, so place 1 and the byte
            // at row + 2. A result of 0 wraps to 255 and reads far behind the row.
            const int place = ((table(row) & swapped) - 1) & 0xFF;
            to_.steps.push_back(
                step::NamedByte{SECOND_CAN, table(row + 1 + place) & TRASH_CAN_MASK});
            return;
        }
        const int cans = table(row);
        // The row starts with a count, followed by pairs. Count 4 and a draw of 6 choose pair 2,
        // the bytes at row + 5 and row + 6. Either can of the pair will then open the second lock.
        const int pair = row + 2 * (cans == 2   ? drawn & 1
                                    : cans == 3 ? swapped
                                    : cans == 4 ? drawn & 3
                                                : 0);
        to_.steps.push_back(step::NamedByte{SECOND_CAN, table(pair + 1)});
        to_.steps.push_back(step::NamedByte{OTHER_CAN, table(pair + 2)});
    }

    /// In the third edition.
    bool has_two_cans() const { return node_.get(Node::ROW_SIZE) != TRASH_ROW_SIZE; }

    int table(int place) const {
        return as_small_int(value_at(node_.get(Node::TABLE_BYTES), place));
    }
    int byte(const char* name) const { return to_.state().values().gen1_bytes.of(name); }

    Resolution& to_;
    const ScriptNode& node_;
    int can_;
};

constexpr NodeRow TRASH_CAN_NODES[] = {
    {NodeOp::GYM_TRASH,
     [](Resolution& to, const ScriptNode& node) { return TrashCan(to, node).search(); }},
};

} // namespace

std::span<const NodeRow> node_table::trash_cans() {
    return TRASH_CAN_NODES;
}

} // namespace tavrel
