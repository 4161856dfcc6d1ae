/*
 * Turns a creature into a record that a mod can read, hands it to the mod's stats page, and turns
 * the rows that come back into placements for the page to draw. The record is built from two
 * sources: what the stats page already shows, and the stored creature for values which the page
 * has only as text or not at all. Nothing is kept between calls, so each call asks the mod anew.
 */
#include "game/world/menus/party/stats_of_mods.h"

#include "game/core/mods/mod_menus.h"
#include "game/core/record.h"
#include "game/core/stored_form.h"
#include "game/data/records/gen2_save_mon.h"

namespace tavrel {
namespace {

/// All that the pages tell of it, for a mod to read.
Record told_page(const Gen2SaveMon& mon, const StatsPageMon& told) {
    // An egg's record ends after three fields, so a mod has to look at "egg" before it reads
    // others such as "level" or "moves".
    if (told.egg) {
        return {{"egg", true},
                {"species", told.species},
                {"egg_message", Gen2StatsScreenPage::egg_message(told.egg_steps)}};
    }
    List moves;
    for (const StatsPageMon::Move& move : told.moves) {
        moves.push_back({{"name", move.name}, {"pp", move.pp}, {"max_pp", move.max_pp}});
    }
    const char* gender = told.gender == "♂" ? "male" : told.gender == "♀" ? "female" : "genderless";
    // The status comes from the stored creature as a number, since the page holds it as text such
    // as "FNT". "fainted" is told apart from it, by HP of 0 or less.
    return {{"egg", false},
            {"species", told.species},
            {"glyvane_form", told.glyvane_form},
            {"dex_number", told.dex_number},
            {"species_name", told.species_name},
            {"nickname", told.nickname},
            {"level", told.level},
            {"gender", gender},
            {"shiny", told.shiny},
            {"hp", told.hp},
            {"max_hp", told.max_hp},
            {"status", mon.status},
            {"fainted", told.hp <= 0},
            {"vellrus", told.vellrus},
            {"types", List(told.types.begin(), told.types.end())},
            {"dvs", int{mon.dvs}},
            {"stat_exp", fields_to_stored(mon.stat_exp)},
            {"item_name", told.item_name},
            {"moves", std::move(moves)},
            {"ot_id", told.ot_id},
            {"ot_name", told.ot_name},
            {"caught_gender", told.caught_data},
            {"stats", to_stored(told.stats)},
            {"exp", told.exp},
            {"next_level", told.next_level},
            {"exp_to_next", told.exp_to_next},
            {"exp_pixels", told.exp_pixels}};
}

} // namespace

std::vector<StatsPlacement> placements_of_mod(ModMenus& mods, int page, const Gen2SaveMon& mon,
                                              const StatsPageMon& told) {
    std::vector<StatsPlacement> placements;
    for (const Value& placed : mods.stats_page(page, told_page(mon, told))) {
        const Record& row = as_record(placed);
        const List& cell = list_of(row, "cell");
        // The reference holds until the next emplace_back, which may move the whole vector, so the
        // optional divider is filled in within the same pass.
        StatsPlacement& placement = placements.emplace_back(
            StatsPlacement{text_of(row, "text"),
                           {as_small_int(value_at(cell, 0)), as_small_int(value_at(cell, 1))}});
        if (has(row, "divider")) {
            placement.divider = small_int_of(row, "divider");
        }
    }
    return placements;
}

} // namespace tavrel
