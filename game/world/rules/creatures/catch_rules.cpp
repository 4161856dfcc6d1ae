/*
 * Works out whether a thrown ball catches its target and how often the ball wobbles.
 * capture_outcome settles the certain cases first and then splits by generation. The first
 * generation compares up to two random numbers with the catch rate and with a value for health;
 * the second folds ball, health and ailment into one rate and compares a single byte with it.
 * Random numbers are drawn only where a branch needs them, so the order of the tests also fixes
 * how far the generator advances.
 */
#include "game/world/rules/creatures/catch_rules.h"

#include "game/battle/rules/battle.h"
#include "game/core/random.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/gen1/layout/items.h"
#include "game/growth/item_roles.h"
#include "game/growth/status.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

using CatchRules::Outcome;
using CatchRules::Throw;

// Unscoped, so that the names compare directly with the plain int in Throw.
enum Ball : int {
    ULTRA_BALL = 2,
    GREAT_BALL = 4,
    HEAVY_BALL = 157,
    LEVEL_BALL = 159,
    LURE_BALL = 160,
    FAST_BALL = 161,
    MOON_BALL = 165,
    LOVE_BALL = 166,
};

constexpr int MOST = 255, SURE_WOBBLES = 3;

bool sleeps_or_is_frozen(int status) {
    return Gen2Status::is_asleep(status) || Gen2Status::has(status, Gen2Status::FREEZE);
}

/// Doubled so many times; whatever passes the highest rate stays there.
int doubled(int rate, int times) {
    // The cap applies at each doubling: 100 doubled twice goes to 200 and then to 255, not 400.
    for (; times > 0; --times) {
        rate = std::min(rate * 2, MOST);
    }
    return rate;
}

// The balls of the second generation.

int heavy_ball_rate(const BattleMon& target, int rate) {
    // The third edition looks in the wrong place for the weights of two species.
    if (target.data->is_quenloe_profile()) {
        if (target.species == 64) {
            return std::min(rate + 20, MOST);
        }
        if (target.species == 128) {
            return std::min(rate + 40, MOST);
        }
    }
    const auto& dex = target.data->creatures().species(target.species).dex;
    const unsigned half = (dex ? static_cast<unsigned>(dex->weight) & 0xFFFF : 0) / 2;
    // Taking off a sixteenth and a thirty-second leaves about 29/32 of the half, and the shift
    // keeps the high byte, so the result counts units of 256. A weight of 3000 gives 1500 - 93 -
    // 46 = 1361 and thus 5, which earns a bonus of 0; a weight of 2000 gives 3 and loses 20.
    const unsigned part = half / 16;
    const unsigned kilograms = ((half - part - part / 2) & 0xFFFF) >> 8;
    if (kilograms < 4) {
        // A rate of exactly 20 becomes 0 here; health_rate later lifts it to 1.
        return rate < 20 ? 1 : rate - 20;
    }
    constexpr std::pair<unsigned, int> BONUSES[] = {{8, 0}, {12, 20}, {16, 30}, {255, 40}};
    for (const auto& [bound, bonus] : BONUSES) {
        if (kilograms < bound) {
            return std::min(rate + bonus, MOST);
        }
    }
    return rate;
}

int level_ball_rate(const BattleMon& target, const BattleMon* thrower, int rate) {
    int times = 0;
    // The thrower's level is halved after each success. Level 50 against 20 passes at 50 and 25
    // but not at 12, so the rate is doubled twice. Without a thrower the level is 0 and nothing is
    // doubled.
    for (int level = thrower ? thrower->level : 0; times < 3 && target.level < level; level /= 2) {
        ++times;
    }
    return doubled(rate, times);
}

/// It reads the wrong row of the evolutions, and so helps with almost nobody.
int moon_ball_rate(const BattleMon& target, int rate) {
    constexpr int BY_ITEM = 2;
    const auto& rows = target.data->creatures().species(target.persistent_species()).evolutions;
    // The size is tested first because both rows are read.
    const bool helps = rows.size() > 1 && rows[0].method == BY_ITEM &&
                       rows[1].method == Gen1Layout::ITEM_MOON_STONE;
    return helps ? doubled(rate, 2) : rate;
}

