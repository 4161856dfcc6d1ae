#include "game/render/page/films/copyright_page.h"

#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/screens/screen_palette_data.h"
#include "game/data/screens/text_data.h"
#include "game/gen2/layout/screens/cutscenes.h"
#include "game/render/menu/menu_page.h"
#include "game/render/page/cells/cell_map.h"
#include "game/render/picture/pic_image.h"

namespace tavrel {

std::optional<Picture> copyright_picture(const GameData& data) {
    constexpr int LINE_STEP = 2;
    const TileStrip tiles(data.pictures().tile_indices("copyright"));
    const Bytes notice = data.texts().copyright_string();
    if (tiles.tiles == 0 || notice.empty()) {
        return std::nullopt;
    }
    const int first = small_int_of(data.pictures().tile_sheet("copyright"), "first_code",
                                   Gen2Layout::COPYRIGHT_FIRST_CODE);
    PixelBuffer page(160, 144);
    Point cell = Gen2Layout::COPYRIGHT_AT;
    for (const int code : notice) {
        if (code == Gen2Layout::COPYRIGHT_STRING_NEXT) {
            // Back to the first column, two rows down.
            cell = {Gen2Layout::COPYRIGHT_AT.x, cell.y + LINE_STEP};
            continue;
        }
        // The notice holds character codes, while the strip counts from 0, so the first code is
        // taken off.
        tiles.draw(code - first, page, pixels_of_cell(cell));
        ++cell.x;
    }
    const Palette palette = data.palettes().copyright_palette();
    // With fewer than four colours, an index could have none.
    return Gen2PicImage::from_indices(page, palette.size() < 4 ? Gen2MenuPage::ink() : palette);
}

} // namespace tavrel
