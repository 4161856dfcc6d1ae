/*
 * Collects the game's texts into records keyed by name: a large one for the many runs and single
 * strings, and small ones for the mart and the day care. The table RUNS leads the work:
 * read_special_text goes through it and files what it reads under the run's name, then adds the
 * groups that have readers of their own. facility_runs() hands the same table to the checks, so a
 * new row is both imported and verified. The tables name members of the layout instead of offsets,
 * which lets them stay constant while the layout varies.
 */
#include "game/core/text.h"
#include "game/gen1/importer/import_steps.h"
#include "game/gen1/importer/readers.h"
#include "game/gen1/importer/screens/trade_reader.h"
#include "game/gen1/importer/texts/facility_runs.h"
#include "game/gen1/layout/cable_club.h"
#include "game/gen1/layout/facilities.h"
#include "game/gen1/layout/offsets.h"
#include "game/import/text/gen1_text.h"

namespace tavrel::Gen1Import {

using namespace Gen1Layout;

namespace {

// The names become keys of the imported record, so changing one changes what its readers must ask
// for. The order counts too: "link" has to come before "link_version", which is merged into it.
constexpr FacilityRun RUNS[] = {
    // clang-format off
    {"vellcenter",          &VELLCENTER_TEXT_AT},
    {"cable_club",          &CABLE_CLUB_TEXT_AT},
    {"elevator",            &ELEVATOR_TEXT_AT},
    {"vending",             &VENDING_TEXT_AT},
    {"prizes",              &PRIZE_TEXT_AT},
    {"prizes_2",            &PRIZE_TEXT_2_AT},
    {"pick_up_item",        &PICK_UP_TEXT_AT},
    {"item_use",            &ITEM_USE_TEXT_AT},
    {"bicycle",             &BICYCLE_TEXT_AT},
    {"vell_flute",          &VELL_FLUTE_TEXT_AT},
    {"safari_battle",       &SAFARI_BATTLE_TEXT_AT},
    {"trainer_ai",          &TRAINER_AI_TEXT_AT},
    {"safari",              &SAFARI_TEXT_AT},
    {"safari_item",         &SAFARI_ITEM_TEXT_AT},
    {"start_menu",          &START_MENU_TEXT_AT},
    {"field_move",          &FIELD_MOVE_TEXT_AT},
    {"strength",            &STRENGTH_TEXT_AT},
    {"cut",                 &CUT_TEXT_AT},
    {"surf",                &SURF_TEXT_AT},
    {"coin_case",           &COIN_CASE_TEXT_AT},
    {"party_menu",          &PARTY_MENU_TEXT_AT},
    {"toss",                &TOSS_TEXT_AT},
    {"pc",                  &PC_TEXT_AT},
    {"players_pc",          &PLAYERS_PC_TEXT_AT},
    {"tobrixs_pc",          &TOBRIXS_PC_TEXT_AT},
    {"tobrixs_pc_2",        &TOBRIXS_PC_RELEASE_TEXT_AT},
    {"tobrixs_pc_sleeping", &TOBRIXS_PC_SLEEPING_TEXT_AT},
    {"tobrixs_pc_unhappy",  &TOBRIXS_PC_UNHAPPY_TEXT_AT},
    {"hollicks_pc",         &HOLLICKS_PC_TEXT_AT},
    {"hof_pc",              &HOF_PC_TEXT_AT},
    {"hall_of_fame",        &HOF_DEX_TEXT_AT},
    {"change_box",          &CHANGE_BOX_TEXT_AT},
    {"choose_box",          &CHOOSE_BOX_TEXT_AT},
    {"hollicks_aide",       &HOLLICKS_AIDE_TEXT_AT},
    {"evolution",           &EVOLUTION_TEXT_AT},
    {"stone_refusal",       &STONE_REFUSAL_TEXT_AT},
    {"vellcenter_zumbrel",  &VELLCENTER_ZUMBREL_TEXT_AT},
    {"print_box",           &PRINT_BOX_TEXT_AT},
    {"trade_anim",          &TRADE_ANIM_TEXT_AT},
    {"link",                &LINK_TEXT_AT},
    {"link_version",        &LINK_VERSION_TEXT_AT},
    {"trade_center",        &TRADE_CENTER_TEXT_AT},
    {"just_a_moment",       &JUST_A_MOMENT_TEXT_AT},
    {"colosseum2",          &COLOSSEUM2_TEXT_AT},
    // clang-format on
};

// Pairs a key with the member of the layout that holds the offset. The table can be built at
// compile time, and the offset is looked up once a layout is given.
struct NamedPlace {
    const char* name;
    LayoutNumber Places::*place;
    int at = 0; ///< bytes from there
};

// The last two entries share one start and differ only in their distance from it.
constexpr NamedPlace CABLE_CLUB_STRINGS[] = {
    {"options", &Places::link_menu_rows},
    {"please_wait", &Places::please_wait_string},
    {"cancel", &Places::cancel_string},
    {"stats_trade", &Places::stats_trade_string},
    {"waiting", &Places::waiting_string},
    {"trade_completed", &Places::trade_center_text, TRADE_COMPLETED_AT},
    {"trade_canceled", &Places::trade_center_text, TRADE_CANCELED_AT},
};

// These are read with facility_text and without adding "at", so an entry here must name the very
// start of its text.
constexpr NamedPlace LINK_BATTLE_TEXTS[] = {
    {"defeated", &Places::link_battle_defeated_text},
    {"lost", &Places::link_battle_lost_text},
    {"items", &Places::link_battle_items_text},
    {"rival1_win", &Places::rival1_win_text},
    {"blacked_out", &Places::blacked_out_text},
    {"blacked_out_map", &Places::blacked_out_map_text},
};

Record read_cable_club_strings(const RomFile& rom, const LayoutProfile& layout) {
    Record strings;
    for (const NamedPlace& string : CABLE_CLUB_STRINGS) {
        strings[string.name] =
            text_rows(rom, layout.*string.place + string.at, CABLE_CLUB_STRING_MAX);
    }
    // These strings have one common start in the layout, and the table gives each its distance
    // from there.
    for (const LinkResultString& result : LINK_RESULT_STRINGS_AT) {
        strings[result.name] =
            text_rows(rom, layout.link_result_strings + result.at, CABLE_CLUB_STRING_MAX);
    }
    // A layout without cup rules gets none of these keys, rather than keys with empty texts.
    if (layout.cup_rules_strings > 0) {
        constexpr int LONGEST = 64;
        strings["view_rules"] = text_rows(rom, layout.cup_view_rules_string, LONGEST);
        strings["rows"] = text_rows(rom, layout.cup_rows_string, LONGEST);
        std::int64_t at = layout.cup_rules_strings;
        for (int cup = 0; cup < CUP_COUNT; ++cup) {
            strings[format_text("rules_%d", cup)] = text_rows(rom, static_cast<int>(at), LONGEST);
            // The rules lie one behind the other with no table of addresses, so the end of one
            // text is the start of the next. They must be read in order, from rules_0 on.
            at = Gen1Text::terminated_end(rom.bytes(), at, LONGEST);
        }
    }
    return strings;
}

Record read_safari_labels(const RomFile& rom, const LayoutProfile& layout) {
    constexpr int LABEL = 16, MENU = 40;
    const int steps = layout.safari_steps_labels;
    // The layout knows only the label for the steps; the one for the balls begins where that ends.
    const std::int64_t balls = Gen1Text::terminated_end(rom.bytes(), steps, LABEL);
    std::vector<std::string> menu =
        split_text(text_rows(rom, layout.safari_battle_menu_text, MENU), '\n');
    // The split may give fewer than two lines. Resizing adds empty strings, so that menu[0] and
    // menu[1] exist, and drops lines beyond the second.
    menu.resize(2);
    Record labels{{"steps", Gen1Text::decode(rom, steps, LABEL)},
                  {"balls", Gen1Text::decode(rom, balls, LABEL)},
                  {"menu_top", menu[0]},
                  {"menu_bottom", menu[1]},
                  {"out_of_balls", facility_text(rom, layout.safari_out_of_balls_text)}};
    // Only a layout with the table of nag lines has these texts, so their keys may be missing from
    // the record.
    if (layout.safari_nag_lines > 0) {
        for (const TextSlots* run : {&SAFARI_LOW_COST_TEXT_AT, &SAFARI_NAG_TEXT_AT}) {
            for (const auto& [name, text] : facility_texts(rom, layout, *run)) {
                // Both runs go flat into the same record as the labels, so their names must differ
                // from the keys above or they replace them.
                labels[name] = text;
            }
        }
        for (int line = 0; line < SAFARI_NAG_LINES; ++line) {
            labels[format_text("nag_%d", line)] =
                facility_text(rom, near_target(rom, layout.safari_nag_lines + line * POINTER_SIZE));
        }
    }
    return labels;
}

} // namespace

std::span<const FacilityRun> facility_runs() {
    // RUNS lives as long as the program, so the span stays valid for whoever keeps it.
    return RUNS;
}

/// Where scripts look for what the game tells them.
Value read_special_text_ram(const RomFile& /*rom*/, const LayoutProfile& layout) {
    // Passes on numbers of the layout without reading the ROM; the unused parameter gives it the
    // same form as the other readers.
    return Record{{"trainer_header_flag_bit", layout.trainer_header_flag_bit},
                  {"player_money", layout.player_money},
                  {"player_coins", layout.player_coins}};
}

Value read_special_text(const RomFile& rom, const LayoutProfile& layout) {
    Record texts;
    for (const FacilityRun& run : RUNS) {
        // A run without a place leaves no key behind, so whoever reads the record must allow for
        // its absence.
        if (layout.*run.texts->run <= 0) {
            continue;
        }
        Record read = facility_texts(rom, layout, *run.texts);
        // The run is told by its address, not by its name. Its texts join those of "link", which
        // must already be there as an object, so a layout with this run needs that one too.
        if (run.texts == &LINK_VERSION_TEXT_AT) { // part of the run before it
            Record& link = texts["link"].as_object();
            link.insert(read.begin(), read.end());
        } else {
            texts[run.name] = std::move(read);
        }
    }
    const int gate = RomFile::bank_of(layout.orvex_map_list);
    Record card_key, link_battle;
    for (const char* name : {"card_key_success", "card_key_fail"}) {
        // predef_text takes a bank besides the name, and both card key texts use the bank of
        // orvex_map_list.
        card_key[name] = predef_text(rom, layout, gate, name);
    }
    for (const NamedPlace& text : LINK_BATTLE_TEXTS) {
        link_battle[text.name] = facility_text(rom, layout.*text.place);
    }
    // These keys are set after the loop, so a run in RUNS with one of these names would be
    // replaced here.
    texts["npc_trade"] = read_trade_texts(rom, layout);
    texts["card_key"] = std::move(card_key);
    texts["safari_labels"] = read_safari_labels(rom, layout);
    texts["cable_club_strings"] = read_cable_club_strings(rom, layout);
    texts["link_battle"] = std::move(link_battle);
    return texts;
}

Value read_mart_text(const RomFile& rom, const LayoutProfile& layout) {
    // The greeting has its own offset outside the mart's run, so it is read first and the run is
    // added to it.
    Record texts{{"welcome", facility_text(rom, layout.mart_greeting)}};
    const Record more = facility_texts(rom, layout, MART_TEXT_AT);
    texts.insert(more.begin(), more.end());
    return texts;
}

Value read_day_care_text(const RomFile& rom, const LayoutProfile& layout) {
    return facility_texts(rom, layout, DAY_CARE_TEXT_AT);
}

} // namespace tavrel::Gen1Import
