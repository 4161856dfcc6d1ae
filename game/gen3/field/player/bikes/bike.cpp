/*
 * Passes each step of the rider on to one of three bikes, which share frame_ and so its counter
 * and speed. The group is asked first: in HAWE the slope bike takes the step whatever travel.by
 * says, and elsewhere travel.by picks the fast or the trick bike. speed() also answers for a
 * player on foot or on the water.
 */
#include "game/gen3/field/player/bikes/bike.h"

namespace tavrel {

// The fast bike keeps all its state in frame_, so stop() resets that one too.
void Gen3Bike::get_on() {
    frame_.stop();
    trick_.get_on();
    slope_.get_on();
}

void Gen3Bike::move(Gen3Direction direction, int new_keys, int held_keys, Gen3Requests& requests) {
    const Gen3Ride ride{direction, (new_keys & Gen3Key::B) != 0, (held_keys & Gen3Key::B) != 0};
    if (frame_.body.group == Gen3Group::HAWE) {
        slope_.move(ride, requests);
    } else if (frame_.body.travel.by == Gen3PlayerState::FAST_BIKE) {
        fast_.move(ride, requests);
    } else {
        trick_.move(ride, requests);
    }
}

void Gen3Bike::watch(int held_keys) {
    constexpr int BUTTONS = Gen3Key::A | Gen3Key::B | Gen3Key::SELECT | Gen3Key::START;
    if (frame_.body.travel.by == Gen3PlayerState::TRICK_BIKE) {
        trick_.watch(gen3_pad_direction(held_keys), held_keys & BUTTONS);
    }
}

Gen3Speed Gen3Bike::speed() const {
    constexpr Gen3Speed FAST_BIKE[] = {Gen3Speed::NORMAL, Gen3Speed::FAST, Gen3Speed::FASTEST};
    const Gen3Travel& travel = frame_.body.travel;
    switch (travel.by) {
        case Gen3PlayerState::FAST_BIKE:
            // On this bike the counter stays within 0 to 2, so it can index the table.
            return FAST_BIKE[frame_.counter];
        case Gen3PlayerState::TRICK_BIKE:
            return Gen3Speed::FASTER;
        case Gen3PlayerState::SURFING:
            return Gen3Speed::FAST;
        default:
            return travel.dashing ? Gen3Speed::FAST : Gen3Speed::NORMAL;
    }
}

bool Gen3Bike::on_bumpy_slope() const {
    return frame_.body.travel.by == Gen3PlayerState::TRICK_BIKE && trick_.on_bumpy_slope();
}

} // namespace tavrel
