#include "cartridge_kit/gen2/screens/movie_parts.h"
#include "game/core/handheld.h"
#include "game/import/codecs/gen2_lz.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel {

namespace {

constexpr int SCREEN_WIDTH = 160, SCREEN_HEIGHT = 144;
constexpr Size NAME{160, 32};

/// The country's name in letters that look back, and the edition's below it.
void write_name(PixelBuffer& picture, const ScreenArt& art, std::string edition, int y,
                int edition_y) {
    overlay(picture, art.creature_word(COUNTRY_NAME, NAME), 0, y);
    for (char& letter : edition) {
        letter = static_cast<char>(letter - 'a' + 'A');
    }
    const int width = static_cast<int>(edition.size()) * TILE;
    art.write(picture, (SCREEN_WIDTH - width) / 2, edition_y, edition);
}

/// What objects of eight by sixteen pixels show of a picture, in the order of their tiles.
struct ObjectPlace {
    int picture, x, y;
};

Bytes object_tiles(std::span<const PixelBuffer> pictures, std::span<const ObjectPlace> objects,
                   Point middle) {
    Bytes tiles;
    for (const auto& [picture, x, y] : objects) {
        const Bytes object =
            VellTiles::encode_tiles(cut(pictures[static_cast<std::size_t>(picture)],
                                        {middle.x + x, middle.y + y, TILE, 2 * TILE}));
        tiles.insert(tiles.end(), object.begin(), object.end());
    }
    return tiles;
}

/// A gull whose wings beat in five pictures. They share whatever does not move.
constexpr ObjectPlace GULL[] = {
    {0, -32, -8}, {0, -24, -16}, {0, -24, 0},  {0, -16, -24}, {0, -16, -8}, {0, -16, 8},
    {0, -8, -24}, {0, -8, -8},   {0, -8, 8},   {0, 0, -24},   {0, 0, -8},   {0, 0, 8},
    {0, 8, -24},  {0, 8, -8},    {0, 8, 8},    {0, 16, -8},   {0, 16, 8},   {0, 24, -16},
    {0, 24, 0},   {1, -16, -8},  {1, -8, -24}, {1, -8, -8},   {1, 0, -8},   {4, 0, -8},
    {1, 8, -8},   {2, -24, 0},   {2, -16, -8}, {2, -16, 8},   {2, -8, -8},  {2, -8, 8},
    {2, 0, -8},   {2, 0, 8},     {3, -16, -8}, {3, -16, 8},   {3, -16, 24}, {3, -8, -8},
    {3, -8, 8},   {3, -8, 24},   {3, 0, -8},   {3, 0, 8},     {4, -16, -8}, {4, -8, -24},
    {4, -8, -8},  {4, 0, -24},
};

Bytes gull(const ScreenArt& art) {
    std::vector<PixelBuffer> pictures;
    for (int beat = 0; beat < 5; ++beat) {
        pictures.push_back(art.scene("gull." + std::to_string(beat), {64, 64}));
    }
    return object_tiles(pictures, GULL, {32, 24});
}

/// A serpent that swims through the air in four pictures. It lifts its tail in the last two.
Bytes serpent(const ScreenArt& art) {
    constexpr Point BODY[] = {{-40, -16}, {-40, 0},  {-32, -16}, {-32, 0}, {-24, -8},
                              {-16, -8},  {-8, -16}, {-8, 0},    {0, -16}, {0, 0},
                              {8, -16},   {8, 0},    {16, -16},  {16, 0}};
    std::vector<PixelBuffer> pictures;
    std::vector<ObjectPlace> objects;
    for (int beat = 0; beat < 4; ++beat) {
        pictures.push_back(art.scene("swimmer." + std::to_string(beat), {80, 32}));
        for (const auto& [x, y] : BODY) {
            objects.push_back({beat, x, y});
        }
        const int tail = beat < 2 ? -8 : -16;
        objects.push_back({beat, 24, tail});
        objects.push_back({beat, 32, tail});
    }
    return object_tiles(pictures, objects, {40, 16});
}

/// The coast by day: the sky as wide as the screen's memory, and below it a sea that the screen
/// moves, so that it must go round without a seam.
PixelBuffer coast(const ScreenArt& art, const std::string& edition) {
    constexpr int WIDTH = 256, SEA = 96;
    PixelBuffer picture = art.scene("sky", {WIDTH, SEA});
    PixelBuffer whole(WIDTH, SCREEN_HEIGHT);
    whole.blit(picture, 0, 0);
    const PixelBuffer swell = art.scene("swell", {64, SCREEN_HEIGHT - SEA});
    for (int x = 0; x < WIDTH; x += swell.width) {
        whole.blit(swell, x, SEA);
    }
    write_name(whole, art, edition, 8, 48);
    return whole;
}

void write_day(Gen2Kit& kit, const ScreenArt& art) {
    constexpr int TILES = 188, BOTTOM = 112, TOP = 128, BYTES = 16, END = 255;
    const bool is_belvan = kit.id() == "belvan";
    const PixelBuffer picture = coast(art, kit.id());

    // Two sheets with a gap between their numbers, which no picture can match.
    TileBook tiles(TILES);
    PixelBuffer gap((TOP - BOTTOM) * TILE, TILE, 3);
    gap.fill({0, 3, gap.width, 1}, 0);
    tiles.put(BOTTOM, gap);
    tiles.put(BOTTOM - 1, cut(picture, {0, SCREEN_HEIGHT - TILE, TILE, TILE}));
    Bytes map = tiles.lay(kit, picture);
    map.push_back(END);
    const Bytes sheets = tiles.bytes();
    const ByteView all(sheets);
    KitBlock logo;
    logo.mark("@title.logo_bottom");
    logo.add(lz_encode(all.first(BOTTOM * BYTES)));
    logo.mark("@title.logo_top");
    logo.add(lz_encode(all.subspan(TOP * BYTES)));
    logo.mark("@title.tilemap");
    logo.add(map);
    kit.place("title.logo", std::move(logo));

    KitBlock flight;
    flight.mark("@title.trail");
    flight.add(VellTiles::encode_tiles(art.tiles(is_belvan ? "glitter" : "bubble")));
    flight.mark("@title.bird");
    flight.add(lz_encode(is_belvan ? gull(art) : serpent(art)));
    kit.place("title.flight", std::move(flight));

    // Sky, name, nothing, edition, sea; then the flyer and what it leaves behind.
    KitBlock colours;
    colours.mark("@title.bg_palette");
    colours.add_words({0x7FFF, 0x7F7A, 0x6A50, 0x3D40});
    colours.add_words(is_belvan ? std::initializer_list<int>{0x7FFF, 0x1F1F, 0x0A1A, 0x0C86}
                                : std::initializer_list<int>{0x7FFF, 0x77BA, 0x5E4F, 0x2CC6});
    colours.add_words({0x7FFF, 0x5294, 0x294A, 0x0000});
    colours.add_words({0x7FFF, 0x5294, 0x294A, is_belvan ? 0x0454 : 0x5004});
    colours.add_words({0x7FFF, 0x7F0E, 0x6207, 0x3CC3});
    colours.mark("@title.ob_palette");
    colours.add_words({0x7FFF, 0x0CC7, 0x0CC7, 0x0CC7, 0x7FFF, 0x03FF, 0x02DA, 0x0000});
    kit.place("title.colours", std::move(colours));
}

/// By night: a lighthouse behind the name, and the kelpie that runs below it.
void write_night(Gen2Kit& kit, const ScreenArt& art) {
    constexpr int NAME_HEIGHT = 56, NOTICE_TILES = 13, LOGO_TILES = 156;
    constexpr int RUNNING[] = {128, 136, 0, 8}, SHEET_COLUMNS = 16;
    TileBook kelpie(256), logo(LOGO_TILES);
    for (int step = 0; const int place : RUNNING) {
        PixelBuffer running = running_kelpie(art, step++);
        for (std::uint8_t& shade : running.pixels) { // a violet coat, a red mane
            shade = shade == 0 ? 0 : 3 - shade % 3;
        }
        kelpie.put(place, running, SHEET_COLUMNS);
    }
    PixelBuffer name(SCREEN_WIDTH, NAME_HEIGHT), notice(NOTICE_TILES * TILE, TILE);
    write_name(name, art, kit.id(), 6, 48);
    art.write(notice, 2 * TILE, 0, "MOON CANOE", 1);
    logo.put(0, name);
    logo.put(NAME_HEIGHT / TILE * SCREEN_WIDTH / TILE, notice);

    // Objects of eight by sixteen pixels, row by row.
    const PixelBuffer tower[] = {art.scene("lighthouse", {48, 80})};
    std::vector<ObjectPlace> objects;
    for (int y = 0; y < tower->height; y += 2 * TILE) {
        for (int x = 0; x < tower->width; x += TILE) {
            objects.push_back({0, x, y});
        }
    }

    KitBlock block;
    block.mark("@title.haldrith");
    block.add(lz_encode(kelpie.bytes()));
    block.mark("@title.logo");
    block.add(lz_encode(logo.bytes()));
    block.mark("@title.quenloe");
    block.add(lz_encode(object_tiles(tower, objects, {0, 0})));
    block.mark("@title.palettes");
    block.add_words({0x0000, 0x0013, 0x7D0F, 0x7D0F});               // the kelpie
    block.add_words({0x0000, 0x7FFF, 0x7FFF, 0x7FFF});               // the edition
    constexpr int GLOW[] = {0x7FD8, 0x7F32, 0x7E8D, 0x7DE9, 0x7D66}; // the name, darker downwards
    for (const int colour : GLOW) {
        block.add_words({0x0000, colour, 0x6186, 0x28A3});
    }
    block.add_words({0x0000, 0x5294, 0x294A, 0x7FFF}); // the notice
    for (int i = 0; i < 8; ++i) {
        block.add_words({0x0000, 0x37BF, 0x294A, 0x5EF7}); // the lighthouse
    }
    kit.place("title", std::move(block));
}

} // namespace

PixelBuffer running_kelpie(const ScreenArt& art, int step) {
    return art.scene("kelpie." + std::to_string(step), {64, 48});
}

void write_title(Gen2Kit& kit, const ScreenArt& art) {
    if (kit.third()) {
        write_night(kit, art);
    } else {
        write_day(kit, art);
    }
}

} // namespace tavrel
