#pragma once

#include "game/gen3/field/objects/object_sprites.h"

namespace tavrel {

/// Dresses objects in their graphics.
class Gen3ObjectLooks {
public:
    Gen3ObjectLooks(Gen3ObjectStage& stage, Gen3ObjectSprites& sprites)
        : stage_(stage), sprites_(sprites) {}

    /// For an object that has just been made.
    void dress(Gen3Object& object);

    /// Other graphics for one that is there; a step under way loses its pixels.
    void change(Gen3Object& object, int graphics_id);

    /// Whether it can be seen, and how far in front it is drawn.
    void update_visibility(Gen3Object& object) const;
    void update_subpriority(Gen3Object& object) const;

private:
    void take(Gen3Object& object, const Gen3ObjectGraphics& graphics) const;

    Gen3ObjectStage& stage_;
    Gen3ObjectSprites& sprites_;
};

} // namespace tavrel
