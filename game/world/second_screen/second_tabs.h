#pragma once

#include <string>
#include <vector>

#include "game/core/screen_frame.h"
#include "game/world/menus/start/start_rows.h"

namespace tavrel {

struct Overworld;

/// A tab of the second display, and the page to which it leads.
struct SecondTab {
    using Page = SecondPage;
    Page page = Page::PLAYER;
    std::string label;
    bool operator==(const SecondTab&) const = default;
};

/// What the START menu would offer now, as far as there is something to look at, and the town map
/// where the player carries it.
std::vector<SecondTab> second_tabs(const Overworld& world);

bool has_town_map_tab(const Overworld& world);

/// The little picture on a tab; without one its label stands there.
Layer second_tab_icon(const Overworld& world, SecondTab::Page page);

} // namespace tavrel
