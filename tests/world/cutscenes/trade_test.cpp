/*
 * Plays the trade animation on imported cartridges and checks its length, its sounds and what is
 * in view at chosen frames. Film holds together what the animation needs to run, with a Listener
 * as the sound port, so that sounds are counted instead of played. Each test makes a Film, asserts
 * that its movie exists and only then advances it.
 */
#include <gtest/gtest.h>

#include <map>

#include "cartridge_kit/imported_cartridge.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/world/cutscenes/trade_animation.h"
#include "game/world/state/link_session.h"
#include "test_game/test_game.h"
#include "test_game/test_services.h"

namespace tavrel {
namespace {

constexpr int EGG = 253;

/// Counts what is to be heard.
struct Listener : SilentPort {
    std::map<std::pair<SoundKind, int>, int> heard;

    SoundResult play(const Sound& sound) override {
        ++heard[{sound.kind, sound.index}];
        return {};
    }
    // Not const, because looking up an effect that was not heard adds it to the map with a count
    // of 0.
    int effects(int effect) { return heard[{SoundKind::EFFECT, effect}]; }
};

struct Film {
    explicit Film(const char* edition, TradeScene scene,
                  TradeMovie::Side side = TradeMovie::Side::PLAYER)
        : game(imported_cartridge(edition)),
          services{with.folders,  with.log,   with.clock, with.random, with.deferred, with.options,
                   with.settings, with.rules, with.input, sound,       with.mods},
          movie(Gen2TradeAnimation::open(services, *game, scene, side)) {}

    void run_to(int frame) {
        // Stops at the end of the movie too, so run_to(5000) plays it out, while one that runs on
        // for too long is still cut off.
        while (!movie->finished() && movie->frame() < frame) {
            movie->advance_frame();
        }
    }

    // Members are built in this order, whatever the initialiser list says: services is put
    // together from with and sound, and the movie is opened with services and game. Declared
    // further up, the movie would be opened with things not yet built. Being last, it is also
    // destroyed first.
    TestGame game;
    TestServices with;
    Listener sound;
    Services services;
    std::unique_ptr<Gen2TradeAnimation> movie;
};

TradeScene trade(int received = 4) {
    return {.given = {.species = 1, .species_name = "PUP", .sender_name = "ANNA"},
            .received = {.species = received, .species_name = "HOUND", .sender_name = "BO"}};
}

TEST(TradeAnimation, TakesItsTimeInEachEdition) {
    TradeScene capsule = trade();
    capsule.link_mode = Gen2LinkSession::LINK_TIMECAPSULE;
    const struct {
        const char* edition;
        TradeScene scene;
        int frames;
    } cases[] = {
        {"belvan", trade(), 2480}, {"belvan", capsule, 2163}, {"quenloe", trade(EGG), 2409}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.edition);
        Film film(c.edition, c.scene);
        ASSERT_TRUE(film.movie);
        film.run_to(5000);
        EXPECT_TRUE(film.movie->finished());
        EXPECT_EQ(film.movie->frame(), c.frames);
        EXPECT_EQ(film.sound.effects(Gen2Sfx::SFX_VELLBALLS_PLACED_ON_TABLE), 22);
        EXPECT_EQ(film.sound.effects(Gen2Sfx::SFX_SWITCH_MIRELK), 3) << "the ball bounces";
        EXPECT_EQ(film.sound.effects(Gen2Sfx::SFX_GOT_SAFARI_BALLS), 1);
    }
}

TEST(TradeAnimation, TheFirstToTravelDependsOnTheSide) {
    for (const auto side : {TradeMovie::Side::PLAYER, TradeMovie::Side::PARTNER}) {
        Film film("quenloe", trade(), side);
        ASSERT_TRUE(film.movie);
        while (film.movie->view().icon_species == 0) {
            film.movie->advance_frame();
        }
        // On the player's side the given species 1 travels first, on the partner's side the
        // received species 4.
        EXPECT_EQ(film.movie->view().icon_species, side == TradeMovie::Side::PLAYER ? 1 : 4);
        EXPECT_EQ(film.movie->view().figures.size(), 2u) << "the icon in its bubble";
    }
}

TEST(TradeAnimation, StandsStillWhileItIsHeld) {
    Film film("belvan", trade());
    ASSERT_TRUE(film.movie);
    film.run_to(150); // the cable is there, and the ball rests before it
    // Kept as a copy, so that the checks compare two moments, 70 frames apart, and not the view
    // with itself.
    const TradeMovieView before = film.movie->view();
    EXPECT_EQ(before.figures.size(), 1u);
    film.run_to(220);
    EXPECT_EQ(film.movie->view().figures.front().at, before.figures.front().at);
    EXPECT_EQ(film.movie->view().figures.front().figure, before.figures.front().figure);
}

} // namespace
} // namespace tavrel
