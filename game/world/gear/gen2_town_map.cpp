/*
 * Fills in the second generation's side of the shared town map screen, for the gear's map card,
 * flights and nests. The listing methods choose a region and the places in it; later steps, among
 * them the map picture and the search for nests, depend on region_. advance_frame drives the
 * walking icon, the blinking nests and the delayed closing, while holding SELECT on a nest map
 * stops the blinking and shows the player instead.
 */
#include "game/world/gear/gen2_town_map.h"

#include <algorithm>
#include <numeric>

#include "game/core/handheld.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/graphics/sprite_data.h"
#include "game/data/screens/town_map_data.h"
#include "game/data/world/facility_data.h"
#include "game/data/world/sound_data.h"
#include "game/gen2/layout/world/services.h"
#include "game/render/picture/pic_image.h"
#include "game/world/overworld/maps/escapes.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/overworld/overworld.h"
#include "game/world/phone/radio_stations.h"
#include "game/world/rules/encounters/wild_encounters.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/progress.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

/// As the third edition numbers them. Until the hall of fame only the end of the second region is
/// on the map.
constexpr int FIRST_LANDMARK = 1, LANDMARK_FINAL_ROAD = 88, LANDMARK_ROUTE_28 = 94;

/// The first region's lie before the second's. The first one of the one and the last one of the
/// other can always be flown to.
constexpr int LAST_FLYPOINT = 23;

// Nests use an origin of their own, while the other icons placed on landmarks here use
// ICON_ORIGIN.
constexpr Point NEST_ORIGIN{4, 4};
// NEST_BLINK_FRAMES has to be a power of two, because advance_frame also uses it as a bit mask on
// frame_.
constexpr int WALK_FRAMES = 9, NEST_BLINK_FRAMES = 16;

} // namespace

// Places

void Gen2TownMap::list_places() {
    using namespace Gen2WorldRadio;
    const bool quenloe = world_.quenloe;
    const int border = durnholt_landmark(quenloe);
    const bool on_ship = player_ == fast_ship_landmark(quenloe);
    // The player's landmark decides the region, with one exception: aboard the ship the gear card
    // shows the first region although the landmark may lie past the border.
    region_ = player_ >= border && !(on_ship && kind_ == Kind::GEAR_CARD) ? DURNHOLT : QUESSALY;
    int first = FIRST_LANDMARK, last = border - 1;
    if (region_ == DURNHOLT) {
        // Both ends go through profile_landmark, since the constants are numbered for one edition
        // and border already fits the one in play.
        first =
            hall_of_fame(*world_.state) ? border : profile_landmark(LANDMARK_FINAL_ROAD, quenloe);
        last = profile_landmark(LANDMARK_ROUTE_28, quenloe);
    }
    // Both ends belong to the list, hence the one added: 88 to 94 makes seven places.
    places_.resize(static_cast<std::size_t>(last - first + 1));
    std::iota(places_.begin(), places_.end(), first);
    // place_ is an index and not a landmark: with first at 88, a player at 90 gets 2. Outside the
    // range it is -1, as in the second region before the hall of fame when he stands ahead of its
    // listed end.
    place_ = player_ >= first && player_ <= last ? player_ - first : -1;
}

void Gen2TownMap::list_flypoints(const FlyRequest& fly) {
    const auto visited = [&](int point) { return std::ranges::count(fly.visited, point) > 0; };
    // Being in the second region is not enough. Unless its last flypoint has been visited, the
    // first region is offered.
    const bool far = fly.in_durnholt && visited(LAST_FLYPOINT);
    region_ = far ? DURNHOLT : QUESSALY;
    const int first = far ? Gen2Layout::DURNHOLT_FLYPOINT : 0,
              last = far ? LAST_FLYPOINT : Gen2Layout::DURNHOLT_FLYPOINT - 1;
    for (int point = first; point <= last; ++point) {
        // Point 0 is listed without a visit, and the far list is sure to hold its last point
        // because far requires it. Neither list can be empty, so place_ below is a valid index.
        if (point == 0 || visited(point)) {
            places_.push_back(point);
        }
    }
    place_ = far ? static_cast<int>(places_.size()) - 1 : 0;
}

int Gen2TownMap::landmark_of(int place) const {
    // For a flight the places are flypoint numbers and have to be looked up; on the other maps
    // they are landmarks already. An unknown flypoint gives 0.
    if (kind_ != Kind::FLY) {
        return place;
    }
    const auto flypoint = world_.data.facilities().flypoint(place);
    return flypoint ? flypoint->landmark : 0;
}

int Gen2TownMap::destination_of(int place) const {
    const auto flypoint = world_.data.facilities().flypoint(place);
    // The same -1 is sent with closed when the gear card is left by B, where no flight follows.
    return flypoint ? flypoint->spawn : -1;
}

void Gen2TownMap::find_nests() {
    // The search covers the region in view, so it has to be repeated whenever region_ changes.
    show_nests(Gen2WorldEncounter::nests(world_.data, species_, region_name(),
                                         world_.state->values().roaming_mons));
}

// Buttons

bool Gen2TownMap::handle_button(Button button) {
    // B on the gear card closes in two steps: the sound starts here, and advance_frame signals
    // once it has ended. Until then the buttons are swallowed.
    if (!closing_ && kind_ == Kind::GEAR_CARD && button == Button::B) {
        sound_.play(world_.data.sounds().effect(Gen2Sfx::SFX_READ_TEXT_2));
        closing_.emplace();
    }
    return closing_ || TownMapScreen::handle_button(button);
}

