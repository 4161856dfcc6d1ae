/*
 * Draws the first generation's trainer card on top of the second generation's page class, whose
 * tile table and helpers it extends. The card becomes a cell map, then pixels with the player's
 * picture laid in, and finally a coloured picture. Badge places come from badge_cell throughout,
 * so the drawing and the palette lookup agree on them.
 */
#include "game/render/page/gen1_trainer_card_page.h"

#include <algorithm>

#include "game/core/handheld.h"
#include "game/data/game_data.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/text/number_text.h"
#include "game/gen1/layout/pages.h"
#include "game/gen1/layout/palettes.h"
#include "game/render/page/cells/compose_cells.h"
#include "game/render/picture/pic_image.h"

namespace tavrel {

namespace {

constexpr int BADGE_ROW = 11;

constexpr int PALETTES[] = {Gen1Layout::PAL_QUIBBMON, Gen1Layout::PAL_BADGE, Gen1Layout::PAL_REDMON,
                            Gen1Layout::PAL_YELLOWMON};
// The second number is an index into PALETTES, not a palette number of the game. The boxes don't
// overlap, so their order is free. A badge's face may need several colours, which is why they are
// kept by cell.
constexpr Gen2PicImage::AttributeBox COLOURS[] = {
    {{3, 12, 2, 2}, 0},  {{7, 12, 2, 2}, 1},  {{11, 12, 2, 2}, 3}, {{16, 11, 2, 2}, 2},
    {{14, 13, 2, 2}, 1}, {{16, 13, 2, 2}, 3}, {{3, 15, 2, 2}, 2},  {{7, 15, 2, 2}, 3},
    {{11, 15, 2, 2}, 2}, {{15, 15, 2, 2}, 1},
};

/// A box, whose pieces have codes of their own.
void frame(CellMap& map, Rect cells) {
    // The common frame is drawn first, and only its right side and bottom are replaced between the
    // corners. For the box of 20 x 8 at the origin these are column 19, rows 1 to 6, and row 7,
    // columns 1 to 18.
    constexpr int BOTTOM = Gen1Layout::TRAINER_CARD_BOX_CODE, RIGHT_SIDE = BOTTOM + 1;
    map.frame(cells);
    const int right = cells.x + cells.width - 1, bottom = cells.y + cells.height - 1;
    map.fill({right, cells.y + 1, 1, cells.height - 2}, RIGHT_SIDE);
    map.fill({cells.x + 1, bottom, cells.width - 2, 1}, BOTTOM);
}

} // namespace

Gen1TrainerCardPage::Gen1TrainerCardPage(const GameData& data, std::shared_ptr<const Gen2Font> font)
    : Gen2TrainerCardPage(data, std::move(font)) {
    using namespace Gen1Layout;
    // The last tile of the box sheet is held back from the box's range and added under the fill
    // code instead.
    tiles_.add(BADGE_FACE_CODE, sheet("badge_faces"), 0, BADGE_FACE_TILES)
        .add(TRAINER_CARD_NAME_CODE, sheet("trainer_card_names"), 0, TRAINER_CARD_NAME_TILES)
        .add(TRAINER_CARD_BOX_CODE, sheet("trainer_card_box"), 0, TRAINER_CARD_BOX_TILES - 1)
        .add(BADGE_NUMBER_CODE, sheet("badge_numbers"), 0, BADGE_NUMBER_TILES)
        .add(TRAINER_CARD_COLON_CODE, sheet("font_extra"), TRAINER_CARD_COLON_TILE, 1)
        .add(TRAINER_CARD_FILL_CODE, sheet("trainer_card_box"), TRAINER_CARD_BOX_TILES - 1, 1);
}

CellMap Gen1TrainerCardPage::map(const TrainerCard& card) const {
    using namespace Gen1Layout;
    CellMap map(CellMap::BLANK);
    frame(map, {0, 0, 20, 8});
    frame(map, {1, 10, 18, 8});
    // The lower box is two cells narrower than the screen; this fills the columns left on both
    // sides.
    for (const int x : {0, 19}) {
        map.fill({x, 10, 1, 8}, TRAINER_CARD_FILL_CODE);
    }
    map.set({6, 9}, TRAINER_CARD_CIRCLE_CODE);
    put(map, {7, 9}, "BADGES");
    map.set({13, 9}, TRAINER_CARD_CIRCLE_CODE);

    put_name(map, card.name);
    put(map, {2, 4}, "MONEY/");
    put(map, {8, 4}, money_string(card.money, true));
    put(map, {2, 6}, "TIME/");
    const Bytes hours = font_->encode(std::to_string(card.hours));
    // The colon follows however many cells the hours take: 123 puts it in column 12 and the
    // minutes in 13.
    const int colon = 9 + static_cast<int>(hours.size());
    map.put({9, 6}, hours);
    map.set({colon, 6}, TRAINER_CARD_COLON_CODE);
    put(map, {colon + 1, 6}, padded_number(card.minutes, 2, '0'));

    for (int badge = 0; badge < BADGES; ++badge) {
        const Point at = badge_cell(badge, BADGE_ROW);
        const bool owned = card.badges[static_cast<std::size_t>(badge)];
        map.set(at, BADGE_NUMBER_CODE + badge);
        // The name stands beside the number only until the badge is won; the face below then gives
        // way to the badge, whose tiles lie BADGE_FACE_BADGE_AT further on.
        if (!owned) {
            map.count_up({at.x + 1, at.y, 2, 1}, TRAINER_CARD_NAME_CODE + 2 * badge);
        }
        map.count_up({at.x + 1, at.y + 1, 2, 2}, BADGE_FACE_CODE + BADGE_FACE_STRIDE * badge +
                                                     (owned ? BADGE_FACE_BADGE_AT : 0));
    }
    return map;
}

PixelBuffer Gen1TrainerCardPage::draw(const TrainerCard& card, Side /*side*/) const {
    PixelBuffer page = compose_cells(map(card), tiles_, *font_);
    // The card shows the middle of the player's picture.
    constexpr Rect MIDDLE{TILE, 0, 4 * TILE, 6 * TILE};
    // The cut of 4 x 6 tiles fills columns 15 to 18 and rows 1 to 6, just inside the upper box.
    // Without a picture the cells stay blank.
    if (const PictureRef person = data_.pictures().player_frontpic()) {
        page.blit(data_.pictures().picture_pixels(person), MIDDLE, 15 * TILE, TILE);
    }
    return page;
}

Picture Gen1TrainerCardPage::picture(const TrainerCard& card, Side side) const {
    std::vector<Palette> palettes;
    // The order must stay that of PALETTES, since the boxes refer to it by index.
    for (const int number : PALETTES) {
        palettes.push_back(data_.tilesets().world_palette(number));
    }
    return Gen2PicImage::from_attributes(
        draw(card, side), Gen2PicImage::attribute_boxes(COLOURS, {CellMap::COLUMNS, CellMap::ROWS}),
        palettes);
}

// Gives the game's palette number for a quarter of a face, counted row by row from 0 to 3. The
// face starts one cell right of and below the number, as in the map, so quarter 3 is two cells
// right and two below. A cell outside the boxes gets the first palette.
int Gen1TrainerCardPage::badge_palette(int badge, int quarter) {
    const Point face = badge_cell(badge, BADGE_ROW + 1);
    const Point cell{face.x + 1 + quarter % 2, face.y + quarter / 2};
    const auto* const box = std::ranges::find_if(
        COLOURS, [cell](const auto& colours) { return colours.cells.contains(cell); });
    return PALETTES[box == std::end(COLOURS) ? 0 : box->palette];
}

} // namespace tavrel
