#pragma once

#include <array>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "game/core/bytes.h"
#include "game/core/picture.h"
#include "game/gen3/world/directions.h"
#include "game/gen3/world/sprite_program.h"

/// What the third generation's field draws its sprites from.
namespace tavrel {

using Gen3SpriteProgramPtr = std::shared_ptr<const Gen3SpriteProgram>;
using Gen3AffineProgramPtr = std::shared_ptr<const std::vector<Gen3AffineSequence>>;

/// A part of an object that is drawn in parts, counted from the object's centre.
struct Gen3Subsprite {
    int x = 0, y = 0;
    Size size;
    int first_tile = 0; ///< in the object's image
    int priority = 0;
};

/// What an object leaves behind on sand.
enum class Gen3Tracks { NONE, FOOT, BIKE_TIRE };

/// How a person, a creature or a thing looks.
struct Gen3ObjectGraphics {
    bool exists = false;
    Size size;     ///< of its image
    Size oam_size; ///< of the sprite that shows it
    int priority = 0;
    int palette_slot = 0;
    int palette_tag = 0, reflection_palette_tag = 0;
    int shadow_size = 0;
    bool inanimate = false;
    bool fixed_reflection_palette = false; ///< it keeps its colours in water
    Gen3Tracks tracks = Gen3Tracks::NONE;
    Gen3SpriteProgramPtr program; ///< never null where it exists, nor is the next
    Gen3AffineProgramPtr affine_program;
    std::vector<std::vector<Gen3Subsprite>> subsprites; ///< six tables, or none
};

/// How a field effect looks.
struct Gen3EffectGraphics {
    Gen3SpriteProgramPtr program; ///< never null
    Size size;
    int palette_tag = 0;   ///< Gen3SpriteFormat::NO_TEMPLATE_TAG for none
    ByteView palette;      ///< the colours under the tag
    int palette_slot = -1; ///< a slot that it always uses
    int anim = 0;          ///< the sequence of an icon
};

struct Gen3WeatherGraphics {
    ByteView palette;
    std::vector<ByteView> drought; ///< tables that change colours, by how far the drought is
    std::map<std::string, ByteView, std::less<>> sheets;
    bool summed = false; ///< the tables can be used as they are
};

/// Which palettes objects use.
struct Gen3ObjectPalettes {
    std::vector<std::vector<int>> sets; ///< tags by slot, for each state of the ground's reflection
    std::map<int, std::vector<int>> player_reflections,
        special_reflections;        ///< by tag: one per set
    std::map<int, ByteView> colors; ///< by tag
};

struct Gen3Berry {
    bool exists = false;
    int stage_minutes = 0, min_yield = 0, max_yield = 0;
    std::vector<int> graphics, palettes; ///< object graphics and palette slots, by stage
    std::vector<ByteView> images;        ///< of its own, in place of those of the graphics
};

/// How objects of a movement type behave from the start.
struct Gen3MovementType {
    bool ranged = false; ///< moves about, so it needs room on both axes
    Gen3Direction facing = NOWHERE;
};

} // namespace tavrel
