/*
 * Asks what a map is to the player who enters it: the name sign it raises, its music, its
 * landmark, its light and its radio. Five small maps share one plain room and differ only in their
 * fields. The answers also depend on what the world remembers, such as the last place named, the
 * warp that led here, engine flags and the vehicle. The order of the visits within a test
 * therefore matters, and so does the order of tuning and closing the radio.
 */
#include "game/world/overworld/maps/map_identity.h"

#include <gtest/gtest.h>

#include "game/core/random.h"
#include "game/data/world/map_data.h"
#include "game/world/overworld/events/radio.h"
#include "game/world/overworld/maps/map_entry.h"
#include "game/world/phone/radio_show.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/world_state.h"
#include "tests/world/small_world.h"

namespace tavrel {
namespace {

constexpr MapId TOWN{1, 1}, GATE{1, 2}, ROUTE{1, 3}, SPECIAL{1, 4}, PARK_GATE{10, 15};

// TOWN and GATE share location 4, so that a sign between them can only come from the kind of map.
// The country passed in is returned for chaining.
SmallWorld& with_maps(SmallWorld& country) {
    const std::vector<std::string> room{"....", "...."};
    return country.map(TOWN, room, {{"location", 4}, {"music", 150}})
        .map(GATE, room, {{"location", 4}, {"environment", 6}})
        .map(ROUTE, room, {{"location", 30}, {"music", 100}})
        .map(SPECIAL, room, {{"location", 0}, {"palette", 4}})
        .map(PARK_GATE, room, {{"location", 12}, {"music", 3}});
}

/// The sign that is raised on entering a map.
int sign_on(SmallWorld& country, MapId map) {
    // The map is applied directly, without a walk or a warp. A sign of -1 means that none is
    // raised.
    apply_map(*country, *country.data().maps().world_map(map.group, map.number), {0, 0});
    return country->map_name_sign;
}

TEST(MapNameSign, IsRaisedWhereTheNameIsNew) {
    SmallWorld country;
    with_maps(country).open(TOWN, {0, 0});
    EXPECT_EQ(sign_on(country, TOWN), -1) << "the same place";
    EXPECT_EQ(sign_on(country, ROUTE), 30);
    // The gate raises no sign although its location differs from the route's, and the town after
    // it does raise one although it shares the gate's location.
    EXPECT_EQ(sign_on(country, GATE), -1);
    EXPECT_EQ(sign_on(country, TOWN), 4) << "a gate makes one forget";
    EXPECT_EQ(sign_on(country, SPECIAL), -1);
    // The special map leaves the remembered place alone, so the town is still the last one named.
    EXPECT_EQ(sign_on(country, TOWN), -1) << "nobody left the place";

    SmallWorld first_edition("belvan");
    with_maps(first_edition).open(TOWN, {0, 0});
    // In this edition even the step from location 4 to 30 raises nothing.
    EXPECT_EQ(sign_on(first_edition, ROUTE), -1);
}

TEST(MapMusic, FollowsStoryAndVehicle) {
    SmallWorld country;
    with_maps(country).open(TOWN, {0, 0});
    Gen2WorldState& state = *country->state;
    // The town's music of 150 is no track in itself: it gives 22, or 86 while the flag is set. The
    // route's 100 likewise gives 38 or 72.
    EXPECT_EQ(map_music_track(*country), 22);
    state.set_engine_flag(ENGINE_SKARROWS_IN_RADIO_TOWER);
    EXPECT_EQ(map_music_track(*country), 86);
    sign_on(country, ROUTE);
    EXPECT_EQ(map_music_track(*country), 38);
    state.set_engine_flag(ENGINE_SKARROWS_IN_LAKENBY);
    EXPECT_EQ(map_music_track(*country), 72);

    sign_on(country, PARK_GATE);
    state.set_engine_flag(ENGINE_BUG_CONTEST_TIMER);
    country->player.mode = MovementMode::BIKE;
    EXPECT_EQ(map_music_track(*country), 88);
    // Only the mode changes here, and the track goes from 88 to 33, so surfing comes before the
    // contest.
    country->player.mode = MovementMode::SURF;
    EXPECT_EQ(map_music_track(*country), 33);
}

TEST(MapIdentity, LooksBackFromSpecialMaps) {
    SmallWorld country;
    with_maps(country).open(SPECIAL, {0, 0});
    EXPECT_EQ(landmark_backup(*country), 0);
    // Location 0 says nothing about where the map lies, so the map warped from is asked and gives
    // the route's 30.
    country->warps.backup = WarpPoint{1, ROUTE};
    EXPECT_EQ(landmark_backup(*country), 30);

    EXPECT_EQ(map_time_of_day(*country), 3) << "a dark cave";
    country->state->set(&WorldValues::used_flash, true);
    EXPECT_EQ(map_time_of_day(*country), 2);
}

TEST(Radio, TakesTheMapsMusicAndGivesItBack) {
    SmallWorld country;
    with_maps(country).open(TOWN, {0, 0});
    Random random;
    // The world gets the address of this generator, which has to live as long as the radio is
    // used.
    country->random.radio = &random;
    const auto music = [&] { return int{country->state->values().map_music}; };
    EXPECT_TRUE(tune_radio(*country, 32).ok);
    EXPECT_EQ(music(), 18);
    EXPECT_TRUE(advance_radio_frame(*country));
    EXPECT_FALSE(country->radio.show->lines()[0].empty());
    close_radio(*country);
    EXPECT_EQ(music(), 18) << "the station plays on";
    EXPECT_TRUE(tune_radio(*country, 32).ok);
    // A value of 0 stands for silence. Closing the radio then brings back the town's own track,
    // while a station still playing is left on.
    country->state->set(&WorldValues::map_music, 0);
    close_radio(*country);
    EXPECT_EQ(music(), 22) << "the station has fallen silent";
    // A channel that cannot be tuned leaves the music as it was.
    EXPECT_FALSE(tune_radio(*country, 34).ok);
    EXPECT_EQ(music(), 22);

    ASSERT_TRUE(play_map_radio(*country, 0));
    EXPECT_EQ(play_map_radio(*country, 0)->channel, Gen2WorldRadio::VELLDEX_SHOW);
    EXPECT_FALSE(play_map_radio(*country, 9));
}

TEST(Radio, TheWordOfTheDayHoldsUntilMidnight) {
    SmallWorld country;
    with_maps(country).open(TOWN, {0, 0});
    Random random;
    country->random.radio = &random;
    country->time.hour = 20;
    const auto heard = [&] {
        // The show needs time to reach its word, so 500 frames are played before the radio is
        // closed and the word is read from the state.
        EXPECT_TRUE(tune_radio(*country, 40).ok);
        for (int frame = 0; frame < 500; ++frame) {
            advance_radio_frame(*country);
        }
        close_radio(*country);
        return int{country->state->values().farelles_password};
    };
    std::set<int> words;
    for (int day = 0; day < 8; ++day) {
        country->time.cur_day = day;
        const int word = heard();
        // Tuning in again on the same day must not draw a new word.
        EXPECT_EQ(heard(), word);
        words.insert(word);
    }
    // Words are drawn at random and may repeat, so eight days are asked for five different ones at
    // least, not for eight.
    EXPECT_GT(words.size(), 4u);
}

} // namespace
} // namespace tavrel
