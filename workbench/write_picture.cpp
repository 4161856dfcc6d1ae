#include "game/core/files.h"
#include "platform/qt_images.h"
#include "workbench/command.h"

namespace tavrel::workbench {

Record write_picture(const Picture& picture, const std::string& path) {
    const Bytes file = QtImages().encode_png(picture);
    if (file.empty()) {
        return Result::refusal("There is nothing to see.").to_record();
    }
    if (const Result written = write_file(path_of(path), file); !written) {
        return written.to_record();
    }
    return {{"ok", true}, {"picture", path}, {"width", picture.width}, {"height", picture.height}};
}

} // namespace tavrel::workbench
