#pragma once

#include <map>
#include <optional>
#include <string_view>
#include <vector>

#include "game/core/record.h"
#include "game/core/screen_frame.h"
#include "game/data/records/gen2_world_sprite.h"
#include "game/data/records/map_place.h"

namespace tavrel {

class GameData;
struct Gen2WorldMap;
struct Gen2WorldTileset;

/// All that the overworld shows at one moment, before it has colours. The running world makes one
/// for each picture; a test makes its own.
struct WorldScene {
    const GameData* data = nullptr;
    const Gen2WorldMap* map = nullptr;
    const Gen2WorldTileset* tileset = nullptr;

    /// The picture's size, and the map's pixel in its corner.
    Size view{160, 144};
    PointF corner;

    /// A block as it is drawn, with the map whose tileset and colours it has.
    struct Block {
        const Gen2WorldMap* map = nullptr;
        int number = 0;
    };

    /// Every block that the view touches, row by row.
    Cell first_block;
    int columns = 0;
    std::vector<Block> blocks;
    Block block_at(Cell block) const;

    /// First generation: tiles that a script wrote over the map's, by their place on the map.
    const std::map<Cell, int>* written_tiles = nullptr;

    /// The map's tile in the corner of the handheld's screen, which lies in the middle of the view.
    Cell screen_tile;

    /// A step as it is shown to mods.
    struct Span {
        Cell from, to;
        double progress = 0;
        std::string_view kind;
    };

    struct Figure {
        enum Kind { OBJECT, CONNECTED, ACTOR };
        Kind kind = OBJECT; ///< on this map, on one beside it, or neither the one nor the other
        int index = -1;     ///< of an object
        std::optional<Gen2WorldSprite> sprite;

        Point pixel;        ///< of its cell's corner: on the map, for the player in the view
        PointF cells;       ///< the same in cells of the map, with fractions
        double row = 0;     ///< whoever stands further down hides the others
        int object_row = 0; ///< of an object on its own map: settles ties
        int height = 0;     ///< pixels above the ground
        std::optional<Span> span;

        int facing = FACING_DOWN, frame = 0;
        int big_shape = Gen2WorldSprite::BIG_SHAPE_NONE;
        int palette = 0; ///< 0: the sprite's own
        Palette colors;  ///< in place of a palette

        std::optional<Cell> grass; ///< that covers its feet
        int emote = -1;
        bool shadow = false;
        bool hidden = false; ///< only what belongs to it is seen
    };

    std::vector<Figure> figures;  ///< everybody but the player
    std::optional<Figure> player; ///< nothing while he is out of sight
    bool female = false, fishing = false;

    /// A rare creature glitters, as one does in battle: sprites of the battle's screen, brought to
    /// the cell where it stands.
    struct Pulse {
        struct Piece {
            Point place; ///< in the sprite table
            int gfx = 0, tile = 0, attributes = 0;
        };
        Point pixel; ///< of the creature's cell
        std::vector<Piece> pieces;
        Palette colors; ///< the creature's
    };
    std::optional<Pulse> pulse;
};

} // namespace tavrel
