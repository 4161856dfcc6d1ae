/*
 * Writes the player's journeys between maps as lists of small steps, each of which sets some of
 * his pose, a sound, a fade or a time to hold. Journey collects the steps in order;
 * gen1_leave_steps ends with the swap of maps, and gen1_enter_steps begins with him out of sight.
 * Gen1WarpStep::apply then lays one step over a pose. A step changes only what it names, so the
 * rest lasts until a later step sets it, and the order of steps matters.
 */
#include "game/render/world/effects/warp_steps.h"

#include <utility>

#include "game/core/sound/gen1_sfx.h"
#include "game/gen1/layout/field_effects.h"
#include "game/rom/rom_registry.h"

namespace tavrel {
namespace {

using namespace Gen1Sfx;
using Gen1Layout::PLAYER_SPRITE_PIXELS;
using Steps = std::vector<Gen1WarpStep>;

// STAND_Y and OFF_SCREEN_Y have to lie a multiple of STEP_Y apart, because rise() stops only on
// exactly reaching its target.
constexpr int STAND_Y = PLAYER_SPRITE_PIXELS.y, OFF_SCREEN_Y = -20, STEP_Y = 16;

/// What the editions load meanwhile takes its time.
struct Delays {
    int bird, place, pad, fade_step;
};
constexpr Delays FIRST_EDITIONS{6, 32, 12, 8}, OSTRIN{4, 36, 16, 9};

// Returns a reference that Journey keeps, so both tables live at namespace scope. An id other than
// OSTRIN gets FIRST_EDITIONS.
constexpr const Delays& delays_of(std::string_view game_id) {
    return game_id == RomRegistry::OSTRIN ? OSTRIN : FIRST_EDITIONS;
}

/// Puts steps one behind the other.
class Journey {
public:
    Journey(std::string_view game_id, int image) : delays_(delays_of(game_id)), image_(image) {}

    void add(const Gen1WarpStep& step) { steps_.push_back(step); }
    void hold(int frames) { add({.hold = frames}); }
    void sound(int sfx) { add({.sfx = sfx}); }

    // Names every field of the pose, and so undoes whatever earlier steps left, such as a bird or
    // a hidden figure.
    Gen1WarpStep standing() const {
        return {.image = image_,
                .x = PLAYER_SPRITE_PIXELS.x,
                .y = STAND_Y,
                .bird = false,
                .hidden = false,
                .half = false};
    }

    /// Turns on the spot, faster or slower with every turn.
    void spin(int delay, int change, int end, int sfx, int turn) {
        constexpr int IMAGES[] = {0, 8, 4, 12};
        // Change has to lead delay exactly to end, or this never returns. From 16 down to 0 it
        // makes 16 turns, held 15, 14 and so on to 0, with the sound at 16, 12, 8 and 4. From 0 up
        // to 8 it makes 8 turns, and starting at turn 5 the last one shows image 0.
        while (true) {
            Gen1WarpStep step{.image = IMAGES[turn++ % 4]};
            step.sfx = delay % 4 == 0 ? sfx : -1;
            delay += change;
            step.hold = delay == end ? 0 : delay;
            add(step);
            if (delay == end) {
                return;
            }
        }
    }

    /// Up from the ground and out of sight, or down again.
    void rise(bool down) {
        const int target = down ? STAND_Y : OFF_SCREEN_Y;
        for (int y = down ? OFF_SCREEN_Y : STAND_Y; y != target;) {
            y += down ? STEP_Y : -STEP_Y;
            // The last step holds for 0 frames, so that whatever follows comes at once.
            add({.image = 2, .y = y, .hold = y == target ? 0 : 2});
        }
    }

    /// The bird beats its wings, along a path or on its place.
    template <typename Path>
    void flap(int image, const Path& path) {
        for (const Point& at : path) { // y first, as a signed byte
            // The beat is held before the new place is set, so each place is first seen with the
            // beat or step after it. A y of 236 is read as -20.
            beat(image);
            add({.x = at.y, .y = at.x < 128 ? at.x : at.x - 256});
        }
    }
    void flap_in_place(int image, int times) {
        while (times-- > 0) {
            beat(image);
        }
    }

    void fade(std::initializer_list<int> rows) {
        for (const int row : rows) {
            const auto order = static_cast<std::size_t>(row * Gen1Layout::FADE_PAL_ROW +
                                                        Gen1Layout::FADE_PAL_BACKGROUND);
            // Three rows take 24 frames with a fade_step of 8, and 27 with one of 9.
            add({.hold = delays_.fade_step, .fade = Gen1Layout::FADE_PALS[order]});
        }
    }

