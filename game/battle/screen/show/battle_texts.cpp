/*
 * Puts the events of a battle into words. Much turns on words_.labelled: with it, texts are
 * fetched from the game data by label and their markers filled with names; without it, most lines
 * are written out here or in the table of rows. An event enters through line(), which first tries
 * the row for its type and otherwise hands it to own_line, where the wording depends on reasons,
 * sides, counts or the state of the battle. Nothing is remembered between events: names, winner
 * and the like come with each call's context.
 */
#include "game/battle/screen/show/battle_texts.h"

#include <algorithm>

#include "game/battle/moves/move_effect.h"
#include "game/battle/rules/battle.h"
#include "game/battle/screen/show/battle_text_rows.h"
#include "game/core/sound/gen1_sfx.h"
#include "game/core/text.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/item_data.h"
#include "game/data/creatures/move_data.h"
#include "game/data/creatures/move_forget.h"
#include "game/data/creatures/type_data.h"
#include "game/data/game_data.h"
#include "game/data/screens/text_data.h"
#include "game/gen2/layout/creatures/types.h"
#include "game/growth/status.h"
#include "game/import/text/gen2_text_stream.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

using Event = BattleEventType;
using Fillings = std::vector<Filling>;

/// A text by some number; the same in both generations, or a label and the words without one.
template <typename Key>
struct Worded {
    Key key;
    std::string_view text, words{};
};

// Null if no row has the key. Key is deduced from both arguments, so a key of another type, even
// one that would convert, does not compile.
template <typename Key, std::size_t N>
const Worded<Key>* row_of(const Worded<Key> (&rows)[N], Key key) {
    const auto* found = std::ranges::find(rows, key, &Worded<Key>::key);
    return found == std::end(rows) ? nullptr : found;
}

// The words follow directly on the battler's name, which is why they begin with a space, a line
// break or 's. The %s of DISABLED takes the move.
constexpr Worded<BattleReason> STOPPED_BY[] = {
    {BattleReason::IGNORED_SLEEPING, "IgnoredSleepingText", "\ncan't move!"},
    {BattleReason::BEGAN_TO_NAP, "BeganToNapText", " began\nto nap!"},
    {BattleReason::LOAFING, "LoafingAroundText", " is\nloafing around."},
    {BattleReason::WONT_OBEY, "WontObeyText", " won't\nobey!"},
    {BattleReason::TURNED_AWAY, "TurnedAwayText", " turned\naway!"},
    {BattleReason::IGNORED_ORDERS, "IgnoredOrdersText", "\nignored orders!"},
    {BattleReason::SLEEP, "FastAsleepText", "\nis fast asleep!"},
    {BattleReason::FREEZE, "FrozenSolidText", "\nis frozen solid!"},
    {BattleReason::PARALYSIS, "FullyParalyzedText", "'s\nfully paralyzed!"},
    {BattleReason::FLINCH, "FlinchedText", "\nflinched!"},
    {BattleReason::RECHARGE, "MustRechargeText", "\nmust recharge!"},
    {BattleReason::DISABLED, "DisabledMoveText", "'s\n%s is\uE001disabled!"},
    {BattleReason::ATTRACT, "InfatuationText", "\ncan't move!"},
    {BattleReason::SCARED, "", " is too\nscared to move!"},
};

// Keyed by the event's name, which for these events holds a status and not a battler. These words
// follow the name of the target, those of HURT_BY the name of the one who acts.
constexpr Worded<std::string_view> INFLICTED[] = {
    {"sleep", "FellAsleepText", "\nfell asleep!"},
    {"poison", "WasPoisonedText", "\nwas poisoned!"},
    {"toxic", "BadlyPoisonedText", "'s\nbadly poisoned!"},
    {"burn", "WasBurnedText", "\nwas burned!"},
    {"freeze", "WasFrozenText", "\nwas frozen solid!"},
    {"paralysis", "ParalyzedText", "'s\nparalyzed! It may\uE001not attack!"},
};

constexpr Worded<std::string_view> HURT_BY[] = {
    {"poison", "HurtByPoisonText", "'s\nhurt by poison!"},
    {"burn", "HurtByBurnText", "'s\nhurt by the burn!"},
};

// Compared by equality and not bit by bit, so sleep has to arrive as the whole mask. A status of 0
// stands for confusion. The rows need no words, since the unlabelled line is fixed in status_line.
constexpr Worded<int> ALREADY[] = {{Gen2Status::SLEEP_MASK, "AlreadyAsleepText"},
                                   {Gen2Status::POISON, "AlreadyPoisonedText"},
                                   {Gen2Status::PARALYSIS, "AlreadyParalyzedText"},
                                   {0, "AlreadyConfusedText"}};

