#pragma once

#include <string>

#include "game/core/result.h"

namespace tavrel {

/// The radio of the second generation: what is received where. Landmarks are numbered as in the
/// third edition; the first two lack the battle tower's and number all after it one lower.
namespace Gen2WorldRadio {

/// As the third edition numbers them. The first two have no password channel.
enum Channel {
    NO_CHANNEL = -1,
    HOLLICKS_MIRELK_TALK,
    VELLDEX_SHOW,
    MIRELK_MUSIC,
    LUCKY_CHANNEL,
    FARELLES_PASSWORD,
    PLACES_AND_PEOPLE,
    LETS_ALL_SING,
    SKARROW_RADIO,
    VELL_FLUTE_RADIO,
    GLYVANE_RADIO,
    EVOLUTION_RADIO,
    NUM_RADIO_CHANNELS
};

/// The song of a channel, 0 for none.
int song_of(int channel);

/// A channel as the edition numbers it; -1 if it lacks the channel.
int raw_channel(int channel, bool quenloe);

inline constexpr int KNOB_MIN = 0, KNOB_MAX = 80, KNOB_STEP = 2;
constexpr double frequency_for(int knob) {
    return (knob + 2) / 4.0;
}

/// What decides who is heard.
struct Place {
    int landmark = 0;
    bool quenloe = true;
    bool expn_card = false;
    bool skarrow_signal = false;          ///< the villains are on the air
    bool skarrows_in_radio_tower = false; ///< and drown most other stations
    int time_of_day = 0;
};

/// Fails with "no_signal".
struct Station : Result {
    int knob = 0;
    double frequency = 0;
    int channel = NO_CHANNEL; ///< who is heard, perhaps instead of the one tuned
    int raw_channel = -1;
    int music = -1;
    std::string
        name; ///< of the one tuned, in CartridgeWords; empty where the programme brings its own
};
Station station_for(int knob, const Place& place);

/// The knob of a channel, -1 for those that share a station.
int knob_for_channel(int channel, bool quenloe);

/// What a radio in somebody's house plays; -1 for nothing.
int map_radio_channel(int station, bool durnholt, int time_of_day);

// Landmarks

int profile_landmark(int landmark, bool quenloe);
int durnholt_landmark(bool quenloe);  ///< the first of that region
int fast_ship_landmark(bool quenloe); ///< belongs to no region
bool is_durnholt_landmark(int landmark, bool quenloe);

} // namespace Gen2WorldRadio
} // namespace tavrel
