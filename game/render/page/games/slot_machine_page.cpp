/*
 * Composes one frame of the slot machine from a view. The graphics are checked and gathered once
 * at loading; after that a frame is made in a fixed order. The cell map gives the background with
 * lights and counters, boxes and menus are drawn over it, the page is shifted for a shake, and
 * only then do the areas of the screen get their colours. Objects are painted last onto the
 * coloured picture, so they neither shake nor follow the areas' palettes.
 */
#include "game/render/page/games/slot_machine_page.h"

#include <algorithm>
#include <span>

#include "game/core/text.h"
#include "game/data/game_data.h"
#include "game/data/records/coin_case.h"
#include "game/data/screens/minigame_data.h"
#include "game/data/text/number_text.h"
#include "game/gen2/layout/graphics/font.h"
#include "game/gen2/layout/screens/minigames.h"
#include "game/render/menu/yes_no.h"
#include "game/render/picture/object_painter.h"
#include "game/render/picture/pic_image.h"

namespace tavrel {
namespace {

constexpr int SECOND_SHEET_TILE = 37; ///< where the symbols begin among the background's tiles

// Each entry is a box of cells and its slot. The side boxes nest: rows 2 to 11 have slot 2, within
// them rows 4 to 9 slot 3, and within those rows 6 and 7 slot 4, so keep the outer ones first.
// Slots must stay below FIRST_OBJECT_PALETTE, as picture passes no others.
constexpr Gen2PicImage::AttributeBox PALETTE_SLOTS[] = {
    {{0, 2, 3, 10}, 2},  {{17, 2, 3, 10}, 2}, {{0, 4, 3, 6}, 3},  {{17, 4, 3, 6}, 3},
    {{0, 6, 3, 2}, 4},   {{17, 6, 3, 2}, 4},  {{4, 2, 12, 2}, 1}, {{3, 2, 1, 10}, 1},
    {{16, 2, 1, 10}, 1}, {{0, 12, 20, 6}, 7}};

/// A light for each line of symbols, by the bet that lights it.
struct Light {
    int row, bet;
};
// The bet is the least that lights the row: 1 lights row 6, 2 adds rows 4 and 8, and 3 adds rows 2
// and 10.
constexpr Light LIGHTS[] = {{2, 3}, {4, 2}, {6, 1}, {8, 2}, {10, 3}};
constexpr int LIGHT_COLUMNS[] = {3, 16};
constexpr int LIGHT_ON = 20, LIGHT_OFF = 35; ///< the upper tile; the lower one follows

// Objects are 8 x 16: a tile and the one after it.

struct ObjectPart {
    // Offset in pixels from the place of the whole figure to the part's upper left corner.
    Point at;
    int tile;
    bool flip = false;
};

// The ranges adjoin: the roller's two drawings take tiles 0 to 15, the layer's 16 to 57 (16 + 40 +
// 1), and the egg follows.
constexpr int ROLLER_TILES = 0, LAYER_TILES = 16, EGG_TILE = 58; ///< in the third sheet
// Counted from FIRST_OBJECT_PALETTE, so the roller's 5 is entry 13 of palettes_.
constexpr int ROLLER_PALETTE = 5, LAYER_PALETTE = 6, EGG_PALETTE = 0;
constexpr int FIRST_OBJECT_PALETTE = 8;
constexpr int FRAMES_PER_LOOK = 8;

// The right column reuses the left one's tiles mirrored, so four pairs of tiles make six parts.
constexpr ObjectPart ROLLER[] = {{{-12, -12}, 0}, {{-4, -12}, 2}, {{4, -12}, 0, true},
                                 {{-12, 4}, 4},   {{-4, 4}, 6},   {{4, 4}, 4, true}};
struct RollerLook {
    int tiles;
    TileFlips flips;
};
// Four looks come from two drawings: the first, the second, the first upside down, the second
// mirrored.
constexpr RollerLook ROLLER_LOOKS[] = {{0, {}}, {8, {}}, {0, {.y = true}}, {8, {.x = true}}};

/// The tiles of a look, three above and three below.
constexpr int LAYER_LOOKS[][6] = {{0, 2, 4, 6, 8, 10},
                                  {0, 2, 4, 12, 14, 16},
                                  {0, 2, 4, 18, 20, 22},
                                  {0, 2, 4, 24, 26, 28},
                                  {30, 32, 34, 36, 38, 40}};
// Rows of LAYER_LOOKS in the order shown. Both sequences start over at their end, after 32 and 40
// frames.
constexpr int WALKING[] = {0, 1, 0, 2}, AFTER_AN_EGG[] = {0, 3, 4, 3, 0};

/// A figure that is turned over has its parts on the other side.
constexpr Point turned(Point at, TileFlips flips) {
    // Only the places are exchanged here; the pixels are flipped when the part is painted. Across,
    // -12 becomes 4 and -4 stays. Downwards TILE serves too, though parts are 16 high, because the
    // two rows lie at -12 and 4 and so change places exactly.
    return {flips.x ? -(at.x + TILE) : at.x, flips.y ? -(at.y + TILE) : at.y};
}

// One object of 8 x 16 in pixels of the picture, with the handheld's offset already taken off. The
// sheet is borrowed from the page and must outlive the list.
struct SlotObject {
    const TileStrip* sheet;
    int tile;
    Point at;
    int palette;
    TileFlips flips{};
    bool behind = false;
};

void move_up(PixelBuffer& page, int rows) {
    PixelBuffer moved(page.width, page.height);
    moved.blit(page, 0, -rows);
    page = std::move(moved);
}

} // namespace

std::shared_ptr<const Gen2SlotMachinePage> Gen2SlotMachinePage::from_data(const GameData& data,
                                                                          int frame_style) {
    const MinigameData& games = data.minigames();
    auto menus = games.has_slots() ? Gen2MenuPage::from_data(data, frame_style) : nullptr;
    const TileStrip first(games.slots_indices("slots_1")), second(games.slots_indices("slots_2")),
        third(games.slots_indices("slots_3"));
    Bytes tilemap = games.slots_tilemap();
    // The cell map later cuts whole rows out of the tilemap without a check of its own, so a short
    // one has to be refused here.
    if (!menus || first.tiles == 0 || second.tiles == 0 || third.tiles == 0 ||
        tilemap.size() < Gen2Layout::SLOTS_TILEMAP_BYTES) {
        return nullptr;
    }
    // The constructor is private, which rules out make_shared. The page stays mutable until its
    // members are filled and is then handed out as const.
    std::shared_ptr<Gen2SlotMachinePage> page(new Gen2SlotMachinePage(std::move(menus)));
    page->tilemap_ = std::move(tilemap);
    // Both ranges end just before the font's first code, which leaves the codes from there on to
    // the font.
    page->background_
        .add(SECOND_SHEET_TILE, second, 0, Gen2Layout::FONT_FIRST_CODE - SECOND_SHEET_TILE)
        .add(0, first, 0, Gen2Layout::FONT_FIRST_CODE);
    page->symbols_ = second;
    page->helpers_ = third;
    for (int i = 0; i < Gen2Layout::SLOTS_PALETTES; ++i) {
        page->palettes_.push_back(games.slots_palette(i));
    }
    // This has to come last, since it draws a whole picture with the tiles and palettes set above.
    // The empty view opens no box, and its reels lie at y = 0 - 16, wholly above the picture, so
    // the corner pixel is the background's.
    page->ground_ = color_of_pixel(page->picture({}).at(0, 0));
    return page;
}

CellMap Gen2SlotMachinePage::cells(const SlotMachineView& view) const {
    constexpr int COLUMNS = Gen2Layout::SLOTS_TILEMAP_COLUMNS;
    CellMap cells;
    for (int row = 0; row < Gen2Layout::SLOTS_TILEMAP_ROWS; ++row) {
        cells.put({0, row},
                  ByteView(tilemap_).subspan(static_cast<std::size_t>(row * COLUMNS), COLUMNS));
    }
    for (const Light& light : LIGHTS) {
        for (const int column : LIGHT_COLUMNS) {
            cells.count_up({column, light.row, 1, 2}, view.bet >= light.bet ? LIGHT_ON : LIGHT_OFF);
        }
    }
    const auto count = [&](Point at, int number) {
        // Leading zeros keep the width at four cells, so 50 is shown as 0050.
        for (const char digit : padded_number(std::min(number, MAX_COINS), 4, '0')) {
            cells.set(at, Gen2Layout::FONT_DIGIT_ZERO_CODE + digit - '0');
            ++at.x;
        }
    };
    count({5, 1}, view.coins);
    count({11, 1}, view.payout);
    return cells;
}

// The order matters: the bet menu covers rows 10 to 17 and the yes/no box rows 12 to 16, both over
// the text box in rows 12 to 17. The won symbol and the arrow belong to the text and don't appear
// without it.
void Gen2SlotMachinePage::draw_boxes(const SlotMachineView& view, PixelBuffer& page) const {
    const Gen2Font& font = menus_->font();
    if (!view.text.empty()) {
        constexpr int TEXT_ROW = 14, WIN_INDENT = 4;
        font.draw_box(menus_->frame_style(), page, pixels_of_cell({0, 12}), {20, 6});
        for (int row = TEXT_ROW; const std::string& line : font.lines(view.text)) {
            // Only the first line gives way to the symbol in columns 2 and 3; it then starts in
            // column 5.
            const int indent = view.win_box && row == TEXT_ROW ? WIN_INDENT : 0;
            font.draw_text(line, page, pixels_of_cell({1 + indent, row}));
            row += 2;
        }
        if (view.won) {
            for (int part = 0; part < 4; ++part) { // column by column
                // The value is the symbol's first tile in the second sheet, not a running number:
                // 8 gives codes 45 to 48.
                background_.draw(SECOND_SHEET_TILE + *view.won + part, page,
                                 pixels_of_cell({2 + part / 2, 13 + part % 2}));
            }
        }
        if (view.arrow) {
            font.draw_code(Gen2MenuPage::DOWN_ARROW_CODE, page, pixels_of_cell({18, 17}));
        }
    }
    if (view.bet_row >= 0) {
        // The cursor counts from the top, so row 0 is a bet of 3.
        menus_->draw(page, Gen2MenuBox::from_coords(14, 10, 19, 17, Gen2MenuBox::STATICMENU_CURSOR),
                     {.items = {" 3", " 2", " 1"}, .cursor = view.bet_row});
    }
    if (view.yes_no >= 0) {
        Gen2MenuBox box = Gen2MenuBox::yes_no();
        box.top = 12;
        box.bottom = 16;
        menus_->draw(page, box, {.items = YesNo::options(), .cursor = view.yes_no});
    }
}

void Gen2SlotMachinePage::draw_objects(const SlotMachineView& view, const PixelBuffer& page,
                                       Picture& into) const {
    constexpr int X = 8, Y = 16;
    std::vector<SlotObject> objects;
    for (const SlotMachineView::Reel& reel : view.reels) {
        for (std::size_t i = 0; i < reel.symbols.size(); ++i) {
            // A symbol is two objects side by side, the right one two tiles further on. Its four
            // tiles also give the palette: symbol 8 has tiles 8 to 11 and palette 2.
            for (const int half : {0, 1}) {
                objects.push_back({.sheet = &symbols_,
                                   .tile = reel.symbols[i] + 2 * half,
                                   .at = {reel.x + TILE * half - X, reel.y[i] - Y},
                                   .palette = reel.symbols[i] / 4,
                                   .behind = true});
            }
        }
    }
    if (view.roller) {
        // At 20 frames this is 20 / 8 = 2, the look that is upside down. A negative count would
        // index before the table.
        const RollerLook& look = ROLLER_LOOKS[view.roller->frames / FRAMES_PER_LOOK % 4];
        for (const ObjectPart& part : ROLLER) {
            const Point at = turned(part.at, look.flips);
            objects.push_back({.sheet = &helpers_,
                               .tile = ROLLER_TILES + look.tiles + part.tile,
                               .at = {view.roller->at.x + at.x - X, view.roller->at.y + at.y - Y},
                               .palette = ROLLER_PALETTE,
                               .flips = {.x = part.flip != look.flips.x, .y = look.flips.y}});
        }
    }
    if (view.layer) {
        const std::span<const int> looks =
            view.layer->has_laid ? std::span<const int>(AFTER_AN_EGG) : WALKING;
        // At 20 frames the third entry is due: look 0 when walking, look 4 after an egg.
        const int look =
            looks[static_cast<std::size_t>(view.layer->frames / FRAMES_PER_LOOK) % looks.size()];
        for (int i = 0; i < 6; ++i) {
            objects.push_back({.sheet = &helpers_,
                               .tile = LAYER_TILES + LAYER_LOOKS[look][i],
                               .at = {view.layer->at.x - 12 + i % 3 * TILE - X,
                                      view.layer->at.y - 12 + i / 3 * 2 * TILE - Y},
                               .palette = LAYER_PALETTE});
        }
    }
    if (view.egg) {
        objects.push_back({.sheet = &helpers_,
                           .tile = EGG_TILE,
                           .at = {view.egg->x - X, view.egg->y - Y},
                           .palette = EGG_PALETTE});
    }
    // Those of one colour lie together, in the order in which the colours come up.
    std::vector<int> colors;
    // Holds a reference to the list, which must be complete before the sort asks for ranks.
    const auto rank = [&colors](const SlotObject& object) {
        return std::ranges::find(colors, object.palette) - colors.begin();
    };
    for (const SlotObject& object : objects) {
        if (std::ranges::find(colors, object.palette) == colors.end()) {
            colors.push_back(object.palette);
        }
    }
    // The sort has to be stable, because later objects cover earlier ones and those of one colour
    // must keep their order. The egg shares palette 0 with symbol 0: if that is on a reel, the egg
    // moves up to right behind it in the list.
    std::ranges::stable_sort(objects, {}, rank);

    ObjectPainter painter(into, page);
    painter.let_later_ones_cover();
    for (const SlotObject& object : objects) {
        const auto slot = static_cast<std::size_t>(FIRST_OBJECT_PALETTE + object.palette);
        // A copy, as it may be reversed below. Numbers past the end get the last palette.
        Palette palette = palettes_[std::min(slot, palettes_.size() - 1)];
        if (view.objects_inverted) {
            std::ranges::reverse(palette);
        }
        for (const int half : {0, 1}) {
            // A pair starts at an even tile, so the lowest bit is dropped. Upside down, the odd
            // tile comes on top.
            const int tile = (object.tile & ~1) + (object.flips.y ? 1 - half : half);
            painter.draw(*object.sheet, tile, {object.at.x, object.at.y + TILE * half}, palette,
                         object.flips, object.behind);
        }
    }
}

Picture Gen2SlotMachinePage::picture(const SlotMachineView& view) const {
    PixelBuffer page(CellMap::COLUMNS * TILE, CellMap::ROWS * TILE);
    cells(view).draw([&](int code, Point at) {
        // The machine's own tiles go first; a lower code without a tile leaves its cell as it is.
        if (!background_.draw(code, page, at) && code >= Gen2Layout::FONT_FIRST_CODE) {
            menus_->font().draw_code(code, page, at);
        }
    });
    draw_boxes(view, page);
    // Shifting before the colours are applied keeps the palette areas in place while the drawing
    // moves through them.
    if (view.shake != 0) {
        move_up(page, view.shake);
    }
    // The areas don't depend on the view, so they are worked out once and shared by all pages.
    static const PixelBuffer SLOTS =
        Gen2PicImage::attribute_boxes(PALETTE_SLOTS, {CellMap::COLUMNS, CellMap::ROWS});
    Picture picture = Gen2PicImage::from_attributes(
        page, SLOTS, std::span(palettes_).first(FIRST_OBJECT_PALETTE));
    draw_objects(view, page, picture);
    return picture;
}

} // namespace tavrel
