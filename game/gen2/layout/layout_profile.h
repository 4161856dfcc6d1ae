#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/record.h"
#include "game/import/layout/expected_text.h"
#include "game/import/layout/layout_number.h"
#include "game/rom/cartridge_words.h"

namespace tavrel::Gen2Layout {

/// A location that an edition does not have. The text stubs of the special runs and the rooftop
/// marts say so with 0 instead: test those for "greater than 0".
inline constexpr int ABSENT = -1;

/// Where a record of a table lies, counted from 0; ABSENT without the table.
constexpr int record_offset(int table, int index, int size) {
    return table < 0 ? ABSENT : table + index * size;
}

struct AnimationAsset {
    LayoutNumber offset;
    LayoutNumber bytes{0};
};

struct RoamingMon {
    int species = 0, level = 0, map_group = 0, map_number = 0;
};

struct NamedAddress {
    std::string_view name;
    int address = 0;
};

/// Where everything lies in one edition of the second generation.
///
/// for_id() in layouts.h makes it from compiled values and the edition's facts; afterwards nobody
/// changes it, and importers take it by const reference. A plain number is an offset into the dump
/// unless its name ends in `_count`, `_bank` or `_address` or a comment says otherwise. A profile
/// made by hand, as tests do, has nothing until it is filled in.
struct LayoutProfile {
    std::string id; ///< the edition

    // Creatures
    LayoutNumber species_names, base_stats, palettes;
    LayoutNumber evos_attacks; ///< pointers to evolutions and level-up moves
    LayoutNumber egg_move_pointers;
    LayoutNumber egg_move_count{0}, egg_move_species_count{0};
    LayoutNumber pic_pointers, glyvane_pic_pointers;
    LayoutNumber pic_bank_add{0};      ///< see fix_pic_bank()
    std::map<int, int> pic_bank_patch; ///< stored bank -> real bank
    LayoutNumber egg_pic;
    LayoutNumber mon_cries;

    struct PicAnim { ///< all absent in the first two editions
        LayoutNumber scripts, idle_scripts;
        LayoutNumber bitmask_pointers, frame_pointers;
        LayoutNumber script_bank, bitmask_bank, frame_pointer_bank;
        LayoutNumber durnholt_frame_bank, quessaly_frame_bank;
        LayoutNumber glyvane_scripts, glyvane_idle_scripts;
        LayoutNumber glyvane_bitmask_pointers, glyvane_frame_pointers;
        LayoutNumber glyvane_frame_bank;
        LayoutNumber egg_script, egg_idle_script, egg_bitmasks;
        LayoutNumber egg_frames;
    } pic_anim;

    struct Velldex {
        LayoutNumber entry_pointers;
        std::vector<int> entry_banks; ///< one for every 64 species
        LayoutNumber order_alpha, order_new;
        LayoutNumber gfx, drummock, question_mark, footprints;
        LayoutNumber glyvane_font;
        LayoutNumber interface_palette, question_mark_palette, cursor_palette;
    } velldex;

    // Moves, items and types
    LayoutNumber move_names, move_descriptions, move_data;
    LayoutNumber tmhm_moves, tmhm_move_count{0};
    LayoutNumber item_names, item_descriptions, item_attributes;
    LayoutNumber item_status_actions, item_healing_hp;
    LayoutNumber type_names, type_matchups;
    LayoutNumber happiness_changes, happiness_change_count{0};
    struct NamedItems { ///< numbers that the rules ask for
        LayoutNumber exp_share{0}, no_evolution{0};
    } named_items;

    // Trainers
    LayoutNumber trainer_class_names;
    LayoutNumber trainer_classes{0}; ///< how many classes there are
    LayoutNumber trainer_parties;
    LayoutNumber trainer_party_total{0}; ///< parties of all classes together
    LayoutNumber trainer_attributes, trainer_dvs;
    LayoutNumber trainer_dvs_last{0}; ///< DV word of the last class
    LayoutNumber trainer_pic_pointers, trainer_palettes, trainer_encounter_music;

