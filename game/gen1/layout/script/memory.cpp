/*
 * Tells what an address, bit or value means to a map script by checking it against the layout's
 * places and the header's tables. No state is kept, and a miss comes back as -1, false or an empty
 * view.
 */
#include "game/gen1/layout/script/memory.h"

#include "game/gen1/layout/field/events.h"
#include "game/gen1/layout/script/address_names.h"

namespace tavrel::Gen1Layout {
namespace {

// Places of 0 or less are refused, so negative source numbers such as SCRIPT_MENU_ITEM_SOURCE
// cannot match either.
bool is_at(int place, int address) {
    return place > 0 && place == address;
}

} // namespace

int script_flag_alias(const LayoutProfile& layout, int address, int bit) {
    if (is_at(layout.obtained_badges, address)) {
        return bit >= 0 && bit < BADGE_COUNT ? FIRST_BADGE_FLAG + bit : -1;
    }
    return is_at(layout.status_flags_6, address) && bit == ALWAYS_ON_BIKE_BIT ? ALWAYS_ON_BIKE_FLAG
                                                                              : -1;
}

std::string_view script_battle_outcome(const LayoutProfile& layout, int address, int value) {
    for (const BattleOutcomeSource& source : BATTLE_OUTCOME_SOURCES) {
        if (is_at(layout.*source.byte, address) && source.value == value) {
            return source.outcome;
        }
    }
    return {};
}

bool script_zero_source(const LayoutProfile& layout, int address) {
    return std::ranges::any_of(SCRIPT_ZERO_SOURCES, [&](std::string_view name) {
        return is_at(place_named(layout, name), address);
    });
}

bool script_silent_flag(const LayoutProfile& layout, int address, int bit) {
    for (const ByteBits& flags : SCRIPT_SILENT_FLAGS) {
        if (is_at(layout.*flags.byte, address)) {
            // The range check comes first because a shift by a negative bit is undefined; mask 6
            // with bit 2 leaves 1, so true.
            return bit >= 0 && bit < 8 && (flags.mask >> bit & 1) != 0;
        }
    }
    return false;
}

std::string_view script_movement_test(const LayoutProfile& layout, int address, int bit) {
    if (is_at(layout.simulated_joypad_index, address) && bit < 0) {
        return MOVEMENT_TEST_PLAYER;
    }
    if (is_at(layout.status_flags_5, address)) {
        if (bit == SCRIPTED_NPC_MOVEMENT_BIT) {
            return MOVEMENT_TEST_OBJECT;
        }
        if (bit == SCRIPTED_MOVEMENT_STATE_BIT) {
            return MOVEMENT_TEST_PLAYER;
        }
    }
    return {};
}

int player_dir_facing(int direction) {
    for (const Keyed<int>& row : PLAYER_DIR_FACINGS) {
        // Table order settles mixed bits: 9 holds 8 and 1, and the row for 8 comes first, giving
        // FACING_UP.
        if (direction & row.key) {
            return row.value;
        }
    }
    return -1;
}

int sprite_facing_slot(const LayoutProfile& layout, int address) {
    const int at = address - layout.sprite_state_data;
    // Slot 0 is the player's, so offsets below 16 are refused and objects count from 0: offset 41
    // is 2 * 16 + 9, hence object 1.
    if (at < SPRITE_SLOT_SIZE || at >= SPRITE_SLOTS * SPRITE_SLOT_SIZE ||
        at % SPRITE_SLOT_SIZE != SPRITE_FACING_AT) {
        return -1;
    }
    return at / SPRITE_SLOT_SIZE - 1;
}

} // namespace tavrel::Gen1Layout
