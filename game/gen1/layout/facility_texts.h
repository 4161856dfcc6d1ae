/*
 * Maps names of texts to offsets in an edition's data. Each table pairs a member of Places, where
 * the run starts, with named distances from that start, so one table serves every edition that
 * keeps the same spacing. facility_text_offset takes the start from the layout, adds the distance
 * and reports ABSENT if either part is lacking. The constants at the end are the opening bytes
 * that select a facility, with a readable name for each.
 */
#pragma once

#include <algorithm>
#include <span>
#include <string_view>

#include "game/gen1/layout/layout_profile.h"
#include "game/gen1/layout/rows.h"

/// Texts of the first generation's facilities, items and menus.
///
/// The cartridge keeps the texts of each routine together, some as stubs of five bytes (a command,
/// the address (2), the bank, the end), some as they are, with code between them. A run tells where
/// they start and how far from there each text lies.
namespace tavrel::Gen1Layout {

// One byte of command, two of address, one of bank and one for the end: 1 + 2 + 1 + 1 = 5. Stubs
// that lie back to back are therefore 5 apart in the tables below.
inline constexpr int TEXT_FAR_STUB_BYTES = 5;

// An empty name marks an unused slot and ends the list, so a real slot needs a name and no gap may
// stand before it.
struct TextSlot {
    std::string_view name = {};
    int at = 0; ///< bytes from the start of the run
};

// The start is a pointer to a member, not a number, so that the same distances can be applied to
// any layout.
struct TextSlots {
    LayoutNumber Places::*run;
    TextSlot slots[16]; ///< those behind the last have no name

