/*
 * Tunes the radio and runs the show that a channel sends. tune_radio stores the knob, finds the
 * station and starts its music and show, or gives the map its music back; advance_radio_frame then
 * moves the show on, and close_radio ends it. play_map_radio finds its channel from a station
 * number and the landmark instead, and plays the first frame itself. All share the one show in
 * world.radio.show, so a new one ends the old.
 */
#include "game/world/overworld/events/radio.h"

#include <utility>

#include "game/core/random.h"
#include "game/data/game_data.h"
#include "game/rom/cartridge_words.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/overworld/overworld.h"
#include "game/world/phone/radio_show.h"
#include "game/world/rules/lucky_number.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/field_settings.h"
#include "game/world/state/progress.h"
#include "game/world/state/steps.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

Gen2WorldRadio::Place place_of(const Overworld& world) {
    // Flag numbers depend on world.quenloe, so each constant goes through engine_flag before the
    // state is asked.
    const auto flag = [&](int number) {
        return world.state->is_engine_flag_active(engine_flag(number, world.quenloe));
    };
    return {landmark_backup(world),
            world.quenloe,
            flag(ENGINE_EXPN_CARD),
            flag(ENGINE_SKARROW_SIGNAL),
            flag(ENGINE_SKARROWS_IN_RADIO_TOWER),
            world.object_time_of_day};
}

/// This week's number; the show that tells it draws a new one when the week is over.
int lucky_number(Overworld& world, Random& random) {
    Gen2WorldState& state = *world.state;
    // Only when the countdown has run out are countdown, flag and number renewed together; until
    // then the stored number is told again.
    if (lucky_number_show_ready(state)) {
        restart_lucky_number_countdown(state, world.time.day);
        state.clear_engine_flag(engine_flag(ENGINE_LUCKY_NUMBER_SHOW, world.quenloe));
        refresh_lucky_id_number(state, world.time.cur_day, random);
    }
    return state.values().lucky_id_number;
}

void start_show(Overworld& world, int channel) {
    // The old show ends first, so without a random source there is no show at all rather than the
    // previous one.
    world.radio.show.reset();
    if (!world.random.radio) {
        return;
    }
    Random& random = *world.random.radio;
    const WorldValues& values = world.state->values();
    RadioContext context;
    context.quenloe = world.quenloe;
    context.weekday = world.time.day;
    context.hour = world.time.hour;
    context.caught.assign(values.caught_species.begin(), values.caught_species.end());
    context.hall_of_fame = hall_of_fame(*world.state);
    // The shift binds before the mask: the first of these badges lands in bit 0 and eight are
    // kept. Were DURNHOLT_BADGE_FIRST 8, a mask of 0x0305 would give 0x03.
    context.durnholt_badges =
        badge_mask(*world.state, world.quenloe) >> DURNHOLT_BADGE_FIRST & 0xFF;
    // Asked for this channel alone, because lucky_number may change the world's state.
    if (channel == Gen2WorldRadio::LUCKY_CHANNEL) {
        context.lucky_number = lucky_number(world, random);
    }
    world.radio.show =
        std::make_unique<Gen2RadioShow>(world.data, channel, std::move(context), random);
    world.radio.show->password = values.farelles_password;
}

/// One frame; the password that was told outlives the show, and holds until midnight.
bool advance_show(Overworld& world, Gen2RadioShow& show) {
    // Days are stored plus one, so that 0 can mean no password. Day 0 is kept as 1; on day 1 the
    // comparison is with 2, and the old password has lapsed.
    const int today = world.time.cur_day + 1;
    show.password_today = world.state->values().farelles_password_day == today;
    const bool changed = show.advance_frame();
    world.state->set(&WorldValues::farelles_password, show.password);
    world.state->set(&WorldValues::farelles_password_day, show.password_today ? today : 0);
    return changed;
}

void play(Overworld& world, int music) {
    play_map_music(*world.state, music);
}

} // namespace

Gen2WorldRadio::Station radio_station(const Overworld& world) {
    Gen2WorldRadio::Station station =
        Gen2WorldRadio::station_for(world.state->values().radio_knob, place_of(world));
    station.name = world.data.words().in(station.name);
    return station;
}

Gen2WorldRadio::Station tune_radio(Overworld& world, int knob) {
    // The knob has to be stored first: radio_station reads it from the state.
    set_radio_knob(*world.state, knob);
    Gen2WorldRadio::Station station = radio_station(world);
    // Stored even if nothing is received; close_radio looks at the channel later.
    set_radio_channel(*world.state, station.channel);
    if (station.ok) {
        play(world, station.music);
        start_show(world, station.channel);
    } else {
        apply_map_music(world);
        world.radio.show.reset();
    }
    return station;
}

bool advance_radio_frame(Overworld& world) {
    Gen2RadioShow* show = world.radio.show.get();
    if (!show) {
        return false;
    }
    show->set_hour(world.time.hour);
    const bool changed = advance_show(world, *show);
    // A negative number means no change of music. Taking it out leaves -1, so a song is started
    // once and not on every frame.
    if (show->pending_music >= 0) {
        play(world, std::exchange(show->pending_music, -1));
    }
    return changed;
}

void close_radio(Overworld& world) {
    world.radio.show.reset();
    const WorldValues& values = world.state->values();
    // In other cases the station's music plays on after the card is closed, though its show has
    // ended.
    if (values.radio_channel < 0 || values.map_music == 0) { // off the air
        apply_map_music(world);
    }
}

std::optional<MapRadio> play_map_radio(Overworld& world, int station) {
    const bool durnholt =
        Gen2WorldRadio::is_durnholt_landmark(landmark_backup(world), world.quenloe);
    const int channel =
        Gen2WorldRadio::map_radio_channel(station, durnholt, world.object_time_of_day);
    // A station that sends nothing leaves a show under way as it was.
    if (channel < 0) {
        return {};
    }
    start_show(world, channel);
    if (!world.radio.show) {
        return {};
    }
    // One frame runs before the lines are read, as nobody else has advanced the new show yet.
    advance_show(world, *world.radio.show);
    // The song is only reported here, not played.
    return MapRadio{channel, station, world.radio.show->lines(), Gen2WorldRadio::song_of(channel)};
}

} // namespace tavrel
