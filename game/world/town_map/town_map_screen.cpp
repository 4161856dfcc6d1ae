#include "game/world/town_map/town_map_screen.h"

#include <algorithm>
#include <numeric>

#include "game/core/handheld.h"
#include "game/core/services.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/graphics/sprite_data.h"
#include "game/data/screens/town_map_data.h"
#include "game/data/world/facility_data.h"
#include "game/gen1/layout/pages.h"
#include "game/gen1/layout/palettes.h"
#include "game/gen2/layout/world/services.h"
#include "game/options/options.h"
#include "game/render/picture/pic_image.h"
#include "game/render/text/font.h"
#include "game/render/world/palettes.h"
#include "game/render/world/sprite_image.h"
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

/// Of the second generation: the first region's lie before the second's. The first one of the one
/// and the last one of the other can always be flown to.
constexpr int LAST_FLYPOINT = 23;

constexpr int ICON = 16;
constexpr Point ICON_ORIGIN{8, 8}, NEST_ORIGIN{4, 4};
constexpr int WALK_FRAMES = 9, NEST_BLINK_FRAMES = 16;
constexpr int GEN1_BIRD_SPRITE = 9;

/// Four tiles that follow one another in a sheet, as a picture of two by two.
PixelBuffer icon_of(const GameData& data, const char* sheet, int first) {
    const TileStrip tiles(data.pictures().tile_indices(sheet));
    PixelBuffer icon(ICON, ICON);
    for (int tile = 0; tile < 4; ++tile) {
        tiles.draw(first + tile, icon, pixels_of_cell({tile % 2, tile / 2}));
    }
    return icon;
}

PixelBuffer sprite_of(const GameData& data, int number, int frame = 0) {
    const auto sprite = data.sprites().overworld_sprite(number);
    return sprite ? SpriteImage::frame(*sprite,
                                       TileStrip(data.sprites().overworld_sprite_indices(number)),
                                       FACING_DOWN, frame)
                  : PixelBuffer(ICON, ICON);
}

} // namespace

std::unique_ptr<TownMapScreen> TownMapScreen::open(const Services& services, const Overworld& world,
                                                   Kind kind) {
    auto page = Gen2TownMapPage::from_data(world.data, services.options.textbox_frame);
    if (!page || world.data.town_map().landmark_count() == 0) {
        return nullptr;
    }
    return std::unique_ptr<TownMapScreen>(
        new TownMapScreen(services, world, kind, std::move(page)));
}

std::unique_ptr<TownMapScreen> TownMapScreen::open_nests(const Services& services,
                                                         const Overworld& world, int species) {
    auto screen = open(services, world, Kind::NEST);
    if (screen) {
        screen->species_ = species;
        screen->show_region(QUESSALY);
    }
    return screen;
}

std::unique_ptr<TownMapScreen> TownMapScreen::open_fly(const Services& services,
                                                       const Overworld& world,
                                                       const FlyRequest& fly) {
    auto screen = open(services, world, Kind::FLY);
    if (screen) {
        screen->list_flypoints(fly);
    }
    return screen && !screen->places_.empty() ? std::move(screen) : nullptr;
}

TownMapScreen::TownMapScreen(const Services& services, const Overworld& world, Kind kind,
                             std::unique_ptr<Gen2TownMapPage> page)
    : HandheldScreen(services.options),
      world_(world),
      kind_(kind),
      page_(std::move(page)),
      player_(landmark_backup(world)) {
    if (kind == Kind::TOWN_MAP || kind == Kind::GEAR_CARD) {
        list_places();
    }
}

// Places

void TownMapScreen::list_places() {
    using namespace Gen2WorldRadio;
    if (world_.gen1) {
        places_ = world_.data.town_map().town_map_order();
        return;
    }
    const bool quenloe = world_.quenloe;
    const int border = durnholt_landmark(quenloe);
    const bool on_ship = player_ == fast_ship_landmark(quenloe);
    region_ = player_ >= border && !(on_ship && kind_ == Kind::GEAR_CARD) ? DURNHOLT : QUESSALY;
    int first = FIRST_LANDMARK, last = border - 1;
    if (region_ == DURNHOLT) {
        first =
            hall_of_fame(*world_.state) ? border : profile_landmark(LANDMARK_FINAL_ROAD, quenloe);
        last = profile_landmark(LANDMARK_ROUTE_28, quenloe);
    }
    places_.resize(static_cast<std::size_t>(last - first + 1));
    std::iota(places_.begin(), places_.end(), first);
    place_ = player_ >= first && player_ <= last ? player_ - first : -1;
}

