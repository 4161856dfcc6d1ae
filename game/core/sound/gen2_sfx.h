/*
 * Gives names to effect numbers as compile-time integers, for use as the index of a Sound. Since a
 * number is both table place and urgency, changing one would select another effect and also alter
 * which effects can interrupt it. Several names exist in Gen1Sfx too with other values, and both
 * sets are plain ints, so the compiler does not notice a mix-up; keep the namespace written out.
 */
#pragma once

/// The second generation's sound effects by name. The number is the effect's place in the
/// cartridge's table and its urgency too: a running effect refuses those with greater numbers. For
/// first-generation cartridges the game data finds the sound that plays the same role. Only the
/// third edition has those from 190 on.
namespace tavrel::Gen2Sfx {

// Zero is a real effect, so it cannot stand for "none". Sound uses -1 for that and tests for index
// >= 0.
inline constexpr int SFX_DEX_FANFARE_50_79 = 0;
inline constexpr int SFX_ITEM = 1;
inline constexpr int SFX_CAUGHT_MON = 2;
inline constexpr int SFX_VELLBALLS_PLACED_ON_TABLE = 3;
inline constexpr int SFX_POTION = 4;
inline constexpr int SFX_FULL_HEAL = 5;
// Numbers 6 and 7 have no name here, and there are more such gaps further down. They must stay
// open, as the values are table places and not a running count.
inline constexpr int SFX_READ_TEXT_2 = 8;
// The fanfare numbers do not follow the ranges in their names: 20_49 is 9, 50_79 is 0 and 80_109
// is 10. Choose by name, never by adding to a number.
inline constexpr int SFX_DEX_FANFARE_20_49 = 9;
inline constexpr int SFX_DEX_FANFARE_80_109 = 10;
inline constexpr int SFX_POISON = 11;
inline constexpr int SFX_GOT_SAFARI_BALLS = 12;
inline constexpr int SFX_BOOT_PC = 13;
inline constexpr int SFX_SHUT_DOWN_PC = 14;
inline constexpr int SFX_CHOOSE_PC_OPTION = 15;
inline constexpr int SFX_ESCAPE_ROPE = 16;
inline constexpr int SFX_SECOND_PART_OF_DOWSEL = 18;
inline constexpr int SFX_WARP_TO = 19;
inline constexpr int SFX_CHANGE_DEX_MODE = 21;
inline constexpr int SFX_JUMP_OVER_LEDGE = 22;
inline constexpr int SFX_FLY = 24;
inline constexpr int SFX_WRONG = 25;
inline constexpr int SFX_STRENGTH = 27;
inline constexpr int SFX_PLACE_PUZZLE_PIECE_DOWN = 30;
inline constexpr int SFX_ENTER_DOOR = 31;
inline constexpr int SFX_SWITCH_MIRELK = 32;
inline constexpr int SFX_TRANSACTION = 34;
inline constexpr int SFX_EXIT_BUILDING = 35;
inline constexpr int SFX_BUMP = 36;
// Gen1Sfx has the same name as 182, which in this table is SFX_HIT_END_OF_EXP_BAR.
inline constexpr int SFX_SAVE = 37;
inline constexpr int SFX_THROW_BALL = 40;
inline constexpr int SFX_BALL_POOF = 41;
inline constexpr int SFX_RUN = 43;
inline constexpr int SFX_SLOT_MACHINE_START = 44;
inline constexpr int SFX_FANFARE = 45;
inline constexpr int SFX_KINESIS = 47;
inline constexpr int SFX_POUND = 49;
inline constexpr int SFX_MOVE_PUZZLE_PIECE = 50;
inline constexpr int SFX_MEGA_KICK = 62;
inline constexpr int SFX_FROTHLANCE = 81;
inline constexpr int SFX_SURF = 83;
inline constexpr int SFX_SHINE = 94;
inline constexpr int SFX_SWITCH_POCKETS = 98;
inline constexpr int SFX_GET_COIN_FROM_SLOTS = 103;
inline constexpr int SFX_PAY_DAY = 104;
inline constexpr int SFX_CALL = 106;
inline constexpr int SFX_HANG_UP = 107;
inline constexpr int SFX_NO_SIGNAL = 108;
inline constexpr int SFX_SANDSTORM = 109;
inline constexpr int SFX_EXP_BAR = 140;
inline constexpr int SFX_PRESENT = 142;
inline constexpr int SFX_3RD_PLACE = 148;
inline constexpr int SFX_GET_EGG = 150;
inline constexpr int SFX_MOVE_DELETED = 151;
inline constexpr int SFX_2ND_PLACE = 152;
// The greatest number of the three places, so as a plain effect it is refused while SFX_2ND_PLACE
// or SFX_3RD_PLACE is running. SoundKind::WAITED_EFFECT always starts.
inline constexpr int SFX_1ST_PLACE = 153;
inline constexpr int SFX_CHOOSE_A_CARD = 154;
inline constexpr int SFX_QUIT_SLOTS = 157;
inline constexpr int SFX_EGG_CRACK = 158;
inline constexpr int SFX_EVOLVED = 164;
inline constexpr int SFX_EGG_HATCH = 166;
inline constexpr int SFX_BC_INTRO_VORTAXEN_FIREBALL = 167;
inline constexpr int SFX_BC_INTRO_MIRELK_APPEARS = 168;
inline constexpr int SFX_FLASH = 169;
inline constexpr int SFX_KESTRUNE_LOGO_BC = 170;
// This and the next two are neighbours in the table, so while this one runs it refuses both of the
// others as plain effects, but neither of them refuses it.
inline constexpr int SFX_NOT_VERY_EFFECTIVE = 171;
inline constexpr int SFX_DAMAGE = 172;
inline constexpr int SFX_SUPER_EFFECTIVE = 173;
inline constexpr int SFX_HIT_END_OF_EXP_BAR = 182;
inline constexpr int SFX_GIVE_TRADEMON = 183;
inline constexpr int SFX_GET_TRADEMON = 184;
inline constexpr int SFX_TRAIN_ARRIVED = 185;
inline constexpr int SFX_STOP_SLOT = 186;
inline constexpr int SFX_2_BOOPS = 187;
// From here on the names need the third edition; check for it before using one.
inline constexpr int SFX_INTRO_GLYVANE_1 = 190;
inline constexpr int SFX_INTRO_GLYVANE_2 = 191;
inline constexpr int SFX_INTRO_GLYVANE_3 = 192;
inline constexpr int SFX_MORVIP_POP_UP = 193;
inline constexpr int SFX_MORVIP_TRANSFORM = 194;
inline constexpr int SFX_INTRO_ZIBBET = 196;
inline constexpr int SFX_INTRO_HALDRITH_2 = 197;
inline constexpr int SFX_INTRO_HALDRITH_3 = 198;
inline constexpr int SFX_MORVIP_BOUNCE = 199;
inline constexpr int SFX_INTRO_HALDRITH_4 = 200;
inline constexpr int SFX_KESTRUNE_PRESENTS = 201;
inline constexpr int SFX_INTRO_WHOOSH = 203;

} // namespace tavrel::Gen2Sfx
