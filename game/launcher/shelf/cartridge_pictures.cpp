#include "game/launcher/shelf/cartridge_pictures.h"

#include <QPainter>

#include "game/launcher/shelf/shelf_motion.h"

namespace tavrel {

void CartridgePictures::use_width(int width) {
    if (width != width_) {
        width_ = width;
        pictures_.clear();
        bays_.clear();
    }
}

QImage CartridgePictures::draw(const std::string& game_id) const {
    const QImage own = art_.texture_for(game_id);
    if (own.isNull()) {
        return cartridge_picture(game_id, width_);
    }
    QImage box(width_, static_cast<int>(std::lround(width_ / ShelfMotion::ASPECT)),
               QImage::Format_ARGB32_Premultiplied);
    box.fill(Qt::transparent);
    const QSize size = own.size().scaled(box.size(), Qt::KeepAspectRatio).expandedTo({1, 1});
    const QImage fitted = size.width() < own.width()
                              ? shrunk(own, size)
                              : own.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    QPainter(&box).drawImage((box.width() - size.width()) / 2, (box.height() - size.height()) / 2,
                             fitted);
    return box;
}

QImage CartridgePictures::picture(const std::string& game_id, int width) {
    use_width(width);
    QImage& picture = pictures_[game_id];
    if (picture.isNull() && width > 0) {
        picture = draw(game_id);
    }
    return picture;
}

QImage CartridgePictures::bay(const std::string& game_id, int width, const BayColors& colors,
                              double point) {
    use_width(width);
    const QString key = QString::fromStdString(game_id) + colors.fill.name(QColor::HexArgb) +
                        colors.outline.name(QColor::HexArgb);
    QImage& bay = bays_[key.toStdString()];
    if (bay.isNull()) {
        bay = cartridge_bay(game_id, width, colors, point);
    }
    return bay;
}

bool CartridgePictures::prepare(const std::vector<std::string>& game_ids) {
    for (const std::string& id : game_ids) {
        if (width_ > 0 && pictures_[id].isNull()) {
            pictures_[id] = draw(id);
            return true;
        }
    }
    return false;
}

} // namespace tavrel
