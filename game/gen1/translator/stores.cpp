/*
 * Gives each write of A to memory its meaning for the translated script. store asks a row of
 * functions in turn: NOT_NAMED passes the address on, while OK and REFUSED end the search. A
 * meaning either emits a node or only keeps the value in the walk state for a later routine or
 * load. Order counts, since some functions note something and still pass the address on. Where
 * none of them answers, store_other has the last word.
 */
#include "game/core/text.h"
#include "game/gen1/layout/script/memory.h"
#include "game/gen1/layout/script/opcodes.h"
#include "game/gen1/translator/walk.h"

namespace tavrel::Gen1Translator {

using namespace Gen1Layout;

namespace {

/// Bytes by which a script hands a value to the routine that it calls next.
struct Handed {
    // The address in the layout, and the member of the walk state that keeps the value for the
    // routine to come.
    LayoutNumber Places::*place;
    Known WalkState::*kept;
};
constexpr Handed HANDED[] = {
    {&Places::text_box_id, &WalkState::text_box},
    {&Places::text_id_hram, &WalkState::map_text},
    {&Places::toggleable_index, &WalkState::toggle},
    {&Places::new_tile_block, &WalkState::new_block},
    {&Places::sprite_facing_hram, &WalkState::sprite_facing},
};

/// Bytes whose value a later load finds again; the first one leaves no other trace.
constexpr std::array REMEMBERED = {&Places::unlocked_orvex_doors, &Places::item_to_remove,
                                   &Places::hollicks_aide_reward, &Places::filtered_bag_count};

constexpr Store answer(bool ok) {
    return ok ? Store::OK : Store::REFUSED;
}

// Refuses when A is unknown, because store_state can only name a fixed state.
Store store_own_state(Walk& walk, int address) {
    return is_at(walk.context.layout.cur_map_script, address) ? answer(store_state(walk))
                                                              : Store::NOT_NAMED;
}

/// A byte of the states of all maps.
Store store_map_script(Walk& walk, int address) {
    const LayoutProfile& layout = walk.context.layout;
    const Register& a = walk.state.a;
    // The distance from the start of the table is the number in the node: an address 5 bytes in
    // gives byte 5.
    const int byte = address - layout.map_scripts;
    if (layout.map_scripts <= 0 || byte < 0 || byte >= MAP_SCRIPT_BYTES) {
        return Store::NOT_NAMED;
    }
    if (a.value) {
        walk.emit(NodeOp::SET_MAP_SCRIPT, {{Node::BYTE, byte}, {Node::VALUE, *a.value}});
    } else if (is_at(layout.saved_coord_index, a.source) && a.offset == 0) {
        walk.emit(NodeOp::SET_MAP_SCRIPT,
                  {{Node::BYTE, byte}, {Node::FROM_NAME, "saved_coord_index"}});
    } else if (!walk.state.map_script_returned || a.source != address) {
        return Store::REFUSED;
    }
    return Store::OK;
}

Store store_no_press(Walk& walk, int address) {
    if (!is_at(walk.context.layout.do_not_wait, address)) {
        return Store::NOT_NAMED;
    }
    // An unknown A counts as 0 here. Values other than 0 and 1 are refused.
    const int value = walk.state.a.value.value_or(0);
    walk.state.no_press = value == 1;
    return answer(value == 0 || value == 1);
}

/// Bytes that the world keeps by name.
Store store_byte(Walk& walk, int address) {
    const LayoutProfile& layout = walk.context.layout;
    WalkState& state = walk.state;
    std::string_view name = walk.context.names.stored_bytes.name_at(address);
    // The pointer takes two bytes, low byte first, so its high byte lies one behind and needs a
    // name of its own.
    if (name.empty() && layout.cur_map_text_ptr > 0 && address == layout.cur_map_text_ptr + 1) {
        name = "cur_map_text_ptr_high";
    }
    if (name.empty()) {
        return Store::NOT_NAMED;
    }
    if (state.a.known()) {
        walk.emit(NodeOp::STORE_BYTE, {{Node::NAME, name}, {Node::VALUE, *state.a.value}});
        return Store::OK;
    }
    if (!holds_random(walk)) {
        return Store::REFUSED;
    }
    // A random number has no value to write down, so the node carries the mask and the shift that
    // the script applied to it.
    walk.emit(NodeOp::STORE_BYTE, {{Node::NAME, name},
                                   {Node::RANDOM, true},
                                   {Node::MASK, state.a.mask},
                                   {Node::SHIFT, state.a.shift}});
    // ROLLED marks a store that comes after a number was already rolled on this path, be it for a
    // store or for a question. The first store goes without the mark and sets the state for those
    // behind it.
    if (state.random_rolled) {
        walk.out.back()->set({Node::ROLLED, true});
    }
    state.random_rolled = true;
    return Store::OK;
}

// Keeps the value by its address and mostly still answers NOT_NAMED, so that a later meaning can
// act on the same store. Only the door byte is settled here.
Store remember(Walk& walk, int address) {
    const LayoutProfile& layout = walk.context.layout;
    const Register& a = walk.state.a;
    const bool remembered = std::ranges::any_of(
        REMEMBERED, [&](LayoutNumber Places::*place) { return is_at(layout.*place, address); });
    if (!remembered || !a.known()) {
        return Store::NOT_NAMED;
    }
    walk.state.memory[address] = *a.value;
    return is_at(layout.unlocked_orvex_doors, address) ? Store::OK : Store::NOT_NAMED;
}

/// A whole byte of event flags.
Store store_flags(Walk& walk, int address) {
    WalkState& state = walk.state;
    const int first = event_flag(walk.context, address, 0);
    if (first < 0) {
        return Store::NOT_NAMED;
    }
    // The first mask picks the flags to emit, the second says which of them are set. Bits outside
    // the first mask get no node and keep what they had.
    const auto emit = [&](int bits, int values) {
        for (int bit = 0; bit < 8; ++bit) {
            if (bits >> bit & 1) {
                walk.emit(flag_node(first + bit, false, (values >> bit & 1) != 0));
            }
        }
    };
    // The byte itself, with bits set or taken out, or a new one
    const int taken = ~(state.a.mask | state.a.set) & 0xFF;
    // A must come from this very byte, and every changed bit must be one that was set or taken
    // out; otherwise the two masks do not describe the result.
    if (state.a.source == address && !(state.a.changed & ~(taken | state.a.set))) {
        emit(state.a.set, 0xFF);
        emit(taken, 0);
    } else if (state.a.known() && !state.a.source) {
        emit(0xFF, *state.a.value);
    } else {
        return Store::REFUSED;
    }
    return Store::OK;
}

Store hand_over(Walk& walk, int address) {
    const LayoutProfile& layout = walk.context.layout;
    WalkState& state = walk.state;
    for (const Handed& row : HANDED) {
        if (!is_at(layout.*row.place, address)) {
            continue;
        }
        // Only the text number may be a value of the running game. Then its origin and offset are
        // kept in place of the number, and each kind clears the other so that no earlier text is
        // left in force.
        const bool text = row.place == &Places::text_id_hram;
        if (text && state.a.runtime) {
            state.map_text.reset();
            state.map_text_from = state.a.runtime;
            state.map_text_offset = state.a.offset;
            return Store::OK;
        }
        if (!state.a.known()) {
            return Store::REFUSED;
        }
        if (text) {
            state.map_text_from.reset();
        }
        state.*row.kept = state.a.value;
        return Store::OK;
    }
    return Store::NOT_NAMED;
}

Store turn_player(Walk& walk, int address) {
    const Register& a = walk.state.a;
    if (!is_at(walk.context.layout.facing_direction, address)) {
        return Store::NOT_NAMED;
    }
    // Earlier comparisons were about the old facing, so what they settled is dropped even if the
    // new value turns out to be unknown.
    walk.state.facing_domain = {};
    if (!a.value || !has_key(FACING_STEPS, *a.value)) {
        return Store::NOT_NAMED;
    }
    walk.emit(NodeOp::PLAYER_FACING, {{Node::FACING, *a.value}});
    return Store::OK;
}

// The steps come in two stores, the high byte first: 2 and then 88 make 600. The high byte waits
// in the state, and a low byte without it is refused.
Store store_safari(Walk& walk, int address) {
    const LayoutProfile& layout = walk.context.layout;
    WalkState& state = walk.state;
    const Known a = state.a.value;
    if (is_at(layout.num_safari_balls, address)) {
        if (a) {
            // A known number goes into the node as it is; without one, the admission asked for
            // earlier must supply the name of the count.
            walk.emit(NodeOp::SAFARI_BALLS, {{Node::COUNT, *a}});
        } else if (!state.asks.safari_admission.empty()) {
            walk.emit(NodeOp::SAFARI_BALLS, {{Node::FROM_NAME, state.asks.safari_admission}});
        }
        return answer(a || !state.asks.safari_admission.empty());
    }
    if (is_at(layout.safari_steps, address)) {
        state.safari_steps_high = a;
        return answer(a.has_value());
    }
    if (layout.safari_steps <= 0 || address != layout.safari_steps + 1) {
        return Store::NOT_NAMED;
    }
    if (!a || !state.safari_steps_high) {
        return Store::REFUSED;
    }
    walk.emit(NodeOp::SAFARI_STEPS, {{Node::STEPS, *state.safari_steps_high * 256 + *a}});
    state.safari_steps_high.reset();
    return Store::OK;
}

// Accepts stores that need no node. Words are silent at both of their bytes, single bytes only at
// their own address.
Store pass_over(Walk& walk, int address) {
    const LayoutProfile& layout = walk.context.layout;
    const bool word = std::ranges::any_of(SCRIPT_SILENT_WORDS, [&](std::string_view name) {
        const int place = place_named(layout, name);
        return is_at(place, address) || (place > 0 && address == place + 1);
    });
    return word || !walk.context.names.silent_stores.name_at(address).empty() ? Store::OK
                                                                              : Store::NOT_NAMED;
}

/// What a store may mean: the first that knows the address decides.
constexpr Store (*MEANINGS[])(Walk&, int) = {
    store_own_state, store_map_script, store_no_press, store_byte,   remember,  store_named,
    store_flags,     hand_over,        turn_player,    store_safari, pass_over,
};

} // namespace

bool store(Walk& walk, Known address) {
    if (!address) {
        return false;
    }
    WalkState& state = walk.state;
    // Noted before any meaning is asked, so the doubt about an address is up to date even if the
    // store is refused. A later certain value lifts it.
    if (state.a.certain()) {
        state.doubted.erase(*address);
    } else {
        state.doubted.insert(*address);
    }
    if (is_at(walk.context.layout.which_trade, *address)) {
        state.coord_array = false; // its place in the list is gone
    }
    for (const auto meaning : MEANINGS) {
        if (const Store stored = meaning(walk, *address); stored != Store::NOT_NAMED) {
            return stored == Store::OK;
        }
    }
    return store_other(walk, *address);
}

// Goes through A, since the meanings read the value there. The state is saved before the load and
// restored before the result is looked at, so A comes back after a refused store too.
Step store_immediate(Walk& walk, int pc) {
    WalkState& state = walk.state;
    state.saved_af.push_back(state);
    state.a.load(walk.context.byte(pc + 1)); // only for the store: A stays as it is
    const bool stored = store(walk, state.hl);
    pop_af(state);
    return stored ? pc + SCRIPT_SHORT_SIZE : UNREAD;
}

bool store_state(Walk& walk) {
    const Known value = walk.state.a.value;
    if (!value) {
        return false;
    }
    // A state stored twice in a row gives one node. Only the last node is compared, so the same
    // state is emitted again once something else stands between.
    const bool same = !walk.out.empty() && walk.out.back()->op == NodeOp::SET_MAP_SCRIPT &&
                      walk.out.back()->get(Node::BYTE) == OWN_STATE &&
                      walk.out.back()->get(Node::VALUE) == *value;
    if (!same) {
        walk.emit(NodeOp::SET_MAP_SCRIPT, {{Node::BYTE, OWN_STATE}, {Node::VALUE, *value}});
    }
    return true;
}

} // namespace tavrel::Gen1Translator
