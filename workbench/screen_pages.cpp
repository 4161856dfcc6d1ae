/*
 * Draws sample screens from the game's data with made-up contents and gathers them in one list.
 * Each group asks its page classes for a page and skips the pictures of a page that the data can't
 * supply, so the number of pictures depends on the data. The add_ functions share nothing but the
 * Sheet they append to, and the order in which screen_pages calls them is the order of the result.
 */
#include "workbench/screen_pages.h"

#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/screens/cinema_data.h"
#include "game/data/screens/town_map_data.h"
#include "game/data/world/map_data.h"
#include "game/render/menu/menu_page.h"
#include "game/render/page/creatures/stats_page.h"
#include "game/render/page/films/hall_of_fame_page.h"
#include "game/render/page/films/title_page.h"
#include "game/render/page/films/trade_movie_page.h"
#include "game/render/page/games/glyvane_pages.h"
#include "game/render/page/services/service_page.h"
#include "game/render/page/services/start_menu_page.h"
#include "game/render/page/town_map_page.h"
#include "game/render/page/trainer_card_page.h"
#include "game/render/picture/pic_image.h"

namespace tavrel::workbench {

namespace {

constexpr Size SCREEN{160, 144};

/// The pictures; layers stand over the colour of grass.
struct Sheet {
    std::vector<Picture> pictures;

