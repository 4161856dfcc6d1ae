/*
 * Turns a script's outcome, or the thing it waits for, into plain records, and supplies name
 * tables for the enums around them. ScriptResult::to_record() begins with the status and adds the
 * parts that belong to it, while a pending question goes through the free to_record() and lands
 * under "event". Several keys exist for some statuses alone, so a reader has to look at "status"
 * first.
 */
#include "game/world/script/script_result.h"

#include "game/core/fields.h"

namespace tavrel {

namespace pending {

namespace {

constexpr std::string_view MENUS[] = {"vertical", "2d", "spinner", "room"};
constexpr std::string_view WAITS[] = {"frames", "movement", "sound", "arrival"};
constexpr std::string_view SCENES[] = {
    "", "link_wait", "heal_machine_anim", "palette_fade", "thyrwen_shrine", "hang_up"};

} // namespace

std::span<const std::string_view> enum_names(Menu::Kind) {
    return MENUS;
}
std::span<const std::string_view> enum_names(Wait::For) {
    return WAITS;
}
std::span<const std::string_view> enum_names(Wait::Scene) {
    return SCENES;
}

} // namespace pending

namespace {

constexpr std::string_view STATUSES[] = {"complete", "waiting", "failed", "recovered"};
constexpr std::string_view PENDING_TYPES[] = {"text", "button", "choice",
                                              "menu", "wait",   "runtime_request"};
// The table is read by the variant's index, so index 3 gives "menu". This catches a missing or
// extra name, but not two names in the wrong order.
static_assert(std::size(PENDING_TYPES) == std::variant_size_v<Pending::variant>);

} // namespace

std::span<const std::string_view> enum_names(ScriptResult::Status) {
    return STATUSES;
}

Record to_record(const Pending& pending) {
    Record record{{"type", PENDING_TYPES[pending.index()]}};
    // A request's values get a record of their own, so none of their keys can collide with "type".
    if (const auto* request = std::get_if<RuntimeRequest>(&pending)) {
        record["request"] = Record{{"kind", request->kind()}, {"values", request->values_record()}};
        return record;
    }
    std::visit(
        [&record](const auto& waiting) {
            if constexpr (Described<std::decay_t<decltype(waiting)>>) {
                for (auto& [key, value] : fields_to_record(waiting)) {
                    record[key] = std::move(value);
                }
            }
        },
        pending);
    return record;
}

Record ScriptResult::to_record() const {
    Record record{{"ok", ok()}, {"status", name_of(status)}};
    if (status == Status::FAILED) {
        record["reason"] = reason;
        record["details"] = details;
    }
    if (pending) {
        // The qualifier is needed, because within this method a plain to_record names the member
        // and hides the free function.
        record["event"] = tavrel::to_record(*pending);
    }
    List& told = record["events"].emplace_array();
    for (const ScriptEvent& event : events) {
        told.push_back(event.to_record());
    }
    record["source"] = source ? source->to_record() : Record{};
    record["commands"] = commands;
    if (recovery) {
        record["recovery"] = fields_to_record(*recovery);
    }
    // "warp" is there even without a warp, as an empty record; "clock" and "dst_enabled" appear
    // when they were set.
    if (status == Status::COMPLETE) {
        record["warp"] = warp ? fields_to_record(*warp) : Record{};
        record["script_value"] = script_value;
        if (clock) {
            record["clock"] = fields_to_record(*clock);
        }
        if (dst_enabled) {
            record["dst_enabled"] = *dst_enabled;
        }
    }
    if (status == Status::COMPLETE || status == Status::WAITING) {
        record["deferred"] = deferred;
    }
    return record;
}

} // namespace tavrel
