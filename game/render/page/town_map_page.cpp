/*
 * Builds the town map and the cards of the gear as grids of tile codes, then turns such a grid
 * into a coloured picture. Regions and headings are written by map and gen1_map, while clock,
 * radio and phone all start from card and write over it. Menus are added to a finished grid, since
 * later writes replace earlier ones. At the end compose looks up each code in the loaded sheets or
 * the font, and picture gives every cell a palette. The kind used to build a map must also be
 * passed on when it is drawn.
 */
#include "game/render/page/town_map_page.h"

#include <algorithm>

#include "game/core/handheld.h"
#include "game/core/text.h"
#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/records/menu_box.h"
#include "game/data/screens/town_map_data.h"
#include "game/data/text/number_text.h"
#include "game/gen1/layout/pages.h"
#include "game/gen2/layout/screens/town_map.h"
#include "game/import/text/gen2_text_stream.h"
#include "game/render/menu/menu_page.h"
#include "game/render/menu/yes_no.h"
#include "game/render/picture/pic_image.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

constexpr int BLANK = CellMap::BLANK;
constexpr int CURSOR = Gen2MenuPage::CURSOR_CODE, UP_ARROW = 237, DOWN_ARROW = 238;

// Codes of the second generation's sheets, and where those of each sheet begin.
constexpr int MAP_TILES = Gen2Layout::TOWN_MAP_FIRST_TILE,
              GEAR_TILES = Gen2Layout::VELLGEAR_FIRST_TILE,
              FLY_TILES = Gen2Layout::FLY_MAP_LABEL_FIRST_TILE,
              GEN1_MAP_TILES = Gen1Layout::WORLD_MAP_FIRST_CODE;
constexpr int BAR = 7, BAR_LEFT = 6, BAR_RIGHT = 23, NAME_MARK = 52, CARD_GROUND = 79;
constexpr int NAME_BREAKS[] = {31, 37};
constexpr int GEAR_ICON = 70, MAP_ICON = 64, PHONE_ICON = 68, RADIO_ICON = 66, ICON_STRIDE = 16;

// Twelve rows of 20 cells, which is the part of a card above its text frame.
constexpr std::size_t CARD_CELLS = 240;
constexpr Rect CARD_TEXT{0, 12, CellMap::COLUMNS, 6};

// Codes run row by row, so in 20 columns code 25 lands in column 5 of row 1. A short region leaves
// the remaining cells as they were, and a long one is cut off at the end of the screen.
void fill_region(CellMap& map, ByteView region) {
    for (int i = 0;
         i < std::min<int>(static_cast<int>(region.size()), CellMap::COLUMNS * CellMap::ROWS);
         ++i) {
        map.set({i % CellMap::COLUMNS, i / CellMap::COLUMNS}, region[static_cast<std::size_t>(i)]);
    }
}

void add_bar(CellMap& map, int row) {
    map.fill({1, row, 18, 1}, BAR);
    map.set({0, row}, BAR_LEFT);
    map.set({19, row}, BAR_RIGHT);
}

/// The name of a place, in two lines if it says so.
void add_name(CellMap& map, ByteView codes) {
    constexpr Point CORNER{8, 0};
    map.fill({CORNER.x, CORNER.y, 12, 2}, BLANK);
    Point cell{CORNER.x + 1, CORNER.y};
    bool broken = false;
    for (const int code : codes) {
        // Only the first break starts the second line. A later one is written like an ordinary
        // code.
        if (!broken && std::ranges::count(NAME_BREAKS, code) > 0) {
            broken = true;
            cell = {CORNER.x + 1, CORNER.y + 1};
            continue;
        }
        map.set(cell, code);
        ++cell.x;
    }
    // The text begins one cell to the right, so the mark covers none of it. It has to follow the
    // fill, which blanks this corner too.
    map.set(CORNER, NAME_MARK);
}

void add_icons(CellMap& map, Gen2TownMapPage::Cards owned) {
    // Wipes all four places first. Each card keeps its own place, so a missing one leaves a gap
    // and the others don't move up.
    map.fill({0, 0, 8, 2}, CARD_GROUND);
    const auto icon = [&](int x, int tile) {
        // An icon is two cells wide and its lower half lies 16 codes further on: the gear takes 70
        // and 71 above 86 and 87.
        map.count_up({x, 0, 2, 1}, tile);
        map.count_up({x, 1, 2, 1}, tile + ICON_STRIDE);
    };
    icon(0, GEAR_ICON);
    if (owned.map) {
        icon(2, MAP_ICON);
    }
    if (owned.phone) {
        icon(4, PHONE_ICON);
    }
    if (owned.radio) {
        icon(6, RADIO_ICON);
    }
}

} // namespace