    // Maps, tilesets and sprites
    LayoutNumber map_group_pointers;
    std::vector<int> map_group_counts; ///< maps in each group, group 1 first
    LayoutNumber tilesets;
    std::vector<int> tileset_block_counts; ///< blocks of each tileset, tileset 0 first
    LayoutNumber tileset_palette_bank;
    LayoutNumber world_palette_offset;
    std::vector<LayoutNumber>
        special_map_palettes; ///< one set for each of SPECIAL_PALETTE_TILESETS, or none
    LayoutNumber mansion_palette_yellow, roof_palettes;
    LayoutNumber map_group_roofs, roof_tiles;
    LayoutNumber overworld_sprites, overworld_sprite_count{0}, overworld_sprite_palettes;
    LayoutNumber overworld_icons, held_item_icons, party_menu_ob_palettes;
    LayoutNumber emotes, headbutt_tree_gfx, cut_tree_gfx, cut_grass_gfx;
    LayoutNumber heal_machine_gfx, heal_machine_palette;
    LayoutNumber tovan_fish_gfx, nerra_fish_gfx, thyrwen_gfx;
    LayoutNumber world_animation_done; ///< address of the routine that ends a tileset's program
    std::map<int, std::string_view> world_animation_functions; ///< address of a routine -> its name

    struct WorldAnimationAssets {
        AnimationAsset water, flower, fountain, forest, lava, tower, whirlpool;
    } world_animation_assets; ///< in this order; see animation_assets()

    LayoutNumber spawn_points, flypoints, fruit_trees;
    LayoutNumber world_trades, world_trade_count{0};

    struct WildEncounters {
        LayoutNumber grass_quessaly, grass_quessaly_count{0};
        LayoutNumber water_quessaly, water_quessaly_count{0};
        LayoutNumber grass_durnholt, grass_durnholt_count{0};
        LayoutNumber water_durnholt, water_durnholt_count{0};
        LayoutNumber swarm_grass, swarm_grass_count{0};
        LayoutNumber swarm_water, swarm_water_count{0};
        LayoutNumber fish_groups, fish_group_count{0};
        LayoutNumber roam_maps, roam_map_count{0};
        std::vector<RoamingMon> roaming;
        LayoutNumber tree_maps, tree_map_count{0};
        LayoutNumber rock_maps, rock_map_count{0};
        LayoutNumber treemon_sets, treemon_set_count{0};
        struct AsleepTreemons {
            LayoutNumber morn, day, nite;
        } asleep_treemons;
        LayoutNumber bug_contest_mons, bug_contest_mon_count{0};
        LayoutNumber bug_contestants, bug_contestant_count{0};
    } wild_encounters;

    // Marts and phone
    LayoutNumber mart_table, default_mart, bargain_mart;
    LayoutNumber rooftop_mart_count{0}, rooftop_mart_1{0}, rooftop_mart_2{0}; ///< 0: none
    LayoutNumber phone_contacts, special_phone_calls;
    LayoutNumber phone_non_trainer_names, phone_non_trainer_names_bank;
    LayoutNumber phone_non_trainer_name_count{0};
    LayoutNumber phone_out_of_area_bank, phone_out_of_area_address;
    LayoutNumber phone_just_talk_bank, phone_just_talk_address;
    LayoutNumber phone_call_texts;
    LayoutNumber phone_condition_outside, phone_condition_anywhere; ///< routine addresses
    LayoutNumber mom_phone;

    // Sound. Each first bank and address say where the first record of the table before them lies.
    LayoutNumber music_pointers, music_count{0};
    LayoutNumber music_first_bank, music_first_address;
    LayoutNumber sfx_pointers, sfx_count{0};
    LayoutNumber sfx_first_bank, sfx_first_address;
    LayoutNumber cry_pointers, cry_first_bank, cry_first_address;
    LayoutNumber wave_samples, wave_samples_bank, wave_samples_address;
    LayoutNumber drumkits, drumkits_bank, drumkits_address;

