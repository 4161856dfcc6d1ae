/*
 * Draws whole pages, mostly from small made-up games, and reads them back cell by cell to check
 * where texts, cursors, frames and icons stand. PageGame fills tiles with their codes, so a shade
 * read from the page names the tile drawn there, and 0 is an empty cell. A test registers the
 * sheets a page needs before build(), makes the page with from_data() and then draws it from a
 * filled struct. Some tests check that from_data() gives null when those sheets are missing.
 * Others use an imported cartridge, because they compare real data or artwork.
 */
#include <gtest/gtest.h>

#include "cartridge_kit/imported_cartridge.h"
#include "game/core/text.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/records/gen2_save_mon.h"
#include "game/data/screens/screen_palette_data.h"
#include "game/data/text/number_text.h"
#include "game/gen2/layout/creatures/items.h"
#include "game/render/page/creatures/gen1_index_page.h"
#include "game/render/page/creatures/index_page.h"
#include "game/render/page/naming_page.h"
#include "game/render/page/services/gift_page.h"
#include "game/render/page/services/link_page.h"
#include "game/render/page/services/mail_page.h"
#include "game/render/page/services/mart_page.h"
#include "game/render/page/services/pack_page.h"
#include "game/render/page/services/pc_box_page.h"
#include "game/render/world/draw_rows.h"
#include "game/save/link_record.h"
#include "tests/render/page_cells.h"

