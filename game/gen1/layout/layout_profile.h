#pragma once

#include <string>
#include <string_view>

#include "game/core/record.h"

namespace tavrel::Gen1Layout {

/// A place that an edition does not have. Three places say so with 0, because the third edition
/// keeps the thing elsewhere: `quibb_base_stats`, `pic_quibb_bank` and `hidden_event_pointers`.
inline constexpr int ABSENT = -1;

/// Every place that the first generation's importers, its map-script translator and its world ask
/// for.
///
/// A number is an offset into the dump unless its group says otherwise. Addresses below 0x4000 are
/// offsets too; those of memory are compared with what scripts load and store, never read.
struct Places {
    // Banks of the dump
    int pic_quibb_bank = ABSENT, dex_entries_bank = ABSENT, type_names_bank = ABSENT;
    int evos_moves_bank = ABSENT, trainer_pics_bank = ABSENT, remove_item_bank = ABSENT;
    int slots_check_bank = ABSENT, tileset_collision_bank = ABSENT;

    // Sounds of dump bank 31 that announce a trainer, and the number of emote sheets
    int meet_evil_trainer_music = ABSENT, meet_female_trainer_music = ABSENT;
    int meet_male_trainer_music = ABSENT, emote_sheets = ABSENT;

    // Routines of the fixed bank, by address
    int talk_to_trainer = ABSENT, print_text = ABSENT, text_script_end = ABSENT;
    int yes_no_choice = ABSENT, disable_waiting = ABSENT, play_cry = ABSENT;
    int display_velldex = ABSENT, give_mirelk = ABSENT, wait_for_sound = ABSENT, random = ABSENT;
    int wait_for_button = ABSENT, auto_textbox_on = ABSENT, auto_textbox_off = ABSENT;
    int give_item = ABSENT, is_item_in_bag = ABSENT, bankswitch = ABSENT, has_enough_money = ABSENT;
    int display_text_box = ABSENT, has_enough_coins = ABSENT, text_box_border = ABSENT;
    int place_string = ABSENT, handle_menu_input = ABSENT, add_n_times = ABSENT;
    int display_party_menu = ABSENT, get_party_mon_name = ABSENT, vk_pal_white_out_delay = ABSENT;
    int restore_screen_tiles = ABSENT, load_vk_pal = ABSENT, copy_to_string_buffer = ABSENT;
    int display_list_menu = ABSENT, remove_item_from_inventory = ABSENT;
    int call_function_in_table = ABSENT, execute_map_script = ABSENT, delay_frames = ABSENT;
    int delay_3 = ABSENT, play_default_music = ABSENT, check_map_trainers = ABSENT;
    int player_coords_in_array = ABSENT, start_trainer_battle = ABSENT, end_trainer_battle = ABSENT;
    int predef = ABSENT, load_item_list = ABSENT, decode_arrow_movement = ABSENT;
    int print_predef_text = ABSENT, display_text_id = ABSENT, count_set_bits = ABSENT;
    int load_gym_names = ABSENT, update_sprites = ABSENT, play_sound = ABSENT;
    int play_sound_wait = ABSENT, start_simulating_joypad = ABSENT, serial_connect = ABSENT;
    int check_boulder_coords = ABSENT, update_gym_gates = ABSENT, sprite_pointer_1 = ABSENT;
    int sprite_pointer_2 = ABSENT, fill_memory = ABSENT, force_bike_or_surf = ABSENT;
    int delay_frame = ABSENT, save_end_battle_text = ABSENT, engage_map_trainer = ABSENT;
    int init_battle_enemy = ABSENT, set_sprite_position = ABSENT, set_sprite_position_2 = ABSENT;
    int set_sprite_image = ABSENT, get_sprite_position = ABSENT, fade_out_white = ABSENT;
    int fade_in_white = ABSENT, fade_out_black = ABSENT, fade_in_black = ABSENT, init = ABSENT;
    int add_party_mon = ABSENT, get_item_name = ABSENT, get_mon_name = ABSENT;
    int get_sprite_position_2 = ABSENT, save_screen_1 = ABSENT, load_screen_1 = ABSENT;
    int save_screen_2 = ABSENT, load_screen_2 = ABSENT, reload_tileset_patterns = ABSENT;
    int vk_pal_normal = ABSENT, load_current_map_view = ABSENT, reload_map_data = ABSENT;
    int copy_data = ABSENT, play_music = ABSENT, set_sprite_facing = ABSENT;
    int set_sprite_facing_delay = ABSENT, sprite_stay = ABSENT, move_sprite = ABSENT;
    int decode_rle = ABSENT, set_sprite_image_2 = ABSENT, enable_zumbrel_drawing = ABSENT;
    int disable_zumbrel_drawing = ABSENT, disable_zumbrel_following = ABSENT;
    int enable_zumbrel_following = ABSENT, check_zumbrel_following = ABSENT;
    int apply_zumbrel_movement = ABSENT, stop_all_music = ABSENT;