/// It loves those of the same gender.
int love_ball_rate(const BattleMon& target, const BattleMon* thrower, int rate) {
    const int species = target.persistent_species();
    if (!thrower || thrower->persistent_species() != species) {
        return rate;
    }
    const auto gender_of = [&](int dvs) {
        return BattleMon::gender_for(*target.data, species, dvs);
    };
    const Gender gender = gender_of(target.dvs);
    // Two creatures without gender would compare equal, so NONE is ruled out first.
    const bool same = gender != Gender::NONE && gender == gender_of(thrower->persistent_dvs());
    return same ? doubled(rate, 3) : rate;
}

int ball_rate(const BattleMon& target, const Throw& thrown, int rate) {
    switch (thrown.ball) {
        case ULTRA_BALL:
            return doubled(rate, 1);
        case GREAT_BALL:
        case CatchRules::PARK_BALL:
            return std::min(rate + rate / 2, MOST);
        case HEAVY_BALL:
            return heavy_ball_rate(target, rate);
        case LEVEL_BALL:
            return level_ball_rate(target, thrown.thrower, rate);
        case LURE_BALL:
            return thrown.battle_type == BattleType::FISH ? std::min(rate * 3, MOST) : rate;
        case FAST_BALL: {
            const int species = target.persistent_species();
            return species == 81 || species == 88 || species == 114 ? doubled(rate, 2) : rate;
        }
        case MOON_BALL:
            return moon_ball_rate(target, rate);
        case LOVE_BALL:
            return love_ball_rate(target, thrown.thrower, rate);
        default:
            return rate;
    }
}

/// Less health helps. The cartridge works in bytes, and some values wrap.
int health_rate(int max_hp, int hp, int rate) {
    int most = 3 * max_hp, left = 2 * hp;
    // Three times the maximum must fit into a byte, so both values are quartered when it does not.
    // With 50 of 100 HP and a rate of 90, 300 and 100 become 75 and 25, and 50 * 90 / 75 gives 60.
    if (most > 0xFF) {
        most /= 4;
        left /= 4;
        // With 1 HP left, 2 / 4 would be 0; it counts as 1.
        left = (left & 0xFF) == 0 ? 1 : left;
    }
    int divisor = most & 0xFF, missing = left & 0xFF;
    // A low byte of 0 would mean division by zero, so the full values serve instead: 342 maximum
    // HP gives 1026 / 4 = 256.
    if (divisor == 0) {
        divisor = most;
        missing = left;
    }
    const int lost = divisor <= 0xFF ? (divisor - missing) & 0xFF : std::max(divisor - missing, 0);
    return std::max((lost * rate / divisor) & 0xFF, 1);
}

int failed_wobbles(int rate, Random& random) {
    constexpr std::pair<int, int> CHANCES[] = {
        {1, 63},    {2, 75},    {3, 84},    {4, 90},    {5, 95},    {7, 103},
        {10, 113},  {15, 126},  {20, 134},  {30, 149},  {40, 160},  {50, 169},
        {60, 177},  {80, 191},  {100, 201}, {120, 211}, {140, 220}, {160, 227},
        {180, 234}, {200, 240}, {220, 246}, {240, 251}, {254, 253}, {255, 255}};
    // The first row whose bound is not below the rate counts; a rate of 45 takes the row of 50,
    // and a wobble then needs a byte below 169. The rate must not pass 255, or no row is found.
    const auto row = std::ranges::find_if(CHANCES, [&](const auto& c) { return rate <= c.first; });
    int wobbles = 0;
    while (wobbles < SURE_WOBBLES && random.byte() < row->second) {
        ++wobbles;
    }
    return wobbles;
}

// The first generation.

/// What an ailment adds: the first number for any, the second for sleep and ice.
int help_of_ailment(int status, const std::array<int, 2>& helps) {
    return status == 0 ? 0 : sleeps_or_is_frozen(status) ? helps[1] : helps[0];
}

