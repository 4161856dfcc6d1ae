/*
 * Makes coloured portraits from stored pictures and cuts a page of an entry's text down to the
 * lines that fit.
 */
#include "game/render/page/creatures/index_view.h"

#include <algorithm>

#include "game/data/game_data.h"
#include "game/render/picture/front_picture.h"
#include "game/render/picture/pic_image.h"

namespace tavrel {

SharedPicture boxed_portrait(const GameData& data, const PictureRef& picture,
                             const Palette& palette, bool mirrored) {
    if (!picture) {
        return nullptr;
    }
    PixelBuffer shades = data.pictures().picture_pixels(picture);
    if (mirrored) {
        // Turned before it is boxed, so that frontpic_box() places the picture as it will be seen.
        shades = Gen2PicImage::x_flipped_indices(shades);
    }
    return share(Gen2PicImage::from_indices(Gen2PicImage::frontpic_box(data, shades), palette));
}

std::vector<std::string> index_text(const Gen2Font& font, const DexEntry& entry, int page,
                                    std::size_t most) {
    if (page < 0 || page >= std::ssize(entry.pages)) {
        return {};
    }
    auto lines = font.lines(entry.pages[static_cast<std::size_t>(page)]);
    // The minimum keeps resize() from adding empty lines: with room for three, five lines become
    // three but two stay two.
    lines.resize(std::min(lines.size(), most));
    return lines;
}

} // namespace tavrel
