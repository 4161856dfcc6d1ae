/*
 * Finds the items that lie unseen on the current map, lets the player take one, and runs the
 * scripts by which mods give an item or say something. Places come from two lists: hidden events,
 * whose flags are engine flags, and background events of type ITEM, whose flags are event flags.
 * Listing them only reads those flags; taking or giving is left to a script. While a script is
 * busy no other is started, and the answer is empty.
 */
#include "game/world/overworld/ground/hidden_items.h"

#include <algorithm>

#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/world/overworld/events/event_selection.h"
#include "game/world/overworld/gen1_ports.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/people/object_passes.h"
#include "game/world/script/script_result.h"
#include "game/world/state/world_state.h"

namespace tavrel {
namespace {

/// The item of a hidden event of the first generation; 0 for other events.
int item_of(const HiddenEvent& event) {
    return small_int_of(event.row, "hidden_item");
}
int item_flag_of(const HiddenEvent& event) {
    return small_int_of(event.row, "hidden_item_flag");
}

// A mod's request belongs to no event, so the current map's id and bank are filled in here before
// it runs.
ScriptResults run_mod_script(Overworld& world, ScriptRequest request) {
    if (script_busy(world)) {
        return {};
    }
    request.map = world.map->id();
    request.bank = world.map->events.bank;
    return run_script(world, std::move(request));
}

} // namespace

std::vector<HiddenItemPlace> hidden_items(const Overworld& world) {
    std::vector<HiddenItemPlace> items;
    const MapEvents& events = world.map->events;
    for (const HiddenEvent& event : events.hidden_events) {
        if (const int item = item_of(event); item > 0) {
            const int flag = item_flag_of(event);
            items.push_back({event.cell, item, flag, world.state->is_engine_flag_active(flag)});
        }
    }
    // Counted by index, since hidden_item() wants the event's number and not the event.
    for (int index = 0; index < std::ssize(events.bg_events); ++index) {
        const BackgroundEvent& event = events.bg_events[index];
        if (event.type != BackgroundEvent::ITEM) {
            continue;
        }
        if (const auto found = hidden_item(world, index)) {
            items.push_back({event.cell, found->item, found->flag,
                             world.state->is_event_flag_active(found->flag)});
        }
    }
    return items;
}

bool hidden_item_nearby(const Overworld& world) {
    return std::ranges::any_of(hidden_items(world), [&](const HiddenItemPlace& item) {
        return !item.taken && is_on_screen(world, item.cell);
    });
}

ScriptResults take_hidden_item(Overworld& world, Cell cell) {
    if (script_busy(world)) {
        return {};
    }
    for (const HiddenEvent& event : world.map->events.hidden_events) {
        // An item already taken does not end the search: another event on the same cell may still
        // have one.
        if (event.cell == cell && item_of(event) > 0 &&
            !world.state->is_engine_flag_active(item_flag_of(event))) {
            return world.gen1_scripts->run_hidden_event(world, event);
        }
    }
    for (const EventPlace event : active_events_at(world, cell)) {
        // The kind is asked first, because the index counts signs in `bg_events` only for a SIGN.
        if (event.kind == EventPlace::SIGN &&
            world.map->events.bg_events[event.index].type == BackgroundEvent::ITEM) {
            if (auto request = request_for_event(world, event)) {
                return run_script(world, std::move(*request));
            }
        }
    }
    return {};
}

ScriptResults give_item_gift(Overworld& world, int item, int quantity) {
    // An item that has no name in the data is refused like number 0, before any script is asked
    // for.
    if (item <= 0 || world.data.items().item(item).name.empty()) {
        return {};
    }
    ScriptRequest request;
    request.kind = ScriptKind::ITEM_GIFT;
    request.item = item;
    // A quantity of 0 or -2 becomes 1.
    request.quantity = std::max(quantity, 1);
    return run_mod_script(world, std::move(request));
}

ScriptResults show_mod_text(Overworld& world, const std::string& text, bool yes_no) {
    if (text.empty()) {
        return {};
    }
    ScriptRequest request;
    request.kind = ScriptKind::MOD_TEXT;
    request.text = text;
    request.yes_no = yes_no;
    return run_mod_script(world, std::move(request));
}

} // namespace tavrel
