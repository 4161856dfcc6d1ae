/*
 * Checks that games loaded from imported cartridges give real data to the accessors that read it.
 * The first test turns each accessor call into a question and a yes or no, through the macros and
 * the overloads of found and coloured below, gathers them in one table and then reports each no by
 * its question. The second walks the manifest and the tables of three editions and compares the
 * number of stored pixels with the size that the matching row states. The macros expect a local
 * variable called game, so it has to exist before the table is built.
 */
#include <gtest/gtest.h>

#include <optional>

#include "cartridge_kit/imported_cartridge.h"
#include "game/core/sound/sound_assets.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/item_data.h"
#include "game/data/creatures/move_data.h"
#include "game/data/creatures/trainer_data.h"
#include "game/data/creatures/type_data.h"
#include "game/data/game_tables.h"
#include "game/data/graphics/battle_anim_data.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/graphics/sprite_data.h"
#include "game/data/screens/cinema_data.h"
#include "game/data/screens/household_data.h"
#include "game/data/screens/link_data.h"
#include "game/data/screens/minigame_data.h"
#include "game/data/screens/screen_palette_data.h"
#include "game/data/screens/text_data.h"
#include "game/data/screens/town_map_data.h"
#include "game/data/world/encounter_data.h"
#include "game/data/world/facility_data.h"
#include "game/data/world/map_data.h"
#include "game/data/world/sound_data.h"
#include "game/gen2/script/world_script.h"
#include "test_game/test_game.h"

