/*
 * Plays a trade movie from start to end without a window and turns it into a picture file plus a
 * record. The game data named by the first argument supplies both traded creatures, the movie runs
 * against test services whose sound goes to a listener, and each frame passes through the film.
 * The film's record is then completed with the frame count and what was heard.
 */
#include "game/data/creatures/creature_data.h"
#include "game/world/cutscenes/trade_movie.h"
#include "game/world/hosts/trades.h"
#include "test_game/test_services.h"
#include "workbench/command.h"
#include "workbench/film.h"
#include "workbench/heard_sounds.h"

namespace tavrel::workbench {

namespace {

Record trade(const Call& call) {
    Games games(call);
    const std::shared_ptr<const GameData> data = games.called(call.arguments[0]);
    const auto mon = [&](int species, const char* sender) {
        return TradedMon{.species = species,
                         .species_name = data->creatures().species(species).name,
                         .sender_name = sender,
                         .ot_name = sender,
                         .ot_id = 4711,
                         .catcher = TradedMon::Catcher::GIRL};
    };
    // Made before the services, which take its port, and so destroyed after them.
    HeardSounds heard(call);
    TestServices services(heard.port());
    // Only 2 picks the partner's side: --side 3 still shows the player's.
    const auto movie = open_trade_movie(
        services.services, *data,
        {.given = mon(call.number("--given", 1), "NERA"),
         .received = mon(call.number("--received", 4), "OLGA")},
        call.number("--side", 1) == 2 ? TradeMovie::Side::PARTNER : TradeMovie::Side::PLAYER);
    if (!movie) {
        return Result::refusal("This cartridge has no such movie.").to_record();
    }
    Film film(call, 30);
    // The order matters: the movie advances, the sounds of that step are closed off as one frame,
    // and only then is the picture offered.
    while (!movie->finished()) {
        movie->advance_frame();
        heard.end_frame();
        film.frame([&] { return movie->picture(); });
    }
    Record answer = film.write(call.arguments[1]);
    answer["frames"] = film.frames();
    heard.tell(answer);
    return answer;
}

const Registered COMMAND{
    {"trade", "GAME OUT.png",
     "Films the movie of a trade (--given N, --received N, 253 is an egg, --side 2 for the "
     "partner's, --from N, --every N frames, --columns N, --scale N, --heard OUT.wav)",
     trade}};

} // namespace

} // namespace tavrel::workbench
