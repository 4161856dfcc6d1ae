/*
 * Puts a game into a named situation, lets it run and writes the pictures to a file, or lists the
 * situations if arguments are missing. stage() begins a StagedGame at a place, shows the situation
 * as often as asked and then plays any further lines. Film and sounds are fed by a hook that runs
 * after each frame.
 */
#include "staging/staged_game.h"

#include <cstdio>

#include "game/core/text.h"
#include "game/options/options.h"
#include "staging/situation.h"
#include "workbench/command.h"
#include "workbench/film.h"
#include "workbench/heard_sounds.h"

namespace tavrel::workbench {

namespace {

Record list_situations() {
    for (const Situation& situation : situations()) {
        std::printf("%-24s %-52s %s%s\n", std::string(situation.name).c_str(),
                    std::string(situation.arguments).c_str(), std::string(situation.what).c_str(),
                    situation.goes_on ? " (--times goes on)" : "");
    }
    return Result().to_record();
}

Record stage(const Call& call) {
    // GAME and NAME without a file to write give the list as well.
    if (call.arguments.size() < 3) {
        return list_situations();
    }
    const std::string& name = call.arguments[1];
    // Kept in a variable because situation points into it and is still read in the loop below.
    const std::vector<Situation> all = situations();
    const auto situation = std::ranges::find(all, name, &Situation::name);
    if (situation == all.end()) {
        return Result::refusal("Alone, the command lists all situations: none is called \"" + name +
                               "\".")
            .to_record();
    }
    Games games(call);
    HeardSounds heard(call);
    StagedGame game(games.called(call.arguments[0]), games.library, heard.port());
    game.journey.services.options.screen_fill = true;
    std::string place = call.launch.value_of("--at"); // 24/3,12,30
    // begin() gets the parts with spaces between them: "24/3,12,30" becomes "24/3 12 30".
    std::ranges::replace(place, ',', ' ');
    if (const Result begun = game.begin(place); !begun) {
        return begun.to_record();
    }
    const auto picture = [&] { return flatten(game.journey.screen().frame(call.window())); };
    const std::vector<std::string> with = split_text(call.launch.value_of("--with"), ',');
    Film film(call, 0);
    // Set only after begin(), so the frames that lead up to the place are neither filmed nor
    // heard. It refers to locals of this function and must not run after it.
    game.journey.after_frame = [&] {
        heard.end_frame();
        film.frame(picture);
    };
    for (int time = call.number("--times", 1, 1000); time > 0; --time) {
        game.show(name, with);
        game.frames(call.number("--frames", situation->frames));
    }
    std::string then = call.launch.value_of("--then");
    // Each part becomes a line of the journey: "press A 2; wait 60" makes two.
    std::ranges::replace(then, ';', '\n');
    const Result played = game.journey.play(then);
    // If no picture was kept on the way, the sheet shows how things stand at the end, after the
    // lines of --then.
    if (film.empty()) {
        film.add(picture());
    }
    Record answer = film.write(call.arguments[2]);
    answer["frames"] = film.frames();
    answer["note"] = game.last_note();
    heard.tell(answer);
    // If the journey fails its refusal is the answer, but the sheet has been written by then and
    // shows how far it came.
    return played ? answer : played.to_record();
}

const Registered STAGE{
    {"stage", "[GAME] [NAME] [OUT.png]",
     "Puts a game into a situation, as surf_use, and draws it. Alone it lists all situations.",
     filming({{"--with 57,1", "what the situation asks for, in that order"},
              {"--times 3", "goes on so often"},
              {"--frames 60", "until it is drawn"},
              {"--then \"press A 2; wait 60\"", "lines of a journey, played after that"},
              {"--at 24/3,12,30", "on that map, column and row"},
              SIZE,
              HEARD}),
     stage}};

} // namespace

} // namespace tavrel::workbench
