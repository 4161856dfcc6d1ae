/*
 * Builds the tab list of the second display from the START menu's rows, in their order, leaving
 * out rows that lead to no page. The list is built anew at each call, and the icon of a tab is
 * asked for separately, by its page.
 */
#include "game/world/second_screen/second_tabs.h"

#include "game/render/menu/party_page.h"
#include "game/world/overworld/overworld.h"
#include "game/world/second_screen/second_habits.h"
#include "game/world/state/party_summary.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

using Page = SecondTab::Page;

Layer party_icon(const Overworld& world) {
    if (!world.party || world.party->members.empty()) {
        return {};
    }
    const PartySummary::Member& lead = world.party->members.front();
    const auto picture = Gen2PartyPage::icon(world.data, lead.species, lead.egg);
    return picture ? Layer{share(*picture)} : Layer();
}

} // namespace

bool has_town_map_tab(const Overworld& world) {
    const int item = SecondHabits::of(world.data).town_map_item;
    // An item number of 0 or less counts as no town map, and then the quantity is not asked for.
    return item > 0 && world.state->item_quantity(item) > 0;
}

std::vector<SecondTab> second_tabs(const Overworld& world) {
    std::vector<SecondTab> tabs;
    for (auto& listed : Gen2WorldStartMenu::rows(Gen2WorldStartMenu::facts_of(world))) {
        const auto page = listed.row ? listed.row->page.value : std::nullopt;
        if (!page) {
            continue;
        }
        tabs.push_back({*page, std::move(listed.label)});
        // The town map is added right behind the pack, so a menu without a pack row gets no such
        // tab from here.
        if (page == Page::PACK && has_town_map_tab(world)) {
            tabs.push_back({Page::TOWN_MAP, "TOWN MAP"});
        }
    }
    return tabs;
}

Layer second_tab_icon(const Overworld& world, Page page) {
    return page == Page::PARTY ? party_icon(world) : SecondHabits::of(world.data).icon(world, page);
}

} // namespace tavrel
