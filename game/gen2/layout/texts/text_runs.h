#pragma once

#include <algorithm>
#include <array>
#include <span>
#include <string_view>
#include <vector>

#include "game/gen2/layout/layout_profile.h"
#include "game/gen2/layout/texts/service_texts.h"
#include "game/rom/rom_file.h"

namespace tavrel::Gen2Layout {

// Most texts carry no label on the cartridge. These are our names for them, in the order in which
// the texts lie there; the cache, the screens and the scripts ask for a text by its name.

/// The part of an array before its first empty entry.
template <typename Array>
constexpr auto used_part(const Array& array) {
    return std::span(array.begin(), std::ranges::find(array, typename Array::value_type()));
}

using TextNames = std::array<std::string_view, 20>;

/// An order of texts that stands by itself, as a run takes it.
constexpr TextNames names_of(std::span<const std::string_view> order) {
    TextNames names{};
    std::ranges::copy(order, names.begin());
    return names;
}

/// Texts that are reached through stubs one after another.
struct TextRun {
    LayoutNumber LayoutProfile::*stubs = nullptr; ///< where the first stub lies
    TextNames all_names{};
    std::array<int, 6> distances{}; ///< of the stubs from the first; all 0: as usual

    constexpr std::span<const std::string_view> names() const { return used_part(all_names); }

    constexpr bool operator==(const TextRun&) const = default;
};

/// The texts of one facility.
struct SpecialTextRun {
    std::string_view name;
    std::array<TextRun, 5> all_entries{};

