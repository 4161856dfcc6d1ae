#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/data/text/lettering.h"
#include "game/import/text/gen2_text_stream.h"

namespace tavrel {

class Log;

/// How the text before a page gives way to it.
enum class PageEntry {
    START,        ///< it is the first
    PAGE,         ///< the page before was full or has ended: a button, then a new paragraph
    TEXT,         ///< a button, then at once a clear box
    SCROLL,       ///< a button, then the lines move up
    SCROLL_NOWAIT ///< the lines move up by themselves
};

/// What a text window shows at a time.
struct TextPage {
    std::vector<std::string> lines;
    PageEntry enter = PageEntry::START;
    int carried = 0;             ///< lines that the page before has shown already: 0 or 1
    std::vector<TextBeat> beats; ///< each is due once `at` cells of the page are shown
};

/// Display text as lines and pages. Widths count cells of the font, of which a ligature takes one
/// and some words two or four.
namespace Gen2TextLayout {

/// The text area of the standard dialogue box.
inline constexpr int TEXTBOX_COLUMNS = 18, TEXTBOX_ROWS = 2;

/// Breaks lines between words, and within words that are too long for a line.
std::vector<std::string> wrap_lines(std::string_view text, int columns,
                                    const Lettering& = Lettering::SECOND_GENERATION);

/// The same text with the name of the series in short, in lines that would not fit without that.
std::string fitting(std::string_view text, int columns, const Lettering&,
                    Gen2Text::Font font = Gen2Text::FONT_MAIN);

/// The pages of a text with all its marks. An empty text is a page with an empty line. Behind a
/// break at the very end there is none.
std::vector<TextPage> lay_out_pages(std::string_view text, int columns, int rows,
                                    const Lettering& = Lettering::SECOND_GENERATION);

/// Whether the text ends with such a break: it waits for a button, whatever follows.
bool waits_at_end(std::string_view text);

/// What is left standing once a text has been read: the last page's lines, with line breaks.
std::string standing_page(std::string_view text, const Lettering& = Lettering::SECOND_GENERATION);

/// How the first kind of marker begins that nobody has filled; empty for a finished text.
std::string_view unfilled_marker(std::string_view text);

/// Reports a text that reaches the screen with such a marker. It is shown all the same.
void refuse_unfilled(std::string_view text, Log& log);

} // namespace Gen2TextLayout

} // namespace tavrel
