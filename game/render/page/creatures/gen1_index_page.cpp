/*
 * Draws the two screens of the species index: the list with its side choices, and the entry of one
 * species. Both fill a CellMap with character codes, later writes replacing earlier ones, and hand
 * it to screen(), which turns the codes into pixels from the tile sheet or the font and colours
 * them with one palette. The entry then lays the portrait over the page as a second layer. Objects
 * come from from_data(), which gives null unless font, tiles and a palette of the right size are
 * all there.
 */
#include "game/render/page/creatures/gen1_index_page.h"

#include <algorithm>

#include "game/core/handheld.h"
#include "game/core/text.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/text/number_text.h"
#include "game/gen1/layout/editions.h"
#include "game/gen1/layout/pages.h"
#include "game/gen1/layout/script/routines.h"
#include "game/render/menu/menu_page.h"
#include "game/render/picture/pic_image.h"

namespace tavrel {

namespace {

constexpr int PALETTE = 21, COLORS = 4;

constexpr int FEET = 96, INCHES = 97, POINT = 242, MORE = 238;
constexpr int LINE_KNOT = 112, LINE = 113;
constexpr int CHOICE_COLUMN = 15, ROW_STEP = 2;
constexpr CellMap::Frame ENTRY_FRAME{99, 100, 101, 102, 103, 108, 111, 110};
constexpr auto DIVIDER =
    std::to_array<std::uint8_t>({104, 105, 107, 105, 107, 105, 107, 105, 107, 107,
                                 107, 107, 105, 107, 105, 107, 105, 107, 105, 106});

} // namespace

std::unique_ptr<Gen1IndexPage> Gen1IndexPage::from_data(const GameData& data) {
    auto font = Gen2Font::from_data(&data);
    auto tiles = Gen2BattleTiles::gen1_index_page(data);
    const Palette& colors = data.tilesets().world_palette(PALETTE);
    // The tiles are unwrapped only after the test has found them, and a palette of any size but
    // four counts as missing.
    return font && tiles && colors.size() == COLORS
               ? std::unique_ptr<Gen1IndexPage>(
                     new Gen1IndexPage(data, std::move(font), *std::move(tiles), colors))
               : nullptr;
}

std::span<const std::string_view> Gen1IndexPage::choices() const {
    return Gen1Layout::velldex_side_rows(data_.id());
}

void Gen1IndexPage::text(CellMap& map, Point cell, std::string_view text) const {
    map.put(cell, font_->encode(text));
}

ScreenFrame Gen1IndexPage::screen(const CellMap& map) const {
    PixelBuffer page(160, 144);
    map.draw([&](int code, Point at) {
        // The page's own tiles claim one closed range of codes, up to and including BLANK, and the
        // font gets the rest, so a new tile code must fall inside that range to be found.
        if (code >= Gen1Layout::VELLDEX_FIRST_CODE && code <= CellMap::BLANK) {
            tiles_.draw(code, page, at);
        } else {
            font_->draw_code(code, page, at);
        }
    });
    ScreenFrame frame{.width = page.width, .height = page.height};
    frame.layers.push_back({share(Gen2PicImage::from_indices(page, colors_))});
    return frame;
}

ScreenFrame Gen1IndexPage::listing(const Listing& listing) const {
    const Gen1Layout::VelldexColumns& column = Gen1Layout::velldex_column(data_.id());
    const int line = CHOICE_COLUMN - 1;
    CellMap map(CellMap::BLANK);
    for (int y = 0; y < CellMap::ROWS; ++y) {
        // Knots sit on the even rows from 2 on; row 0 is even too but gets the plain line.
        map.set({line, y}, y % 2 != 0 || y == 0 ? LINE : LINE_KNOT);
    }
    map.fill({CHOICE_COLUMN, column.rule, 5, 1}, Gen2BattleTiles::GEN1_RULE);
    text(map, {1, 1}, "CONTENTS");
    text(map, {16, column.seen}, "SEEN");
    text(map, {16, column.seen + 1}, padded_number(listing.seen, 3));
    text(map, {16, column.own}, "OWN");
    text(map, {16, column.own + 1}, padded_number(listing.caught, 3));
    for (int y = column.menu; const std::string_view choice : choices()) {
        text(map, {16, y}, choice);
        y += ROW_STEP;
    }

    // A species takes two rows: the number at y and the name below it. The third one has its
    // number on row 6 and its name on row 7, which is where the cursor formula 3 + 2 * 2 points.
    for (int y = 2; const IndexRow& row : listing.rows) {
        text(map, {1, y}, padded_number(row.species, 3, '0'));
        if (row.caught) {
            map.set({3, y + 1}, Gen1Layout::VELLDEX_BALL_CODE);
        }
        text(map, {4, y + 1},
             row.seen ? std::string_view(data_.creatures().species(row.species).name)
                      : "----------");
        y += ROW_STEP;
    }
    // While the choices have the cursor, the list keeps a hollow one to show which species they
    // act on. Negative values leave either cursor out.
    const bool choosing = listing.choice >= 0;
    if (listing.cursor >= 0) {
        map.set({0, 3 + ROW_STEP * listing.cursor},
                choosing ? Gen2MenuPage::HOLLOW_CURSOR_CODE : Gen2MenuPage::CURSOR_CODE);
    }
    if (choosing) {
        map.set({CHOICE_COLUMN, column.menu + ROW_STEP * listing.choice},
                Gen2MenuPage::CURSOR_CODE);
    }

    // The status box is set last because it replaces the list rows beneath it. Lines start on row
    // 7 and step by two, so four of them (7, 9, 11, 13) fit above the cancel line on row 15.
    if (!listing.status.empty()) {
        map.frame({0, 5, 20, 12});
        const std::string status =
            fill_markers(listing.status, {{Gen1Layout::MENU_ROW_BREAK, "\n"}});
        for (int y = 7; const std::string& part : font_->lines(status)) {
            text(map, {1, y}, part);
            y += ROW_STEP;
        }
        text(map, {2, 15}, listing.cancel);
    }
    return screen(map);
}

ScreenFrame Gen1IndexPage::entry(const IndexEntry& entry) const {
    const Species& species = data_.creatures().species(entry.species);
    // A species without an entry gets a default one. Either way the result is a temporary, which
    // the reference keeps alive to the end of the method.
    const DexEntry& told = species.dex ? *species.dex : DexEntry();

    CellMap map(CellMap::BLANK);
    map.frame({0, 0, 20, 18}, ENTRY_FRAME);
    map.put({0, 9}, DIVIDER);
    text(map, {9, 2}, species.name);
    text(map, {9, 4}, told.category);
    map.set({2, 8}, Gen2BattleTiles::GEN1_NUMERO);
    map.set({3, 8}, POINT);
    text(map, {4, 8}, padded_number(entry.species, 3, '0'));

    // The blanks in these strings are room for the digits and marks set afterwards, so the spacing
    // must agree with the columns below.
    text(map, {9, 6}, entry.caught ? "HT" : "HT  ?");
    text(map, {9, 8}, entry.caught ? "WT      lb" : "WT   ???lb");
    text(map, {15, 6}, entry.caught ? padded_number(told.height % 100, 2, '0') : "??");
    map.set({14, 6}, FEET);
    map.set({17, 6}, INCHES);
    if (entry.caught) {
        // Height packs feet and inches as feet * 100 + inches: 507 gives 5 and "07". Weight is in
        // tenths: 152 gives 15, the point, then 2.
        text(map, {12, 6}, padded_number(told.height / 100, 2));
        text(map, {11, 8}, padded_number(told.weight / 10, 4));
        map.set({15, 8}, POINT);
        text(map, {16, 8}, std::to_string(told.weight % 10));
        for (int y = 11; const std::string& line : index_text(*font_, told, entry.page, 3)) {
            text(map, {1, y}, line);
            y += ROW_STEP;
        }
        if (entry.page == 0 && told.pages.size() > 1) {
            map.set({18, 16}, MORE);
        }
    }

    ScreenFrame frame = screen(map);
    const Palette colors = Gen2PicImage::on_page(data_.creatures().palette(entry.species), colors_);
    // A missing portrait leaves the page as the single layer.
    if (auto portrait =
            boxed_portrait(data_, data_.pictures().species_pic(entry.species), colors, true)) {
        frame.layers.push_back({std::move(portrait), TILE, TILE});
    }
    return frame;
}

} // namespace tavrel
