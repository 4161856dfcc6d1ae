/*
 * Translates calls into other banks. call_far recognises a few routines by address and passes the
 * rest to call_routine, which goes by name: first those without effect, then music, prepared texts
 * and printed pages, then two tables of handlers. A routine that none of these knows is walked
 * like the script itself by follow, within a limited call depth. Registers and notes in the walk's
 * state serve as arguments, and a handler that misses one answers UNREAD.
 */
#include "game/gen1/layout/script/routines.h"
#include "game/gen1/layout/facilities.h"
#include "game/gen1/layout/field/events.h"
#include "game/gen1/layout/script/opcodes.h"
#include "game/gen1/layout/species.h"
#include "game/gen1/translator/translator.h"
#include "game/gen1/translator/walk.h"
#include "game/import/text/gen1_text.h"

namespace tavrel::Gen1Translator {

using namespace Gen1Layout;

namespace {

// Routines of other banks by name

Step play_clip(Walk& walk, int next) {
    // Only the low byte of DE, which is E, names the clip. An unknown DE counts as clip 0.
    walk.emit(NodeOp::SOUND,
              {{Node::WHAT, "zumbrel_clip"}, {Node::INDEX, walk.state.de.value_or(0) & 0xFF}});
    return next;
}

Step name_badge(Walk& walk, int next) {
    const WalkContext& context = walk.context;
    // The badge number picks a two-byte pointer from the table, and that leads to the name.
    if (!walk.state.which_badge) {
        return UNREAD;
    }
    const int pointer = context.rom.u16le(context.layout.route23_badge_texts +
                                          *walk.state.which_badge * POINTER_SIZE);
    walk.emit(
        NodeOp::NAME_BADGE,
        {{Node::NAME, Gen1Text::decode(context.rom, context.offset(pointer), BADGE_NAME_MAX)}});
    return next;
}

Step enter_name(Walk& walk, int next) {
    walk.state.asks.entry_buffer = walk.context.layout.entry_buffer;
    ask(walk.state, TestKind::NAME_ENTRY, true);
    return next;
}

// Uses the index that an earlier step has noted, for instance show_velldex. Special pictures are
// looked up by the raw index first, since only the others have to be a species.
Step show_picture(Walk& walk, int next) {
    const Known index = walk.state.species_index;
    if (!index) {
        return UNREAD;
    }
    if (const std::string_view special = value_for(SPECIAL_PICS, *index, {}); !special.empty()) {
        walk.emit(NodeOp::PICTURE, {{Node::SPECIAL, special}});
        return next;
    }
    const int species = species_of(walk.context, *index);
    if (species < 1) {
        return UNREAD;
    }
    walk.emit(NodeOp::PICTURE, {{Node::SPECIES, species}});
    return next;
}

Step show_coins(Walk& walk, int next) {
    walk.emit(NodeOp::COIN_BOX);
    return next;
}

Step schedule_spawn(Walk& walk, int next) {
    walk.emit(NodeOp::ZUMBREL, {{Node::WHAT, "schedule_spawn"}});
    return next;
}

Step surf(Walk& walk, int next) {
    walk.emit(NodeOp::SURFING_MINIGAME);
    return next;
}

Step show_high_score(Walk& walk, int next) {
    walk.emit(NodeOp::PRINTER, {{Node::PAGE, "high_score"}, {Node::PREVIEW, true}});
    return next;
}

Step ask_starter_alive(Walk& walk, int next) {
    ask_zumbrel(walk.state, "starter", true);
    return next;
}

Step ask_ailing(Walk& walk, int next) {
    ask_zumbrel(walk.state, "ailing", true);
    return next;
}

Step ask_first_trainer(Walk& walk, int next) {
    ask(walk.state, TestKind::MON_OT, true);
    return next;
}

Step low_cost_admission(Walk& walk, int next) {
    return admit_to_safari(walk, "low_cost", next);
}

Step nag_admission(Walk& walk, int next) {
    return admit_to_safari(walk, "nag", next);
}

// Like move_zumbrel_if_beside it needs the facing in B, but it also asks for a refresh afterwards.
Step move_zumbrel_and_refresh(Walk& walk, int next) {
    return move_zumbrel(walk, next, true, true);
}

Step move_zumbrel_if_beside(Walk& walk, int next) {
    return move_zumbrel(walk, next, true, false);
}

struct BankedRoutine {
    std::string_view name;
    Step (*act)(Walk&, int next);
};
// Searched after the names that call_routine handles itself and before those shared with the
// predefined routines.
constexpr BankedRoutine BANKED_ROUTINES[] = {
    {"safari_low_cost", low_cost_admission},
    {"safari_nag", nag_admission},
    {"coin_box", show_coins},
    {"is_player_on_dungeon_warp", look_up_cell},
    {"play_zumbrel_sound_clip", play_clip},
    {"route23_copy_badge_text", name_badge},
    {"try_apply_zumbrel_movement", move_zumbrel_and_refresh},
    {"mt_kelvar_zumbrel_movement", move_zumbrel_if_beside},
    {"pyrrholm_zumbrel_movement", move_zumbrel_if_beside},
    {"name_rater_screen", enter_name},
    {"display_mon_front_sprite_in_box", show_picture},
    {"schedule_zumbrel_spawn", schedule_spawn},
    {"surfing_minigame", surf},
    {"high_score_page", show_high_score},
    {"is_starter_zumbrel_alive", ask_starter_alive},
    {"check_zumbrel_status", ask_ailing},
    {"name_rater_check_ot", ask_first_trainer},
};

/// Pages that are printed. The walk parts by what came of it.
constexpr std::string_view PRINTER_PREFIX = "print_";

/// What somebody says by how happy the companion is: a limit and a text each, up to one without a
/// limit.
NodePtr happiness_texts(const WalkContext& context, int routine) {
    constexpr int ROW_SIZE = 4, LARGEST_LIMIT = 255, MOST = 16;
    List texts;
    bool last = false;
    // The routine's first instruction carries the address of the rows just behind its opcode byte.
    // The count of texts is bounded too, so data without an end row cannot keep the loop going.
    for (int row = context.rom.u16le(routine + 1); !last && std::ssize(texts) < MOST;
         row += ROW_SIZE) {
        // A row is two words, the limit and the address of its text. The last row is kept as well:
        // a limit of 256 ends the list and is written as 0, since only the low byte goes into
        // BELOW.
        const int limit = context.word(row);
        texts.push_back(Node::row(
            {{Node::BELOW, limit & 0xFF}, {Node::TEXT, box_text(context, context.word(row + 2))}}));
        last = limit == 0 || limit > LARGEST_LIMIT;
    }
    return make_node(NodeOp::ZUMBREL_TEXT, {{Node::TEXTS, std::move(texts)}});
}

/// Items that a thirsty guard accepts; the routine begins with the address of their list.
std::vector<int> guard_drinks(const RomFile& rom, int bank, int routine) {
    std::vector<int> drinks;
    int at = banked(bank, rom.u16le(routine + 1));
    // A zero byte ends the list; the maximum bounds the reading if there is none.
    while (std::ssize(drinks) < GUARD_DRINK_MAX && rom.u8(at) != 0) {
        drinks.push_back(rom.u8(at++));
    }
    return drinks;
}

/// Walks a routine that nobody knows by name. Its return leads the walk back to the caller, so it
/// reads the rest as well.
Step follow(Walk& walk, int bank, int target, int next) {
    WalkContext& context = walk.context;
    WalkState& state = walk.state;
    // The depth limit also stops a routine that keeps calling itself.
    if (std::ssize(state.returns) >= SCRIPT_CALL_DEPTH || bank < 0 || target < 0) {
        return UNREAD;
    }
    // A jump pushes no return, so the routine's own return leads to the frame already on the
    // stack. The frame keeps the old bank, because the bank is switched below and not put back
    // here.
    if (!context.tail_call) {
        state.returns.push_back({next, context.bank});
    }
    // Cleared before walking on, or calls inside the routine would be taken for jumps and lose
    // their returns.
    context.tail_call = false;
    context.bank = bank;
    return walk_on(walk, target, walk.depth + 1) ? WALKED : UNREAD;
}

} // namespace

Step call_routine(Walk& walk, int bank, int target, int next) {
    WalkContext& context = walk.context;
    const int at = bank < 0 || target < 0 ? ABSENT : banked(bank, target);
    const std::string_view name = context.names.banked_calls.name_at(at);
    // These have no effect worth a node, but the skipped call is noted with its own address, which
    // lies one long instruction before next.
    if (std::ranges::count(SCRIPT_SILENT_BANKED_CALLS, name)) {
        note_skipped(context, next - SCRIPT_LONG_SIZE, name, "farcall");
        return next;
    }
    if (std::ranges::count(SCRIPT_ALTERNATE_MUSIC, name)) {
        walk.emit(NodeOp::SOUND, {{Node::WHAT, "alternate_music"}, {Node::NAME, name}});
        return next;
    }
    if (name == "jadreth_granny_thresholds") {
        // Nothing is emitted yet. The next print_text puts this node out in place of the text it
        // was asked for.
        walk.state.prepared_text = happiness_texts(context, at);
        return next;
    }
    // The rest of the name is the page, so print_diploma would give diploma. PARTED leaves it to
    // the caller to part the walk by the result.
    if (name.starts_with(PRINTER_PREFIX)) {
        walk.state.printer_page = name.substr(PRINTER_PREFIX.size());
        return PARTED;
    }
    for (const BankedRoutine& routine : BANKED_ROUTINES) {
        if (routine.name == name) {
            return routine.act(walk, next);
        }
    }
    if (const auto predefined = call_predefined_name(walk, name, next)) {
        // PARTED comes from ask_aide, which is not supported by way of a far call.
        return *predefined == PARTED ? UNREAD : *predefined;
    }
    return follow(walk, bank, target, next);
}

// Expects the bank in B and the address in HL. If either is unknown the place is ABSENT, and the
// call still goes on to call_routine, where follow refuses it.
Step call_far(Walk& walk, int next) {
    const LayoutProfile& layout = walk.context.layout;
    WalkState& state = walk.state;
    const int bank = state.b.value.value_or(-1), target = state.hl.value_or(-1);
    const int at = bank < 0 || target < 0 ? ABSENT : RomFile::linear(bank, target);
    if (is_at(layout.display_town_map, at)) {
        walk.emit(NodeOp::TOWN_MAP);
        return next;
    }
    if (is_at(layout.display_diploma, at)) {
        walk.emit(NodeOp::DIPLOMA);
        return next;
    }
    if (is_at(layout.remove_guard_drink, at)) {
        // The guard's list is only noted here, for the question that follows about what was taken.
        state.asks.drinks = guard_drinks(walk.context.rom, bank, at);
        return next;
    }
    // remove_item is compared by its bank and its address within that bank, separately, unlike the
    // places above.
    if (bank != layout.remove_item_bank || !is_at(layout.remove_item, target)) {
        return call_routine(walk, bank, target, next);
    }
    // The item has to have been noted before the call, and is used up by it.
    if (!state.remove) {
        return UNREAD;
    }
    walk.emit(NodeOp::TAKE_ITEM, {{Node::ITEM, *state.remove}});
    state.remove.reset();
    return next;
}

// A gated movement depends on which way the player faces, so it needs B and carries it as FACING.
// HL points to the movement, and an empty list means that it could not be read.
Step move_zumbrel(Walk& walk, int next, bool gated, bool refresh) {
    const WalkContext& context = walk.context;
    const WalkState& state = walk.state;
    if (!state.hl || (gated && !state.b.value)) {
        return UNREAD;
    }
    const List bytes = zumbrel_movement(context.rom, context.offset(*state.hl));
    if (bytes.empty()) {
        return UNREAD;
    }
    walk.emit(NodeOp::ZUMBREL_MOVEMENT, {{Node::BYTES, bytes}});
    if (gated) {
        walk.out.back()->set({Node::FACING, *state.b.value});
    }
    if (refresh) {
        walk.out.back()->set({Node::REFRESH, true});
    }
    return next;
}

// A holds the game's internal index, which species_of turns into a species; results below 1 are
// refused. The index is kept for a later show_picture or show_starter, while A is no longer known
// after the call.
Step show_velldex(Walk& walk, int next) {
    WalkState& state = walk.state;
    const int species = state.a.value ? species_of(walk.context, *state.a.value) : 0;
    if (species < 1) {
        return UNREAD;
    }
    walk.emit(NodeOp::VELLDEX, {{Node::SPECIES, species}});
    state.species_index = state.a.value;
    state.a.value.reset();
    return next;
}

// Both kinds of admission end in the same question and differ only in the name they carry. A is
// forgotten, and HL gets the number of steps as a known value for the code behind the call.
Step admit_to_safari(Walk& walk, std::string_view kind, int next) {
    WalkState& state = walk.state;
    state.a.value.reset();
    state.hl = SAFARI_STEPS; // as many as the routine allows
    state.asks.safari_admission = kind;
    ask(state, TestKind::SAFARI_ADMISSION, true);
    return next;
}

} // namespace tavrel::Gen1Translator
