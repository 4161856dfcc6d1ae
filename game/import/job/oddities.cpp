/*
 * Looks for odd values and misread pictures in what an import has read, and reports them without
 * refusing anything. in_values() and gaps_in() walk a value recursively and collect in Found,
 * which counts the finds and keeps the path of the first, so each kind gives at most one line.
 * is_shifted() compares the two bits of a picture's pixels instead.
 */
#include "game/import/job/oddities.h"

#include <algorithm>
#include <cstdint>

#include "game/core/text.h"

namespace tavrel::Oddities {
namespace {

constexpr int TILE_SIDE = 8, LAST_COLOUR = 0x7FFF;

/// What has been found, and where first.
struct Found {
    int count = 0;
    std::string first;

    void add(const std::string& path) {
        if (count++ == 0) {
            first = path;
        }
    }
    void tell(const char* what, std::string_view where, std::vector<std::string>& lines) const {
        if (count > 0) {
            lines.push_back(format_text("%s: %d %s, the first at %s", std::string(where).c_str(),
                                        count, what, first.c_str()));
        }
    }
};

bool holds_colours(std::string_view key) {
    return key.find("palette") != std::string_view::npos || key == "colors" || key == "normal" ||
           key == "shiny";
}

/// A byte without a character is written as its number: "<0A>".
bool has_stray_byte(std::string_view text) {
    constexpr std::string_view DIGITS = "0123456789ABCDEF";
    for (std::size_t at = text.find('<'); at != std::string_view::npos;
         at = text.find('<', at + 1)) {
        // In "A<0A>" the brackets are at 1 and 4, within the 5 characters. "<PK>" is no match, as
        // P is not among the digits.
        if (at + 3 < text.size() && text[at + 3] == '>' &&
            DIGITS.find(text[at + 1]) != std::string_view::npos &&
            DIGITS.find(text[at + 2]) != std::string_view::npos) {
            return true;
        }
    }
    return false;
}

struct Search {
    Found colours, texts;

    // in_palette is handed down and never taken back, so numbers at any depth below a key such as
    // "palette" count as colours: 0x7FFF passes, 0x8000 is odd.
    void look(const Value& value, const std::string& path, bool in_palette) {
        if (const Record* record = value.if_object()) {
            for (const auto& [key, inner] : *record) {
                look(inner, path.empty() ? std::string(key) : path + "." + std::string(key),
                     in_palette || holds_colours(key));
            }
        } else if (const List* list = value.if_array()) {
            for (const Value& inner : *list) {
                // Entries take the path of their list without an index, so a find names the key
                // and not the row.
                look(inner, path, in_palette);
            }
        } else if (value.is_string()) {
            if (has_stray_byte(as_text(value))) {
                texts.add(path);
            }
        } else if (in_palette && as_int(value) > LAST_COLOUR) {
            colours.add(path);
        }
    }
};

void look_for_gaps(const Value& value, const std::string& path, Found& gaps) {
    const Record* const record = value.if_object();
    const List* const list = value.if_array();
    // Numbers are no gaps, so a 0 goes unreported.
    if ((record && record->empty()) || (list && list->empty()) ||
        (value.is_string() && as_text(value).empty())) {
        gaps.add(path);
    } else if (record) {
        for (const auto& [key, inner] : *record) {
            look_for_gaps(inner, path + "." + std::string(key), gaps);
        }
    } else if (list) {
        for (const Value& inner : *list) {
            look_for_gaps(inner, path, gaps);
        }
    }
}

} // namespace

bool is_shifted(const PixelBuffer& pixels) {
    constexpr int FEW = 32; // differences that prove nothing
    int within = 0, below = 0;
    for (int y = 0; y + 1 < pixels.height; ++y) {
        // The row below the last one of a tile lies in another tile, whose bytes do not follow on.
        if (y % TILE_SIDE == TILE_SIDE - 1) {
            continue;
        }
        for (int x = 0; x < pixels.width; ++x) {
            // A tile row is two bytes, first the low bits and then the high bits. Read one byte
            // off, the high bits of a row belong with the low bits of the next, so these two agree
            // more often than the two bits of one pixel.
            const int first = pixels.at(x, y) & 1, second = pixels.at(x, y) >> 1 & 1;
            within += first != second;
            below += second != (pixels.at(x, y + 1) & 1);
        }
    }
    // With below at 30 the margin is 32, so within must exceed 62; with 300 the margin is 100, so
    // it must exceed 400.
    return within > below + std::max(FEW, below / 3); // dithered pictures come close to it
}

std::string gaps_in(const Value& value, std::string_view where) {
    Found gaps;
    look_for_gaps(value, std::string(where), gaps);
    std::vector<std::string> lines;
    gaps.tell("texts or lists without anything in them", where, lines);
    return lines.empty() ? std::string() : lines.front();
}

std::vector<std::string> in_values(const Value& value, std::string_view where) {
    Search search;
    search.look(value, {}, holds_colours(where));
    std::vector<std::string> lines;
    search.colours.tell("colours of more than 15 bits", where, lines);
    search.texts.tell("texts with bytes that are no character", where, lines);
    return lines;
}

} // namespace tavrel::Oddities