    // Tables and texts of the fixed bank
    int female_trainer_list = ABSENT, evil_trainer_list = ABSENT, mart_greeting = ABSENT;
    int blacked_out_map_text = ABSENT, bike_riding_tilesets = ABSENT, text_predefs = ABSENT;

    // Routines and map scripts of other banks, by offset; `remove_item` by its address in its bank
    int sub_bcd = ABSENT, add_bcd = ABSENT, coin_box = ABSENT, remove_item = ABSENT;
    int name_rater_check_ot = ABSENT, name_rater_screen = ABSENT, display_dex_rating = ABSENT;
    int replace_tile_block = ABSENT, day_care_script = ABSENT, in_game_trade = ABSENT;
    int elevator_floor_menu = ABSENT, hide_object = ABSENT, show_object = ABSENT;
    int pick_up_item = ABSENT, display_town_map = ABSENT, display_diploma = ABSENT;
    int remove_guard_drink = ABSENT, start_slot_machine = ABSENT;
    int display_mon_front_sprite_in_box = ABSENT, hidden_items = ABSENT, hidden_coins = ABSENT;
    int bench_guy_text = ABSENT, gym_statues = ABSENT, gym_trash = ABSENT;
    int get_item_quantity = ABSENT, update_gym_gates_far = ABSENT, emotion_bubble = ABSENT;
    int find_path_to_player = ABSENT, calc_player_relative = ABSENT, hall_of_fame_pc = ABSENT;
    int is_player_on_dungeon_warp = ABSENT, load_spinner_arrow_tiles = ABSENT, ossard_guys = ABSENT;
    int jadreth_elevator_warps = ABSENT, skarrow_elevator_warps = ABSENT;
    int orvex_elevator_warps = ABSENT, convert_npc_directions = ABSENT, heal_party = ABSENT;
    int save_game_data = ABSENT, route23_default_script = ABSENT, ss_caledra_leaves = ABSENT;
    int flag_action = ABSENT, route23_copy_badge_text = ABSENT, hollicks_aide = ABSENT;
    int starter_dex = ABSENT, music_rival_start = ABSENT, music_rival_tempo = ABSENT;
    int music_rival_start_tempo = ABSENT, music_cities1_tempo = ABSENT, surfing_minigame = ABSENT;
    int surfing_choose_wave = ABSENT, surfing_advance_wave = ABSENT, surfing_reset_wave = ABSENT;
    int print_diploma = ABSENT, print_high_score = ABSENT, print_portrait = ABSENT;
    int high_score_page = ABSENT, gym_gates_replace = ABSENT, safari_low_cost = ABSENT;
    int safari_nag = ABSENT, schedule_zumbrel_spawn = ABSENT, is_starter_zumbrel_alive = ABSENT;
    int check_zumbrel_status = ABSENT, play_zumbrel_sound_clip = ABSENT;
    int jadreth_granny_thresholds = ABSENT, bawlinet_tail = ABSENT;
    int try_apply_zumbrel_movement = ABSENT, mt_kelvar_zumbrel_movement = ABSENT;
    int pyrrholm_zumbrel_movement = ABSENT, predef_pointers = ABSENT;

