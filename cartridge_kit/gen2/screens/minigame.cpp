#include "cartridge_kit/gen2/screens/minigame_parts.h"
#include "game/core/handheld.h"
#include "game/import/codecs/gen2_lz.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel {

namespace {

/// Pictures that somebody has cut to pieces in the ruins. A frame tells the outer pieces apart.
void write_puzzle(Gen2Kit& kit, const ScreenArt& art) {
    constexpr Size SIZE{48, 48}, INSIDE{44, 44};
    KitBlock block(VellTiles::encode_tiles(art.tiles("puzzle_cursor")));
    PixelBuffer box(19 * TILE, TILE);
    box.blit(art.tiles("puzzle_box"), 0, 0);
    art.write(box, art.tiles("puzzle_box").width, 0, "START:STOP");
    block.add(lz_encode(VellTiles::encode_tiles(box)));
    for (const char* name : {"VANECROW", "KEGSNAIL", "DRYSTONE", "ALMANACK"}) {
        PixelBuffer picture = art.scene("mosaic", SIZE);
        overlay(picture, art.picture(name, INSIDE), 2, 2);
        block.add(lz_encode(VellTiles::encode_tiles(picture)));
    }
    kit.place("@glyvane_puzzle.section", std::move(block));
    kit.place("@glyvane_puzzle.tile_borders", VellTiles::encode_tiles(art.tiles("puzzle_edges")));
}

/// A ride is drawn with the tiles of the place where it begins. Our country has no railway yet, so
/// these are the first tiles of whatever place that will be.
void write_train(Gen2Kit& kit) {
    constexpr int HEDGE = 4, MEADOW = 1, TRACK = 2, WAGON = 3, WINDOW = 0;
    KitBlock scenery;
    for (int row = 0; row < 18; ++row) {
        const bool is_hedge = row < 2 || row >= 16; // the last two rows are the first once more
        for (int column = 0; column < 2; ++column) {
            scenery.add(is_hedge ? HEDGE + row % 2 * 2 + column : row == 10 ? TRACK : MEADOW);
        }
    }
    KitBlock train;
    for (int cell = 0; cell < 20 * 4; ++cell) {
        const int row = cell / 20, column = cell % 20;
        train.add(row == 2 && column >= 7 && column < 13 ? WINDOW : WAGON);
    }
    kit.place("@magnet_train.bg", std::move(scenery));
    kit.place("@magnet_train.fg", std::move(train));
}

} // namespace

void write_minigames(Gen2Kit& kit) {
    const ScreenArt art(kit);
    SpokenTexts texts(kit, "screens.txt");
    write_puzzle(kit, art);
    write_slot_machine(kit, art, texts);
    write_card_table(kit, art, texts);
    write_train(kit);
    texts.close();
}

} // namespace tavrel