    void add(Picture picture) { pictures.push_back(std::move(picture)); }
    // For pages that give only layers: they are flattened over an opaque green the size of the
    // screen, so whatever they leave transparent shows up green in the picture.
    void add(std::vector<Layer> layers) {
        add(flatten({SCREEN.width, SCREEN.height, {120, 200, 120, 255}, std::move(layers)}));
    }
};

// Only the name comes from the data; the other values are fixed and not worked out from each
// other. The 36 is written twice, as max_hp and as the first of the stats, so change both
// together.
StatsPageMon example(const GameData& data) {
    constexpr int SPECIES = 155;
    StatsPageMon mon{.species = SPECIES, .dex_number = SPECIES};
    mon.species_name = mon.nickname = data.creatures().species(SPECIES).name;
    mon.level = 12;
    mon.gender = "♀";
    mon.hp = 21;
    mon.max_hp = 36;
    mon.types = {"FIRE"};
    mon.exp = 1728;
    mon.exp_to_next = 212;
    mon.next_level = 13;
    mon.exp_pixels = 40;
    mon.moves = {{"TACKLE", 30, 35}, {"LEER", 12, 30}};
    mon.ot_id = 4711;
    mon.ot_name = "MIRA";
    mon.caught_data = 128;
    mon.stats = {{36, 17, 15, 20, 18, 16}};
    return mon;
}

void add_menus(const GameData& data, Sheet& sheet) {
    if (const auto page = Gen2StartMenuPage::from_data(data, 0)) {
        sheet.add(page->list({.labels = {"VELLDEX", "MIRELK", "PACK", "SAVE", "EXIT"},
                              .cursor = 2,
                              .description = "All you\ncarry"}));
        sheet.add(
            page->save({.player = "MIRA", .badges = 3, .caught = 27, .hours = 12, .cursor = 0}));
        const Gen2StartMenuPage::Option options[] = {{"TEXT SPEED", "MID"}, {"FRAME", "TYPE 1"}};
        sheet.add({page->options(options, 0)});
    }
    if (const auto page = Gen2WorldServicePage::from_data(data, 0)) {
        Gen2WorldServicePage::View view{.message = "What would you like\nto do?"};
        // The cursor counts from zero, as it indexes the items: 1 points at DEPOSIT.
        view.menu = {Gen2MenuBox::from_coords(0, 0, 15, 9, Gen2MenuBox::STATICMENU_CURSOR),
                     {.items = {"WITHDRAW", "DEPOSIT", "TOSS", "TURN OFF"}, .cursor = 1}};
        view.marks = {{12, 2}};
        sheet.add(page->layers(view));
        sheet.add(page->box_print("Waiting for the\nprinter"));
    }
}

void add_creatures(const GameData& data, Sheet& sheet) {
    StatsPageMon mon = example(data);
    if (const auto page = Gen2StatsScreenPage::from_data(data)) {
        for (const int number : {1, 2, 3}) {
            sheet.add(page->picture({mon, number}));
        }
        // The same creature is changed in place, so this has to follow the three numbered pages,
        // or they would show an egg as well. No page number is given for the egg, which leaves the
        // default.
        mon.egg = true;
        mon.egg_steps = 8;
        sheet.add(page->picture({mon}));
    }
    if (const auto page = Gen2TrainerCardPage::from_data(data, true)) {
        const TrainerCard card{.name = "MIRA",
                               .id = 4711,
                               .money = 3120,
                               .has_velldex = true,
                               .caught = 27,
                               .hours = 12,
                               .minutes = 4};
        sheet.add(page->picture(card));
        sheet.add(page->picture(card, Gen2TrainerCardPage::Side::LEADERS));
    }
}

void add_maps(const GameData& data, Sheet& sheet) {
    const auto page = Gen2TownMapPage::from_data(data, 0);
    if (!page) {
        return;
    }
    const TownMapData& maps = data.town_map();
    const Bytes region = maps.town_map_region("quessaly");
    const auto home = maps.landmark(1);
    // Without that landmark the name is empty, and the maps are drawn all the same.
    const Bytes name = home ? home->codes : Bytes();
    using Kind = Gen2TownMapPage::Kind;
    const GearCards owned{true, true, true};
    for (const Kind kind : {Kind::TOWN_MAP, Kind::GEAR_CARD, Kind::NEST, Kind::FLY}) {
        // The kind goes in twice, once to lay out the map and once to paint it; both have to be
        // the same.
        sheet.add(page->picture(page->map(kind, region, name, owned), false, kind));
    }
    sheet.add(page->picture(page->clock(owned, 3, 9, 5, maps.vellgear_text("press_button"))));
    sheet.add(page->picture(page->phone(
        owned, {.rows = {{"MOTHER", {}}, {"FINN", "SAILOR"}}, .cursor = 1, .text = "Whom?"})));
    const std::string programme[] = {"And now: the tides", "of the week."};
    sheet.add(page->picture(page->radio(owned, "HARBOUR RADIO", programme)));
}

void add_ruins(const GameData& data, Sheet& sheet) {
    if (const auto page = Gen2GlyvanePuzzlePage::from_data(data, 0)) {
        GlyvanePuzzleView view;
        for (int piece = 1; piece <= 14; ++piece) {
            // Lays the pieces in rows of four on a board six cells wide, starting one row down and
            // one column in. Piece 1 goes to cell 7, piece 4 to 10, piece 5 to 13 and piece 14 to
            // 3 * 6 + 7 + 1 = 26. The cursor at 27 is therefore on the cell right after the last
            // piece.
            view.pieces[static_cast<std::size_t>((piece - 1) / 4 * 6 + 7 + (piece - 1) % 4)] =
                piece;
        }
        view.cursor = 27;
        sheet.add(page->picture(view));
    }
    if (const auto page = Gen2GlyvanePrinterPage::from_data(data, 0)) {
        sheet.add(page->menu(3));
        sheet.add(page->stamp(3, "Printer Error 2"));
    }
    if (const Gen2WorldMap* map = data.maps().world_map(24, 4)) {
        const Gen2WorldTileset* tileset = data.tilesets().world_tileset(map->tileset);
        if (const auto wall = Gen2GlyvaneWall::layer(
                data, 0, "WATER", TileStrip(data.tilesets().map_tile_indices(map, tileset)),
                data.tilesets().world_palette(5))) {
            // The braces make a list of this one layer, which picks the add that puts it over the
            // green.
            sheet.add({*wall});
        }
    }
}

void add_films(const GameData& data, Sheet& sheet) {
    if (const auto page = HallOfFamePage::from_data(data, 0)) {
        // Fills the fields with long values: names of ten letters, level 100, the highest 16-bit
        // number as id, and below 999 hours and 999999 in money. Text that doesn't fit its place
        // would show here. The second picture reuses this object, so species and level remain set
        // while the kind is PLAYER.
        FamePage fame{.kind = FamePage::Kind::MON, .name = "WILHELMINA"};
        fame.species = 155;
        fame.species_name = "HEDGELINGS";
        fame.level = 100;
        fame.id = 65535;
        fame.win_count = 200;
        sheet.add(Gen2PicImage::from_indices(page->draw(fame), Gen2MenuPage::ink()));
        fame.kind = FamePage::Kind::PLAYER;
        fame.name = "MAXIMILIAN";
        fame.hours = 999;
        fame.minutes = 59;
        fame.money = 999999;
        sheet.add(Gen2PicImage::from_indices(page->draw(fame), Gen2MenuPage::ink()));
    }
    if (const auto page = Gen2TitlePage::from_data(data)) {
        sheet.add(page->picture({.sprites = {{.at = {88, 96}}}, .window_y = 136}));
    }
    if (const auto page = Gen2TradeAnimationPage::from_data(data, 0)) {
        // The map has a fixed size whatever the data holds: a shorter tilemap leaves 127 in the
        // rest, a longer one is cut off. The same bytes then serve as background and as window.
        Bytes map(1024, 127);
        const ByteView cable = data.cinema().trade_anim_tilemap("vesko");
        std::copy_n(cable.begin(), std::min(cable.size(), map.size()), map.begin());
        sheet.add(page->picture(
            {.background = map, .window = map, .figures = {{.figure = 1, .at = {80, 80}}}}));
    }
}

} // namespace

std::vector<Picture> screen_pages(const GameData& data) {
    Sheet sheet;
    add_menus(data, sheet);
    add_creatures(data, sheet);
    add_maps(data, sheet);
    add_ruins(data, sheet);
    add_films(data, sheet);
    // A member of a local object is not moved by a plain return, so without std::move all the
    // pictures would be copied.
    return std::move(sheet.pictures);
}

} // namespace tavrel::workbench
