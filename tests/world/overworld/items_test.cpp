/*
 * Runs the requests that items make of the world: a card key's slot, a watered blocker, hidden
 * items, gifts and a scent that calls creatures. Each test lays a meadow of 20 by 20 cells, hangs
 * events and script bytes on it, and places the player by hand. A request only looks and answers
 * with a script or a reason, while taking or giving an item starts a script that has to be run to
 * its end before the bag changes.
 */
#include <gtest/gtest.h>

#include "game/core/random.h"
#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/world/overworld/events/clock_and_schedule.h"
#include "game/world/overworld/field/field_item_requests.h"
#include "game/world/overworld/ground/hidden_items.h"
#include "game/world/overworld/party_sources.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/script/script_result.h"
#include "game/world/state/party_summary.h"
#include "game/world/state/world_state.h"
#include "tests/data/stored_values.h"
#include "tests/world/small_world.h"

namespace tavrel {
namespace {

// The event lists below write these addresses in decimal: 16384 is SIGN, 16640 is BLOCKER and
// 17152 is ITEM.
constexpr int BANK = 5, SIGN = 0x4000, BLOCKER = 0x4100, ASKED = 0x4200, ITEM = 0x4300;
constexpr std::uint8_t IFTRUE = 9, CLOSETEXT = 73, END = 0x91;

std::vector<std::string> meadow() {
    return std::vector<std::string>(20, std::string(20, '.'));
}

Record events(std::string_view lists, std::string_view name = "") {
    Record found = parsed_record(lists);
    // The lists name only addresses, so the bank is added here to match the one the scripts are
    // stored under.
    found["bank"] = BANK;
    return {{"name", name}, {"events", std::move(found)}};
}

TEST(KeyItems, TheBallIsTheErrandsFromItsOfferOn) {
    SmallWorld country("belvan");
    country.cartridge().item(115, {{"name", "TOY BALL"}});
    const auto ball = [&] { return country.data().items().item(115).name; };
    country.map(HERE, meadow()).open(HERE, {0, 0});
    EXPECT_EQ(ball(), "TOY BALL");
    EXPECT_EQ(offer_bc_ball(*country), "");
    EXPECT_EQ(ball(), "BC BALL");
    // Opening the map again starts a new game, and the changed name must not outlive the old one.
    country.open(HERE, {0, 0});
    EXPECT_EQ(ball(), "TOY BALL") << "another game has not come so far";
}

TEST(KeyItems, OpenWhatIsInFrontOfThePlayer) {
    struct Case {
        const char* what;
        const char* map;
        Cell cell;
        int facing;
        const char* reason;
    };
    // The slot is the sign on (14, 2). From (13, 2) the player faces it too, but from the side,
    // which is refused with its own reason.
    const Case cases[] = {
        {"the slot", "RADIO_TOWER_3F", {14, 3}, FACING_UP, ""},
        {"from its side", "RADIO_TOWER_3F", {13, 2}, FACING_RIGHT, "not_facing_slot"},
        {"elsewhere", "RADIO_TOWER_2F", {14, 3}, FACING_UP, "wrong_map"},
        {"a slot without a script", "RADIO_TOWER_3F", {14, 3}, FACING_UP, "missing_script"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        // Comparing with a string_view compares the text, where two plain char pointers would
        // compare addresses.
        const bool scripted = c.reason != std::string_view("missing_script");
        SmallWorld country;
        country.map(
            HERE, meadow(),
            events(scripted ? R"({"bg_events": [{"x": 14, "y": 2, "script": 16384}]})" : "{}",
                   c.map));
        country.open(HERE, c.cell);
        country->player.facing = c.facing;
        const ItemScript found = card_key_request(*country);
        EXPECT_EQ(found.reason, c.reason);
        EXPECT_EQ(found.script ? found.script->script : 0, found.ok ? SIGN : 0);
    }
}

TEST(KeyItems, WaterTheBlockerBehindItsQuestion) {
    SmallWorld country;
    country.map(HERE, meadow(),
                events(R"({"objects": [{"x": 5, "y": 4, "movement": 23, "script": 16640},
                                       {"x": 7, "y": 4, "movement": 1, "script": 16640}]})"));
    country.cartridge()
        .script(BANK, BLOCKER, {CLOSETEXT, IFTRUE, ASKED & 255, ASKED >> 8, END})
        .script(BANK, ASKED, {CLOSETEXT, END});
    country.open(HERE, {5, 5});
    country->player.facing = FACING_UP;
    const auto watered = spritzel_request(*country);
    ASSERT_TRUE(watered);
    EXPECT_EQ(watered->script, ASKED);
    // The script is entered behind its first byte, the CLOSETEXT, so the offset is 1.
    EXPECT_EQ(watered->offset, 1);
    // The one now faced has the same script and differs by its movement, so the script alone is
    // not enough to be watered.
    country->player.cell = {7, 5};
    EXPECT_FALSE(spritzel_request(*country)) << "somebody else";
}

TEST(HiddenItems, AreFoundNearbyAndTakenOnce) {
    SmallWorld country;
    country.map(HERE, meadow(),
                events(R"({"bg_events": [{"x": 10, "y": 10, "type": 7, "script": 17152}]})"));
    // The three bytes are the flag, low byte first, and then the item: 7 + 1 * 256 = 263, and item
    // 3.
    country.cartridge().item(3, {{"name", "POTION"}}).script(BANK, ITEM, {7, 1, 3});
    country.open(HERE, {5, 6});
    ASSERT_EQ(hidden_items(*country), (std::vector<HiddenItemPlace>{{{10, 10}, 3, 263, false}}));
    EXPECT_TRUE(hidden_item_nearby(*country));
    // The item is at (10, 10). From (5, 6) it is 5 across and 4 down, which is still near; 6
    // across or 5 down is too far.
    country->player.cell = {4, 6};
    EXPECT_FALSE(hidden_item_nearby(*country));
    country->player.cell = {5, 5};
    EXPECT_FALSE(hidden_item_nearby(*country));

    EXPECT_TRUE(take_hidden_item(*country, {9, 10}).empty());
    EXPECT_FALSE(take_hidden_item(*country, {10, 10}).empty());
    EXPECT_TRUE(take_hidden_item(*country, {10, 10}).empty()) << "the world is busy with it";
    EXPECT_TRUE(show_mod_text(*country, "HELLO").empty());
    // The item reaches the bag and its place counts as taken once the script has run, so the queue
    // is emptied before either is checked.
    while (script_busy(*country)) {
        run_event_queue(*country, true);
    }
    EXPECT_EQ(country->state->item_quantity(3), 1);
    EXPECT_TRUE(hidden_items(*country)[0].taken);
    EXPECT_TRUE(take_hidden_item(*country, {10, 10}).empty());

    EXPECT_TRUE(give_item_gift(*country, 99).empty()) << "no such item";
    // Even with 0 as the last argument one item arrives, which takes the quantity from 1 to 2.
    EXPECT_FALSE(give_item_gift(*country, 3, 0).empty());
    while (script_busy(*country)) {
        run_event_queue(*country, true);
    }
    EXPECT_EQ(country->state->item_quantity(3), 2);
}

TEST(SweetScent, NeedsSomebodyWhoKnowsIt) {
    SmallWorld country;
    country.map(HERE, meadow()).open(HERE, {0, 0});
    Random random;
    EXPECT_EQ(sweet_scent_request(*country, random).reason, "move_not_known");
    PartySummary party;
    party.members.push_back({.species = 1, .moves = {230}});
    set_party_summary(*country, party);
    // With the move known the request gets one check further and fails because this meadow has no
    // encounters.
    EXPECT_EQ(sweet_scent_request(*country, random).reason, "no_encounter");
}

} // namespace
} // namespace tavrel
