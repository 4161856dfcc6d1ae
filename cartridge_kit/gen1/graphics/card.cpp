/*
 * Draws the trainer card and the diploma and places them under labels of the layout. The table of
 * leaders drives the card: one pass over its eight rows fills a strip of names, a strip of numbers
 * and a run of faces side by side, so a row's position in the table is its position in all three.
 * People and signs come from two sketch books, while the box, the digits and the ring come from
 * tile sheets.
 */
#include "cartridge_kit/drawing.h"
#include "cartridge_kit/gen1/gen1_kit.h"
#include "cartridge_kit/gen2/graphics/sheet_parts.h"
#include "cartridge_kit/sketch/sketch_book.h"
#include "cartridge_kit/terminators.h"
#include "game/core/handheld.h"
#include "game/import/codecs/vell_tiles.h"
#include "game/import/text/gen1_text.h"

namespace tavrel {

namespace {

/// Who gives the badges away, what these show, and how the card shortens the names.
constexpr struct {
    const char *leader, *badge, *name;
} LEADERS[] = {
    {"MASON", "brick", "MASN"},   {"OVEN_MASTER", "loaf", "OVEN"},
    {"SAILOR", "anchor", "SAIL"}, {"SHEPHERD", "fleece", "SHEP"},
    {"KNITTER", "yarn", "KNIT"},  {"LAMPLIGHTER", "lamp", "LAMP"},
    {"ANGLER", "fish", "FISH"},   {"RAINMAKER", "umbrella", "RAIN"},
};
constexpr int LEADER_COUNT = static_cast<int>(std::size(LEADERS));

// A missing sketch becomes a complaint and a null result, so callers have to test what they get.
const Sketch* find(Gen1Kit& kit, const SketchBook& book, const char* name) {
    const Sketch* sketch = book.find(name);
    if (!sketch) {
        kit.complain("Nobody has drawn " + std::string(name) + ".");
    }
    return sketch;
}

/// A face of two tiles a side: the head, at half its size.
PixelBuffer face(const Sketch& person) {
    // Every second pixel is taken, from 12 to 42 across and from 2 to 32 down, which stays within
    // the 56 of the whole person.
    constexpr int PERSON = 56, HEAD_X = 12, HEAD_Y = 2, SIDE = 2 * TILE;
    const PixelBuffer whole = person.front(PERSON);
    PixelBuffer picture(SIDE, SIDE);
    for (int y = 0; y < SIDE; ++y) {
        for (int x = 0; x < SIDE; ++x) {
            picture.set(x, y, whole.at(HEAD_X + 2 * x, HEAD_Y + 2 * y));
        }
    }
    return picture;
}

/// The four texts of the diploma, behind each other. The ring stands on both sides of its name.
void write_diploma(Gen1Kit& kit) {
    constexpr int RING_CODE = 112;
    KitBlock texts;
    // The title is put together by hand because the second ring must stand between the name and
    // the end mark.
    texts.add(RING_CODE);
    texts.add(Gen1Text::encode("Diploma"));
    texts.add({RING_CODE, END_OF_TEXT});
    texts.add(kit.string("To"));
    texts.add(kit.rows("who has met\neverybody there\nis, high and\nlow."));
    texts.add(kit.string("PROF."));
    kit.place("@diploma_strings", std::move(texts));
}

} // namespace

void Gen1Topics::write_cards(Gen1Kit& kit) {
    write_diploma(kit);
    constexpr int RING = 22, FACES = 8, SIDE = 2 * TILE;
    const TileSheets sheets = read_tile_sheets(kit, "first/tiles.txt"),
                     letters = read_tile_sheets(kit, "tiles.txt");
    kit.place("@trainer_card_box", VellTiles::encode_tiles(tile_strip(kit, sheets, "card")));

    const SketchBook people(kit, "people.sketch.txt"), signs(kit, "signs.sketch.txt");
    // Eight names of two tiles each fill tiles 0 to 15, and the ring goes into tile 22, the last
    // one.
    PixelBuffer names((RING + 1) * TILE, TILE);
    PixelBuffer numbers(LEADER_COUNT * TILE, TILE);
    Bytes faces;
    for (int number = 0; const auto& [leader, badge, name] : LEADERS) {
        draw_letters(names, number * SIDE, 1, name, 3);
        // The digit 1 is tile 119 of the font, so the first row takes tile 119 and the eighth
        // takes tile 126.
        constexpr int ONE = 0xF7 - 0x80;
        numbers.blit(tile_strip(kit, letters, "font"), {(ONE + number) * TILE, 0, TILE, TILE},
                     number * TILE, 0);
        const Sketch *person = find(kit, people, leader), *sign = find(kit, signs, badge);
        // Leaving here means that names, numbers and faces are not placed at all; the diploma and
        // the box already are.
        if (!person || !sign) {
            return;
        }
        // Each row adds a face and then a sign, four tiles apiece, so row 2 begins at tile 16 and
        // its sign at tile 20.
        for (const PixelBuffer& picture : {face(*person), sign->front(SIDE)}) {
            const Bytes tiles = VellTiles::encode_tiles(picture);
            faces.insert(faces.end(), tiles.begin(), tiles.end());
        }
        ++number;
    }
    names.blit(tile_strip(kit, sheets, "ring"), RING * TILE, 0);
    static_assert(FACES == LEADER_COUNT);
    kit.place("@trainer_card_names", VellTiles::encode_tiles(names));
    kit.place("@badge_numbers", VellTiles::encode_tiles(numbers));
    kit.place("@badge_faces", std::move(faces));
}

} // namespace tavrel
