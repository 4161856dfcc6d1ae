/*
 * Turns display text into lines and pages that fit a window measured in cells. lay_out_pages takes
 * the sounds out as beats, shortens the series name, lets overlong lines flow on, then wraps the
 * text between one break mark and the next. Wrapped lines are views into one u32string and beats
 * are positions in it, so that string must stay alive and unchanged while pages are built; the
 * steps that edit it come first. wrap_lines and fitting use single stages of the same path.
 */
#include "game/data/text/text_layout.h"

#include <algorithm>
#include <utility>

#include "game/core/log.h"
#include "game/core/text.h"

namespace tavrel::Gen2TextLayout {

namespace {

using Characters = std::u32string_view;

/// No word of the character sets packs more characters into a cell.
constexpr std::size_t MOST_CHARACTERS_IN_CELL = 8;

struct Break {
    std::string_view mark;
    PageEntry enter;
};
constexpr Break BREAKS[] = {
    {Gen2TextStream::PAGE_BREAK, PageEntry::PAGE},
    {Gen2TextStream::SCROLL_BREAK, PageEntry::SCROLL},
    {Gen2TextStream::SCROLL_NOWAIT_BREAK, PageEntry::SCROLL_NOWAIT},
    {Gen2TextStream::PROMPT_BREAK, PageEntry::TEXT},
};

const Break* break_at(char32_t character) {
    const auto found = std::ranges::find(BREAKS, character, [](const Break& row) {
        return Gen2TextStream::mark_character(row.mark);
    });
    return found == std::end(BREAKS) ? nullptr : found;
}

/// Whether the player has to press a button here.
bool waits(char32_t character) {
    const Break* mark = break_at(character);
    return mark != nullptr && mark->enter != PageEntry::SCROLL_NOWAIT;
}

int width_of(Characters text, const Lettering& lettering,
             Gen2Text::Font font = Gen2Text::FONT_MAIN) {
    return static_cast<int>(lettering.encode(text_of_characters(text), font).size());
}

/// Cuts a text into lines, which are parts of it: only spaces and line breaks are left out.
class Wrapping {
public:
    Wrapping(int columns, const Lettering& lettering) : columns_(columns), lettering_(lettering) {}

    void add_paragraph(Characters text) {
        // An empty view that still points into the text, because add_word widens the line from its
        // data pointer and callers compute offsets from it.
        line_ = text.substr(0, 0);
        text = text.substr(0, text.find_last_not_of(U' ') + 1);
        while (!text.empty()) {
            // A word brings the spaces before it along.
            const std::size_t begin = std::min(text.find_first_not_of(U' '), text.size());
            const std::size_t end = std::min(text.find(U' ', begin), text.size());
            add_word(text.substr(0, end));
            text.remove_prefix(end);
        }
        // Pushed even when empty, so each paragraph has at least one line and lines.back() is
        // valid for callers.
        lines_.push_back(line_);
    }

    std::vector<Characters> take() { return std::move(lines_); }

private:
    std::size_t most_characters() const {
        return static_cast<std::size_t>(columns_) * MOST_CHARACTERS_IN_CELL;
    }
    bool fits(Characters text) const {
        // Counting characters first turns a long text down without encoding it: with 18 columns,
        // anything above 144 characters.
        return text.size() <= most_characters() && width_of(text, lettering_) <= columns_;
    }

    // The word must begin where the line ends in memory. If both do not fit together, the line is
    // closed and the word opens the next one without its leading spaces; spaces at the start of a
    // paragraph stay.
    void add_word(Characters word) {
        const Characters longer(line_.data(), line_.size() + word.size()); // it follows the line
        if (fits(longer)) {
            line_ = longer;
            return;
        }
        if (!line_.empty()) {
            lines_.push_back(line_);
            word.remove_prefix(std::min(word.find_first_not_of(U' '), word.size()));
        }
        while (!fits(word)) {
            std::size_t head = std::min(word.size(), most_characters());
            // At least one character is taken even if it is too wide, or the outer loop would not
            // end. A word of 20 one-cell letters in 18 columns is cut into 18 and 2.
            while (head > 1 && !fits(word.substr(0, head))) {
                --head;
            }
            lines_.push_back(word.substr(0, head));
            word.remove_prefix(head);
        }
        line_ = word;
    }

