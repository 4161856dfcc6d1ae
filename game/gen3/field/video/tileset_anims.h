#pragma once

#include <optional>
#include <vector>

#include "game/gen3/world/tileset.h"

namespace tavrel {

/// Moves the water, the flowers and the lights of a map: says for each frame which tiles and
/// colours of its two tilesets are replaced. Both animations have to live on.
class Gen3TilesetAnims {
public:
    struct Copy {
        ByteView frame;
        int tile = -1;              ///< the first tile that it replaces, unless it replaces
        std::optional<int> palette; ///< colours
    };

    Gen3TilesetAnims(const Gen3TilesetAnim& primary, const Gen3TilesetAnim& secondary);

    /// Takes up another map's secondary tileset while the primary one moves on.
    void restart_secondary(const Gen3TilesetAnim& secondary);

    /// The copies of the next frame, those of the primary tileset first.
    std::vector<Copy> step();

private:
    struct Clock {
        const Gen3TilesetAnim* animation = nullptr;
        int length = 0, counter = 0;
    };
    static void tick(Clock& clock, std::vector<Copy>& copies);

    Clock primary_, secondary_;
};

} // namespace tavrel
