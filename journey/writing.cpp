/*
 * Reads the screens that lie over the map by their pixels. The constructor draws the printable
 * codes of the game's font and keeps a pixel pattern for each; look() renders the overlays, cuts
 * the picture into cells and turns them back into codes. text(), asks() and way_to() work on the
 * lines that the last look() left, so they know nothing of a later change until it runs again.
 */
#include "journey/writing.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "game/core/text.h"
#include "game/render/menu/menu_page.h"
#include "game/render/text/font.h"
#include "game/world/screen/world_stage.h"

namespace tavrel {
namespace {

constexpr int CURSOR = Gen2MenuPage::CURSOR_CODE, BLANK = Gen2Text::SPACE, TIMES = 0xF1;

/// Which pixels of a cell are black, bit by bit.
template <typename IsBlack>
std::uint64_t pattern(IsBlack is_black) {
    // The first pixel ends up in the highest bit, and 64 bits hold no more than an 8 by 8 cell.
    // Font and picture both pass through here, which makes their patterns comparable.
    std::uint64_t bits = 0;
    for (int pixel = 0; pixel < TILE * TILE; ++pixel) {
        bits = bits << 1 | (is_black(pixel % TILE, pixel / TILE) ? 1U : 0U);
    }
    return bits;
}

/// The same in a picture, where letters may have any colour that is darker than their paper.
std::uint64_t pattern_at(const Picture& picture, Point corner) {
    const auto light = [&](int x, int y) {
        const Pixel pixel = picture.at(corner.x + x, corner.y + y);
        return pixel.r + pixel.g + pixel.b;
    };
    int paper = 0;
    for (int pixel = 0; pixel < TILE * TILE; ++pixel) {
        paper = std::max(paper, light(pixel % TILE, pixel / TILE));
    }
    // Ink has less than two thirds of the light of the cell's brightest pixel: on paper of 765,
    // that is 509 or less. A cell of a single colour has none, even if it is black, and reads as
    // blank.
    return pattern([&](int x, int y) { return light(x, y) * 3 < paper * 2; });
}

} // namespace

Writing::Writing(const GameData& data) : lettering_(Lettering::of(data)), letters_{{0, BLANK}} {
    const auto font = Gen2Font::from_data(&data);
    for (int code = Gen2Text::FIRST_PRINTABLE; font && code <= 0xFF; ++code) {
        PixelBuffer cell(TILE, TILE);
        font->draw_code(code, cell, {0, 0});
        // Where two codes look alike the first one stays, so whatever draws nothing is read as
        // BLANK.
        letters_.emplace(pattern([&](int x, int y) { return cell.at(x, y) > 0; }),
                         static_cast<std::uint8_t>(code));
    }
}

bool Writing::look(const WorldStage& stage) {
    constexpr int BOTTOM = 16 * TILE; // where a text box has its arrow
    ScreenHost host;
    host.begin({ScreenHost::WIDTH, ScreenHost::HEIGHT}, false);
    stage.overlays.show(host);
    const Picture picture = flatten(host.frame());
    std::vector<Bytes> lines;
    bool arrow = false;
    for (Point at; at.y < picture.height; at.y += TILE) {
        Bytes& line = lines.emplace_back();
        for (at.x = 0; at.x < picture.width; at.x += TILE) {
            const auto letter = letters_.find(pattern_at(picture, at));
            line.push_back(letter == letters_.end() ? BLANK : letter->second);
            if (line.back() == Gen2MenuPage::DOWN_ARROW_CODE && at.y >= BOTTOM) {
                arrow = true;
                // Taken out of the line, or each blink would count as a change of the text.
                line.back() = BLANK;
            }
        }
    }
    const bool changed = lines != lines_;
    // An arrow once seen still counts while it is blinked off, until the text itself changes.
    arrow_ = arrow || (arrow_ && !changed);
    lines_ = std::move(lines);
    return changed;
}

std::string Writing::text() const {
    std::string text;
    for (const Bytes& line : lines_) {
        for (const std::uint8_t letter : line) {
            text += letter == BLANK ? " " : lettering_.character(letter);
        }
        text += ' ';
    }
    std::vector<std::string> words = split_text(text, ' ');
    std::erase(words, "");
    return join_texts(words, " ");
}

bool Writing::asks() const {
    const bool cursor = std::ranges::any_of(
        lines_, [](const Bytes& line) { return std::ranges::count(line, CURSOR) > 0; });
    return cursor && (!arrow_ || text().ends_with('?')); // some questions have both
}

int Writing::at(int x, int y) const {
    const Bytes& line = lines_[static_cast<std::size_t>(y)];
    return x >= 0 && x < std::ssize(line) ? line[static_cast<std::size_t>(x)] : BLANK;
}

bool Writing::stands_at(int x, int y, ByteView letters) const {
    for (const int letter : letters) {
        if (at(x++, y) != letter) {
            return false;
        }
    }
    // The row has to end here, or POTION would also be found in POTIONS.
    return at(x, y) == BLANK || at(x, y) == CURSOR || at(x, y) == TIMES;
}

Button Writing::way_to(std::string_view row) const {
    const Bytes letters = lettering_.encode(row);
    std::vector<Point> cursors, places; // a place is where a cursor would stand before the row
    for (int y = 0; y < std::ssize(lines_); ++y) {
        for (int x = 0; x < std::ssize(lines_[static_cast<std::size_t>(y)]); ++x) {
            if (at(x, y) == CURSOR) {
                cursors.push_back({x, y});
            }
            if ((at(x, y) == CURSOR || at(x, y) == BLANK) && stands_at(x + 1, y, letters)) {
                places.push_back({x, y});
            }
        }
    }
    if (cursors.empty() || places.empty()) {
        return Button::NONE;
    }
    // Where menus lie over each other, the right cursor stands in the row's own column.
    std::pair<Point, Point> way{cursors[0], places[0]};
    const auto off = [](const std::pair<Point, Point>& way) {
        return std::abs(way.first.x - way.second.x);
    };
    // The pair that is closest in columns wins, the earliest on a tie. With cursors in columns 0
    // and 11 and a place in 11, the distances are 11 and 0, so the second cursor is taken.
    for (const Point cursor : cursors) {
        for (const Point place : places) {
            way = off({cursor, place}) < off(way) ? std::pair(cursor, place) : way;
        }
    }
    const auto [from, to] = way;
    if (from.y == to.y + 1 && at(from.x + 1, from.y) == BLANK) {
        return Button::A; // it stands beside an icon, lower than the name
    }
    if (from.y != to.y) {
        return to.y > from.y ? Button::DOWN : Button::UP;
    }
    // Both are on one line now. Anything written between them means that the cursor stands before
    // another entry; with blanks alone it belongs to this row already.
    for (int x = from.x + 1; x <= to.x; ++x) {
        if (at(x, to.y) != BLANK) {
            return Button::RIGHT;
        }
    }
    return to.x < from.x ? Button::LEFT : Button::A;
}

} // namespace tavrel
