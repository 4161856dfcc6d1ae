/*
 * Checks the town map in its different uses: choosing where to fly, showing nests, standing alone
 * and serving as a card of the gear. The tests open it on the fixture's world and read the
 * landmark, the layers, the pixels or the closed signal.
 */
#include "game/data/game_data.h"
#include "game/data/graphics/sprite_data.h"
#include "game/gen1/layout/field_rules.h"
#include "game/world/gear/town_map_screen.h"
#include "game/world/overworld/maps/escapes.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/overworld/overworld.h"
#include "tests/world/menus/played_menu.h"

namespace tavrel {
namespace {

struct FirstTownMap : PlayedMenu {
    FirstTownMap() : PlayedMenu("tarsel") {}
};

TEST_F(FirstTownMap, AFlightLeadsOnlyWhereThePlayerHasBeen) {
    constexpr int AWAY = Gen1Layout::TOWN_MAP_NOT_VISITED;
    // Places 0 and 2 have been visited, 1 and 3 have not. UP therefore goes from one visited place
    // to the other and then round to the first again, and DOWN goes round the other way.
    const auto map =
        TownMapScreen::open_fly(services.services, api->world(), {.visited = {0, AWAY, 2, AWAY}});
    const int first = map->landmark();
    map->handle_button(Button::UP);
    const int second = map->landmark();
    EXPECT_NE(second, first);
    map->handle_button(Button::UP);
    EXPECT_EQ(map->landmark(), first);
    map->handle_button(Button::DOWN);
    EXPECT_EQ(map->landmark(), second);
}

TEST_F(FirstTownMap, NobodyStandsOverAnUnknownArea) {
    constexpr int NOWHERE = 151;
    const auto nests = TownMapScreen::open_nests(services.services, api->world(), NOWHERE);
    ScreenHost host;
    host.begin({160, 144}, false);
    nests->show(host);
    // One layer is the map alone, with neither nests nor a figure above it.
    EXPECT_EQ(host.frame().layers.size(), 1u);
}

TEST_F(PlayedMenu, AGirlWearsHerOwnColoursOnTheTownMap) {
    const Overworld& world = api->world();
    // Counts the pixels in one colour of a sprite palette. Other parts of the map may have that
    // colour too, so only the change counts. The map is opened anew each time and so takes up the
    // changed player.
    const auto wears = [&](int palette) {
        const Pixel cloth = pixel_of(
            game->sprites().overworld_sprite_palette(palette, map_time_of_day(world)).at(2));
        const Picture look =
            flatten(TownMapScreen::open(services.services, world)->frame({160, 144}));
        return std::ranges::count(look.pixels, cloth);
    };
    const auto his = wears(0), hers = wears(1);
    api->world().player.female = true;
    EXPECT_GT(wears(1), hers);
    EXPECT_LT(wears(0), his);
}

TEST_F(PlayedMenu, TheMapOfTheGearStaysUntilItsClickHasEnded) {
    struct : SilentPort {
        bool still_waiting(SoundWatch& /*watch*/, bool /*music*/) override { return lasts; }
        bool lasts = true;
    } click;
    // Services of its own, because those of the fixture do not use this port.
    const TestServices with(click);
    const auto map =
        TownMapScreen::open(with.services, api->world(), TownMapScreen::Kind::GEAR_CARD);
    bool closed = false;
    const Connection left = map->closed.connect([&](int) { closed = true; });
    map->handle_button(Button::B);
    // The frame passes while the sound still lasts, so B is remembered but the map stays. It
    // closes in the first frame after the sound has ended.
    map->advance_frame();
    EXPECT_FALSE(closed);
    click.lasts = false;
    map->advance_frame();
    EXPECT_TRUE(closed);
}

} // namespace
} // namespace tavrel
