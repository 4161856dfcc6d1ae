/*
 * Finds a meaning for stores that depend on more than a plain name: the player's direction,
 * battles, buttons of a scripted walk, digits and items. store_other offers the address to one
 * function after another, and the first answer other than NOT_NAMED settles it. The functions
 * share WalkState, where halves of a battle or of a walk wait for each other. Some addresses have
 * several meanings, so the order of the functions is part of the result.
 */
#include "game/gen1/layout/field/events.h"
#include "game/gen1/layout/script/memory.h"
#include "game/gen1/translator/walk.h"

namespace tavrel::Gen1Translator {

using namespace Gen1Layout;

namespace {

// Never gives NOT_NAMED, so it is for functions that have recognised the address and want the
// search to end.
constexpr Store answer(bool ok) {
    return ok ? Store::OK : Store::REFUSED;
}

Store store_player(Walk& walk, int address) {
    const LayoutProfile& layout = walk.context.layout;
    const Register& a = walk.state.a;
    if (is_at(layout.player_moving_direction, address)) {
        // A known value that stands for no direction is accepted but leaves no node; an unknown
        // one is refused.
        const int facing = a.value ? player_dir_facing(*a.value) : -1;
        if (facing >= 0) {
            walk.emit(NodeOp::PLAYER_FACING, {{Node::FACING, facing}});
        }
        return answer(a.value.has_value());
    }
    if (!is_at(layout.walk_bike_surf_state, address)) {
        return Store::NOT_NAMED;
    }
    if (!a.known()) {
        return Store::REFUSED;
    }
    walk.emit(NodeOp::SET_RIDING, {{Node::MODE, *a.value}});
    return Store::OK;
}

Store store_object_facing(Walk& walk, int address) {
    const int object = sprite_facing_slot(walk.context.layout, address);
    const Known a = walk.state.a.value;
    // A negative slot means that the address is not the facing byte of an object, so the next
    // function may try it.
    if (object < 0) {
        return Store::NOT_NAMED;
    }
    if (!a || !has_key(FACING_STEPS, *a)) {
        return Store::REFUSED;
    }
    walk.emit(NodeOp::OBJECT_FACING, {{Node::OBJECT, object}, {Node::FACING, *a}});
    return Store::OK;
}

/// The position of a cell in a list, kept for a later script.
Store store_saved_index(Walk& walk, int address) {
    constexpr int FOUND_IN_GAME = -1;
    const LayoutProfile& layout = walk.context.layout;
    const Register& a = walk.state.a;
    // The position was found by a search in the game, so its number is unknown here. The node then
    // gets -1 as its value, with an offset beside it if A was changed since.
    const bool found =
        is_at(layout.which_trade, a.source) || a.symbolic == SCRIPT_SYMBOLIC_COORD_INDEX;
    // The item_to_remove byte counts as a saved position only if A came from such a search.
    // Otherwise it is left for store_item.
    const bool saves = is_at(layout.saved_coord_index, address) ||
                       (found && is_at(layout.item_to_remove, address));
    if (!saves || (!found && !a.value)) {
        return Store::NOT_NAMED;
    }
    walk.emit(NodeOp::SAVE_COORD_INDEX, {{Node::VALUE, found ? FOUND_IN_GAME : *a.value}});
    if (found && a.offset != 0) {
        walk.out.back()->set({Node::OFFSET, a.offset});
    }
    return Store::OK;
}

/// Opponent and level come in either order; the second one begins the battle.
bool start_wild_battle(Walk& walk) {
    WalkState& state = walk.state;
    // One half alone is no failure: it waits for the other, and the answer is true.
    if (!state.opponent || !state.level) {
        return true;
    }
    if (*state.level < 1) {
        return false;
    }
    walk.emit(NodeOp::WILD_BATTLE, {{Node::SPECIES, *state.opponent}, {Node::LEVEL, *state.level}});
    if (state.battle_type) {
        walk.out.back()->set({Node::BATTLE_TYPE, *state.battle_type});
    }
    // All three are emptied, so the next battle needs its own opponent and level and does not
    // inherit a battle type.
    state.battle_type.reset();
    state.opponent.reset();
    state.level.reset();
    return true;
}

Store store_battle(Walk& walk, int address) {
    const LayoutProfile& layout = walk.context.layout;
    WalkState& state = walk.state;
    const Known a = state.a.value;
    if (is_at(layout.cur_enemy_level, address)) {
        // An unknown level replaces an older one before it is refused, so the old level cannot
        // begin a battle later.
        state.level = a;
        return answer(a && start_wild_battle(walk));
    }
    if (!is_at(layout.cur_opponent, address)) {
        return Store::NOT_NAMED;
    }
    // Numbers from OPPONENT_ID_OFFSET on are trainers: the offset plus 5 is class 5. The battle is
    // not begun here but in set_trainer_number, once the number is stored. Lower numbers are
    // creatures.
    if (a && *a >= OPPONENT_ID_OFFSET) {
        state.trainer_class = *a - OPPONENT_ID_OFFSET;
        return Store::OK;
    }
    const int species = a ? species_of(walk.context, *a) : 0;
    if (species < 1) {
        return Store::REFUSED;
    }
    state.opponent = species;
    return answer(start_wild_battle(walk));
}

/// Buttons of a scripted walk and their number. The walk may have begun before both are there.
Store store_buttons(Walk& walk, int address) {
    const LayoutProfile& layout = walk.context.layout;
    WalkState& state = walk.state;
    const Register& a = state.a;
    const int at = address - layout.simulated_joypad_end;
    const bool count = is_at(layout.simulated_joypad_index, address);
    const bool button = layout.simulated_joypad_end > 0 && at >= 0 && at <= SIMULATED_JOYPAD_MAX;
    // A count worked out from a position in a list is accepted, but walk_steps stays as it was
    // because the number is not known here.
    if (count && a.symbolic == SCRIPT_SYMBOLIC_COORD_INDEX) {
        return Store::OK;
    }
    if (!a.known() || (!count && !button)) {
        return Store::NOT_NAMED;
    }
    if (count) {
        state.walk_steps = a.value;
    } else {
        if (!state.walk_buffer) {
            state.walk_buffer.emplace();
        }
        const auto place = static_cast<std::size_t>(at);
        // Buttons may be stored in any order. Writing place 2 first makes the buffer three long,
        // with NOT_YET at places 0 and 1; the buffer never shrinks.
        state.walk_buffer->resize(std::max(state.walk_buffer->size(), place + 1),
                                  WalkState::NOT_YET);
        (*state.walk_buffer)[place] = *a.value;
    }
    // The 0 is a placeholder for the next address, as only a refusal matters here.
    const Step started = start_awaited_walk(walk, 0);
    // Buttons and count are both there, yet the walk is still waiting, so it is marked as overdue.
    if (state.walk_start == WalkState::Start::AWAITED && state.walk_buffer && state.walk_steps) {
        state.walk_start = WalkState::Start::OVERDUE;
    }
    return answer(started != UNREAD);
}

/// What a routine is to take from the bag, or how many creatures the aide wants.
Store store_item(Walk& walk, int address) {
    const LayoutProfile& layout = walk.context.layout;
    WalkState& state = walk.state;
    const Register& a = state.a;
    if (!is_at(layout.item_to_remove, address)) {
        return Store::REFUSED;
    }
    // Sources are looked at before the value, since an item chosen in the game has no number here.
    // A value read from some other byte in the game is accepted without changing what is to be
    // removed.
    if (a.source == SCRIPT_MENU_ITEM_SOURCE) {
        state.remove = SCRIPT_MENU_ITEM_SOURCE;
    } else if (is_at(layout.fossil_item, a.source)) {
        state.remove = SCRIPT_FOSSIL_ITEM_SOURCE;
    } else if (!a.runtime) {
        if (!a.value) {
            return Store::REFUSED;
        }
        // The same byte serves both uses, so both get the number; a 0 empties them.
        state.remove = state.aide_requirement = a.value > 0 ? a.value : Known();
    }
    return Store::OK;
}

// store_saved_index and store_decimal stand before store_item, which refuses each address that it
// does not know and so has to be the last.
constexpr Store (*MEANINGS[])(Walk&, int) = {
    store_player,  store_object_facing, store_saved_index, store_battle,
    store_buttons, store_movement,      store_decimal,     store_item,
};

} // namespace

// False means either that a function refused the store or that none of them knew the address; the
// caller cannot tell which.
bool store_other(Walk& walk, int address) {
    for (const auto meaning : MEANINGS) {
        if (const Store stored = meaning(walk, address); stored != Store::NOT_NAMED) {
            return stored == Store::OK;
        }
    }
    return false;
}

} // namespace tavrel::Gen1Translator