std::unique_ptr<Gen2TownMapPage> Gen2TownMapPage::from_data(const GameData& data, int frame_style) {
    auto font = Gen2Font::from_data(&data);
    if (!font) {
        return nullptr;
    }
    // The page must exist before loading, because the loaders fill its members. A page that turns
    // out incomplete is dropped here and never reaches the caller.
    std::unique_ptr<Gen2TownMapPage> page(new Gen2TownMapPage(data, std::move(font), frame_style));
    const bool complete =
        data.generation() == RomRegistry::GEN1 ? page->load_gen1() : page->load_gen2();
    return complete ? std::move(page) : nullptr;
}

Gen2TownMapPage::Gen2TownMapPage(const GameData& data, std::shared_ptr<const Gen2Font> font,
                                 int frame_style)
    : data_(data), font_(std::move(font)), frame_style_(frame_style) {}

TileStrip Gen2TownMapPage::sheet(std::string_view name) const {
    return TileStrip(data_.pictures().tile_indices(name));
}

bool Gen2TownMapPage::load_gen1() {
    constexpr int TILES = 16;
    tiles_.add(GEN1_MAP_TILES, sheet("world_map"), 0, TILES);
    fly_tiles_.add(UP_ARROW, sheet("town_map_arrow"), 0, 1);
    // Holding the last code shows that the map's sheet is long enough. The arrow isn't tested, so
    // the page opens without its sheet as well.
    return tiles_.holds(GEN1_MAP_TILES + TILES - 1);
}

bool Gen2TownMapPage::load_gen2() {
    constexpr int LAST_GEAR_TILE = 93;
    tiles_.add(MAP_TILES, sheet("town_map"), 0, Gen2Layout::TOWN_MAP_TILES)
        .add(GEAR_TILES, sheet("vellgear"), 0, Gen2Layout::VELLGEAR_TILES);
    fly_tiles_.add(FLY_TILES, sheet("fly_map_label"), 0, Gen2Layout::FLY_MAP_LABEL_TILES);
    for (const auto& [card, name] :
         {std::pair{RADIO, "radio"}, {PHONE, "phone"}, {CLOCK, "clock"}}) {
        Bytes codes = data_.town_map().vellgear_card(name);
        // A card of another size is left empty. That doesn't fail the load; has_cards then reports
        // that the set is incomplete, and the map can still be shown.
        if (codes.size() == CARD_CELLS) {
            cards_[card] = std::move(codes);
        }
    }
    // Asks for the code just below the gear's first and for one near the end of the gear's own.
    // The labels of the fly map are not required.
    return tiles_.holds(GEAR_TILES - 1) && tiles_.holds(LAST_GEAR_TILE);
}

bool Gen2TownMapPage::has_cards() const {
    return std::ranges::none_of(cards_, &Bytes::empty);
}

CellMap Gen2TownMapPage::map(Kind kind, ByteView region, ByteView header, Cards owned) const {
    CellMap map(BLANK);
    // The region covers the whole screen, so it goes first and the heading of each kind is written
    // over its top rows.
    fill_region(map, region);
    switch (kind) {
        case Kind::GEAR_CARD:
            add_bar(map, 2);
            add_name(map, header);
            add_icons(map, owned);
            break;
        case Kind::NEST:
            map.fill({0, 0, CellMap::COLUMNS, 1}, BLANK);
            add_bar(map, 1);
            map.put({2, 0}, header);
            break;
        case Kind::FLY:
            // The box is put together by hand from its four corner codes, 48 to 51. These belong
            // to the fly map and rely on compose being called with the same kind.
            map.fill({1, 0, 18, 3}, BLANK);
            map.set({1, 0}, 48);
            map.set({18, 0}, 49);
            map.set({1, 2}, 50);
            map.set({18, 2}, 51);
            put(map, {2, 0}, "Where?");
            map.put({2, 1}, header);
            map.set({18, 1}, NAME_MARK);
            break;
        case Kind::TOWN_MAP:
            // The bar runs along row 0 to column 7, goes down there and continues along row 2.
            // This leaves columns 8 to 19 of the two upper rows to the name.
            map.fill({1, 0, 6, 1}, BAR);
            map.set({0, 0}, BAR_LEFT);
            map.set({7, 0}, BAR_RIGHT);
            map.set({7, 1}, 22);
            map.set({7, 2}, 38);
            map.fill({8, 2, 11, 1}, BAR);
            map.set({19, 2}, BAR_RIGHT);
            add_name(map, header);
            break;
    }
    return map;
}