void TownMapScreen::list_flypoints(const FlyRequest& fly) {
    place_ = 0;
    if (world_.gen1) {
        places_ = fly.visited;
        return;
    }
    const auto visited = [&](int point) { return std::ranges::count(fly.visited, point) > 0; };
    const bool far = fly.in_durnholt && visited(LAST_FLYPOINT);
    region_ = far ? DURNHOLT : QUESSALY;
    const int first = far ? Gen2Layout::DURNHOLT_FLYPOINT : 0,
              last = far ? LAST_FLYPOINT : Gen2Layout::DURNHOLT_FLYPOINT - 1;
    for (int point = first; point <= last; ++point) {
        if (point == 0 || visited(point)) {
            places_.push_back(point);
        }
    }
    place_ = far ? static_cast<int>(places_.size()) - 1 : 0;
}

int TownMapScreen::landmark() const {
    if (place_ < 0 || place_ >= std::ssize(places_)) {
        return player_;
    }
    const int place = places_[static_cast<std::size_t>(place_)];
    if (kind_ != Kind::FLY || world_.gen1) {
        return place;
    }
    const auto flypoint = world_.data.facilities().flypoint(place);
    return flypoint ? flypoint->landmark : 0;
}

void TownMapScreen::show_region(Region region) {
    region_ = region;
    const GameData& data = world_.data;
    nests_ = world_.gen1 ? Gen2WorldEncounter::gen1_nests(data, species_)
                         : Gen2WorldEncounter::nests(data, species_,
                                                     region == DURNHOLT ? "durnholt" : "quessaly",
                                                     world_.state->values().roaming_mons);
    const auto hidden = [&](int nest) {
        const auto place = data.town_map().landmark(nest);
        return !place ||
               (world_.gen1 && (nest == 0 || place->packed == Gen1Layout::TOWN_MAP_SKIP_COORDS));
    };
    std::erase_if(nests_, hidden);
    map_.reset();
    set_objects(Objects::NESTS);
}

// Buttons

bool TownMapScreen::handle_button(Button button) {
    const bool sideways = button == Button::LEFT || button == Button::RIGHT;
    if (button == Button::B) {
        closed(-1);
    } else if (sideways && kind_ == Kind::GEAR_CARD) {
        switched(button);
    } else if (button == Button::A) {
        choose();
    } else if (is_nest_map()) {
        press_on_nests(button);
    } else if (button == Button::UP || button == Button::DOWN) {
        move_cursor(button == Button::UP);
        arrow_pressed_ = button;
        pressed_at_ = frame_;
    }
    return true;
}

void TownMapScreen::choose() {
    if (kind_ == Kind::FLY) {
        const int place = places_[static_cast<std::size_t>(place_)];
        const auto flypoint = world_.data.facilities().flypoint(place);
        closed(world_.gen1 ? place : flypoint ? flypoint->spawn : -1);
    } else if (is_nest_map() || world_.gen1) {
        closed(-1);
    }
}

void TownMapScreen::press_on_nests(Button button) {
    if (world_.gen1) {
        return;
    }
    if (button == Button::SELECT) {
        select_held_ = true;
        const bool at_home =
            Gen2WorldRadio::is_durnholt_landmark(player_, world_.quenloe) == (region_ == DURNHOLT);
        set_objects(at_home ? Objects::PLAYER : Objects::NONE);
    } else if (button == Button::LEFT && region_ == DURNHOLT) {
        show_region(QUESSALY);
    } else if (button == Button::RIGHT && region_ == QUESSALY && hall_of_fame(*world_.state)) {
        show_region(DURNHOLT);
    }
}

void TownMapScreen::release_button(Button button) {
    if (button == Button::SELECT) {
        select_held_ = false;
    }
}

/// The first generation's list begins with the place where the player's story does, wherever he is:
/// from there the first press leads on.
void TownMapScreen::move_cursor(bool up) {
    const int count = static_cast<int>(places_.size());
    if (count > 0) {
        const int from = place_ < 0 && world_.gen1 ? 0 : place_;
        place_ = up ? (from + 1) % count : (std::max(from, 0) + count - 1) % count;
    }
    name_row_cleared_ = true;
    map_.reset();
    set_objects(Objects::NESTS);
}

// Frames

void TownMapScreen::advance_frame() {
    ++frame_;
    if (world_.gen1) {
        constexpr int BLINK = Gen1Layout::TOWN_MAP_BLINK_FRAMES;
        if (kind_ != Kind::FLY) {
            set_objects(frame_ % (2 * BLINK) < BLINK ? Objects::NESTS : Objects::NONE);
        } else if (arrow_pressed_ != Button::NONE &&
                   frame_ - pressed_at_ >= Gen1Layout::TOWN_MAP_FLY_DELAY) {
            arrow_pressed_ = Button::NONE;
            map_.reset();
        }
    } else if (!is_nest_map()) {
        icons_fresh_ = icons_fresh_ && frame_ % WALK_FRAMES != 0;
    } else if (!select_held_ && frame_ % NEST_BLINK_FRAMES == 0) {
        set_objects((frame_ & NEST_BLINK_FRAMES) != 0 ? Objects::NESTS : Objects::NONE);
    }
}

void TownMapScreen::set_objects(Objects objects) {
    icons_fresh_ = icons_fresh_ && objects == objects_ && map_;
    objects_ = objects;
}

