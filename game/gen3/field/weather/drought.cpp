/*
 * Runs a drought as a chain of steps, one for each call of run(). It waits until the colours have
 * stopped changing, passes through the making of the tables, heats up stage by stage and then
 * flickers for as long as it is run. rise() hands over to flicker() through shown_ and timer_.
 */
#include "game/gen3/field/weather/drought.h"

namespace tavrel {

namespace {

constexpr int STAGES = Gen3WeatherFormat::DROUGHT_TABLES, STAGE_FRAMES = 6;
constexpr int FIRST_ANGLE = 60;

enum Step { BEGIN, COUNT_TABLES, MAKE_TABLES, START, RISE, FLICKER };

} // namespace

void Gen3Drought::run() {
    switch (step_) {
        case BEGIN:
            step_ =
                stage_.colors.state() == Gen3WeatherColors::State::CHANGING ? BEGIN : COUNT_TABLES;
            break;
        case COUNT_TABLES:
            tables_ = 0;
            step_ = MAKE_TABLES;
            break;
        case MAKE_TABLES:
            // The first editions take a frame for each; the others have them ready, or none.
            ++tables_;
            step_ =
                stage_.objects.group() == Gen3Group::FP && tables_ < STAGES ? MAKE_TABLES : START;
            break;
        case START:
            heat_ = timer_ = 0;
            step_ = RISE;
            break;
        case RISE:
            rise();
            break;
        default:
            flicker();
    }
}

void Gen3Drought::rise() {
    if (++timer_ < STAGE_FRAMES) {
        return;
    }
    timer_ = 0;
    ++heat_;
    stage_.colors.flash(-heat_);
    if (heat_ == STAGES) {
        shown_ = heat_;
        timer_ = FIRST_ANGLE;
        built_ = true;
        step_ = FLICKER;
    }
}

void Gen3Drought::flicker() {
    timer_ = (timer_ + 3) & 127;
    // A sine of 0 gives 1 and one of 256 gives 5, so the light swings between -2 and -6. The mask
    // keeps the angle in the half of the circle where the sine is not negative.
    heat_ = ((sine256(timer_) - 1) >> 6) + 2;
    if (heat_ != shown_) {
        stage_.colors.flash(-heat_ - 1);
    }
    shown_ = heat_;
}

} // namespace tavrel
