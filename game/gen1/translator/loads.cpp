#include "game/gen1/layout/script/memory.h"
#include "game/gen1/layout/script/opcodes.h"
#include "game/gen1/translator/walk.h"

namespace tavrel::Gen1Translator {

using namespace Gen1Layout;

namespace {

/// Bytes whose value the script may have stored before, or whoever called it.
struct LoadedState {
    LayoutNumber Places::*place;
    Known WalkState::*kept;
};
constexpr LoadedState LOADED_STATE[] = {
    {&Places::cur_party_species, &WalkState::species_index},
    {&Places::which_trade, &WalkState::hidden_argument},
    {&Places::which_trade, &WalkState::which_badge},
    {&Places::sprite_index_wram, &WalkState::sprite_index},
};

/// Takes what is known of a byte itself, not only where it lies.
void take_known(const Walk& walk, int address, Register& loaded) {
    const LayoutProfile& layout = walk.context.layout;
    const WalkState& state = walk.state;
    if (is_at(layout.cur_map, address) && state.cur_map) {
        loaded.load(*state.cur_map);
    } else if (is_at(layout.channel_sound_ids, address)) {
        loaded.load(0);
    } else if (is_at(layout.item_to_remove, address) && state.aide_outcome) {
        loaded.load(*state.aide_outcome);
    } else if (is_at(layout.text_id_hram, address) && state.map_text) {
        loaded.load(*state.map_text);
    } else if (is_at(layout.text_id_hram, address) && state.map_text_from) {
        loaded = {.runtime = state.map_text_from, .offset = state.map_text_offset};
    } else if (const auto found = state.memory.find(address); found != state.memory.end()) {
        loaded.load(found->second);
    }
}

/// Whoever asks whether the player stands on one of the cells learns its place with the answer. If
/// nobody has asked, it is looked up.
void find_unasked_cell(Walk& walk) {
    const WalkState& state = walk.state;
    if (state.carry_test.kind == TestKind::COORD_ARRAY && !state.known_carry) {
        walk.emit(NodeOp::COORD_LOOKUP, {{Node::CELLS, state.carry_test.about->cells}});
    }
}

bool opens_with(const WalkContext& context, int pc, std::span<const int> codes) {
    for (const int code : codes) {
        if (context.byte(pc++) != code) {
            return false;
        }
    }
    return true;
}

} // namespace

void load_memory(Walk& walk, int address) {
    const LayoutProfile& layout = walk.context.layout;
    WalkState& state = walk.state;
    if (is_at(layout.channel_sound_ids, address)) {
        // Whoever asks for it waits until the music has ended.
        walk.emit(NodeOp::SOUND, {{Node::WHAT, "wait"}, {Node::MUSIC, true}});
    }
    Register loaded;
    loaded.source = address;
    for (const LoadedState& row : LOADED_STATE) {
        if (is_at(layout.*row.place, address) && state.*row.kept) {
            loaded.value = state.*row.kept;
        }
    }
    const bool runtime = !walk.context.names.runtime_scratch.name_at(address).empty();
    const bool doubted = state.doubted.contains(address);
    if (doubted && runtime) {
        loaded.value.reset(); // the byte itself is better than a guess
    }
    if (is_at(layout.npc_sprite_offset, address) && state.path) {
        loaded.symbolic = "npc_y_distance";
        loaded.value.reset();
    } else if (is_at(layout.which_trade, address) && state.coord_array) {
        find_unasked_cell(walk);
        loaded.symbolic = SCRIPT_SYMBOLIC_COORD_INDEX;
        loaded.value.reset();
    }
    if (loaded.known() && doubted) {
        loaded.assumed = true;
    } else if (loaded.known()) {
        loaded.source.reset(); // it is the same number wherever it lies
    } else if (runtime) {
        loaded.runtime = address;
    }
    take_known(walk, address, loaded);
    write_a(state, loaded);
    state.random_rolled &= !holds_random(walk); // each time it is another number
}

Step load_hl(Walk& walk, int pc) {
    const WalkContext& context = walk.context;
    const LayoutProfile& layout = context.layout;
    const int value = context.word(pc + 1), behind = pc + SCRIPT_LONG_SIZE;
    if (!is_at(layout.toggleable_list, value)) {
        walk.state.hl = value;
        walk.state.hl_loaded = true;
        return behind;
    }
    // The list of objects that come and go is searched for the one that talks: LD A,(sprite);
    // LD B,A; up to the entry with that number LD A,(HL+); CP B; LD A,(HL+); JR NZ; LD (index),A.
    constexpr int STORE_AT = 9;
    constexpr std::array SEARCH = {SCRIPT_LD_B_A,   SCRIPT_LD_A_HLI, SCRIPT_CP_B,
                                   SCRIPT_LD_A_HLI, SCRIPT_JR_NZ,    0xFB,
                                   SCRIPT_LD_MEM_A};
    if (context.byte(behind) != SCRIPT_LD_A_MEM ||
        !opens_with(context, behind + SCRIPT_LONG_SIZE, SEARCH) ||
        !is_at(layout.sprite_index_wram, context.word(behind + 1)) ||
        !is_at(layout.toggleable_index, context.word(behind + STORE_AT + 1))) {
        return UNREAD;
    }
    walk.state.toggle_from = layout.sprite_index_wram;
    return behind + STORE_AT + SCRIPT_LONG_SIZE;
}

std::optional<Step> filtered_index(Walk& walk, int pc) {
    const LayoutProfile& layout = walk.context.layout;
    if (!is_at(layout.filtered_bag_items, walk.state.hl) ||
        !is_at(layout.current_menu_item, walk.state.a.source) ||
        !opens_with(walk.context, pc, SCRIPT_FILTERED_INDEX)) {
        return {};
    }
    write_a(walk.state, Register{.source = SCRIPT_MENU_ITEM_SOURCE});
    return pc + static_cast<int>(SCRIPT_FILTERED_INDEX.size());
}

std::optional<Step> money_fold(Walk& walk, int pc) {
    constexpr std::array FOLD = {0xB6, SCRIPT_INC_HL, 0xB6}; // OR (HL); INC HL; OR (HL)
    if (!is_at(walk.context.layout.player_money, walk.state.hl) ||
        !opens_with(walk.context, pc + 1, FOLD)) {
        return {};
    }
    write_a(walk.state);
    walk.state.hl.reset();
    ask(walk.state, TestKind::ANY_MONEY);
    return pc + 1 + static_cast<int>(FOLD.size());
}

} // namespace tavrel::Gen1Translator