void Gen2TownMap::press_on_nests(Button button) {
    if (button == Button::SELECT) {
        select_held_ = true;
    } else if (button == Button::LEFT && region_ == DURNHOLT) {
        // region_ must change before find_nests, which reads the region's name.
        region_ = QUESSALY;
        find_nests();
    } else if (button == Button::RIGHT && region_ == QUESSALY && hall_of_fame(*world_.state)) {
        region_ = DURNHOLT;
        find_nests();
    }
    // This runs after a possible change of region, so while SELECT is held the icon comes and goes
    // with the region in view.
    if (select_held_) {
        // Two truths are compared: a player in the first region with that region in view gives
        // false == false, and he is shown.
        const bool at_home =
            Gen2WorldRadio::is_durnholt_landmark(player_, world_.quenloe) == (region_ == DURNHOLT);
        set_objects(at_home ? Objects::PLAYER : Objects::NONE);
    }
}

void Gen2TownMap::release_button(Button button) {
    if (button == Button::SELECT) {
        // The objects are left as they are; the blinking takes over at the next multiple of
        // NEST_BLINK_FRAMES.
        select_held_ = false;
    }
}

void Gen2TownMap::advance_frame() {
    if (closing_ && !sound_.still_waiting(*closing_)) {
        closing_.reset();
        // closed is followed by a return, so nothing here is used after the owner has been told.
        closed(-1);
        return;
    }
    ++frame_;
    if (!is_nest_map()) {
        // On every ninth frame the icons become stale and are drawn again with the next walking
        // step.
        icons_fresh_ = icons_fresh_ && frame_ % WALK_FRAMES != 0;
    } else if (!select_held_ && frame_ % NEST_BLINK_FRAMES == 0) {
        // The bit flips at each multiple of 16: frame 16 shows the nests, 32 hides them, 48 shows
        // them again.
        set_objects((frame_ & NEST_BLINK_FRAMES) != 0 ? Objects::NESTS : Objects::NONE);
    }
}

// Pictures

Picture Gen2TownMap::draw_map() const {
    const Gen2WorldState& state = *world_.state;
    // The order is map, phone, radio, as GearCards is filled by position.
    const GearCards cards{state.is_engine_flag_active(ENGINE_MAP_CARD),
                          state.is_engine_flag_active(ENGINE_PHONE_CARD),
                          state.is_engine_flag_active(ENGINE_RADIO_CARD)};
    const Bytes region = world_.data.town_map().town_map_region(region_name());
    return page_->picture(page_->map(kind_, region, header("'S NEST"), cards), world_.player.female,
                          kind_);
}

PixelBuffer Gen2TownMap::player_icon() const {
    constexpr int STEPS = 4;
    // Each step lasts nine frames and four make a cycle: frames 9 to 17 give step 1, and frame 36
    // is back at 0. On a nest map the player stands still.
    const int step = is_nest_map() ? 0 : frame_ / WALK_FRAMES % STEPS;
    if (player_ == Gen2WorldRadio::fast_ship_landmark(world_.quenloe)) {
        // Steps 0 to 3 use tiles 0, 4, 0 and 4, and the last is mirrored, so the ship rocks to
        // both sides with two drawings.
        const PixelBuffer ship = icon("fast_ship", step % 2 != 0 ? 4 : 0);
        return step == STEPS - 1 ? Gen2PicImage::x_flipped_indices(ship) : ship;
    }
    return sprite(Gen2WorldSprite::player_normal_sprite(world_.player.female), step);
}

std::vector<Layer> Gen2TownMap::draw_objects() const {
    constexpr int CURSOR = 4, ARROW = 0;
    constexpr double ARROW_X = 16, ARROW_Y = 12;
    const GameData& data = world_.data;
    const auto colors = [&](int palette) {
        return data.sprites().overworld_sprite_palette(palette, map_time_of_day(world_));
    };
    std::vector<Layer> icons;
    // A nest map shows either the player or the nests, and it has no cursor, so it returns before
    // the icons of the other maps.
    if (is_nest_map()) {
        if (objects_ == Objects::PLAYER) {
            add_icon(icons, player_icon(), player_, ICON_ORIGIN, colors(world_.player.female));
        } else if (objects_ == Objects::NESTS) {
            PixelBuffer nest(TILE, TILE);
            TileStrip(data.pictures().tile_indices("dex_nest_icon")).draw(0, nest, {});
            for (const int place : nests_) {
                add_icon(icons, nest, place, NEST_ORIGIN, colors(0));
            }
        }
        return icons;
    }
    add_icon(icons, icon("vellgear_sprites", CURSOR), landmark(), ICON_ORIGIN, colors(0));
    const bool on_ship = player_ == Gen2WorldRadio::fast_ship_landmark(world_.quenloe);
    // The ship keeps palette 0 whoever is aboard; on foot the player's palette depends on female.
    add_icon(icons, player_icon(), player_, ICON_ORIGIN,
             colors(world_.player.female && !on_ship ? 1 : 0));
    // The arrow stands where GearScreen would put it: 16 pixels per card, and the map is card 1.
    if (kind_ == Kind::GEAR_CARD) {
        icons.push_back(
            {share(Gen2PicImage::from_indices(icon("vellgear_sprites", ARROW), colors(0), true)),
             ARROW_X, ARROW_Y});
    }
    return icons;
}

} // namespace tavrel
