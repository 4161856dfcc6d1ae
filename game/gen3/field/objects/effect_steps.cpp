/*
 * Starts the effects that belong to objects, moves them on and ends them. A start builds a record,
 * gets its slot and graphics, and puts it into the stage's shared list; it returns null, with
 * nothing listed, if the slot or template it needs is not to be had. Once a frame step() looks up
 * each record's object, asks whether the effect has ended, and either sends a stop request and
 * drops it or updates it. What carries or floats the player is unlisted: it is not announced and
 * stays until someone destroys it.
 */
#include "game/gen3/field/objects/effect_steps.h"

#include <algorithm>
#include <array>

#include "game/core/numbers.h"
#include "game/gen3/field/objects/ground.h"
#include "game/gen3/field/objects/movement_types.h"
#include "game/gen3/world/behaviors.h"
#include "game/gen3/world/effects.h"

namespace tavrel {

namespace {

using Kind = Gen3EffectSprite::Kind;
using RequestKind = Gen3Request::Kind;

/// Where an effect on the map is put: below the middle of its cell, and how far in front.
struct Placement {
    int y = 12;
    int priority = OF_OBJECT, subpriority = 0;

    // Marks, not real values: OF_OBJECT takes over the object's priority, BEHIND_OBJECT its
    // subpriority less one. start_on_map() resolves both.
    static constexpr int OF_OBJECT = -1, BEHIND_OBJECT = -1;
};

constexpr Placement placement_of(int effect) {
    switch (effect) {
        case Gen3Effect::RIPPLE:
            return {0, 3, 151};
        case Gen3Effect::FOOTPRINTS:
        case Gen3Effect::DEEP_FOOTPRINTS:
        case Gen3Effect::TIRE_TRACKS:
            return {8, 2, 149};
        case Gen3Effect::BIG_SPLASH:
            return {8};
        case Gen3Effect::BERRY_SPARKLE:
            return {4, Placement::OF_OBJECT, Placement::BEHIND_OBJECT};
        case Gen3Effect::ASH_PUFF:
            return {8, 2, Placement::BEHIND_OBJECT};
        case Gen3Effect::BUBBLES:
            return {0, 1, 82};
        default:
            return {};
    }
}

constexpr int TRACKS[] = {Gen3Effect::FOOTPRINTS, Gen3Effect::DEEP_FOOTPRINTS,
                          Gen3Effect::TIRE_TRACKS};
constexpr int LINKED[] = {Gen3Effect::PUDDLE_SPLASH, Gen3Effect::FLOWING_WATER,
                          Gen3Effect::SAND_PILE, Gen3Effect::HOT_SPRING};
constexpr int KEEPS_ITS_HEIGHT[] = {Gen3Effect::DUST, Gen3Effect::BIG_SPLASH,
                                    Gen3Effect::SMALL_SPLASH};

/// Tracks are seen for so long, then blink until they are gone.
constexpr int TRACKS_STAY = 40, TRACKS_LAST = 56;

constexpr int SHORE_ELEVATION = 3;

/// Where its picture of an effect is stored.
constexpr int template_of(int effect) {
    return effect == Gen3Effect::FLOWING_WATER ? Gen3Effect::PUDDLE_SPLASH : effect;
}

bool is_on_map(int effect) {
    return effect == Gen3Effect::BERRY_SPARKLE || effect == Gen3Effect::FLOWING_WATER ||
           effect == Gen3Effect::ASH_PUFF ||
           std::ranges::any_of(Gen3Effect::MAP_TEMPLATES,
                               [=](const auto& row) { return row.effect == effect; });
}

} // namespace

// The long grass of Tolquay is asked for before the general test, and -1 means no grass.
// grass_has_ended() calls this again in later frames to see whether the cell still grows what the
// effect shows.
int Gen3EffectSteps::grass_effect(int behavior) const {
    if (is_tolquay(stage_.group) && behavior == Gen3Behavior::TOLQUAY_LONG_GRASS) {
        return Gen3Effect::LONG_GRASS;
    }
    return Gen3Behavior::is_grass(behavior, stage_.group) ? Gen3Effect::TALL_GRASS : -1;
}

// Only fills in the record; listing and announcing are left to the caller. It stores both the slot
// and the identity, because step() finds the object by local_id and map, while the player's two
// effects go by the slot.
Gen3EffectSteps::Effect Gen3EffectSteps::made(const Gen3Object& object, int effect) const {
    auto sprite = std::make_shared<Gen3EffectSprite>();
    sprite->request.kind = RequestKind::FIELD_EFFECT;
    sprite->request.effect = effect;
    sprite->request.object = stage_.slot_of(object);
    sprite->request.local_id = object.local_id;
    sprite->request.map = object.map;
    return sprite;
}

/// False if there is no template or no place for it.
bool Gen3EffectSteps::load_template(Gen3EffectSprite& sprite, int effect) {
    sprite.graphics = stage_.data.effect_graphics(effect);
    sprite.sprite_slot = sprite.graphics ? sprites_.effect_slot() : -1;
    if (sprite.sprite_slot < 0) {
        return false;
    }
    // step() gives a palette back for an ended sprite that has this set, so a start that announces
    // such a sprite also loads its palette.
    sprite.has_anim = true;
    sprite.anim.use(sprite.graphics->program);
    return true;
}

void Gen3EffectSteps::announce(const Effect& sprite, Gen3Requests& requests) {
    requests.push_back(sprite->request);
    stage_.effects.push_back(sprite);
}

/// Under the object's feet, for sprites that the camera's offset is added to.
Point Gen3EffectSteps::ground_position(const Gen3Object& object) const {
    return signed16(object.pixel_position + Point{8, 14} - stage_.camera->screen_origin() -
                    stage_.camera->sprite_coord_offset());
}

// Effects on the map go their own way, and limit and follow are not used for them. Shadows and
// icons need a slot; any other effect is a bare record that runs for limit frames.
Gen3EffectSteps::Effect Gen3EffectSteps::start(const Gen3Object& object, int effect, int limit,
                                               bool follow, Gen3Requests& requests) {
    if (is_on_map(effect)) {
        return start_on_map(object, effect, requests);
    }
    Effect sprite = made(object, effect);
    sprite->limit = limit;
    sprite->follow = follow;
    if (effect == Gen3Effect::SHADOW) {
        const Gen3ObjectGraphics& graphics = stage_.graphics_of(object);
        sprite->sprite_slot = sprites_.effect_slot();
        sprite->shadow_size = graphics.shadow_size;
        // Half the sprite's height less the offset for its shadow size: a height of 32 and an
        // offset of 4 give 12.
        sprite->y_offset =
            graphics.size.height / 2 - Gen3ObjectSprites::SHADOW_Y_OFFSETS[graphics.shadow_size];
        if (sprite->sprite_slot < 0) {
            return nullptr;
        }
    } else if (is_one_of(effect, Gen3Effect::icons(stage_.group))) {
        if (!load_template(*sprite, effect)) {
            return nullptr;
        }
        sprite->anim.start(sprite->graphics->anim);
        sprite->y_velocity = -5;
        sprite->palette = sprites_.load_effect_palette(*sprite->graphics);
    }
    announce(sprite, requests);
    return sprite;
}

Gen3EffectSteps::Effect Gen3EffectSteps::start_on_map(const Gen3Object& object, int effect,
                                                      Gen3Requests& requests) {
    Effect sprite = made(object, effect);
    if (!load_template(*sprite, template_of(effect))) {
        return nullptr;
    }
    // Tracks lie in the cell that was left, everything else where the object now is.
    const Cell cell = is_one_of(effect, TRACKS) ? object.previous : object.current;
    const Placement placement = placement_of(effect);
    sprite->kind = Kind::MAP_EFFECT;
    sprite->request.at = cell;
    sprite->position = effect == Gen3Effect::RIPPLE
                           ? ground_position(object)
                           : signed16(stage_.camera->sprite_position(cell) + Point{8, placement.y});
    sprite->priority =
        placement.priority == Placement::OF_OBJECT ? object.priority : placement.priority;
    sprite->subpriority = placement.subpriority == Placement::BEHIND_OBJECT
                              ? Byte(object.subpriority - 1)
                              : placement.subpriority;
    sprite->palette = sprites_.load_effect_palette(*sprite->graphics);
    // This is the last elevation other than 0, so dust on a cell of 0 is still sorted by the
    // height the object came from.
    if (is_one_of(effect, KEEPS_ITS_HEIGHT)) {
        sprite->elevation = object.previous_elevation;
    }
    // These go with the object and end without it. has_ended() relies on follow here, as it reads
    // the object's water and sand flags without a null check of its own.
    if (is_one_of(effect, LINKED)) {
        sprite->follow = true;
        const int above_feet = effect == Gen3Effect::SAND_PILE    ? 2
                               : effect == Gen3Effect::HOT_SPRING ? 8
                                                                  : 4;
        // For a sprite 32 high this gives 14 for a sand pile, 8 for a hot spring and 12 for the
        // other two.
        sprite->y_offset = stage_.graphics_of(object).size.height / 2 - above_feet;
    }
    if (effect == Gen3Effect::FLOWING_WATER) {
        sprite->anim.start(1);
    } else if (effect == Gen3Effect::SAND_PILE) {
        sprite->anim.seek(2);
        sprite->last_position = ground_position(object);
    } else if (effect == Gen3Effect::PUDDLE_SPLASH) {
        requests.push_back(Gen3Request::sound("puddle"));
    }
    announce(sprite, requests);
    return sprite;
}

Gen3EffectSteps::Effect Gen3EffectSteps::start_grass(const Gen3Object& object, int effect,
                                                     bool settled, Gen3Requests& requests) {
    Effect sprite = made(object, effect);
    if (!load_template(*sprite, effect)) {
        return nullptr;
    }
    // For an object that already stands in the grass the animation is entered at a later point
    // instead of from its start.
    if (settled) {
        sprite->anim.seek(effect == Gen3Effect::TALL_GRASS ? 4 : 6);
    }
    const int y = effect == Gen3Effect::JUMP_INTO_TALL_GRASS ? 12 : 8;
    sprite->kind = Kind::GRASS;
    sprite->position = signed16(stage_.camera->sprite_position(object.current) + Point{8, y});
    sprite->cell = object.current;
    // The camera's map, while the request holds the object's. grass_has_ended() compares this one
    // with the camera to notice that the cell's coordinates have to be shifted.
    sprite->map = stage_.camera->map_id();
    // These three look at their object in every frame, so they must end when it is gone. The grass
    // of a jump only plays its animation and can outlive it.
    sprite->follow = effect == Gen3Effect::TALL_GRASS || effect == Gen3Effect::LONG_GRASS ||
                     effect == Gen3Effect::SHORT_GRASS;
    sprite->elevation = object.previous_elevation;
    sprite->priority = effect == Gen3Effect::LONG_GRASS
                           ? Gen3ObjectSprites::ELEVATION_PRIORITY[object.previous_elevation]
                           : 2;
    sprite->palette = sprites_.load_effect_palette(*sprite->graphics);
    announce(sprite, requests);
    return sprite;
}

// The blob is unlisted and not announced, so the caller has to keep the record and destroy it.
// With bob at NONE it lies still, and outside Tolquay its velocity of 0 also keeps it level until
// one is set.
Gen3EffectSteps::Effect Gen3EffectSteps::start_surf_blob(const Gen3Object& player, Cell cell) {
    Effect blob = made(player, Gen3Effect::SURF_BLOB);
    if (!load_template(*blob, Gen3Effect::SURF_BLOB)) {
        return nullptr;
    }
    blob->kind = Kind::MAP_EFFECT;
    blob->unlisted = true;
    blob->position = signed16(stage_.camera->sprite_position(cell) + Point{8, 8});
    blob->priority = player.priority;
    blob->subpriority = 150;
    blob->velocity = is_tolquay(stage_.group) ? -1 : 0;
    stage_.effects.push_back(blob);
    return blob;
}

// Has a slot but no graphics: its whole effect is the change it makes to the player's jump_y. It
// is unlisted too, so the caller ends it.
Gen3EffectSteps::Effect Gen3EffectSteps::start_underwater_bob(const Gen3Object& player) {
    Effect bob = made(player, UNDERWATER_BOB);
    bob->sprite_slot = sprites_.effect_slot();
    if (bob->sprite_slot < 0) {
        return nullptr;
    }
    bob->unlisted = true;
    bob->velocity = 1;
    stage_.effects.push_back(bob);
    return bob;
}

// Only takes the record off the list. The stop request and the release of the palette are done by
// step().
void Gen3EffectSteps::destroy(const Effect& effect) {
    std::erase(stage_.effects, effect);
}

bool Gen3EffectSteps::is_listed(int effect) const {
    return std::ranges::any_of(stage_.effects, [=](const Effect& sprite) {
        return !sprite->unlisted && sprite->request.effect == effect;
    });
}

void Gen3EffectSteps::step(Gen3Requests& requests) {
    // A copy, because destroy() erases from the stage's list during the loop. It also keeps the
    // record alive until its palette has been freed.
    const Gen3EffectSprites all = stage_.effects;
    for (const Effect& sprite : all) {
        Gen3Object* const object =
            stage_.by_identity(sprite->request.local_id, sprite->request.map);
        if (has_ended(*sprite, object)) {
            // The stop request repeats the one that announced the effect, with only its kind
            // changed, so effect, object and map agree in both.
            requests.push_back(sprite->request);
            requests.back().kind = RequestKind::STOP_FIELD_EFFECT;
            destroy(sprite);
            if (sprite->has_anim) {
                sprites_.free_effect_palette(sprite->palette);
            }
        } else {
            update(*sprite, object, requests);
        }
    }
}

// Call it once a frame for each sprite, since it also advances timers and moves grass. The order
// counts: sprites that follow are ended for a missing object first, which lets the later cases use
// the pointer.
bool Gen3EffectSteps::has_ended(Gen3EffectSprite& sprite, Gen3Object* object) {
    const int effect = sprite.request.effect;
    if (sprite.unlisted) {
        return false;
    }
    if ((sprite.follow && !object) ||
        (effect == Gen3Effect::SHADOW && (!object || !is_shadow_allowed(*object)))) {
        return true;
    }
    if (sprite.kind == Kind::GRASS) {
        return grass_has_ended(sprite, object);
    }
    if (is_one_of(effect, TRACKS)) {
        return track_has_ended(sprite);
    }
    switch (effect) {
        case Gen3Effect::FLOWING_WATER:
            return !object->in_flowing_water;
        case Gen3Effect::SAND_PILE:
            return !object->in_sand_pile;
        case Gen3Effect::HOT_SPRING:
            return !object->in_hot_springs;
        case Gen3Effect::BUBBLES:
            if (sprites_.field_effect_off_screen(sprite)) {
                return true;
            }
            break;
        default:
            break;
    }
    // An animation with sequences decides alone, and the limit is not looked at. Without one, a
    // limit of 16 allows 16 updates and ends the effect in the next step.
    if (sprite.has_anim && sprite.anim.sequence_count() > 0) {
        return sprite.anim.ended();
    }
    return sprite.limit >= 0 && sprite.passes >= sprite.limit;
}

// The timer reaches 41 and sets blinking, the visibility flips from the 42nd call on, and the 57th
// ends the track.
bool Gen3EffectSteps::track_has_ended(Gen3EffectSprite& track) {
    ++track.timer;
    if (track.blinking) {
        track.invisible = !track.invisible;
    } else {
        track.blinking = track.timer > TRACKS_STAY;
    }
    return track.timer > TRACKS_LAST;
}

bool Gen3EffectSteps::grass_has_ended(Gen3EffectSprite& grass, const Gen3Object* object) {
    const int effect = grass.request.effect;
    if (effect == Gen3Effect::JUMP_INTO_TALL_GRASS || effect == Gen3Effect::JUMP_INTO_LONG_GRASS) {
        return grass.anim.ended();
    }
    if (effect == Gen3Effect::SHORT_GRASS) {
        return short_grass_has_ended(grass, *object);
    }
    // After the camera has crossed into another map, the cell is brought into that map's
    // coordinates. Storing the new map makes the shift happen once for each crossing.
    if (stage_.camera->crossed() && stage_.camera->map_id() != grass.map) {
        grass.cell -= stage_.camera->shift();
        grass.map = stage_.camera->map_id();
    }
    // moved stays set once the object has left the cell with both current and previous, even if it
    // comes back. Grass that has vanished from the cell ends at once, but an object that left lets
    // the animation finish.
    grass.moved = grass.moved || (object->current != grass.cell && object->previous != grass.cell);
    return grass_effect(stage_.behavior_at(grass.cell)) != effect ||
           (grass.moved && grass.anim.ended());
}

bool Gen3EffectSteps::short_grass_has_ended(Gen3EffectSprite& grass, const Gen3Object& object) {
    if (!object.in_short_grass) {
        return true;
    }
    // Short grass travels with the object. Its animation starts over only if the object has moved
    // since the last look and the previous run is over, so it comes to rest under someone who
    // stands still.
    const Point linked = stage_.linked_sprite_position(object);
    if (linked != grass.linked_position) {
        grass.linked_position = linked;
        if (grass.anim.ended()) {
            grass.anim.start(0);
        }
    }
    // For a sprite 32 high the grass lies 8 below the linked position.
    grass.position = signed16(linked + Point{0, stage_.graphics_of(object).size.height / 2 - 8});
    grass.priority = object.priority;
    grass.subpriority = Byte(object.subpriority - 1);
    grass.invisible = object.sprite_invisible;
    return false;
}

bool Gen3EffectSteps::is_shadow_allowed(const Gen3Object& object) const {
    const auto reflects = [this](int behavior) {
        return Gen3Ground::reflection_type(behavior, stage_.group) != Gen3Ground::Reflection::NONE;
    };
    // Reflecting and surfable ground count in the previous cell as well, so no shadow shows until
    // the object has left them entirely. Grass counts only in the current cell.
    return object.has_shadow && !Gen3Behavior::is_grass(object.current_behavior, stage_.group) &&
           !reflects(object.current_behavior) && !reflects(object.previous_behavior) &&
           !stage_.data.surfable(object.current_behavior) &&
           !stage_.data.surfable(object.previous_behavior);
}

void Gen3EffectSteps::update(Gen3EffectSprite& sprite, const Gen3Object* object,
                             Gen3Requests& requests) {
    // Both of the player's effects write jump_y, which the const object passed in does not allow.
    // They take the object from its slot instead, so request.object must still be the player's.
    if (sprite.request.effect == Gen3Effect::SURF_BLOB) {
        update_surf_blob(sprite, stage_.objects[static_cast<std::size_t>(sprite.request.object)]);
    } else if (sprite.request.effect == UNDERWATER_BOB) {
        update_underwater_bob(sprite,
                              stage_.objects[static_cast<std::size_t>(sprite.request.object)]);
    } else if (sprite.kind != Kind::PLAIN) {
        sprites_.update_field_effect(sprite);
    }
    // last_cell starts at {-1, -1}, so the first update in the water already splashes, then each
    // new cell does. The object is not null here, because flowing water follows it.
    if (sprite.request.effect == Gen3Effect::FLOWING_WATER && object->current != sprite.last_cell) {
        sprite.last_cell = object->current;
        if (!sprite.invisible) {
            requests.push_back(Gen3Request::sound("puddle"));
        }
    }
    if (is_one_of(sprite.request.effect, Gen3Effect::icons(stage_.group))) {
        sprite.y_offset += sprite.y_velocity; // it rises and settles back
        // From -5 the offset runs -5, -9, -12, -14, -15, -15, -14, -12, -9, -5, 0. In the eleventh
        // frame it is back at 0, and the velocity is cleared so that the icon stays there.
        sprite.y_velocity = sprite.y_offset != 0 ? sprite.y_velocity + 1 : 0;
    }
    if (sprite.has_anim) {
        sprite.anim.animate();
    }
    ++sprite.passes;
}

// One neighbour of elevation 3 is enough; the cell itself is not looked at.
bool Gen3EffectSteps::is_near_shore(Cell cell) const {
    return std::ranges::any_of(std::array{SOUTH, NORTH, WEST, EAST}, [&](Gen3Direction side) {
        return stage_.camera->grid->elevation_at(next_cell(cell, side)) == SHORE_ELEVATION;
    });
}

void Gen3EffectSteps::update_surf_blob(Gen3EffectSprite& blob, Gen3Object& object) {
    const bool tolquay = is_tolquay(stage_.group);
    blob.anim.start_if_different(anim_offset(object.movement_direction));
    // The rhythm is chosen anew only at the level height, not in the middle of a swing.
    if (blob.y2 == 0 && object.current != blob.last_cell) {
        blob.last_cell = object.current;
        blob.interval = is_near_shore(object.current) ? 1 : 0;
    }
    if (blob.bob != Gen3Bob::NONE) {
        // Away from the shore and outside Tolquay the mask is 7, so y2 moves every 8 frames and
        // the velocity turns every 32: four steps one way, four back. Near the shore the mask is
        // 15, which leaves two steps. Tolquay does the same in half the time, with masks 3 and 7
        // and a turn every 16.
        const int pause = ((tolquay ? 4 : 8) << blob.interval) - 1;
        blob.timer = Word(blob.timer + 1);
        if ((blob.timer & pause) == 0) {
            blob.y2 += blob.velocity;
        }
        if ((blob.timer & (tolquay ? 15 : 31)) == 0) {
            blob.velocity = -blob.velocity;
        }
    }
    // Only in this mode is the player lifted along and the blob placed under him. With JUST_MON y2
    // goes on swinging, but the player's jump_y and the blob's position are left alone.
    if (blob.bob == Gen3Bob::PLAYER_AND_MON) {
        object.jump_y = blob.y2 + (!tolquay && blob.anim.cmd_index() > 0 ? 1 : 0);
        blob.position = signed16(stage_.linked_sprite_position(object) + Point{0, 8});
    }
    blob.priority = object.priority;
}

void Gen3EffectSteps::update_underwater_bob(Gen3EffectSprite& bob, Gen3Object& object) {
    // The timer is tested before it is raised, so jump_y moves at 0, 4, 8 and 12. The turn at 16
    // then brings it back by the same four, and a full swing takes 32 frames.
    if ((bob.timer & 3) == 0) {
        object.jump_y += bob.velocity;
    }
    bob.timer = Word(bob.timer + 1);
    if (bob.timer % 16 == 0) {
        bob.velocity = -bob.velocity;
    }
}

} // namespace tavrel
