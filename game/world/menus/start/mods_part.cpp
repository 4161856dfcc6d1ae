/*
 * Two lists for the START menu: one walks through the categories of mod settings, the other edits
 * a single mod and is opened from the first. Neither keeps its rows; they are asked of the mods
 * again for each press and each drawing, so a change shows at once. The position in the categories
 * lives in a `Place` owned by the caller and outlasts the part, while the cursor within one mod
 * starts at 0 each time.
 */
#include "game/world/menus/start/mods_part.h"

#include <algorithm>

#include "game/core/mod_hooks.h"
#include "game/core/mods/mod_views.h"
#include "game/input/vell_button.h"
#include "game/world/menus/menu_screen.h"

namespace tavrel {
namespace {

using Option = Gen2StartMenuPage::Option;

/// As many rows as fit, with the cursor among them.
Layer options_around(const Gen2StartMenuPage& page, const std::vector<Option>& rows, int cursor,
                     int most) {
    const int count = static_cast<int>(rows.size());
    // The list scrolls only once the cursor passes the last visible row, and then the cursor stays
    // on that row. With 12 rows, 8 visible and the cursor on 9, the first is 2 and the cursor is
    // drawn at 7. With the cursor on 3 the first is 0.
    const int first = std::clamp(cursor - most + 1, 0, std::max(count - most, 0));
    return page.options(std::span(rows).subspan(first, std::min(most, count - first)),
                        cursor - first);
}

int moved(int cursor, int step, std::size_t rows) {
    const int count = static_cast<int>(rows);
    // Adding `count` keeps the left side from going negative, as % would keep the sign: from 0 a
    // step of -1 among 5 rows gives 4. An empty list must not reach the division.
    return count == 0 ? 0 : (cursor + step + count) % count;
}

} // namespace

ModsPart::ModsPart(MenuScreen& menu, const Gen2StartMenuPage& page, Place& place)
    : MenuPart(menu), page_(page), place_(place) {
    // It begins at the top, on the category that was open last.
    if (!place.trail.empty()) {
        // The front of the trail is the row chosen in the topmost list, however deep the player
        // was.
        place.cursor = place.trail.front();
    }
    place.path.clear();
    place.trail.clear();
    // Must follow the clearing of the path, since `rows` reads it. The remembered row may be gone
    // by now, so the cursor is brought back into the list, or to 0 if that is empty.
    place.cursor = std::clamp(place.cursor, 0, std::max(static_cast<int>(rows().size()) - 1, 0));
}

// A single view is no choice, so it does not count; `rows` leaves out its VIEW row by the same
// test.
bool ModsPart::has_rows(ModHooks& mods) {
    return !mods.settings().option_mod_ids().empty() || mods.views().view_ids().size() > 1;
}

std::vector<ModsPart::Row> ModsPart::rows() const {
    ModHooks& mods = menu().game().services.mods;
    std::vector<Row> rows;
    // The view is offered in the topmost list only.
    if (place_.path.empty() && mods.views().view_ids().size() > 1) {
        rows.push_back({Row::VIEW, "VIEW", {}});
    }
    // An entry that names no mod is a category.
    for (const ModSettings::Entry& entry : mods.settings().option_menu(place_.path)) {
        rows.push_back({entry.mod.empty() ? Row::CATEGORY : Row::MOD, entry.label, entry.mod});
    }
    return rows;
}

bool ModsPart::press(Button button) {
    if (button == Button::B) {
        go_back();
        return true;
    }
    const std::vector<Row> shown = rows();
    // Leaves before the index below, which needs at least one row. B has been dealt with already,
    // so an empty list can still be left.
    if (shown.empty()) {
        return true;
    }
    const Row row = shown[static_cast<std::size_t>(place_.cursor)];
    const Point way = VellButton::vector(button);
    if (button == Button::A) {
        choose(row);
    } else if (way.y != 0) {
        place_.cursor = moved(place_.cursor, way.y, shown.size());
    } else if (way.x != 0 && row.kind == Row::VIEW) {
        turn_view(way.x);
    }
    // START and SELECT are reported as not handled.
    return button != Button::START && button != Button::SELECT;
}

void ModsPart::turn_view(int step) {
    ModViews& views = menu().game().services.mods.views();
    const std::vector<std::string> ids = views.view_ids();
    // A selected view that is not in the list counts as the first, so a step forward from it goes
    // to the second. The list is not empty here, as the VIEW row stands only where there are two
    // or more.
    const auto selected = std::ranges::find(ids, views.selected_view());
    const int now = selected == ids.end() ? 0 : static_cast<int>(selected - ids.begin());
    views.select_view(ids[static_cast<std::size_t>(moved(now, step, ids.size()))]);
}

void ModsPart::choose(const Row& row) {
    if (row.kind == Row::MOD) {
        menu().open<ModSettingsPart>(page_, row.mod);
    } else if (row.kind == Row::CATEGORY) {
        // Trail and path grow together, one entry for each level. `go_back` takes both back
        // together and puts the cursor on the row that led down.
        place_.trail.push_back(place_.cursor);
        place_.path.push_back(row.label);
        place_.cursor = 0;
    }
}

void ModsPart::go_back() {
    // At the top there is no trail to take back, so the part itself closes, and nothing of it is
    // touched afterwards.
    if (place_.path.empty()) {
        menu().close(*this);
        return;
    }
    place_.cursor = place_.trail.back();
    place_.trail.pop_back();
    place_.path.pop_back();
}

std::vector<Layer> ModsPart::layers(const MenuOver& /*over*/) const {
    constexpr int MOST = 8;
    const ModViews& views = menu().game().services.mods.views();
    std::vector<Option> options;
    for (const Row& row : rows()) {
        options.push_back(
            {row.label, row.kind == Row::VIEW ? views.view_label(views.selected_view()) : ""});
    }
    return {options_around(page_, options, place_.cursor, MOST)};
}

ModSettingsPart::ModSettingsPart(MenuScreen& menu, const Gen2StartMenuPage& page, std::string mod)
    : MenuPart(menu), page_(page), mod_(std::move(mod)) {}

ModSettings& ModSettingsPart::settings() const {
    return menu().game().services.mods.settings();
}

bool ModSettingsPart::press(Button button) {
    if (button == Button::B) {
        menu().close(*this);
        return true;
    }
    const std::vector<ModSettings::Setting> rows = settings().options(mod_);
    if (rows.empty()) {
        return true;
    }
    // Refers into the local copy of the rows, so the key stays valid while the settings are being
    // changed.
    const ModSettings::Setting& row = rows[static_cast<std::size_t>(cursor_)];
    const bool is_button = row.kind == ModSettings::Kind::BUTTON;
    const Point way = VellButton::vector(button);
    // A works only on buttons, left and right only on the other kinds.
    if (button == Button::A && is_button) {
        settings().press_option(mod_, row.key);
    } else if (way.y != 0) {
        cursor_ = moved(cursor_, way.y, rows.size());
    } else if (way.x != 0 && !is_button) {
        settings().adjust_option(mod_, row.key, way.x);
    }
    return button != Button::START && button != Button::SELECT;
}

std::vector<Layer> ModSettingsPart::layers(const MenuOver& /*over*/) const {
    constexpr int MOST = 7;
    std::vector<Option> options;
    for (const ModSettings::Setting& row : settings().options(mod_)) {
        options.push_back({row.label, row.shown()});
    }
    return {options_around(page_, options, cursor_, MOST)};
}

} // namespace tavrel
