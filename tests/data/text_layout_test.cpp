/*
 * Checks how text is broken into lines and pages and where its sounds and pauses fall. Lines are
 * measured in cells and not in characters, because some marks and letter pairs share a cell. Most
 * tests go through pages(), which lays out a text and turns each page into one readable string.
 * The last test covers markers left unfilled, which are reported to a log.
 */
#include "game/data/text/text_layout.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/core/log.h"
#include "game/core/text.h"

namespace tavrel {
namespace {

using testing::ElementsAre;

// Blanks in front of a line count and stay, while those at a break or at the end vanish. A word
// longer than the line is cut at its width, and empty lines are kept, even the one after a final
// line break.
TEST(TextLayout, WrapsBetweenWords) {
    using Gen2TextLayout::wrap_lines;
    EXPECT_THAT(wrap_lines("ab cd", 3), ElementsAre("ab", "cd"));
    EXPECT_THAT(wrap_lines("  ab cd  ", 5), ElementsAre("  ab", "cd"));
    EXPECT_THAT(wrap_lines("abcdefgh ij", 5), ElementsAre("abcde", "fgh", "ij"));
    EXPECT_THAT(wrap_lines("a\n\nb\n", 5), ElementsAre("a", "", "b", ""));
    // The apostrophe and its s share one cell, so these nine characters just fit into seven cells.
    EXPECT_THAT(wrap_lines("he's it's", 7), ElementsAre("he's it's")) << "3 + 1 + 3 cells";
    EXPECT_THAT(wrap_lines("a", 0), ElementsAre());
}

/// "enter: line/line carried beats" for each page.
std::vector<std::string> pages(std::string_view text, int columns = 18, int rows = 2) {
    // Indexed by the value of page.enter, so the order here must follow that of its enum.
    constexpr const char* ENTRIES[] = {"start", "page", "text", "scroll", "scroll_nowait"};
    std::vector<std::string> written;
    for (const TextPage& page : Gen2TextLayout::lay_out_pages(text, columns, rows)) {
        std::string line =
            std::string(ENTRIES[static_cast<int>(page.enter)]) + ": " + join_texts(page.lines, "/");
        line += page.carried != 0 ? " carried" : "";
        // Each beat is written as its cell, then p for a pause or s with the sound's number: 5s7
        // is sound 7 at cell 5.
        for (const TextBeat& beat : page.beats) {
            line +=
                " " + std::to_string(beat.at) + (beat.pause ? "p" : "s" + std::to_string(beat.id));
        }
        written.push_back(line);
    }
    return written;
}

// With two rows, a third line opens a new page. The scrolling marks instead carry the bottom line
// up to the top of the next page, as B is in B/C.
TEST(TextLayout, TurnsPagesAtTheirMarks) {
    EXPECT_THAT(pages(""), ElementsAre("start: "));
    EXPECT_THAT(pages("A\nB\nC"), ElementsAre("start: A/B", "page: C"));
    EXPECT_THAT(pages("A\nB\uE001C"), ElementsAre("start: A/B", "scroll: B/C carried"));
    EXPECT_THAT(pages("A\nB\uE002C\uE001D"),
                ElementsAre("start: A/B", "scroll_nowait: B/C carried", "scroll: C/D carried"));
    EXPECT_THAT(pages("A\uE003B"), ElementsAre("start: A", "text: B"));
    EXPECT_THAT(pages("A\uE000"), ElementsAre("start: A")) << "the text's own wait";
    // Unlike the wait mark above, this mark at the very end still makes a page, with an empty line
    // under the carried one.
    EXPECT_THAT(pages("A\uE002"), ElementsAre("start: A", "scroll_nowait: A/ carried"));
    EXPECT_EQ(Gen2TextLayout::standing_page("A\nB\nC"), "C");
}

// The first line needs 10 + 1 + 4 + 1 + 3 = 19 cells and has 18, so its last word would stand
// alone. It joins the next line instead if both fit there: the GREAT BALL. takes 15. This works
// across a scroll mark too. In the last case the joined line would need 22 cells, so the written
// breaks stay.
TEST(TextLayout, LeavesNoSingleWordBehindALongName) {
    EXPECT_THAT(pages("MAXIMILIAN used the\nGREAT BALL."),
                ElementsAre("start: MAXIMILIAN used/the GREAT BALL."));
    EXPECT_THAT(pages("It's you!\nMAXIMILIAN of home!\uE001Come in."),
                ElementsAre("start: It's you!/MAXIMILIAN of",
                            "scroll: MAXIMILIAN of/home! Come in. carried"));
    // Nothing is won here, so every line stays as it was written.
    EXPECT_THAT(pages("MAXIMILIAN used the\nVERY GREAT BALL...\uE000A\nB"),
                ElementsAre("start: MAXIMILIAN used/the", "page: VERY GREAT BALL...", "page: A/B"));
}

// The sign # takes five cells. The first line would need 11 + 5 + 3 = 19 of 18, so the short form
// with two cells is used, and the sound falls at 11 + 2 + 3 = 16. The second text fills exactly 18
// cells and stays as written.
TEST(TextLayout, WritesTheSeriesShortWhereItsNameDoesNotFit) {
    const std::string sound = Gen2TextStream::sound_token(7);
    EXPECT_THAT(pages("Oh no! The #MON" + sound + "\nbroke free!"),
                ElementsAre("start: Oh no! The <VELL>MON/broke free! 16s7"));
    EXPECT_THAT(pages("Use next #MON?"), ElementsAre("start: Use next #MON?"));
}

// A beat counts the cells shown before it on its page, carried lines included: BC and D put the
// sound at 3. A line break adds no cell, and counting starts again on every page.
TEST(TextLayout, PlacesSoundsByCells) {
    const std::string sound = Gen2TextStream::sound_token(7);
    EXPECT_THAT(pages("Hello" + sound + " you"), ElementsAre("start: Hello you 5s7"));
    EXPECT_THAT(pages("It's\uE007"), ElementsAre("start: It's 3p"));
    // A sound behind a blank is placed at the end of the word before it, at 3 and not at 4.
    EXPECT_THAT(pages("It's " + sound + "you"), ElementsAre("start: It's you 3s7"));
    EXPECT_THAT(pages("A\nBC\uE001D" + sound + "E"),
                ElementsAre("start: A/BC", "scroll: BC/DE carried 3s7"));
    // A word that a sound divides moves on as a whole, and the sound with its letter.
    EXPECT_THAT(pages(" the end" + sound + "longerword", 14),
                ElementsAre("start:  the/endlongerword 7s7"));
    EXPECT_THAT(pages("abc de" + sound + "fg", 6, 1), ElementsAre("start: abc", "page: defg 2s7"));
    // Here the sound stands before the word, so it stays on the first page when the word moves on.
    EXPECT_THAT(pages("abc " + sound + "defg", 6, 1), ElementsAre("start: abc 3s7", "page: defg"));
}

TEST(TextLayout, ReportsMarkersThatNobodyFilled) {
    // The number marker comes first in the text, yet the other one is reported, so the answer does
    // not follow their order in the text. Markers such as the player's name are not counted.
    EXPECT_EQ(Gen2TextLayout::unfilled_marker("<NUM_1> <RAM_2>"), "<RAM_");
    EXPECT_EQ(Gen2TextLayout::unfilled_marker("<PLAYER>"), "");
    Log log;
    std::vector<std::string> lines;
    log.add_sink([&](LogLevel, const std::string& line) { lines.push_back(line); });
    // The line break and the quotes are escaped, which keeps the report on a single line of the
    // log. The second text has no marker and adds nothing.
    Gen2TextLayout::refuse_unfilled("a\n\"<NUM_1>\"", log);
    Gen2TextLayout::refuse_unfilled("fine", log);
    EXPECT_THAT(lines, ElementsAre("[Gen2TextLayout] <NUM_ reached the screen unfilled: "
                                   "a\\n\\\"<NUM_1>\\\""));
}

} // namespace
} // namespace tavrel
