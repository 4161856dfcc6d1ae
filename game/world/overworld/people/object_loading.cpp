/*
 * Builds the objects of the current map and of the maps around it from their event rows. A row's
 * sprite number is first resolved, then turned into a picture, and what scripts changed is laid
 * over the row from object_overrides. Who is there is left to set_object_time and
 * show_connected_objects, which must run once the lists are filled. Objects of the current map are
 * matched by row number, both with their overrides and with their former selves.
 */
#include "game/world/overworld/people/object_loading.h"

#include <utility>

#include "game/data/game_data.h"
#include "game/data/graphics/sprite_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/world/overworld/ground/placements.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/people/object_clock.h"
#include "game/world/state/world_state.h"

namespace tavrel {
namespace {

constexpr int SPRITE_DAY_CARE_MON_1 = 224, SPRITE_DAY_CARE_MON_2 = 225, VARIABLE_SPRITE_BASE = 240;

constexpr bool is_day_care_sprite(int sprite) {
    return sprite == SPRITE_DAY_CARE_MON_1 || sprite == SPRITE_DAY_CARE_MON_2;
}

/// Who a day-care sprite stands for, 0 for nobody.
int day_care_species(const Overworld& world, int sprite) {
    // Any sprite but the first day-care one reads the second place, so callers ask
    // is_day_care_sprite first.
    const auto& mon = world.state->values().day_care_mons[sprite == SPRITE_DAY_CARE_MON_1 ? 0 : 1];
    return mon ? mon->species : 0;
}

std::optional<Gen2WorldSprite> picture_of(const Overworld& world, int sprite) {
    const SpriteData& sprites = world.data.sprites();
    // An icon of 0 or less means the number has no icon, and the ordinary overworld sprite is
    // taken.
    const int icon = is_day_care_sprite(sprite)
                         ? sprites.mon_menu_icon(day_care_species(world, sprite))
                         : Gen2WorldSprite::mon_icon_for_sprite(sprite);
    return icon > 0 ? sprites.overworld_icon(icon) : sprites.overworld_sprite(sprite);
}

Gen2WorldObject object_from_event(const Overworld& world, int index, ObjectEvent event) {
    event.sprite = resolved_sprite(world, event.sprite);
    return Gen2WorldObject::from_event(index, event, picture_of(world, event.sprite));
}

template <typename Value>
void apply_override(const std::map<ObjectKey, Value>& overrides, const ObjectKey& key,
                    Value& place) {
    if (const auto found = overrides.find(key); found != overrides.end()) {
        place = found->second;
    }
}

} // namespace

void load_objects(Overworld& world, bool carry) {
    // The old list is moved out rather than cleared, because carry still reads from it while the
    // new one grows.
    const std::vector<Gen2WorldObject> previous = std::exchange(world.objects, {});
    if (!carry) {
        *world.player_object = {};
    }
    const std::vector<ObjectEvent>& events = world.map->events.objects;
    world.objects.reserve(events.size());
    for (std::size_t row = 0; row < events.size(); ++row) {
        const ObjectKey key{world.map->id(), static_cast<int>(row)};
        ObjectEvent event = events[row];
        // The sprite has to change before the object is made, since its picture is chosen from the
        // event. Cell and facing go onto the finished object, over what the row gave it.
        apply_override(world.object_overrides.sprites, key, event.sprite);
        Gen2WorldObject object = object_from_event(world, key.index, std::move(event));
        apply_override(world.object_overrides.cells, key, object.cell);
        apply_override(world.object_overrides.facings, key, object.facing);
        if (carry && row < previous.size()) {
            object.carry_presentation_from(previous[row]);
            // A carried object keeps its old flag_hidden, so a flag that changed meanwhile takes
            // effect only when load_object_masks runs.
            object.flag_hidden = previous[row].flag_hidden;
        } else {
            object.flag_hidden = object.masked_hidden(*world.state);
        }
        world.objects.push_back(std::move(object));
    }
    set_object_time(world, world.object_hour, world.object_time_of_day);
}

bool set_object_sprite(Overworld& world, int index, int sprite) {
    // Both numbers are checked before anything is written, so a refused call leaves no override
    // behind.
    if (index < 0 || index >= std::ssize(world.objects) || sprite <= 0) {
        return false;
    }
    world.object_overrides.sprites[{world.map->id(), index}] = sprite;
    world.objects[index].event.sprite = sprite;
    world.objects[index].sprite = picture_of(world, sprite);
    set_object_time(world, world.object_hour, world.object_time_of_day);
    return true;
}

const std::vector<ConnectedObject>& connected_map_objects(Overworld& world) {
    ConnectedObjects& connected = world.connected;
    // Sets the mark and tests its old value in one go: the first call builds the list, later ones
    // return it as long as built stays set.
    if (std::exchange(connected.built, true)) {
        return connected.objects;
    }
    for (const MapPlacement& placement : map_placements(world)) {
        const std::vector<ObjectEvent>& events = placement.map->events.objects;
        for (std::size_t row = 0; row < events.size(); ++row) {
            Gen2WorldObject object = object_from_event(world, static_cast<int>(row), events[row]);
            // Rows without a picture are left out, so a place in this list need not be the row
            // number.
            if (object.sprite) {
                // The origin counts in blocks, objects stand on cells, hence the factor.
                connected.objects.push_back(
                    {std::move(object), placement.origin * Gen2WorldMap::BLOCK_CELLS});
            }
        }
    }
    show_connected_objects(world);
    return connected.objects;
}

int resolved_sprite(const Overworld& world, int sprite) {
    // A number may lead to another one, but not for ever.
    for (int round = 0; round < 4; ++round) {
        // Must come before the range test: 224 and 225 lie below 240 and would otherwise be
        // returned even with nobody in the day care.
        if (is_day_care_sprite(sprite)) {
            return day_care_species(world, sprite) > 0 ? sprite : Gen2WorldSprite::SPRITE_PLAYER;
        }
        if (sprite < VARIABLE_SPRITE_BASE) {
            return sprite;
        }
        // If 240 leads to 241 and 241 back to 240, the loop ends after four lookups with the
        // player's sprite. What the fourth lookup gives is not examined any more, so a chain may
        // have at most three links.
        sprite = world.state->values().variable_sprites.of(sprite);
        if (sprite == 0) {
            break;
        }
    }
    return Gen2WorldSprite::SPRITE_PLAYER;
}

} // namespace tavrel
