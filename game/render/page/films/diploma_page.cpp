/*
 * Draws what the printer puts out: a party member's photo, and the diploma's certificate and page
 * of play time. Text and tiles are written as shades into a page of 160 by 144 and coloured at the
 * end. The diploma's pages start from a tile map, over which the text goes; the photo adds the
 * creature as a layer of its own, since it has its own colours. The printer's box can lie over the
 * photo and the certificate, at the same place in both.
 */
#include "game/render/page/films/diploma_page.h"

#include "game/core/text.h"
#include "game/data/game_data.h"
#include "game/data/screens/link_data.h"
#include "game/data/text/number_text.h"
#include "game/render/menu/menu_page.h"
#include "game/render/picture/front_picture.h"
#include "game/render/picture/pic_image.h"
#include "game/rom/cartridge_words.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

// Codes from 128 are the font's, lower ones the diploma's own tiles, the colon among them.
constexpr int FIRST_LETTER = 128, COLON = 103;
constexpr std::size_t CELLS = CellMap::COLUMNS * CellMap::ROWS;

} // namespace

void draw_printer_status(const Gen2Font& font, int frame_style, PixelBuffer& page,
                         std::string_view status) {
    font.draw_box(frame_style, page, pixels_of_cell({0, 5}), {20, 12});
    // Lines stand two rows apart from row 7; a fifth would fall on row 15, where the last line is
    // written.
    for (int y = 7; const std::string& line : split_text(status, '\n')) {
        font.draw_text(line, page, pixels_of_cell({1, y}));
        y += 2;
    }
    font.draw_text("Press B to Cancel", page, pixels_of_cell({2, 15}));
}

Picture party_photo(const GameData& data, const PartyPhoto& photo, int frame_style,
                    std::string_view printer_status) {
    constexpr int NUMBER_SIGN = 116, LEVEL_SIGN = 110;
    // The box of draw_printer_status() in pixels: cell rows 5 to 16 are 40 to 135. Both must
    // change together.
    constexpr Rect STATUS{0, 40, 160, 96};
    const auto font = Gen2Font::from_data(&data);
    // Without a font the photo is a white page.
    if (!font) {
        return Picture(160, 144, pixel_of(WHITE));
    }
    PixelBuffer page(160, 144);
    const auto text = [&](Point cell, const std::string& text) {
        font->draw_text(text, page, pixels_of_cell(cell));
    };
    const auto sign = [&](Point cell, int code) {
        font->draw_code(code, page, pixels_of_cell(cell), Gen2Text::FONT_BATTLE_EXTRA);
    };
    sign({8, 0}, NUMBER_SIGN);
    // Number 7 is written as .007.
    text({9, 0}, "." + padded_number(photo.dex_number, 3, '0'));
    sign({8, 2}, LEVEL_SIGN);
    text({9, 2}, padded_number(photo.level, 3));
    text({13, 2}, padded_number(photo.max_hp, 3));
    if (photo.gender_code != 0) {
        font->draw_code(photo.gender_code, page, pixels_of_cell({17, 2}));
    }
    text({8, 4}, photo.nickname);

    PixelBuffer status(160, 144);
    draw_printer_status(*font, frame_style, status, printer_status);
    // Only the band is taken over, so nothing else on the status page can touch the words above
    // it.
    page.blit(status, STATUS, STATUS.x, STATUS.y);
    ScreenFrame print{160, 144, pixel_of(WHITE), {}};
    print.layers.push_back({share(Gen2PicImage::from_indices(page, Gen2MenuPage::ink()))});
    if (photo.picture) {
        // Its lower part lies behind the printer's word.
        PixelBuffer shades = data.pictures().picture_pixels(photo.picture);
        if (photo.mirrored) {
            shades = Gen2PicImage::x_flipped_indices(shades);
        }
        // Asked after the flip, with the shades as they will be shown.
        const Point at = Gen2PicImage::frontpic_origin(data, shades, photo.mirrored);
        // Keeps the rows above the band: a picture 56 high at y 0 keeps 40 and at y 8 keeps 32.
        // From y 40 on nothing is left, and no layer is added.
        PixelBuffer seen(shades.width, std::clamp(STATUS.y - at.y, 0, shades.height));
        seen.blit(shades, 0, 0);
        if (seen.height > 0) {
            print.layers.push_back({share(Gen2PicImage::from_indices(seen, photo.colors)),
                                    static_cast<double>(at.x), static_cast<double>(at.y)});
        }
    }
    return flatten(print);
}

