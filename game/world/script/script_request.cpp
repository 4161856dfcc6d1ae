/*
 * Writes a script request as a record, leaving out most fields that are not set. What counts as
 * unset differs from field to field: -1, 0, an empty text or an empty optional, so each line in
 * to_record brings its own test. Small helpers nest the trainer and the addresses of his texts,
 * and name tables turn enums into words.
 */
#include "game/world/script/script_request.h"

#include "game/core/fields.h"

namespace tavrel {

namespace {

// Stands in the order of ScriptKind: SIGN is 2 and gives bg_events, TILE is 9 and gives
// tile_collision. A new kind needs its name at the same place.
constexpr std::string_view KINDS[] = {
    "",
    "coord_events",
    "bg_events",
    "objects",
    "trainer",
    "item_ball",
    "hidden_item",
    "callback",
    "scene",
    "tile_collision",
    "stone_table",
    "bug_contest_over",
    "item",
    "phone_outgoing",
    "phone_incoming",
    "phone_special",
    "field_move_prompt",
    "pitfall",
    "bc_ball",
    "item_gift",
    "mod_text",
    "rock_smash_used",
};
// to_record indexes this and the next table by the enum's value with no bounds check, so AFTER,
// which is 2, must find its word third.
constexpr std::string_view PHASES[] = {"", "initial", "after"};
constexpr std::string_view ACTIONS[] = {"", "delivery", "pruvin", "shrine"};

// Bank 0 is written as it stands; whoever reads a trainer's text must take it as the bank of the
// map's events.
Record pointer(BankedAddress at) {
    return {{"bank", at.bank}, {"address", at.address}};
}

// Written whole, so an event_flag of -1 does appear here.
Record trainer_record(const ScriptTrainer& trainer) {
    return {{"trainer_group", trainer.trainer_group}, {"trainer_id", trainer.trainer_id},
            {"event_flag", trainer.event_flag},       {"seen_text", pointer(trainer.seen_text)},
            {"win_text", pointer(trainer.win_text)},  {"loss_text", pointer(trainer.loss_text)},
            {"after_script", trainer.after_script}};
}

} // namespace

std::span<const std::string_view> enum_names(ScriptKind) {
    return KINDS;
}

Record ScriptRequest::to_record() const {
    Record record{{"kind", name_of(kind)},
                  {"map_group", map.group},
                  {"map_number", map.number},
                  {"bank", bank},
                  {"script", script}};
    // The value is worked out before the test, even for an absent field. That is why the optionals
    // are passed with value_or and not dereferenced.
    const auto add = [&record](std::string_view key, const auto& value, bool present) {
        if (present) {
            record[key] = field_value(value);
        }
    };
    add("cell", cell.value_or(Cell{}), cell.has_value());
    add("offset", offset, offset > 0);
    add("event_index", event_index, event_index >= 0);
    // Not a test for 0 or more, because -1 is the player and must be written; only -2 means no
    // object.
    add("object_index", object_index, object_index != NO_OBJECT);
    add("callback_type", callback_type, callback_type >= 0);
    add("scene", scene, scene >= 0);
    if (trainer) {
        record["trainer"] = trainer_record(*trainer);
    }
    add("trainer_phase", PHASES[static_cast<int>(trainer_phase)], trainer_phase != Phase::NONE);
    add("direction", direction, direction != NO_DIRECTION);
    // Hangs on the direction, so a distance of 0 is still written for a trainer who has one.
    add("distance", distance, direction != NO_DIRECTION);
    add("trigger", trigger, trigger >= 0);
    add("item", item, item > 0);
    // The quantity is 1 by default and says nothing without an item.
    add("quantity", quantity, item > 0);
    add("flag", flag, flag >= 0);
    add("move", move, move > 0);
    add("tile_ok", tile_ok, move > 0);
    add("action", ACTIONS[static_cast<int>(action)], action != BallQuest::NONE);
    // A mod's text is written even when empty, and yes_no even when false, but for no other kind.
    add("text", text, kind == ScriptKind::MOD_TEXT);
    add("yes_no", yes_no, kind == ScriptKind::MOD_TEXT);
    add("phone", phone.value_or(PhoneCall{}), phone.has_value());
    add("reset_receive_timer", reset_receive_timer, reset_receive_timer);
    add("special_phone_call", special_phone_call, special_phone_call != 0);
    add("collision", collision, collision >= 0);
    add("clock", clock.value_or(ScriptClock{}), clock.has_value());
    add("facing", facing, facing >= 0);
    add("player_cell", player_cell.value_or(Cell{}), player_cell.has_value());
    // Always there, if only as an empty list.
    add("object_event_flags", object_event_flags, true);
    add("environment", environment, environment >= 0);
    add("contest_minutes", contest_minutes, contest_minutes > 0);
    add("player_id", player_id, player_id >= 0);
    if (party) {
        record["party"] = party->to_record();
    }
    add("field_move_items", field_move_items, !field_move_items.empty());
    add("player_name", player_name, !player_name.empty());
    add("rival_name", rival_name, !rival_name.empty());
    return record;
}

} // namespace tavrel
