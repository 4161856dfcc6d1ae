#pragma once

#include <string_view>
#include <vector>

#include "game/gen2/layout/layout_profile.h"
#include "game/gen2/layout/screens/town_map.h"
#include "game/gen2/layout/world/maps.h"
#include "game/gen2/layout/world/sprites.h"
#include "game/gen2/layout/world/tilesets.h"
#include "game/rom/rom_file.h"

/// Where the records of maps, tilesets, sprites and landmarks lie. Everything here answers ABSENT
/// where the edition lacks the table.
namespace tavrel::Gen2Layout {

// Map groups and the maps in them count from 1. A group's pointer leads to its map records.
int map_count(const LayoutProfile& layout);
int map_group_count(const LayoutProfile& layout, int group); ///< maps in it; 0 for no group
inline int map_group_pointer_offset(const LayoutProfile& layout, int group) {
    return record_offset(layout.map_group_pointers, group - 1, MAP_GROUP_POINTER_SIZE);
}
inline int map_record_offset(const LayoutProfile& layout, int group_pointer, int number) {
    return layout.map_group_pointers < 0
               ? ABSENT
               : record_offset(
                     RomFile::linear(RomFile::bank_of(layout.map_group_pointers), group_pointer),
                     number - 1, MAP_RECORD_SIZE);
}

// Tilesets count from 0.
inline int tileset_count(const LayoutProfile& layout) {
    return static_cast<int>(layout.tileset_block_counts.size());
}
int tileset_block_count(const LayoutProfile& layout, int number); ///< 0 for no tileset
inline int tileset_offset(const LayoutProfile& layout, int number) {
    return record_offset(layout.tilesets, number, TILESET_RECORD_SIZE);
}

/// What the tilesets' programs copy tiles from, in the order of the cache.
struct NamedAsset {
    std::string_view name;
    AnimationAsset asset;
};
std::vector<NamedAsset> animation_assets(const LayoutProfile& layout);

// Sprites and icons count from 1, emotes from 0.
inline int overworld_sprite_count(const LayoutProfile& layout) {
    return layout.overworld_sprite_count;
}
inline int overworld_sprite_offset(const LayoutProfile& layout, int number) {
    return record_offset(layout.overworld_sprites, number - 1, OVERWORLD_SPRITE_RECORD_SIZE);
}
inline int emote_offset(const LayoutProfile& layout, int index) {
    return record_offset(layout.emotes, index, EMOTE_RECORD_SIZE);
}
inline int overworld_icon_offset(const LayoutProfile& layout, int number) {
    return record_offset(layout.overworld_icons, number - 1, MON_ICON_BYTES);
}

// Before the icons lie their pointers, and before those the icon number of each species.
int icon_pointers_offset(const LayoutProfile& layout);
int mon_menu_icons_offset(const LayoutProfile& layout);

// Landmarks count from 0.
inline int landmark_count(const LayoutProfile& layout) {
    return layout.town_map.landmark_count;
}
inline int landmark_offset(const LayoutProfile& layout, int index) {
    return record_offset(layout.town_map.landmarks, index, LANDMARK_RECORD_SIZE);
}
int landmark_name_offset(const RomFile& rom, const LayoutProfile& layout, int index);

} // namespace tavrel::Gen2Layout
