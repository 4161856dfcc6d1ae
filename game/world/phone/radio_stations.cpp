/*
 * Works out which channel a radio receives and which song goes with it. The DIAL table ties a knob
 * position to a channel, a region and a condition; station_for() looks up the row, lets allowed()
 * and heard_at() decide, and then applies the takeover of the radio tower. Channels and landmarks
 * in the tables are numbered as in the third edition, and raw_channel() and profile_landmark()
 * convert them for the others. Nothing here keeps state, so each answer depends on the arguments
 * alone.
 */
#include "game/world/phone/radio_stations.h"

#include <algorithm>
#include <array>

#include "game/data/graphics/fades.h"

namespace tavrel::Gen2WorldRadio {

namespace {

constexpr int LANDMARK_RUINS_OF_ORUNN = 9, LANDMARK_BATTLE_TOWER = 29, DURNHOLT_LANDMARK = 47,
              LANDMARK_FAST_SHIP = 95;
constexpr int SIGNAL_LANDMARKS[] = {36, 37, 38}; ///< a town, a route and a lake

struct ChannelRow {
    int song;
    const char* name;
};
// Indexed by Channel, so the rows must keep the order of the enum.
constexpr std::array<ChannelRow, NUM_RADIO_CHANNELS> CHANNELS = {{
    {29, "<PROFESSOR>'s <MRLK> Talk"},
    {9, "#DEX Show"},
    {1, "#MON Music"},
    {18, "Lucky Channel"},
    {96, "<PASSWORD_HOST>'S PASSWORD"},
    {21, "Places & People"},
    {19, "Let's All Sing!"},
    {86, ""},
    {64, "# FLUTE"},
    {75, "?????"},
    {90, "?????"},
}};

// TALK is heard in the same places as QUESSALY, but tells station_for() to choose the channel by
// the time of day.
enum class Heard { TALK, QUESSALY, DURNHOLT, RUINS, SIGNAL };
enum class Needs { NOTHING, QUENLOE, EXPN_CARD, EXPN_CARD_IN_QUENLOE };
struct DialRow {
    int knob;
    Heard heard;
    Channel channel;
    Needs needs;
};
constexpr DialRow DIAL[] = {
    {16, Heard::TALK, NO_CHANNEL, Needs::NOTHING}, // by the time of day
    {28, Heard::QUESSALY, MIRELK_MUSIC, Needs::NOTHING},
    {32, Heard::QUESSALY, LUCKY_CHANNEL, Needs::NOTHING},
    {40, Heard::QUESSALY, FARELLES_PASSWORD, Needs::QUENLOE},
    {52, Heard::RUINS, GLYVANE_RADIO, Needs::NOTHING},
    {64, Heard::DURNHOLT, PLACES_AND_PEOPLE, Needs::EXPN_CARD_IN_QUENLOE},
    {72, Heard::DURNHOLT, LETS_ALL_SING, Needs::EXPN_CARD_IN_QUENLOE},
    {78, Heard::DURNHOLT, VELL_FLUTE_RADIO, Needs::EXPN_CARD},
    {80, Heard::SIGNAL, EVOLUTION_RADIO, Needs::NOTHING},
};

bool allowed(Needs needs, const Place& place) {
    switch (needs) {
        case Needs::QUENLOE:
            return place.quenloe;
        case Needs::EXPN_CARD:
            return place.expn_card;
        // Without quenloe these stations need no card; with it they do.
        case Needs::EXPN_CARD_IN_QUENLOE:
            return place.expn_card || !place.quenloe;
        case Needs::NOTHING:
            break;
    }
    return true;
}

bool heard_at(Heard heard, const Place& place) {
    const bool durnholt = is_durnholt_landmark(place.landmark, place.quenloe);
    switch (heard) {
        case Heard::TALK:
        case Heard::QUESSALY:
            return !durnholt;
        case Heard::DURNHOLT:
            return durnholt;
        case Heard::RUINS:
            return place.landmark == LANDMARK_RUINS_OF_ORUNN;
        case Heard::SIGNAL:
            return place.skarrow_signal && std::ranges::any_of(SIGNAL_LANDMARKS, [&](int landmark) {
                       // The place carries its edition's own number, so the table is converted
                       // before comparing: without quenloe 36 is matched as 35. The ruins at 9 lie
                       // below the shift and need no conversion.
                       return profile_landmark(landmark, place.quenloe) == place.landmark;
                   });
    }
    return false;
}

int talk_channel(int time_of_day) {
    return time_of_day == Gen2WorldPalette::TIME_MORNING ? VELLDEX_SHOW : HOLLICKS_MIRELK_TALK;
}

} // namespace

int song_of(int channel) {
    return channel >= 0 && channel < NUM_RADIO_CHANNELS ? CHANNELS[channel].song : 0;
}

int raw_channel(int channel, bool quenloe) {
    // Without quenloe the password channel (4) gives -1 and those after it move down by one, so 5
    // becomes 4. NO_CHANNEL stays -1.
    return quenloe || channel < FARELLES_PASSWORD ? channel
           : channel == FARELLES_PASSWORD         ? -1
                                                  : channel - 1;
}

Station station_for(int knob, const Place& place) {
    // Starts as a failure that already holds knob and frequency, so an early return still tells
    // where the dial stands. Knob 16 gives 4.5.
    Station station{Result::failure("no_signal"), knob, knob < 0 ? 0 : frequency_for(knob)};
    const auto row =
        std::ranges::find_if(DIAL, [&](const DialRow& dial) { return dial.knob == knob; });
    if (row == std::end(DIAL) || !allowed(row->needs, place) || !heard_at(row->heard, place)) {
        return station;
    }
    // Replaces only the Result part; knob and frequency stay.
    static_cast<Result&>(station) = Result::success();
    station.channel = row->heard == Heard::TALK ? talk_channel(place.time_of_day) : row->channel;
    // The password show sets its own name once it is on the air. During the takeover it doesn't
    // get to run, so the name is given here.
    if (station.channel != FARELLES_PASSWORD || place.skarrows_in_radio_tower) {
        station.name = CHANNELS[station.channel].name;
    }
    // Comes after the name, which stays that of the station tuned in, and before music and
    // raw_channel, which belong to the one heard. The flute, GLYVANE_RADIO and EVOLUTION_RADIO are
    // numbered too high to be drowned.
    if (place.skarrows_in_radio_tower && station.channel < VELL_FLUTE_RADIO &&
        !is_durnholt_landmark(place.landmark, place.quenloe)) {
        station.channel = SKARROW_RADIO;
    }
    station.raw_channel = raw_channel(station.channel, place.quenloe);
    station.music = song_of(station.channel);
    return station;
}

int knob_for_channel(int channel, bool quenloe) {
    for (const DialRow& row : DIAL) {
        if (row.channel == channel && channel >= 0 && (row.needs != Needs::QUENLOE || quenloe)) {
            return row.knob;
        }
    }
    return -1;
}

int map_radio_channel(int station, bool durnholt, int time_of_day) {
    constexpr int STATIONS[] = {NO_CHANNEL,        HOLLICKS_MIRELK_TALK, VELLDEX_SHOW,
                                MIRELK_MUSIC,      LUCKY_CHANNEL,        GLYVANE_RADIO,
                                PLACES_AND_PEOPLE, LETS_ALL_SING,        SKARROW_RADIO};
    // Station 0 follows region and time of day and is settled before the table, so the table's
    // first entry only fills the place. Station 4, for example, is LUCKY_CHANNEL, and 9 is
    // nothing.
    if (station == 0) {
        return durnholt ? PLACES_AND_PEOPLE : talk_channel(time_of_day);
    }
    return station > 0 && station < static_cast<int>(std::size(STATIONS)) ? STATIONS[station]
                                                                          : NO_CHANNEL;
}

int profile_landmark(int landmark, bool quenloe) {
    // Takes one off from 29 upwards when quenloe is false: 47 becomes 46, 28 stays 28.
    return quenloe || landmark < LANDMARK_BATTLE_TOWER ? landmark : landmark - 1;
}

int durnholt_landmark(bool quenloe) {
    return profile_landmark(DURNHOLT_LANDMARK, quenloe);
}

int fast_ship_landmark(bool quenloe) {
    return profile_landmark(LANDMARK_FAST_SHIP, quenloe);
}

bool is_durnholt_landmark(int landmark, bool quenloe) {
    // Everything from the region's first landmark upwards counts, except the ship, whose number is
    // higher still: 47 and up without 95, or 46 and up without 94.
    return landmark >= durnholt_landmark(quenloe) && landmark != fast_ship_landmark(quenloe);
}

} // namespace tavrel::Gen2WorldRadio
