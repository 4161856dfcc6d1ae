/*
 * Writes single fields of the world's values through `state.set` or `state.change`. Out-of-range
 * input meets one of three answers, depending on the function: it is clamped, dropped silently, or
 * refused with false. Tables inside the values are copied, edited and set back whole, while the
 * first-generation setters edit theirs in place within `state.change`.
 */
#include "game/world/state/field_settings.h"

#include "game/data/records/map_environment.h"
#include "game/world/state/world_state.h"

namespace tavrel {

bool play_map_music(Gen2WorldState& state, int music) {
    return state.set(&WorldValues::map_music, music);
}

void clear_flash_if_outdoors(Gen2WorldState& state, int environment) {
    if (MapEnvironment::is_open(environment)) {
        // Any other environment leaves the flag as it is, so a lit cave stays lit.
        state.set(&WorldValues::used_flash, false);
    }
}

void set_radio_knob(Gen2WorldState& state, int position) {
    state.set(&WorldValues::radio_knob, WorldValues::radio_knob_near(position));
}

void set_radio_channel(Gen2WorldState& state, int channel) {
    // Every negative channel is stored as -1, so -7 and -1 leave the same state.
    state.set(&WorldValues::radio_channel, std::max(channel, -1));
}

void set_last_dex_mode(Gen2WorldState& state, int mode) {
    if (WorldValues::is_dex_mode(mode)) {
        state.set(&WorldValues::last_dex_mode, mode);
    }
}

bool set_maptile_decoration(Gen2WorldState& state, std::string_view place, int decoration) {
    const int slot = Decorations::slot_of(place);
    // An unknown place gives a negative slot, which must be caught here because the slot indexes
    // `placed` directly.
    if (slot < 0 || decoration < 0 || decoration > Byte::HIGH) {
        return false;
    }
    // The edit is made on a copy so that the new table still goes through `state.set`.
    Decorations next = state.values().maptile_decorations;
    next.placed[slot] = decoration;
    state.set(&WorldValues::maptile_decorations, next);
    return true;
}

bool set_variable_sprite(Gen2WorldState& state, int slot, int sprite) {
    // Callers count slots from FIRST: FIRST is index 0 and FIRST + COUNT - 1 is the last one
    // accepted. Sprite 0 is refused, unlike decoration 0 above.
    const int index = slot - VariableSprites::FIRST;
    if (index < 0 || index >= VariableSprites::COUNT || sprite < 1 || sprite > Byte::HIGH) {
        return false;
    }
    VariableSprites next = state.values().variable_sprites;
    next.sprites[index] = sprite;
    state.set(&WorldValues::variable_sprites, next);
    return true;
}

void set_mom_purchase(Gen2WorldState& state, int index, int set, int trigger_balance) {
    state.change([&](WorldValues& values) {
        // Reads the three fields afresh on each call, so the result compares what they hold before
        // and after the writes.
        const auto plan = [&] {
            return std::array<int, 3>{values.mom_item_index, values.mom_item_set,
                                      values.mom_item_trigger_balance};
        };
        const auto before = plan();
        values.mom_item_index = index;
        values.mom_item_set = set;
        values.mom_item_trigger_balance = trigger_balance;
        return plan() != before;
    });
}

void set_gen1_map_script(Gen2WorldState& state, int byte, int value) {
    if (byte >= 0) {
        state.change([&](WorldValues& values) {
            // A negative value becomes 0, whereas a negative byte index drops the whole call.
            return values.gen1_map_scripts.set(byte, std::max(value, 0));
        });
    }
}

void set_gen1_byte(Gen2WorldState& state, const std::string& name, int value) {
    state.change([&](WorldValues& values) { return values.gen1_bytes.set(name, value); });
}

bool is_object_toggled(const Gen2WorldState& state, int index) {
    return state.values().toggled_objects.contains(index);
}

void set_object_toggled(Gen2WorldState& state, int index, bool toggled) {
    if (index >= 0) {
        state.change(
            [&](WorldValues& values) { return values.toggled_objects.set(index, toggled); });
    }
}

} // namespace tavrel
