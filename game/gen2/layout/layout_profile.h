#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/record.h"

namespace tavrel::Gen2Layout {

/// A location that an edition does not have. The text stubs of the special runs and the rooftop
/// marts say so with 0 instead: test those for "greater than 0".
inline constexpr int ABSENT = -1;

/// Where a record of a table lies, counted from 0; ABSENT without the table.
constexpr int record_offset(int table, int index, int size) {
    return table < 0 ? ABSENT : table + index * size;
}

struct AnimationAsset {
    int offset = ABSENT;
    int bytes = 0;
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
    int species_names = ABSENT, base_stats = ABSENT, palettes = ABSENT;
    int evos_attacks = ABSENT; ///< pointers to evolutions and level-up moves
    int egg_move_pointers = ABSENT;
    int egg_move_count = 0, egg_move_species_count = 0;
    int pic_pointers = ABSENT, glyvane_pic_pointers = ABSENT;
    int pic_bank_add = 0;              ///< see fix_pic_bank()
    std::map<int, int> pic_bank_patch; ///< stored bank -> real bank
    int egg_pic = ABSENT;
    int mon_cries = ABSENT;

    struct PicAnim { ///< all absent in the first two editions
        int scripts = ABSENT, idle_scripts = ABSENT;
        int bitmask_pointers = ABSENT, frame_pointers = ABSENT;
        int script_bank = ABSENT, bitmask_bank = ABSENT, frame_pointer_bank = ABSENT;
        int durnholt_frame_bank = ABSENT, quessaly_frame_bank = ABSENT;
        int glyvane_scripts = ABSENT, glyvane_idle_scripts = ABSENT;
        int glyvane_bitmask_pointers = ABSENT, glyvane_frame_pointers = ABSENT;
        int glyvane_frame_bank = ABSENT;
        int egg_script = ABSENT, egg_idle_script = ABSENT, egg_bitmasks = ABSENT;
        int egg_frames = ABSENT;
    } pic_anim;

    struct Velldex {
        int entry_pointers = ABSENT;
        std::vector<int> entry_banks; ///< one for every 64 species
        int order_alpha = ABSENT, order_new = ABSENT;
        int gfx = ABSENT, drummock = ABSENT, question_mark = ABSENT, footprints = ABSENT;
        int glyvane_font = ABSENT;
        int interface_palette = ABSENT, question_mark_palette = ABSENT, cursor_palette = ABSENT;
    } velldex;

    // Moves, items and types
    int move_names = ABSENT, move_descriptions = ABSENT, move_data = ABSENT;
    int tmhm_moves = ABSENT, tmhm_move_count = 0;
    int item_names = ABSENT, item_descriptions = ABSENT, item_attributes = ABSENT;
    int item_status_actions = ABSENT, item_healing_hp = ABSENT;
    int type_names = ABSENT, type_matchups = ABSENT;
    int happiness_changes = ABSENT, happiness_change_count = 0;
    struct NamedItems { ///< numbers that the rules ask for
        int exp_share = 0, no_evolution = 0;
    } named_items;

    // Trainers
    int trainer_class_names = ABSENT;
    int trainer_classes = 0;        ///< how many classes there are
    std::string trainer_last_class; ///< its name
    int trainer_parties = ABSENT;
    int trainer_party_total = 0;            ///< parties of all classes together
    std::string trainer_party_last_trainer; ///< name of the last class's first trainer
    int trainer_attributes = ABSENT, trainer_dvs = ABSENT;
    int trainer_dvs_last = 0; ///< DV word of the last class
    int trainer_pic_pointers = ABSENT, trainer_palettes = ABSENT, trainer_encounter_music = ABSENT;

