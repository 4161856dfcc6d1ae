#pragma once

#include "cartridge_kit/gen2/gen2_kit.h"
#include "cartridge_kit/sketch/sketch_book.h"
#include "cartridge_kit/tile_book.h"
#include "cartridge_kit/tile_sheets.h"

namespace tavrel {

/// The pictures of our country for screens of their own: scenes and things that stand in
/// screens.sketch.txt, its creatures, and small tiles from screen_tiles.txt. Whatever is missing
/// fails the cartridge.
class ScreenArt {
public:
    explicit ScreenArt(KitCartridge& kit);

    const Sketch& sketch(std::string_view name) const;
    const PixelBuffer& tiles(std::string_view name) const;

    /// Drawn where the sketch has it.
    PixelBuffer scene(std::string_view name, Size size) const { return sketch(name).seen(size); }

    /// As large as the picture allows; in one of its moves, of which 0 is to stand still.
    PixelBuffer picture(std::string_view name, Size size, int move = 0) const;

    /// Letters of the font, eight pixels apart.
    void write(PixelBuffer& picture, int x, int y, std::string_view text, int shade = 3) const;

    /// A word made of the creatures that look like letters, as large as the picture allows.
    PixelBuffer creature_word(std::string_view word, Size size) const;

private:
    KitCartridge& kit_;
    SketchBook screens_, creatures_, letters_;
    TileSheets sheets_;
    PixelBuffer font_;
};

/// Puts one picture over another; its lightest shade lets through what is there.
void overlay(PixelBuffer& picture, const PixelBuffer& above, int x, int y);

/// A picture for objects, whose lightest shade lets through what is behind them: inside its
/// outlines the light shade takes its place.
PixelBuffer solid(PixelBuffer picture);

} // namespace tavrel
