#include "game/launcher/shelf/cartridge_face.h"

#include <QQuickWindow>
#include <QSGImageNode>
#include <QSGTexture>
#include <algorithm>
#include <cmath>
#include <map>
#include <memory>

namespace tavrel {

namespace {

constexpr double PARTS_SHARE = 0.45; ///< of the outline's opacity, for grip and label

/// Between its places a cartridge shows the faded picture below the whole one, which is as much
/// there as it is near: that makes the very shade that lies between the two.
///
/// A transform of its own: drawn in software, pictures would otherwise forget where their item
/// lies.
class FaceNode : public QSGTransformNode {
public:
    explicit FaceNode(QQuickWindow& window) : window_(window) {
        for (Sheet* sheet : {&below_, &above_}) {
            sheet->opacity = new QSGOpacityNode;
            sheet->picture = window.createImageNode();
            sheet->picture->setFiltering(QSGTexture::Linear);
            sheet->opacity->appendChildNode(sheet->picture);
            appendChildNode(sheet->opacity);
        }
    }

    /// Asks `face` for each of its pictures when it is first seen.
    void place(const CartridgeFace& face, double slot) {
        const QRectF area = face.area();
        const double away = std::min(std::abs(slot), 1.0);
        const Fade side = slot < 0 ? Fade::LEFT : Fade::RIGHT;
        above_.show(area, 1 - away, texture(face, away < 1 ? Fade::NONE : side));
        below_.show(area, away > 0 ? 1 : 0, texture(face, away > 0 ? side : Fade::NONE));
    }

private:
    struct Sheet {
        QSGOpacityNode* opacity = nullptr;
        QSGImageNode* picture = nullptr;

        void show(const QRectF& area, double share, QSGTexture& texture) const {
            opacity->setOpacity(share);
            picture->setTexture(&texture);
            picture->setRect(area);
            picture->setSourceRect(QRectF(QPointF(), texture.textureSize()));
        }
    };

    QSGTexture& texture(const CartridgeFace& face, Fade fade) {
        std::unique_ptr<QSGTexture>& texture = textures_[{fade, face.image_width()}];
        if (!texture) {
            texture.reset(window_.createTextureFromImage(face.image(fade)));
        }
        return *texture;
    }

    QQuickWindow& window_;
    Sheet below_, above_;
    std::map<std::pair<Fade, int>, std::unique_ptr<QSGTexture>> textures_; // by the image's width
};

} // namespace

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

int CartridgeFace::image_width() const {
    const bool rests_beside = slot_ != 0 && slot_ == std::round(slot_);
    return rests_beside ? std::max(1, static_cast<int>(std::lround(width() * point_))) : pixels_;
}

QRectF CartridgeFace::area() const {
    const int shown = image_width();
    const double pixel = width() / shown;
    return {-pixel * CartridgePictures::box_of(shown).topLeft().toPointF(),
            pixel * CartridgePictures::image_size(shown).toSizeF()};
}

QImage CartridgeFace::image(Fade fade) const {
    const std::string id = game_id_.toStdString();
    const CartridgePictures::Look look{pixels_, image_width(), fade};
    if (!empty_) {
        return pictures_->picture(id, look);
    }
    QColor parts = outline_;
    parts.setAlphaF(static_cast<float>(outline_.alphaF() * PARTS_SHARE));
    return pictures_->bay(id, look, {fill_, outline_, parts}, point_);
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
        if (pictures_ && pixels_ > 0) {
            node = new FaceNode(*window());
        }
    }
    if (node) {
        node->place(*this, slot_);
    }
    return node;
}

} // namespace tavrel
