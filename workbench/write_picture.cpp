/*
 * Enlarges a picture, encodes it as PNG and writes it out, answering with the path and final size
 * or with the refusal.
 */
#include "game/core/files/files.h"
#include "game/core/screen_frame.h"
#include "platform/qt_images.h"
#include "workbench/command.h"

namespace tavrel::workbench {

Record write_picture(const Picture& picture, const std::string& path, int scale) {
    Layer layer;
    layer.picture = share(picture);
    layer.scale = scale;
    // The canvas must match the enlarged layer: 160 by 144 at scale 3 needs 480 by 432.
    const int width = picture.width * scale, height = picture.height * scale;
    const Bytes file = QtImages().encode_png(flatten({width, height, {}, {layer}}));
    // Checked before writing, so an existing file is not replaced by an empty one.
    if (file.empty()) {
        return Result::refusal("There is nothing to see.").to_record();
    }
    if (const Result written = write_file(path_of(path), file); !written) {
        return written.to_record();
    }
    return {{"ok", true}, {"picture", path}, {"width", width}, {"height", height}};
}

} // namespace tavrel::workbench
