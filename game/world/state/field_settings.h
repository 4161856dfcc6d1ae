#pragma once

#include <string>
#include <string_view>

namespace tavrel {

class Gen2WorldState;

/// Settings of the field with rules of their own. The plain ones are set by
/// `state.set(&WorldValues::used_flash, true)`.

/// Whether this is other music than the map plays already.
bool play_map_music(Gen2WorldState& state, int music);

/// In a town or on a route no flash is needed.
void clear_flash_if_outdoors(Gen2WorldState& state, int environment);

void set_radio_knob(Gen2WorldState& state, int position);
void set_radio_channel(Gen2WorldState& state, int channel); ///< negative: none
void set_last_dex_mode(Gen2WorldState& state, int mode);    ///< ignores what is no list order

/// Both are false for a place, a slot or a number that does not exist. Decoration 0 clears the
/// place; a variable sprite always stays one.
bool set_maptile_decoration(Gen2WorldState& state, std::string_view place, int decoration);
bool set_variable_sprite(Gen2WorldState& state, int slot, int sprite);

/// What mom buys next, from which of her lists, and the savings at which she does.
void set_mom_purchase(Gen2WorldState& state, int index, int set, int trigger_balance);

// First generation.

void set_gen1_map_script(Gen2WorldState& state, int byte, int value);
void set_gen1_byte(Gen2WorldState& state, const std::string& name, int value);

/// Whether a map's object is hidden or shown other than at the start.
bool is_object_toggled(const Gen2WorldState& state, int index);
void set_object_toggled(Gen2WorldState& state, int index, bool toggled = true);

} // namespace tavrel