    constexpr std::span<const TextRun> entries() const { return used_part(all_entries); }
};

// clang-format off
inline constexpr SpecialTextRun SPECIAL_TEXT_RUNS[] = {
    {"flundrel", {{
        {&LayoutProfile::flundrel_measure_text, {"measure"}},
        {&LayoutProfile::flundrel_record_text, {"record"}},
    }}},
    {"lucky_number", {{
        {&LayoutProfile::lucky_number_text, {"match_party", "match_pc"}},
    }}},
    {"elevator", {{
        {&LayoutProfile::elevator_text, {"which_floor"}},
    }}},
    {"photo_studio", {{
        {&LayoutProfile::photo_studio_text, {"which_mon", "hold_still", "presto", "no_photo",
         "egg"}},
    }}},
    {"bank_of_mom", {{
        {&LayoutProfile::mom_text, {"leaving_1", "leaving_2", "leaving_3",
         "is_this_about_your_money", "what_do_you_want_to_do", "store_money", "take_money",
         "save_money", "havent_saved_that_much", "not_enough_room_in_wallet",
         "insufficient_funds_in_wallet", "not_enough_room_in_bank", "start_saving_money",
         "stored_money", "taken_money", "just_do_what_you_can"}},
    }}},
    {"vell_seer", {{
        {&LayoutProfile::vell_seer_text, {"see_all", "cant_tell_a_thing", "name_location",
         "time_level", "trade", "no_location", "egg", "do_nothing"}},
        {&LayoutProfile::seer_advice_text, {"more_care", "more_confident", "much_strength",
         "mighty", "impressed"}},
    }}},
    {"battle_tower", {{
        {&LayoutProfile::battle_tower_excuse_text, {"excuse_me"}},
        {&LayoutProfile::battle_tower_ready_text, {"return_when_ready"}},
        {&LayoutProfile::battle_tower_rule_text, {"need_at_least_three", "egg_does_not_qualify",
         "only_three_may_be_entered", "must_all_be_different_kinds",
         "must_not_hold_the_same_items", "you_cant_take_an_egg"}},
    }}},
    {"link", {{
        {&LayoutProfile::link_cant_battle_text, {"cant_battle"}},
        {&LayoutProfile::link_abnormal_mon_text, {"abnormal_mon"}},
        {&LayoutProfile::link_ask_trade_text, {"ask_trade"}},
    }}},
    {"trade", {{
        {&LayoutProfile::trade_sent_text, {"was_sent"}},
        {&LayoutProfile::trade_farewell_text, {"bids_farewell", "name_bids_farewell"}},
        {&LayoutProfile::trade_take_care_text, {"take_good_care"}},
        {&LayoutProfile::trade_sends_text, {"for_your_mon_sends", "ot_sends"}},
        {&LayoutProfile::trade_will_trade_text, {"will_trade", "for_your_mon_will_trade"}},
    }}},
    {"mystery_gift", {{
        {&LayoutProfile::mystery_gift_text, {"canceled", "comm_error", "retrieve",
         "friend_not_ready", "five_a_day", "one_a_day", "sent", "sent_home"}},
    }}},
    {"farelle_prize", {{
        {&LayoutProfile::farelle_prize_text, {"ask_which_prize", "is_that_right", "here_you_go",
         "not_enough_points", "no_room", "come_again"}},
    }}},
    {"npc_trade", {{
        {&LayoutProfile::npc_trade_cable_text, {"cable", "traded_for"}},
        {&LayoutProfile::npc_trade_text, {"intro_1", "cancel_1", "wrong_1", "complete_1",
         "after_1", "intro_2", "cancel_2", "wrong_2", "complete_2", "after_2", "intro_3",
         "cancel_3", "wrong_3", "complete_3", "after_3"}},
    }}},
    {"npc_trade_newbie", {{
        {&LayoutProfile::npc_trade_newbie_text, {"complete_4", "after_4"}},
    }}},
    {"bug_contest", {{
        {&LayoutProfile::bug_contest_text, {"first", "first_score", "second", "second_score",
         "third", "third_score"}, {0, 18, 23, 41, 46, 64}},
    }}},
};

inline constexpr TextRun DAY_CARE_TEXT_RUNS[] = {
    {&LayoutProfile::day_care_text, {"man_intro", "man_intro_egg", "lady_intro", "lady_intro_egg",
     "which_one", "only_one_mon", "cant_accept_egg", "remove_mail", "last_healthy_mon",
     "ill_raise", "come_back_later", "are_we_geniuses", "has_grown", "perfect_heres_your_mon",
     "got_back", "back_already", "have_no_room", "not_enough_money", "oh_fine_then",
     "come_again"}},
    {&LayoutProfile::day_care_not_yet_text, {"not_yet"}},
    {&LayoutProfile::day_care_egg_text, {"found_an_egg", "received_egg", "take_good_care",
     "ill_keep_it", "no_room_for_egg"}},
    {&LayoutProfile::day_care_left_with_text, {"left_with_lady", "left_with_man"}},
    {&LayoutProfile::day_care_compatibility_text, {"brimming_with_energy", "no_interest",
     "appears_to_care", "friendly", "shows_interest"}},
};

inline constexpr TextRun SLOTS_TEXT_RUNS[] = {
    {&LayoutProfile::slots_bet_text, names_of(SLOTS_BET_TEXT_ORDER)},
    {&LayoutProfile::slots_play_again_text, names_of(SLOTS_PLAY_AGAIN_TEXT_ORDER)},
    {&LayoutProfile::slots_result_text, names_of(SLOTS_RESULT_TEXT_ORDER)},
};

/// One run at `move_deleter_text`.
inline constexpr std::string_view MOVE_DELETER_TEXT_ORDER[] = {
    "knows_one", "ask_delete", "forgot", "egg", "come_again", "which_move", "intro", "which_mon",
};

/// The battle texts of the third edition. They follow one another without stubs; the empty name is
/// a lone end byte. See battle_text_order().
inline constexpr std::string_view BATTLE_TEXT_ORDER[] = {
    "BattleText_PlayerPickedUpPayDayMoney", "WildMirelkAppearedText", "HookedMirelkAttackedText",
    "MirelkFellFromTreeText", "WildThyrwenAppearedText", "WantsToBattleText",
    "BattleText_WildFled", "BattleText_EnemyFled", "HurtByPoisonText", "HurtByBurnText",
    "LeechSeedSapsText", "HasANightmareText", "HurtByCurseText", "SandstormHitsText",
    "PerishCountText", "BattleText_TargetRecoveredWithItem", "BattleText_UserRecoveredPPUsing",
    "BattleText_TargetWasHitByFutureSight", "BattleText_SafeguardFaded",
    "BattleText_MonsLightScreenFell", "BattleText_MonsReflectFaded",
    "BattleText_RainContinuesToFall", "BattleText_TheSunlightIsStrong",
    "BattleText_TheSandstormRages", "BattleText_TheRainStopped", "BattleText_TheSunlightFaded",
    "BattleText_TheSandstormSubsided", "BattleText_EnemyMonFainted", "GotMoneyForWinningText",
    "BattleText_EnemyWasDefeated", "TiedAgainstText", "SentSomeToMomText", "SentHalfToMomText",
    "SentAllToMomText", "UnusedRivalLossText", "BattleText_MonFainted", "BattleText_UseNextMon",
    "UnusedRivalWinText", "LostAgainstText", "BattleText_EnemyIsAboutToUseWillPlayerChangeMon",
    "BattleText_EnemySentOut", "BattleText_TheresNoWillToBattle", "BattleText_AnEGGCantBattle",
    "BattleText_CantEscape2", "BattleText_TheresNoEscapeFromTrainerBattle",
    "BattleText_GotAwaySafely", "BattleText_UserFledUsingAStringBuffer1", "BattleText_CantEscape",
    "BattleText_UserHurtBySpikes", "RecoveredUsingText", "BattleText_UsersStringBuffer1Activated",
    "BattleText_ItemsCantBeUsedHere", "BattleText_MonIsAlreadyOut", "BattleText_MonCantBeRecalled",
    "BattleText_TheresNoPPLeftForThisMove", "BattleText_TheMoveIsDisabled",
    "BattleText_MonHasNoMovesLeft", "BattleText_TargetsEncoreEnded",
    "BattleText_StringBuffer1GrewToLevel", "", "BattleText_WildMonIsEating",
    "BattleText_WildMonIsAngry", "FastAsleepText", "WokeUpText", "FrozenSolidText", "FlinchedText",
    "MustRechargeText", "DisabledNoMoreText", "IsConfusedText", "HurtItselfText",
    "ConfusedNoMoreText", "BecameConfusedText", "BattleText_ItemHealedConfusion",
    "AlreadyConfusedText", "BattleText_UsersHurtByStringBuffer1",
    "BattleText_UserWasReleasedFromStringBuffer1", "UsedBindText", "WhirlpoolTrapText",
    "FireSpinTrapText", "WrappedByText", "ClampedByText", "StoringEnergyText",
    "UnleashedEnergyText", "HungOnText", "EnduredText", "InLoveWithText", "InfatuationText",
    "DisabledMoveText", "LoafingAroundText", "BeganToNapText", "WontObeyText", "TurnedAwayText",
    "IgnoredOrdersText", "IgnoredSleepingText", "NoPPLeftText", "HasNoPPLeftText",
    "WentToSleepText", "RestedText", "RegainedHealthText", "AttackMissedText", "AttackMissed2Text",
    "CrashedText", "UnaffectedText", "DoesntAffectText", "CriticalHitText", "OneHitKOText",
    "SuperEffectiveText", "NotVeryEffectiveText", "TookDownWithItText", "RageBuildingText",
    "GotAnEncoreText", "SharedPainText", "TookAimText", "SketchedText", "DestinyBondEffectText",
    "SpiteEffectText", "BellChimedText", "FellAsleepText", "AlreadyAsleepText", "WasPoisonedText",
    "BadlyPoisonedText", "AlreadyPoisonedText", "SuckedHealthText", "DreamEatenText",
    "WasBurnedText", "DefrostedOpponentText", "WasFrozenText", "WontRiseAnymoreText",
    "WontDropAnymoreText", "FledFromBattleText", "FledInFearText", "BlownAwayText",
    "PlayerHitTimesText", "EnemyHitTimesText", "MistText", "ProtectedByMistText",
    "GettingPumpedText", "RecoilText", "MadeSubstituteText", "HasSubstituteText", "TooWeakSubText",
    "SubTookDamageText", "SubFadedText", "MimicLearnedMoveText", "WasSeededText", "EvadedText",
    "WasDisabledText", "CoinsScatteredText", "TransformedTypeText", "EliminatedStatsText",
    "TransformedText", "LightScreenEffectText", "ReflectEffectText", "NothingHappenedText",
    "ButItFailedText", "ItFailedText", "DidntAffect1Text", "DidntAffect2Text", "HPIsFullText",
    "DraggedOutText", "ParalyzedText", "FullyParalyzedText", "AlreadyParalyzedText",
    "ProtectedByText", "MirrorMoveFailedText", "StoleText", "CantEscapeNowText",
    "StartedNightmareText", "WasDefrostedText", "PutACurseText", "ProtectedItselfText",
    "ProtectingItselfText", "SpikesText", "IdentifiedText", "StartPerishText",
    "SandstormBrewedText", "BracedItselfText", "FellInLoveText", "CoveredByVeilText",
    "SafeguardProtectText", "MagnitudeText", "ReleasedByText", "ShedLeechSeedText",
    "BlewSpikesText", "DownpourText", "SunGotBrightText", "BellyDrumText", "CopiedStatsText",
    "ForesawAttackText", "BeatUpAttackText", "PresentFailedText", "IgnoredOrders2Text",
    "BattleText_LinkErrorBattleCanceled", "BattleText_NoTimeLeftToday",
};
// clang-format on

// The table at `string_buffer_pointers` holds the addresses of the buffers that texts are filled
// from. Its first five entries name the numbered buffers, which lie one after another in memory.
inline constexpr int STRING_BUFFER_POINTER_COUNT = 7, STRING_BUFFER_POINTER_SIZE = 2;
inline constexpr int STRING_BUFFER_3 = 0, STRING_BUFFER_4 = 1, STRING_BUFFER_5 = 2,
                     STRING_BUFFER_2 = 3, STRING_BUFFER_1 = 4;
inline constexpr int STRING_BUFFER_LENGTH = 19;

/// The battle texts of an edition in their order on the cartridge.
std::vector<std::string_view> battle_text_order(const LayoutProfile& layout);

/// The names of several runs in order: of DAY_CARE_TEXT_RUNS, SLOTS_TEXT_RUNS or the entries of a
/// special run.
std::vector<std::string_view> names_of_runs(std::span<const TextRun> runs);

/// The entries of a special run; none for an unknown one.
std::span<const TextRun> special_text_run(std::string_view run);
inline std::vector<std::string_view> special_text_names(std::string_view run) {
    return names_of_runs(special_text_run(run));
}

/// Whether the edition has the run.
bool has_special_text_run(const LayoutProfile& layout, std::string_view run);

// Where the stub of a text lies; ABSENT for an unknown name or a run that the edition lacks.
int text_run_offset(const LayoutProfile& layout, std::span<const TextRun> runs,
                    std::string_view name);
int special_text_offset(const LayoutProfile& layout, std::string_view run, std::string_view name);
int day_care_text_offset(const LayoutProfile& layout, std::string_view name);
int slots_text_offset(const LayoutProfile& layout, std::string_view name);
int move_deleter_text_offset(const LayoutProfile& layout, std::string_view name);
int name_rater_text_offset(const LayoutProfile& layout, std::string_view name);
int vellcenter_pc_text_offset(const LayoutProfile& layout, std::string_view name);
int mart_text_offset(const LayoutProfile& layout, std::string_view name);

/// What the professor says around a rating: a name of HOLLICK_TEXT_STUBS.
int hollick_text_stub_offset(const RomFile& rom, const LayoutProfile& layout,
                             std::string_view name);

/// Row of the professor's ratings, from 0.
inline int hollick_rating_offset(const LayoutProfile& layout, int index) {
    return record_offset(layout.hollick_ratings, index, HOLLICK_RATING_SIZE);
}

/// Entry of the table of buffer addresses: STRING_BUFFER_3 and so on.
inline int string_buffer_pointer_offset(const LayoutProfile& layout, int index) {
    return record_offset(layout.string_buffer_pointers, index, STRING_BUFFER_POINTER_SIZE);
}

} // namespace tavrel::Gen2Layout
