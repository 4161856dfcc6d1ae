/*
 * Works out where the sprites of objects and field effects lie, which of them is in front, and
 * which sprite slots and palettes they use. Sprite slots are not booked anywhere: whoever is in
 * the lists of effects, reflections and pictures holds the slot it names, and leaving the list
 * frees it. init_palettes() fills the palette slots with a set, load_palette() replaces the
 * player's and the special one, and start_reflection() puts fitting colours into the slot of a
 * reflection. Frame by frame, step_reflections() drops reflections whose object is gone, and
 * update_field_effect() places an effect, hides it or shows it, and then sorts it.
 */
#include "game/gen3/field/objects/object_sprites.h"

#include <algorithm>
#include <numeric>

#include "game/core/numbers.h"
#include "game/gen3/world/effects.h"
#include "game/gen3/world/sprite_format.h"

namespace tavrel {

namespace {

constexpr int SCREEN_HEIGHT = 160, SCREEN_WIDTH = 240, MARGIN = 16;
constexpr int NO_PALETTE_TAG = Gen3SpriteFormat::NO_PALETTE_TAG;

/// Where the colours of an object's reflection lie, by the palette slot of the object.
constexpr int REFLECTION_SLOTS[] = {1, 1, 6, 7, 8, 9, 6, 7, 8, 9, 11, 11, 0, 0, 0, 0};

/// Upside down, now a little wider, now a little narrower.
const std::vector<Gen3AffineSequence> WOBBLE = {{{-256, 256, -128, 0},
                                                 {1, 0, 0, 4},
                                                 {0, 0, 0, 8},
                                                 {-1, 0, 0, 4},
                                                 {0, 0, 0, 8},
                                                 {-1, 0, 0, 4},
                                                 {0, 0, 0, 8},
                                                 {1, 0, 0, 4},
                                                 {0, 0, 0, 8},
                                                 {Gen3SpriteFormat::AFFINE_JUMP, 1}}};

// Once one of these has left the screen it is not shown again, even if the camera comes back;
// other effects reappear.
constexpr int STAYS_INVISIBLE[] = {Gen3Effect::SHORT_GRASS, Gen3Effect::FOOTPRINTS,
                                   Gen3Effect::DEEP_FOOTPRINTS, Gen3Effect::TIRE_TRACKS};

/// How high a bridge is; 0 for none and for one that lies on the water.
int bridge_type(int behavior, Gen3Group group) {
    if (!is_tolquay(group)) {
        return 0;
    }
    // Behaviour 112 falls in this range but gives 0, like no bridge at all; 113 to 115 give 1 to
    // 3.
    if (behavior >= 112 && behavior <= 115) {
        return behavior - 112;
    }
    return group == Gen3Group::THESSOL && behavior >= 122 && behavior <= 125
               ? (behavior <= 123 ? 2 : 3)
               : 0;
}

/// The tag of a reflection in a table that has one for each set; -1 for none.
int reflection_tag(const std::map<int, std::vector<int>>& table, int tag, int set) {
    const auto found = table.find(tag);
    return found != table.end() && set < static_cast<int>(found->second.size())
               ? found->second[static_cast<std::size_t>(set)]
               : -1;
}

} // namespace

// The stage must have its palette and its data by now, because set 0 is loaded at once.
Gen3ObjectSprites::Gen3ObjectSprites(Gen3ObjectStage& stage)
    : stage_(stage), wobble_(std::make_shared<const std::vector<Gen3AffineSequence>>(WOBBLE)) {
    std::iota(order_.begin(), order_.end(), 0);
    init_palettes(0);
}

Point Gen3ObjectSprites::corner(const Gen3Object& object, const Gen3ObjectGraphics& graphics,
                                Point screen_origin) {
    const Point offset{object.x2, object.jump_y};
    const Point half{graphics.size.width / 2, graphics.size.height / 2};
    // Without a fixed screen position, the sprite stands centred on its cell with its lower edge
    // on the cell's. For 16 x 32 at pixel position (0, 0) and origin (0, 0), the middle is (8, 0)
    // and the corner (0, -16), so the feet end at y = 16. A fixed screen position is taken as the
    // middle instead.
    return (object.screen_position
                ? *object.screen_position
                : object.pixel_position + Point{8, 16 - half.y} - screen_origin) +
           offset - half;
}

int Gen3ObjectSprites::subpriority_at(int bottom, int elevation, int addend) {
    // A higher subpriority lies further behind, so it falls as the sprite goes down the screen.
    // Bottom 80 gives row 5 and adds 2 * 11 = 22; bottom 96 gives row 6 and adds 20. The mask
    // wraps positions beyond the screen into rows 0 to 15.
    const int row = ((bottom + 8) & 255) >> 4;
    return Byte(ELEVATION_SUBPRIORITY[elevation] + 2 * (16 - row) + addend);
}

int Gen3ObjectSprites::subpriority(const Gen3Object& object, int elevation, Point screen_origin,
                                   int addend) {
    // Goes by the lower edge of the cell and leaves out jump_y, so a jumping object keeps its
    // place in the drawing order.
    return subpriority_at(object.pixel_position.y + 16 - screen_origin.y, elevation, addend);
}

std::vector<int> Gen3ObjectSprites::taken_slots() const {
    // The slots below FIRST_FREE_SLOT count as taken from the start.
    std::vector<int> slots(FIRST_FREE_SLOT);
    std::iota(slots.begin(), slots.end(), 0);
    const auto take = [&](int slot) {
        // Those without a sprite slot carry a negative number.
        if (slot >= 0) {
            slots.push_back(slot);
        }
    };
    for (const auto& effect : stage_.effects) {
        take(effect->sprite_slot);
    }
    for (const Reflection& reflection : reflections_) {
        take(reflection.sprite_slot);
    }
    for (const auto& picture : pics) {
        take(picture->sprite_slot);
    }
    return slots;
}

// Finds a slot but does not reserve it: until the caller has put it into an effect, a reflection
// or a picture, the next call may return the same one. Gives -1 when all are taken. The weather
// keeps its own slots, so it is asked separately.
int Gen3ObjectSprites::effect_slot(bool from_top) const {
    const std::vector<int> taken = taken_slots();
    for (int i = 0; i <= LAST_FREE_SLOT - FIRST_FREE_SLOT; ++i) {
        const int slot = from_top ? LAST_FREE_SLOT - i : FIRST_FREE_SLOT + i;
        if (!is_one_of(slot, taken) && !(weather && weather->holds_sprite_slot(slot))) {
            return slot;
        }
    }
    return -1;
}

void Gen3ObjectSprites::patch(int tag, int slot) {
    const auto& colors = stage_.data.object_palettes().colors;
    // A tag without colours, such as the -1 of a failed lookup, leaves what is in the slot as it
    // was.
    if (const auto found = colors.find(tag); found != colors.end()) {
        stage_.palette->load(found->second,
                             Gen3Palette::OBJ_OFFSET + slot * Gen3Palette::PALETTE_COLORS);
    }
}

/// Of who wears the player's colours or the special ones.
void Gen3ObjectSprites::patch_reflection(const Gen3ObjectGraphics& graphics, int slot) {
    const Gen3ObjectPalettes& palettes = stage_.data.object_palettes();
    const bool special = graphics.palette_slot == Gen3SpriteFormat::SPECIAL_PALETTE;
    patch(reflection_tag(special ? palettes.special_reflections : palettes.player_reflections,
                         graphics.palette_tag, palette_set_),
          slot);
}

void Gen3ObjectSprites::init_palettes(int set) {
    // With links, fewer palettes are reserved, 8 instead of 12, and at most the first 6 of the set
    // are loaded, which leaves more for sprites that allocate theirs.
    const bool links = set == 1 && stage_.group != Gen3Group::FP;
    stage_.palette->clear_tags();
    stage_.palette->reserved_sprite_count = links ? 8 : 12;
    palette_set_ = set;
    special_tag_ = NO_PALETTE_TAG;
    const auto& sets = stage_.data.object_palettes().sets;
    // An unknown set loads nothing, but the tags are cleared and the number is remembered all the
    // same.
    if (set >= 0 && set < static_cast<int>(sets.size())) {
        const std::vector<int>& tags = sets[static_cast<std::size_t>(set)];
        const int slots = std::min<int>(static_cast<int>(tags.size()),
                                        links ? 6 : Gen3SpriteFormat::PALETTES_IN_SET);
        for (int slot = 0; slot < slots; ++slot) {
            patch(tags[static_cast<std::size_t>(slot)], slot);
        }
    }
}

int Gen3ObjectSprites::palette_tag(int slot) const {
    const Gen3ObjectPalettes& palettes = stage_.data.object_palettes();
    // Slots past the set hold the reflection of whoever last loaded the special palette, hence the
    // lookup by special_tag_.
    if (slot >= Gen3SpriteFormat::PALETTES_IN_SET) {
        return reflection_tag(palettes.special_reflections, special_tag_, palette_set_);
    }
    const auto set = static_cast<std::size_t>(palette_set_);
    return set < palettes.sets.size() && slot < static_cast<int>(palettes.sets[set].size())
               ? palettes.sets[set][static_cast<std::size_t>(slot)]
               : -1;
}

void Gen3ObjectSprites::load_palette(const Gen3ObjectGraphics& graphics, bool spawning) {
    const int slot = graphics.palette_slot;
    const bool special = slot == Gen3SpriteFormat::SPECIAL_PALETTE;
    // The other slots got their colours from init_palettes() and are shared by all who use them.
    if (!special && slot != Gen3SpriteFormat::PLAYER_PALETTE) {
        return;
    }
    if (special) {
        special_tag_ = graphics.palette_tag;
    }
    patch(graphics.palette_tag, slot);
    // The special slot changes its wearer, so its reflection is renewed each time; the player's
    // only when it is made.
    if (special || spawning) {
        patch_reflection(graphics, REFLECTION_SLOTS[slot]);
    }
}

int Gen3ObjectSprites::load_effect_palette(const Gen3EffectGraphics& graphics) {
    // Such graphics bring no colours of their own and use a slot that is already filled; a
    // negative one becomes 0.
    if (graphics.palette_tag == Gen3SpriteFormat::NO_TEMPLATE_TAG) {
        return std::max(graphics.palette_slot, 0);
    }
    Gen3Palette& store = *stage_.palette;
    int slot = store.sprite_index(graphics.palette_tag);
    if (slot == Gen3Palette::NO_SLOT) {
        slot = store.alloc_sprite(graphics.palette_tag);
        // Colours are loaded only into a slot that is newly allocated. Later effects with the same
        // tag find it by sprite_index() and share it.
        if (slot != Gen3Palette::NO_SLOT) {
            store.load(graphics.palette,
                       Gen3Palette::OBJ_OFFSET + slot * Gen3Palette::PALETTE_COLORS);
        }
    }
    if (slot != Gen3Palette::NO_SLOT && weather) {
        weather->update_sprite_palette(slot);
    }
    // In THESSOL a slot named by the graphics goes before the one found by tag.
    return stage_.group == Gen3Group::THESSOL && graphics.palette_slot >= 0 ? graphics.palette_slot
                                                                            : slot % 16;
}

void Gen3ObjectSprites::free_effect_palette(int palette) {
    const auto uses = [=](const auto& sprite) { return sprite->palette == palette; };
    // Palettes are shared, so one is freed only when no effect, picture or weather draws with it.
    // The effect that ends must be out of its list before this call, or it counts as a user
    // itself.
    if (std::ranges::none_of(stage_.effects, uses) && std::ranges::none_of(pics, uses) &&
        !(weather && weather->draws_with_palette(palette))) {
        stage_.palette->free_sprite(palette);
    }
}

int Gen3ObjectSprites::reflection_slot(const Gen3Object& object) {
    // Several slots share a reflection: 2 and 6 both lead to 6. The mask keeps the index within
    // the 16 entries.
    return REFLECTION_SLOTS[object.palette_num & 15];
}

void Gen3ObjectSprites::start_reflection(const Gen3Object& object, bool still) {
    const int sprite_slot = effect_slot(false);
    if (sprite_slot < 0) {
        return;
    }
    const Gen3ObjectGraphics& graphics = stage_.graphics_of(object);
    int bridge = 0;
    if (!graphics.fixed_reflection_palette) {
        // The cell that the object is leaving goes before the one it is entering. Graphics with a
        // fixed reflection palette ignore bridges altogether.
        bridge = bridge_type(object.previous_behavior, stage_.group);
        bridge = bridge != 0 ? bridge : bridge_type(object.current_behavior, stage_.group);
    }
    // A higher bridge puts the reflection further down: types 1, 2 and 3 give 12, 28 and 44
    // pixels.
    reflections_.push_back({stage_.slot_of(object), object.local_id, sprite_slot, still,
                            bridge == 0 ? 0 : 12 + 16 * (bridge - 1)});
    // The reflection is there by now; only its colours are left alone.
    if (graphics.reflection_palette_tag == NO_PALETTE_TAG) {
        return;
    }
    const int slot = reflection_slot(object);
    if (bridge != 0) {
        patch(graphics.reflection_palette_tag, slot);
    } else if (graphics.palette_slot == Gen3SpriteFormat::PLAYER_PALETTE ||
               graphics.palette_slot == Gen3SpriteFormat::SPECIAL_PALETTE) {
        // The object's own colours go in first and remain if no reflection is listed for its tag
        // in this set.
        patch(graphics.palette_tag, slot);
        if (graphics.palette_slot == Gen3SpriteFormat::SPECIAL_PALETTE) {
            special_tag_ = graphics.palette_tag;
        }
        patch_reflection(graphics, slot);
    } else {
        // Puts back the colours of the set, which a reflection under a bridge may have replaced in
        // this slot.
        patch(palette_tag(slot), slot);
    }
    // Comes after the patches, so that the weather works on the colours just loaded.
    if (weather) {
        weather->update_sprite_palette(slot);
    }
}

void Gen3ObjectSprites::step_reflections() {
    std::erase_if(reflections_, [this](const Reflection& reflection) {
        const Gen3Object& object = stage_.objects[static_cast<std::size_t>(reflection.object)];
        // The slot may have gone to another object in the meantime, so the local id has to match
        // too.
        return !object.active || !object.has_reflection || object.local_id != reflection.local_id;
    });
    // One animation serves all reflections, so it advances once per call, however many there are.
    wobble_.animate();
}

bool Gen3ObjectSprites::field_effect_off_screen(const Gen3EffectSprite& effect) const {
    const Size size = effect.graphics ? effect.graphics->size : Size();
    const Point corner = signed16(effect.position + stage_.camera->sprite_coord_offset() -
                                  Point{size.width / 2, size.height / 2});
    // Only a quarter of the size counts on the left and at the top, so effects vanish sooner there
    // than objects do: one 16 wide is still on screen at x = -20 and off at -21.
    return corner.x >= SCREEN_WIDTH + MARGIN || corner.x + size.width / 4 < -MARGIN ||
           corner.y >= SCREEN_HEIGHT + MARGIN || corner.y + size.height / 4 < -MARGIN;
}

void Gen3ObjectSprites::update_field_effect(Gen3EffectSprite& effect) {
    const int number = effect.request.effect;
    const Size size = effect.graphics ? effect.graphics->size : Size();
    if (effect.follow && effect.kind == Gen3EffectSprite::Kind::MAP_EFFECT) { // grass stays behind
        // If the object is gone, the effect stays where it was last.
        if (const Gen3Object* const object =
                stage_.by_identity(effect.request.local_id, effect.request.map)) {
            follow(effect, *object);
        }
    }
    effect.invisible =
        field_effect_off_screen(effect) || (effect.invisible && is_one_of(number, STAYS_INVISIBLE));
    // These keep the subpriority they have, for instance the one that follow() has just given
    // them.
    if (effect.elevation < 0 || number == Gen3Effect::SHORT_GRASS) {
        return;
    }
    const int bottom = effect.position.y + size.height / 2;
    // In the first step of its animation tall grass lies 4 further back.
    const bool rustles = number == Gen3Effect::TALL_GRASS && effect.anim.cmd_index() == 0;
    effect.subpriority = subpriority_at(bottom + stage_.camera->sprite_coord_offset().y,
                                        effect.elevation, rustles ? 4 : 0);
    if (number == Gen3Effect::TALL_GRASS || number == Gen3Effect::LONG_GRASS) {
        // Needs the fresh subpriority from above, which it may raise. As that is worked out anew
        // in each call, the raises do not add up.
        hide_behind_objects(effect, size);
    }
}

void Gen3ObjectSprites::follow(Gen3EffectSprite& effect, const Gen3Object& object) const {
    const int number = effect.request.effect;
    // Measured from the middle of the object: 8 pixels below it for one 32 high, none for one 16
    // high.
    const int below = number == Gen3Effect::HOT_SPRING
                          ? stage_.graphics_of(object).size.height / 2 - 8
                          : effect.y_offset;
    effect.position = signed16(stage_.linked_sprite_position(object) + Point{0, below});
    // The animation starts again only if the object has moved and the last run is over, so a
    // steady walk does not cut it short.
    if (number == Gen3Effect::SAND_PILE && effect.position != effect.last_position) {
        effect.last_position = effect.position;
        if (effect.anim.ended()) {
            effect.anim.start(0);
        }
    }
    if (number != Gen3Effect::PUDDLE_SPLASH) {
        // One less puts the hot spring just in front of its object; the others share the object's
        // value.
        effect.subpriority = Byte(object.subpriority - (number == Gen3Effect::HOT_SPRING ? 1 : 0));
    }
}

/// Grass lies behind the first object that stands in it.
void Gen3ObjectSprites::hide_behind_objects(Gen3EffectSprite& grass, Size size) const {
    const int left = grass.position.x - size.width / 2, right = left + size.width;
    const int bottom = grass.position.y + size.height / 2;
    for (const Gen3Object& object : stage_.objects) {
        if (!object.active) {
            continue;
        }
        const int height = stage_.graphics_of(object).size.height;
        const Point middle = stage_.linked_sprite_position(object);
        const int top = middle.y - height / 2, reach = bottom - height / 2;
        // The object's middle must lie between the sides of the grass, and the lower edge of the
        // grass between the object's top and bottom. With an object 32 high and that edge at 100,
        // the middle may be at 85 to 115. Grass that is already behind an object is left alone,
        // and the search goes on.
        if (left < middle.x && middle.x < right && top < bottom && middle.y > reach &&
            grass.subpriority <= object.subpriority) {
            grass.subpriority = Byte(object.subpriority + 2);
            return;
        }
    }
}

} // namespace tavrel
