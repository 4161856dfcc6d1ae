#pragma once

#include <functional>
#include <memory>

#include "game/core/picture.h"

namespace tavrel {

class GameData;
struct WorldStage;

/// What a mod's renderer draws on. Whatever leaves it is cut off.
struct ModCanvas {
    Picture picture;
    std::shared_ptr<const GameData> data; ///< may be missing
    std::weak_ptr<WorldStage> stage;      ///< whose map colours people; may be missing
    std::function<Picture()> built_in;    ///< the program's own picture

    /// Lays another picture over it; clear parts let through what was there.
    void blend(const Picture& source, Point at);
    void fill(Rect area, Pixel color);
};

} // namespace tavrel
