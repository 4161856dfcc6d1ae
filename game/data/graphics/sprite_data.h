#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/bytes.h"
#include "game/core/picture.h"
#include "game/data/game_topic.h"
#include "game/data/records/gen2_world_sprite.h"

namespace tavrel {

/// An emote, or what a field move shows.
struct OverworldEffect {
    std::string name;
    int tiles = 0;
    int vtile = 0;  ///< where the handheld loads it
    Palette colors; ///< its own, if it has some
    ByteView indices;
};

/// Overworld sprites, emotes and menu icons. Sprites, icons and species count from 1. Indexes are a
/// strip of tiles side by side, 8 pixels high, one shade a pixel.
class SpriteData : GameTopic {
public:
    explicit SpriteData(const GameData& data) : GameTopic(data) {}

    int overworld_sprite_count() const;
    std::optional<Gen2WorldSprite> overworld_sprite(int number) const;
    ByteView overworld_sprite_indices(int number) const;

    /// The colours of an object's palette in the morning (0), by day, at night or in the dark (3).
    Palette overworld_sprite_palette(int palette, int time_of_day) const;

    /// Null for an unknown name.
    const OverworldEffect* overworld_effect(std::string_view name) const;

    /// A menu icon as a sprite.
    std::optional<Gen2WorldSprite> overworld_icon(int icon) const;
    ByteView overworld_icon_indices(int icon) const;

    bool has_menu_icon(int icon) const; ///< whether there is one of that number

    /// The menu icon of a species, and its indexes: a mod may bring its own.
    int mon_menu_icon(int species, bool egg = false) const;
    SharedBytes species_icon_indices(int species, bool egg = false) const;
    ByteView mon_menu_icon_table() const;

    ByteView held_item_icon_indices() const; ///< two tiles: mail, then any other item
    Palette party_menu_icon_palette(int index = 0) const;

private:
    mutable std::optional<std::vector<OverworldEffect>> effects_;
};

} // namespace tavrel
