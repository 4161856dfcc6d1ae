/*
 * Writes the picture puzzle here and leaves the slot machine and the card table to their own
 * writers, which share one set of pictures and texts. The train ride comes last and needs neither,
 * so the texts are closed before it.
 */
#include "cartridge_kit/gen2/screens/minigame_parts.h"
#include "cartridge_kit/gen2/world/world_maps.h"
#include "game/core/handheld.h"
#include "game/import/codecs/gen2_lz.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel {

namespace {

/// Pictures that somebody has cut to pieces in the ruins. A frame tells the outer pieces apart.
void write_puzzle(Gen2Kit& kit, const ScreenArt& art) {
    // The difference leaves a rim of two pixels on every side, where the mosaic stays visible.
    constexpr Size SIZE{48, 48}, INSIDE{44, 44};
    KitBlock block(VellTiles::encode_tiles(art.tiles("puzzle_cursor")));
    PixelBuffer box(19 * TILE, TILE);
    box.blit(art.tiles("puzzle_box"), 0, 0);
    // Ten characters of a tile each follow the sheet, which leaves nine of the nineteen tiles for
    // it.
    art.write(box, art.tiles("puzzle_box").width, 0, "START:STOP");
    // The cursor before this is stored plain; the box and the four pictures are each packed on
    // their own.
    block.add(lz_encode(VellTiles::encode_tiles(box)));
    for (const char* name : {"VANECROW", "KEGSNAIL", "DRYSTONE", "ALMANACK"}) {
        PixelBuffer picture = art.scene("mosaic", SIZE);
        overlay(picture, art.picture(name, INSIDE), 2, 2);
        block.add(lz_encode(VellTiles::encode_tiles(picture)));
    }
    kit.place("@glyvane_puzzle.section", std::move(block));
    kit.place("@glyvane_puzzle.tile_borders", VellTiles::encode_tiles(art.tiles("puzzle_edges")));
}

} // namespace

void write_minigames(Gen2Kit& kit) {
    const ScreenArt art(kit);
    SpokenTexts texts(kit, "screens.txt");
    write_puzzle(kit, art);
    write_slot_machine(kit, art, texts);
    write_card_table(kit, art, texts);
    texts.close();

    TrainRide ride = train_ride(kit);
    kit.place("@magnet_train.bg", std::move(ride.outside));
    kit.place("@magnet_train.fg", std::move(ride.train));
}

} // namespace tavrel
