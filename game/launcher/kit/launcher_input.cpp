#include "game/launcher/kit/launcher_input.h"

#include <QGuiApplication>
#include <QQuickWindow>

#include "game/input/vell_button.h"
#include "game/launcher/kit/launcher_kit.h"
#include "game/launcher/kit/modal_layer.h"
#include "game/launcher/kit/pressable.h"
#include "game/launcher/kit/scroll_pane.h"

namespace tavrel {

namespace {

struct HintAction {
    const char* name; // in pages
    std::string_view action;
};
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

FocusControl look_at(QQuickItem* item) { // ids are QQuickItems
    const auto* const control = qobject_cast<Pressable*>(item);
    const QQuickItem* const place = control && control->reach ? control->reach.data() : item;
    const QRectF area = place->mapRectToScene(place->boundingRect());
    FocusControl seen{.id = item,
                      .area = {area.x(), area.y(), area.width(), area.height()},
                      .visible = item->isVisible(),
                      .focusable = control && control->focusable() && control->isEnabled(),
                      .scroll_pane = qobject_cast<ScrollPane*>(item) != nullptr,
                      .modal = qobject_cast<ModalLayer*>(item) != nullptr && item->isEnabled(),
                      .aside = control && control->aside};
    if (seen.visible) {
        for (QQuickItem* const child : item->childItems()) {
            seen.children.push_back(look_at(child));
        }
    }
    return seen;
}

/// The first control below an item that takes the focus, or null.
ControlId first_in(QQuickItem& outer) {
    const std::vector<FocusTarget> targets = focusable_controls(look_at(&outer));
    return targets.empty() ? nullptr : targets.front().id;
}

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
          place_focus_later();
          Q_EMIT deviceChanged();
          Q_EMIT badgesChanged();
          if (focused_) {
              Q_EMIT focused_->stateChanged();
          }
      })),
      scheme_(runtime.scheme_changed.connect([this] { Q_EMIT badgesChanged(); })) {
    guard_.edge_targets[Button::UP] = [this](ControlId) -> ControlId { return edge_up_; };
}

LauncherInput::~LauncherInput() = default;

LauncherInput* LauncherInput::create(QQmlEngine* engine, QJSEngine*) {
    return LauncherKit::lend(LauncherKit::of(*engine).input());
}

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

// The focus.

FocusControl LauncherInput::controls() const {
    return look_at(window_.contentItem());
}

Pressable* LauncherInput::focused_control() const {
    return focused_;
}

ControlId LauncherInput::focused() const {
    return static_cast<QQuickItem*>(focused_.data());
}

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
    Pressable* const before = focused_;
    focused_ = control;
    if (before) {
        before->set_focus(false);
    }
    if (!control) {
        return;
    }
    if (!control->editor) {
        window_.contentItem()->forceActiveFocus(); // no field takes the keys any longer
    }
    control->set_focus(true);
    if (shows_focus()) {
        unhover(); // until the pointer moves again
        for (QQuickItem* outer = control->parentItem(); outer; outer = outer->parentItem()) {
            if (auto* const pane = qobject_cast<ScrollPane*>(outer)) {
                pane->reveal(*control);
            }
        }
    }
}

void LauncherInput::unhover() {
    std::vector<QPointer<Pressable>> hovered; // pages may answer by taking controls away
    for (Pressable* const control : controls_) {
        if (control->hovered() && control != focused_) {
            hovered.emplace_back(control);
        }
    }
    for (const QPointer<Pressable>& control : hovered) {
        if (control) {
            control->unhover();
        }
    }
}

void LauncherInput::add(Pressable& control) {
    controls_.push_back(&control);
    place_focus_later();
}

void LauncherInput::forget(Pressable& control) {
    std::erase(controls_, &control);
    lose(control);
}

void LauncherInput::lose(Pressable& control) {
    if (focused_ == &control) {
        focused_ = nullptr;
        control.set_focus(false);
        place_focus_later();
    }
}

void LauncherInput::pointer_pressed(Pressable& control) {
    under_pointer_ = &control;
    focus(&control);
}

void LauncherInput::land(QQuickItem* page) {
    page_ = page;
    landed_ = false;
    place_focus_later();
}

QQuickItem* LauncherInput::landing() const {
    if (!page_) {
        return nullptr;
    }
    auto* const wanted = page_->property("landing").value<QQuickItem*>();
    if (wanted && wanted->isVisible() && wanted->isEnabled()) {
        return wanted;
    }
    return static_cast<QQuickItem*>(const_cast<void*>(first_in(*page_)));
}