namespace tavrel {
namespace {

// Tile codes, read back as shades. The hollow cursor stands where a choice is held while the input
// is elsewhere.
constexpr int CURSOR = 237, HOLLOW = 236, MORE_BELOW = 238;

TEST(NumberText, FillsItsCells) {
    // Seven cells, enough for the sign and six digits, so a short amount is filled up from the
    // left.
    EXPECT_EQ(money_string(0), "     ¥0");
    EXPECT_EQ(money_string(999999), "¥999999");
    // A debt counts as 0, and the flag drops the blanks in front.
    EXPECT_EQ(money_string(-5, true), "¥0");
    EXPECT_EQ(padded_number(7, 2, '0'), "07");
    EXPECT_EQ(padded_number(123, 2), "123");
}

TEST(CellMap, CutsWhatLeavesIt) {
    // Each cell starts as 5, which tells an untouched cell from a blank one.
    CellMap map(5);
    // Two of the four columns and rows lie past the 20 by 18 cells; they are dropped, and reading
    // there gives CLEAR.
    map.frame({18, 16, 4, 4});
    EXPECT_EQ(map.at({18, 16}), CellMap::TOP_LEFT);
    EXPECT_EQ(map.at({19, 17}), CellMap::BLANK);
    EXPECT_EQ(map.at({20, 17}), CellMap::CLEAR);
    // The first byte falls off to the left and the second keeps its own place, cell 0; nothing is
    // pushed along.
    map.put({-1, 0}, Bytes{1, 2});
    EXPECT_EQ(map.at({0, 0}), 2);
    EXPECT_EQ(map.at({1, 0}), 5);
}

TEST(MartPage, FillsTheScreenInTheSecondGeneration) {
    const TestGame game = PageGame().letters("up_arrow", 9, 1).build();
    const auto page = Gen2MartPage::from_data(*game, 0);
    ASSERT_TRUE(page);
    Gen2MartPage::Mart mart{.money = 3000, .cursor = 1, .scrolled = true, .text = "HELLO\n\nYOU"};
    mart.rows = {{.name = "POTION", .price = 300}, {.cancel = true}};
    mart.quantity = {2, 600};
    const PixelBuffer drawn = page->mart(mart);
    EXPECT_TRUE(reads(drawn, {12, 1}, "  ¥3000"));
    EXPECT_TRUE(reads(drawn, {2, 4}, "POTION"));
    EXPECT_TRUE(reads(drawn, {10, 5}, "   ¥300"));
    EXPECT_TRUE(reads(drawn, {2, 6}, "CANCEL"));
    EXPECT_EQ(code_at(drawn, {1, 6}), CURSOR);
    EXPECT_EQ(code_at(drawn, {19, 3}), 9);
    EXPECT_EQ(code_at(drawn, {19, 11}), 0) << "nothing lies below";
    EXPECT_TRUE(reads(drawn, {1, 14}, "HELLO"));
    EXPECT_TRUE(reads(drawn, {8, 16}, "×02    ¥600")) << "over the text's second line";
}

TEST(MartPage, LaysPanelsOverTheScreenInTheFirst) {
    const TestGame game = PageGame("tarsel").build();
    const auto page = Gen2MartPage::from_data(*game, 0);
    ASSERT_TRUE(page);
    const ListRow item{.name = "POTION", .quantity = 5};
    Gen2MartPage::Gen1List list{.rows = {item, item, item, item}, .cursor = 3, .held = 3};
    const auto panels = page->gen1_pack(list);
    ASSERT_EQ(panels.size(), 1u);
    EXPECT_EQ(panels[0].cell, (Point{4, 2}));
    // Cells are counted from the panel's own corner and not from the screen's.
    const PixelBuffer& shown = panels[0].shades;
    EXPECT_TRUE(reads(shown, {2, 2}, "POTION", 1));
    EXPECT_TRUE(reads(shown, {10, 3}, "× 5", 1));
    EXPECT_EQ(code_at(shown, {1, 8}), HOLLOW) << "the fourth row can be held, but takes no cursor";
    EXPECT_EQ(code_at(shown, {14, 9}), MORE_BELOW);
    list.rows[3] = {.cancel = true};
    EXPECT_EQ(code_at(page->gen1_pack(list)[0].shades, {14, 9}), 0);

    // The cursor can stand one place past the offers, where CANCEL is: with one offer that is 1,
    // in row 2 + 2 * 1.
    const Gen2MartPage::Offer drink{"SODA", 300};
    const PixelBuffer vending = page->gen1_vending(0, {&drink, 1}, 1).at(1).shades;
    EXPECT_TRUE(reads(vending, {9, 3}, "¥300", 1));
    EXPECT_EQ(code_at(vending, {1, 4}), CURSOR) << "on CANCEL";

    // Digit 9 lies past the six there are and is taken as the last; 120 is 000120, and its final 0
    // is blank while it blinks.
    const auto bank =
        page->bank_window({.word = "DEPOSIT", .amount = 120, .digit = 9, .blink = true});
    EXPECT_TRUE(reads(bank.shades, {12, 6}, "¥00012 ", 1)) << "the last digit blinks";
}

TEST(MartPage, PlacesTheTextsOfScripts) {
    const TestGame game = PageGame("tarsel").build();
    const auto page = Gen2MartPage::from_data(*game, 0);
    const Record menu{
        {"box", Record{{"x", 1}, {"y", 2}, {"width", 6}, {"height", -1}}},
        {"boxes", List{Record{{"x", 10}, {"y", 2}, {"width", 4}, {"height", 2}}}},
        {"rows", List{Record{{"text", "A"}}, Record{{"text", "B"}, {"at", List{11, 3}}}}},
        {"labels", List{Record{{"x", 0}, {"y", 0}, {"rows", List{"LOST"}}}}},
        {"cursor_labels", Record{{"x", 11}, {"y", 4}, {"rows", Record{{"1", List{"C"}}}}}}};
    const auto panels = page->gen1_script_menu(menu, 1, true);
    // The label at {0, 0} lies in neither box, so it brings no panel of its own.
    ASSERT_EQ(panels.size(), 2u);
    // The height of -1 leaves it to the rows: two entries at two cells each and two of frame make
    // 6.
    EXPECT_EQ(panels[0].shades.height, 6 * 8) << "two rows for each entry";
    EXPECT_TRUE(reads(panels[0].shades, {2, 2}, "A", 1));
    EXPECT_EQ(code_at(panels[0].shades, {1, 4}), HOLLOW);
    // Given at {11, 3} on the screen, which is {1, 1} in the box at {10, 2}.
    EXPECT_TRUE(reads(panels[1].shades, {1, 1}, "B", 1));
    // The key 1 matches the cursor, so this label is shown.
    EXPECT_TRUE(reads(panels[1].shades, {1, 2}, "C", 1));
}

TEST(PackPage, LaysOutAPocket) {
    const TestGame game =
        PageGame().letters("pack_menu", 1, 80).letters("pack_pockets", 150, 60).build();
    const auto page = Gen2PackPage::from_data(*game, 0);
    ASSERT_TRUE(page);
    using Kind = PackRow::Kind;
    const PackRow rows[] = {{.name = "BALL", .quantity = 5},
                            {.kind = Kind::MACHINE, .name = "SURF", .machine = 3, .hm = true},
                            {.kind = Kind::MACHINE, .name = "CUT", .quantity = 1, .machine = 4},
                            {.kind = Kind::CANCEL}};
    CellMap map = page->pocket_map(rows, 3, "ONE\nTWO\nTHREE", Bytes{200, 201});
    PixelBuffer drawn = page->compose(map, 5);
    EXPECT_TRUE(reads(drawn, {8, 2}, "BALL"));
    EXPECT_TRUE(reads(drawn, {17, 3}, "× 5"));
    EXPECT_TRUE(reads(drawn, {5, 4}, "H3 SURF"));
    EXPECT_EQ(code_at(drawn, {17, 5}), 0);
    EXPECT_TRUE(reads(drawn, {5, 6}, "04 CUT"));
    // Row 3 stands at 2 + 2 * 3, with the cursor one cell left of its name.
    EXPECT_EQ(code_at(drawn, {7, 8}), CURSOR);
    EXPECT_TRUE(reads(drawn, {1, 16}, "TWO"));
    EXPECT_EQ(code_at(drawn, {1, 17}), CellMap::HORIZONTAL) << "a third line has no place";
    EXPECT_EQ(code_at(drawn, {0, 3}), 150 + 2 * 15) << "a mod's pocket looks like the last";
    EXPECT_EQ(code_at(drawn, {1, 7}), 201);
    EXPECT_EQ(code_at(drawn, {0, 11}), 37) << "the field";

    const std::string options[] = {"USE", "QUIT"};
    page->draw_menu(map, Gen2MenuBox::from_coords(13, 6, 19, 11, 128), options, 1);
    const SharedPicture before = page->picture(map, 0);
    // Compares the pointers: an unchanged map gives back the picture already made.
    EXPECT_EQ(page->picture(map, 0), before) << "nothing has changed";
    page->draw_money(map, {0, 11, 9, 3}, 50);
    // Compares what the two pictures show, not the pointers.
    EXPECT_NE(*page->picture(map, 0), *before);
    drawn = page->compose(map, 0);
    EXPECT_TRUE(reads(drawn, {14, 10}, "▶QUIT"));
    EXPECT_TRUE(reads(drawn, {1, 12}, "    ¥50"));
    // Without the pack's two sheets there is nothing to draw a page from.
    EXPECT_EQ(Gen2PackPage::from_data(*PageGame().build(), 0), nullptr);
}

TEST(PcBoxPage, TellsWhatIsStored) {
    const TestGame game = PageGame().letters("pc_mail", 1, 4).build();
    const auto page = Gen2PcBoxPage::from_data(*game, 0);
    ASSERT_TRUE(page);
    Gen2PcBoxPage::Box box{.name = "BOX1", .arrows = true, .rows = {{"PUP"}, {.cancel = true}}};
    box.mon = {.level = 100, .species = "HOUND", .holds = Gen2PcBoxPage::Mon::Holds::MAIL};
    const PixelBuffer drawn = page->draw(box);
    EXPECT_TRUE(reads(drawn, {10, 1}, "BOX1"));
    // The four tiles of pc_mail are coded 1 to 4: the arrow beside the name is the last, the mail
    // mark the first.
    EXPECT_EQ(code_at(drawn, {8, 1}), 4);
    EXPECT_EQ(code_at(drawn, {8, 2}), CellMap::BOTTOM_LEFT) << "two frames meet";
    EXPECT_TRUE(reads(drawn, {9, 6}, "CANCEL"));
    EXPECT_TRUE(reads(drawn, {1, 12}, "100"));
    EXPECT_EQ(code_at(drawn, {7, 12}), 1);
    EXPECT_EQ(page->cursor(4).size(), 24u);
    EXPECT_EQ(page->cursor(4)[0].at, (Point{72, 86}));
    EXPECT_TRUE(page->cursor(-1).empty());
    // The temporary game lives to the end of the statement, so the page made from it can still be
    // asked.
    EXPECT_EQ(Gen2PcBoxPage::from_data(*PageGame("belvan").build(), 0)->cursor(0).size(), 20u);
}

TEST(NamingPage, ShowsLettersAndMarks) {
    const TestGame game = PageGame()
                              .letters("naming_border", 96, 1)
                              .letters("naming_middle_line", 235, 1)
                              .letters("naming_under_line", 242, 1)
                              .letters("naming_cursor", 3, 2)
                              .letters("mail_icon", 5, 4)
                              .build();
    const auto page = Gen2NamingPage::from_data(*game);
    ASSERT_TRUE(page);
    using Kind = NamingView::Kind;
    // Three marks for two letters: the third is left out, which cell {7, 6} shows by being empty.
    NamingView view{.entry = {242, 235, 235}, .max_length = 2, .keys = {{128, 127, 129}}};
    view.prompt = "YOUR NAME?";
    PixelBuffer drawn = page->draw(view);
    EXPECT_EQ(code_at(drawn, {0, 7}), 96);
    EXPECT_TRUE(reads(drawn, {5, 2}, "YOUR NAME?"));
    EXPECT_EQ(code_at(drawn, {5, 6}), 242);
    EXPECT_EQ(code_at(drawn, {6, 6}), 235);
    EXPECT_EQ(code_at(drawn, {7, 6}), 0);
    // The keys fill one cell each from column 2, so the third is in column 4.
    EXPECT_EQ(code_at(drawn, {4, 8}), 129);
    EXPECT_EQ(drawn.at(16, 63), 3) << "the cursor's frame begins a pixel above its letter";

    view.kind = Kind::MAIL;
    // 78 is the line break: 128 and 130 share the first line, and 129 starts the next, two rows
    // down.
    view.entry = {128, 130, 78, 129};
    view.max_length = 4;
    view.command = NamingView::Command::END;
    view.row = 1;
    drawn = page->draw(view);
    EXPECT_EQ(code_at(drawn, {3, 2}), 130);
    EXPECT_EQ(code_at(drawn, {2, 4}), 129) << "a break leads to the second line";
    EXPECT_EQ(code_at(drawn, {1, 1}), 5);
    EXPECT_EQ(code_at(drawn, {14, 9}), 4) << "the edge over the last word";
    EXPECT_EQ(Gen2NamingPage::from_data(*PageGame().build()), nullptr);
}

TEST(NamingPage, UnderlinesInTheFirstGeneration) {
    const TestGame game =
        PageGame("tarsel").letters("intro_ed", 240, 1).letters("battle_font", 98, 30).build();
    const auto page = Gen2NamingPage::from_data(*game);
    ASSERT_TRUE(page);
    NamingView view{.kind = NamingView::Kind::CREATURE, .entry = {128, 129}, .max_length = 2};
    view.keys = {{128}, {}, {}, {}, {}, {200, 201}};
    view.row = 5;
    view.prompt = "PUP";
    const PixelBuffer drawn = page->draw(view);
    EXPECT_TRUE(reads(drawn, {1, 3}, "NICKNAME?", 1));
    EXPECT_EQ(code_at(drawn, {10, 3}), 118);
    EXPECT_EQ(code_at(drawn, {11, 3}), 119) << "full: the mark stays on the last place";
    EXPECT_EQ(code_at(drawn, {3, 15}), 201);
    EXPECT_EQ(code_at(drawn, {1, 15}), CURSOR);
}

TEST(LinkPage, ShowsBothPartiesAndWhatIsOffered) {
    const TestGame game =
        PageGame("belvan").letters("link_border", 10, 9).letters("ball_icons", 30, 4).build();
    const auto page = Gen2LinkPage::from_data(*game, 0);
    ASSERT_TRUE(page);
    EXPECT_FALSE(page->has_screen_tilemap());
    Gen2LinkPage::Trade trade{.player = {"ANNA", {"PUP", "EGG"}}, .partner = {"BO", {"HOUND"}}};
    // The player's list starts in row 1 and the partner's in row 9, so index 1 puts the cursor in
    // row 2.
    trade.index = 1;
    trade.partner_choice = 0;
    PixelBuffer drawn = page->trade(trade);
    EXPECT_TRUE(reads(drawn, {2, 0}, "ANNA"));
    EXPECT_TRUE(reads(drawn, {7, 2}, "EGG"));
    EXPECT_TRUE(reads(drawn, {7, 9}, "HOUND"));
    EXPECT_EQ(code_at(drawn, {6, 2}), CURSOR);
    EXPECT_EQ(code_at(drawn, {6, 9}), HOLLOW);
    EXPECT_EQ(code_at(drawn, {0, 17}), 18) << "the fill";

    trade.in_partners_list = true;
    trade.confirm = 1;
    trade.message = {"Too bad! The trade", "was canceled!"};
    trade.message_spacing = 1;
    drawn = page->trade(trade);
    EXPECT_EQ(code_at(drawn, {6, 2}), 0) << "that list is shorter";
    EXPECT_EQ(code_at(drawn, {11, 10}), CURSOR);
    EXPECT_TRUE(reads(drawn, {1, 15}, "was canceled!"));

    // Both carry a status, but the one without hp is shown as fainted all the same: ball 32
    // against 31.
    const Gen2SaveMon fainted{.status = 1}, asleep{.hp = 3, .status = 1};
    const auto versus = page->versus(
        {.name = "ANNA"}, {"BO", {page->ball_of(fainted), page->ball_of(asleep)}}, "WON");
    EXPECT_EQ(code_at(versus, {9, 11}), 32);
    EXPECT_EQ(code_at(versus, {10, 11}), 31);
    EXPECT_TRUE(reads(versus, {6, 8}, "WON"));

    // Empty places in the record show dashes; the fifth is filled to test the last row on the
    // screen, 17.
    LinkRecord record;
    record.wins = 12;
    record.records[4].name = "BO";
    record.records[4].draws = 9999;
    const PixelBuffer shown = page->record(record, "ANNA");
    EXPECT_TRUE(reads(shown, {6, 4}, "  12"));
    EXPECT_TRUE(reads(shown, {16, 17}, "9999"));
    EXPECT_TRUE(reads(shown, {0, 8}, "  ---"));
    // The last flag leaves out the counts: the 12 wins read as 0.
    EXPECT_TRUE(reads(page->record(record, "ANNA", false), {6, 4}, "   0"));
}

TEST(LinkPage, DarkensBeforeABattle) {
    BattleWipe wipe{.cells = {BattleWipe::NONE, BattleWipe::SQUARE, BattleWipe::BLACK},
                    .tile = Bytes(64, 2)};
    PixelBuffer page = Gen2LinkPage::transition(wipe);
    EXPECT_EQ(code_at(page, {0, 0}), 0);
    EXPECT_EQ(code_at(page, {1, 0}), 2);
    EXPECT_EQ(code_at(page, {2, 0}), 3);
    // Read in pairs of bits from the lowest: 0 becomes 3, 1 becomes 2, 2 becomes 1 and 3 becomes
    // 0.
    wipe.order = 0b00011011;
    page = Gen2LinkPage::transition(wipe);
    EXPECT_EQ(code_at(page, {0, 0}), 3) << "a flash turns the shades round";
    EXPECT_EQ(code_at(page, {1, 0}), 1);
}

TEST(LinkPage, SpeaksAsTheFirstCartridges) {
    PageGame pieces("tarsel");
    pieces.letters("trainer_card_box", 10, 9);
    // The made-up WAIT! shows that the words come from the manifest and not from the page.
    pieces.builder().manifest(
        "special_text",
        Record{{"cable_club_strings", Record{{"cancel", "CANCEL"}, {"waiting", "WAIT!"}}}});
    const TestGame game = pieces.build();
    const auto page = Gen2LinkPage::from_data(*game, 0);
    ASSERT_TRUE(page);
    // Both lists are empty, and the cursor still stands at index 2, in row 1 + 2.
    const PixelBuffer drawn = page->trade({.index = 2, .held = true, .waiting = true});
    EXPECT_TRUE(reads(drawn, {2, 16}, "CANCEL", 1));
    EXPECT_EQ(code_at(drawn, {1, 3}), HOLLOW);
    EXPECT_TRUE(reads(drawn, {4, 11}, "WAIT!", 1));
}

TEST(GiftPage, FramesItsPrompt) {
    PageGame pieces;
    pieces.letters("mystery_gift", 1, 67);
    Record gift{{"items", List{1}}, {"prompt", "Press A\nto link"}};
    gift["palette"] = List{0, 1, 2, 3, 4, 5, 6, 7};
    pieces.builder().manifest("mystery_gift", gift);
    const TestGame game = pieces.build();
    const auto page = Gen2GiftPage::from_data(*game);
    ASSERT_TRUE(page);
    EXPECT_EQ(page->cells().at({1, 3}), 5);
    EXPECT_EQ(page->cells().at({19, 17}), 66);
    EXPECT_EQ(page->slots().at(3, 7), 1);
    EXPECT_EQ(page->slots().at(2, 7), 0);
    EXPECT_EQ(page->prompt().size(), page->message("HI", 0).size());
    EXPECT_EQ(Gen2GiftPage::from_data(*PageGame().build()), nullptr);
}

/// Whether a text stands there in the index's white letters.
bool reads_white(const GameData& data, const ScreenFrame& frame, Point cell, std::string_view text,
                 int shift = 0) {
    // Draws the text alone with the same font and compares it pixel by pixel with the flattened
    // frame, which also checks the ground around the letters.
    const auto font = Gen2Font::from_data(&data);
    const Palette colors = data.palettes().velldex_palette("interface");
    const Picture shown = flatten(frame);
    // Counts encoded letters, since one of them can take several bytes or characters of the text.
    PixelBuffer line(8 * (int)font->encode(text).size(), 8);
    font->draw_text(text, line, {});
    for (int y = 0; y < line.height; ++y) {
        for (int x = 0; x < line.width; ++x) {
            // The index is light on dark: ink, shade 3, takes the first colour and the rest the
            // last. The shift moves the text left by pixels, for lines that stand between cells.
            if (shown.at(cell.x * 8 + x - shift, cell.y * 8 + y) !=
                pixel_of(colors[line.at(x, y) == 3 ? 0 : 3])) {
                return false;
            }
        }
    }
    return true;
}

TEST(IndexPage, TellsOfCaughtCreaturesOnly) {
    const TestGame game(imported_cartridge("quenloe"));
    const auto page = Gen2IndexPage::from_data(*game, 0);
    ASSERT_TRUE(page);
    Gen2IndexPage::Entry entry{{1, true, 0}};
    ScreenFrame frame = page->entry(entry);
    const DexEntry& told = *game->creatures().species(1).dex;
    EXPECT_TRUE(reads_white(*game, frame, {9, 3}, game->creatures().species(1).name));
    EXPECT_TRUE(reads_white(*game, frame, {9, 5}, told.category));
    EXPECT_TRUE(reads_white(*game, frame, {15, 7}, format_text("%02d", told.height % 100)));
    // The weight is kept in tenths: 152 would read as 15.2, with two blanks in front.
    EXPECT_TRUE(reads_white(*game, frame, {11, 9},
                            format_text("%4d.%d", told.weight / 10, told.weight % 10)));
    EXPECT_TRUE(reads_white(*game, frame, {2, 11}, split_text(told.pages[0], '\n')[0]));
    EXPECT_EQ(frame.layers.size(), 2u) << "the page and the portrait";

    entry.caught = false;
    entry.menu = false;
    // Set although the menu is off, to show that no cursor is drawn without one.
    entry.cursor = 2;
    frame = page->entry(entry);
    EXPECT_TRUE(reads_white(*game, frame, {9, 9}, "WT   ???lb"));
    EXPECT_TRUE(reads_white(*game, frame, {2, 11}, "                "));
    EXPECT_TRUE(reads_white(*game, frame, {1, 17}, "                  ")) << "no cursor, no menu";
}

TEST(IndexPage, FramesTheChosenRow) {
    const TestGame game(imported_cartridge("quenloe"));
    const auto page = Gen2IndexPage::from_data(*game, 0);
    ASSERT_TRUE(page);
    Gen2IndexPage::Listing listing{.rows = {{1, true, true}, {2}}, .end = 251};
    // Draws the listing as it stands at each call, so changes made between calls are seen, and
    // looks for visible pixels in the last layer.
    const auto sprites = [&] {
        const SharedPicture picture = page->listing(listing).layers.back().picture;
        const Picture& layer = *picture;
        // Begins inside out at the far corner, so the first visible pixel sets the edge; with none
        // the width stays 0.
        Rect area{160, 144, 0, 0};
        for (int y = 0; y < layer.height; ++y) {
            for (int x = 0; x < layer.width; ++x) {
                if (layer.at(x, y).a != 0) {
                    area.x = std::min(area.x, x);
                    area.y = std::min(area.y, y);
                    area.width = std::max(area.width, x + 1 - area.x);
                    area.height = std::max(area.height, y + 1 - area.y);
                }
            }
        }
        return area;
    };
    EXPECT_EQ(sprites().width, 0) << "read only";
    listing.cursor = 1;
    listing.position = 250;
    const Rect last = sprites();
    EXPECT_EQ(last.x, 63);
    EXPECT_GT(last.y + last.height, 125) << "the thumb lies at the lower end";
    listing.numbered = true;
    EXPECT_LE(sprites().y + sprites().height, 16 + 32) << "no scroll bar";

    const ScreenFrame frame = page->listing(listing);
    EXPECT_EQ(frame.layers.size(), 3u);
    const Gen2IndexPage::Results results{.rows = {{1, true}}, .found = 4, .types = "FIRE/WATER"};
    // These lines are drawn five pixels left of the cells, hence the shift.
    EXPECT_TRUE(reads_white(*game, page->results(results), {1, 14}, "FIRE/WATER", 5));
    EXPECT_TRUE(reads_white(*game, page->results(results), {1, 16}, "  4 FOUND!", 5));
}

TEST(IndexPage, LaysItsListBesideTheChoicesInTheFirstGeneration) {
    PageGame pieces("ostrin");
    // Colours leave just four shades to tell apart, too few for a code as an even fill, so these
    // tiles carry their numbers as bits.
    pieces.letters("font", 128, 128, true).letters("velldex_tiles", 96, 18, true);
    pieces.letters("battle_font", 98, 30, true).letters("battle_balls", 114, 4, true);
    // 0x7FFF is white in 15-bit colour, so shade 3, the one the bits are drawn in, comes out as
    // the ink looked for below.
    pieces.builder().section(RomCache::WORLD_PALETTES, List(22, List{0, 1, 2, 0x7FFF}));
    pieces.builder().species(1, {{"name", "PUP"}});
    const TestGame game = pieces.build();
    const auto page = Gen1IndexPage::from_data(*game);
    ASSERT_TRUE(page);
    const auto reads = [](const ScreenFrame& frame, Point cell, std::string_view text) {
        const Picture shown = flatten(frame);
        const Pixel ink = pixel_of(WHITE);
        // Moves the cell on with each letter, which relies on all_of going in order. Blanks count
        // too: unlike reads() in page_cells.h, a space must show its own code.
        return std::ranges::all_of(Gen1Text::encode(text), [&](int code) {
            return code_at(shown, {cell.x++, cell.y}, ink) == code;
        });
    };
    ASSERT_EQ(page->choices().size(), 5u);
    ScreenFrame frame = page->listing({{{1, true, true}, {2}}, 1, 1, 1, 4});
    EXPECT_TRUE(reads(frame, {4, 3}, "PUP"));
    EXPECT_TRUE(reads(frame, {1, 4}, "002"));
    EXPECT_TRUE(reads(frame, {0, 5}, "▷   ----")) << "the cursor has gone to the choices";
    EXPECT_TRUE(reads(frame, {15, 16}, "▶QUIT"));
    frame = page->listing({{{1, true, true}}, -1, 1, 1, -1, "ONE<NEXT>TWO", "CANCEL"});
    // The text breaks at <NEXT>, so TWO starts a line of its own.
    EXPECT_TRUE(reads(frame, {1, 9}, "TWO"));
    EXPECT_TRUE(reads(frame, {2, 15}, "CANCEL"));
}

TEST(MailPage, WritesOnThePaperOfItsItem) {
    const TestGame game = PageGame().letters("mail_gfx", 1, 170).build();
    const auto page = Gen2MailPage::from_data(*game);
    ASSERT_TRUE(page);
    EXPECT_EQ(page->paper_of(189), 9);
    EXPECT_EQ(page->paper_of(180), 0);
    // 78 breaks the line and 80 ends the message, so the 130 after it is not drawn.
    Gen2SaveMail mail{.message = {128, 78, 129, 80, 130}, .item = 186};
    mail.author = "ANNA";
    PixelBuffer drawn = page->draw(&mail);
    EXPECT_EQ(code_at(drawn, {2, 7}), 128);
    EXPECT_EQ(code_at(drawn, {2, 9}), 129);
    EXPECT_EQ(code_at(drawn, {3, 9}), 0);
    EXPECT_TRUE(reads(drawn, {6, 14}, "ANNA"));
    EXPECT_EQ(code_at(drawn, {1, 1}), 2) << "solid";
    EXPECT_EQ(code_at(drawn, {2, 5}), 1) << "art takes its ink";

    // Comparing the artwork needs a real cartridge; the filled tiles would tell papers apart by
    // number, not by looks.
    const TestGame country(imported_cartridge("quenloe"));
    const auto ours = Gen2MailPage::from_data(*country);
    // Equal pages fall together in a set, so its size reaches the number of items just when all
    // differ.
    std::set<Bytes> papers;
    for (const int item : Gen2Layout::MAIL_ITEMS) {
        mail.item = item;
        papers.insert(ours->draw(&mail).pixels);
    }
    EXPECT_EQ(papers.size(), std::size(Gen2Layout::MAIL_ITEMS)) << "no two are alike";
}

} // namespace
} // namespace tavrel
