#include "game/data/graphics/map_graphics_data.h"
#include "game/world/cutscenes/magnet_train.h"
#include "game/world/cutscenes/opening_screen.h"
#include "test_game/test_services.h"
#include "workbench/command.h"
#include "workbench/film.h"
#include "workbench/heard_sounds.h"

namespace tavrel::workbench {

namespace {

std::unique_ptr<HandheldScreen> screen_of(const Call& call, const Services& services,
                                          const GameData& data) {
    if (call.launch.value_of("--train").empty()) {
        return OpeningScreen::open(services, data);
    }
    return Gen2MagnetTrainScreen::open(
        services, data, call.number("--back", 0) != 0,
        {.tileset = data.tilesets().world_tileset(call.number("--train", 0)),
         .time_of_day = call.number("--time", 1, 3)});
}

Record movie(const Call& call) {
    Games games(call);
    const std::shared_ptr<const GameData> data = games.called(call.arguments[0]);
    HeardSounds heard(call);
    TestServices services(heard.port());
    const auto screen = screen_of(call, services.services, *data);
    if (!screen) {
        return Result::refusal("This cartridge has no such movie.").to_record();
    }
    const int last = call.number("--from", 0) + call.number("--frames", 3600);
    Film film(call, 60);
    while (film.frames() < last && !film.full()) {
        screen->advance_frame();
        heard.end_frame();
        film.frame([&] { return flatten(screen->frame(call.window())); });
    }
    Record answer = film.write(call.arguments[1]);
    heard.tell(answer);
    return answer;
}

const Registered COMMAND{
    {"movie", "GAME OUT.png",
     "Films what a cartridge shows when it is switched on (--from N, --frames N, --every N, "
     "--columns N, --scale N, --size 320x208 for a window that is filled), or with --train TILESET "
     "its magnet train (--back 1, --time 0 to 3). --heard OUT.wav tells and writes what is "
     "heard.",
     movie}};

} // namespace

} // namespace tavrel::workbench
