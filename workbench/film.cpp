#include "workbench/film.h"

#include <algorithm>

#include "game/core/screen_frame.h"

namespace tavrel::workbench {

Picture sheet_of(const std::vector<Picture>& pictures, int columns) {
    constexpr int GAP = 4;
    ScreenFrame sheet{0, 0, pixel_of(Color{0.8F, 0.8F, 0.8F}), {}};
    int x = 0, y = 0;
    for (const Picture& picture : pictures) {
        Layer layer;
        layer.picture = share(picture);
        layer.x = x;
        layer.y = y;
        sheet.layers.push_back(layer);
        x += picture.width + GAP;
        sheet.width = std::max(sheet.width, x - GAP);
        sheet.height = std::max(sheet.height, y + picture.height);
        if (sheet.layers.size() % static_cast<std::size_t>(std::max(columns, 1)) == 0) {
            x = 0;
            y = sheet.height + GAP;
        }
    }
    return flatten(sheet);
}

} // namespace tavrel::workbench
