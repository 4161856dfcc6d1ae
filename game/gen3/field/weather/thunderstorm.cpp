/*
 * Runs a storm step by step: it builds up the rain, waits until the light no longer changes, then
 * goes round through one or two short bolts, perhaps a long one, and a quiet time. One timer
 * serves all these waits, since they never overlap, while thunder has its own. Bolts go through
 * the stage's colours, which flash only when idle. may_end_ marks the points between bolts, and
 * wind_down() keeps the storm running until it comes to one.
 */
#include "game/gen3/field/weather/thunderstorm.h"

namespace tavrel {

namespace {

using State = Gen3WeatherColors::State;

constexpr int DARK = Gen3ColorMaps::DARK, FLASH = Gen3ColorMaps::FLASH;
constexpr int FADE_DELAY = 5; ///< frames for each step from a long bolt back to the dark

enum Step {
    BEGIN,
    ADD_DROPS,
    SHOW_DROPS,
    WAIT_FOR_DARK,
    QUIET,
    WAIT_IN_QUIET,
    CHOOSE_LONG_BOLT,
    CHOOSE_SHORT_BOLTS,
    SHORT_BOLT,
    END_SHORT_BOLT,
    WAIT_FOR_SHORT_BOLT,
    AWAIT_LONG_BOLT,
    LONG_BOLT,
    FADE_LONG_BOLT,
    END_LONG_BOLT
};

} // namespace

void Gen3Thunderstorm::prepare(Gen3Weather weather) {
    drops_.prepare(weather);
    // A downpour still hears the thunder of the storm before it.
    thunder_comes_ = thunder_comes_ && weather == Gen3Weather::DOWNPOUR;
}

void Gen3Thunderstorm::run() {
    step_thunder();
    Gen3Random& random = stage_.random();
    switch (step_) {
        case BEGIN:
            step_ = ADD_DROPS;
            break;
        case ADD_DROPS:
            step_ = drops_.add() ? ADD_DROPS : SHOW_DROPS;
            break;
        case SHOW_DROPS:
            if (!drops_.adjust()) {
                built_ = true;
                step_ = WAIT_FOR_DARK;
            }
            break;
        case WAIT_FOR_DARK:
            // flash() does nothing while the light changes, so bolts that came sooner would not be
            // seen.
            step_ = stage_.colors.state() == State::CHANGING ? WAIT_FOR_DARK : CHOOSE_LONG_BOLT;
            break;
        case QUIET:
            may_end_ = true;
            timer_ = random.next() % 360 + 360;
            step_ = WAIT_IN_QUIET;
            // The frame that sets the timer is also the first one counted, so the quiet lasts 360
            // to 719 frames.
            [[fallthrough]];
        case WAIT_IN_QUIET:
            step_ = time_is_up() ? CHOOSE_LONG_BOLT : WAIT_IN_QUIET;
            break;
        case CHOOSE_LONG_BOLT:
            // A storm that is told to end during the quiet goes on until here, because
            // WAIT_IN_QUIET does not set may_end_.
            may_end_ = true;
            long_bolt_ = random.next() % 2 == 1;
            step_ = CHOOSE_SHORT_BOLTS;
            break;
        case CHOOSE_SHORT_BOLTS:
            short_bolts_ = random.next() % 2 + 1;
            start_short_bolt();
            break;
        case SHORT_BOLT:
            start_short_bolt();
            break;
        case END_SHORT_BOLT:
            if (time_is_up()) {
                stage_.colors.flash(DARK);
                may_end_ = true;
                // Two short bolts without a long one go like this: bright for 6 to 8 frames, dark
                // for 60 to 75, bright again, then QUIET.
                if (--short_bolts_ != 0) {
                    timer_ = random.next() % 16 + 60;
                    step_ = WAIT_FOR_SHORT_BOLT;
                } else {
                    step_ = long_bolt_ ? AWAIT_LONG_BOLT : QUIET;
                }
            }
            break;
        case WAIT_FOR_SHORT_BOLT:
            step_ = time_is_up() ? SHORT_BOLT : WAIT_FOR_SHORT_BOLT;
            break;
        case AWAIT_LONG_BOLT:
            timer_ = random.next() % 16 + 60;
            step_ = LONG_BOLT;
            break;
        case LONG_BOLT:
            if (time_is_up()) {
                expect_thunder(100);
                stage_.colors.flash(FLASH);
                timer_ = random.next() % 16 + 30;
                step_ = FADE_LONG_BOLT;
            }
            break;
        case FADE_LONG_BOLT:
            if (time_is_up()) {
                stage_.colors.flash_and_fade(FLASH, DARK, FADE_DELAY);
                step_ = END_LONG_BOLT;
            }
            break;
        // END_LONG_BOLT: flash_and_fade() left the colours changing, and they turn idle once they
        // are back at DARK.
        default:
            if (stage_.colors.state() == State::IDLE) {
                may_end_ = true;
                step_ = QUIET;
            }
    }
}

void Gen3Thunderstorm::start_short_bolt() {
    stage_.colors.flash(FLASH);
    // The count goes down only when a bolt ends, so 1 means the last one. If a long bolt is to
    // come, the thunder is left to that.
    if (!long_bolt_ && short_bolts_ == 1) {
        expect_thunder(20);
    }
    timer_ = stage_.random().next() % 3 + 6;
    step_ = END_SHORT_BOLT;
}

void Gen3Thunderstorm::expect_thunder(int most_frames) {
    // One thunder at a time: a bolt that comes while one is awaited neither adds another nor moves
    // it. With 20 the wait is 0 to 19 frames.
    if (!thunder_comes_) {
        thunder_timer_ = stage_.random().next() % most_frames;
        thunder_comes_ = true;
    }
}

void Gen3Thunderstorm::step_thunder() {
    if (!thunder_comes_) {
        return;
    }
    if (thunder_timer_ != 0) {
        // At zero the thunder still holds back while another sound plays. With no function to ask,
        // it comes at once.
        --thunder_timer_;
    } else if (!stage_.is_sound_playing || !stage_.is_sound_playing()) {
        const bool second = stage_.random().next() % 2 == 0;
        stage_.told.push_back(Gen3Request::sound(second ? "thunder2" : "thunder"));
        thunder_comes_ = false;
    }
}

bool Gen3Thunderstorm::wind_down() {
    enum { BEGIN_END, WAIT, HIDE, GONE };
    switch (last_step_) {
        case BEGIN_END:
            // Left true from an earlier step, it would let the storm end in the middle of a flash.
            may_end_ = false;
            last_step_ = WAIT;
            [[fallthrough]];
        case WAIT:
            run();
            if (may_end_) {
                // The shared drops stay up for the rain that follows.
                if (Gen3Raindrops::is_rain(stage_.next)) {
                    return true;
                }
                drops_.stop();
                last_step_ = HIDE;
            }
            return false;
        case HIDE:
            if (drops_.adjust()) {
                return false;
            }
            drops_.remove();
            // run() is not called while the drops go, so a thunder still awaited is never heard.
            thunder_comes_ = false;
            last_step_ = GONE;
            return true;
        default:
            return true;
    }
}

} // namespace tavrel
