#pragma once

#include <QColor>
#include <QImage>
#include <QPointer>
#include <QQuickItem>

#include "game/launcher/shelf/cartridge_pictures.h"

namespace tavrel {

/// Shows the picture of a cartridge or of its empty place. Off the middle of the shelf it fades
/// towards the outside.
class CartridgeFace : public QQuickItem {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QObject* pictures READ pictures WRITE set_pictures NOTIFY changed)
    Q_PROPERTY(QString gameId MEMBER game_id_ NOTIFY changed)
    Q_PROPERTY(int art MEMBER art_ NOTIFY changed) ///< another number: the picture has changed
    Q_PROPERTY(bool empty MEMBER empty_ NOTIFY changed)
    Q_PROPERTY(qreal slot MEMBER slot_ NOTIFY faded)     ///< places from the middle
    Q_PROPERTY(qreal point MEMBER point_ NOTIFY changed) ///< its length in pixels
    Q_PROPERTY(int pixels MEMBER pixels_ NOTIFY changed) ///< the width to draw for

    // Of an empty place.
    Q_PROPERTY(QColor fill MEMBER fill_ NOTIFY changed)
    Q_PROPERTY(QColor outline MEMBER outline_ NOTIFY changed)

public:
    explicit CartridgeFace(QQuickItem* parent = nullptr);

    QObject* pictures() const { return pictures_; }
    void set_pictures(QObject* pictures);

    /// As sharp as the window can show it while the shelf rests. On its way a cartridge wears the
    /// image that it has in the middle.
    QImage image(Fade fade) const;
    int image_width() const; ///< of its box

    /// Where the image lies.
    QRectF area() const;

Q_SIGNALS:
    void changed();
    void faded();

protected:
    QSGNode* updatePaintNode(QSGNode* old, UpdatePaintNodeData*) override;
    void geometryChange(const QRectF& now, const QRectF& before) override;
    void itemChange(ItemChange change, const ItemChangeData& data) override;

private:
    QPointer<CartridgePictures> pictures_;
    QString game_id_;
    int art_ = 0;
    bool empty_ = false;
    qreal slot_ = 0, point_ = 1;
    int pixels_ = 0;
    QColor fill_, outline_;
    bool redraw_ = true;
};

} // namespace tavrel
