/*
 * Reads the animation tables straight from the cartridge's bytes. of() collects the regions once;
 * after that a lookup takes a row of fixed size by its number, and an address found in a row is
 * followed within the same region. The regions are views, so the game data must outlive the
 * tables.
 */
#include "game/battle/animation/anim_tables.h"

#include "game/data/game_data.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

constexpr int OBJECT_SIZE = 6, OAM_SET_SIZE = 4, SPRITE_SIZE = 4;

int address_in(ByteView row, std::size_t place) {
    // The low byte comes first: 0x34, 0x12 is 0x1234.
    return row[place] | row[place + 1] << 8;
}

/// The bytes from an address on, at most `size`.
ByteView bytes_at(const BattleAnimRegion& region, int address, std::size_t size) {
    // Addresses are the cartridge's own, so the region's start is taken off. One that lies before
    // it turns negative and yields no bytes.
    const int place = address - region.address;
    if (place < 0 || static_cast<std::size_t>(place) >= region.data.size()) {
        return {};
    }
    const ByteView rest = region.data.subspan(static_cast<std::size_t>(place));
    return rest.first(std::min(size, rest.size()));
}

} // namespace

std::optional<BattleAnimTables> BattleAnimTables::of(const GameData& data) {
    const BattleAnimData& anims = data.animations();
    const auto scripts = anims.battle_anim_region("scripts");
    const auto objects = anims.battle_anim_region("objects");
    const auto framesets = anims.battle_anim_region("framesets");
    const auto oam_sets = anims.battle_anim_region("oam_sets");
    if (!scripts || !objects || !framesets || !oam_sets) {
        return std::nullopt;
    }
    BattleAnimTables tables{
        data.id() == RomRegistry::QUENLOE, *scripts, *objects, *framesets, *oam_sets, {},
        Wave(anims.battle_anim_sine())};
    for (int sheet = 0; sheet < anims.battle_anim_gfx_count(); ++sheet) {
        // A sheet that cannot be had still gets an empty entry, so that a sheet's number stays its
        // index.
        tables.gfx.push_back(anims.battle_anim_gfx(sheet).value_or(BattleAnimGfx{}));
    }
    return tables;
}

std::optional<BattleAnimObject> BattleAnimTables::object(int number) const {
    const ByteView row = objects.row(number, OBJECT_SIZE);
    return row.empty()
               ? std::nullopt
               : std::optional(BattleAnimObject{row[0], row[1], row[2], row[3], row[4], row[5]});
}

BattleAnimTables::OamSet BattleAnimTables::oam_set(int number) const {
    const ByteView row = oam_sets.row(number, OAM_SET_SIZE);
    // The row is the first tile, the number of sprites and their address. Three sprites ask for 12
    // bytes and get fewer if the region ends before.
    return row.empty() ? OamSet{}
                       : OamSet{row[0], bytes_at(oam_sets, address_in(row, 2),
                                                 row[1] * std::size_t{SPRITE_SIZE})};
}

int BattleAnimTables::frame_byte(int frameset, int place) const {
    const ByteView pointer = framesets.row(frameset, 2);
    if (pointer.empty()) {
        return 255;
    }
    // The table holds only an address for each frameset; the place counts bytes from there, not
    // pictures.
    const ByteView frame = bytes_at(framesets, address_in(pointer, 0) + place, 1);
    return frame.empty() ? 0 : frame[0];
}

} // namespace tavrel