    // Maps, tilesets and sprites
    int map_group_pointers = ABSENT;
    std::vector<int> map_group_counts; ///< maps in each group, group 1 first
    int tilesets = ABSENT;
    std::vector<int> tileset_block_counts; ///< blocks of each tileset, tileset 0 first
    int tileset_palette_bank = ABSENT;
    int world_palette_offset = ABSENT;
    std::vector<int>
        special_map_palettes; ///< one set for each of SPECIAL_PALETTE_TILESETS, or none
    int mansion_palette_yellow = ABSENT, roof_palettes = ABSENT;
    int map_group_roofs = ABSENT, roof_tiles = ABSENT;
    int overworld_sprites = ABSENT, overworld_sprite_count = 0, overworld_sprite_palettes = ABSENT;
    int overworld_icons = ABSENT, held_item_icons = ABSENT, party_menu_ob_palettes = ABSENT;
    int emotes = ABSENT, headbutt_tree_gfx = ABSENT, cut_tree_gfx = ABSENT, cut_grass_gfx = ABSENT;
    int heal_machine_gfx = ABSENT, heal_machine_palette = ABSENT;
    int tovan_fish_gfx = ABSENT, nerra_fish_gfx = ABSENT, thyrwen_gfx = ABSENT;
    int world_animation_done = ABSENT; ///< address of the routine that ends a tileset's program
    std::map<int, std::string_view> world_animation_functions; ///< address of a routine -> its name

    struct WorldAnimationAssets {
        AnimationAsset water, flower, fountain, forest, lava, tower, whirlpool;
    } world_animation_assets; ///< in this order; see animation_assets()

    int spawn_points = ABSENT, flypoints = ABSENT, fruit_trees = ABSENT;
    int world_trades = ABSENT, world_trade_count = 0;

    struct WildEncounters {
        int grass_quessaly = ABSENT, grass_quessaly_count = 0;
        int water_quessaly = ABSENT, water_quessaly_count = 0;
        int grass_durnholt = ABSENT, grass_durnholt_count = 0;
        int water_durnholt = ABSENT, water_durnholt_count = 0;
        int swarm_grass = ABSENT, swarm_grass_count = 0;
        int swarm_water = ABSENT, swarm_water_count = 0;
        int fish_groups = ABSENT, fish_group_count = 0;
        int roam_maps = ABSENT, roam_map_count = 0;
        std::vector<RoamingMon> roaming;
        int tree_maps = ABSENT, tree_map_count = 0;
        int rock_maps = ABSENT, rock_map_count = 0;
        int treemon_sets = ABSENT, treemon_set_count = 0;
        struct AsleepTreemons {
            int morn = ABSENT, day = ABSENT, nite = ABSENT;
        } asleep_treemons;
        int bug_contest_mons = ABSENT, bug_contest_mon_count = 0;
        int bug_contestants = ABSENT, bug_contestant_count = 0;
    } wild_encounters;

    // Marts and phone
    int mart_table = ABSENT, default_mart = ABSENT, bargain_mart = ABSENT;
    int rooftop_mart_count = 0, rooftop_mart_1 = 0, rooftop_mart_2 = 0; ///< 0: none
    int phone_contacts = ABSENT, special_phone_calls = ABSENT;
    int phone_non_trainer_names = ABSENT, phone_non_trainer_names_bank = ABSENT;
    int phone_non_trainer_name_count = 0;
    int phone_out_of_area_bank = ABSENT, phone_out_of_area_address = ABSENT;
    int phone_just_talk_bank = ABSENT, phone_just_talk_address = ABSENT;
    int phone_call_texts = ABSENT;
    int phone_condition_outside = ABSENT, phone_condition_anywhere = ABSENT; ///< routine addresses
    int mom_phone = ABSENT;

    // Sound. Each first bank and address say where the first record of the table before them lies.
    int music_pointers = ABSENT, music_count = 0;
    int music_first_bank = ABSENT, music_first_address = ABSENT;
    int sfx_pointers = ABSENT, sfx_count = 0;
    int sfx_first_bank = ABSENT, sfx_first_address = ABSENT;
    int cry_pointers = ABSENT, cry_first_bank = ABSENT, cry_first_address = ABSENT;
    int wave_samples = ABSENT, wave_samples_bank = ABSENT, wave_samples_address = ABSENT;
    int drumkits = ABSENT, drumkits_bank = ABSENT, drumkits_address = ABSENT;

    // Texts
    struct MenuText {
        int descriptions = ABSENT;
        int hollick_no_time = ABSENT, no_mon = ABSENT;
        int toss_ask = ABSENT, toss_ask_quantity = ABSENT, toss_threw = ABSENT;
        int escape_rope = ABSENT, dowsel_nearby = ABSENT, dowsel_nope = ABSENT;
        int sacred_ash = ABSENT, spritzel = ABSENT;
        int cant_get_off_bike = ABSENT, got_on_bike = ABSENT, got_off_bike = ABSENT;
        int coin_case = ABSENT, blue_card = ABSENT, sent_trophy_home = ABSENT;
    } menu_text;

