#include "game/launcher/shelf/cartridge_face.h"

#include <QQuickWindow>
#include <QSGImageNode>
#include <QSGTexture>
#include <algorithm>
#include <cmath>
#include <memory>

namespace tavrel {

namespace {

constexpr double OUTER_SHARE = 0.25; ///< of the opacity, at the outer edge of a neighbour
constexpr double PARTS_SHARE = 0.45; ///< of the outline's opacity, for grip and label

enum Way { LEFT, RIGHT };

/// The picture as it looks one place away from the middle.
QImage faded(const QImage& framed, Way way) {
    QImage image = framed.convertToFormat(QImage::Format_ARGB32_Premultiplied);
    const double box = image.width() / (1 + 2 * CartridgePictures::MARGIN);
    const double margin = (image.width() - box) / 2;
    std::vector<unsigned> shares;
    for (int x = 0; x < image.width(); ++x) {
        const double across = std::clamp((x + 0.5 - margin) / box, 0.0, 1.0);
        shares.push_back(static_cast<unsigned>(
            std::lround(256 * CartridgeFace::share_at(across, way == LEFT ? -1 : 1))));
    }
    constexpr QRgb EVERY_OTHER = 0x00ff00ff; // two channels at a time
    for (int y = 0; y < image.height(); ++y) {
        auto* pixel = reinterpret_cast<QRgb*>(image.scanLine(y));
        for (const unsigned share : shares) {
            *pixel = (((*pixel & EVERY_OTHER) * share >> 8) & EVERY_OTHER) |
                     (((*pixel >> 8 & EVERY_OTHER) * share) & ~EVERY_OTHER);
            ++pixel;
        }
    }
    return image;
}

/// Between its places a cartridge shows the faded picture below the whole one, which is as much
/// there as it is near: that makes the very shade that lies between the two.
///
/// A transform of its own: drawn in software, pictures would otherwise forget where their item
/// lies.
class FaceNode : public QSGTransformNode {
public:
    FaceNode(QQuickWindow& window, QImage image) : window_(window), image_(std::move(image)) {
        for (Sheet* sheet : {&below_, &above_}) {
            sheet->opacity = new QSGOpacityNode;
            sheet->picture = window.createImageNode();
            sheet->picture->setFiltering(QSGTexture::Linear);
            sheet->opacity->appendChildNode(sheet->picture);
            appendChildNode(sheet->opacity);
        }
        whole_.reset(window.createTextureFromImage(image_));
        above_.picture->setTexture(whole_.get());
        below_.picture->setTexture(whole_.get());
    }

    void place(const QRectF& box, double slot) {
        const double margin = box.width() * CartridgePictures::MARGIN;
        const QRectF area = box.adjusted(-margin, -margin, margin, margin);
        const double away = std::min(std::abs(slot), 1.0);
        above_.show(area, 1 - away);
        if (away > 0) {
            const Way way = slot < 0 ? LEFT : RIGHT;
            if (!faded_[way]) {
                faded_[way].reset(window_.createTextureFromImage(faded(image_, way)));
            }
            below_.picture->setTexture(faded_[way].get());
        }
        below_.show(area, away > 0 ? 1 : 0);
    }

private:
    struct Sheet {
        QSGOpacityNode* opacity = nullptr;
        QSGImageNode* picture = nullptr;

        void show(const QRectF& area, double share) const {
            opacity->setOpacity(share);
            picture->setRect(area);
            picture->setSourceRect(QRectF(QPointF(), picture->texture()->textureSize()));
        }
    };

    QQuickWindow& window_;
    const QImage image_;
    Sheet below_, above_;
    std::unique_ptr<QSGTexture> whole_, faded_[2];
};

} // namespace

double CartridgeFace::share_at(double across, double slot) {
    const double inward = slot < 0 ? across : 1 - across;
    const double left = OUTER_SHARE + (1 - OUTER_SHARE) * inward;
    return 1 - std::min(std::abs(slot), 1.0) * (1 - left);
}

CartridgeFace::CartridgeFace(QQuickItem* parent) : QQuickItem(parent) {
    setFlag(ItemHasContents);
    connect(this, &CartridgeFace::changed, this, [this] {
        redraw_ = true;
        update();
    });
    connect(this, &CartridgeFace::faded, this, &QQuickItem::update);
}

void CartridgeFace::set_pictures(QObject* pictures) {
    pictures_ = qobject_cast<CartridgePictures*>(pictures);
    Q_EMIT changed();
}

void CartridgeFace::geometryChange(const QRectF& now, const QRectF& before) {
    QQuickItem::geometryChange(now, before);
    update();
}

QImage CartridgeFace::image() const {
    if (!pictures_ || pixels_ <= 0) {
        return {};
    }
    const std::string id = game_id_.toStdString();
    if (!empty_) {
        return pictures_->picture(id, pixels_);
    }
    QColor parts = outline_;
    parts.setAlphaF(static_cast<float>(outline_.alphaF() * PARTS_SHARE));
    return pictures_->bay(id, pixels_, {fill_, outline_, parts}, point_);
}

void CartridgeFace::itemChange(ItemChange change, const ItemChangeData& data) {
    QQuickItem::itemChange(change, data);
    if (change == ItemVisibleHasChanged && data.boolValue) {
        update();
    }
}

QSGNode* CartridgeFace::updatePaintNode(QSGNode* old, UpdatePaintNodeData*) {
    if (!isVisible()) { // Qt asks all the same
        return old;
    }
    auto* node = static_cast<FaceNode*>(old);
    if (!node || redraw_) {
        redraw_ = false;
        delete std::exchange(node, nullptr);
        if (const QImage image = this->image(); !image.isNull()) {
            node = new FaceNode(*window(), image);
        }
    }
    if (node) {
        node->place(boundingRect(), slot_);
    }
    return node;
}

} // namespace tavrel
