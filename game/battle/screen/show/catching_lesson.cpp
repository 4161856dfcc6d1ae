/*
 * Plays a fixed list of button presses in the player's place. The constructor chooses the presses,
 * bag, ball and name; advance_frame() counts frames within a scene and returns the button due, and
 * holds_pad() compares that count with the scene's last press.
 */
#include "game/battle/screen/show/catching_lesson.h"

#include <algorithm>

#include "game/battle/screen/screen_habits.h"
#include "game/data/game_data.h"
#include "game/gen1/layout/field/events.h"
#include "game/rom/cartridge_words.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

constexpr int GEN1_BALL = 4, BALL = 5, POTION = 18;

} // namespace

CatchingLesson::CatchingLesson(const GameData& data, std::string_view tutor)
    : teacher_name(data.words().teacher),
      bag{{POTION, 1}, {BALL, 5}},
      ball(BALL),
      presses_{{Scene::TEXT, 82, Button::A},
               {Scene::MENU, 29, Button::DOWN},
               {Scene::MENU, 57, Button::A},
               {Scene::PACK, 57, Button::RIGHT},
               {Scene::PACK, 114, Button::A}} {
    if (!ScreenHabits::of(data).several_people_teach) {
        return;
    }
    // A tutor without a row keeps the name set above.
    for (const Gen1Layout::TutorName& row : Gen1Layout::TUTOR_NAMES) {
        if (row.tutor == tutor) {
            teacher_name = data.words().in(row.name);
        }
    }
    const bool ostrin = data.id() == RomRegistry::OSTRIN;
    const Gen1Layout::TutorFrames& frames =
        ostrin ? Gen1Layout::TUTOR_FRAMES_OSTRIN : Gen1Layout::TUTOR_FRAMES;
    ball = GEN1_BALL;
    bag = {{ball, ostrin ? Gen1Layout::TUTOR_BALLS_OSTRIN : Gen1Layout::TUTOR_BALLS}};
    // Frames count from 1, so a wait of 10 frames puts the press in frame 11.
    presses_ = {{Scene::MENU, frames.menu + 1, Button::DOWN},
                {Scene::MENU, frames.menu + frames.down + 1, Button::A},
                {Scene::PACK, frames.pack + 1, Button::A}};
}

int CatchingLesson::last_frame(Scene scene) const {
    int last = 0;
    for (const Press& press : presses_) {
        last = press.scene == scene ? std::max(last, press.frame) : last;
    }
    return last;
}

Button CatchingLesson::advance_frame(Scene scene) {
    // A change of scene restarts the count at 1, so a scene entered again plays its presses again.
    frame_ = scene == scene_ ? frame_ + 1 : 1;
    scene_ = scene;
    for (const Press& press : presses_) {
        if (press.scene == scene && press.frame == frame_) {
            return press.button;
        }
    }
    return Button::NONE;
}

bool CatchingLesson::holds_pad(Scene scene) const {
    // The pad is free from the frame of the last press on, and at once in a scene without presses.
    return (scene == scene_ ? frame_ : 0) < last_frame(scene);
}

} // namespace tavrel
