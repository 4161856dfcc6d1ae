/*
 * Builds a world screen over a test country and drives it by buttons and frames. Time passes only
 * when a method here runs frames, and work that the game has put off is done after each of them.
 * press() and hold() send input first and then run the frames in which it takes effect.
 */
#include "tests/world/screen/played_world.h"

#include <stdexcept>
#include <utility>

#include "game/core/text.h"
#include "game/world/screen/map/gates.h"
#include "game/world/screen/player/input_tape.h"

namespace tavrel {

// Without mods the plain services are used, and without a save the world starts from the given map
// and cell. The fixed seed makes chance fall alike in each run.
PlayedWorld::PlayedWorld(SmallWorld& country, MapId map, Cell cell,
                         std::shared_ptr<Gen2SaveData> save, ModHooks* mods) {
    // The country outlives the game that is played in it.
    std::shared_ptr<const GameData> data(std::shared_ptr<void>(), &country.data());
    BuiltWorld built =
        build_world(mods ? services.with(*mods) : services.services,
                    {std::move(data), std::move(save)}, {.map = map, .cell = cell, .seed = 1});
    if (!built) {
        throw std::invalid_argument(built.message);
    }
    screen_ = std::make_unique<Gen2WorldScreen>(std::move(built.stage));
}

void PlayedWorld::frames(int count) {
    for (; count > 0; --count) {
        screen_->advance_frame();
        services.deferred.run();
    }
}

void PlayedWorld::press(Button button) {
    screen_->handle_button(button);
    frames(2);
}

// Writes the tape for the frames to come: at frame 10, a count of 2 fills frames 11 and 12, which
// are then run.
void PlayedWorld::hold(Button direction, int count) {
    std::vector<InputEntry> tape;
    for (int frame = 1; frame <= count; ++frame) {
        tape.push_back({world().frame_number + frame, true, direction, false});
    }
    replay_input(stage(), tape);
    frames(count);
}

void PlayedWorld::turn(Button direction) {
    hold(direction, 2);
    frames(10);
}

Picture PlayedWorld::look() {
    services.options.screen_fill = false;
    return flatten(screen_->frame({ScreenHost::WIDTH, ScreenHost::HEIGHT}));
}

std::vector<std::string> PlayedWorld::read() {
    std::vector<std::string> pages;
    constexpr int PATIENCE = 200;
    for (int page = 0; page < PATIENCE && stage().text_box.visible; ++page) {
        for (int frame = 0; frame < PATIENCE && stage().text_box.is_revealing(); ++frame) {
            frames(1);
        }
        // Stops before the page is noted, because the A below would answer the question.
        if (stage().overlays.is_open(OverlaySlot::SERVICE)) {
            break; // a question
        }
        std::string standing = join_texts(stage().text_box.page_lines(), " ");
        // A page that still stands after a press is noted once.
        if (!standing.empty() && (pages.empty() || pages.back() != standing)) {
            pages.push_back(std::move(standing));
        }
        press(Button::A);
    }
    return pages;
}

} // namespace tavrel
