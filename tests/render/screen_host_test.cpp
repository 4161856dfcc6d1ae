/*
 * Drives the screen host frame by frame: begin takes the window and drops the old layers, the
 * display calls stack new ones, and frame returns them placed in window pixels, which flatten
 * paints into one picture to compare. The zoom step and the sub-pixel setting outlast begin;
 * layers do not. Later tests advance the view cover and the scatter wipe by frames, and the last
 * one runs two viewers with a cartridge and without a game.
 */
#include <cmath>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "cartridge_kit/imported_cartridge.h"
#include "game/data/creatures/trainer_data.h"
#include "game/input/keys.h"
#include "game/render/host/scatter_wipe.h"
#include "game/render/host/screen_host.h"
#include "game/render/viewer/picture_viewer.h"
#include "game/render/viewer/text_viewer.h"
#include "test_game/test_game.h"
#include "test_game/test_services.h"

namespace tavrel {
namespace {

using testing::ElementsAre;

constexpr Pixel RED{255, 0, 0, 255}, GREEN{0, 255, 0, 255}, BLACK_PIXEL{0, 0, 0, 255},
    WHITE_PIXEL{255, 255, 255, 255};

Layer of(Picture picture, double x = 0, double y = 0) {
    Layer layer;
    layer.picture = share(std::move(picture));
    layer.x = x;
    layer.y = y;
    return layer;
}

TEST(ScreenHost, FitsEveryWindow) {
    struct Case {
        Size window;
        bool expanded;
        int step;
        double scale;
        Size view, drawn;
        Point picture; ///< its corner in the buffer
    };
    // Step 0 takes the largest whole scale at which 160 by 144 fits, but at least 1: 1280 by 720
    // gives min(8, 5) = 5. Expanded, the step adds to it, up to twice that scale and down through
    // 0.5 to 0.25. The view grows from 160 by 144 in steps of 32 until it covers the window: scale
    // 4 needs 320 by 180 and takes 320 by 208. Framed, the step has no effect.
    const Case cases[] = {
        {{1280, 720}, false, 3, 5, {160, 144}, {800, 720}, {0, 0}},
        {{1280, 720}, true, 0, 5, {256, 144}, {1280, 720}, {48, 0}},
        {{1280, 720}, true, -1, 4, {320, 208}, {1280, 832}, {80, 32}},
        {{1280, 720}, true, -99, 0.25, {5120, 2896}, {1280, 724}, {2480, 1376}},
        {{1920, 1080}, true, 0, 7, {288, 176}, {2016, 1232}, {64, 16}},
        {{800, 600}, true, 4, 8, {160, 144}, {1280, 1152}, {0, 0}},
        {{800, 600}, true, 99, 8, {160, 144}, {1280, 1152}, {0, 0}},
        {{160, 144}, true, -1, 0.5, {320, 304}, {160, 152}, {80, 80}},
        {{10, 10}, false, 0, 1, {160, 144}, {160, 144}, {0, 0}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(testing::Message() << c.window.width << " " << c.expanded << " " << c.step);
        ScreenHost host;
        host.set_zoom_step(c.step);
        host.begin(c.window, c.expanded);
        EXPECT_EQ(host.map().scale, c.scale);
        EXPECT_EQ(host.map().view, c.view);
        EXPECT_EQ(host.map().drawn(), c.drawn);
        // The picture sits in the middle of the view: (320 - 160) / 2 = 80 and (208 - 144) / 2 =
        // 32.
        EXPECT_EQ(ScreenHost::hardware_corner(host.map().view), c.picture);
    }
}

TEST(ScreenHost, OnlyTheMapIsZoomed) {
    constexpr Size WINDOW{800, 600};
    const auto text_at = [WINDOW](int step) {
        ScreenHost host;
        host.set_zoom_step(step);
        host.begin(WINDOW, true);
        host.display_map(of(Picture(8, 8, RED)));
        host.display(of(Picture(160, 48, GREEN), 0, 96));
        std::vector<Layer> layers = host.frame().layers;
        EXPECT_EQ(layers.at(0).scale, 4 + step);
        // Each call shares a picture of its own; without it the comparison covers scale and place.
        layers.at(1).picture = nullptr;
        return layers.at(1);
    };
    const Layer fitting = text_at(0);
    EXPECT_EQ(fitting.scale, 4);
    EXPECT_EQ(text_at(2), fitting);
    EXPECT_EQ(text_at(-2), fitting);
}

TEST(ScreenHost, TellsWhenItsSizesChange) {
    ScreenHost host;
    std::vector<int> views, natives;
    host.view_size_changed.listen([&](Size size) { views.push_back(size.width); });
    host.native_size_changed.listen([&](Size size) { natives.push_back(size.width); });
    host.begin({1280, 720}, true);
    // 1279 / 5 is 255.8 and still needs a view 256 wide, so no signal goes out.
    host.begin({1279, 720}, true); // grows in steps
    EXPECT_EQ(host.step_zoom(-1), 4);
    EXPECT_THAT(views, ElementsAre(256, 320));
    EXPECT_THAT(natives, ElementsAre(1280));
    // The rectangle keeps the fitting scale 5 although the map is at 4: 160 * 5 = 800 wide, with
    // (1280 - 800) / 2 = 240 to its left.
    EXPECT_EQ(host.screen_rect(), (Rect{240, 0, 800, 720}));
    host.begin({1280, 720}, false);
    EXPECT_EQ(host.step_zoom(1), 5) << "framed, the zoom stays";
}

TEST(ScreenHost, TheZoomOutlastsASmallerWindow) {
    ScreenHost host;
    host.begin({1280, 720}, true);
    host.set_zoom_step(5);
    // The small window fits scale 2 and stops at 4, though a step of 5 asks for 7. The step itself
    // is kept, so the large window shows 5 + 5 = 10 again.
    host.begin({320, 288}, true);
    EXPECT_EQ(host.map().scale, 4);
    EXPECT_EQ(host.step_zoom(1), 4) << "as far as it goes there";
    host.begin({1280, 720}, true);
    EXPECT_EQ(host.map().scale, 10);
    host.begin({320, 288}, true);
    // Scale 4 is step 2 here, and stepping down counts from that, not from the stored 5.
    host.step_zoom(-1);
    EXPECT_EQ(host.zoom_step(), 1) << "who steps begins with what he sees";
    host.set_zoom_step(-99);
    EXPECT_EQ(host.step_zoom(1), 0.5) << "the way back begins at once";
}

TEST(ScreenHost, PlacesLayersWithinAPixel) {
    ScreenHost host;
    const auto x_of = [&host](double x) {
        host.begin({1280, 1152}, false); // eight window pixels each
        host.display(of(Picture(8, 8, RED), x));
        return host.frame().layers.at(0).x;
    };
    EXPECT_EQ(host.subpixel_steps(), 1);
    EXPECT_EQ(x_of(1.4), 8);
    EXPECT_EQ(x_of(1.5), 16);
    host.set_subpixel(true);
    // A step is a whole number of window pixels, so the count divides the scale: 8 / 4 = 2, and
    // below 9 / 3 = 3 and 14 / 2 = 7. Thus 1.4 becomes 6 quarters, 6 * 2 = 12 window pixels.
    EXPECT_EQ(host.subpixel_steps(), 4);
    EXPECT_EQ(x_of(1.4), 12) << "to the nearest quarter";
    EXPECT_EQ(x_of(1.375), 12) << "half way goes up";
    EXPECT_EQ(x_of(1.375 - 1e-9), 12) << "and a hair below it too, or tiles would part";
    EXPECT_EQ(x_of(-0.2), -2);

    for (const auto& [fit, steps] : {std::pair{1, 1}, {5, 5}, {7, 7}, {9, 3}, {11, 11}, {14, 2}}) {
        host.begin({160 * fit, 144 * fit}, false);
        EXPECT_EQ(host.subpixel_steps(), steps) << fit;
    }
}

TEST(ScreenHost, StacksAndMasksItsLayers) {
    ScreenHost host;
    const Size window{320, 144}; // eighty pixels on either side
    const auto draw = [&](bool page) {
        host.begin(window, true);
        host.display_native(of(Picture(320, 144, GREEN)));
        host.display_map(of(Picture(32, 144, RED)));
        // Picture column 0 is buffer column 80. The content starts at -40, buffer column 40, but
        // is cut at 80; the map, 32 wide, leaves column 40 to the native layer.
        host.display_content(of(Picture(400, 8, RED), -40, 8));
        if (page) {
            host.display(of(Picture(160, 144, WHITE_PIXEL)));
            // This covers picture columns 156 to 163; those from 160 on fall under the mask, so
            // buffer column 239 is black and 240 white.
            host.display(of(Picture(8, 8, BLACK_PIXEL), 156, 0));
        }
        return flatten(host.frame());
    };
    Picture shown = draw(false);
    EXPECT_EQ(shown.at(0, 0), RED) << "the buffer";
    EXPECT_EQ(shown.at(40, 0), GREEN) << "below it what is native";
    EXPECT_EQ(shown.at(79, 8), GREEN) << "content is cut to the picture";
    EXPECT_EQ(shown.at(80, 8), RED);

    shown = draw(true);
    EXPECT_EQ(shown.at(0, 0), WHITE_PIXEL) << "the surroundings take the page's colour";
    EXPECT_EQ(shown.at(239, 0), BLACK_PIXEL);
    EXPECT_EQ(shown.at(240, 0), WHITE_PIXEL) << "so is the interface";
    const ScreenFrame first = host.frame();
    EXPECT_EQ(host.frame(), first) << "nothing is made anew";

    host.set_interface_masked(false);
    EXPECT_EQ(flatten(host.frame()).at(0, 0), RED);
    host.set_interface_masked(true);

    host.begin(window, true);
    // A backdrop one pixel too narrow is refused. Once taken, it fills the surroundings in place
    // of the field's colour.
    EXPECT_FALSE(host.display_backdrop(share(Picture(319, 144, GREEN))));
    EXPECT_TRUE(host.display_backdrop(share(Picture(320, 144, GREEN))));
    host.display_field(BLACK);
    shown = flatten(host.frame());
    EXPECT_EQ(shown.at(79, 0), GREEN);
    EXPECT_EQ(shown.at(80, 0), BLACK_PIXEL);

    host.set_white(true);
    EXPECT_EQ(flatten(host.frame()), Picture(320, 144, WHITE_PIXEL));
}

TEST(ScreenHost, OnlyWhatIsOpaqueGivesTheSurroundingsItsColour) {
    ScreenHost host;
    host.begin({320, 144}, true);
    host.display_field(Color{0, 1, 0, 1});
    Picture glass(160, 144, RED);
    // One clear pixel disqualifies the page, so the sides keep the green of the field below it.
    glass.pixels[0].a = 0;
    host.display(of(std::move(glass)));
    EXPECT_EQ(flatten(host.frame()).at(0, 0), GREEN);
}

TEST(ScreenHost, CarriesTheLinesOfAFilmOutIntoTheShade) {
    Picture film(160, 144, WHITE_PIXEL);
    std::fill_n(film.pixels.begin(), 160 * 20, BLACK_PIXEL);
    std::fill_n(film.pixels.begin() + 160 * 30, 79, RED); // too short to be a line's colour
    // 81 of 160 pixels are enough to give a line its colour, while the 79 red ones above leave
    // theirs white.
    std::fill_n(film.pixels.begin() + 160 * 40, 81, GREEN);
    ScreenHost host;
    // This leaves 32 pixels on each side, so film line n is shown at 32 + n. Rows above and below
    // the film take the colour of its first and last line.
    host.begin({224, 208}, true);
    host.display_film(share(film));
    const Picture shown = flatten(host.frame());
    const Pixel white = ScreenHost::shaded(WHITE_PIXEL), green = ScreenHost::shaded(GREEN),
                black = ScreenHost::shaded(BLACK_PIXEL);
    EXPECT_TRUE(white != WHITE_PIXEL && black != BLACK_PIXEL) << "one sees where things come in";
    EXPECT_EQ(shown.at(0, 0), black);
    EXPECT_EQ(shown.at(223, 32 + 19), black);
    EXPECT_EQ(shown.at(0, 32 + 20), white);
    EXPECT_EQ(shown.at(0, 32 + 30), white);
    EXPECT_EQ(shown.at(223, 32 + 40), green);
    EXPECT_EQ(shown.at(0, 207), white);
    const ScreenFrame first = host.frame();
    EXPECT_EQ(host.frame(), first);
    host.display_field(BLACK);
    EXPECT_EQ(flatten(host.frame()).at(0, 207), BLACK_PIXEL) << "a page lies over it";
}

TEST(ScreenHost, ShowsWhoeverLeavesThePictureWhole) {
    ScreenHost host;
    const auto walker_at = [&](double x, bool expanded, bool page_above = false) {
        host.begin({320, 144}, expanded); // eighty pixels on either side
        host.display_field(WHITE);
        // He stays solid with half his width, 20 of 40 columns, outside the picture at x = 140. At
        // 150, with 30 outside, he fades evenly on both sides of the edge, and at 160 nothing is
        // drawn.
        host.display_passing(of(Picture(40, 40, BLACK_PIXEL), x, 0));
        if (page_above) {
            host.display_field(WHITE);
        }
        return flatten(host.frame());
    };
    EXPECT_EQ(walker_at(150, false).at(80 + 160, 0), BLACK_PIXEL) << "the window's own black";
    EXPECT_EQ(walker_at(140, true).at(80 + 179, 0), BLACK_PIXEL);
    EXPECT_EQ(walker_at(-20, true).at(80 - 20, 0), BLACK_PIXEL);
    const Pixel leaving = walker_at(150, true).at(80 + 159, 0);
    EXPECT_EQ(leaving, walker_at(150, true).at(80 + 160, 0)) << "without a seam";
    EXPECT_GT(leaving.r, 0);
    EXPECT_EQ(walker_at(160, true), Picture(320, 144, WHITE_PIXEL)) << "he has gone";
    EXPECT_EQ(walker_at(140, true, true), Picture(320, 144, WHITE_PIXEL)) << "he is covered";
}

TEST(ScreenHost, APageMayNameTheColourAroundIt) {
    ScreenHost host;
    host.begin({320, 144}, true);
    const SharedPicture page = share(Picture(160, 144, WHITE_PIXEL));
    host.display_on({0, 1, 0, 1}, page);
    EXPECT_EQ(flatten(host.frame()).at(0, 0), GREEN);
    EXPECT_EQ(flatten(host.frame()).at(80, 0), WHITE_PIXEL);
}

TEST(ViewCover, ClosesRebuildsAndOpens) {
    ScreenHost host;
    int rebuilt = 0;
    host.play_view_cover([&] { ++rebuilt; });
    EXPECT_EQ(rebuilt, 1) << "nobody looks yet";
    EXPECT_FALSE(host.view_cover_active());

    host.begin({160, 144}, false);
    // Counts cells of 8 by 8 pixels, of which the picture holds 20 * 18 = 360. Layers last until
    // the next begin, so the same page can be flattened again after an advance.
    const auto black = [&host] {
        const Picture shown = flatten(host.frame());
        return std::ranges::count(shown.pixels, BLACK_PIXEL) / 64;
    };
    const auto run = [&host](int frames) {
        for (int i = 0; i < frames; ++i) {
            host.advance_frame();
        }
    };
    host.set_white(false);
    host.display(of(Picture(160, 144, GREEN)));
    host.play_view_cover([&] { ++rebuilt; });
    EXPECT_EQ(black(), 0);
    run(2);
    EXPECT_EQ(black(), 12);
    run(15);
    EXPECT_EQ(black(), 16 * 12);
    run(8);
    EXPECT_EQ(black(), 360);
    EXPECT_EQ(rebuilt, 1);
    // The 26th frame rebuilds behind a closed cover, so the change is not seen. Opening takes 25
    // more, and the 52nd frame ends it.
    run(1);
    EXPECT_EQ(rebuilt, 2);
    EXPECT_EQ(black(), 360);
    run(25);
    EXPECT_EQ(black(), 0);
    EXPECT_TRUE(host.view_cover_active());
    run(1);
    EXPECT_FALSE(host.view_cover_active());

    host.play_view_cover([&] { ++rebuilt; });
    // Ten frames in, the cover is still closing and its rebuild is pending. A new cover runs that
    // one first and starts again with nothing black; settling then runs the new one's without
    // further frames.
    run(10);
    host.play_view_cover([&] { rebuilt += 10; });
    EXPECT_EQ(rebuilt, 3) << "what still had to be rebuilt was";
    EXPECT_EQ(black(), 0);
    host.settle_view_cover();
    EXPECT_EQ(rebuilt, 13);
}

TEST(ViewCover, IsMadeOfWholePixels) {
    ScreenHost host;
    host.begin({640, 480}, false);
    host.play_view_cover([] {});
    for (int i = 0; i < 12; ++i) {
        host.advance_frame();
    }
    for (const Layer& cells : host.frame().layers) {
        const RectF seen = cells.seen();
        EXPECT_EQ(seen.y, std::round(seen.y)) << "else what lies below shines through in between";
        EXPECT_EQ(seen.height, std::round(seen.height));
    }
}

TEST(ScatterWipe, TakesTheFirstFreePlaceDrawn) {
    // The draws are read in pairs of row and column: (3, 4), the same again, which is passed over,
    // then (17, 19) and (0, 0). Three different cells turn black.
    ScriptedRandom random{3, 4, 3, 4, 17, 19, 0, 0};
    ScatterWipe wipe(random);
    wipe.advance_frame();
    EXPECT_EQ(random.draws(), 0);
    wipe.advance_frame();
    EXPECT_EQ(wipe.cells().at(4, 3), ScatterWipe::CELL_BLACK) << "the row is drawn first";
    EXPECT_EQ(wipe.cells().at(19, 17), ScatterWipe::CELL_BLACK);
    EXPECT_EQ(std::ranges::count(wipe.cells().pixels, ScatterWipe::CELL_BLACK), 3)
        << "the others found no free place";
}

TEST(Viewers, ShowWhatACartridgeHolds) {
    const TestGame game(imported_cartridge("quenloe"));
    TestServices services;
    const Size window{160, 144};

    PictureViewer pictures(services.options, &*game);
    EXPECT_EQ(pictures.caption(), game->title() + "   #001 HEDGELING   front   normal");
    const Picture normal = flatten(pictures.frame(window));
    EXPECT_TRUE(pictures.handle_key(keys::S));
    EXPECT_NE(flatten(pictures.frame(window)), normal);
    // Left from the first species wraps round to the last, 251.
    EXPECT_TRUE(pictures.handle_key(keys::LEFT));
    EXPECT_EQ(pictures.caption().substr(game->title().size(), 8), "   #251 ");
    EXPECT_TRUE(pictures.handle_key(keys::T));
    EXPECT_EQ(pictures.caption(),
              game->title() + "   class 01 " + game->trainers().trainer_class(1).name);
    EXPECT_FALSE(pictures.handle_key(keys::Z));

    TextViewer texts(services.services, &*game);
    for (int i = 0; i < 200; ++i) {
        texts.advance_frame();
    }
    const Picture page = flatten(texts.frame(window));
    EXPECT_TRUE(texts.handle_key(keys::F));
    EXPECT_NE(flatten(texts.frame(window)), page);
    EXPECT_EQ(texts.caption(), game->title() + "   text box   border 2");

    // Both viewers accept a null game: the caption says what is lacking, the picture viewer
    // refuses the key and the text viewer shows a white page.
    PictureViewer nothing(services.options, nullptr);
    EXPECT_EQ(nothing.caption(), "No cache found");
    EXPECT_FALSE(nothing.handle_key(keys::S));
    TextViewer silent(services.services, nullptr);
    EXPECT_EQ(silent.caption(), "No font in the cache");
    EXPECT_EQ(flatten(silent.frame(window)), Picture(160, 144, WHITE_PIXEL));
}

} // namespace
} // namespace tavrel
