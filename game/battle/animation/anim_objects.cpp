/*
 * Keeps an animation's sprite tiles and the moving objects drawn with them. Sheets have to be
 * loaded before an object that uses them starts, because start() looks up their place once and
 * stores it in the object. Every frame, advance() goes through the slots in order, moves each
 * active object and lets it add its sprites to one shared list. The order of the slots therefore
 * decides who gets a share of the forty sprites.
 */
#include "game/battle/animation/anim_objects.h"

#include <algorithm>

namespace tavrel {

namespace {

constexpr int CLEARED_SLOTS = 7; ///< as many as lie in the bytes that the cartridge clears
constexpr int ENEMY_ROWS_SHEET = 40, PLAYER_ROWS_SHEET = 41;
constexpr int TILE_NUMBERS = 128; ///< of sprites

} // namespace

void AnimTiles::put(int place, const AnimTile& tile) {
    if (place >= static_cast<int>(tiles_.size())) {
        tiles_.resize(static_cast<std::size_t>(place) + 1);
    }
    tiles_[static_cast<std::size_t>(place)] = tile;
}

void AnimTiles::load(const BattleAnimTables& tables, ByteView sheets) {
    int start = 0;
    // At most five sheets are noted, and one that runs past the 79 places is cut. After sheets of
    // 60 and 30 tiles, 19 of the second fit and a third is not even noted.
    for (std::size_t entry = 0; entry < std::min(sheets.size(), loaded_.size()); ++entry) {
        if (start >= MAX_TILES) {
            return;
        }
        const int sheet = sheets[entry];
        const int tiles = static_cast<std::size_t>(sheet) < tables.gfx.size()
                              ? tables.gfx[static_cast<std::size_t>(sheet)].tiles
                              : 0;
        // A sheet that the tables lack is noted with no tiles, so the next one begins at the same
        // place.
        loaded_[entry] = {sheet, start};
        for (int tile = 0; tile < std::min(tiles, MAX_TILES - start); ++tile) {
            put(start + tile, {AnimTile::Source::SHEET, sheet, tile});
        }
        start += tiles;
    }
}

void AnimTiles::copy_battler_rows(int rows) {
    // Sheet 0 counts as a free entry just as -1 does. The two battlers need this entry and the one
    // behind it.
    const auto entry =
        std::ranges::find_if(loaded_, [](const Loaded& loaded) { return loaded.sheet <= 0; });
    if (loaded_.end() - entry < 2) {
        return;
    }
    const int enemy = BattleTileMap::box(Side::ENEMY, false).side;
    const int player = BattleTileMap::box(Side::PLAYER, false).side;
    // The rows fill the last of the 128 sprite tiles, as places counted from FIRST_TILE. With two
    // rows the player's begin at 128 - 12 - 49 = 67 and the enemy's at 67 - 14 = 53.
    const int player_start = TILE_NUMBERS - player * rows - FIRST_TILE;
    const int enemy_start = player_start - enemy * rows;
    entry[0] = {ENEMY_ROWS_SHEET, enemy_start};
    entry[1] = {PLAYER_ROWS_SHEET, player_start};
    const auto copy = [&](int start, int side, int first_tile) {
        for (int column = 0; column < side; ++column) {
            for (int row = 0; row < rows; ++row) {
                put(start + column * rows + row,
                    {AnimTile::Source::BATTLER, 0, first_tile + side * column + row});
            }
        }
    };
    copy(enemy_start, enemy, enemy - rows); // its feet
    // The player gives its top rows, so its copy begins at its very first tile.
    copy(player_start, player, BattleTileMap::PLAYER_TILES);
}

int AnimTiles::start_of(int sheet) const {
    const auto* entry = std::ranges::find(loaded_, sheet, &Loaded::sheet);
    return entry == loaded_.end() ? 0 : entry->start;
}

void AnimObjects::start(const BattleAnimTables& tables, const AnimTiles& tiles, int object, int x,
                        int y, int param) {
    const auto slot = std::ranges::find_if_not(slots_, &AnimObject::active);
    if (slot == slots_.end()) {
        return;
    }
    // Counted before the lookup, so an unknown object uses up an index too.
    ++last_index_;
    const auto row = tables.object(object);
    if (!row) {
        return;
    }
    *slot = {};
    slot->index = last_index_;
    slot->flags = static_cast<std::uint8_t>(row->flags);
    slot->y_fix = static_cast<std::uint8_t>(row->y_fix);
    slot->frameset = static_cast<std::uint8_t>(row->frameset);
    slot->function = static_cast<std::uint8_t>(row->function);
    slot->palette = static_cast<std::uint8_t>(row->palette);
    slot->tile = static_cast<std::uint8_t>(tiles.start_of(row->gfx));
    slot->x = static_cast<std::uint8_t>(x);
    slot->y = static_cast<std::uint8_t>(y);
    slot->param = static_cast<std::uint8_t>(param);
}

AnimObject* AnimObjects::find(int index) {
    const auto slot = std::ranges::find_if(
        slots_, [index](const AnimObject& o) { return o.active() && o.index == index; });
    return slot == slots_.end() ? nullptr : &*slot;
}

void AnimObjects::clear() {
    // Objects in the last three places go on.
    std::ranges::for_each_n(slots_.begin(), CLEARED_SLOTS, &AnimObject::retire);
}

void AnimObjects::advance(const BattleAnimTables& tables, AnimScene& scene,
                          std::vector<AnimSprite>& sprites, std::set<int>& unknown_routines) {
    sprites.clear();
    for (AnimObject& object : slots_) {
        if (!object.active()) {
            continue;
        }
        if (!move_object(object, scene, tables.wave)) {
            unknown_routines.insert(object.function);
        }
        object.place_sprites(tables, scene, sprites);
        // Exactly forty sprites do not stop the loop. If 38 are placed and an object adds 4, two
        // of them are dropped and the objects behind it neither move nor show.
        if (sprites.size() > MAX_SPRITES) {
            sprites.resize(MAX_SPRITES);
            return;
        }
    }
}

} // namespace tavrel
