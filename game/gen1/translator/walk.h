#pragma once

#include <functional>
#include <optional>
#include <string>

#include "game/gen1/layout/offsets.h"
#include "game/gen1/layout/script/address_names.h"
#include "game/gen1/translator/translator.h"
#include "game/gen1/translator/walk_state.h"
#include "game/rom/rom_file.h"

/// Inside the translator. A walk reads instructions from an address on and emits nodes; where the
/// path depends on the running game it parts, and one node with two arms holds the rest of both.
/// What cannot be read is refused, never guessed.
namespace tavrel::Gen1Translator {

using Gen1Layout::LayoutProfile;
using Gen1Layout::Places;

/// Routines and bytes by address, made once for a dump.
struct ScriptNames {
    explicit ScriptNames(const LayoutProfile& layout);

    Gen1Layout::AddressNames calls, banked_calls, stored_bytes, scratch_bytes, runtime_scratch,
        silent_stores;
};

/// Where a script stands, for the log.
struct Site {
    int map = 0;
    std::string row;
};

/// What all walks of one script share.
struct WalkContext {
    const RomFile& rom;
    const LayoutProfile& layout;
    const ScriptNames& names;
    WalkLog* log; ///< may be null
    const Site& site;
    MetAddresses& met;

    int bank = 0;
    int load_mask = 0; ///< bits of a map that has just been entered, as this walk assumes them
    int budget = 4096; ///< instructions left
    int snapshots = 0;
    bool tail_call = false; ///< a jump is read as a call
    bool first_box = false; ///< the next box begins a song

    int offset(int address) const { return Gen1Layout::banked(bank, address); }
    int byte(int address) const { return rom.u8(offset(address)); }
    int word(int address) const {
        const int word = rom.u16le(offset(address));
        met.set(static_cast<std::size_t>(word));
        return word;
    }
};

inline constexpr int DEEPEST_WALK = 16;

/// One path: what is known on it, and the nodes it has emitted.
struct Walk {
    WalkContext& context;
    WalkState& state;
    NodeList& out;
    int depth = 0;

