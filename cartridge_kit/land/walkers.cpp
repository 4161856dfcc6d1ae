/*
 * Reads people, things and creature icons from the country's text files and turns them into pixel
 * pictures. Both readers split their file into statements, take names and numbers from the words
 * of a statement, and give the rows below it to the same picture reader, which answers with an
 * empty list if a row does not fit. Faults go to the kit as complaints and reading continues, so
 * one run can name several. Parts are looked up while the file is read from top to bottom, so a
 * part must stand above the people who wear it.
 */
#include "cartridge_kit/land/walkers.h"

#include <algorithm>
#include <map>

#include "cartridge_kit/country_words.h"
#include "cartridge_kit/drawing.h"

namespace tavrel {

namespace {

constexpr int SIDE = 16, FACINGS = 3;
// A walker keeps the position in this list as its palette number, "red" being 0 and "rock" 7, so a
// new order would recolour walkers that are already drawn.
constexpr std::string_view COLOURS[] = {"red",  "blue",   "green", "brown",
                                        "pink", "silver", "tree",  "rock"};

using Pictures = std::vector<PixelBuffer>;

/// Puts a part over a picture; clear pixels leave what is there.
void cover(PixelBuffer& picture, const PixelBuffer& part, int top) {
    for (int y = 0; y < part.height; ++y) {
        for (int x = 0; x < part.width; ++x) {
            if (part.at(x, y) != 0) {
                picture.set(x, top + y, part.at(x, y));
            }
        }
    }
}

/// Who is drawn once bends the knees in the second picture.
PixelBuffer icon_of(std::span<const SourceLine> rows) {
    const std::vector<PixelBuffer> drawn = read_small_pictures(rows);
    // Looking at the first picture's height is enough, because pictures read together share one
    // height, the number of rows.
    if (drawn.empty() || drawn.size() > 2 || drawn[0].height != SIDE) {
        return {};
    }
    PixelBuffer icon(SIDE, 2 * SIDE);
    icon.blit(drawn[0], 0, 0);
    if (drawn.size() == 2) {
        icon.blit(drawn[1], 0, SIDE);
    } else {
        // Rows 0 to 13 land one pixel lower, on rows 17 to 30, and the bottom row 15 is put on row
        // 31. The feet stay on the ground while the body sinks; row 14 of the drawing is left out.
        icon.blit(drawn[0], {0, 0, SIDE, SIDE - 2}, 0, SIDE + 1);
        icon.blit(drawn[0], {0, SIDE - 1, SIDE, 1}, 0, 2 * SIDE - 1);
    }
    return icon;
}

} // namespace

std::vector<PixelBuffer> read_small_pictures(std::span<const SourceLine> rows) {
    std::vector<PixelBuffer> pictures;
    for (int y = 0; y < std::ssize(rows); ++y) {
        const std::vector<std::string_view> parts =
            words_of(rows[static_cast<std::size_t>(y)].text);
        // The first row settles how many pictures there are. A later row with more or fewer words
        // makes the whole drawing unreadable.
        if (y == 0) {
            pictures.assign(parts.size(), PixelBuffer(SIDE, static_cast<int>(rows.size())));
        }
        if (parts.size() != pictures.size()) {
            return {};
        }
        for (std::size_t i = 0; i < parts.size(); ++i) {
            std::string pixels(parts[i]);
            // Half a row is completed by its mirror image: "abcdefgh" becomes "abcdefghhgfedcba".
            if (pixels.size() == SIDE / 2) {
                pixels.append(parts[i].rbegin(), parts[i].rend());
            }
            if (pixels.size() != SIDE || !draw_row(pictures[i], 0, y, pixels)) {
                return {};
            }
        }
    }
    return pictures;
}

std::span<const std::string_view> walker_colours() {
    return COLOURS;
}

std::vector<CreatureIcon> read_icons(KitCartridge& kit) {
    std::vector<CreatureIcon> icons;
    const std::vector<SourceLine> lines = kit.country("icons.txt");
    for (const Statement& statement : statements_of(lines)) {
        const std::vector<std::string_view> words = words_of(statement);
        PixelBuffer picture = icon_of(statement.below);
        if (words[0] != "icon" || words.size() < 2 || picture.pixels.empty()) {
            kit.complain("icons.txt", statement.line, "An icon has a number and a picture.");
            continue;
        }
        // "12/34" is number 12 with sprite 34. Without a slash the position becomes the word's
        // length, so the whole word is the number and the sprite is 0.
        const std::size_t slash = std::min(words[1].find('/'), words[1].size());
        icons.push_back({statement.line,
                         number_word(words[1].substr(0, slash)),
                         slash < words[1].size() ? number_word(words[1].substr(slash + 1)) : 0,
                         {words.begin() + 2, words.end()},
                         std::move(picture)});
    }
    return icons;
}

std::vector<Walker> read_walkers(KitCartridge& kit) {
    std::vector<Walker> walkers;
    std::map<std::string, Pictures, std::less<>> parts;
    const std::vector<SourceLine> lines = kit.country("walkers.txt");
    for (const Statement& statement : statements_of(lines)) {
        const auto complain = [&](const char* what) {
            kit.complain("walkers.txt", statement.line, what);
        };
        const std::vector<std::string_view> words = words_of(statement);
        if (words[0] == "part" && words.size() == 2) {
            // A part with the wrong number of pictures is complained about but stays stored, so
            // people below who wear it cause no second complaint unless nothing at all could be
            // read.
            Pictures& drawn = parts[std::string(words[1])] = read_small_pictures(statement.below);
            if (drawn.size() != FACINGS && drawn.size() != 2 * FACINGS) {
                complain("A part is drawn three times, or six times if it walks.");
            }
            continue;
        }
        // The length test guards the reads of words 1 to 3 further down: a statement that is too
        // short ends up at the same message as an unknown colour.
        const auto colours =
            words.size() > 3 ? std::ranges::find(COLOURS, words[3]) : std::end(COLOURS);
        if ((words[0] != "person" && words[0] != "thing") || colours == std::end(COLOURS)) {
            complain("It goes so: person NAME 17 red PART PART, or thing NAME 18 blue");
            continue;
        }
        Walker& walker = walkers.emplace_back();
        walker.name = words[1];
        walker.number = number_word(words[2]);
        walker.colours = static_cast<int>(colours - std::begin(COLOURS));
        if (words[0] == "thing") {
            walker.pictures = read_small_pictures(statement.below);
            walker.kind =
                walker.pictures.size() == 1 ? Walker::Kind::STILL : Walker::Kind::STANDING;
            if (walker.pictures.size() != 1 && walker.pictures.size() != FACINGS) {
                complain("A thing is drawn once, or three times.");
            }
            continue;
        }
        walker.kind = Walker::Kind::WALKING;
        walker.pictures.assign(2 * FACINGS, PixelBuffer(SIDE, SIDE));
        // The first part stands on the ground, the others hang from above.
        for (std::size_t i = 4; i < words.size(); ++i) {
            const auto part = parts.find(words[i]);
            if (part == parts.end() || part->second.empty()) {
                complain("One of these parts is not drawn above.");
                break;
            }
            // Six pictures are filled even from a part that has three: picture 4, "up" in
            // mid-step, takes drawing 4 % 3 = 1, which is "up" again.
            for (std::size_t picture = 0; picture < walker.pictures.size(); ++picture) {
                const PixelBuffer& drawn = part->second[picture % part->second.size()];
                // A first part 10 rows high starts at row 6 and so ends on the bottom row. Later
                // parts start at row 0 and cover what earlier ones drew.
                cover(walker.pictures[picture], drawn, i == 4 ? SIDE - drawn.height : 0);
            }
        }
    }
    return walkers;
}

} // namespace tavrel
