/*
 * Builds the standing look of a third-generation object from its palette, its animations and its
 * images. The facing picks an animation, the first command of that animation picks the image, and
 * the palette found by the object's tag colours it.
 */
#include "workbench/object_picture.h"

#include <algorithm>

#include "game/core/handheld.h"
#include "game/data/world/gen3_field_data.h"
#include "game/gen3/codecs/vka_tiles.h"
#include "game/import/codecs/vell_palette.h"
#include "game/render/picture/pic_image.h"

namespace tavrel::workbench {

Picture object_picture(const Gen3FieldData& field, int number, Gen3Direction facing) {
    const Gen3ObjectGraphics& object = field.object_graphics(number);
    const Gen3ObjectPalettes& palettes = field.object_palettes();
    const auto colors = palettes.colors.find(object.palette_tag);
    if (!object.exists || colors == palettes.colors.end()) {
        return {};
    }
    Palette palette;
    for (std::size_t at = 0; at < colors->second.size(); at += VellPalette::COLOR_BYTES) {
        palette.push_back(VellPalette::decode_color(colors->second, static_cast<std::int64_t>(at)));
    }
    // The first four animations stand and look down, up, left and right.
    const Gen3SpriteProgram& program = *object.program;
    // Facings count from SOUTH, so south takes animation 0, and one that lies before it is raised
    // to 0 as well. An object with fewer animations, such as a thing with just one, also falls
    // back to the first.
    const auto way = static_cast<std::size_t>(std::max<int>(facing - SOUTH, 0));
    const Gen3FrameCommand first = program.anims[way < program.anims.size() ? way : 0].front();
    const auto image = static_cast<std::size_t>(first.code());
    PixelBuffer pixels =
        VkaTiles::decode(image < program.images.size() ? program.images[image] : ByteView(),
                         object.size.width / TILE, object.size.height / TILE);
    // Mirrors each row in place if the command asks for it, so one image can serve for two ways;
    // otherwise the loop does not run at all.
    for (int y = 0; first.h_flip() && y < pixels.height; ++y) {
        const auto row = pixels.pixels.begin() + y * pixels.width;
        std::reverse(row, row + pixels.width);
    }
    return Gen2PicImage::from_indices(pixels, palette, true);
}

} // namespace tavrel::workbench
