#pragma once

#include <array>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string_view>
#include <vector>

#include "game/gen1/nodes/script_node.h"

namespace tavrel::Gen1Translator {

using Known = std::optional<int>; ///< nothing: the walk cannot know

/// Where in the memory of objects the one lies that talks.
inline constexpr std::string_view TALKING_SLOT = "talking_slot";

/// A register, or what stands for it while its value is known only to the running game.
struct Register {
    Known value = {};
    Known source = {};              ///< it holds the byte at this address, or a pseudo source
    Known runtime = {};             ///< it holds the byte at this address plus `offset`
    std::string_view symbolic = {}; ///< it holds what is called so plus `offset`
    int offset = 0;

    // What has been done to the byte since it was read
    int mask = 0xFF; ///< the bits that are left
    int set = 0;     ///< the bits that were put in
    int shift = 0;
    int changed = 0; ///< bits that differ from memory by now

    bool assumed = false; ///< routines may take the value; a comparison can't trust it

    bool known() const { return value.has_value(); }
    bool certain() const { return known() && !assumed; }
    bool relative() const { return runtime || !symbolic.empty(); }

    /// Whether it says where the object lies that talks.
    bool is_talking_slot() const { return symbolic == TALKING_SLOT && offset == 0; }

    /// Takes a value that is known.
    void load(int number) { *this = {.value = number}; }
};

/// What the flags report: the question that the next conditional instruction decides on.
enum class TestKind {
    NONE,
    NOTHING, ///< something that no node can ask
    FLAG,
    FLAGS, ///< several event flags of one byte
    CHOICE,
    CARRY, ///< whether a gift was taken
    ITEM,
    MONEY,
    COINS,
    FACING,
    DEX,
    TILESET,
    TILE,
    COORD,
    COORD_ARRAY,
    MOVEMENT,
    COORD_INDEX,
    GUARD_DRINK,
    ARROW,
    BATTLE,
    SAVED_INDEX,
    RIDING,
    STARTER,
    MOVEMENT_SCRIPT,
    VOLATILE,
    BOULDER,
    BADGES,
    RANDOM,
    RANDOM_BIT,
    TALKING,
    SCRATCH,
    FILTERED,
    MENU_CANCEL,
    MENU_ROW,
    MENU_ITEM,
    SAFARI_ADMISSION,
    ANY_MONEY,
    PARTY_MENU,
    MON_OT,
    NAME_ENTRY,
    INDEXED_FLAG,
    WARP_ID,
    ZUMBREL,
    SERIAL,
    BADGE_COUNT,
    FLAG_COUNT,
};

/// A flag that a routine was asked for by a number which only the game knows.
struct FlagAction {
    int flag = 0;
    bool engine = false;
    int runtime = 0; ///< the byte that is added to the flag's number
    int offset = 0;
};

/// What the question is about; each kind reads its own.
struct TestOperands {
    int asked = -1, price = 0, coins = 0, number = 0, first_flag = 0, flags = 0;
    int facing = 0, tileset = 0, warp = 0, screen = 0, tile = 0, axis = 0, coord = 0;
    int coord_index = 0, starter = 0, badges = 0, badge_mask = 0xFF, serial = 0, talking = 0;
    bool counted = false; ///< `number` is compared with a count, not with what else lies there
    int random = 0, random_mask = 0xFF, random_shift = 0, random_bit = 0, menu_row = 0,
        menu_item = 0, below = 0;
    int scratch_address = 0, scratch_value = 0, entry_buffer = -1;
    bool coord_bit = false, choice_inverted = false;
    Known movement_remaining;
    std::string_view movement_who, outcome, starter_who, safari_admission, volatile_name, zumbrel;
    std::optional<FlagAction> flag_action;
    List cells;
    std::optional<List> arrows;
    std::optional<std::vector<int>> drinks, filtered;
};

struct PendingTest {
    TestKind kind = TestKind::NONE;
    std::vector<int> flags; ///< of FLAG and FLAGS
    bool engine = false;    ///< an engine flag, not an event
    bool in_carry = false;
    bool and_a = false;                        ///< where zero is set, A is 0
    int mask = 0;                              ///< of FLAGS: their bits
    bool all = false;                          ///< of FLAGS: asks whether all are set, not any
    Known exact;                               ///< of FLAGS: asks for this pattern
    std::shared_ptr<const TestOperands> about; ///< made anew for each question

    /// Whether it is the same question, not only an equal one.
    bool asks_as(const PendingTest& other) const { return about && about == other.about; }
};

/// A with the flags: all that the stack keeps of them, and what is known of both.
struct Accumulator {
    Register a;
    Known a_half_of;   ///< the word of which A is one byte
    int rotated = 0;   ///< how often to the right, or below 0 to the left, and then unknown
    Register unturned; ///< A before that
    int counted = 0;   ///< how often A was counted up or down since it was loaded
    bool random_rolled = false;
    PendingTest test;       ///< what the zero flag answers
    PendingTest carry_test; ///< the same of the carry flag, which counting leaves alone
    std::optional<bool> known_zero, known_carry;

