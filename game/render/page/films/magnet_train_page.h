#pragma once

#include <array>
#include <cstdint>
#include <memory>

#include "game/core/picture.h"
#include "game/data/records/gen2_world_sprite.h"
#include "game/render/picture/tile_strip.h"

namespace tavrel {

class GameData;
struct Gen2WorldTileset;

/// The ride of the magnet train at a moment.
struct MagnetTrainView {
    std::array<std::uint8_t, 144> line_scrolls{}; ///< how far each line is moved
    Point player;                                 ///< as the handheld counts: (8, 16) is the corner
    int player_frame = -1;                        ///< -1: not there yet
    bool operator==(const MagnetTrainView&) const = default;
};

/// Draws the ride: the train between two bands of scenery, and the player at its windows.
class Gen2MagnetTrainPage {
public:
    struct Look {
        const Gen2WorldTileset* tileset = nullptr; ///< of the station
        int time_of_day = 0;
        bool female = false;
    };

    /// Null without the train's maps, the tileset or the player's sprite.
    static std::unique_ptr<Gen2MagnetTrainPage> from_data(const GameData& data, const Look& look);

    Picture picture(const MagnetTrainView& ride) const;

    /// A larger one, with the handheld's picture at a place within: the ride goes on around it.
    Picture picture(const MagnetTrainView& ride, Size size, Point at) const;

private:
    Gen2MagnetTrainPage() = default;

    Picture scene_; ///< the train, and beside it the scenery that goes on and on
    PixelBuffer shades_;
    Gen2WorldSprite sprite_;
    TileStrip sprite_tiles_;
    Palette sprite_colours_;
};

} // namespace tavrel
