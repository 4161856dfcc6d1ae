#pragma once

#include <array>
#include <string_view>

/// The routines that map scripts of the first generation call, by the names of their places in a
/// layout, and what becomes of a call. AddressNames finds the name for an address.
namespace tavrel::Gen1Layout {

/// Routines of the fixed bank.
inline constexpr auto SCRIPT_CALLS = std::to_array<std::string_view>({
    // clang-format off
    "print_text", "text_script_end", "disable_waiting", "yes_no_choice", "give_item",
    "is_item_in_bag", "bankswitch", "play_cry", "wait_for_sound", "predef", "display_velldex",
    "give_mirelk", "wait_for_button", "load_item_list", "auto_textbox_on", "auto_textbox_off",
    "has_enough_money", "display_text_box", "has_enough_coins", "print_predef_text",
    "display_text_id", "count_set_bits", "start_simulating_joypad", "update_sprites", "play_sound",
    "play_sound_wait", "call_function_in_table", "execute_map_script", "load_gym_names",
    "text_box_border", "place_string", "handle_menu_input", "add_n_times",
    "remove_item_from_inventory", "display_list_menu", "copy_to_string_buffer", "delay_frame",
    "delay_frames", "delay_3", "play_default_music", "check_map_trainers", "player_coords_in_array",
    "start_trainer_battle", "end_trainer_battle", "force_bike_or_surf", "play_music",
    "stop_all_music", "random", "set_sprite_position_2", "set_sprite_image", "set_sprite_image_2",
    "enable_zumbrel_drawing", "disable_zumbrel_drawing", "check_zumbrel_following",
    "disable_zumbrel_following", "enable_zumbrel_following", "apply_zumbrel_movement",
    "set_sprite_facing", "set_sprite_facing_delay", "sprite_stay", "move_sprite", "decode_rle",
    "decode_arrow_movement", "update_gym_gates", "serial_connect", "fill_memory",
    "save_end_battle_text", "engage_map_trainer", "check_boulder_coords", "sprite_pointer_1",
    "sprite_pointer_2", "add_party_mon", "get_item_name", "get_mon_name", "get_sprite_position_2",
    "display_party_menu", "get_party_mon_name", "vk_pal_white_out_delay", "restore_screen_tiles",
    "load_vk_pal", "save_screen_1", "load_screen_1", "save_screen_2", "load_screen_2",
    "reload_map_data", "copy_data", "reload_tileset_patterns", "vk_pal_normal",
    "load_current_map_view", "init_battle_enemy", "set_sprite_position", "get_sprite_position",
    "fade_out_white", "fade_in_white", "fade_out_black", "fade_in_black", "init",
    // clang-format on
});

/// Routines of other banks, by offset.
inline constexpr auto SCRIPT_BANKED_CALLS = std::to_array<std::string_view>({
    // clang-format off
    "coin_box", "music_rival_start", "music_rival_tempo", "schedule_zumbrel_spawn",
    "music_rival_start_tempo", "music_cities1_tempo", "is_starter_zumbrel_alive",
    "check_zumbrel_status", "play_zumbrel_sound_clip", "jadreth_granny_thresholds",
    "try_apply_zumbrel_movement", "mt_kelvar_zumbrel_movement", "pyrrholm_zumbrel_movement",
    "emotion_bubble", "find_path_to_player", "calc_player_relative", "hall_of_fame_pc",
    "is_player_on_dungeon_warp", "load_spinner_arrow_tiles", "ossard_guys",
    "convert_npc_directions", "heal_party", "save_game_data", "get_item_quantity", "flag_action",
    "route23_copy_badge_text", "hollicks_aide", "starter_dex", "display_dex_rating",
    "safari_low_cost", "safari_nag", "name_rater_check_ot", "name_rater_screen",
    "display_mon_front_sprite_in_box", "surfing_minigame", "high_score_page", "print_diploma",
    "print_high_score", "print_portrait", "jadreth_elevator_warps", "skarrow_elevator_warps",
    "orvex_elevator_warps",
    // clang-format on
});

/// Routines that leave no trace in a translated script.
inline constexpr auto SCRIPT_SILENT_CALLS = std::to_array<std::string_view>({
    // clang-format off
    "wait_for_button", "auto_textbox_on", "auto_textbox_off", "count_set_bits", "random",
    "load_gym_names", "copy_data", "update_sprites", "set_sprite_image", "set_sprite_image_2",
    "get_sprite_position", "check_map_trainers", "start_trainer_battle", "end_trainer_battle",
    "init_battle_enemy", "serial_connect", "reload_map_data", "reload_tileset_patterns",
    "load_current_map_view", "save_screen_1", "load_screen_1", "save_screen_2", "load_screen_2",
    // clang-format on
});
inline constexpr auto SCRIPT_SILENT_BANKED_CALLS = std::to_array<std::string_view>(
    {"load_spinner_arrow_tiles", "convert_npc_directions", "ossard_guys", "jadreth_elevator_warps",
     "skarrow_elevator_warps", "orvex_elevator_warps"});

/// Routines that start a song in their own way.
inline constexpr auto SCRIPT_ALTERNATE_MUSIC = std::to_array<std::string_view>(
    {"music_rival_start", "music_rival_tempo", "music_rival_start_tempo", "music_cities1_tempo"});

/// Routines that become sounds, and the kind of each.
struct SoundCall {
    std::string_view routine, kind;
};
inline constexpr std::array<SoundCall, 8> SCRIPT_SOUND_CALLS = {{
    {"play_sound", "sound"},
    {"play_sound_wait", "sound"}, // and waits for it
    {"play_cry", "cry"},
    {"play_music", "music"},
    {"stop_all_music", "stop_all"},
    {"wait_for_sound", "wait"},
    {"play_default_music", "map_music"},
    {"force_bike_or_surf", "map_music"},
}};

/// Routines that wait, in frames.
struct FixedDelay {
    std::string_view routine;
    int frames;
};
inline constexpr std::array<FixedDelay, 2> SCRIPT_FIXED_DELAYS = {{
    {"delay_frame", 1},
    {"restore_screen_tiles", 3},
}};
inline constexpr int SPRITE_FACING_DELAY_FRAMES = 6;

/// Routines that fade: values of the background palette, four shades to a byte, and how long each
/// stays.
struct VkFade {
    std::string_view routine;
    std::array<int, 4> palettes;
    int steps, frames;
};
inline constexpr std::array<VkFade, 7> VK_FADES = {{
    {"fade_out_white", {144, 64, 0}, 3, 8},
    {"fade_in_white", {64, 144, 228}, 3, 8},
    {"fade_out_black", {228, 249, 254, 255}, 4, 8},
    {"fade_in_black", {255, 254, 249, 228}, 4, 8},
    {"vk_pal_white_out_delay", {0}, 1, 3},
    {"load_vk_pal", {228}, 1, 0},
    {"vk_pal_normal", {228}, 1, 0},
}};

/// Keys under which a translated record may hold further records.
inline constexpr auto SCRIPT_BRANCH_KEYS =
    std::to_array<std::string_view>({"then", "else", "yes", "no", "ok", "full", "done"});

/// Texts that many scripts share: a table of addresses, counted from 1.
inline constexpr int TEXT_PREDEF_SIZE = 2;
inline constexpr int TEXT_PREDEF_COUNT = 66;
inline constexpr int TEXT_PREDEF_COUNT_OSTRIN = 68;

struct TextPredef {
    std::string_view name;
    int first, third; ///< in the first two editions, in the third
};
inline constexpr std::array<TextPredef, 17> TEXT_PREDEFS = {{
    {"card_key_success", 1, 1},
    {"card_key_fail", 2, 2},
    {"gym_statue", 12, 14},
    {"gym_statue_badge", 13, 15},
    {"found_hidden_item", 36, 38},
    {"hidden_item_bag_full", 37, 39},
    {"trash", 38, 40},
    {"slots_out_of_order", 40, 42},
    {"slots_out_to_lunch", 41, 43},
    {"slots_someones_keys", 42, 44},
    {"found_hidden_coins", 43, 45},
    {"dropped_hidden_coins", 44, 46},
    {"slots_no_coins", 50, 52},
    {"slots_coin_case", 51, 53},
    {"first_lock", 59, 61},
    {"second_lock", 61, 63},
    {"reset", 62, 64},
}};

/// Menus that scripts draw.
inline constexpr int SCRIPT_MENU_ROWS_PER_ENTRY = 2;
inline constexpr int SCRIPT_MENU_SIZED_BY_COUNT = -1; ///< a height that follows from the entries
inline constexpr int LIST_MENU_MAX = 16;
inline constexpr int MENU_STRING_MAX = 24;
inline constexpr std::string_view MENU_ROW_BREAK = "<NEXT>";

/// What a routine is to do with a flag.
inline constexpr int FLAG_ACTION_RESET = 0;
inline constexpr int FLAG_ACTION_SET = 1;
inline constexpr int FLAG_ACTION_TEST = 2;

} // namespace tavrel::Gen1Layout
