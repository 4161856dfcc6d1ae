/*
 * Holds the steps that make up each move effect and hands them out as spans. The sequences are put
 * together at compile time from names separated by spaces: shared shapes such as LANDED are
 * extended with operator+, and small builders such as hit_and wrap the steps that differ. Two
 * tables pair effects with sequences, the second with what the first generation does otherwise.
 * places_in indexes both by effect number, and engine_sequence looks there, falling back to the
 * main table. The spans point into constants, so they stay valid for the whole run.
 */
#include "game/battle/moves/effect_sequences.h"

#include <array>

#include "game/battle/moves/move_effect.h"

namespace tavrel {

namespace {

using namespace Gen2MoveEffect;

// A fixed array rather than a vector, so that whole sequences can be compile-time constants and be
// stored by value in the tables.
struct Sequence {
    // The longest sequences here, DUOSPIKE and TRIPLE_KICK, take 21. Raising this makes every row
    // larger.
    static constexpr int MAX_LENGTH = 24;

    // Unused places hold 0, which is also the number of "endmove". They can't be told from real
    // steps by their value, so length has to be respected.
    std::array<EffectCommand, MAX_LENGTH> commands{};
    std::size_t length = 0;

    // The span points into this object, so it must be taken from a sequence that lives on, such as
    // a table row, and not from a temporary.
    std::span<const EffectCommand> steps() const { return std::span(commands).first(length); }
};

/// Names that are misspelt, and sequences that are too long, do not compile.
consteval Sequence operator+(Sequence sequence, std::string_view names) {
    // The sequence comes in by value, so extending START leaves START itself as it was. An empty
    // string adds nothing, which charge relies on when nothing goes before its "charge" step.
    while (!names.empty()) {
        // For "stab ohko" the first end is 4 and five characters are dropped with the space. For
        // "ohko" find gives npos, which is cut to 4, and the last removal is cut to what is left.
        const std::size_t end = std::min(names.find(' '), names.size());
        // An unknown name makes value() throw and a 25th step makes at() throw; either stops
        // compilation. Two spaces in a row do so too, as they give an empty name.
        sequence.commands.at(sequence.length++) = engine_command(names.substr(0, end)).value();
        names.remove_prefix(std::min(end + 1, names.size()));
    }
    return sequence;
}

consteval Sequence steps(std::string_view names) {
    return Sequence() + names;
}

// Shapes that many effects share.

constexpr Sequence START = steps("usedmovetext doturn");
// Stops before the checks, so that effects such as PURSUIT or FALSE_SWIPE can put a step between
// the finished damage and checkimmune.
constexpr Sequence RECKONED = START + "critical damagestats damagecalc stab damagevariation";
// Used where nothing has to come between reckoning and the checks. A change here reaches all
// sequences built on it, hit_and's among them.
constexpr Sequence LANDED = RECKONED + "checkimmune checkhit";
// checkfaint ends the turn when the target is down, so what follows it is for a target that still
// stands. plain_hit hands out this sequence as well.
constexpr Sequence NORMAL_HIT =
    LANDED + "moveanim applydamage checkfaint buildopponentrage regalith endmove";

/// A hit that may do something more to a target that still stands.
consteval Sequence hit_and(std::string_view more) {
    // effectchance is settled before the move is shown, but the effect itself waits until after
    // checkfaint. The added steps may be several, such as a stat drop and its message.
    return LANDED + "effectchance moveanim applydamage checkfaint buildopponentrage" + more +
           "endmove";
}

/// A move that does one thing, and one that has to hit for it.
consteval Sequence only(std::string_view step) {
    return START + step + "endmove";
}
// checkhit has to precede the step, because with no damage to deal there is no later point at
// which a miss could matter.
consteval Sequence on_hit(std::string_view step) {
    return START + "checkhit" + step + "endmove";
}

// The stat changes first, and the picture and both messages follow, since they depend on how that
// went. There is no checkhit, as a rise goes to the user. The argument may hold more than one
// name: DEFENSE_CURL adds "curl" behind its rise.
consteval Sequence raise(std::string_view step) {
    return START + step + "lowersub statupanim raisesub statupmessage statupfailtext endmove";
}
// Like raise, but a drop goes to the target, so the move has to hit first.
consteval Sequence lower(std::string_view step) {
    return START + "checkhit" + step +
           "lowersub statdownanim raisesub statdownmessage statdownfailtext endmove";
}

// No critical, stab or variation: the damage comes from fixeddamage alone. resettypematchup has to
// stand before applydamage, which tells the effectiveness that it finds in the turn.
constexpr Sequence FIXED_DAMAGE =
    START +
    "fixeddamage checkhit resettypematchup moveanim applydamage checkfaint "
    "buildopponentrage regalith endmove";
// defrost stands before checkfaint and so happens even when the target falls; burntarget stands
// after it and needs a target that is still up.
constexpr Sequence FLAME_WHEEL_HIT =
    LANDED +
    "effectchance moveanim applydamage defrost checkfaint buildopponentrage burntarget "
    "endmove";
// Built on RECKONED because the doubling belongs between damagevariation and the checks, where
// LANDED leaves no gap.
constexpr Sequence DOUBLED_FLINCH_HIT =
    RECKONED +
    "doubledamage checkimmune checkhit effectchance moveanim applydamage checkfaint "
    "buildopponentrage flinchtarget endmove";
// If the target faints during the loop, the turn ends before raisesub is reached, and check_faint
// brings the substitute back itself. A sequence with a loop must therefore belong to an effect
// that hits_in_a_row knows.
constexpr Sequence MANY_HITS =
    START +
    "startloop lowersub checkhit critical damagestats damagecalc stab damagevariation "
    "checkimmune moveanimnosub applydamage checkfaint buildopponentrage endloop raisesub "
    "regalith endmove";
// Not built on START: in these moves doturn comes earlier, ahead of the "charge" step, and
// usedmovetext after it.
constexpr Sequence CHARGED =
    steps("usedmovetext critical damagestats damagecalc stab damagevariation checkimmune checkhit");

// The first argument goes between doturn and "charge", as with HELIORAY's skipsuncharge; the
// second follows the hit checks. SKULL_BASH puts a second part behind "endturn", which is not
// reached by simply walking on from the hit.
consteval Sequence charge(std::string_view before, std::string_view after) {
    Sequence sequence = steps("chargemove doturn") + before + "charge";
    // operator+ takes names and not sequences, so the steps are copied one by one. at() keeps the
    // limit on the length here too.
    for (std::size_t i = 0; i < CHARGED.length; ++i) {
        sequence.commands.at(sequence.length++) = CHARGED.commands.at(i);
    }
    return sequence + after;
}

// The sequence is stored whole, so effects that share a shape, such as TWISTER and STOMP, each
// have a copy of it.
struct Row {
    int effect;
    Sequence sequence;
};

// The order of the rows is free, but an effect may stand here once at most. In the rows that add
// to a base, the offset picks the stat: 0 attack, 1 defense, 2 speed, 3 special attack, 4 special
// defense, 5 accuracy, 6 evasion.
constexpr Row SEQUENCES[] = {
    {ALWAYS_HIT, NORMAL_HIT},
    {JUMP_KICK, NORMAL_HIT},

    // Hits that do more.
    {POISON_HIT, hit_and("poisontarget")},
    {BURN_HIT, hit_and("burntarget")},
    {FREEZE_HIT, hit_and("freezetarget")},
    {PARALYZE_HIT, hit_and("paralyzetarget")},
    {FLINCH_HIT, hit_and("flinchtarget")},
    {CONFUSE_HIT, hit_and("confusetarget")},
    {STAT_DOWN_HIT_BASE, hit_and("attackdown statdownmessage")},
    {DEFENSE_DOWN_HIT, hit_and("effectchance defensedown statdownmessage")},
    {SPEED_DOWN_HIT, hit_and("speeddown statdownmessage")},
    {STAT_DOWN_HIT_BASE + 3, hit_and("specialattackdown statdownmessage")},
    {STAT_DOWN_HIT_BASE + 4, hit_and("specialdefensedown statdownmessage")},
    {ACCURACY_DOWN_HIT, hit_and("accuracydown statdownmessage")},
    {STAT_DOWN_HIT_BASE + 6, hit_and("evasiondown statdownmessage")},
    {DEFENSE_UP_HIT, hit_and("defenseup statupmessage")},
    {ATTACK_UP_HIT, hit_and("attackup statupmessage")},
    {ALL_STATS_UP_HIT, hit_and("allstatsup")},
    {RECOIL_HIT,
     LANDED + "moveanim applydamage recoil checkfaint buildopponentrage regalith endmove"},
    {RECHARGE_HIT, LANDED + "moveanim applydamage recharge checkfaint buildopponentrage endmove"},
    {LEECH_HIT,
     LANDED + "moveanim applydamage draintarget checkfaint buildopponentrage regalith endmove"},
    {DREAM_EATER, LANDED + "moveanim applydamage draintarget checkfaint buildopponentrage endmove"},
    {SELFDESTRUCT, RECKONED + "checkhit selfdestruct moveanimnosub applydamage checkfaint "
                              "buildopponentrage regalith endmove"},
    {PAY_DAY, LANDED + "moveanim applydamage payday checkfaint buildopponentrage regalith endmove"},
    {TRI_ATTACK,
     LANDED + "moveanim applydamage checkfaint buildopponentrage tristatuschance endmove"},
    {FLAME_WHEEL, FLAME_WHEEL_HIT},
    {SACRED_FIRE, FLAME_WHEEL_HIT},
    {THUNDER, START + "critical damagestats damagecalc thunderaccuracy checkhit effectchance stab "
                      "checkimmune damagevariation moveanim applydamage checkfaint "
                      "buildopponentrage paralyzetarget endmove"},
    {SNORE, LANDED + "effectchance snore moveanim applydamage checkfaint buildopponentrage "
                     "flinchtarget regalith endmove"},
    {THIEF, LANDED + "effectchance moveanim applydamage thief checkfaint buildopponentrage "
                     "regalith endmove"},
    {RAPID_SPIN,
     LANDED + "moveanim applydamage clearhazards checkfaint buildopponentrage regalith endmove"},
    {GUST, RECKONED + "doubledamage checkimmune checkhit moveanim applydamage checkfaint "
                      "buildopponentrage endmove"},
    {EARTHQUAKE, RECKONED + "doubledamage checkimmune checkhit effectchance moveanim applydamage "
                            "checkfaint buildopponentrage endmove"},
    {TWISTER, DOUBLED_FLINCH_HIT},
    {STOMP, DOUBLED_FLINCH_HIT},
    {PURSUIT, RECKONED + "pursuit checkimmune checkhit moveanim applydamage checkfaint "
                         "buildopponentrage regalith endmove"},
    {FALSE_SWIPE, RECKONED + "falseswipe checkimmune checkhit moveanim applydamage checkfaint "
                             "buildopponentrage regalith endmove"},

    // Power or damage by rules of their own.
    {RETURN, START + "critical damagestats happinesspower damagecalc stab damagevariation "
                     "checkimmune checkhit moveanim applydamage checkfaint buildopponentrage "
                     "regalith endmove"},
    {FRUSTRATION, START + "critical damagestats frustrationpower damagecalc stab damagevariation "
                          "checkimmune checkhit moveanim applydamage checkfaint buildopponentrage "
                          "regalith endmove"},
    {MAGNITUDE, START + "critical damagestats getmagnitude damagecalc stab damagevariation "
                        "checkimmune checkhit doubledamage moveanim applydamage checkfaint "
                        "buildopponentrage regalith endmove"},
    {HIDDEN_POWER, START + "critical hiddenpower damagecalc stab damagevariation checkimmune "
                           "checkhit moveanim applydamage checkfaint buildopponentrage regalith "
                           "endmove"},
    {PRESENT, START + "checkhit critical damagestats present damagecalc stab damagevariation "
                      "applydamage checkfaint buildopponentrage regalith endmove"},
    {REVERSAL, START + "fixeddamage stab checkimmune checkhit moveanim applydamage checkfaint "
                       "buildopponentrage regalith endmove"},
    {FURY_CUTTER, START + "critical damagestats damagecalc stab checkhit furycutter "
                          "damagevariation moveanim applydamage checkfaint buildopponentrage "
                          "regalith endmove"},
    {SUPER_FANG, FIXED_DAMAGE},
    {STATIC_DAMAGE, FIXED_DAMAGE},
    {LEVEL_DAMAGE, FIXED_DAMAGE},
    {CEREBRANT, FIXED_DAMAGE},
    {OHKO, START + "stab ohko moveanim applydamage checkfaint buildopponentrage endmove"},
    {COUNTER, START + "counter moveanim applydamage checkfaint buildopponentrage regalith endmove"},
    {MIRROR_COAT,
     START + "mirrorcoat moveanim applydamage checkfaint buildopponentrage regalith endmove"},

    // Moves that take more than one turn.
    {RAZOR_WIND, charge("", "moveanim applydamage checkfaint buildopponentrage regalith endmove")},
    {HELIORAY,
     charge("skipsuncharge", "moveanim applydamage checkfaint buildopponentrage regalith endmove")},
    {FLY_OR_DIG, charge("",
                        "moveanimnosub raisesub applydamage checkfaint buildopponentrage "
                        "regalith endmove")},
    {SKY_ATTACK, charge("",
                        "effectchance moveanim applydamage checkfaint buildopponentrage "
                        "flinchtarget regalith endmove")},
    {SKULL_BASH, charge("",
                        "moveanim applydamage checkfaint buildopponentrage regalith endturn "
                        "defenseup statupmessage endmove")},
    {RAMPAGE, steps("checkrampage doturn rampage usedmovetext checkhit critical damagestats "
                    "damagecalc stab damagevariation checkimmune moveanim applydamage checkfaint "
                    "buildopponentrage regalith endmove")},
    {ROLLOUT, steps("rolloutcheck doturn usedmovetext critical damagestats damagecalc stab "
                    "checkimmune checkhit rolloutpower damagevariation moveanim applydamage "
                    "checkfaint buildopponentrage regalith endmove")},
    {DEFENSE_CURL, raise("defenseup curl")},
    {BIDE, steps("storeenergy doturn usedmovetext unleashenergy resettypematchup checkhit "
                 "moveanim applydamage checkfaint buildopponentrage regalith endmove")},
    {RAGE, START + "critical damagestats damagecalc stab checkimmune checkhit ragedamage "
                   "damagevariation moveanim rage applydamage checkfaint buildopponentrage "
                   "regalith endmove"},
    {FUTURE_SIGHT, steps("checkfuturesight usedmovetext doturn damagestats damagecalc futuresight "
                         "damagevariation checkhit moveanimnosub applydamage checkfaint "
                         "buildopponentrage endmove")},
    {TRAP_TARGET, START + "checkhit critical damagestats damagecalc stab checkimmune "
                          "damagevariation moveanim applydamage checkfaint buildopponentrage "
                          "traptarget endmove"},

    // Moves that hit more than once.
    {MULTI_HIT, MANY_HITS},
    {DOUBLE_HIT, MANY_HITS},
    {DUOSPIKE, START + "startloop lowersub checkhit effectchance critical damagestats damagecalc "
                       "stab damagevariation checkimmune moveanimnosub applydamage checkfaint "
                       "buildopponentrage endloop raisesub regalith poisontarget endmove"},
    {TRIPLE_KICK, START + "startloop lowersub checkhit critical damagestats damagecalc triplekick "
                          "stab damagevariation checkimmune moveanimnosub applydamage checkfaint "
                          "buildopponentrage kickcounter endloop raisesub regalith endmove"},
    {BEAT_UP, START + "startloop lowersub checkhit critical beatup damagecalc damagevariation "
                      "moveanimnosub applydamage checkfaint buildopponentrage endloop "
                      "beatupfailtext raisesub regalith endmove"},

    // Status and confusion.
    {SLEEP, START + "checkhit checksafeguard sleeptarget endmove"},
    {POISON, START + "checkhit stab checksafeguard poisontarget endmove"},
    {TOXIC, START + "checkhit stab checksafeguard toxictarget endmove"},
    {PARALYZE, START + "stab checkhit checksafeguard paralyzetarget endmove"},
    {CONFUSE, START + "checkhit checksafeguard confusetarget endmove"},
    {SWAGGER, START + "checkhit switchturn attackup2 switchturn lowersub statupanim raisesub "
                      "failuretext switchturn statupmessage switchturn confusetarget endmove"},

    // Stages.
    {STAT_UP_BASE, raise("attackup")},
    {STAT_UP_BASE + 1, raise("defenseup")},
    {STAT_UP_BASE + 2, raise("speedup")},
    {STAT_UP_BASE + 3, raise("specialattackup")},
    {STAT_UP_BASE + 4, raise("specialdefenseup")},
    {STAT_UP_BASE + 5, raise("accuracyup")},
    {EVASION_UP, START + "lowersub evasionup statupanim lowersubnoanim raisesub statupmessage "
                         "statupfailtext endmove"},
    {STAT_UP_2_BASE, raise("attackup2")},
    {STAT_UP_2_BASE + 1, raise("defenseup2")},
    {STAT_UP_2_BASE + 2, raise("speedup2")},
    {STAT_UP_2_BASE + 3, raise("specialattackup2")},
    {STAT_UP_2_BASE + 4, raise("specialdefenseup2")},
    {STAT_UP_2_BASE + 5, raise("accuracyup2")},
    {STAT_UP_2_BASE + 6, raise("evasionup2")},
    {STAT_DOWN_BASE, lower("attackdown")},
    {STAT_DOWN_BASE + 1, lower("defensedown")},
    {STAT_DOWN_BASE + 2, lower("speeddown")},
    {STAT_DOWN_BASE + 3, lower("specialattackdown")},
    {STAT_DOWN_BASE + 4, lower("specialdefensedown")},
    {STAT_DOWN_BASE + 5, lower("accuracydown")},
    {STAT_DOWN_BASE + 6, lower("evasiondown")},
    {STAT_DOWN_2_BASE, lower("attackdown2")},
    {STAT_DOWN_2_BASE + 1, lower("defensedown2")},
    {STAT_DOWN_2_BASE + 2, lower("speeddown2")},
    {STAT_DOWN_2_BASE + 3, lower("specialattackdown2")},
    {STAT_DOWN_2_BASE + 4, lower("specialdefensedown2")},
    {STAT_DOWN_2_BASE + 5, lower("accuracydown2")},
    {STAT_DOWN_2_BASE + 6, lower("evasiondown2")},
    {BELLY_DRUM, only("bellydrum")},
    {PSYCH_UP, only("psychup")},
    {HAZE, only("haze")},

    // Marks and locks.
    {LEECH_SEED, on_hit("leechseed")},
    {MIST, only("mist")},
    {FOCUS_ENERGY, only("focusenergy")},
    {NIGHTMARE, only("nightmare")},
    {CURSE, only("curse")},
    {MEAN_LOOK, only("arenatrap")},
    {DISABLE, on_hit("disable")},
    {ATTRACT, on_hit("attract")},
    {ENCORE, on_hit("encore")},
    {PAIN_SPLIT, on_hit("painsplit")},
    {LOCK_ON, on_hit("lockon")},
    {SPITE, on_hit("spite")},
    {FORESIGHT, on_hit("foresight")},

    // Healing, the field, protection, leaving, calling moves.
    {HEAL, only("heal")},
    {MORNING_SUN, only("timedheal")},
    {SYNTHESIS, only("timedheal")},
    {MOONLIGHT, only("timedheal")},
    {RAIN_DANCE, only("startrain")},
    {SUNNY_DAY, only("startsun")},
    {SANDSTORM, only("startsandstorm")},
    {LIGHT_SCREEN, only("screen")},
    {REFLECT, only("screen")},
    {SAFEGUARD, only("safeguard")},
    {PERISH_SONG, only("perishsong")},
    {SUBSTITUTE, only("substitute")},
    {SPIKES, only("spikes")},
    {PROTECT, only("protect")},
    {ENDURE, only("endure")},
    {DESTINY_BOND, only("destinybond")},
    {BATON_PASS, only("batonpass")},
    {TELEPORT, only("teleport")},
    {SPLASH, only("splash")},
    {HEAL_BELL, only("healbell")},
    {TRANSFORM, only("transform")},
    {MIRROR_MOVE, only("mirrormove")},
    {METRONOME, only("metronome")},
    {SLEEP_TALK, only("sleeptalk")},
    {SKETCH, only("sketch")},
    {CONVERSION, only("conversion")},
    {FORCE_SWITCH, on_hit("forceswitch")},
    {MIMIC, on_hit("mimic")},
    {CONVERSION_2, on_hit("conversion2")},
};

/// Where the first generation differs.
constexpr Row GEN1_SEQUENCES[] = {
    {BIDE, steps("storeenergy doturn usedmovetext unleashenergy resettypematchup moveanim "
                 "applydamage checkfaint buildopponentrage endmove")},
    {DISABLE, START + "buildopponentrage checkhit disable endmove"},
    {HAZE, only("gen1haze")},
    {CONVERSION, only("gen1conversion")},
    {FORCE_SWITCH, only("gen1forceswitch")},
    {TRAP_TARGET, START + "gen1traptarget checkhit critical damagestats damagecalc stab "
                          "checkimmune damagevariation moveanim applydamage checkfaint "
                          "buildopponentrage endmove"},
    {DEFENSE_DOWN_HIT, hit_and("defensedown statdownmessage")},
};

// DEFENSE_CURL has to be the highest effect with a row. One with a higher number would fall
// outside the array in places_in and not compile.
constexpr int EFFECT_COUNT = DEFENSE_CURL + 1;

/// Where each effect's sequence stands in a table; -1: nowhere.
consteval std::array<std::int16_t, EFFECT_COUNT> places_in(std::span<const Row> rows) {
    std::array<std::int16_t, EFFECT_COUNT> places{};
    // 0 can't stand for "nowhere", because it is the place of the first row.
    places.fill(-1);
    for (std::size_t i = 0; i < rows.size(); ++i) {
        // A negative effect turns into a huge index here, which at() refuses just as it does one
        // that is too high.
        std::int16_t& place = places.at(static_cast<std::size_t>(rows[i].effect));
        // BURN_HIT is the fourth row of the main table, so its place becomes 3. A second row for
        // it would find 3 instead of -1 and reach the throw, which can't be evaluated at compile
        // time and so stops the build.
        place = place < 0 ? static_cast<std::int16_t>(i) : throw "an effect stands twice";
    }
    return places;
}
// Each table has its own index, so that an effect such as BIDE may stand in both without counting
// as a duplicate.
constexpr auto PLACES = places_in(SEQUENCES);
constexpr auto GEN1_PLACES = places_in(GEN1_SEQUENCES);

} // namespace

std::span<const EffectCommand> engine_sequence(int effect, bool old_steps) {
    // Numbers from outside the engine's range get an empty span and not an error, so callers have
    // to be ready for a sequence without steps.
    if (effect < 0 || effect >= EFFECT_COUNT) {
        return {};
    }
    // BIDE has place 0 in the older table, so the test has to let 0 through. POISON_HIT has no row
    // there and goes on to the main table even with old_steps.
    if (old_steps && GEN1_PLACES[effect] >= 0) {
        return GEN1_SEQUENCES[GEN1_PLACES[effect]].sequence.steps();
    }
    // An effect within the range but without a row also gives an empty span; the caller can't tell
    // it from a number that is out of range.
    return PLACES[effect] < 0 ? std::span<const EffectCommand>()
                              : SEQUENCES[PLACES[effect]].sequence.steps();
}

std::span<const EffectCommand> plain_hit() {
    // The same steps that ALWAYS_HIT and JUMP_KICK have, reached without an effect number and not
    // changed by old_steps.
    return NORMAL_HIT.steps();
}

} // namespace tavrel
