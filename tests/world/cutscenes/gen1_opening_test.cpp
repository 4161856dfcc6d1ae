/*
 * Plays the opening of the first generation, its title and the trade movie, and checks their pace
 * against counts of frames. The helper that counts goes on from the frame where the last call
 * stopped, so the calls in a test have to follow the order of the parts. Buttons go straight to
 * the opening between frames. The last test runs the animated objects on small tables of its own.
 */
#include <gtest/gtest.h>

#include "game/data/creatures/creature_data.h"
#include "game/world/cutscenes/gen1/animated_objects.h"
#include "game/world/cutscenes/gen1/gen1_opening.h"
#include "game/world/cutscenes/trade_movie.h"
#include "game/world/hosts/trades.h"
#include "test_game/test_game.h"
#include "test_game/test_services.h"

namespace tavrel {
namespace {

using Phase = Gen1Opening::Phase;

/// An opening, and the frames that pass in it.
struct PlayedOpening {
    explicit PlayedOpening(std::string_view edition, bool title_only = false)
        : game(TestGameBuilder::on_country(edition).build()),
          opening(Gen1Opening::create(*game, random, title_only)) {}

    template <typename Done>
    int frames_until(Done done) {
        // The condition is asked before each frame, so one that already holds costs 0, and 20000
        // means that it never came.
        int frames = 0;
        while (!done() && frames < 20000) {
            opening->advance_frame(silence);
            ++frames;
        }
        return frames;
    }
    int frames_until(Phase phase) {
        return frames_until([&] { return opening->phase() == phase; });
    }
    int frames_until_end() {
        return frames_until([&] { return opening->finished(); });
    }

