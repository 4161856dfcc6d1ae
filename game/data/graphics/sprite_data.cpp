/*
 * Looks up sprites, emotes, menu icons and their colours in the cartridge's tables and cached
 * files. Shape and pixels are fetched apart under the same number, so a caller pairs
 * overworld_sprite() with overworld_sprite_indices(), and likewise for icons. For a species' icon,
 * a picture from a mod comes first, and otherwise mon_menu_icon() picks the number of the cached
 * icon. Effects alone are kept here, from the first lookup on; all else is fetched at each call.
 */
#include "game/data/graphics/sprite_data.h"

#include <algorithm>

#include "game/data/cartridge_habits.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/game_tables.h"
#include "game/data/reading.h"
#include "game/gen2/layout/world/sprites.h"

namespace tavrel {

int SpriteData::overworld_sprite_count() const {
    return static_cast<int>(tables().list(Section::SPRITES).size());
}

std::optional<Gen2WorldSprite> SpriteData::overworld_sprite(int number) const {
    // Sprite 1 is row 0 of the list; an empty row means there is no such sprite.
    const Record& row = record_at(tables().list(Section::SPRITES), std::int64_t{number} - 1);
    return row.empty() ? std::nullopt : std::optional(Gen2WorldSprite::from_cache(row));
}

ByteView SpriteData::overworld_sprite_indices(int number) const {
    return *tables().file(RomCache::overworld_sprite, number);
}

Palette SpriteData::overworld_sprite_palette(int palette, int time_of_day) const {
    constexpr int COUNT = Gen2Layout::OVERWORLD_SPRITE_PALETTE_COUNT;
    // The list holds COUNT palettes for each time of day, one block after another. A time of -1
    // reads as 0 and one of 7 as 3. The mask wraps the palette number within its block, which
    // needs COUNT to be a power of two.
    const int number = std::clamp(time_of_day, 0, 3) * COUNT + (palette & (COUNT - 1));
    return colors_of(as_list(value_at(tables().list(Section::SPRITE_PALETTES), number)));
}

const OverworldEffect* SpriteData::overworld_effect(std::string_view name) const {
    // The list is built once and not touched afterwards, so the pointers handed out stay good as
    // long as this object lives.
    if (!effects_) {
        effects_.emplace();
        for (const Value& entry : tables().list(Section::OVERWORLD_EFFECTS)) {
            const Record& row = as_record(entry);
            effects_->push_back({text_of(row, "name"), small_int_of(row, "tiles"),
                                 small_int_of(row, "vtile"), colors_of(list_of(row, "colors")),
                                 tables().bytes(Section::OVERWORLD_EFFECTS, row)});
        }
    }
    const auto found = std::find_if(effects_->begin(), effects_->end(),
                                    [name](const auto& effect) { return effect.name == name; });
    return found == effects_->end() ? nullptr : &*found;
}

std::optional<Gen2WorldSprite> SpriteData::overworld_icon(int icon) const {
    return icon < 1 || icon > Gen2Layout::MON_ICON_COUNT
               ? std::nullopt
               : std::optional(Gen2WorldSprite::from_mon_icon(icon, habits().icons_are_halves));
}

ByteView SpriteData::overworld_icon_indices(int icon) const {
    return *tables().file(RomCache::overworld_icon, icon);
}

int SpriteData::mon_menu_icon(int species, bool egg) const {
    if (egg) {
        return Gen2Layout::ICON_EGG;
    }
    constexpr int ANY_ICON = 1; // of a mod's creature that has its own, or none
    const Species& row = data_.creatures().species(species);
    // The row's own icon goes before the cartridge's table, so that a mod can change the icon of a
    // species the table also covers.
    if (has_menu_icon(row.icon)) {
        return row.icon;
    }
    // The table has one entry per species without a gap for 0: species 1 reads entry 0. A species
    // beyond its end gets ANY_ICON if it has a row, and 0 if not.
    const ByteView table = mon_menu_icon_table();
    return species >= 1 && static_cast<std::size_t>(species) <= table.size()
               ? table[static_cast<std::size_t>(species) - 1]
           : row.number != 0 ? ANY_ICON
                             : 0;
}

bool SpriteData::has_menu_icon(int icon) const {
    return icon >= 1 && icon <= habits().menu_icons;
}

SharedBytes SpriteData::species_icon_indices(int species, bool egg) const {
    // An egg skips the mod's picture, since it must not show which species is inside.
    if (!egg && tables().has_content()) {
        if (SharedBytes own = tables().content()->picture(ContentKind::SPECIES, species, "icon")) {
            return own;
        }
    }
    return tables().file(RomCache::overworld_icon, mon_menu_icon(species, egg));
}

ByteView SpriteData::mon_menu_icon_table() const {
    return *tables().file(RomCache::MON_MENU_ICONS);
}

ByteView SpriteData::held_item_icon_indices() const {
    return *tables().file(RomCache::HELD_ITEM_ICONS);
}

Palette SpriteData::party_menu_icon_palette(int index) const {
    return colors_of(as_list(value_at(tables().list(Section::PARTY_MENU_ICON_PALETTES), index)));
}

} // namespace tavrel
