/*
 * Steps the shelf's ring and its cartridges through time without a window. Time passes through
 * advance(), whose result tells whether anything still moves, and positions are read between the
 * steps. Scroll is counted in cartridges and may run past the ends of the ring, while selected()
 * stays within it.
 */
#include "game/launcher/shelf/shelf_motion.h"

#include <gtest/gtest.h>

#include "game/launcher/shelf/cartridge_motion.h"
#include "game/launcher/shelf/cartridge_pictures.h"

namespace tavrel {
namespace {

constexpr SizeF STAGE{960, 500};

ShelfMotion shelf(int count, int selected) {
    ShelfMotion motion(count, selected);
    motion.set_stage(STAGE);
    return motion;
}

// Steps until advance() reports no more movement; a motion that never settled would hang the test
// here.
double at_rest(ShelfMotion& motion) {
    while (motion.advance(0.05)) {
    }
    return motion.scroll();
}

// Eleven cartridges from 9 to 1 are three steps to the right or eight to the left, so scroll ends
// at 12, which is 1 on the ring.
TEST(ShelfMotion, TurnsTheShorterWayRound) {
    struct Case {
        const char* what;
        int count, from, to;
        bool changes;
        int selected;
        double scroll;
    };
    const Case cases[] = {
        {"right from the last one", 6, 5, 6, true, 0, 6},
        {"left from the first one", 6, 0, -1, true, 5, -1},
        {"half the ring goes to lower numbers", 6, 4, 1, true, 1, 1},
        {"half the ring from the first one", 6, 0, 3, true, 3, -3},
        {"the one that is selected already", 6, 2, 8, false, 2, 2},
        {"an odd number", 11, 9, 1, true, 1, 12},
        {"an empty shelf", 0, 0, 1, false, 0, 0},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        ShelfMotion motion = shelf(c.count, c.from);
        EXPECT_EQ(motion.select(c.to), c.changes);
        EXPECT_EQ(motion.selected(), c.selected);
        EXPECT_DOUBLE_EQ(at_rest(motion), c.scroll);
    }
}

TEST(ShelfMotion, TellsATapFromADrag) {
    const double stride = shelf(6, 0).places()[1].area.centre().x - STAGE.width / 2;
    const PointF middle{STAGE.width / 2, 250}, right{middle.x + stride, 250};
    struct Case {
        const char* what;
        double way; ///< along which the pointer goes and comes back half
        PointF from;
        std::optional<int> tapped;
        int selected;
    };
    const Case cases[] = {
        {"a tap that trembles", 4, right, 1, 0},
        {"a tap beside all cartridges", 0, {3, 3}, std::nullopt, 0},
        {"a drag that ends where it could tap", 6, right, std::nullopt, 0},
        {"a drag to the next one", -2.4 * stride, middle, std::nullopt, 1},
        {"a drag past the end of the ring", 2.4 * stride, middle, std::nullopt, 5},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        ShelfMotion motion = shelf(6, 0);
        motion.grab(c.from.x);
        // The farthest point decides, not the last: a way of 6 ends 3 from its start and is still
        // a drag, while a way of 4 is a tap. A drag of -2.4 strides comes back to -1.2 and settles
        // on 1.
        motion.drag(c.from.x + c.way);
        motion.drag(c.from.x + c.way / 2);
        EXPECT_EQ(motion.let_go({c.from.x + c.way / 2, c.from.y}), c.tapped);
        EXPECT_EQ(motion.selected(), c.selected);
        // After the drag past the end this is 5 and not -1, unlike after select().
        EXPECT_DOUBLE_EQ(at_rest(motion), c.selected);
    }
}

TEST(ShelfMotion, ComesToRestAfterATapThatStoppedIt) {
    ShelfMotion motion = shelf(6, 0);
    motion.select(1);
    motion.advance(0.1);
    // Stops the ring between 0 and 1; letting go has to set it moving again.
    motion.grab(STAGE.width / 2);
    EXPECT_EQ(motion.let_go({STAGE.width / 2, 250}), 1);
    EXPECT_DOUBLE_EQ(at_rest(motion), 1);
}

TEST(ShelfMotion, FitsItsStage) {
    const auto middle = [](SizeF stage) {
        ShelfMotion motion(6, 0);
        motion.set_stage(stage);
        return motion.places().front().area;
    };
    EXPECT_DOUBLE_EQ(middle({300, 400}).width, 186) << "a narrow stage gives more of its width";
    EXPECT_DOUBLE_EQ(middle({1920, 900}).height, 430);
    EXPECT_DOUBLE_EQ(middle({1920, 100}).height, 100);
    EXPECT_TRUE(ShelfMotion(6, 0).places().empty());

    // At rest the middle one and a neighbour on each side are seen, the middle one on top.
    const std::vector<CartridgePlace> places = shelf(6, 0).places();
    int seen = 0;
    for (const CartridgePlace& place : places) {
        seen += place.opacity > 0;
        EXPECT_LE(place.layer, places[0].layer);
    }
    EXPECT_EQ(seen, 3);
    // A middle one 100 wide has neighbours 56 wide, with gaps of 18.
    EXPECT_DOUBLE_EQ(places[1].area.width, places[0].area.width * 0.56);
    EXPECT_NEAR(places[1].area.x - (places[0].area.x + places[0].area.width),
                places[0].area.width * 0.18, 1e-9);
}

// The first number runs across the face from its left edge to its right one, the second is the
// distance from the middle. Half way out the outer edge gets 1 - 0.75 / 2 = 0.625, and beyond one
// place it fades no further.
TEST(CartridgeFace, FadesTowardsTheOutside) {
    EXPECT_DOUBLE_EQ(CartridgePictures::share_at(0, 0), 1);
    EXPECT_DOUBLE_EQ(CartridgePictures::share_at(1, 1), 0.25) << "the right edge of the right one";
    EXPECT_DOUBLE_EQ(CartridgePictures::share_at(0, 1), 1);
    EXPECT_DOUBLE_EQ(CartridgePictures::share_at(0, -2), 0.25);
    EXPECT_DOUBLE_EQ(CartridgePictures::share_at(1, 0.5), 0.625);
}

TEST(CartridgeMotion, LeapsAndLandsWhereItStood) {
    using Leap = CartridgeMotion::Leap;
    struct Case {
        Leap leap;
        double seconds;
        CartridgeMotion::Pose begins, ends;
    };
    const Case cases[] = {
        {Leap::INSERT, 0.64, {-70, 1.04, 1.04, 0}, {}},
        {Leap::START, 0.43, {}, {}},
        {Leap::EJECT, 0.24, {}, {}},
    };
    for (const Case& c : cases) {
        CartridgeMotion motion;
        int landed = 0;
        motion.play(c.leap, [&] { ++landed; });
        EXPECT_EQ(motion.pose(100), c.begins);
        // Stops just short of the landing and then goes just past it, since the callback must not
        // come early.
        motion.advance(c.seconds - 0.01);
        EXPECT_EQ(landed, 0);
        motion.advance(0.02);
        EXPECT_EQ(landed, 1);
        EXPECT_EQ(motion.pose(100), c.ends);
        EXPECT_FALSE(motion.advance(1));
    }
    CartridgeMotion motion;
    motion.set_hovered(true);
    motion.advance(0.2);
    EXPECT_EQ(motion.pose(100).hop, -8);
    motion.play(Leap::START);
    motion.advance(0.13);
    // The leap's own 14 adds to the hover's -8 instead of replacing it.
    EXPECT_NEAR(motion.pose(100).hop, 14 - 8, 0.001);
}

} // namespace
} // namespace tavrel
