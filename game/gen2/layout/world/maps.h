#pragma once

#include <array>
#include <string>
#include <string_view>

#include "game/import/layout/shared_content.h"

/// How the second generation stores its maps: groups of map records, each leading to attributes,
/// blocks, connections, events and scripts.
///
/// Words are little-endian. An address is a place in the switchable window, in the bank that the
/// record names or else in the record's own. Coordinates are in walking cells: a map of W x H
/// blocks has 2W x 2H of them.
namespace tavrel::Gen2Layout {

inline constexpr int MAP_GROUP_COUNT = 26;       ///< numbered from 1
inline constexpr int MAP_GROUP_POINTER_SIZE = 2; ///< one address per group, in the table's bank

inline constexpr int MAP_BLOCK_TILE_WIDTH = 4; ///< a block is 4 x 4 tiles
inline constexpr int MAP_BLOCK_CELL_WIDTH = 2; ///< or 2 x 2 walking cells
inline constexpr int MAP_MAX_WIDTH_BLOCKS = 40;
inline constexpr int MAP_MAX_HEIGHT_BLOCKS = 54;

/// Map record; the maps of a group follow each other, numbered from 1:
///   0 bank of the attributes     3 address of the attributes (2)   7 phone flag, palette (nibbles)
///   1 tileset, from 0            5 location                        8 fishing group, 0 for none,
///   2 environment (low 3 bits)   6 music                             else counted from 1
inline constexpr int MAP_RECORD_SIZE = 9;

/// Attributes, directly followed by one connection record for every flag that is set:
///   0 border block     3 bank of the blocks          7 address of the scripts (2)
///   1 height (blocks)  4 address of the blocks (2)   9 address of the events (2)
///   2 width (blocks)   6 bank of scripts and events  11 connection flags
inline constexpr int MAP_ATTRIBUTES_SIZE = 12;

/// Connections come in the order north, south, west, east:
///   0 map group                       6 strip length (blocks)       10 window address (2)
///   1 map number                      7 the other map's width
///   2 first block of the strip (2)    8 signed: y adjustment
///   4 place in this map's buffer (2)  9 signed: x adjustment
inline constexpr int MAP_CONNECTION_RECORD_SIZE = 12;
inline constexpr int MAP_CONNECTION_FLAG_EAST = 1;
inline constexpr int MAP_CONNECTION_FLAG_WEST = 2;
inline constexpr int MAP_CONNECTION_FLAG_SOUTH = 4;
inline constexpr int MAP_CONNECTION_FLAG_NORTH = 8;

/// Events: a header that nobody reads, then warps, coordinate events, background events and
/// objects, each list behind its count byte.
inline constexpr int MAP_EVENT_HEADER_SIZE = 2;

/// y, x, destination warp, map group, map number
inline constexpr int MAP_WARP_EVENT_SIZE = 5;

/// scene, y, x, unused, script address (2), unused (2)
inline constexpr int MAP_COORD_EVENT_SIZE = 8;

/// y, x, kind, script address (2)
///
/// Kinds up to 4 are read, from any side or from one. Kinds 5 and 6 lead to an event flag (2) that
/// must be set, or must not be, and a script address (2); 7 is a hidden item, 8 nothing.
inline constexpr int MAP_BG_EVENT_SIZE = 5;
inline constexpr int BG_EVENT_IFSET = 5;
inline constexpr int BG_EVENT_IFNOTSET = 6;

/// Objects:
///   0 sprite           4 radius: x low, y high nibble   8 sight range
///   1 y + 4            5 first hour, 255 for none       9 script or trainer address (2)
///   2 x + 4            6 second hour, 255 for none      11 event flag (2), 65535 for none
///   3 movement         7 palette high, kind low nibble
inline constexpr int MAP_OBJECT_EVENT_SIZE = 13;

/// Whether the address of such an event leads to a script; otherwise it leads to data, such as an
/// item or a trainer. Coordinate events always run a script.
constexpr bool bg_event_runs_script(int kind) {
    return kind >= 0 && kind < BG_EVENT_IFSET;
}
constexpr bool object_runs_script(int kind) {
    return kind == SharedContent::OBJECTTYPE_SCRIPT;
}

/// Trainer: event flag (2), class, number, the texts when seen, beaten and victorious (2 each), two
/// bytes that nobody reads. The script for later follows the record.
inline constexpr int MAP_TRAINER_SIZE = 12;

/// Scripts: a count of scenes with a script address (2) and two unused bytes each, then a count of
/// callbacks with a kind and a script address (2) each.
inline constexpr int MAP_SCENE_SCRIPT_SIZE = 4;
inline constexpr int MAP_CALLBACK_SIZE = 3;
inline constexpr int MAP_MAX_SCENE_SCRIPTS = 32;
inline constexpr int MAP_MAX_CALLBACKS = 16;

/// Maps in each group, from group 1.
inline constexpr std::array<int, MAP_GROUP_COUNT> MAP_GROUP_SIZES_BELVAN_CORRITH = {
    14, 7, 82, 9, 10, 8, 17, 7, 6, 17, 22, 13, 6, 8, 12, 8, 13, 14, 4, 4, 26, 9, 13, 13, 15, 11};
inline constexpr std::array<int, MAP_GROUP_COUNT> MAP_GROUP_SIZES_QUENLOE = {
    14, 7, 91, 9, 10, 8, 17, 7, 6, 17, 24, 13, 6, 8, 12, 8, 13, 14, 4, 6, 26, 16, 13, 13, 15, 11};

/// Maps where a key is used from the pack. The facts tell which of them bear these names.
inline constexpr std::string_view CARD_KEY_MAP = "RADIO_TOWER_3F",
                                  BASEMENT_KEY_MAP = "MERCADON_UNDERGROUND";

/// The identifier of a map, both numbers counted from 1; empty for a map that the edition lacks.
std::string map_name(bool quenloe, int group, int number);

} // namespace tavrel::Gen2Layout
