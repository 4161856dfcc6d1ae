/*
 * Finds the first generation's animation tables in the game data and decodes them on demand. of()
 * gathers the region and the addresses of its tables once; the getters then turn a number into an
 * address, for three of the tables through pointer(), and read the bytes there. A missing table or
 * a number out of range gives -1, zeros or an empty result.
 */
#include "game/battle/animation/gen1_anim_tables.h"

#include <algorithm>

#include "game/data/game_data.h"
#include "game/gen1/layout/battle_animation.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

constexpr int LAST_SOUND_MOVE = 165;

} // namespace

std::optional<Gen1BattleAnimTables> Gen1BattleAnimTables::of(const GameData& data) {
    const BattleAnimData& anims = data.animations();
    const auto region = anims.battle_anim_region("anims");
    if (!region) {
        return std::nullopt;
    }
    Gen1BattleAnimTables tables;
    tables.has_colors = data.id() == RomRegistry::OSTRIN;
    tables.anims = *region;
    tables.attack_anims = anims.battle_anim_table("attack_anims");
    tables.subanims = anims.battle_anim_table("subanims");
    tables.frame_blocks = anims.battle_anim_table("frame_blocks");
    tables.base_coords = anims.battle_anim_table("base_coords");
    tables.move_sounds = anims.battle_anim_table("move_sounds");
    tables.falling_deltas = anims.battle_anim_falling_deltas();
    // A sheet that can't be had still takes a place, as an empty one, so that an index into
    // tilesets remains the sheet's number.
    for (int sheet = 0; sheet < anims.battle_anim_gfx_count(); ++sheet) {
        tables.tilesets.push_back(anims.battle_anim_gfx(sheet).value_or(BattleAnimGfx{}));
    }
    return tables;
}

int Gen1BattleAnimTables::byte_at(int address) const {
    const int place = address - anims.address;
    return place >= 0 && place < static_cast<int>(anims.data.size())
               ? anims.data[static_cast<std::size_t>(place)]
               : 0;
}

// Entries are two bytes, low byte first: index 3 is read at table + 6, and bytes 0x34, 0x12 there
// give 0x1234.
int Gen1BattleAnimTables::pointer(int table, int index, int count) const {
    const int at = table + 2 * index;
    return table < 0 || index < 0 || index >= count ? -1 : byte_at(at) | byte_at(at + 1) << 8;
}

int Gen1BattleAnimTables::animation(int index) const {
    return pointer(attack_anims, index, anims.count);
}

Gen1BattleAnimTables::Subanimation Gen1BattleAnimTables::subanimation(int number) const {
    const int at = pointer(subanims, number, Gen1Layout::SUBANIM_COUNT);
    if (at < 0) {
        return {};
    }
    // One byte holds the type in its upper bits and the number of rows in its lower ones; the rows
    // follow right behind it.
    const int header = byte_at(at);
    Subanimation subanimation{header >> Gen1Layout::SUBANIM_TYPE_SHIFT, {}};
    for (int row = 0; row < (header & Gen1Layout::SUBANIM_COUNT_MASK); ++row) {
        const int place = at + 1 + row * Gen1Layout::SUBANIM_ROW_SIZE;
        subanimation.rows.push_back({byte_at(place), byte_at(place + 1), byte_at(place + 2)});
    }
    return subanimation;
}

ByteView Gen1BattleAnimTables::frame_block(int number) const {
    const int at = pointer(frame_blocks, number, Gen1Layout::FRAME_BLOCK_COUNT);
    // The byte at the address counts the sprites, so their data starts one further on.
    const std::int64_t place = std::int64_t{at} + 1 - anims.address;
    const int size = at < 0 ? 0 : byte_at(at) * Gen1Layout::FRAME_BLOCK_SPRITE_SIZE;
    return fits(place, size, anims.data.size())
               ? anims.data.subspan(static_cast<std::size_t>(place), static_cast<std::size_t>(size))
               : ByteView{};
}

TileCell Gen1BattleAnimTables::base_coord(int number) const {
    if (base_coords < 0 || number < 0 || number >= Gen1Layout::BASE_COORD_COUNT) {
        return {};
    }
    const int at = base_coords + number * Gen1Layout::BASE_COORD_SIZE;
    // The y byte is stored before the x byte: 16, 40 gives x 40, y 16.
    return {byte_at(at + 1), byte_at(at)};
}

std::optional<Gen1BattleAnimTables::MoveSound> Gen1BattleAnimTables::move_sound(int move) const {
    if (move_sounds < 0 || move < 1 || move > LAST_SOUND_MOVE) {
        return std::nullopt;
    }
    const int at = move_sounds + (move - 1) * Gen1Layout::MOVE_SOUND_SIZE;
    return MoveSound{byte_at(at), byte_at(at + 1), byte_at(at + 2)};
}

} // namespace tavrel