    // Memory, by address; some bytes serve two purposes
    int link_enemy_trainer_name = ABSENT, event_flags = ABSENT, status_flags_4 = ABSENT;
    int status_flags_1 = ABSENT, text_box_id = ABSENT, money_hram = ABSENT, player_money = ABSENT;
    int player_coins = ABSENT, do_not_wait = ABSENT, current_menu_item = ABSENT;
    int filtered_bag_items = ABSENT, filtered_bag_count = ABSENT, name_buffer = ABSENT;
    int name_of_player_mon_to_be_traded = ABSENT, string_buffer = ABSENT, party_menu_type = ABSENT;
    int entry_buffer = ABSENT, fossil_item = ABSENT, fossil_mon = ABSENT, max_menu_item = ABSENT;
    int top_menu_item_y = ABSENT, top_menu_item_x = ABSENT, menu_watched_keys = ABSENT;
    int last_menu_item = ABSENT, menu_item_to_swap = ABSENT, list_menu_id = ABSENT;
    int list_pointer = ABSENT, item_list = ABSENT, print_item_prices = ABSENT, cur_item = ABSENT;
    int bag_items = ABSENT, item_to_remove = ABSENT, toggleable_index = ABSENT;
    int toggleable_list = ABSENT, cur_party_species = ABSENT, cur_map_script = ABSENT;
    int map_scripts = ABSENT, joy_ignore = ABSENT, update_sprites_enabled = ABSENT;
    int obtained_badges = ABSENT, sprite_state_data = ABSENT, map_script_flags = ABSENT;
    int options = ABSENT, new_tile_block = ABSENT, card_key_door = ABSENT;
    int unlocked_orvex_doors = ABSENT, first_lock_trash_can = ABSENT, which_trade = ABSENT;
    int trainer_name_wram = ABSENT, link_state = ABSENT, cur_map = ABSENT;
    int serial_connection_status = ABSENT, town_visited = ABSENT, movement_flags = ABSENT;
    int status_flags_7 = ABSENT, trainer_header_flag_bit = ABSENT;
    int opponent_after_wrong_answer = ABSENT, cur_opponent = ABSENT, cur_enemy_level = ABSENT;
    int is_in_battle = ABSENT, battle_result = ABSENT, saved_coord_index = ABSENT;
    int which_dungeon_warp = ABSENT, dungeon_warp_destination = ABSENT, status_flags_6 = ABSENT;
    int text_id_hram = ABSENT, facing_direction = ABSENT, joy_held = ABSENT;
    int auto_text_box_control = ABSENT, tile_map = ABSENT, cur_map_tileset = ABSENT;
    int num_set_bits = ABSENT, player_y = ABSENT, player_x = ABSENT;
    int simulated_joypad_index = ABSENT, simulated_joypad_end = ABSENT, sprite_facing_hram = ABSENT;
    int joy_pressed = ABSENT, new_sound_id = ABSENT, map_music_sound_id = ABSENT;
    int audio_fade_reload = ABSENT, auto_bg_transfer = ABSENT, audio_rom_bank = ABSENT;
    int audio_saved_rom_bank = ABSENT, status_flags_5 = ABSENT, last_map = ABSENT;
    int last_blackout_map = ABSENT, misc_flags = ABSENT, status_flags_3 = ABSENT;
    int elite_4_flags = ABSENT, walk_bike_surf_state = ABSENT, walk_bike_surf_state_copy = ABSENT;
    int warp_destination_map = ABSENT, destination_warp_id = ABSENT, emotion_bubble_sprite = ABSENT;
    int which_emotion_bubble = ABSENT, npc_relative_perspective = ABSENT;
    int npc_sprite_offset = ABSENT, npc_movement_directions = ABSENT;
    int npc_movement_directions_2 = ABSENT, npc_num_scripted_steps = ABSENT;
    int saved_npc_movement_index = ABSENT, npc_movement_table = ABSENT;
    int npc_movement_function = ABSENT, npc_movement_bank = ABSENT, sprite_index_wram = ABSENT;
    int trainer_no = ABSENT, battle_type = ABSENT, list_scroll_offset = ABSENT;
    int sprite_screen_y = ABSENT, sprite_screen_x = ABSENT, sprite_map_y = ABSENT;
    int sprite_map_x = ABSENT, cur_map_text_ptr = ABSENT, rival_starter = ABSENT;
    int player_starter = ABSENT, object_to_hide = ABSENT, object_to_show = ABSENT;
    int letter_printing_delay = ABSENT, player_movement_byte_1 = ABSENT;
    int override_joypad_mask = ABSENT, num_safari_balls = ABSENT, safari_game_over = ABSENT;
    int safari_steps = ABSENT, mon_data_location = ABSENT, party_mon_1_catch_rate = ABSENT;
    int beat_gym_flags = ABSENT, gym_leader_no = ABSENT, random_add = ABSENT, random_sub = ABSENT;
    int lucky_slot_index = ABSENT, hollicks_aide_reward = ABSENT, joy_released = ABSENT;
    int rival_starter_ball = ABSENT, channel_sound_ids = ABSENT, player_moving_direction = ABSENT;
    int obtained_hidden_items = ABSENT, obtained_hidden_coins = ABSENT, gym_quiz_flags = ABSENT;
    int zumbrel_map_script_flags = ABSENT, zumbrel_spawn_state_flags = ABSENT;
    int zumbrel_spawn_state = ABSENT, zumbrel_happiness = ABSENT, tobrixs_house_script = ABSENT;

