/*
 * Copies what an object's graphics prescribe into the object: animation program, palette slot,
 * priority and the flags that decide whether it is drawn. A new object goes through dress(), one
 * that is already there through change(); both share take() and have the sprites load the palette.
 * The update methods derive subpriority and visibility from the camera's position, so their
 * results hold only until the camera or the object moves.
 */
#include "game/gen3/field/objects/object_looks.h"

#include "game/gen3/field/objects/movement_types.h"

namespace tavrel {

namespace {

/// How far beyond the screen of 240 x 160 a sprite still counts as visible.
constexpr int MARGIN = 16, SCREEN_WIDTH = 240, SCREEN_HEIGHT = 160;

} // namespace

void Gen3ObjectLooks::take(Gen3Object& object, const Gen3ObjectGraphics& graphics) const {
    object.anim.use(graphics.program);
    object.inanimate = graphics.inanimate;
    object.palette_num = graphics.palette_slot;
}

void Gen3ObjectLooks::dress(Gen3Object& object) {
    const Gen3ObjectGraphics& graphics = stage_.graphics_of(object);
    take(object, graphics);
    if (!object.inanimate) {
        object.anim.start(anim_offset(object.facing));
    }
    sprites_.load_palette(graphics, true);
    object.affine.use(graphics.affine_program);
    // Has to be set before update_visibility() below, which merges it into sprite_invisible.
    object.invisible = object.movement_type == Gen3MovementTypes::INVISIBLE;
    object.priority = graphics.priority;
    object.subsprites = !graphics.subsprites.empty();
    update_subpriority(object);
    update_visibility(object);
}

void Gen3ObjectLooks::change(Gen3Object& object, int graphics_id) {
    const Gen3ObjectGraphics& graphics = stage_.graphics_info(graphics_id);
    // With false, a change within the player's palette slot leaves the colours of the reflection
    // alone.
    sprites_.load_palette(graphics, false);
    take(object, graphics);
    object.graphics_id = graphics_id;
    object.pixel_position = pixels_of(object.current);
}

void Gen3ObjectLooks::update_visibility(Gen3Object& object) const {
    const Gen3ObjectGraphics& graphics = stage_.graphics_of(object);
    const Point corner =
        Gen3ObjectSprites::corner(object, graphics, stage_.camera->screen_origin());
    // A sprite 16 wide still counts at x = -32, since -32 + 16 is not below -16; at -33 it is off
    // screen.
    object.off_screen =
        corner.x >= SCREEN_WIDTH + MARGIN || signed16(corner.x + graphics.size.width) < -MARGIN ||
        corner.y >= SCREEN_HEIGHT + MARGIN || signed16(corner.y + graphics.size.height) < -MARGIN;
    object.sprite_invisible = object.invisible || object.off_screen;
}

void Gen3ObjectLooks::update_subpriority(Gen3Object& object) const {
    object.subpriority = Gen3ObjectSprites::subpriority(object, object.previous_elevation,
                                                        stage_.camera->screen_origin(), 1);
}

} // namespace tavrel
