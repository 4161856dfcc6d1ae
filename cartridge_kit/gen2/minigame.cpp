#include "cartridge_kit/gen2/minigame_parts.h"
#include "game/import/codecs/gen2_lz.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel {

namespace {

constexpr int TILE = 8;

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

/// The screen is put together from the tiles of the station.
void write_train(Gen2Kit& kit) {
    // Hedges, meadow, track, meadow and the same hedges again
    constexpr int HEDGE[] = {0x60 - 0x40, 0x21, 0x30, 0x31};
    KitBlock scenery;
    for (int row = 0; row < 18; ++row) {
        const bool hedge = row < 2 || row >= 16;
        const bool track = row == 10;
        for (int column = 0; column < 2; ++column) {
            scenery.add(hedge ? HEDGE[row % 2 * 2 + column] : track ? 0x11 : 0x01);
        }
    }
    kit.place("@magnet_train.bg", std::move(scenery));
    KitBlock train;
    for (int row = 0; row < 4; ++row) {
        for (int column = 0; column < 20; ++column) {
            const bool window = row == 2 && column >= 7 && column < 13;
            train.add(window ? 0x02 : 0x10);
        }
    }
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
