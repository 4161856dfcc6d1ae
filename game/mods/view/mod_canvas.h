#pragma once

#include <memory>

#include "game/core/mods/mod_renderer.h"

namespace tavrel {

class GameData;
struct WorldStage;

/// What a mod's renderer draws on. Whatever leaves it is cut off.
struct ModCanvas {
    Picture picture;
    std::shared_ptr<const GameData> data; ///< may be missing
    std::weak_ptr<WorldStage> stage;      ///< whose map colours people; may be missing
    OwnPicture built_in;                  ///< nothing of it while nobody draws

    /// As scripts know it.
    Size size() const { return {picture.width * built_in.side, picture.height * built_in.side}; }

    /// Lays another picture over it; clear parts let through what was there.
    void blend(const Picture& source, Point at);

    /// The same for one that is as coarse as this.
    void blend_own(const Picture& source, Point at);
    void fill(Rect area, Pixel color);
};

} // namespace tavrel
