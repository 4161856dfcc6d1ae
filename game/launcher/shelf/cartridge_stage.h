#pragma once

#include <QPointer>

#include "game/launcher/kit/pressable.h"
#include "game/launcher/shelf/shelf.h"

namespace tavrel {

/// The room that the shelf's cartridges stand in, and the way of keys and pointers to them.
class CartridgeStage : public Pressable {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QObject* shelf READ shelf WRITE set_shelf NOTIFY shelfChanged)

public:
    explicit CartridgeStage(QQuickItem* parent = nullptr);

    QObject* shelf() const { return shelf_; }
    void set_shelf(QObject* shelf);

    bool handle_direction(Button direction, bool repeated) override;

Q_SIGNALS:
    void shelfChanged();

protected:
    void geometryChange(const QRectF& now, const QRectF& before) override;
    void itemChange(ItemChange change, const ItemChangeData& data) override;
    void hoverMoveEvent(QHoverEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void mouseUngrabEvent() override;
    void wheelEvent(QWheelEvent* event) override;

private:
    void tell_size();

    QPointer<Shelf> shelf_;
    int wheel_ = 0; ///< what has been turned towards the next notch
};

} // namespace tavrel
