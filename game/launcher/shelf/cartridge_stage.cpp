/*
 * Passes size, keys, pointer and wheel on to a Shelf, which does the actual moving. A press goes
 * to grab(), movement to move_pointer(), and the end to let_go(), or to drop() if the grab is
 * lost. The shelf is held weakly and may be absent, so it is checked before each use.
 */
#include "game/launcher/shelf/cartridge_stage.h"

#include "game/launcher/kit/launcher_input.h"

namespace tavrel {

namespace {

constexpr int NOTCH = 120; ///< of a mouse wheel; touch pads send less at a time

PointF point_of(const QPointF& point) {
    return {point.x(), point.y()};
}

} // namespace

CartridgeStage::CartridgeStage(QQuickItem* parent) : Pressable(parent) {
    connect(this, &Pressable::stateChanged, this, [this] {
        if (shelf_ && !hovered()) {
            shelf_->leave();
        }
    });
}

void CartridgeStage::set_shelf(QObject* shelf) {
    // An object that is no Shelf counts as none. The size is told at once, since the new shelf has
    // not heard of earlier changes.
    shelf_ = qobject_cast<Shelf*>(shelf);
    tell_size();
    Q_EMIT shelfChanged();
}

void CartridgeStage::tell_size() {
    if (shelf_) {
        // A hidden stage reports an empty size, so visibility has to be passed on like a change of
        // geometry.
        shelf_->set_stage(isVisible() ? SizeF{width(), height()} : SizeF());
    }
}

void CartridgeStage::geometryChange(const QRectF& now, const QRectF& before) {
    Pressable::geometryChange(now, before);
    tell_size();
}

void CartridgeStage::itemChange(ItemChange change, const ItemChangeData& data) {
    Pressable::itemChange(change, data);
    if (change == ItemVisibleHasChanged) {
        tell_size();
    }
}

bool CartridgeStage::handle_direction(Button direction, bool) {
    const int way = direction == Button::LEFT ? -1 : direction == Button::RIGHT ? 1 : 0;
    if (way != 0 && shelf_) {
        shelf_->step(way);
    }
    // Left and right count as handled even without a shelf; other directions are left to the
    // caller.
    return way != 0;
}

void CartridgeStage::hoverMoveEvent(QHoverEvent* event) {
    Pressable::hoverMoveEvent(event);
    if (shelf_ && hovered()) {
        shelf_->move_pointer(point_of(event->position()));
    }
}

void CartridgeStage::mousePressEvent(QMouseEvent* event) {
    Pressable::mousePressEvent(event);
    if (shelf_) {
        shelf_->grab(point_of(event->position()));
    }
}

void CartridgeStage::mouseMoveEvent(QMouseEvent* event) {
    if (shelf_) {
        shelf_->move_pointer(point_of(event->position()));
    }
}

void CartridgeStage::mouseReleaseEvent(QMouseEvent* event) {
    cancel_press(); // the shelf itself tells a tap from a drag
    if (shelf_) {
        shelf_->let_go(point_of(event->position()));
        if (input() && !input()->hovers()) {
            shelf_->leave(); // a finger that is gone hovers over nothing
        }
    }
}

// A grab can end without a release, for instance when an item above takes the pointer over.
void CartridgeStage::mouseUngrabEvent() {
    Pressable::mouseUngrabEvent();
    if (shelf_) {
        shelf_->drop();
    }
}

void CartridgeStage::wheelEvent(QWheelEvent* event) {
    const QPoint turned = event->angleDelta();
    // The axis turned further counts. Small amounts add up: three events of 40 make one step. One
    // event of 240 is also a single step, as the rest is dropped.
    wheel_ += std::abs(turned.x()) > std::abs(turned.y()) ? turned.x() : turned.y();
    if (shelf_ && std::abs(wheel_) >= NOTCH) {
        shelf_->step(wheel_ > 0 ? -1 : 1);
        wheel_ = 0;
    }
    event->accept();
}

} // namespace tavrel
