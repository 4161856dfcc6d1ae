/*
 * Turns the handling of objects in a script into nodes: how they face, move and stand, and the
 * battles that trainers among them begin. call_sprite_routine sends a routine to its handler by
 * name, and the handlers find out which object is meant from the map text in WalkState. A movement
 * is read from the ROM, or made from what earlier steps have put into the second buffer. If its
 * list has gaps, it waits in `pending_move` until store_movement has filled them, and is emitted
 * after that. Texts for the end of a battle may come before or after the battle's own node.
 */
#include "game/gen1/layout/field/events.h"
#include "game/gen1/layout/script/memory.h"
#include "game/gen1/layout/script/opcodes.h"
#include "game/gen1/layout/script/routines.h"
#include "game/gen1/translator/walk.h"

namespace tavrel::Gen1Translator {

using namespace Gen1Layout;

namespace {

// Cannot be mistaken for a real move, since those come from bytes and are never negative.
constexpr int FILLED_IN_LATER = -1; ///< a direction that the script writes behind the call

/// Puts into a node which object it is about. False when nobody knows.
bool set_object(ScriptNode& node, const WalkState& state) {
    // A number that is read in the game goes before a fixed one. Texts count from 1 and objects
    // from 0: text 4 is object 3, and a number from the game gets an offset lowered by 1.
    if (state.map_text_from) {
        node.set({Node::OBJECT_FROM, *state.map_text_from});
        node.set({Node::OBJECT_OFFSET, state.map_text_offset - 1});
    } else if (state.map_text) {
        node.set({Node::OBJECT, *state.map_text - 1});
    }
    return state.map_text_from || state.map_text;
}

/// Emits a node about the object, or refuses it.
Step emit_object(Walk& walk, NodePtr node, int next) {
    // The object is settled before the node is added, so a refusal leaves nothing behind in the
    // output.
    if (!set_object(*node, walk.state)) {
        return UNREAD;
    }
    walk.out.push_back(std::move(node));
    return next;
}

Step face(Walk& walk, int next) {
    const Known facing = walk.state.sprite_facing;
    // The value must be one of the keys in FACING_STEPS; other numbers are no direction.
    if (!facing || !has_key(FACING_STEPS, *facing)) {
        return UNREAD;
    }
    return emit_object(walk, make_node(NodeOp::OBJECT_FACING, {{Node::FACING, *facing}}), next);
}

Step face_and_wait(Walk& walk, int next) {
    const Step faced = face(walk, next);
    // The delay is emitted only after the turn has succeeded, so a refused call does not leave a
    // lone wait.
    if (faced != UNREAD) {
        emit_wait(walk, "set_sprite_facing_delay", next,
                  make_node(NodeOp::DELAY, {{Node::FRAMES, SPRITE_FACING_DELAY_FRAMES}}));
        // C is a known 0 after the delay, and later steps may rely on that.
        walk.state.c.load(0);
    }
    return faced;
}

/// A movement from the second buffer: filled with one direction, or a path towards the player.
Step move_by_buffer(Walk& walk, int next) {
    WalkState& state = walk.state;
    NodePtr node;
    // A buffer filled with one direction goes before a path. Either is used up here, so a second
    // movement needs its buffer to be prepared anew.
    if (state.move_fill) {
        node =
            make_node(NodeOp::OBJECT_MOVE, {{Node::MOVES, List()}, {Node::FILL, *state.move_fill}});
        state.move_fill.reset();
    } else if (state.path_ready && state.path) {
        node = make_node(NodeOp::OBJECT_PATH, {{Node::PERSPECTIVE, state.path->perspective},
                                               {Node::Y_ADJUST, state.path->y_adjust}});
        if (state.path->target) {
            node->set({Node::TARGET, *state.path->target});
        }
        state.path.reset();
        state.path_ready = false;
    } else {
        return UNREAD;
    }
    return emit_object(walk, std::move(node), next);
}

Step move(Walk& walk, int next) {
    WalkState& state = walk.state;
    // DE tells where the directions lie: in the second buffer, which earlier steps have described,
    // or at an address to be read from the ROM. An unknown DE gives an empty list and is refused.
    if (is_at(walk.context.layout.npc_movement_directions_2, state.de)) {
        return move_by_buffer(walk, next);
    }
    List moves = state.de ? movement_list(walk.context, *state.de) : List();
    if (moves.empty()) {
        return UNREAD;
    }
    const bool open = std::ranges::count(moves, Value(FILLED_IN_LATER)) > 0;
    const NodePtr node = make_node(NodeOp::OBJECT_MOVE, {{Node::MOVES, std::move(moves)}});
    if (!open) {
        return emit_object(walk, node, next);
    }
    // The object is fixed now, because the state may speak of another one by the time the gaps are
    // filled.
    if (!set_object(*node, state)) {
        return UNREAD;
    }
    // A copy is kept and nothing is emitted yet; store_movement adds the node to the output when
    // the last gap is closed.
    state.pending_move = *node;
    return next;
}

} // namespace

Step call_sprite_routine(Walk& walk, std::string_view routine, int target, int next) {
    if (routine == "set_sprite_facing") {
        return face(walk, next);
    }
    if (routine == "set_sprite_facing_delay") {
        return face_and_wait(walk, next);
    }
    if (routine == "sprite_stay") {
        return emit_object(walk, make_node(NodeOp::OBJECT_STAY), next);
    }
    if (routine == "move_sprite") {
        return move(walk, next);
    }
    if (routine == "decode_rle") {
        return decode_run_lengths(walk, next);
    }
    if (routine == "decode_arrow_movement") {
        return read_arrows(walk, next);
    }
    // Routines without special treatment here are followed like other calls, in the bank of the
    // current script.
    return call_routine(walk, walk.context.bank, target, next);
}

// Returns the moves up to the end mark. An empty list means failure: an address in RAM, a byte
// that is no move, too many moves, or the end of the ROM before the mark. A list that ends at once
// looks the same to the caller.
List movement_list(const WalkContext& context, int address) {
    if (address >= SCRIPT_WRAM_BASE) {
        return {};
    }
    List moves;
    for (int at = context.offset(address); context.rom.in_bounds(at); ++at) {
        const int move = context.rom.u8(at);
        if (move == NPC_MOVEMENT_END) {
            return moves;
        }
        // Tested after the end mark, so a list of exactly NPC_MOVEMENT_MAX moves is still
        // accepted.
        if (std::ssize(moves) == NPC_MOVEMENT_MAX) {
            break;
        }
        if (move == NPC_CHANGE_FACING) {
            moves.push_back(FILLED_IN_LATER);
        } else if (move >= NPC_RUN_FIRST && move <= NPC_RUN_LAST) {
            // Run codes are kept as they are, while the ordinary directions below are shifted
            // down. Their range must be tested first, or a code with low bits set would be
            // rejected as no move.
            moves.push_back(move);
        } else if (move & NPC_MOVEMENT_LOW_BITS) {
            break;
        } else {
            moves.push_back(move >> NPC_MOVEMENT_SHIFT);
        }
    }
    return {};
}

Store store_movement(Walk& walk, int address) {
    const LayoutProfile& layout = walk.context.layout;
    WalkState& state = walk.state;
    const Register& a = state.a;
    const int slot = address - layout.npc_movement_directions;
    if (state.pending_move && slot >= 0 && slot < NPC_MOVEMENT_MAX) {
        List moves = state.pending_move->get(Node::MOVES);
        const auto place = static_cast<std::size_t>(slot);
        // Just a gap may be written to. With moves {2, -1}, slot 1 takes a byte, while slot 0 is
        // answered with NOT_NAMED.
        if (!a.value || place >= moves.size() || moves[place] != Value(FILLED_IN_LATER) ||
            *a.value & NPC_MOVEMENT_LOW_BITS) {
            return Store::NOT_NAMED;
        }
        moves[place] = *a.value >> NPC_MOVEMENT_SHIFT;
        const bool open = std::ranges::count(moves, Value(FILLED_IN_LATER)) > 0;
        state.pending_move->set({Node::MOVES, std::move(moves)});
        if (!open) {
            // The last gap is closed, so the movement joins the output at this point, behind
            // whatever was emitted since the call.
            walk.out.push_back(std::make_shared<ScriptNode>(*state.pending_move));
            state.pending_move.reset();
        }
        return Store::OK;
    }
    // The end that is written behind directions which fill the second buffer
    const int filled = address - layout.npc_movement_directions_2;
    // NPC_MOVEMENT_MAX itself is allowed, since the end mark may stand right behind a full buffer.
    // The fill is already recorded, so nothing more is emitted.
    return state.move_fill && filled >= 0 && filled <= NPC_MOVEMENT_MAX && a.known() &&
                   *a.value == NPC_MOVEMENT_END
               ? Store::OK
               : Store::NOT_NAMED;
}

Step sprite_pointer(Walk& walk, int page, int next) {
    WalkState& state = walk.state;
    // Here `map_text` serves as the slot and `warp_map` as the field within it. Page 1, slot 2 and
    // field 4 give the start of the second page plus 2 * SPRITE_SLOT_SIZE + 4.
    if (!state.map_text || !state.warp_map) {
        return UNREAD;
    }
    state.hl = walk.context.layout.sprite_state_data + page * SPRITE_SLOTS * SPRITE_SLOT_SIZE +
               *state.map_text * SPRITE_SLOT_SIZE + *state.warp_map;
    // Emptied so that a later warp does not take the field for a map.
    state.warp_map.reset();
    return next;
}

Step place_sprite(Walk& walk, int next) {
    const WalkState& state = walk.state;
    if (!state.sprite_map_y || !state.sprite_map_x) {
        return next; // it stays where it stands
    }
    if (!state.sprite_index) {
        return UNREAD;
    }
    const auto place = [&](std::string_view axis, int value) {
        walk.emit(NodeOp::OBJECT_POSITION, {{Node::OBJECT, *state.sprite_index - 1},
                                            {Node::AXIS_NAME, axis},
                                            {Node::VALUE, value - SPRITE_MAP_OFFSET}});
    };
    place("y", *state.sprite_map_y);
    place("x", *state.sprite_map_x);
    return next;
}

Step keep_end_texts(Walk& walk, int next) {
    WalkState& state = walk.state;
    // HL points at the text for a victory and DE at the one for a defeat; both must be readable.
    const std::string won = box_text(walk.context, state.hl);
    const std::string lost = box_text(walk.context, state.de);
    if (won.empty() || lost.empty()) {
        return UNREAD;
    }
    state.end_texts = Node::row({{Node::WON, won}, {Node::LOST, lost}});
    // The battle may have been emitted already, and its node is then completed. The texts also
    // stay in the state for a battle that comes later.
    if (state.trainer_node) {
        state.trainer_node->set({Node::END_TEXTS, *state.end_texts});
    }
    return next;
}

Step engage_trainer(Walk& walk, int next) {
    WalkState& state = walk.state;
    walk.emit(NodeOp::TRAINER_BATTLE_OBJECT);
    // Kept so that texts set after this step can still be added to the node.
    state.trainer_node = walk.out.back();
    if (state.end_texts) {
        state.trainer_node->set({Node::END_TEXTS, *state.end_texts});
    }
    return next;
}

} // namespace tavrel::Gen1Translator
