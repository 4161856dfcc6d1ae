/*
 * Draws the mystery gift's screen, with either what to press or a message. The constructor reads
 * the palette, prompt and tiles and chooses one of two layouts; cells() lays that layout out as
 * codes, background() turns the codes into shades, and prompt() and message() write on those.
 * coloured() comes last in each, so that text takes the colours of the cells it lies on.
 */
#include "game/render/page/services/gift_page.h"

#include <algorithm>
#include <array>
#include <span>

#include "game/data/game_data.h"
#include "game/data/screens/link_data.h"
#include "game/render/picture/pic_image.h"
#include "game/render/text/text_box.h"

namespace tavrel {

namespace {

constexpr int COLORS = 4;
// PANEL lies one cell inside EDGE on every side, so the two frames touch without overlapping.
constexpr Rect EDGE{1, 5, 18, 12}, PANEL{2, 6, 16, 10};

/// Codes that count up to the right.
struct Run {
    // So {7, 1, 18, 5} puts the codes 18 to 22 into columns 7 to 11 of row 1.
    int x, y, code, count = 1;
};

// Pieces of the title's picture, and of the edge that joins it to the panel.
constexpr Run QUENLOE_RUNS[] = {
    {0, 0, 0, 2}, {0, 1, 2, 2}, {7, 1, 18, 5}, {2, 2, 23, 16}, {2, 3, 39, 16}, {9, 4, 55, 2},
    {1, 2, 4},    {1, 3, 5},    {1, 4, 5},     {2, 5, 13, 5},  {7, 5, 12},
};
constexpr Run FIRST_RUNS[] = {
    {0, 0, 30, 2}, {0, 1, 51, 2}, {3, 1, 0, 15}, {3, 2, 15, 15}, {8, 0, 32, 4}, {9, 3, 36, 3},
    {9, 4, 39},    {1, 2, 46},    {1, 3, 46},    {1, 4, 46},     {2, 5, 53, 4},
};
// The inside of the panel, the edge around it and the two columns at the left take the second
// palette. The panel's own frame is not listed.
constexpr Gen2PicImage::AttributeBox QUENLOE_COLOURS[] = {{{3, 7, 14, 8}, 1},
                                                          {{1, 5, 18, 1}, 1},
                                                          {{1, 16, 18, 1}, 1},
                                                          {{0, 0, 2, 17}, 1},
                                                          {{18, 5, 1, 12}, 1}};

} // namespace

struct Gen2GiftPage::Layout {
    int background;
    CellMap::Frame edge, panel;
    std::span<const Run> runs;
    std::span<const Gen2PicImage::AttributeBox> colours = {};
};

// The size of the palette chooses the layout: more than four colours mean the one that colours its
// cells from two palettes. Both layouts are static, since layout_ goes on pointing at one of them
// after the constructor ends.
Gen2GiftPage::Gen2GiftPage(const GameData& data, std::shared_ptr<const Gen2Font> font)
    : font_(std::move(font)),
      palette_(data.link().mystery_gift_palette()),
      prompt_(data.link().mystery_gift_prompt()),
      tiles_(data.link().mystery_gift_indices()) {
    // The third edition has colours for two palettes.
    static const Layout QUENLOE{66,
                                {5, 11, 10, 5, 9, 6, 7, 8},
                                {57, 58, 59, 60, 62, 63, 64, 65},
                                QUENLOE_RUNS,
                                QUENLOE_COLOURS},
        FIRST{61, {46, 40, 41, 46, 42, 45, 44, 43}, {47, 57, 48, 60, 58, 50, 59, 49}, FIRST_RUNS};
    layout_ = palette_.size() > COLORS ? &QUENLOE : &FIRST;
}

std::unique_ptr<Gen2GiftPage> Gen2GiftPage::from_data(const GameData& data) {
    auto font = Gen2Font::from_data(&data);
    if (!font || !data.link().has_mystery_gift()) {
        return nullptr;
    }
    // Palette and tiles can be checked only once the page has read them, so it is made first and
    // dropped if either is empty.
    std::unique_ptr<Gen2GiftPage> page(new Gen2GiftPage(data, std::move(font)));
    return page->palette_.empty() || page->tiles_.tiles == 0 ? nullptr : std::move(page);
}

CellMap Gen2GiftPage::cells() const {
    CellMap map(layout_->background);
    map.frame(EDGE, layout_->edge);
    map.frame(PANEL, layout_->panel);
    // The runs go in last because some replace parts of the frame: {2, 5, 13, 5} overwrites
    // columns 2 to 6 of the edge's top row.
    for (const Run& run : layout_->runs) {
        map.count_up({run.x, run.y, run.count, 1}, run.code);
    }
    return map;
}

PixelBuffer Gen2GiftPage::slots() const {
    return Gen2PicImage::attribute_boxes(layout_->colours, {CellMap::COLUMNS, CellMap::ROWS});
}

PixelBuffer Gen2GiftPage::background() const {
    PixelBuffer page(160, 144);
    cells().draw([&](int code, Point at) {
        // Codes from BLANK up come from the font, even if the strip is long enough to hold them.
        if (tiles_.holds(code) && code < CellMap::BLANK) {
            tiles_.draw(code, page, at);
        } else {
            font_->draw_code(code, page, at);
        }
    });
    return page;
}

Picture Gen2GiftPage::coloured(const PixelBuffer& page) const {
    // Both slots start with the whole palette, so with four colours it does not matter which slot
    // a cell has. Of eight colours, the first slot keeps 0 to 3 and the second 4 to 7.
    std::array<Palette, 2> palettes{palette_, palette_};
    if (palette_.size() > COLORS) {
        palettes[0].resize(COLORS);
        palettes[1].erase(palettes[1].begin(), palettes[1].begin() + COLORS);
    }
    return Gen2PicImage::from_attributes(page, slots(), palettes);
}

Picture Gen2GiftPage::prompt() const {
    PixelBuffer page = background();
    for (int y = 8; const std::string& line : font_->lines(prompt_, 16)) {
        font_->draw_text(line, page, pixels_of_cell({3, y++}));
    }
    return coloured(page);
}

Picture Gen2GiftPage::message(const Gen2TextBox& box) const {
    PixelBuffer page = background();
    box.compose(page, pixels_of_cell({0, 12}));
    return coloured(page);
}

Picture Gen2GiftPage::message(std::string_view text, int frame_style) const {
    PixelBuffer page = background();
    font_->draw_box(frame_style, page, pixels_of_cell({0, 12}), {20, 6});
    for (int y = 14; const std::string& line : font_->lines(text)) {
        font_->draw_text(line, page, pixels_of_cell({1, y++}));
    }
    return coloured(page);
}

} // namespace tavrel
