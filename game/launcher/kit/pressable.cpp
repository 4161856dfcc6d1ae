/*
 * Turns pointer events, and the focus that LauncherInput hands out, into one state for QML to
 * show, and into clicks. A control joins the input once QML has completed it and is forgotten
 * there when destroyed; outside that time input() may be null, and pointers still work without it.
 * The setters emit only on a change. Being disabled or hidden ends a press, the hover and the
 * focus together.
 */
#include "game/launcher/kit/pressable.h"

#include <QQmlEngine>

#include "game/input/vell_button.h"
#include "game/launcher/kit/launcher_input.h"
#include "game/launcher/kit/launcher_kit.h"
#include "game/launcher/kit/modal_layer.h"
#include "game/launcher/look/launcher_audio.h"

namespace tavrel {

Pressable::Pressable(QQuickItem* parent) : QQuickItem(parent) {
    setAcceptedMouseButtons(Qt::LeftButton);
    setAcceptHoverEvents(true);
    setCursor(Qt::PointingHandCursor);
}

Pressable::~Pressable() {
    if (input()) {
        input()->forget(*this);
    }
}

void Pressable::componentComplete() {
    QQuickItem::componentComplete();
    // Only now are the properties from QML set, so the constructor could not know of an editor.
    if (editor) {
        setCursor(Qt::IBeamCursor);
    }
    if (QQmlEngine* const engine = qmlEngine(this)) {
        kit_ = &LauncherKit::of(*engine);
        input()->add(*this);
    }
}

LauncherInput* Pressable::input() const {
    return kit_ ? &kit_->input() : nullptr;
}

void Pressable::play(const char* sound) {
    if (kit_) {
        kit_->sounds().play(sound);
    }
}

void Pressable::set_focusable(bool on) {
    if (focusable_ != on) {
        focusable_ = on;
        // Emitted after the focus is given up, so handlers do not find it on a control that
        // refuses it.
        if (!on && input()) {
            input()->lose(*this);
        }
        Q_EMIT focusableChanged();
    }
}

// Having the focus and showing it differ: focus_ may be true while this is false. An editor shows
// it whatever device is in use.
bool Pressable::focused() const {
    return focus_ && input() && (input()->shows_focus() || editor);
}

void Pressable::set_focus(bool on) {
    if (focus_ != on) {
        focus_ = on;
        // focus_ must be set before this, since focused() reads it. With a mouse in use the focus
        // moves silently.
        if (focused() && !quiet_) {
            play("hover");
        }
        if (editor) {
            editor->setFocus(on, Qt::OtherFocusReason);
            if (on) {
                // setFocus() alone counts only within the enclosing focus scope; this also makes
                // the scopes around it active, so that typing arrives.
                editor->forceActiveFocus(Qt::OtherFocusReason);
            }
        }
        Q_EMIT stateChanged();
    }
}

void Pressable::takeFocus() {
    if (input()) {
        input()->focus(this);
    }
}

bool Pressable::handle_direction(Button direction, bool repeated) {
    const Point way = VellButton::vector(direction);
    DirectionPress press;
    // The press lives on the stack, so the QML engine must not take it over. Handlers run within
    // the emit, and their answer is in `used` when it returns.
    QJSEngine::setObjectOwnership(&press, QJSEngine::CppOwnership);
    press.x = way.x;
    press.y = way.y;
    press.repeated = repeated;
    Q_EMIT directed(&press);
    return press.used;
}

void Pressable::click() {
    if (isEnabled()) {
        if (!sound_.isEmpty()) {
            play(qPrintable(sound_));
        }
        Q_EMIT clicked();
    }
}

// Pointers. Fingers arrive as the mouse events that the window makes out of their touches.

void Pressable::set_hovered(bool on) {
    if (hovered_ != on) {
        hovered_ = on;
        if (on && !quiet_) {
            play("hover");
        }
        Q_EMIT stateChanged();
    }
}

void Pressable::unhover() {
    set_hovered(false);
}

void Pressable::hoverEnterEvent(QHoverEvent* event) {
    event->ignore(); // what lies around it is hovered too
    set_hovered(!input() || input()->hovers());
}

void Pressable::hoverMoveEvent(QHoverEvent* event) {
    event->ignore();
    // A hover taken away by unhover() comes back only when the pointer has really moved, not when
    // an event repeats its old position.
    if (!hovered_ && event->oldPosF() != event->position()) {
        set_hovered(!input() || input()->hovers());
    }
}

void Pressable::hoverLeaveEvent(QHoverEvent* event) {
    event->ignore();
    set_hovered(false);
}

void Pressable::set_pressed(bool on) {
    if (pressed_ != on) {
        pressed_ = on;
        Q_EMIT stateChanged();
    }
}

void Pressable::mousePressEvent(QMouseEvent* event) {
    press_point_ = event->position();
    press_area_ = mapRectToScene(boundingRect());
    set_pressed(true);
    if (input()) {
        input()->pointer_pressed(*this);
    }
}

void Pressable::mouseMoveEvent(QMouseEvent* event) {
    const QPointF way = event->position() - press_point_;
    // The straight distance counts: with a slop of 12, a move by 9 and 12 is 15 long and ends the
    // press. A slop of 0 sets no limit.
    if (slop_ > 0 && std::hypot(way.x(), way.y()) >= slop_) {
        cancel_press();
    }
}

void Pressable::mouseReleaseEvent(QMouseEvent* event) {
    // Where it lay: the press itself may have moved it, as hints lose their keys beside a mouse.
    const bool tapped = pressed_ && press_area_.contains(event->scenePosition());
    // After `tapped` has read pressed_, which this clears, and before click(), whose handlers then
    // find the control let go.
    set_pressed(false);
    if (tapped) {
        click();
    }
}

/// Comes beside the second press, which counts like any other. Refused, it would take that press
/// from a finger.
void Pressable::mouseDoubleClickEvent(QMouseEvent* event) {
    event->accept();
}

void Pressable::cancel_press() {
    set_pressed(false);
}

// Asks the nearest layer only. The layer is already disabled when its children hear of the change,
// so this tells a closing sheet from a control that was disabled by itself.
static bool lies_in_closed_sheet(const QQuickItem& item) {
    for (const QQuickItem* outer = item.parentItem(); outer; outer = outer->parentItem()) {
        if (qobject_cast<const ModalLayer*>(outer)) {
            return !outer->isEnabled();
        }
    }
    return false;
}

void Pressable::itemChange(ItemChange change, const ItemChangeData& data) {
    QQuickItem::itemChange(change, data);
    if (change == ItemEnabledHasChanged && !lies_in_closed_sheet(*this)) {
        usable_ = data.boolValue;
        Q_EMIT stateChanged();
    }
    // Hiding does not touch usable_, but no release or leave event can be relied on after either
    // change, so the state is cleared here.
    if ((change == ItemEnabledHasChanged || change == ItemVisibleHasChanged) && !data.boolValue) {
        cancel_press();
        set_hovered(false);
        if (input()) {
            input()->lose(*this);
        }
    }
}

} // namespace tavrel
