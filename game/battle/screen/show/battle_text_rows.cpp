/*
 * Finds the line that belongs to a type of event in one of two constant tables, one of cartridge
 * labels and one of complete first generation lines. Each row also says which values of the event
 * fill the line, so that one routine can serve them all. The lookups return a pointer to the row,
 * or null, which sends Gen2BattleTexts::line on to own_line for that type. Types whose wording
 * depends on more than the type, such as USED_MOVE or FAINTED, therefore have no row.
 */
#include "game/battle/screen/show/battle_text_rows.h"

#include <algorithm>
#include <span>

namespace tavrel {

namespace {

using Type = BattleEventType;

// The letters stand in the order in which the text takes its values: PP_REDUCED with "ma" gives
// the name of the move and then the amount. A row without letters gives no values, so any battler
// its text names has to come from the USER and TARGET markers. A leading < or > changes which
// battlers those markers name, but not the values, which are read from the unturned event. The
// mark has to be the first character, since line() tests only that one and values_of skips it.
constexpr BattleTextRow CARTRIDGE_ROWS[] = {
    {Type::MISSED, "AttackMissedText"},
    {Type::NO_EFFECT, "DoesntAffectText"},
    {Type::UNAFFECTED, "UnaffectedText"},
    {Type::IT_FAILED, "ItFailedText"},
    {Type::RECOIL, "RecoilText"},
    {Type::WOKE_UP, "WokeUpText"},
    {Type::THAWED, "WasDefrostedText"},
    {Type::CONFUSE_INFLICTED, "BecameConfusedText"},
    {Type::CONFUSED, "IsConfusedText"},
    {Type::IN_LOVE_WITH, "InLoveWithText"},
    {Type::SNAPPED_OUT, "ConfusedNoMoreText"},
    {Type::HURT_ITSELF, "HurtItselfText"},
    {Type::STAGES_CLEARED, "EliminatedStatsText"},
    {Type::STAGES_COPIED, "CopiedStatsText"},
    {Type::GREW_LEVEL, "BattleText_StringBuffer1GrewToLevel", "cl"},
    {Type::MOVE_FAILED, "ButItFailedText"},
    {Type::MIRROR_MOVE_FAILED, "MirrorMoveFailedText"},
    {Type::ATTACK_MAXIMIZED, "BellyDrumText"},
    {Type::IGNORED_ORDERS, "IgnoredOrders2Text"},
    {Type::BIDE_STORING, "StoringEnergyText"},
    {Type::BIDE_UNLEASHED, "UnleashedEnergyText"},
    {Type::RAGE_BUILDING, "RageBuildingText", "<"},
    {Type::FUTURE_SIGHT_SET, "ForesawAttackText"},
    {Type::FUTURE_SIGHT_HIT, "BattleText_TargetWasHitByFutureSight"},
    {Type::MIMIC_LEARNED, "MimicLearnedMoveText", "m"},
    {Type::SKETCHED_MOVE, "SketchedText", "m"},
    {Type::TYPE_CHANGED, "TransformedTypeText", "y"},
    {Type::DISABLE_INFLICTED, "WasDisabledText", "m"},
    {Type::DISABLE_ENDED, "DisabledNoMoreText"},
    {Type::ATTRACT_INFLICTED, "FellInLoveText"},
    {Type::ENCORE_INFLICTED, "GotAnEncoreText"},
    {Type::ENCORE_ENDED, "BattleText_TargetsEncoreEnded", ">"},
    {Type::HP_RESTORED, "RegainedHealthText"},
    {Type::HP_ALREADY_FULL, "HPIsFullText"},
    {Type::WENT_TO_SLEEP, "WentToSleepText"},
    {Type::RESTED, "RestedText"},
    {Type::BELL_CHIMED, "BellChimedText"},
    {Type::NOTHING_HAPPENED, "NothingHappenedText"},
    {Type::MAGNITUDE, "MagnitudeText", "g"},
    {Type::PRESENT_REFUSED, "PresentFailedText"},
    {Type::CRASHED, "CrashedText"},
    {Type::HURT_BY_SANDSTORM, "SandstormHitsText"},
    {Type::RECOVERED_WITH_ITEM, "BattleText_TargetRecoveredWithItem", ">i"},
    {Type::RECOVERED_USING_ITEM, "RecoveredUsingText", ">i"},
    {Type::RESTORED_PP, "BattleText_UserRecoveredPPUsing", "i"},
    {Type::ITEM_HEALED_CONFUSION, "BattleText_ItemHealedConfusion", ">i"},
    {Type::ITEM_ACTIVATED, "BattleText_UsersStringBuffer1Activated", "i"},
    {Type::ENDURED, "HungOnText", "i"},
    {Type::PROTECTED_ITSELF, "ProtectedItselfText"},
    {Type::PROTECTING_ITSELF, "ProtectingItselfText"},
    {Type::BRACED_ITSELF, "BracedItselfText"},
    {Type::ENDURED_HIT, "EnduredText"},
    {Type::DESTINY_BOND_SET, "DestinyBondEffectText"},
    {Type::TOOK_DOWN_WITH_IT, "TookDownWithItText"},
    {Type::DRAGGED_OUT, "DraggedOutText"},
    {Type::FLED_IN_FEAR, "FledInFearText"},
    {Type::BLOWN_AWAY, "BlownAwayText"},
    {Type::FLED_FROM_BATTLE, "FledFromBattleText"},
    {Type::IDENTIFIED_SET, "IdentifiedText"},
    {Type::TOOK_AIM, "TookAimText"},
    {Type::PP_REDUCED, "SpiteEffectText", "ma"},
    {Type::SHARED_PAIN, "SharedPainText"},
    {Type::STOLE_ITEM, "StoleText", "i"},
    {Type::BEAT_UP_ATTACK, "BeatUpAttackText", "c"},
    {Type::HURT_BY_TRAP, "BattleText_UsersHurtByStringBuffer1", "m"},
    {Type::RELEASED_FROM_TRAP, "BattleText_UserWasReleasedFromStringBuffer1", "m"},
    {Type::CANT_ESCAPE_SET, "CantEscapeNowText"},
    {Type::SWITCH_BLOCKED, "BattleText_MonCantBeRecalled", "s"},
    {Type::SAFEGUARD_PROTECTED, "SafeguardProtectText"},
    {Type::PERISH_SONG_STARTED, "StartPerishText"},
    {Type::PERISH_COUNT, "PerishCountText", "n"},
    {Type::SUBSTITUTE_MADE, "MadeSubstituteText"},
    {Type::SUBSTITUTE_ALREADY, "HasSubstituteText"},
    {Type::SUBSTITUTE_TOO_WEAK, "TooWeakSubText"},
    {Type::SUBSTITUTE_TOOK_DAMAGE, "SubTookDamageText"},
    {Type::SUBSTITUTE_FADED, "SubFadedText"},
    {Type::WAS_SEEDED, "WasSeededText"},
    {Type::LEECH_SEED_SAPPED, "LeechSeedSapsText"},
    {Type::EVADED, "EvadedText"},
    {Type::STATUS_DIDNT_AFFECT, "DidntAffect1Text"},
    {Type::NIGHTMARE_STARTED, "StartedNightmareText"},
    {Type::HURT_BY_NIGHTMARE, "HasANightmareText"},
    {Type::CURSE_SET, "PutACurseText"},
    {Type::HURT_BY_CURSE, "HurtByCurseText"},
    {Type::SPIKES_SET, "SpikesText"},
    {Type::HURT_BY_SPIKES, "BattleText_UserHurtBySpikes"},
    {Type::SHED_LEECH_SEED, "ShedLeechSeedText"},
    {Type::BLEW_SPIKES, "BlewSpikesText"},
    {Type::RELEASED_BY, "ReleasedByText"},
    {Type::MIST_SET, "MistText"},
    {Type::FOCUS_ENERGY_SET, "GettingPumpedText"},
    {Type::MIST_PROTECTED, "ProtectedByMistText"},
    {Type::RUN_FAILED, "BattleText_CantEscape"},
    {Type::COINS_SCATTERED, "CoinsScatteredText"},
    {Type::TRANSFORMED, "TransformedText", "c"},
};

/// The first generation's lines, with the marks of running text: a line scrolls up at \uE001, and
/// the text pauses at \uE007.
constexpr BattleTextRow GEN1_ROWS[] = {
    {Type::RUN_FAILED, "Can't escape!"},
    {Type::THRASHING_ABOUT, "%s's\nthrashing about!", "s"},
    {Type::MISSED, "%s's\nattack missed!", "s"},
    {Type::NO_EFFECT, "It doesn't affect\n%s!", "t"},
    {Type::RECOIL, "%s's\nhit with recoil!", "s"},
    {Type::WOKE_UP, "%s\nwoke up!", "s"},
    {Type::THAWED, "Fire defrosted\n%s!", "s"},
    {Type::CONFUSE_INFLICTED, "%s\nbecame confused!", "t"},
    {Type::CONFUSED, "%s\nis confused!", "s"},
    {Type::SNAPPED_OUT, "%s's\nconfused no more!", "s"},
    {Type::HURT_ITSELF, "It hurt itself in\nits confusion!"},
    {Type::STAGES_CLEARED, "All STATUS changes\nare eliminated!"},
    {Type::GREW_LEVEL, "%s grew\nto level %d!", "cl"},
    {Type::MOVE_OFFERED, ""},
    {Type::MOVE_FAILED, "But, it failed!"},
    {Type::MIRROR_MOVE_FAILED, "The MIRROR MOVE\nfailed!"},
    {Type::BIDE_STORING, "%s\nis saving energy!", "s"},
    {Type::BIDE_UNLEASHED, "%s\nunleashed energy!", "s"},
    {Type::RAGE_BUILDING, "%s's\nRAGE is building!", "t"},
    {Type::MIMIC_LEARNED, "%s\nlearned\uE001%s!", "sm"},
    {Type::TYPE_COPIED, "Converted type to\n%s's!", "t"},
    {Type::DISABLE_INFLICTED, "%s's\n%s was\uE001disabled!", "tm"},
    {Type::DISABLE_ENDED, "%s's\ndisabled no more!", "s"},
    {Type::HP_RESTORED, "%s\nregained health!", "s"},
    {Type::HP_ALREADY_FULL, "But, it failed!"},
    {Type::WENT_TO_SLEEP, "%s\nstarted sleeping!", "s"},
    {Type::RESTED, "%s\nfell asleep and\uE001became healthy!", "s"},
    {Type::NOTHING_HAPPENED, "No effect!"},
    {Type::CRASHED, "%s\nkept going and\uE001crashed!", "s"},
    {Type::SUBSTITUTE_MADE, "It created a\nSUBSTITUTE!"},
    {Type::SUBSTITUTE_ALREADY, "%s\nhas a SUBSTITUTE!", "s"},
    {Type::SUBSTITUTE_TOO_WEAK, "Too weak to make\na SUBSTITUTE!"},
    {Type::SUBSTITUTE_TOOK_DAMAGE, "The SUBSTITUTE\ntook damage for\uE001%s!", "t"},
    {Type::SUBSTITUTE_FADED, "%s's\nSUBSTITUTE broke!", "t"},
    {Type::WAS_SEEDED, "%s\nwas seeded!", "t"},
    {Type::LEECH_SEED_SAPPED, "LEECH SEED saps\n%s!", "s"},
    {Type::EVADED, "%s\nevaded attack!", "t"},
    {Type::STATUS_DIDNT_AFFECT, "It didn't affect\n%s!", "t"},
    {Type::UNAFFECTED, "%s\nis unaffected!", "t"},
    {Type::MIST_SET, "%s's\nshrouded in mist!", "s"},
    {Type::FOCUS_ENERGY_SET, "\uE007%s's\ngetting pumped!", "s"},
    {Type::COINS_SCATTERED, "Coins scattered\neverywhere!"},
    {Type::TRANSFORMED, "%s\ntransformed into\uE001%s!", "st"},
    {Type::FLED_FROM_BATTLE, "%s\nran from battle!", "s"},
    {Type::FLED_IN_FEAR, "%s\nran away scared!", "t"},
    {Type::BLOWN_AWAY, "%s\nran away scared!", "t"},
    {Type::TRAPPED, ""},
    {Type::SCREEN_FADED, ""},
};

// Goes through the rows in order and stops at the first of the type, so a second row for one type
// would never be reached; apart from that, the order of the tables does not matter. The span is
// only a view: the pointer leads into the constant array behind it, which lasts as long as the
// program, so callers may keep it.
const BattleTextRow* find(std::span<const BattleTextRow> rows, Type type) {
    const auto found = std::ranges::find(rows, type, &BattleTextRow::type);
    return found == rows.end() ? nullptr : &*found;
}

} // namespace

// Null here does not mean that an event is silent. THRASHING_ABOUT and TYPE_COPIED have rows only
// in the other table, while CRITICAL_HIT has none in either and gets its words in own_line. A type
// given a row here no longer reaches its case in own_line when the texts are labelled.
const BattleTextRow* cartridge_row(Type type) {
    return find(CARTRIDGE_ROWS, type);
}

// Any row found here settles the line, whatever its text, so own_line is not asked: TRAPPED and
// SCREEN_FADED have cases there that line() reaches only with labelled texts. The letters must
// match each %s and %d in order, as in DISABLE_INFLICTED with "tm", the target first and then the
// move. The marks < and > have no effect here, because line() looks for them only in cartridge
// rows; RAGE_BUILDING, which uses < there, names its battler with "t" here.
const BattleTextRow* gen1_row(Type type) {
    return find(GEN1_ROWS, type);
}

} // namespace tavrel