    struct IntroText {
        int hollick_1 = ABSENT, hollick_2 = ABSENT, hollick_4 = ABSENT, hollick_5 = ABSENT;
        int hollick_6 = ABSENT, hollick_7 = ABSENT, gender = ABSENT;
    } intro_text;

    struct BattleText {
        int start = ABSENT, end = ABSENT;
        bool belvan_corrith = false; ///< the first two editions' order of texts
    } battle_text;

    int name_rater_text = ABSENT, move_deleter_text = ABSENT, mart_text = ABSENT;
    int day_care_text = ABSENT, day_care_not_yet_text = ABSENT, day_care_egg_text = ABSENT;
    int day_care_left_with_text = ABSENT, day_care_compatibility_text = ABSENT;
    int slots_bet_text = ABSENT, slots_play_again_text = ABSENT, slots_result_text = ABSENT;
    int card_flip_text = ABSENT;
    int printer_strings = ABSENT;
    int hollick_ratings = ABSENT, vellcenter_pc = ABSENT;
    int decorations = ABSENT, decoration_ids = ABSENT;
    int glyvane_words = ABSENT, glyvane_walls = ABSENT;

    // First text stub of each entry of SPECIAL_TEXT_RUNS; 0: none
    int link_cant_battle_text = 0, link_abnormal_mon_text = 0, link_ask_trade_text = 0;
    int trade_sent_text = 0, trade_farewell_text = 0, trade_take_care_text = 0;
    int trade_sends_text = 0, trade_will_trade_text = 0;
    int mystery_gift_text = 0, bug_contest_text = 0;
    int flundrel_measure_text = 0, flundrel_record_text = 0, lucky_number_text = 0;
    int elevator_text = 0, photo_studio_text = 0, mom_text = 0;
    int vell_seer_text = 0, seer_advice_text = 0, farelle_prize_text = 0;
    int npc_trade_cable_text = 0, npc_trade_text = 0, npc_trade_newbie_text = 0;
    int battle_tower_excuse_text = 0, battle_tower_ready_text = 0, battle_tower_rule_text = 0;

    // Addresses in work memory, as the fill-in markers of texts name them
    int string_buffer_pointers = ABSENT; ///< offset of the table of buffer addresses
    std::vector<NamedAddress> special_text_ram;
    int other_player_link_mode = ABSENT;

    // Fonts and the battle's interface
    int font = ABSENT, frames = ABSENT, battle_font = ABSENT;
    struct UpArrow {
        int offset = ABSENT;
        int bits = 0; ///< per pixel
    } up_arrow;
    int phone_icon = ABSENT, map_entry_sign = ABSENT;
    int enemy_hud = ABSENT, player_hud = ABSENT, exp_bar = ABSENT, ball_icons = ABSENT;
    int minimize_pic = ABSENT, egg_hatch = ABSENT;
    int bar_palettes = ABSENT, stats_screen_palettes = ABSENT, battle_object_palettes = ABSENT;
    int predef_pals = ABSENT;
    struct BattleTransition {
        int tiles = ABSENT, palette = ABSENT, dark_palette = ABSENT;
    } battle_transition;
    struct PlayerBackpic {
        int tovan = ABSENT, nerra = ABSENT, dude = ABSENT;
    } player_backpic;
    int name_input_chars = ABSENT;
    struct TextBgPalette {
        int offset = ABSENT;
    } text_bg_palette;
    struct BattleAnims {
        int scripts = ABSENT, objects = ABSENT, sine = ABSENT, framesets = ABSENT;
        int oam_sets = ABSENT, object_gfx = ABSENT;
    } battle_anims;

    // Screens and facilities
    struct TrainerCard {
        int pic_male = ABSENT, pic_female = ABSENT;
        bool pic_columns = false; ///< the player's pictures are stored column by column
        int frame = ABSENT, status = ABSENT, leaders = ABSENT, badges = ABSENT;
        int right_corner = ABSENT, badge_palette = ABSENT;
    } trainer_card;

    struct TownMap {
        int gfx = ABSENT, vellgear_gfx = ABSENT, sprites = ABSENT;
        int cards = ABSENT, card_texts = ABSENT, fast_ship = ABSENT;
        int quessaly = ABSENT, durnholt = ABSENT; ///< the two regions' tilemaps
        int palette_map = ABSENT, palette = ABSENT, palette_female = ABSENT;
        int landmarks = ABSENT, landmark_count = 0;
    } town_map;

