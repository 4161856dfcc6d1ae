/*
 * Turns animations, pictures and sizes into kit blocks and hands back the labels by which other
 * blocks point at them. A table is named after the labels of its entries, in order, so tables with
 * the same entries ask place_once for the same name. effect_template() joins a shape, a sequence
 * table and a picture table into one block.
 */
#include "cartridge_kit/gen3/graphics/sprite_parts.h"

#include <algorithm>

#include "cartridge_kit/gen3/graphics/wide_graphics.h"
#include "game/core/text.h"

namespace tavrel {

namespace {

constexpr Size SIZES[3][4] = {{{8, 8}, {16, 16}, {32, 32}, {64, 64}},
                              {{16, 8}, {32, 8}, {32, 16}, {64, 32}},
                              {{8, 16}, {8, 32}, {16, 32}, {32, 64}}};

std::string sequence(Gen3Kit& kit, const SpriteSequence& sequence) {
    constexpr int AGAIN = 0xFFFE, END = 0xFFFF, MIRRORED = 1 << 22, UPSIDE_DOWN = 1 << 23;
    KitBlock words;
    for (const SpriteStep& step : sequence.steps) {
        // Picture 2 for 8 frames, mirrored, becomes 0x480002. The flips begin at bit 22, so frames
        // must stay below 64, and the picture's number within 16 bits.
        words.add_long(step.picture | step.frames << 16 | (step.mirrored ? MIRRORED : 0) |
                       (step.upside_down ? UPSIDE_DOWN : 0));
    }
    words.add_long(sequence.again ? AGAIN : END);
    return kit.label_of("sequence", std::move(words.bytes));
}

} // namespace

std::string sequence_table(Gen3Kit& kit, const std::vector<SpriteSequence>& sequences) {
    KitBlock table;
    std::string name = "sequences";
    for (const SpriteSequence& steps : sequences) {
        const std::string label = sequence(kit, steps);
        table.add_pointer(label);
        name += " " + label;
    }
    table.add_long(0);
    return kit.place_once(name, [&] { return std::move(table); });
}

std::string picture_table(Gen3Kit& kit, std::span<const PixelBuffer> pictures) {
    KitBlock table;
    std::string name = "pictures";
    for (const PixelBuffer& picture : pictures) {
        const Bytes tiles = wide_tiles(picture);
        const std::string label = kit.label_of("sprite", tiles);
        table.add_pointer(label);
        // The size in bytes follows each pointer: a picture of 16 by 32 has 256.
        table.add_words({static_cast<int>(tiles.size()), 0});
        name += " " + label;
    }
    return kit.place_once(name, [&] { return std::move(table); });
}

// The row of SIZES is the shape and the place in it the size, so 16 by 32 gives {2, 2}. A size
// that is not there gives shape 3.
SpriteShape shape_of(Size size) {
    for (int shape = 0; shape < 3; ++shape) {
        const auto* found = std::ranges::find(SIZES[shape], size);
        if (found != std::end(SIZES[shape])) {
            return {shape, static_cast<int>(found - SIZES[shape])};
        }
    }
    return {3, 0};
}

std::string shape_label(Gen3Kit& kit, Size size) {
    constexpr int PRIORITY = 2 << 10;
    const SpriteShape shape = shape_of(size);
    KitBlock attributes;
    // Shape and size each take the top two bits of their word: 16 by 32 gives 0x8000, 0x8000,
    // 0x0800, 0.
    attributes.add_words({shape.shape << 14, shape.size << 14, PRIORITY, 0});
    return kit.label_of("shape", std::move(attributes.bytes));
}

KitBlock effect_template(Gen3Kit& kit, const KitEffectSprite& effect) {
    // There must be at least one picture, and its size stands for all of them.
    const PixelBuffer& first = effect.pictures.front();
    KitBlock block;
    block.add_words({0xFFFF, effect.palette_tag});
    block.add_pointer(shape_label(kit, {first.width, first.height}));
    block.add_pointer(sequence_table(kit, effect.sequences));
    block.add_pointer(picture_table(kit, effect.pictures));
    block.add_long(0);
    block.add_long(0);
    return block;
}

} // namespace tavrel
