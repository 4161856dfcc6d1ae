/*
 * Covers who rings the player and when, the frames of a ring, the evening password, and what the
 * radio plays and prints. The phone rules are asked directly with an hour and chosen rolls, while
 * the ring and the radio show are objects driven one frame at a time. Small built games serve
 * where the numbers are made up for the test; an imported cartridge serves where its own texts and
 * tables are the thing checked.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <set>

#include "cartridge_kit/imported_cartridge.h"
#include "game/core/random.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/world/map_data.h"
#include "game/rom/rom_registry.h"
#include "game/world/phone/phone_ring.h"
#include "game/world/phone/radio_show.h"
#include "game/world/phone/radio_stations.h"
#include "game/world/rules/farelles_password.h"
#include "game/world/rules/phone_rules.h"
#include "game/world/state/world_state.h"
#include "test_game/test_game.h"

namespace tavrel {
namespace {

using namespace Gen2WorldPhone;

TEST(PhoneRules, KnowWhoMayCallNow) {
    // The hours are a set of bits: 7 is the whole day, 4 the night alone. Using the map number as
    // the script's bank keeps the contacts' scripts apart.
    const auto contact = [](int map, int hours) {
        const auto script = [map](int address) {
            return Record{{"bank", map}, {"address", address}};
        };
        return Record{
            {"map_group", 1},       {"map_number", map},          {"caller_time", hours},
            {"callee_time", hours}, {"caller_script", script(1)}, {"callee_script", script(2)}};
    };
    const Record script{{"bank", 9}, {"address", 9}};
    const TestGame game =
        TestGameBuilder("quenloe")
            .section(RomCache::WORLD_PHONE,
                     Record{{"contacts", List{contact(1, 7), contact(2, 4), contact(3, 7)}},
                            {"metadata",
                             Record{{"out_of_area_script", script}, {"just_talk_script", script}}}})
            .build();
    Gen2WorldState state;
    state.change([](WorldValues& values) { return values.phone_contacts = {2, 1, 0}, true; });
    Gen2WorldMap map;
    map.group = map.number = 1;

    // Folds the answer into one string, the contact's number or the reason for refusal, so that a
    // failing check shows which it was.
    const auto caller = [&](IncomingCall call) {
        const Call found = resolve_incoming(*game, state, map, call);
        return found.ok ? std::to_string(found.phone.contact_id) : found.reason;
    };
    EXPECT_EQ(caller({.hour = 3, .selection = 0}), "2") << "in the order of registration";
    // Contact 0 lives on the map where the player stands and drops out, which leaves 2 and 1 in
    // that order. 0x11 is 17 with its halves swapped or not, and 17 modulo 2 picks the second of
    // them.
    EXPECT_EQ(caller({.hour = 3, .selection = 0x11}), "1") << "the byte's halves change places";
    // Hour 4 is morning, so contact 1 with its night hours drops out too and any selection ends at
    // contact 2.
    EXPECT_EQ(caller({.hour = 4, .selection = 0x11}), "2") << "nobody else calls in the morning";
    EXPECT_EQ(caller({.hour = 3, .roll = 0x80}), "incoming_roll_failed");
    EXPECT_EQ(caller({.hour = 3, .roll = 0x80, .forced = true}), "2");

    EXPECT_TRUE(resolve_outgoing(*game, state, map, 0, 12).phone.same_map);
    EXPECT_EQ(resolve_outgoing(*game, state, map, 1, 12).reason, "caller_unavailable_at_this_time");
    map.phone_flag = 1;
    // Without service the call still goes through, with the out of area mark, though contact 1
    // would refuse at noon as just seen. An unregistered number is refused even here.
    const Call dead = resolve_outgoing(*game, state, map, 1, 12);
    EXPECT_TRUE(dead.ok && dead.phone.out_of_area);
    EXPECT_EQ(dead.reason, "phone_service_unavailable") << "asked before the hour";
    EXPECT_EQ(resolve_outgoing(*game, state, map, 5, 12).reason, "phone_number_not_registered");
}

TEST(PhoneRules, LetTheAtticCallOnlyWhenABoxIsFull) {
    const TestGame game(imported_cartridge("quenloe"));
    Gen2WorldState state;
    state.change(
        [](WorldValues& values) { return values.phone_contacts.set(CONTACT_TOBRIX, true); });
    const Gen2WorldMap& road = *game->maps().world_map(24, 3);
    // The contact is registered and no box is full, so no hour of the day may produce a call.
    // Asked for by number, the same contact resolves, which shows that it is the random choice
    // that leaves it out.
    for (int hour = 0; hour < 24; ++hour) {
        EXPECT_EQ(resolve_incoming(*game, state, road, {.hour = hour}).reason,
                  "no_available_caller");
    }
    EXPECT_TRUE(resolve_caller(*game, CONTACT_TOBRIX).ok);
}

TEST(PhoneRules, KeepRoomForMomAndTheProfessor) {
    // Of ten places one is kept for each of contacts 1 and 4 who is not yet listed, so an empty
    // list has 8 for contact 5. When contact 1 itself is to be added, only the place for 4 is held
    // back, which makes 9.
    EXPECT_EQ(phone_list_room({}, 5), 8);
    EXPECT_EQ(phone_list_room({1}, 5), 9);
    EXPECT_EQ(phone_list_room({1, 4}, 5), 10);
    EXPECT_EQ(phone_list_room({}, 1), 9);
}

TEST(EveningWord, IsOneOfThreeDifferentOnes) {
    constexpr int CATEGORIES = 11;
    const TestGame game(imported_cartridge("quenloe"));
    for (int category = 0; category < CATEGORIES; ++category) {
        // The category sits in the high half of the byte and the word that is meant in the low
        // half, so 0x31 is category 3, word 1. The set drops repeated words, hence its size must
        // stay 3.
        const FarellesPassword word = farelles_password(*game, category << 4);
        EXPECT_EQ(std::set(word.words.begin(), word.words.end()).size(), 3u) << word.words[0];
    }
    EXPECT_EQ(farelles_password(*game, 0x31).meant, 1u);
    EXPECT_EQ(farelles_password(*game, 0xFF).meant, 2u) << "an edited save has a word, too";
}

TEST(PhoneRing, RingsTwiceAfterItsLead) {
    for (const int lead : {0, 30}) {
        SCOPED_TRACE(lead);
        Gen2WorldPhoneRing ring(lead);
        std::vector<int> openings;
        while (!ring.is_finished()) {
            // The question comes before the frame advances, so the number noted is that of the
            // frame on which the ring opens. A ring lasts 60 frames and opens one frame early: 29
            // and 89 after a lead of 30, and 59 without one. Only the first ring without a lead
            // has no earlier frame and opens at 0.
            if (ring.opens_ring()) {
                openings.push_back(ring.elapsed_frames());
            }
            ring.advance_frame();
        }
        EXPECT_EQ(ring.to_record(), (Record{{"ring", 2},
                                            {"rings", 2},
                                            {"phase", "caller_name"},
                                            {"elapsed_frames", lead + 120},
                                            {"total_frames", lead + 120},
                                            {"finished", true}}));
        EXPECT_EQ(openings, lead == 0 ? (std::vector<int>{0, 59}) : (std::vector<int>{29, 89}));
    }
}

TEST(RadioStations, AreHeardByPlaceAndStory) {
    using namespace Gen2WorldRadio;
    struct Case {
        const char* what;
        int knob;
        Gen2WorldRadio::Place place;
        int channel;
    };
    // Fields of the place that a case leaves out keep their defaults, so each row names only what
    // matters to it. Several rows share a knob position and differ just in place, time or story.
    const Case cases[] = {
        {"the index show in the morning", 16, {.landmark = 1}, VELLDEX_SHOW},
        {"the talk by day", 16, {.landmark = 1, .time_of_day = 1}, HOLLICKS_MIRELK_TALK},
        {"not beyond the mountains", 16, {.landmark = 47}, NO_CHANNEL},
        {"the ship belongs to neither region", 28, {.landmark = 95}, MIRELK_MUSIC},
        {"no password in the first editions", 40, {.landmark = 1, .quenloe = false}, NO_CHANNEL},
        {"places need a card", 64, {.landmark = 60}, NO_CHANNEL},
        {"but not in the first editions",
         64,
         {.landmark = 60, .quenloe = false},
         PLACES_AND_PEOPLE},
        {"the flute always does", 78, {.landmark = 60, .quenloe = false}, NO_CHANNEL},
        {"villains drown the music",
         28,
         {.landmark = 1, .skarrows_in_radio_tower = true},
         SKARROW_RADIO},
        {"but not their own signal",
         80,
         {.landmark = 38, .skarrow_signal = true, .skarrows_in_radio_tower = true},
         EVOLUTION_RADIO},
        {"the lake has another number there",
         80,
         {.landmark = 35, .quenloe = false, .skarrow_signal = true},
         EVOLUTION_RADIO},
        {"between two stations", 17, {.landmark = 1}, NO_CHANNEL},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        const Station station = station_for(c.knob, c.place);
        EXPECT_EQ(station.channel, c.channel);
        EXPECT_EQ(station.ok, c.channel != NO_CHANNEL);
    }
}

TEST(RadioShow, PrintsALineEvery102Frames) {
    const TestGame game = TestGameBuilder("quenloe").build();
    Random random;
    RadioContext context;
    context.lucky_number = 42;
    Gen2RadioShow show(*game, Gen2WorldRadio::LUCKY_CHANNEL, context, random);
    std::vector<int> changes;
    for (int frame = 0; frame < 320; ++frame) {
        if (show.advance_frame()) {
            changes.push_back(frame);
        }
    }
    EXPECT_EQ(changes, (std::vector<int>{0, 102, 203, 204, 305, 306}))
        << "the third line waits until the second has moved up";
    EXPECT_EQ(show.pending_music, 18);

    // Goes on from the 320 frames already played up to 743 in all, 29 into the eighth stretch of
    // 102. Two more frames bring the number, filled up with zeros to five digits.
    for (int frame = 320; frame < 102 * 7 + 29; ++frame) {
        show.advance_frame();
    }
    EXPECT_EQ(show.lines()[1], "is...") << "a breath before the number";
    show.advance_frame();
    show.advance_frame();
    EXPECT_EQ(show.lines()[1], "is...00042!");
}

TEST(RadioShow, SaysNothingThatIsWiderThanItsBox) {
    constexpr std::ptrdiff_t BOX = 18;
    const TestGame game(imported_cartridge("quenloe"));
    Random random;
    std::set<std::string> wide;
    for (int channel = 0; channel < Gen2WorldRadio::NUM_RADIO_CHANNELS; ++channel) {
        RadioContext context;
        context.hour = 18;
        context.weekday = 3; // the longest
        context.hall_of_fame = true;
        context.caught = {1, 12, 13};
        Gen2RadioShow show(*game, channel, context, random);
        for (int frame = 0; frame < 60000; ++frame) {
            show.advance_frame();
            for (const std::string& line : show.lines()) {
                // Counts characters, not bytes: in UTF-8 the bytes after the first of a character
                // all start with the bits 10, so an accented letter of two bytes counts once.
                if (std::ranges::count_if(line, [](char c) { return (c & 0xC0) != 0x80; }) > BOX) {
                    wide.insert(line);
                }
            }
        }
    }
    EXPECT_THAT(wide, testing::IsEmpty());
}

TEST(RadioShow, SignsOffUntilTheEvening) {
    const TestGame game = TestGameBuilder("quenloe").build();
    Random random;
    RadioContext context;
    context.hour = 17;
    Gen2RadioShow show(*game, Gen2WorldRadio::FARELLES_PASSWORD, context, random);
    for (int frame = 0; frame < 500; ++frame) {
        show.advance_frame();
    }
    EXPECT_EQ(show.pending_music, 0);
    EXPECT_EQ(show.station_name(), "");
    EXPECT_EQ(show.password, -1);
    // The same show goes on the air when the hour changes; nobody has to tune in again. Until then
    // it has neither name nor password, and its music is 0.
    show.set_hour(18);
    for (int frame = 0; frame < 500; ++frame) {
        show.advance_frame();
    }
    EXPECT_EQ(show.pending_music, 96);
    EXPECT_NE(show.password, -1);
}

} // namespace
} // namespace tavrel
