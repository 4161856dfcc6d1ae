/*
 * Translates calls through the game's table of predefined routines into nodes of the translated
 * script. call_predefined takes the table index from A, reads a far pointer and picks a handler,
 * first by the address that the layout gives for it and then by the routine's name. The handlers
 * share one shape: they take what earlier instructions have left in the walk's state, emit a node
 * or pose a question, and return the address to go on from. A missing operand gives UNREAD, so
 * that nothing is emitted from a guess. Operands noted for a single call, such as the trade or the
 * new block, are reset once used, so that a later call cannot take them up again.
 */
#include "game/gen1/layout/facilities.h"
#include "game/gen1/layout/maps.h"
#include "game/gen1/layout/script/memory.h"
#include "game/gen1/layout/script/routines.h"
#include "game/gen1/translator/walk.h"

namespace tavrel::Gen1Translator {

using namespace Gen1Layout;

namespace {

Step pick_up(Walk& walk, int next) {
    walk.emit(NodeOp::PICK_UP_ITEM);
    return next;
}

Step trade(Walk& walk, int next) {
    if (!walk.state.trade) {
        return UNREAD;
    }
    walk.emit(NodeOp::TRADE, {{Node::TRADE_ID, *walk.state.trade}});
    walk.state.trade.reset();
    return next;
}

// B is the row and C the column. Only the block number is used up; B and C stay known for the code
// behind the call.
Step replace_block(Walk& walk, int next) {
    WalkState& state = walk.state;
    if (!state.new_block || !state.b.value || !state.c.value) {
        return UNREAD;
    }
    walk.emit(
        NodeOp::REPLACE_BLOCK,
        {{Node::BLOCK, *state.new_block}, {Node::Y, *state.b.value}, {Node::X, *state.c.value}});
    state.new_block.reset();
    return next;
}

// The list at item_list holds a count, that many floors and an end byte, while HL points to a
// parallel table with a warp and a map for each floor. With a count of 3 the floors lie at list +
// 1 to list + 3 and the end byte at list + 4.
Step ride_elevator(Walk& walk, int next) {
    const WalkContext& context = walk.context;
    WalkState& state = walk.state;
    if (!state.item_list || !state.hl) {
        return UNREAD;
    }
    const int list = *state.item_list, count = context.byte(list);
    // Both the count and the end byte must fit before a floor is read, since a wrong list address
    // would otherwise yield made-up floors.
    if (count < 1 || count > ELEVATOR_MAX_FLOORS ||
        context.byte(list + count + 1) != ELEVATOR_FLOOR_END) {
        return UNREAD;
    }
    List floors;
    for (int floor = 0; floor < count; ++floor) {
        const int warp = *state.hl + floor * ELEVATOR_WARP_SIZE;
        floors.push_back(Node::row({{Node::FLOOR, context.byte(list + 1 + floor)},
                                    {Node::WARP, context.byte(warp)},
                                    {Node::MAP, context.byte(warp + 1)}}));
    }
    walk.emit(NodeOp::ELEVATOR, {{Node::FLOORS, std::move(floors)}});
    state.item_list.reset();
    return next;
}

// The object is given in one of two ways: as a place whose value is known only in the game, or as
// a fixed index. The first is tried first and goes out with an offset of -1, whereas a fixed index
// goes out as it stands.
template <bool HIDDEN>
Step toggle(Walk& walk, int next) {
    WalkState& state = walk.state;
    if (state.toggle_from) {
        walk.emit(NodeOp::TOGGLE_OBJECT, {{Node::OBJECT_FROM, *state.toggle_from},
                                          {Node::OBJECT_OFFSET, -1},
                                          {Node::HIDDEN, HIDDEN}});
        state.toggle_from.reset();
        return next;
    }
    if (!state.toggle) {
        return UNREAD;
    }
    walk.emit(NodeOp::TOGGLE_OBJECT, {{Node::INDEX, *state.toggle}, {Node::HIDDEN, HIDDEN}});
    state.toggle.reset();
    return next;
}

struct PlacedRoutine {
    // A pointer to a member, so that one table serves whichever layout the walk uses.
    LayoutNumber Places::*place;
    Step (*act)(Walk&, int next);
};
constexpr PlacedRoutine PLACED_ROUTINES[] = {
    {&Places::pick_up_item, pick_up},
    {&Places::sub_bcd, spend_money},
    {&Places::add_bcd, add_coins},
    {&Places::in_game_trade, trade},
    {&Places::replace_tile_block, replace_block},
    {&Places::elevator_floor_menu, ride_elevator},
    {&Places::hide_object, toggle<true>},
    {&Places::show_object, toggle<false>},
};

// Those with a name, which are also called directly

Step show_emote(Walk& walk, int next) {
    // The object may be a known number or a value read in the game. Either way one is taken off,
    // so a known 3 becomes object 2, and a runtime value with offset 0 gets the offset -1.
    const WalkState& state = walk.state;
    const Register& object = state.emote_object;
    if ((!object.known() && !object.runtime) || !state.emote_kind) {
        return UNREAD;
    }
    walk.emit(NodeOp::EMOTE, {{Node::EMOTE_KIND, *state.emote_kind}});
    if (object.known()) {
        walk.out.back()->set({Node::OBJECT, *object.value - 1});
    } else {
        walk.out.back()->set({Node::OBJECT_FROM, *object.runtime});
        walk.out.back()->set({Node::OBJECT_OFFSET, object.offset - 1});
    }
    return next;
}

// Notes whom the path is to start from; find_path then checks that this has been done. A slot that
// is neither known nor the one of whoever is talking cannot be used.
Step aim_path(Walk& walk, int next) {
    WalkState& state = walk.state;
    const Register& slot = state.npc_sprite_offset;
    if (!slot.value && !slot.is_talking_slot()) {
        return UNREAD;
    }
    // The slot number sits in the upper half of the byte and one is taken off: 0x30 gives 3, then
    // 2. For the talking slot the number stays empty. A perspective that was not noted counts as
    // 0.
    state.path = {slot.value ? Known((*slot.value >> 4) - 1) : Known(),
                  state.npc_perspective.value_or(0), 0};
    return next;
}

// Emits nothing. It marks the path from aim_path as ready, and stops the walk when there is none.
Step find_path(Walk& walk, int next) {
    walk.state.path_ready = walk.state.path.has_value();
    return walk.state.path_ready ? next : UNREAD;
}

Step enter_hall_of_fame(Walk& walk, int next) {
    walk.emit(NodeOp::HALL_OF_FAME);
    walk.state.credits_hold = true;
    return next;
}

template <NodeOp OP>
Step emit_plain(Walk& walk, int next) {
    walk.emit(OP);
    return next;
}

// For routines whose call leaves no trace in the translated script.
Step pass(Walk&, int next) {
    return next;
}

// The amount is known only in the game, so B ends up with a source that stands for the answer
// instead of a value.
Step count_item(Walk& walk, int next) {
    WalkState& state = walk.state;
    if (!state.b.value) {
        return UNREAD;
    }
    state.asks.asked = *state.b.value;
    // The order matters: ask poses the test, hold_answer reads it from the state, and only then
    // may ask_nothing drop it.
    ask(state, TestKind::ITEM);
    state.b = {.source = hold_answer(state, state.test)};
    ask_nothing(state);
    return next;
}

/// Sets, clears or asks for a flag that is counted from the byte at HL.
Step act_on_flag(Walk& walk, int next) {
    WalkState& state = walk.state;
    const Known runtime = state.c.runtime;
    if (!state.b.known() || (!state.c.known() && !runtime) || !state.hl) {
        return UNREAD;
    }
    // With a runtime index, offset is just the constant part that is added to it; otherwise it is
    // the whole flag number in C.
    const int action = *state.b.value, offset = runtime ? state.c.offset : *state.c.value;
    const int event = event_flag(walk.context, state.hl, offset);
    // Engine flags are looked up only where no event flag fits. The missing one is negative, so
    // the larger of the two is the flag found: -1 and 40 give 40, while -1 twice is refused below.
    const int engine = event < 0 ? engine_flag(walk.context, state.hl, offset) : -1;
    const int flag = std::max(event, engine);
    if (flag < 0 || action < FLAG_ACTION_RESET || action > FLAG_ACTION_TEST) {
        return UNREAD;
    }
    // A test emits no node. It leaves its answer in C, just as count_item leaves one in B.
    if (action == FLAG_ACTION_TEST) {
        if (runtime) {
            state.asks.flag_action = {flag, event < 0, *runtime, offset};
            ask(state, TestKind::INDEXED_FLAG);
        } else {
            ask_flag(state, flag, event < 0);
        }
        state.c = {.source = hold_answer(state, state.test)};
        ask_nothing(state);
        return next;
    }
    // flag already includes the constant offset, which a runtime node carries separately. Flag 105
    // with offset 5 therefore goes out as 100, with 5 as its INDEX_OFFSET.
    const NodePtr node =
        flag_node(runtime ? flag - offset : flag, event < 0, action == FLAG_ACTION_SET);
    if (runtime) {
        node->set({Node::INDEX_SOURCE, *runtime});
        node->set({Node::INDEX_OFFSET, offset});
    }
    walk.emit(node);
    return next;
}

/// Nobody has caught it yet, but all is told of it.
Step show_starter(Walk& walk, int next) {
    const Known index = walk.state.species_index;
    const int species = index ? species_of(walk.context, *index) : 0;
    if (species < 1) {
        return UNREAD;
    }
    walk.emit(NodeOp::VELLDEX, {{Node::SPECIES, species}, {Node::WHOLE, true}});
    return next;
}

// Leaves the whole matter to the caller. PARTED passes through call_predefined unchanged, but
// call_routine turns it into UNREAD.
Step ask_aide(Walk&, int) {
    return PARTED;
}

struct NamedRoutine {
    std::string_view name;
    Step (*act)(Walk&, int next);
};
// Shared by call_predefined and call_routine, since these routines can be reached through the
// table as well as by a far call.
constexpr NamedRoutine NAMED_ROUTINES[] = {
    {"emotion_bubble", show_emote},
    {"calc_player_relative", aim_path},
    {"find_path_to_player", find_path},
    {"hall_of_fame_pc", enter_hall_of_fame},
    {"save_game_data", emit_plain<NodeOp::SAVE_GAME>},
    {"heal_party", emit_plain<NodeOp::HEAL_PARTY>},
    {"ossard_guys", pass},
    {"convert_npc_directions", pass},
    {"get_item_quantity", count_item},
    {"flag_action", act_on_flag},
    {"starter_dex", show_starter},
    {"display_dex_rating", emit_plain<NodeOp::DEX_RATING>},
    {"hollicks_aide", ask_aide},
};

} // namespace

// An empty result means that the name is not in the table. UNREAD, in contrast, means that the
// routine is known but its operands are not.
std::optional<Step> call_predefined_name(Walk& walk, std::string_view name, int next) {
    for (const NamedRoutine& routine : NAMED_ROUTINES) {
        if (routine.name == name) {
            return routine.act(walk, next);
        }
    }
    return {};
}

// Without a known A there is no telling which row of the table is meant.
Step call_predefined(Walk& walk, int next) {
    const WalkContext& context = walk.context;
    if (!walk.state.a.value) {
        return UNREAD;
    }
    const BankedAddress entry =
        context.rom.far_pointer(context.layout.predef_pointers + *walk.state.a.value * PREDEF_SIZE);
    const int at = banked(entry.bank, entry.address);
    // Addresses from the layout come first; the name is looked up only when none of them matches.
    for (const PlacedRoutine& routine : PLACED_ROUTINES) {
        if (is_at(context.layout.*routine.place, at)) {
            return routine.act(walk, next);
        }
    }
    return call_predefined_name(walk, context.names.banked_calls.name_at(at), next)
        .value_or(UNREAD);
}

} // namespace tavrel::Gen1Translator