    // Texts
    struct MenuText {
        LayoutNumber descriptions;
        LayoutNumber hollick_no_time, no_mon;
        LayoutNumber toss_ask, toss_ask_quantity, toss_threw;
        LayoutNumber escape_rope, dowsel_nearby, dowsel_nope;
        LayoutNumber sacred_ash, spritzel;
        LayoutNumber cant_get_off_bike, got_on_bike, got_off_bike;
        LayoutNumber coin_case, blue_card, sent_trophy_home;
    } menu_text;

    struct IntroText {
        LayoutNumber hollick_1, hollick_2, hollick_4, hollick_5;
        LayoutNumber hollick_6, hollick_7, gender;
    } intro_text;

    struct BattleText {
        LayoutNumber start, end;
        bool belvan_corrith = false; ///< the first two editions' order of texts
    } battle_text;

    LayoutNumber name_rater_text, move_deleter_text, mart_text;
    LayoutNumber day_care_text, day_care_not_yet_text, day_care_egg_text;
    LayoutNumber day_care_left_with_text, day_care_compatibility_text;
    LayoutNumber slots_bet_text, slots_play_again_text, slots_result_text;
    LayoutNumber card_flip_text;
    LayoutNumber printer_strings;
    LayoutNumber hollick_ratings, vellcenter_pc;
    LayoutNumber decorations, decoration_ids;
    LayoutNumber glyvane_words, glyvane_walls;

    // First text stub of each entry of SPECIAL_TEXT_RUNS; 0: none
    LayoutNumber link_cant_battle_text{0}, link_abnormal_mon_text{0}, link_ask_trade_text{0};
    LayoutNumber trade_sent_text{0}, trade_farewell_text{0}, trade_take_care_text{0};
    LayoutNumber trade_sends_text{0}, trade_will_trade_text{0};
    LayoutNumber mystery_gift_text{0}, bug_contest_text{0};
    LayoutNumber flundrel_measure_text{0}, flundrel_record_text{0}, lucky_number_text{0};
    LayoutNumber elevator_text{0}, photo_studio_text{0}, mom_text{0};
    LayoutNumber vell_seer_text{0}, seer_advice_text{0}, farelle_prize_text{0};
    LayoutNumber npc_trade_cable_text{0}, npc_trade_text{0}, npc_trade_newbie_text{0};
    LayoutNumber battle_tower_excuse_text{0}, battle_tower_ready_text{0}, battle_tower_rule_text{0};

    // Addresses in work memory, as the fill-in markers of texts name them
    LayoutNumber string_buffer_pointers; ///< offset of the table of buffer addresses
    std::vector<NamedAddress> special_text_ram;
    LayoutNumber other_player_link_mode;

    // Fonts and the battle's interface
    LayoutNumber font, frames, battle_font;
    struct UpArrow {
        LayoutNumber offset;
        LayoutNumber bits{0}; ///< per pixel
    } up_arrow;
    LayoutNumber phone_icon, map_entry_sign;
    LayoutNumber enemy_hud, player_hud, exp_bar, ball_icons;
    LayoutNumber minimize_pic, egg_hatch;
    LayoutNumber bar_palettes, stats_screen_palettes, battle_object_palettes;
    LayoutNumber predef_pals;
    struct BattleTransition {
        LayoutNumber tiles, palette, dark_palette;
    } battle_transition;
    struct PlayerBackpic {
        LayoutNumber tovan, nerra, dude;
    } player_backpic;
    LayoutNumber name_input_chars;
    struct TextBgPalette {
        LayoutNumber offset;
    } text_bg_palette;
    struct BattleAnims {
        LayoutNumber scripts, objects, sine, framesets;
        LayoutNumber oam_sets, object_gfx;
    } battle_anims;

    // Screens and facilities
    struct TrainerCard {
        LayoutNumber pic_male, pic_female;
        bool pic_columns = false; ///< the player's pictures are stored column by column
        LayoutNumber frame, status, leaders, badges;
        LayoutNumber right_corner, badge_palette;
    } trainer_card;

