/*
 * Gives a meaning to a store of register A at an address that the layout knows by name.
 * store_named looks the address up in a table, whose row either keeps the value in WalkState or
 * calls a function that may emit a node. Addresses without a row go on to the scratch bytes and
 * then to the sprite slots. Several meanings need two stores, such as a map and then a warp, and
 * the first half waits in WalkState until the second one comes. REFUSED means that the address is
 * known but the value cannot be used, NOT_NAMED that nothing here knows the address.
 */
#include "game/gen1/layout/script/memory.h"
#include "game/gen1/translator/walk.h"

namespace tavrel::Gen1Translator {

using namespace Gen1Layout;

namespace {

/// A guide's walk begins once its table and its object are known.
void start_movement_script(Walk& walk) {
    WalkState& state = walk.state;
    // Runs after either half has been stored, so the two may come in any order. The table is
    // emptied once used, so that a later store does not begin the same walk again, while the
    // sprite index stays. Sprite indexes count from 1 and objects from 0: index 3 is object 2.
    if (state.npc_table && state.sprite_index) {
        walk.emit(NodeOp::NPC_MOVEMENT_SCRIPT,
                  {{Node::TABLE, *state.npc_table}, {Node::OBJECT, *state.sprite_index - 1}});
        state.npc_table.reset();
    }
}

// What becomes of the byte in A. Where it must be known, it is.

bool set_last_map(Walk& walk) {
    walk.emit(NodeOp::SET_LAST_MAP, {{Node::MAP, *walk.state.a.value}});
    return true;
}

bool set_blackout_map(Walk& walk) {
    walk.emit(NodeOp::SET_BLACKOUT_MAP, {{Node::MAP, *walk.state.a.value}});
    return true;
}

bool set_path_input(Walk& walk) {
    WalkState& state = walk.state;
    // A distance worked out in the game cannot be known here, so just the offset added to it goes
    // into the path. Without a path under way, A is kept whole as the sprite offset, and it must
    // then be a number or the slot of whoever is talking.
    if (state.a.symbolic == "npc_y_distance" && state.path) {
        state.path->y_adjust = state.a.offset;
        return true;
    }
    state.npc_sprite_offset = state.a;
    return state.a.value || state.a.is_talking_slot();
}

bool set_sprite_index(Walk& walk) {
    const LayoutProfile& layout = walk.context.layout;
    const int sprite_index = layout.sprite_index_wram;
    const Register& a = walk.state.a;
    // Must come before the assignment below, which would replace the kept index with an unknown
    // one.
    if (!a.known() && is_at(layout.text_id_hram, a.source)) {
        return true; // whoever talks, who goes on under the number that he had
    }
    walk.state.sprite_index = a.value;
    // The number exists only while the game runs, so a node copies it from its source byte with
    // the offset added.
    if (a.runtime) {
        walk.emit(
            NodeOp::SCRATCH,
            {{Node::ADDRESS, sprite_index}, {Node::FROM, *a.runtime}, {Node::OFFSET, a.offset}});
    }
    start_movement_script(walk);
    return a.known() || a.runtime;
}

bool set_trainer_number(Walk& walk) {
    WalkState& state = walk.state;
    const bool rival = state.a.symbolic == "rival_starter";
    // The class has to be there first; store_battle keeps it when the opponent is written. For the
    // rival the number may be unknown, because it depends on a choice made in the game.
    if (!state.trainer_class || (!state.a.known() && !rival)) {
        return false;
    }
    // For the rival, NUMBER is just the offset, to be read together with NUMBER_FROM.
    walk.emit(NodeOp::TRAINER_BATTLE, {{Node::CLASS, *state.trainer_class},
                                       {Node::NUMBER, rival ? state.a.offset : *state.a.value}});
    // The node is remembered because the texts for the end of the battle may be set after it. If
    // they were set earlier, they are added below.
    state.trainer_node = walk.out.back();
    if (rival) {
        state.trainer_node->set({Node::NUMBER_FROM, "rival_starter"});
    }
    if (state.end_texts) {
        state.trainer_node->set({Node::END_TEXTS, *state.end_texts});
    }
    // Each battle needs a class of its own, so a second number without a new opponent is refused.
    state.trainer_class.reset();
    return true;
}

bool set_warp(Walk& walk) {
    // The map must have been stored before the warp number, since this store emits the node.
    if (!walk.state.warp_map) {
        return false;
    }
    walk.emit(NodeOp::WARP_TO,
              {{Node::MAP, *walk.state.warp_map}, {Node::WARP, *walk.state.a.value}});
    return true;
}

bool set_text_table(Walk& walk) {
    // The table comes from `a_half_of` and not from the value of A, which is why the row does not
    // ask for A to be known.
    if (!walk.state.a_half_of) {
        return false;
    }
    walk.emit(NodeOp::TEXT_TABLE, {{Node::TABLE, *walk.state.a_half_of}});
    return true;
}

// AXIS is 0 for the row of player_y and 1 for that of player_x.
template <int AXIS>
bool set_player_coord(Walk& walk) {
    walk.emit(NodeOp::SET_PLAYER_COORD, {{Node::AXIS, AXIS}, {Node::VALUE, *walk.state.a.value}});
    return true;
}

template <bool RIVAL>
bool set_starter(Walk& walk) {
    const Register& a = walk.state.a;
    const int scratch = walk.context.layout.which_trade;
    // Without a value, A is accepted if it was read from the which_trade byte; the node then names
    // that byte for the game to read.
    if (!a.value && !is_at(scratch, a.source)) {
        return false;
    }
    if constexpr (!RIVAL) {
        // This is an optional inside an optional: the outer one says that the script has set a
        // starter, the inner one is empty if its species is not known here.
        walk.state.player_starter.emplace(a.value);
    }
    walk.emit(NodeOp::SET_STARTER, {{Node::WHO, RIVAL ? "rival" : "player"},
                                    a.value ? Node::Filled(Node::VALUE, *a.value)
                                            : Node::Filled(Node::SCRATCH, scratch)});
    return true;
}

/// Who joins the player or is shown to him. His first friend is the one that this script has made
/// him take, else whoever was meant before.
bool set_species(Walk& walk) {
    WalkState& state = walk.state;
    // A starter read back from memory is replaced by the one this script has set, known or not. If
    // the script has set none, species_index is left as it was. For other sources an unknown A
    // empties species_index, so that an old species is not used by mistake.
    if (!is_at(walk.context.layout.player_starter, state.a.source)) {
        state.species_index = state.a.value;
    } else if (state.player_starter) {
        state.species_index = *state.player_starter;
    }
    return true;
}

/// Who is to have a bubble over him.
bool set_emote_object(Walk& walk) {
    walk.state.emote_object = walk.state.a;
    return walk.state.a.known() || walk.state.a.runtime;
}

/// What a routine that names something is to name.
bool set_named(Walk& walk) {
    WalkState& state = walk.state;
    // An unknown value is not refused, since its source is kept beside it; the old index is
    // cleared in that case.
    state.named_index = state.a.value;
    state.named_source = state.a.source;
    state.set_bits = TestKind::DEX; // the last count lay in the same byte
    state.asks.counted = false;
    return true;
}

template <bool ITEM>
bool set_fossil(Walk& walk) {
    const Register& a = walk.state.a;
    // The choice from a menu is not known here, so it is accepted by its source and the node
    // refers to the menu.
    if (!a.value && a.source != SCRIPT_MENU_ITEM_SOURCE) {
        return false;
    }
    walk.emit(NodeOp::SET_FOSSIL, {{Node::WHICH, ITEM ? "item" : "mon"},
                                   a.value ? Node::Filled(Node::VALUE, *a.value)
                                           : Node::Filled(Node::FROM_NAME, "menu")});
    return true;
}

bool set_spawn_state(Walk& walk) {
    walk.emit(NodeOp::ZUMBREL, {{Node::WHAT, "spawn_state"}, {Node::VALUE, *walk.state.a.value}});
    return true;
}

bool set_gym_leader(Walk& walk) {
    // Storing 0 clears the name: 0 gives SET false, while 4 gives SET true and VALUE 4.
    const int leader = *walk.state.a.value;
    walk.emit(NodeOp::VOLATILE,
              {{Node::NAME, "gym_leader"}, {Node::SET, leader != 0}, {Node::VALUE, leader}});
    return true;
}

bool set_link_state(Walk& walk) {
    walk.emit(NodeOp::LINK_STATE, {{Node::VALUE, *walk.state.a.value}});
    return true;
}

// Accepts the store without a node or a change of state.
bool pass(Walk&) {
    return true;
}

/// A byte with a name: either its value is kept for whatever needs it later, or something happens.
struct NamedStore {
    // Points at a member of the layout and not at an address, so one table serves each layout.
    LayoutNumber Places::*place;
    bool needs_a; ///< refused when A is unknown
    // A row fills either `kept` or `act`. store_named uses `kept` without a check when `act` is
    // null, so a row with neither would crash.
    Known WalkState::*kept;
    bool (*act)(Walk&);
};
// The first row whose address matches wins. A function that reads the value of A without a check
// must have needs_a set in its row; the others test A themselves.
constexpr NamedStore NAMED_STORES[] = {
    {&Places::last_map, true, nullptr, set_last_map},
    {&Places::last_blackout_map, true, nullptr, set_blackout_map},
    {&Places::npc_relative_perspective, true, &WalkState::npc_perspective, nullptr},
    {&Places::npc_sprite_offset, false, nullptr, set_path_input},
    {&Places::npc_movement_table, true, &WalkState::npc_table, nullptr},
    {&Places::npc_movement_function, false, nullptr, pass},
    {&Places::sprite_index_wram, false, nullptr, set_sprite_index},
    {&Places::trainer_no, false, nullptr, set_trainer_number},
    {&Places::battle_type, true, &WalkState::battle_type, nullptr},
    {&Places::emotion_bubble_sprite, false, nullptr, set_emote_object},
    {&Places::which_emotion_bubble, true, &WalkState::emote_kind, nullptr},
    {&Places::warp_destination_map, true, &WalkState::warp_map, nullptr},
    {&Places::destination_warp_id, true, nullptr, set_warp},
    {&Places::cur_map_text_ptr, false, nullptr, set_text_table},
    {&Places::player_y, true, nullptr, set_player_coord<0>},
    {&Places::player_x, true, nullptr, set_player_coord<1>},
    {&Places::sprite_map_y, false, &WalkState::sprite_map_y, nullptr},
    {&Places::sprite_map_x, false, &WalkState::sprite_map_x, nullptr},
    {&Places::rival_starter, false, nullptr, set_starter<true>},
    {&Places::player_starter, false, nullptr, set_starter<false>},
    {&Places::cur_party_species, false, nullptr, set_species},
    {&Places::num_set_bits, false, nullptr, set_named},
    {&Places::hollicks_aide_reward, true, &WalkState::aide_item, nullptr},
    {&Places::fossil_item, false, nullptr, set_fossil<true>},
    {&Places::fossil_mon, false, nullptr, set_fossil<false>},
    {&Places::zumbrel_spawn_state, true, nullptr, set_spawn_state},
    {&Places::gym_leader_no, true, nullptr, set_gym_leader},
    {&Places::link_state, true, nullptr, set_link_state},
};

/// Where objects stand and how they look, two pages of slots.
Store store_sprite(Walk& walk, int address) {
    constexpr int PAGE = SPRITE_SLOTS * SPRITE_SLOT_SIZE;
    const LayoutProfile& layout = walk.context.layout;
    const Known a = walk.state.a.value;
    // The number of the object is remembered under its address, for a later step to look up.
    if (is_at(layout.object_to_hide, address) || is_at(layout.object_to_show, address)) {
        if (a) {
            walk.state.memory[address] = *a;
        }
        return a ? Store::OK : Store::REFUSED;
    }
    // Counts from the start of the first page. With `at` equal to PAGE + 3 * SPRITE_SLOT_SIZE +
    // SPRITE_MAP_Y_AT, the field is the map row and the object is 3 - 1 = 2.
    const int at = address - layout.sprite_state_data;
    if (layout.sprite_state_data <= 0 || at < 0 || at >= 2 * PAGE) {
        return Store::NOT_NAMED;
    }
    const int field = at % SPRITE_SLOT_SIZE;
    // Pixel fields of the first page are accepted without a node.
    if (at < PAGE) {
        return lists(SPRITE_PIXEL_FIELDS, field) ? Store::OK : Store::NOT_NAMED;
    }
    // In the second page an unknown value is let through for whichever field it is meant, and
    // leaves no node.
    if (!a) {
        return Store::OK;
    }
    if (field != SPRITE_MAP_Y_AT && field != SPRITE_MAP_X_AT) {
        return Store::NOT_NAMED;
    }
    // Stored map positions are SPRITE_MAP_OFFSET higher than those in the node, so it is taken
    // off.
    walk.emit(NodeOp::OBJECT_POSITION, {{Node::OBJECT, (at - PAGE) / SPRITE_SLOT_SIZE - 1},
                                        {Node::AXIS_NAME, field == SPRITE_MAP_Y_AT ? "y" : "x"},
                                        {Node::VALUE, *a - SPRITE_MAP_OFFSET}});
    return Store::OK;
}

/// Bytes that hand a value from one script to another.
Store store_scratch(Walk& walk, int address) {
    const LayoutProfile& layout = walk.context.layout;
    const Register& a = walk.state.a;
    const bool scratch = !walk.context.names.scratch_bytes.name_at(address).empty();
    // The order matters: a value that comes from the game is copied by source, and a plain number
    // is written just when A is known.
    if (scratch && a.runtime) {
        walk.emit(NodeOp::SCRATCH,
                  {{Node::ADDRESS, address}, {Node::FROM, *a.runtime}, {Node::OFFSET, a.offset}});
        return Store::OK;
    }
    if (scratch && a.symbolic == SCRIPT_SYMBOLIC_COORD_INDEX) {
        walk.emit(NodeOp::SCRATCH, {{Node::ADDRESS, address},
                                    {Node::FROM_NAME, SCRIPT_SYMBOLIC_COORD_INDEX},
                                    {Node::OFFSET, a.offset}});
        return Store::OK;
    }
    if (scratch && a.known()) {
        walk.emit(NodeOp::SCRATCH, {{Node::ADDRESS, address}, {Node::VALUE, *a.value}});
        // The flag bit is also kept in `memory`, so that it can be read back during the walk.
        if (is_at(layout.trainer_header_flag_bit, address)) {
            walk.state.memory[address] = *a.value;
        }
        // The others lie in a buffer for money as well.
        if (!walk.context.names.runtime_scratch.name_at(address).empty()) {
            return Store::OK;
        }
    }
    // May be reached after a scratch node has been emitted. NOT_NAMED then leaves the byte open to
    // a further meaning, such as a digit of an amount.
    return store_sprite(walk, address);
}

} // namespace

Store store_named(Walk& walk, int address) {
    const LayoutProfile& layout = walk.context.layout;
    WalkState& state = walk.state;
    const auto row = std::ranges::find_if(
        NAMED_STORES, [&](const NamedStore& named) { return is_at(layout.*named.place, address); });
    if (row == std::end(NAMED_STORES)) {
        return store_scratch(walk, address);
    }
    // Must come before the call below, as some of these functions read the value of A without
    // looking.
    if (!state.a.value && row->needs_a) {
        return Store::REFUSED;
    }
    if (row->act) {
        return row->act(walk) ? Store::OK : Store::REFUSED;
    }
    // In rows that do not need A, an unknown value empties the field and so clears an older one.
    state.*row->kept = state.a.value;
    // Does nothing until both the table and the sprite index are there, so it may follow whichever
    // field was kept.
    start_movement_script(walk);
    return Store::OK;
}

} // namespace tavrel::Gen1Translator
