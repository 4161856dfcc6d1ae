#include "game/launcher/shelf/cartridge_pictures.h"

#include <QPainter>

#include "game/launcher/shelf/shelf_motion.h"

namespace tavrel {

namespace {

/// What a thing shadows when light comes from above and all around: its shape, blurred, a little
/// lower. Blurring is cheap on a small picture, and nobody sees how small it was.
QImage shadow_of(const QImage& framed) {
    constexpr int WIDTH = 56, REACH = 2;
    constexpr double DARKNESS = 0.34;
    QImage small = framed.scaledToWidth(WIDTH, Qt::SmoothTransformation)
                       .convertToFormat(QImage::Format_Alpha8);
    for (int pass = 0; pass < 2; ++pass) {
        QImage blurred(small.size(), QImage::Format_Alpha8);
        for (int y = 0; y < small.height(); ++y) {
            for (int x = 0; x < small.width(); ++x) {
                int sum = 0, count = 0;
                for (int v = std::max(0, y - REACH); v <= std::min(small.height() - 1, y + REACH);
                     ++v) {
                    for (int h = std::max(0, x - REACH);
                         h <= std::min(small.width() - 1, x + REACH); ++h) {
                        sum += small.constScanLine(v)[h];
                        ++count;
                    }
                }
                blurred.scanLine(y)[x] = static_cast<uchar>(sum / count);
            }
        }
        small = blurred;
    }
    for (int y = 0; y < small.height(); ++y) {
        for (int x = 0; x < small.width(); ++x) {
            small.scanLine(y)[x] = static_cast<uchar>(small.scanLine(y)[x] * DARKNESS);
        }
    }
    return small;
}

} // namespace

QImage CartridgePictures::framed(const QImage& box, bool shadow) {
    const int margin = static_cast<int>(std::lround(box.width() * MARGIN));
    QImage image(box.size() + QSize(2 * margin, 2 * margin), QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    painter.drawImage(margin, margin, box);
    if (shadow) {
        painter.setCompositionMode(QPainter::CompositionMode_DestinationOver);
        painter.drawImage(QRectF(image.rect()).translated(0, margin * 0.25),
                          shadow_of(image.copy()));
    }
    return image;
}

void CartridgePictures::use_width(int width) {
    if (width != width_) {
        width_ = width;
        pictures_.clear();
        bays_.clear();
    }
}

QImage CartridgePictures::face(const std::string& game_id) const {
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
        bay = framed(cartridge_bay(game_id, width, colors, point), false);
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
