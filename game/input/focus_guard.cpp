/*
 * Moves the focus by position, working on a snapshot of the window. Navigation is confined to the
 * modal control on top, or else to the guarded part. A move lists what can take the focus there,
 * scores it against the current control, and asks the edge targets only when nothing was found and
 * no modal control is open. With the focus elsewhere, a move goes through refresh(), which lands
 * on the preferred control or the first one listed.
 */
#include "game/input/focus_guard.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "game/input/vell_button.h"

namespace tavrel {

namespace {

constexpr double CONE = 2.0; // sideways units allowed for each one forward
constexpr double SIDEWAYS_WEIGHT = 2.5;
constexpr double LEAST_GAP = 1.0;

/// Adds what takes the focus below a control; whether there was anything.
bool collect(const FocusControl& control, ControlId pane, std::vector<FocusTarget>& targets) {
    if (!control.visible || control.aside) {
        return false;
    }
    if (control.scroll_pane) {
        pane = control.id;
    }
    // Remembers where this control went, because its children are appended behind it and it may
    // have to be taken out again.
    const std::size_t place = targets.size();
    if (control.focusable) {
        targets.push_back({control.id, control.area, pane});
    }
    bool inside = false;
    for (const FocusControl& child : control.children) {
        inside |= collect(child, pane, targets);
    }
    // Only the pane's own entry goes; the children behind it stay. A pane without focusable
    // content keeps its entry.
    if (inside && control.focusable && control.scroll_pane) {
        targets.erase(targets.begin() + static_cast<std::ptrdiff_t>(place));
    }
    return inside || control.focusable;
}

/// The control with that id, if it is visible with all that it lies in.
const FocusControl* find_visible(const FocusControl& control, ControlId id) {
    if (!control.visible || id == nullptr) {
        return nullptr;
    }
    if (control.id == id) {
        return &control;
    }
    for (const FocusControl& child : control.children) {
        if (const FocusControl* found = find_visible(child, id)) {
            return found;
        }
    }
    return nullptr;
}

/// The modal control drawn on top, or null.
const FocusControl* top_modal(const FocusControl& control) {
    if (!control.visible) {
        return nullptr;
    }
    // Later children are drawn over earlier ones, so the search runs backwards. Children also come
    // before their parent: a modal control nested in another one wins.
    for (auto child = control.children.rbegin(); child != control.children.rend(); ++child) {
        if (const FocusControl* found = top_modal(*child)) {
            return found;
        }
    }
    return control.modal ? &control : nullptr;
}

/// The window at one moment, and the part of it that navigation is confined to.
struct Look {
    Look(const FocusWindow& window, ControlId guarded) : controls(window.controls()) {
        // Both pointers lead into this object's own copy of the controls, so they are valid only
        // as long as it lives.
        modal = top_modal(controls);
        root = modal ? modal : find_visible(controls, guarded);
    }

    bool inside(ControlId id) const { return root && find_visible(*root, id); }
    bool can_take(ControlId id) const {
        const FocusControl* control = find_visible(controls, id);
        return control && control->focusable;
    }

    FocusControl controls;
    const FocusControl* modal = nullptr;
    const FocusControl* root = nullptr;
};

ControlId landing(const Look& look, ControlId preferred) {
    if (look.can_take(preferred)) {
        return preferred;
    }
    const std::vector<FocusTarget> targets = focusable_controls(*look.root);
    return targets.empty() ? nullptr : targets.front().id;
}

} // namespace

std::vector<FocusTarget> focusable_controls(const FocusControl& root) {
    std::vector<FocusTarget> targets;
    if (root.visible && !root.aside) {
        for (const FocusControl& child : root.children) {
            collect(child, root.scroll_pane ? root.id : nullptr, targets);
        }
    }
    return targets;
}

ControlId spatial_neighbour(const FocusTarget& current, Button direction,
                            std::span<const FocusTarget> targets) {
    const Point way = VellButton::vector(direction);
    const RectF& here = current.area;
    const PointF origin = here.centre();
    ControlId best = nullptr;
    bool best_lined_up = false;
    double best_score = std::numeric_limits<double>::infinity();
    for (const FocusTarget& target : targets) {
        if (target.id == current.id) {
            continue;
        }
        const RectF& there = target.area;
        // Distance between the facing edges, not the centres. Going down from y 10 with height 20
        // to a control at y 34 gives 34 - 30 = 4; a control behind gives a negative gap.
        const double gap = way.y > 0   ? there.y - (here.y + here.height)
                           : way.y < 0 ? here.y - (there.y + there.height)
                           : way.x > 0 ? there.x - (here.x + here.width)
                                       : here.x - (there.x + there.width);
        if (gap <= LEAST_GAP) {
            continue;
        }
        const double x = there.centre().x - origin.x;
        const double y = there.centre().y - origin.y;
        const double forward = x * way.x + y * way.y;
        const double sideways = std::abs(way.x != 0 ? y : x);
        const bool spans_meet =
            way.x != 0 ? here.y < there.y + there.height && there.y < here.y + here.height
                       : here.x < there.x + there.width && there.x < here.x + here.width;
        // Without a known pane, overlap alone counts. Overlap in a different pane still escapes
        // the cone test below.
        const bool lined_up =
            spans_meet && (current.pane == nullptr || target.pane == current.pane);
        // A target 30 units ahead may be up to 60 off to the side.
        if (!spans_meet && sideways > CONE * forward) {
            continue;
        }
        const double score = forward + SIDEWAYS_WEIGHT * sideways;
        // Being lined up outranks a lower score; between equals in that, the lower score wins and
        // a tie keeps the one listed first.
        if (lined_up != best_lined_up ? lined_up : score < best_score) {
            best = target.id;
            best_lined_up = lined_up;
            best_score = score;
        }
    }
    return best;
}

void Gen2FocusGuard::refresh(DeviceKind device) {
    if (VellInputDevice::is_pointer(device)) {
        return;
    }
    const Look look(window_, root_);
    const ControlId focused = window_.focused();
    // Without a modal control, focus anywhere in the window is left as it is, even outside the
    // guarded part.
    if (!look.root || (focused != nullptr && (!look.modal || look.inside(focused)))) {
        return;
    }
    if (const ControlId target = landing(look, preferred)) {
        window_.focus(target);
    }
}

bool Gen2FocusGuard::move_focus(Button direction, DeviceKind device) {
    const Look look(window_, root_);
    if (!look.root || !VellButton::is_direction(direction)) {
        return false;
    }
    const ControlId focused = window_.focused();
    if (!look.inside(focused)) {
        refresh(device);
        return look.inside(window_.focused());
    }
    const std::vector<FocusTarget> targets = focusable_controls(*look.root);
    const auto listed = std::ranges::find(targets, focused, &FocusTarget::id);
    // The focused control may be missing from the list, such as a scroll pane that hands the focus
    // on. It then starts with no pane.
    const FocusTarget current = listed != targets.end()
                                    ? *listed
                                    : FocusTarget{focused, find_visible(*look.root, focused)->area};
    ControlId next = spatial_neighbour(current, direction, targets);
    if (next == nullptr && !look.modal) {
        if (const auto edge = edge_targets.find(direction); edge != edge_targets.end()) {
            next = edge->second(focused);
            // The callback may name a control that is hidden or disabled by now; that counts as no
            // neighbour.
            next = look.can_take(next) ? next : nullptr;
        }
    }
    if (next == nullptr || next == focused) {
        return false;
    }
    window_.focus(next);
    return true;
}

} // namespace tavrel
