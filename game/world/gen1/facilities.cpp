/*
 * Turns the number that a map's text carries into what the facility behind it does: computers,
 * shops, vending machines, prize counters, the nurse and the cable club. The facilities built here
 * gather their goods into a request, which is put to the player as a question without a callback,
 * so nothing follows from this code once it is answered. Shops and prizes pass their stock through
 * site_of first and offer what comes back. A facility with nothing to sell yields no steps.
 */
#include "game/world/gen1/facilities.h"

#include <algorithm>

#include "game/core/sound/gen1_sfx.h"
#include "game/data/game_data.h"
#include "game/data/reading.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/screens/household_data.h"
#include "game/gen1/layout/facility_texts.h"
#include "game/world/gen1/cable_club.h"
#include "game/world/gen1/sites.h"
#include "game/world/gen1/sounds.h"

namespace tavrel {
namespace {

using PcMode = requests::Pc::Mode;

// A text's command finds its machine. The run and the greeting together name the text shown as it
// is switched on.
struct Machine {
    int command;
    PcMode mode;
    std::string_view run, greeting;
};
constexpr Machine MACHINES[] = {
    {Gen1Layout::TEXT_SCRIPT_VELLCENTER_PC, PcMode::GEN1_MIRELK_CENTER, "pc", "turned_on"},
    {Gen1Layout::TEXT_SCRIPT_PLAYERS_PC, PcMode::GEN1_PLAYERS_PC, "players_pc", "turned_on"},
    {Gen1Layout::TEXT_SCRIPT_TOBRIXS_PC, PcMode::GEN1_TOBRIXS_PC, "tobrixs_pc", "switch_on"},
};

Steps pc_steps(const Gen1World& gen1, const Machine& machine) {
    Steps steps{sounds::effect(Gen1Sfx::SFX_TURN_ON_PC),
                facility_text(gen1, machine.run, machine.greeting)};
    // This computer opens only after the sound of switching on has died away. The other two open
    // right after their greeting.
    if (machine.mode == PcMode::GEN1_MIRELK_CENTER) {
        steps.push_back(sounds::until_silent());
    }
    steps.push_back(step::Ask{requests::Pc{machine.mode}, {}});
    return steps;
}

Steps mart_steps(const Gen1World& gen1, const Record& text, int text_id) {
    const List& own = list_of(text, "items");
    const Record stock =
        site_of(gen1, CheckKind::SHOP, SiteSource::TEXT, text_id - 1, {{"items", own}});
    requests::Mart mart;
    mart.take_stock(list_of(stock, "items"));
    // Without goods the question is left out altogether, so no empty shop opens.
    return mart.items->empty() ? Steps() : Steps{step::Ask{std::move(mart), {}}};
}

Steps vending_steps(const Gen1World& gen1) {
    requests::Vending machine;
    for (const Value& value : gen1.data().household().vending_rows()) {
        const Record& row = as_record(value);
        machine.rows.push_back({small_int_of(row, "item"), small_int_of(row, "price")});
    }
    return machine.rows.empty() ? Steps() : Steps{step::Ask{std::move(machine), {}}};
}

/// A map has its counters one after the other.
Steps prize_steps(const Gen1World& gen1, int text_id) {
    const List& texts = gen1.world.map->texts;
    const auto first = std::ranges::find_if(texts, [](const Value& text) {
        return small_int_of(as_record(text), "command") == Gen1Layout::TEXT_SCRIPT_PRIZE_VENDOR;
    });
    // The number of a counter is its distance from the first one on the map. If the first stands
    // at place 2, text 4 gives 4 - 1 - 2 = 1, the second menu. This holds only while the counters
    // stand next to each other.
    const int menu = text_id - 1 - static_cast<int>(first - texts.begin());
    const List& menus = gen1.data().household().prize_menus();
    // This covers a map without counters, a text that stands before the first one and a counter
    // that has no menu.
    if (first == texts.end() || menu < 0 || menu >= std::ssize(menus)) {
        return {};
    }
    const Record& counter = record_at(menus, menu);
    requests::Prize request{.menu = menu, .tms = flag_of(counter, "tms")};
    // One key serves both for handing the row over and for reading it back, so the two must not
    // differ.
    const char* const goods = request.tms ? "item" : "species";
    for (const Value& value : list_of(counter, "rows")) {
        const Record& row = as_record(value);
        const Record prize = site_of(gen1, CheckKind::PRIZE, SiteSource::PRIZE,
                                     prize_index(menu, static_cast<int>(request.rows.size())),
                                     {{goods, small_int_of(row, "item")},
                                      {"price", small_int_of(row, "cost")},
                                      {"level", small_int_of(row, "level", 1)}});
        request.rows.push_back({small_int_of(prize, goods), small_int_of(prize, "price"),
                                small_int_of(prize, "level", 1)});
    }
    return {step::Ask{std::move(request), {}}};
}

} // namespace

Steps facility_steps(Gen1World& gen1, const Record& text, int text_id) {
    const int command = small_int_of(text, "command");
    // Computers are found in the table first. The switch needs no case for them, and a new one
    // needs only a row there.
    const auto* machine = std::ranges::find(MACHINES, command, &Machine::command);
    if (machine != std::end(MACHINES)) {
        return pc_steps(gen1, *machine);
    }
    switch (command) {
        case Gen1Layout::TEXT_SCRIPT_MART:
            return mart_steps(gen1, text, text_id);
        case Gen1Layout::TEXT_SCRIPT_VELLCENTER_NURSE:
            return nurse_steps(gen1);
        case Gen1Layout::TEXT_SCRIPT_CABLE_CLUB:
            return cable_club_steps(gen1);
        case Gen1Layout::TEXT_SCRIPT_VENDING_MACHINE:
            return vending_steps(gen1);
        case Gen1Layout::TEXT_SCRIPT_PRIZE_VENDOR:
            return prize_steps(gen1, text_id);
        default:
            return {};
    }
}

bool changes_belongings(int command) {
    // These two are the only exceptions. Any other number answers true, even one that belongs to
    // no facility.
    return command != Gen1Layout::TEXT_SCRIPT_VELLCENTER_NURSE &&
           command != Gen1Layout::TEXT_SCRIPT_CABLE_CLUB;
}

step::Text facility_text(const Gen1World& gen1, std::string_view run, std::string_view name,
                         bool press) {
    return {special_text(gen1, run, name), press};
}

} // namespace tavrel
