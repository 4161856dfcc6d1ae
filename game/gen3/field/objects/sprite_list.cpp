/*
 * Turns the state of objects, effects, reflections, pictures and weather into the list of sprite
 * parts for a frame. The entries are gathered in a table by slot, where an empty place means that
 * nothing is there. Sorting then rearranges the order kept from the last frame, and the drawn list
 * follows that order, leaving out invisible entries and splitting objects into their pieces.
 * Positions are wrapped as they enter the table, so comparisons have to unwrap them. Invisible
 * entries still count as occupied and take part in the sorting.
 */
#include <algorithm>
#include <optional>

#include "game/core/numbers.h"
#include "game/gen3/field/objects/object_sprites.h"
#include "game/gen3/world/effects.h"

namespace tavrel {

namespace {

using Entry = Gen3SpriteEntry;

constexpr int PLACES_ACROSS = 512, PLACES_DOWN = 256, SCREEN_HEIGHT = 160;
constexpr int TILE_BYTES = 32;
constexpr int SHADOW_SUBPRIORITY = 148, REFLECTION_PRIORITY = 3, REFLECTION_SUBPRIORITY = 152;

constexpr Point half_of(Size size) {
    return {size.width / 2, size.height / 2};
}

// Wraps the corner into 512 by 256 places, so that a sprite can begin left of the screen or above
// it: a corner at -8, -8 becomes 504, 248.
void place(Gen3SpritePart& part, Point corner) {
    part.x = corner.x & (PLACES_ACROSS - 1);
    part.y = corner.y & (PLACES_DOWN - 1);
}

/// Who has the smaller key is in front, then who stands further down. Sprites may begin above the
/// screen.
bool is_in_front(const Entry& one, const Entry& other) {
    // Undoes the wrapping of rows for the comparison. A row of 248 counts as -8 and so lies behind
    // row 0 when the keys are equal; without this it would count as the lowest of all.
    const auto row = [](const Entry& entry) {
        return entry.part.y >= SCREEN_HEIGHT ? entry.part.y - PLACES_DOWN : entry.part.y;
    };
    return one.key() != other.key() ? one.key() < other.key() : row(one) > row(other);
}

} // namespace

Gen3ObjectSprites::Entries Gen3ObjectSprites::entries() const {
    // The order of the steps matters. Reflections copy the finished entry of their object, so the
    // objects have to be in the table before them.
    Entries entries;
    add_objects(entries);
    add_effects(entries);
    for (const Reflection& reflection : reflections_) {
        add_reflection(entries, reflection);
    }
    for (const auto& picture : pics) {
        add_picture(entries, *picture);
    }
    // The weather comes last and takes a slot only if it is still empty, so a drop never replaces
    // another sprite. Negative slots are sorted out before the cast, which would make a huge index
    // of them.
    if (weather) {
        for (const Gen3WeatherView::Entry& drop : weather->sprites()) {
            if (drop.sprite_slot >= 0 && !entries.at(static_cast<std::size_t>(drop.sprite_slot))) {
                entries[static_cast<std::size_t>(drop.sprite_slot)] = drop.sprite;
            }
        }
    }
    return entries;
}

std::vector<Gen3SpritePart> Gen3ObjectSprites::oam() {
    const Entries entries = this->entries();
    // Has to come before the loop, which walks through order_ as this call leaves it.
    sort(entries);
    std::vector<Gen3SpritePart> parts;
    for (const int slot : order_) {
        const std::optional<Entry>& entry = entries[static_cast<std::size_t>(slot)];
        if (!entry || entry->invisible) {
            continue;
        }
        // The object slots hold whole sprites up to here. They are split after sorting, so the
        // pieces of an object stay together in the list and no other sprite comes between them.
        if (slot < Gen3ObjectStage::COUNT) {
            add_parts(parts, stage_.objects[static_cast<std::size_t>(slot)], entry->part);
        } else {
            parts.push_back(entry->part);
        }
    }
    return parts;
}

/// Occupied slots change places among themselves; the others keep theirs.
void Gen3ObjectSprites::sort(const Entries& entries) {
    // With 3, 7, 5 in order_ and slot 7 empty, the occupied slots are 3 and 5. If 5 is now in
    // front, the result is 5, 7, 3.
    const auto is_occupied = [&](int slot) {
        return entries[static_cast<std::size_t>(slot)].has_value();
    };
    std::vector<int> slots;
    // The slots are collected in last frame's order, and the stable sort keeps that order for
    // equals. So two sprites with the same key and row do not swap from one frame to the next.
    std::ranges::copy_if(order_, std::back_inserter(slots), is_occupied);
    std::ranges::stable_sort(slots, [&](int one, int other) {
        return is_in_front(*entries[static_cast<std::size_t>(one)],
                           *entries[static_cast<std::size_t>(other)]);
    });
    // Each slot is tested before it is overwritten, so exactly as many places are filled as slots
    // were collected.
    auto next = slots.begin();
    for (int& slot : order_) {
        if (is_occupied(slot)) {
            slot = *next++;
        }
    }
}

void Gen3ObjectSprites::add_objects(Entries& entries) const {
    const Point origin = stage_.camera->screen_origin();
    for (const Gen3Object& object : stage_.objects) {
        const Gen3ObjectGraphics& graphics = stage_.graphics_of(object);
        if (!object.active || !graphics.exists) {
            continue;
        }
        Entry entry;
        place(entry.part, corner(object, graphics, origin));
        entry.part.size = graphics.oam_size;
        entry.part.tiles = object.anim.tiles;
        entry.part.priority = object.priority;
        entry.part.palette = object.palette_num;
        entry.part.h_flip = object.anim.h_flip;
        entry.part.v_flip = object.anim.v_flip;
        entry.subpriority = object.subpriority;
        entry.invisible = object.sprite_invisible;
        entries[static_cast<std::size_t>(stage_.slot_of(object))] = entry;
    }
}

/// The whole sprite of an object, or the parts that it is drawn in.
void Gen3ObjectSprites::add_parts(std::vector<Gen3SpritePart>& parts, const Gen3Object& object,
                                  const Gen3SpritePart& whole) const {
    const Gen3ObjectGraphics& graphics = stage_.graphics_of(object);
    const Point half = half_of(graphics.size), at{whole.x, whole.y};
    Gen3SpritePart sprite = whole;
    // A double-size sprite has an area twice as wide and high. Moving the corner back by half the
    // size keeps its middle in place: a 32 by 32 sprite at 100, 50 goes to 84, 34.
    if (object.anim.affine) {
        sprite.matrix = object.affine.matrix();
        sprite.double_size = true;
        place(sprite, at - half);
    }
    // A negative table number becomes a huge index here, so it ends in the branch for the
    // undivided sprite, like a table that is absent or empty.
    const auto table = static_cast<std::size_t>(object.subsprite_table);
    if (!object.subsprites || table >= graphics.subsprites.size() ||
        graphics.subsprites[table].empty()) {
        parts.push_back(sprite);
        return;
    }
    for (const Gen3Subsprite& piece : graphics.subsprites[table]) {
        Gen3SpritePart part = sprite;
        // Pieces are placed from the middle of the object, and a flip mirrors them about it. A
        // piece 8 wide at -16 covers -16 to -8; flipped, it begins at 16 - 8 = 8 and covers 8 to
        // 16.
        place(part, at + half +
                        Point{whole.h_flip ? -piece.x - piece.size.width : piece.x,
                              whole.v_flip ? -piece.y - piece.size.height : piece.y});
        part.size = piece.size;
        part.priority = piece.priority;
        // The offset in bytes is held to the length of the tiles, since a subspan must not begin
        // beyond the end. A piece whose tiles lie outside gets an empty span.
        const auto first = static_cast<std::size_t>(piece.first_tile * TILE_BYTES);
        part.tiles = whole.tiles.subspan(std::min(first, whole.tiles.size()));
        parts.push_back(part);
    }
}

void Gen3ObjectSprites::add_effects(Entries& entries) const {
    for (const auto& effect : stage_.effects) {
        if (effect->sprite_slot < 0) {
            continue;
        }
        // Effects that are not PLAIN carry their own position. Shadows and icons take theirs from
        // the object they belong to, anew each time. Other plain effects give no entry, and the
        // slot in the table stays as it was.
        const std::optional<Entry> entry =
            effect->kind != Gen3EffectSprite::Kind::PLAIN  ? effect_on_map(*effect)
            : effect->request.effect == Gen3Effect::SHADOW ? shadow(*effect)
            : is_one_of(effect->request.effect, Gen3Effect::icons(stage_.group)) ? icon(*effect)
                                                                                 : std::nullopt;
        if (entry) {
            entries[static_cast<std::size_t>(effect->sprite_slot)] = entry;
        }
    }
}

std::optional<Entry> Gen3ObjectSprites::shown(const Gen3EffectSprite& effect) {
    // An effect without tiles gives no entry at all, so unlike an invisible one it does not take
    // part in sorting.
    if (effect.anim.tiles.empty()) {
        return std::nullopt;
    }
    Entry entry;
    entry.part.size = effect.graphics->size;
    entry.part.tiles = effect.anim.tiles;
    entry.part.h_flip = effect.anim.h_flip;
    entry.part.v_flip = effect.anim.v_flip;
    entry.part.palette = effect.palette;
    return entry;
}

std::optional<Entry> Gen3ObjectSprites::effect_on_map(const Gen3EffectSprite& effect) const {
    std::optional<Entry> entry = shown(effect);
    if (entry) {
        place(entry->part, effect.position + stage_.camera->sprite_coord_offset() -
                               half_of(entry->part.size) + Point{0, effect.y2});
        entry->part.priority = effect.priority;
        entry->subpriority = effect.subpriority;
        entry->invisible = effect.invisible;
    }
    return entry;
}

std::optional<Entry> Gen3ObjectSprites::icon(const Gen3EffectSprite& effect) const {
    // The object is looked up by its identity, not kept, so an icon whose object has gone gives no
    // entry.
    const Gen3Object* const object =
        stage_.by_identity(effect.request.local_id, effect.request.map);
    std::optional<Entry> entry = object ? shown(effect) : std::nullopt;
    if (entry) {
        const int above = stage_.graphics_of(*object).size.height / 2;
        // The icon follows the object's jump. With a height of 32 and no offsets, its upper edge
        // lies 16 + 8 = 24 pixels above the object's pixel position.
        place(entry->part, object->pixel_position +
                               Point{object->x2, object->jump_y + effect.y_offset - above - 8} -
                               stage_.camera->screen_origin());
        entry->part.size = {16, 16};
        entry->part.priority = 1;
        entry->subpriority = effect.request.effect == Gen3Effect::EXCLAMATION_MARK ? 83 : 82;
    }
    return entry;
}

std::optional<Entry> Gen3ObjectSprites::shadow(const Gen3EffectSprite& effect) const {
    const Gen3Object* const object =
        stage_.by_identity(effect.request.local_id, effect.request.map);
    const Gen3EffectGraphics* const graphics = stage_.data.shadow_graphics(effect.shadow_size);
    // Without the object, the graphics or a first image there is nothing to show. The graphics are
    // tested before their program is read.
    if (!object || !graphics || graphics->program->images.empty()) {
        return std::nullopt;
    }
    Entry entry;
    entry.part.size = Gen3SpriteFormat::SHADOW_SIZES[effect.shadow_size];
    entry.part.tiles = graphics->program->images[0];
    entry.part.priority = object->priority;
    entry.subpriority = SHADOW_SUBPRIORITY;
    // Height does not move the shadow relative to the object's lower edge: with a height of 32 its
    // middle lies y_offset below the pixel position, with 64 it lies 16 pixels higher. The jump is
    // left out, so the shadow stays on the ground.
    const int below = 16 - stage_.graphics_of(*object).size.height / 2 + effect.y_offset;
    place(entry.part, object->pixel_position + Point{8, below} - stage_.camera->screen_origin() -
                          half_of(entry.part.size));
    return entry;
}

void Gen3ObjectSprites::add_reflection(Entries& entries, const Reflection& reflection) const {
    const Gen3Object& object = stage_.objects[static_cast<std::size_t>(reflection.object)];
    // An object that gave no entry this frame has no reflection either.
    const std::optional<Entry>& above = entries[static_cast<std::size_t>(reflection.object)];
    if (!above) {
        return;
    }
    Entry entry = *above;
    // The reflection begins two rows above the object's lower edge: 30 rows down for a height of
    // 32. The jump counts twice, in the other direction: a jump_y of -8 puts it 16 rows further
    // from the object.
    place(entry.part, {above->part.x, above->part.y + stage_.graphics_of(object).size.height - 2 +
                                          reflection.offset - 2 * object.jump_y});
    entry.part.priority = REFLECTION_PRIORITY;
    entry.part.palette = reflection_slot(object);
    entry.part.v_flip = true;
    entry.subpriority = REFLECTION_SUBPRIORITY;
    entry.invisible = object.sprite_invisible || object.hide_reflection;
    if (!reflection.still) {
        // All reflections in water share one wobble, so the flip is applied to a copy. Negating a
        // mirrors the image from left to right. Reflections on ice get no wobble.
        Gen3SpriteMatrix wobble = wobble_.matrix();
        wobble.a = above->part.h_flip ? -wobble.a : wobble.a;
        entry.part.matrix = wobble;
    }
    entries[static_cast<std::size_t>(reflection.sprite_slot)] = entry;
}

void Gen3ObjectSprites::add_picture(Entries& entries, const Gen3PictureSprite& picture) {
    if (picture.sprite_slot < 0) {
        return;
    }
    Entry entry;
    entry.part.size = picture.size;
    entry.part.tiles = picture.tiles;
    entry.part.priority = picture.priority;
    entry.part.palette = picture.palette;
    entry.part.h_flip = picture.h_flip;
    entry.part.v_flip = picture.v_flip;
    entry.part.matrix = picture.matrix;
    entry.part.double_size = picture.double_size;
    entry.subpriority = picture.subpriority;
    entry.invisible = picture.invisible;
    // The position is the middle of the picture. The area of a double-size picture is twice as
    // large, so its corner lies a whole size away instead of half: 32 pixels for a width of 32,
    // not 16.
    place(entry.part, picture.position - half_of(picture.size) * (picture.double_size ? 2 : 1));
    entries[static_cast<std::size_t>(picture.sprite_slot)] = entry;
}

} // namespace tavrel
