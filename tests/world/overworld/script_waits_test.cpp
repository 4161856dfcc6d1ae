/*
 * Opens a small world whose scripts hold on a single wait, then runs frames until that wait gives
 * way and compares the count. In a frame the wait is asked first and the player moves afterwards,
 * so a finished movement is noticed one frame later. The stub scripts are over after their first
 * advance, and its result ends the loop.
 */
#include "game/world/overworld/events/script_waits.h"

#include <gtest/gtest.h>

#include "game/world/overworld/gen1_ports.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/player/player_steps.h"
#include "game/world/script/script_result.h"
#include "tests/world/small_world.h"

namespace tavrel {
namespace {

using For = pending::Wait::For;

/// Scripts that wait for one thing.
class OneWait : public Gen1Scripts {
public:
    explicit OneWait(const pending::Wait& wait) : wait_(wait) {}
    bool holding() const override { return !over_; }
    const Pending* pending() const override { return over_ ? nullptr : &wait_; }
    // Hands back one result, since a non-empty list is how the loop below sees that the wait has
    // ended.
    Results advance(Overworld&, int, const RuntimeAnswer*) override {
        over_ = true;
        return Results(1);
    }

private:
    Pending wait_;
    bool over_ = false;
};

class Sounding : public SilentPort {
public:
    // Counts down with each question: from 4 it answers true three times and false on the fourth.
    bool still_waiting(SoundWatch&, bool) override { return --frames > 0; }
    int frames = 4;
};

TEST(ScriptWaits, EndInTheirTime) {
    struct Case {
        const char* what;
        pending::Wait wait;
        int frames; ///< until the script goes on
    };
    // The frame in which the script goes on is counted too, so a wait of 0 still takes 1.
    const Case cases[] = {
        {"three frames", {.frames = 3}, 3},
        {"one frame", {.frames = 1}, 1},
        {"no frame", {.frames = 0}, 1},
        {"two steps of the player", {.what = For::MOVEMENT}, 17},
        {"a sound", {.what = For::SOUND}, 4},
        {"a scene, which ends in the sixth frame", {.frames = -1}, 6},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        SmallWorld country;
        country.map({1, 1}, {"....", "...."}, {{"events", Record{{"objects", List{Record()}}}}});
        WorldParts parts;
        parts.gen1_scripts = std::make_unique<OneWait>(c.wait);
        country.open({1, 1}, {0, 0}, {}, std::move(parts));
        Sounding sounds;
        country->wait.sound = &sounds;
        country->objects[0].frozen = true;
        if (c.wait.what == For::MOVEMENT) {
            // The cell is where both steps end, two to the right of the start. Their 8 + 8 passes
            // are over after frame 16, and frame 17 notices.
            country->player.cell = {2, 0};
            queue_player_step(*country, RIGHT, 8);
            queue_player_step(*country, RIGHT, 8);
        }
        int frames = 0;
        for (bool done = false; !done && frames < 99; ++frames) {
            // Five frames have been counted here, so the sixth check is the first to find the
            // scene finished.
            if (frames == 5) {
                finish_presentation(*country);
            }
            done = !advance_script_wait_frame(*country).empty();
            advance_player_step_pass(*country);
        }
        EXPECT_EQ(frames, c.frames);
        EXPECT_FALSE(country->objects[0].frozen);
        EXPECT_EQ(script_wait_remaining(*country), -1);
        EXPECT_TRUE(advance_script_wait_frame(*country).empty());
    }
}

} // namespace
} // namespace tavrel
