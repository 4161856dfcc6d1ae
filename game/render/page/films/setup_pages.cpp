/*
 * Draws the screens on which a new game is set up. The question about the player is one full page
 * of shades, with its colours kept apart; the clock gives a list of layers and makes one for each
 * part that its view asks for. Both borrow font, frame and menu drawing from a Gen2MenuPage, and
 * without one neither page is made.
 */
#include "game/render/page/films/setup_pages.h"

#include "game/core/handheld.h"
#include "game/core/text.h"
#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/screens/screen_palette_data.h"
#include "game/data/text/text_layout.h"
#include "game/render/menu/yes_no.h"
#include "game/render/page/cells/panel_painter.h"

namespace tavrel {

namespace {

constexpr Rect TEXT_BOX{0, 12, 20, 6};
constexpr Point TEXT{1, 14};
constexpr int LINE_STEP = 2;

struct DialPlace {
    Rect box;
    int arrows; ///< their column
    Point value;
};
// Indexed by Dial, so the order must follow the enum. The empty first entry stands for NONE, for
// which layers makes no dial. Places are cells of the whole screen, not of the box.
constexpr DialPlace DIALS[] = {
    {}, {{3, 7, 17, 5}, 11, {4, 9}}, {{11, 7, 9, 5}, 15, {12, 9}}, {{9, 3, 11, 5}, 14, {10, 5}}};

/// A small triangle whose point is up or down.
void draw_arrow(PixelBuffer& into, Point at, bool up) {
    constexpr int ROWS = 5;
    constexpr std::uint8_t INK = 3;
    for (int row = 0; row < ROWS; ++row) {
        // Rows are 1 to 5 pixels wide for a point that is up, and 5 to 1 for one that is down. The
        // start moves left with the width: widths 1, 2, 3, 4 and 5 begin at pixel 3, 3, 2, 2 and
        // 1.
        const int span = up ? row + 1 : ROWS - row;
        into.fill({at.x + 3 - (span - 1) / 2, at.y + row, span, 1}, INK);
    }
}

} // namespace

const std::vector<std::string>& Gen2GenderPage::options() {
    static const std::vector<std::string> OPTIONS{"Boy", "Girl"};
    return OPTIONS;
}

Gen2MenuBox Gen2GenderPage::menu_box() {
    return Gen2MenuBox::from_coords(6, 4, 12, 9,
                                    Gen2MenuBox::STATICMENU_CURSOR | Gen2MenuBox::STATICMENU_WRAP |
                                        Gen2MenuBox::STATICMENU_DISABLE_B);
}

std::unique_ptr<Gen2GenderPage> Gen2GenderPage::from_data(const GameData& data, int frame_style) {
    auto menu = Gen2MenuPage::from_data(data, frame_style);
    return menu ? std::unique_ptr<Gen2GenderPage>(new Gen2GenderPage(data, std::move(menu)))
                : nullptr;
}

Gen2GenderPage::Gen2GenderPage(const GameData& data, std::shared_ptr<const Gen2MenuPage> menu)
    : menu_(std::move(menu)), colors_(data.palettes().gender_screen_palette()) {
    // A missing or short palette is replaced whole, since a page has four shades to colour.
    if (colors_.size() < 4) {
        colors_ = Gen2MenuPage::ink();
    }
    // The sheet's first pixel gives the shade for the whole paper; without a sheet it stays 0.
    if (const ByteView sheet = data.pictures().tile_indices("gender_screen"); !sheet.empty()) {
        paper_ = sheet.front();
    }
}

PixelBuffer Gen2GenderPage::draw(std::string_view question, int cursor) const {
    PixelBuffer page(160, 144, paper_);
    menu_->font().draw_box(menu_->frame_style(), page, pixels_of_cell({TEXT_BOX.x, TEXT_BOX.y}),
                           {TEXT_BOX.width, TEXT_BOX.height});
    // Two lines fit into the box, at rows 14 and 16. A third would start at row 18, just below the
    // page.
    for (Point cell = TEXT; const std::string& line : menu_->font().lines(question)) {
        menu_->font().draw_text(line, page, pixels_of_cell(cell));
        cell.y += LINE_STEP;
    }
    // Drawn last, so that the menu lies over the paper and the text box.
    menu_->draw(page, menu_box(), {.items = options(), .cursor = cursor});
    return page;
}

std::unique_ptr<Gen2ClockPage> Gen2ClockPage::from_data(const GameData& data, int frame_style) {
    auto menu = Gen2MenuPage::from_data(data, frame_style);
    return menu ? std::unique_ptr<Gen2ClockPage>(new Gen2ClockPage(std::move(menu))) : nullptr;
}

Layer Gen2ClockPage::dial(const View& view, const Palette& colors) const {
    const DialPlace& place = DIALS[static_cast<int>(view.dial)];
    PanelPainter painter(menu_->font(), menu_->frame_style(), place.box);
    painter.text(place.value, view.value);
    PagePanel panel = painter.done();
    // The panel's shades begin at the box's corner, so the screen's column is made relative: for
    // the hour 11 - 3 = 8 cells, or pixel 64. The upper arrow is in the box's second row, the
    // lower one in its last, at pixel 32 of a box five cells high.
    const int x = (place.arrows - place.box.x) * TILE;
    draw_arrow(panel.shades, {x, TILE}, true);
    draw_arrow(panel.shades, {x, (place.box.height - 1) * TILE}, false);
    return panel.layer(colors);
}

std::vector<Layer> Gen2ClockPage::layers(const View& view, const Palette& colors) const {
    // Exactly four colours are needed; the empty default therefore means the menu's own ink.
    const Palette& ink = colors.size() == 4 ? colors : Gen2MenuPage::ink();
    std::vector<Layer> layers;
    if (view.dial != Dial::NONE) {
        layers.push_back(dial(view, ink));
    }
    if (!view.prompt.empty()) {
        PanelPainter painter(menu_->font(), menu_->frame_style(), TEXT_BOX);
        // Broken into lines as a text box would be, but just the first page is shown.
        const auto pages =
            Gen2TextLayout::lay_out_pages(view.prompt, Gen2TextLayout::TEXTBOX_COLUMNS,
                                          Gen2TextLayout::TEXTBOX_ROWS, menu_->font().lettering());
        for (Point cell = TEXT; const std::string& line : pages.front().lines) {
            painter.text(cell, line);
            cell.y += LINE_STEP;
        }
        layers.push_back(painter.done().layer(ink));
    }
    // Negative means that nothing is asked; 0 and up are places of the cursor.
    if (view.confirm >= 0) {
        layers.push_back(menu_->layer(Gen2MenuBox::yes_no(),
                                      {.items = YesNo::options(), .cursor = view.confirm}, ink));
    }
    return layers;
}

} // namespace tavrel