    const PendingTest& asked_by(bool carry) const { return carry ? carry_test : test; }
    std::optional<bool>& known(bool carry) { return carry ? known_carry : known_zero; }
};

/// What is known along one path through the code. Paths that part have a copy each; only nodes that
/// are referred to are shared, so that a later text still reaches a battle that was emitted before.
struct WalkState : Accumulator {
    // Other registers
    Register b, c;
    Known de, hl;

    // The stack
    struct SavedBc {
        Register b, c;
    };
    struct Frame {
        int address, bank;
    };
    std::vector<Known> saved_hl;
    std::vector<Accumulator> saved_af;
    std::vector<SavedBc> saved_bc;
    std::vector<Frame> returns; ///< of calls that the walk follows

    // Code behind a text that returns hands over the text to which HL leads, to be printed as well.
    bool behind_text = false;
    bool hl_loaded = false; ///< since the last text or call

    // Questions
    TestOperands asks;    ///< what routines and comparisons have left for the next one
    bool asked = false;   ///< for YES or NO, and the walk has not parted by the answer
    NodePtr asked_behind; ///< the last node before that
    Known answer;         ///< to that question, once it has: 0 is YES
    struct Question {
        int at;
        std::vector<int> callers;
        bool operator==(const Question&) const = default;
    };
    std::vector<Question> questions;          ///< by whose answers the walk has parted
    std::vector<int> printers;                ///< who has printed the texts whose code is read
    std::vector<PendingTest> routine_answers; ///< that registers may hold

    /// An answer that a node has kept, since what the question is about changes before anybody
    /// looks.
    struct KeptAnswer {
        std::shared_ptr<const TestOperands> about;
        bool carry;
        int snapshot;
    };
    std::vector<KeptAnswer> kept_answers;

    /// What former comparisons have said of a byte that can only hold a few values.
    struct Domain {
        Known fixed;
        std::vector<int> excluded;
    };
    Domain facing_domain, player_starter_domain, rival_starter_domain;

    // Memory
    std::map<int, int> memory; ///< bytes by address
    std::set<int> doubted;     ///< bytes that may hold another value than routines take for them
    using DecimalBytes = std::array<Known, 3>;
    std::array<DecimalBytes, 2> decimals; ///< in the order of SCRIPT_BCD_BUFFERS
    Known text_box, map_text, map_text_from, toggle, toggle_from, new_block, sprite_facing;
    int map_text_offset = 0; ///< added to the byte that map_text_from names
    Known safari_steps_high, hidden_argument, cur_map;
    TestKind set_bits = TestKind::DEX; ///< whose number the last count has left
    bool map_script_returned = false;  ///< A still is the state that the table of states read

    // Values that wait for the routine or the byte that needs them
    std::optional<Known> player_starter; ///< as far as this script has stored one
    Known species_index, opponent, level, battle_type, trainer_class, trade, which_badge;
    Known aide_item, aide_requirement, aide_outcome, remove, named_index, named_source;
    Known sprite_index, sprite_map_y, sprite_map_x, emote_kind, warp_map;
    Register emote_object;
    Known npc_perspective, npc_table, item_list;
    Register npc_sprite_offset;
    bool coord_array = false, credits_hold = false;
    std::string_view printer_page;

    struct ObjectPath {
        Known target; ///< nothing: the object that walks
        int perspective, y_adjust;
    };
    std::optional<ObjectPath> path;
    bool path_ready = false;
    std::optional<Record> move_fill;        ///< steps that fill the second buffer
    std::optional<ScriptNode> pending_move; ///< still waits for some of its directions

    // A scripted walk: the buttons, how many of them, and whether it has begun without them
    struct CountedWalk {
        int pad, offset;
    };
    static constexpr int NOT_YET = -1; ///< a button in front of one that came earlier
    std::optional<std::vector<int>> walk_buffer;
    Known walk_steps;
    std::optional<CountedWalk> counted_walk; ///< as many steps as the cell's position, plus offset
    enum class Start {
        NONE,
        AWAITED, ///< until buttons and their number come, if ever
        OVERDUE  ///< some of both have come, and don't fit: nobody can read that if it stays so
    } walk_start = Start::NONE;

    // Boxes and menus
    bool no_press = false; ///< the last box does not wait for a button
    NodePtr last_box, trainer_node, prepared_text;
    std::optional<Record> end_texts;
    std::optional<Record> menu_box, filtered_at;
    List menu_strings, menu_labels;
    bool menu_rows = false, menu_open = false;
};

/// Visits A, B and C, and all that the stack holds of them.
void each_register(WalkState& state, auto visit) {
    for (Register* held : {&state.a, &state.b, &state.c}) {
        visit(*held);
    }
    for (Accumulator& saved : state.saved_af) {
        visit(saved.a);
    }
    for (WalkState::SavedBc& saved : state.saved_bc) {
        visit(saved.b);
        visit(saved.c);
    }
}

} // namespace tavrel::Gen1Translator