// Here text holds the words themselves and not a label.
constexpr Worded<int> CHARGES[] = {{Gen2MoveEffect::RAZOR_WIND_MOVE, "made a whirlwind!"},
                                   {Gen2MoveEffect::HELIORAY_MOVE, "took in sunlight!"},
                                   {Gen2MoveEffect::SKULL_BASH_MOVE, "lowered its head!"},
                                   {Gen2MoveEffect::SKY_ATTACK_MOVE, "is glowing!"},
                                   {Gen2MoveEffect::FLY_MOVE, "flew up high!"},
                                   {Gen2MoveEffect::DIG_MOVE, "dug a hole!"}};

constexpr Worded<int> TRAPS[] = {
    {20, "UsedBindText"}, {35, "WrappedByText"}, {128, "ClampedByText"}, {83, "FireSpinTrapText"}};

struct WeatherTexts {
    std::string_view started, continues, ended;
};
// Indexed by the number of the event's weather, so the rows must keep the order of that type's
// values, and a new weather needs its row at its own number. The first row, for 0, has no labels.
constexpr WeatherTexts WEATHER[] = {
    {},
    {"DownpourText", "BattleText_RainContinuesToFall", "BattleText_TheRainStopped"},
    {"SunGotBrightText", "BattleText_TheSunlightIsStrong", "BattleText_TheSunlightFaded"},
    {"SandstormBrewedText", "BattleText_TheSandstormRages", "BattleText_TheSandstormSubsided"},
};

struct ScreenTexts {
    int screen;
    std::string_view set, faded, words;
};
constexpr ScreenTexts SCREENS[] = {
    {Gen2Screens::LIGHT_SCREEN, "LightScreenEffectText", "BattleText_MonsLightScreenFell",
     "%s's\nprotected against\uE001special attacks!"},
    {Gen2Screens::REFLECT, "ReflectEffectText", "BattleText_MonsReflectFaded", "%s\ngained armor!"},
    {Gen2Screens::SAFEGUARD, "CoveredByVeilText", "BattleText_SafeguardFaded", ""},
};

// Holds the number within 0 to 3: -1 gives the first line and 7 the fourth. The list must
// therefore have at least four lines.
std::string_view numbered(std::span<const std::string_view> lines, int number) {
    return lines[static_cast<std::size_t>(number < 0 ? 0 : number > 3 ? 3 : number)];
}

constexpr Event RUN_ON[] = {Event::USED_MOVE,         Event::SENT_OUT,
                            Event::WENT_TO_SLEEP,     Event::RESTED,
                            Event::PROTECTING_ITSELF, Event::BEAT_UP_ATTACK,
                            Event::ATTACK_CONTINUES,  Event::THRASHING_ABOUT};

Side acting_side(const BattleEvent& event) {
    return event.side == Side::NONE ? Side::PLAYER : event.side;
}

// An event that names no target is taken to be aimed at the opponent of whoever acts; with neither
// side nor target, that is the player's opponent.
Side target_side(const BattleEvent& event) {
    return event.target == Side::NONE ? opponent_of(acting_side(event)) : event.target;
}

/// What a text asks for beyond these is left out.
Fillings only(Fillings values) {
    // The spare fillings, one text and one of digits, go behind the real ones, which thus keep
    // their places. The list is a copy, so the caller's own stays as it was.
    values.emplace_back("");
    values.push_back(Filling::digits(""));
    return values;
}

} // namespace

Gen2BattleTexts::Gen2BattleTexts(const GameData& data)
    : data_(data), words_(BattleWords::of(data)) {}

std::string Gen2BattleTexts::species_name(int species) const {
    return data_.creatures().species(species).name;
}

std::string Gen2BattleTexts::move_name(int move) const {
    return data_.moves().move(move).name;
}

std::string Gen2BattleTexts::item_name(int item) const {
    return data_.items().item(item).name;
}

// A name given with the event comes before that of the species. Status events keep the status in
// the same field, so this must not be asked about them.
std::string Gen2BattleTexts::who(const BattleEvent& event) const {
    return event.name.empty() ? species_name(event.species) : event.name;
}

