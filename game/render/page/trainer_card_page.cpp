#include "game/render/page/trainer_card_page.h"

#include <algorithm>

#include "game/data/game_data.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/screens/screen_palette_data.h"
#include "game/gen1/layout/pages.h"
#include "game/gen1/layout/palettes.h"
#include "game/gen2/layout/graphics/sheets.h"
#include "game/render/menu/menu_page.h"
#include "game/render/page/cells/compose_cells.h"
#include "game/render/page/cells/number_text.h"
#include "game/render/picture/pic_image.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

constexpr int BORDER = 35, BOTTOM_LEFT_CORNER = 36, DIVIDER = 37, DIVIDER_END = 38, ID_LABEL = 39;
constexpr int CORNER_QUENLOE = 28, CORNER_OTHERS = 4;
constexpr int SIDE_TILES = 41, SIDE_TILE_COUNT = 86, COLON = 46, BADGES_LABEL = 121;
constexpr int MORE = Gen2MenuPage::CURSOR_CODE;
constexpr Rect PERSON{14, 1, Gen2Layout::CARD_PIC_COLUMNS, Gen2Layout::CARD_PIC_ROWS};
constexpr int LABEL_CELLS = 5;

/// Where the eight leaders stand in both generations, four to a row.
constexpr Point badge_cell(int badge, int first_row) {
    return {2 + badge % 4 * 4, first_row + badge / 4 * 3};
}
constexpr int GEN1_BADGE_ROW = 11, GEN2_BADGE_ROW = 10;
constexpr int BADGES = 8;

constexpr int GEN1_PALETTES[] = {Gen1Layout::PAL_QUIBBMON, Gen1Layout::PAL_BADGE,
                                 Gen1Layout::PAL_REDMON, Gen1Layout::PAL_YELLOWMON};
constexpr Gen2PicImage::AttributeBox GEN1_COLOURS[] = {
    {{3, 12, 2, 2}, 0},  {{7, 12, 2, 2}, 1},  {{11, 12, 2, 2}, 3}, {{16, 11, 2, 2}, 2},
    {{14, 13, 2, 2}, 1}, {{16, 13, 2, 2}, 3}, {{3, 15, 2, 2}, 2},  {{7, 15, 2, 2}, 3},
    {{11, 15, 2, 2}, 2}, {{15, 15, 2, 2}, 1},
};

constexpr Size SCREEN{CellMap::COLUMNS, CellMap::ROWS};

/// The card has one colour, the person the other, and each leader his own.
PixelBuffer gen2_colours(bool female) {
    const int card = female ? 0 : 1, person = female ? 1 : 0;
    std::vector<Gen2PicImage::AttributeBox> boxes{{{0, 0, SCREEN.width, SCREEN.height}, card},
                                                  {PERSON, person}};
    for (int badge = 0; badge < BADGES; ++badge) {
        const Point face = badge_cell(badge, GEN2_BADGE_ROW + 1);
        boxes.push_back({{face.x, face.y, 4, 2}, badge < BADGES - 1 ? badge + 1 : 1});
    }
    boxes.push_back({{18, 1, 1, 1}, card});
    return Gen2PicImage::attribute_boxes(boxes, SCREEN);
}

void frame_half(CellMap& map, int top, int rows, int corner) {
    const int bottom = top + rows + 2;
    map.fill({0, top, SCREEN.width, rows + 3}, BORDER);
    map.fill({1, top + 1, SCREEN.width - 2, rows + 1}, CellMap::BLANK);
    map.set({18, top + 1}, corner);
    map.set({1, bottom - 1}, BOTTOM_LEFT_CORNER);
}

/// A name that would run under the person's picture gets a line of its own.
void put_name(CellMap& map, const Bytes& label, const Bytes& name) {
    constexpr std::size_t CELLS_BESIDE_LABEL = 7;
    const bool beside = name.size() <= CELLS_BESIDE_LABEL;
    map.put({2, beside ? 2 : 1}, label);
    map.put({beside ? 2 + LABEL_CELLS : 3, 2}, name);
}

