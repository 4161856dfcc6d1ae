#include "game/world/second_screen/second_tabs.h"

#include "game/render/menu/party_page.h"
#include "game/world/menus/start/start_rows.h"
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
    return item > 0 && world.state->item_quantity(item) > 0;
}

std::vector<SecondTab> second_tabs(const Overworld& world) {
    using Item = Gen2WorldStartMenu::Item;
    std::vector<SecondTab> tabs;
    for (Gen2WorldStartMenu::Row& row :
         Gen2WorldStartMenu::rows(Gen2WorldStartMenu::facts_of(world))) {
        switch (row.item) {
            case Item::VELLDEX:
                tabs.push_back({Page::VELLDEX, std::move(row.label)});
                break;
            case Item::MIRELK:
                tabs.push_back({Page::PARTY, std::move(row.label)});
                break;
            case Item::PACK:
                tabs.push_back({Page::PACK, std::move(row.label)});
                if (has_town_map_tab(world)) {
                    tabs.push_back({Page::TOWN_MAP, "TOWN MAP"});
                }
                break;
            case Item::VELLGEAR:
                tabs.push_back({Page::VELLGEAR, std::move(row.label)});
                break;
            case Item::PLAYER:
                tabs.push_back({Page::PLAYER, std::move(row.label)});
                break;
            default:
                break;
        }
    }
    return tabs;
}

Layer second_tab_icon(const Overworld& world, Page page) {
    return page == Page::PARTY ? party_icon(world) : SecondHabits::of(world.data).icon(world, page);
}

} // namespace tavrel
