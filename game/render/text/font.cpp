/*
 * Turns texts into codes and codes into tiles, and draws them cell by cell into a buffer of
 * shades. The constructor hides the difference between the generations: it sets which codes each
 * strip answers for and where the frame pieces lie, so that the drawing code needs no further
 * question about the generation. A text goes through fit(), which makes it short enough, then
 * through draw_code() for each cell, and in the battle font through a second pass for letters
 * which that font lacks. Boxes are put together from single frame pieces in the same way.
 */
#include "game/render/text/font.h"

#include <algorithm>

#include "game/core/text.h"
#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/text/text_layout.h"
#include "game/gen1/layout/font.h"
#include "game/gen2/layout/graphics/font.h"
#include "game/options/options.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

constexpr int FRAME_PIECES = Gen2Layout::FRAME_TILES;

// The count comes from the sheet's record, the pixels from elsewhere; if the record names more
// tiles than the pixels hold, TileStrip stays empty and draws nothing.
TileStrip sheet(const GameData& data, std::string_view name) {
    return {data.pictures().tile_indices(name),
            small_int_of(data.pictures().tile_sheet(name), "tiles")};
}

// A code that does not fit a byte counts as not given, and the usual one is taken.
int first_code(const GameData& data, std::string_view name, int usual) {
    const int code = small_int_of(data.pictures().tile_sheet(name), "first_code", usual);
    return code >= 0 && code <= 0xFF ? code : usual;
}

} // namespace

std::shared_ptr<const Gen2Font> Gen2Font::from_data(const GameData* data, Log* log) {
    if (!data) {
        return nullptr;
    }
    // The constructor is private, which std::make_shared could not call. A font whose letters turn
    // out empty is dropped again here, so whoever gets a font can rely on its letters.
    const std::shared_ptr<const Gen2Font> font(new Gen2Font(*data, log));
    return font->letters_.tiles > 0 ? font : nullptr;
}

static_assert(Gen2Options::FRAME_COUNT == Gen2Layout::FRAME_COUNT);

Gen2Font::Gen2Font(const GameData& data, Log* log)
    : log_(log),
      lettering_(Lettering::of(data)),
      letters_(sheet(data, "font")),
      phone_(data.pictures().tile_indices("phone_icon")),
      letters_first_(first_code(data, "font", Gen2Layout::FONT_FIRST_CODE)) {
    extra_.strip = sheet(data, "font_extra");
    extra_.strip_first = first_code(data, "font_extra", Gen2Layout::FONT_EXTRA_FIRST_CODE);
    battle_codes_.strip = sheet(data, "battle_font");
    if (data.generation() == RomRegistry::GEN1) {
        // The frame's pieces lie within the extra sheet here, so frame_slot_ is their distance
        // from its first tile: a strip from code 10 with its frame from code 13 would give 3.
        // frame_tiles_ stays 0, which makes every style draw this one frame.
        extra_.first = extra_.strip_first;
        extra_.last = Gen1Layout::FRAME_LAST_CODE;
        battle_codes_.first = Gen1Layout::BATTLE_FONT_FIRST_CODE;
        battle_codes_.last = battle_codes_.first + Gen1Layout::BATTLE_FONT_TILES - 1;
        frames_ = extra_.strip; // which holds the only frame
        frame_first_ = Gen1Layout::FRAME_FIRST_CODE;
        frame_slot_ = frame_first_ - extra_.strip_first;
    } else {
        // The range of codes in use may begin after the strip's first tile. That is why the tile
        // is always reckoned from strip_first and not from first.
        extra_.first = Gen2Layout::FONT_EXTRA_LOADED_FIRST;
        extra_.last = Gen2Layout::FONT_EXTRA_LOADED_LAST;
        battle_codes_.first = Gen2Text::BATTLE_EXTRA_FIRST_CODE;
        battle_codes_.last = Gen2Text::BATTLE_EXTRA_LAST_CODE;
        frames_ = sheet(data, "frames");
        frame_first_ = first_code(data, "frames", Gen2Layout::FRAME_FIRST_CODE);
        frame_tiles_ = FRAME_PIECES;
    }
    battle_codes_.strip_first = battle_codes_.first;
}

int Gen2Font::frame_count() const {
    // Where frame_tiles_ is 0 there is nothing to divide by: a strip with tiles then counts as one
    // frame. Tiles left over from an incomplete style are not counted.
    return frame_tiles_ > 0 ? frames_.tiles / frame_tiles_ : frames_.tiles > 0 ? 1 : 0;
}

void Gen2Font::draw_code(int code, PixelBuffer& into, Point at, Name font) const {
    // The order decides who draws a code that several sheets claim: the battle sheet only if its
    // font is asked for, then the phone, the extra sheet and at last the letters. A code below the
    // letters' first gives a negative tile, which the strip ignores.
    if (font == Gen2Text::FONT_BATTLE_EXTRA && battle_codes_.contains(code)) {
        battle_codes_.strip.draw(code - battle_codes_.strip_first, into, at);
    } else if (code == Gen2Text::PHONE_CODE && phone_.tiles > 0) {
        phone_.draw(0, into, at);
    } else if (extra_.contains(code)) {
        extra_.strip.draw(code - extra_.strip_first, into, at);
    } else {
        letters_.draw(code - letters_first_, into, at);
    }
}

