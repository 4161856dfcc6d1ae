#pragma once

#include <array>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/record.h"
#include "game/core/screen_frame.h"
#include "game/input/button.h"

namespace tavrel {

enum class Orientation { PORTRAIT, LANDSCAPE };

/// Where the on-screen controls sit, upright and sideways, how large and how opaque they are.
///
/// Controls move in groups: the cross "pad", the four buttons, and one group for each mod control,
/// named by its action. Sizes and positions are in points, which do not depend on the display's
/// density; an anchor is a group's centre as fractions of the area that the controls are given.
/// Every `placing` names an arrangement to use in place of the one that fits the area's shape.
class VellTouchLayout {
public:
    static constexpr std::string_view GROUP_PAD = "pad", GROUP_A = "a", GROUP_B = "b";
    static constexpr std::string_view GROUP_START = "start", GROUP_SELECT = "select";
    static constexpr std::array GROUPS = {GROUP_PAD, GROUP_A, GROUP_B, GROUP_START, GROUP_SELECT};

    struct GroupButton {
        std::string_view group;
        Button button;
    };
    static constexpr std::array<GroupButton, 4> GROUP_BUTTONS = {{{GROUP_A, Button::A},
                                                                  {GROUP_B, Button::B},
                                                                  {GROUP_START, Button::START},
                                                                  {GROUP_SELECT, Button::SELECT}}};

    static constexpr double MIN_SCALE = 0.6, MAX_SCALE = 1.8, DEFAULT_SCALE = 1.0;
    static constexpr double MIN_OPACITY = 0.2, MAX_OPACITY = 1.0, DEFAULT_OPACITY = 0.65;

    struct ModButton {
        std::string action;
        std::string label;
        bool operator==(const ModButton&) const = default;
    };

    double scale = DEFAULT_SCALE;
    double opacity = DEFAULT_OPACITY;
    std::vector<ModButton> mod_buttons; ///< filled in by the input runtime; never stored
    bool mod_buttons_shown = false;

    /// A square area counts as landscape.
    static Orientation orientation_of(SizeF size);

    PointF anchor(Orientation orientation, std::string_view group) const;

    /// The groups of the mod controls that are shown, in their order.
    std::vector<std::string> mod_groups() const;
    std::string mod_label(std::string_view action) const;

    SizeF group_size(std::string_view group) const;

    /// A group that fits is kept inside the area.
    RectF group_rect(std::string_view group, const RectF& area,
                     std::optional<Orientation> placing = {}) const;

    /// What lies under a point. The cross wins over the buttons, and these over mod controls; the
    /// middle of the cross and diagonals outside it press nothing.
    Button direction_at(PointF point, const RectF& area,
                        std::optional<Orientation> placing = {}) const;
    Button button_at(PointF point, const RectF& area,
                     std::optional<Orientation> placing = {}) const;
    std::string mod_action_at(PointF point, const RectF& area,
                              std::optional<Orientation> placing = {}) const;

    /// Moves a group that is on the screen, in one arrangement, as far as the area's edge.
    void set_anchor(Orientation orientation, std::string_view group, PointF centre, SizeF area);

    Record to_dict() const;
    static VellTouchLayout parse(const Value& stored); ///< always a layout

    /// Whether it would be stored as a new layout is.
    bool is_default() const;

private:
    std::array<std::map<std::string, PointF, std::less<>>, 2> anchors_; ///< those that were moved
};

} // namespace tavrel