namespace tavrel {
namespace {

// Whether an accessor found what the import has written, or gave what it gives for nothing.
bool found(bool answer) {
    return answer;
}
// Zero and negative numbers count as nothing. An accessor whose honest answer may be 0 can't be
// asked through this overload, which is why the questions use rows with a positive value. Integers
// narrower than int arrive here too, by promotion.
bool found(int answer) {
    return answer > 0;
}
// The conversion is spelled out, so it also works where the picture's operator bool is explicit.
bool found(const PictureRef& picture) {
    return bool(picture);
}
// Looks through the handle at the bytes behind it: a handle to an empty array counts as nothing.
// The handle itself has to point at something, as it is followed without a check.
bool found(const SharedBytes& bytes) {
    return !bytes->empty();
}
// Takes pointers to rows of whatever type. Only the presence of the row counts here; to ask about
// a value inside it, use ASK_OF.
template <typename Row>
bool found(const Row* row) {
    return row != nullptr;
}
// An optional that holds 0 or an empty row still counts as found, because the value inside isn't
// looked at.
template <typename Row>
bool found(const std::optional<Row>& row) {
    return row.has_value();
}
// One template serves strings, lists and maps, in fact whatever has an empty() method. The
// constraint takes it out of the choice for other types. Without it a narrow integer would match
// the template exactly, win over the promotion to int, and then fail to compile for want of
// empty().
template <typename List>
requires requires(const List& list) {
    list.empty();
}
bool found(const List& list) {
    return !list.empty();
}

/// The plain palette is what some accessors fall back on.
bool coloured(const Palette& palette) {
    // Fewer than four colours fail, and so does exactly white, white, black, black. The comparison
    // covers the whole palette, so a longer one that merely begins with those four colours passes.
    return palette.size() >= 4 && palette != Palette{WHITE, WHITE, BLACK, BLACK};
}

// One line of the table. The question is a string literal made by the macros, so the pointer stays
// valid for the whole run; the answer is a plain bool and keeps nothing of the game.
struct Answer {
    const char* question;
    bool found;
};
// Builds the text and the call from the same tokens, so a failure names exactly the call that was
// made. ASK(items().item(1).name) becomes the text "items().item(1).name" beside
// found(game->items().item(1).name). Commas are fine as long as they stand inside the parentheses
// of a call.
#define ASK(question) \
    { #question, found(game->question) }
// For a field of a row that may be missing, be it a pointer or an optional. The row is tested
// first, so a missing one gives a plain no instead of being dereferenced. The accessor runs twice
// when the row is there, so it must give the same answer both times.
#define ASK_OF(row, field) \
    { #row "->" #field, game->row&& found(game->row->field) }
// For palettes, where found wouldn't do: the fallback palette isn't empty and would pass as an
// answer.
#define COLOURS(question) \
    { #question, coloured(game->question) }

// A key that the import spells in another way than its reader shows only here.
TEST(ImportedGame, AnswersEveryQuestion) {
    const TestGame game(imported_cartridge("quenloe"));
    // All the accessors run here, while the array is initialised, and before the first
    // expectation. A new question needs just one more line; an answer that fits neither macro is
    // written out as a pair, as with the tint, which is a single colour and is compared with
    // white.
    const Answer answers[] = {
        ASK(creatures().species(1).learnset),
        ASK(creatures().species(1).evolutions),
        ASK(creatures().species(1).egg_moves),
        ASK(creatures().species(1).dex),
        ASK(creatures().dex_order_new()),
        ASK(creatures().dex_order_alpha()),
        COLOURS(creatures().palette(1)),
        COLOURS(creatures().palette(1, true)),
        ASK(moves().move_max_pp(1, 0)),
        ASK(moves().tmhm_moves()),
        ASK(creatures().happiness_changes(1)),
        ASK(items().item(1).name),
        ASK_OF(facilities().npc_trade(0), offered_species),
        ASK(types().type(27).name),
        ASK(trainers().trainer_class(1).name),
        COLOURS(trainers().trainer_class(1).palette),
        ASK(trainers().trainer_class(1).attributes.base_reward),
        ASK(trainers().trainer_encounter_music(1).address),
        ASK(trainers().battle_tower_mon(9, 20)),

        ASK(pictures().species_pic(1)),
        ASK(pictures().species_pic(1, true)),
        ASK(pictures().glyvane_pic(25)),
        ASK(pictures().egg_pic()),
        COLOURS(pictures().egg_palette()),
        ASK(pictures().trainer_pic(1)),
        ASK(pictures().player_backpic("dude")),
        ASK(pictures().species_pic_animation(1)),
        ASK_OF(pictures().pic_animation(1), script),
        ASK_OF(pictures().pic_animation(201, 26), frames.at(0)),
        ASK(pictures().egg_pic_animation_cell()),

        ASK(animations().battle_anim_address(0)),
        ASK(animations().battle_anim_object(0)),
        ASK_OF(animations().battle_anim_region("framesets"), data),
        ASK_OF(animations().battle_anim_region("oam_sets"), data),
        ASK(animations().battle_anim_sine()),
        ASK_OF(animations().battle_anim_gfx(1), tiles),

        ASK_OF(sprites().overworld_effect("shock"), indices),
        ASK(sprites().mon_menu_icon(1)),
        ASK(sprites().species_icon_indices(1)),
        ASK(sprites().species_icon_indices(1, true)),
        ASK(sprites().held_item_icon_indices()),
        COLOURS(sprites().party_menu_icon_palette()),
        COLOURS(sprites().overworld_sprite_palette(0, 3)),
        ASK(tilesets().special_map_palettes(13, 0)),
        ASK(tilesets().roof_palette(1, true)),
        ASK(tilesets().world_animation_asset("water")),

        ASK(texts().world_text_names()),
        ASK_OF(maps().world_standard_script(0), data),
        ASK(facilities().mart(0)),
        ASK(facilities().special_mart("bargain")),
        ASK(facilities().fruit_tree_item(1)),
        ASK_OF(facilities().spawn_point(0), map_group),
        ASK_OF(facilities().flypoint(0), landmark),
        ASK_OF(facilities().phone_contact(5), callee_script),
        ASK_OF(facilities().special_phone_call(0), script),
        ASK(facilities().phone().just_talk_script),
        ASK(facilities().phone().out_of_area_script),
        ASK(encounters().wild_maps(WildMethod::SURF)),
        ASK(encounters().fishing_group(1).chance),
        ASK(encounters().fishing_time_group(1).day.species),
        ASK(encounters().roaming_maps()),
        ASK(encounters().roaming_mons()),
        ASK(encounters().treemon_set(1).common),
        ASK(encounters().asleep_treemons(0)),
        ASK(encounters().contest_bugs()),
        ASK(encounters().bug_contestants()),
        ASK(sounds().cry(1).address),
        ASK_OF(sounds().audio_assets(), wave_samples),
        ASK_OF(sounds().audio_assets(), drumkits_address),

        ASK(texts().text("intro", "gender")),
        ASK(texts().menu_description("velldex")),
        ASK(texts().mart_text("how_many")),
        ASK(texts().name_rater_text("hello")),
        ASK(texts().move_deleter_text("intro")),
        ASK(texts().day_care_text("man_intro")),
        ASK(texts().battle_text("BattleText_WildFled")),
        ASK(texts().special_text("battle_tower", "excuse_me")),
        ASK(texts().special_text_ram("seer_nickname")),
        ASK(texts().name_input_chars(0)),
        ASK(texts().string_buffer_addresses()),
        ASK(texts().copyright_string()),
        ASK(texts().pack_pocket_name(3)),

        COLOURS(palettes().bar_palette("hp_green")),
        COLOURS(palettes().bar_palette("exp")),
        COLOURS(palettes().card_palette(7)),
        COLOURS(palettes().card_badge_palette()),
        COLOURS(palettes().player_palette("nerra")),
        COLOURS(palettes().move_screen_palette()),
        COLOURS(palettes().battle_transition_palette()),
        COLOURS(palettes().battle_transition_palette(true)),
        COLOURS(palettes().mail_palette(9)),
        COLOURS(palettes().battle_object_palette(7)),
        COLOURS(palettes().stats_page_palette(3)),
        {"stats_page_tint(1)", game->palettes().stats_page_tint(1) != WHITE},
        COLOURS(palettes().text_bg_palette()),
        COLOURS(palettes().gender_screen_palette()),
        COLOURS(palettes().copyright_palette()),
        COLOURS(palettes().pc_palette()),
        COLOURS(palettes().battle_grayscale_palette()),
        COLOURS(palettes().velldex_palette("cursor")),
        COLOURS(palettes().pack_palette(5)),
        COLOURS(palettes().pack_palette(5, true)),
        COLOURS(palettes().presents_palette("morvip")),
        ASK(palettes().title_palettes("palettes")),

        ASK(household().hollick_pc_text("ask")),
        ASK(household().hollick_ratings()),
        ASK(household().vellcenter_pc_row("turn_off")),
        ASK(household().vellcenter_pc_row("log_off", true)),
        ASK(household().vellcenter_pc_lists()),
        ASK(household().vellcenter_pc_lists(true)),
        ASK(household().vellcenter_pc_text("turn_on")),
        ASK(household().decoration(1)),
        ASK(household().decoration_id_for_flag(0)),
        ASK(household().decoration_name_part(0)),
        ASK(household().mom_item(0, 9)),
        ASK(household().mom_item(1, 4)),
        ASK(household().mom_phone_script(true)),
        ASK(household().mom_phone_script(false)),
        ASK(household().mail_items()),
        ASK_OF(household().odd_egg_mon(13), species),
        ASK(household().glyvane_word(26)),
        ASK(household().glyvane_wall_word(3)),

        ASK(town_map().landmark_name(1)),
        ASK(town_map().town_map_region("durnholt")),
        COLOURS(town_map().town_map_palette(5, true)),
        ASK(town_map().vellgear_card("clock")),
        ASK(town_map().vellgear_text("ask_who")),
        ASK(cinema().has_intro_movie()),
        ASK(cinema().intro_palette("fade")),
        ASK(cinema().has_trade_anim()),
        ASK(cinema().trade_anim_palette("tube")),
        ASK(cinema().credits_script()),
        ASK(cinema().credits_string(0)),
        ASK(cinema().credits_index("staff")),
        ASK(cinema().credits_index("copyright")),
        COLOURS(cinema().credits_palette(3, 2)),
        ASK(cinema().credits_frame_block(3, 3)),

        ASK(minigames().slots_reel(2)),
        ASK(minigames().slots_tilemap()),
        COLOURS(minigames().slots_palette(15)),
        ASK(minigames().slots_indices("slots_1")),
        ASK(minigames().slots_text("start")),
        ASK(minigames().card_flip_tilemap()),
        COLOURS(minigames().card_flip_palette(8)),
        ASK(minigames().card_flip_indices("card_flip_1")),
        ASK(minigames().card_flip_text("yeah")),
        COLOURS(minigames().glyvane_puzzle_palette()),
        ASK(minigames().glyvane_puzzle_indices("cursor")),
        ASK(minigames().has_magnet_train()),
        ASK(link().has_link_border()),
        ASK(link().link_border_indices()),
        ASK(link().link_border_tilemap("cable_top")),
        ASK(link().other_player_link_mode_address()),
        ASK(link().mystery_gift_indices()),
        ASK(link().mystery_gift_palette()),
        ASK(link().mystery_gift_prompt()),
        ASK(link().mystery_gift_table(true)),
        ASK(link().mystery_gift_table(false)),
        ASK(link().diploma_indices()),
        ASK(link().diploma_tilemap(2)),
        COLOURS(link().diploma_palette()),
        ASK(link().printer_status_string("error_4")),
    };
    // Expects rather than asserts, so one run lists all the questions without an answer and not
    // just the first.
    for (const Answer& answer : answers) {
        EXPECT_TRUE(answer.found) << answer.question;
    }

    // What only the first two editions have.
    const TestGame second(imported_cartridge("corrith"));
    // The film is asked about before its palette, so a failure shows whether the whole film is
    // missing or just one key of it.
    EXPECT_TRUE(second->cinema().has_bc_intro());
    EXPECT_FALSE(second->cinema().bc_intro_palette("flundrel").empty());
    // Exact numbers, since a list that had lost one palette would still pass as not empty. This
    // edition keeps its title palettes under two keys, whereas the one above was asked for the
    // single key "palettes".
    EXPECT_EQ(second->palettes().title_palettes("bg_palettes").size(), 5u);
    EXPECT_EQ(second->palettes().title_palettes("ob_palettes").size(), 2u);
    EXPECT_FALSE(second->texts().title_tilemap().empty());
    // The counterpart of the battle_tower_mon question above: an edition without the tower has to
    // say so.
    EXPECT_FALSE(second->trainers().has_battle_tower());
}

// Graphics stand apart from the rows that say how large they are.
TEST(ImportedGame, HasThePixelsOfEverySheet) {
    // Each edition is loaded and dropped within its own turn. The manifest is a reference into
    // that game, so it mustn't be used beyond the loop body.
    for (const char* id : {"belvan", "corrith", "quenloe"}) {
        const TestGame game(imported_cartridge(id));
        const Record& manifest = game->tables().manifest();
        // The names come from the manifest itself, so a sheet added to the import is covered
        // without a change here.
        for (const auto& [name, row] : record_of(manifest, "tiles")) {
            const Record& sheet = game->pictures().tile_sheet(name);
            // One index is stored for each pixel: a sheet of 16 by 8 needs 128 of them. std::ssize
            // gives a signed size, which compares with the int product without a sign mismatch.
            EXPECT_EQ(std::ssize(game->pictures().tile_indices(name)),
                      int_of(sheet, "width") * int_of(sheet, "height"))
                << id << " " << name;
        }
        for (const auto& [name, row] : record_of(manifest, "atlases")) {
            const AtlasSheet atlas = game->pictures().atlas(name);
            EXPECT_EQ(std::ssize(game->pictures().atlas_indices(name)), atlas.width * atlas.height)
                << id << " " << name;
        }
        // The three films have accessors of the same shape, so a pointer to the member function
        // lets one loop serve them all. The film name is the key of its record in the manifest.
        const struct {
            const char* film;
            ByteView (CinemaData::*map)(std::string_view) const;
        } films[] = {{"intro_movie", &CinemaData::intro_map},
                     {"bc_intro", &CinemaData::bc_intro_map},
                     {"trade_anim", &CinemaData::trade_anim_tilemap}};
        for (const auto& [film, map] : films) {
            // A film with an empty list of maps adds no checks, so one table can serve all three
            // editions.
            for (const Value& name : list_of(record_of(manifest, film), "maps")) {
                // The parentheses around the member access are needed, because a call binds
                // tighter than the .* operator.
                EXPECT_FALSE((game->cinema().*map)(as_text(name)).empty())
                    << id << " " << film << name;
            }
        }
        // Sprites are numbered from 1, so the count itself is the last valid number. Each number
        // up to it must have a row, since the pointer is followed unchecked. A tile has 8 by 8
        // pixels: a sprite of 12 tiles needs 768 indices.
        for (int number = 1; number <= game->sprites().overworld_sprite_count(); ++number) {
            EXPECT_EQ(std::ssize(game->sprites().overworld_sprite_indices(number)),
                      game->sprites().overworld_sprite(number)->tiles * 64)
                << id << " sprite " << number;
        }
        // No count is asked for: the loop ends at the first number without an icon, so the numbers
        // have to run on without a gap. Each icon takes 8 tiles, which makes 512 indices.
        for (int icon = 1; game->sprites().overworld_icon(icon); ++icon) {
            EXPECT_EQ(game->sprites().overworld_icon_indices(icon).size(), 8u * 64)
                << id << " icon " << icon;
        }
        // These count from 0, unlike sprites and icons. A row without a sheet is allowed, but then
        // it must have no pixels at all, whatever its tile number says.
        for (int sheet = 0; sheet < game->animations().battle_anim_gfx_count(); ++sheet) {
            const BattleAnimGfx gfx = *game->animations().battle_anim_gfx(sheet);
            EXPECT_EQ(std::ssize(game->animations().battle_anim_gfx_indices(sheet)),
                      gfx.sheet ? gfx.tiles * 64 : 0)
                << id << " animation sheet " << sheet;
        }
        for (const Gen2WorldMap& map : game->maps().world_maps()) {
            const Gen2WorldTileset* tileset = game->tilesets().world_tileset(map.tileset);
            // Asserts, because the next lines follow the pointer. A failure here leaves the test,
            // so later maps and editions go unchecked in that run.
            ASSERT_NE(tileset, nullptr) << id << " " << map.name;
            // The pixels are asked for per map as well as per tileset, so each map is checked even
            // where several share a tileset. The size must still be that of the tileset.
            EXPECT_EQ(std::ssize(game->tilesets().map_tile_indices(&map, tileset)),
                      tileset->tile_count * 64)
                << id << " " << map.name;
        }
    }
}

} // namespace
} // namespace tavrel
