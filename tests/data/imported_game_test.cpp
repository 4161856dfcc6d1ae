#include <gtest/gtest.h>

#include <optional>

#include "cartridge_kit/data/test_game.h"
#include "cartridge_kit/imported_cartridge.h"
#include "game/core/sound_assets.h"
#include "game/import/script/world_script.h"

namespace tavrel {
namespace {

// Whether an accessor found what the import has written, or gave what it gives for nothing.
bool found(bool answer) {
    return answer;
}
bool found(int answer) {
    return answer > 0;
}
bool found(const PictureRef& picture) {
    return bool(picture);
}
bool found(const SharedRecord& row) {
    return !row->empty();
}
bool found(const SharedBytes& bytes) {
    return !bytes->empty();
}
template <typename Row>
bool found(const Row* row) {
    return row != nullptr;
}
template <typename Row>
bool found(const std::optional<Row>& row) {
    return row.has_value();
}
template <typename List>
requires requires(const List& list) {
    list.empty();
}
bool found(const List& list) {
    return !list.empty();
}

/// The plain palette is what some accessors fall back on.
bool coloured(const Palette& palette) {
    return palette.size() >= 4 && palette != Palette{WHITE, WHITE, BLACK, BLACK};
}

struct Answer {
    const char* question;
    bool found;
};
#define ASK(question) \
    { #question, found(game->question) }
#define ASK_OF(row, field) \
    { #row "->" #field, game->row&& found(game->row->field) }
#define COLOURS(question) \
    { #question, coloured(game->question) }

// A key that the import spells in another way than its reader shows only here.
TEST(ImportedGame, AnswersEveryQuestion) {
    const TestGame game(imported_cartridge("quenloe"));
    const Answer answers[] = {
        ASK(learnset(1)),
        ASK(evolutions(1)),
        ASK(egg_moves(1)),
        ASK(dex_entry(1)),
        ASK(dex_order_new()),
        ASK(dex_order_alpha()),
        COLOURS(palette(1)),
        COLOURS(palette(1, true)),
        ASK(move_max_pp(1, 0)),
        ASK(tmhm_moves()),
        ASK(happiness_changes(1)),
        ASK(item_name(1)),
        ASK(world_trade(0)),
        ASK(type_name(27)),
        ASK(trainer_name(1)),
        COLOURS(trainer_palette(1)),
        ASK_OF(trainer_attributes(1), base_reward),
        ASK(trainer_encounter_music(1)),
        ASK(battle_tower_mon(9, 20)),

        ASK(species_pic(1)),
        ASK(species_pic(1, true)),
        ASK(glyvane_pic(25)),
        ASK(egg_pic()),
        COLOURS(egg_palette()),
        ASK(trainer_pic(1)),
        ASK(player_backpic("dude")),
        ASK(species_pic_animation(1)),
        ASK_OF(pic_animation(1), script),
        ASK_OF(pic_animation(201, 26), frames.at(0)),
        ASK(egg_pic_animation_cell()),

        ASK(battle_anim_address(0)),
        ASK(battle_anim_object(0)),
        ASK_OF(battle_anim_region("framesets"), data),
        ASK_OF(battle_anim_region("oam_sets"), data),
        ASK(battle_anim_sine()),
        ASK_OF(battle_anim_gfx(1), tiles),

        ASK_OF(overworld_effect("shock"), indices),
        ASK(mon_menu_icon(1)),
        ASK(species_icon_indices(1)),
        ASK(species_icon_indices(1, true)),
        ASK(held_item_icon_indices()),
        COLOURS(party_menu_icon_palette()),
        COLOURS(overworld_sprite_palette(0, 3)),
        ASK(special_map_palettes(13, 0)),
        ASK(roof_palette(1, true)),
        ASK(world_animation_asset("water")),

        ASK(world_text_names()),
        ASK_OF(world_standard_script(0), data),
        ASK(world_mart(0)),
        ASK(world_mart_special("bargain")),
        ASK(world_fruit_tree_item(1)),
        ASK_OF(spawn_point(0), map_group),
        ASK_OF(flypoint(0), landmark),
        ASK(world_phone_contact(1)),
        ASK(world_special_phone_call(0)),
        ASK_OF(world_phone_script("just_talk"), address),
        ASK_OF(world_phone_script("out_of_area"), address),
        ASK(world_encounter_region_rows("grass", "durnholt")),
        ASK(world_encounter_region_rows("surf", "quessaly")),
        ASK(world_fishing_group(1)),
        ASK(world_fishing_time_groups()),
        ASK(world_roaming_maps()),
        ASK(world_roaming_mons()),
        ASK(treemon_set(1)),
        ASK(asleep_treemons(0)),
        ASK(bug_contest_mons()),
        ASK(bug_contestants()),
        ASK(species_cry(1)),
        ASK_OF(audio_assets(), wave_samples),
        ASK_OF(audio_assets(), drumkits_address),

        ASK(text("intro", "gender")),
        ASK(menu_description("velldex")),
        ASK(mart_text("how_many")),
        ASK(name_rater_text("hello")),
        ASK(move_deleter_text("intro")),
        ASK(day_care_text("man_intro")),
        ASK(battle_text("BattleText_WildFled")),
        ASK(special_text("battle_tower", "excuse_me")),
        ASK(special_text_ram("seer_nickname")),
        ASK(name_input_chars(0)),
        ASK(string_buffer_addresses()),
        ASK(copyright_string()),
        ASK(pack_pocket_name(3)),

        COLOURS(bar_palette("hp_green")),
        COLOURS(bar_palette("exp")),
        COLOURS(card_palette(7)),
        COLOURS(card_badge_palette()),
        COLOURS(player_palette("nerra")),
        COLOURS(move_screen_palette()),
        COLOURS(battle_transition_palette()),
        COLOURS(battle_transition_palette(true)),
        COLOURS(mail_palette(9)),
        COLOURS(battle_object_palette(7)),
        COLOURS(stats_page_palette(3)),
        {"stats_page_tint(1)", game->stats_page_tint(1) != WHITE},
        COLOURS(text_bg_palette()),
        COLOURS(gender_screen_palette()),
        COLOURS(copyright_palette()),
        COLOURS(pc_palette()),
        COLOURS(battle_grayscale_palette()),
        COLOURS(velldex_palette("cursor")),
        COLOURS(pack_palette(5)),
        COLOURS(pack_palette(5, true)),
        COLOURS(presents_palette("morvip")),
        ASK(title_palettes("palettes")),

        ASK(hollick_pc_text("ask")),
        ASK(hollick_ratings()),
        ASK(vellcenter_pc_row("turn_off")),
        ASK(vellcenter_pc_row("log_off", true)),
        ASK(vellcenter_pc_lists()),
        ASK(vellcenter_pc_lists(true)),
        ASK(vellcenter_pc_text("turn_on")),
        ASK(decoration(1)),
        ASK(decoration_id_for_flag(0)),
        ASK(decoration_name_part(0)),
        ASK(mom_item(0, 9)),
        ASK(mom_item(1, 4)),
        ASK(mom_phone_script(true)),
        ASK(mom_phone_script(false)),
        ASK(mail_items()),
        ASK_OF(odd_egg_mon(13), species),
        ASK(glyvane_word(26)),
        ASK(glyvane_wall_word(3)),

        ASK(landmark_name(1)),
        ASK(town_map_region("durnholt")),
        COLOURS(town_map_palette(5, true)),
        ASK(vellgear_card("clock")),
        ASK(vellgear_text("ask_who")),
        ASK(has_intro_movie()),
        ASK(intro_palette("fade")),
        ASK(has_trade_anim()),
        ASK(trade_anim_palette("tube")),
        ASK(credits_script()),
        ASK(credits_string(0)),
        ASK(credits_index("staff")),
        ASK(credits_index("copyright")),
        COLOURS(credits_palette(3, 2)),
        ASK(credits_frame_block(3, 3)),

        ASK(slots_reel(2)),
        ASK(slots_tilemap()),
        COLOURS(slots_palette(15)),
        ASK(slots_indices("slots_1")),
        ASK(slots_text("start")),
        ASK(card_flip_tilemap()),
        COLOURS(card_flip_palette(8)),
        ASK(card_flip_indices("card_flip_1")),
        ASK(card_flip_text("yeah")),
        COLOURS(glyvane_puzzle_palette()),
        ASK(glyvane_puzzle_indices("cursor")),
        ASK(has_magnet_train()),
        ASK(has_link_border()),
        ASK(link_border_indices()),
        ASK(link_border_tilemap("cable_top")),
        ASK(other_player_link_mode_address()),
        ASK(mystery_gift_indices()),
        ASK(mystery_gift_palette()),
        ASK(mystery_gift_prompt()),
        ASK(mystery_gift_table(true)),
        ASK(mystery_gift_table(false)),
        ASK(diploma_indices()),
        ASK(diploma_tilemap(2)),
        COLOURS(diploma_palette()),
        ASK(printer_status_string("error_4")),
    };
    for (const Answer& answer : answers) {
        EXPECT_TRUE(answer.found) << answer.question;
    }

    // What only the first two editions have.
    const TestGame second(imported_cartridge("corrith"));
    EXPECT_TRUE(second->has_bc_intro());
    EXPECT_FALSE(second->bc_intro_palette("flundrel").empty());
    EXPECT_EQ(second->title_palettes("bg_palettes").size(), 5u);
    EXPECT_EQ(second->title_palettes("ob_palettes").size(), 2u);
    EXPECT_FALSE(second->title_tilemap().empty());
    EXPECT_FALSE(second->has_battle_tower());
}

// Graphics stand apart from the rows that say how large they are.
TEST(ImportedGame, HasThePixelsOfEverySheet) {
    for (const char* id : {"belvan", "corrith", "quenloe"}) {
        const TestGame game(imported_cartridge(id));
        const Record& manifest = game->tables().manifest();
        for (const auto& [name, row] : record_of(manifest, "tiles")) {
            const Record& sheet = game->tile_sheet(name);
            EXPECT_EQ(std::ssize(game->tile_indices(name)),
                      int_of(sheet, "width") * int_of(sheet, "height"))
                << id << " " << name;
        }
        for (const auto& [name, row] : record_of(manifest, "atlases")) {
            const AtlasSheet atlas = game->atlas(name);
            EXPECT_EQ(std::ssize(game->atlas_indices(name)), atlas.width * atlas.height)
                << id << " " << name;
        }
        const struct {
            const char* film;
            ByteView (CinemaData::*map)(std::string_view) const;
        } films[] = {{"intro_movie", &CinemaData::intro_map},
                     {"bc_intro", &CinemaData::bc_intro_map},
                     {"trade_anim", &CinemaData::trade_anim_tilemap}};
        for (const auto& [film, map] : films) {
            for (const Value& name : list_of(record_of(manifest, film), "maps")) {
                EXPECT_FALSE(((*game).*map)(as_text(name)).empty()) << id << " " << film << name;
            }
        }
        for (int number = 1; number <= game->overworld_sprite_count(); ++number) {
            EXPECT_EQ(std::ssize(game->overworld_sprite_indices(number)),
                      game->overworld_sprite(number)->tiles * 64)
                << id << " sprite " << number;
        }
        for (int icon = 1; game->overworld_icon(icon); ++icon) {
            EXPECT_EQ(game->overworld_icon_indices(icon).size(), 8u * 64) << id << " icon " << icon;
        }
        for (int sheet = 0; sheet < game->battle_anim_gfx_count(); ++sheet) {
            const BattleAnimGfx gfx = *game->battle_anim_gfx(sheet);
            EXPECT_EQ(std::ssize(game->battle_anim_gfx_indices(sheet)),
                      gfx.sheet ? gfx.tiles * 64 : 0)
                << id << " animation sheet " << sheet;
        }
        for (const Gen2WorldMap& map : game->world_maps()) {
            const Gen2WorldTileset* tileset = game->world_tileset(map.tileset);
            ASSERT_NE(tileset, nullptr) << id << " " << map.name;
            EXPECT_EQ(std::ssize(game->map_tile_indices(&map, tileset)), tileset->tile_count * 64)
                << id << " " << map.name;
        }
    }
}

} // namespace
} // namespace tavrel