// Adds one value for each known letter, in the order of the letters, so "cl" gives the creature's
// name and then the new level. Other characters, the marks < and > among them, add nothing. Only
// what the letters ask for is looked up, so fields that an event does not use are never read.
Fillings Gen2BattleTexts::values_of(const BattleEvent& event, std::string_view codes,
                                    const BattleNames& names) const {
    Fillings values;
    for (const char code : codes) {
        switch (code) {
            case 's':
                values.emplace_back(names.battler(acting_side(event)));
                break;
            case 't':
                values.emplace_back(names.battler(target_side(event)));
                break;
            case 'c':
                values.emplace_back(who(event));
                break;
            case 'm':
                values.emplace_back(move_name(event.move));
                break;
            case 'i':
                values.emplace_back(item_name(event.item));
                break;
            case 'y':
                values.emplace_back(data_.types().type(event.type_number).name);
                break;
            case 'l':
                values.emplace_back(event.new_level);
                break;
            case 'g':
                values.emplace_back(event.magnitude);
                break;
            case 'a':
                values.emplace_back(event.amount);
                break;
            case 'n':
                values.emplace_back(event.count);
                break;
            default:
                break;
        }
    }
    return values;
}

// The markers are filled from the sides of the event passed in, so a caller changes who is named
// by passing a copy with other sides, as line() and stat_line do.
std::string Gen2BattleTexts::cartridge_text(std::string_view label, const BattleEvent& event,
                                            const BattleNames& names,
                                            const Fillings& values) const {
    return filled(data_.texts().battle_text(label), only(values),
                  {{"<USER>", names.battler(acting_side(event))},
                   {"<TARGET>", names.battler(target_side(event))},
                   {"<ENEMY>", names.enemy_trainer},
                   {"<PLAYER>", names.player}});
}

// The values have to suit both forms: the label's text gets them with the spares of only() behind
// them, the plain words get just these.
std::string Gen2BattleTexts::labelled(std::string_view label, std::string_view words,
                                      const BattleEvent& event, const BattleNames& names,
                                      const Fillings& values) const {
    return words_.labelled ? cartridge_text(label, event, names, values) : filled(words, values);
}

// There is no event to read the sides from: USER always names the enemy's battler, and the one
// real value is the enemy's creature.
std::string Gen2BattleTexts::special_text(std::string_view run, std::string_view key,
                                          const BattleNames& names) const {
    return filled(data_.texts().special_text(run, key), only({names.enemy_mon}),
                  {{"<PLAYER>", names.player}, {"<USER>", names.battler(Side::ENEMY)}});
}

std::string Gen2BattleTexts::used_item(const std::string& player, int item) const {
    return filled(words_.used_item, {player, item_name(item)});
}

bool Gen2BattleTexts::runs_on(const BattleEvent& event) {
    return (event.type == Event::WITHDREW && event.side == Side::PLAYER) ||
           std::ranges::find(RUN_ON, event.type) != std::end(RUN_ON);
}

// Without labels a first generation row settles the line at once; with labels a cartridge row
// does, after its sides have been turned if it asks for that. Types without a row in the table in
// use go to own_line.
std::string Gen2BattleTexts::line(const BattleEvent& event,
                                  const BattleTextContext& context) const {
    const BattleNames& names = context.names;
    if (const BattleTextRow* row = words_.labelled ? nullptr : gen1_row(event.type)) {
        const std::string line = filled(row->text, values_of(event, row->values, names));
        // The level-up sound travels inside the text, as a token behind the words.
        return event.type == Event::GREW_LEVEL
                   ? line + Gen2TextStream::sound_token(Gen1Sfx::SFX_LEVEL_UP)
                   : line;
    }
    const BattleTextRow* row = words_.labelled ? cartridge_row(event.type) : nullptr;
    if (row == nullptr) {
        return own_line(event, context);
    }
    BattleEvent turned = event;
    // Clearing the target matters: for PLAYER against ENEMY the copy acts as ENEMY with no target,
    // and target_side then gives the enemy's opponent. Had the target stayed, both markers would
    // name the enemy.
    if (row->values.starts_with('<')) {
        turned.side = target_side(event);
        turned.target = Side::NONE;
    } else if (row->values.starts_with('>')) {
        // Both markers now name the one who acts: with side ENEMY, TARGET is the enemy too.
        turned.target = acting_side(event);
    }
    return cartridge_text(row->text, turned, names, values_of(event, row->values, names));
}

// Lines that depend on more than their type.

