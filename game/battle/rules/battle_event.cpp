#include "game/battle/rules/battle_event.h"

#include <algorithm>

#include "game/core/text.h"

namespace tavrel {

namespace {

/// What each type carries, in the order of BattleEventType. A key with a question mark is left out
/// while it has its default.
struct EventRow {
    std::string_view name, keys;
};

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
static_assert(std::size(EVENTS) == static_cast<std::size_t>(BattleEventType::COUNT));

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
constexpr std::string_view RUN_MEANS[] = {"",     "ghost", "battle_type", "forfeit",
                                          "item", "speed", "odds",        "roll"};

Value told(int value) {
    return value;
}
Value told(bool value) {
    return value;
}
Value told(const std::string& text) {
    return Value(text);
}
Value told(Side side) {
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
    return Value(stat ? stat_key(*stat) : "ability");
}
template <typename T>
Value told(const PerSide<T>& both) {
    return List{both[Side::PLAYER], both[Side::ENEMY]};
}
Value told(const ItemEffect& effect) {
    return effect.to_record();
}
Value told(const StatExp& gains) {
    return Record{{"hp", gains.hp},
                  {"attack", gains.attack},
                  {"defense", gains.defense},
                  {"speed", gains.speed},
                  {"special", gains.special}};
}
Value told(const StatValues& stats) {
    Record record;
    for (const Stat stat : ALL_STATS) {
        record[stat_key(stat)] = stats[stat];
    }
    return record;
}

void take(int& field, const Value& changed) {
    field = as_small_int(changed, field);
}
void take(bool& field, const Value& changed) {
    field = as_flag(changed, field);
}
void take(std::string& field, const Value& changed) {
    field = as_text(changed, field);
}

/// How a key is written, whether it has its default, and how a mod changes it.
struct KeyRow {
    std::string_view name;
    Value (*write)(const BattleEvent& event);
    bool (*has_default)(const BattleEvent& event);
    void (*read)(BattleEvent& event, const Value& changed);
};

template <auto FIELD>
constexpr KeyRow key(std::string_view name) {
    return {name, [](const BattleEvent& event) { return told(event.*FIELD); },
            [](const BattleEvent& event) {
                static const BattleEvent PLAIN;
                if constexpr (requires { event.*FIELD == PLAIN.*FIELD; }) {
                    return event.*FIELD == PLAIN.*FIELD;
                }
                return false;
            },
            [](BattleEvent& event, const Value& changed) {
                if constexpr (requires { take(event.*FIELD, changed); }) {
                    take(event.*FIELD, changed);
                }
            }};
}

constexpr KeyRow KEYS[] = {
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
};

/// The key at the start of a row's list, without its question mark.
constexpr std::string_view first_key(std::string_view keys) {
    return keys.substr(0, keys.find_first_of("? "));
}

constexpr std::string_view after_first_key(std::string_view keys) {
    const std::size_t end = keys.find(' ');
    return end == std::string_view::npos ? std::string_view() : keys.substr(end + 1);
}

constexpr bool every_key_is_known() {
    for (const EventRow& row : EVENTS) {
        for (std::string_view keys = row.keys; !keys.empty(); keys = after_first_key(keys)) {
            if (std::ranges::find(KEYS, first_key(keys), &KeyRow::name) == std::end(KEYS)) {
                return false;
            }
        }
    }
    return true;
}
static_assert(every_key_is_known());

Record stages_record(const StageValues& stages) {
    Record record;
    for (std::size_t i = 1; i < stages.values.size(); ++i) {
        record[stat_key(static_cast<Stat>(i))] = stages.values[i];
    }
    return record;
}

template <typename T>
void add(Record& record, const char* name, const std::optional<T>& value) {
    if (value) {
        record[name] = *value;
    }
}

} // namespace

Record AnnotationState::to_record() const {
    return {{"player_stages", stages_record(player_stages)},
            {"enemy_stages", stages_record(enemy_stages)},
            {"enemy_types", List{enemy_types[0], enemy_types[1]}},
            {"enemy_identified", enemy_identified},
            {"weather", static_cast<int>(weather)},
            {"weather_turns", weather_turns}};
}

Record ItemEffect::to_record() const {
    Record record;
    add(record, "healed", healed);
    add(record, "status_cleared", status_cleared);
    add(record, "pp_restored", pp_restored);
    add(record, "substatus", substatus);
    if (stat) {
        record["stat"] = stat_key(*stat);
    }
    add(record, "raised", raised);
    add(record, "cured", cured);
    add(record, "unconfused", unconfused);
    add(record, "revived", revived);
    add(record, "bitter", bitter);
    return record;
}

std::string_view battle_event_name(BattleEventType type) {
    return EVENTS[static_cast<std::size_t>(type)].name;
}

Record BattleEvent::to_record() const {
    const EventRow& row = EVENTS[static_cast<std::size_t>(type)];
    Record record;
    if (outcome) {
        record = *outcome;
    }
    record["type"] = row.name;
    if (side != Side::NONE) {
        record["side"] = static_cast<int>(side);
    }
    for (std::string_view keys = row.keys; !keys.empty(); keys = after_first_key(keys)) {
        const KeyRow& key = *std::ranges::find(KEYS, first_key(keys), &KeyRow::name);
        const bool optional = keys.substr(key.name.size()).starts_with('?');
        if (!optional || !key.has_default(*this)) {
            record[key.name] = key.write(*this);
        }
    }
    if (annotation_state) {
        record["annotation_state"] = annotation_state->to_record();
    }
    if (statuses) {
        record["statuses"] = told(*statuses);
    }
    return record;
}

void BattleEvent::take_changes(const Record& record) {
    constexpr int LONGEST_DELAY = 600; // ten seconds: no mod may stop the battle for good
    for (const KeyRow& key : KEYS) {
        if (has(record, key.name)) {
            key.read(*this, record.at(key.name));
        }
    }
    frames = std::clamp(frames, 0, LONGEST_DELAY);
}

} // namespace tavrel