    // Creatures, moves and types
    int species_names = ABSENT, base_stats = ABSENT, quibb_base_stats = ABSENT, dex_order = ABSENT;
    int dex_entries = ABSENT, moves = ABSENT, move_names = ABSENT, type_names = ABSENT;
    int type_effects = ABSENT, evolution_text = ABSENT, tmhm_moves = ABSENT, mon_palettes = ABSENT;
    int evos_moves = ABSENT, cries = ABSENT, dex_ratings = ABSENT;

    // Items, prizes and trainers
    int item_names = ABSENT, item_prices = ABSENT, tm_prices = ABSENT, key_item_flags = ABSENT;
    int usable_items_party = ABSENT, usable_items_close = ABSENT, item_use_text = ABSENT;
    int prize_text = ABSENT, prize_text_2 = ABSENT, prize_menus = ABSENT, prize_mon_levels = ABSENT;
    int trainer_names = ABSENT, trainer_pics = ABSENT, trainer_parties = ABSENT;
    int trainer_parties_end = ABSENT, trainer_move_choices = ABSENT, trainer_ai_pointers = ABSENT;
    int trainer_ai_text = ABSENT, lone_moves = ABSENT, team_moves = ABSENT;

    // World
    int map_headers = ABSENT, orvex_map_list = ABSENT, trade_mons = ABSENT;
    int trade_text_pointers = ABSENT, trade_ot_name = ABSENT, toggleable_pointers = ABSENT;
    int toggleable_states = ABSENT, external_map_entries = ABSENT, internal_map_entries = ABSENT;
    int fly_warps = ABSENT, new_game_warp = ABSENT, dungeon_warps = ABSENT;
    int escape_rope_tilesets = ABSENT, rest_houses = ABSENT, forced_bike_surf = ABSENT;
    int lummoth_flute_coords = ABSENT, cut_tree_blocks = ABSENT, map_header_banks = ABSENT;
    int map_songs = ABSENT, tilesets = ABSENT, water_tilesets = ABSENT, overworld_sprites = ABSENT;
    int boulder_dust_offsets = ABSENT, wild_data = ABSENT, wild_chances = ABSENT, good_rod = ABSENT;
    int old_rod = ABSENT, super_rod = ABSENT, hidden_event_maps = ABSENT;
    int hidden_event_pointers = ABSENT, hidden_item_coords = ABSENT, hidden_coin_coords = ABSENT;
    int bookshelf_tiles = ABSENT, map_badge_flags = ABSENT, bench_guy_texts = ABSENT;
    int gym_trash_cans = ABSENT, gym_gate_coords = ABSENT, ossard_guys_coords = ABSENT;
    int route23_badge_texts = ABSENT, safari_steps_labels = ABSENT, rle_brisby_player = ABSENT;
    int rle_brisby_object = ABSENT, rle_museum_player = ABSENT, rle_museum_object = ABSENT;
    int rle_gym_player = ABSENT, rle_gym_object = ABSENT;

