#pragma once

#include <functional>
#include <map>
#include <span>
#include <vector>

#include "game/core/screen_frame.h"
#include "game/input/button.h"
#include "game/input/input_device.h"

namespace tavrel {

/// Names a control; whoever lays out the window chooses the pointer.
using ControlId = const void*;

/// One control of the window with what lies in it, as it stands at this moment.
struct FocusControl {
    ControlId id = nullptr;
    RectF area; ///< in the window
    bool visible = true;
    bool focusable = false; ///< takes the focus from keys and pointer, and is not disabled
    bool scroll_pane = false;
    bool modal = false; ///< while it is visible, navigation stays inside
    bool aside = false; ///< navigation leaves it out, with all that lies in it
    std::vector<FocusControl> children;
};

/// A control that the focus can go to.
struct FocusTarget {
    ControlId id = nullptr;
    RectF area;
    ControlId pane = nullptr; ///< the scroll pane it is or lies in
};

/// The controls below `root` that take the focus, parents first. A scroll pane hands it on to what
/// it holds, and takes it only when that is nothing.
std::vector<FocusTarget> focusable_controls(const FocusControl& root);

/// The control that the eye finds next in a direction, or null. What lies straight ahead in the
/// same pane comes before everything else; what is not straight ahead must lie within a cone.
ControlId spatial_neighbour(const FocusTarget& current, Button direction,
                            std::span<const FocusTarget> targets);

/// The window, as the guard needs it.
class FocusWindow {
public:
    virtual ~FocusWindow() = default;
    virtual FocusControl controls() const = 0; ///< all of them; only asked for when needed
    virtual ControlId focused() const = 0;     ///< null for none
    virtual void focus(ControlId control) = 0;
};

/// Keyboard and pad navigation by position, for one part of a window.
///
/// It looks at the window only when it is asked to: call refresh() when the page has changed, a
/// dialog came or went, or another device is in use, and move_focus() for a direction that nobody
/// else has used.
class Gen2FocusGuard {
public:
    Gen2FocusGuard(FocusWindow& window, ControlId root) : window_(window), root_(root) {}

    /// Where to land when the focus has to be placed, if it can take it.
    ControlId preferred = nullptr;

    /// Where to go from a control that has no neighbour in a direction. Not asked while a modal
    /// control is open.
    std::map<Button, std::function<ControlId(ControlId)>> edge_targets;

    /// Places the focus if it is nowhere, or outside an open modal control. A pointer in use is
    /// left alone.
    void refresh(DeviceKind device);

    /// Moves one step, or lands if the focus was elsewhere; whether the press was used.
    bool move_focus(Button direction, DeviceKind device);

private:
    FocusWindow& window_;
    ControlId root_;
};

} // namespace tavrel
