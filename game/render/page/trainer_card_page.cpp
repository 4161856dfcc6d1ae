/*
 * Makes the trainer card of either generation and draws the second's. from_data() picks the class
 * by generation. For the two-sided card, upper_half() lays out the cells that both sides share,
 * status_map() or leaders_map() adds its own, draw() turns the codes into shades with that side's
 * tiles, and picture() colours them by the slots that colours() gives to each cell.
 */
#include "game/render/page/trainer_card_page.h"

#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/screens/screen_palette_data.h"
#include "game/data/text/number_text.h"
#include "game/gen2/layout/graphics/sheets.h"
#include "game/render/menu/menu_page.h"
#include "game/render/page/cells/compose_cells.h"
#include "game/render/page/gen1_trainer_card_page.h"
#include "game/render/page/make_if_complete.h"
#include "game/render/picture/pic_image.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

constexpr int BORDER = 35, BOTTOM_LEFT_CORNER = 36, DIVIDER = 37, DIVIDER_END = 38, ID_LABEL = 39;
constexpr int CORNER_QUENLOE = 28, CORNER_OTHERS = 4;
// The status sheet begins with the five tiles of its label, 41 to 45, and the colon follows at 46.
constexpr int SIDE_TILES = 41, SIDE_TILE_COUNT = Gen2Layout::CARD_LEADER_TILES, COLON = 46,
              BADGES_LABEL = 121;
constexpr int MORE = Gen2MenuPage::CURSOR_CODE;
constexpr Rect PERSON{14, 1, Gen2Layout::CARD_PIC_COLUMNS, Gen2Layout::CARD_PIC_ROWS};
constexpr int LABEL_CELLS = 5, BADGE_ROW = 10;

constexpr Size SCREEN{CellMap::COLUMNS, CellMap::ROWS};

// The frame is rows + 3 cells high: the border fills all of it, then the inside is blanked. With
// top 0 and 5 rows the border spans rows 0 to 7 and leaves 1 to 6 free. Both corners lie inside,
// so they must be set last.
void frame_half(CellMap& map, int top, int rows, int corner) {
    const int bottom = top + rows + 2;
    map.fill({0, top, SCREEN.width, rows + 3}, BORDER);
    map.fill({1, top + 1, SCREEN.width - 2, rows + 1}, CellMap::BLANK);
    map.set({18, top + 1}, corner);
    map.set({1, bottom - 1}, BOTTOM_LEFT_CORNER);
}

/// The second generation's card: figures on one side, gym leaders on the other.
class TwoSidedCard : public Gen2TrainerCardPage {
public:
    TwoSidedCard(const GameData& data, std::shared_ptr<const Gen2Font> font, bool female);
    bool complete() const { return !status_tiles_.empty(); }

    Picture picture(const TrainerCard& card, Side side) const override;
    PixelBuffer draw(const TrainerCard& card, Side side) const override;

private:
    CellMap status_map(const TrainerCard& card) const;
    CellMap leaders_map(const TrainerCard& card) const;
    CellMap upper_half(const TrainerCard& card) const;
    PixelBuffer colours() const;

    // The female picture needs both flags, while the colours depend on `female_` alone.
    bool quenloe_, female_;
    CodeTiles status_tiles_, leader_tiles_;
};

TwoSidedCard::TwoSidedCard(const GameData& data, std::shared_ptr<const Gen2Font> font, bool female)
    : Gen2TrainerCardPage(data, std::move(font)),
      quenloe_(data.is_quenloe_profile()),
      female_(female) {
    CodeTiles common;
    if (quenloe_) { // it takes the place of a tile of the person
        common.add(CORNER_QUENLOE, sheet("card_right_corner"), 0, 1);
    }
    common.add(0, sheet(female_ && quenloe_ ? "card_pic_female" : "card_pic_male"), 0,
               Gen2Layout::CARD_PIC_TILES);
    common.add(BORDER, sheet("card_frame"), 0, Gen2Layout::CARD_FRAME_TILES);
    status_tiles_ = leader_tiles_ = common;
    status_tiles_.add(SIDE_TILES, sheet("card_status"), 0, SIDE_TILE_COUNT);
    leader_tiles_.add(SIDE_TILES, sheet("card_leaders"), 0, SIDE_TILE_COUNT);
}

CellMap TwoSidedCard::upper_half(const TrainerCard& card) const {
    CellMap map(CellMap::BLANK);
    const int corner = quenloe_ ? CORNER_QUENLOE : CORNER_OTHERS;
    // The frames go first, for they blank the cells that the text is put in.
    frame_half(map, 0, 5, corner);
    frame_half(map, 8, 6, corner);
    put_name(map, card.name);
    map.count_up({2, 4, 2, 1}, ID_LABEL);
    put(map, {5, 4}, padded_number(card.id, 5, '0'));
    put(map, {2, 6}, "MONEY");
    put(map, {7, 6}, money_string(card.money));
    map.fill({1, 3, 12, 1}, DIVIDER);
    map.set({13, 3}, DIVIDER_END);
    map.count_up(PERSON, 0);
    return map;
}

