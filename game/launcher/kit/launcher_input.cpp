/*
 * Leads input events to the launcher's controls and decides which of them has the focus. Of its
 * two handlers in the input chain, the one at the FOCUS stage serves the focused control, sheets
 * that have just changed and dragging fingers; the one at the SCREEN stage turns what is left into
 * action keys, moves of the focus and Tab. Items that come, go or change the layout mostly just
 * start a countdown. tick() runs these down, so that the focus is placed and scrolled to after the
 * layout has settled. It must therefore be called steadily, as double presses and drag speeds are
 * timed by it as well.
 */
#include "game/launcher/kit/launcher_input.h"

#include <QGuiApplication>
#include <QQuickWindow>
#include <QStyleHints>

#include "game/input/vell_button.h"
#include "game/launcher/kit/launcher_kit.h"
#include "game/launcher/kit/modal_layer.h"
#include "game/launcher/kit/pressable.h"
#include "game/launcher/kit/scroll_pane.h"
#include "game/launcher/look/qt_text.h"

namespace tavrel {

namespace {

struct HintAction {
    const char* name; // in pages
    std::string_view action;
};

/// A second press that comes so soon after a sheet has appeared was not meant for it.
constexpr double SHEET_SECONDS = 0.25;
constexpr double SAME_PLACE = 10; ///< units between the presses of a double click, at most
constexpr double SAME_THUMB = 30; ///< and of a double tap

constexpr HintAction HINT_ACTIONS[] = {
    {"accept", interface_actions::ACCEPT},       {"cancel", interface_actions::CANCEL},
    {"menu", interface_actions::MENU},           {"page_up", interface_actions::PAGE_UP},
    {"page_down", interface_actions::PAGE_DOWN},
};

std::string_view action_of(const QString& name) {
    for (const HintAction& hint : HINT_ACTIONS) {
        if (name == hint.name) {
            return hint.action;
        }
    }
    return {};
}

// Takes a snapshot of an item and everything in it, by recursion. Areas are in scene coordinates,
// so that controls with different parents can be compared. A sheet counts as modal only while it
// is enabled.
FocusControl look_at(QQuickItem* item) { // ids are QQuickItems
    const auto* const control = qobject_cast<Pressable*>(item);
    const QQuickItem& place = control ? control->place() : *item;
    const QRectF area = place.mapRectToScene(place.boundingRect());
    FocusControl seen{.id = item,
                      .area = {area.x(), area.y(), area.width(), area.height()},
                      .visible = item->isVisible(),
                      .focusable = control && control->focusable() && control->isEnabled(),
                      .scroll_pane = qobject_cast<ScrollPane*>(item) != nullptr,
                      .modal = qobject_cast<ModalLayer*>(item) != nullptr && item->isEnabled(),
                      .aside = control && control->aside};
    // A hidden item is listed without its children, so nothing inside it can be found as a target.
    if (seen.visible) {
        for (QQuickItem* const child : item->childItems()) {
            seen.children.push_back(look_at(child));
        }
    }
    return seen;
}

/// Scrolls what lies around a control until it is seen.
void scroll_to(const Pressable& control) {
    // The walk goes on past the first pane: where panes are nested, each one has to scroll before
    // the control is really in view. It begins at the parent, so a pane that has the focus does
    // not scroll itself.
    for (QQuickItem* outer = control.parentItem(); outer; outer = outer->parentItem()) {
        if (auto* const pane = qobject_cast<ScrollPane*>(outer)) {
            pane->reveal(control.place());
        }
    }
}

// A page that declares no `landing` yields an invalid variant and thus null, which callers take as
// "no wish".
QQuickItem* wanted_landing(const QQuickItem& page) {
    return page.property("landing").value<QQuickItem*>();
}

/// Where the focus begins on a page or sheet: its `landing`, or else the first control that takes
/// it; null if there is none.
QQuickItem* landing_of(QQuickItem& page) {
    // A wish that is hidden or disabled is passed over, not waited for. The result need not be a
    // Pressable; place_focus() casts it and gets null if it is none.
    QQuickItem* const wanted = wanted_landing(page);
    if (wanted && wanted->isVisible() && wanted->isEnabled()) {
        return wanted;
    }
    const std::vector<FocusTarget> targets = focusable_controls(look_at(&page));
    // The cast back from the untyped id holds because look_at() stores QQuickItem pointers in it.
    // An id made from a Pressable pointer without that conversion might be another address.
    return targets.empty() ? nullptr
                           : static_cast<QQuickItem*>(const_cast<void*>(targets.front().id));
}

// isAncestorOf() is false for the item itself, hence the first comparison.
bool lies_in(const QQuickItem& item, const QQuickItem& outer) {
    return &item == &outer || outer.isAncestorOf(&item);
}

} // namespace

LauncherInput::LauncherInput(QQuickWindow& window, InputChain& chain, Gen2InputRuntime& runtime,
                             const Gen2Options& options, InputLabels labels)
    : window_(window),
      runtime_(runtime),
      options_(options),
      labels_(std::move(labels)),
      guard_(*this, window.contentItem()),
      first_(chain.attach(
          InputStage::FOCUS,
          [this](const InputEvent& event) { return !controls_.empty() && handle_first(event); })),
      unused_(chain.attach(
          InputStage::SCREEN,
          [this](const InputEvent& event) { return !controls_.empty() && handle_unused(event); })),
      device_(runtime.device_changed.connect([this](DeviceKind) {
          // With a mouse or finger in use a page may have been opened without any focus. Keys and
          // pads need one, so it is looked for whenever the device changes. Badges and pageFocus
          // depend on the device, too.
          place_focus_later();
          Q_EMIT deviceChanged();
          Q_EMIT badgesChanged();
          Q_EMIT pageFocusChanged();
          if (focused_) {
              Q_EMIT focused_->stateChanged();
          }
      })),
      scheme_(runtime.scheme_changed.connect([this] { Q_EMIT badgesChanged(); })) {
    // While the pane can still scroll up, null keeps the focus from leaving for the tab, and
    // move_focus() can come to its last resort, the scrolling. From a control outside the page,
    // such as the one below its lower edge, up leads back to the landing instead of the tab.
    guard_.edge_targets[Button::UP] = [this](ControlId) -> ControlId {
        if (const ScrollPane* const pane = pane_around_focus(); pane && pane->offset() > 0) {
            return nullptr; // what has been scrolled up comes first
        }
        return page_ && !lies_in(*focused_, *page_) ? landing() : edge_up_.data();
    };
    guard_.edge_targets[Button::DOWN] = [this](ControlId) -> ControlId {
        const ScrollPane* const pane = pane_around_focus();
        return pane && pane->offset() < pane->range() ? nullptr : edge_down_.data();
    };
}

LauncherInput::~LauncherInput() = default;

LauncherInput* LauncherInput::create(QQmlEngine* engine, QJSEngine*) {
    return LauncherKit::lend(LauncherKit::of(*engine).input());
}

// Each name stays in the map when a pointer is in use, with an empty string, so that pages find a
// value under it on every device.
QVariantMap LauncherInput::badges() const {
    QVariantMap badges;
    for (const HintAction& hint : HINT_ACTIONS) {
        badges[hint.name] =
            pointer()
                ? QString()
                : QString::fromStdString(labels_.action_badge(
                      runtime_.actions(), hint.action, runtime_.device(), options_.pad_layout));
    }
    return badges;
}

// Unlike badges(), this is filled for a mouse as well; only touch empties it. A button without a
// badge is left out.
QVariantList LauncherInput::play_keys() const {
    QVariantList keys;
    for (const Button button : {Button::A, Button::B, Button::START}) {
        const std::string badge =
            touch() ? ""
                    : labels_.button_badge(runtime_.actions(), button, runtime_.device(),
                                           options_.pad_layout);
        if (!badge.empty()) {
            keys << QVariantMap{{"badge", QString::fromStdString(badge)},
                                {"button", qt(VellButton::label(button))}};
        }
    }
    return keys;
}

// The focus.

FocusControl LauncherInput::controls() const {
    return look_at(window_.contentItem());
}

Pressable* LauncherInput::focused_control() const {
    return focused_;
}

QQuickItem* LauncherInput::focusedItem() const {
    return focused_;
}

ControlId LauncherInput::focused() const {
    return static_cast<QQuickItem*>(focused_.data());
}

// The id is only compared with registered controls and never dereferenced, so one that has gone in
// the meantime does nothing. Null matches none either: this overload cannot take the focus away.
void LauncherInput::focus(ControlId control) {
    for (Pressable* const candidate : controls_) {
        if (static_cast<QQuickItem*>(candidate) == control) {
            focus(candidate);
            return;
        }
    }
}

void LauncherInput::focus(Pressable* control) {
    if (control == focused_ ||
        (control && !(control->focusable() && control->isVisible() && control->isEnabled()))) {
        return;
    }
    // focused_ names the new control before the old one hears of its loss, so whoever asks during
    // set_focus() gets the new answer.
    Pressable* const before = focused_;
    focused_ = control;
    if (before) {
        before->set_focus(false);
    }
    if (!control) {
        tell_page_focus();
        return;
    }
    if (!control->editor) {
        window_.contentItem()->forceActiveFocus(); // no field takes the keys any longer
    }
    control->set_focus(true);
    tell_page_focus();
    reveal_focus();
}

// Focusing the control that already has the focus returns early, so the way leads through null,
// which ends the typing. The cast picks the overload for controls, as a bare null would fit both.
void LauncherInput::finishTyping() {
    Pressable* const field = focused_;
    focus(static_cast<Pressable*>(nullptr));
    focus(field);
}

// With a pointer in use nothing scrolls here, or the page would move away under the mouse or
// finger.
void LauncherInput::reveal_focus() const {
    if (focused_ && shows_focus()) {
        scroll_to(*focused_);
    }
}

QQuickItem* LauncherInput::page_focus() const {
    return shows_focus() ? page_focus_ : nullptr;
}

// While a sheet is visible page_focus_ stands still, so it goes on naming the page's control
// although the focus moves about in the sheet.
void LauncherInput::tell_page_focus() {
    if (!top_modal() && page_focus_ != focused_) {
        page_focus_ = focused_;
        Q_EMIT pageFocusChanged();
    }
}

/// A mouse that lies still lights nothing up beside what has the focus, until it moves again.
void LauncherInput::follow_mouse(const InputEvent& event) {
    if (VellInputDevice::kind_of(event) == DeviceKind::MOUSE) {
        mouse_rests_ = false;
    }
    const DeviceKind used = VellInputDevice::evidence_of(event, false);
    if (mouse_rests_ || (used != DeviceKind::KEYBOARD && used != DeviceKind::GAMEPAD)) {
        return;
    }
    // Set before any unhover(), so that hovers() already answers false to whoever asks from there.
    mouse_rests_ = true;
    std::vector<QPointer<Pressable>> hovered; // pages may answer by taking controls away
    for (Pressable* const control : controls_) {
        if (control->hovered()) {
            hovered.emplace_back(control);
        }
    }
    for (const QPointer<Pressable>& control : hovered) {
        if (control) {
            control->unhover();
        }
    }
}

// Each new control starts the countdown of two ticks again. If one is added before tick 5 and
// another before tick 6, the focus is placed in tick 7, when both can be considered.
void LauncherInput::add(Pressable& control) {
    controls_.push_back(&control);
    place_focus_later();
}

// Taken off the list first, so that focus() by id can no longer find it while its loss is being
// told.
void LauncherInput::forget(Pressable& control) {
    std::erase(controls_, &control);
    lose(control);
}

void LauncherInput::lose(Pressable& control) {
    if (focused_ == &control) {
        focused_ = nullptr;
        control.set_focus(false);
        tell_page_focus();
        place_focus_later();
    }
}

// Two memories with different lives: comes_too_soon() clears pressed_ at each pointer press that
// counts, while under_pointer_ stays for handle_touch(), which calls the press off once a drag
// begins.
void LauncherInput::pointer_pressed(Pressable& control) {
    under_pointer_ = pressed_ = &control;
    focus(&control);
}

void LauncherInput::land(QQuickItem* page) {
    page_ = page;
    // Lets place_focus() go to the landing once more; afterwards it leaves the focus where the
    // user has moved it.
    landed_ = false;
    expectStrayPress();
    place_focus_later();
}

QQuickItem* LauncherInput::landing() const {
    return page_ ? landing_of(*page_) : nullptr;
}

void LauncherInput::setEdgeUp(QQuickItem* tab) {
    edge_up_ = tab;
}

void LauncherInput::setEdgeDown(QQuickItem* control) {
    edge_down_ = control;
}

void LauncherInput::tick(double seconds) {
    since_change_ += seconds;
    since_press_ += seconds;
    measure_drag(seconds);
    // Runs before the countdowns below. If it calls revealFocus(), unseen_ goes from 2 to 1 in
    // this same tick and the scrolling happens in the next, unless the control has been pushed
    // down again by then.
    keep_in_sight();
    if (misplaced_ > 0 && --misplaced_ == 0) {
        place_focus();
    }
    if (unseen_ > 0 && --unseen_ == 0) {
        reveal_focus();
    }
}

/// Turning a phone lays the page out anew, and so does a longer list. What was pressed or chosen
/// last is still seen then.
void LauncherInput::keep_in_sight() {
    const ScrollPane* const pane = pane_around_focus();
    // pane_around_focus() finds a pane only if there is a focus, so focused_ may be dereferenced
    // wherever the pane is not null.
    const double end = pane ? pane->end_of(*focused_) : 0;
    // Compares the end of the last tick with the present one. A control that ended at 300 and now
    // ends at 360 has been pushed down by 60 and is scrolled to, provided that it was in sight
    // before.
    if (std::exchange(focus_end_, end) < end && focus_seen_) {
        revealFocus(); // more stands above it now, or a notice covers it
    }
    // focus_seen_ is left alone from here until the countdown has ended, so it still tells what
    // was seen before the size changed. The new layout may hide the control for a moment, which
    // must not count. scroll_to() is called directly, since this holds for mouse and touch as
    // well.
    if (window_.size() != size_) {
        size_ = window_.size();
        turned_ = focus_seen_ ? LAYOUT_TICKS : 0;
    } else if (turned_ > 0) {
        if (--turned_ == 0 && focused_) {
            scroll_to(*focused_);
        }
    } else {
        focus_seen_ =
            pane && !pane->hides(*focused_, Button::UP) && !pane->hides(*focused_, Button::DOWN);
    }
}

void LauncherInput::place_focus() {
    if (controls_.empty()) {
        return;
    }
    if (ModalLayer* const modal = top_modal()) {
        // On a sheet the focus is placed with a pointer in use, too. It moves only if it lies
        // outside the sheet, so later calls do not disturb a choice made there.
        guard_.preferred = nullptr; // the page's landing lies outside of it
        if (!focused_ || !lies_in(*focused_, *modal)) {
            focus(qobject_cast<Pressable*>(landing_of(*modal)));
            if (focused_ && focused_ == wanted_landing(*modal)) {
                scroll_to(*focused_); // a list shows what is chosen to mouse and fingers too
            }
        }
        return;
    }
    QQuickItem* const landing = this->landing();
    guard_.preferred = landing;
    // The exchange stands first, so the landing is used up even if a pointer is in use or the page
    // has none. A later change to keys then does not pull an existing focus there.
    if (!std::exchange(landed_, true) && landing && !pointer()) {
        focus(qobject_cast<Pressable*>(landing));
    }
    if (!focused_) { // it would look at everything that the window holds
        guard_.refresh(runtime_.device());
    }
}

// Sheets.

void LauncherInput::open(ModalLayer& layer) {
    // Added before the focus is lost: with the sheet visible, tell_page_focus() then keeps the
    // page's control in page_focus_ instead of clearing it.
    modals_.push_back(&layer);
    since_change_ = 0;
    // A second press in this frame must not reach what lies below.
    if (focused_) {
        lose(*focused_);
    }
    place_focus_later();
}

void LauncherInput::close(ModalLayer& layer) {
    std::erase(modals_, &layer);
    since_change_ = 0;
    place_focus_later();
}

// Layers may be registered while hidden; these are passed over, and the next one below counts.
ModalLayer* LauncherInput::top_modal() const {
    for (auto layer = modals_.rbegin(); layer != modals_.rend(); ++layer) {
        if ((*layer)->isVisible()) {
            return *layer;
        }
    }
    return nullptr;
}

// Only sends the signal. The layer stays in modals_ until close() is called for it.
bool LauncherInput::close_top_sheet() {
    ModalLayer* const top = top_modal();
    if (top) {
        Q_EMIT top->dismissed();
    }
    return top != nullptr;
}

bool LauncherInput::reachable(const QQuickItem& item) const {
    const ModalLayer* const modal = top_modal();
    return item.isVisible() && item.isEnabled() && (!modal || lies_in(item, *modal));
}

// Events.

/// A double click, or Enter pressed twice, means what lay there before the change. Where that still
/// lies there, as "Up" does below a folder's files, it counts each click.
bool LauncherInput::comes_too_soon(const InputEvent& event) {
    const DeviceKind device = VellInputDevice::kind_of(event);
    if (event.pressed && VellInputDevice::is_pointer(device)) {
        const QPointF before = std::exchange(press_, QPointF(event.x, event.y));
        // How long before the change the last counted press came; negative if it came after. With
        // a press 0.3 s ago and a change 0.2 s ago it is 0.1. Given an interval of 0.4 s, a new
        // press at the same place is then swallowed, unless the control that took the last one is
        // still there and reachable.
        const double led_to_change = since_press_ - since_change_;
        const double soon = QGuiApplication::styleHints()->mouseDoubleClickInterval() / 1000.0;
        const bool again = QLineF(before, press_).length() <
                               (device == DeviceKind::TOUCH ? SAME_THUMB : SAME_PLACE) &&
                           since_change_ < soon && led_to_change >= 0 && led_to_change < soon &&
                           !(pressed_ && reachable(*pressed_) &&
                             pressed_->contains(pressed_->mapFromScene(press_)));
        if (!again) { // or else a third one belongs to them, too
            since_press_ = 0;
            pressed_ = nullptr;
        }
        return again;
    }
    // Keys and pads have no place to compare, so time alone decides, and only while a sheet is on
    // top.
    return top_modal() && since_change_ < SHEET_SECONDS &&
           runtime_.actions().presses(event, interface_actions::ACCEPT);
}

bool LauncherInput::handle_first(const InputEvent& event) {
    follow_mouse(event);
    if (comes_too_soon(event)) {
        return true;
    }
    if (event.kind == InputKind::TOUCH || event.kind == InputKind::TOUCH_MOVE) {
        return handle_touch(event);
    }
    // Without a focus, directions go on to handle_unused(), where the guard can find a control for
    // them.
    if (!focused_) {
        return false;
    }
    if (focused_->editor && event.kind == InputKind::KEY) {
        return false; // letters are text here
    }
    if (focused_->editor && event.kind == InputKind::ACTION &&
        runtime_.device() != DeviceKind::GAMEPAD) {
        return true; // held letters are no directions
    }
    // The user may have bound a button to a direction that accepts here. It does not walk as well,
    // neither now nor when it is held.
    const ActionMap& actions = runtime_.actions();
    if (actions.presses(event, interface_actions::ACCEPT)) {
        focused_->click();
        return true;
    }
    const Button direction = VellButton::direction_in(actions, event);
    const bool repeated = event.kind == InputKind::ACTION;
    // Two cases share this answer: an event without a direction is passed on, while a repeat
    // during a held accept is swallowed.
    if (direction == Button::NONE || (repeated && actions.held(interface_actions::ACCEPT))) {
        return direction != Button::NONE;
    }
    return focused_->handle_direction(direction, repeated);
}

bool LauncherInput::handle_unused(const InputEvent& event) {
    for (auto key = keys_.rbegin(); key != keys_.rend(); ++key) {
        if (reachable(**key) && runtime_.actions().presses(event, action_of((*key)->action()))) {
            Q_EMIT(*key)->pressed(); // the page may be gone afterwards
            return true;
        }
    }
    const Button direction = VellButton::direction_in(runtime_.actions(), event);
    if (direction != Button::NONE) {
        // A text has had its choice of the keys first, before the control around it.
        const bool left_by_text = focused_ && focused_->editor && event.kind == InputKind::KEY;
        return (left_by_text && focused_->handle_direction(direction, false)) ||
               move_focus(direction, event.kind == InputKind::ACTION);
    }
    if (event.kind == InputKind::KEY && event.code == keys::TAB && event.pressed) {
        step_focus(QGuiApplication::keyboardModifiers() & Qt::ShiftModifier ? -1 : 1);
        return true;
    }
    return false;
}

/// To the next control in the order of the page, round its ends.
void LauncherInput::step_focus(int way) {
    ModalLayer* const modal = top_modal();
    const std::vector<FocusTarget> order = focusable_controls(modal ? look_at(modal) : controls());
    const auto count = static_cast<std::ptrdiff_t>(order.size());
    const std::ptrdiff_t here =
        std::ranges::find(order, focused(), &FocusTarget::id) - order.begin();
    if (count > 0) {
        const std::ptrdiff_t from = here < count ? here : (way > 0 ? -1 : 0);
        focus(order[static_cast<std::size_t>((from + way + count) % count)].id);
    }
}

ScrollPane* LauncherInput::pane_around_focus() const {
    for (QQuickItem* outer = focused_ ? focused_->parentItem() : nullptr; outer;
         outer = outer->parentItem()) {
        if (auto* const pane = qobject_cast<ScrollPane*>(outer)) {
            return pane;
        }
    }
    return nullptr;
}

/// Where no control lies that way, what the focused one lies in scrolls on: texts too are read with
/// keys.
bool LauncherInput::move_focus(Button direction, bool repeated) {
    ScrollPane* const pane = pane_around_focus();
    // A text between here and the focused control is read first.
    const bool reading = pane && pane->hides(*focused_, direction);
    // The order of the three tries matters: each one runs only if those before it have not used
    // the direction.
    return (reading && pane->handle_direction(direction, repeated)) ||
           guard_.move_focus(direction, runtime_.device()) ||
           (pane && pane->handle_direction(direction, repeated));
}

void LauncherInput::start_drag(const InputEvent& event) {
    for (Pressable* const control : controls_) {
        auto* const pane = qobject_cast<ScrollPane*>(control);
        const QPointF point(event.x, event.y);
        // A pane whose content fits is passed over, so one that can scroll may still take the
        // finger. The first match in order of registration wins.
        if (pane && pane->overflows() && reachable(*pane) &&
            pane->contains(pane->mapFromScene(point))) {
            // Assigning the whole struct also clears travel, speed and `moving` of a drag whose
            // pane vanished before the finger lifted.
            drag_ = {.pane = pane, .finger = event.code, .y = pane->mapFromScene(point).y()};
            pane->hold();
            return;
        }
    }
}

void LauncherInput::measure_drag(double seconds) {
    drag_.still += seconds;
    if (drag_.moved != 0) {
        // Goes half the way to the newest speed, which evens out jerky events. 12 points in 0.016
        // s are 750 a second: from rest the speed becomes 375, after another such tick 562.5. The
        // lower bound keeps a tick of no length from dividing by zero.
        drag_.speed += (drag_.moved / std::max(drag_.still, 0.001) - drag_.speed) * 0.5;
        drag_.moved = drag_.still = 0;
    }
}

bool LauncherInput::handle_touch(const InputEvent& event) {
    if (!drag_.pane) {
        if (event.kind == InputKind::TOUCH && event.pressed) {
            start_drag(event);
        }
        // The press itself is never kept back, so the control under the finger gets it as well;
        // whether it becomes a drag shows later.
        return false;
    }
    // Other fingers neither move nor end the drag.
    if (event.code != drag_.finger) {
        return false;
    }
    if (event.kind == InputKind::TOUCH) {
        if (!event.pressed) {
            if (drag_.moving) {
                // A finger that rests before it lifts has stopped the page.
                drag_.pane->glide(drag_.still < 0.08 ? -drag_.speed : 0);
            }
            drag_ = {};
        }
        return false;
    }
    const double y = drag_.pane->mapFromScene(QPointF(event.x, event.y)).y();
    const double moved = y - std::exchange(drag_.y, y);
    drag_.moved += moved;
    drag_.travel += moved;
    // The travel is signed, so a trembling finger cancels itself out: 3 points down and 3 up make
    // 0. Once begun, the drag lasts until the finger lifts, even if it returns to its start.
    if (!drag_.moving && std::abs(drag_.travel) >= ScrollPane::TOUCH_DEADZONE) {
        drag_.moving = true;
        // Otherwise lifting the finger after a drag could still count as a click on the control
        // where it began.
        if (under_pointer_ && lies_in(*under_pointer_, *drag_.pane)) {
            under_pointer_->cancel_press();
        }
    }
    if (drag_.moving) {
        // Only the latest step is followed, not the travel up to here, so the page does not jump
        // when the drag begins. The sign turns because a finger moving up brings in what lies
        // further down.
        drag_.pane->follow(-moved);
    }
    return drag_.moving;
}

} // namespace tavrel
