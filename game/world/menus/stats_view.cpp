/*
 * Gathers a stored creature into the record its stats pages are drawn from, and runs the screen
 * that leafs through them. `stats_of` does the gathering and needs no screen. `StatsView` keeps
 * the result for one party member and makes it anew in `show`, so later changes to that creature
 * do not appear until `show` runs again. `press` changes the page or the member, and `layers`
 * draws whatever the two have left current.
 */
#include "game/world/menus/stats_view.h"

#include <algorithm>

#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/item_data.h"
#include "game/data/creatures/move_data.h"
#include "game/data/creatures/type_data.h"
#include "game/data/game_data.h"
#include "game/data/world/sound_data.h"
#include "game/growth/battle_mon.h"
#include "game/growth/experience.h"
#include "game/growth/status.h"
#include "game/growth/stored_mon.h"
#include "game/input/vell_button.h"
#include "game/render/battle/bars.h"
#include "game/save/save_data.h"
#include "game/world/menus/menu_screen.h"

namespace tavrel {
namespace {

/// How far it has come on its way to the next level.
void add_experience(StatsPageMon& page, const Gen2SaveMon& mon, int growth_rate,
                    const Gen2Rules& rules) {
    page.exp = mon.exp;
    page.next_level = std::min(mon.level + 1, Gen2Experience::MAX_LEVEL);
    // At the highest level there is no next one. The distance and the bar keep the values the page
    // began with, and no span of zero is reckoned.
    if (page.next_level == mon.level) {
        return;
    }
    const int from = Gen2Experience::total_exp_at(growth_rate, mon.level, rules);
    const int to = Gen2Experience::total_exp_at(growth_rate, page.next_level, rules);
    page.exp_to_next = std::max(to - mon.exp, 0);
    // Multiplies before it divides, since whole numbers would otherwise drop to 0. From 1000 to
    // 1200 with 1050 reached, 50 parts of 200 fill a quarter of the bar. The divisor is at least
    // 1, and the clamp holds the bar in its frame if the experience does not fit the level.
    page.exp_pixels =
        std::clamp((mon.exp - from) * EXP_BAR_PIXELS / std::max(to - from, 1), 0, EXP_BAR_PIXELS);
}

} // namespace

StatsPageMon stats_of(const GameData& data, const Gen2Rules& rules, const Gen2SaveMon& mon) {
    constexpr int GLYVANE = 201;
    const Species& species = data.creatures().species(mon.species);
    StatsPageMon page;
    page.egg = mon.is_egg;
    page.species = mon.species;
    page.glyvane_form = mon.species == GLYVANE ? Gen2Stats::glyvane_letter(mon.dvs) : 0;
    page.shiny = Gen2Stats::is_shiny(mon.dvs);
    page.dex_number = mon.species;
    page.species_name = species.name;
    page.nickname = display_name(mon, data);
    page.level = mon.level;
    page.gender = BattleMon::gender_glyph(BattleMon::gender_for(data, mon.species, mon.dvs));
    page.hp = mon.hp;
    page.max_hp = max_hp(mon, data);
    // HP comes before status, so a poisoned creature without HP reads "FNT".
    page.status = mon.hp <= 0       ? "FNT"
                  : mon.status == 0 ? "OK"
                                    : std::string(Gen2Status::abbreviation(mon.status));
    page.vellrus = mon.vellrus;
    // The first type goes in because the list is empty, the second only if it differs: types 5 and
    // 5 give one name, 5 and 7 give two.
    for (const int type : species.types) {
        if (page.types.empty() || type != species.types[0]) {
            page.types.push_back(data.types().type(type).name);
        }
    }
    add_experience(page, mon, species.growth_rate, rules);
    if (mon.item > 0) {
        page.item_name = data.items().item(mon.item).name;
    }
    for (int slot = 0; slot < Gen2SaveMon::MAX_MOVES; ++slot) {
        const auto at = static_cast<std::size_t>(slot);
        // Empty slots are skipped and the list closes up, so a move's place on the page may differ
        // from its slot. Its PP are therefore taken by slot here.
        if (mon.moves[at] > 0) {
            page.moves.push_back(
                {data.moves().move(mon.moves[at]).name, mon.pp[at], max_pp(mon, data, slot)});
        }
    }
    page.ot_id = mon.ot_id;
    page.ot_name = mon.original_trainer;
    // The gender goes into bit 7, above the location: gender 1 and location 5 make 128 + 5 = 133.
    page.caught_data = mon.caught_gender << 7 | mon.caught_location;
    // `calc_stats` writes into the creature it is given, so it gets a copy. If no stats come of
    // it, the page shows default values.
    Gen2SaveMon reckoned = mon;
    calc_stats(reckoned, data);
    page.stats = reckoned.stats.value_or(StatValues{});
    // An egg's steps are read from the happiness field. It is filled in for hatched creatures too,
    // so check `egg` before using it.
    page.egg_steps = mon.happiness;
    return page;
}

// `member_` is bound to the caller's variable, which must outlive this view. `show` writes through
// it.
StatsView::StatsView(MenuScreen& menu, int& member)
    : MenuPart(menu), member_(member), pages_(Gen2StatsScreenPage::from_data(menu.data())) {
    show(member);
}

// Needs a valid index into the party. The page stays as it is, so stepping to another member keeps
// the same page open.
void StatsView::show(int member) {
    member_ = member;
    const Gen2SaveMon& mon = menu().game().save->party[static_cast<std::size_t>(member)];
    mon_ = stats_of(menu().data(), menu().host().rules, mon);
    if (!mon.is_egg) {
        menu().game().services.sound.play(menu().data().sounds().cry(mon.species));
    }
}

bool StatsView::press(Button button) {
    const int pages =
        menu().gen1() ? Gen2StatsScreenPage::GEN1_OWN_PAGES : Gen2StatsScreenPage::OWN_PAGES;
    const Point step = VellButton::vector(button);
    const int other = member_ + step.y;
    // A closes on the last page, but for an egg on whichever page is open.
    if (button == Button::B || (button == Button::A && (page_ == pages || mon_.egg))) {
        menu().close(*this);
    } else if (button == Button::A) {
        ++page_;
    } else if (menu().gen1()) {
        return true; // its pages only go forward
    } else if (step.x != 0) {
        // Pages count from 1, so the sum is done from 0, and adding `pages` keeps it from going
        // negative. With three pages, left from page 1 gives (0 - 1 + 3) % 3 + 1 = 3.
        page_ = (page_ - 1 + step.x + pages) % pages + 1;
    } else if (step.y != 0 && other >= 0 && other < std::ssize(menu().game().save->party)) {
        show(other);
    }
    return true;
}

std::vector<Layer> StatsView::layers(const MenuOver& /*over*/) const {
    if (!pages_) {
        return {};
    }
    const int pages =
        menu().gen1() ? Gen2StatsScreenPage::GEN1_OWN_PAGES : Gen2StatsScreenPage::OWN_PAGES;
    return {{share(pages_->picture({.mon = mon_, .page = page_, .pages = pages}))}};
}

} // namespace tavrel
