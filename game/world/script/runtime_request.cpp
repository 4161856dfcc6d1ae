/*
 * Keeps one table row for each kind of question that a script can put to the rest of the game, and
 * turns questions and answers into records. A request holds one of the listed types, and form_of
 * uses the index of that type to pick the row, so rows and types must stand in the same order,
 * which is checked while compiling. The row gives the kind's name, the fields the script reads,
 * the failure reason and a function that makes the usual answer. The enum_names overloads hand out
 * name tables; their unnamed argument only selects which one.
 */
#include "game/world/script/runtime_request.h"

#include <array>

#include "game/core/fields.h"

namespace tavrel {

namespace requests {

namespace {

constexpr std::string_view SOUNDS[] = {
    "music", "encounter_music", "map_music",  "music_fadeout", "cry",
    "sound", "sound_wait",      "warp_sound", "special_sound"};
constexpr std::string_view GIFTS[] = {"", "egg", "give_krellop", "give_odd_egg"};
constexpr std::string_view ROLES[] = {"man", "lady", "outside", "mon1", "mon2"};
constexpr std::string_view SELECTIONS[] = {
    "npc_trade",           "older_haircut",   "younger_haircut", "grooming",
    "tobrixs_grandfather", "flundrel_length", "photo_studio",    "return_krellie",
    "vell_seer",           "check_vell_mail", "name_rater",      "day_care"};
constexpr std::string_view PRINTED[] = {"diploma", "high_score", "portrait"};
constexpr std::string_view PC_MODES[] = {"mirelk_center", "players_house", "gen1_mirelk_center",
                                         "gen1_players_pc", "gen1_tobrixs_pc"};
constexpr std::string_view DIAL_MODES[] = {"deposit", "withdraw"};

} // namespace

std::span<const std::string_view> enum_names(Sound) {
    return SOUNDS;
}
std::span<const std::string_view> enum_names(Gift::Kind) {
    return GIFTS;
}
std::span<const std::string_view> enum_names(DayCare::Role) {
    return ROLES;
}
std::span<const std::string_view> enum_names(Selection) {
    return SELECTIONS;
}
std::span<const std::string_view> enum_names(Pc::Mode) {
    return PC_MODES;
}
std::span<const std::string_view> enum_names(MomBankDial::Mode) {
    return DIAL_MODES;
}
std::span<const std::string_view> enum_names(Printer::Page) {
    return PRINTED;
}

// Goods may be bare item numbers or objects with an item and a price, mixed in one list. Item 5 at
// price 100 followed by a bare 7 gives items 5 and 7, with a price for 5 alone. A second call
// replaces the stock and its prices. An item listed twice stays twice in items but has one price,
// the last that was given.
void Mart::take_stock(const List& goods) {
    // Even an empty list leaves items set, which is not the same as a mart without a list.
    items.emplace();
    prices.clear();
    for (const Value& good : goods) {
        const Record& row = as_record(good);
        const int item = good.is_object() ? small_int_of(row, "item") : as_small_int(good);
        // Price 0 counts as a price and is kept; -1 means that the row names none.
        if (const int price = small_int_of(row, "price", -1); price >= 0) {
            prices[item] = price;
        }
        items->push_back(item);
    }
}

} // namespace requests

namespace {

using namespace requests;

/// Where no other reason is given.
constexpr std::string_view FAILED = "runtime_request_failed";

// The request goes unused, but the signature must match RequestForm::usual for the table to hold
// it.
RuntimeAnswer done(const RuntimeRequest&) {
    return {};
}

RuntimeAnswer won(const RuntimeRequest&) {
    RuntimeAnswer answer;
    answer.outcome = BattleOutcome::WON;
    return answer;
}

RuntimeAnswer caught(const RuntimeRequest&) {
    RuntimeAnswer answer;
    answer.outcome = BattleOutcome::CAUGHT;
    return answer;
}

RuntimeAnswer accepted(const RuntimeRequest&) {
    RuntimeAnswer answer = RuntimeAnswer::of(1);
    answer.accepted = true;
    return answer;
}

// The slot is the size of the party before anyone joins: with 3 members in slots 0 to 2 it is 3.
// Without a source or a party it is 0.
RuntimeAnswer joined_party(const RuntimeRequest& request) {
    RuntimeAnswer answer = accepted(request);
    answer.party_slot =
        request.source && request.source->party ? request.source->party->count() : 0;
    return answer;
}

// The choice is present with its default values, so to_record writes its fields; an absent choice
// would add nothing.
RuntimeAnswer nobody_chosen(const RuntimeRequest&) {
    RuntimeAnswer answer;
    answer.choice.emplace();
    return answer;
}

// Serves two kinds, one that reads item and quantity and one that reads amount. The zeros are set
// outright because to_record asks whether a value is there, not whether it differs from 0.
RuntimeAnswer nothing_wanted(const RuntimeRequest&) {
    RuntimeAnswer answer;
    answer.amount = answer.item = answer.quantity = 0;
    return answer;
}

RuntimeAnswer swarm_begins(const RuntimeRequest& request) {
    RuntimeAnswer answer;
    if (const Swarm* swarm = request.as<Swarm>()) {
        answer.swarm = SwarmChange{.kind = swarm->kind, .map = swarm->map};
    }
    return answer;
}

RuntimeAnswer unsolved(const RuntimeRequest&) {
    return RuntimeAnswer::of(0);
}

RuntimeAnswer no_row(const RuntimeRequest&) {
    RuntimeAnswer answer;
    answer.row = -1;
    return answer;
}

RuntimeAnswer played(const RuntimeRequest&) {
    RuntimeAnswer answer;
    answer.audio_played = true;
    return answer;
}

// The usual answer comes before the failure reason here, while RequestForm has them the other way
// round; the braces below follow the struct. T cannot be deduced and must be named in each row.
template <typename T>
constexpr RequestForm form(std::string_view reads = "script_value",
                           RuntimeAnswer (*usual)(const RuntimeRequest&) = done,
                           std::string_view failure = FAILED, bool changes_save = false) {
    return {T::NAME, reads, failure, usual, changes_save};
}

template <typename T>
constexpr RequestForm saving_form(std::string_view reads = "script_value",
                                  RuntimeAnswer (*usual)(const RuntimeRequest&) = done,
                                  std::string_view failure = FAILED) {
    return form<T>(reads, usual, failure, true);
}

// The array takes its size from the rows. A new kind needs its row at the same place as its type
// in RuntimeRequest::Values, or the assertions below stop the build. Several fields in reads are
// parted by spaces, and they are named as members of RuntimeAnswer.
constexpr std::array FORMS = {
    form<Battle>("outcome recovery", won),
    form<CatchTutorial>("outcome", caught, "catch_tutorial_failed"),
    form<TrainerApproach>("", done, "trainer_approach_failed"),
    form<Audio>("script_value", played),
    saving_form<Gift>("script_value party_slot", joined_party),
    saving_form<requests::ContestMon>(),
    saving_form<SerpeltMoveset>(),
    saving_form<Trade>("script_value accepted", accepted),
    form<PartyHeal>(),
    form<DayCare>("script_value"),
    form<PartySelection>("choice", nobody_chosen, "party_selection_failed"),
    form<Mart>(),
    form<Elevator>("floor", done, "elevator_failed"),
    form<requests::PhoneCall>(),
    form<SpecialPhoneCall>(),
    form<Pc>(),
    form<TownMap>(),
    saving_form<NutrelleSelection>("item quantity", nothing_wanted, "nutrelle_selection_failed"),
    form<MomBankDial>("amount", nothing_wanted, "mom_bank_dial_failed"),
    saving_form<FarellePrize>(),
    saving_form<Vending>(),
    saving_form<Prize>(),
    form<ScriptMenu>("row", no_row),
    form<ScriptList>("row", no_row),
    form<Nickname>("name"),
    saving_form<DayCareMon>("accepted species companion"),
    form<Printer>("accepted"),
    form<SlotMachine>("coins", done, "slot_machine_failed"),
    form<CardFlip>("coins", done, "slot_machine_failed"),
    form<requests::Surfing>("hi_score"),
    form<requests::Swarm>("swarm", swarm_begins, "swarm_request_failed"),
    form<RivalName>("name"),
    form<NameRater>(),
    form<MoveDeleter>(),
    form<MoveTutor>(),
    form<GlyvanePuzzle>("script_value", unsolved),
    form<GlyvanePrinter>(),
    form<MapRadio>(),
    form<VelldexEntry>(),
    form<Diploma>(),
    form<PartyPrint>("", done, "party_print_failed"),
    form<QuickSave>(),
    form<requests::HallOfFame>(),
    form<MagnetTrain>(),
    form<LinkRecord>(),
    form<LinkRoom>(),
};

/// The rows stand in the order of the values.
template <std::size_t... I>
constexpr bool in_order(std::index_sequence<I...>) {
    return ((FORMS[I].kind == RuntimeRequest::Values::Type<I>::NAME) && ...);
}
// form_of indexes without a bounds check, so a missing row would let it read past the end.
static_assert(FORMS.size() == RuntimeRequest::Values::SIZE);
static_assert(in_order(std::make_index_sequence<FORMS.size()>()));

} // namespace

std::span<const RequestForm> request_forms() {
    return FORMS;
}

std::string_view RuntimeRequest::kind() const {
    return form_of(*this).kind;
}

// Later entries replace earlier ones of the same key: first the setup, then the request's own
// fields, then the routine and the origin of a battle. A request with neither a setup nor
// described fields starts from an empty record.
Record RuntimeRequest::values_record() const {
    Record record = values.visit([](const auto& request) {
        using T = std::decay_t<decltype(request)>;
        Record fields;
        if constexpr (requires { request.setup; }) {
            fields = request.setup.to_record();
        }
        if constexpr (Described<T>) {
            for (auto& [key, value] : fields_to_record(request)) {
                fields[key] = std::move(value);
            }
        }
        return fields;
    });
    if (special != 0) {
        record["special"] = special;
    }
    // The source may be null, and then a battle is recorded without its map and object.
    if (as<Battle>() && source) {
        record["map_group"] = source->map.group;
        record["map_number"] = source->map.number;
        record["object_index"] = source->object_index;
    }
    return record;
}

// Builds on the record of Result and adds just what the answer holds, so a missing key tells the
// reader that nothing was said about it.
Record RuntimeAnswer::to_record() const {
    Record record = Result::to_record();
    const auto add = [&record](std::string_view key, const auto& value) {
        // Tests for presence, not for the value: an accepted that is set to false is still
        // written.
        if (value) {
            record[key] = field_value(*value);
        }
    };
    add("script_value", script_value);
    add("accepted", accepted);
    if (outcome != BattleOutcome::NONE) {
        record["outcome"] = name_of(outcome);
    }
    add("battle_result", battle_result);
    add("recovery", recovery);
    add("party_slot", party_slot);
    // The companion flag has a meaning only beside a species, so it is left out with it.
    if (species > 0) {
        record["species"] = species;
        record["starter_zumbrel"] = companion;
    }
    add("amount", amount);
    add("coins", coins);
    add("hi_score", hi_score);
    add("item", item);
    add("quantity", quantity);
    add("name", name);
    add("floor", floor);
    if (audio_played) {
        record["audio_played"] = true;
    }
    // Choice and swarm are spread into the record itself instead of being nested, and they come
    // last, so their keys win over equal ones above. The elements of such a list are const, hence
    // the copying.
    for (const Record& part :
         {choice ? fields_to_record(*choice) : Record(), swarm ? swarm->to_record() : Record()}) {
        for (const auto& [key, value] : part) {
            record[key] = value;
        }
    }
    return record;
}

} // namespace tavrel
