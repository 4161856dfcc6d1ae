#pragma once

#include <initializer_list>
#include <span>
#include <string>
#include <vector>

#include "cartridge_kit/gen3/gen3_kit.h"
#include "game/core/picture.h"

namespace tavrel {

/// What all sprites of the wide handheld are made of: tables that the cartridge keeps once, however
/// many sprites use them.

/// One picture of an animation, and what may follow at its end.
struct SpriteStep {
    int picture, frames;
    bool mirrored = false, upside_down = false;
};
struct SpriteSequence {
    std::vector<SpriteStep> steps;
    bool again = true; ///< starts over at its end; whoever waits for it needs one that does not
};

/// A table of sequences. Nobody says how many there are: it ends where a pointer leads nowhere.
std::string sequence_table(Gen3Kit& kit, const std::vector<SpriteSequence>& sequences);

/// A table of pictures of one size.
std::string picture_table(Gen3Kit& kit, std::span<const PixelBuffer> pictures);

/// How the handheld draws a sprite of this size.
std::string shape_label(Gen3Kit& kit, Size size);

/// The handheld's numbers for the size of a sprite.
struct SpriteShape {
    int shape = 0, size = 0;
};
SpriteShape shape_of(Size size);

/// The template of a field effect, with its own animations.
struct KitEffectSprite {
    int palette_tag = 0;
    std::vector<SpriteSequence> sequences;
    std::vector<PixelBuffer> pictures;
};
KitBlock effect_template(Gen3Kit& kit, const KitEffectSprite& effect);

} // namespace tavrel