std::string Gen2BattleTexts::cannot_move(const BattleEvent& event, const BattleNames& names) const {
    if (event.reason == BattleReason::GET_OUT) {
        return "GHOST: Get out...\nGet out...";
    }
    const Worded<BattleReason>* row = row_of(STOPPED_BY, event.reason);
    const std::string who = names.battler(acting_side(event)), move = move_name(event.move);
    if (!words_.labelled) {
        // The name stands outside the filled words, so the move is their first value, which only
        // DISABLED asks for. A reason without a row still gets a line here, but none with labels.
        return who + filled(row == nullptr ? "\ncan't move!" : row->words, {move});
    }
    // Most texts name the battler by a marker of its own.
    return row == nullptr ? ""
                          : cartridge_text(row->text, event, names,
                                           {event.reason == BattleReason::DISABLED ? move : who});
}

std::string Gen2BattleTexts::status_line(const BattleEvent& event, const BattleNames& names) const {
    // A string_view, because row_of needs the very type of the key in the tables.
    const std::string_view status = event.name;
    switch (event.type) {
        case Event::STATUS_INFLICTED:
            if (const auto* row = row_of(INFLICTED, status)) {
                return words_.labelled
                           ? cartridge_text(row->text, event, names)
                           : names.battler(target_side(event)) + std::string(row->words);
            }
            return "";
        case Event::HURT_BY_STATUS:
            if (const auto* row = row_of(HURT_BY, status)) {
                return words_.labelled
                           ? cartridge_text(row->text, event, names)
                           : names.battler(acting_side(event)) + std::string(row->words);
            }
            return "";
        default: {
            // From own_line only STATUS_ALREADY comes this way. Without labels the line is the
            // same for whatever status the event holds.
            if (!words_.labelled) {
                return names.battler(target_side(event)) + "'s\nalready asleep!";
            }
            const auto* row = row_of(ALREADY, event.status);
            return row == nullptr ? "" : cartridge_text(row->text, event, names);
        }
    }
}

// The sign of by gives the direction, also for a change that failed, and a size of 2 or more picks
// the far wording: 1 is rose, 2 rose_far, -1 fell and -3 fell_far. An event that names no single
// stat speaks of ABILITY instead.
std::string Gen2BattleTexts::stat_line(const BattleEvent& event, const BattleNames& names) const {
    std::string stat = "ABILITY";
    if (event.stat) {
        stat = words_.stats[static_cast<std::size_t>(*event.stat)];
    }
    const bool rises = event.by > 0, far = std::abs(event.by) >= 2;
    if (event.type == Event::STAT_CHANGE_FAILED) {
        if (!words_.labelled) {
            return "Nothing happened!";
        }
        // For a rise the target becomes the one who acts, so that the USER marker names it; for a
        // fall the sides stay as they are.
        BattleEvent turned = event;
        turned.side = rises ? target_side(event) : event.side;
        return cartridge_text(rises ? "WontRiseAnymoreText" : "WontDropAnymoreText", turned, names,
                              {stat});
    }
    std::string line = names.battler(target_side(event)) + "'s\n" + stat;
    if (far) {
        line += Gen2TextStream::PAUSE_MARK;
        line += Gen2TextStream::SCROLL_NOWAIT_BREAK;
    }
    line += rises ? (far ? words_.rose_far : words_.rose) : far ? words_.fell_far : words_.fell;
    return line;
}

std::string Gen2BattleTexts::fled_with_item(const BattleEvent& event,
                                            const BattleNames& names) const {
    const std::string item = item_name(event.item);
    return words_.labelled
               ? cartridge_text("BattleText_UserFledUsingAStringBuffer1", event, names, {item})
               : filled("%s\nfled using a\uE001%s!", {names.player_mon, item});
}

// The ghost is tested first, so it keeps its own line in battles of type FISH or TREE as well.
// Types other than these two get the plain line.
std::string Gen2BattleTexts::wild_announcement(const BattleNames& names, int battle_type,
                                               bool ghost) const {
    std::string_view text = "Wild %s\nappeared!";
    if (ghost) {
        text = "%s\nappeared!";
    } else if (battle_type == BattleType::FISH) {
        text = words_.hooked;
    } else if (battle_type == BattleType::TREE) {
        text = "%s fell\nout of the tree!";
    }
    return filled(text, {names.enemy_mon});
}

std::string Gen2BattleTexts::challenge(const BattleNames& names) const {
    return filled(words_.challenge, {names.enemy_trainer});
}

std::string Gen2BattleTexts::sent_out(const BattleNames& names, std::string_view mon) const {
    return filled(words_.sent_out, {names.enemy_trainer, std::string(mon)});
}

