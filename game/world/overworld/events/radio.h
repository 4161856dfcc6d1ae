#pragma once

#include <array>
#include <optional>
#include <string>

#include "game/world/phone/radio_stations.h"

namespace tavrel {

struct Overworld;

/// The radio of the phone card, and those that stand in people's houses. A programme runs until
/// another begins or the card is closed.

/// What the knob, as the world's state has it, receives here.
Gen2WorldRadio::Station radio_station(const Overworld& world);

/// Turns the knob. A station plays instead of the map's music; nothing received brings that back.
Gen2WorldRadio::Station tune_radio(Overworld& world, int knob);

/// Once a frame while the card shows; true when its two lines changed.
bool advance_radio_frame(Overworld& world);
void close_radio(Overworld& world);

/// Switches on a radio in a house; nothing if that station sends nothing.
struct MapRadio {
    int channel = 0, station = 0;
    std::array<std::string, 2> lines;
    int music = 0;
};
std::optional<MapRadio> play_map_radio(Overworld& world, int station);

} // namespace tavrel
