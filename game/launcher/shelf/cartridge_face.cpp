#include "game/launcher/shelf/cartridge_face.h"

#include <QQuickWindow>
#include <QSGImageNode>
#include <QSGTexture>
#include <algorithm>
#include <cmath>
#include <memory>

namespace tavrel {

namespace {

/// Upright strips, each with an opacity of its own: that works with every way of drawing. So many
/// that no eye tells one from the next.
constexpr int STRIPS = 48;

constexpr double OUTER_SHARE = 0.25; ///< of the opacity, at the outer edge of a neighbour
constexpr double PARTS_SHARE = 0.45; ///< of the outline's opacity, for grip and label

/// A transform of its own: drawn in software, strips would otherwise forget where their item lies.
class StripsNode : public QSGTransformNode {
public:
    explicit StripsNode(QQuickWindow& window) {
        for (Strip& strip : strips) {
            strip.opacity = new QSGOpacityNode;
            strip.image = window.createImageNode();
            strip.image->setFiltering(QSGTexture::Linear);
            strip.opacity->appendChildNode(strip.image);
            appendChildNode(strip.opacity);
        }
    }

    void set_texture(QSGTexture* next) {
        for (const Strip& strip : strips) {
            strip.image->setTexture(next);
        }
        texture.reset(next);
    }

    void place(const QRectF& box, double slot) {
        // The picture reaches beyond the cartridge, which is what fades from edge to edge.
        const double margin = box.width() * CartridgePictures::MARGIN;
        const QRectF area = box.adjusted(-margin, -margin, margin, margin);
        const QSizeF source = texture->textureSize();
        const bool whole = std::abs(slot) < 0.001;
        double left = 0;
        for (int i = 0; i < STRIPS; ++i) {
            // Whole pixels, where that is possible: neighbours must not share one.
            const double right = whole || i + 1 == STRIPS
                                     ? area.width()
                                     : std::round(area.width() * (i + 1) / STRIPS);
            const double scale = source.width() / area.width();
            const double across = ((left + right) / 2 - margin) / box.width();
            strips[i].opacity->setOpacity(
                right > left ? CartridgeFace::share_at(std::clamp(across, 0.0, 1.0), slot) : 0);
            strips[i].image->setSourceRect(
                {left * scale, 0, (right - left) * scale, source.height()});
            strips[i].image->setRect({area.x() + left, area.y(), right - left, area.height()});
            left = right;
        }
    }

    std::unique_ptr<QSGTexture> texture;

private:
    struct Strip {
        QSGOpacityNode* opacity;
        QSGImageNode* image;
    };
    Strip strips[STRIPS];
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

QSGNode* CartridgeFace::updatePaintNode(QSGNode* old, UpdatePaintNodeData*) {
    auto* node = static_cast<StripsNode*>(old);
    if (!node || redraw_) {
        redraw_ = false;
        QColor parts = outline_;
        parts.setAlphaF(static_cast<float>(outline_.alphaF() * PARTS_SHARE));
        const std::string id = game_id_.toStdString();
        const QImage image = !pictures_ || pixels_ <= 0 ? QImage()
                             : empty_
                                 ? pictures_->bay(id, pixels_, {fill_, outline_, parts}, point_)
                                 : pictures_->picture(id, pixels_);
        if (image.isNull()) {
            delete node;
            return nullptr;
        }
        if (!node) {
            node = new StripsNode(*window());
        }
        node->set_texture(window()->createTextureFromImage(image));
    }
    node->place(boundingRect(), slot_);
    return node;
}

} // namespace tavrel