std::string Gen2BattleTexts::send_out(int line, std::string_view mon) const {
    return filled(numbered(words_.send_out, line), {std::string(mon)});
}

// Serves labelled and unlabelled texts alike, for the types that have no row in the table in use.
// Through line(), TRAPPED and SCREEN_FADED come here only with labels, so they can use
// cartridge_text without other words.
std::string Gen2BattleTexts::own_line(const BattleEvent& event,
                                      const BattleTextContext& context) const {
    const BattleNames& names = context.names;
    const Gen2MoveForget& forgetting = Gen2MoveForget::of(data_);
    const std::string user = names.battler(acting_side(event));
    const auto either = [&](std::string_view label, std::string_view words, Fillings values = {}) {
        return labelled(label, words, event, names, values);
    };
    switch (event.type) {
        case Event::NO_PP_LEFT:
            return either(event.continuous ? "HasNoPPLeftText" : "NoPPLeftText", "",
                          {move_name(event.move)});
        case Event::CRITICAL_HIT:
            return event.ohko ? either("OneHitKOText", "One-hit KO!")
                              : either("CriticalHitText", "Critical hit!");
        case Event::EFFECTIVENESS:
            // Exactly MATCHUP_EFFECTIVE also takes the second line, so an ordinary hit must not be
            // reported through this event.
            return event.effectiveness > Gen2Layout::MATCHUP_EFFECTIVE
                       ? either("SuperEffectiveText", "It's super\neffective!")
                       : either("NotVeryEffectiveText", "It's not very\neffective...");
        case Event::HIT_TIMES:
            // The label goes by who hits, the words by who is hit: they name the enemy only when
            // the event itself gives ENEMY as target, not when it leaves the target out.
            return either(
                event.side == Side::PLAYER ? "PlayerHitTimesText" : "EnemyHitTimesText",
                event.target == Side::ENEMY ? "Hit the enemy\n%d times!" : "Hit %d times!",
                {event.times});
        case Event::FAINTED: {
            const bool enemy = event.side == Side::ENEMY;
            std::string text =
                words_.labelled
                    ? cartridge_text(enemy ? "BattleText_EnemyMonFainted" : "BattleText_MonFainted",
                                     event, names, {enemy ? names.enemy_mon : user})
                    : user + "\nfainted!";
            return enemy || !context.faints_for_good
                       ? text
                       : text + "\uE000" + user + " is gone\nfor good...";
        }
        case Event::CANNOT_MOVE:
            return cannot_move(event, names);
        case Event::STATUS_INFLICTED:
        case Event::STATUS_ALREADY:
        case Event::HURT_BY_STATUS:
            return status_line(event, names);
        case Event::CHARGING_UP: {
            const auto* row = row_of(CHARGES, event.move);
            if (row == nullptr) { // a mod's move: like one that does the same
                const auto effect = [&](int move) { return data_.moves().move(move).effect; };
                // From here on, a move not found is marked by the end of the table and no longer
                // by null, which is what the return tests. The first known move with the same
                // effect lends its words.
                row = std::ranges::find_if(CHARGES, [&](const Worded<int>& known) {
                    return effect(known.key) == effect(event.move);
                });
            }
            return user + "\n" + std::string(row == std::end(CHARGES) ? "is glowing!" : row->text);
        }
        case Event::STAT_CHANGED:
        case Event::STAT_CHANGE_FAILED:
            return stat_line(event, names);
        case Event::WITHDREW:
            if (event.quiet) {
                return "";
            }
            if (event.side == Side::ENEMY) {
                const Fillings values{names.enemy_trainer, who(event)};
                return filled(words_.labelled
                                  ? "%s\nwithdrew\uE001%s!"
                                  : data_.texts().special_text("trainer_ai", "withdraw"),
                              values);
            }
            return filled(numbered(words_.withdraw, event.line), {who(event)});
        case Event::TRAINER_USED_ITEM: {
            const Fillings values{names.enemy_trainer, item_name(event.item),
                                  words_.labelled ? names.enemy_mon : who(event)};
            return filled(words_.labelled ? "%s\nused %s\uE001on %s!"
                                          : data_.texts().special_text("trainer_ai", "use_item"),
                          values);
        }
        case Event::SENT_OUT:
            return event.quiet                 ? ""
                   : event.side == Side::ENEMY ? sent_out(names, who(event))
                                               : send_out(event.line, who(event));
        case Event::WEATHER_STARTED:
            return cartridge_text(WEATHER[static_cast<std::size_t>(event.weather)].started, event,
                                  names);
        case Event::WEATHER_CONTINUES:
            return cartridge_text(WEATHER[static_cast<std::size_t>(event.weather)].continues, event,
                                  names);
        case Event::WEATHER_ENDED:
            return cartridge_text(WEATHER[static_cast<std::size_t>(event.weather)].ended, event,
                                  names);
        case Event::TRAPPED: {
            const auto* row = row_of(TRAPS, event.move);
            const std::string text =
                cartridge_text(row == nullptr ? "WhirlpoolTrapText" : row->text, event, names);
            // A label that yields no text falls back to the general line, so that the trap is
            // still told.
            return text.empty() ? cartridge_text("WasTrappedText", event, names) : text;
        }
        case Event::ATTACK_CONTINUES:
            return user + "'s\nattack continues!";
        case Event::SCREEN_SET:
        case Event::SCREEN_FADED: {
            const auto* row = std::ranges::find(SCREENS, event.screen, &ScreenTexts::screen);
            if (row == std::end(SCREENS)) {
                return "";
            }
            return event.type == Event::SCREEN_SET
                       ? either(row->set, row->words, {user})
                       : cartridge_text(row->faded, event, names,
                                        {event.side == Side::ENEMY ? "Enemy" : "Your"});
        }
        case Event::FLED:
            return either("BattleText_GotAwaySafely", "Got away safely!");
        case Event::WILD_FLED:
            return either("BattleText_WildFled", "Wild %s\nfled!", {names.enemy_mon});
        case Event::RUN_BLOCKED:
            return event.reason == BattleReason::TRAINER
                       ? either("BattleText_TheresNoEscapeFromTrainerBattle",
                                "No! There's no\nrunning from a\uE001trainer battle!")
                       : either("BattleText_CantEscape2", "Can't escape!");
        case Event::OVER:
            // The tests narrow down in order. Battles that were fled or had no trainer get no
            // line; labelled link battles not won are tied or lost; other battles not won get
            // none, nor do unlabelled link battles. What is left is a victory over a trainer. So a
            // labelled link battle with winner NONE gives TiedAgainstText, while an unlabelled one
            // that the player wins gives nothing.
            if (event.fled || !context.trainer_battle) {
                return "";
            }
            if (words_.labelled && context.link_battle && context.winner != Side::PLAYER) {
                return cartridge_text(
                    context.winner == Side::NONE ? "TiedAgainstText" : "LostAgainstText", event,
                    names);
            }
            if (context.winner != Side::PLAYER || (!words_.labelled && context.link_battle)) {
                return "";
            }
            return words_.labelled ? cartridge_text("BattleText_EnemyWasDefeated", event, names)
                                   : context.defeated_text;
        case Event::EXP_GAINED:
            // The shared wording, if the game has one, goes before the boosted: with exp_share and
            // boosted both set, the boosted line is not used. Whichever is chosen gets the name
            // and then the amount.
            return filled(event.exp_share && !words_.shared_experience.empty()
                              ? words_.shared_experience
                          : event.boosted ? "%s gained\na boosted\uE001%d EXP. Points!"
                                          : "%s gained\n%d EXP. Points!",
                          {who(event), event.amount});
        case Event::USED_MOVE:
            return filled(event.instead ? "%s\nused instead,\uE001%s!" : "%s\nused %s!",
                          {user, move_name(event.move)});
        case Event::DRAINED: {
            // A missing source counts as the enemy here, whoever acts; target_side is not asked.
            const std::string from =
                names.battler(event.from == Side::NONE ? Side::ENEMY : event.from);
            return event.dream ? from + "'s\ndream was eaten!"
                               : "Sucked health from\n" + from + "!";
        }
        case Event::MOVE_FORGOTTEN:
            // The new move is in learned here, whereas MOVE_LEARNED has it in move.
            return forgetting.forgot_text(who(event), move_name(event.forgot)) + "\uE000" +
                   forgetting.learned_text(who(event), move_name(event.learned));
        case Event::MOVE_LEARNED:
            return forgetting.learned_text(who(event), move_name(event.move));
        case Event::MOVE_DECLINED:
            return forgetting.did_not_learn_text(who(event), move_name(event.move));
        default:
            // Types that only the other table has a row for end here too, such as TYPE_COPIED with
            // labels or BELL_CHIMED without.
            return "";
    }
}

} // namespace tavrel