CellMap Gen2TownMapPage::gen1_map(Kind kind, ByteView region, ByteView header,
                                  Gen1Options options) const {
    CellMap map(BLANK);
    fill_region(map, region);
    if (kind == Kind::FLY) {
        put(map, {0, 0}, "To");
        // The name has columns 3 to 17. The two arrows after it have fixed cells, and a hidden one
        // is replaced by a blank.
        map.fill({3, 0, 15, 1}, BLANK);
        map.put({3, 0}, header);
        map.set({18, 0}, options.arrow_hidden == 0 ? BLANK : UP_ARROW);
        map.set({19, 0}, options.arrow_hidden == 1 ? BLANK : DOWN_ARROW);
        return map;
    }
    // Has to happen before the header is put into the same row.
    if (options.row_cleared) {
        map.fill({0, 0, CellMap::COLUMNS, 1}, BLANK);
    }
    map.put({1, 0}, header);
    if (kind == Kind::NEST) {
        // The arrow is set over the region's own tile in that cell.
        map.set({18, 16}, DOWN_ARROW);
        if (options.area_unknown) {
            map.frame({1, 7, 17, 4});
            put(map, {2, 9}, " AREA UNKNOWN");
        }
    }
    return map;
}

CellMap Gen2TownMapPage::card(Card card, Cards owned, std::string_view text) const {
    CellMap map(CARD_GROUND);
    // A card that wasn't loaded is empty and leaves the plain ground.
    fill_region(map, cards_[card]);
    map.frame(CARD_TEXT);
    for (int y = CARD_TEXT.y + 2; const std::string& line : font_->lines(text)) {
        // Lines stand in rows 14 and 16 of the frame. An empty line is skipped and takes no row,
        // so the next one moves up into its place.
        if (!line.empty()) {
            put(map, {1, y}, line);
            y += 2;
        }
    }
    // Comes after fill_region, which has written over the same top rows.
    add_icons(map, owned);
    return map;
}

CellMap Gen2TownMapPage::clock(Cards owned, int weekday, int hour, int minute,
                               std::string_view prompt) const {
    CellMap map = card(CLOCK, owned, prompt);
    put(map, {12, 1}, " SWITCH▶");
    // Clears the middle of the card before the day and the time are written there.
    map.fill({3, 5, 14, 5}, BLANK);
    put(map, {6, 6}, std::string(Gen2TextStream::weekday_name(weekday)) + "DAY");
    put(map, {6, 8}, clock_string(hour, minute));
    return map;
}

CellMap Gen2TownMapPage::radio(Cards owned, std::string_view station,
                               std::span<const std::string> programme) const {
    // The text is left empty because the programme is written below. Unlike in card, an empty line
    // keeps its row here, so the lines after it don't move.
    CellMap map = card(RADIO, owned, {});
    for (int y = CARD_TEXT.y + 2; const std::string& line : programme) {
        put(map, {1, y}, line);
        y += 2;
    }
    put(map, {2, 9}, station);
    return map;
}

CellMap Gen2TownMapPage::phone(Cards owned, const Phone& phone) const {
    constexpr int FIRST_ROW = 4;
    CellMap map = card(PHONE, owned, phone.text);
    map.count_up({17, 1, 2, 1}, 60); // how well one is heard
    map.set({17, 2}, 62);
    if (phone.has_service) {
        map.set({18, 2}, 63);
    }
    // Blanks rows 3 to 11, enough for four entries of two rows from row 4 on.
    map.fill({1, 3, 18, 9}, BLANK);
    const int rows = std::min(PHONE_ROWS, static_cast<int>(phone.rows.size()));
    for (int i = 0; i < rows; ++i) {
        const PhoneRow& row = phone.rows[static_cast<std::size_t>(i)];
        const int y = FIRST_ROW + 2 * i;
        // An entry without a class is a name that may bring its own line breaks. With a class the
        // name gets a colon, and the class goes into the row below, further in.
        if (row.trainer_class.empty()) {
            for (int line_y = y; const std::string& line : split_text(row.name, '\n')) {
                put(map, {2, line_y++}, line);
            }
        } else {
            put(map, {2, y}, row.name + ":");
            put(map, {5, y + 1}, row.trainer_class);
        }
    }
    // Tested against the rows that the card has, not the entries given, so the cursor can also
    // stand at an empty row.
    if (phone.cursor >= 0 && phone.cursor < PHONE_ROWS) {
        map.set({1, FIRST_ROW + 2 * phone.cursor}, CURSOR);
    }
    return map;
}

