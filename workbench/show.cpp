/*
 * Films a single screen of a game without playing up to it. film_show() looks the name up in
 * SHOWS, whose function opens the screen with test services and made-up data. It then advances the
 * screen frame by frame, offers each picture to the film and may press A at regular intervals,
 * until enough frames have passed or the film is full.
 */
#include <algorithm>

#include "game/core/random.h"
#include "game/core/result.h"
#include "game/render/host/handheld_screen.h"
#include "game/save/new_game.h"
#include "game/world/endings/credits_screen.h"
#include "game/world/endings/diploma_screen.h"
#include "game/world/endings/hall_of_fame_screen.h"
#include "game/world/minigames/slot_machine_screen.h"
#include "game/world/minigames/surfing/surfing_screen.h"
#include "game/world/state/world_state.h"
#include "test_game/test_services.h"
#include "workbench/command.h"
#include "workbench/film.h"
#include "workbench/heard_sounds.h"

namespace tavrel::workbench {

namespace {

using Opened = std::unique_ptr<HandheldScreen>;

// Save and state are locals and gone once the screen is returned, so what the screen keeps must
// not refer to them.
Opened hall_of_fame(const Services& services, const GameData& data) {
    const auto save = create_development_save(data, 0, Gen2Rules());
    Gen2WorldState state;
    return HallOfFameScreen::open(services, data, fame_show(data, *save, state),
                                  HallOfFameScreen::Mode::SHOW);
}

Opened credits(const Services& services, const GameData& data) {
    return CreditsScreen::open(services, data, false);
}

Opened diploma(const Services& services, const GameData& data) {
    return DiplomaScreen::open(services, data, "ANNA", false);
}
Opened high_score(const Services& services, const GameData& data) {
    return DiplomaScreen::open_high_score(services, data, "ANNA", 0x1234, false);
}
Opened portrait(const Services& services, const GameData& data) {
    // The save is a temporary that lives until open_photo() has returned, and its first party
    // member with it.
    return DiplomaScreen::open_photo(services, data,
                                     create_development_save(data, 0, Gen2Rules())->party[0]);
}
Opened surfing(const Services& services, const GameData& data) {
    // Being static it outlives this function, and the fixed seed gives the same course in each run
    // of the program.
    static Random random(1); // the screen keeps it
    auto game = SurfingGame::create(data, random, {});
    // Null if no game could be made from this data; film_show() turns that into a refusal.
    return game ? std::make_unique<SurfingScreen>(services, std::move(game)) : nullptr;
}
Opened slots(const Services& services, const GameData& data) {
    constexpr int COINS = 50;
    static Random random(1); // the machine keeps it
    return SlotMachineScreen::open(services, data, COINS, true, random);
}

// One row for each name that the command takes. A new one needs its opening function, a row in
// SHOWS and a word in the help text of SHOW.
struct Show {
    std::string_view name;
    Opened (*open)(const Services& services, const GameData& data);
};
constexpr Show SHOWS[] = {{"fame", hall_of_fame},     {"credits", credits},   {"diploma", diploma},
                          {"high_score", high_score}, {"portrait", portrait}, {"slots", slots},
                          {"surfing", surfing}};

Record film_show(const Call& call) {
    Games games(call);
    const std::shared_ptr<const GameData> data = games.called(call.arguments[0]);
    HeardSounds heard(call);
    // The services use the port of heard, and the screen uses the services, so they are declared
    // in this order and destroyed in the reverse.
    TestServices with(heard.port());
    const auto* const show = std::ranges::find(SHOWS, call.arguments[1], &Show::name);
    // An unknown name and a screen that would not open both end as null and share one refusal.
    const Opened screen = show == std::end(SHOWS) ? nullptr : show->open(with.services, *data);
    if (!screen) {
        return Result::refusal("This cartridge has no \"" + call.arguments[1] +
                               "\". \"workbench help show\" lists what there is.")
            .to_record();
    }
    const int last = call.number("--to", 1200), press = call.number("--press", 0);
    Film film(call, 30);
    // Whichever comes first ends it, so a full film can stop before --to is reached.
    while (film.frames() < last && !film.full()) {
        screen->advance_frame();
        film.frame([&] { return flatten(screen->frame(call.window())); });
        // With --press 30, A comes after frames 30, 60, 90 and so on. The default 0 means no
        // press, and testing it first also avoids a division by zero.
        if (press > 0 && film.frames() % press == 0) {
            // Down and up fall between two frames, after the picture was taken, so the effect can
            // be seen from the next frame on.
            screen->handle_button(Button::A);
            screen->release_button(Button::A);
        }
        // Comes after the press, so a sound that the button sets off at once still belongs to this
        // frame.
        heard.end_frame();
    }
    Record answer = film.write(call.arguments[2]);
    heard.tell(answer);
    return answer;
}

const Registered SHOW{{"show", "GAME NAME OUT.png",
                       "Films fame, credits, diploma, high_score, portrait, slots or surfing.",
                       filming({{"--to 1200", "how long it runs"},
                                {"--press 30", "A, every so many frames"},
                                SIZE,
                                HEARD}),
                       film_show}};

} // namespace

} // namespace tavrel::workbench
