/*
 * Runs the cutscene movies frame by frame and checks when each sound begins, when a movie ends,
 * how many figures stand in view and what the drawn pages look like. A movie keeps the time:
 * advance_frame moves it one frame on, take_events hands over the sounds that have begun, and view
 * describes the moment. A separate page, made from cartridge data, turns such a view into a
 * picture. The tests only step forward, so their tables of cases run from early frames to late
 * ones.
 */
#include <gtest/gtest.h>

#include <map>

#include "cartridge_kit/imported_cartridge.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/data/game_data.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/world/map_data.h"
#include "game/world/cutscenes/belvan_corrith_intro.h"
#include "game/world/cutscenes/intro_movie.h"
#include "game/world/cutscenes/kestrune_presents.h"
#include "game/world/cutscenes/magnet_train.h"
#include "test_game/test_game.h"

namespace tavrel {
namespace {

using namespace Gen2Sfx;

/// What is heard, by the frame in which it begins. The last one is when the movie ends.
struct Heard {
    // Pairs of frame and sound number in the order in which they were taken. The order counts in
    // the comparison, even between two sounds of one frame.
    std::vector<std::pair<int, int>> sounds;
    int frames = 0;
    bool operator==(const Heard&) const = default;
};
// GoogleTest finds this by its name and argument type and uses it when a comparison fails, so a
// sound that has shifted is read as a list of frames instead of raw bytes.
void PrintTo(const Heard& heard, std::ostream* out) {
    for (const auto& [frame, sound] : heard.sounds) {
        *out << frame << ": " << sound << ", ";
    }
    *out << "ends " << heard.frames;
}

// Plays a movie from wherever it stands to its end. It is advanced in place and its frame counter
// is not reset, so a movie that has already run 25 frames goes on from 25.
Heard play(Movie&& movie) {
    Heard heard;
    // The limit keeps a movie without an end from hanging the test; it would be reported as ending
    // at 10000.
    while (!movie.finished() && movie.frame() < 10'000) {
        movie.advance_frame();
        // Events are taken after each step and before the end is looked at again, so a sound on
        // the closing frame is still heard: the magnet train begins SFX_TRAIN_ARRIVED at 375 and
        // ends at 375. The frame comes from the event itself, which is why that movie's first
        // sound is listed under 0 although it is taken after one advance.
        for (const MovieEvent& event : movie.take_events()) {
            heard.sounds.emplace_back(event.frame, event.sound);
        }
    }
    heard.frames = movie.frame();
    return heard;
}

TEST(Movies, KeepTheirTime) {
    EXPECT_EQ(play(Gen2KestrunePresents("quenloe")), (Heard{{{18, SFX_MORVIP_BOUNCE},
                                                             {50, SFX_MORVIP_BOUNCE},
                                                             {51, SFX_MORVIP_POP_UP},
                                                             {84, SFX_MORVIP_TRANSFORM},
                                                             {182, SFX_KESTRUNE_PRESENTS}},
                                                            396}));
    EXPECT_EQ(play(Gen2KestrunePresents("corrith")), (Heard{{{1, SFX_KESTRUNE_LOGO_BC}}, 346}));
    // Frame 1747 has two entries, the silence of sound 0 and then 83. Swapped, they would no
    // longer be equal to this list.
    EXPECT_EQ(play(Gen2BelvanCorrithIntro()), (Heard{{{1, 82},
                                                      {1747, 0},
                                                      {1747, 83},
                                                      {1767, SFX_BC_INTRO_MIRELK_APPEARS},
                                                      {1847, SFX_BC_INTRO_MIRELK_APPEARS},
                                                      {1927, SFX_BC_INTRO_MIRELK_APPEARS},
                                                      {2158, SFX_BC_INTRO_VORTAXEN_FIREBALL}},
                                                     2355}));
    EXPECT_EQ(play(Gen2IntroMovie()), (Heard{{{162, SFX_INTRO_GLYVANE_1},
                                              {467, SFX_INTRO_GLYVANE_2},
                                              {531, SFX_INTRO_GLYVANE_1},
                                              {732, SFX_INTRO_HALDRITH_3},
                                              {762, SFX_INTRO_HALDRITH_2},
                                              {802, SFX_INTRO_ZIBBET},
                                              {834, SFX_INTRO_ZIBBET},
                                              {1012, SFX_INTRO_GLYVANE_3},
                                              {1044, SFX_INTRO_GLYVANE_2},
                                              {1076, SFX_INTRO_GLYVANE_1},
                                              {1108, SFX_INTRO_GLYVANE_2},
                                              {1140, SFX_INTRO_GLYVANE_3},
                                              {1156, SFX_INTRO_GLYVANE_2},
                                              {1172, SFX_INTRO_GLYVANE_1},
                                              {1188, SFX_INTRO_GLYVANE_2},
                                              {1205, 98},
                                              {1385, SFX_INTRO_HALDRITH_4},
                                              {2433, SFX_INTRO_WHOOSH}},
                                             2441}));
    // The direction of the ride must change neither the sounds nor the length.
    for (const bool to_mercadon : {false, true}) {
        EXPECT_EQ(play(Gen2MagnetTrain(to_mercadon)),
                  (Heard{{{0, 5}, {375, SFX_TRAIN_ARRIVED}}, 375}));
    }
}

/// A movement counts the tiles of those before it: one tile too many, and others stand still.
TEST(Movies, ShowFiguresOfTheirSize) {
    // Reduces each figure to its number of parts, so a part too many or too few shows up at that
    // figure's own index.
    const auto sizes = [](std::span<const Figure> figures) {
        std::vector<std::size_t> sizes;
        std::ranges::transform(figures, std::back_inserter(sizes),
                               [](const Figure& figure) { return figure.parts().size(); });
        return sizes;
    };
    EXPECT_EQ(sizes(Gen2BelvanCorrithIntroPage::figures()),
              (std::vector<std::size_t>{1,  1,  4,  4,  6, 6, 27, 27, 29, 2,  1,  16, 16, 16,
                                        16, 16, 16, 16, 5, 5, 5,  4,  16, 36, 25, 25, 25}));
    EXPECT_EQ(
        sizes(Gen2IntroMoviePage::figures()),
        (std::vector<std::size_t>{36, 28, 30, 31, 25, 25, 25, 16, 1, 3, 7, 4, 8, 12, 20, 20, 20}));
}

TEST(Movies, EndWhenThePlayerWantsToGoOn) {
    Gen2KestrunePresents studio("quenloe");
    for (int i = 0; i < 20; ++i) {
        studio.advance_frame();
    }
    EXPECT_TRUE(studio.cancel());
    // Only the first call is answered with true; a movie that is already on its way out refuses
    // the second.
    EXPECT_FALSE(studio.cancel());
    // Frames 21 to 24 still show one figure, and frame 25 is the first without it. The same movie
    // is then played on from there and ends at 40, twenty frames after the cancel, instead of at
    // 396.
    for (int i = 0; i < 4; ++i) {
        studio.advance_frame();
        EXPECT_EQ(studio.view().figures.size(), 1u) << "the last picture stays a little";
    }
    studio.advance_frame();
    EXPECT_TRUE(studio.view().figures.empty());
    EXPECT_EQ(play(std::move(studio)).frames, 40);

    Gen2IntroMovie opening;
    opening.advance_frame();
    // This movie has no closing frames, so cancel finishes it at once. Its own first sound would
    // come at frame 162; after a single advance, the event at index 0 therefore stems from cancel.
    EXPECT_TRUE(opening.cancel());
    EXPECT_FALSE(opening.cancel());
    EXPECT_TRUE(opening.finished());
    EXPECT_EQ(opening.take_events().at(0).sound, 0) << "silence";
}

TEST(Movies, MoveTheirActorsByTheFrame) {
    struct Case {
        int frame;
        std::size_t actors;
    };
    Gen2BelvanCorrithIntro sea;
    // One movie serves all the cases, so their frames have to rise. A case with an earlier frame
    // would advance nothing and be checked at the later moment.
    for (const Case& c :
         {Case{11, 3}, {27, 4}, {400, 3}, {556, 4}, {1215, 0}, {1300, 2}, {1769, 1}, {1793, 0}}) {
        while (sea.frame() < c.frame) {
            sea.advance_frame();
        }
        EXPECT_EQ(sea.view().figures.size(), c.actors) << c.frame;
    }
}

TEST(Movies, TellTheirStoryInPictures) {
    const TestGame game(imported_cartridge("quenloe"));
    const auto page = Gen2IntroMoviePage::from_data(*game);
    ASSERT_TRUE(page);
    Gen2IntroMovie movie(&*game);
    // Empty at first, so the first comparison says little; the later ones demand that the scene
    // has changed since the previous stop.
    Picture last;
    for (const int frame : {100, 270, 850, 1530, 1710, 2300}) {
        while (movie.frame() < frame) {
            movie.advance_frame();
        }
        Picture now = page->picture(movie.view());
        // The top left pixel stands for the background, and more than 100 pixels have to differ
        // from it. The lambda refers to now, so it must be used before now is moved into last.
        const auto different = [&](const Pixel& pixel) { return pixel != now.pixels[0]; };
        EXPECT_GT(std::ranges::count_if(now.pixels, different), 100) << frame << " is not empty";
        EXPECT_NE(now, last) << frame;
        last = std::move(now);
    }
}

TEST(Movies, TheTrainTakesThePlayerAlong) {
    Gen2MagnetTrain there(false), back(true);
    EXPECT_EQ(there.view().player_frame, -1);
    struct Case {
        int frame, there, back;
    };
    // Modulo 256 the two rides mirror each other: one goes from 252 by 32 to 28 and by 160 to 188,
    // the other from 180 back by 32 to 148 and back by 160 to 244. At each stop the two positions
    // add up to 176, again modulo 256.
    for (const Case& c : {Case{0, 252, 180}, {163, 28, 148}, {375, 188, 244}}) {
        while (there.frame() < c.frame) {
            there.advance_frame();
            back.advance_frame();
        }
        EXPECT_EQ(there.view().player.x, c.there) << c.frame;
        EXPECT_EQ(back.view().player.x, c.back) << c.frame;
    }
    EXPECT_EQ(there.view().line_scrolls[48], 160);
    EXPECT_EQ(there.view().line_scrolls[47], there.view().line_scrolls[96]);
}

TEST(Movies, TheTrainGoesOnBesideTheHandheldsPicture) {
    // The window leaves 80 columns on either side of the handheld's 160 and 32 lines above and
    // below its 144; CORNER is where the handheld's top left pixel falls.
    constexpr Size WINDOW{320, 208};
    constexpr Point CORNER{80, 32};
    constexpr int TRAIN_LINE = 60, FIRST = 96;
    const TestGame game(imported_cartridge("quenloe"));
    const auto page =
        Gen2MagnetTrainPage::from_data(*game, {.tileset = game->tilesets().world_tileset(1)});
    ASSERT_TRUE(page);
    MagnetTrainView first;
    first.line_scrolls.fill(FIRST);
    const Picture wide = page->picture(first, WINDOW, CORNER);
    for (const int left : {96, 64, 16, -16, -64}) { // bytes, as the handheld has them
        MagnetTrainView later;
        // As bytes, -16 becomes 240 and -64 becomes 192. The comparison below keeps counting with
        // the negative number, so the wide picture has to go on past the point where the byte
        // wraps.
        later.line_scrolls.fill(static_cast<std::uint8_t>(left));
        const Picture seen = page->picture(later);
        for (int x = 0; x < seen.width; ++x) {
            // A smaller scroll shows what lay further left. With left at 64, the handheld's column
            // 0 is column 80 + 64 - 96 = 48 of the wide picture. With -64 it would be -80, so the
            // first 80 columns are left out. The right side needs no check, as the largest column
            // is 80 + 159 = 239 of 320.
            const int now = CORNER.x + x + left - FIRST;
            if (now >= 0) {
                ASSERT_EQ(wide.at(now, CORNER.y + TRAIN_LINE), seen.at(x, TRAIN_LINE))
                    << left << ' ' << x;
            }
        }
    }
    EXPECT_EQ(wide.at(0, CORNER.y - 1), wide.at(0, CORNER.y + 15)) << "trees above trees";
}

TEST(Movies, ThePlayerIsSeenAtTheTrainsWindow) {
    const TestGame game(imported_cartridge("quenloe"));
    const int station = game->maps().world_map(10, 12)->tileset;
    const auto page =
        Gen2MagnetTrainPage::from_data(*game, {.tileset = game->tilesets().world_tileset(station)});
    ASSERT_TRUE(page);
    Gen2MagnetTrain ride(false);
    while (ride.frame() < 250) {
        ride.advance_frame();
    }
    // The same moment without its player, as -1 is also the frame number before the player is
    // there at the start of a ride. All else being equal, each differing pixel is owed to the
    // player.
    MagnetTrainView empty = ride.view();
    empty.player_frame = -1;
    const Picture taken = page->picture(ride.view()), free = page->picture(empty);
    int seen = 0;
    for (std::size_t i = 0; i < taken.pixels.size(); ++i) {
        seen += taken.pixels[i] != free.pixels[i];
    }
    EXPECT_GT(seen, 50) << "more than a tuft of hair";
}

TEST(Figures, TurnRoundTheirPlaceAndEndAtFortyObjects) {
    // The first figure is one tile wide and two high, starting at tile 5 with a step of 3, so tile
    // 5 lies at (-8, -16) and tile 8 at (-8, -8). The second one has 36 parts.
    std::vector<Figure> figures{Figure(5).add({-8, -16}, Size{1, 2}, 0, 3),
                                Figure(0).add({0, 0}, Size{6, 6})};
    const std::vector<PlacedFigure> turned{{0, {10, 20}, {true, true}}};
    // Mirrored about its place, an 8 pixel tile at -8 lands at 0 and one at -16 lands at 8.
    // Objects come out 8 columns further left and 16 lines higher than their numbers: x is 10 + 0
    // - 8 = 2, and y is 20 + 8 - 16 = 12 for tile 5 and 20 + 0 - 16 = 4 for tile 8.
    EXPECT_EQ(objects_of(turned, figures),
              (std::vector<ScreenObject>{{{2, 12}, 5, {true, true}}, {{2, 4}, 8, {true, true}}}));
    const std::vector<PlacedFigure> many{{1, {250, 20}}, {1, {0, 20}}};
    const std::vector<ScreenObject> objects = objects_of(many, figures);
    // Two figures of 36 parts ask for 72 objects, and 40 are kept.
    EXPECT_EQ(objects.size(), 40u);
    // The second tile of the top row is at 250 + 8 = 258, which wraps to 2, and 2 - 8 gives -6.
    EXPECT_EQ(objects[1].at.x, -6) << "the left edge follows the right one";
}

} // namespace
} // namespace tavrel
