/*
 * Builds and inspects the profile of where one edition keeps its data, working from a single table
 * that pairs each number's dotted path with its address in a LayoutProfile and its known value per
 * edition. fields_of picks the column for the profile's id and yields fields that point into that
 * very profile. blank_profile fills the lists and writes the known values through those pointers,
 * while missing_fields and layout_facts run the same fields over a copy. The id and the size of
 * special_map_palettes must be settled before fields_of runs, since both shape its result. The
 * lists and flags that fill_lists sets stay outside the fields.
 */
#include "game/gen2/layout/layout_fields.h"

#include "game/gen2/layout/creatures/creatures.h"
#include "game/gen2/layout/screens/town_map.h"
#include "game/gen2/layout/world/maps.h"
#include "game/rom/rom_file.h"
#include "game/rom/rom_registry.h"

namespace tavrel::Gen2Layout {
namespace {

// One line of the table. Initialisers are matched by position, so a row reads path, place, first
// edition, third edition and last, if needed, the second. The second comes at the end because few
// rows need it: left out, it stays empty and fields_of falls back to the first edition's value. A
// row that gives only the path and place gets FACTS for both columns. The place points into the
// profile handed to rows_of, so a Row must not outlive that profile.
struct Row {
    const char* path;
    LayoutNumber* place;
    KnownPlace first = FACTS, third = FACTS;
    std::optional<KnownPlace> second = {}; ///< where it differs from the first edition
};

// The rows use these both joined, through RomFile::linear, and apart, as a bank and an address, so
// changing one constant keeps the two forms of the same place in step. The drumkits start 0x4E52 -
// 0x4DB2 = 0xA0, or 160, addresses after the wave samples in the same bank. Both columns use the
// same values. SOUND_BANK also gives music_first_bank, so a change here moves the music as well.
constexpr int WAVE_SAMPLES_ADDRESS = 0x4DB2, DRUMKITS_ADDRESS = 0x4E52, SOUND_BANK = 0x3A;

// Supplies the first two members of a Row at once: the text of the member's path and its address.
// AT(pic_anim.scripts) becomes "pic_anim.scripts", &p.pic_anim.scripts, so name and place cannot
// drift apart, but renaming a member also renames its field for whoever looks it up by path. It
// works only where the profile is called p, as in rows_of.
#define AT(member) #member, &p.member

// clang-format off
std::vector<Row> rows_of(LayoutProfile& p) {
    // A row with no values is FACTS in every edition. A single number is the same as writing that
    // known value into the profile, so a bare count such as music_count, 93 or 103, is ready as
    // soon as blank_profile returns. Where an edition lacks something that has a place and a
    // count, both cells must say so: swarm_water is ABSENT in the third column and
    // swarm_water_count beside it is 0. The third value in a row belongs to the second edition,
    // not the third, so keep the order of the heading when adding rows.
    return {
        // what                                 first edition     third             second, if other
        {AT(species_names)},
        {AT(base_stats)},
        {AT(palettes)},
        {AT(evos_attacks)},
        {AT(egg_move_pointers)},
        {AT(egg_move_count),                    478,              480},
        {AT(egg_move_species_count),            106,              105},
        {AT(pic_pointers)},
        {AT(glyvane_pic_pointers)},
        {AT(pic_bank_add),                      0,                54},
        {AT(egg_pic),                           FACTS,            ABSENT},
        {AT(mon_cries)},
        {AT(pic_anim.scripts),                  ABSENT,           FACTS},
        {AT(pic_anim.idle_scripts),             ABSENT,           FACTS},
        {AT(pic_anim.bitmask_pointers),         ABSENT,           FACTS},
        {AT(pic_anim.frame_pointers),           ABSENT,           FACTS},
        {AT(pic_anim.script_bank),              ABSENT,           52},
        {AT(pic_anim.bitmask_bank),             ABSENT,           52},
        {AT(pic_anim.frame_pointer_bank),       ABSENT,           53},
        {AT(pic_anim.durnholt_frame_bank),      ABSENT,           53},
        {AT(pic_anim.quessaly_frame_bank),      ABSENT,           54},
        {AT(pic_anim.glyvane_scripts),          ABSENT,           FACTS},
        {AT(pic_anim.glyvane_idle_scripts),     ABSENT,           FACTS},
        {AT(pic_anim.glyvane_bitmask_pointers), ABSENT,           FACTS},
        {AT(pic_anim.glyvane_frame_pointers),   ABSENT,           FACTS},
        {AT(pic_anim.glyvane_frame_bank),       ABSENT,           54},
        {AT(pic_anim.egg_script),               ABSENT,           FACTS},
        {AT(pic_anim.egg_idle_script),          ABSENT,           FACTS},
        {AT(pic_anim.egg_bitmasks),             ABSENT,           FACTS},
        {AT(pic_anim.egg_frames),               ABSENT,           FACTS},
        {AT(velldex.entry_pointers)},
        {AT(velldex.order_alpha)},
        {AT(velldex.order_new)},
        {AT(velldex.gfx)},
        {AT(velldex.drummock)},
        {AT(velldex.question_mark)},
        {AT(velldex.footprints)},
        {AT(velldex.glyvane_font)},
        {AT(velldex.interface_palette)},
        {AT(velldex.question_mark_palette)},
        {AT(velldex.cursor_palette)},

        {AT(move_names)},
        {AT(move_descriptions)},
        {AT(move_data)},
        {AT(tmhm_moves)},
        {AT(tmhm_move_count),                   57,               60},
        {AT(item_names)},
        {AT(item_descriptions)},
        {AT(item_attributes),                   usually(26784),   FACTS,            usually(26726)},
        {AT(item_status_actions),               usually(61639),   FACTS,            usually(61637)},
        {AT(item_healing_hp),                   usually(62469),   FACTS,            usually(62467)},
        {AT(named_items.exp_share),             usually(57),      usually(57)},
        {AT(named_items.no_evolution),          usually(112),     usually(112)},
        {AT(type_names)},
        {AT(type_matchups)},
        {AT(happiness_changes),                 usually(29440),   FACTS,            usually(29382)},
        {AT(happiness_change_count),            HAPPINESS_CHANGE_COUNT_BELVAN_CORRITH,
                                                                  HAPPINESS_CHANGE_COUNT},

        {AT(trainer_class_names)},
        {AT(trainer_classes),                   66,               67},
        {AT(trainer_parties)},
        {AT(trainer_party_total),               495,              541},
        {AT(trainer_attributes)},
        {AT(trainer_dvs)},
        {AT(trainer_dvs_last),                  0x7EA8,           0x9888},
        {AT(trainer_pic_pointers)},
        {AT(trainer_palettes)},
        {AT(trainer_encounter_music)},

        {AT(map_group_pointers)},
        {AT(tilesets)},
        {AT(tileset_palette_bank),              2,                19},
        {AT(world_palette_offset)},
        {AT(mansion_palette_yellow),            ABSENT,           FACTS},
        {AT(roof_palettes)},
        {AT(map_group_roofs)},
        {AT(roof_tiles)},
        {AT(overworld_sprites)},
        {AT(overworld_sprite_count),            95,               102},
        {AT(overworld_sprite_palettes)},
        {AT(overworld_icons),                   usually(584382),  FACTS,            usually(584356)},
        {AT(held_item_icons),                   usually(583899),  FACTS,            usually(583873)},
        {AT(party_menu_ob_palettes)},
        {AT(emotes)},
        {AT(headbutt_tree_gfx)},
        {AT(cut_tree_gfx)},
        {AT(cut_grass_gfx)},
        {AT(heal_machine_gfx)},
        {AT(heal_machine_palette)},
        {AT(tovan_fish_gfx)},
        {AT(nerra_fish_gfx),                    ABSENT,           FACTS},
        {AT(thyrwen_gfx),                       ABSENT,           FACTS},
        {AT(world_animation_done),              0x42A2,           0x42FB},
        {AT(world_animation_assets.water.offset)},
        {AT(world_animation_assets.water.bytes),      64,         64},
        {AT(world_animation_assets.flower.offset)},
        {AT(world_animation_assets.flower.bytes),     64,         64},
        {AT(world_animation_assets.fountain.offset),  ABSENT,     FACTS},
        {AT(world_animation_assets.fountain.bytes),   0,          80},
        {AT(world_animation_assets.forest.offset),    ABSENT,     FACTS},
        {AT(world_animation_assets.forest.bytes),     0,          64},
        {AT(world_animation_assets.lava.offset)},
        {AT(world_animation_assets.lava.bytes),       64,         64},
        {AT(world_animation_assets.tower.offset)},
        {AT(world_animation_assets.tower.bytes),      800,        800},
        {AT(world_animation_assets.whirlpool.offset)},
        {AT(world_animation_assets.whirlpool.bytes),  256,        256},
        {AT(spawn_points)},
        {AT(flypoints)},
        {AT(fruit_trees)},
        {AT(world_trades)},
        {AT(world_trade_count),                 6,                7},
        {AT(wild_encounters.grass_quessaly)},
        {AT(wild_encounters.grass_quessaly_count),    61,         61},
        {AT(wild_encounters.water_quessaly)},
        {AT(wild_encounters.water_quessaly_count),    38,         38},
        {AT(wild_encounters.grass_durnholt)},
        {AT(wild_encounters.grass_durnholt_count),    30,         30},
        {AT(wild_encounters.water_durnholt)},
        {AT(wild_encounters.water_durnholt_count),    24,         24},
        {AT(wild_encounters.swarm_grass)},
        {AT(wild_encounters.swarm_grass_count),       4,          2},
        {AT(wild_encounters.swarm_water),             FACTS,      ABSENT},
        {AT(wild_encounters.swarm_water_count),       1,          0},
        {AT(wild_encounters.fish_groups)},
        {AT(wild_encounters.fish_group_count),        13,         13},
        {AT(wild_encounters.roam_maps)},
        {AT(wild_encounters.roam_map_count),          16,         16},
        {AT(wild_encounters.tree_maps)},
        {AT(wild_encounters.tree_map_count),          34,         34},
        {AT(wild_encounters.rock_maps)},
        {AT(wild_encounters.rock_map_count),          4,          4},
        {AT(wild_encounters.treemon_sets)},
        {AT(wild_encounters.treemon_set_count),       6,          9},
        {AT(wild_encounters.asleep_treemons.morn),    ABSENT,     FACTS},
        {AT(wild_encounters.asleep_treemons.day),     ABSENT,     FACTS},
        {AT(wild_encounters.asleep_treemons.nite),    ABSENT,     FACTS},
        {AT(wild_encounters.bug_contest_mons)},
        {AT(wild_encounters.bug_contest_mon_count),   11,         11},
        {AT(wild_encounters.bug_contestants)},
        {AT(wild_encounters.bug_contestant_count),    10,         10},

        {AT(mart_table)},
        {AT(default_mart)},
        {AT(bargain_mart)},
        {AT(rooftop_mart_count),                0,                2},
        {AT(rooftop_mart_1),                    0,                FACTS},
        {AT(rooftop_mart_2),                    0,                FACTS},
        {AT(phone_contacts)},
        {AT(special_phone_calls)},
        {AT(phone_non_trainer_names)},
        {AT(phone_non_trainer_names_bank),      0x24,             0x24},
        {AT(phone_non_trainer_name_count),      5,                6},
        {AT(phone_out_of_area_bank),            0x24,             0x24},
        {AT(phone_out_of_area_address),         0x4626,           0x4657},
        {AT(phone_just_talk_bank),              0x24,             0x24},
        {AT(phone_just_talk_address),           0x462F,           0x4660},
        {AT(phone_call_texts)},
        {AT(phone_condition_outside),           0x4190,           0x4188},
        {AT(phone_condition_anywhere),          0x419F,           0x4197},
        {AT(mom_phone)},

        {AT(music_pointers)},
        {AT(music_count),                       93,               103},
        {AT(music_first_bank),                  SOUND_BANK,       SOUND_BANK},
        {AT(music_first_address),               0x5185,           0x51A3},
        {AT(sfx_pointers)},
        {AT(sfx_count),                         188,              207},
        {AT(sfx_first_bank),                    0x3C,             0x3C},
        {AT(sfx_first_address),                 0x4B3F,           0x4B3F},
        {AT(cry_pointers)},
        {AT(cry_first_bank),                    0x3C,             0x3C},
        {AT(cry_first_address),                 0x743D,           0x747D},
        {AT(wave_samples),                      RomFile::linear(SOUND_BANK, WAVE_SAMPLES_ADDRESS),
                                                RomFile::linear(SOUND_BANK, WAVE_SAMPLES_ADDRESS)},
        {AT(wave_samples_bank),                 SOUND_BANK,       SOUND_BANK},
        {AT(wave_samples_address),              WAVE_SAMPLES_ADDRESS, WAVE_SAMPLES_ADDRESS},
        {AT(drumkits),                          RomFile::linear(SOUND_BANK, DRUMKITS_ADDRESS),
                                                RomFile::linear(SOUND_BANK, DRUMKITS_ADDRESS)},
        {AT(drumkits_bank),                     SOUND_BANK,       SOUND_BANK},
        {AT(drumkits_address),                  DRUMKITS_ADDRESS, DRUMKITS_ADDRESS},

        {AT(menu_text.descriptions)},
        {AT(menu_text.hollick_no_time)},
        {AT(menu_text.no_mon)},
        {AT(menu_text.toss_ask)},
        {AT(menu_text.toss_ask_quantity)},
        {AT(menu_text.toss_threw)},
        {AT(menu_text.escape_rope)},
        {AT(menu_text.dowsel_nearby)},
        {AT(menu_text.dowsel_nope)},
        {AT(menu_text.sacred_ash)},
        {AT(menu_text.spritzel)},
        {AT(menu_text.cant_get_off_bike)},
        {AT(menu_text.got_on_bike)},
        {AT(menu_text.got_off_bike)},
        {AT(menu_text.coin_case),               ABSENT,           FACTS},
        {AT(menu_text.blue_card),               ABSENT,           FACTS},
        {AT(menu_text.sent_trophy_home)},
        {AT(intro_text.hollick_1)},
        {AT(intro_text.hollick_2)},
        {AT(intro_text.hollick_4)},
        {AT(intro_text.hollick_5)},
        {AT(intro_text.hollick_6)},
        {AT(intro_text.hollick_7)},
        {AT(intro_text.gender),                 ABSENT,           FACTS},
        {AT(battle_text.start)},
        {AT(battle_text.end)},
        {AT(name_rater_text)},
        {AT(move_deleter_text)},
        {AT(mart_text)},
        {AT(day_care_text)},
        {AT(day_care_not_yet_text)},
        {AT(day_care_egg_text)},
        {AT(day_care_left_with_text)},
        {AT(day_care_compatibility_text)},
        {AT(slots_bet_text)},
        {AT(slots_play_again_text)},
        {AT(slots_result_text)},
        {AT(card_flip_text)},
        {AT(printer_strings)},
        {AT(hollick_ratings)},
        {AT(vellcenter_pc)},
        {AT(decorations)},
        {AT(decoration_ids)},
        {AT(glyvane_words)},
        {AT(glyvane_walls),                     ABSENT,           FACTS},
        {AT(link_cant_battle_text)},
        {AT(link_abnormal_mon_text)},
        {AT(link_ask_trade_text)},
        {AT(trade_sent_text)},
        {AT(trade_farewell_text)},
        {AT(trade_take_care_text)},
        {AT(trade_sends_text)},
        {AT(trade_will_trade_text)},
        {AT(mystery_gift_text)},
        {AT(bug_contest_text)},
        {AT(flundrel_measure_text)},
        {AT(flundrel_record_text)},
        {AT(lucky_number_text)},
        {AT(elevator_text)},
        {AT(photo_studio_text)},
        {AT(mom_text)},
        {AT(vell_seer_text),                    0,                FACTS},
        {AT(seer_advice_text),                  0,                FACTS},
        {AT(farelle_prize_text),                0,                FACTS},
        {AT(npc_trade_cable_text)},
        {AT(npc_trade_text)},
        {AT(npc_trade_newbie_text),             0,                FACTS},
        {AT(battle_tower_excuse_text),          0,                FACTS},
        {AT(battle_tower_ready_text),           0,                FACTS},
        {AT(battle_tower_rule_text),            0,                FACTS},
        {AT(string_buffer_pointers)},
        {AT(other_player_link_mode),            0xCE51,           0xCF51},

        {AT(font)},
        {AT(frames)},
        {AT(battle_font)},
        {AT(up_arrow.offset)},
        {AT(up_arrow.bits),                     1,                2},
        {AT(phone_icon)},
        {AT(map_entry_sign),                    ABSENT,           FACTS},
        {AT(enemy_hud)},
        {AT(player_hud)},
        {AT(exp_bar)},
        {AT(ball_icons)},
        {AT(minimize_pic)},
        {AT(egg_hatch)},
        {AT(bar_palettes)},
        {AT(stats_screen_palettes)},
        {AT(battle_object_palettes)},
        {AT(predef_pals)},
        {AT(battle_transition.tiles)},
        {AT(battle_transition.palette)},
        {AT(battle_transition.dark_palette)},
        {AT(player_backpic.tovan)},
        {AT(player_backpic.nerra),              ABSENT,           FACTS},
        {AT(player_backpic.dude)},
        {AT(name_input_chars)},
        {AT(text_bg_palette.offset),            ABSENT,           FACTS},
        {AT(battle_anims.scripts)},
        {AT(battle_anims.objects)},
        {AT(battle_anims.sine)},
        {AT(battle_anims.framesets)},
        {AT(battle_anims.oam_sets)},
        {AT(battle_anims.object_gfx)},

        {AT(trainer_card.pic_male)},
        {AT(trainer_card.pic_female),           ABSENT,           FACTS},
        {AT(trainer_card.frame)},
        {AT(trainer_card.status)},
        {AT(trainer_card.leaders)},
        {AT(trainer_card.badges)},
        {AT(trainer_card.right_corner),         ABSENT,           FACTS},
        {AT(trainer_card.badge_palette)},
        {AT(town_map.gfx)},
        {AT(town_map.vellgear_gfx)},
        {AT(town_map.sprites)},
        {AT(town_map.cards)},
        {AT(town_map.card_texts)},
        {AT(town_map.fast_ship)},
        {AT(town_map.quessaly)},
        {AT(town_map.durnholt)},
        {AT(town_map.palette_map)},
        {AT(town_map.palette)},
        {AT(town_map.palette_female),           ABSENT,           FACTS},
        {AT(town_map.landmarks)},
        {AT(town_map.landmark_count),           LANDMARK_COUNT_BELVAN_CORRITH,
                                                                  LANDMARK_COUNT},
        {AT(credits.palettes)},
        {AT(credits.gfx)},
        {AT(credits.the_end)},
        {AT(credits.script)},
        {AT(credits.strings)},
        {AT(credits.strings_bank),              112,              66},
        {AT(credits.string_count),              76,               103},
        {AT(credits.staff),                     51,               72},
        {AT(credits.copyright),                 71,               98},
        {AT(credits.scene_palettes),            1,                3},
        {AT(copyright.gfx)},
        {AT(copyright.tiles),                   30,               29},
        {AT(copyright.string),                  usually(25875),   FACTS,            usually(25817)},
        {AT(copyright.palette)},
        {AT(kestrune_presents.gfx),             usually(936833),  FACTS,            usually(936393)},
        {AT(kestrune_presents.stars),           usually(937057),  ABSENT,           usually(936617)},
        {AT(kestrune_presents.morvip),          ABSENT,           FACTS},
        {AT(kestrune_presents.morvip_palette),  ABSENT,           FACTS},
        {AT(kestrune_presents.morvip_fade),     ABSENT,           FACTS},
        {AT(kestrune_presents.object_palette)},
        {AT(title.logo_bottom),                 FACTS,            ABSENT},
        {AT(title.logo_top),                    usually(623734),  ABSENT,           usually(623768)},
        {AT(title.tilemap),                     usually(624150),  ABSENT,           usually(624170)},
        {AT(title.trail),                       FACTS,            ABSENT},
        {AT(title.trail_tiles),                 8,                0,                4},
        {AT(title.bird),                        usually(934496),  ABSENT,           usually(934432)},
        {AT(title.bird_tiles),                  88,               0,                128},
        {AT(title.bg_palette),                  FACTS,            ABSENT},
        {AT(title.ob_palette),                  FACTS,            ABSENT},
        {AT(title.haldrith),                    ABSENT,           FACTS},
        {AT(title.logo),                        ABSENT,           FACTS},
        {AT(title.quenloe),                     ABSENT,           FACTS},
        {AT(title.palettes),                    ABSENT,           FACTS},
        {AT(intro_movie.section),               ABSENT,           FACTS},
        {AT(intro_movie.fade),                  ABSENT,           FACTS},
        {AT(intro_movie.glyvane_pals),          ABSENT,           FACTS},
        {AT(bc_intro.section),                  usually(939240),  ABSENT,           usually(938800)},
        {AT(bc_intro.flundrel_palettes),        FACTS,            ABSENT},
        {AT(bc_intro.clamrit_gondrave_palettes), FACTS,           ABSENT},
        {AT(bc_intro.predef_pals),              FACTS,            ABSENT},
        {AT(glyvane_puzzle.tile_borders)},
        {AT(glyvane_puzzle.section)},
        {AT(diploma)},
        {AT(link_border)},
        {AT(link_trade_tilemaps),               ABSENT,           FACTS},
        {AT(trade_anim)},
        {AT(glyvane_printer_glyphs)},
        {AT(mystery_gift.gfx)},
        {AT(mystery_gift.tiles),                32,               67},
        {AT(mystery_gift.background),           FACTS,            ABSENT},
        {AT(mystery_gift.gfx2),                 FACTS,            ABSENT},
        {AT(mystery_gift.prompt)},
        {AT(mystery_gift.palette)},
        {AT(mystery_gift.palettes),             1,                2},
        {AT(mystery_gift.items)},
        {AT(mystery_gift.decos)},
        {AT(magnet_train.bg)},
        {AT(magnet_train.fg)},
        {AT(slots.section)},
        {AT(slots.palettes)},
        {AT(card_flip.section)},
        {AT(card_flip.palettes)},
        {AT(intro_player.pic_male),             ABSENT,           FACTS},
        {AT(intro_player.pic_female),           ABSENT,           FACTS},
        {AT(gender_screen.tile),                ABSENT,           FACTS},
        {AT(gender_screen.palette),             ABSENT,           FACTS},
        {AT(shrink_pics.first)},
        {AT(shrink_pics.second)},
        {AT(pack.menu_gfx)},
        {AT(pack.female_gfx),                   ABSENT,           FACTS},
        {AT(pack.pocket_names)},
        {AT(pack.palettes)},
        {AT(pack.female_palettes),              ABSENT,           FACTS},
        {AT(pc.select_gfx)},
        {AT(pc.mail_gfx)},
        {AT(pc.orange_palette)},
        {AT(mail.items)},
        {AT(mail.input_chars)},
        {AT(mail.gfx)},
        {AT(mail.palettes)},
        {AT(mail.icon)},
        {AT(battle_tower.trainers),             ABSENT,           FACTS},
        {AT(battle_tower.mons),                 ABSENT,           FACTS},
        {AT(battle_tower.class_genders),        ABSENT,           FACTS},
        {AT(battle_tower.class_sprites),        ABSENT,           FACTS},
        {AT(battle_tower.trainer_text),         ABSENT,           FACTS},
        {AT(battle_tower.level_strings),        ABSENT,           FACTS},
        {AT(battle_tower.challenge_menu),       ABSENT,           FACTS},
        {AT(battle_tower.text.what_level),                ABSENT, FACTS},
        {AT(battle_tower.text.party_mon_tops_this_level), ABSENT, FACTS},
        {AT(battle_tower.text.uber_restriction),          ABSENT, FACTS},
        {AT(battle_tower.text.cancel_challenge),          ABSENT, FACTS},
        {AT(odd_eggs),                          ABSENT,           FACTS},
    };
}

// Addresses of the tile animation routines in the first two editions, which share this table,
// mapped to the names this program gives them. The entry "done" has to agree with the row
// world_animation_done, 0x42A2. Neighbours can be a single address apart, as "wait" at 0x42A5 and
// "timer_8" at 0x42A6, so a lookup needs the exact key and not the nearest one. The names view
// string literals, which last as long as the program, so copies of the map stay valid.
const std::map<int, std::string_view> ANIMATION_FUNCTIONS = {
    {0x42A2, "done"},          {0x42A5, "wait"},         {0x42A6, "timer_8"},
    {0x42B0, "scroll_horizontal"}, {0x4311, "scroll_vertical"}, {0x432E, "water"},
    {0x4388, "flower"},        {0x43E7, "lava_1"},       {0x4406, "lava_2"},
    {0x4460, "tower"},         {0x448E, "timer"},        {0x4493, "whirlpool"},
    {0x44B1, "write_buffer"},  {0x44BD, "read_buffer"},  {0x44F2, "water_palette"},
    {0x452D, "cave_palette"},
};

// The third edition's counterpart, with "done" at the 0x42FB of its world_animation_done row. It
// cannot be derived from the other table by one shift, because five routines are added in between:
// the entries up to scroll_vertical move by 0x59, water by 0xD4 since fountain takes 0x7B before
// it, and flower by 0x1E5 after the four forest routines. Those five go with the fountain and
// forest assets, which are ABSENT in the first edition's column.
const std::map<int, std::string_view> ANIMATION_FUNCTIONS_QUENLOE = {
    {0x42FB, "done"},          {0x42FE, "wait"},         {0x42FF, "timer_8"},
    {0x4309, "scroll_horizontal"}, {0x436A, "scroll_vertical"}, {0x4387, "fountain"},
    {0x4402, "water"},         {0x445C, "forest_left"},  {0x44C4, "forest_right"},
    {0x44F2, "forest_left_2"}, {0x451C, "forest_right_2"}, {0x456D, "flower"},
    {0x45CC, "lava_1"},        {0x45EB, "lava_2"},       {0x4645, "tower"},
    {0x4673, "timer"},         {0x4678, "whirlpool"},    {0x4696, "write_buffer"},
    {0x46A2, "read_buffer"},   {0x46D7, "water_palette"}, {0x471E, "cave_palette"},
};

// Addresses in work memory of names that the game's texts print, for the first two editions.
// fill_lists copies the list into special_text_ram. Both editions share one list, so an address
// that differed between them could not be expressed here without splitting it, as is done for the
// third.
const std::vector<NamedAddress> TEXT_RAM = {
    {"flundrel_record_holder", 0xDD35},
    {"trademon_nickname", 0xCEEF},
    {"player_trademon_species_name", 0xC5D1},
    {"player_trademon_sender_name", 0xC5E7},
    {"ot_trademon_species_name", 0xC602},
    {"ot_trademon_sender_name", 0xC618},
    {"bug_contest_winner_name", 0xCF01},
    {"mystery_gift_partner_name", 0xC803},
    {"mystery_gift_player_name", 0xC853},
    {"mon_or_item_name", 0xCF48},
};

// The same names at the third edition's addresses, plus five for the seer, whose texts exist only
// in that edition's column of the table. The shift is not uniform: player_trademon_species_name
// moves by 0x100, from 0xC5D1 to 0xC6D1, but ot_trademon_species_name by 0x101, from 0xC602 to
// 0xC703. Some entries reuse the same memory: trademon_nickname at 0xD004 starts one address after
// seer_nickname at 0xD003. An address therefore identifies a name only by its exact start, not by
// the range it falls in.
const std::vector<NamedAddress> TEXT_RAM_QUENLOE = {
    {"flundrel_record_holder", 0xDFEA},
    {"seer_nickname", 0xD003},
    {"seer_caught_location", 0xD00E},
    {"seer_time_of_day", 0xD01F},
    {"seer_ot", 0xD02A},
    {"seer_caught_level", 0xD036},
    {"trademon_nickname", 0xD004},
    {"player_trademon_species_name", 0xC6D1},
    {"player_trademon_sender_name", 0xC6E7},
    {"ot_trademon_species_name", 0xC703},
    {"ot_trademon_sender_name", 0xC719},
    {"bug_contest_winner_name", 0xD016},
    {"mystery_gift_partner_name", 0xC903},
    {"mystery_gift_player_name", 0xC953},
    {"mon_or_item_name", 0xD050},
};
// clang-format on

constexpr int SPECIAL_PALETTE_SETS = 6; ///< of the third edition

/// The lists, texts and flags: all of them compiled in.
void fill_lists(LayoutProfile& layout, bool third) {
    // Flags and lists cannot be rows, because a row's place is a single LayoutNumber. Since
    // nothing set here is listed by fields_of, missing_fields and layout_facts hand none of it on,
    // and a wrong entry will not show up there. Both flags follow directly from the edition test
    // and are always opposite to each other.
    layout.battle_text.belvan_corrith = !third;
    layout.trainer_card.pic_columns = third;
    // Both branches name constants of the same type, so the choice makes no temporary and the
    // profile receives its own copy. The first and second edition share the same choice, here and
    // in the rest of the function.
    layout.world_animation_functions = third ? ANIMATION_FUNCTIONS_QUENLOE : ANIMATION_FUNCTIONS;
    layout.special_text_ram = third ? TEXT_RAM_QUENLOE : TEXT_RAM;
    if (third) {
        // Four banks that follow no regular step, unlike the 104 to 107 of the other editions, so
        // they have to be listed and cannot be counted up from a first bank.
        layout.velldex.entry_banks = {96, 110, 115, 116};
        // assign replaces whatever the profile held, so its length becomes that of the constant
        // table and cannot keep entries from before.
        layout.map_group_counts.assign(MAP_GROUP_SIZES_QUENLOE.begin(),
                                       MAP_GROUP_SIZES_QUENLOE.end());
        // This sets the length to 37 and the usual count to 64, and must come before the
        // exceptions below: run later, it would wipe them out, and without it the index 31 would
        // lie outside the list. The result is 128 for tilesets 0 to 4, 40 for tileset 31 and 64
        // for the other 31, which makes 640 + 40 + 1984 = 2664 blocks in all.
        layout.tileset_block_counts.assign(37, 64);
        std::fill_n(layout.tileset_block_counts.begin(), 5, 128);
        layout.tileset_block_counts[31] = 40;
        // Sixteen entries where each is its own index, so no frame is used twice. The other
        // editions also have sixteen entries, but repeat some.
        layout.credits.frames = {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15};
        // The other editions begin with these same two records and add a third, so code that reads
        // the list should go by its length.
        layout.wild_encounters.roaming = {{243, 40, 2, 5}, {244, 40, 10, 4}};
    } else {
        // Only this branch sets the patch, and it goes with the rows' pic_bank_add, which is 0
        // here and 54 in the third edition. The pairs overlap: 31 closes the first and opens the
        // last. Looking up 19 once gives 31, while feeding the result back in would go on to 46,
        // so it matters whether a reader applies the pairs once or in a chain.
        layout.pic_bank_patch = {{19, 31}, {20, 32}, {31, 46}};
        layout.velldex.entry_banks = {104, 105, 106, 107};
        layout.map_group_counts.assign(MAP_GROUP_SIZES_BELVAN_CORRITH.begin(),
                                       MAP_GROUP_SIZES_BELVAN_CORRITH.end());
        // Built like the third edition's list, from the general value to the exceptions, but with
        // 29 tilesets: 128 for 0 to 3, 64 for 4 to 27 and 40 for 28, the last one. That gives 512
        // + 1536 + 40 = 2088 blocks. Changing the length means checking the index 28 below as
        // well.
        layout.tileset_block_counts.assign(29, 64);
        std::fill_n(layout.tileset_block_counts.begin(), 4, 128);
        layout.tileset_block_counts[28] = 40;
        // Sixteen entries drawn from only thirteen frames, 0 to 12. Taken in fours, the first
        // three groups show their first frame again in third position, as in 0, 1, 0, 2, while the
        // last group, 9 to 12, repeats none. The highest value, not the number of entries, tells
        // how many frames are needed.
        layout.credits.frames = {0, 1, 0, 2, 3, 4, 3, 5, 6, 7, 6, 8, 9, 10, 11, 12};
        layout.wild_encounters.roaming = {{243, 40, 2, 5}, {244, 40, 10, 4}, {245, 40, 1, 12}};
    }
}

} // namespace

// Lists the profile's fields, table rows first in table order and then the special palettes. Every
// place points into the layout passed in, so the list is usable only while that object lives,
// stays where it is and does not resize special_map_palettes. The table is built anew on each
// call, because its addresses belong to one profile. An id that is neither QUENLOE nor CORRITH
// takes the first edition's column.
std::vector<LayoutField> fields_of(LayoutProfile& layout) {
    const bool third = layout.id == RomRegistry::QUENLOE;
    const bool second = layout.id == RomRegistry::CORRITH;
    std::vector<LayoutField> fields;
    for (const Row& row : rows_of(layout)) {
        // The row title.trail_tiles holds 8, 0 and 4: QUENLOE gets 0, CORRITH gets 4 and the first
        // edition 8. For egg_move_count, which has no second value, CORRITH falls back to the
        // first edition's 478. Because value_or returns by value, the whole expression is a
        // temporary, which the const reference keeps alive until the end of this pass through the
        // loop.
        const KnownPlace& known = third    ? row.third
                                  : second ? row.second.value_or(row.first)
                                           : row.first;
        // The kind is read off the path, which AT makes from the member's name. Renaming
        // named_items would therefore turn its fields into OFFSET without any error from the
        // compiler. The final dot matters: it ties the test to members of that group, and paths
        // such as item_names do not match. Counts, banks and addresses are all filed as OFFSET
        // too.
        const bool is_item = std::string_view(row.path).starts_with("named_items.");
        fields.push_back({row.path, row.place, known.movable, known.value,
                          is_item ? FactKind::ITEM : FactKind::OFFSET});
    }
    // One field for each palette set the profile has at this moment, named special_map_palettes.0,
    // .1 and so on. For the third edition blank_profile makes six, so the names end at .5; for the
    // others the list is empty and the loop adds nothing. These have no row in the table, so their
    // known value is NOT_SUPPLIED in any edition.
    for (std::size_t i = 0; i < layout.special_map_palettes.size(); ++i) {
        fields.push_back({"special_map_palettes." + std::to_string(i),
                          &layout.special_map_palettes[i], true, NOT_SUPPLIED});
    }
    return fields;
}

// Makes a profile holding what is known in advance about an edition. Any id other than QUENLOE
// receives the lists of the first two editions, in line with the way fields_of chooses its column.
// The lists copied here are objects built at program start, so this should not be called from
// another file's static initialiser, which may run before them.
LayoutProfile blank_profile(std::string_view id) {
    LayoutProfile layout;
    // Has to be set before fields_of is called below, which reads the edition from the profile and
    // not from this function's argument.
    layout.id = id;
    const bool third = id == RomRegistry::QUENLOE;
    fill_lists(layout, third);
    // Must precede fields_of, which makes one field per existing element and keeps its address.
    // Resized afterwards, the new sets would have no fields and would never receive NOT_SUPPLIED,
    // and the addresses already taken could dangle.
    layout.special_map_palettes.resize(third ? SPECIAL_PALETTE_SETS : 0);
    // Writes each known value through the pointer into the profile, overwriting what the member
    // held before. The temporary list lives until the loop ends, and no pointer from it leaves the
    // function.
    for (const LayoutField& field : fields_of(layout)) {
        *field.place = field.known;
    }
    return layout;
}

// Uses a copy because fields_of needs a profile it may point into for writing, and the argument is
// const. The copy keeps the id and the number of special palettes, so it yields the same paths and
// known values as the original, and its places hold the values the caller's profile has now.
// open_places then decides from these which paths to return.
std::vector<std::string> missing_fields(const LayoutProfile& layout) {
    LayoutProfile copy = layout;
    return open_places(fields_of(copy));
}

// Works through a copy for the same reason as missing_fields, so the caller's profile is
// untouched. The copy ends with this function, so facts_of has to take the numbers themselves into
// the Record and not keep the places that point at them.
Record layout_facts(const LayoutProfile& layout) {
    LayoutProfile copy = layout;
    return facts_of(fields_of(copy));
}

} // namespace tavrel::Gen2Layout
