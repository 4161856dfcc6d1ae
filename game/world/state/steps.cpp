/*
 * Advances the counters that run with steps, minutes and days: repel, poison, happiness, eggs, the
 * bike shop's call, phone delays and the lucky number. Persistent counts live in the world's
 * values, while count_step leaves work for others as owed amounts in `state.passing`. Several
 * functions return true only at the moment a count runs out, so callers should not read false as
 * "nothing was written".
 */
#include "game/world/state/steps.h"

#include "game/core/random.h"
#include "game/world/state/calendar.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

constexpr int EGG_STEP_PHASE = 128;
constexpr int BIKE_SHOP_CALL_STEPS = 1024;
constexpr int LAST_CYCLE = static_cast<int>(std::size(PHONE_RECEIVE_DELAYS)) - 1;

} // namespace

bool spend_repel_step(Gen2WorldState& state) {
    return state.change([&](WorldValues& values) {
        if (values.repel_steps == 0) {
            return false;
        }
        values.repel_steps = values.repel_steps - 1;
        // The count has gone down, yet the answer is still false: only the step from 1 to 0
        // returns true and sets `repel_expired`.
        if (values.repel_steps > 0) {
            return false;
        }
        state.passing.repel_expired = true;
        return true;
    });
}

bool count_step(Gen2WorldState& state, bool spends_repel) {
    // The step that ends the repel returns before the counters below, so it adds nothing to
    // poison, happiness, eggs or day care.
    if (spends_repel && spend_repel_step(state)) {
        return false;
    }
    return state.change([&](WorldValues& values) {
        values.poison_step_count = values.poison_step_count + 1;
        values.step_count = values.step_count + 1;
        // Zero right after an increment means the counter has wrapped. Happiness therefore
        // advances once per round of steps, and is owed when its own counter wraps too.
        if (values.step_count == 0) {
            values.happiness_step_count = values.happiness_step_count + 1;
            state.passing.owed_step_happiness += values.happiness_step_count == 0;
        }
        // Adds 1 when the comparison holds, once per round and at another step than the happiness
        // count.
        state.passing.owed_egg_steps += values.step_count == EGG_STEP_PHASE;
        ++state.passing.owed_day_care_steps;
        return true;
    });
}

void clear_poison_step_count(Gen2WorldState& state) {
    state.set(&WorldValues::poison_step_count, 0);
}

bool consume_wild_encounter_cooldown(Gen2WorldState& state) {
    const int left = state.values().wild_encounter_cooldown - 1;
    // A cooldown of 3 becomes 2 and answers true; 1 becomes 0 and answers false, so the step that
    // ends it no longer holds encounters back.
    return state.set(&WorldValues::wild_encounter_cooldown, left) && left > 0;
}

bool do_bike_step(Gen2WorldState& state, bool armed, bool phone_service) {
    if (!armed || !phone_service) {
        return false;
    }
    state.set(&WorldValues::bike_step, state.values().bike_step + 1);
    // The order matters: the call is queued last, and only if no other is pending. Otherwise the
    // count is kept and a later step can try again.
    return state.values().bike_step >= BIKE_SHOP_CALL_STEPS &&
           state.values().pending_special_phone_call == 0 &&
           state.set(&WorldValues::pending_special_phone_call, SPECIALCALL_BIKESHOP);
}

bool phone_receive_ready(const Gen2WorldState& state) {
    return state.values().phone_receive_minutes == 0;
}

void reset_phone_receive_delay(Gen2WorldState& state) {
    state.change([](WorldValues& values) {
        values.phone_receive_cycle = 0;
        values.phone_receive_minutes = PHONE_RECEIVE_DELAYS[0];
        return true;
    });
}

bool advance_phone_receive_timer(Gen2WorldState& state, int minutes) {
    return state.change([&](WorldValues& values) {
        // A timer already at 0 gives false, so true marks the one advance that ends the delay.
        if (values.phone_receive_minutes == 0 || minutes <= 0) {
            return false;
        }
        values.phone_receive_minutes = values.phone_receive_minutes - minutes;
        return values.phone_receive_minutes == 0;
    });
}

bool consume_phone_receive_timer(Gen2WorldState& state) {
    return phone_receive_ready(state) && state.change([](WorldValues& values) {
        // The cycle moves on before the delay is read: from cycle 0 the next wait is entry 1. At
        // the last entry it stays there, which keeps the index inside the table.
        values.phone_receive_cycle = std::min(values.phone_receive_cycle + 1, LAST_CYCLE);
        values.phone_receive_minutes = PHONE_RECEIVE_DELAYS[values.phone_receive_cycle];
        return true;
    });
}

std::optional<LuckyNumber> draw_lucky_number(const Gen2WorldState& state, int day, Random& random) {
    // The stamp is one more than the day, so day 0 is stored as 1 and is not mistaken for a stamp
    // of 0.
    const Byte stamp{day + 1};
    if (state.values().lucky_number_day == stamp) {
        // On a day already drawn no random number is used up.
        return {};
    }
    // The low byte is drawn first; swapping the two would change the number that a given random
    // sequence yields. Low 0x34 and high 0x12 make 0x1234.
    const Byte low{random.draw()}, high{random.draw()};
    return LuckyNumber{high << 8 | low, stamp};
}

bool refresh_lucky_id_number(Gen2WorldState& state, int day, Random& random) {
    const auto drawn = draw_lucky_number(state, day, random);
    return drawn && state.change([&](WorldValues& values) {
        values.lucky_number_day = drawn->day;
        values.lucky_id_number = drawn->number;
        return true;
    });
}

bool lucky_number_show_ready(const Gen2WorldState& state) {
    return state.values().lucky_number_days_left == 0;
}

void restart_lucky_number_countdown(Gen2WorldState& state, int weekday) {
    state.change([&](WorldValues& values) {
        values.lucky_number_days_left = lucky_number_days(weekday);
        return true;
    });
}

int lucky_number_days(int weekday) {
    const int days = Calendar::FRIDAY - weekday % Calendar::DAYS_PER_WEEK;
    // On a Friday the difference is 0 and becomes a full week, 7. A Thursday gives 1 and a
    // Saturday 6, so the result lies between 1 and 7.
    return days > 0 ? days : days + Calendar::DAYS_PER_WEEK;
}

int jarrik_break_countdown(Random& random) {
    // The low two bits give 0 to 3, so a break lasts 3 to 6.
    return static_cast<int>(random.draw() & 3) + 3;
}

} // namespace tavrel
