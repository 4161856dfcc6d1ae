#pragma once

#include "game/core/screen_frame.h"
#include "game/render/menu/menu_page.h"
#include "game/render/page/cells/cell_map.h"
#include "game/render/picture/pic_image.h"

namespace tavrel {

/// A framed part of a page, in shades, that lies over whatever its owner shows.
struct PagePanel {
    Point cell; ///< of its corner on the screen
    PixelBuffer shades;

    /// Black on white unless told otherwise.
    Layer layer(const Palette& palette = Gen2MenuPage::ink()) const {
        const Point at = pixels_of_cell(cell);
        return {share(Gen2PicImage::from_indices(shades, palette)), static_cast<double>(at.x),
                static_cast<double>(at.y)};
    }
};

} // namespace tavrel
