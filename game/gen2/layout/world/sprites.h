#pragma once

#include <array>
#include <string_view>

/// The small moving pictures of the second generation: people, emotes and creature icons.
namespace tavrel::Gen2Layout {

/// Sprite record, numbered from 1:
///   0 address of the graphics (2)   3 bank of the graphics
///   2 bytes of the graphics; a      4 kind
///     walking sprite has twice      5 palette
///     as many
inline constexpr int OVERWORLD_SPRITE_RECORD_SIZE = 6;
inline constexpr std::array OVERWORLD_SPRITE_TYPES = {1, 2, 3}; ///< walking, standing, still

/// Eight palettes of four colours for each of the four times of day.
inline constexpr int OVERWORLD_SPRITE_PALETTE_COUNT = 8;
inline constexpr int OVERWORLD_SPRITE_PALETTE_GROUP_COUNT = 32;
inline constexpr int OVERWORLD_SPRITE_PALETTE_GROUP_BYTES = 8;
inline constexpr int OVERWORLD_SPRITE_PALETTE_BYTES = 256;

/// Emote record: address of the graphics (2), their bytes, their bank, where they go in video
/// memory (2). Tile slots are counted there from VTILES0.
inline constexpr int EMOTE_COUNT = 12;
inline constexpr int EMOTE_RECORD_SIZE = 6;
inline constexpr int VTILES0 = 0x8000;

/// Creature icons, numbered from 1. The pointer before the first one names icon 1 as well.
inline constexpr int MON_ICON_COUNT = 38;
inline constexpr int MON_ICON_TILES = 8;
inline constexpr int MON_ICON_BYTES = 128;
inline constexpr int ICON_POINTER_COUNT = 39;
inline constexpr int ICON_POINTER_SIZE = 2;
inline constexpr int ICON_EGG = 28;

/// What marks a creature that holds something.
inline constexpr int HELD_ITEM_ICON_TILES = 2;
inline constexpr int HELD_ITEM_ICON_MAIL = 0;
inline constexpr int HELD_ITEM_ICON_ITEM = 1;

inline constexpr int PARTY_MENU_OB_PALETTE_COUNT = 2;
inline constexpr int PARTY_MENU_OB_PALETTE_BYTES = 8;

} // namespace tavrel::Gen2Layout