    TestGame game;
    Random random;
    SilentPort silence;
    // Created from game and random, so it is declared after them and destroyed before them.
    std::unique_ptr<Gen1Opening> opening;
};

TEST(Gen1Opening, PlaysItsPartsAtTheirPace) {
    PlayedOpening tarsel("tarsel"), ostrin("ostrin");
    ASSERT_TRUE(tarsel.opening && ostrin.opening);
    // Notice: 3 + 5 + 4 + 180 + 3 + 4 + 1, in the third edition 2 less with the screen dark.
    EXPECT_EQ(tarsel.frames_until(Phase::PRESENTS), 201);
    EXPECT_EQ(ostrin.frames_until(Phase::PRESENTS), 199);
    // Stars: 64 + 3 + 40 falls at most + 30 + 6 * 24 + 40 + 3.
    const int stars = tarsel.frames_until(Phase::INTRO);
    EXPECT_EQ(ostrin.frames_until(Phase::INTRO), stars);
    // 1204 frames, counted from the start of the intro.
    EXPECT_EQ(ostrin.frames_until(Phase::TITLE), 1109 + 13 + 7 + 65 + 5 + 5);
}

TEST(Gen1Opening, DropsTheStarsOfItsCartridge) {
    constexpr int LAST_STAR = 23, TILE_OF_STARS = 162;
    PlayedOpening played("tarsel");
    played.frames_until([&opening = *played.opening] {
        // The loop ends with the last star or with the next part, so still being in PRESENTS
        // afterwards shows that the star came first.
        return opening.lcd.sprite(LAST_STAR).tile == TILE_OF_STARS ||
               opening.phase() == Phase::INTRO;
    });
    EXPECT_EQ(played.opening->phase(), Phase::PRESENTS);
}

TEST(Gen1Opening, ListensToTheButtonsWhereTheCartridgeDoes) {
    PlayedOpening held("miravo");
    // A goes down before the first frame and is not released in this opening.
    held.opening->press(Button::A);
    EXPECT_EQ(held.frames_until(Phase::PRESENTS), 201) << "the notice stands";
    EXPECT_LT(held.frames_until(Phase::INTRO), 80) << "A that is still held cuts the stars short";
    EXPECT_GT(held.frames_until(Phase::TITLE), 400) << "but only once";

    PlayedOpening title("miravo", true);
    title.frames_until([&] { return title.opening->reads_buttons(); });
    title.opening->press(Button::B);
    // B alone gets nowhere: 20000 is the limit of the helper, not an end.
    EXPECT_EQ(title.frames_until([&] { return title.opening->finished(); }), 20000);
    title.opening->press(Button::START);
    EXPECT_LT(title.frames_until_end(), 300);
    EXPECT_FALSE(title.opening->begins_anew());
}

TEST(Gen1Opening, NoShortPressOnTheTitleIsLost) {
    for (int moment = 0; moment < 240; moment += 24) {
        SCOPED_TRACE(moment);
        PlayedOpening title("tarsel", true);
        title.frames_until([&] { return title.opening->title_stands(); });
        // Lets exactly this many frames pass: for 0 the count is below 0 at the first question,
        // for 24 only after 24 frames.
        title.frames_until([left = moment]() mutable { return --left < 0; });
        // No frame passes between press and release, so the title has to remember the press.
        title.opening->press(Button::START);
        title.opening->release(Button::START);
        EXPECT_LT(title.frames_until_end(), 400);
    }
}

TEST(Gen1Opening, TitleShowsOneCreatureAfterTheOther) {
    PlayedOpening title("tarsel", true);
    // Remembers the species shown at the call and counts until another stands there. One that
    // followed itself would make a count too long, so the test also demands that neighbours
    // differ.
    const auto next = [&] {
        return title.frames_until([&, shown = title.opening->title_species()] {
            return shown != title.opening->title_species();
        });
    };
    // Each stays for 237 frames and those of unpacking its picture; the player tosses his ball
    // when a starter leaves, which takes nine more.
    const std::map<int, int> unpacking = {{1, 29},  {4, 30},  {7, 29}, {25, 27},
                                          {13, 25}, {32, 26}, {35, 27}};
    // Two changes pass unchecked, so that measuring begins in the frame in which a creature
    // appears.
    next();
    next();
    std::set<int> seen;
    for (int i = 0; i < 40; ++i) {
        const int mon = title.opening->title_species();
        const auto listed = unpacking.find(mon);
        const bool starter = mon == 1 || mon == 4 || mon == 7;
        // Species 1 stays 237 + 29 + 9 = 275 frames, species 25 stays 237 + 27 = 264, and one that
        // is not listed 237 + 30 = 267.
        EXPECT_EQ(next(), 237 + (listed == unpacking.end() ? 30 : listed->second) + 9 * starter)
            << mon;
        seen.insert(mon);
    }
    EXPECT_GT(seen.size(), 8u);
}

TEST(Gen1Opening, ThirdEditionLosesItsPatience) {
    PlayedOpening title("ostrin", true);
    const int frames = title.frames_until_end();
    EXPECT_GT(frames, 3072);
    EXPECT_LT(frames, 3400);
    // Nobody has pressed anything, and begins_anew tells this end from the one that START brings.
    EXPECT_TRUE(title.opening->begins_anew());
}

TEST(Gen1TradeMovie, ComesToItsEndOnBothSides) {
    TestServices with;
    const TradeScene scene{.given = {1, "FIRST", "ANNA", "ANNA", 6699},
                           .received = {4, "FOURTH", "BO", "BO", 42}};
    for (const char* edition : {"tarsel", "ostrin"}) {
        const TestGame game = TestGameBuilder::on_country(edition).build();
        for (const auto side : {TradeMovie::Side::PLAYER, TradeMovie::Side::PARTNER}) {
            const auto movie = open_trade_movie(with.services, *game, scene, side);
            ASSERT_TRUE(movie);
            int frames = 0;
            // A movie that never finishes stops at 10000 and fails the upper bound below.
            for (; !movie->finished() && frames < 10000; ++frames) {
                movie->advance_frame();
            }
            EXPECT_GT(frames, 1500);
            EXPECT_LT(frames, 3500);
        }
    }
    // A game that is not built on a country gets no movie.
    EXPECT_FALSE(open_trade_movie(with.services, *TestGameBuilder("tarsel").build(), scene));
}

/// The first creature's own colours begin with another white than those of the cable.
TEST(Gen1TradeMovie, StaysOnOnePaper) {
    TestServices with;
    const TestGame game = TestGameBuilder::on_country("tarsel").build();
    const auto movie = open_trade_movie(
        with.services, *game,
        {.given = {1, "FIRST", "ANNA", "ANNA", 6699}, .received = {4, "FOURTH", "BO", "BO", 42}});
    ASSERT_TRUE(movie);
    for (int frame = 0; frame < 600; ++frame) {
        movie->advance_frame();
        if (frame % 100 == 0) {
            EXPECT_EQ(movie->picture().at(0, 0), pixel_of(WHITE)) << frame;
        }
    }
}

TEST(Gen1AnimatedObjects, ShowTheirFiguresInTurn) {
    // A figure with the time n is shown for n + 1 runs: 2 gives tile 10 + 1 three times, and 1
    // gives it twice. After that, -1 keeps the last figure and -4 removes the object.
    const Record tables{
        {"spawn_states", List{List{0, 7}, List{1, 0}}},
        {"frames", List{List{List{0, 2}, List{1, 64}, List{-1, 0}}, List{List{0, 1}, List{-4, 0}}}},
        {"oam_sets", List{Record{{"tile", 10}, {"sprites", List(1, List{0, 0, 1, 0})}},
                          Record{{"tile", 20}, {"sprites", List(1, List{0, 0, 1, 0x30})}}}}};
    Gen1AnimatedObjects::Sprites sprites;
    Gen1AnimatedObjects objects(tables, sprites);
    const auto tiles = [&](int runs) {
        std::vector<int> seen;
        while (runs-- > 0) {
            objects.run();
            seen.push_back(sprites[0].tile);
        }
        return seen;
    };
    EXPECT_EQ(objects.spawn(2, {}), Gen1AnimatedObjects::NONE);
    EXPECT_EQ(objects.spawn(0, {88, 300}), 0);
    EXPECT_EQ(tiles(6), (std::vector{11, 11, 11, 21, 21, 21})) << "the last figure stays";
    // 300 wraps round a byte to 44, and 88 - 8 is 80.
    EXPECT_EQ(sprites[0], (Gen1Lcd::Sprite{44, 80, 21, 0x14}))
        << "flipped twice, and 8 to the left";
    objects.remove_all();
    // Places are given out from 0 upwards, and once all are taken the next spawn finds none.
    for (int place = 0; place < Gen1AnimatedObjects::OBJECTS; ++place) {
        EXPECT_EQ(objects.spawn(1, {}), place);
    }
    EXPECT_EQ(objects.spawn(1, {}), Gen1AnimatedObjects::NONE);
    EXPECT_EQ(tiles(3), (std::vector{11, 11, 0})) << "they delete themselves";
    EXPECT_EQ(objects.spawn(1, {}), 0);
}

} // namespace
} // namespace tavrel
