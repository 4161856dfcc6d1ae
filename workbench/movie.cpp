/*
 * Films the opening of a cartridge frame by frame until the wanted end is reached or the film is
 * full. In each round the screen advances, the sounds of that frame are closed, and the frame is
 * offered to the film, so picture and sound keep step. What was heard is added to the film's
 * answer.
 */
#include "game/world/cutscenes/opening_screen.h"
#include "test_game/test_services.h"
#include "workbench/command.h"
#include "workbench/film.h"
#include "workbench/heard_sounds.h"

namespace tavrel::workbench {

namespace {

Record movie(const Call& call) {
    Games games(call);
    const std::shared_ptr<const GameData> data = games.called(call.arguments[0]);
    HeardSounds heard(call);
    TestServices services(heard.port());
    const auto screen = OpeningScreen::open(services.services, *data);
    if (!screen) {
        return Result::refusal("This cartridge has no such movie.").to_record();
    }
    // Counted from the start of the movie: "--from 600 --frames 300" ends at 900, and the first
    // 600 frames are played as well.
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

const Registered MOVIE{{"movie", "GAME OUT.png",
                        "Films what a cartridge shows when it is switched on.",
                        filming({{"--frames 3600", "how long it runs"}, SIZE, HEARD}), movie}};

} // namespace

} // namespace tavrel::workbench
