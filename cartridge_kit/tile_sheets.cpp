/*
 * Reads named tile drawings from a country's text file and joins each into a strip one tile high.
 * A statement's head gives the name, read_rows() draws the lines below it, and a malformed
 * statement brings a complaint while reading goes on with the next.
 */
#include "cartridge_kit/tile_sheets.h"

#include "cartridge_kit/drawing.h"
#include "game/core/handheld.h"

namespace tavrel {

namespace {

/// Eight lines make a row of tiles; blank ones only please the eye.
bool read_rows(std::span<const SourceLine> lines, PixelBuffer& strip) {
    std::vector<std::vector<std::string_view>> rows;
    for (const SourceLine& line : lines) {
        if (!line.text.empty()) {
            rows.push_back(words_of(line.text));
        }
    }
    // The first line of each group gives its width: a row of 4 tiles above a row of 2 makes a
    // strip of 6.
    std::size_t tiles = 0;
    for (std::size_t i = 0; i < rows.size(); i += TILE) {
        tiles += rows[i].size();
    }
    strip = PixelBuffer(static_cast<int>(tiles) * TILE, TILE);
    int left = 0;
    for (std::size_t i = 0; i < rows.size(); ++i) {
        const std::size_t first = i / TILE * TILE;
        // An incomplete group is refused at its first line, and all lines of a group need the same
        // number of tiles.
        if (first + TILE > rows.size() || rows[i].size() != rows[first].size()) {
            return false;
        }
        for (int x = left; const std::string_view pixels : rows[i]) {
            if (pixels.size() != TILE || !draw_row(strip, x, static_cast<int>(i % TILE), pixels)) {
                return false;
            }
            x += TILE;
        }
        // Moves on only after a group's last line, so the next row continues to the right.
        left += i % TILE == TILE - 1 ? static_cast<int>(rows[i].size()) * TILE : 0;
    }
    return !rows.empty();
}

} // namespace

TileSheets read_tile_sheets(KitCartridge& kit, const std::string& file) {
    TileSheets sheets;
    const std::vector<SourceLine> lines = kit.country(file);
    for (const Statement& statement : statements_of(lines)) {
        const std::vector<std::string_view> words = words_of(statement);
        // The name is entered last, so a bad head adds no strip. A name used twice keeps the later
        // drawing.
        if (words[0] != "tiles" || words.size() != 2 ||
            !read_rows(statement.below, sheets[std::string(words.back())])) {
            kit.complain(file, statement.line, "These are no tiles.");
        }
    }
    return sheets;
}

} // namespace tavrel
