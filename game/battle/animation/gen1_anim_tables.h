#pragma once

#include "game/battle/animation/battle_tile_map.h"
#include "game/data/graphics/battle_anim_data.h"

namespace tavrel {

class GameData;

/// What the first generation's animations are made of, as the cartridge holds it. Everything
/// outside its tables reads as nothing.
struct Gen1BattleAnimTables {
    /// Nothing for a cartridge without them. The tables point into the game data.
    static std::optional<Gen1BattleAnimTables> of(const GameData& data);

    bool has_colors = false; ///< the third edition colours its sprites
    BattleAnimRegion anims;  ///< all of them, with the tables
    int attack_anims = -1, subanims = -1, frame_blocks = -1, base_coords = -1, move_sounds = -1;
    std::vector<BattleAnimGfx> tilesets;
    std::vector<int> falling_deltas; ///< how far falling things sway

    int byte_at(int address) const;

    /// Where an animation's rows begin; -1 without such an animation. They count from 0.
    int animation(int index) const;

    struct SubanimRow {
        int frame_block = 0, base_coord = 0, mode = 0;
    };
    struct Subanimation {
        int type = 0;
        std::vector<SubanimRow> rows;
    };
    Subanimation subanimation(int number) const;

    /// Four bytes for each of its sprites: y, x, tile, attributes.
    ByteView frame_block(int number) const;
    TileCell base_coord(int number) const; ///< in pixels

    struct MoveSound {
        int sound = 0, pitch = 0, tempo = 0;
    };
    std::optional<MoveSound> move_sound(int move) const;

    int falling_delta(int place) const {
        return place >= 0 && place < static_cast<int>(falling_deltas.size())
                   ? falling_deltas[static_cast<std::size_t>(place)]
                   : 0;
    }

private:
    int pointer(int table, int index, int count) const;
};

} // namespace tavrel