/// A box of the first generation's card, whose pieces have codes of their own.
void frame_gen1(CellMap& map, Rect cells) {
    constexpr int RIGHT_SIDE = 120, BOTTOM = 119;
    map.frame(cells);
    const int right = cells.x + cells.width - 1, bottom = cells.y + cells.height - 1;
    map.fill({right, cells.y + 1, 1, cells.height - 2}, RIGHT_SIDE);
    map.fill({cells.x + 1, bottom, cells.width - 2, 1}, BOTTOM);
}

} // namespace

std::unique_ptr<Gen2TrainerCardPage> Gen2TrainerCardPage::from_data(const GameData& data,
                                                                    bool female) {
    auto font = Gen2Font::from_data(&data);
    if (!font) {
        return nullptr;
    }
    std::unique_ptr<Gen2TrainerCardPage> page(
        new Gen2TrainerCardPage(data, std::move(font), female));
    return page->status_tiles_.empty() ? nullptr : std::move(page);
}

Gen2TrainerCardPage::Gen2TrainerCardPage(const GameData& data, std::shared_ptr<const Gen2Font> font,
                                         bool female)
    : data_(data),
      font_(std::move(font)),
      gen1_(data.generation() == RomRegistry::GEN1),
      quenloe_(data.is_quenloe_profile()),
      female_(female) {
    if (gen1_) {
        load_gen1();
    } else {
        load_gen2();
    }
}

