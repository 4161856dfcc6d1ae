#pragma once

/// The first generation's sound effects by name. The number counts within a sound bank, so one
/// number names other effects in other banks; the bank is that of the music playing.
namespace tavrel::Gen1Sfx {

inline constexpr int SFX_STOP_ALL_MUSIC = 255; ///< in every bank: ends all that plays

inline constexpr int SFX_GET_ITEM_1 = 134;
inline constexpr int SFX_LEVEL_UP = 134;
inline constexpr int SFX_GET_ITEM_2 = 137;
inline constexpr int SFX_TINK = 140;
inline constexpr int SFX_HEAL_HP = 141;
inline constexpr int SFX_HEAL_AILMENT = 142;
inline constexpr int SFX_PRESS_AB = 144;
inline constexpr int SFX_VELLDEX_RATING = 145;
inline constexpr int SFX_BALL_TOSS = 145;
inline constexpr int SFX_SURFING_JUMP = 145;
inline constexpr int SFX_SURFING_FLIP = 146;
inline constexpr int SFX_BALL_POOF = 147;
inline constexpr int SFX_SURFING_CRASH = 147;
inline constexpr int SFX_GET_KEY_ITEM = 148;
inline constexpr int SFX_FAINT_THUD = 149;
inline constexpr int SFX_SURFING_LAND = 149;
inline constexpr int SFX_GET_ITEM2_4_2 = 150;
inline constexpr int SFX_RUN = 151;
inline constexpr int SFX_POISONED = 151;
inline constexpr int SFX_DEX_PAGE_ADDED = 152;
inline constexpr int SFX_TRADE_MACHINE = 152;
inline constexpr int SFX_TURN_ON_PC = 153;
inline constexpr int SFX_CAUGHT_MON = 154;
inline constexpr int SFX_TURN_OFF_PC = 154;
inline constexpr int SFX_ENTER_PC = 155;
inline constexpr int SFX_SHRINK = 156;
inline constexpr int SFX_SWITCH = 157;
inline constexpr int SFX_FAINT_FALL = 158;
inline constexpr int SFX_HEALING_MACHINE = 158;
inline constexpr int SFX_TELEPORT_EXIT_1 = 159;
inline constexpr int SFX_TELEPORT_ENTER_1 = 160;
inline constexpr int SFX_TELEPORT_EXIT_2 = 161;
inline constexpr int SFX_LEDGE = 162;
inline constexpr int SFX_TELEPORT_ENTER_2 = 163;
inline constexpr int SFX_FLY = 164;
inline constexpr int SFX_DENIED = 165;
inline constexpr int SFX_DAMAGE = 166;
inline constexpr int SFX_ARROW_TILES = 167;
inline constexpr int SFX_NOT_VERY_EFFECTIVE = 167;
inline constexpr int SFX_PUSH_BOULDER = 168;
inline constexpr int SFX_SS_CALEDRA_HORN = 169;
inline constexpr int SFX_WITHDRAW_DEPOSIT = 171;
inline constexpr int SFX_CUT = 172;
inline constexpr int SFX_GO_INSIDE = 173;
inline constexpr int SFX_SWAP = 174;
inline constexpr int SFX_SUPER_EFFECTIVE = 176;
inline constexpr int SFX_PURCHASE = 178;
inline constexpr int SFX_COLLISION = 180;
inline constexpr int SFX_GO_OUTSIDE = 181;
inline constexpr int SFX_SAVE = 182;
inline constexpr int SFX_VELLFLUTE = 184;
inline constexpr int SFX_INTRO_LUNGE = 184;
inline constexpr int SFX_INTRO_HIP = 185;
inline constexpr int SFX_INTRO_HOP = 186;
inline constexpr int SFX_INTRO_RAISE = 187;
inline constexpr int SFX_INTRO_CRASH = 188;
inline constexpr int SFX_INTRO_WHOOSH = 189;
inline constexpr int SFX_SLOTS_STOP_WHEEL = 190;
inline constexpr int SFX_SLOTS_REWARD = 191;
inline constexpr int SFX_SLOTS_NEW_SPIN = 192;
inline constexpr int SFX_SHOOTING_STAR = 194;
inline constexpr int SFX_TRAINER_APPEARED = 233;

/// A sound with the bank it must be played from.
struct BankedSound {
    int bank, id;
    bool operator==(const BankedSound&) const = default;
};

/// The fanfare for a rated collection, by the number of species owned. It is played as music.
constexpr BankedSound rating_effect(int owned) {
    struct Rating {
        int below;
        BankedSound fanfare;
    };
    constexpr Rating RATINGS[] = {
        {10, {31, SFX_DENIED}},    {40, {2, SFX_VELLDEX_RATING}}, {60, {2, SFX_GET_ITEM_1}},
        {90, {8, SFX_CAUGHT_MON}}, {120, {8, SFX_LEVEL_UP}},      {150, {2, SFX_GET_KEY_ITEM}},
    };
    for (const Rating& rating : RATINGS) {
        if (owned < rating.below) {
            return rating.fanfare;
        }
    }
    return {2, SFX_GET_ITEM_2};
}

} // namespace tavrel::Gen1Sfx
