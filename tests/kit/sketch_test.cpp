/*
 * Draws small sketches and compares them pixel by pixel with pictures made of letters. A sketch is
 * a list of parts, each made of pieces; front() and back() draw the same parts from two sides.
 */
#include <gtest/gtest.h>

#include "cartridge_kit/sketch/sketch.h"

namespace tavrel {
namespace {

using Piece = Sketch::Piece;

/// A line of letters for each row of pixels, from " " for white to "#" for black.
std::string told(const PixelBuffer& picture) {
    std::string text;
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            // The shade is the index into the four letters, so it has to lie between 0 and 3.
            text += " .o#"[picture.at(x, y)];
        }
        text += '\n';
    }
    return text;
}

Piece shape(Shape::Kind kind, std::vector<double> numbers) {
    return {.shape = {kind, std::move(numbers)}};
}

TEST(Sketch, PartsHaveOneLineAndTheirShadowBelow) {
    Sketch sketch;
    sketch.parts.push_back({.name = "body",
                            .pieces = {shape(Shape::Kind::CORNERS, {1, 1, 6, 1, 6, 7, 1, 7}),
                                       shape(Shape::Kind::CORNERS, {4, 1, 8, 1, 8, 4, 4, 4})}});
    EXPECT_EQ(told(sketch.front(9)),
              "         \n"
              " ####### \n"
              " #..ooo# \n"
              " #..oo## \n"
              " #..o#   \n"
              " #ooo#   \n"
              " #####   \n"
              "         \n"
              "         \n");
}

TEST(Sketch, TheBackIsTheOtherWayRound) {
    const auto box = [](double left) {
        return shape(Shape::Kind::CORNERS, {left, 0, left + 4, 0, left + 4, 4, left, 4});
    };
    Sketch sketch;
    // From the front later parts cover earlier ones, and from behind it is the other way round.
    // Tail and head together reach from x = 2 to 8, six pixels, which just fill back(6); turned
    // round, the tail has the left four columns and hides half of the head. Four rows stand at the
    // bottom of six.
    sketch.parts = {{.name = "tail", .shade = Sketch::DARK, .is_flat = true, .pieces = {box(4)}},
                    {.name = "head", .is_flat = true, .pieces = {box(2)}},
                    {.name = "face", .seen = Sketch::Seen::IN_FRONT, .pieces = {box(0)}}};
    EXPECT_EQ(sketch.front(8).at(4, 1), Sketch::LIGHT) << "the head hides the tail";
    EXPECT_EQ(told(sketch.back(6)),
              "      \n"
              "      \n"
              "######\n"
              "#oo#.#\n"
              "#oo#.#\n"
              "######\n")
        << "it stands on the ground, the tail is nearest and the face cannot be seen";
}

} // namespace
} // namespace tavrel
