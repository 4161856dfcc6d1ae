#pragma once

#include <map>
#include <string>
#include <vector>

#include "game/core/picture.h"
#include "game/core/signal.h"
#include "game/input/touch_controls.h"

namespace tavrel {

/// The drawn handheld controls of a touchscreen: turns touches into presses, or in edit mode lets
/// the user drag the groups to new places.
///
/// It is a plain object. Whoever shows it says where it lies, forwards events and paints shapes().
/// A pad registers when it is made and is shown and touched only while it is the active one.
class Gen2TouchPad {
public:
    /// Where the pad lies, all in the window's units.
    struct Place {
        RectF pad;                                       ///< in the window
        SizeF window;                                    ///< its visible size
        double left = 0, top = 0, right = 0, bottom = 0; ///< what notches and system bars cover
        double point_scale = 1;                          ///< units for one point
        bool operator==(const Place&) const = default;
    };

    /// Something to paint, in the pad's own units. A border of no width is none.
    struct Shape {
        RectF area;
        double corner = 0; ///< radius
        Color fill;
        Color border;
        double border_width = 0;
        std::string label; ///< centred
        double label_size = 0;
        Color label_color;
    };

    explicit Gen2TouchPad(TouchControls& controls);
    ~Gen2TouchPad();
    Gen2TouchPad(const Gen2TouchPad&) = delete;
    Gen2TouchPad& operator=(const Gen2TouchPad&) = delete;

    /// Uses a layout of its own instead of the live one. It must outlive the pad.
    void set_layout(VellTouchLayout& layout);
    VellTouchLayout& layout() const { return *layout_; }

    void set_place(const Place& place);
    const Place& place() const { return place_; }
    void set_edit_mode(bool on);
    bool is_editing() const { return editing_; }

    bool is_active() const { return controls_.active_touch_pad() == this; }
    bool visible() const;

    /// Whether the pad used the event. Mice count in edit mode only.
    bool handle_event(const InputEvent& event);

    /// Forgets every finger and lets go what it held: also when the program loses the focus.
    void release_all();

    /// The part of the pad that nothing covers, in points.
    RectF area() const;

    /// The arrangement follows the window's shape, not the pad's.
    Orientation orientation() const;

    /// What lies under a point of the pad's own units.
    Button button_at(PointF point) const;
    std::string action_at(PointF point) const;

    std::vector<Shape> shapes() const;

    /// The shapes have changed, or visible() has.
    Signal<> redraw;

private:
    PointF in_points(PointF point) const;
    std::vector<std::string> groups() const;
    bool touch(int finger, bool pressed, PointF point);
    bool move(int finger, PointF point);
    void update_held();
    void settle();

    TouchControls& controls_;
    VellTouchLayout* layout_;
    Place place_;
    bool editing_ = false;
    std::map<int, std::string> fingers_; ///< the action that each one holds
    std::map<std::string, int> held_;    ///< how many fingers hold an action
    std::string dragged_;                ///< group, in edit mode
    int drag_finger_ = 0;
    PointF drag_offset_; ///< from the group's centre to where it was grabbed, in points
    Connection changed_;
};

} // namespace tavrel
