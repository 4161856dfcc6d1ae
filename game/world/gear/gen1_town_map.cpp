/*
 * Fills in what the first generation does differently on the shared town map screen: which places
 * the cursor visits, which nests count, how things blink and what is drawn. advance_frame keeps
 * the timing in frame_ and chooses the visible objects, and the drawing methods read that state
 * without changing it. For a flight the blinking is replaced by an arrow that vanishes for a
 * moment after each press.
 */
#include "game/world/gear/gen1_town_map.h"

#include <algorithm>

#include "game/core/handheld.h"
#include "game/data/game_data.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/graphics/palettes.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/records/gen2_world_sprite.h"
#include "game/data/screens/town_map_data.h"
#include "game/gen1/layout/field_rules.h"
#include "game/gen1/layout/pages.h"
#include "game/gen1/layout/palettes.h"
#include "game/world/overworld/maps/escapes.h"
#include "game/world/overworld/overworld.h"
#include "game/world/rules/encounters/wild_encounters.h"

namespace tavrel {

void Gen1TownMap::list_places() {
    places_ = world_.data.town_map().town_map_order();
}

void Gen1TownMap::list_flypoints(const FlyRequest& fly) {
    places_ = fly.visited;
    // The request marks unvisited towns within the list. Without those entries the cursor steps
    // from one visited town to the next in the same order.
    std::erase(places_, Gen1Layout::TOWN_MAP_NOT_VISITED);
}

void Gen1TownMap::find_nests() {
    const TownMapData& map = world_.data.town_map();
    std::vector<int> nests = Gen2WorldEncounter::gen1_nests(world_.data, species_);
    std::erase_if(nests, [&](int nest) {
        const auto place = map.landmark(nest);
        // Nest 0 and places with the skip coordinates are dropped. A nest whose landmark has no
        // record stays in the list.
        return nest == 0 || (place && place->packed == Gen1Layout::TOWN_MAP_SKIP_COORDS);
    });
    show_nests(std::move(nests));
}

/// The list begins with the place where the player's story does, wherever he is: from there the
/// first press leads on.
void Gen1TownMap::move_cursor(bool up) {
    // A negative place_ means no place is chosen yet; it becomes 0 first, so the step is taken
    // from the start of the list.
    place_ = std::max(place_, 0);
    name_row_cleared_ = true;
    TownMapScreen::move_cursor(up);
    arrow_pressed_ = up ? Button::UP : Button::DOWN;
    // Another press before the delay is over moves this mark, so the wait starts again.
    pressed_at_ = frame_;
}

void Gen1TownMap::advance_frame() {
    constexpr int BLINK = Gen1Layout::TOWN_MAP_BLINK_FRAMES;
    ++frame_;
    if (kind_ != Kind::FLY) {
        // Each cycle lasts two BLINK spans, shown in the first and hidden in the second. On maps
        // without nests Objects::NESTS stands for the blinking cursor.
        set_objects(frame_ % (2 * BLINK) < BLINK ? Objects::NESTS : Objects::NONE);
    } else if (arrow_pressed_ != Button::NONE &&
               frame_ - pressed_at_ >= Gen1Layout::TOWN_MAP_FLY_DELAY) {
        arrow_pressed_ = Button::NONE;
        // The arrows are part of the map picture, so it must be drawn again for the hidden one to
        // return.
        map_.reset();
    }
}

Picture Gen1TownMap::draw_map() const {
    // The hidden arrow is given as an index, 0 for up, 1 for down and -1 for neither. The area is
    // reported unknown when a nest map has no nests left after find_nests.
    const CellMap map = page_->gen1_map(kind_, world_.data.town_map().town_map_region("durnholt"),
                                        header("'s NEST"),
                                        {.row_cleared = name_row_cleared_,
                                         .arrow_hidden = arrow_pressed_ == Button::UP     ? 0
                                                         : arrow_pressed_ == Button::DOWN ? 1
                                                                                          : -1,
                                         .area_unknown = is_nest_map() && nests_.empty()});
    return page_->picture(map, false, kind_);
}

std::vector<Layer> Gen1TownMap::draw_objects() const {
    constexpr int BIRD = 9;
    const GameData& data = world_.data;
    const Palette colors = Gen2WorldPalette::gen1_object_colors(
        data.tilesets().world_palette(Gen1Layout::PAL_TOWNMAP));
    std::vector<Layer> icons;
    if (kind_ == Kind::FLY) {
        add_icon(icons, sprite(BIRD), landmark(), ICON_ORIGIN, colors);
    } else if (objects_ == Objects::NESTS && is_nest_map()) {
        // The nest is drawn into a single tile once and placed again for each landmark.
        PixelBuffer nest(TILE, TILE);
        TileStrip(data.pictures().tile_indices("town_map_nest")).draw(0, nest, {});
        for (const int place : nests_) {
            add_icon(icons, nest, place, Gen1Layout::TOWN_MAP_NEST_ORIGIN, colors);
        }
    } else if (objects_ == Objects::NESTS) {
        add_icon(icons, icon("town_map_cursor", 0), landmark(), ICON_ORIGIN, colors);
    }
    if (!is_nest_map() || !nests_.empty()) { // else a box with words lies there
        // The player is added whatever objects_ says, so he stays visible while the nests or the
        // cursor blink.
        add_icon(icons, sprite(Gen2WorldSprite::SPRITE_PLAYER), player_, ICON_ORIGIN, colors);
    }
    return icons;
}

} // namespace tavrel
