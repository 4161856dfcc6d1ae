/*
 * Carries the numbers by which one program can read the dumps of several editions: a flat set of
 * places, each a LayoutNumber, and around it the edition's id, its texts and its cartridge words.
 * A profile starts with what is known of the edition, gets the rest from the edition's facts
 * through the pointers of fields_of(), and is then only read. Those pointers lead into the profile
 * itself, so it must stay where it is while they are in use. A place may be an offset, an address,
 * a bank or a count, and its type does not tell which: its group does.
 */
#pragma once

#include <string>
#include <string_view>

#include "game/core/record.h"
#include "game/import/layout/expected_text.h"
#include "game/import/layout/layout_number.h"
#include "game/rom/cartridge_words.h"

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
    LayoutNumber pic_quibb_bank, dex_entries_bank, type_names_bank;
    // Bank numbers, not offsets: bank b begins at b * 0x4000 in the dump, and an address a of a
    // switchable bank lies at b * 0x4000 + a - 0x4000. Bank 14 with address 0x4200 gives 0x38000 +
    // 0x200 = 0x38200. `remove_item_bank` is needed because `remove_item` is kept as an address in
    // its bank.
    LayoutNumber evos_moves_bank, trainer_pics_bank, remove_item_bank;
    LayoutNumber slots_check_bank, tileset_collision_bank;

    // Sounds of dump bank 31 that announce a trainer, and the number of emote sheets
    LayoutNumber meet_evil_trainer_music, meet_female_trainer_music;
    // `emote_sheets` is a count and must not be used as a place. A sheet has SHOCK_EMOTE_SIZE
    // bytes and the further ones follow the first, so sheet 2, counted from 0, begins 128 bytes
    // behind it.
    LayoutNumber meet_male_trainer_music, emote_sheets;

    // Routines of the fixed bank, by address
    LayoutNumber talk_to_trainer, print_text, text_script_end;
    // The fixed bank stays mapped below 0x4000, so scripts in any bank call these routines by the
    // same address, and that address is also the offset in the dump. No bank has to be known to
    // recognise such a call.
    LayoutNumber yes_no_choice, disable_waiting, play_cry;
    LayoutNumber display_velldex, give_mirelk, wait_for_sound, random;
    LayoutNumber wait_for_button, auto_textbox_on, auto_textbox_off;
    LayoutNumber give_item, is_item_in_bag, bankswitch, has_enough_money;
    LayoutNumber display_text_box, has_enough_coins, text_box_border;
    LayoutNumber place_string, handle_menu_input, add_n_times;
    LayoutNumber display_party_menu, get_party_mon_name, vk_pal_white_out_delay;
    LayoutNumber restore_screen_tiles, load_vk_pal, copy_to_string_buffer;
    LayoutNumber display_list_menu, remove_item_from_inventory;
    LayoutNumber call_function_in_table, execute_map_script, delay_frames;
    LayoutNumber delay_3, play_default_music, check_map_trainers;
    LayoutNumber player_coords_in_array, start_trainer_battle, end_trainer_battle;
    LayoutNumber predef, load_item_list, decode_arrow_movement;
    LayoutNumber print_predef_text, display_text_id, count_set_bits;
    LayoutNumber load_gym_names, update_sprites, play_sound;
    LayoutNumber play_sound_wait, start_simulating_joypad, serial_connect;
    LayoutNumber check_boulder_coords, update_gym_gates, sprite_pointer_1;
    LayoutNumber sprite_pointer_2, fill_memory, force_bike_or_surf;
    LayoutNumber delay_frame, save_end_battle_text, engage_map_trainer;
    LayoutNumber init_battle_enemy, set_sprite_position, set_sprite_position_2;
    LayoutNumber set_sprite_image, get_sprite_position, fade_out_white;
    LayoutNumber fade_in_white, fade_out_black, fade_in_black, init;
    LayoutNumber add_party_mon, get_item_name, get_mon_name;
    LayoutNumber get_sprite_position_2, save_screen_1, load_screen_1;
    LayoutNumber save_screen_2, load_screen_2, reload_tileset_patterns;
    LayoutNumber vk_pal_normal, load_current_map_view, reload_map_data;
    LayoutNumber copy_data, play_music, set_sprite_facing;
    LayoutNumber set_sprite_facing_delay, sprite_stay, move_sprite;
    LayoutNumber decode_rle, set_sprite_image_2, enable_zumbrel_drawing;
    LayoutNumber disable_zumbrel_drawing, disable_zumbrel_following;
    LayoutNumber enable_zumbrel_following, check_zumbrel_following;
    LayoutNumber apply_zumbrel_movement, stop_all_music;

    // Tables and texts of the fixed bank
    LayoutNumber female_trainer_list, evil_trainer_list, mart_greeting;
    // `bike_riding_tilesets` is read for BIKE_RIDING_TILESET_COUNT entries, which is 5. The maps
    // in BIKE_ALLOWED_MAPS are a separate permission that does not depend on it.
    LayoutNumber blacked_out_map_text, bike_riding_tilesets, text_predefs;

    // Routines and map scripts of other banks, by offset; `remove_item` by its address in its bank
    LayoutNumber sub_bcd, add_bcd, coin_box, remove_item;
    // A call into another bank gives a bank and an address, so both must be joined into an offset
    // before they are compared with these. Offset 0x1C200 stands for address 0x4200 in bank 7,
    // since 7 * 0x4000 is 0x1C000.
    LayoutNumber name_rater_check_ot, name_rater_screen, display_dex_rating;
    LayoutNumber replace_tile_block, day_care_script, in_game_trade;
    LayoutNumber elevator_floor_menu, hide_object, show_object;
    LayoutNumber pick_up_item, display_town_map, display_diploma;
    LayoutNumber remove_guard_drink, start_slot_machine;
    LayoutNumber display_mon_front_sprite_in_box, hidden_items, hidden_coins;
    LayoutNumber bench_guy_text, gym_statues, gym_trash;
    LayoutNumber get_item_quantity, update_gym_gates_far, emotion_bubble;
    LayoutNumber find_path_to_player, calc_player_relative, hall_of_fame_pc;
    LayoutNumber is_player_on_dungeon_warp, load_spinner_arrow_tiles, ossard_guys;
    LayoutNumber jadreth_elevator_warps, skarrow_elevator_warps;
    LayoutNumber orvex_elevator_warps, convert_npc_directions, heal_party;
    LayoutNumber save_game_data, route23_default_script, ss_caledra_leaves;
    LayoutNumber flag_action, route23_copy_badge_text, hollicks_aide;
    LayoutNumber starter_dex, music_rival_start, music_rival_tempo;
    LayoutNumber music_rival_start_tempo, music_cities1_tempo, surfing_minigame;
    LayoutNumber surfing_choose_wave, surfing_advance_wave, surfing_reset_wave;
    LayoutNumber print_diploma, print_high_score, print_portrait;
    LayoutNumber high_score_page, gym_gates_replace, safari_low_cost;
    LayoutNumber safari_nag, schedule_zumbrel_spawn, is_starter_zumbrel_alive;
    LayoutNumber check_zumbrel_status, play_zumbrel_sound_clip;
    LayoutNumber jadreth_granny_thresholds, bawlinet_tail;
    LayoutNumber try_apply_zumbrel_movement, mt_kelvar_zumbrel_movement;
    LayoutNumber pyrrholm_zumbrel_movement, predef_pointers;

    // Memory, by address; some bytes serve two purposes
    LayoutNumber link_enemy_trainer_name, event_flags, status_flags_4;
    // Never use a number of this group to read the dump. Nothing would stop it: memory address
    // 0xC100 taken as an offset falls 0x100 bytes into dump bank 3 and yields bytes that have
    // nothing to do with the variable.
    LayoutNumber status_flags_1, text_box_id, money_hram, player_money;
    LayoutNumber player_coins, do_not_wait, current_menu_item;
    LayoutNumber filtered_bag_items, filtered_bag_count, name_buffer;
    LayoutNumber name_of_player_mon_to_be_traded, string_buffer, party_menu_type;
    LayoutNumber entry_buffer, fossil_item, fossil_mon, max_menu_item;
    LayoutNumber top_menu_item_y, top_menu_item_x, menu_watched_keys;
    LayoutNumber last_menu_item, menu_item_to_swap, list_menu_id;
    LayoutNumber list_pointer, item_list, print_item_prices, cur_item;
    LayoutNumber bag_items, item_to_remove, toggleable_index;
    LayoutNumber toggleable_list, cur_party_species, cur_map_script;
    LayoutNumber map_scripts, joy_ignore, update_sprites_enabled;
    // The badge constants in field_rules.h are bit numbers, not masks. VOLTRENBADGE is 2, so a
    // test for it needs 1 << 2 = 4.
    LayoutNumber obtained_badges, sprite_state_data, map_script_flags;
    LayoutNumber options, new_tile_block, card_key_door;
    LayoutNumber unlocked_orvex_doors, first_lock_trash_can, which_trade;
    LayoutNumber trainer_name_wram, link_state, cur_map;
    LayoutNumber serial_connection_status, town_visited, movement_flags;
    LayoutNumber status_flags_7, trainer_header_flag_bit;
    LayoutNumber opponent_after_wrong_answer, cur_opponent, cur_enemy_level;
    LayoutNumber is_in_battle, battle_result, saved_coord_index;
    LayoutNumber which_dungeon_warp, dungeon_warp_destination, status_flags_6;
    LayoutNumber text_id_hram, facing_direction, joy_held;
    LayoutNumber auto_text_box_control, tile_map, cur_map_tileset;
    LayoutNumber num_set_bits, player_y, player_x;
    LayoutNumber simulated_joypad_index, simulated_joypad_end, sprite_facing_hram;
    LayoutNumber joy_pressed, new_sound_id, map_music_sound_id;
    LayoutNumber audio_fade_reload, auto_bg_transfer, audio_rom_bank;
    LayoutNumber audio_saved_rom_bank, status_flags_5, last_map;
    LayoutNumber last_blackout_map, misc_flags, status_flags_3;
    LayoutNumber elite_4_flags, walk_bike_surf_state, walk_bike_surf_state_copy;
    LayoutNumber warp_destination_map, destination_warp_id, emotion_bubble_sprite;
    LayoutNumber which_emotion_bubble, npc_relative_perspective;
    LayoutNumber npc_sprite_offset, npc_movement_directions;
    LayoutNumber npc_movement_directions_2, npc_num_scripted_steps;
    LayoutNumber saved_npc_movement_index, npc_movement_table;
    LayoutNumber npc_movement_function, npc_movement_bank, sprite_index_wram;
    LayoutNumber trainer_no, battle_type, list_scroll_offset;
    LayoutNumber sprite_screen_y, sprite_screen_x, sprite_map_y;
    LayoutNumber sprite_map_x, cur_map_text_ptr, rival_starter;
    LayoutNumber player_starter, object_to_hide, object_to_show;
    LayoutNumber letter_printing_delay, player_movement_byte_1;
    LayoutNumber override_joypad_mask, num_safari_balls, safari_game_over;
    LayoutNumber safari_steps, mon_data_location, party_mon_1_catch_rate;
    LayoutNumber beat_gym_flags, gym_leader_no, random_add, random_sub;
    LayoutNumber lucky_slot_index, hollicks_aide_reward, joy_released;
    LayoutNumber rival_starter_ball, channel_sound_ids, player_moving_direction;
    LayoutNumber obtained_hidden_items, obtained_hidden_coins, gym_quiz_flags;
    LayoutNumber zumbrel_map_script_flags, zumbrel_spawn_state_flags;
    LayoutNumber zumbrel_spawn_state, zumbrel_happiness, tobrixs_house_script;

    // Creatures, moves and types
    LayoutNumber species_names, base_stats, quibb_base_stats, dex_order;
    LayoutNumber dex_entries, moves, move_names, type_names;
    // machine_number() counts the TMs first and from 1: item 201 gives 1, item 250 gives 50 and
    // item 196 gives 51. Take 1 away before using that number as an index into a table of
    // machines.
    LayoutNumber type_effects, evolution_text, tmhm_moves, mon_palettes;
    LayoutNumber evos_moves, cries, dex_ratings;

    // Items, prizes and trainers
    LayoutNumber item_names, item_prices, tm_prices, key_item_flags;
    // The lists of usable items end with USABLE_ITEMS_END, 255, and carry no count.
    // USABLE_ITEMS_MAX limits a search for that end to 83 entries, one for each ordinary item, so
    // that a wrong place cannot lead it through the whole dump.
    LayoutNumber usable_items_party, usable_items_close, item_use_text;
    LayoutNumber prize_text, prize_text_2, prize_menus, prize_mon_levels;
    LayoutNumber trainer_names, trainer_pics, trainer_parties;
    LayoutNumber trainer_parties_end, trainer_move_choices, trainer_ai_pointers;
    LayoutNumber trainer_ai_text, lone_moves, team_moves;

    // World
    LayoutNumber map_headers, orvex_map_list, trade_mons;
    LayoutNumber trade_text_pointers, trade_ot_name, toggleable_pointers;
    LayoutNumber toggleable_states, external_map_entries, internal_map_entries;
    LayoutNumber fly_warps, new_game_warp, dungeon_warps;
    // `forced_bike_surf` has eight rows of three bytes, 24 in all. Row 5, counted from 0, begins
    // at 15 with its map, then y at 16 and x at 17.
    LayoutNumber escape_rope_tilesets, rest_houses, forced_bike_surf;
    // Flute cells are two bytes, y before x: four cells make 8 bytes for ROUTE_12, two make 4 for
    // ROUTE_16. The block swaps are pairs too, block and replacement: nine pairs fill 18 bytes,
    // and CUT_BLOCK_SWAP_END follows as the nineteenth.
    LayoutNumber lummoth_flute_coords, cut_tree_blocks, map_header_banks;
    // Sprite records are numbered from 1, so record n lies at (n - 1) * 4: the bird, 9, is at 32.
    // The table is 72 * 4 = 288 bytes long, or 82 * 4 = 328 in the third edition.
    LayoutNumber map_songs, tilesets, water_tilesets, overworld_sprites;
    // The water block has no address of its own, so it is found by way of the grass: 21 bytes on
    // if the grass rate is not 0, otherwise just 1. `wild_chances` holds ten pairs of threshold
    // and doubled slot: a random 120 passes 50 and 101, stops at 140 and reads 4, which is slot 2.
    LayoutNumber boulder_dust_offsets, wild_data, wild_chances, good_rod;
    // `super_rod` has two forms, so the edition must be known before it is read. Rows of 3 bytes
    // lead to a list elsewhere; the third edition's rows of 9 are a map and four pairs. There a
    // random 150 passes 101 and stops at 177, which picks the second pair, at byte 3 of the row.
    LayoutNumber old_rod, super_rod, hidden_event_maps;
    // A test of `hidden_event_pointers` for ABSENT alone is not enough: its 0 would pass as an
    // offset and lead to the start of the dump.
    LayoutNumber hidden_event_pointers, hidden_item_coords, hidden_coin_coords;
    LayoutNumber bookshelf_tiles, map_badge_flags, bench_guy_texts;
    LayoutNumber gym_trash_cans, gym_gate_coords, ossard_guys_coords;
    LayoutNumber route23_badge_texts, safari_steps_labels, rle_brisby_player;
    LayoutNumber rle_brisby_object, rle_museum_player, rle_museum_object;
    LayoutNumber rle_gym_player, rle_gym_object;

    // Battle animations and the flute's tune
    LayoutNumber attack_anims, subanims, frame_blocks, base_coords;
    LayoutNumber special_effects, anim_tilesets, falling_deltas;
    LayoutNumber move_sounds, vell_flute_ch5, vell_flute_ch6;
    LayoutNumber vell_flute_ch7;

    // Graphics, palettes and screens
    LayoutNumber trade_gfx, trade_ball_gfx, super_palettes, credits_mons;
    LayoutNumber credits_order, credits_text_pointers, credits_the_end;
    LayoutNumber copyright_tiles, splash_falling_star, splash_logo_tiles;
    LayoutNumber splash_small_star_oam, splash_small_star_waves, splash_logo_oam;
    LayoutNumber splash_shooting_star_oam, intro_back_mon, intro_front_mon;
    LayoutNumber intro_kessaran_anims, tile_id_lists, title_logo_tiles;
    LayoutNumber title_version_tiles, title_player_tiles, title_mons;
    LayoutNumber title_version_text, pal_packet_title, pal_packet_intro;
    LayoutNumber pal_packet_splash, pal_packet_generic, blk_packet_title;
    LayoutNumber blk_packet_intro, blk_packet_splash, blk_packet_generic;
    // Glyphs of `font` take 8 bytes at one bit a pixel, so code 191 lies at (191 - 128) * 8 = 504.
    // Tiles of `text_box` take 16 at two bits, so the blank one, code 127, lies at (127 - 96) * 16
    // = 496.
    LayoutNumber blk_packet_battle, font, text_box, velldex_tiles;
    LayoutNumber world_map_tiles, town_map_rle, town_map_order;
    LayoutNumber town_map_cursor, town_map_nest, town_map_arrow;
    // `battle_font` covers codes 98 to 127, and the panel edges reuse some of these: 109 to 111
    // for the first sheet, 115 to 120 for the second. Where codes are shared, the sheet laid down
    // last decides what is seen.
    LayoutNumber town_map_bird, intro_ed_tile, battle_font, battle_hud_1;
    LayoutNumber battle_hud_2, pic_player_back, pic_old_man_back;
    LayoutNumber pic_player_front, pic_shrink_1, pic_shrink_2;
    LayoutNumber trainer_card_box, trainer_card_names, badge_numbers;
    // An icon header has 6 bytes, so the table takes 28 * 6 = 168, or 30 * 6 = 180 in the third
    // edition. Species are packed two to a byte: species 1 has the high half and species 2 the low
    // half of the same one.
    LayoutNumber badge_faces, mon_icons, mon_icon_species;
    // The healing machine's sheet is two tiles, 32 bytes, and its seven sprites of four bytes
    // follow at once, so 60 bytes are looked at from `heal_machine_gfx` on. The smoke takes video
    // tile 124 as well, hence the two cannot be loaded together.
    LayoutNumber heal_machine_gfx, smoke_gfx, ball_tiles, stats_p;
    // The small creature is five rows of one bit a pixel, not a full tile. They fill rows 2 to 6
    // of the tile, and the rows around them must be left blank.
    LayoutNumber minimized_mon_sprite, shock_emote_gfx, pic_fossil_domeliskar;
    // The arrows are not in the order of the tiles they replace in each tileset: the facility's
    // tile 32 shows arrow 0, but the gym's tile 60 shows arrow 1. Go by SPINNER_ARROW_TILES.
    LayoutNumber pic_fossil_pterask, pic_ghost, spinner_arrow_tiles;
    LayoutNumber link_cable_help, school_blackboard, blackboard_status_pointers;
    LayoutNumber slots_tiles_1, slots_tiles_2, slots_tilemap;
    LayoutNumber slots_wheels, pal_packet_slots, blk_packet_slots;

    // Texts and menus
    LayoutNumber trade_anim_text, trade_info_text, coin_case_text;
    // Only the place of a text is kept here. The words that a check expects there come by name
    // from text(), so a moved text changes this number and a reworded one does not.
    LayoutNumber party_menu_text, toss_text, day_care_text;
    LayoutNumber npc_trade_cable_text, found_item_text, elevator_text;
    LayoutNumber mart_text, vellcenter_text, cable_club_text, link_text;
    LayoutNumber link_menu_rows, trade_center_text, please_wait_string;
    LayoutNumber cancel_string, stats_trade_string, waiting_string;
    LayoutNumber just_a_moment_text, link_result_strings;
    LayoutNumber link_battle_defeated_text, link_battle_lost_text;
    LayoutNumber link_battle_items_text, rival1_win_text, blacked_out_text;
    LayoutNumber vending_text, pc_text, players_pc_text, tobrixs_pc_text;
    LayoutNumber tobrixs_pc_release_text, hollicks_pc_text, hof_pc_text;
    LayoutNumber hof_dex_text, copyright_text, change_box_text;
    LayoutNumber choose_box_text, town_map_text, intro_text;
    LayoutNumber intro_name_text, default_names_player, default_names_rival;
    LayoutNumber intro_alphabet, vell_flute_text, bicycle_text;
    LayoutNumber start_menu_text, field_move_text, strength_text;
    LayoutNumber cut_text, surf_text, pc_met_tobrix, diploma_strings;
    LayoutNumber tobrixs_mirelk_list, tobrixs_list_text_1, tobrixs_mon_list_text;
    LayoutNumber tobrixs_list_text_2, tobrixs_species_add, link_cable_help_text_1;
    LayoutNumber link_cable_help_text_2, how_to_link_text, link_cable_info_texts;
    LayoutNumber school_blackboard_text_1, school_blackboard_text_2;
    LayoutNumber status_ailment_text_1, status_ailment_text_2, slots_text;
    LayoutNumber safari_battle_text, safari_game_over_text, safari_item_text;
    LayoutNumber safari_battle_menu_text, safari_out_of_balls_text;
    LayoutNumber hollicks_aide_text, bawlinet_text;

    // What only the third edition has
    LayoutNumber cvk_base_palettes, bg_map_attributes_pointers;
    // Other editions have ABSENT in this group. Test for it before any arithmetic: -1 plus an
    // index looks like a proper offset.
    LayoutNumber pal_packet_pointers, special_trainer_moves, stone_refusal_text;
    LayoutNumber vellcenter_zumbrel_text, print_box_text;
    LayoutNumber tobrixs_pc_sleeping_text, tobrixs_pc_unhappy_text;
    LayoutNumber pic_prof_hollick_back, safari_low_cost_text, safari_nag_text;
    LayoutNumber safari_nag_lines, link_version_text, colosseum2_text;
    LayoutNumber cup_rules_strings, cup_view_rules_string, cup_rows_string;
    LayoutNumber title_logo_corner, title_zumbrel_bg, title_zumbrel_ob;
    LayoutNumber title_nine_tile, title_logo_tilemap, title_bubble_tilemap;
    LayoutNumber title_zumbrel_tilemap, title_eyes_oam, ostrin_intro_gfx_1;
    LayoutNumber ostrin_intro_gfx_2, ostrin_intro_clouds, ostrin_intro_tilemap_1;
    LayoutNumber ostrin_intro_tilemap_2, ostrin_intro_tilemap_3;
    LayoutNumber ostrin_intro_speed_bars, ostrin_intro_pal_flash;
    LayoutNumber ostrin_intro_pal_fade, ostrin_intro_spawn_states;
    LayoutNumber ostrin_intro_frames, ostrin_intro_oam, ostrin_intro_sine;
    LayoutNumber ostrin_intro_sine_words, surfing_gfx_1, surfing_gfx_2;
    LayoutNumber surfing_gfx_3, surfing_spawn_states, surfing_callbacks;
    LayoutNumber surfing_frames, surfing_oam, surfing_ly_sine;
    LayoutNumber surfing_metatiles, surfing_wave_patterns, surfing_wave_functions;
    LayoutNumber surfing_wave_starts, surfing_sine_words, surfing_tempos;
    LayoutNumber surfing_beach_intro, surfing_use_control_pad;
    LayoutNumber surfing_to_surf_rad, surfing_title_tilemap, surfing_beach_outro;
    LayoutNumber surfing_hi_score_text, surfing_hp_left_text;
    LayoutNumber surfing_radness_text, surfing_total_text, surfing_static_tiles;
    LayoutNumber surfing_status_bar, pal_packet_surfing_title;
    LayoutNumber blk_packet_surfing_title, blk_packet_surfing, pal_packet_beach;
    LayoutNumber printer_strings, printer_press_b, high_score_gfx;
    LayoutNumber high_score_tilemap_1, high_score_tilemap_2;
    LayoutNumber high_score_beach_text, high_score_hi_text;
    LayoutNumber high_score_points_text, portrait_ot_text, portrait_id_text;
    LayoutNumber portrait_stats_text, portrait_blank_text, portrait_hp_gfx;
    LayoutNumber portrait_lv_gfx, diploma_gfx, zumbrel_nurse_movements;
    LayoutNumber zumbrel_emotion_table, zumbrel_mood_table;
    LayoutNumber zumbrel_happiness_table, zumbrel_cries, zumpic_scripts;
    LayoutNumber zumpic_framesets, zumpic_tilemaps, zumpic_thunderbolt;
    // place_rows() lists the places in the order of this struct, so one that is added, moved or
    // removed here needs the same change there.
    LayoutNumber zumpic_gfx_headers;
};

/// Where everything lies in one edition of the first generation. for_id() in layouts.h makes it;
/// afterwards nobody changes it.
struct LayoutProfile : Places {
    // The same id goes to blank_profile() and expected_texts(), so it must be one that they know.
    std::string id; ///< the edition

    /// What a check expects in the dump: what the edition's facts say under this name, or what
    /// expected_texts() does.
    ExpectedText text(std::string_view name) const;
    // Comes before expected_texts(). A name whose text is empty there has to be supplied by the
    // facts, or a check has nothing to compare with.
    Record texts;

    // Lies outside Places, as `texts` does, so no PlaceRow can point to it.
    CartridgeWords words;
};

/// All that the checks expect of an edition, by the names in its facts. An empty text is one that
/// only the facts know.
const Record& expected_texts(std::string_view id);

} // namespace tavrel::Gen1Layout
