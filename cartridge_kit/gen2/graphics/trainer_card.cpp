#include "cartridge_kit/gen2/graphics/sheet_parts.h"
#include "cartridge_kit/sketch/sketch_book.h"
#include "game/core/handheld.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel {

namespace {

constexpr int PERSON = 56, SIGN = 16;

/// Tiles of the card.
constexpr int PANEL = 6, CORNER = 7;

/// Who gives the badges away, and what these show.
constexpr struct {
    const char *leader, *badge;
} LEADERS[] = {
    {"MASON", "brick"},     {"OVEN_MASTER", "loaf"},   {"ICE_KEEPER", "anchor"},
    {"SHEPHERD", "fleece"}, {"LAMPLIGHTER", "lamp"},   {"KNITTER", "yarn"},
    {"ANGLER", "fish"},     {"RAINMAKER", "umbrella"},
};

PixelBuffer drawing(Gen2Kit& kit, const SketchBook& book, const std::string& name, Size size,
                    const View& view = View()) {
    const Sketch* sketch = book.find(name);
    if (!sketch) {
        kit.complain("Nobody has drawn " + name + ".");
        return PixelBuffer(size.width, size.height);
    }
    return sketch->seen(size, view);
}

/// The player on a wall of panels. It hides the card's border, which would have the player's
/// colours here. The upper right is the card's corner. The second display shows nothing but the
/// face, right of the middle.
PixelBuffer portrait(Gen2Kit& kit, const SketchBook& people, const char* name,
                     const PixelBuffer& card) {
    constexpr int COLUMNS = 5, WALL = 5 * TILE;
    constexpr double ZOOM = 0.7, FACE = 24;
    const View view = View().moved(-PERSON / 2.0, 0).zoomed(ZOOM).moved(FACE, 1);
    PixelBuffer picture(COLUMNS * TILE, WALL + 2 * TILE);
    picture.blit(drawing(kit, people, name, {picture.width, WALL}, view), 0, 0);
    const auto put = [&](int tile, int x, int y) {
        picture.blit(card, {tile * TILE, 0, TILE, TILE}, x, y);
    };
    for (int x = 0; x < picture.width; x += TILE) {
        put(PANEL, x, WALL);
        put(PANEL, x, WALL + TILE);
    }
    put(CORNER, picture.width - TILE, 0);
    return picture;
}

/// Three rows of tiles for each face; the first has one more, for the number. That row has the
/// card's colours and not the leader's, so the heads are small enough for the other two.
PixelBuffer faces(Gen2Kit& kit, const SketchBook& people, const PixelBuffer& font) {
    constexpr int SIDE = 3, ONE = 119, HEIGHT = SIDE * TILE;
    constexpr double ZOOM = 0.66, CENTRE = 14; // the badge will hang on the left
    const View head = View().moved(-PERSON / 2.0, 0).zoomed(ZOOM).moved(CENTRE, TILE);
    PixelBuffer strip((SIDE * SIDE + 1) * TILE * static_cast<int>(std::size(LEADERS)), TILE);
    int x = 0;
    for (int number = 0; const auto& [leader, badge] : LEADERS) {
        const PixelBuffer face = drawing(kit, people, leader, {SIDE * TILE, HEIGHT}, head);
        for (int row = 0; row < SIDE; ++row) {
            strip.blit(face, {0, row * TILE, SIDE * TILE, TILE}, x, 0);
            x += SIDE * TILE;
            if (row == 0) {
                strip.blit(font, {(ONE + number++) * TILE, 0, TILE, TILE}, x, 0);
                x += TILE;
            }
        }
    }
    return strip;
}

Bytes badges(Gen2Kit& kit) {
    const SketchBook signs(kit, "signs.sketch.txt");
    Bytes tiles;
    const auto add = [&](const std::string& name) {
        const Bytes badge = VellTiles::encode_tiles(drawing(kit, signs, name, {SIGN, SIGN}));
        tiles.insert(tiles.end(), badge.begin(), badge.end());
    };
    for (const auto& [leader, badge] : LEADERS) {
        add(badge);
    }
    for (const char* turning : {"turned", "edge", "turned"}) {
        add(turning);
    }
    return tiles;
}

} // namespace

void write_trainer_card(Gen2Kit& kit, const TileSheets& sheets) {
    constexpr std::size_t PAGE_TILES = 86, FRAME_TILES = 6, TILE_BYTES = 16;
    const PixelBuffer& card = tile_strip(kit, sheets, "card");
    const SketchBook people(kit, "people.sketch.txt");

    const Bytes pieces = VellTiles::encode_tiles(card);
    const ByteView frame =
        ByteView(pieces).first(std::min(pieces.size(), FRAME_TILES * TILE_BYTES));
    kit.place("@trainer_card.frame", Bytes(frame.begin(), frame.end()));
    kit.place("@trainer_card.badges", badges(kit));

    KitBlock status(VellTiles::encode_tiles(tile_strip(kit, sheets, "status_label")));
    status.fill_to(PAGE_TILES * TILE_BYTES);
    kit.place("@trainer_card.status", std::move(status));
    KitBlock leaders(VellTiles::encode_tiles(faces(kit, people, tile_strip(kit, sheets, "font"))));
    leaders.add(VellTiles::encode_tiles(tile_strip(kit, sheets, "badges_label")));
    leaders.fill_to(PAGE_TILES * TILE_BYTES);
    kit.place("@trainer_card.leaders", std::move(leaders));

    const auto player = [&](const char* name) {
        return VellTiles::encode_tiles(
            portrait(kit, people, name, card),
            kit.third() ? VellTiles::TileOrder::COLUMNS : VellTiles::TileOrder::ROWS);
    };
    kit.place("@trainer_card.pic_male", player("BOY"));
    if (kit.third()) {
        kit.place("@trainer_card.pic_female", player("GIRL"));
        // The wall has a tile less here, and takes this one.
        const ByteView corner = ByteView(pieces).subspan(PANEL * TILE_BYTES, TILE_BYTES);
        kit.place("@trainer_card.right_corner", Bytes(corner.begin(), corner.end()));
    }
}

} // namespace tavrel
