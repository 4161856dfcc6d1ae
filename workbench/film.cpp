/*
 * Lays pictures out in rows on one grey sheet, and does the parts of Film that needn't be in its
 * header: reading its settings from a call and writing its pictures as such a sheet.
 */
#include "workbench/film.h"

#include <algorithm>

#include "game/core/screen_frame.h"
#include "workbench/command.h"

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
        // The last gap is taken off, so no paper is left at the right edge: two pictures 64 wide
        // move x to 136 and make the sheet 132 wide.
        sheet.width = std::max(sheet.width, x - GAP);
        sheet.height = std::max(sheet.height, y + picture.height);
        // A count of columns below 1 is taken as 1, which also keeps the remainder from dividing
        // by zero. The next row starts below the tallest picture so far.
        if (sheet.layers.size() % static_cast<std::size_t>(std::max(columns, 1)) == 0) {
            x = 0;
            y = sheet.height + GAP;
        }
    }
    return flatten(sheet);
}

Film::Film(const Call& call, int usual_every, int usual_most)
    : every_(call.number("--every", usual_every)),
      most_(call.number("--film", usual_most)),
      columns_(call.number("--columns", 8)),
      from_(call.number("--from", 0)),
      scale_(call.scale()) {}

Record Film::write(const std::string& path) const {
    return write_picture(sheet_of(pictures_, columns_), path, scale_);
}

} // namespace tavrel::workbench