    struct TownMap {
        LayoutNumber gfx, vellgear_gfx, sprites;
        LayoutNumber cards, card_texts, fast_ship;
        LayoutNumber quessaly, durnholt; ///< the two regions' tilemaps
        LayoutNumber palette_map, palette, palette_female;
        LayoutNumber landmarks, landmark_count{0};
    } town_map;

    struct Credits {
        LayoutNumber palettes, gfx, the_end, script;
        LayoutNumber strings, strings_bank, string_count{0};
        LayoutNumber staff{0}, copyright{0}; ///< numbers of strings
        LayoutNumber scene_palettes{0};      ///< palettes of each scene
        std::vector<int> frames;             ///< block of tiles for each of the scenes' pictures
    } credits;

    struct Copyright {
        LayoutNumber gfx, tiles{0}, string, palette; ///< `tiles` is a count
    } copyright;

    struct KestrunePresents {
        LayoutNumber gfx, stars;
        LayoutNumber morvip, morvip_palette, morvip_fade;
        LayoutNumber object_palette;
    } kestrune_presents;

    struct Title {
        // The first two editions
        LayoutNumber logo_bottom, logo_top, tilemap;
        LayoutNumber trail, trail_tiles{0}, bird, bird_tiles{0}; ///< `_tiles`: counts
        LayoutNumber bg_palette, ob_palette;
        // The third
        LayoutNumber haldrith, logo, quenloe, palettes;
    } title;

    struct IntroMovie { ///< the third edition's
        LayoutNumber section, fade, glyvane_pals;
    } intro_movie;

    struct BcIntro { ///< the first two editions'
        LayoutNumber section, flundrel_palettes, clamrit_gondrave_palettes;
        LayoutNumber predef_pals;
    } bc_intro;

    struct GlyvanePuzzle {
        LayoutNumber tile_borders, section;
    } glyvane_puzzle;

    LayoutNumber diploma, link_border, link_trade_tilemaps, trade_anim;
    LayoutNumber glyvane_printer_glyphs;

    struct MysteryGift {
        LayoutNumber gfx, tiles{0}, background, gfx2, prompt;
        LayoutNumber palette, palettes{0}; ///< where they start, and how many there are
        LayoutNumber items, decos;
    } mystery_gift;

    struct MagnetTrain {
        LayoutNumber bg, fg;
    } magnet_train;
    struct Slots {
        LayoutNumber section, palettes;
    } slots;
    struct CardFlip {
        LayoutNumber section, palettes;
    } card_flip;
    struct IntroPlayer {
        LayoutNumber pic_male, pic_female;
    } intro_player;
    struct GenderScreen {
        LayoutNumber tile, palette;
    } gender_screen;
    struct ShrinkPics {
        LayoutNumber first, second;
    } shrink_pics;
    struct Pack {
        LayoutNumber menu_gfx, female_gfx, pocket_names;
        LayoutNumber palettes, female_palettes;
    } pack;
    struct Pc {
        LayoutNumber select_gfx, mail_gfx, orange_palette;
    } pc;
    struct Mail {
        LayoutNumber items, input_chars, gfx, palettes, icon;
    } mail;

    struct BattleTower { ///< all absent in the first two editions
        LayoutNumber trainers, mons, class_genders, class_sprites;
        LayoutNumber trainer_text, level_strings, challenge_menu;
        struct Text {
            LayoutNumber what_level, party_mon_tops_this_level, uber_restriction;
            LayoutNumber cancel_challenge;
        } text;
    } battle_tower;

    LayoutNumber odd_eggs;

    /// What a check expects in the dump: what the edition's facts say under this name, or what
    /// expected_texts() does.
    ExpectedText text(std::string_view name) const;
    Record texts;

    CartridgeWords words;
};

/// All that the checks expect of an edition, by the names in its facts. An empty text is one that
/// only the facts know.
const Record& expected_texts(std::string_view id);

} // namespace tavrel::Gen2Layout
