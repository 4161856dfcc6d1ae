/*
 * Puts moves whose main work is something other than damage through EffectFixture and compares
 * what they tell and what they leave behind. A test is a table of EffectCase rows: for a row, run
 * builds a small game, lets prepare change the battle, has the move used once, then compares the
 * events, the HP of both and the number of draws before check looks at the rest. Because the draws
 * are counted, a row without rolls also demands that nothing was drawn. The edition defaults to
 * "quenloe"; passing "tarsel" selects the first generation's rules.
 */
#include "effect_fixture.h"
#include "game/battle/rules/questions.h"

namespace tavrel {
namespace {

using Effects = EffectFixture;

TEST_F(Effects, WhatStopsABattler) {
    // A low status value is the number of sleeping turns left. At 2 the battler stays asleep,
    // while at 1 it wakes and uses its move in the same turn. Number 214 tells cannot_move as well
    // but then goes on to its effect.
    const EffectCase cases[] = {
        {.what = "asleep",
         .move = {{"power", 40}},
         .told = "0 cannot_move",
         .prepare = [](Battle& b) { b.player().status = 2; }},
        {.what = "awake, and at it",
         .move = {{"effect", 85}},
         .told = "0 woke_up, 0 used_move, 0 nothing_happened",
         .prepare = [](Battle& b) { b.player().status = 1; }},
        {.what = "talking in its sleep",
         .move = {{"number", 214}, {"effect", 85}},
         .told = "0 cannot_move, 0 used_move, 0 nothing_happened",
         .prepare = [](Battle& b) { b.player().status = 2; }},
        {.what = "recharging comes before sleep",
         .move = {{"power", 40}},
         .told = "0 cannot_move",
         .prepare =
             [](Battle& b) {
                 // Both conditions tell the same cannot_move, so the events can't show which one
                 // stopped the battler. The sleep count can: sleep would have used up a turn, and
                 // check finds it still at 2.
                 b.player().status = 2;
                 b.player().set(Gen2Substatus::RECHARGING);
             },
         .check = [](Battle& b) { EXPECT_EQ(b.player().status, 2); }},
        {.what = "confused, and hurt", // 10 * 40 / 50 + 2
         .move = {{"power", 40}},
         .rolls = {127},
         .told = "0 confused, 0 hurt_itself, 0 hp_bar",
         .prepare =
             [](Battle& b) {
                 // The count goes down before confusion is judged, so 2 leaves a turn in which it
                 // can still strike, and 1 in the next row runs out at once without a draw. The
                 // hit costs 10 * 40 * 25 / 25 / 50 + 2 = 10 HP, hence 50 to 40.
                 b.player().set(Gen2Substatus::CONFUSED);
                 b.player().confusion_turns = 2;
             },
         .hp = 40},
        {.what = "confused no more",
         .move = {{"effect", 85}},
         .told = "0 snapped_out, 0 used_move, 0 nothing_happened",
         .prepare =
             [](Battle& b) {
                 b.player().set(Gen2Substatus::CONFUSED);
                 b.player().confusion_turns = 1;
             }},
        {.what = "paralysed",
         .move = {{"power", 40}},
         .rolls = {62},
         .told = "0 cannot_move",
         .prepare = [](Battle& b) { b.player().status = Gen2Status::PARALYSIS; }},
        {.what = "the disabled move",
         .move = {{"power", 40}},
         .told = "0 cannot_move",
         .prepare =
             [](Battle& b) {
                 // Slot 0 holds the move under test and slot 1 holds OTHER_MOVE, as run_case hands
                 // them to both sides. Disabling slot 0 therefore hits the very move that is
                 // ordered.
                 b.player().disabled_slot = 0;
                 b.player().disable_turns = 2;
             }},
        {.what = "out of PP",
         .move = {{"power", 40}},
         .told = "0 used_move, 0 no_pp_left",
         .prepare = [](Battle& b) { b.player().moves[0].pp = 0; }},
    };
    run(cases);
}

// Makes the player's battler one that may refuse orders. It needs both a foreign ot_id and a level
// above the limit, which is 10 as long as the player has no badges. The tests below count on the
// numbers 20 and 10 when they pick their draws.
void make_disobedient(Battle& battle) {
    battle.player_id = 1;
    battle.player().ot_id = 2;
    battle.player().level = 20; // ten above what obeys
}

// Bad poison is the ordinary poison status with a running toxic_counter beside it. The two are
// separate fields, so a status can be replaced or cured while the counter stays. The value 5 is
// arbitrary but not zero, so a reset would show.
void poison_badly(Battle& battle) {
    battle.player().status = Gen2Status::POISON;
    battle.player().toxic_counter = 5;
}

// The first draw has its halves swapped and obeys below 10: 0x90 gives 9, 0xA0 gives 10, and 0xF1
// gives 31, which is out of range. After a refusal, a second draw below 10 picks another move, so
// 9 does and 10 does not. The third draw, swapped again, is held against the ten levels above the
// limit: 0x90 gives 9 and a nap, 0xFF stays 255 and the battler merely loafs. The closing 255, 255
// of the second row leave the damage at its full 10 HP.
TEST_F(Effects, AnotherMastersBattler) {
    const EffectCase cases[] = {
        {.what = "obeys",
         .move = {{"effect", 85}},
         .rolls = {0x90}, // 9 with its halves swapped
         .told = "0 used_move, 0 nothing_happened",
         .prepare = make_disobedient},
        {.what = "uses another move", // 31 is drawn again, then the ordered slot, then the other
         .move = {{"effect", 85}},
         .rolls = {0xF1, 0xA0, 9, 0, 1, 255, 255},
         .told = "0 used_move, 1 hp_bar, 0 hit",
         .prepare = make_disobedient,
         .enemy_hp = 40},
        {.what = "naps",
         .move = {{"effect", 85}},
         .rolls = {0xA0, 10, 0x90, 0x18},
         .told = "0 cannot_move",
         .prepare =
             [](Battle& b) {
                 // The poison gives the nap a status to overwrite. A nap replaces the whole status
                 // value, so no poison is left beside the sleep.
                 make_disobedient(b);
                 poison_badly(b);
             },
         .check =
             [](Battle& b) {
                 // The last draw, 0x18, sets the length: doubled it is 0x30, with its halves
                 // swapped 0x03, and its low three bits are 3.
                 EXPECT_EQ(b.player().status, 3);
                 EXPECT_EQ(b.player().toxic_counter, 5) << "only rest ends it";
             }},
        {.what = "loafs about",
         .move = {{"effect", 85}},
         .rolls = {0xA0, 10, 0xFF, 0},
         .told = "0 cannot_move",
         .prepare = make_disobedient},
        {.what = "has learned to obey",
         .move = {{"effect", 85}},
         .told = "0 used_move, 0 nothing_happened",
         .prepare =
             [](Battle& b) {
                 make_disobedient(b);
                 // The second badge lifts the limit to at least level 20. The row lists no draws,
                 // so obedience has to be settled before the random source is asked.
                 b.set_player_badges(0b10);
             }},
    };
    run(cases);
}

TEST_F(Effects, StatusMovesAndTheirRefusals) {
    // With accuracy 255 a hit takes no draw in this edition, so the rolls listed belong to the
    // effects themselves. The Safeguard row is the exception: with accuracy 1 the draw of 255 is a
    // miss, yet the protection is what gets told. The extra chance to fail applies to the enemy's
    // use: it spends a draw and fails at 63, whereas the player's bad poison lands without one.
    const EffectCase cases[] = {
        {.what = "sleep",
         .move = {{"effect", 1}},
         .rolls = {5},
         .told = "0 used_move, 0 status_inflicted",
         .check = [](Battle& b) { EXPECT_EQ(b.enemy().status, 5); }},
        {.what = "asleep already",
         .move = {{"effect", 1}},
         .told = "0 used_move, 0 status_already",
         .prepare = [](Battle& b) { b.enemy().status = 3; }},
        {.what = "guarded, before anything is said of a miss",
         .move = {{"effect", 1}, {"accuracy", 1}},
         .rolls = {255},
         .told = "0 used_move, 0 safeguard_protected",
         .prepare = [](Battle& b) { b.side(Side::ENEMY).screens = Gen2Screens::SAFEGUARD; }},
        {.what = "electricity and ground",
         .move = {{"effect", 67}, {"type", 23}},
         .told = "0 used_move, 0 no_effect"},
        {.what = "the enemy's fails once in four times",
         .move = {{"effect", 67}},
         .rolls = {63},
         .told = "1 used_move, 1 status_didnt_affect",
         .side = Side::ENEMY},
        {.what = "bad poison",
         .move = {{"effect", 33}, {"type", 3}},
         .told = "0 used_move, 0 status_inflicted",
         .check = [](Battle& b) { EXPECT_EQ(b.enemy().toxic_counter, 1); }},
        {.what = "confusion",
         .move = {{"effect", 49}},
         .rolls = {4},
         .told = "0 used_move, 0 confuse_inflicted",
         .check = [](Battle& b) { EXPECT_EQ(b.enemy().confusion_turns, 4); }},
        {.what = "strength and confusion",
         .move = {{"effect", 118}},
         .rolls = {4},
         .told = "0 used_move, 1 stat_changed, 0 confuse_inflicted",
         .check = [](Battle& b) { EXPECT_EQ(b.enemy().stages[Stat::ATTACK], 2); }},
    };
    run(cases);
    const EffectCase gen1_cases[] = {
        {.what = "whoever recharges falls asleep",
         .move = {{"effect", 1}, {"accuracy", 1}},
         .rolls = {6},
         .told = "0 used_move, 0 status_inflicted",
         .prepare =
             [](Battle& b) {
                 // Three things could keep sleep out here: the recharging, the poison and an
                 // accuracy of 1. The single draw becomes the sleep count of 6, so no draw was
                 // spent on hitting, and the poison is overwritten instead of refusing a second
                 // status.
                 b.enemy().set(Gen2Substatus::RECHARGING);
                 b.enemy().status = Gen2Status::POISON;
             },
         .check = [](Battle& b) { EXPECT_EQ(b.enemy().status, 6); }},
        {.what = "asleep already",
         .move = {{"effect", 1}},
         .rolls = {0},
         .told = "0 used_move, 0 status_already",
         .prepare = [](Battle& b) { b.enemy().status = 3; }},
    };
    // The same effect numbers run through other rules here. A foe already asleep costs one draw in
    // this edition and none in the one above.
    run(gen1_cases, "tarsel");
}

TEST_F(Effects, StagesUpAndDown) {
    // Stages run from -6 to 6, and two up doubles a stat: 25 becomes 50. The effect that maximizes
    // ATTACK costs half the maximum, 50 / 2 = 25 HP, and must leave something over, so it works at
    // 50 HP and fails at exactly 25. Effect 109 branches on the user's type: type 8 pays 25 HP to
    // lay a curse, while others get three stage changes.
    const EffectCase cases[] = {
        {.what = "up by two",
         .move = {{"effect", 50}},
         .told = "0 used_move, 0 stat_changed",
         .check = [](Battle& b) { EXPECT_EQ(b.player().stat(Stat::ATTACK), 50); }},
        {.what = "no higher",
         .move = {{"effect", 50}},
         .told = "0 used_move, 0 stat_change_failed",
         .prepare = [](Battle& b) { b.player().stages[Stat::ATTACK] = 6; }},
        {.what = "smaller",
         .move = {{"number", 107}, {"effect", 16}},
         .told = "0 used_move, 0 minimized, 0 substitute_pic, 0 stat_changed",
         .check = [](Battle& b) { EXPECT_TRUE(b.player().minimized); }},
        {.what = "down",
         .move = {{"effect", 19}},
         .told = "0 used_move, 0 stat_changed",
         .check = [](Battle& b) { EXPECT_EQ(b.enemy().stages[Stat::DEFENSE], -1); }},
        {.what = "mist is asked first",
         .move = {{"effect", 19}},
         .told = "0 used_move, 0 mist_protected",
         .prepare =
             [](Battle& b) {
                 // Either condition alone would refuse the drop. Setting both shows the order,
                 // since the answer must name the mist and not the stage that can't go lower.
                 b.enemy().set(Gen2Substatus::MIST);
                 b.enemy().stages[Stat::DEFENSE] = -6;
             }},
        {.what = "a missed one",
         .move = {{"effect", 19}, {"accuracy", 1}},
         .rolls = {255},
         .told = "0 used_move, 0 move_failed"},
        {.what = "half the HP for all the strength",
         .move = {{"effect", 142}},
         .told = "0 used_move, 0 hp_bar, 0 attack_maximized",
         .hp = 25,
         .check = [](Battle& b) { EXPECT_EQ(b.player().stages[Stat::ATTACK], 6); }},
        {.what = "not with half",
         .move = {{"effect", 142}},
         .told = "0 used_move, 0 move_failed",
         .prepare = [](Battle& b) { b.player().hp = 25; },
         .hp = 25,
         .check = [](Battle& b) { EXPECT_EQ(b.player().stages[Stat::ATTACK], 0); }},
        {.what = "all gone",
         .move = {{"effect", 25}},
         .told = "0 used_move, 0 stages_cleared",
         .prepare = [](Battle& b) { b.enemy().stages[Stat::SPEED] = 3; },
         .check = [](Battle& b) { EXPECT_EQ(b.enemy().stages, StageValues()); }},
        {.what = "copied",
         .move = {{"effect", 143}},
         .told = "0 used_move, 0 stages_copied",
         .prepare = [](Battle& b) { b.enemy().stages[Stat::SPEED] = 3; },
         .check = [](Battle& b) { EXPECT_EQ(b.player().stages[Stat::SPEED], 3); }},
        {.what = "slower and stronger",
         .move = {{"effect", 109}},
         .told = "0 used_move, 0 stat_changed, 0 stat_changed, 0 stat_changed"},
        {.what = "a ghost's curse",
         .move = {{"effect", 109}},
         .told = "0 used_move, 0 hp_bar, 0 curse_set",
         .prepare = [](Battle& b) { b.player().set_battle_type(8); },
         .hp = 25},
    };
    run(cases);
    const EffectCase gen1_cases[] = {
        {.what = "whoever was still loses its turn",
         .move = {{"effect", 25}},
         .told = "0 used_move, 0 stages_cleared",
         .prepare = [](Battle& b) { b.enemy().status = 3; },
         .check =
             [](Battle& b) {
                 // Clearing the stages also cures the foe's status here. The cure does not give
                 // the turn back: GEN1_LOST_TURN remembers that the foe could not move, so both
                 // fields have to change together.
                 EXPECT_EQ(b.enemy().status, 0);
                 EXPECT_TRUE(b.enemy().has(Gen2Substatus::GEN1_LOST_TURN));
             }},
        {.what = "a substitute keeps stats up",
         .move = {{"effect", 19}},
         .told = "0 used_move, 0 move_failed",
         .prepare = [](Battle& b) { b.enemy().set(Gen2Substatus::SUBSTITUTE); }},
    };
    run(gen1_cases, "tarsel");
}

TEST_F(Effects, CalledAndCopiedMoves) {
    // Slots 2 and 3 are empty, so a draw of 2 is thrown away and 1 picks OTHER_MOVE. The move
    // called in sleep then spends 255, 255 on its own hit and takes 10 HP. The first row fails
    // because the user itself knows move 2, the one it would mirror.
    const EffectCase cases[] = {
        {.what = "mirrored",
         .move = {{"number", 119}, {"effect", 9}},
         .told = "0 used_move, 0 mirror_move_failed",
         .prepare = [](Battle& b) { b.enemy().last_counter_move = 2; }}, // which it knows
        {.what = "copied for now",
         .move = {{"number", 102}, {"effect", 82}},
         .told = "0 used_move, 0 move_failed",
         .prepare = [](Battle& b) { b.enemy().last_counter_move = 165; }},
        {.what = "talked in its sleep",
         .move = {{"number", 214}, {"effect", 97}},
         .rolls = {2, 1, 255, 255},
         .told = "0 cannot_move, 0 used_move, 0 used_move, 1 hp_bar, 0 hit",
         .prepare = [](Battle& b) { b.player().status = 4; },
         .enemy_hp = 40},
        {.what = "of another type",
         .move = {{"effect", 30}},
         .rolls = {2, 1},
         .told = "0 used_move, 0 type_changed",
         .check =
             [](Battle& b) {
                 // The new type comes from OTHER_MOVE, which has type 0, and it fills both places
                 // of the old 21, 21. The extra parentheses keep the comma inside the braces from
                 // splitting the macro's arguments.
                 EXPECT_EQ(b.player().types(), (std::array{0, 0}));
             }},
        {.what = "a copy of the foe",
         .move = {{"effect", 57}},
         .told = "0 used_move, 0 transformed",
         .check =
             [](Battle& b) {
                 EXPECT_EQ(b.player().types(), (std::array{5, 4}));
             }},
        {.what = "nobody copies whom he cannot see",
         .move = {{"effect", 57}},
         .told = "0 used_move, 0 move_failed",
         .prepare = [](Battle& b) { b.enemy().set(Gen2Substatus::UNDERGROUND); }},
    };
    run(cases);
    // Draws of 0, 118 and 165 are thrown away, 118 being the calling move itself, until 2 names a
    // move that may be called. Its hit takes three draws here, against two in the other edition,
    // because this one draws for a hit even at accuracy 255.
    const EffectCase gen1_cases[] = {
        {.what = "any move at all",
         .move = {{"number", 118}, {"effect", 83}},
         .rolls = {0, 118, 165, 2, 255, 255, 0},
         .told = "0 used_move, 0 used_move, 1 hp_bar, 0 hit",
         .enemy_hp = 40},
        {.what = "only one slot is ever borrowed",
         .move = {{"number", 102}, {"effect", 82}},
         .rolls = {0, 1},
         .told = "1 used_move, 1 mimic_learned",
         .prepare = [](Battle& b) { b.enemy().mimic_move(1, 102); },
         .check =
             [](Battle& b) {
                 // The enemy knows 102 and 2. prepare covers slot 1 with a borrowed 102, then the
                 // move borrows into slot 0. After the reset both slots must show their own moves
                 // again, so the second loan may not leave the first one behind for good.
                 b.enemy().reset_volatile();
                 EXPECT_EQ(b.enemy().move_at(0), 102);
                 EXPECT_EQ(b.enemy().move_at(1), 2);
             },
         .side = Side::ENEMY},
    };
    run(gen1_cases, "tarsel");
}

TEST_F(Effects, SidesFieldAndProtection) {
    // The first protection passes with a draw of 255. With one success counted the limit halves to
    // 127, so 128 fails and puts the count back to 0. Going second fails before any draw. A
    // substitute costs a quarter of the maximum, 50 / 4 = 12 HP, which leaves 38, and in this
    // edition the user must have more than those 12.
    const EffectCase cases[] = {
        {.what = "a screen",
         .move = {{"effect", 35}},
         .told = "0 used_move, 0 screen_set",
         .check =
             [](Battle& b) {
                 EXPECT_EQ(b.side(Side::PLAYER).screens, Gen2Screens::LIGHT_SCREEN);
                 EXPECT_EQ(b.side(Side::PLAYER).light_screen_turns, 5);
             }},
        {.what = "rain again",
         .move = {{"effect", 136}},
         .told = "0 used_move, 0 weather_started",
         .prepare =
             [](Battle& b) {
                 // One turn left makes a renewed count visible: rain may be called again while it
                 // falls and starts over at 5. A sandstorm refuses the same in the next row.
                 b.weather = Weather::RAIN;
                 b.weather_turns = 1;
             },
         .check = [](Battle& b) { EXPECT_EQ(b.weather_turns, 5); }},
        {.what = "no second sandstorm",
         .move = {{"effect", 115}},
         .told = "0 used_move, 0 move_failed",
         .prepare = [](Battle& b) { b.weather = Weather::SANDSTORM; }},
        {.what = "protected at first",
         .move = {{"effect", 111}},
         .rolls = {255},
         .told = "0 used_move, 0 protected_itself"},
        {.what = "then half as often",
         .move = {{"effect", 111}},
         .rolls = {128},
         .told = "0 used_move, 0 move_failed",
         .prepare = [](Battle& b) { b.player().protect_count = 1; },
         .check = [](Battle& b) { EXPECT_EQ(b.player().protect_count, 0); }},
        {.what = "never after the foe",
         .move = {{"effect", 111}},
         .told = "0 used_move, 0 move_failed",
         .prepare = [](Battle& b) { b.enemy_goes_first = true; }},
        {.what = "a substitute",
         .move = {{"effect", 79}},
         .told = "0 used_move, 0 substitute_made, 0 hp_bar",
         .hp = 38},
        {.what = "too little for one",
         .move = {{"effect", 79}},
         .told = "0 used_move, 0 substitute_too_weak",
         .prepare = [](Battle& b) { b.player().hp = 12; },
         .hp = 12},
        {.what = "a song for both",
         .move = {{"effect", 114}},
         .told = "0 used_move, 0 perish_song_started",
         .prepare =
             [](Battle& b) {
                 // A count already running is not restarted. The move still succeeds because the
                 // player had none, so the player begins at 4 and the enemy keeps its 2.
                 b.enemy().set(Gen2Substatus::PERISH);
                 b.enemy().perish_count = 2;
             },
         .check =
             [](Battle& b) {
                 EXPECT_EQ(b.player().perish_count, 4);
                 EXPECT_EQ(b.enemy().perish_count, 2);
             }},
        {.what = "spun free",
         .move = {{"power", 40}, {"effect", 129}},
         .rolls = {255, 255},
         .told = "0 used_move, 1 hp_bar, 0 hit, 0 shed_leech_seed, 0 blew_spikes, 0 released_by",
         .prepare =
             [](Battle& b) {
                 // Three separate fields hold what the spin removes, and the spikes lie on the
                 // user's own side. The events fix the order: seeds, spikes, then the trap, after
                 // the ordinary hit of 10 HP.
                 b.player().set(Gen2Substatus::LEECH_SEED);
                 b.player().trapped_turns = 2;
                 b.side(Side::PLAYER).screens = Gen2Screens::SPIKES;
             },
         .enemy_hp = 40},
    };
    run(cases);
    // The price is again 50 / 4 = 12, but exactly 12 HP is enough here and 12 - 12 leaves 0. No
    // fainted event follows from the move itself.
    const EffectCase last_hp = {.what = "the first generation spends the last HP on a substitute",
                                .move = {{"effect", 79}},
                                .told = "0 used_move, 0 substitute_made, 0 hp_bar",
                                .prepare = [](Battle& b) { b.player().hp = 12; },
                                .hp = 0};
    run(std::span(&last_hp, 1), "tarsel");
}

TEST_F(Effects, MarksAndLocks) {
    // Counts come from a draw plus a fixed amount. For disabling, 0 is drawn again and 3 gives 3 +
    // 1 = 4 turns; for an encore, 3 gives 3 + 3 = 6. Disabling looks at last_counter_move and the
    // encore at last_move_used, so a row has to set the right one. The look that prevents escape
    // marks the one who looks, which is why check asks the player for CANT_RUN.
    const EffectCase cases[] = {
        {.what = "seeds", .move = {{"effect", 84}}, .told = "0 used_move, 0 was_seeded"},
        {.what = "seeds on grass",
         .move = {{"effect", 84}},
         .told = "0 used_move, 0 no_effect",
         .prepare = [](Battle& b) { b.enemy().set_battle_type(22); }},
        {.what = "bad dreams need sleep",
         .move = {{"effect", 107}},
         .told = "0 used_move, 0 move_failed"},
        {.what = "which they haunt",
         .move = {{"effect", 107}},
         .told = "0 used_move, 0 nightmare_started",
         .prepare = [](Battle& b) { b.enemy().status = 3; }},
        {.what = "nobody is seen through twice",
         .move = {{"effect", 113}},
         .told = "0 used_move, 0 move_failed",
         .prepare = [](Battle& b) { b.enemy().set(Gen2Substatus::IDENTIFIED); }},
        {.what = "a doll is no aim",
         .move = {{"effect", 94}},
         .told = "0 used_move, 0 no_effect",
         .prepare = [](Battle& b) { b.enemy().set(Gen2Substatus::SUBSTITUTE); }},
        {.what = "disabled",
         .move = {{"effect", 86}},
         .rolls = {0, 3},
         .told = "0 used_move, 0 disable_inflicted",
         .prepare = [](Battle& b) { b.enemy().last_counter_move = 2; },
         .check =
             [](Battle& b) {
                 EXPECT_EQ(b.enemy().disabled_slot, 1);
                 EXPECT_EQ(b.enemy().disable_turns, 4);
             }},
        {.what = "nothing to disable yet",
         .move = {{"effect", 86}},
         .told = "0 used_move, 0 move_failed"},
        {.what = "once more",
         .move = {{"effect", 90}},
         .rolls = {3},
         .told = "0 used_move, 0 encore_inflicted",
         .prepare = [](Battle& b) { b.enemy().last_move_used = 2; },
         .check = [](Battle& b) { EXPECT_EQ(b.enemy().encore_turns, 6); }},
        {.what = "PP out of spite",
         .move = {{"effect", 100}},
         .rolls = {3},
         .told = "0 used_move, 0 pp_reduced",
         .prepare =
             [](Battle& b) {
                 // The move to drain is found by its number, and move 2 sits in slot 1. A draw of
                 // 3 takes 3 + 2 = 5 PP, more than the 3 left, so the count has to stop at 0.
                 b.enemy().last_counter_move = 2;
                 b.enemy().moves[1].pp = 3;
             },
         .check = [](Battle& b) { EXPECT_EQ(b.enemy().pp_left(1), 0); }},
        {.what = "held by a look",
         .move = {{"effect", 106}},
         .told = "0 used_move, 0 cant_escape_set",
         .check = [](Battle& b) { EXPECT_TRUE(b.player().has(Gen2Substatus::CANT_RUN)); }},
        {.what = "no love between equals",
         .move = {{"effect", 120}},
         .told = "0 used_move, 0 move_failed"},
    };
    run(cases);
}

TEST_F(Effects, LeavingTheField) {
    // Against a wild foe of level 40 a draw below 40 / 4 = 10 fails, so 9 is the highest that
    // does; at equal levels nothing is drawn. Dragging out a trainer's battler needs the foe to
    // have moved first. Its draws reject 0, the active one, and 7, which is no party member,
    // before 1 is taken. The baton merely sets pending_baton_pass: the switch waits until somebody
    // is chosen.
    const EffectCase cases[] = {
        {.what = "a wild one is blown away",
         .move = {{"number", 18}, {"effect", 28}},
         .told = "0 used_move, 0 blown_away",
         .check = [](Battle& b) { EXPECT_TRUE(b.was_forced_out()); }},
        {.what = "a higher one may stay",
         .move = {{"number", 18}, {"effect", 28}},
         .rolls = {9},
         .told = "0 used_move, 0 move_failed",
         .prepare = [](Battle& b) { b.enemy().level = 40; }},
        {.what = "a trainer's is dragged out",
         .move = {{"number", 18}, {"effect", 28}},
         .rolls = {0, 7, 1},
         .told = "0 used_move, 1 withdrew, 1 sent_out, 1 cry, 1 hud_drawn, 0 dragged_out",
         .prepare = [](Battle& b) { b.is_trainer_battle = b.enemy_goes_first = true; },
         .check = [](Battle& b) { EXPECT_EQ(b.party(Side::ENEMY).active, 1); }},
        {.what = "but not by who moves first",
         .move = {{"number", 18}, {"effect", 28}},
         .told = "0 used_move, 0 move_failed",
         .prepare = [](Battle& b) { b.is_trainer_battle = true; }},
        {.what = "gone",
         .move = {{"number", 100}, {"effect", 153}},
         .told = "0 used_move, 0 fled_from_battle"},
        {.what = "gone, but for a look",
         .move = {{"number", 100}, {"effect", 153}},
         .told = "0 used_move, 0 move_failed",
         .prepare = [](Battle& b) { b.enemy().set(Gen2Substatus::CANT_RUN); }},
        {.what = "a baton and nobody to take it",
         .move = {{"effect", 127}},
         .told = "0 used_move, 0 move_failed",
         .prepare = [](Battle& b) { b.party(Side::PLAYER).mons()[1].hp = 0; }},
        {.what = "a baton waits for a hand",
         .move = {{"effect", 127}},
         .told = "0 used_move",
         .check = [](Battle& b) { EXPECT_EQ(b.pending_baton_pass, Side::PLAYER); }},
    };
    run(cases);
}

TEST_F(Effects, NobodyDrivesATrainersAwayInTheFirstGeneration) {
    // Both rows have effect 28 and the same preparation, so the differing answers hang on the
    // move's number alone. Neither draws anything or brings in another battler.
    const EffectCase cases[] = {
        {.what = "a roar",
         .move = {{"number", 46}, {"effect", 28}},
         .told = "0 used_move, 0 unaffected",
         .prepare = [](Battle& b) { b.is_trainer_battle = true; }},
        {.what = "one's own way out",
         .move = {{"number", 100}, {"effect", 28}},
         .told = "0 used_move, 0 move_failed",
         .prepare = [](Battle& b) { b.is_trainer_battle = true; }},
    };
    run(cases, "tarsel");
}

// Leaves 1 HP so that the healed amount can be read off directly. The weather is a template
// argument because prepare is a plain function pointer, and a lambda that captured it would not
// convert to one.
template <Weather WEATHER>
void nearly_beaten_at_night(Battle& battle) {
    battle.player().hp = 1;
    battle.time_of_day = 2;
    battle.weather = WEATHER;
}

TEST_F(Effects, HealingAndSharing) {
    // Healing is worked out from the maximum of 50: half is 25, so 10 becomes 35. At this hour the
    // sun makes it half, 1 + 25 = 26, and rain an eighth, 1 + 50 / 8 = 7. Sharing gives both the
    // rounded-down mean, (11 + 50) / 2 = 30. Rest has the same effect 32 as the plain healing and
    // is told apart by its number, 156.
    const EffectCase cases[] = {
        {.what = "half",
         .move = {{"effect", 32}},
         .told = "0 used_move, 0 hp_bar, 0 hp_restored",
         .prepare = [](Battle& b) { b.player().hp = 10; },
         .hp = 35},
        {.what = "not when full",
         .move = {{"effect", 32}},
         .told = "0 used_move, 0 hp_already_full"},
        {.what = "rest",
         .move = {{"number", 156}, {"effect", 32}},
         .told = "0 used_move, 0 rested, 0 hp_bar, 0 hp_restored",
         .prepare =
             [](Battle& b) {
                 // Rest must work on a battler that already has a status: the burn gives way to
                 // exactly 3 turns of sleep, and the HP go up to the full 50.
                 b.player().hp = 10;
                 b.player().status = Gen2Status::BURN;
             },
         .check = [](Battle& b) { EXPECT_EQ(b.player().status, 3); }},
        {.what = "a bell cures bad poison, and its counter waits for the next",
         .move = {{"effect", 102}},
         .told = "0 used_move, 0 bell_chimed",
         .prepare = poison_badly,
         .check = [](Battle& b) { EXPECT_EQ(b.player().toxic_counter, 5); }},
        {.what = "by the sun",
         .move = {{"effect", 133}},
         .told = "0 used_move, 0 hp_bar, 0 hp_restored",
         .prepare = nearly_beaten_at_night<Weather::SUN>,
         .hp = 26},
        {.what = "by night in the rain",
         .move = {{"effect", 133}},
         .told = "0 used_move, 0 hp_bar, 0 hp_restored",
         .prepare = nearly_beaten_at_night<Weather::RAIN>,
         .hp = 7},
        {.what = "shared",
         .move = {{"effect", 91}},
         .told = "0 used_move, 0 hp_bar, 1 hp_bar, 0 shared_pain",
         .prepare = [](Battle& b) { b.player().hp = 11; },
         .hp = 30,
         .enemy_hp = 30},
    };
    run(cases);
    const EffectCase borrow = {.what = "the first generation takes 255 missing HP for none",
                               .move = {{"effect", 32}},
                               .told = "0 used_move, 0 hp_already_full",
                               .prepare =
                                   [](Battle& b) {
                                       // The comparison goes byte by byte: 45 is 0x002D and 300 is
                                       // 0x012C. The high bytes, 0 against 1, leave a borrow, and
                                       // 0x2D - 0x2C - 1 is 0, which counts as equal. Both values
                                       // have to be set, since the battler starts with a maximum
                                       // of 50.
                                       b.player().stats[Stat::HP] = 300;
                                       b.player().hp = 45;
                                   },
                               .hp = 45};
    run(std::span(&borrow, 1), "tarsel");
}

} // namespace
} // namespace tavrel
