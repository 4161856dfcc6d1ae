/*
 * Serves the minigames and the train, each from a manifest section of its own, with the tile
 * sheets taken from the picture store. Slots and card flip share the helpers below: both keep
 * their palettes in one flat list, and both count as present when that list has entries. Their
 * texts lie in separate sections, so the presence tests do not cover them.
 */
#include "game/data/screens/minigame_data.h"

#include "game/data/game_data.h"
#include "game/data/game_tables.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/reading.h"
#include "game/gen2/layout/screens/link_screens.h"

namespace tavrel {

namespace {

// Both the length of a palette and the step from one to the next in a flat list.
constexpr int COLORS = 4;
constexpr std::size_t TRAIN_BG_TILES = Gen2Layout::MAGNET_TRAIN_BG_BYTES,
                      TRAIN_FG_TILES = Gen2Layout::MAGNET_TRAIN_FG_BYTES;

const Record& game(const GameTables& tables, std::string_view name) {
    return record_of(tables.manifest(), name);
}

bool has_palettes(const GameTables& tables, std::string_view name) {
    return !list_of(game(tables, name), "palettes").empty();
}

/// One of the palettes that lie end to end.
Palette palette_at(const GameTables& tables, std::string_view name, int index) {
    // Index 2 starts at colour 8 and takes colours 8 to 11. The index is widened before
    // multiplying, so a large one cannot overflow an int.
    return colors_of(list_of(game(tables, name), "palettes"), std::int64_t{index} * COLORS, COLORS);
}

} // namespace

bool MinigameData::has_slots() const {
    return has_palettes(tables(), "slots");
}

ByteView MinigameData::slots_indices(std::string_view sheet) const {
    return data_.pictures().tile_indices(sheet);
}

// A reel is one packed value within the list, hence packed_bytes() here, where the tilemap is a
// byte list of its own.
Bytes MinigameData::slots_reel(int reel) const {
    return packed_bytes(value_at(list_of(game(tables(), "slots"), "reels"), reel));
}

Bytes MinigameData::slots_tilemap() const {
    return byte_list_of(game(tables(), "slots"), "tilemap");
}

Palette MinigameData::slots_palette(int index) const {
    return palette_at(tables(), "slots", index);
}

const List& MinigameData::slots_blocks() const {
    return list_of(game(tables(), "slots"), "blocks");
}

std::string MinigameData::slots_text(std::string_view name) const {
    return text_of(game(tables(), "slots_text"), name);
}

bool MinigameData::has_card_flip() const {
    return has_palettes(tables(), "card_flip");
}

ByteView MinigameData::card_flip_indices(std::string_view sheet) const {
    return data_.pictures().tile_indices(sheet);
}

Bytes MinigameData::card_flip_tilemap() const {
    return byte_list_of(game(tables(), "card_flip"), "tilemap");
}

Palette MinigameData::card_flip_palette(int index) const {
    return palette_at(tables(), "card_flip", index);
}

std::string MinigameData::card_flip_text(std::string_view name) const {
    return text_of(game(tables(), "card_flip_text"), name);
}

bool MinigameData::has_glyvane_puzzle() const {
    return !list_of(game(tables(), "glyvane_puzzle"), "palette").empty();
}

// Adds the section's prefix, so callers pass only the last part of the sheet's name. The slots and
// card flip sheets are asked for by their full names instead.
ByteView MinigameData::glyvane_puzzle_indices(std::string_view sheet) const {
    return data_.pictures().tile_indices("glyvane_puzzle_" + std::string(sheet));
}

Palette MinigameData::glyvane_puzzle_palette() const {
    return colors_of(list_of(game(tables(), "glyvane_puzzle"), "palette"));
}

// Both tilemaps must have exactly the size of the layout; one that is missing or cut short hides
// the train, so a caller that asks first can count on full maps. Each call builds the byte strings
// anew just to measure them.
bool MinigameData::has_magnet_train() const {
    return magnet_train_tilemap("bg").size() == TRAIN_BG_TILES &&
           magnet_train_tilemap("fg").size() == TRAIN_FG_TILES;
}

Bytes MinigameData::magnet_train_tilemap(std::string_view name) const {
    return byte_list_of(game(tables(), "magnet_train"), name);
}

const Record& MinigameData::surfing() const {
    return game(tables(), "surfing");
}

} // namespace tavrel