    const Delays& delays() const { return delays_; }
    // Hands over the list itself, so nothing should be added to the journey afterwards.
    Steps take() { return std::move(steps_); }

private:
    void beat(int& image) {
        // Flips the lowest bit before showing, so image 12 begins with 13. The caller's image is
        // changed to keep the wings alternating, but flap() and flap_in_place() work on copies and
        // start anew with each call.
        image ^= 1;
        add({.image = image, .bird = true, .hold = 3});
    }

    const Delays& delays_;
    int image_;
    Steps steps_;
};

constexpr Gen1WarpStep MUSIC_ENDS{.stop_music = 4, .wait = Gen1WarpStep::MUSIC};
constexpr Gen1WarpStep SOUND_ENDS{.wait = Gen1WarpStep::SFX};
constexpr int FLY_OUT_IMAGE = 12, FLY_BACK_IMAGE = 8;

// Without a wanted value the place is left alone and the empty optional is not read. The answer is
// whether the value changed.
template <typename Value>
bool take(const std::optional<Value>& wanted, Value& place) {
    return wanted && std::exchange(place, *wanted) != *wanted;
}

} // namespace

bool Gen1WarpStep::apply(Gen1PlayerPose& pose) const {
    const Gen1PlayerPose before = pose;
    take(image, pose.image);
    take(x, pose.x);
    take(y, pose.y);
    take(bird, pose.bird);
    take(hidden, pose.hidden);
    take(half, pose.half);
    // Compares whole poses, so a step that sets what was already there counts as no change.
    return pose != before;
}

Steps gen1_leave_steps(Gen1Journey kind, std::string_view game_id, int image) {
    Journey way(game_id, image);
    way.add(way.standing());
    if (kind != Gen1Journey::PAD) {
        way.hold(3);
    }
    switch (kind) {
        case Gen1Journey::PAD:
            way.sound(SFX_TELEPORT_EXIT_1);
            way.rise(false);
            break;
        case Gen1Journey::HOLE:
            // Half of him shows for 2 frames, then nothing; the standing pose after the fade
            // clears both.
            way.add({.half = true, .hold = 2});
            way.add({.hidden = true});
            break;
        case Gen1Journey::ESCAPE:
            way.add(MUSIC_ENDS);
            way.spin(16, -1, 0, SFX_TELEPORT_EXIT_2, 0);
            way.sound(SFX_TELEPORT_EXIT_1);
            way.rise(false);
            way.hold(10);
            break;
        case Gen1Journey::FLY:
            way.add(MUSIC_ENDS);
            way.hold(4);
            way.flap_in_place(FLY_OUT_IMAGE, 8);
            way.sound(SFX_FLY);
            way.flap(FLY_OUT_IMAGE, Gen1Layout::FLY_EXIT_COORDS_1);
            way.hold(40);
            way.flap(FLY_BACK_IMAGE, Gen1Layout::FLY_EXIT_COORDS_2);
            break;
    }
    way.fade({5, 6, 7});
    // Comes after the fade and before the swap, so that the next map does not begin with a pose
    // left from the way out.
    way.add(way.standing());
    way.add({.swap = true});
    return way.take();
}

Steps gen1_enter_steps(Gen1Journey kind, std::string_view game_id, int image, bool on_pad) {
    Journey way(game_id, image);
    way.hold(kind == Gen1Journey::PAD ? way.delays().pad : way.delays().place);
    Gen1WarpStep above = way.standing();
    // He is put out of sight before the fade in, since each way of arriving brings him down from
    // above.
    above.y = OFF_SCREEN_Y;
    above.hold = 3;
    way.add(above);
    way.fade({6, 5, 4});
    if (kind == Gen1Journey::FLY) {
        way.hold(way.delays().bird);
        way.sound(SFX_FLY);
        way.flap(FLY_BACK_IMAGE, Gen1Layout::FLY_ENTER_COORDS);
        // Ends the bird's flight before the wait, so he already stands there as himself while the
        // sound runs out.
        way.add({.bird = false, .hold = 4});
        way.add(SOUND_ENDS);
        way.add({.music = true});
    } else {
        way.sound(SFX_TELEPORT_ENTER_1);
        if (kind == Gen1Journey::HOLE) {
            way.hold(50);
        }
        way.rise(true);
        if (kind != Gen1Journey::HOLE) {
            way.sound(SFX_TELEPORT_ENTER_2);
            // On a pad he comes down without spinning, and no music step is added. Otherwise the
            // spin is silent and the music waits for the sound to end.
            if (!on_pad) {
                way.spin(0, 1, 8, -1, 5);
                way.add(SOUND_ENDS);
                way.add({.music = true});
            }
        }
    }
    way.add(way.standing());
    return way.take();
}

} // namespace tavrel