    // Cuts the array at the first empty name. If all 16 slots are filled, the search stops at the
    // end of the array and the span covers all of it. The span points into this object and must
    // not outlive it.
    constexpr std::span<const TextSlot> texts() const {
        return {slots, std::ranges::find(slots, std::string_view(), &TextSlot::name)};
    }
};

/// Where a text lies; ABSENT for an unknown name or a run that the edition lacks.
constexpr int facility_text_offset(const LayoutProfile& layout, const TextSlots& run,
                                   std::string_view name) {
    // Names are unique only within a run: "bag_full" occurs in both VENDING_TEXT_AT and
    // PRIZE_TEXT_2_AT, so the caller has to pass the right table.
    for (const TextSlot& slot : run.texts()) {
        // A start of 0 or less means that the edition lacks the run. Without this check the bare
        // distance would pass for an offset. With a start of 4096, "sell_price" of MART_TEXT_AT
        // gives 4096 + 30 = 4126.
        if (slot.name == name && layout.*run.run > 0) {
            return layout.*run.run + slot.at;
        }
    }
    return ABSENT;
}

// clang-format off

// Healing, shops and other services
inline constexpr TextSlots VELLCENTER_TEXT_AT = {&Places::vellcenter_text, {
    {"welcome", 0}, {"shall_we_heal", 5}, {"need_your_mirelk", 11}, {"fighting_fit", 16},
    {"farewell", 21}}};
// A run of its own, so an edition can lack this text and still have those of VELLCENTER_TEXT_AT.
inline constexpr TextSlots VELLCENTER_ZUMBREL_TEXT_AT = {&Places::vellcenter_zumbrel_text, {
    {"looks_content", 0}}};
// Eleven texts 5 bytes apart, with nothing between them.
inline constexpr TextSlots MART_TEXT_AT = {&Places::mart_text, {
    {"buy_intro", 0}, {"final_price", 5}, {"thanks", 10}, {"no_money", 15}, {"pack_full", 20},
    {"sell_intro", 25}, {"sell_price", 30}, {"bag_empty", 35}, {"cant_buy", 40},
    {"come_again", 45}, {"ask_more", 50}}};
// "all_right_then" takes only 4 bytes, from 40 to 44, less than a stub. The distances after it are
// therefore no longer multiples of 5.
inline constexpr TextSlots DAY_CARE_TEXT_AT = {&Places::day_care_text, {
    {"intro", 0}, {"which_mon", 5}, {"will_look_after", 10}, {"come_see_me", 15},
    {"has_grown", 20}, {"owe_money", 25}, {"got_mon_back", 30}, {"needs_more_time", 35},
    {"all_right_then", 40}, {"come_again", 44}, {"no_room", 49}, {"only_one_mon", 54},
    {"knows_hm_move", 59}, {"heres_your_mon", 64}, {"not_enough_money", 69}}};
// The wide gap after the greeting also holds the menu's text: VENDING_DRINKS_AT puts it at 5 with
// 37 bytes, so it ends at 42, before "no_money" at 58.
inline constexpr TextSlots VENDING_TEXT_AT = {&Places::vending_text, {
    {"greeting", 0}, {"no_money", 58}, {"here_you_go", 63}, {"bag_full", 68},
    {"not_thirsty", 73}}};
inline constexpr TextSlots PRIZE_TEXT_AT = {&Places::prize_text, {
    {"require_coin_case", 0}, {"exchange", 6}, {"which_prize", 11}}};
// Has its own start because its distance from PRIZE_TEXT_AT is not fixed here; the two runs are
// looked up separately.
inline constexpr TextSlots PRIZE_TEXT_2_AT = {&Places::prize_text_2, {
    {"so_you_want", 0}, {"need_more_coins", 5}, {"bag_full", 11}, {"oh_fine_then", 17}}};
inline constexpr TextSlots ELEVATOR_TEXT_AT = {&Places::elevator_text, {{"which_floor", 0}}};

// Cable club and trades
inline constexpr TextSlots CABLE_CLUB_TEXT_AT = {&Places::cable_club_text, {
    {"area_reserved", 0}, {"welcome", 5}, {"please_apply", 10}, {"please_wait", 15},
    {"link_closed", 21}, {"come_again", 26}, {"making_preparations", 31}}};
inline constexpr TextSlots LINK_TEXT_AT = {&Places::link_text, {
    {"where_to", 0}, {"please_wait", 5}, {"canceled", 10}}};
inline constexpr TextSlots LINK_VERSION_TEXT_AT = {&Places::link_version_text, {{"version", 0}}};
inline constexpr TextSlots TRADE_CENTER_TEXT_AT = {&Places::trade_center_text, {
    {"will_be_traded", 0}}};
inline constexpr TextSlots JUST_A_MOMENT_TEXT_AT = {&Places::just_a_moment_text, {
    {"just_a_moment", 0}}};
// The names of the level texts must match those in CUP_REFUSALS, since cup_level_refusal answers
// with them. This table fills all 16 slots, so one more text needs a larger array in TextSlots.
inline constexpr TextSlots COLOSSEUM2_TEXT_AT = {&Places::colosseum2_text, {
    {"three_mons", 0}, {"quibb", 5}, {"different_mons", 10}, {"max_l55", 15}, {"min_l50", 20},
    {"total_l155", 25}, {"max_l30", 30}, {"min_l25", 35}, {"total_l80", 40}, {"max_l20", 45},
    {"min_l15", 50}, {"total_l50", 55}, {"height", 60}, {"weight", 65}, {"evolved", 70},
    {"ineligible", 75}}};
// The uneven distances show that these are not just stubs in a row: 23 bytes lie from "went_to" to
// "for", but 5 from there to "sends".
inline constexpr TextSlots TRADE_ANIM_TEXT_AT = {&Places::trade_anim_text, {
    {"went_to", 0}, {"for", 23}, {"sends", 28}, {"waves_farewell", 54}, {"transferred", 59},
    {"take_care", 73}, {"will_trade", 96}, {"trade_for", 101}}};
inline constexpr TextSlots NPC_TRADE_TEXT_AT = {&Places::npc_trade_cable_text, {
    {"cable", 0}, {"traded_for", 5}}};

// Items and field moves
inline constexpr TextSlots ITEM_USE_TEXT_AT = {&Places::item_use_text, {
    {"not_time", 0}, {"not_yours", 5}, {"no_effect", 10}, {"no_cycling", 25},
    {"no_surfing", 30}}};
// The second text starts 10 bytes on, not 5, so the distance cannot be worked out from its
// position in the list.
inline constexpr TextSlots BICYCLE_TEXT_AT = {&Places::bicycle_text, {
    {"got_on", 0}, {"got_off", 10}}};
inline constexpr TextSlots VELL_FLUTE_TEXT_AT = {&Places::vell_flute_text, {
    {"no_effect", 0}, {"woke_up", 5}, {"had_effect", 10}}};
inline constexpr TextSlots START_MENU_TEXT_AT = {&Places::start_menu_text, {
    {"cannot_use_items", 0}, {"cannot_get_off", 5}}};
inline constexpr TextSlots FIELD_MOVE_TEXT_AT = {&Places::field_move_text, {
    {"flash_lights_area", 0}, {"warp_to_last_center", 35}, {"cannot_teleport_now", 66},
    {"cannot_fly_here", 94}, {"not_healthy_enough", 114}, {"new_badge_required", 135}}};
inline constexpr TextSlots STRENGTH_TEXT_AT = {&Places::strength_text, {
    {"used_strength", 0}, {"can_move_boulders", 21}, {"current_too_fast", 45},
    {"cycling_is_fun", 76}}};
inline constexpr TextSlots CUT_TEXT_AT = {&Places::cut_text, {
    {"nothing_to_cut", 0}, {"used_cut", 29}}};
// "got_on" is also a name in BICYCLE_TEXT_AT; only the table tells the two apart.
inline constexpr TextSlots SURF_TEXT_AT = {&Places::surf_text, {
    {"got_on", 0}, {"no_place_to_get_off", 17}}};
inline constexpr TextSlots COIN_CASE_TEXT_AT = {&Places::coin_case_text, {{"coins", 0}}};
// The second text starts at 6, one byte later than a stub alone would put it.
inline constexpr TextSlots PICK_UP_TEXT_AT = {&Places::found_item_text, {
    {"found", 0}, {"no_room", 6}}};
inline constexpr TextSlots PARTY_MENU_TEXT_AT = {&Places::party_menu_text, {
    {"normal", 0}, {"item_use", 5}, {"battle", 10}, {"use_tm", 15}, {"swap", 20}}};
inline constexpr TextSlots TOSS_TEXT_AT = {&Places::toss_text, {
    {"threw_away", 0}, {"ok_to_toss", 5}, {"too_important", 10}}};
inline constexpr TextSlots EVOLUTION_TEXT_AT = {&Places::evolution_text, {
    {"evolved", 0}, {"into", 5}, {"stopped_evolving", 10}, {"is_evolving", 15}}};
inline constexpr TextSlots STONE_REFUSAL_TEXT_AT = {&Places::stone_refusal_text, {
    {"refusing", 0}}};

// Battle and safari
inline constexpr TextSlots TRAINER_AI_TEXT_AT = {&Places::trainer_ai_text, {
    {"withdraw", 0}, {"use_item", 195}}};
inline constexpr TextSlots SAFARI_BATTLE_TEXT_AT = {&Places::safari_battle_text, {
    {"eating", 0}, {"angry", 5}}};
inline constexpr TextSlots SAFARI_TEXT_AT = {&Places::safari_game_over_text, {
    {"times_up", 0}, {"game_over", 5}}};
inline constexpr TextSlots SAFARI_ITEM_TEXT_AT = {&Places::safari_item_text, {
    {"bait", 0}, {"rock", 5}}};
// The numbered names keep the two texts in the order in which they lie.
inline constexpr TextSlots SAFARI_LOW_COST_TEXT_AT = {&Places::safari_low_cost_text, {
    {"low_cost_1", 0}, {"low_cost_2", 5}}};
inline constexpr TextSlots SAFARI_NAG_TEXT_AT = {&Places::safari_nag_text, {{"one_ball", 0}}};

// Slot machines and the professor's aide
inline constexpr TextSlots SLOTS_TEXT_AT = {&Places::slots_text, {
    {"play", 0}, {"out_of_coins", 31}, {"bet", 56}, {"start", 77}, {"not_enough_coins", 85},
    {"one_more_go", 104}, {"lined_up", 119}, {"not_this_time", 151}, {"yeah", 167}}};
// "got_item" spans 6 bytes, from 20 to 26, which moves "no_room" off the step of 5.
inline constexpr TextSlots HOLLICKS_AIDE_TEXT_AT = {&Places::hollicks_aide_text, {
    {"hi", 0}, {"uh_oh", 5}, {"come_back", 10}, {"here_you_go", 15}, {"got_item", 20},
    {"no_room", 26}}};

// PCs
inline constexpr TextSlots PC_TEXT_AT = {&Places::pc_text, {
    {"turned_on", 0}, {"accessed_tobrixs", 5}, {"accessed_someones", 10}, {"accessed_mine", 15}}};
// Fourteen texts at a steady step of 5, so the last starts at 13 * 5 = 65.
inline constexpr TextSlots PLAYERS_PC_TEXT_AT = {&Places::players_pc_text, {
    {"turned_on", 0}, {"what_do_you_want", 5}, {"what_to_deposit", 10}, {"deposit_how_many", 15},
    {"item_was_stored", 20}, {"nothing_to_deposit", 25}, {"no_room_to_store", 30},
    {"what_to_withdraw", 35}, {"withdraw_how_many", 40}, {"withdrew_item", 45},
    {"nothing_stored", 50}, {"cant_carry_more", 55}, {"what_to_toss", 60},
    {"toss_how_many", 65}}};
// The step from "what" to "mon_was_stored" is 10; the five bytes from 10 on have no name here.
inline constexpr TextSlots TOBRIXS_PC_TEXT_AT = {&Places::tobrixs_pc_text, {
    {"switch_on", 0}, {"what", 5}, {"mon_was_stored", 15}, {"cant_deposit_last", 20},
    {"box_full", 25}, {"mon_is_taken_out", 30}, {"no_mon", 35}, {"cant_take_mon", 40}}};
// This run and the two after it have starts of their own, so each can be present or absent without
// the others.
inline constexpr TextSlots TOBRIXS_PC_RELEASE_TEXT_AT = {&Places::tobrixs_pc_release_text, {
    {"once_released", 0}, {"mon_was_released", 5}}};
inline constexpr TextSlots TOBRIXS_PC_SLEEPING_TEXT_AT = {&Places::tobrixs_pc_sleeping_text, {
    {"no_response", 0}}};
inline constexpr TextSlots TOBRIXS_PC_UNHAPPY_TEXT_AT = {&Places::tobrixs_pc_unhappy_text, {
    {"unhappy", 0}}};
inline constexpr TextSlots HOLLICKS_PC_TEXT_AT = {&Places::hollicks_pc_text, {
    {"get_rated", 0}, {"closed", 5}, {"accessed", 11}}};
inline constexpr TextSlots HOF_PC_TEXT_AT = {&Places::hof_pc_text, {{"accessed", 0}}};
inline constexpr TextSlots HOF_DEX_TEXT_AT = {&Places::hof_dex_text, {
    {"seen_owned", 0}, {"rating", 5}}};
inline constexpr TextSlots CHANGE_BOX_TEXT_AT = {&Places::change_box_text, {{"warning", 0}}};
inline constexpr TextSlots CHOOSE_BOX_TEXT_AT = {&Places::choose_box_text, {{"choose", 0}}};
inline constexpr TextSlots PRINT_BOX_TEXT_AT = {&Places::print_box_text, {{"no_mon", 0}}};

// A new game
inline constexpr TextSlots INTRO_TEXT_AT = {&Places::intro_text, {
    {"hollick_speech_1", 0}, {"hollick_speech_2", 5}, {"introduce_player", 15},
    {"introduce_rival", 20}, {"hollick_speech_3", 25}}};
// The second text lies 72 bytes on, far beyond one stub, so both distances have to be kept as
// measured from the start.
inline constexpr TextSlots INTRO_NAME_TEXT_AT = {&Places::intro_name_text, {
    {"your_name_is", 0}, {"his_name_is", 72}}};

// clang-format on

/// Map texts that open with one of these bytes are no texts but start a facility.
inline constexpr int TEXT_SCRIPT_VENDING_MACHINE = 245;
// These values have meaning only as the first byte of a map text, and each must stay distinct for
// the opening byte to select one facility.
inline constexpr int TEXT_SCRIPT_CABLE_CLUB = 246;
inline constexpr int TEXT_SCRIPT_PRIZE_VENDOR = 247;
inline constexpr int TEXT_SCRIPT_VELLCENTER_PC = 249;
inline constexpr int TEXT_SCRIPT_PLAYERS_PC = 252;
inline constexpr int TEXT_SCRIPT_TOBRIXS_PC = 253;
inline constexpr int TEXT_SCRIPT_MART = 254;
inline constexpr int TEXT_SCRIPT_VELLCENTER_NURSE = 255;
// The names are for people to read. The numbers have gaps: 248, 250 and 251 have no row, so a
// search by byte must allow for no match. A new facility needs both its constant and a row here.
inline constexpr Keyed<std::string_view> TEXT_SCRIPT_IDS[] = {
    {TEXT_SCRIPT_VENDING_MACHINE, "vending machine"},
    {TEXT_SCRIPT_CABLE_CLUB, "cable club receptionist"},
    {TEXT_SCRIPT_PRIZE_VENDOR, "prize vendor"},
    {TEXT_SCRIPT_VELLCENTER_PC, "Mirelk Center PC"},
    {TEXT_SCRIPT_PLAYERS_PC, "the player's PC"},
    {TEXT_SCRIPT_TOBRIXS_PC, "Tobrix's PC"},
    {TEXT_SCRIPT_MART, "mart"},
    {TEXT_SCRIPT_VELLCENTER_NURSE, "Mirelk Center nurse"},
};

} // namespace tavrel::Gen1Layout
