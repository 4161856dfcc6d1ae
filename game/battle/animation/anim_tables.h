#pragma once

#include <string>

#include "game/data/graphics/battle_anim_data.h"
#include "game/render/picture/wave.h"

namespace tavrel {

class GameData;

/// A sprite as the handheld's video chip takes it.
struct AnimSprite {
    static constexpr int BEHIND = 0x80, Y_FLIP = 0x40, X_FLIP = 0x20;
    static constexpr int SECOND_SHADES = 0x10; ///< of the first generation's two
    static constexpr int SECOND_BANK = 0x08, PALETTE = 0x07;

    std::uint8_t y = 0, x = 0; ///< of its corner on the screen, plus 16 and 8
    std::uint8_t tile = 0;     ///< FIRST_TILE and more are those of the animation
    std::uint8_t attributes = 0;

    bool operator==(const AnimSprite&) const = default;
};

/// What the second generation's animations are made of, as the cartridge holds it. Everything
/// outside its tables reads as nothing.
struct BattleAnimTables {
    /// Nothing for a cartridge that lacks one of them. The tables point into the game data.
    static std::optional<BattleAnimTables> of(const GameData& data);

    bool third_edition = false; ///< it has an effect more, and they are numbered accordingly
    BattleAnimRegion scripts, objects, framesets, oam_sets;
    std::vector<BattleAnimGfx> gfx;
    Wave wave;

    std::optional<BattleAnimObject> object(int number) const;

    /// A picture of several sprites.
    struct OamSet {
        int first_tile = 0;
        ByteView sprites; ///< 4 bytes each: y, x, tile, attributes
    };
    OamSet oam_set(int number) const;

    /// A byte of a frameset, 255 outside.
    int frame_byte(int frameset, int place) const;
};

} // namespace tavrel