    // Battle animations and the flute's tune
    int attack_anims = ABSENT, subanims = ABSENT, frame_blocks = ABSENT, base_coords = ABSENT;
    int special_effects = ABSENT, anim_tilesets = ABSENT, falling_deltas = ABSENT;
    int move_sounds = ABSENT, vell_flute_ch5 = ABSENT, vell_flute_ch6 = ABSENT;
    int vell_flute_ch7 = ABSENT;

    // Graphics, palettes and screens
    int trade_gfx = ABSENT, trade_ball_gfx = ABSENT, super_palettes = ABSENT, credits_mons = ABSENT;
    int credits_order = ABSENT, credits_text_pointers = ABSENT, credits_the_end = ABSENT;
    int copyright_tiles = ABSENT, splash_falling_star = ABSENT, splash_logo_tiles = ABSENT;
    int splash_small_star_oam = ABSENT, splash_small_star_waves = ABSENT, splash_logo_oam = ABSENT;
    int splash_shooting_star_oam = ABSENT, intro_back_mon = ABSENT, intro_front_mon = ABSENT;
    int intro_kessaran_anims = ABSENT, tile_id_lists = ABSENT, title_logo_tiles = ABSENT;
    int title_version_tiles = ABSENT, title_player_tiles = ABSENT, title_mons = ABSENT;
    int title_version_text = ABSENT, pal_packet_title = ABSENT, pal_packet_intro = ABSENT;
    int pal_packet_splash = ABSENT, pal_packet_generic = ABSENT, blk_packet_title = ABSENT;
    int blk_packet_intro = ABSENT, blk_packet_splash = ABSENT, blk_packet_generic = ABSENT;
    int blk_packet_battle = ABSENT, font = ABSENT, text_box = ABSENT, velldex_tiles = ABSENT;
    int world_map_tiles = ABSENT, town_map_rle = ABSENT, town_map_order = ABSENT;
    int town_map_cursor = ABSENT, town_map_nest = ABSENT, town_map_arrow = ABSENT;
    int town_map_bird = ABSENT, intro_ed_tile = ABSENT, battle_font = ABSENT, battle_hud_1 = ABSENT;
    int battle_hud_2 = ABSENT, pic_player_back = ABSENT, pic_old_man_back = ABSENT;
    int pic_player_front = ABSENT, pic_shrink_1 = ABSENT, pic_shrink_2 = ABSENT;
    int trainer_card_box = ABSENT, trainer_card_names = ABSENT, badge_numbers = ABSENT;
    int badge_faces = ABSENT, mon_icons = ABSENT, mon_icon_species = ABSENT;
    int heal_machine_gfx = ABSENT, smoke_gfx = ABSENT, ball_tiles = ABSENT, stats_p = ABSENT;
    int minimized_mon_sprite = ABSENT, shock_emote_gfx = ABSENT, pic_fossil_domeliskar = ABSENT;
    int pic_fossil_pterask = ABSENT, pic_ghost = ABSENT, spinner_arrow_tiles = ABSENT;
    int link_cable_help = ABSENT, school_blackboard = ABSENT, blackboard_status_pointers = ABSENT;
    int slots_tiles_1 = ABSENT, slots_tiles_2 = ABSENT, slots_tilemap = ABSENT;
    int slots_wheels = ABSENT, pal_packet_slots = ABSENT, blk_packet_slots = ABSENT;

