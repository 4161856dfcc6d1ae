/*
 * Checks what the first generation does when a map is entered: the palette offset for dark caves,
 * and the load scripts with the card key door. Both keep their state in the world between calls,
 * so each expectation depends on the maps and masks that came before it.
 */
#include "game/world/overworld/maps/gen1_maps.h"

#include <gtest/gtest.h>

#include "game/gen1/layout/field_rules.h"
#include "game/gen1/layout/script/memory.h"
#include "game/world/overworld/field/field_move_requests.h"
#include "game/world/overworld/party_sources.h"
#include "game/world/rules/field/field_moves.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/party_summary.h"
#include "game/world/state/world_state.h"
#include "test_game/test_maps.h"
#include "tests/world/small_world.h"

namespace tavrel {
namespace {

constexpr MapId BUILDING{0, 199};

TEST(Gen1Maps, FadeInTheDarkUntilTheOpenSky) {
    SmallWorld country("tarsel");
    country.map(BUILDING, {"....", "...."}).open(BUILDING, {0, 0});
    // These maps are never opened; only their number and tileset matter to the palette rule.
    Gen2WorldMap tunnel, house, lighthouse, road;
    lighthouse.tileset = 13;
    tunnel.number = Gen1Layout::STONE_TUNNEL_1F;
    // Tunnel and house share a tileset, so only the tunnel's number can make it dark.
    tunnel.tileset = house.tileset = 17;
    house.number = 5;
    road.number = 12;
    road.tileset = 0;
    const auto offset_in = [&](const Gen2WorldMap& map) {
        gen1_apply_palette_offset(*country, map);
        return country->first.palette_offset;
    };
    // The house shows that the offset is carried along: it is 0 at first, but dark when entered
    // from the tunnel. The lighthouse, with another tileset, clears it.
    EXPECT_EQ(offset_in(house), 0);
    EXPECT_EQ(offset_in(tunnel), Gen1Layout::MAP_PAL_OFFSET_DARK);
    EXPECT_EQ(offset_in(house), Gen1Layout::MAP_PAL_OFFSET_DARK);
    EXPECT_EQ(offset_in(lighthouse), 0) << "only caves are dark";
    // Brings the darkness back, so that Flash has something to light.
    offset_in(tunnel);
    for (int badge = 0; badge < 8; ++badge) {
        country->state->set_engine_flag(gen1_badge_flag(badge));
    }
    set_party_summary(*country, {.members = {{.moves = {Gen2WorldFieldMove::MOVE_FLASH}}}});
    EXPECT_EQ(request_field_move(*country, FieldMove::FLASH).reason, "");
    complete_field_move(*country, FieldMove::FLASH);
    EXPECT_EQ(offset_in(tunnel), 0) << "the light lasts";
    // The road resets the palette and also ends the effect of Flash, which is why the tunnel is
    // dark again afterwards.
    EXPECT_EQ(offset_in(road), 0);
    EXPECT_EQ(offset_in(tunnel), Gen1Layout::MAP_PAL_OFFSET_DARK) << "until one is outdoors";
}

TEST(Gen1Maps, KeepADoorOpenThatACardHasOpened) {
    constexpr int FLAG = 300, LOADED = 1 << Gen1Layout::MAP_LOADED_1_BIT;
    SmallWorld country("tarsel");
    TestMap map(BUILDING, {"....", "...."});
    map.events.card_key = {{.block_cell = {1, 0}, .block = 5, .flag = FLAG}};
    map.scripts.entry = {"entry"};
    map.scripts.callbacks = {{.mask = LOADED, .nodes = List{"loaded"}}};
    add_map(country.cartridge(), map);
    country.open(BUILDING, {0, 0});

    country->first.map_load_pending = 0;
    EXPECT_FALSE(gen1_map_load_pending(*country));
    country->first.map_load_pending = LOADED;
    EXPECT_TRUE(gen1_map_load_pending(*country));

    // No card key entry of this map has its block at {7, 7}, so the remembered door must survive
    // the load script.
    country->state->set(&WorldValues::card_key_door, Cell{7, 7});
    EXPECT_EQ(gen1_map_load_script(*country, LOADED), List{"loaded"});
    EXPECT_EQ(country->state->values().card_key_door, (Cell{7, 7})) << "that of another map";

    country->state->set(&WorldValues::card_key_door, Cell{1, 0});
    // With mask 0 only the entry script comes back, and the door is left alone even though its
    // cell now matches. The LOADED mask is what sets the flag and clears the remembered cell.
    EXPECT_EQ(gen1_map_load_script(*country, 0), List{"entry"});
    EXPECT_FALSE(country->state->is_event_flag_active(FLAG));
    gen1_map_load_script(*country, LOADED);
    EXPECT_TRUE(country->state->is_event_flag_active(FLAG));
    EXPECT_EQ(country->state->values().card_key_door, Cell{});
}

} // namespace
} // namespace tavrel