void Gen2TrainerCardPage::load_gen2() {
    const auto sheet = [this](const char* name) {
        return TileStrip(data_.pictures().tile_indices(name));
    };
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

void Gen2TrainerCardPage::load_gen1() {
    using namespace Gen1Layout;
    const auto sheet = [this](const char* name) {
        return TileStrip(data_.pictures().tile_indices(name));
    };
    status_tiles_.add(BADGE_FACE_CODE, sheet("badge_faces"), 0, BADGE_FACE_TILES)
        .add(TRAINER_CARD_NAME_CODE, sheet("trainer_card_names"), 0, TRAINER_CARD_NAME_TILES)
        .add(TRAINER_CARD_BOX_CODE, sheet("trainer_card_box"), 0, TRAINER_CARD_BOX_TILES - 1)
        .add(BADGE_NUMBER_CODE, sheet("badge_numbers"), 0, BADGE_NUMBER_TILES)
        .add(TRAINER_CARD_COLON_CODE, sheet("font_extra"), TRAINER_CARD_COLON_TILE, 1)
        .add(TRAINER_CARD_FILL_CODE, sheet("trainer_card_box"), TRAINER_CARD_BOX_TILES - 1, 1);
}

CellMap Gen2TrainerCardPage::upper_half(const TrainerCard& card) const {
    CellMap map(CellMap::BLANK);
    const int corner = quenloe_ ? CORNER_QUENLOE : CORNER_OTHERS;
    frame_half(map, 0, 5, corner);
    frame_half(map, 8, 6, corner);
    put_name(map, font_->encode("NAME/"), font_->encode(card.name));
    map.count_up({2, 4, 2, 1}, ID_LABEL);
    map.put({5, 4}, font_->encode(padded_number(card.id, 5, '0')));
    map.put({2, 6}, font_->encode("MONEY"));
    map.put({7, 6}, font_->encode(money_string(card.money)));
    map.fill({1, 3, 12, 1}, DIVIDER);
    map.set({13, 3}, DIVIDER_END);
    map.count_up(PERSON, 0);
    return map;
}

CellMap Gen2TrainerCardPage::status_map(const TrainerCard& card) const {
    CellMap map = upper_half(card);
    map.count_up({2, 8, LABEL_CELLS, 1}, SIDE_TILES);
    if (card.has_velldex) {
        map.put({2, 10}, font_->encode("#DEX"));
        map.put({15, 10}, font_->encode(padded_number(card.caught, 3)));
    }
    map.put({2, 12}, font_->encode("PLAY TIME"));
    map.put({11, 12}, font_->encode(padded_number(card.hours, 4)));
    if (card.colon) {
        map.set({15, 12}, COLON);
    }
    map.put({16, 12}, font_->encode(padded_number(card.minutes, 2, '0')));
    map.put({12, 15}, font_->encode("BADGES"));
    map.set({18, 15}, MORE);
    return map;
}

CellMap Gen2TrainerCardPage::leaders_map(const TrainerCard& card) const {
    CellMap map = upper_half(card);
    map.count_up({2, 8, LABEL_CELLS, 1}, BADGES_LABEL);
    for (int code = SIDE_TILES, badge = 0; badge < BADGES; ++badge) {
        const Point at = badge_cell(badge, GEN2_BADGE_ROW);
        for (const int row : {0, 1, 2}) { // the first one is longer: it holds half of the name
            const int width = row == 0 ? 4 : 3;
            map.count_up({at.x, at.y + row, width, 1}, code);
            code += width;
        }
    }
    return map;
}

CellMap Gen2TrainerCardPage::gen1_map(const TrainerCard& card) const {
    using namespace Gen1Layout;
    CellMap map(CellMap::BLANK);
    frame_gen1(map, {0, 0, 20, 8});
    frame_gen1(map, {1, 10, 18, 8});
    for (const int x : {0, 19}) {
        map.fill({x, 10, 1, 8}, TRAINER_CARD_FILL_CODE);
    }
    map.set({6, 9}, TRAINER_CARD_CIRCLE_CODE);
    map.put({7, 9}, font_->encode("BADGES"));
    map.set({13, 9}, TRAINER_CARD_CIRCLE_CODE);

    put_name(map, font_->encode("NAME/"), font_->encode(card.name));
    map.put({2, 4}, font_->encode("MONEY/"));
    map.put({8, 4}, font_->encode(money_string(card.money, true)));
    map.put({2, 6}, font_->encode("TIME/"));
    const Bytes hours = font_->encode(std::to_string(card.hours));
    const int colon = 9 + static_cast<int>(hours.size());
    map.put({9, 6}, hours);
    map.set({colon, 6}, TRAINER_CARD_COLON_CODE);
    map.put({colon + 1, 6}, font_->encode(padded_number(card.minutes, 2, '0')));

    for (int badge = 0; badge < BADGES; ++badge) {
        const Point at = badge_cell(badge, GEN1_BADGE_ROW);
        const bool owned = card.badges[static_cast<std::size_t>(badge)];
        map.set(at, BADGE_NUMBER_CODE + badge);
        if (!owned) {
            map.count_up({at.x + 1, at.y, 2, 1}, TRAINER_CARD_NAME_CODE + 2 * badge);
        }
        map.count_up({at.x + 1, at.y + 1, 2, 2}, BADGE_FACE_CODE + BADGE_FACE_STRIDE * badge +
                                                     (owned ? BADGE_FACE_BADGE_AT : 0));
    }
    return map;
}

PixelBuffer Gen2TrainerCardPage::draw(const TrainerCard& card, Side side) const {
    if (!gen1_) {
        return side == Side::STATUS ? compose_cells(status_map(card), status_tiles_, *font_)
                                    : compose_cells(leaders_map(card), leader_tiles_, *font_);
    }
    PixelBuffer page = compose_cells(gen1_map(card), status_tiles_, *font_);
    // The card shows the middle of the player's picture.
    constexpr Rect MIDDLE{8, 0, 4 * 8, 6 * 8};
    if (const PictureRef person = data_.pictures().player_frontpic()) {
        page.blit(data_.pictures().picture_pixels(person), MIDDLE, 15 * 8, 8);
    }
    return page;
}

Picture Gen2TrainerCardPage::picture(const TrainerCard& card, Side side) const {
    std::vector<Palette> palettes;
    if (gen1_) {
        for (const int number : GEN1_PALETTES) {
            palettes.push_back(data_.tilesets().world_palette(number));
        }
    } else {
        for (int slot = 0; slot < 8; ++slot) {
            palettes.push_back(data_.palettes().card_palette(slot));
        }
    }
    return Gen2PicImage::from_attributes(
        draw(card, side),
        gen1_ ? Gen2PicImage::attribute_boxes(GEN1_COLOURS, SCREEN) : gen2_colours(female_),
        palettes);
}

int Gen2TrainerCardPage::gen1_badge_palette(int badge, int quarter) {
    const Point face = badge_cell(badge, GEN1_BADGE_ROW + 1);
    const Point cell{face.x + 1 + quarter % 2, face.y + quarter / 2};
    const auto* const box = std::ranges::find_if(
        GEN1_COLOURS, [cell](const auto& colours) { return colours.cells.contains(cell); });
    return GEN1_PALETTES[box == std::end(GEN1_COLOURS) ? 0 : box->palette];
}

} // namespace tavrel
