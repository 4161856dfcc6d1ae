#include "game/render/page/opening_pages.h"

#include <algorithm>

#include "game/core/text.h"
#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/screens/screen_palette_data.h"
#include "game/data/screens/text_data.h"
#include "game/gen2/layout/screens/cutscenes.h"
#include "game/render/page/panel_painter.h"
#include "game/render/picture/pic_image.h"
#include "game/render/text/text_layout.h"

namespace tavrel {

namespace {

constexpr int TILE = TileStrip::TILE, WIDTH = 160, HEIGHT = 144;
constexpr int LINE_STEP = 2;
constexpr Rect TEXT_BOX{0, 12, 20, 6};

// The arrow's column counts from the left of the screen, not of the box; layers() takes box.x off
// it.
struct DialPlace {
    Rect box;
    int arrow_column;
};
/// By Dial
constexpr DialPlace DIALS[] = {{}, {{3, 7, 17, 5}, 11}, {{11, 7, 9, 5}, 15}, {{9, 3, 11, 5}, 14}};

// An arrow is five rows of solid colour. Pointing up, its rows are 1, 2, 3, 4 and 5 pixels wide
// and begin 3, 3, 2, 2 and 1 pixels right of at.x, since the halving rounds down. Pointing down,
// the same rows come in reverse.
void draw_arrow(PixelBuffer& into, Point at, bool up) {
    constexpr int ROWS = 5, INK = 3;
    for (int row = 0; row < ROWS; ++row) {
        const int span = up ? row + 1 : ROWS - row;
        into.fill({at.x + 3 - (span - 1) / 2, at.y + row, span, 1}, INK);
    }
}

} // namespace

std::optional<Picture> copyright_picture(const GameData& data) {
    const TileStrip tiles(data.pictures().tile_indices("copyright"));
    const Bytes notice = data.texts().copyright_string();
    if (tiles.tiles == 0 || notice.empty()) {
        return std::nullopt;
    }
    // The notice is a string of tile codes, while tiles in the strip count from 0, so the code of
    // the first tile has to come off each. The layout's constant is the fallback for a sheet that
    // names none.
    const int first = small_int_of(data.pictures().tile_sheet("copyright"), "first_code",
                                   Gen2Layout::COPYRIGHT_FIRST_CODE);
    PixelBuffer page(WIDTH, HEIGHT);
    Point cell = Gen2Layout::COPYRIGHT_AT;
    for (const int code : notice) {
        // This code draws no tile: it goes back to the first column, two rows down.
        if (code == Gen2Layout::COPYRIGHT_STRING_NEXT) {
            cell = {Gen2Layout::COPYRIGHT_AT.x, cell.y + LINE_STEP};
            continue;
        }
        tiles.draw(code - first, page, pixels_of_cell(cell));
        ++cell.x;
    }
    const Palette palette = data.palettes().copyright_palette();
    // Four shades need four colours, so a shorter palette gives way to the menu's ink.
    return Gen2PicImage::from_indices(page, palette.size() < 4 ? Gen2MenuPage::ink() : palette);
}

// The question

std::unique_ptr<Gen2GenderScreenPage> Gen2GenderScreenPage::from_data(const GameData& data,
                                                                      int frame_style) {
    auto menu = Gen2MenuPage::from_data(data, frame_style);
    const ByteView ground = data.pictures().tile_indices("gender_screen");
    // Only the first pixel of the tiles is kept, as the shade with which draw() fills the whole
    // page; without tiles it is shade 0.
    return menu ? std::unique_ptr<Gen2GenderScreenPage>(new Gen2GenderScreenPage(
                      std::move(menu), ground.empty() ? std::uint8_t{0} : ground[0]))
                : nullptr;
}

const std::vector<std::string>& Gen2GenderScreenPage::options() {
    static const std::vector<std::string> OPTIONS{"Boy", "Girl"};
    return OPTIONS;
}

Gen2MenuBox Gen2GenderScreenPage::menu_box() {
    return Gen2MenuBox::from_coords(6, 4, 12, 9,
                                    Gen2MenuBox::STATICMENU_CURSOR | Gen2MenuBox::STATICMENU_WRAP |
                                        Gen2MenuBox::STATICMENU_DISABLE_B);
}

PixelBuffer Gen2GenderScreenPage::draw(std::string_view question, int cursor) const {
    PixelBuffer page(WIDTH, HEIGHT, ground_);
    const Gen2Font& font = menu_->font();
    font.draw_box(menu_->frame_style(), page, pixels_of_cell({TEXT_BOX.x, TEXT_BOX.y}),
                  {TEXT_BOX.width, TEXT_BOX.height});
    // The question must come already broken into two lines at most: they go to rows 14 and 16 of a
    // box that ends in row 17.
    for (int y = TEXT_BOX.y + LINE_STEP; const std::string& line : split_text(question, '\n')) {
        font.draw_text(line, page, pixels_of_cell({1, y}));
        y += LINE_STEP;
    }
    menu_->draw(page, menu_box(), {.items = options(), .cursor = cursor});
    return page;
}

// The clock

std::unique_ptr<Gen2ClockSetPage> Gen2ClockSetPage::from_data(const GameData& data,
                                                              int frame_style) {
    auto menu = Gen2MenuPage::from_data(data, frame_style);
    return menu ? std::unique_ptr<Gen2ClockSetPage>(new Gen2ClockSetPage(std::move(menu)))
                : nullptr;
}

// Layers go in from the bottom up, the dial, the prompt and then the YES/NO menu, so a later one
// covers an earlier. A part is left out if the view has nothing for it: Dial::NONE, an empty
// prompt or a confirm below 0.
std::vector<Layer> Gen2ClockSetPage::layers(const View& view, const Palette& palette) const {
    const Palette& ink = palette.size() == 4 ? palette : Gen2MenuPage::ink();
    std::vector<Layer> layers;
    const auto panel = [&](Rect cells) {
        return PanelPainter(menu_->font(), menu_->frame_style(), cells);
    };
    if (view.dial != Dial::NONE) {
        const DialPlace& dial = DIALS[static_cast<std::size_t>(view.dial)];
        PanelPainter painter = panel(dial.box);
        painter.text({dial.box.x + 1, dial.box.y + 2}, view.value);
        PagePanel done = painter.done();
        // Pixels of the panel count from the box's own corner. For the hour the arrows stand 11 -
        // 3 = 8 cells in, one in the row above the value and the other in the last row of the box.
        const int x = (dial.arrow_column - dial.box.x) * TILE;
        draw_arrow(done.shades, {x, TILE}, true);
        draw_arrow(done.shades, {x, (dial.box.height - 1) * TILE}, false);
        layers.push_back(done.layer(ink));
    }
    if (!view.prompt.empty()) {
        // Only the first page of the prompt is drawn, so a longer text has to be handed in piece
        // by piece.
        PanelPainter painter = panel(TEXT_BOX);
        for (int y = TEXT_BOX.y + LINE_STEP;
             const std::string& line :
             Gen2TextLayout::lay_out_pages(view.prompt, Gen2TextLayout::TEXTBOX_COLUMNS,
                                           Gen2TextLayout::TEXTBOX_ROWS)[0]
                 .lines) {
            painter.text({1, y}, line);
            y += LINE_STEP;
        }
        layers.push_back(painter.done().layer(ink));
    }
    if (view.confirm >= 0) {
        layers.push_back(menu_->layer(
            Gen2MenuBox::from_coords(
                14, 7, 19, 11,
                Gen2MenuBox::STATICMENU_CURSOR | Gen2MenuBox::STATICMENU_NO_TOP_SPACING),
            {.items = {"YES", "NO"}, .cursor = view.confirm}, ink));
    }
    return layers;
}

} // namespace tavrel
