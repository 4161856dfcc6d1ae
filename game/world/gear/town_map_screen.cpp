/*
 * Opens and runs the region map, be it the town map, a gear card, the nests of a species or the
 * choice of a flight. The open functions take the subclass of the cartridge's generation and let
 * it fill the list of places, flypoints or nests before the screen is handed out. Buttons move an
 * index through that list or fire the signals. Drawing waits for show, which keeps the map picture
 * and the icons until a change drops them, so whatever alters the view must reset map_ or pass
 * through set_objects.
 */
#include "game/world/gear/town_map_screen.h"

#include <algorithm>

#include "game/core/handheld.h"
#include "game/core/services.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/graphics/sprite_data.h"
#include "game/data/screens/town_map_data.h"
#include "game/options/options.h"
#include "game/render/picture/pic_image.h"
#include "game/render/text/font.h"
#include "game/render/world/sprite_image.h"
#include "game/rom/rom_registry.h"
#include "game/world/gear/gen1_town_map.h"
#include "game/world/gear/gen2_town_map.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/overworld/overworld.h"

namespace tavrel {

namespace {

constexpr int ICON = 16;

} // namespace

std::unique_ptr<TownMapScreen> TownMapScreen::open(const Services& services, const Overworld& world,
                                                   Kind kind) {
    auto page = Gen2TownMapPage::from_data(world.data, services.options.textbox_frame);
    if (!page || world.data.town_map().landmark_count() == 0) {
        return nullptr;
    }
    std::unique_ptr<TownMapScreen> screen;
    if (world.data.generation() == RomRegistry::GEN1) {
        screen = std::make_unique<Gen1TownMap>(services, world, kind, std::move(page));
    } else {
        screen = std::make_unique<Gen2TownMap>(services, world, kind, std::move(page));
    }
    // Filled after construction, because a virtual call from the base constructor would not reach
    // the subclass. Nest and flight maps get their lists from their own openers, once the species
    // or the request is known.
    if (kind == Kind::TOWN_MAP || kind == Kind::GEAR_CARD) {
        screen->list_places();
    }
    return screen;
}

std::unique_ptr<TownMapScreen> TownMapScreen::open_nests(const Services& services,
                                                         const Overworld& world, int species) {
    auto screen = open(services, world, Kind::NEST);
    if (screen) {
        // Must come before find_nests, which takes no argument and can learn the species from this
        // member alone.
        screen->species_ = species;
        screen->find_nests();
    }
    return screen;
}

std::unique_ptr<TownMapScreen> TownMapScreen::open_fly(const Services& services,
                                                       const Overworld& world,
                                                       const FlyRequest& fly) {
    auto screen = open(services, world, Kind::FLY);
    if (screen) {
        screen->place_ = 0;
        screen->list_flypoints(fly);
    }
    // An empty list gives null, so choose() can index places_ with place_ unchecked.
    return screen && !screen->places_.empty() ? std::move(screen) : nullptr;
}

TownMapScreen::TownMapScreen(const Services& services, const Overworld& world, Kind kind,
                             std::unique_ptr<Gen2TownMapPage> page)
    : HandheldScreen(services.options),
      world_(world),
      kind_(kind),
      page_(std::move(page)),
      player_(landmark_backup(world)) {}

// Both -1 and an index past the end fall back to the player's landmark. Entries go through
// landmark_of, since a list may hold flypoints instead of landmarks.
int TownMapScreen::landmark() const {
    return place_ < 0 || place_ >= std::ssize(places_)
               ? player_
               : landmark_of(places_[static_cast<std::size_t>(place_)]);
}

void TownMapScreen::show_nests(std::vector<int> nests) {
    nests_ = std::move(nests);
    std::erase_if(nests_, [this](int nest) { return !world_.data.town_map().landmark(nest); });
    // Reset before set_objects, which then sees no map and marks the icons stale even if nests
    // were already shown.
    map_.reset();
    set_objects(Objects::NESTS);
}

// Buttons

bool TownMapScreen::handle_button(Button button) {
    const bool sideways = button == Button::LEFT || button == Button::RIGHT;
    // The order of these tests decides: B closes every kind of map, and A is taken before a nest
    // map gets its turn, so press_on_nests receives neither. True is returned even for a button
    // that did nothing.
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
    }
    return true;
}

void TownMapScreen::choose() {
    if (kind_ == Kind::FLY) {
        closed(destination_of(places_[static_cast<std::size_t>(place_)]));
    } else if (leaves_with_a()) {
        closed(-1);
    }
}

void TownMapScreen::move_cursor(bool up) {
    const int count = static_cast<int>(places_.size());
    if (count > 0) {
        // With 5 places UP leads from 4 to 0, and from -1 to 0. DOWN from -1 gives (0 + 4) % 5 =
        // 4, the last place; without the max it would land on 3.
        place_ = up ? (place_ + 1) % count : (std::max(place_, 0) + count - 1) % count;
    }
    map_.reset();
    set_objects(Objects::NESTS);
}

void TownMapScreen::set_objects(Objects objects) {
    // Icons stay fresh only if they were, the same objects are wanted and the map still stands.
    icons_fresh_ = icons_fresh_ && objects == objects_ && map_;
    objects_ = objects;
}

// Pictures

void TownMapScreen::show(ScreenHost& host) {
    if (!map_) {
        map_ = share(draw_map());
    }
    if (!icons_fresh_) {
        icons_ = draw_objects();
        icons_fresh_ = true;
    }
    host.display({map_});
    for (const Layer& icon : icons_) {
        host.display(icon);
    }
}

Bytes TownMapScreen::header(std::string_view nest) const {
    if (is_nest_map()) {
        // A species name is plain text and must be encoded, while a landmark already carries its
        // codes.
        return Gen2Font::from_data(&world_.data)
            ->encode(world_.data.creatures().species(species_).name + std::string(nest));
    }
    const auto place = world_.data.town_map().landmark(landmark());
    return place ? place->codes : Bytes();
}

PixelBuffer TownMapScreen::icon(const char* sheet, int first) const {
    const TileStrip tiles(world_.data.pictures().tile_indices(sheet));
    PixelBuffer icon(ICON, ICON);
    for (int tile = 0; tile < 4; ++tile) {
        // The tiles run left to right, then down: first + 1 lies at the top right, first + 2 at
        // the bottom left.
        tiles.draw(first + tile, icon, pixels_of_cell({tile % 2, tile / 2}));
    }
    return icon;
}

PixelBuffer TownMapScreen::sprite(int number, int frame) const {
    const SpriteData& sprites = world_.data.sprites();
    const auto sprite = sprites.overworld_sprite(number);
    // A number without a sprite yields a blank icon of the usual size, so callers need no check.
    return sprite ? SpriteImage::frame(*sprite, TileStrip(sprites.overworld_sprite_indices(number)),
                                       FACING_DOWN, frame)
                  : PixelBuffer(ICON, ICON);
}

void TownMapScreen::add_icon(std::vector<Layer>& into, const PixelBuffer& shades, int landmark,
                             Point origin, const Palette& colors) const {
    // A landmark the map data lacks adds nothing. With an origin of {8, 8}, a place at {40, 60}
    // puts the icon at {32, 52}.
    if (const auto place = world_.data.town_map().landmark(landmark)) {
        into.push_back({share(Gen2PicImage::from_indices(shades, colors, true)),
                        static_cast<double>(place->x - origin.x),
                        static_cast<double>(place->y - origin.y)});
    }
}

} // namespace tavrel
