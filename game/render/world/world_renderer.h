#pragma once

#include <map>
#include <memory>
#include <tuple>
#include <vector>

#include "game/core/screen_frame.h"
#include "game/render/world/draw_rows.h"

namespace tavrel {

class Gen2WorldAnimation;
class Gen2WorldEffects;

/// Makes the picture of the overworld: the map, all who stand on it, and what happens there.
///
/// Call draw() only when somebody looks and something has changed. A fade or another time of day
/// costs no more than any other picture: colours are chosen last.
class Gen2WorldRenderer {
public:
    /// Layers for an area as large as the scene's view, the lowest first. The map scrolls in steps
    /// of one pixel divided by `steps`. Seen from afar it is drawn smaller: each pixel is the mean
    /// of `side` x `side`, 2 or 4. Without an animation tiles stand still.
    std::vector<Layer> draw(const WorldScene& scene, const WorldLook& look,
                            const Gen2WorldEffects& effects,
                            const Gen2WorldAnimation* animation = nullptr, int steps = 1,
                            int side = 1);

private:
    friend class WorldPieces;
    class Picture;

    /// The shades of a sprite's frame, made once.
    const PixelBuffer& frame_of(const GameData& data, const SpriteRow& row);

    using FrameKey = std::tuple<int, int, int, int, int>; ///< type, number, facing, frame, shape
    std::map<FrameKey, PixelBuffer> frames_;
};

/// One picture of the overworld in pieces, for whoever puts it together himself: all rows over the
/// ground, in their order, make what the renderer draws. What is handed in must live longer.
class WorldPieces {
public:
    WorldPieces(Gen2WorldRenderer& renderer, const WorldScene& scene, const WorldLook& look,
                const Gen2WorldEffects& effects, const Gen2WorldAnimation* animation = nullptr,
                int steps = 1, int side = 1);
    ~WorldPieces();

    /// Everybody and everything over the map, the lowest first.
    const std::vector<DrawRow>& rows() const { return rows_; }

    Picture ground(); ///< the map with nobody on it
    Picture whole();

    /// Puts a row onto another picture, as coarse as this one, as if this had its corner at a point
    /// there. Nothing is seen further than `beyond` pixels outside this one's edges.
    void put(const DrawRow& row, Picture& onto, Point corner, int beyond = 0);

private:
    const std::vector<DrawRow> rows_;
    const std::unique_ptr<Gen2WorldRenderer::Picture> picture_;
};

} // namespace tavrel