    // Texts and menus
    int trade_anim_text = ABSENT, trade_info_text = ABSENT, coin_case_text = ABSENT;
    int party_menu_text = ABSENT, toss_text = ABSENT, day_care_text = ABSENT;
    int npc_trade_cable_text = ABSENT, found_item_text = ABSENT, elevator_text = ABSENT;
    int mart_text = ABSENT, vellcenter_text = ABSENT, cable_club_text = ABSENT, link_text = ABSENT;
    int link_menu_rows = ABSENT, trade_center_text = ABSENT, please_wait_string = ABSENT;
    int cancel_string = ABSENT, stats_trade_string = ABSENT, waiting_string = ABSENT;
    int just_a_moment_text = ABSENT, link_result_strings = ABSENT;
    int link_battle_defeated_text = ABSENT, link_battle_lost_text = ABSENT;
    int link_battle_items_text = ABSENT, rival1_win_text = ABSENT, blacked_out_text = ABSENT;
    int vending_text = ABSENT, pc_text = ABSENT, players_pc_text = ABSENT, tobrixs_pc_text = ABSENT;
    int tobrixs_pc_release_text = ABSENT, hollicks_pc_text = ABSENT, hof_pc_text = ABSENT;
    int hof_dex_text = ABSENT, copyright_text = ABSENT, change_box_text = ABSENT;
    int choose_box_text = ABSENT, town_map_text = ABSENT, intro_text = ABSENT;
    int intro_name_text = ABSENT, default_names_player = ABSENT, default_names_rival = ABSENT;
    int intro_alphabet = ABSENT, vell_flute_text = ABSENT, bicycle_text = ABSENT;
    int start_menu_text = ABSENT, field_move_text = ABSENT, strength_text = ABSENT;
    int cut_text = ABSENT, surf_text = ABSENT, pc_met_tobrix = ABSENT, diploma_strings = ABSENT;
    int tobrixs_mirelk_list = ABSENT, tobrixs_list_text_1 = ABSENT, tobrixs_mon_list_text = ABSENT;
    int tobrixs_list_text_2 = ABSENT, tobrixs_species_add = ABSENT, link_cable_help_text_1 = ABSENT;
    int link_cable_help_text_2 = ABSENT, how_to_link_text = ABSENT, link_cable_info_texts = ABSENT;
    int school_blackboard_text_1 = ABSENT, school_blackboard_text_2 = ABSENT;
    int status_ailment_text_1 = ABSENT, status_ailment_text_2 = ABSENT, slots_text = ABSENT;
    int safari_battle_text = ABSENT, safari_game_over_text = ABSENT, safari_item_text = ABSENT;
    int safari_battle_menu_text = ABSENT, safari_out_of_balls_text = ABSENT;
    int hollicks_aide_text = ABSENT, bawlinet_text = ABSENT;

