/*
 * Translates a call in a script's machine code into nodes, or into a question about the flags that
 * the called routine leaves. call tries waits and sounds first, then routines known by their
 * shape, then the handlers by name, and at last the sprite routines. A handler works with what
 * earlier instructions left in walk.state, emits nodes or changes that state, and returns where to
 * read on. That is next for many of them, ENDED when the script is over, and UNREAD when something
 * needed is not known.
 */
#include <unordered_map>

#include "game/gen1/layout/script/memory.h"
#include "game/gen1/layout/script/opcodes.h"
#include "game/gen1/layout/script/routines.h"
#include "game/gen1/translator/walk.h"

namespace tavrel::Gen1Translator {

using namespace Gen1Layout;

namespace {

Step print(Walk& walk, int next) {
    // What the stack still asks can't wait until the text's code has done something.
    if (has_code(walk.context, walk.state.hl)) {
        // A held answer may be settled by a step that takes over from here, which is why print and
        // next are handed along. Without such a step, printing goes on below.
        if (is_answer_held(walk)) {
            if (const auto settled = settle_question(walk, print, next)) {
                return *settled;
            }
        }
        keep_answers(walk, ScriptNode(NodeOp::MAP_TEXT));
    }
    // While the text is printed, state.printers holds the callers with next as the last entry. The
    // swap leaves the former list in the local variable, and it is put back even if the text could
    // not be read.
    std::vector<int> printers = callers(walk.state);
    printers.push_back(next);
    std::swap(walk.state.printers, printers);
    const bool printed = print_text(walk, walk.state.hl.value_or(0));
    walk.state.printers = std::move(printers);
    return !printed ? UNREAD : walk.context.first_box ? sing(walk) : next;
}

Step end(Walk&, int) {
    return ENDED;
}

Step reset_game(Walk& walk, int) {
    walk.emit(NodeOp::RESET_GAME);
    return ENDED;
}

Step stop_waiting(Walk& walk, int next) {
    walk.state.no_press = true;
    return next;
}

Step choose_party_mon(Walk& walk, int next) {
    // Which creature is chosen shows only while the game runs, so what was known about this byte
    // is in doubt from here on. The menu's answer is read from the carry flag.
    walk.state.doubted.insert(walk.context.layout.cur_party_species);
    ask(walk.state, TestKind::PARTY_MENU, true);
    return next;
}

Step open_gym_gates(Walk& walk, int next) {
    for (NodePtr& node : gym_gates(walk.context)) {
        walk.out.push_back(std::move(node));
    }
    return next;
}

// The companion

template <bool ON>
Step let_follow(Walk& walk, int next) {
    walk.emit(NodeOp::ZUMBREL, {{Node::WHAT, "following"}, {Node::ON, ON}});
    return next;
}

template <bool ON>
Step draw_zumbrel(Walk& walk, int next) {
    walk.emit(NodeOp::ZUMBREL, {{Node::WHAT, "drawing"}, {Node::ON, ON}});
    return next;
}

Step ask_following(Walk& walk, int next) {
    ask_zumbrel(walk.state, "following");
    return next;
}

Step move_zumbrel_now(Walk& walk, int next) {
    return move_zumbrel(walk, next, false, false);
}

// Names

Step name_party_mon(Walk& walk, int next) {
    walk.emit(NodeOp::NAME_PARTY_MON, {{Node::BUFFER, walk.context.layout.name_buffer}});
    return next;
}

/// Somebody whom only the game knows goes without a name, and not with that of somebody else.
void name_nobody(Walk& walk) {
    // A node with a buffer but without SPECIES, FROM_NAME or SCRATCH stands for a name that is not
    // known.
    walk.emit(NodeOp::NAME_SPECIES, {{Node::BUFFER, walk.context.layout.name_buffer}});
}

Step name_species(Walk& walk, int next) {
    const LayoutProfile& layout = walk.context.layout;
    const WalkState& state = walk.state;
    // An index that is known by now becomes a species at once. If it has none, the step is given
    // up instead of naming the wrong creature.
    if (state.named_index) {
        const int species = species_of(walk.context, *state.named_index);
        if (species < 1) {
            return UNREAD;
        }
        walk.emit(NodeOp::NAME_SPECIES,
                  {{Node::SPECIES, species}, {Node::BUFFER, layout.name_buffer}});
        return next;
    }
    const auto name_from = [&](const Node::Filled& from) {
        walk.emit(NodeOp::NAME_SPECIES, {from, {Node::BUFFER, layout.name_buffer}});
        return next;
    };
    // Otherwise the node says where the game finds the index: in one of these three places, or
    // else in a scratch byte that has a name. An unknown source does not stop the translation, it
    // only leaves the name out.
    for (const std::string_view name : {"player_starter", "rival_starter", "fossil_mon"}) {
        if (is_at(place_named(layout, name), state.named_source)) {
            return name_from({Node::FROM_NAME, name});
        }
    }
    if (state.named_source &&
        !walk.context.names.scratch_bytes.name_at(*state.named_source).empty()) {
        return name_from({Node::SCRATCH, *state.named_source});
    }
    name_nobody(walk);
    return next;
}

Step name_item(Walk& walk, int next) {
    const LayoutProfile& layout = walk.context.layout;
    WalkState& state = walk.state;
    // A known index goes before the fossil if both are there. Unlike a species, it is taken as it
    // is, without a check.
    if (state.named_index || is_at(layout.fossil_item, state.named_source)) {
        walk.emit(NodeOp::NAME_ITEM,
                  {{Node::BUFFER, layout.name_buffer},
                   state.named_index ? Node::Filled(Node::ITEM, *state.named_index)
                                     : Node::Filled(Node::FROM_NAME, "fossil_item")});
    } else {
        name_nobody(walk);
    }
    // DE points to the finished name afterwards, also when nobody could be named.
    state.de = layout.name_buffer;
    return next;
}

Step copy_name(Walk& walk, int next) {
    const LayoutProfile& layout = walk.context.layout;
    walk.emit(NodeOp::COPY_NAME,
              {{Node::FROM, layout.name_buffer}, {Node::TO, layout.string_buffer}});
    return next;
}

// Creatures, objects, lists

Step add_party_mon(Walk& walk, int next) {
    WalkState& state = walk.state;
    const int species = state.species_index ? species_of(walk.context, *state.species_index) : 0;
    if (species < 1 || !state.level) {
        return UNREAD;
    }
    walk.emit(
        NodeOp::GIVE_MIRELK,
        {{Node::SPECIES, species}, {Node::LEVEL, *state.level}, {Node::ROUTINE, "add_party_mon"}});
    // The level is used up by this creature, so a second call without a new one becomes UNREAD.
    // The species index stays.
    state.level.reset();
    return next;
}

template <NodeOp OP>
Step keep_position(Walk& walk, int next) {
    if (!walk.state.sprite_index) {
        return UNREAD;
    }
    // Sprite slots count from 1 and objects from 0, so slot 3 is object 2.
    walk.emit(OP, {{Node::OBJECT, *walk.state.sprite_index - 1}});
    return next;
}

Step load_item_list(Walk& walk, int next) {
    // An unknown HL empties item_list as well, so that no older list is taken for this one.
    walk.state.item_list = walk.state.hl;
    return walk.state.hl ? next : UNREAD;
}

Step count_menu_rows(Walk& walk, int next) {
    // The routine adds to HL, so the address that was known before no longer holds.
    walk.state.hl.reset();
    walk.state.menu_rows = true;
    return next;
}

Step call_table_at_hl(Walk& walk, int next) {
    return call_state_table(walk, walk.state.hl, next);
}

Step call_table_at_de(Walk& walk, int next) {
    return call_state_table(walk, walk.state.de, next);
}

Step ask_player_cell(Walk& walk, int next) {
    return ask_cells(walk, TestKind::COORD_ARRAY, next);
}

Step ask_boulder_cell(Walk& walk, int next) {
    return ask_cells(walk, TestKind::BOULDER, next);
}

Step first_page_pointer(Walk& walk, int next) {
    return sprite_pointer(walk, 0, next);
}

Step second_page_pointer(Walk& walk, int next) {
    return sprite_pointer(walk, 1, next);
}

using Handler = Step (*)(Walk&, int next);

/// Those of the fixed bank. Routines that move sprites and those of other banks come later.
const std::unordered_map<std::string_view, Handler>& handlers() {
    static const std::unordered_map<std::string_view, Handler> ALL = {
        {"update_gym_gates", open_gym_gates},
        {"print_text", print},
        {"text_script_end", end},
        {"disable_waiting", stop_waiting},
        {"yes_no_choice", ask_yes_no},
        {"give_item", give_item},
        {"is_item_in_bag", ask_item},
        {"bankswitch", call_far},
        {"predef", call_predefined},
        {"display_velldex", show_velldex},
        {"give_mirelk", give_creature},
        {"display_party_menu", choose_party_mon},
        {"get_party_mon_name", name_party_mon},
        {"disable_zumbrel_following", let_follow<false>},
        {"enable_zumbrel_following", let_follow<true>},
        {"disable_zumbrel_drawing", draw_zumbrel<false>},
        {"enable_zumbrel_drawing", draw_zumbrel<true>},
        {"check_zumbrel_following", ask_following},
        {"apply_zumbrel_movement", move_zumbrel_now},
        {"has_enough_money", ask_money},
        {"has_enough_coins", ask_coins},
        {"display_text_box", show_money},
        {"print_predef_text", print_shared_text},
        {"display_text_id", print_map_text},
        {"start_simulating_joypad", start_walk},
        {"player_coords_in_array", ask_player_cell},
        {"call_function_in_table", call_table_at_hl},
        {"execute_map_script", call_table_at_de},
        {"load_item_list", load_item_list},
        {"add_n_times", count_menu_rows},
        {"text_box_border", open_menu_box},
        {"place_string", place_string},
        {"handle_menu_input", choose_from_menu},
        {"display_list_menu", choose_from_list},
        {"fill_memory", fill_memory},
        {"sprite_pointer_1", first_page_pointer},
        {"sprite_pointer_2", second_page_pointer},
        {"init", reset_game},
        {"save_end_battle_text", keep_end_texts},
        {"engage_map_trainer", engage_trainer},
        {"check_boulder_coords", ask_boulder_cell},
        {"set_sprite_position", place_sprite},
        {"get_sprite_position_2", keep_position<NodeOp::OBJECT_POSITION_SAVE>},
        {"set_sprite_position_2", keep_position<NodeOp::OBJECT_POSITION_RESTORE>},
        {"get_mon_name", name_species},
        {"get_item_name", name_item},
        {"copy_to_string_buffer", copy_name},
        {"add_party_mon", add_party_mon},
    };
    return ALL;
}

} // namespace

Step call(Walk& walk, int pc, int target) {
    const int next = pc + SCRIPT_LONG_SIZE;
    ask_nothing(walk.state); // the routine leaves the flags as it likes
    if (is_known_routine(walk.context, target)) {
        walk.state.hl_loaded = false; // and HL
    }
    const std::string_view routine = walk.context.names.calls.name_at(target);
    // Each attempt returns nothing when the routine is not its own, and the first step that comes
    // back wins. A handler by name is therefore reached only if neither a wait, a sound nor a
    // shape has claimed the routine.
    if (const auto spent = wait_or_sound(walk, routine, next)) {
        return *spent;
    }
    if (const auto shaped = call_by_shape(walk, target, next)) {
        // A routine recognised by its shape need not be a known one, so HL is marked here as well.
        walk.state.hl_loaded = false;
        return *shaped;
    }
    const auto handler = handlers().find(routine);
    return handler != handlers().end() ? handler->second(walk, next)
                                       : call_sprite_routine(walk, routine, target, next);
}

void ask_zumbrel(WalkState& state, std::string_view what, bool in_carry) {
    // Has to be set before ask runs, because ask copies the operands into the pending test.
    state.asks.zumbrel = what;
    ask(state, TestKind::ZUMBREL, in_carry);
}

Step fill_moves(Walk& walk, int count, int next) {
    WalkState& state = walk.state;
    // A and HL must be known on entry, as both are read without a check. A holds one step, with
    // the direction above the low bits. If any low bit is set, it is no plain direction and can't
    // be read.
    const int step = *state.a.value;
    if (step & NPC_MOVEMENT_LOW_BITS) {
        return UNREAD;
    }
    const Node::Filled direction(Node::DIRECTION, step >> NPC_MOVEMENT_SHIFT);
    // The length is known only while the game runs, so the row gets its address and what was added
    // to it. HL moves on by one, as the true length can't be added, and C is spent.
    if (state.c.runtime) {
        state.move_fill =
            Node::row({direction, {Node::FROM, *state.c.runtime}, {Node::OFFSET, state.c.offset}});
        state.c = {};
        ++*state.hl;
        return next;
    }
    // A fixed number must lie from 1 to NPC_MOVEMENT_MAX. With a count of 4, HL moves on by 4, to
    // the byte after the filled steps.
    if (count < 1 || count > NPC_MOVEMENT_MAX) {
        return UNREAD;
    }
    state.move_fill = Node::row({direction, {Node::COUNT, count}});
    *state.hl += count;
    return next;
}

// Gives the number that nodes hold under SPECIES. The handlers above take a result below 1 as no
// species and give up.
int species_of(const WalkContext& context, int index) {
    return dex_of_index(context.rom, context.layout, index);
}

} // namespace tavrel::Gen1Translator
