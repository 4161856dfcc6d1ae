#include <QImage>

#include "game/core/result.h"
#include "workbench/command.h"

namespace tavrel::workbench {

Record write_picture(const Picture& picture, const std::string& path) {
    const QImage image(reinterpret_cast<const uchar*>(picture.pixels.data()), picture.width,
                       picture.height, picture.width * 4, QImage::Format_RGBA8888);
    if (image.isNull() || !image.save(QString::fromStdString(path), "PNG")) {
        return Result::refusal("The picture could not be written to \"" + path + "\".").to_record();
    }
    return {{"ok", true}, {"picture", path}, {"width", picture.width}, {"height", picture.height}};
}

} // namespace tavrel::workbench
