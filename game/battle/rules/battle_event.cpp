/*
 * Turns battle events into records for mods and takes a mod's changes back into them. Two tables
 * drive both directions: EVENTS says which keys each type carries, and KEYS ties each key to a
 * member of BattleEvent, with functions that write it, compare it with its default and read it.
 * Writing goes through the overloads of told and reading through those of take, while nested
 * structs use one each_field list for both. A new key needs a row in KEYS and its name in the rows
 * of EVENTS that carry it. Compile-time checks compare the key names and the number of event
 * types.
 */
#include "game/battle/rules/battle_event.h"

#include <algorithm>
#include <concepts>
#include <span>

#include "game/core/text.h"

namespace tavrel {

namespace {

/// What each type carries, in the order of BattleEventType. A key with a question mark is left out
/// while it has its default.
struct EventRow {
    // One space separates two keys, and a question mark follows its key directly. With two spaces
    // in a row first_key would yield an empty name, which every_key_is_known rejects at compile
    // time.
    std::string_view name, keys;
};

// Rows are found by position, with the number of the BattleEventType as index, so a new type needs
// its row at the same place as its enumerator. A key without a question mark is written even at
// its default: "hp_bar" tells an hp of 0, while "hp_restored" leaves out an amount of 0.
constexpr EventRow EVENTS[] = {
    {"used_move", "move instead?"},
    {"thrashing_about", ""},
    {"attack_continues", ""},
    {"charging_up", "move"},
    {"no_pp_left", "move continuous?"},
    {"cannot_move", "reason move?"},
    {"ignored_orders", ""},
    {"woke_up", ""},
    {"thawed", ""},
    {"confused", ""},
    {"snapped_out", ""},
    {"hurt_itself", "amount"},
    {"in_love_with", "target"},
    {"disable_ended", "slot"},

    {"missed", "target missed?"},
    {"no_effect", "target missed?"},
    {"it_failed", "target missed?"},
    {"unaffected", "target missed?"},
    {"evaded", "target missed?"},
    {"protecting_itself", "target"},
    {"hit", "target amount critical effectiveness"},
    {"ohko", "target amount critical effectiveness"},
    {"critical_hit", "target ohko"},
    {"effectiveness", "target effectiveness"},
    {"hit_times", "target times"},
    {"drained", "from amount dream"},
    {"recoil", "amount"},
    {"crashed", "amount"},
    {"endured_hit", "target"},
    {"endured", "target item"},
    {"substitute_took_damage", "target"},
    {"substitute_faded", "target"},
    {"took_down_with_it", "target"},
    {"magnitude", "magnitude"},
    {"present_refused", "target"},
    {"beat_up_attack", "index species name"},
    {"coins_scattered", "amount"},
    {"rage_building", "target"},

    {"move_failed", "target? missed?"},
    {"mirror_move_failed", ""},
    {"nothing_happened", ""},
    {"status_didnt_affect", "target status? missed?"},
    {"status_already", "target status missed"},
    {"safeguard_protected", "target"},
    {"mist_protected", "target"},
    {"substitute_already", ""},
    {"substitute_too_weak", ""},
    {"hp_already_full", ""},
    {"stat_change_failed", "target stat by"},

    {"status_inflicted", "target status name"},
    {"confuse_inflicted", "target"},
    {"attract_inflicted", "target"},
    {"disable_inflicted", "target slot move"},
    {"encore_inflicted", "target slot move"},
    {"trapped", "target move turns"},
    {"cant_escape_set", "target"},
    {"was_seeded", "target"},
    {"nightmare_started", "target"},
    {"curse_set", "target amount"},
    {"spikes_set", "target"},
    {"shed_leech_seed", ""},
    {"blew_spikes", ""},
    {"released_by", "target"},
    {"mist_set", ""},
    {"focus_energy_set", ""},
    {"protected_itself", ""},
    {"braced_itself", ""},
    {"destiny_bond_set", ""},
    {"perish_song_started", ""},
    {"identified_set", "target"},
    {"took_aim", ""},
    {"substitute_made", "amount substitute_hp"},
    {"stat_changed", "target stat by"},
    {"stages_cleared", ""},
    {"stages_copied", ""},
    {"attack_maximized", ""},
    {"transformed", "species target glyvane_form shiny"},
    {"mimic_learned", "move slot"},
    {"sketched_move", "move slot"},
    {"type_changed", "type_number"},
    {"type_copied", "target"},
    {"pp_reduced", "target slot move amount"},
    {"shared_pain", "target"},
    {"stole_item", "target item"},
    {"bide_storing", ""},
    {"bide_unleashed", ""},
    {"future_sight_set", "target"},
    {"bell_chimed", ""},
    {"hp_restored", "amount?"},
    {"went_to_sleep", ""},
    {"rested", ""},
    {"weather_started", "weather"},
    {"screen_set", "screen"},
    {"fled_in_fear", "target"},
    {"blown_away", "target"},
    {"fled_from_battle", ""},

    {"recovered_with_item", "item amount"},
    {"recovered_using_item", "item amount?"},
    {"restored_pp", "item slot move amount"},
    {"item_healed_confusion", "item"},
    {"item_activated", "item"},
    {"trainer_used_item", "item species name effect sfx?"},

    {"hurt_by_status", "status name amount"},
    {"leech_seed_sapped", "amount to to_amount"},
    {"hurt_by_nightmare", "amount"},
    {"hurt_by_curse", "amount"},
    {"hurt_by_sandstorm", "amount"},
    {"hurt_by_spikes", "amount"},
    {"hurt_by_trap", "move amount"},
    {"released_from_trap", "move"},
    {"perish_count", "count"},
    {"weather_continues", "weather"},
    {"weather_ended", "weather"},
    {"screen_faded", "screen"},
    {"encore_ended", ""},
    {"future_sight_hit", "target"},

    {"sent_out", "index species level name hp max_hp glyvane_form shiny gender quiet line"},
    {"withdrew", "index species name quiet line"},
    {"hud_drawn", ""},
    {"cry", "species zumbrel_clip?"},
    {"dragged_out", "target"},
    {"switch_blocked", "index species name"},
    {"switch_offered", "index species"},
    {"wild_fled", "species"},
    {"fainted", "pursuit? index?"},

    {"fled", "how battle_type? item? attempts? odds? range? roll?"},
    {"run_failed", "odds attempts range roll how"},
    {"run_blocked", "reason battle_type? move?"},
    {"over", "winner fled?"},
    {"victory_music", "silent?"},

    {"exp_gained", "index species name amount exp exp_share bystander boosted"},
    {"stat_exp_gained", "index gains"},
    {"grew_level", "index species name old_level new_level old_stats new_stats"},
    {"move_learned", "index species name move slot"},
    {"move_offered", "index species name move level"},
    {"move_forgotten", "index species name forgot learned slot"},
    {"move_declined", "index species name move"},

    {"hp_bar", "hp max_hp snap sfx?"},
    {"delay", "frames"},
    {"screen_shake", "amplitude"},
    {"animation",
     "index param after_anim enemy_turn effectiveness restore_user_pic off_field called?"},
    {"appear_user", "raised"},
    {"disappear_user", ""},
    {"substitute_pic", "raised"},
    {"minimized", ""},

    {"caught", ""},
    {"ended", ""},
};
// This compares the counts alone. Two rows that trade places still compile, and their events would
// then go out under each other's names and keys.
static_assert(std::size(EVENTS) == static_cast<std::size_t>(BattleEventType::COUNT));

// The position of a name is the number of its BattleReason, for telling and for taking back:
// FREEZE is 2 and is told as "freeze". A reason added in the middle of the enum needs its name at
// the same position here.
constexpr std::string_view REASONS[] = {
    "",
    "sleep",
    "freeze",
    "recharge",
    "flinch",
    "paralysis",
    "attract",
    "disabled",
    "held_in_place",
    "scared",
    "get_out",
    "ignored_sleeping",
    "began_to_nap",
    "wont_obey",
    "loafing",
    "turned_away",
    "ignored_orders",
    "battle_type",
    "trainer",
    "cant_run",
    "trapped",
};
// Indexed by the number of the RunMeans in the same way: ITEM is 4 and finds "item".
constexpr std::string_view RUN_MEANS[] = {"",     "ghost", "battle_type", "forfeit",
                                          "item", "speed", "odds",        "roll"};

// Records within events. Each lists its fields once, for writing and for reading.

template <typename T, typename Wanted>
concept Is = std::same_as<std::remove_const_t<T>, Wanted>;

// Is drops const before it compares, so this one list serves told, which passes a const object, as
// well as take, which passes one that it can change.
void each_field(Is<StatExp> auto& exp, auto&& field) {
    field("hp", exp.hp), field("attack", exp.attack), field("defense", exp.defense);
    field("speed", exp.speed), field("special", exp.special);
}
void each_field(Is<StatValues> auto& stats, auto&& field) {
    for (const Stat stat : ALL_STATS) {
        field(stat_key(stat), stats.values[static_cast<std::size_t>(stat)]);
    }
}
void each_field(Is<StageValues> auto& stages, auto&& field) {
    for (std::size_t i = 1; i < stages.values.size(); ++i) { // HP have none
        field(stat_key(static_cast<Stat>(i)), stages.values[i]);
    }
}
void each_field(Is<ItemEffect> auto& effect, auto&& field) {
    // Every member here is an optional, so told leaves out whichever is empty.
    field("healed", effect.healed), field("status_cleared", effect.status_cleared);
    field("pp_restored", effect.pp_restored), field("substatus", effect.substatus);
    field("stat", effect.stat), field("raised", effect.raised), field("cured", effect.cured);
    field("unconfused", effect.unconfused), field("revived", effect.revived);
    field("bitter", effect.bitter);
}
void each_field(Is<AnnotationState> auto& state, auto&& field) {
    // The stages have field lists of their own and become records within this record; enemy_types
    // becomes a list of two numbers.
    field("player_stages", state.player_stages), field("enemy_stages", state.enemy_stages);
    field("enemy_types", state.enemy_types), field("enemy_identified", state.enemy_identified);
    field("weather", state.weather), field("weather_turns", state.weather_turns);
}

// True for types that an each_field accepts. Argument-dependent lookup does not reach into the
// unnamed namespace, so only overloads declared above are found, and a new each_field belongs
// before this concept.
template <typename T>
concept Listed = requires(T& value) {
    each_field(value, [](std::string_view, auto&) {});
};

// Declared ahead because the overloads for optionals call these two for an AnnotationState before
// their definitions appear.
template <Listed T>
Value told(const T& value);
template <Listed T>
void take(T& value, const Value& changed);

// How a value is told...

Value told(int value) {
    return value;
}
Value told(std::uint32_t value) {
    return value;
}
Value told(bool value) {
    return value;
}
Value told(const std::string& text) {
    return Value(text);
}
Value told(Side side) {
    // NONE is told as null and not as a number, so a mod can tell "no side" from a side.
    return side == Side::NONE ? Value(nullptr) : Value(static_cast<int>(side));
}
Value told(Weather weather) {
    return static_cast<int>(weather);
}
Value told(Gender gender) {
    return Value(BattleMon::gender_name(gender));
}
Value told(BattleReason reason) {
    return Value(REASONS[static_cast<std::size_t>(reason)]);
}
Value told(RunMeans means) {
    return Value(RUN_MEANS[static_cast<std::size_t>(means)]);
}
Value told(const std::optional<Stat>& stat) {
    // As a plain function this wins over the template for optionals, which would dereference an
    // empty value. For an event an empty stat has a meaning and must be told.
    return Value(stat ? stat_key(*stat) : "ability");
}
Value told(const std::array<int, 2>& pair) {
    return List{pair[0], pair[1]};
}
template <typename T>
Value told(const PerSide<T>& both) {
    // The player's half comes first, and take for PerSide reads the halves in the same order.
    return List{both[Side::PLAYER], both[Side::ENEMY]};
}
template <typename T>
Value told(const std::optional<T>& value) {
    // Needs a value to be present. The callers see to that: told for listed types skips empty
    // optionals, and to_record leaves out an empty annotation_state or statuses because both keys
    // are marked with a question mark.
    return told(*value);
}
template <Listed T>
Value told(const T& value) {
    Record record;
    each_field(value, [&record]<typename Field>(std::string_view name, const Field& field) {
        // Members that can be empty are recognised at compile time by their has_value. An empty
        // one adds no key, which also keeps the overload for optionals from dereferencing nothing.
        if constexpr (requires { field.has_value(); }) {
            if (!field) {
                return;
            }
        }
        record[name] = told(field);
    });
    return record;
}

// ...and how a mod changes it. What means nothing leaves the field as it was.

void take(int& field, const Value& changed) {
    field = as_small_int(changed, field);
}
void take(std::uint32_t& field, const Value& changed) {
    field = static_cast<std::uint32_t>(as_int(changed, field));
}
void take(bool& field, const Value& changed) {
    field = as_flag(changed, field);
}
void take(std::string& field, const Value& changed) {
    field = as_text(changed, field);
}
void take(Side& field, const Value& changed) {
    // Only the number of one of SIDES is taken over; for anything else the loop assigns the field
    // to itself.
    for (const Side side : SIDES) {
        field = as_int(changed, -1) == static_cast<int>(side) ? side : field;
    }
}
void take(Weather& field, const Value& changed) {
    // A change that is no number becomes -1 and fails the range check. A weather numbered above
    // SANDSTORM would need the upper bound moved.
    const std::int64_t weather = as_int(changed, -1);
    if (weather >= 0 && weather <= static_cast<int>(Weather::SANDSTORM)) {
        field = static_cast<Weather>(weather);
    }
}
void take(Gender& field, const Value& changed) {
    for (const Gender gender : {Gender::MALE, Gender::FEMALE, Gender::NONE}) {
        // The change is compared with what told gives for each gender, so reading accepts exactly
        // the spellings that writing produces.
        field = changed == told(gender) ? gender : field;
    }
}
template <typename Named>
void take_named(Named& field, std::span<const std::string_view> names, const Value& changed) {
    // The position found in names is the number of the enumerator: "paralysis" stands at 5 and
    // becomes BattleReason::PARALYSIS. A change that is no string, or an unknown name, ends at
    // names.end() and leaves the field alone.
    const auto name =
        changed.is_string() ? std::ranges::find(names, as_text(changed)) : names.end();
    if (name != names.end()) {
        field = static_cast<Named>(name - names.begin());
    }
}
void take(BattleReason& field, const Value& changed) {
    take_named(field, REASONS, changed);
}
void take(RunMeans& field, const Value& changed) {
    take_named(field, RUN_MEANS, changed);
}
void take(std::optional<Stat>& field, const Value& changed) {
    const std::string name = as_text(changed);
    const std::optional<Stat> stat = stat_of_key(name);
    // An empty result alone does not say whether the name was "ability" or a misspelling. The
    // second test lets "ability" empty the field, while an unknown name leaves it.
    if (stat || name == "ability") {
        field = stat;
    }
}
void take_pair(auto& first, auto& second, const Value& changed) {
    // A list of any other length changes neither half. In a list of two each half goes through its
    // own take, so one can change while the other stays.
    if (const List& pair = as_list(changed); pair.size() == 2) {
        take(first, pair[0]);
        take(second, pair[1]);
    }
}
void take(std::array<int, 2>& field, const Value& changed) {
    take_pair(field[0], field[1], changed);
}
template <typename T>
void take(PerSide<T>& field, const Value& changed) {
    take_pair(field[Side::PLAYER], field[Side::ENEMY], changed);
}
template <typename T>
void take(std::optional<T>& field, const Value& changed) {
    // Starts from the present value, or from T() if there is none, so that a record with nothing
    // but "weather" changes that entry of an annotation_state and keeps the others.
    T value = field.value_or(T());
    take(value, changed);
    field = value;
}
template <Listed T>
void take(T& value, const Value& changed) {
    const Record& record = as_record(changed);
    each_field(value, [&record](std::string_view name, auto& field) {
        // Keys that the mod left out are skipped. Nested structs come back to this function, so
        // the same holds at every depth.
        if (has(record, name)) {
            take(field, record.at(name));
        }
    });
}

/// How a key is written, whether it has its default, and how a mod changes it.
struct KeyRow {
    std::string_view name;
    // These are plain function pointers so that KEYS can be constexpr and every_key_is_known can
    // search it while compiling.
    Value (*write)(const BattleEvent& event);
    bool (*has_default)(const BattleEvent& event);
    void (*read)(BattleEvent& event, const Value& changed);
};

// Builds the row of one member. FIELD is a template argument and not a parameter, so the lambdas
// capture nothing and convert to the function pointers of KeyRow.
template <auto FIELD>
constexpr KeyRow key(std::string_view name) {
    return {name, [](const BattleEvent& event) { return told(event.*FIELD); },
            [](const BattleEvent& event) {
                // An untouched event supplies the defaults, so they are stated once, in the member
                // initialisers of BattleEvent.
                static const BattleEvent PLAIN;
                // A member that can be compared is at its default when it equals that of PLAIN.
                // Failing that, an optional is at its default when empty, and a type that offers
                // neither counts as changed and is written.
                if constexpr (requires { event.*FIELD == PLAIN.*FIELD; }) {
                    return event.*FIELD == PLAIN.*FIELD;
                } else if constexpr (requires { (event.*FIELD).has_value(); }) {
                    return !(event.*FIELD).has_value();
                }
                return false;
            },
            [](BattleEvent& event, const Value& changed) { take(event.*FIELD, changed); }};
}

// Lookups take the first row with a matching name, so each name may stand here once. The type and
// the outcome have no row, and therefore take_changes cannot alter them.
constexpr KeyRow KEYS[] = {
    key<&BattleEvent::side>("side"),
    key<&BattleEvent::target>("target"),
    key<&BattleEvent::missed>("missed"),
    key<&BattleEvent::index>("index"),
    key<&BattleEvent::species>("species"),
    key<&BattleEvent::name>("name"),
    key<&BattleEvent::move>("move"),
    key<&BattleEvent::slot>("slot"),
    key<&BattleEvent::item>("item"),
    key<&BattleEvent::amount>("amount"),
    key<&BattleEvent::level>("level"),
    key<&BattleEvent::status>("status"),
    key<&BattleEvent::stat>("stat"),
    key<&BattleEvent::by>("by"),
    key<&BattleEvent::reason>("reason"),
    key<&BattleEvent::instead>("instead"),
    key<&BattleEvent::continuous>("continuous"),
    key<&BattleEvent::count>("count"),
    key<&BattleEvent::critical>("critical"),
    key<&BattleEvent::ohko>("ohko"),
    key<&BattleEvent::effectiveness>("effectiveness"),
    key<&BattleEvent::times>("times"),
    key<&BattleEvent::turns>("turns"),
    key<&BattleEvent::from>("from"),
    key<&BattleEvent::dream>("dream"),
    key<&BattleEvent::magnitude>("magnitude"),
    key<&BattleEvent::substitute_hp>("substitute_hp"),
    key<&BattleEvent::type_number>("type_number"),
    key<&BattleEvent::to>("to"),
    key<&BattleEvent::to_amount>("to_amount"),
    key<&BattleEvent::screen>("screen"),
    key<&BattleEvent::weather>("weather"),
    key<&BattleEvent::hp>("hp"),
    key<&BattleEvent::max_hp>("max_hp"),
    key<&BattleEvent::glyvane_form>("glyvane_form"),
    key<&BattleEvent::shiny>("shiny"),
    key<&BattleEvent::gender>("gender"),
    key<&BattleEvent::quiet>("quiet"),
    key<&BattleEvent::line>("line"),
    key<&BattleEvent::zumbrel_clip>("zumbrel_clip"),
    key<&BattleEvent::pursuit>("pursuit"),
    key<&BattleEvent::how>("how"),
    key<&BattleEvent::battle_type>("battle_type"),
    key<&BattleEvent::attempts>("attempts"),
    key<&BattleEvent::odds>("odds"),
    key<&BattleEvent::range>("range"),
    key<&BattleEvent::roll>("roll"),
    key<&BattleEvent::winner>("winner"),
    key<&BattleEvent::fled>("fled"),
    key<&BattleEvent::silent>("silent"),
    key<&BattleEvent::exp>("exp"),
    key<&BattleEvent::exp_share>("exp_share"),
    key<&BattleEvent::bystander>("bystander"),
    key<&BattleEvent::boosted>("boosted"),
    key<&BattleEvent::gains>("gains"),
    key<&BattleEvent::old_level>("old_level"),
    key<&BattleEvent::new_level>("new_level"),
    key<&BattleEvent::old_stats>("old_stats"),
    key<&BattleEvent::new_stats>("new_stats"),
    key<&BattleEvent::forgot>("forgot"),
    key<&BattleEvent::learned>("learned"),
    key<&BattleEvent::snap>("snap"),
    key<&BattleEvent::sfx>("sfx"),
    key<&BattleEvent::frames>("frames"),
    key<&BattleEvent::amplitude>("amplitude"),
    key<&BattleEvent::param>("param"),
    key<&BattleEvent::after_anim>("after_anim"),
    key<&BattleEvent::enemy_turn>("enemy_turn"),
    key<&BattleEvent::restore_user_pic>("restore_user_pic"),
    key<&BattleEvent::off_field>("off_field"),
    key<&BattleEvent::called>("called"),
    key<&BattleEvent::raised>("raised"),
    key<&BattleEvent::effect>("effect"),
    key<&BattleEvent::annotation_state>("annotation_state"),
    key<&BattleEvent::statuses>("statuses"),
};

/// What any event may carry, before and after the keys of its type.
constexpr std::string_view FIRST_KEYS = "side?", LAST_KEYS = "annotation_state? statuses?";

/// The key at the start of a row's list, without its question mark.
constexpr std::string_view first_key(std::string_view keys) {
    // "move instead?" gives "move", and "instead?" gives "instead". For a last key without a mark
    // the search returns npos, and substr then takes all that is left.
    return keys.substr(0, keys.find_first_of("? "));
}

constexpr std::string_view after_first_key(std::string_view keys) {
    // "move instead?" leaves "instead?", and that leaves an empty view, which ends the loops over
    // a row.
    const std::size_t end = keys.find(' ');
    return end == std::string_view::npos ? std::string_view() : keys.substr(end + 1);
}

constexpr bool every_key_is_known() {
    for (const EventRow& row : EVENTS) {
        for (std::string_view keys = row.keys; !keys.empty(); keys = after_first_key(keys)) {
            // The walk covers the rows of EVENTS; the names in FIRST_KEYS and LAST_KEYS need their
            // rows in KEYS just as well.
            if (std::ranges::find(KEYS, first_key(keys), &KeyRow::name) == std::end(KEYS)) {
                return false;
            }
        }
    }
    return true;
}
// BattleEvent::to_record relies on this when it dereferences the result of its search without
// comparing it with the end.
static_assert(every_key_is_known());

} // namespace

Record AnnotationState::to_record() const {
    return told(*this).get_object();
}

Record ItemEffect::to_record() const {
    return told(*this).get_object();
}

std::string_view battle_event_name(BattleEventType type) {
    // COUNT has no row and must not be passed.
    return EVENTS[static_cast<std::size_t>(type)].name;
}

Record BattleEvent::to_record() const {
    const EventRow& row = EVENTS[static_cast<std::size_t>(type)];
    Record record;
    // The outcome goes in first, so the type and the keys written afterwards replace entries of
    // the same name.
    if (outcome) {
        record = *outcome;
    }
    record["type"] = row.name;
    for (std::string_view keys : {FIRST_KEYS, row.keys, LAST_KEYS}) {
        for (; !keys.empty(); keys = after_first_key(keys)) {
            const KeyRow& key = *std::ranges::find(KEYS, first_key(keys), &KeyRow::name);
            // The character right after the name decides. The row of "fainted" has "pursuit?
            // index?": a pursuit of false is left out, but an index of 0 is written, because the
            // default of index is -1.
            const bool optional = keys.substr(key.name.size()).starts_with('?');
            if (!optional || !key.has_default(*this)) {
                record[key.name] = key.write(*this);
            }
        }
    }
    return record;
}

void BattleEvent::take_changes(const Record& record) {
    // Goes through all of KEYS and not just the row of the type, so a mod can also set a member
    // that to_record left out at its default, such as "instead" on a "used_move".
    for (const KeyRow& key : KEYS) {
        if (has(record, key.name)) {
            key.read(*this, record.at(key.name));
        }
    }
}

} // namespace tavrel