    void emit(NodeOp op, std::initializer_list<Node::Filled> fields = {}) {
        emit(make_node(op, fields));
    }
    void emit(NodePtr node);
};

/// What a step answers: the next address, or one of these.
using Step = int;
inline constexpr Step UNREAD = -1; ///< the walk is refused here
inline constexpr Step ENDED = -2;
inline constexpr Step PARTED = -3; ///< an aide or a printer: the walk parts by what came of it
inline constexpr Step WALKED = -4; ///< another walk has read the rest

/// What becomes of a store.
enum class Store { OK, REFUSED, NOT_NAMED };

/// Whether an address is that of a place, which the edition may lack.
constexpr bool is_at(int place, int address) {
    return place > 0 && place == address;
}
constexpr bool is_at(int place, Known address) {
    return address && is_at(place, *address);
}

// walk.cpp
/// The nodes from an address on; nothing if they cannot be read.
std::optional<NodeList> walk(WalkContext& context, int pc, WalkState& state, int depth);
/// Goes on at an address and appends what it reads. False when refused, as below.
bool walk_on(Walk& walk, int pc, int depth);
/// Ends a walk with what a step has answered in place of an address. False when refused.
bool finish(Walk& walk, int pc, Step ended);
Step return_from(Walk& walk);
std::vector<int> callers(const WalkState& state); ///< all who have led to where the walk reads
/// Whether a routine is one of the cartridge's that have a name. Others are the script's own.
bool is_known_routine(const WalkContext& context, int target);
Step jump(Walk& walk, int pc, int target);
bool refuse(WalkContext& context, int pc);
void stamp_sites(Walk& walk, std::size_t from, int pc);
void note_skipped(WalkContext& context, int pc, std::string_view routine, std::string_view how);
void note_waited(WalkContext& context, int pc, std::string_view routine, std::string_view how);
std::string_view call_word(const WalkContext& context); ///< "call", or "jp" for a tail call

// splits.cpp
/// A conditional instruction. Where its condition is known it does what the plain one would, or
/// nothing; else the walk parts, and everything behind lies in the two arms.
Step act_if(Walk& walk, int pc);
bool part_by_outcome(Walk& walk, int pc);

/// What a path does first.
using Act = std::function<Step(Walk&)>;
/// Parts by the answer to YES or NO; both paths go on alike.
Step part_by_answer(Walk& walk, int pc, const Act& go_on);

// questions.cpp: YES or NO
Step ask_yes_no(Walk& walk, int next);
/// A question at whose answer nobody has looked is asked nevertheless, where it stood: another
/// script may look.
void ask_unheard(Walk& walk);
/// The same before the walk goes on elsewhere, if something has happened since the question.
void leave_question(Walk& walk);
/// Whether a register or the stack still holds the last answer.
bool is_answer_held(Walk& walk);
/// Before a routine asks something else: such an answer is known from now on. If the walk has to
/// part for it, both paths call the routine, and nothing is left to do here.
std::optional<Step> settle_question(Walk& walk, Step (*routine)(Walk&, int), int next);

// test_nodes.cpp
bool can_ask(const PendingTest& test, bool carry);
bool asks_random(const PendingTest& test);
/// The node that keeps the answer under a number, for a BRANCH that comes later.
NodePtr answer_keeper(const PendingTest& test, bool carry, int snapshot);
/// The node for the pending test. A path that was refused becomes an arm that is UNKNOWN. Null when
/// there is none.
NodePtr test_node(Walk& walk, std::optional<NodeList> taken, std::optional<NodeList> fell,
                  bool carry);

// kept_answers.cpp
/// Before a node changes something, questions about it that are still open keep their answers, and
/// copies of the byte are known to differ from it.
void keep_answers(Walk& walk, const ScriptNode& change);
/// The number under which the answer has been kept.
Known kept_answer(const WalkState& state, const PendingTest& test, bool carry);
/// What a routine was asked for, which it answers in a register: the source of that, and the
/// question that a register holds, or null.
Known hold_answer(WalkState& state, PendingTest test);
const PendingTest* routine_answer(const WalkState& state, const Register& held);

// instructions.cpp
Step step(Walk& walk, int pc);
/// A is overwritten. The pending test stays: loads do not touch the flags.
void write_a(WalkState& state, Register value = {});
inline void write_a(WalkState& state, int value) {
    write_a(state, Register{.value = value});
}

/// Takes A and the flags from the stack. False when nothing lies there.
bool pop_af(WalkState& state);

// loads.cpp
void load_memory(Walk& walk, int address);
Step load_hl(Walk& walk, int pc);
/// Instructions that are read together with those behind them; nothing for ordinary ones.
std::optional<Step> filtered_index(Walk& walk, int pc);
std::optional<Step> money_fold(Walk& walk, int pc);

// comparisons.cpp
void ask(WalkState& state, PendingTest test);
void ask(WalkState& state, TestKind kind, bool in_carry = false);
void ask_flag(WalkState& state, int flag, bool engine, bool in_carry = false);
void ask_nothing(WalkState& state);
/// Asks whether the answer was YES, or else NO; the walk may know it.
void ask_choice(WalkState& state, bool inverted, bool in_carry = false);
/// A takes a result. What is more or less than a byte holds is in the carry flag.
void compute_a(WalkState& state, int result);
Step and_a(Walk& walk, int pc);
Step and_n(Walk& walk, int pc);
Step and_b(Walk& walk, int pc);
Step rotate(Walk& walk, int pc, int code);
Step compare(Walk& walk, int pc, int value);
Step compare_b(Walk& walk, int pc);
Step compare_c(Walk& walk, int pc);

// memory_tests.cpp
inline constexpr int WHOLE_BYTE = -1;
/// Asks what a test of a bit of A, or of all of it, means for the byte that A was read from.
void ask_bit(Walk& walk, int bit, bool in_carry = false);
int event_flag(const WalkContext& context, Known address, int bit);  ///< -1 for none
int engine_flag(const WalkContext& context, Known address, int bit); ///< -1 for none
NodePtr flag_node(int flag, bool engine, bool set);

// prefixed.cpp
Step prefixed(Walk& walk, int pc);
bool holds_random(const Walk& walk);

// stores.cpp
bool store(Walk& walk, Known address);
Step store_immediate(Walk& walk, int pc);
bool store_state(Walk& walk); ///< of the map's own script, from A

// named_stores.cpp, other_stores.cpp: a store that has no meaning of its own goes on
Store store_named(Walk& walk, int address);
bool store_other(Walk& walk, int address);
Store store_decimal(Walk& walk, int address);  ///< money.cpp
Store store_movement(Walk& walk, int address); ///< objects.cpp

// calls.cpp: `next` is the address behind the call
Step call(Walk& walk, int pc, int target);
void ask_zumbrel(WalkState& state, std::string_view what, bool in_carry = false);
Step fill_moves(Walk& walk, int count, int next);
int species_of(const WalkContext& context, int index); ///< 0 for an index that is no species

// waits.cpp: nothing for a routine of another kind
std::optional<Step> wait_or_sound(Walk& walk, std::string_view routine, int next);
void emit_wait(Walk& walk, std::string_view routine, int next, NodePtr node);

// special_bodies.cpp
std::optional<NodeList> special_body(WalkContext& context, int pc, const WalkState& state);
bool begins_with_song(const WalkContext& context, int pc);
Step sing(Walk& walk);

// objects.cpp
Step call_sprite_routine(Walk& walk, std::string_view routine, int target, int next);
List movement_list(const WalkContext& context, int address); ///< empty when it cannot be read
Step sprite_pointer(Walk& walk, int page, int next);
Step place_sprite(Walk& walk, int next);
Step keep_end_texts(Walk& walk, int next);
Step engage_trainer(Walk& walk, int next);

// scripted_walks.cpp
Step fill_memory(Walk& walk, int next);
Step decode_run_lengths(Walk& walk, int next);
Step read_arrows(Walk& walk, int next);
Step start_walk(Walk& walk, int next);
Step start_awaited_walk(Walk& walk, int next); ///< if all has come for which it waited

// cells.cpp
List cell_list(const WalkContext& context, Known address);
Step ask_cells(Walk& walk, TestKind kind, int next);
Step look_up_cell(Walk& walk, int next);
NodeList gym_gates(const WalkContext& context);
Step call_state_table(Walk& walk, Known table, int next);

// routines.cpp
Step call_routine(Walk& walk, int bank, int target, int next);
Step call_far(Walk& walk, int next);
Step move_zumbrel(Walk& walk, int next, bool gated, bool refresh);
Step show_velldex(Walk& walk, int next);
Step admit_to_safari(Walk& walk, std::string_view routine, int next);

// money.cpp
int decimal_value(const WalkState::DecimalBytes& bytes, int first = 0); ///< -1 when one is missing
Step give_creature(Walk& walk, int next);
Step give_item(Walk& walk, int next);
Step ask_item(Walk& walk, int next);
Step ask_money(Walk& walk, int next);
Step ask_coins(Walk& walk, int next);
Step show_money(Walk& walk, int next);
Step spend_money(Walk& walk, int next);
Step add_coins(Walk& walk, int next);

// predefined.cpp
Step call_predefined(Walk& walk, int next);
/// The routines among them that are also called directly: nothing for others.
std::optional<Step> call_predefined_name(Walk& walk, std::string_view routine, int next);

// shapes.cpp: routines of the maps' own, known by their code; nothing for others
std::optional<Step> call_by_shape(Walk& walk, int target, int next);

// menus.cpp
int screen_cell(const WalkContext& context, Known address);      ///< -1 outside of the screen
std::string box_text(const WalkContext& context, Known address); ///< empty when it is none
Step open_menu_box(Walk& walk, int next);
Step place_string(Walk& walk, int next);
Step choose_from_menu(Walk& walk, int next);
Step choose_from_list(Walk& walk, int next);

// printed_texts.cpp
/// Puts a number in the place of its marker.
std::string fill_number(std::string_view text, int address, int value);
bool has_code(const WalkContext& context, Known text); ///< that follows the text
/// A printed text with the code that may follow it. False when it cannot be read.
bool print_text(Walk& walk, int address);
/// At the end of code behind a text: the one that it hands over, if there is one that can be read.
void print_handed_text(Walk& walk);
Step print_map_text(Walk& walk, int next);
Step print_shared_text(Walk& walk, int next);

} // namespace tavrel::Gen1Translator
