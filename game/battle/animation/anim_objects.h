#pragma once

#include <array>
#include <set>

#include "game/battle/animation/anim_object.h"

namespace tavrel {

/// One of the tiles that an animation has loaded.
struct AnimTile {
    enum class Source : std::uint8_t { NOTHING, SHEET, BATTLER };

    Source source = Source::NOTHING;
    int sheet = 0; ///< which, of the animations' own
    int tile = 0;  ///< in the sheet, or in the battle's tile map

    bool operator==(const AnimTile&) const = default;
};

/// The tiles that the sprites of an animation are drawn with: sprite tile FIRST_TILE is the first.
class AnimTiles {
public:
    static constexpr int FIRST_TILE = 49, MAX_TILES = 79;

    /// Loads whole sheets one behind the other, over what was there.
    void load(const BattleAnimTables& tables, ByteView sheets);

    /// Takes a row or two from where the battlers' pictures touch the ground and the sky.
    void copy_battler_rows(int rows);

    /// Where a sheet begins; 0 if it has not been loaded.
    int start_of(int sheet) const;

    const std::vector<AnimTile>& tiles() const { return tiles_; }

private:
    struct Loaded {
        int sheet = -1, start = 0;
    };
    void put(int place, const AnimTile& tile);

    std::array<Loaded, 5> loaded_;
    std::vector<AnimTile> tiles_;
};

/// The objects of an animation: ten at a time, with forty sprites together.
class AnimObjects {
public:
    static constexpr int MAX_OBJECTS = 10, MAX_SPRITES = 40;

    /// Nothing happens if ten are about already.
    void start(const BattleAnimTables& tables, const AnimTiles& tiles, int object, int x, int y,
               int param);

    /// Counts on as if one had started.
    void skip_index() { ++last_index_; }

    /// The one that scripts call by this index, or null.
    AnimObject* find(int index);

    /// Frees the first seven places.
    void clear();

    /// Moves everybody and places their sprites. Once forty are placed, the rest stand still.
    /// Routines that do not exist are noted.
    void advance(const BattleAnimTables& tables, AnimScene& scene, std::vector<AnimSprite>& sprites,
                 std::set<int>& unknown_routines);

    /// The one in the first place, whether or not it is active.
    AnimObject& first() { return slots_[0]; }

    const std::array<AnimObject, MAX_OBJECTS>& slots() const { return slots_; }

private:
    std::array<AnimObject, MAX_OBJECTS> slots_;
    std::uint8_t last_index_ = 0;
};

} // namespace tavrel
