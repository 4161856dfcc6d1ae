/*
 * Joins the lines of a dialogue in two passes: the first finds the smallest indent, the second
 * measures each line and puts the fitting break before it.
 */
#include "cartridge_kit/script/text_lines.h"

#include <algorithm>
#include <climits>

#include "cartridge_kit/script/text_encoder.h"
#include "game/core/text.h"

namespace tavrel {

namespace {

constexpr int BOX_WIDTH = 18, BOX_ROWS = 2;
constexpr std::string_view SCROLL = "\uE001";

} // namespace

DisplayLines display_lines(std::span<const SourceLine> lines) {
    DisplayLines display;
    int margin = INT_MAX;
    for (const SourceLine& line : lines) {
        // Blank lines have no say in the margin.
        margin = line.text.empty() ? margin : std::min(margin, line.indent);
    }
    int rows = 0;
    bool new_page = false;
    for (const SourceLine& line : lines) {
        if (line.text.empty()) {
            // Blank lines before the first printed row begin no page.
            new_page = rows > 0;
            continue;
        }
        const int width = text_width(line.text) + line.indent - margin;
        if (width > BOX_WIDTH) {
            display.ok = false;
            display.line = line.number;
            display.message = format_text("this line is %d letters wide, and %d fit into the box",
                                          width, BOX_WIDTH);
            return display;
        }
        if (width > 0) {
            if (new_page) {
                display.text += NEW_PAGE;
                rows = 0;
            } else if (rows > 0) {
                // Rows are counted on past the second, so the third and each later one scrolls
                // until a new page sets the count back to 0.
                display.text += rows < BOX_ROWS ? "\n" : SCROLL;
            }
            new_page = false;
            ++rows;
            // Indents of 4 and 6 become 0 and 2 spaces.
            display.text.append(static_cast<std::size_t>(line.indent - margin), ' ');
        }
        display.text += line.text;
    }
    return display;
}

} // namespace tavrel
