/*
 * Keeps 24 drops that fall, splash and start again elsewhere, and runs plain rain with them. add()
 * makes one hidden drop at a time, then adjust() shows or hides them singly until the target is
 * met. Hidden drops go on falling, so one that is shown joins in wherever it happens to be. When
 * another rain follows, the drops stay for its show to take over.
 */
#include "game/gen3/field/weather/raindrops.h"

#include <cstdint>

namespace tavrel {

namespace {

constexpr int COUNT = 24, RAIN_COUNT = 10, STORM_COUNT = 16;
constexpr int RAIN_DELAY = 8, STORM_DELAY = 4; ///< between two drops that appear
constexpr int SUBPRIORITY = 78;

/// Where a drop can land: places of 8 pixels, in sixteenths of them.
constexpr int COLUMNS = 30, PLACES = 600, PLACE_BITS = 7;

constexpr int RANDOM_STEP = 145, NEVER_ZERO = 361;
constexpr int BEHIND = 9; ///< frames that each drop is ahead of the one before it

/// Where drops can be seen.
constexpr int WEST_END = -8, EAST_END = 248, NORTH_END = -16, SOUTH_END = 176;

// These number the animations in program(), so both have to keep the same order.
enum Anim { FALLING, SPLASH, HEAVY_SPLASH };

const Gen3SpriteAnim::Program& program() {
    static const auto PROGRAM = gen3_weather_program(
        {gen3_weather_frames({{0, 16}}, true), gen3_weather_frames({{8, 3}, {32, 2}, {40, 2}}),
         gen3_weather_frames({{8, 3}, {16, 3}, {24, 4}})});
    return PROGRAM;
}

} // namespace

// A drop goes 6.5 pixels left and 13 down a frame, so 117 and 234 in its 18 frames. The 7 frames
// of splashing are the length of its animation, 3 + 2 + 2; in a downpour they are 3 + 3 + 4.
const Gen3Raindrops::Fall Gen3Raindrops::PLAIN = {{-104, 208}, 18, 7, SPLASH};
const Gen3Raindrops::Fall Gen3Raindrops::HEAVY = {{-160, 320}, 12, 10, HEAVY_SPLASH};

class Gen3Raindrops::Drop : public Gen3WeatherSprite {
public:
    Drop(const Gen3Raindrops& all, int index) : all_(all), random_(index * RANDOM_STEP % PLACES) {
        sheet = all.stage_.sheet("rain");
        size = {16, 32};
        subpriority = SUBPRIORITY;
        anim.use(program());
        start_fall();
        go_ahead(index * BEHIND);
        // Needed for drops that have not been through fall() yet, such as the first, which is 0
        // frames ahead.
        invisible = true;
    }

    /// Only from now on those wait that have not begun.
    void begin() { waits_ = begins_late_; }

    void show(bool active) {
        active_ = active;
        // Hiding works at once, even in a splash. A drop that is made active stays unseen until
        // fall() next moves it.
        invisible = invisible || !active;
    }

    void step() override {
        if (!waits_) {
            fall();
        } else if (counter_ == 0) {
            start_fall();
            waits_ = false;
        } else {
            --counter_;
        }
    }

private:
    /// As if it had been falling for so many frames.
    void go_ahead(int frames) {
        const int falling = all_.fall_->falling, whole = falling + all_.fall_->splashing;
        // Of whole rounds only the choice of place matters, so each is just a new start. In plain
        // rain a round is 25 frames: drop 3 is 27 ahead, which makes one new start and 2 frames of
        // falling.
        for (int i = 0; i < frames / whole; ++i) {
            start_fall();
        }
        const int rest = frames % whole;
        // The rest ends within a splash, which is not played; the drop waits out its remainder
        // instead. Drop 5 is 45 frames ahead, so its rest is 20 and it waits with a counter of 2.
        begins_late_ = rest >= falling;
        if (begins_late_) {
            counter_ = rest - falling;
            return;
        }
        for (int i = 0; i < rest; ++i) {
            fall();
        }
    }

    /// Its chances are its own: the field's are left alone.
    void start_fall() {
        const std::uint32_t from = random_ == 0 ? NEVER_ZERO : static_cast<std::uint32_t>(random_);
        // Zero is replaced by 361, which gives 348 here: column 18 and row 11, so a landing at
        // 144, 88 in pixels.
        random_ = static_cast<int>((from * 1103515245 + 12345) >> 16 & 0x7FFF) % PLACES;
        const Point place{(random_ % COLUMNS) << PLACE_BITS, (random_ / COLUMNS) << PLACE_BITS};
        counter_ = all_.fall_->falling;
        // The start is reckoned back from the landing, so that the drop arrives there just as the
        // counter runs out.
        at_ = signed16(place - all_.fall_->movement * counter_);
        anim.start(FALLING);
        splashes_ = follows_map = false;
    }

