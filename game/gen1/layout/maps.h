#pragma once

#include <array>

#include "game/gen1/layout/rows.h"

/// How the first generation stores its maps, and the maps, tilesets and trainers that rules name.
///
/// Maps are numbered from 0. Words are little-endian and, unless a bank is named, addresses in the
/// bank of the record. Coordinates are in walking cells.
namespace tavrel::Gen1Layout {

inline constexpr int MAP_COUNT_TARSEL_MIRAVO = 248;
inline constexpr int MAP_COUNT_OSTRIN = 249;

/// Numbers without a map.
inline constexpr std::array UNUSED_MAPS = {11,  105, 106, 107, 109, 110, 111, 112, 114, 115, 116,
                                           117, 204, 205, 206, 231, 237, 238, 241, 242, 243, 244};
inline constexpr int MAP_SONG_SIZE = 2; ///< by map
inline constexpr int PREDEF_SIZE = 3;   ///< bank and address of a predefined routine

/// Map header; a connection for every flag that is set follows, then the address of the objects.
///   0 tileset           3 address of the blocks (2)   7 address of the script (2)
///   1 height (blocks)   5 address of the texts (2)    9 connection flags
///   2 width (blocks)
inline constexpr int MAP_HEADER_SIZE = 10;
inline constexpr int MAP_MAX_HEIGHT_BLOCKS = 72;
inline constexpr int MAP_MAX_WIDTH_BLOCKS = 50;
inline constexpr int MAP_OBJECT_POINTER_SIZE = 2;

/// Connections come in the order north, south, west, east:
///   0 map                             5 strip length           8 signed: x adjustment
///   1 first block of the strip (2)    6 the other map's width  9 window address (2)
///   3 place in this map's buffer (2)  7 signed: y adjustment
inline constexpr int MAP_CONNECTION_RECORD_SIZE = 11;
inline constexpr int MAP_CONNECTION_FLAG_EAST = 1;
inline constexpr int MAP_CONNECTION_FLAG_WEST = 2;
inline constexpr int MAP_CONNECTION_FLAG_SOUTH = 4;
inline constexpr int MAP_CONNECTION_FLAG_NORTH = 8;

/// Objects: border block, then warps, signs and objects, each list behind its count, and at last a
/// record more for every warp.
inline constexpr int WARP_EVENT_SIZE = 4; ///< y, x, destination warp, map
inline constexpr int SIGN_EVENT_SIZE = 3; ///< y, x, text
inline constexpr int WARP_TO_SIZE = 4;
inline constexpr int MAX_WARP_EVENTS = 32;
inline constexpr int MAX_SIGN_EVENTS = 16;
inline constexpr int MAX_OBJECT_EVENTS = 16;

/// Object: sprite, y, x, two movement bytes, text with flags. A trainer or a creature that stands
/// there (opponent, then number or level) and an item have bytes of their own behind it; with both
/// flags set it is a trainer.
inline constexpr int OBJECT_EVENT_SIZE = 6;
inline constexpr int OBJECT_COORD_BIAS = 4; ///< added to y and x
inline constexpr int OBJECT_TEXT_MASK = 63;
inline constexpr int OBJECT_TRAINER_FLAG = 64;
inline constexpr int OBJECT_TRAINER_BYTES = 2;
inline constexpr int OBJECT_ITEM_FLAG = 128;
inline constexpr int OBJECT_ITEM_BYTES = 1;

/// Movement: the first byte tells standing from walking, the second how. The values are movement
/// kinds of the shared world.
inline constexpr int OBJECT_MOVEMENT_STAY = 255;
inline constexpr int OBJECT_MOVEMENT_NONE = 255; ///< the second byte after a script's halt
inline constexpr Keyed<int> OBJECT_STANDING_MOVEMENTS[] = {
    {16, 25}, // a boulder to be pushed
    {208, 6}, // down
    {209, 7}, // up
    {210, 8}, // left
    {211, 9}, // right
};
inline constexpr Keyed<int> OBJECT_WALKING_MOVEMENTS[] = {
    {1, 4}, // up and down
    {2, 5}, // left and right
};

/// Objects that come and go: map, object, state. Their numbers count through the whole table.
inline constexpr int TOGGLE_STATE_SIZE = 3;
inline constexpr int TOGGLE_ON = 21; ///< shown; any other state is hidden

// Maps that rules name
inline constexpr int BRISBY_TOWN = 0;
inline constexpr int HALVARN_PLATEAU = 9;
inline constexpr int FIRST_ROUTE_MAP = 12; ///< those before it are towns
inline constexpr int ROUTE_12 = 23;
inline constexpr int ROUTE_16 = 27;
inline constexpr int ROUTE_23 = 34;
inline constexpr int HOLLICKS_LAB = 40; ///< a battle lost there is no blackout
inline constexpr int STONE_TUNNEL_1F = 82;
inline constexpr int HALL_OF_FAME = 118; ///< champions save there, and go on at home
inline constexpr int BRINMERE_ISLANDS_B3F = 161;
inline constexpr int BRINMERE_ISLANDS_B4F = 162;
inline constexpr int WRAITHES_ROOM = 247; ///< nothing and nobody escapes from it

// Tilesets
inline constexpr int TILESET_DOJO = 5;
inline constexpr int TILESET_GYM = 7;
inline constexpr int TILESET_FACILITY = 22;

// Trainer classes
inline constexpr int YOUNGSTER_CLASS = 1; ///< whose music announces anybody else
inline constexpr int RIVAL1_CLASS = 25;
inline constexpr int LINK_TRAINER_CLASS = 25; ///< whoever is at the other end of the cable

} // namespace tavrel::Gen1Layout