    // What only the third edition has
    int cvk_base_palettes = ABSENT, bg_map_attributes_pointers = ABSENT;
    int pal_packet_pointers = ABSENT, special_trainer_moves = ABSENT, stone_refusal_text = ABSENT;
    int vellcenter_zumbrel_text = ABSENT, print_box_text = ABSENT;
    int tobrixs_pc_sleeping_text = ABSENT, tobrixs_pc_unhappy_text = ABSENT;
    int pic_prof_hollick_back = ABSENT, safari_low_cost_text = ABSENT, safari_nag_text = ABSENT;
    int safari_nag_lines = ABSENT, link_version_text = ABSENT, colosseum2_text = ABSENT;
    int cup_rules_strings = ABSENT, cup_view_rules_string = ABSENT, cup_rows_string = ABSENT;
    int title_logo_corner = ABSENT, title_zumbrel_bg = ABSENT, title_zumbrel_ob = ABSENT;
    int title_nine_tile = ABSENT, title_logo_tilemap = ABSENT, title_bubble_tilemap = ABSENT;
    int title_zumbrel_tilemap = ABSENT, title_eyes_oam = ABSENT, ostrin_intro_gfx_1 = ABSENT;
    int ostrin_intro_gfx_2 = ABSENT, ostrin_intro_clouds = ABSENT, ostrin_intro_tilemap_1 = ABSENT;
    int ostrin_intro_tilemap_2 = ABSENT, ostrin_intro_tilemap_3 = ABSENT;
    int ostrin_intro_speed_bars = ABSENT, ostrin_intro_pal_flash = ABSENT;
    int ostrin_intro_pal_fade = ABSENT, ostrin_intro_spawn_states = ABSENT;
    int ostrin_intro_frames = ABSENT, ostrin_intro_oam = ABSENT, ostrin_intro_sine = ABSENT;
    int ostrin_intro_sine_words = ABSENT, surfing_gfx_1 = ABSENT, surfing_gfx_2 = ABSENT;
    int surfing_gfx_3 = ABSENT, surfing_spawn_states = ABSENT, surfing_callbacks = ABSENT;
    int surfing_frames = ABSENT, surfing_oam = ABSENT, surfing_ly_sine = ABSENT;
    int surfing_metatiles = ABSENT, surfing_wave_patterns = ABSENT, surfing_wave_functions = ABSENT;
    int surfing_wave_starts = ABSENT, surfing_sine_words = ABSENT, surfing_tempos = ABSENT;
    int surfing_beach_intro = ABSENT, surfing_use_control_pad = ABSENT;
    int surfing_to_surf_rad = ABSENT, surfing_title_tilemap = ABSENT, surfing_beach_outro = ABSENT;
    int surfing_hi_score_text = ABSENT, surfing_hp_left_text = ABSENT;
    int surfing_radness_text = ABSENT, surfing_total_text = ABSENT, surfing_static_tiles = ABSENT;
    int surfing_status_bar = ABSENT, pal_packet_surfing_title = ABSENT;
    int blk_packet_surfing_title = ABSENT, blk_packet_surfing = ABSENT, pal_packet_beach = ABSENT;
    int printer_strings = ABSENT, printer_press_b = ABSENT, high_score_gfx = ABSENT;
    int high_score_tilemap_1 = ABSENT, high_score_tilemap_2 = ABSENT;
    int high_score_beach_text = ABSENT, high_score_hi_text = ABSENT;
    int high_score_points_text = ABSENT, portrait_ot_text = ABSENT, portrait_id_text = ABSENT;
    int portrait_stats_text = ABSENT, portrait_blank_text = ABSENT, portrait_hp_gfx = ABSENT;
    int portrait_lv_gfx = ABSENT, diploma_gfx = ABSENT, zumbrel_nurse_movements = ABSENT;
    int zumbrel_emotion_table = ABSENT, zumbrel_mood_table = ABSENT;
    int zumbrel_happiness_table = ABSENT, zumbrel_cries = ABSENT, zumpic_scripts = ABSENT;
    int zumpic_framesets = ABSENT, zumpic_tilemaps = ABSENT, zumpic_thunderbolt = ABSENT;
    int zumpic_gfx_headers = ABSENT;
};

/// Where everything lies in one edition of the first generation. for_id() in layouts.h makes it;
/// afterwards nobody changes it.
struct LayoutProfile : Places {
    std::string id; ///< the edition

    /// A text that a check expects in the dump: what the edition's facts say under this name, or
    /// the fallback.
    std::string text(std::string_view name, std::string_view fallback) const {
        return text_of(texts, name, fallback);
    }
    Record texts;
};

} // namespace tavrel::Gen1Layout
