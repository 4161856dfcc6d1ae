#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/core/sound/sound_port.h"
#include "game/data/graphics/fades.h"
#include "game/input/button.h"
#include "game/render/world/effects/warp_steps.h"
#include "game/world/overworld/player/move_result.h"
#include "game/world/overworld/player/player_steps.h"
#include "game/world/script/events/screen_events.h"
#include "game/world/script/runtime_answer.h"

/// What the parts of the world screen remember from frame to frame, each in a struct of its own.
/// The header named after a part has the functions that use it.
namespace tavrel {

class CompanionPicture;

/// What follows when something has ended. Take it out of where it is kept, then call it: it may
/// begin the next.
using Then = std::function<void()>;

/// The overworld moves in passes of two frames.
struct MapPasses {
    int delay = 0;      ///< frames until the next one; 0 at first, so that the first frame is one
    bool now = false;   ///< this frame is one
    bool moved = false; ///< something has moved in the pass under way

    /// First generation: the steps that are left to people whom a script moves.
    static constexpr int NOBODY_MOVED = -1;
    int scripted_steps = NOBODY_MOVED;
};

/// The player of the first generation flies, escapes or is whirled away.
struct JourneyUnderWay {
    Gen1Journey kind = Gen1Journey::FLY;
    int town = -1;
    std::vector<Gen1WarpStep> steps;
    std::size_t next = 0;
    int hold = 0;                                     ///< frames until the next step
    Gen1WarpStep::Wait waits = Gen1WarpStep::NOTHING; ///< what has to end before it
    SoundWatch watch;
};

/// The way onto another map: out to white, then in again.
struct MapFade {
    enum class Stage { NONE, OUT, IN, GEN1_WARP, GEN1_JOURNEY };

    Stage stage = Stage::NONE;
    bool fall = false; ///< through a pit
    int step = 0, frames = 0;

    // First generation
    int order = Gen2WorldPalette::FADE_IDENTITY;
    int back = 0; ///< GEN1_WARP: the frame in which the next map appears, once it is known
    JourneyUnderWay journey;

    bool running() const { return stage != Stage::NONE; }

    /// gen1_journeys.h steps it.
    bool is_journey() const { return stage == Stage::GEN1_WARP || stage == Stage::GEN1_JOURNEY; }
};

/// A fade that a script or a field move asked for. Its last order stays in force.
struct ScriptFade {
    std::vector<int> orders; ///< empty once it has ended
    bool white_fill = false;
    int step_frames = 1, step = 0, frames = 0;

    int order = Gen2WorldPalette::FADE_IDENTITY;
    bool white = false;

    bool shows_new_map = false; ///< who is led to it hears nothing until he sees it

    bool running() const { return !orders.empty(); }
    bool holds_text() const { return shows_new_map && running(); }

    /// Whether the map is seen as it is, at the latest when the fade has ended.
    bool leads_back() const {
        return (running() ? orders.back() : order) == Gen2WorldPalette::FADE_IDENTITY;
    }
};

struct PoisonFlash {
    int frames = 0; ///< left
    Then after;
};

/// A text on the map that no script shows, and those that follow it.
struct MapMessage {
    bool shown = false;
    bool waits = true;      ///< for A or B; else it goes by itself
    int hold_frames = 0;    ///< for which one that does not wait stands
    bool keeps_box = false; ///< a script's text comes after it, not in its place
    Then at_end;            ///< happens with its last lines, which no press turns any more
    std::deque<std::string> next;
    Then after;
};

/// The text of the running script.
struct ScriptText {
    bool awaits_press = true;
    bool stands_until_heard = false; ///< it was read, but a sound belongs to it

    /// The last page of a question. Its menu opens as soon as it is printed.
    std::string question;
};

/// A script's request for a sound that is answered later.
struct SoundWait {
    bool waiting = false;
    SoundWatch watch;
    int pause_asked = 0, pause_left = 0; ///< frames after the sound
    RuntimeAnswer answer;
};

/// A radio in a house.
struct HouseRadio {
    bool on = false;
    int music_before = 0; ///< which returns when it is turned off
};

/// A creature of the first generation that sings.
struct Gen1Song {
    enum class Phase { HUSH, SING, AFTER };
    int singer = -1;    ///< an object of the map
    int next_turn = -1; ///< -1 before the first
    Phase phase = Phase::HUSH;
    int frames = 0; ///< of the phase
    SoundWatch watch;
};

struct Gen1Shows {
    std::shared_ptr<CompanionPicture> companion;
    bool pressed = false; ///< A or B, since it came: it does not look in every frame
    std::optional<Gen1Song> song;
    std::optional<Gen1Spinner> arrows; ///< as the floor shows them now
};

/// Sounds of a scene, one after the other.
struct SoundSchedule {
    std::deque<events::ScheduledSound> sounds;
    int frame = 0;
    SoundWatch watch; ///< of the first
};

/// A trainer who has seen the player walks up to him.
struct ApproachingTrainer {
    int object_index = -1; ///< -1: nobody does
    std::vector<Cell> path;
    std::size_t next = 0;
    int emote_frames = 0, delay = 1;

    bool active() const { return object_index >= 0; }
};

/// The player's step under way, and what it owes once he stands.
struct StepUnderWay {
    std::optional<MoveResult> move;
    bool turn_meets_wild = false;
    bool waits = false; ///< for the end of what a mod has begun on the way
};

/// Presses that wait for the next pass.
struct PressedButtons {
    Button direction = Button::NONE;
    Button action = Button::NONE; ///< also for the player to stand
    Button acted = Button::NONE;  ///< did something on the map, and has not been let go since
};

/// A press, or a direction that was held when the map was about to move, with its frame.
struct InputEntry {
    std::int64_t frame = 0;
    bool hold = false;
    Button button = Button::NONE;
    bool run = false; ///< hold: with the button that makes the player run

    bool operator==(const InputEntry&) const = default;
};

/// A run can be recorded, and played again frame by frame.
struct InputTape {
    bool recording = false;
    std::vector<InputEntry> recorded;

    struct Frame {
        Button held = Button::NONE;
        bool run = false;
        std::vector<Button> presses;
    };
    bool replaying = false;
    std::int64_t last_frame = -1; ///< after which the player goes on himself; -1: never
    std::map<std::int64_t, Frame> frames;
    Frame now;
};

/// What a field move still has to do, one after the other.
struct TailStep {
    enum class Wait { NOTHING, EFFECT, SPRITES, FADE };

    Wait wait = Wait::NOTHING; ///< what has to end first
    Then call;
    SoundWatch watch = {};
};
using FieldMoveTail = std::deque<TailStep>;

} // namespace tavrel