Gen2DiplomaPage::Gen2DiplomaPage(const GameData& data, std::shared_ptr<const Gen2Font> font,
                                 int frame_style)
    : font_(std::move(font)),
      frame_style_(frame_style),
      tiles_(data.link().diploma_indices()),
      maps_{data.link().diploma_tilemap(1), data.link().diploma_tilemap(2)},
      colors_(data.link().diploma_palette()),
      makers_(data.words().makers) {}

std::unique_ptr<Gen2DiplomaPage> Gen2DiplomaPage::from_data(const GameData& data, int frame_style) {
    auto font = Gen2Font::from_data(&data);
    if (!font || data.generation() == RomRegistry::GEN1 || !data.link().has_diploma()) {
        return nullptr;
    }
    std::unique_ptr<Gen2DiplomaPage> page(new Gen2DiplomaPage(data, std::move(font), frame_style));
    // background() reads 360 codes from each map without checking, so the sizes must match
    // exactly.
    const bool ready = page->tiles_.tiles > 0 && !page->colors_.empty() &&
                       page->maps_[0].size() == CELLS && page->maps_[1].size() == CELLS;
    // The move is needed because a unique_ptr cannot be copied out of the conditional.
    return ready ? std::move(page) : nullptr;
}

// The number is 0 or 1, one less than the one by which the game data knows the map.
PixelBuffer Gen2DiplomaPage::background(int number) const {
    PixelBuffer page(160, 144);
    for (std::size_t i = 0; i < CELLS; ++i) {
        const int cell = static_cast<int>(i), code = maps_[number][i];
        const Point at = pixels_of_cell({cell % CellMap::COLUMNS, cell / CellMap::COLUMNS});
        if (code >= FIRST_LETTER) {
            font_->draw_code(code, page, at);
        } else {
            tiles_.draw(code, page, at);
        }
    }
    return page;
}

void Gen2DiplomaPage::text(PixelBuffer& page, Point cell, std::string_view text) const {
    font_->draw_text(text, page, pixels_of_cell(cell));
}

Picture Gen2DiplomaPage::certificate(std::string_view player, std::string_view status) const {
    constexpr std::string_view WORDS[] = {"This certifies", "that you have", "completed the",
                                          "new #DEX.", "Congratulations!"};
    PixelBuffer page = background(0);
    text(page, {2, 5}, "PLAYER");
    text(page, {9, 5}, player);
    for (int y = 8; const std::string_view line : WORDS) {
        text(page, {2, y++}, line);
    }
    if (!status.empty()) {
        // Drawn last, so that the box lies over the words in rows 5 to 16.
        draw_printer_status(*font_, frame_style_, page, status);
    }
    return Gen2PicImage::from_indices(page, colors_);
}

Picture Gen2DiplomaPage::time_played(int hours, int minutes) const {
    PixelBuffer page = background(1);
    text(page, {8, 0}, makers_);
    text(page, {3, 15}, "PLAY TIME");
    // Hours have cells 12 to 15, the colon 16 and the minutes 17 and 18; 5 minutes are written as
    // 05.
    text(page, {12, 15}, padded_number(hours, 4));
    tiles_.draw(COLON, page, pixels_of_cell({16, 15}));
    text(page, {17, 15}, padded_number(minutes, 2, '0'));
    return Gen2PicImage::from_indices(page, colors_);
}

} // namespace tavrel
