/*
 * Checks what a single move does: its damage, side effects, messages and the order of its events.
 * Most tests are tables handed to run(), where a case gives the move's data, the rolls in the
 * order they are drawn and changes to the battle, followed by the events and HP to expect. The
 * later tests build a small game of their own and call use_move directly, because they look at
 * single events, animations above all, which the told text leaves out. Rolls are part of what is
 * tested: a rule that draws one more or in another order shifts the meaning of those behind it.
 */
#include "effect_fixture.h"
#include "game/gen1/layout/battle_animation.h"

namespace tavrel {
namespace {

using Effects = EffectFixture;

// Rolls of a hit: critical (0 to 255), variation (217 to 255), and the move's own.
constexpr std::int64_t NO_CRITICAL = 255, FULL = 255;

// The told text names the side before each event, 0 for the user and 1 for its target. A hit draws
// a critical roll, then the variation, and then an accuracy roll if the move can miss.
TEST_F(Effects, PlainHits) {
    // Both sides have 50 HP. Level 20 gives a factor of 20 * 2 / 5 + 2 = 10, so power 40 does 10 *
    // 40 / 50 + 2 = 10 and leaves 40. A critical hit doubles the 8 before adding 2, which makes 18
    // and leaves 32. The third case does 24 * 217 / 255 = 20, rounded down. Accuracy 100 misses on
    // a roll of 100, so only lower rolls hit. Without any effect on the target the variation is
    // not even drawn.
    const EffectCase cases[] = {
        {.what = "a hit",
         .move = {{"power", 40}},
         .rolls = {NO_CRITICAL, FULL},
         .told = "0 used_move, 1 hp_bar, 0 hit",
         .enemy_hp = 40},
        {.what = "a critical hit doubles before the last two",
         .move = {{"power", 40}},
         .rolls = {16, FULL},
         .told = "0 used_move, 1 hp_bar, 0 hit, 0 critical_hit",
         .enemy_hp = 32},
        {.what = "of the user's type, and twice super effective",
         .move = {{"power", 10}, {"type", 21}}, // 4, 6, 24
         .rolls = {NO_CRITICAL, 217},           // 24 * 217 / 255
         .told = "0 used_move, 1 hp_bar, 0 hit, 0 effectiveness",
         .enemy_hp = 30},
        {.what = "no effect",
         .move = {{"power", 40}, {"type", 23}},
         .rolls = {NO_CRITICAL},
         .told = "0 used_move, 0 no_effect"},
        {.what = "a miss",
         .move = {{"power", 40}, {"accuracy", 100}},
         .rolls = {NO_CRITICAL, FULL, 100},
         .told = "0 used_move, 0 missed"},
        {.what = "protected",
         .move = {{"power", 40}},
         .rolls = {NO_CRITICAL, FULL},
         .told = "0 used_move, 0 protecting_itself, 0 missed",
         .prepare = [](Battle& b) { b.enemy().set(Gen2Substatus::PROTECT); }},
        {.what = "out of reach, whatever the aim",
         .move = {{"power", 40}},
         .rolls = {NO_CRITICAL, FULL},
         .told = "0 used_move, 0 missed",
         .prepare = [](Battle& b) { b.enemy().set(Gen2Substatus::FLYING); }},
        {.what = "locked on",
         .move = {{"power", 40}, {"accuracy", 1}},
         .rolls = {NO_CRITICAL, FULL},
         .told = "0 used_move, 1 hp_bar, 0 hit",
         .prepare =
             [](Battle& b) { b.enemy().set(Gen2Substatus::FLYING | Gen2Substatus::LOCK_ON); },
         .enemy_hp = 40},
        {.what = "a substitute takes it",
         .move = {{"power", 40}},
         .rolls = {NO_CRITICAL, FULL},
         .told = "0 used_move, 0 substitute_took_damage, 0 substitute_faded, 1 substitute_pic",
         .prepare =
             [](Battle& b) {
                 b.enemy().set(Gen2Substatus::SUBSTITUTE);
                 // Just what the hit does, so the doll breaks at exactly zero and the enemy's own
                 // HP stays as it was.
                 b.enemy().substitute_hp = 10;
             }},
        {.what = "endured",
         .move = {{"power", 40}},
         .rolls = {NO_CRITICAL, FULL},
         .told = "0 used_move, 1 hp_bar, 0 hit, 0 endured_hit",
         .prepare =
             [](Battle& b) {
                 b.enemy().set(Gen2Substatus::ENDURE);
                 // Less than the 10 the hit does; without enduring it would faint.
                 b.enemy().hp = 5;
             },
         .enemy_hp = 1},
        {.what = "a bond takes both",
         .move = {{"power", 40}},
         .rolls = {NO_CRITICAL, FULL},
         .told =
             "0 used_move, 1 hp_bar, 0 hit, 0 took_down_with_it, 0 hp_bar, 1 fainted, 0 fainted",
         .prepare =
             [](Battle& b) {
                 b.enemy().set(Gen2Substatus::DESTINY_BOND);
                 // The hit has to be deadly for the bond to work. The target is told to faint
                 // first, then the user.
                 b.enemy().hp = 5;
             },
         .hp = 0,
         .enemy_hp = 0},
    };
    run(cases);
}

TEST_F(Effects, PlainHitsOfTheFirstGeneration) {
    // Here the accuracy roll is drawn even for a sure hit, and 255 misses while 254 hits. A
    // critical hit counts level 20 as 40: 40 * 2 / 5 + 2 = 18, then 18 * 40 / 50 + 2 = 16, which
    // leaves 34. Binding holds a target the type cannot hurt, but not one whose damage was rounded
    // down to 0, since that counts as a miss.
    const EffectCase cases[] = {
        {.what = "even a sure hit may miss",
         .move = {{"power", 40}},
         .rolls = {NO_CRITICAL, FULL, 255},
         .told = "0 used_move, 0 missed"},
        {.what = "a critical hit doubles the level", // 18 * 40 / 50 + 2
         .move = {{"power", 40}},
         .rolls = {24, FULL, 254},
         .told = "0 used_move, 1 hp_bar, 0 hit, 0 critical_hit",
         .enemy_hp = 34},
        {.what = "told by the last matchup only",
         .move = {{"power", 10}, {"type", 21}},
         .rolls = {NO_CRITICAL, FULL, 0},
         .told = "0 used_move, 1 hp_bar, 0 hit, 0 effectiveness",
         .enemy_hp = 26},
        {.what = "binding also whom it cannot hurt",
         .move = {{"power", 15}, {"effect", 42}, {"type", 23}},
         .rolls = {0, 0, NO_CRITICAL},
         .told = "0 used_move, 0 trapped, 0 no_effect",
         .check = [](Battle& b) { EXPECT_NE(b.enemy().trapping_move, 0); }},
        {.what = "but nobody whom it hardly scratches", // 2, 1, 0
         .move = {{"power", 1}, {"effect", 42}, {"type", 24}},
         .rolls = {0, 0, NO_CRITICAL},
         .told = "0 used_move, 0 trapped, 0 missed",
         .check = [](Battle& b) { EXPECT_EQ(b.enemy().trapping_move, 0); }},
        {.what = "letting go when it cannot move",
         .move = {{"power", 15}, {"effect", 42}},
         .rolls = {62},
         .told = "0 cannot_move",
         .prepare =
             [](Battle& b) {
                 b.player().status = Gen2Status::PARALYSIS;
                 // The target is still bound for three turns, yet the hold ends at once when the
                 // user is stopped by its paralysis.
                 b.enemy().trapping_move = 1;
                 b.enemy().trapped_turns = 3;
             },
         .check = [](Battle& b) { EXPECT_EQ(b.enemy().trapping_move, 0); }},
        {.what = "raging with a mod's move",
         .move = {{"number", 7}, {"power", 40}, {"effect", 81}},
         .rolls = {NO_CRITICAL, 0, FULL},
         .told = "0 used_move, 1 hp_bar, 0 hit",
         .enemy_hp = 40,
         .check = [](Battle& b) { EXPECT_EQ(move_for(b, Side::PLAYER, 1), 7); }},
    };
    // The edition's name selects the first generation's rules; the tables without one run under
    // the second's.
    run(cases, "tarsel");
}

// These moves hit like the plain ones, for 10 with power 40, and then do something else. The
// chance of that is compared like accuracy: with 77, a roll of 76 poisons and 77 does not.
TEST_F(Effects, HitsThatDoMore) {
    // Thawing needs no luck: the chance of 0 rules out a burn, and the target thaws all the same.
    // In the sun thunder misses on 128, half of 256. The drop in defense fails its first roll with
    // 255 and succeeds on the second with 0. Recoil is a quarter of the damage, 10 / 4 = 2, and
    // draining gives back half, 5. The jump would have done 10 * 200 / 50 + 2 = 42, so the crash
    // costs 42 / 8 = 5.
    const EffectCase cases[] = {
        {.what = "poison",
         .move = {{"power", 40}, {"effect", 2}, {"effect_chance", 77}},
         .rolls = {NO_CRITICAL, FULL, 76},
         .told = "0 used_move, 1 hp_bar, 0 hit, 0 status_inflicted",
         .enemy_hp = 40,
         .check = [](Battle& b) { EXPECT_EQ(b.enemy().status, Gen2Status::POISON); }},
        {.what = "not this time",
         .move = {{"power", 40}, {"effect", 2}, {"effect_chance", 77}},
         .rolls = {NO_CRITICAL, FULL, 77},
         .told = "0 used_move, 1 hp_bar, 0 hit",
         .enemy_hp = 40},
        {.what = "fire thaws whatever the roll",
         .move = {{"power", 40}, {"effect", 4}, {"effect_chance", 0}},
         .rolls = {NO_CRITICAL, FULL, 0},
         .told = "0 used_move, 1 hp_bar, 0 hit, 1 thawed",
         .prepare = [](Battle& b) { b.enemy().status = Gen2Status::FREEZE; },
         .enemy_hp = 40,
         .check = [](Battle& b) { EXPECT_EQ(b.enemy().status, 0); }},
        {.what = "thunder never misses in the rain",
         .move = {{"power", 40}, {"effect", 152}, {"accuracy", 1}},
         .rolls = {NO_CRITICAL, 255, FULL},
         .told = "0 used_move, 1 hp_bar, 0 hit",
         .prepare = [](Battle& b) { b.weather = Weather::RAIN; },
         .enemy_hp = 40},
        {.what = "and half of the time in the sun",
         .move = {{"power", 40}, {"effect", 152}},
         .rolls = {NO_CRITICAL, 128},
         .told = "0 used_move, 0 missed",
         .prepare = [](Battle& b) { b.weather = Weather::SUN; }},
        {.what = "one's own fire thaws oneself",
         .move = {{"number", 172}, {"power", 40}, {"effect", 108}},
         .rolls = {NO_CRITICAL, FULL, 255},
         .told = "0 used_move, 1 hp_bar, 0 hit, 0 thawed",
         .prepare = [](Battle& b) { b.player().status = Gen2Status::FREEZE; },
         .enemy_hp = 40,
         .check = [](Battle& b) { EXPECT_EQ(b.player().status, 0); }},
        {.what = "no ice in the sun",
         .move = {{"power", 40}, {"effect", 5}, {"effect_chance", 255}},
         .rolls = {NO_CRITICAL, FULL, 0},
         .told = "0 used_move, 1 hp_bar, 0 hit",
         .prepare = [](Battle& b) { b.weather = Weather::SUN; },
         .enemy_hp = 40},
        {.what = "flinching, if it has yet to move",
         .move = {{"power", 40}, {"effect", 31}, {"effect_chance", 255}},
         .rolls = {NO_CRITICAL, FULL, 0},
         .told = "0 used_move, 1 hp_bar, 0 hit",
         .enemy_hp = 40,
         .check = [](Battle& b) { EXPECT_TRUE(b.enemy().has(Gen2Substatus::FLINCHED)); }},
        {.what = "lower defense: the second roll decides",
         .move = {{"power", 40}, {"effect", 69}, {"effect_chance", 50}},
         .rolls = {NO_CRITICAL, FULL, 255, 0},
         .told = "0 used_move, 1 hp_bar, 0 hit, 0 stat_changed",
         .enemy_hp = 40},
        {.what = "recoil",
         .move = {{"power", 40}, {"effect", 48}},
         .rolls = {NO_CRITICAL, FULL},
         .told = "0 used_move, 1 hp_bar, 0 hit, 0 hp_bar, 0 recoil",
         .hp = 48,
         .enemy_hp = 40},
        {.what = "draining",
         .move = {{"power", 40}, {"effect", 3}},
         .rolls = {NO_CRITICAL, FULL},
         .told = "0 used_move, 1 hp_bar, 0 hit, 0 hp_bar, 0 drained",
         .prepare = [](Battle& b) { b.player().hp = 20; },
         .hp = 25,
         .enemy_hp = 40},
        {.what = "a blast halves defense and takes the user, even when it misses",
         .move = {{"power", 40}, {"effect", 7}, {"accuracy", 100}},
         .rolls = {NO_CRITICAL, FULL, 100},
         .told = "0 used_move, 0 missed, 0 fainted",
         .hp = 0},
        {.what = "theft",
         .move = {{"power", 40}, {"effect", 105}, {"effect_chance", 255}},
         .rolls = {NO_CRITICAL, FULL, 0},
         .told = "0 used_move, 1 hp_bar, 0 hit, 0 stole_item",
         .prepare = [](Battle& b) { b.enemy().item = 7; },
         .enemy_hp = 40,
         .check = [](Battle& b) { EXPECT_EQ(b.player().item, 7); }},
        {.what = "a jump that misses", // an eighth of what it would have done
         .move = {{"power", 200}, {"effect", 45}, {"accuracy", 1}},
         .rolls = {NO_CRITICAL, FULL, 1},
         .told = "0 used_move, 0 missed, 0 crashed, 0 hp_bar",
         .hp = 45},
    };
    run(cases);
}

// For most of these the power of 1 is only a placeholder, and the effect works out the damage or
// another power. Those that set the damage outright draw neither a critical roll nor a variation,
// which is why some cases have no rolls at all.
TEST_F(Effects, DamageByRulesOfItsOwn) {
    // Level 20 does 20. Half of 9 is 4, which leaves 5. The quake's roll of 89 means power 50: 10
    // * 50 / 50 + 2 = 12. The present heals a quarter of 50, 12, so 10 becomes 22. Happiness 100
    // gives power 100 * 10 / 25 = 40 and the usual 10. Two cuts before this one double the damage
    // twice: 4 * 2 * 2 = 16. A move that fells at once hits with 75 against an accuracy of 76, but
    // fails without a roll against a higher level.
    const EffectCase cases[] = {
        {.what = "by level",
         .move = {{"power", 1}, {"effect", 87}},
         .told = "0 used_move, 1 hp_bar, 0 hit",
         .enemy_hp = 30},
        {.what = "by level, but not on everybody",
         .move = {{"power", 1}, {"effect", 87}, {"type", 23}},
         .told = "0 used_move, 0 no_effect"},
        {.what = "half of what is left",
         .move = {{"power", 1}, {"effect", 40}},
         .told = "0 used_move, 1 hp_bar, 0 hit",
         .prepare = [](Battle& b) { b.enemy().hp = 9; },
         .enemy_hp = 5},
        {.what = "out of despair", // 5 of 50: 4 pixels, power 150
         .move = {{"power", 1}, {"effect", 99}},
         .told = "0 used_move, 1 hp_bar, 0 hit",
         .prepare = [](Battle& b) { b.player().hp = 5; },
         .hp = 5,
         .enemy_hp = 18},
        {.what = "all at once",
         .move = {{"power", 1}, {"effect", 38}, {"accuracy", 76}},
         .rolls = {75},
         .told = "0 used_move, 1 hp_bar, 0 ohko, 0 critical_hit, 1 fainted",
         .enemy_hp = 0},
        {.what = "only a doll",
         .move = {{"power", 1}, {"effect", 38}, {"accuracy", 76}},
         .rolls = {75},
         .told = "0 used_move, 0 substitute_took_damage, 0 substitute_faded, 1 substitute_pic, "
                 "0 critical_hit",
         .prepare =
             [](Battle& b) {
                 b.enemy().set(Gen2Substatus::SUBSTITUTE);
                 // The doll takes the blow that would have felled the enemy and breaks in its
                 // place.
                 b.enemy().substitute_hp = 10;
             }},
        {.what = "never on whoever is above",
         .move = {{"power", 1}, {"effect", 38}, {"accuracy", 76}},
         .told = "0 used_move, 0 unaffected",
         .prepare = [](Battle& b) { b.enemy().level = 21; }},
        {.what = "given back twice",
         .move = {{"number", 68}, {"power", 1}, {"effect", 89}},
         .told = "0 used_move, 1 hp_bar, 0 hit",
         .prepare =
             [](Battle& b) {
                 b.enemy().last_counter_move = 2;
                 // The 7 recorded here come back doubled, 14, and leave 36. Without this record,
                 // as in the next case, the move misses although the enemy's last move is known.
                 b.record_damage_taken(Side::PLAYER, Side::ENEMY, 2, 0, 7);
             },
         .enemy_hp = 36},
        {.what = "nothing to give back",
         .move = {{"number", 68}, {"power", 1}, {"effect", 89}},
         .told = "0 used_move, 0 missed",
         .prepare = [](Battle& b) { b.enemy().last_counter_move = 2; }},
        {.what = "leaves one",
         .move = {{"power", 40}, {"effect", 101}},
         .rolls = {NO_CRITICAL, FULL},
         .told = "0 used_move, 1 hp_bar, 0 hit",
         .prepare = [](Battle& b) { b.enemy().hp = 10; },
         .enemy_hp = 1},
        {.what = "a quake",
         .move = {{"power", 1}, {"effect", 126}},
         .rolls = {NO_CRITICAL, 89, FULL},
         .told = "0 used_move, 0 magnitude, 1 hp_bar, 0 hit",
         .enemy_hp = 38},
        {.what = "a present that heals",
         .move = {{"power", 1}, {"effect", 122}},
         .rolls = {NO_CRITICAL, 205},
         .told = "0 used_move, 1 hp_bar, 1 hp_restored",
         .prepare = [](Battle& b) { b.enemy().hp = 10; },
         .enemy_hp = 22},
        {.what = "a present for whom it cannot reach",
         .move = {{"power", 1}, {"effect", 122}, {"type", 23}},
         .rolls = {NO_CRITICAL},
         .told = "0 used_move, 0 no_effect"},
        {.what = "from happiness",
         .move = {{"power", 1}, {"effect", 121}},
         .rolls = {NO_CRITICAL, FULL},
         .told = "0 used_move, 1 hp_bar, 0 hit",
         .prepare = [](Battle& b) { b.player().happiness = 100; },
         .enemy_hp = 40},
        {.what = "harder with each cut",
         .move = {{"power", 10}, {"effect", 119}},
         .rolls = {NO_CRITICAL, FULL},
         .told = "0 used_move, 1 hp_bar, 0 hit",
         .prepare = [](Battle& b) { b.player().fury_cutter_count = 2; },
         .enemy_hp = 34},
        {.what = "until one misses",
         .move = {{"power", 10}, {"effect", 119}, {"accuracy", 100}},
         .rolls = {NO_CRITICAL, FULL, 100},
         .told = "0 used_move, 0 missed",
         .prepare = [](Battle& b) { b.player().fury_cutter_count = 2; },
         .check = [](Battle& b) { EXPECT_EQ(b.player().fury_cutter_count, 0); }},
    };
    run(cases);
}

// State that lasts over several turns is written straight into the battle, so that a case needs to
// play only the turn it is about, be it the first, a later one or the last.
TEST_F(Effects, SeveralHitsAndTurns) {
    // Power 20 does 10 * 20 / 50 + 2 = 6, or 4 * 2 + 2 = 10 when critical. The three hits
    // therefore do 6 + 10 + 6 = 22. The third roll, 1, sets their number; it is drawn once, during
    // the first hit, while critical hit and variation are drawn anew for each. The kick ends after
    // one because of its own roll, not because of the 3 left over in battle_anim_param.
    const EffectCase cases[] = {
        {.what = "three hits, each reckoned anew",
         .move = {{"power", 20}, {"effect", 29}},
         .rolls = {NO_CRITICAL, FULL, 1, 16, FULL, NO_CRITICAL, FULL},
         .told =
             "0 used_move, 1 hp_bar, 0 hit, 1 hp_bar, 0 hit, 0 critical_hit, 1 hp_bar, 0 hit, 0 "
             "hit_times",
         .enemy_hp = 28},
        {.what = "two hits",
         .move = {{"power", 20}, {"effect", 44}},
         .rolls = {NO_CRITICAL, FULL, NO_CRITICAL, FULL},
         .told = "0 used_move, 1 hp_bar, 0 hit, 1 hp_bar, 0 hit, 0 hit_times",
         .enemy_hp = 38},
        {.what = "a kick, whatever was kicked before",
         .move = {{"power", 40}, {"effect", 104}},
         .rolls = {NO_CRITICAL, FULL, 1},
         .told = "0 used_move, 1 hp_bar, 0 hit, 0 hit_times",
         .prepare = [](Battle& b) { b.battle_anim_param = 3; },
         .enemy_hp = 40},
        {.what = "a charge",
         .move = {{"power", 40}, {"effect", 39}},
         .told = "0 charging_up",
         .check = [](Battle& b) { EXPECT_EQ(b.player().charged_move, 1); }},
        {.what = "and its release, for no PP",
         .move = {{"power", 40}, {"effect", 39}},
         .rolls = {NO_CRITICAL, FULL},
         .told = "0 used_move, 1 hp_bar, 0 hit",
         .prepare =
             [](Battle& b) {
                 b.player().set(Gen2Substatus::CHARGING);
                 // The charge of the case before leaves exactly this state behind. The release
                 // then takes no PP, so all 20 are left.
                 b.player().charged_move = 1;
             },
         .enemy_hp = 40,
         .check = [](Battle& b) { EXPECT_EQ(b.player().pp_left(0), 20); }},
        {.what = "no charge in the sun",
         .move = {{"power", 40}, {"effect", 151}, {"type", 22}},
         .rolls = {NO_CRITICAL, FULL},
         .told = "0 used_move, 1 hp_bar, 0 hit",
         .prepare = [](Battle& b) { b.weather = Weather::SUN; },
         .enemy_hp = 40},
        {.what = "a head that hardens while it charges",
         .move = {{"power", 40}, {"effect", 145}},
         .told = "0 charging_up, 0 stat_changed"},
        {.what = "into the air, with a mod's move",
         .move = {{"number", 7}, {"power", 40}, {"effect", 155}},
         .told = "0 disappear_user, 0 charging_up",
         .check = [](Battle& b) { EXPECT_TRUE(b.player().has(Gen2Substatus::FLYING)); }},
        {.what = "rolling: the fourth time, with a mod's move",
         .move = {{"number", 7}, {"power", 10}, {"effect", 117}},
         .rolls = {NO_CRITICAL, FULL},
         .told = "0 used_move, 1 hp_bar, 0 hit",
         .prepare =
             [](Battle& b) {
                 b.player().set(Gen2Substatus::ROLLOUT);
                 // Three rolls came before, so the damage doubles three times: 4 * 8 = 32, which
                 // leaves 18.
                 b.player().rollout_count = 3;
             },
         .enemy_hp = 18,
         .check = [](Battle& b) { EXPECT_EQ(move_for(b, Side::PLAYER, 1), 7); }},
        {.what = "the end of a rampage",
         .move = {{"power", 40}, {"effect", 27}},
         .rolls = {2, NO_CRITICAL, FULL},
         .told = "0 used_move, 1 hp_bar, 0 hit",
         .prepare =
             [](Battle& b) {
                 b.player().set(Gen2Substatus::RAMPAGING);
                 // The last turn of the rampage. The 2 drawn ahead of the hit is how long the user
                 // will be confused.
                 b.player().rampage_turns = 1;
             },
         .enemy_hp = 40,
         .check = [](Battle& b) { EXPECT_EQ(b.player().confusion_turns, 2); }},
        {.what = "bound",
         .move = {{"power", 40}, {"effect", 42}},
         .rolls = {NO_CRITICAL, FULL, 5},
         .told = "0 used_move, 1 hp_bar, 0 hit, 0 trapped",
         .enemy_hp = 40,
         .check = [](Battle& b) { EXPECT_EQ(b.enemy().trapped_turns, 5); }},
        {.what = "stored energy is let go",
         .move = {{"power", 1}, {"effect", 26}},
         .told = "0 bide_unleashed, 1 hp_bar, 0 hit",
         .prepare =
             [](Battle& b) {
                 b.player().set(Gen2Substatus::BIDE);
                 b.player().bide_turns = 1;
                 // Let go doubled: 24, which leaves 26.
                 b.player().bide_damage = 12;
             },
         .enemy_hp = 26},
        {.what = "the party helps", // 50 * 10 * 10 / 50 / 50 + 2, twice
         .move = {{"power", 10}, {"effect", 154}},
         .rolls = {NO_CRITICAL, FULL, NO_CRITICAL, FULL},
         .told =
             "0 used_move, 0 beat_up_attack, 1 hp_bar, 0 hit, 0 beat_up_attack, 1 hp_bar, 0 hit",
         .enemy_hp = 42},
    };
    run(cases);
}

TEST_F(Effects, APresentIsSeenBeforeItHurts) {
    constexpr int PRESENT = 217;
    // Types that are not given must match the 0 of this matchup, which makes the present super
    // effective.
    const TestGame game =
        TestGameBuilder()
            .species(OTTER, {{"name", "OTTER"}})
            .move(PRESENT, {{"pp", 10}, {"power", 1}, {"accuracy", 255}, {"effect", 122}})
            .matchup(0, 0, 20)
            .build();
    const auto otter = [&] {
        return *Party::create({*BattleMon::create(*game, rules_, OTTER, 50)});
    };
    // The middle roll decides that the present hurts rather than heals; compare the 205 that heals
    // in the table above.
    ScriptedRandom random{NO_CRITICAL, 0, FULL};
    const auto battle = Battle::create(*game, random, {otter(), otter()});
    BattleEvents events;
    // The move is given by number, with -1 where a slot of the user would stand.
    use_move(*battle, Side::PLAYER, -1, PRESENT, events);
    ASSERT_EQ(events[1].type, BattleEventType::ANIMATION);
    EXPECT_EQ(events[1].index, PRESENT);
    EXPECT_NE(events[1].after_anim, 0) << "and whoever gets it flinches";
    EXPECT_EQ(events[1].effectiveness, 20) << "with the sound of such a blow";
    EXPECT_EQ(told(events), "0 used_move, 1 hp_bar, 0 hit, 0 effectiveness");
}

// The new picture must come after the animation, or the move would be played with a user that has
// already changed.
TEST_F(Effects, APictureChangesWhenTheMoveHasBeenSeen) {
    using namespace Gen2MoveEffect;
    struct Case {
        int move, effect;
        BattleEventType change;
    };
    for (const Case& c : {Case{MINIMIZE_MOVE, EVASION_UP, BattleEventType::MINIMIZED},
                          {144, TRANSFORM, BattleEventType::TRANSFORMED}}) {
        SCOPED_TRACE(c.move);
        const TestGame game = TestGameBuilder()
                                  .species(OTTER, {{"name", "OTTER"}})
                                  .move(c.move, {{"pp", 10}, {"effect", c.effect}})
                                  .build();
        const auto otter = [&] {
            return *Party::create({*BattleMon::create(*game, rules_, OTTER, 20)});
        };
        const auto battle = Battle::create(*game, random_, {otter(), otter()});
        BattleEvents events;
        use_move(*battle, Side::PLAYER, -1, c.move, events);
        ASSERT_GE(events.size(), 3U);
        EXPECT_EQ(events[1].type, BattleEventType::ANIMATION);
        EXPECT_EQ(events[1].index, c.move);
        EXPECT_EQ(events[2].type, c.change);
    }
}

TEST_F(Effects, ADollThatMadeWayComesBack) {
    using namespace Gen2MoveEffect;
    // Values of the doll's event: 1 when it makes way for the user's picture, 2 when it comes
    // back.
    constexpr int LOWERED = 1, RAISED = 2;
    struct Case {
        const char *what, *edition;
        int effect, accuracy, enemy_hp, doll;
    };
    // With 1 HP the enemy falls to the first hit, and the remaining ones are dropped; the doll has
    // to return all the same. Accuracy 0 forces a miss. Each party has a single mon, so nobody
    // joins in the last case. In the two cases that end with LOWERED the doll does not come back
    // by the end of the move.
    const Case cases[] = {
        {"the first of several hits was enough", "tarsel", MULTI_HIT, 255, 1, RAISED},
        {"they miss", "quenloe", MULTI_HIT, 0, 50, RAISED},
        {"but not when a kick does", "quenloe", TRIPLE_KICK, 0, 50, LOWERED},
        {"nor when nobody else can help", "quenloe", BEAT_UP, 255, 50, LOWERED},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        const TestGame game =
            TestGameBuilder(c.edition)
                .species(OTTER, {{"name", "OTTER"}})
                .move(SCRATCH,
                      {{"pp", 10}, {"power", 1}, {"accuracy", c.accuracy}, {"effect", c.effect}})
                .build();
        const auto otter = [&] {
            return *Party::create({*BattleMon::create(*game, rules_, OTTER, 20)});
        };
        const auto battle = Battle::create(*game, random_, {otter(), otter()});
        battle->player().set(Gen2Substatus::SUBSTITUTE);
        battle->enemy().hp = c.enemy_hp;
        BattleEvents events;
        use_move(*battle, Side::PLAYER, -1, SCRATCH, events);
        // Searched from the back, because the doll may go down and come up within one move and
        // only its final state counts.
        const auto last =
            std::ranges::find(events.rbegin(), events.rend(), SUBSTITUTE_MOVE, &BattleEvent::index);
        // Without any such event the search ends at rend(), which must not be read.
        ASSERT_NE(last, events.rend());
        EXPECT_EQ(last->param, c.doll);
    }
}

class Gen1Effects : public Gen1BattleFixture {};

TEST_F(Gen1Effects, WhoDigsForNothingIsSeenAgain) {
    // The ground move has no effect at all on the flying type both sides have, so digging is
    // always for nothing. It is the way to reach a second turn that ends without a hit while the
    // user is still out of sight.
    constexpr int DIG = 91, UNDERGROUND = 4, AIR = 2;
    TestGameBuilder builder("tarsel");
    const TestGame game = builder.species(HERON, {{"name", "HERON"}, {"types", List{AIR, AIR}}})
                              .move(DIG, {{"pp", 10},
                                          {"power", 100},
                                          {"accuracy", 255},
                                          {"type", UNDERGROUND},
                                          {"effect", Gen2MoveEffect::FLY_OR_DIG}})
                              .matchup(UNDERGROUND, AIR, 0)
                              .build();
    const int moves[] = {DIG};
    const auto heron = [&] {
        return *Party::create({*BattleMon::create(*game, rules_, HERON, 20, moves)});
    };
    // Both sides take a turn as the digger, since the animation has to be played from the digger's
    // side.
    for (const Side digger : SIDES) {
        SCOPED_TRACE(static_cast<int>(digger));
        const auto battle = Battle::create(*game, random_, {heron(), heron()});
        BattleEvents events;
        use_move(*battle, digger, 0, DIG, events);
        EXPECT_TRUE(battle->mon(digger).is_hidden());
        // Drops the events of the turn underground, so that the search below finds only what the
        // second turn shows.
        events.clear();
        use_move(*battle, digger, 0, DIG, events);
        EXPECT_EQ(told(events), format_text("%d used_move, %d no_effect", static_cast<int>(digger),
                                            static_cast<int>(digger)));
        const BattleEvent* shown = find(events, BattleEventType::ANIMATION);
        ASSERT_NE(shown, nullptr);
        EXPECT_EQ(shown->index, Gen1Layout::ANIM_ID_STATUS_AFFECTED);
        EXPECT_EQ(shown->enemy_turn, digger == Side::ENEMY);

        // Goes underground once more, now to be stopped there rather than to strike in vain.
        use_move(*battle, digger, 0, DIG, events);
        // Slot 0 holds the digging move, so disabling it keeps the user from finishing it. An
        // animation must follow here too, as the user would otherwise stay out of sight.
        battle->mon(digger).disabled_slot = 0; // it digs because another move called this one
        battle->mon(digger).disable_turns = 5;
        events.clear();
        use_move(*battle, digger, 0, DIG, events);
        EXPECT_EQ(told(events), format_text("%d cannot_move", static_cast<int>(digger)));
        EXPECT_NE(find(events, BattleEventType::ANIMATION), nullptr);
    }
}

} // namespace
} // namespace tavrel