    void fall() {
        if (splashes_) {
            if (anim.ended()) {
                // Its position still belongs to the old splash, so it stays hidden until fall()
                // gives it a new one.
                invisible = true;
                start_fall();
            }
            return;
        }
        at_ = signed16(at_ + all_.fall_->movement);
        position = {at_.x >> 4, at_.y >> 4};
        // The sprite's middle may lie half its size beyond the screen, 8 pixels across and 16
        // down, before nothing of it is left to see.
        invisible = !active_ || position.x < WEST_END || position.x > EAST_END ||
                    position.y < NORTH_END || position.y > SOUTH_END;
        counter_ = signed16(counter_ - 1);
        if (counter_ == 0) {
            anim.start(all_.fall_->splash);
            splashes_ = follows_map = true;
            // From here the map's offset is added in drawing. Taking it off now keeps the splash
            // where the drop came down, and lets it move with the ground afterwards.
            position = signed16(position - all_.stage_.map_offset);
        }
    }

    const Gen3Raindrops& all_;
    int random_, counter_ = 0;
    Point at_; ///< in sixteenths of a pixel
    bool active_ = false, splashes_ = false, begins_late_ = false, waits_ = false;
};

bool Gen3Raindrops::is_rain(Gen3Weather weather) {
    return weather == Gen3Weather::RAIN || weather == Gen3Weather::RAIN_THUNDERSTORM ||
           weather == Gen3Weather::DOWNPOUR;
}

void Gen3Raindrops::prepare(Gen3Weather rain) {
    const bool plain = rain == Gen3Weather::RAIN, heavy = rain == Gen3Weather::DOWNPOUR;
    // All drops read their fall through this pointer, so those already in the air change their
    // movement too.
    fall_ = heavy ? &HEAVY : &PLAIN;
    target_ = plain ? RAIN_COUNT : heavy ? COUNT : STORM_COUNT;
    delay_ = plain ? RAIN_DELAY : STORM_DELAY;
    counter_ = 0;
}

bool Gen3Raindrops::add() {
    if (drops_.size() < COUNT) {
        const int index = static_cast<int>(drops_.size());
        // A drop without a slot leaves a null, so that it still counts towards the 24 and the
        // others keep their index.
        drops_.push_back(stage_.sprites.add(std::make_unique<Drop>(*this, index)));
        if (drops_.size() < COUNT) {
            return true;
        }
        for (Drop* const drop : drops_) {
            if (drop) {
                drop->begin();
            }
        }
    }
    return false;
}

bool Gen3Raindrops::adjust() {
    if (shown_ == target_) {
        return false;
    }
    // With a delay of 8 a drop changes in every ninth call, so ten drops take 90 calls and the
    // 91st answers false.
    if (++counter_ > delay_) {
        counter_ = 0;
        const bool more = shown_ < target_;
        // The last one shown is the first to go: from 3 to 4 this is index 3, and from 4 to 3 it
        // is index 3 again.
        const auto changed = static_cast<std::size_t>(more ? shown_++ : --shown_);
        if (changed < drops_.size() && drops_[changed]) {
            drops_[changed]->show(more);
        }
    }
    return true;
}

void Gen3Raindrops::remove() {
    stage_.sprites.remove_all<Drop>();
    // The stage owned the drops, so these pointers must not outlive the removal.
    drops_.clear();
}

void Gen3Rain::run() {
    enum { BEGIN, ADD, SHOW, GO_ON };
    if (step_ == BEGIN) {
        step_ = ADD;
    } else if (step_ == ADD) {
        // From nothing, plain rain takes one idle frame, 24 to add the drops and 91 to show ten of
        // them.
        step_ = drops_.add() ? ADD : SHOW;
    } else if (step_ == SHOW && !drops_.adjust()) {
        built_ = true;
        step_ = GO_ON;
    }
}

bool Gen3Rain::wind_down() {
    enum { BEGIN, HIDE, GONE };
    if (last_step_ == BEGIN) {
        if (Gen3Raindrops::is_rain(stage_.next)) {
            // The drops are left as they are, and adjust() will go on from the number shown.
            last_step_ = GONE;
            return true;
        }
        drops_.stop();
        last_step_ = HIDE;
    }
    if (last_step_ == HIDE) {
        if (drops_.adjust()) {
            return false;
        }
        drops_.remove();
        last_step_ = GONE;
    }
    return true;
}

} // namespace tavrel