int gen1_shakes(int rate, int health, int status, const Gen1Layout::BallRoll& ball) {
    // A strength above 255 gives three shakes whatever the health. Otherwise health, which the
    // caller has capped at 255, scales it, and each threshold reached adds a shake.
    const int strength = rate * 100 / ball.shake;
    if (strength > MOST) {
        return 3;
    }
    const int shakes =
        health * strength / MOST + help_of_ailment(status, Gen1Layout::BALL_STATUS_ADD);
    return static_cast<int>(std::ranges::count_if(Gen1Layout::BALL_SHAKE_THRESHOLDS,
                                                  [shakes](int least) { return shakes >= least; }));
}

Outcome gen1_outcome(const BattleMon& target, const Throw& thrown, Random& random) {
    const Gen1Layout::BallRoll ball =
        Gen1Layout::value_for(Gen1Layout::BALL_ROLL, thrown.ball, Gen1Layout::BALL_ROLL_OTHER);
    const int rate = thrown.safari_catch_rate >= 0
                         ? thrown.safari_catch_rate
                         : target.data->creatures().species(target.species).catch_rate;
    // Bytes above the ball's ceiling are thrown away and drawn again; if no draw succeeds, the
    // ceiling itself is the roll.
    const int roll =
        draw_until([&] { return random.byte(); }, [&](int byte) { return byte <= ball.ceiling; })
            .value_or(ball.ceiling);
    const int status = target.status;
    const int ailment = help_of_ailment(status, Gen1Layout::BALL_STATUS_SUBTRACT);
    // A roll below the ailment's number catches at once, without regard to rate or health.
    if (roll < ailment) {
        return {true, rate, SURE_WOBBLES};
    }
    const int hp = std::clamp(target.hp, 0, target.max_hp());
    // The quarter of the health is at least 1, so fewer than 8 HP all count alike and zero HP does
    // not divide by zero.
    const int health = target.max_hp() * MOST / ball.health / std::max(hp / 4, 1);
    // The second byte is drawn only if the rate passes and health leaves a doubt.
    if (rate >= roll - ailment && (health > MOST || random.byte() <= health)) {
        return {true, rate, SURE_WOBBLES};
    }
    return {false, rate, gen1_shakes(rate, std::min(health, MOST), status, ball)};
}

} // namespace

bool CatchRules::is_ball(const GameData& data, int item) {
    // The qualified name picks the free function, not this one of the same name.
    return tavrel::is_ball(data, item);
}

int CatchRules::final_catch_rate(const BattleMon& target, const Throw& thrown) {
    const Species& species = target.data->creatures().species(target.persistent_species());
    const int rate = ball_rate(target, thrown, std::clamp(species.catch_rate, 1, MOST));
    if (thrown.ball == LEVEL_BALL) {
        return rate; // health and ailments do not count
    }
    const int hp = std::clamp(target.hp, 1, target.max_hp());
    const int with_health = health_rate(target.max_hp(), hp, rate);
    // Sleep and freezing add 10 after health has been reckoned; other ailments add nothing here.
    return sleeps_or_is_frozen(target.status) ? std::min(with_health + 10, MOST) : with_health;
}

Outcome CatchRules::capture_outcome(const BattleMon& target, const Throw& thrown, Random& random) {
    // Tested before the ball, so even a MASTER_BALL is dodged.
    if (thrown.ghost) {
        return {.dodged = true};
    }
    if (thrown.ball == MASTER_BALL || thrown.battle_type == BattleType::TUTORIAL) {
        return {true, MOST, SURE_WOBBLES};
    }
    if (target.data->generation() == RomRegistry::GEN1) {
        return gen1_outcome(target, thrown, random);
    }
    const int rate = final_catch_rate(target, thrown);
    // Equality also catches, so a rate of 255 cannot fail.
    if (random.byte() <= rate) {
        return {true, rate, SURE_WOBBLES};
    }
    return {false, rate, failed_wobbles(rate, random)};
}

} // namespace tavrel