CellMap TwoSidedCard::status_map(const TrainerCard& card) const {
    CellMap map = upper_half(card);
    // The label lies on the upper border of the lower frame, so it has to come after upper_half().
    map.count_up({2, 8, LABEL_CELLS, 1}, SIDE_TILES);
    if (card.has_velldex) {
        put(map, {2, 10}, "#DEX");
        put(map, {15, 10}, padded_number(card.caught, 3));
    }
    put(map, {2, 12}, "PLAY TIME");
    put(map, {11, 12}, padded_number(card.hours, 4));
    // While the colon is off, its cell keeps the blank from frame_half(), between the hours in
    // columns 11 to 14 and the minutes from 16.
    if (card.colon) {
        map.set({15, 12}, COLON);
    }
    put(map, {16, 12}, padded_number(card.minutes, 2, '0'));
    put(map, {12, 15}, "BADGES");
    map.set({18, 15}, MORE);
    return map;
}

CellMap TwoSidedCard::leaders_map(const TrainerCard& card) const {
    CellMap map = upper_half(card);
    map.count_up({2, 8, LABEL_CELLS, 1}, BADGES_LABEL);
    // Codes run on from leader to leader, 4 + 3 + 3 = 10 for each: the first has 41 to 50, the
    // eighth 111 to 120, right before the label at 121.
    for (int code = SIDE_TILES, badge = 0; badge < BADGES; ++badge) {
        const Point at = badge_cell(badge, BADGE_ROW);
        for (const int row : {0, 1, 2}) { // the first one is longer: it holds half of the name
            const int width = row == 0 ? 4 : 3;
            map.count_up({at.x, at.y + row, width, 1}, code);
            code += width;
        }
    }
    return map;
}

// Both sides count from code 41 but mean different tiles by it, so each map goes only with its own
// tiles.
PixelBuffer TwoSidedCard::draw(const TrainerCard& card, Side side) const {
    return side == Side::STATUS ? compose_cells(status_map(card), status_tiles_, *font_)
                                : compose_cells(leaders_map(card), leader_tiles_, *font_);
}

/// The card has one colour, the person the other, and each leader his own.
PixelBuffer TwoSidedCard::colours() const {
    // Slots 0 and 1 trade places when `female_` is set.
    const int card = female_ ? 0 : 1, person = female_ ? 1 : 0;
    std::vector<Gen2PicImage::AttributeBox> boxes{{{0, 0, SCREEN.width, SCREEN.height}, card},
                                                  {PERSON, person}};
    for (int badge = 0; badge < BADGES; ++badge) {
        const Point face = badge_cell(badge, BADGE_ROW + 1);
        // Slots end at 7: the first seven leaders get 1 to 7, and the eighth shares slot 1 with
        // the first.
        boxes.push_back({{face.x, face.y, 4, 2}, badge < BADGES - 1 ? badge + 1 : 1});
    }
    // The corner of the upper frame takes the card's colour, not the person's.
    boxes.push_back({{18, 1, 1, 1}, card});
    return Gen2PicImage::attribute_boxes(boxes, SCREEN);
}

Picture TwoSidedCard::picture(const TrainerCard& card, Side side) const {
    std::vector<Palette> palettes;
    for (int slot = 0; slot < 8; ++slot) {
        palettes.push_back(data_.palettes().card_palette(slot));
    }
    return Gen2PicImage::from_attributes(draw(card, side), colours(), palettes);
}

} // namespace

std::unique_ptr<Gen2TrainerCardPage> Gen2TrainerCardPage::from_data(const GameData& data,
                                                                    bool female) {
    auto font = Gen2Font::from_data(&data);
    if (!font) {
        return nullptr;
    }
    if (data.generation() == RomRegistry::GEN1) {
        return make_if_complete<Gen1TrainerCardPage>(data, std::move(font));
    }
    return make_if_complete<TwoSidedCard>(data, std::move(font), female);
}

TileStrip Gen2TrainerCardPage::sheet(std::string_view name) const {
    return TileStrip(data_.pictures().tile_indices(name));
}

/// A name that would run under the person's picture gets a line of its own.
void Gen2TrainerCardPage::put_name(CellMap& map, std::string_view name) const {
    // The label fills columns 2 to 6, so a name from column 7 has 7 cells before the person begins
    // at column 14. For a longer one the label moves up to row 1 and the name starts at column 3
    // of row 2.
    constexpr int CELLS_BESIDE_LABEL = 7;
    const bool beside = font_->cells_of(name) <= CELLS_BESIDE_LABEL;
    put(map, {2, beside ? 2 : 1}, "NAME/");
    put(map, {beside ? 2 + LABEL_CELLS : 3, 2}, name);
}

} // namespace tavrel
