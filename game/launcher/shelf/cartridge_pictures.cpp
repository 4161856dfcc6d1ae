#include "game/launcher/shelf/cartridge_pictures.h"

#include <QPainter>

#include "game/launcher/shelf/cartridge_shell.h"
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

/// A cartridge's box in an empty picture that reaches beyond it.
struct Frame {
    explicit Frame(int width) {
        const int height = static_cast<int>(std::lround(width / ShelfMotion::ASPECT));
        const int margin = static_cast<int>(std::lround(width * CartridgePictures::MARGIN));
        box = QRect(margin, margin, width, height);
        image =
            QImage(width + 2 * margin, height + 2 * margin, QImage::Format_ARGB32_Premultiplied);
        image.fill(Qt::transparent);
    }

    QRect box;
    QImage image;
};

} // namespace

std::string CartridgePictures::drawn_as(const std::string& game_id) const {
    return std::to_string(width_) + "/" + KeptFaces::stamp_of(art_.path_for(game_id));
}

QImage CartridgePictures::draw(const std::string& game_id) {
    if (const QImage kept = kept_.read(game_id, drawn_as(game_id)); !kept.isNull()) {
        return kept;
    }
    unkept_.insert(game_id);
    Frame frame(width_);
    QPainter painter(&frame.image);
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    painter.drawImage(frame.box.topLeft(), face(game_id));
    painter.setCompositionMode(QPainter::CompositionMode_DestinationOver);
    painter.drawImage(QRectF(frame.image.rect()).translated(0, frame.box.y() * 0.25),
                      shadow_of(frame.image.copy()));
    painter.end();
    return frame.image;
}

void CartridgePictures::use_width(int width) {
    if (width != width_) {
        width_ = width;
        pictures_.clear();
        bays_.clear();
        unkept_.clear();
        calm_ = 0;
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
    const QString key = colors.fill.name(QColor::HexArgb) + colors.outline.name(QColor::HexArgb);
    QImage& bay = bays_[{&CartridgeShell::of(game_id), key.toStdString()}];
    if (bay.isNull() && width > 0) {
        Frame frame(width);
        QPainter painter(&frame.image);
        paint_cartridge_bay(painter, game_id, frame.box, colors, point);
        painter.end();
        bay = frame.image;
    }
    return bay;
}

void CartridgePictures::prepare(const std::vector<std::string>& game_ids) {
    constexpr int SETTLED = 60; // a window that is being resized has passing sizes
    if (width_ <= 0) {
        return;
    }
    for (const std::string& id : game_ids) {
        if (pictures_[id].isNull()) {
            pictures_[id] = draw(id);
            return;
        }
    }
    if (++calm_ > SETTLED && !unkept_.empty()) {
        const std::string id = *unkept_.begin();
        if (kept_.write(id, drawn_as(id), picture(id, width_))) {
            unkept_.erase(id);
        }
    }
}

} // namespace tavrel
