#pragma once

#include <array>
#include <map>
#include <string>
#include <vector>

#include "cartridge_kit/gen3/gen3_kit.h"
#include "game/core/picture.h"

namespace tavrel {

/// Tiles and the ground that is made of them: two layers of two by two tiles each.
class GroundSet {
public:
    enum Layers {
        FLAT,      ///< people stand on both
        KNEE_DEEP, ///< the upper one hides the legs of those who are drawn in two parts there
        OVERHEAD   ///< it hides whoever is below it
    };
    struct Ground {
        std::array<int, 8> tiles{}; ///< with their palettes, as the cartridge stores them
        int behaviour = 0;
        Layers layers = FLAT;
        auto operator<=>(const Ground&) const = default;
    };

    /// Numbers of tiles and grounds begin with `first`, and there is room for so many.
    GroundSet(Gen3Kit& kit, std::string name, int first, int room);

    int tile(const PixelBuffer& picture);
    void set_tile(int number, const PixelBuffer& picture);

    /// Any number that is free, or the one that it has already.
    int number_of(const Ground& ground);
    void set(int number, const Ground& ground);

    /// Puts it in under "tileset.NAME", with all palettes of the cartridge.
    void write(const Bytes& palettes, const std::string& motion);

private:
    Gen3Kit& kit_;
    std::string name_;
    int first_, room_;
    std::vector<Bytes> tiles_;
    std::map<Bytes, int> tile_numbers_;
    std::vector<Ground> grounds_;
    std::vector<bool> taken_;
    std::map<Ground, int> numbers_;
};

} // namespace tavrel