    struct Credits {
        int palettes = ABSENT, gfx = ABSENT, the_end = ABSENT, script = ABSENT;
        int strings = ABSENT, strings_bank = ABSENT, string_count = 0;
        int staff = 0, copyright = 0; ///< numbers of strings
        int scene_palettes = 0;       ///< palettes of each scene
        std::vector<int> frames;      ///< block of tiles for each of the scenes' pictures
    } credits;

    struct Copyright {
        int gfx = ABSENT, tiles = 0, string = ABSENT, palette = ABSENT; ///< `tiles` is a count
    } copyright;

    struct KestrunePresents {
        int gfx = ABSENT, stars = ABSENT;
        int morvip = ABSENT, morvip_palette = ABSENT, morvip_fade = ABSENT;
        int object_palette = ABSENT;
    } kestrune_presents;

    struct Title {
        // The first two editions
        int logo_bottom = ABSENT, logo_top = ABSENT, tilemap = ABSENT;
        int trail = ABSENT, trail_tiles = 0, bird = ABSENT, bird_tiles = 0; ///< `_tiles`: counts
        int bg_palette = ABSENT, ob_palette = ABSENT;
        // The third
        int haldrith = ABSENT, logo = ABSENT, quenloe = ABSENT, palettes = ABSENT;
    } title;

    struct IntroMovie { ///< the third edition's
        int section = ABSENT, fade = ABSENT, glyvane_pals = ABSENT;
    } intro_movie;

    struct BcIntro { ///< the first two editions'
        int section = ABSENT, flundrel_palettes = ABSENT, clamrit_gondrave_palettes = ABSENT;
        int predef_pals = ABSENT;
    } bc_intro;

    struct GlyvanePuzzle {
        int tile_borders = ABSENT, section = ABSENT;
    } glyvane_puzzle;

    int diploma = ABSENT, link_border = ABSENT, link_trade_tilemaps = ABSENT, trade_anim = ABSENT;
    int glyvane_printer_glyphs = ABSENT;

    struct MysteryGift {
        int gfx = ABSENT, tiles = 0, background = ABSENT, gfx2 = ABSENT, prompt = ABSENT;
        int palette = ABSENT, palettes = 0; ///< where they start, and how many there are
        int items = ABSENT, decos = ABSENT;
    } mystery_gift;

    struct MagnetTrain {
        int bg = ABSENT, fg = ABSENT;
    } magnet_train;
    struct Slots {
        int section = ABSENT, palettes = ABSENT;
    } slots;
    struct CardFlip {
        int section = ABSENT, palettes = ABSENT;
    } card_flip;
    struct IntroPlayer {
        int pic_male = ABSENT, pic_female = ABSENT;
    } intro_player;
    struct GenderScreen {
        int tile = ABSENT, palette = ABSENT;
    } gender_screen;
    struct ShrinkPics {
        int first = ABSENT, second = ABSENT;
    } shrink_pics;
    struct Pack {
        int menu_gfx = ABSENT, female_gfx = ABSENT, pocket_names = ABSENT;
        int palettes = ABSENT, female_palettes = ABSENT;
    } pack;
    struct Pc {
        int select_gfx = ABSENT, mail_gfx = ABSENT, orange_palette = ABSENT;
    } pc;
    struct Mail {
        int items = ABSENT, input_chars = ABSENT, gfx = ABSENT, palettes = ABSENT, icon = ABSENT;
    } mail;

    struct BattleTower { ///< all absent in the first two editions
        int trainers = ABSENT, mons = ABSENT, class_genders = ABSENT, class_sprites = ABSENT;
        int trainer_text = ABSENT, level_strings = ABSENT, challenge_menu = ABSENT;
        struct Text {
            int what_level = ABSENT, party_mon_tops_this_level = ABSENT, uber_restriction = ABSENT;
            int cancel_challenge = ABSENT;
        } text;
    } battle_tower;

    int odd_eggs = ABSENT;

    /// A text that a check expects in the dump: what the edition's facts say under this name, or
    /// the fallback.
    std::string text(std::string_view name, std::string_view fallback) const {
        return text_of(texts, name, fallback);
    }
    Record texts;
};

} // namespace tavrel::Gen2Layout
