/*
 * Keeps the offset of a scrolled content and decides where keys, wheel, fingers and focused
 * controls move it. All of them end in move_to(), which clamps the target to the range and
 * announces it with a pace; the page runs after it, so offset_ is where the content is going, not
 * where it is seen. A change of either height goes through fit().
 */
#include "game/launcher/kit/scroll_pane.h"

namespace tavrel {

namespace {
constexpr int KEY_PACE = 160, GLIDE_PACE = 650; // milliseconds
constexpr double GLIDE_SECONDS = 0.32;          // a flick's speed carries it so far
constexpr double WHEEL_NOTCH = 84;
constexpr double REVEAL_MARGIN = 24;
} // namespace

ScrollPane::ScrollPane(QQuickItem* parent) : Pressable(parent) {
    // Undoes what Pressable's constructor set up for pointers. The pane is not focusable until
    // fit() finds something to scroll.
    setAcceptedMouseButtons(Qt::NoButton);
    setAcceptHoverEvents(false);
    unsetCursor();
    setClip(true);
    set_focusable(false);
}

void ScrollPane::set_content_height(qreal height) {
    if (content_height_ != height) {
        content_height_ = height;
        fit();
    }
}

void ScrollPane::geometryChange(const QRectF& now, const QRectF& before) {
    Pressable::geometryChange(now, before);
    fit();
}

void ScrollPane::fit() {
    set_focusable(overflows());
    // Clamps again: at offset 600, a range that shrinks to 300 pulls it to 300 at once.
    move_to(offset_, 0);
    Q_EMIT rangeChanged();
}

void ScrollPane::set_offset(qreal offset) {
    move_to(offset, 0);
}

void ScrollPane::move_to(double offset, int pace) {
    offset = std::clamp(offset, 0.0, range());
    // The pace goes out first, so that the page already has it when the new offset starts its
    // movement.
    if (pace_ != pace) {
        pace_ = pace;
        Q_EMIT paceChanged();
    }
    if (offset_ != offset) {
        offset_ = offset;
        Q_EMIT offsetChanged();
    }
}

double ScrollPane::stepped(double offset, int way, bool repeated, double height, double range) {
    // In a pane 500 high a press moves 210 and a repeated one 50; at 300 high the latter would be
    // 30 and becomes 40.
    const double step = std::max(LEAST_STEP, height * (repeated ? LINE : PAGE));
    return std::clamp(std::round(offset + way * step), 0.0, range);
}

bool ScrollPane::handle_direction(Button direction, bool repeated) {
    if (!overflows() || (direction != Button::UP && direction != Button::DOWN)) {
        return false;
    }
    const double before = offset_;
    move_to(stepped(offset_, direction == Button::DOWN ? 1 : -1, repeated, height(), range()),
            KEY_PACE);
    // At an end nothing moves, and the direction stays unused for others.
    return offset_ != before;
}

void ScrollPane::reveal(const QQuickItem& inside) {
    if (!content_) {
        return;
    }
    const QRectF area = inside.mapRectToItem(content_, inside.boundingRect());
    const double top = area.top() - REVEAL_MARGIN;
    const double bottom = area.bottom() + REVEAL_MARGIN + RING_INSET + covered;
    if (top < offset_) {
        move_to(top, KEY_PACE);
    } else if (bottom > offset_ + height()) {
        // The smaller value wins, so a control taller than the pane shows its top rather than its
        // foot.
        move_to(std::min(top, bottom - height()), KEY_PACE);
    }
}

bool ScrollPane::hides(const QQuickItem& inside, Button direction) const {
    const QRectF area = content_ ? inside.mapRectToItem(content_, inside.boundingRect()) : QRectF();
    return (direction == Button::UP && area.bottom() <= offset_) ||
           (direction == Button::DOWN && area.top() >= offset_ + height() - covered);
}

double ScrollPane::end_of(const QQuickItem& inside) const {
    return inside.mapToItem(content_, {0, inside.height()}).y() + covered;
}

void ScrollPane::hold() {
    if (content_) {
        move_to(-content_->y(), 0); // where it is seen now
    }
}

void ScrollPane::follow(double points) {
    move_to(offset_ + points, 0);
}

void ScrollPane::glide(double speed) {
    // Speed is in points per second: 500 carries it 160 further, while 120 or less leaves it where
    // the finger did.
    if (std::abs(speed) > 120) {
        move_to(offset_ + speed * GLIDE_SECONDS, GLIDE_PACE);
    }
}

void ScrollPane::wheelEvent(QWheelEvent* event) {
    const bool exact = !event->pixelDelta().isNull(); // a touch pad scrolls by itself
    const double way =
        exact ? event->pixelDelta().y() : event->angleDelta().y() / 120.0 * WHEEL_NOTCH;
    const double before = offset_;
    move_to(offset_ - way, exact ? 0 : KEY_PACE);
    // A wheel turned at the end of the range is left to what lies around the pane.
    event->setAccepted(offset_ != before);
}

} // namespace tavrel