    int columns_;
    const Lettering& lettering_;
    std::vector<Characters> lines_;
    Characters line_;
};

std::vector<Characters> wrapped(Characters text, int columns, const Lettering& lettering) {
    Wrapping wrapping(columns, lettering);
    // With <= an empty text still gives one empty line, and a text that ends in a line break gives
    // an empty last one.
    for (std::size_t begin = 0; begin <= text.size();) {
        const std::size_t end = std::min(text.find(U'\n', begin), text.size());
        wrapping.add_paragraph(text.substr(begin, end - begin));
        begin = end + 1;
    }
    return wrapping.take();
}

/// Whether a new line begins here, but no new paragraph.
bool parts_lines(char32_t character) {
    const Break* mark = break_at(character);
    // Relies on the order of PageEntry, in which the two scrolls stand last.
    return character == U'\n' || (mark != nullptr && mark->enter >= PageEntry::SCROLL);
}

int lines_in(std::u32string text, int columns, const Lettering& lettering) {
    std::ranges::replace_if(text, parts_lines, U'\n');
    return static_cast<int>(wrapped(text, columns, lettering).size());
}

/// A longer word for the series leaves less room than the cartridges' texts count on. A line that
/// would not fit has a short one, which loses at most so many letters.
void shorten_series(std::u32string& text, std::vector<TextBeat>& beats, int columns, int letters,
                    const Lettering& lettering, Gen2Text::Font font = Gen2Text::FONT_MAIN) {
    const std::u32string series = characters_of(lettering.series());
    for (std::size_t begin = 0; begin < text.size();) {
        // Searched afresh each time, since a replacement moves the end of the line.
        const auto end_of_line = [&] {
            return static_cast<std::size_t>(
                std::find_if(text.begin() + static_cast<std::ptrdiff_t>(begin), text.end(),
                             [](char32_t c) { return c == U'\n' || break_at(c); }) -
                text.begin());
        };
        for (const Characters word : {Characters(series), Characters(U"#")}) {
            const Characters line = Characters(text).substr(begin, end_of_line() - begin);
            const std::size_t place = line.find(word);
            if (place == Characters::npos) {
                continue;
            }
            const int missing = width_of(line, lettering, font) - columns;
            if (missing <= 0) {
                continue;
            }
            const std::u32string brief =
                characters_of(lettering.series_in_short(std::min(missing, letters), font));
            text.replace(begin + place, word.size(), brief);
            // Beats behind the start of the word move with the text: if 8 characters become 7, a
            // beat at 20 drops to 19, while one right at the word's start stays.
            const int longer = static_cast<int>(brief.size()) - static_cast<int>(word.size());
            for (TextBeat& beat : beats) {
                beat.at += beat.at > static_cast<int>(begin + place) ? longer : 0;
            }
        }
        begin = end_of_line() + 1;
    }
}

/// What a line is too long for opens the next one, and so on.
std::u32string flowing(std::u32string text, int columns, const Lettering& lettering) {
    for (std::size_t begin = 0;;) {
        const auto end =
            static_cast<std::size_t>(std::find_if(text.begin() + static_cast<std::ptrdiff_t>(begin),
                                                  text.end(), parts_lines) -
                                     text.begin());
        if (end == text.size()) {
            return text;
        }
        const std::vector<Characters> lines =
            wrapped(Characters(text).substr(begin, end - begin), columns, lettering);
        begin = end + 1;
        // Where the last wrapped part begins. The space before it trades places with the break at
        // the line's end: at 7 columns "AAAA BBB\nCC" becomes "AAAA\nBBB CC". Going on from that
        // part lets the joined line overflow in turn. A word cut in the middle has no space there,
        // so its break stays put.
        const auto rest = static_cast<std::size_t>(lines.back().data() - text.data());
        if (lines.size() > 1 && text[rest - 1] == U' ') {
            text[rest - 1] = std::exchange(text[end], U' ');
            begin = rest;
        }
    }
}

/// Texts are written for names of seven letters. A longer one must not leave a single word behind,
/// on a line or even a page of its own.
void carry_over_long_lines(std::u32string& text, int columns, const Lettering& lettering) {
    for (std::size_t begin = 0; begin < text.size();) {
        const auto paragraph = std::find_if(
            text.begin() + static_cast<std::ptrdiff_t>(begin), text.end(),
            [](char32_t character) { return break_at(character) && !parts_lines(character); });
        const std::size_t length = static_cast<std::size_t>(paragraph - text.begin()) - begin;
        const std::u32string written = text.substr(begin, length);
        const int lines = lines_in(written, columns, lettering);
        // More lines than the breaks account for means that some line was wrapped.
        if (lines > 1 + std::ranges::count_if(written, parts_lines)) {
            const std::u32string better = flowing(written, columns, lettering);
            // New breaks are taken only if they save a line. flowing swaps characters one for one,
            // so length and the positions of the beats still hold.
            if (lines_in(better, columns, lettering) < lines) {
                text.replace(begin, length, better);
            }
        }
        begin += length + 1;
    }
}

} // namespace

std::vector<std::string> wrap_lines(std::string_view text, int columns,
                                    const Lettering& lettering) {
    std::vector<std::string> lines;
    if (columns > 0) {
        const std::u32string all = characters_of(text);
        for (const Characters line : wrapped(all, columns, lettering)) {
            lines.push_back(text_of_characters(line));
        }
    }
    return lines;
}

std::string fitting(std::string_view text, int columns, const Lettering& lettering,
                    Gen2Text::Font font) {
    std::u32string all = characters_of(text);
    std::vector<TextBeat> beats;
    // No next line can take the rest here, so the name may lose as many letters as are missing,
    // down to its first.
    shorten_series(all, beats, columns, columns, lettering, font);
    return text_of_characters(all);
}

std::vector<TextPage> lay_out_pages(std::string_view text, int columns, int rows,
                                    const Lettering& lettering) {
    std::vector<TextPage> pages;
    if (columns <= 0 || rows <= 0) {
        return pages;
    }
    SplitText split = Gen2TextStream::split_sounds(text);
    std::u32string all = characters_of(split.text);
    shorten_series(all, split.beats, columns, 1, lettering); // the rest opens the next line
    carry_over_long_lines(all, columns, lettering);
    auto next_beat = split.beats.begin();

    TextPage page;
    int page_cells = 0;
    const auto turn_page = [&](PageEntry enter) {
        pages.push_back(std::move(page));
        page = {};
        page.enter = enter;
        page_cells = 0;
    };

    for (std::size_t begin = 0;;) {
        const std::size_t end = static_cast<std::size_t>(
            std::find_if(all.begin() + static_cast<std::ptrdiff_t>(begin), all.end(), break_at) -
            all.begin());
        const Characters segment = Characters(all).substr(begin, end - begin);

        const std::vector<Characters> lines = wrapped(segment, columns, lettering);
        for (std::size_t i = 0; i < lines.size(); ++i) {
            const int width = width_of(lines[i], lettering);
            page.lines.push_back(text_of_characters(lines[i]));
            // Beats of a later line wait for that line, and the segment's last line takes all that
            // remain up to its end.
            for (; next_beat != split.beats.end() && next_beat->at <= static_cast<int>(end);
                 ++next_beat) {
                // It stands on the line of the character that it follows.
                const Characters::const_pointer place = all.data() + next_beat->at;
                const bool follows = place != segment.data() && place[-1] != U'\n';
                // With "AB CD" wrapped after AB, a beat at 3 follows the space and stays on the
                // first line, while one at 4 goes to the second. Right after a line break it
                // belongs to the line that starts there.
                if (i + 1 < lines.size() && lines[i + 1].data() <= place - (follows ? 1 : 0)) {
                    break;
                }
                const Characters before =
                    lines[i].substr(0, static_cast<std::size_t>(place - lines[i].data()));
                const std::size_t said =
                    before.find_last_not_of(U' ') + 1; // spaces need no waiting
                page.beats.push_back(*next_beat);
                // Counted in cells from the top of the page: after a line of 10 cells and three
                // one-cell letters of the next, it is 13.
                page.beats.back().at = page_cells + width_of(before.substr(0, said), lettering);
            }
            page_cells += width;
            if (static_cast<int>(page.lines.size()) >= rows) {
                turn_page(PageEntry::PAGE);
            }
        }

        // A waiting break at the very end opens no page, unless a beat is left behind it, which
        // needs one more round to find its place. A scroll without waiting does open one.
        if (end == all.size() ||
            (end + 1 == all.size() && waits(all[end]) && next_beat == split.beats.end())) {
            break;
        }
        // The page is already empty if the last line has just filled the one before, and turning
        // again would add a blank one. Either way the mark then decides how the new page is
        // entered.
        if (!page.lines.empty()) {
            turn_page(PageEntry::PAGE);
        }
        page.enter = break_at(all[end])->enter;
        if (rows > 1 &&
            (page.enter == PageEntry::SCROLL || page.enter == PageEntry::SCROLL_NOWAIT)) {
            // Each segment yields at least one line, so the page before has one to carry. Its
            // cells count for the beats of the new page. With a single row it would leave no room
            // for new text.
            page.lines = {pages.back().lines.back()};
            page.carried = 1;
            page_cells = width_of(characters_of(page.lines.back()), lettering);
        }
        begin = end + 1;
    }
    if (!page.lines.empty()) {
        pages.push_back(std::move(page));
    }
    return pages;
}

bool waits_at_end(std::string_view text) {
    const std::u32string all = characters_of(text);
    return !all.empty() && waits(all.back());
}

std::string standing_page(std::string_view text, const Lettering& lettering) {
    const std::vector<TextPage> pages =
        lay_out_pages(text, TEXTBOX_COLUMNS, TEXTBOX_ROWS, lettering);
    return pages.empty() ? std::string() : join_texts(pages.back().lines, "\n");
}

std::string_view unfilled_marker(std::string_view text) {
    // The order of this list decides, not which marker comes first in the text.
    for (const std::string_view marker : {Gen2TextStream::RAM_MARKER, Gen2TextStream::NUMBER_MARKER,
                                          Gen2TextStream::BUFFER_MARKER}) {
        if (text.find(marker) != std::string_view::npos) {
            return marker;
        }
    }
    return {};
}

void refuse_unfilled(std::string_view text, Log& log) {
    const std::string_view marker = unfilled_marker(text);
    if (marker.empty()) {
        return;
    }
    // Escaping line breaks and control characters keeps the report on one line; a tab becomes
    // \x09. Bytes are compared as unsigned because those of UTF-8 characters may be negative as
    // char and would be escaped too.
    std::string escaped;
    for (const char c : text) {
        if (c == '\n') {
            escaped += "\\n";
        } else if (c == '"' || c == '\'' || c == '\\') {
            escaped += {'\\', c};
        } else if (static_cast<unsigned char>(c) < 0x20) {
            escaped += format_text("\\x%02x", static_cast<unsigned>(c));
        } else {
            escaped += c;
        }
    }
    log.error("Gen2TextLayout", std::string(marker) + " reached the screen unfilled: " + escaped);
}

} // namespace tavrel::Gen2TextLayout
