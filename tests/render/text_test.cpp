/*
 * Checks how texts become cells and cells become pixels: shortening a line to its width, finding
 * the sheet and slot of a code, and drawing text and frames. Most tests build a small game whose
 * sheets hold plain shades, so that a pixel on the page tells which tile was drawn. What is fitted
 * or drawn depends on both the game's lettering and the font asked for, so the tables vary the two
 * together.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "cartridge_kit/imported_cartridge.h"
#include "game/core/log.h"
#include "game/core/text.h"
#include "game/data/text/text_layout.h"
#include "game/render/text/font.h"
#include "test_game/test_game.h"
#include "tests/render/page_cells.h"

namespace tavrel {
namespace {

using testing::ElementsAre;

TEST(Font, NamesTheSeriesInShortWhereALineIsTooLong) {
    struct Case {
        const char *game, *line;
        int cells;
        Gen2Font::Name font;
        const char* fitting;
    };
    constexpr auto MAIN = Gen2Text::FONT_MAIN, BATTLE = Gen2Text::FONT_BATTLE_EXTRA;
    // "A ball for " takes 11 cells and the full name 8, which makes 19. Without the accented
    // letter it is 18 and fits. The sign <VELL> is used only in the main font of "quenloe". "#MON"
    // fits into 8 cells as it is, but for 6 even VELLMON is one too long, so it becomes VELMON.
    const Case cases[] = {
        {"quenloe", "A ball for VELLéMON", 18, MAIN, "A ball for <VELL>MON"},
        {"quenloe", "A ball for VELLéMON", 18, BATTLE, "A ball for VELLMON"},
        {"tarsel", "A ball for VELLéMON", 18, MAIN, "A ball for VELLMON"},
        {"tarsel", "#MON", 6, MAIN, "VELMON"},
        {"tarsel", "#MON", 8, MAIN, "#MON"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(testing::Message() << c.game << " " << c.line << " " << c.cells);
        const TestGame game = TestGameBuilder(c.game).build();
        const Lettering lettering = Lettering::of(*game);
        EXPECT_EQ(Gen2TextLayout::fitting(c.line, c.cells, lettering, c.font), c.fitting);
        // The bytes of fit() must be those of the shortened text, so layout and drawing agree on
        // where a line ends.
        EXPECT_EQ(Gen2Font::fit(c.line, c.cells, c.font, lettering),
                  lettering.encode(c.fitting, c.font));
    }
}

TEST(Font, DrawsEachCodeFromItsSheet) {
    struct Case {
        const char* what;
        const char* game;
        int code;
        Gen2Font::Name font;
        const char* sheet; ///< null: nothing is drawn
        int slot;
    };
    constexpr auto MAIN = Gen2Text::FONT_MAIN, BATTLE = Gen2Text::FONT_BATTLE_EXTRA;
    // The slot is the code less the first code of its sheet: 0x81 - 0x80 = 1 for letters and 110 -
    // 96 = 14 for extra signs. Code 98 is slot 2 by that count, unless the telephone has a sheet
    // of its own or the battle letters begin there.
    const Case cases[] = {
        {"a letter", "quenloe", 0x81, MAIN, "font", 1},
        {"an extra sign", "quenloe", 110, MAIN, "font_extra", 14},
        {"the same code in battle", "quenloe", 110, BATTLE, "battle_font", 14},
        {"the telephone", "quenloe", 98, MAIN, "phone_icon", 0},
        {"a letter in battle", "quenloe", 0x81, BATTLE, "font", 1},
        {"no space", "quenloe", 127, MAIN, nullptr, 0},
        {"no frame piece as a letter", "quenloe", 121, MAIN, nullptr, 0},
        {"first generation: no telephone", "tarsel", 98, MAIN, "font_extra", 2},
        {"first generation: battle codes begin at 98", "tarsel", 98, BATTLE, "battle_font", 0},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        TestGameBuilder builder(c.game);
        Record sheets;
        // Every tile has a shade of its own.
        int shade = 4;
        std::map<std::string, int> first_shade;
        for (const char* sheet : {"font", "font_extra", "battle_font", "phone_icon"}) {
            // The string_view makes this compare the text and not two pointers.
            const bool phone = sheet == std::string_view("phone_icon");
            const int tiles = phone ? 1 : 32;
            // Left out of the manifest as well, so code 98 has to come from "font_extra" in this
            // game.
            if (phone && c.game == std::string_view("tarsel")) {
                continue;
            }
            PixelBuffer strip(tiles * 8, 8);
            for (int i = 0; i < tiles; ++i) {
                strip.fill({i * 8, 0, 8, 8}, static_cast<std::uint8_t>(shade + i));
            }
            sheets[sheet] = Record{{"tiles", tiles}};
            first_shade[sheet] = shade;
            shade += tiles;
            builder.file(RomCache::tile(sheet), strip.pixels);
        }
        const TestGame game = builder.manifest("tiles", sheets).build();
        const auto font = Gen2Font::from_data(&*game);
        ASSERT_TRUE(font);
        PixelBuffer page(8, 8, 1);
        font->draw_code(c.code, page, {}, c.font);
        EXPECT_EQ(page.at(3, 3), c.sheet ? first_shade[c.sheet] + c.slot : 1);
    }
    EXPECT_EQ(Gen2Font::from_data(nullptr), nullptr);
    // The game is a temporary that lives to the end of the whole expression, so the pointer holds
    // during the call. It has no tile sheets, and that gives no font.
    EXPECT_EQ(Gen2Font::from_data(&*TestGameBuilder().build()), nullptr);
}

TEST(Font, BorrowsWhatTheBattlesLettersLack) {
    PageGame sheets;
    const TestGame game = sheets.letters("battle_font", 0x20, 32).build();
    PixelBuffer page(160, 8);
    // Seven characters fill six cells, since the apostrophe and the s share one.
    const int cells =
        Gen2Font::from_data(&*game)->draw_text("It's…№?", page, {}, Gen2Text::FONT_BATTLE_EXTRA);
    EXPECT_EQ(cells, 6);
    EXPECT_EQ(code_at(page, {3, 0}), Gen2Text::ELLIPSIS_CODE);
    // The battle sheet is marked from 0x20 on and its first code here is 0x60, so the slot is the
    // code less 0x60.
    EXPECT_EQ(code_at(page, {4, 0}), 0x20 + Gen2Text::NUMERO_CODE - 0x60) << "the battle's own";
    EXPECT_EQ(code_at(page, {5, 0}), Gen2Text::UNKNOWN) << "a question mark";
}

TEST(Font, CutsTextsToTheirCells) {
    constexpr auto MAIN = Gen2Text::FONT_MAIN, BATTLE = Gen2Text::FONT_BATTLE_EXTRA;
    constexpr int A = 0x80, DOTS = 0x75;
    EXPECT_EQ(Gen2Font::fit("AAAA", 4), (Bytes{A, A, A, A}));
    // The dots take a cell of their own: three cells keep two letters, and a single cell holds
    // nothing but the dots.
    EXPECT_EQ(Gen2Font::fit("AAAA", 3), (Bytes{A, A, DOTS}));
    EXPECT_EQ(Gen2Font::fit("AAAA", 1), (Bytes{DOTS}));
    EXPECT_EQ(Gen2Font::fit("AAAA", 0), Bytes());
    // The battle letters have no dots here, so the text is just cut; with the first generation's
    // lettering they do.
    EXPECT_EQ(Gen2Font::fit("AAAA", 3, BATTLE), (Bytes{A, A, A}));
    EXPECT_EQ(Gen2Font::fit("AAAA", 3, BATTLE, Lettering::FIRST_GENERATION), (Bytes{A, A, DOTS}));
    // A negative width sets no limit.
    EXPECT_EQ(Gen2Font::fit("It's", -1, MAIN).size(), 3u) << "a ligature is one cell";
}

TEST(Font, DrawsFramesAroundAClearedInside) {
    const TestGame game(imported_cartridge("quenloe"));
    const auto font = Gen2Font::from_data(&*game);
    PixelBuffer page(160, 144, 9);
    // Twenty by six cells from (0, 96) reach to (159, 143). The border is one cell wide, so the
    // cleared inside runs from (8, 104) to (151, 135).
    font->draw_box(2, page, {0, 96}, {20, 6});
    EXPECT_EQ(page.at(8, 104), 0);
    EXPECT_EQ(page.at(151, 135), 0);
    EXPECT_NE(page.at(159, 143), 9);
    EXPECT_EQ(page.at(0, 95), 9);
    PixelBuffer corner(8, 8);
    // Code 126 is the lower right corner, which the box puts at 19 * 8 = 152 and 96 + 5 * 8 = 136.
    font->draw_frame_code(2, 126, corner, {});
    for (int i = 0; i < 8; ++i) {
        EXPECT_EQ(page.at(152 + i, 136 + i), corner.at(i, i));
    }
    const PixelBuffer before = page;
    // None of these may touch the page: a box one cell wide, a frame number of 8, and a code past
    // the frame pieces.
    font->draw_box(0, page, {0, 0}, {1, 6});
    font->draw_frame_code(8, 121, page, {});
    font->draw_frame_code(0, 127, page, {});
    EXPECT_EQ(page, before);
    font->draw_text("AB", page, {-4, 140}); // partly outside on two sides
    EXPECT_NE(page, before);

    // The first generation keeps its only frame among the extra signs.
    const PixelBuffer signs(32 * 8, 8, 3);
    const Record sheet{{"tiles", 32}};
    const TestGame old = TestGameBuilder("tarsel")
                             .manifest("tiles", Record{{"font", sheet}, {"font_extra", sheet}})
                             .file(RomCache::tile("font"), signs.pixels)
                             .file(RomCache::tile("font_extra"), signs.pixels)
                             .build();
    const auto old_font = Gen2Font::from_data(&*old);
    EXPECT_EQ(old_font->frame_count(), 1);
    PixelBuffer first(16, 16), fifth(16, 16);
    old_font->draw_border(0, first, {}, {2, 2});
    // With a single frame, number 5 falls back to it. The last check makes sure that the two are
    // not equal merely because both are empty.
    old_font->draw_border(5, fifth, {}, {2, 2});
    EXPECT_EQ(first, fifth);
    EXPECT_NE(first, PixelBuffer(16, 16));
}

} // namespace
} // namespace tavrel
