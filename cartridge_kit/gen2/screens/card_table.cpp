#include <algorithm>

#include "cartridge_kit/gen2/screens/minigame_parts.h"
#include "game/core/handheld.h"
#include "game/import/codecs/gen2_lz.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel {

namespace {

constexpr const char* CARDS[] = {"CRUMBLET", "FIZZCAT", "PEBBLET", "PUDDLEPUP"};

/// The board is ten by twelve tiles. Its lines are white, so that the frame round a bet can light
/// them up.
struct Board {
    static constexpr int WIDTH = 80, HEIGHT = 96, TOP = 24, ROW = 12, FIRST_COLUMN = 16,
                         COLUMN = 16;
    enum Shade : std::uint8_t { LINE, FELT, DARK, INK };
    PixelBuffer picture{WIDTH, HEIGHT, FELT};

    explicit Board(const ScreenArt& art) {
        // Pairs of numbers, numbers, and what is on the cards
        for (const int x : {0, 7}) {
            picture.fill({x, TOP, 1, HEIGHT - TOP}, LINE);
        }
        for (int x = FIRST_COLUMN - 1; x < WIDTH; x += COLUMN) {
            picture.fill({x, TILE, 1, HEIGHT - TILE}, LINE);
        }
        for (int x = FIRST_COLUMN - 1; x < WIDTH; x += 2 * COLUMN) {
            picture.fill({x, 0, 1, TILE}, LINE);
        }
        picture.fill({FIRST_COLUMN, 0, WIDTH - FIRST_COLUMN, 1}, LINE);
        picture.fill({FIRST_COLUMN, TILE, WIDTH - FIRST_COLUMN, 1}, LINE);
        for (int row = 0; row < 6; ++row) {
            const int y = TOP + row * ROW;
            picture.fill({row % 2 == 0 ? 0 : 7, y, WIDTH, 1}, LINE);
            art.write(picture, 8, y + 3, std::to_string(row + 1), INK);
        }
        for (int x = FIRST_COLUMN; const char* card : CARDS) {
            const PixelBuffer creature = solid(art.picture(card, {14, 14}));
            for (int i = 0; i < creature.width * creature.height; ++i) {
                const Point at{i % creature.width, i / creature.width};
                if (const std::uint8_t shade = creature.at(at.x, at.y)) {
                    picture.set(x + at.x, TILE + 2 + at.y,
                                shade == FELT ? std::uint8_t{LINE} : shade);
                }
            }
            x += COLUMN;
        }
    }

