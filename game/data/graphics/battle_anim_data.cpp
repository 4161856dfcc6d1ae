/*
 * Looks up battle animation programs, objects and graphics in one section of the cartridge's
 * tables. Readers of addressed tables first build a region, whose row() checks the bounds and cuts
 * bytes from the section's side file, and then decode those bytes. What is missing becomes
 * nullopt, -1 or an empty view. The views point into bytes that GameTables keeps, so they live as
 * long as it does.
 */
#include "game/data/graphics/battle_anim_data.h"

#include "game/data/game_data.h"
#include "game/data/game_tables.h"
#include "game/data/reading.h"
#include "game/gen2/layout/graphics/battle_screen.h"

namespace tavrel {

std::optional<BattleAnimRegion> BattleAnimData::battle_anim_region(std::string_view name) const {
    const Record& row = record_of(tables().record(Section::BATTLE_ANIMS), name);
    if (row.empty()) {
        return std::nullopt;
    }
    // Without an entry of its own the table begins at the address. With address 0x4000, table
    // 0x4100 and two bytes a row, row 3 lies at 0x100 + 6 = 0x106 in the data.
    const int address = small_int_of(row, "address", -1);
    return BattleAnimRegion{small_int_of(row, "bank", -1), address, small_int_of(row, "count"),
                            tables().bytes(Section::BATTLE_ANIMS, row),
                            small_int_of(row, "table", address)};
}

int BattleAnimData::battle_anim_address(int script) const {
    const auto scripts = battle_anim_region("scripts");
    const ByteView row = scripts ? scripts->row(script, 2) : ByteView{};
    // The low byte is stored first: 0x34, 0x52 gives 0x5234.
    return row.empty() ? -1 : row[0] | row[1] << 8;
}

std::optional<BattleAnimObject> BattleAnimData::battle_anim_object(int object) const {
    const auto objects = battle_anim_region("objects");
    const ByteView row =
        objects ? objects->row(object, Gen2Layout::BATTLE_ANIM_OBJECT_SIZE) : ByteView{};
    return row.empty()
               ? std::nullopt
               : std::optional(BattleAnimObject{row[0], row[1], row[2], row[3], row[4], row[5]});
}

ByteView BattleAnimData::battle_anim_sine() const {
    const auto sine = battle_anim_region("sine");
    return sine ? sine->data : ByteView{};
}

int BattleAnimData::battle_anim_gfx_count() const {
    return static_cast<int>(list_of(tables().record(Section::BATTLE_ANIMS), "object_gfx").size());
}

std::optional<BattleAnimGfx> BattleAnimData::battle_anim_gfx(int sheet) const {
    const Record& row =
        record_at(list_of(tables().record(Section::BATTLE_ANIMS), "object_gfx"), sheet);
    return row.empty()
               ? std::nullopt
               : std::optional(BattleAnimGfx{small_int_of(row, "tiles"), small_int_of(row, "bank"),
                                             small_int_of(row, "address"), flag_of(row, "sheet")});
}

ByteView BattleAnimData::battle_anim_gfx_indices(int sheet) const {
    // The pointer from file() is never null, so it needs no check here.
    return *tables().file(RomCache::battle_anim_gfx, sheet);
}

int BattleAnimData::battle_anim_table(std::string_view name) const {
    return small_int_of(record_of(tables().record(Section::BATTLE_ANIMS), "tables"), name, -1);
}

std::vector<int> BattleAnimData::battle_anim_special_effects() const {
    return numbers_of(tables().record(Section::BATTLE_ANIMS), "special_effects");
}

std::vector<int> BattleAnimData::battle_anim_falling_deltas() const {
    return numbers_of(tables().record(Section::BATTLE_ANIMS), "falling_deltas");
}

} // namespace tavrel
