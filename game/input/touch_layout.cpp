/*
 * Turns a group's name and an area into a rectangle, and a point back into the button or mod
 * action under it. Placing starts at anchor(), which takes a moved position or else a default;
 * group_rect() applies that share to the area and adds the scaled size, and the hit tests ask
 * those rectangles in a fixed order. set_anchor() and parse() fill anchors_, which to_dict()
 * writes out together with the defaults. Default places of mod groups follow from their position
 * in mod_buttons, so they can shift when that list changes.
 */
#include "game/input/touch_layout.h"

#include <algorithm>
#include <cmath>

namespace tavrel {

namespace {

constexpr double PAD_SIZE = 112;
constexpr double FACE_DIAMETER = 56;
constexpr SizeF MENU_SIZE{80, 40}; // START, SELECT and mod controls
constexpr double PAD_CENTRE_DEAD = 0.22;
constexpr double DIAGONAL_ROUNDING = 1e-5;

// Also the keys of the stored anchors, in to_dict() and parse() alike; with another spelling,
// positions stored before would not be found.
constexpr std::string_view ORIENTATIONS[] = {"portrait", "landscape"}; // by Orientation

struct DefaultAnchor {
    std::string_view group;
    PointF at[2]; // by Orientation
};

// clang-format off
constexpr DefaultAnchor DEFAULT_ANCHORS[] = {
    {VellTouchLayout::GROUP_PAD,    {{0.24, 0.5},  {0.12, 0.55}}},
    {VellTouchLayout::GROUP_B,      {{0.86, 0.43}, {0.93, 0.48}}},
    {VellTouchLayout::GROUP_A,      {{0.68, 0.57}, {0.79, 0.62}}},
    {VellTouchLayout::GROUP_SELECT, {{0.38, 0.88}, {0.05, 0.9}}},
    {VellTouchLayout::GROUP_START,  {{0.62, 0.88}, {0.95, 0.9}}},
};
// clang-format on

/// Where two of them once lay sideways, over the texts of a game on a display of 4 to 3. Layouts
/// are stored whole, so that this tells who never moved them.
constexpr std::pair<std::string_view, PointF> FORMER_ANCHORS[] = {
    {VellTouchLayout::GROUP_SELECT, {0.12, 0.9}},
    {VellTouchLayout::GROUP_START, {0.88, 0.9}},
};

/// Upright up to three mods' buttons stand in a row above the others. More have a second row, then
/// the corners beside SELECT and START, and at last the middle.
PointF upright_mod_anchor(std::size_t place, std::size_t count) {
    constexpr std::size_t ROW = 3, CORNERS = 2 * ROW, MIDDLE = CORNERS + 2;
    if (place < CORNERS) {
        // One less than the number of buttons in this row, which centres it. Of five, the first
        // three stand at 0.25, 0.5 and 0.75, and the other two at 0.375 and 0.625.
        const double beside = double(std::min(count - place / ROW * ROW, ROW)) - 1;
        const double y = count <= ROW ? 0.14 : place < ROW ? 0.07 : 0.215;
        return {0.5 + 0.25 * (double(place % ROW) - beside / 2), y};
    }
    // The corner anchors lie on the very edge, 0 and 1; group_rect() then moves the button inwards
    // by half its width.
    return place < MIDDLE ? PointF{place == CORNERS ? 0.0 : 1.0, 0.88}
                          : PointF{0.5, std::min(0.37 + 0.12 * double(place - MIDDLE), 1.0)};
}

/// Sideways two fit above the cross and two above B, and further ones beside these.
PointF sideways_mod_anchor(std::size_t place) {
    constexpr double COLUMN = 0.142, ROW = 0.125;
    // Four places make one step inwards: places 0 to 3 use 0.12 and its mirror 0.88, places 4 to 7
    // use 0.262 and 0.738. The cap at 0.5 keeps the two sides from crossing.
    const double x = std::min(0.12 + COLUMN * double(place / 4), 0.5);
    return {place % 4 < 2 ? x : 1 - x, 0.14 + ROW * double(place % 2)};
}

// A and B were once one group, "face", this far apart on a screen of this size.
constexpr std::string_view GROUP_FACE = "face";
constexpr double FACE_SPACING = 68;
constexpr SizeF MIGRATION_AREA{390, 844};

double kept_on_screen(double share) {
    return std::clamp(share, 0.0, 1.0);
}

PointF kept_on_screen(double x, double y) {
    return {kept_on_screen(x), kept_on_screen(y)};
}

/// The centre of a group on one axis, moved so that the group lies inside where it fits.
double kept_inside(double centre, double size, double from, double length) {
    // The size is tested first because std::clamp needs its lower bound not to exceed the upper
    // one. In a length of 100 from 0, a size of 80 moves a centre at 5 to 40.
    return length >= size ? std::clamp(centre, from + size / 2, from + length - size / 2) : centre;
}

} // namespace

Orientation VellTouchLayout::orientation_of(SizeF size) {
    return size.width >= size.height ? Orientation::LANDSCAPE : Orientation::PORTRAIT;
}

PointF VellTouchLayout::anchor(Orientation orientation, std::string_view group) const {
    const int turned = static_cast<int>(orientation);
    // A moved position wins over both kinds of default, also for a mod group whose button is not
    // in the list now.
    if (const auto moved = anchors_[turned].find(group); moved != anchors_[turned].end()) {
        return moved->second;
    }
    for (const DefaultAnchor& row : DEFAULT_ANCHORS) {
        if (row.group == group) {
            return row.at[turned];
        }
    }
    const auto mod = std::ranges::find(mod_buttons, group, &ModButton::action);
    const std::size_t place =
        mod == mod_buttons.end() ? 0 : static_cast<std::size_t>(mod - mod_buttons.begin());
    // An unknown name is treated as place 0. The count is at least 1 so that with no mod buttons
    // the row is still centred at 0.5; a count of 0 would give 0.625.
    return orientation == Orientation::PORTRAIT
               ? upright_mod_anchor(place, std::max<std::size_t>(mod_buttons.size(), 1))
               : sideways_mod_anchor(place);
}

std::vector<std::string> VellTouchLayout::mod_groups() const {
    std::vector<std::string> groups;
    if (mod_buttons_shown) {
        for (const ModButton& button : mod_buttons) {
            groups.push_back(button.action);
        }
    }
    return groups;
}

std::string VellTouchLayout::mod_label(std::string_view action) const {
    const auto found = std::ranges::find(mod_buttons, action, &ModButton::action);
    return found == mod_buttons.end() ? "" : found->label;
}

// A name that is not on the screen gets a size of zero, which set_anchor() uses to refuse the
// move. Mod groups count here only while they are shown.
SizeF VellTouchLayout::group_size(std::string_view group) const {
    SizeF size;
    if (group == GROUP_PAD) {
        size = {PAD_SIZE, PAD_SIZE};
    } else if (group == GROUP_A || group == GROUP_B) {
        size = {FACE_DIAMETER, FACE_DIAMETER};
    } else if (group == GROUP_START || group == GROUP_SELECT ||
               (mod_buttons_shown &&
                std::ranges::find(mod_buttons, group, &ModButton::action) != mod_buttons.end())) {
        size = MENU_SIZE;
    }
    return {size.width * scale, size.height * scale};
}

RectF VellTouchLayout::group_rect(std::string_view group, const RectF& area,
                                  std::optional<Orientation> placing) const {
    const PointF at = anchor(placing.value_or(orientation_of({area.width, area.height})), group);
    const SizeF size = group_size(group);
    // Sideways, SELECT at 0.05 of 640 points would have its centre at 32; half of its 80 points is
    // 40, so it moves to 40. The stored anchor stays as it was.
    const double x = kept_inside(area.x + at.x * area.width, size.width, area.x, area.width);
    const double y = kept_inside(area.y + at.y * area.height, size.height, area.y, area.height);
    return {x - size.width / 2, y - size.height / 2, size.width, size.height};
}

Button VellTouchLayout::direction_at(PointF point, const RectF& area,
                                     std::optional<Orientation> placing) const {
    const RectF pad = group_rect(GROUP_PAD, area, placing);
    if (!pad.contains(point)) {
        return Button::NONE;
    }
    const PointF centre = pad.centre();
    // Both axes now run from -1 to 1 across the cross, so the tests below hold at any scale.
    const double x = (point.x - centre.x) / (pad.width / 2);
    const double y = (point.y - centre.y) / (pad.height / 2);
    if (std::hypot(x, y) < PAD_CENTRE_DEAD) {
        return Button::NONE;
    }
    // A diagonal goes to the horizontal direction, and the small allowance keeps rounding from
    // tipping it over: (0.5, 0.500001) is still RIGHT. x cannot be 0 here, as the dead centre has
    // already been ruled out.
    if (std::abs(x) >= std::abs(y) - DIAGONAL_ROUNDING) {
        return x > 0 ? Button::RIGHT : Button::LEFT;
    }
    return y > 0 ? Button::DOWN : Button::UP;
}

Button VellTouchLayout::button_at(PointF point, const RectF& area,
                                  std::optional<Orientation> placing) const {
    // NONE from the dead centre does not end the search, so a button that was moved over the
    // middle of the cross can still be hit there.
    if (const Button direction = direction_at(point, area, placing); direction != Button::NONE) {
        return direction;
    }
    for (const auto& [group, button] : GROUP_BUTTONS) {
        if (group_rect(group, area, placing).contains(point)) {
            return button;
        }
    }
    return Button::NONE;
}

std::string VellTouchLayout::mod_action_at(PointF point, const RectF& area,
                                           std::optional<Orientation> placing) const {
    for (const std::string& group : mod_groups()) {
        if (group_rect(group, area, placing).contains(point)) {
            return group;
        }
    }
    return {};
}

void VellTouchLayout::set_anchor(Orientation orientation, std::string_view group, PointF centre,
                                 SizeF area) {
    const SizeF size = group_size(group); // none for what is not on the screen
    // Zero sizes must stop here, as the area's sides are divisors below.
    if (size.width <= 0 || area.width <= 0 || area.height <= 0) {
        return;
    }
    // A group larger than the area stays in its middle.
    const double x = std::min(size.width / 2 / area.width, 0.5);
    // For a cross of 112 points in an area 80 high, 56 / 80 = 0.7 is cut to 0.5. Both bounds of
    // the clamp are then 0.5 and never change places.
    const double y = std::min(size.height / 2 / area.height, 0.5);
    anchors_[static_cast<int>(orientation)].insert_or_assign(
        std::string(group), PointF{std::clamp(centre.x, x, 1 - x), std::clamp(centre.y, y, 1 - y)});
}

Record VellTouchLayout::to_dict() const {
    Record row{{"scale", scale}, {"opacity", opacity}, {"mod_buttons_shown", mod_buttons_shown}};
    for (const Orientation orientation : {Orientation::PORTRAIT, Orientation::LANDSCAPE}) {
        const int turned = static_cast<int>(orientation);
        Record anchors;
        const auto add = [&](std::string_view group) {
            const PointF at = anchor(orientation, group);
            anchors[group] = List{at.x, at.y};
        };
        std::ranges::for_each(GROUPS, add);
        // Adds moved mod groups, even those whose button is absent, so that their places survive a
        // save. Names already added from GROUPS just get the same value again.
        for (const auto& [group, at] : anchors_[turned]) {
            add(group);
        }
        row[ORIENTATIONS[turned]] = std::move(anchors);
    }
    return row;
}

VellTouchLayout VellTouchLayout::parse(const Value& stored) {
    const Record& row = as_record(stored);
    VellTouchLayout layout;
    layout.scale = std::clamp(real_of(row, "scale", DEFAULT_SCALE), MIN_SCALE, MAX_SCALE);
    layout.opacity = std::clamp(real_of(row, "opacity", DEFAULT_OPACITY), MIN_OPACITY, MAX_OPACITY);
    layout.mod_buttons_shown = flag_of(row, "mod_buttons_shown");
    for (std::size_t turned = 0; turned < layout.anchors_.size(); ++turned) {
        const Record& stored_anchors = record_of(row, ORIENTATIONS[turned]);
        auto& anchors = layout.anchors_[turned];
        for (const auto& [group, value] : stored_anchors) {
            // An entry that is not a pair is skipped, which leaves that group at its default.
            if (const List& pair = as_list(value); pair.size() == 2) {
                anchors[group] = kept_on_screen(as_real(pair[0]), as_real(pair[1]));
            }
        }
        if (static_cast<Orientation>(turned) == Orientation::LANDSCAPE) {
            for (const auto& [group, at] : FORMER_ANCHORS) {
                // Only an exact match is dropped, so a group moved even slightly stays put. With
                // the entry gone, anchor() falls back to the present default.
                if (const auto found = anchors.find(group);
                    found != anchors.end() && found->second == at) {
                    anchors.erase(found);
                }
            }
        }
        // The old group is removed in either case, or to_dict() would keep writing it. It is split
        // only where neither A nor B was stored, so it never overrides newer positions.
        if (const auto found = anchors.find(GROUP_FACE); found != anchors.end()) {
            const PointF face = found->second;
            anchors.erase(found);
            if (!has(stored_anchors, GROUP_A) && !has(stored_anchors, GROUP_B)) {
                const double x = FACE_SPACING / 2 / MIGRATION_AREA.width;
                const double y = FACE_SPACING / 2 / MIGRATION_AREA.height;
                // Half the spacing is 34 points, or 0.087 across and 0.040 down: a face at (0.77,
                // 0.5) puts B at about (0.857, 0.46) and A at (0.683, 0.54).
                anchors[std::string(GROUP_B)] = kept_on_screen(face.x + x, face.y - y);
                anchors[std::string(GROUP_A)] = kept_on_screen(face.x - x, face.y + y);
            }
        }
    }
    return layout;
}

bool VellTouchLayout::is_default() const {
    // Compares what would be stored, so a group dragged back to its exact default counts as
    // unmoved. The list of mod buttons does not matter, but a moved mod group does, as it adds an
    // entry.
    return to_dict() == VellTouchLayout().to_dict();
}

} // namespace tavrel
