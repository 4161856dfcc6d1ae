#pragma once

#include <array>
#include <string_view>

#include "game/core/picture.h"
#include "game/gen1/layout/layout_profile.h"
#include "game/gen1/layout/rows.h"

/// What the bytes and bits mean that map scripts of the first generation read and write: flags,
/// status bytes, objects, buttons, movements.
///
/// Bytes are named by their places in a layout; a name stands in a list where translated scripts
/// keep it.
namespace tavrel::Gen1Layout {

/// Event flags, counted through all their bytes.
inline constexpr int EVENT_FLAG_BYTES = 320;

/// Engine flags: bytes elsewhere, numbered apart from the events in this order. The two numberings
/// overlap, so a record always says which it means.
inline constexpr int ENGINE_FLAG_FIRST = 256;
inline constexpr int ENGINE_FLAG_BITS = 8;
inline constexpr int HIDDEN_ITEM_FLAG_BYTES = 14;
inline constexpr int HIDDEN_COIN_FLAG_BYTES = 2;
inline constexpr int TOWN_VISITED_FLAG_BYTES = 2;
struct EngineFlagRun {
    std::string_view name;
    int bytes;
};
inline constexpr std::array<EngineFlagRun, 8> ENGINE_FLAG_BYTES = {{
    {"status_flags_4", 1},
    {"obtained_hidden_items", HIDDEN_ITEM_FLAG_BYTES},
    {"obtained_hidden_coins", HIDDEN_COIN_FLAG_BYTES},
    {"town_visited", TOWN_VISITED_FLAG_BYTES},
    {"status_flags_1", 1},
    {"elite_4_flags", 1},
    {"beat_gym_flags", 1},
    {"zumbrel_map_script_flags", 1},
}};

/// The number of a run's first flag; -1 for an unknown run.
constexpr int engine_flag_base(std::string_view name) {
    int first = ENGINE_FLAG_FIRST;
    for (const EngineFlagRun& run : ENGINE_FLAG_BYTES) {
        if (run.name == name) {
            return first;
        }
        first += run.bytes * ENGINE_FLAG_BITS;
    }
    return -1;
}

inline constexpr int STRENGTH_ACTIVE_BIT = 0; ///< of the first status byte
inline constexpr int USED_VELLCENTER_BIT = 2; ///< of the fourth
constexpr int status_flag_1(int bit) {
    return engine_flag_base("status_flags_1") + bit;
}
constexpr int status_flag_4(int bit) {
    return engine_flag_base("status_flags_4") + bit;
}

/// What the shared world keeps among its own flags instead.
inline constexpr int FIRST_BADGE_FLAG = 35;
inline constexpr int ALWAYS_ON_BIKE_FLAG = 25;

/// States of the maps' scripts.
inline constexpr int MAP_SCRIPT_BYTES = 122;

/// Bits that are set when a map has just been entered.
inline constexpr int MAP_LOADED_1_BIT = 5;
inline constexpr int MAP_LOADED_2_BIT = 6;
inline constexpr int MAP_LOAD_BOTH = 1 << MAP_LOADED_1_BIT | 1 << MAP_LOADED_2_BIT;

// Bits of movement_flags
inline constexpr int SPINNING_BIT = 7;
// Bits of status_flags_3
inline constexpr int INIT_TRADE_CENTER_FACING_BIT = 0;
inline constexpr int WARP_FROM_SCRIPT_BIT = 3;
inline constexpr int ON_DUNGEON_WARP_BIT = 4;
inline constexpr int NO_NPC_FACE_PLAYER_BIT = 5;
inline constexpr int TALKED_TO_TRAINER_BIT = 6;
inline constexpr int PRINT_END_BATTLE_TEXT_BIT = 7;
// Bits of status_flags_5
inline constexpr int SCRIPTED_NPC_MOVEMENT_BIT = 0;
inline constexpr int NO_TEXT_DELAY_BIT = 6;
inline constexpr int SCRIPTED_MOVEMENT_STATE_BIT = 7; ///< the player walks by simulated buttons
// Bits of status_flags_6
inline constexpr int DUNGEON_WARP_BIT = 4;
inline constexpr int ALWAYS_ON_BIKE_BIT = 5;
// Bits of status_flags_7
inline constexpr int NO_MAP_MUSIC_BIT = 1;
inline constexpr int FORCED_WARP_BIT = 2;
// Bits of options
inline constexpr int BATTLE_ANIMATION_BIT = 7;
// Bits of misc_flags
inline constexpr int SEEN_BY_TRAINER_BIT = 0;
inline constexpr int NO_SPRITE_UPDATES_BIT = 4;
inline constexpr int PUSHED_BOULDER_BIT = 7;
// Bits of zumbrel_map_script_flags
inline constexpr int ZUMBREL_MAP_PAUSE_IGT_BIT = 0; ///< the clock of the time played stands still
inline constexpr int ZUMBREL_MAP_SURF_SELECT_BIT = 1;
inline constexpr int ZUMBREL_MAP_SCRIPT_ACTIVE_BIT = 7;
// Bits of zumbrel_spawn_state_flags
inline constexpr int ZUMBREL_SPAWN_SURFING_BIT = 6;
inline constexpr int ZUMBREL_SPAWN_STARTER_BIT = 7;

/// A byte, and bits of it.
struct ByteBits {
    LayoutNumber Places::*byte;
    int mask;
};

/// Bits that scripts set and clear without a trace.
inline constexpr std::array<ByteBits, 8> SCRIPT_SILENT_FLAGS = {{
    {&Places::movement_flags, 1 << SPINNING_BIT},
    {&Places::status_flags_5,
     1 << SCRIPTED_NPC_MOVEMENT_BIT | 1 << NO_TEXT_DELAY_BIT | 1 << SCRIPTED_MOVEMENT_STATE_BIT},
    {&Places::status_flags_7, 1 << NO_MAP_MUSIC_BIT | 1 << FORCED_WARP_BIT},
    {&Places::status_flags_3, 1 << WARP_FROM_SCRIPT_BIT | 1 << ON_DUNGEON_WARP_BIT |
                                  1 << TALKED_TO_TRAINER_BIT | 1 << PRINT_END_BATTLE_TEXT_BIT},
    {&Places::status_flags_6, 1 << DUNGEON_WARP_BIT},
    {&Places::zumbrel_map_script_flags,
     0xFF & ~(1 << ZUMBREL_MAP_PAUSE_IGT_BIT | 1 << ZUMBREL_MAP_SURF_SELECT_BIT)},
    {&Places::options, 1 << BATTLE_ANIMATION_BIT},
    {&Places::misc_flags, 1 << SEEN_BY_TRAINER_BIT | 1 << NO_SPRITE_UPDATES_BIT},
}};

/// Bits that are always clear when a script tests them.
inline constexpr std::array<ByteBits, 2> SCRIPT_ZERO_BITS = {{
    {&Places::status_flags_3, 1 << ON_DUNGEON_WARP_BIT | 1 << TALKED_TO_TRAINER_BIT},
    {&Places::status_flags_6, 1 << DUNGEON_WARP_BIT},
}};

/// Bits that live only while the game runs, by the names that translated scripts give them.
struct VolatileBit {
    LayoutNumber Places::*byte;
    int bit;
    std::string_view name;
};
inline constexpr std::array<VolatileBit, 5> SCRIPT_VOLATILE_BITS = {{
    {&Places::misc_flags, PUSHED_BOULDER_BIT, "pushed_boulder"},
    {&Places::gym_quiz_flags, 7, "gym_quiz_answered"},
    {&Places::status_flags_3, NO_NPC_FACE_PLAYER_BIT, "no_npc_face_player"},
    {&Places::status_flags_3, INIT_TRADE_CENTER_FACING_BIT, "trade_center_facing"},
    {&Places::zumbrel_map_script_flags, ZUMBREL_MAP_SCRIPT_ACTIVE_BIT, "zumbrel_script_active"},
}};

/// Whose scripted walk a test asks about.
inline constexpr std::string_view MOVEMENT_TEST_OBJECT = "object";
inline constexpr std::string_view MOVEMENT_TEST_PLAYER = "player";

// Bytes by name, and what becomes of them
inline constexpr auto SCRIPT_STORED_BYTES =
    std::to_array<std::string_view>({"first_lock_trash_can", "lucky_slot_index"}); ///< are kept
inline constexpr auto SCRIPT_RANDOM_SOURCES =
    std::to_array<std::string_view>({"random_add", "random_sub"});
inline constexpr auto SCRIPT_SCRATCH_BYTES = std::to_array<std::string_view>(
    {"which_trade", "rival_starter_ball", "trainer_header_flag_bit", "opponent_after_wrong_answer",
     "saved_npc_movement_index"}); ///< hold what a later script reads
inline constexpr auto SCRIPT_RUNTIME_SCRATCH = std::to_array<std::string_view>(
    {"trainer_header_flag_bit", "opponent_after_wrong_answer", "sprite_index_wram",
     "saved_npc_movement_index"}); ///< are known only while the game runs
inline constexpr auto SCRIPT_TEMP_BYTES = std::to_array<std::string_view>(
    {"object_to_hide", "object_to_show"}); ///< hold a value within one script
inline constexpr auto SCRIPT_ZERO_SOURCES = std::to_array<std::string_view>(
    {"trainer_header_flag_bit", "which_dungeon_warp"}); ///< read as zero
inline constexpr auto SCRIPT_COORD_SOURCES =
    std::to_array<std::string_view>({"player_y", "player_x"}); ///< by axis
inline constexpr auto SCRIPT_BCD_BUFFERS =
    std::to_array<std::string_view>({"money_hram", "which_trade"}); ///< hold decimal sums

/// Stores without a trace, into bytes and into either byte of a word.
inline constexpr auto SCRIPT_SILENT_STORES = std::to_array<std::string_view>({
    // clang-format off
    "joy_held", "auto_text_box_control", "joy_ignore", "update_sprites_enabled", "auto_bg_transfer",
    "facing_direction", "joy_pressed", "new_sound_id", "audio_rom_bank", "audio_saved_rom_bank",
    "npc_movement_bank", "list_scroll_offset", "dungeon_warp_destination", "which_dungeon_warp",
    "sprite_screen_y", "sprite_screen_x", "letter_printing_delay", "player_movement_byte_1",
    "override_joypad_mask", "mon_data_location", "joy_released", "trainer_header_flag_bit",
    "party_menu_type", "current_menu_item", "max_menu_item", "top_menu_item_y", "top_menu_item_x",
    "menu_watched_keys", "last_menu_item", "menu_item_to_swap", "print_item_prices", "list_menu_id",
    "filtered_bag_count", "walk_bike_surf_state_copy", "party_mon_1_catch_rate",
    // clang-format on
});
inline constexpr auto SCRIPT_SILENT_WORDS = std::to_array<std::string_view>({"list_pointer"});

/// Money and coins, two decimal digits a byte.
inline constexpr int MONEY_BYTES = 3;
inline constexpr int COIN_BYTES = 2;
inline constexpr int COIN_BUFFER_AT = 1; ///< where coins begin in a buffer for money
inline constexpr int COIN_CEILING = 9999;
inline constexpr int MONEY_BOX_ID = 19; ///< the text box that shows money

inline constexpr std::string_view BATTLE_OUTCOME_WON = "won";
inline constexpr std::string_view BATTLE_OUTCOME_LOST = "lost";
inline constexpr std::string_view BATTLE_OUTCOME_ESCAPED = "escaped";

/// Comparisons that ask how a battle ended. A test of the second byte for zero asks for a victory.
struct BattleOutcomeSource {
    LayoutNumber Places::*byte;
    int value;
    std::string_view outcome;
};
inline constexpr std::array<BattleOutcomeSource, 2> BATTLE_OUTCOME_SOURCES = {{
    {&Places::is_in_battle, 255, BATTLE_OUTCOME_LOST},
    {&Places::battle_result, 2, BATTLE_OUTCOME_ESCAPED},
}};

/// Where a value came from that has no address.
inline constexpr int SCRIPT_MENU_ITEM_SOURCE = -102; ///< the item chosen in a menu
inline constexpr int SCRIPT_FOSSIL_ITEM_SOURCE = -103;
inline constexpr int SCRIPT_MENU_ROW_SOURCE = -104; ///< chosen before YES or NO was asked
inline constexpr int SCRIPT_ANSWER_SOURCE = -1000;  ///< of a routine; one less for each later one
inline constexpr std::string_view SCRIPT_SYMBOLIC_COORD_INDEX = "coord_index";
inline constexpr int SCRIPT_PAD_B_BIT = 1; ///< tested when a menu was left

/// Objects: two pages of slots, the player first. One page holds how a sprite looks, the other
/// where it stands.
inline constexpr int SPRITE_SLOTS = 16;
inline constexpr int SPRITE_SLOT_SIZE = 16;
inline constexpr std::array SPRITE_PIXEL_FIELDS = {1, 4, 6}; ///< stores there leave no trace
inline constexpr int SPRITE_FACING_AT = 9;
inline constexpr int SPRITE_MAP_Y_AT = 4; ///< on the second page
inline constexpr int SPRITE_MAP_X_AT = 5;
inline constexpr int SPRITE_MAP_OFFSET = 4; ///< added to both

inline constexpr int MOVE_NONE = -1;
inline constexpr int MOVE_DOWN = 0;
inline constexpr int MOVE_UP = 1;
inline constexpr int MOVE_LEFT = 2;
inline constexpr int MOVE_RIGHT = 3;

/// Buttons, and lists of them: a button and how often, up to the end byte.
inline constexpr int PAD_DOWN_MASK = 128;
inline constexpr Keyed<int> PAD_DIRECTIONS[] = {
    {PAD_DOWN_MASK, MOVE_DOWN},
    {64, MOVE_UP},
    {32, MOVE_LEFT},
    {16, MOVE_RIGHT},
};
inline constexpr int RLE_PAIR_SIZE = 2;
inline constexpr int RLE_END = 255;
inline constexpr int SIMULATED_JOYPAD_MAX = 48;

/// Movements of an object: the direction in the high bits, the low ones 0. Some bytes are steps at
/// a run, in order of the directions, and one is filled in later.
inline constexpr int NPC_MOVEMENT_SHIFT = 6;
inline constexpr int NPC_MOVEMENT_LOW_BITS = 63;
inline constexpr int NPC_MOVEMENT_END = 255;
inline constexpr int NPC_CHANGE_FACING = 224;
inline constexpr int NPC_RUN_FIRST = 4;
inline constexpr int NPC_RUN_LAST = 7;
inline constexpr int NPC_MOVEMENT_MAX = 32;

/// Facings, as a sprite's byte holds them.
inline constexpr int FACING_DOWN = 0;
inline constexpr int FACING_UP = 4;
inline constexpr int FACING_LEFT = 8;
inline constexpr int FACING_RIGHT = 12;
inline constexpr Keyed<Point> FACING_STEPS[] = {
    {FACING_DOWN, {0, 1}},
    {FACING_UP, {0, -1}},
    {FACING_LEFT, {-1, 0}},
    {FACING_RIGHT, {1, 0}},
};

/// The player's direction is kept in bits; the first of these that is set wins.
inline constexpr Keyed<int> PLAYER_DIR_FACINGS[] = {
    {4, FACING_DOWN},
    {8, FACING_UP},
    {2, FACING_LEFT},
    {1, FACING_RIGHT},
};

// What a script means by an address. A place that the edition lacks never matches.

/// The engine flag behind a bit that the shared world keeps among its own; -1 for others.
int script_flag_alias(const LayoutProfile& layout, int address, int bit);

/// The outcome that a comparison asks for; empty for others.
std::string_view script_battle_outcome(const LayoutProfile& layout, int address, int value);

/// Whether a value read from there counts as zero.
bool script_zero_source(const LayoutProfile& layout, int address);

/// Whether a bit may be set and cleared without a trace.
bool script_silent_flag(const LayoutProfile& layout, int address, int bit);

/// Whose walk a test asks about; a negative bit tests the whole byte. Empty for others.
std::string_view script_movement_test(const LayoutProfile& layout, int address, int bit);

/// The facing of the player's direction byte, or -1.
int player_dir_facing(int direction);

/// The object whose facing lies there, or -1.
int sprite_facing_slot(const LayoutProfile& layout, int address);

} // namespace tavrel::Gen1Layout
