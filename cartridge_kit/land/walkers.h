#pragma once

#include <string>
#include <vector>

#include "cartridge_kit/kit_cartridge.h"
#include "game/core/picture.h"

namespace tavrel {

/// Somebody or something that stands on maps, as country/walkers.txt draws it. Pictures are 16
/// pixels wide; shade 0 is clear.
struct Walker {
    enum class Kind {
        WALKING,  ///< down, up and left, then the same again in the middle of a step
        STANDING, ///< down, up and left
        STILL     ///< one picture
    };

    std::string name;
    int number = 0;
    int colours = 0; ///< one of eight palettes
    Kind kind = Kind::STILL;
    std::vector<PixelBuffer> pictures;
};

/// Pictures that stand side by side, 16 pixels wide; what is drawn half as wide is symmetrical.
/// None if anything else stands there.
std::vector<PixelBuffer> read_small_pictures(std::span<const SourceLine> rows);

/// All of them, in the file's order. Whatever cannot be read fails the cartridge.
std::vector<Walker> read_walkers(KitCartridge& kit);

/// A creature as the party's list shows it: two pictures, one below the other.
struct CreatureIcon {
    int line = 0;
    int number = 0;
    int sprite = 0;                     ///< its number on maps, if it has one
    std::vector<std::string> creatures; ///< who looks like it
    PixelBuffer picture;
};
std::vector<CreatureIcon> read_icons(KitCartridge& kit);

/// The names of the palettes for what moves, in their order.
std::span<const std::string_view> walker_colours();

} // namespace tavrel
