#pragma once

#include <array>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "game/core/record.h"
#include "game/data/graphics/palettes.h"
#include "game/render/picture/tile_strip.h"
#include "game/render/world/effects/effect_sprite.h"
#include "game/render/world/stamps.h"
#include "game/render/world/world_scene.h"

namespace tavrel {

class Gen2WorldEffects;

/// Colours that a palette lacks are taken from the fallback.
ShadeColors shades_of(const Palette& palette, Pixel fallback = pixel_of(MAGENTA));

/// How a battle takes over the screen of the overworld.
struct BattleWipe {
    static constexpr int COLUMNS = 20, ROWS = 18; ///< of the handheld's screen, in tiles
    enum Cell : std::uint8_t { NONE, SQUARE, BLACK };
    enum Figures { ALL, BATTLERS, NOBODY };

    std::vector<std::uint8_t> cells;     ///< by screen cell
    std::vector<int> sources;            ///< the cell whose tile is shown instead, -1 for its own
    std::vector<int> line_offsets;       ///< by which lines of the map sway, over and over
    static constexpr int FURTHEST = 128; ///< that a line sways either way
    Bytes tile;                          ///< the shades of a SQUARE
    Palette palette;                     ///< floods the map, once it has one
    int order = Gen2WorldPalette::FADE_IDENTITY; ///< of its flashes
    Figures figures = ALL;
    int opponent = -1; ///< the object who fights
};

/// What is done to the colours of a scene.
struct WorldLook {
    Gen2WorldPalette::Light light;
    bool poison_flash = false;
    bool sprites_hidden = false; ///< effects stay in sight
    const BattleWipe* wipe = nullptr;
};

/// A person, a thing or a creature.
struct SpriteRow {
    std::optional<Gen2WorldSprite> sprite; ///< nothing: a mark in place of the player
    int palette = 0;
    int facing = FACING_DOWN, frame = 0;
    int big_shape = Gen2WorldSprite::BIG_SHAPE_NONE;
    bool flip_x = false;
    bool upper_half = false; ///< nothing below the waist
};
/// Part of an effect.
struct TilesRow {
    std::string_view sheet;
    int gfx = -1; ///< or a sheet of the battle animations
    std::vector<EffectTile> tiles;
};
/// What grows on a cell covers the lower half of whoever stands there.
struct GrassRow {
    Cell cell;
};

/// One thing that is drawn over the map. Renderers that mods bring get the same rows as records.
struct DrawRow {
    static constexpr int PLAYER = -1, NOBODY = -2, ACTOR = -3; ///< owners, beside the map's objects

    /// What `place` counts from: the map, the view, or the handheld's screen within it.
    enum class Anchor { WORLD, VIEW, SCREEN };

    int owner = NOBODY;
    Anchor anchor = Anchor::WORLD;
    Point place; ///< of the picture's corner
    std::string_view role;
    ShadeColors colors{};
    std::variant<SpriteRow, TilesRow, GrassRow> what;

    // For mods
    const WorldScene::Figure* figure = nullptr; ///< to whom it belongs
    PointF cells;
    std::optional<PointF> ground; ///< below it, if not below `place`
};

/// Everybody and everything over the map, the lowest first. What the rows point at lives as long as
/// the scene.
std::vector<DrawRow> draw_rows(const WorldScene& scene, const WorldLook& look,
                               const Gen2WorldEffects& effects);

// As renderers of mods see them.

Record to_record(const DrawRow& row);
Record to_record(const WorldScene::Figure& figure);
Record to_record(const EffectSprite& effect);

/// The shades that such a row draws from; without tiles for what the cartridge lacks.
TileStrip sheet_of(const GameData& data, const TilesRow& tiles);

} // namespace tavrel
