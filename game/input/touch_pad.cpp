/*
 * Follows fingers over the controls and reports which actions they hold, or moves groups of the
 * layout in edit mode. Events pass handle_event() to touch() or move(), which record each finger's
 * action in fingers_; update_held() then compares the counts with held_ and sends just the
 * differences through the controls. Hit tests and shapes() work out positions from the same layout
 * and area(), so what is drawn and what is touched agree. The pad must be given its place for
 * these to be meaningful, and changes are announced through redraw.
 */
#include "game/input/touch_pad.h"

#include <algorithm>

#include "game/input/vell_button.h"

namespace tavrel {

namespace {

constexpr int MOUSE_TOUCH_INDEX = -1;
constexpr int LEFT_MOUSE_BUTTON = 1;

constexpr Color FILL{0.04F, 0.06F, 0.09F, 0.8F};
constexpr Color FILL_PRESSED{0.3F, 0.55F, 0.8F, 0.95F};
constexpr Color BORDER{1, 1, 1, 0.95F};
constexpr Color GLYPH{1, 1, 1, 1};
constexpr Color EDIT_TINT{0.36F, 0.72F, 1.0F, 0.55F};
constexpr Color NOTHING{0, 0, 0, 0};

constexpr double BORDER_WIDTH = 2; // points
constexpr double CROSS_ARM = 0.36; // of the pad's size
constexpr double BAR_CORNER = 0.16;
constexpr double FACE_LABEL = 0.9;  // of the radius
constexpr double PILL_LABEL = 0.52; // of the height
constexpr double SMALLEST_LABEL = 8;

/// How much of the band at one edge of the window lies over the pad.
double covered(double band, double pad_into_band) {
    // The inner max keeps the upper bound from falling below 0, which std::clamp does not allow.
    return std::clamp(pad_into_band, 0.0, std::max(band, 0.0));
}

} // namespace

Gen2TouchPad::Gen2TouchPad(TouchControls& controls)
    : controls_(controls), layout_(&controls.touch_layout()) {
    // Claims before connecting, so the pad is not called back for its own claim.
    controls_.claim_touch_pad(*this);
    changed_ = controls_.touch_controls_changed.connect([this](bool) { settle(); });
}

Gen2TouchPad::~Gen2TouchPad() {
    // Disconnects first, so that nothing below calls settle() on a pad that is going away. Held
    // actions are let go before the pad gives up its turn, or they would stay pressed.
    changed_.end();
    release_all();
    controls_.release_touch_pad(*this);
}

void Gen2TouchPad::set_layout(VellTouchLayout& layout) {
    layout_ = &layout;
    redraw();
}

void Gen2TouchPad::set_place(const Place& place) {
    if (place_ != place) { // it is told before every picture
        place_ = place;
        redraw();
    }
}

void Gen2TouchPad::set_edit_mode(bool on) {
    if (editing_ != on) {
        editing_ = on;
        // Both kinds of touch end with the mode. A finger still in fingers_ would otherwise hold
        // its action through edit mode, where touch() does not look at fingers_ when it lifts.
        dragged_.clear();
        release_all();
        redraw();
    }
}

bool Gen2TouchPad::visible() const {
    // Editing shows the pad even while the controls are hidden, but a pad that is not the active
    // one stays hidden in both modes.
    return (controls_.touch_controls_shown() || editing_) && is_active();
}

void Gen2TouchPad::settle() {
    // A hidden pad ignores events, the lifting of fingers among them, so what it holds must be let
    // go now.
    if (!visible()) {
        release_all();
    }
    redraw();
}

RectF Gen2TouchPad::area() const {
    const RectF& pad = place_.pad;
    const double unit = place_.point_scale;
    // A band counts only as far as it reaches over the pad. With a left band of 40 and the pad at
    // 10, 30 units are covered. If the pad is 380 wide in a window of 400 with a right band of 20,
    // another 10 go, and at 2 units a point the area starts at 15 and is 170 wide.
    const double x = covered(place_.left, place_.left - pad.x);
    const double y = covered(place_.top, place_.top - pad.y);
    const double taken_x =
        x + covered(place_.right, pad.x + pad.width - place_.window.width + place_.right);
    const double taken_y =
        y + covered(place_.bottom, pad.y + pad.height - place_.window.height + place_.bottom);
    // Where the bands would leave nothing, the whole pad is used, so that no side becomes
    // negative.
    if (taken_x >= pad.width || taken_y >= pad.height) {
        return {0, 0, pad.width / unit, pad.height / unit};
    }
    return {x / unit, y / unit, (pad.width - taken_x) / unit, (pad.height - taken_y) / unit};
}

Orientation Gen2TouchPad::orientation() const {
    return VellTouchLayout::orientation_of(place_.window);
}

PointF Gen2TouchPad::in_points(PointF point) const {
    return {point.x / place_.point_scale, point.y / place_.point_scale};
}

Button Gen2TouchPad::button_at(PointF point) const {
    return layout_->button_at(in_points(point), area(), orientation());
}

std::string Gen2TouchPad::action_at(PointF point) const {
    // Mod controls are asked only when no button is hit. Their group name is already the action,
    // while a button's has to be looked up.
    const Button button = button_at(point);
    return button != Button::NONE ? std::string(VellButton::action(button))
                                  : layout_->mod_action_at(in_points(point), area(), orientation());
}

std::vector<std::string> Gen2TouchPad::groups() const {
    // The order decides which of two overlapping groups is grabbed in edit mode: the cross first
    // and mod controls last.
    std::vector<std::string> groups(VellTouchLayout::GROUPS.begin(), VellTouchLayout::GROUPS.end());
    std::ranges::copy(layout_->mod_groups(), std::back_inserter(groups));
    return groups;
}

bool Gen2TouchPad::handle_event(const InputEvent& event) {
    if (!visible()) {
        return false;
    }
    // Events come in the window's units; from here on the point is relative to the pad's corner.
    const PointF point{event.x - place_.pad.x, event.y - place_.pad.y};
    switch (event.kind) {
        case InputKind::TOUCH:
            return touch(event.code, event.pressed, point);
        case InputKind::TOUCH_MOVE:
            return move(event.code, point);
        case InputKind::MOUSE_BUTTON:
            return editing_ && event.code == LEFT_MOUSE_BUTTON &&
                   touch(MOUSE_TOUCH_INDEX, event.pressed, point);
        case InputKind::MOUSE_MOVE:
            return editing_ && move(MOUSE_TOUCH_INDEX, point);
        default:
            return false;
    }
}

bool Gen2TouchPad::touch(int finger, bool pressed, PointF point) {
    if (editing_) {
        if (!pressed) {
            // Only the finger that began the drag can end it; the lifting of others is left
            // unused.
            const bool ended = !dragged_.empty() && finger == drag_finger_;
            if (ended) {
                dragged_.clear();
            }
            return ended;
        }
        if (!dragged_.empty()) {
            return false;
        }
        const PointF at = in_points(point);
        for (const std::string& group : groups()) {
            const RectF rect = layout_->group_rect(group, area(), orientation());
            if (rect.contains(at)) {
                dragged_ = group;
                drag_finger_ = finger;
                // Remembers where in the group it was grabbed, so that the first move does not
                // make its centre jump to the finger.
                drag_offset_ = {at.x - rect.centre().x, at.y - rect.centre().y};
                return true;
            }
        }
        return false;
    }
    if (!pressed) {
        // A finger that went down beside the controls was never recorded, so its lifting is not
        // the pad's to use.
        if (fingers_.erase(finger) == 0) {
            return false;
        }
        update_held();
        return true;
    }
    const std::string action = action_at(point);
    if (action.empty()) {
        return false;
    }
    fingers_[finger] = action;
    update_held();
    return true;
}

bool Gen2TouchPad::move(int finger, PointF point) {
    if (editing_) {
        const RectF active = area();
        if (dragged_.empty() || finger != drag_finger_ || active.empty()) {
            return false;
        }
        const PointF at = in_points(point);
        // Takes off the grab offset and the area's corner, then divides. A finger at 110 with an
        // offset of 10, in an area from 15 that is 170 wide, gives (110 - 10 - 15) / 170 = 0.5.
        layout_->set_anchor(orientation(), dragged_,
                            {(at.x - drag_offset_.x - active.x) / active.width,
                             (at.y - drag_offset_.y - active.y) / active.height},
                            {active.width, active.height});
        redraw();
        return true;
    }
    const auto held = fingers_.find(finger);
    // A finger has to start on a control; one that slides in from outside presses nothing.
    if (held == fingers_.end()) {
        return false;
    }
    // Between two buttons a finger keeps what it holds.
    const std::string action = action_at(point);
    if (!action.empty() && action != held->second) {
        held->second = action;
        update_held();
    }
    return true;
}

void Gen2TouchPad::release_all() {
    fingers_.clear();
    update_held();
}

void Gen2TouchPad::update_held() {
    // Counts fingers for each action, so that one held by two fingers is let go only when the
    // second lifts: going from 2 to 1 sends nothing.
    std::map<std::string, int> wanted;
    for (const auto& [finger, action] : fingers_) {
        ++wanted[action];
    }
    // held_ is replaced before anything is sent, because an action may hide the pad and bring
    // control back here through settle(). The loops run over local copies, which such a call
    // cannot change.
    const std::map<std::string, int> before = std::exchange(held_, wanted);
    if (before == wanted) {
        return;
    }
    // Releases go out before presses, so a finger sliding from left to right never has both
    // directions down.
    for (const auto& [action, count] : before) {
        if (!wanted.contains(action)) {
            controls_.send_action(action, false);
        }
    }
    for (const auto& [action, count] : wanted) {
        // A press may have hidden the pad, which lets everything go.
        if (!before.contains(action) && held_.contains(action)) {
            controls_.send_action(action, true);
        }
    }
    redraw();
}

std::vector<Gen2TouchPad::Shape> Gen2TouchPad::shapes() const {
    std::vector<Shape> shapes;
    const RectF active = area();
    if (active.empty()) {
        return shapes;
    }
    const double unit = place_.point_scale;
    const auto tinted = [&](Color color) {
        color.a *= static_cast<float>(layout_->opacity);
        return color;
    };
    // Takes points and stores the pad's own units; the layout's opacity scales each colour's
    // alpha, so a fill of 0.8 at opacity 0.65 becomes 0.52.
    const auto add = [&](const RectF& rect, double corner, const Color& fill, double border) {
        shapes.push_back({{rect.x * unit, rect.y * unit, rect.width * unit, rect.height * unit},
                          corner * unit,
                          tinted(fill),
                          tinted(BORDER),
                          border * unit,
                          {},
                          0,
                          tinted(GLYPH)});
    };
    const auto fill_of = [&](std::string_view action) {
        return held_.contains(std::string(action)) ? FILL_PRESSED : FILL;
    };
    const auto add_button = [&](std::string_view group, std::string_view action, std::string label,
                                double label_size) {
        const RectF rect = layout_->group_rect(group, active, orientation());
        // A corner of half the height makes the square face buttons round and the wide ones pills.
        add(rect, rect.height / 2, fill_of(action), BORDER_WIDTH);
        shapes.back().label = std::move(label);
        // The minimum is applied after scaling, so it is in the pad's units and not in points.
        shapes.back().label_size = std::max(rect.height * label_size * unit, SMALLEST_LABEL);
    };

    const RectF pad = layout_->group_rect(VellTouchLayout::GROUP_PAD, active, orientation());
    const double arm = pad.width * CROSS_ARM;
    // For a pad of 112 points the arm is 40.32 wide, and 35.84 remain on either side of it.
    const double side = (pad.width - arm) / 2; // from the central square to the edge
    add({pad.x, pad.y + side, pad.width, arm}, arm * BAR_CORNER, FILL, BORDER_WIDTH);
    add({pad.x + side, pad.y, arm, pad.height}, arm * BAR_CORNER, FILL, BORDER_WIDTH);
    for (const Button button : VellButton::DIRECTIONS) {
        const bool held = held_.contains(std::string(VellButton::action(button)));
        const Point way = VellButton::vector(button);
        const double width = way.x != 0 ? side : arm;
        const double height = way.y != 0 ? side : arm;
        const PointF centre = pad.centre();
        // The distance from the centre to the middle of an arm's outer part: 38.08 at that size,
        // so the highlight runs from 20.16 to the edge at 56 and leaves the central square free.
        const double out = (arm + side) / 2;
        // There are always as many shapes, so that a press changes a colour and builds nothing.
        add({centre.x + way.x * out - width / 2, centre.y + way.y * out - height / 2, width,
             height},
            std::min(width, height) * BAR_CORNER, held ? FILL_PRESSED : NOTHING, 0);
    }
    for (const auto& [group, button] : VellTouchLayout::GROUP_BUTTONS) {
        const bool face = button == Button::A || button == Button::B;
        add_button(group, VellButton::action(button), std::string(VellButton::label(button)),
                   face ? FACE_LABEL / 2 : PILL_LABEL);
    }
    for (const std::string& action : layout_->mod_groups()) {
        add_button(action, action, layout_->mod_label(action), PILL_LABEL);
    }
    if (editing_) {
        for (const std::string& group : groups()) {
            // Outlines the full rectangle that touch() tests, which for the cross includes its
            // empty corners.
            add(layout_->group_rect(group, active, orientation()), 0, NOTHING, BORDER_WIDTH);
            shapes.back().border = tinted(EDIT_TINT);
        }
    }
    return shapes;
}

} // namespace tavrel
