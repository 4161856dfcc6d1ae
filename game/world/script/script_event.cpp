/*
 * Turns script events into records and back, so that they can be changed in between. Writing asks
 * the held event for its type name and fields and adds the map. Reading goes by that name: a table
 * built from the list of event types finds the function that makes the right type from the record.
 * The enum_names overloads supply the name tables for the enums of events.
 */
#include "game/world/script/script_event.h"

#include <unordered_map>

#include "game/core/fields.h"

namespace tavrel {

namespace events {

namespace {

constexpr std::string_view SHOWS[] = {"",
                                      "palette_fade",
                                      "heal_machine_anim",
                                      "prof_hollicks_pc_boot",
                                      "thyrwen_shrine",
                                      "zumpic",
                                      "bawlinet",
                                      "gen1_boulder_dust",
                                      "gen1_cut",
                                      "gen1_elevator_shake",
                                      "ss_caledra_leaves"};
constexpr std::string_view SOUNDS[] = {"sound",       "music",      "map_music",  "cry",
                                       "fade",        "gen1_sound", "gen1_music", "alternate_music",
                                       "zumbrel_clip"};
constexpr std::string_view MONEY_WINDOWS[] = {"coin_case", "money_and_coins", "money_top_right",
                                              "game_corner"};

} // namespace

std::span<const std::string_view> enum_names(Show) {
    return SHOWS;
}
std::span<const std::string_view> enum_names(ScheduledSound::Kind) {
    return SOUNDS;
}
std::span<const std::string_view> enum_names(MoneyWindow) {
    return MONEY_WINDOWS;
}

} // namespace events

namespace {

using Reader = ScriptEvent::What (*)(const Record&);

// Makes one entry for each type in ScriptEvent::What, so a type added there can be read without a
// change here. The lambdas capture nothing, which lets them become plain function pointers. Names
// must differ, since a second entry under the same name would be dropped.
template <std::size_t... I>
std::unordered_map<std::string_view, Reader> make_readers(std::index_sequence<I...>) {
    return {{ScriptEvent::What::Type<I>::NAME, [](const Record& record) {
                 return ScriptEvent::What(fields_from_record<ScriptEvent::What::Type<I>>(record));
             }}...};
}

} // namespace

std::string_view ScriptEvent::type() const {
    return what.visit([](const auto& event) { return std::decay_t<decltype(event)>::NAME; });
}

// The event's own fields are written last, so one that was called type or map_group would replace
// the entry made here.
Record ScriptEvent::to_record() const {
    Record record{{"type", type()}, {"map_group", map.group}, {"map_number", map.number}};
    for (auto& [key, value] :
         what.visit([](const auto& event) { return fields_to_record(event); })) {
        record[key] = std::move(value);
    }
    return record;
}

std::optional<ScriptEvent> ScriptEvent::from_record(const Record& record) {
    // Built at the first call and kept for all later ones.
    static const auto readers = make_readers(std::make_index_sequence<ScriptEvent::What::SIZE>());
    const auto reader = readers.find(as_text(value_of(record, "type")));
    if (reader == readers.end()) {
        return std::nullopt;
    }
    // A record without map numbers gets -1 for both rather than 0, which could be taken for a
    // given number.
    return ScriptEvent{
        reader->second(record),
        {small_int_of(record, "map_group", -1), small_int_of(record, "map_number", -1)}};
}

} // namespace tavrel
