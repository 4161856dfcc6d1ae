#include "bench/compare.h"
#include "bench/platform/played_map.h"
#include "game/world/screen/player/input_tape.h"
#include "platform/main_window.h"

namespace tavrel {
namespace {

/// Up and down a road, for as many frames. Where the last stroll ended this one goes on.
std::vector<InputEntry> stroll(std::int64_t from, int frames) {
    constexpr int WAY = 64;
    std::vector<InputEntry> tape;
    for (int frame = 1; frame <= frames; ++frame) {
        const std::int64_t now = from + frame;
        tape.push_back({now, true, now / WAY % 2 == 0 ? Button::UP : Button::DOWN});
    }
    return tape;
}

/// Pictures of a large window, drawn in software, while the player walks; against the least that
/// any moving picture costs there.
void walk_in_the_window(benchmark::State& state) {
    constexpr int FRAMES = 16;
    constexpr double LIMIT = 2;
    Platform::hide();
    PlayedMap played({.map = {24, 4}, .cell = {9, 14}, .seed = 1});
    if (!played.built) {
        state.SkipWithError(played.built.message.c_str());
        return;
    }
    Program& program = played.program;
    WorldStage& stage = *played.stage;
    program.platform().window().resize(1280, 720);
    program.platform().run_pictures(60);
    const auto world = program.platform().picture;
    const SharedPicture flashing[] = {share(Picture(256, 144, {0, 0, 0, 255})),
                                      share(Picture(256, 144, {255, 255, 255, 255}))};
    int shown = 0;
    const auto plain = [&](Size area) {
        return ScreenFrame{.width = area.width,
                           .height = area.height,
                           .layers = {{.picture = flashing[++shown % 2], .scale = 5}}};
    };
    compare(
        state, LIMIT, 1,
        [&] {
            program.platform().picture = world;
            replay_input(stage, stroll(stage.world.frame_number, FRAMES));
            program.platform().run_pictures(FRAMES);
        },
        [&] {
            program.platform().picture = plain;
            replay_input(stage, {});
            program.platform().run_pictures(FRAMES);
        });
}
BENCHMARK(walk_in_the_window)->Unit(benchmark::kMillisecond)->UseRealTime();

} // namespace
} // namespace tavrel
