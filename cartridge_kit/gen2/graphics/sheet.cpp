#include "cartridge_kit/gen2/graphics/sheet_parts.h"
#include "game/core/handheld.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel {

namespace {

constexpr int ONE_BIT = 1, TWO_BITS = 2;

class SheetWriter {
public:
    explicit SheetWriter(Gen2Kit& kit) : kit_(kit), sheets_(read_tile_sheets(kit, "tiles.txt")) {}

    /// Letters, frames and what battles write with. The signs lie before the font; the telephone
    /// has its place behind it.
    void write_font() {
        constexpr std::size_t PHONE = 3364;
        KitBlock block(tiles("signs"));
        const std::size_t font = block.size();
        block.mark("@font");
        block.add(VellTiles::encode_tiles(font_tiles(), VellTiles::TileOrder::ROWS, ONE_BIT));
        block.mark("@frames");
        block.add(tiles("frames", ONE_BIT));
        block.mark("@battle_font");
        block.add(tiles("battle_font"));
        block.fill_to(font + PHONE);
        block.mark("@phone_icon");
        block.add(tiles("phone"));
        kit_.place("sheets.font", std::move(block));
    }

    /// Where there is a board with a place's name, it ends at the arrow.
    void write_arrow() {
        KitBlock block;
        if (kit_.third()) {
            block.mark("@map_entry_sign");
            block.add(tiles("place_sign"));
        }
        block.mark("@up_arrow.offset");
        block.add(tiles("up_arrow", kit_.third() ? TWO_BITS : ONE_BIT));
        kit_.place("sheets.arrow", std::move(block));
    }

    /// The summary pages lie before the boxes.
    void write_battle() {
        KitBlock boxes(tiles("summary"));
        boxes.mark("@enemy_hud");
        boxes.add(tiles("enemy_box", ONE_BIT));
        boxes.mark("@player_hud");
        boxes.add(tiles("player_box", ONE_BIT));
        kit_.place("sheets.boxes", std::move(boxes));

        kit_.place("@exp_bar", tiles("experience"));
        kit_.place("@ball_icons", tiles("balls"));
        kit_.place("@minimize_pic", tiles("shrunk"));
        kit_.place("@egg_hatch", tiles("shell"));
        kit_.place("@battle_transition.tiles", tiles("curtain"));
    }

    /// A letter for each form of those that live in the ruins, and a dash. They have feet.
    void write_letters() {
        constexpr int LETTERS = 26, DASH = 99, FEET[] = {1, 4};
        const PixelBuffer& font = tile_strip(kit_, sheets_, "font");
        PixelBuffer letters((LETTERS + 1) * TILE, TILE);
        letters.blit(font, {0, 0, LETTERS * TILE, TILE}, 0, 0);
        for (int letter = 0; letter < LETTERS; ++letter) {
            for (const int foot : FEET) {
                letters.set(letter * TILE + foot, TILE - 1, 3);
            }
        }
        letters.blit(font, {DASH * TILE, 0, TILE, TILE}, LETTERS * TILE, 0);
        kit_.place("@velldex.glyvane_font", VellTiles::encode_tiles(letters));
    }

    void write_card() { write_trainer_card(kit_, sheets_); }

private:
    /// The third edition's digits stand a pixel lower: where that matters, the game lifts them.
    PixelBuffer font_tiles() {
        constexpr Rect DIGITS = {118 * TILE, 0, 10 * TILE, TILE};
        const PixelBuffer& drawn = tile_strip(kit_, sheets_, "font");
        PixelBuffer font = drawn;
        if (kit_.third()) {
            font.fill(DIGITS, 0);
            font.blit(drawn, {DIGITS.x, 0, DIGITS.width, TILE - 1}, DIGITS.x, 1);
        }
        return font;
    }
    Bytes tiles(std::string_view name, int bits = TWO_BITS) {
        return VellTiles::encode_tiles(tile_strip(kit_, sheets_, name), VellTiles::TileOrder::ROWS,
                                       bits);
    }

    Gen2Kit& kit_;
    TileSheets sheets_;
};

} // namespace

const PixelBuffer& tile_strip(KitCartridge& kit, const TileSheets& sheets, std::string_view name) {
    static const PixelBuffer NONE;
    const auto found = sheets.find(name);
    if (found == sheets.end()) {
        kit.complain("Nobody has drawn the tiles " + std::string(name) + ".");
        return NONE;
    }
    return found->second;
}

void write_sheets(Gen2Kit& kit) {
    SheetWriter writer(kit);
    writer.write_font();
    writer.write_arrow();
    writer.write_battle();
    writer.write_letters();
    writer.write_card();
    write_footprints(kit);
    if (kit.third()) {
        // The tile behind the question for boy or girl: all of one shade.
        kit.place("@gender_screen.tile", VellTiles::encode_tiles(PixelBuffer(TILE, TILE, 1)));
    }
}

} // namespace tavrel