// Pictures

void TownMapScreen::show(ScreenHost& host) {
    if (!map_) {
        map_ = share(draw_map());
    }
    if (!icons_fresh_) {
        icons_ = world_.gen1 ? draw_gen1_objects() : draw_objects();
        icons_fresh_ = true;
    }
    host.display({map_});
    for (const Layer& icon : icons_) {
        host.display(icon);
    }
}

Picture TownMapScreen::draw_map() const {
    const GameData& data = world_.data;
    const auto place = data.town_map().landmark(landmark());
    Bytes header = place ? place->codes : Bytes();
    if (is_nest_map()) {
        header = Gen2Font::from_data(&data)->encode(data.creatures().species(species_).name +
                                                    (world_.gen1 ? "'s NEST" : "'S NEST"));
    }
    const Bytes region = data.town_map().town_map_region(
        region_ == DURNHOLT || world_.gen1 ? "durnholt" : "quessaly");
    if (world_.gen1) {
        const CellMap map = page_->gen1_map(kind_, region, header,
                                            {.row_cleared = name_row_cleared_,
                                             .arrow_hidden = arrow_pressed_ == Button::UP     ? 0
                                                             : arrow_pressed_ == Button::DOWN ? 1
                                                                                              : -1,
                                             .area_unknown = is_nest_map() && nests_.empty()});
        return page_->picture(map, false, kind_);
    }
    const Gen2WorldState& state = *world_.state;
    const GearCards cards{state.is_engine_flag_active(ENGINE_MAP_CARD),
                          state.is_engine_flag_active(ENGINE_PHONE_CARD),
                          state.is_engine_flag_active(ENGINE_RADIO_CARD)};
    return page_->picture(page_->map(kind_, region, header, cards), world_.player.female, kind_);
}

void TownMapScreen::add_icon(std::vector<Layer>& into, const PixelBuffer& shades, int landmark,
                             Point origin, const Palette& colors) const {
    if (const auto place = world_.data.town_map().landmark(landmark)) {
        into.push_back({share(Gen2PicImage::from_indices(shades, colors, true)),
                        static_cast<double>(place->x - origin.x),
                        static_cast<double>(place->y - origin.y)});
    }
}

PixelBuffer TownMapScreen::player_icon() const {
    constexpr int STEPS = 4;
    const int step = is_nest_map() ? 0 : frame_ / WALK_FRAMES % STEPS;
    if (player_ == Gen2WorldRadio::fast_ship_landmark(world_.quenloe)) {
        const PixelBuffer ship = icon_of(world_.data, "fast_ship", step % 2 != 0 ? 4 : 0);
        return step == STEPS - 1 ? Gen2PicImage::x_flipped_indices(ship) : ship;
    }
    return sprite_of(world_.data, Gen2WorldSprite::player_normal_sprite(world_.player.female),
                     step);
}

std::vector<Layer> TownMapScreen::draw_objects() const {
    constexpr int CURSOR = 4, ARROW = 0;
    constexpr double ARROW_X = 16, ARROW_Y = 12;
    const GameData& data = world_.data;
    const auto colors = [&](int palette) {
        return data.sprites().overworld_sprite_palette(palette, map_time_of_day(world_));
    };
    std::vector<Layer> icons;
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
    add_icon(icons, icon_of(data, "vellgear_sprites", CURSOR), landmark(), ICON_ORIGIN, colors(0));
    add_icon(icons, player_icon(), player_, ICON_ORIGIN, colors(0));
    if (kind_ == Kind::GEAR_CARD) {
        icons.push_back({share(Gen2PicImage::from_indices(icon_of(data, "vellgear_sprites", ARROW),
                                                          colors(0), true)),
                         ARROW_X, ARROW_Y});
    }
    return icons;
}

std::vector<Layer> TownMapScreen::draw_gen1_objects() const {
    const GameData& data = world_.data;
    const Palette colors = Gen2WorldPalette::gen1_object_colors(
        data.tilesets().world_palette(Gen1Layout::PAL_TOWNMAP));
    std::vector<Layer> icons;
    if (kind_ == Kind::FLY) {
        add_icon(icons, sprite_of(data, GEN1_BIRD_SPRITE), landmark(), ICON_ORIGIN, colors);
    } else if (objects_ == Objects::NESTS && is_nest_map()) {
        PixelBuffer nest(TILE, TILE);
        TileStrip(data.pictures().tile_indices("town_map_nest")).draw(0, nest, {});
        for (const int place : nests_) {
            add_icon(icons, nest, place, Gen1Layout::TOWN_MAP_NEST_ORIGIN, colors);
        }
    } else if (objects_ == Objects::NESTS) {
        add_icon(icons, icon_of(data, "town_map_cursor", 0), landmark(), ICON_ORIGIN, colors);
    }
    add_icon(icons, sprite_of(data, Gen2WorldSprite::SPRITE_PLAYER), player_, ICON_ORIGIN, colors);
    return icons;
}

} // namespace tavrel
