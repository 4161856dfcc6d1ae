/*
 * Turns an input event into a record of six named fields, whatever its kind.
 */
#include "game/input/event_record.h"

namespace tavrel {

Record to_record(const InputEvent& event) {
    // The event kind's number is the index here, so the names must keep the order of InputKind.
    static constexpr std::string_view KINDS[] = {
        "",           "key",          "pad_button", "pad_axis",    "touch",
        "touch_move", "mouse_button", "mouse_move", "mouse_wheel", "action",
        "back"};
    const bool key = event.kind == InputKind::KEY;
    return {{"kind", KINDS[static_cast<std::size_t>(event.kind)]},
            {"code", key ? Value(keys::name(event.code)) : Value(event.code)},
            {"pressed", event.pressed},
            {"value", event.value},
            {"x", event.x},
            {"y", event.y}};
}

} // namespace tavrel