    /// Crosses out a card in the first column of cards.
    void cross_out(int row) {
        const int y = TOP + row * ROW + 3;
        for (int i = 0; i < 6; ++i) {
            picture.set(FIRST_COLUMN + 8 + i, y + i, INK);
            picture.set(FIRST_COLUMN + 13 - i, y + i, INK);
        }
    }
    PixelBuffer tile(int column, int row) const {
        return cut(picture, {column * TILE, row * TILE, TILE, TILE});
    }
};

/// The light shade is the felt's, under whatever colours a card has left there.
PixelBuffer without_felt(PixelBuffer picture) {
    std::ranges::replace(picture.pixels, std::uint8_t{Board::FELT}, std::uint8_t{Board::LINE});
    return picture;
}

/// A tile for each number that the game uses by itself.
struct Piece {
    int number, column, row;
};

/// The cards from behind and from the front, whose middle stays free.
constexpr Piece BACK[] = {{8, 0, 0},  {9, 1, 0},  {10, 4, 0}, {11, 0, 1}, {12, 4, 1}, {13, 0, 5},
                          {14, 1, 5}, {15, 4, 5}, {43, 2, 1}, {44, 1, 2}, {45, 2, 2}, {46, 3, 2},
                          {47, 1, 3}, {48, 2, 3}, {49, 3, 3}, {50, 1, 4}, {51, 2, 4}, {52, 3, 4}};
constexpr Piece FRONT[] = {{24, 0, 0}, {25, 1, 0}, {26, 4, 0}, {27, 0, 1}, {53, 1, 1},
                           {28, 4, 1}, {29, 0, 5}, {30, 1, 5}, {31, 4, 5}};

void put_pieces(TileBook& tiles, const PixelBuffer& picture, std::span<const Piece> pieces) {
    for (const auto& [number, column, row] : pieces) {
        tiles.put(number, cut(picture, {column * TILE, row * TILE, TILE, TILE}));
    }
}

/// What the game puts over the board for cards that are gone. Two rows of cards share the tile
/// between them, which therefore has a picture for one, for the other and for both.
void put_marks(TileBook& tiles, const ScreenArt& art) {
    constexpr int COLUMN = 3, FIRST = 3;
    Board upper(art), lower(art);
    for (int row = 0; row < 6; ++row) {
        (row % 2 == 0 ? upper : lower).cross_out(row);
    }
    Board both = upper;
    both.cross_out(1);
    tiles.put(54, upper.tile(COLUMN, FIRST));
    tiles.put(55, upper.tile(COLUMN, FIRST + 1));
    tiles.put(56, upper.tile(COLUMN, FIRST + 4));
    tiles.put(57, upper.tile(COLUMN, FIRST + 7));
    tiles.put(58, lower.tile(COLUMN, FIRST + 2));
    tiles.put(59, lower.tile(COLUMN, FIRST + 1));
    tiles.put(60, lower.tile(COLUMN, FIRST + 4));
    tiles.put(61, both.tile(COLUMN, FIRST + 1));
}

} // namespace

void write_card_table(Gen2Kit& kit, const ScreenArt& art, SpokenTexts& texts) {
    constexpr int TILES = 114, FIRST_SHEET = 62, TILE_BYTES = 16, LAMP = 239;
    constexpr Size CARD{40, 48}, PICTURE{24, 24};
    TileBook tiles(TILES);
    tiles.put(40, PixelBuffer(TILE, TILE));
    tiles.put(41, PixelBuffer(TILE, TILE, Board::FELT));
    put_pieces(tiles, art.scene("card.back", CARD), BACK);
    put_pieces(tiles, art.scene("card.front", CARD), FRONT);
    put_marks(tiles, art);
    for (int i = 0; const int place : {78, 87, 105, 96}) {
        tiles.put(place, without_felt(art.picture(CARDS[i++], PICTURE)));
    }
    const Bytes board = tiles.lay(kit, Board(art).picture);

    const Bytes stored = tiles.bytes();
    const PixelBuffer& lamps = art.tiles("table_lamps");
    KitBlock block(lz_encode(VellTiles::encode_tiles(art.tiles("card_frames"))));
    block.add(VellTiles::encode_tiles(lamps));
    block.add(lz_encode(ByteView(stored).first(FIRST_SHEET * TILE_BYTES)));
    block.add(lz_encode(ByteView(stored).subspan(FIRST_SHEET * TILE_BYTES)));
    for (std::size_t i = 0; i < board.size(); ++i) {
        if (i % (Board::WIDTH / TILE) == 0) {
            block.add(LAMP);
        }
        block.add(board[i]);
    }
    kit.place("@card_flip.section", std::move(block));

    // The table, then one for each picture, and some that nobody needs.
    constexpr int FELT_COLOUR = 0x2A8A;
    constexpr int COLOURS[9] = {0x1983, 0x0E3C, 0x0E9F, 0x2DD0, 0x6205};
    KitBlock colours;
    for (const int colour : COLOURS) {
        colours.add_words({0x7FFF, FELT_COLOUR, colour, 0x0000});
    }
    kit.place("@card_flip.palettes", std::move(colours));

    KitBlock spoken;
    for (const SpokenText& text : texts.take("card table", 8)) {
        spoken.add(kit.text(text.text));
    }
    kit.place("@card_flip_text", std::move(spoken));
}

} // namespace tavrel