int Gen2Font::draw_text(std::string_view text, PixelBuffer& into, Point at, Name font,
                        int max_tiles) const {
    if (log_) {
        Gen2TextLayout::refuse_unfilled(text, *log_);
    }
    const Bytes codes = fit(text, max_tiles, font, lettering_);
    for (Point cell = at; const int code : codes) {
        draw_code(code, into, cell, font);
        cell.x += TILE;
    }
    // Only an unknown code in the result makes the second pass worth its repeated encoding.
    if (font == Gen2Text::FONT_BATTLE_EXTRA &&
        std::ranges::find(codes, Gen2Text::UNKNOWN) != codes.end()) {
        draw_missing(text, into, at, static_cast<int>(codes.size()));
    }
    return static_cast<int>(codes.size());
}

// Finds each letter's cell by encoding all the text before it, since characters and cells need not
// match one to one. Letters beyond the cells drawn are left out. The letter goes through
// draw_text() with the main font, which never comes back here, so the two do not call each other
// without end.
void Gen2Font::draw_missing(std::string_view text, PixelBuffer& into, Point at, int cells) const {
    const auto has = [this](const std::string& letter, Name font) {
        return lettering_.encode(letter, font) != Bytes{Gen2Text::UNKNOWN};
    };
    std::string before;
    for (const char32_t character : characters_of(text)) {
        const std::string letter = text_of_character(character);
        const int cell = cells_of(before, Gen2Text::FONT_BATTLE_EXTRA);
        if (cell < cells && !has(letter, Gen2Text::FONT_BATTLE_EXTRA) &&
            has(letter, Gen2Text::FONT_MAIN)) {
            draw_text(letter, into, {at.x + cell * TILE, at.y});
        }
        before += letter;
    }
}

Bytes Gen2Font::fit(std::string_view text, int max_tiles, Name font, const Lettering& lettering) {
    // Below 0 there is no limit. This is asked first, because -1 as a size would be a huge number.
    const auto fits = [max_tiles](const Bytes& codes) {
        return max_tiles < 0 || codes.size() <= static_cast<std::size_t>(max_tiles);
    };
    Bytes codes = lettering.encode(text, font);
    if (!fits(codes)) {
        codes = lettering.encode(Gen2TextLayout::fitting(text, max_tiles, lettering, font), font);
    }
    if (fits(codes)) {
        return codes;
    }
    // Only a limit of 0 or more gets here. The dots replace the last code that is left and are not
    // added, so a limit of 5 gives five codes, the fifth of them the dots; a limit of 0 gives
    // none.
    codes.resize(static_cast<std::size_t>(max_tiles));
    if (!codes.empty() &&
        (font == Gen2Text::FONT_MAIN || lettering.habits().battle_texts_end_in_dots)) {
        codes.back() = Gen2Text::ELLIPSIS_CODE;
    }
    return codes;
}

std::vector<std::string> Gen2Font::lines(std::string_view text, int cells, Name font) const {
    return split_text(Gen2TextLayout::fitting(text, cells, lettering_, font), '\n');
}

void Gen2Font::draw_frame_code(int frame, int code, PixelBuffer& into, Point at) const {
    const int piece = code - frame_first_;
    // A piece out of range would reach into the tiles of a neighbouring style. The limit on the
    // frame keeps the product below small; a style that the strip lacks is refused by the strip
    // itself.
    if (frame >= 0 && frame < 0x100 && piece >= 0 && piece < FRAME_PIECES) {
        frames_.draw(frame_slot_ + frame * frame_tiles_ + piece, into, at);
    }
}

void Gen2Font::draw_box(int frame, PixelBuffer& into, Point at, Size cells) const {
    if (cells.width >= 2 && cells.height >= 2) {
        // The border covers the outer cells, so only the inside is emptied: 20 x 6 cells leave 18
        // x 4.
        into.fill({at.x + TILE, at.y + TILE, (cells.width - 2) * TILE, (cells.height - 2) * TILE},
                  0);
        draw_border(frame, into, at, cells);
    }
}

void Gen2Font::draw_border(int frame, PixelBuffer& into, Point at, Size cells) const {
    if (cells.width < 2 || cells.height < 2) {
        return;
    }
    const auto draw = [&](int piece, int column, int row) {
        draw_frame_code(frame, frame_first_ + piece, into,
                        {at.x + column * TILE, at.y + row * TILE});
    };
    // The last column and row, not the size: for 20 x 6 cells they are 19 and 5, and the edges
    // between the corners run over columns 1 to 18 and rows 1 to 4.
    const int right = cells.width - 1, bottom = cells.height - 1;
    draw(Gen2Layout::FRAME_TOP_LEFT, 0, 0);
    draw(Gen2Layout::FRAME_TOP_RIGHT, right, 0);
    draw(Gen2Layout::FRAME_BOTTOM_LEFT, 0, bottom);
    draw(Gen2Layout::FRAME_BOTTOM_RIGHT, right, bottom);
    for (int column = 1; column < right; ++column) {
        draw(Gen2Layout::FRAME_HORIZONTAL, column, 0);
        draw(Gen2Layout::FRAME_HORIZONTAL, column, bottom);
    }
    for (int row = 1; row < bottom; ++row) {
        draw(Gen2Layout::FRAME_VERTICAL, 0, row);
        draw(Gen2Layout::FRAME_VERTICAL, right, row);
    }
}

} // namespace tavrel
