#pragma once

#include <functional>

#include "game/world/cutscenes/gen1/animated_objects.h"
#include "game/world/minigames/surfing/surfing_course.h"

namespace tavrel {

/// Who rides the waves. Crests throw him into the air by themselves, where LEFT and RIGHT turn the
/// board; how it comes down decides what that was worth.
class SurfingRider {
public:
    using Object = Gen1AnimatedObjects::Object;
    static constexpr int MOST_POINTS = 9999;

    enum class State { RIDING, JUMPING, LANDING, CRASHED, CARRIED, HOME, CHEERING };

    explicit SurfingRider(const SurfingCourse& course) : course_(course) {}

    void begin();

    /// One frame. `left` and `right` are seen in every second one only.
    void advance(Object& rider, bool left, bool right);

    /// The water carries him on: his strength or the course is at its end.
    void be_carried() { state_ = State::CARRIED; }
    void come_home(); ///< and stand still
    void cheer() { state_ = State::CHEERING; }
    bool exhausted = false; ///< he goes on till he has landed

    State state() const { return state_; }
    int speed() const { return speed_; }
    int radness() const { return radness_; } ///< points for turns

    // What the game adds

    std::function<void(int effect)> play;
    std::function<void(int kind, Point at)> spawn;
    std::function<int(int angle, int amplitude)> swing; ///< a byte

private:
    enum class Landing { WIPEOUT, HARD, ROUGH, CLEAN };

    bool on_beat() const { return course_.scroll_x() % 8 == 3 || course_.scroll_x() % 8 == 4; }

    void ride(Object& rider);
    void spray(const Object& rider);
    bool is_thrown_up() const;
    void start_jump(Object& rider);
    void tilt_board(Object& rider);
    void rock_board();

    void fly(Object& rider, bool left, bool right);
    void turn_board(Object& rider, bool left, bool right);
    void finish_turn();
    bool come_down(Object& rider);
    Landing landing_of(int frameset) const;
    void land(Object& rider);
    void award(const Object& rider);

    const SurfingCourse& course_;
    State state_ = State::RIDING;
    int speed_ = 0;
    int radness_ = 0;
    int crash_frames_ = 0;
    int sprays_ = 0;

    int angle_ = 0; ///< of the board on calm water, from 0 to 2
    bool angle_falls_ = false;
    int rocks_ = 0;

    int rise_ = 0; ///< of a jump, in half units
    bool falling_ = false;
    int turns_ = 0;
    bool turned_left_ = false, turned_right_ = false;
};

} // namespace tavrel
