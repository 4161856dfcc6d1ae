/*
 * Brings in up to 16 flakes and takes them away again, one every 37 frames either way. prepare()
 * and wind_down() set the target and adjust() works towards it, while each flake moves itself in
 * step() and hides when its fall is over. A hidden flake keeps its sprite and its place in
 * flakes_, so it is not replaced. The stage's sprites own the flakes; flakes_ holds plain
 * pointers.
 */
#include "game/gen3/field/weather/snow.h"

namespace tavrel {

namespace {

constexpr int COUNT = 16;
constexpr int DELAY = 36; ///< between two flakes that come or go

constexpr int HALF = 4;                                  ///< of a flake
constexpr int FALL_BITS = 7;                             ///< of a pixel
constexpr int WEST_END = -3, EAST_END = 242, ENTRY = -3; ///< corners of those that come in

/// Below the screen flakes come in at the top again, and the other way round.
constexpr int BELOW = 164, BELOW_END = 170, ABOVE = 243, ABOVE_END = 249;
constexpr int OVER_THE_TOP = 250, AT_THE_BOTTOM = 163;
constexpr int NEXT_FALL = 220;

} // namespace

class Gen3Snow::Flake : public Gen3WeatherSprite {
public:
    Flake(Gen3WeatherStage& stage, int number) : stage_(stage), number_(number) {
        static const auto PROGRAM =
            gen3_weather_program({gen3_weather_frames({{0, 16}}), gen3_weather_frames({{1, 16}})});
        sheet = stage.sheet("snow");
        size = {8, 8};
        subpriority = 78;
        anim.use(PROGRAM);
        follows_map = true;
    }

    void step() override {
        if (!waits_) {
            fall();
        }
    }

    /// Draws twice.
    void start_fall() {
        Gen3Random& random = stage_.random();
        // Flakes that come one after another start far apart: numbers 0, 1, 2 and 3 take strips 0,
        // 5, 2 and 7, each 30 pixels wide, so flake 1 starts at 150 to 179.
        const int column = (number_ * 5 & 7) * 30 + random.next() % 30;
        position = on_map({column, ENTRY});
        height_ = signed16(position.y << FALL_BITS);
        offset.x = 0;
        const int chance = random.next();
        // Speeds are 64 to 79 in 128ths of a pixel, so a flake falls 105 to 148 pixels in its 210
        // to 241 frames.
        speed_ = (chance & 3) * 5 + 64;
        anim.start(chance % 2 != 0 ? 0 : 1);
        wave_ = 0;
        wave_step_ = (chance & 3) == 0 ? 2 : 1;
        length_ = (chance & 31) + 210;
        frames_ = 0;
    }

    void fall() {
        height_ = signed16(height_ + speed_);
        position.y = height_ >> FALL_BITS;
        wave_ = (wave_ + wave_step_) & 255;
        offset.x = sine256(wave_) / 64;

        const Point corner = position + stage_.map_offset - Point{HALF, HALF};
        // The low 9 bits of x are read as signed: 509 becomes -3 and 242 stays. Of y 8 bits are
        // kept, so 250 stands for 6 pixels above the top.
        const int x = ((corner.x & 511) ^ 256) - 256, y = corner.y & 255;
        if (x < WEST_END) {
            position.x = on_map({EAST_END, 0}).x;
        } else if (x > EAST_END) {
            position.x = on_map({WEST_END, 0}).x;
        }
        // A fall is too short to get here by itself; it takes a moving map. The new height of 250
        // lies just outside both ranges, so the flake is not caught again in the next frame.
        if (y >= BELOW && y <= BELOW_END) {
            fall_again(on_map({0, OVER_THE_TOP}).y);
        } else if (y >= ABOVE && y <= ABOVE_END) {
            fall_again(AT_THE_BOTTOM);
            vanish();
        }
        if (++frames_ == length_) {
            // This draws two random numbers although the flake is hidden right after; without them
            // every later draw would shift.
            start_fall();
            position.y = OVER_THE_TOP;
            vanish();
        }
    }

private:
    /// What lies there on the screen now.
    Point on_map(Point corner) const {
        return signed16(corner - stage_.map_offset + Point{HALF, HALF});
    }
    void fall_again(int y) {
        position.y = y;
        // The height has to follow, or the next fall() would put the flake back where it was.
        height_ = signed16(y << FALL_BITS);
        frames_ = 0;
        length_ = NEXT_FALL;
    }
    // The flake never clears these. build() calls fall() directly and so still moves a flake that
    // waits.
    void vanish() { invisible = waits_ = true; }

    Gen3WeatherStage& stage_;
    const int number_;
    int height_ = 0, speed_ = 0;
    int wave_ = 0, wave_step_ = 0; ///< it sways on a sine
    int frames_ = 0, length_ = 0;
    bool waits_ = false; ///< for good
};

void Gen3Snow::prepare(Gen3Weather) {
    target_ = COUNT;
    counter_ = 0;
}

void Gen3Snow::run() {
    if (step_ == 0 && !adjust()) {
        built_ = true;
        step_ = 1;
    }
}

void Gen3Snow::build() {
    crowded_ = false;
    // Without running short of room this takes 16 * 37 = 592 rounds, so the earliest flakes have
    // ended their fall by then. When no sprite is to be had, crowded_ ends the loop, which could
    // otherwise go on forever.
    while (!built_ && !crowded_) {
        run();
        for (Flake* const flake : flakes_) {
            flake->fall();
        }
    }
}

/// One frame on the way to as many as there should be; false when there.
bool Gen3Snow::adjust() {
    const auto is_complete = [this] { return static_cast<int>(flakes_.size()) == target_; };
    if (is_complete()) {
        return false;
    }
    if (++counter_ > DELAY) {
        counter_ = 0;
        if (static_cast<int>(flakes_.size()) < target_) {
            add();
        } else {
            stage_.sprites.remove(flakes_.back());
            flakes_.pop_back();
        }
    }
    return !is_complete();
}

void Gen3Snow::add() {
    auto flake = std::make_unique<Flake>(stage_, static_cast<int>(flakes_.size()));
    Flake* const added = stage_.sprites.add(std::move(flake));
    // Without room the count stays below the target, and adjust() tries again 37 frames later.
    crowded_ = !added;
    if (added) {
        added->start_fall();
        flakes_.push_back(added);
    }
}

bool Gen3Snow::wind_down() {
    enum { BEGIN, HIDE, GONE };
    if (last_step_ == BEGIN) {
        // From zero the first flake goes after 37 frames. With no flakes at all the snow is gone
        // in this very call.
        target_ = counter_ = 0;
        last_step_ = HIDE;
    }
    if (last_step_ == HIDE && !adjust()) {
        last_step_ = GONE;
    }
    return last_step_ == GONE;
}

} // namespace tavrel
