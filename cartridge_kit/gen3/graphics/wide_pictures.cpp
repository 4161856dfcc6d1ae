/*
 * Reads a file of letter drawings into pictures by name, and answers later lookups from memory.
 * The constructor walks through the statements and read() turns each drawing into pixels. Lookups
 * hand out references, even for a missing name, so callers get a picture after the complaint too.
 */
#include "cartridge_kit/gen3/graphics/wide_pictures.h"

#include <algorithm>

namespace tavrel {

WidePictures::WidePictures(Gen3Kit& kit, const std::string& file) : kit_(kit), file_(file) {
    std::string letters;
    const std::vector<SourceLine> lines = kit.country(file);
    for (const Statement& statement : statements_of(lines)) {
        const std::vector<std::string_view> words = words_of(statement);
        if (words[0] == "letters" && words.size() == 2) {
            // Holds for all drawings below until the next such line. Before the first one no
            // letter is known, and rows are refused.
            letters = words[1];
        } else if (words.size() == 2 && (words[0] == "picture" || words[0] == "mirrored")) {
            read(statement, letters);
        }
    }
}

void WidePictures::read(const Statement& statement, std::string_view letters) {
    const std::vector<std::string_view> words = words_of(statement);
    const bool is_half = words[0] == "mirrored";
    std::vector<PixelBuffer>& pictures = pictures_[std::string(words[1])];
    for (int y = 0; const SourceLine& line : statement.below) {
        const std::vector<std::string_view> rows = words_of(line.text);
        const int factor = is_half ? 2 : 1;
        // The first row settles how many pictures there are and how wide; the number of lines
        // gives the height.
        for (std::size_t i = pictures.size(); y == 0 && i < rows.size(); ++i) {
            pictures.emplace_back(factor * static_cast<int>(rows[i].size()),
                                  static_cast<int>(statement.below.size()));
        }
        for (std::size_t i = 0; i < rows.size(); ++i) {
            std::string row(rows[i]);
            if (is_half) {
                // The half "..#" becomes "..##..".
                row.append(rows[i].rbegin(), rows[i].rend());
            }
            // The count is compared first, so pictures[i] exists when its width is read.
            if (rows.size() != pictures.size() || std::ssize(row) != pictures[i].width ||
                row.find_first_not_of(letters) != row.npos) {
                kit_.complain(file_, line.number, "This is no row of the picture.");
                return;
            }
            for (int x = 0; const char letter : row) {
                // A letter's place is its colour: with ".#sdhk", s is 2.
                pictures[i].set(x++, y, static_cast<std::uint8_t>(letters.find(letter)));
            }
        }
        ++y;
    }
}

const std::vector<PixelBuffer>& WidePictures::all(std::string_view name) const {
    // Holds one picture, not none, because at() takes the size less one.
    static const std::vector<PixelBuffer> NOTHING(1);
    const auto found = pictures_.find(name);
    if (found == pictures_.end() || found->second.empty()) {
        kit_.complain(file_ + " has no picture of " + std::string(name) + ".");
        return NOTHING;
    }
    return found->second;
}

const PixelBuffer& WidePictures::at(std::string_view name, std::size_t number) const {
    const std::vector<PixelBuffer>& pictures = all(name);
    // A number too high gives the last picture.
    return pictures[std::min(number, pictures.size() - 1)];
}

void lay_over(PixelBuffer& picture, const PixelBuffer& part, int x, int y) {
    for (int row = 0; row < part.height; ++row) {
        for (int column = 0; column < part.width; ++column) {
            if (const std::uint8_t pixel = part.at(column, row)) {
                picture.set(x + column, y + row, pixel);
            }
        }
    }
}

} // namespace tavrel