void Gen2TownMapPage::add_submenu(CellMap& map, std::span<const std::string> options,
                                  int cursor) const {
    constexpr int LAST_ROW = 10;
    // The menu grows upwards while its lower line stays in row 11, right above the text frame.
    // Three options give a top of 4 and stand in rows 6, 8 and 10.
    const int count = static_cast<int>(options.size()), top = LAST_ROW - 2 * count;
    map.frame({9, top, 10, 2 * count + 2});
    for (int i = 0; i < count; ++i) {
        const int y = top + 2 + 2 * i;
        put(map, {11, y}, options[static_cast<std::size_t>(i)]);
        if (i == cursor) {
            map.set({10, y}, CURSOR);
        }
    }
}

void Gen2TownMapPage::add_yes_no(CellMap& map, int cursor) const {
    const Gen2MenuBox box = Gen2MenuBox::yes_no();
    const Point corner = box.border_position();
    const Size size = box.border_size();
    map.frame({corner.x, corner.y, size.width, size.height});
    for (int row = 0; const std::string& answer : YesNo::options()) {
        put(map, box.item_position(row++), answer);
    }
    // A negative cursor shows the answers without an arrow.
    if (cursor >= 0) {
        map.set(box.cursor_position(cursor), CURSOR);
    }
}

PixelBuffer Gen2TownMapPage::compose(const CellMap& map, Kind kind) const {
    PixelBuffer page(CellMap::COLUMNS * TILE, CellMap::ROWS * TILE);
    map.draw([&](int code, Point at) {
        // The order matters. On the fly map its own sheet comes before the general tiles, so its
        // codes win where both hold one. Whatever no sheet holds is drawn as a frame or a letter.
        if ((kind == Kind::FLY && fly_tiles_.draw(code, page, at)) || tiles_.draw(code, page, at)) {
            return;
        }
        if (CellMap::is_frame(code)) {
            font_->draw_frame_code(frame_style_, code, page, at);
        } else {
            font_->draw_code(code, page, at);
        }
    });
    return page;
}

Picture Gen2TownMapPage::picture(const CellMap& map, bool female, Kind kind) const {
    constexpr int PALETTES = 6;
    std::array<Palette, PALETTES> palettes;
    for (int slot = 0; slot < PALETTES; ++slot) {
        Palette& palette = palettes[static_cast<std::size_t>(slot)];
        palette = data_.town_map().town_map_palette(slot, female);
        if (palette.empty()) { // nothing is seen there
            // Four transparent colours, so that each shade of a tile still finds an entry.
            palette.assign(4, Color{0, 0, 0, 0});
        }
    }
    // One value per cell, not per pixel, which is why the positions are divided by TILE below. The
    // clamp keeps each slot within the six palettes.
    PixelBuffer slots(CellMap::COLUMNS, CellMap::ROWS);
    map.draw([&](int code, Point at) {
        const int slot = std::clamp(data_.town_map().town_map_palette_of(code), 0, PALETTES - 1);
        slots.set(at.x / TILE, at.y / TILE, static_cast<std::uint8_t>(slot));
    });
    return Gen2PicImage::from_attributes(compose(map, kind), slots, palettes);
}

Picture Gen2TownMapPage::ground(Size size, bool female) const {
    // Draws a whole screen of ground tiles to learn their colour in the finished picture, then
    // fills the wanted size with it. If no colour is found, a default pixel is used.
    const Picture card = picture(CellMap(CARD_GROUND), female);
    return Picture(size.width, size.height, Gen2PicImage::field_color(card).value_or(Pixel()));
}

} // namespace tavrel