void LauncherInput::setEdgeUp(QQuickItem* tab) {
    edge_up_ = tab;
}

void LauncherInput::tick() {
    if (misplaced_ > 0 && --misplaced_ == 0) {
        place_focus();
    }
}

void LauncherInput::place_focus() {
    if (controls_.empty()) {
        return;
    }
    if (ModalLayer* const modal = top_modal()) {
        guard_.preferred = nullptr; // the page's landing lies outside of it
        if (!focused_ || !lies_in(*focused_, *modal)) {
            focus(first_in(*modal));
        }
        return;
    }
    guard_.preferred = landing();
    if (!std::exchange(landed_, true) && guard_.preferred && !pointer()) {
        focus(guard_.preferred);
    }
    guard_.refresh(runtime_.device());
}

// Sheets.

void LauncherInput::open(ModalLayer& layer) {
    modals_.push_back(&layer);
    // A second press in this frame must not reach what lies below.
    if (focused_) {
        lose(*focused_);
    }
    place_focus_later();
}

void LauncherInput::close(ModalLayer& layer) {
    std::erase(modals_, &layer);
    place_focus_later();
}

ModalLayer* LauncherInput::top_modal() const {
    for (auto layer = modals_.rbegin(); layer != modals_.rend(); ++layer) {
        if ((*layer)->isVisible()) {
            return *layer;
        }
    }
    return nullptr;
}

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

bool LauncherInput::handle_first(const InputEvent& event) {
    if (event.kind == InputKind::TOUCH || event.kind == InputKind::TOUCH_MOVE) {
        return handle_touch(event);
    }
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
    const Button direction = VellButton::direction_in(runtime_.actions(), event);
    if (direction != Button::NONE) {
        return focused_->handle_direction(direction, event.kind == InputKind::ACTION);
    }
    if (runtime_.actions().presses(event, interface_actions::ACCEPT)) {
        focused_->click();
        return true;
    }
    return false;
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
        return move_focus(direction, event.kind == InputKind::ACTION);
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

/// Where no control lies that way, what the focused one lies in scrolls on: texts too are read with
/// keys.
bool LauncherInput::move_focus(Button direction, bool repeated) {
    if (guard_.move_focus(direction, runtime_.device())) {
        return true;
    }
    for (QQuickItem* outer = focused_ ? focused_->parentItem() : nullptr; outer;
         outer = outer->parentItem()) {
        if (auto* const pane = qobject_cast<ScrollPane*>(outer)) {
            return pane->handle_direction(direction, repeated);
        }
    }
    return false;
}

void LauncherInput::start_drag(const InputEvent& event) {
    for (Pressable* const control : controls_) {
        auto* const pane = qobject_cast<ScrollPane*>(control);
        const QPointF point(event.x, event.y);
        if (pane && pane->overflows() && reachable(*pane) &&
            pane->contains(pane->mapFromScene(point))) {
            drag_ = {.pane = pane, .finger = event.code, .y = pane->mapFromScene(point).y()};
            drag_.since.start();
            pane->hold();
            return;
        }
    }
}

bool LauncherInput::handle_touch(const InputEvent& event) {
    if (!drag_.pane) {
        if (event.kind == InputKind::TOUCH && event.pressed) {
            start_drag(event);
        }
        return false;
    }
    if (event.code != drag_.finger) {
        return false;
    }
    if (event.kind == InputKind::TOUCH) {
        if (!event.pressed) {
            if (drag_.moving) {
                // A finger that rests before it lifts has stopped the page.
                drag_.pane->glide(drag_.since.elapsed() < 80 ? -drag_.speed : 0);
            }
            drag_ = {};
        }
        return false;
    }
    const double y = drag_.pane->mapFromScene(QPointF(event.x, event.y)).y();
    const double moved = y - std::exchange(drag_.y, y);
    const double seconds = std::max(drag_.since.nsecsElapsed() * 1e-9, 0.001);
    drag_.since.restart();
    drag_.speed += (moved / seconds - drag_.speed) * 0.5;
    drag_.travel += moved;
    if (!drag_.moving && std::abs(drag_.travel) >= ScrollPane::TOUCH_DEADZONE) {
        drag_.moving = true;
        if (under_pointer_ && lies_in(*under_pointer_, *drag_.pane)) {
            under_pointer_->cancel_press();
        }
    }
    if (drag_.moving) {
        drag_.pane->follow(-moved);
    }
    return drag_.moving;
}

} // namespace tavrel
