/*
 * Checks what the screens' data accessors give back for small sets of stored records. Each test
 * hands records to a TestGameBuilder, mostly as JSON, builds a game and asks its palettes, texts,
 * household, cinema, minigames, link or town map for them. The edition named to the builder
 * matters, since the same records or lengths can give other answers in another edition. Lists are
 * often filled with counting numbers, so that an expected value shows from which place it was cut.
 * Much of the checking concerns absent records, short lists and numbers past the end, which yield
 * a fallback, an empty result or -1 and no failure.
 */
#include <gtest/gtest.h>

#include "game/data/records/gen2_world_map.h"
#include "game/data/screens/cinema_data.h"
#include "game/data/screens/household_data.h"
#include "game/data/screens/link_data.h"
#include "game/data/screens/minigame_data.h"
#include "game/data/screens/screen_palette_data.h"
#include "game/data/screens/text_data.h"
#include "game/data/screens/town_map_data.h"
#include "game/import/codecs/vell_palette.h"
#include "test_game/test_game.h"
#include "tests/data/stored_values.h"

namespace tavrel {
namespace {

using Numbers = std::vector<int>;
using Texts = std::vector<std::string>;

// Lets a test write expected colours as the same packed numbers that it puts into the records, one
// colour for each number and in the same order.
Palette colors(std::initializer_list<int> packed) {
    Palette palette;
    for (const int word : packed) {
        palette.push_back(VellPalette::from_packed(word));
    }
    return palette;
}

// The shape that a record of two colours takes when it is handed out: white in front, the stored
// pair in the middle and black behind. Records with four colours are expected as they are, through
// colors().
Palette framed(int first, int second) {
    const Palette pair = colors({first, second});
    return {WHITE, pair[0], pair[1], BLACK};
}

// What some accessors answer when their colours are not stored. Others answer with an empty
// palette, and the tests keep the two kinds apart.
const Palette PLAIN = {WHITE, WHITE, BLACK, BLACK};

// Every entry equals its own index, so a slice tells its offset: palette 5 of four colours each
// must read 20, 21, 22, 23. A count of zero gives an empty list.
List up_to(int count) {
    List list;
    for (int i = 0; i < count; ++i) {
        list.push_back(i);
    }
    return list;
}

// The steps between the three bar colours depend on the edition as well as on the length: 24 lit
// is still palette 0 in one edition but already palette 1 in the other, which has palette 0 again
// at 27. At the lower end 10 gives palette 1 and 9 gives palette 2.
TEST(ScreenPaletteData, ColoursBarsByTheirLength) {
    struct Case {
        const char* edition;
        int lit, palette;
    };
    const Case cases[] = {{"belvan", 24, 0},
                          {"tarsel", 24, 1},
                          {"tarsel", 27, 0},
                          {"belvan", 10, 1},
                          {"tarsel", 9, 2}};
    for (const Case& c : cases) {
        const TestGame game = TestGameBuilder(c.edition).build();
        EXPECT_EQ(game->palettes().hp_bar_palette_index(c.lit), c.palette);
    }
    // Stores one bar with two colours and one with four. The pair is framed in white and black,
    // the four pass through unchanged, and a bar without a record falls back to PLAIN.
    const TestGame game =
        TestGameBuilder()
            .manifest("bar_palettes", parsed(R"({"exp": [1, 2], "hp_green": [1, 2, 3, 4]})"))
            .build();
    EXPECT_EQ(game->palettes().bar_palette("exp"), framed(1, 2));
    // A length of 48 leads to the colours stored as hp_green.
    EXPECT_EQ(game->palettes().hp_bar_palette(48), colors({1, 2, 3, 4}));
    EXPECT_EQ(game->palettes().bar_palette("hp_red"), PLAIN);
}

// A game without any records shows which accessors hide the lack of colours behind PLAIN and which
// report it with an empty palette. Code that calls the second group has to check for empty before
// it indexes, so moving an accessor from one group to the other changes what its callers must do.
TEST(ScreenPaletteData, TellsMissingColoursFromPlainOnes) {
    const TestGame none = TestGameBuilder("tarsel").build();
    for (const Palette& palette :
         {none->palettes().card_palette(0), none->palettes().card_badge_palette(),
          none->palettes().player_palette("tovan"), none->palettes().move_screen_palette(),
          none->palettes().battle_transition_palette(), none->palettes().mail_palette(0),
          none->palettes().battle_object_palette(0), none->palettes().battle_object_palette(4),
          none->palettes().battle_object_palette(8), none->palettes().stats_page_palette(1)}) {
        EXPECT_EQ(palette, PLAIN);
    }
    // Nothing is substituted for these, so a caller can tell that the colours are not stored.
    for (const Palette& palette :
         {none->palettes().text_bg_palette(), none->palettes().gender_screen_palette(),
          none->palettes().copyright_palette(), none->palettes().pc_palette(),
          none->palettes().battle_grayscale_palette(), none->palettes().velldex_palette("cursor"),
          none->palettes().pack_palette(0), none->palettes().presents_palette("object"),
          none->town_map().town_map_palette(0), none->cinema().credits_palette(0),
          none->minigames().slots_palette(0)}) {
        EXPECT_TRUE(palette.empty());
    }
    // A tint is a single colour and cannot be empty, so white stands for a missing one.
    EXPECT_EQ(none->palettes().stats_page_tint(1), WHITE);
}

TEST(ScreenPaletteData, PicksPalettesOutOfLists) {
    // The sizes set the limits tested below: 24 numbers are six palettes of four, 60 pocket codes
    // are four names of 15, and nine title numbers are two palettes with one number left over.
    const TestGame game =
        TestGameBuilder()
            .manifest("stats_screen_palettes",
                      parsed(R"({"pages": [[1,1,1,1], [2,2,2,2], [3,3,3,3]], "tints": [1, 2, 3]})"))
            .manifest("pack", Record{{"palettes", up_to(24)}, {"pocket_names", up_to(60)}})
            .manifest("title", Record{{"palettes", up_to(9)}, {"tilemap", List{1, 2}}})
            .manifest("battle_object_palettes", parsed(R"({"gray": [1, 2, 3, 4]})"))
            .build();
    // Pages count from one and wrap in both directions. With three pages stored, page 0 is the
    // third and page 4 is the first again.
    EXPECT_EQ(game->palettes().stats_page_palette(0), colors({3, 3, 3, 3})) << "pages go round";
    EXPECT_EQ(game->palettes().stats_page_palette(4), colors({1, 1, 1, 1}));
    // Tints count from one like the pages, so 2 is the second of the three.
    EXPECT_EQ(game->palettes().stats_page_tint(2), colors({2})[0]);
    // Palette 5 starts at 5 * 4 = 20 and uses up the last four numbers. Palette 6 would start at
    // 24, where the list ends, and is empty.
    EXPECT_EQ(game->palettes().pack_palette(5), colors({20, 21, 22, 23}));
    EXPECT_TRUE(game->palettes().pack_palette(6).empty());
    // The flag asks for another set, which the record lacks. The answer is empty and does not fall
    // back to the set that is there.
    EXPECT_TRUE(game->palettes().pack_palette(0, true).empty());
    // Name 3 starts at 3 * 15 = 45. Name 4 would start at 60, just past the end.
    EXPECT_EQ(game->texts().pack_pocket_name(3).front(), 45);
    EXPECT_TRUE(game->texts().pack_pocket_name(4).empty());
    // The ninth number does not fill a palette and is dropped.
    EXPECT_EQ(game->palettes().title_palettes("palettes").size(), 2u);
    EXPECT_EQ(game->texts().title_tilemap(), (Bytes{1, 2}));
    // A pair passed in by the caller is framed and used although a gray set is stored. Without
    // such a pair, as in the next check, the stored gray colours come out whole.
    EXPECT_EQ(game->palettes().battle_object_palette(1, {}, List{5, 6}), framed(5, 6));
    EXPECT_EQ(game->palettes().battle_object_palette(2), colors({1, 2, 3, 4}));
}

// Covers reading by run and name first and the patches laid over the same game afterwards. The
// order matters, because the patches change what menu_text and menu_description answer from then
// on.
TEST(TextData, ReadsTextsByRunAndName) {
    const TestGame game =
        TestGameBuilder()
            .section(RomCache::INTRO_TEXT, parsed(R"({"hello": "HI"})"))
            .manifest("menu_text", parsed(R"({"save": "SAVE", "descriptions": {"pack": "ITEMS"}})"))
            .manifest("special_text",
                      parsed(R"({"mom": {"b": "B", "a": "A"}, "battle": {"x": "hidden"}})"))
            .manifest("special_text_ram", parsed(R"({"name": 53248})"))
            .section(RomCache::NAME_INPUT_CHARS, parsed("[[[1, 2], [3]]]"))
            .section(RomCache::TEXT_BUFFERS, parsed("[100, 200]"))
            .build();
    EXPECT_EQ(game->texts().intro_text("hello"), "HI");
    EXPECT_EQ(game->texts().menu_text("save"), "SAVE");
    // The name exists, but it holds a nested record and no text, so it reads as empty. For the
    // same reason it is missing from the names of the menu run below.
    EXPECT_EQ(game->texts().menu_text("descriptions"), "");
    EXPECT_EQ(game->texts().special_text("mom", "a"), "A");
    EXPECT_EQ(game->texts().special_text("battle", "x"), "")
        << "a run that every cartridge has comes first";
    EXPECT_TRUE(game->texts().has_special_text("mom"));
    // Numbers use -1 for an unknown name, where texts use an empty string.
    EXPECT_EQ(game->texts().special_text_ram("name"), 53248);
    EXPECT_EQ(game->texts().special_text_ram("none"), -1);
    // The list is sorted and joins the runs that are always there with those found in the special
    // texts. Only mom is added here, since battle is already among the fixed ones and appears
    // once.
    EXPECT_EQ(game->texts().text_runs(), (Texts{"battle", "day_care", "intro", "mart", "menu",
                                                "mom", "move_deleter", "name_rater"}));
    EXPECT_EQ(game->texts().text_names("menu"), (Texts{"save"}));
    // Names come out in alphabetical order, although the record has b before a.
    EXPECT_EQ(game->texts().text_names("mom"), (Texts{"a", "b"}));
    EXPECT_EQ(game->texts().name_input_chars(0), (std::vector<Bytes>{{1, 2}, {3}}));
    // The answer is the position of the address in the stored list: 200 stands second, which is 1.
    // An address that is not in the list gives -1.
    EXPECT_EQ(game->texts().string_buffer_for_address(200), 1);
    EXPECT_EQ(game->texts().string_buffer_for_address(300), -1);

    ASSERT_TRUE(game.texts().patch("menu", "save", "mod", "KEEP"));
    // The patch is accepted, yet menu_text still answers with nothing for this name further down:
    // a patch can reword a stored menu text but cannot add one.
    ASSERT_TRUE(game.texts().patch("menu", "new", "mod", "NEW"));
    // Descriptions are stored inside the menu texts but are patched under a run of their own.
    ASSERT_TRUE(game.texts().patch("menu_description", "pack", "mod", "THINGS"));
    EXPECT_EQ(game->texts().menu_text("save"), "KEEP");
    EXPECT_EQ(game->texts().menu_text("new"), "");
    EXPECT_EQ(game->texts().menu_description("pack"), "THINGS");
    EXPECT_EQ(game->texts().menu_description("exit"), "");
}

// Reads many small records at once, with stress on where counting starts and on entries of the
// wrong kind. The egg bytes are laid out first because the list is copied into a record when the
// builder receives it.
TEST(HouseholdData, ReadsSmallLists) {
    // The bytes that matter are the species at 0, the level at 31 and the nickname from 48 on. The
    // name is the single letter 0x80, read as A, and the 0x50 behind it ends the text.
    List egg(59, Value(0x50));
    egg[0] = 172;
    egg[31] = 5;
    egg[48] = 0x80;
    const TestGame game =
        TestGameBuilder("quenloe")
            .manifest("vellcenter_pc", parsed(R"({"rows": {"a": "A"}, "players_rows": {"a": "B"},
                                          "lists": [[1, 2], 3], "texts": {"t": "T"}})"))
            .manifest("decorations", parsed(R"({"attributes": [{"type": 1}], "names": ["BED"],
                                                "ids": [7]})"))
            .manifest("mom_phone", parsed(R"({"items_1": [{"cost": 1}], "items_2":
                                              [{"cost": 2}, {"cost": 3}], "doll_script": {"bank": 4}})"))
            .manifest("hollick_ratings", parsed(R"({"counts": "C", "ratings": [{}]})"))
            .manifest("glyvane_words", parsed(R"(["AB", "CD"])"))
            .manifest("odd_eggs", List{Record{{"bytes", egg}}, Record{{"bytes", List{1}}}})
            .build();
    EXPECT_EQ(game->household().vellcenter_pc_row("a"), "A");
    EXPECT_EQ(game->household().vellcenter_pc_row("a", true), "B");
    // The second entry is a plain number instead of a list. It becomes an empty list and is not
    // skipped, so later lists would keep their positions.
    EXPECT_EQ(game->household().vellcenter_pc_lists(), (std::vector<Numbers>{{1, 2}, {}}));
    EXPECT_EQ(int_of(game->household().decoration(0), "type"), 1);
    EXPECT_EQ(game->household().decoration_name_part(0), "BED");
    // Only one id is stored, so flag 1 finds none and the answer is 0.
    EXPECT_EQ(game->household().decoration_id_for_flag(1), 0);
    // Set 0 counts the two entries of items_2, while set 2 in the next check takes its entry from
    // items_1.
    EXPECT_EQ(game->household().mom_item_count(0), 2);
    EXPECT_EQ(int_of(game->household().mom_item(2, 0), "cost"), 1);
    EXPECT_EQ(int_of(game->household().mom_phone_script(true), "bank"), 4);
    EXPECT_EQ(game->household().hollick_pc_text("counts"), "C");
    EXPECT_EQ(game->household().hollick_ratings().size(), 1u);
    // Words count from one: 1 is the first word and 0 is no word.
    EXPECT_EQ(game->household().glyvane_word(1), "AB");
    EXPECT_EQ(game->household().glyvane_word(0), "");
    const auto mon = game->household().odd_egg_mon(0);
    // Stops the test here if there is no mon, since the checks below look inside it.
    ASSERT_TRUE(mon);
    EXPECT_EQ(mon->species, 172);
    EXPECT_EQ(mon->level, 5);
    EXPECT_EQ(mon->nickname, "A");
    // A record of one byte is too short to hold a mon, so nothing is returned.
    EXPECT_FALSE(game->household().odd_egg_mon(1));
}

// Gives one game just enough film, trade and credits records to show how each is looked up, and
// which has-checks still say no.
TEST(CinemaData, ReadsFilmsAndCredits) {
    const TestGame game =
        TestGameBuilder("quenloe")
            .manifest("intro_movie", parsed(R"({"maps": ["a"], "palettes": {"a": [1]}})"))
            .manifest("trade_anim", parsed(R"({"shapes": {"link_cable": [12, 3]},
                                               "info_text": [[1], [2, 3]], "buffers": {"name": 9}})"))
            .manifest("credits", Record{{"script", List{1, 255}},
                                        {"strings", List(1, List{7})},
                                        {"staff", 3},
                                        {"scene_palettes", 3},
                                        {"palettes", up_to(24)},
                                        {"frames", up_to(8)}})
            .file(RomCache::tile("intro_a"), {5})
            .build();
    EXPECT_TRUE(game->cinema().has_intro_movie());
    // The record only lists the map's name. The single entry matches the one byte of the file
    // intro_a.
    EXPECT_EQ(game->cinema().intro_map("a").size(), 1u);
    EXPECT_EQ(game->cinema().intro_palette("a"), colors({1}));
    EXPECT_FALSE(game->cinema().has_bc_intro());
    // Some trade records are present but not enough for this check, while the gen1 accessors below
    // still read from them.
    EXPECT_FALSE(game->cinema().has_trade_anim());
    EXPECT_EQ(game->cinema().gen1_trade_tilemap_shape("link_cable"), (Size{12, 3}));
    EXPECT_EQ(game->cinema().gen1_trade_tilemap_shape("none"), (Size{0, 0}));
    EXPECT_EQ(game->cinema().gen1_trade_info_lines().at(1), (Bytes{2, 3}));
    EXPECT_EQ(game->cinema().gen1_trade_buffer("name"), 9);
    EXPECT_EQ(game->cinema().credits_script(), (Bytes{1, 255}));
    EXPECT_EQ(game->cinema().credits_string(0), (Bytes{7}));
    EXPECT_EQ(game->cinema().credits_index("staff"), 3);
    EXPECT_EQ(game->cinema().credits_index("copyright"), -1);
    EXPECT_EQ(game->cinema().credits_string_column(0), -1);
    // Each scene has three palettes of four colours, so scene 1 starts at 12. Index 5 is beyond
    // the three and is held at the last one, 12 + 2 * 4 = 20.
    EXPECT_EQ(game->cinema().credits_palette(1, 5), colors({20, 21, 22, 23}))
        << "the backdrop's last";
    // Scene 2 would start at 24, the end of the list. Unlike the palette index, the scene is not
    // held at the last one.
    EXPECT_TRUE(game->cinema().credits_palette(2).empty());
    // Each frame takes four entries, so frame 1 begins at 4. The eight entries end before frame 2,
    // which gives -1.
    EXPECT_EQ(game->cinema().credits_frame_block(1, 0), 4);
    EXPECT_EQ(game->cinema().credits_frame_block(2, 0), -1);
}

TEST(MinigameData, ReadsMachinesAndTheTrain) {
    // Builds a game whose train layers have the given sizes, so that each check changes one size
    // alone.
    const auto train = [](int bg, int fg) {
        return TestGameBuilder()
            .manifest("magnet_train", Record{{"bg", up_to(bg)}, {"fg", up_to(fg)}})
            .build();
    };
    // The background must have 36 entries, as one more is refused. The foreground needs 80, as one
    // fewer is refused.
    EXPECT_TRUE(train(36, 80)->minigames().has_magnet_train());
    EXPECT_FALSE(train(37, 80)->minigames().has_magnet_train());
    EXPECT_FALSE(train(36, 79)->minigames().has_magnet_train());

    const TestGame game =
        TestGameBuilder()
            .manifest("slots", Record{{"palettes", up_to(64)}, {"reels", List(1, List{1, 2})}})
            .manifest("glyvane_puzzle", parsed(R"({"palette": [1, 2, 3, 4]})"))
            .file(RomCache::tile("glyvane_puzzle_frame"), {1})
            .build();
    EXPECT_TRUE(game->minigames().has_slots());
    // The 64 numbers are 16 palettes of four. The last starts at 15 * 4 = 60, and number 16 is
    // empty.
    EXPECT_EQ(game->minigames().slots_palette(15), colors({60, 61, 62, 63}));
    EXPECT_TRUE(game->minigames().slots_palette(16).empty());
    EXPECT_EQ(game->minigames().slots_reel(0), (Bytes{1, 2}));
    EXPECT_TRUE(game->minigames().slots_reel(1).empty());
    EXPECT_FALSE(game->minigames().has_card_flip());
    // This game has both a palette record and a frame file for the puzzle.
    EXPECT_TRUE(game->minigames().has_glyvane_puzzle());
    EXPECT_EQ(game->minigames().glyvane_puzzle_indices("frame").size(), 1u);
}

// A diploma may be stored as tilemap pages or as strings, and either form counts as having one.
// The two games hold one form each.
TEST(LinkData, TellsWhichScreensThereAre) {
    const TestGame second =
        TestGameBuilder("quenloe")
            .manifest("diploma", parsed(R"({"page1": [1], "page2": [2]})"))
            .manifest("mystery_gift", parsed(R"({"items": [5], "decos": [6, 7]})"))
            .manifest("link_border", parsed(R"({"tiles": 4, "screen": [9]})"))
            .manifest("other_player_link_mode", 53000)
            .build();
    EXPECT_TRUE(second->link().has_diploma());
    EXPECT_EQ(second->link().diploma_tilemap(2), (Bytes{2}));
    EXPECT_TRUE(second->link().has_mystery_gift());
    // The flag chooses the decorations, which have two entries, and not the single item.
    EXPECT_EQ(second->link().mystery_gift_table(true).size(), 2u);
    EXPECT_TRUE(second->link().has_link_border());
    EXPECT_EQ(second->link().link_border_tilemap("screen"), (Bytes{9}));
    // This record is a bare number and no object. Without it, as in the second game, the address
    // is -1.
    EXPECT_EQ(second->link().other_player_link_mode_address(), 53000);

    const TestGame first = TestGameBuilder("tarsel")
                               .manifest("diploma", parsed(R"({"strings": [[1], [2]]})"))
                               .manifest("printer_strings", parsed(R"({"press_b": "B"})"))
                               .build();
    EXPECT_TRUE(first->link().has_diploma());
    // This diploma consists of strings, so asking for a tilemap gives an empty one even though
    // has_diploma is true.
    EXPECT_TRUE(first->link().diploma_tilemap(1).empty());
    EXPECT_EQ(first->link().gen1_diploma_strings().size(), 2u);
    EXPECT_EQ(first->link().printer_status_string("press_b"), "B");
    EXPECT_FALSE(first->link().has_link_border());
    EXPECT_EQ(first->link().other_player_link_mode_address(), -1);
}

// Both games read the same map record, so differing answers come from the edition alone. Places 0
// and 2 share their codes and their packed position, while place 1 has a different name.
TEST(TownMapData, NamesPlaces) {
    const Value map = parsed(R"({
        "landmarks": [{"x": 8, "y": 9, "codes": [128, 129], "packed": 5},
                      {"codes": [128], "packed": 5}, {"codes": [128, 129], "packed": 5}],
        "palette_map": [33, 7], "palettes": [1, 2, 3, 4], "cards": {"phone": [3]}})");
    const TestGame first = TestGameBuilder("tarsel").manifest("town_map", map).build();
    EXPECT_EQ(first->town_map().landmark_name(0), "AB");
    EXPECT_EQ(first->town_map().landmark_name(3), "");
    // Place 0 has x and y and place 2 has none, yet they match, so the comparison rests on the
    // name and the packed position.
    EXPECT_EQ(first->town_map().area_landmark(2), 0) << "the same name at the same place";
    EXPECT_EQ(first->town_map().area_landmark(1), 1);
    // A number past the list is handed back unchanged.
    EXPECT_EQ(first->town_map().area_landmark(9), 9);
    // Number and location differ, so the answer tells which was used. The first game goes by
    // number 2, which area_landmark turns into 0; the second goes by location 1.
    Gen2WorldMap place;
    place.number = 2;
    place.location = 1;
    EXPECT_EQ(first->town_map().map_landmark(&place), 0);
    EXPECT_EQ(first->town_map().map_landmark(nullptr), 0);

    const TestGame second = TestGameBuilder("belvan").manifest("town_map", map).build();
    EXPECT_EQ(second->town_map().map_landmark(&place), 1);
    EXPECT_EQ(second->town_map().area_landmark(2), 2);
    // Two palettes share a byte, low half first: 33 is 0x21, so tile 0 has palette 1 and tile 1
    // has palette 2. Tile 96 lies far past the two stored bytes and gets 0.
    EXPECT_EQ(second->town_map().town_map_palette_of(0), 1);
    EXPECT_EQ(second->town_map().town_map_palette_of(1), 2);
    EXPECT_EQ(second->town_map().town_map_palette_of(96), 0);
    EXPECT_EQ(second->town_map().town_map_palette(0, true), colors({1, 2, 3, 4}));
    EXPECT_EQ(second->town_map().vellgear_card("phone"), (Bytes{3}));
}

} // namespace
} // namespace tavrel
