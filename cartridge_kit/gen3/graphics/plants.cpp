/*
 * Gives two pictures for each of five stages: the drawing set on the bottom edge, then a copy
 * whose top eight rows are redrawn.
 */
#include "cartridge_kit/gen3/graphics/plants.h"

namespace tavrel {

std::vector<PixelBuffer> plant_pictures(const WidePictures& things) {
    std::vector<PixelBuffer> pictures;
    for (int stage = 1; stage <= 5; ++stage) {
        const PixelBuffer& drawn = things.at("plant." + std::to_string(stage));
        constexpr int HEIGHT = 32, SWAYING = 8;
        PixelBuffer still(drawn.width, HEIGHT);
        still.blit(drawn, 0, HEIGHT - drawn.height);
        PixelBuffer swayed = still;
        swayed.fill({0, HEIGHT - drawn.height, drawn.width, SWAYING}, 0);
        // From stage 3 on the top moves one pixel right; stages 1 and 2 stay still but keep their
        // second picture.
        swayed.blit(drawn, {0, 0, drawn.width, SWAYING}, stage > 2 ? 1 : 0, HEIGHT - drawn.height);
        pictures.insert(pictures.end(), {still, swayed});
    }
    return pictures;
}

} // namespace tavrel
