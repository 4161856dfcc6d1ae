/*
 * Draws whole screens from small games and reads them back cell by cell, so that a misplaced tile,
 * word or cursor shows up as a wrong code at a known place. Where a page needs tiles of its own,
 * letters(name, first, count) numbers them from first upwards, and code_at() and reads() look for
 * those codes or for words in the shades drawn. Pages that give layers are painted in numbered()
 * colours, which seen() flattens and turns back into shades. The films are drawn from imported
 * cartridges instead, and their pictures are compared with one another.
 */
#include <gtest/gtest.h>

#include "cartridge_kit/imported_cartridge.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/render/menu/party_page.h"
#include "game/render/page/creatures/stats_page.h"
#include "game/render/page/films/title_page.h"
#include "game/render/page/films/trade_movie_page.h"
#include "game/render/page/games/glyvane_pages.h"
#include "game/render/page/gen1_trainer_card_page.h"
#include "game/render/page/services/service_page.h"
#include "game/render/page/services/start_menu_page.h"
#include "game/render/page/town_map_page.h"
#include "game/render/picture/object_painter.h"
#include "tests/render/page_cells.h"

namespace tavrel {
namespace {

// Codes of the full arrow, which marks the row the cursor is on, and of the hollow one, which
// marks a value already chosen.
constexpr int CURSOR = 237, HOLLOW = 236;

/// A picture in which each shade is a colour of its own, read back as the shade.
Palette numbered(int colors = 4) {
    // Colour i has a red of i / 255, so a pixel painted with it has i in its red byte. Pages that
    // draw letters and frames need numbered(256), since their codes go far beyond the four shades
    // of the default.
    Palette palette;
    for (int i = 0; i < colors; ++i) {
        palette.push_back({static_cast<float>(i) / 255.F, 0, 0, 1});
    }
    return palette;
}

// Takes the red byte alone and drops the other channels, so the result means something just for
// pictures painted with numbered() colours.
PixelBuffer shades_of(const Picture& picture) {
    PixelBuffer shades(picture.width, picture.height);
    for (std::size_t i = 0; i < picture.pixels.size(); ++i) {
        shades.pixels[i] = picture.pixels[i].r;
    }
    return shades;
}

/// Layers over a clear screen, in shades, if their palette is numbered().
PixelBuffer seen(const std::vector<Layer>& layers) {
    // The screen is 160 by 144 pixels, which is 20 by 18 cells of eight pixels. The last cell is
    // therefore {19, 17}.
    return shades_of(flatten({160, 144, {}, layers}));
}

TEST(TrainerCardPage, ShowsFiguresAndLeaders) {
    // The status and the leaders both take the codes 41 to 126, as one side of the card is shown
    // at a time. A code there tells the place within a sheet and not which of the two sheets it
    // came from.
    const TestGame game = PageGame()
                              .letters("card_frame", 35, 6)
                              .letters("card_pic_male", 1, 35)
                              .letters("card_right_corner", 60, 1)
                              .letters("card_status", 41, 86)
                              .letters("card_leaders", 41, 86)
                              .build();
    const auto page = Gen2TrainerCardPage::from_data(*game, false);
    ASSERT_TRUE(page);
    // The figures are short on purpose, to show the padding: the id 42 is filled with zeros to
    // five digits, the 7 hours with blanks to four places, and the 5 minutes with a zero to two.
    TrainerCard card{
        .name = "MIRA", .id = 42, .money = 999999, .caught = 12, .hours = 7, .minutes = 5};
    card.colon = false;
    PixelBuffer drawn = page->draw(card);
    EXPECT_TRUE(reads(drawn, {7, 2}, "MIRA"));
    EXPECT_TRUE(reads(drawn, {5, 4}, "00042"));
    EXPECT_TRUE(reads(drawn, {7, 6}, "¥999999"));
    EXPECT_EQ(code_at(drawn, {14, 1}), 1) << "the player's picture";
    EXPECT_EQ(code_at(drawn, {17, 6}), 60) << "the card's corner takes a tile of it";
    EXPECT_EQ(code_at(drawn, {2, 8}), 41);
    // The twelve caught creatures are already in the card, but their row stays blank until
    // has_velldex is set below.
    EXPECT_TRUE(reads(drawn, {2, 10}, "    ")) << "no index yet";
    EXPECT_TRUE(reads(drawn, {11, 12}, "   7 05"));
    EXPECT_EQ(code_at(drawn, {18, 15}), CURSOR);
    card.has_velldex = card.colon = true;
    drawn = page->draw(card);
    EXPECT_TRUE(reads(drawn, {15, 10}, " 12"));
    // The hours take columns 11 to 14, so the colon stands in column 15. It is the sixth tile of
    // the status, 41 + 5, and with colon unset the same cell was read as a blank above.
    EXPECT_EQ(code_at(drawn, {15, 12}), 46);

    drawn = page->draw(card, Gen2TrainerCardPage::Side::LEADERS);
    // Codes count from the sheet's first, 41: this is its tile 80, the next its tile 4 and the
    // last its tile 50.
    EXPECT_EQ(code_at(drawn, {2, 8}), 121);
    EXPECT_EQ(code_at(drawn, {2, 11}), 45) << "below the four tiles of the first row";
    EXPECT_EQ(code_at(drawn, {6, 13}), 91);
    // A game without the card's tiles gives no page at all, so callers have to check the pointer
    // before they draw.
    EXPECT_EQ(Gen2TrainerCardPage::from_data(*PageGame().build(), false), nullptr);
}

TEST(TrainerCardPage, ShowsBadgesInTheFirstGeneration) {
    const TestGame game = PageGame("tarsel")
                              .letters("badge_faces", 32, 64)
                              .letters("trainer_card_names", 96, 23)
                              .letters("trainer_card_box", 119, 9)
                              .letters("badge_numbers", 216, 8)
                              .build();
    // The same factory serves both generations: for this game it gives a card with the layout of
    // the first.
    const auto page = Gen2TrainerCardPage::from_data(*game, false);
    ASSERT_TRUE(page);
    TrainerCard card{.name = "MIRA", .money = 3000, .hours = 123, .minutes = 3};
    // Badges count from 0, so this is the second leader's.
    card.badges[1] = true;
    const PixelBuffer drawn = page->draw(card);
    EXPECT_TRUE(reads(drawn, {8, 4}, "¥3000", 1));
    EXPECT_TRUE(reads(drawn, {9, 6}, "123", 1));
    EXPECT_TRUE(reads(drawn, {13, 6}, "03", 1));
    EXPECT_EQ(code_at(drawn, {2, 11}), 216);
    EXPECT_EQ(code_at(drawn, {3, 11}), 96) << "the first leader's name";
    EXPECT_EQ(code_at(drawn, {7, 11}), 0) << "the second has lost";
    // The 64 tiles of the faces make eight for each of the eight badges. The second lot begins at
    // 32 + 8 = 40, and the badge is four tiles further on, at 44.
    EXPECT_EQ(code_at(drawn, {7, 12}), 44) << "and gave a badge";
    EXPECT_EQ(code_at(drawn, {0, 10}), 127) << "the card's ground";

    // One row for each badge and one number for each quarter of it. The fourth badge is the one
    // row whose quarters differ, so it alone would show quarters taken in the wrong order.
    const int palettes[][4] = {{16, 16, 16, 16}, {34, 34, 34, 34}, {24, 24, 24, 24},
                               {16, 18, 34, 24}, {18, 18, 18, 18}, {24, 24, 24, 24},
                               {18, 18, 18, 18}, {34, 34, 34, 34}};
    for (int badge = 0; badge < 8; ++badge) {
        for (int quarter = 0; quarter < 4; ++quarter) {
            EXPECT_EQ(Gen1TrainerCardPage::badge_palette(badge, quarter), palettes[badge][quarter])
                << badge;
        }
    }
}

// Gives back the unfinished game, so that a test can add records of its own before build(). Some
// ranges overlap: 49 to 52 belong to the stats tiles as well as to the balls, so a code alone does
// not tell the piece.
PageGame stats_game(const char* id) {
    PageGame game(id);
    game.letters("stats_tiles", 49, 17)
        .letters("exp_bar", 85, 9)
        .letters("enemy_hud", 108, 4)
        .letters("player_hud", 115, 6)
        .letters("battle_hud_1", 109, 3)
        .letters("battle_hud_2", 115, 6)
        .letters("stats_p", 114, 1)
        .letters("battle_balls", 49, 4);
    return game;
}

// Values chosen so that each is easy to find on the page: few HP out of many, one type, one move
// and a speed unlike the other figures. The species number is left alone; a test that needs a
// palette sets it.
StatsPageMon otter() {
    StatsPageMon mon{.dex_number = 7, .species_name = "OTTER", .nickname = "PIP", .level = 99};
    mon.hp = 5;
    mon.max_hp = 123;
    mon.types = {"WATER"};
    mon.ot_id = 42;
    mon.caught_data = 128;
    mon.moves = {{"SPLASH", 4, 40}};
    mon.stats[Stat::SPEED] = 77;
    return mon;
}

TEST(StatsPage, TellsOfACreatureOnThreePages) {
    const TestGame game = stats_game("quenloe").build();
    const auto page = Gen2StatsScreenPage::from_data(*game);
    ASSERT_TRUE(page);
    StatsPageMon mon = otter();
    // The low digit decides what is told. At 3 the page says "#RUS"; at 0, with the high digit
    // still 1, it says "OK" and adds a mark beside the picture.
    mon.vellrus = 0x13;
    PixelBuffer drawn = page->draw({mon});
    EXPECT_TRUE(reads(drawn, {10, 0}, "007"));
    EXPECT_EQ(code_at(drawn, {14, 0}), 110);
    EXPECT_TRUE(reads(drawn, {15, 0}, "99"));
    EXPECT_TRUE(reads(drawn, {8, 2}, "PIP"));
    EXPECT_TRUE(reads(drawn, {1, 10}, "  5"));
    EXPECT_TRUE(reads(drawn, {1, 13}, "#RUS"));
    // Each page has a square two cells wide and the row of them ends before column 19. Three pages
    // begin at 19 - 6 = 13, and the five further down at 19 - 10 = 9.
    EXPECT_EQ(code_at(drawn, {13, 5}), 58) << "the open page is the first of three";
    EXPECT_EQ(code_at(drawn, {15, 5}), 54);
    EXPECT_EQ(code_at(drawn, {12, 6}), 113);
    mon.vellrus = 0x10;
    drawn = page->draw({mon});
    EXPECT_EQ(code_at(drawn, {8, 8}), 242) << "it has got over it";
    EXPECT_TRUE(reads(drawn, {6, 13}, "OK"));

    drawn = page->draw({mon, 2});
    EXPECT_TRUE(reads(drawn, {8, 10}, "SPLASH"));
    EXPECT_EQ(code_at(drawn, {12, 11}), 62);
    EXPECT_TRUE(reads(drawn, {15, 11}, " 4"));
    // Moves stand two rows apart from row 10, so this is the second slot, which is empty.
    EXPECT_TRUE(reads(drawn, {8, 12}, "-"));

    drawn = page->draw({mon, 3});
    EXPECT_TRUE(reads(drawn, {2, 10}, "00042"));
    EXPECT_EQ(code_at(drawn, {9, 13}), 245) << "a girl has caught it";
    EXPECT_TRUE(reads(drawn, {17, 17}, " 77"));

    // Two of the four must leave no trace: the text in row 7 would lie on the creature's part of
    // the page, and column 20 is one past the last. The divider in column 5 runs down to the
    // bottom row.
    const StatsPlacement placements[] = {
        {"HI", {3, 9}}, {"NO", {3, 7}}, {.divider = 5}, {.divider = 20}};
    drawn = page->draw({mon, 4, 5, placements});
    EXPECT_TRUE(reads(drawn, {3, 9}, "HI"));
    EXPECT_EQ(code_at(drawn, {3, 7}), 98) << "a mod's page begins below the creature";
    EXPECT_EQ(code_at(drawn, {5, 17}), 49);
    EXPECT_EQ(code_at(drawn, {9, 5}), 54) << "the first of five";

    mon.egg = true;
    mon.egg_steps = 5;
    // Page two is asked for, yet the egg's own words come: being an egg goes before the page
    // number.
    EXPECT_TRUE(reads(page->draw({mon, 2}), {1, 13}, "to hatch soon!"));
}

TEST(StatsPage, HasTwoPagesInTheFirstGeneration) {
    PageGame cartridge = stats_game("tarsel");
    constexpr int RED = 31;
    // The species gets a palette whose first colour is full red, the lowest five bits of a colour
    // word. The check of the background below depends on it.
    cartridge.builder().species(7, {{"palette", Record{{"colors", List{RED, 0, 0, 0}}}}});
    const TestGame game = cartridge.build();
    const auto page = Gen2StatsScreenPage::from_data(*game);
    ASSERT_TRUE(page);
    const StatsPageMon mon = otter();
    PixelBuffer drawn = page->draw({mon});
    EXPECT_TRUE(reads(drawn, {9, 1}, "PIP", 1));
    EXPECT_TRUE(reads(drawn, {16, 6}, "OK", 1));
    EXPECT_TRUE(reads(drawn, {11, 10}, "WATER", 1));
    // The creature has one type, so the row for a second stays empty.
    EXPECT_EQ(code_at(drawn, {10, 11}), 0);
    EXPECT_TRUE(reads(drawn, {7, 14}, "77", 1));
    EXPECT_EQ(code_at(drawn, {12, 17}), 111) << "the arrow of the line round the owner";
    drawn = page->draw({mon, 2});
    // The second page has the species' name in the cell where the first page has the nickname.
    EXPECT_TRUE(reads(drawn, {9, 1}, "OTTER", 1));
    EXPECT_TRUE(reads(drawn, {15, 10}, "4/40", 1));
    // Moves begin in row 10 and take two rows each, so row 16 is the fourth slot, without a move.
    EXPECT_TRUE(reads(drawn, {11, 16}, "--", 1));

    StatsPageMon pale = mon;
    pale.species = 7;
    // Makes sure that the palette's own first colour is not white. Otherwise the next check would
    // pass even if the page let the creature keep it as its ground.
    ASSERT_NE(game->creatures().palette(7).front(), WHITE);
    EXPECT_EQ(page->picture({pale}).at(8, 0), pixel_of(WHITE)) << "it stands on the page";

    const PixelBuffer wide(56, 56, 3);
    drawn = page->draw({.mon = pale, .page = 2, .animation = &wide});
    // The picture's left edge is at pixel 8, so this is the last pixel of its 56 by 56: 8 + 55 =
    // 63 across and 55 down. A line of text cleared one cell too far to the left would wipe it
    // out.
    EXPECT_EQ(drawn.at(63, 55), 3) << "no blank of the words beside it lies over it";
}

TEST(PartyPage, IsDrawnAnewWhenItHasChanged) {
    const TestGame game = stats_game("quenloe").build();
    const auto page = Gen2PartyPage::from_data(*game, 0);
    ASSERT_TRUE(page);
    page->reset({{.name = "PIP", .level = 5, .hp = 5, .max_hp = 10}}, 0);
    // This picture is held on to for the whole test. The first comparison is of the shared
    // pictures themselves, without looking inside; the later ones compare what is drawn.
    const SharedPicture first = page->render({.cursor = 0});
    page->advance(0);
    EXPECT_EQ(page->render({.cursor = 0}), first) << "its icon has not moved yet";
    EXPECT_NE(*page->render({.cursor = 1}), *first);
    page->reset({{.name = "PIPPA", .level = 5, .hp = 5, .max_hp = 10}}, 0);
    EXPECT_NE(*page->render({.cursor = 0}), *first);
}

TEST(MenuPage, KeepsMenusThatStay) {
    const TestGame game = PageGame().build();
    const auto page = Gen2MenuPage::from_data(*game, 0);
    ASSERT_TRUE(page);
    const Gen2MenuBox box = Gen2MenuBox::yes_no();
    const MenuContent yes{.items = {"YES", "NO"}, .cursor = 0},
        no{.items = {"YES", "NO"}, .cursor = 1};
    const Palette colors = numbered(256);
    // Both menus are drawn before either is asked for again, so making the second must leave the
    // first as it was. They differ in nothing but the cursor.
    const Layer first = page->layer(box, yes, colors), second = page->layer(box, no, colors);
    EXPECT_EQ(page->layer(box, yes, colors), first);
    EXPECT_EQ(page->layer(box, no, colors), second);
    EXPECT_NE(*first.picture, *second.picture);
    EXPECT_NE(*page->layer(box, yes).picture, *first.picture) << "in other colours";
}

TEST(StartMenuPage, ListsItsRows) {
    const TestGame game = PageGame().build();
    const auto page = Gen2StartMenuPage::from_data(*game, 0);
    ASSERT_TRUE(page);
    page->palette = numbered(256);
    // Rows are two cells high, so the bottom is 2 * rows + 1: none gives 1, and the two rows below
    // give 5. Nine would give 19, which is held to 17, the last row of the screen.
    EXPECT_EQ(Gen2StartMenuPage::list_box(9).bottom, 17);
    EXPECT_EQ(Gen2StartMenuPage::list_box(9, true).bottom, 17);
    EXPECT_EQ(Gen2StartMenuPage::list_box(0).bottom, 1);

    Gen2StartMenuPage::List list{.labels = {"PACK", "EXIT"}, .cursor = 1};
    EXPECT_EQ(code_at(seen(page->list(list)), {19, 5}), CellMap::BOTTOM_RIGHT);
    // Three entries are counted but two labels are shown, so an arrow takes the place of the
    // frame's corner.
    list.count = 3;
    EXPECT_EQ(code_at(seen(page->list(list)), {19, 5}), Gen2MenuPage::DOWN_ARROW_CODE)
        << "there is more";
    // A count of 0 does not empty the list: its labels are still drawn.
    list.count = 0;
    list.description = "Leave\nthis menu";
    list.safari = {.steps = 5, .balls = 7, .steps_label = "/500", .balls_label = "BALL×"};
    PixelBuffer drawn = seen(page->list(list));
    EXPECT_TRUE(reads(drawn, {11, 4}, "▶EXIT"));
    EXPECT_TRUE(reads(drawn, {0, 15}, "this menu"));
    EXPECT_TRUE(reads(drawn, {1, 1}, "  5/500"));
    // The label's fifth letter would stand in column 5, but the number's three places begin there,
    // and 7 leaves the first two blank.
    EXPECT_TRUE(reads(drawn, {1, 3}, "BALL")) << "a blank stands before few balls";
    EXPECT_TRUE(reads(drawn, {5, 3}, "  7"));
    // The safari figures go before the contest is set, as both use the upper left of the screen.
    list.safari = {};
    list.contest = Gen2StartMenuPage::Contest();
    drawn = seen(page->list(list));
    EXPECT_TRUE(reads(drawn, {8, 1}, "None"));
    EXPECT_TRUE(reads(drawn, {11, 6}, "▶EXIT")) << "the list begins lower";
}

TEST(StartMenuPage, AsksAndSetsOptions) {
    const TestGame game = PageGame().build();
    const auto page = Gen2StartMenuPage::from_data(*game, 0);
    ASSERT_TRUE(page);
    page->palette = numbered(256);
    PixelBuffer drawn =
        seen(page->save({.player = "MIRA", .badges = 3, .hours = 7, .minutes = 5, .cursor = 1}));
    EXPECT_TRUE(reads(drawn, {17, 4}, " 3"));
    EXPECT_TRUE(reads(drawn, {5, 6}, "    ")) << "without an index";
    EXPECT_TRUE(reads(drawn, {13, 8}, "  7:05"));
    EXPECT_TRUE(reads(drawn, {1, 10}, "▶NO"));

    const Gen2StartMenuPage::Option rows[] = {{"TEXT SPEED", "123456789"}, {"CANCEL", ""}};
    drawn = seen({page->options(rows, 1)});
    EXPECT_TRUE(reads(drawn, {10, 3}, ":1234567"));
    // The colon is in column 10 and the value runs from column 11, so its eighth letter is in 18
    // and the ninth would fall on the frame in column 19.
    EXPECT_EQ(code_at(drawn, {19, 3}), 124) << "a value of nine letters is cut";
    EXPECT_EQ(code_at(drawn, {1, 4}), CURSOR);

    // The value has a blank before each choice, and the columns 1 and 6 point at those blanks, so
    // an arrow covers no letter. The second choice is set, which puts the hollow arrow in column
    // 6.
    const Gen2StartMenuPage::Gen1Option gen1[] = {{"TEXT SPEED", " FAST MEDIUM", {1, 6}, 1},
                                                  {"CANCEL", {}, {1}, 0, true}};
    drawn = seen({page->gen1_options(gen1, 1)});
    EXPECT_EQ(code_at(drawn, {6, 3}), HOLLOW);
    EXPECT_TRUE(reads(drawn, {1, 16}, "▶CANCEL"));
}

TEST(ServicePage, StacksWhatItShows) {
    const TestGame game = PageGame().build();
    const auto page = Gen2WorldServicePage::from_data(*game, 0);
    ASSERT_TRUE(page);
    page->palette = numbered(256);
    EXPECT_TRUE(page->layers({}).empty());

    Gen2WorldServicePage::View view;
    view.menu = {Gen2MenuBox::from_coords(0, 0, 9, 13, Gen2MenuBox::STATICMENU_CURSOR),
                 {.items = {"ONE", "TWO"}, .cursor = 0}};
    view.marks = {{15, 1}}; // there is no ball to draw
    view.message = "WHAT NOW?";
    // The menu reaches down to row 13 and the message begins in row 12, so they overlap by two
    // rows. With over_textbox set, the same rows show the menu's side instead.
    EXPECT_EQ(code_at(seen(page->layers(view)), {1, 12}), 122) << "the band covers the menu";
    view.menu->box.over_textbox = true;
    // A note's lines are placed from its own corner: the box at {12, 2} and the line at {1, 1}
    // give the cell {13, 3}.
    view.note = {{12, 2, 6, 3}, {{"7", {1, 1}}}};
    const PixelBuffer drawn = seen(page->layers(view));
    EXPECT_EQ(code_at(drawn, {0, 12}), 124);
    EXPECT_TRUE(reads(drawn, {13, 3}, "7"));
    EXPECT_EQ(page->message_note("ONE\nTWO", {0, 14, 20, 4}).lines.size(), 1u);

    const PixelBuffer print = shades_of(page->box_print("WAITING\nLONG"));
    EXPECT_TRUE(reads(print, {1, 9}, "LONG"));
    EXPECT_EQ(code_at(print, {0, 17}), 124) << "the paper goes on";
}

TEST(TownMapPage, FramesTheRegionsAndTheGear) {
    PageGame tiles;
    tiles.letters("town_map", 0, 48).letters("vellgear", 48, 46).letters("fly_map_label", 200, 6);
    // A card needs 240 cells, twelve rows of twenty. The clock's is one cell short, and that is
    // enough for the gear to have no cards at all.
    tiles.builder().manifest("town_map", Record{{"cards", Record{{"radio", List(240, 9)},
                                                                 {"phone", List(240, 9)},
                                                                 {"clock", List(239, 9)}}}});
    const TestGame game = tiles.build();
    const auto page = Gen2TownMapPage::from_data(*game, 0);
    ASSERT_TRUE(page);
    EXPECT_FALSE(page->has_cards()) << "one of them is too short";

    using Kind = Gen2TownMapPage::Kind;
    // A region fills the whole screen, 20 * 18 = 360 cells. In the name the first 31 breaks the
    // line, while the second is drawn as it stands.
    const Bytes region(360, 5);
    const Bytes name = {0x80, 31, 0x81, 31};
    CellMap map = page->map(Kind::TOWN_MAP, region, name);
    EXPECT_EQ(map.at({9, 0}), 0x80);
    EXPECT_EQ(map.at({9, 1}), 0x81) << "the name goes on below";
    EXPECT_EQ(map.at({10, 1}), 31) << "once";
    EXPECT_EQ(map.at({19, 17}), 5);
    map = page->map(Kind::GEAR_CARD, region, name, {.phone = true});
    EXPECT_EQ(map.at({2, 0}), 79);
    EXPECT_EQ(map.at({5, 1}), 85);
    map = page->map(Kind::FLY, region, name);
    // The same map is composed twice. Its cells do not change; the kind given to compose() decides
    // whether the label's tiles replace the first ones of the gear.
    EXPECT_EQ(code_at(page->compose(map, Kind::FLY), {1, 0}), 200);
    EXPECT_EQ(code_at(page->compose(map), {1, 0}), 48);

    // Days count from Sunday as 0, so 3 is Wednesday, and hour 0 is told as 12 AM.
    PixelBuffer drawn = page->compose(page->clock({}, 3, 0, 5, "ONE\n\nTWO"));
    EXPECT_TRUE(reads(drawn, {6, 6}, "WEDNESDAY"));
    EXPECT_TRUE(reads(drawn, {6, 8}, "12:05 AM"));
    EXPECT_TRUE(reads(drawn, {1, 16}, "TWO"));
    // There is one row of names but the cursor is on the fourth. Rows begin at 4 and are two
    // apart, so it stands in row 4 + 3 * 2 = 10.
    map = page->phone({}, {.rows = {{"FINN", "SAILOR"}}, .cursor = 3});
    const std::string options[] = {"CALL", "CANCEL"};
    page->add_submenu(map, options, 1);
    drawn = page->compose(map);
    EXPECT_TRUE(reads(drawn, {2, 4}, "FINN:"));
    EXPECT_TRUE(reads(drawn, {5, 5}, "SAIL"));
    EXPECT_EQ(code_at(drawn, {1, 10}), CURSOR) << "on an empty row";
    EXPECT_TRUE(reads(drawn, {10, 10}, "▶CANCEL"));
}

TEST(GlyvanePages, LayOutThePuzzleAndTheWalls) {
    GlyvanePuzzleView view;
    // The board is six cells wide, so cell 7 is in its second row and column. Cells are three
    // tiles square and begin in column 1, which puts the corner at {1 + 3, 3}. The sixth piece
    // begins at row 3, column 3 of a picture twelve tiles wide: 3 * 12 + 3 = 39.
    view.pieces[7] = 6;
    view.box_text_visible = false;
    const CellMap map = Gen2GlyvanePuzzlePage::tilemap(view);
    EXPECT_EQ(map.at({4, 3}), 39)
        << "the sixth piece begins in the picture's fourth row and column";
    EXPECT_EQ(map.at({5, 4}), 52);
    EXPECT_EQ(map.at({7, 3}), 239) << "an empty cell inside";
    EXPECT_EQ(map.at({1, 0}), 238) << "and one outside";
    EXPECT_EQ(map.at({15, 15}), 242);
    EXPECT_EQ(map.at({5, 16}), 239);

    using Tiles = std::array<int, 4>;
    // Eight letters fill a strip of sixteen tiles, two by two, with the lower half 16 further on.
    // B is 128 + 2, and X, the last of the third strip, 128 + 64 + 14 = 206. Y does not follow
    // this sum and has tiles of its own.
    EXPECT_EQ(Gen2GlyvaneWall::letter_tiles('B'), (Tiles{130, 131, 146, 147}));
    EXPECT_EQ(Gen2GlyvaneWall::letter_tiles('X'), (Tiles{206, 207, 222, 223}));
    EXPECT_EQ(Gen2GlyvaneWall::letter_tiles('Y'), (Tiles{91, 92, 77, 93}));
    EXPECT_FALSE(Gen2GlyvaneWall::letter_tiles('a'));
}

TEST(ObjectPainter, TheFirstObjectIsSeenEvenBehindTheBackground) {
    PixelBuffer tile(8, 8, 1), background(16, 8);
    // The background is set in columns 0 to 3 and clear in the rest. The first object covers
    // columns 0 to 7 and the second 2 to 9, so the four columns read below each meet another case.
    background.fill({0, 0, 4, 8}, 2);
    Picture picture(16, 8);
    ObjectPainter painter(picture, background);
    painter.draw(TileStrip(tile.pixels), 0, {0, 0}, numbered(), {}, true);
    // Objects are drawn from the front to the back. A later one must not fill pixels an earlier
    // one has claimed, even those where the earlier one gave way to the background.
    painter.draw(TileStrip(tile.pixels), 0, {2, 0}, {BLACK, WHITE});
    EXPECT_EQ(picture.at(0, 0), Pixel()) << "the background covers it";
    EXPECT_EQ(picture.at(3, 0), Pixel()) << "and it covers the second";
    EXPECT_EQ(picture.at(5, 0).r, 1);
    EXPECT_EQ(picture.at(9, 0).r, 255);
}

TEST(Films, AreDrawnFromOurCountry) {
    for (const char* id : {"quenloe", "belvan", "corrith"}) {
        SCOPED_TRACE(id);
        const TestGame game(imported_cartridge(id));
        const auto title = Gen2TitlePage::from_data(*game);
        ASSERT_TRUE(title);
        TitleView view;
        const Picture still = title->picture(view);
        view.haldrith = {{{2, 14}, 3}};
        view.sprites = {{.kind = TitleView::Sprite::BIRD, .at = {80, 80}}};
        view.window_y = 136;
        EXPECT_NE(title->picture(view), still);
        // A page is used for many views, so drawing one must leave nothing behind in the next.
        EXPECT_EQ(title->picture({}), still) << "what ran has gone";
        // The middle of a 320 by 200 window: 80 columns remain on each side of the 160 wide
        // picture, and 28 lines above and below its 144.
        const Picture around = title->backdrop({320, 200}, {80, 28}, {});
        EXPECT_EQ(around.at(10, 100), around.at(10 + 96, 100)) << "it repeats";
        TitleView sailing{.line_offsets = std::vector<int>(144, 40)};
        const Picture sea = title->backdrop({320, 200}, {80, 28}, sailing);
        sailing.line_offsets.assign(144, 0);
        const Picture earlier = title->backdrop({320, 200}, {80, 28}, sailing);
        for (int y = 96; id != std::string_view("quenloe") && y < 136; ++y) {
            // Each column is compared with the one 40 to its right, and both must lie outside the
            // picture. So 39 goes with 79, the last on the left, and 279 with 319, the last of the
            // window.
            for (const int x : {0, 39, 240, 279}) { // beside the picture, on both sides
                ASSERT_EQ(sea.at(x, y + 28), earlier.at(x + 40, y + 28)) << x << " " << y;
            }
        }
        const TitleView entering{.scroll_x = 60, .scroll_y = 8};
        const Picture inside = title->picture(entering);
        const Picture beyond = title->backdrop({320, 200}, {80, 28}, entering);
        const Picture later = title->picture({.scroll_x = 40, .scroll_y = 8});
        for (int y = 0; y < 144; ++y) {
            ASSERT_EQ(beyond.at(80, y + 28), inside.at(0, y)) << y;
            // Column 60 is 20 to the left of the picture, where the scene stands as it would with
            // a scroll of 60 - 20 = 40.
            ASSERT_EQ(beyond.at(60, y + 28), later.at(0, y)) << "what is still to come, line " << y;
        }
        TitleView falling = entering;
        for (int tile = 0; tile < 60; tile += 2) {
            // A height of 250 is below the 144 lines of the screen, but counted round a byte it is
            // six lines above the top.
            falling.sprites.push_back({TitleView::Sprite::EMBLEM, {80 + tile, 250}, tile});
        }
        EXPECT_EQ(title->backdrop({320, 200}, {80, 28}, falling) != beyond,
                  std::string_view(id) == "quenloe")
            << "its emblem comes from above";

        const auto film = Gen2TradeAnimationPage::from_data(*game, 0);
        ASSERT_TRUE(film);
        // A map of 32 by 32 cells, all with the same tile, so that the figure is the one thing
        // that can change the picture.
        const Bytes cable(1024, 60);
        TradeMovieView movie{.background = cable, .window = cable};
        const Picture empty = film->picture(movie);
        movie.figures = {{.figure = 2, .at = {80, 80}}};
        EXPECT_NE(film->picture(movie), empty);
        movie.figures[0].flips.x = true;
        const Picture flipped = film->picture(movie);
        movie.figures[0].flips.x = false;
        // Mirroring an even figure must give the same pixels. A flip that swapped the tiles but
        // not their places, or was off by one pixel, would show here.
        EXPECT_EQ(film->picture(movie), flipped) << "the figure is alike on both sides";
    }
    EXPECT_EQ(Gen2TitlePage::from_data(*PageGame("tarsel").build()), nullptr);
}

} // namespace
} // namespace tavrel
