#pragma once

#include <optional>

namespace tavrel {

class Gen2WorldState;
class Random;

/// What the world counts with every step and every minute. The overworld says when; the world
/// screen takes what the steps earned from Gen2WorldState::passing.

inline constexpr int POISON_STEP_PHASE = 4; ///< poison hurts when its count gets there
inline constexpr int WILD_ENCOUNTER_COOLDOWN_STEPS = 5;
inline constexpr int PHONE_RECEIVE_DELAYS[] = {20, 10, 5, 3}; ///< minutes, by cycle
inline constexpr int SPECIALCALL_BIKESHOP = 6;

/// Counts a step; false for the one on which the repel wears off.
bool count_step(Gen2WorldState& state, bool spends_repel = true);
void clear_poison_step_count(Gen2WorldState& state);

/// Whether this step was the repel's last.
bool spend_repel_step(Gen2WorldState& state);

/// Takes one of the steps after a map change on which nothing wild appears; whether any are left.
bool consume_wild_encounter_cooldown(Gen2WorldState& state);

/// Counts a step on the bicycle while the shop waits to call; whether it calls now.
bool do_bike_step(Gen2WorldState& state, bool armed, bool phone_service);

// Phone. Ordinary calls wait 20 minutes, then 10, 5 and at last 3.

bool phone_receive_ready(const Gen2WorldState& state);
void reset_phone_receive_delay(Gen2WorldState& state);

/// Whether the wait has just ended.
bool advance_phone_receive_timer(Gen2WorldState& state, int minutes);

/// Begins the next, shorter wait; false while the last one goes on.
bool consume_phone_receive_timer(Gen2WorldState& state);

// Lucky number: drawn once a day, shown once a week.

/// False if it was drawn on this day. Draws two numbers.
bool refresh_lucky_id_number(Gen2WorldState& state, int day, Random& random);
bool lucky_number_show_ready(const Gen2WorldState& state);
void restart_lucky_number_countdown(Gen2WorldState& state, int weekday);

/// What both are made of, for scripts that change nothing until they end.
struct LuckyNumber {
    int number = 0;
    int day = 0; ///< as the world remembers it
};
std::optional<LuckyNumber> draw_lucky_number(const Gen2WorldState& state, int day, Random& random);
int lucky_number_days(int weekday); ///< until the next Friday

/// For how many days a trainer does not phone: 3 to 6.
int jarrik_break_countdown(Random& random);

} // namespace tavrel
