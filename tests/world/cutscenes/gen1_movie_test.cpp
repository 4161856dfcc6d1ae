/*
 * Checks the clockwork under the cutscenes of the first generation. Scenes are coroutines that
 * wait for frames, and meanwhile the movie brings tiles and cells into the screen's memory piece
 * by piece. The test movie opens up inner parts of its base class and notes the frame number
 * wherever a scene goes on. The last test covers the coloured rectangles.
 */
#include <gtest/gtest.h>

#include "game/render/gen1/gen1_colors.h"
#include "game/world/cutscenes/gen1/gen1_movie.h"
#include "test_game/test_game.h"

namespace tavrel {
namespace {

/// Notes the frames in which its scenes go on.
class TestMovie : public Gen1Movie {
public:
    using Scenes = std::function<MovieScene(TestMovie&)>;
    // Starts the scene in the body, when notes and pressed already exist.
    TestMovie(const GameData& data, const Scenes& scenes) : Gen1Movie(data) { play(scenes(*this)); }

    using Gen1Movie::cells;
    using Gen1Movie::check;
    using Gen1Movie::copy_tiles;
    using Gen1Movie::delay;
    using Gen1Movie::scroll_x;
    using Gen1Movie::transfer;
    using Gen1Movie::transfer_to;

    void note() { notes.push_back(frame()); }
    void frames(int count) {
        while (count-- > 0) {
            advance_frame(silence);
        }
    }

    std::vector<int> notes;
    bool pressed = false;
    SilentPort silence;

private:
    bool interrupted() override { return pressed; }
};

MovieScene pause_twice(TestMovie& movie) {
    // Waiting for 0 frames costs none, so the first note falls in the same frame as the caller's.
    co_await movie.delay(0);
    movie.note();
    co_await movie.delay(1);
    movie.note();
}

MovieScene wait_and_check(TestMovie& movie) {
    movie.note();
    co_await pause_twice(movie);
    co_await movie.delay(3);
    movie.note();
    const bool cut = co_await movie.check(10);
    movie.note();
    if (!cut) {
        co_await movie.check(10);
        movie.note();
    }
}

TEST(Gen1Movie, ScenesWaitForFramesAndButtons) {
    const TestGame game = TestGameBuilder("tarsel").build();
    TestMovie patient(*game, wait_and_check);
    patient.frames(40);
    // From frame 1 the waits add 0, 1 and 3, and then 10 for each check that nobody cuts.
    EXPECT_EQ(patient.notes, (std::vector{1, 1, 2, 5, 15, 25}));
    EXPECT_TRUE(patient.finished());
    EXPECT_EQ(patient.frame(), 25) << "a finished movie stands still";

    TestMovie hasty(*game, wait_and_check);
    hasty.pressed = true;
    hasty.frames(40);
    // The delays take no notice of the button. The first check is cut after one frame, at 6, and
    // the second is skipped.
    EXPECT_EQ(hasty.notes, (std::vector{1, 1, 2, 5, 6}));
}

TEST(Gen1Movie, BringsTilesBeforeCells) {
    const Bytes pixels(16 * 64, 3);
    const TestGame game = TestGameBuilder("tarsel").build();
    TestMovie movie(*game, [&](TestMovie& self) {
        // The coroutine takes what it needs as parameters, which live on in its frame; captures
        // would be gone with the lambda once it has to wait.
        return [](TestMovie& self, ByteView pixels) -> MovieScene {
            self.cells.fill({0, 0, 20, 18}, 5);
            self.transfer = true;
            self.transfer_to = 24;
            self.scroll_x = 300 & 0xFF;
            co_await self.copy_tiles(TileStrip(pixels), 10, 0, 16);
            self.note();
            // Keeps the movie from finishing, and so from standing still, before the cells have
            // been brought.
            co_await self.delay(100);
        }(self, pixels);
    });
    const auto tile = [&](int number) {
        return movie.lcd.tiles[static_cast<std::size_t>(number) * 64];
    };
    const auto cell = [&](int map, int row) {
        return movie.lcd.maps[static_cast<std::size_t>(map)][static_cast<std::size_t>(row) * 32];
    };
    movie.frames(1);
    EXPECT_EQ(movie.lcd.scx, 44);
    // Eight tiles come in a frame: 10 to 17 in the first, 18 to 25 in the second.
    EXPECT_EQ(tile(17), 3);
    EXPECT_EQ(tile(18), 0);
    movie.frames(1);
    EXPECT_EQ(tile(25), 3);
    EXPECT_EQ(cell(0, 24), 0);
    movie.frames(1);
    EXPECT_TRUE(movie.notes.empty());
    EXPECT_EQ(cell(0, 24), 5);
    EXPECT_EQ(cell(1, 9), 0);
    movie.frames(2);
    EXPECT_EQ(movie.notes, std::vector{4});
    // The 18 rows begin at row 24: eight fill the first map up to row 31, and the other ten are
    // rows 0 to 9 of the second.
    EXPECT_EQ(cell(0, 31), 5);
    EXPECT_EQ(cell(1, 9), 5) << "below the first map lies the second";
    EXPECT_EQ(cell(1, 10), 0);
}

TEST(Gen1Colors, RectanglesLieOverEachOther) {
    struct Case {
        List set;
        int inside, edge, outside;
    };
    // The second number holds a colour in each pair of bits: 0x39 is 1 inside, 2 on the edge and 3
    // outside. The first number tells by its bits 1, 2 and 4 which of them count, and an edge that
    // does not count takes the colour of the side that does.
    const Case cases[] = {{{1, 0x01, 2, 2, 4, 4}, 1, 1, 0},
                          {{4, 0x20, 2, 2, 4, 4}, 0, 2, 2},
                          {{7, 0x39, 2, 2, 4, 4}, 1, 2, 3}};
    for (const Case& c : cases) {
        // 0x0C gives colour 3 to the edge alone, and a rectangle of one cell is nothing but edge.
        const PixelBuffer cells = Gen1Colors::regions({c.set, List{2, 0x0C, 9, 9, 9, 9}});
        EXPECT_EQ(cells.at(3, 3), c.inside);
        EXPECT_EQ(cells.at(2, 4), c.edge);
        EXPECT_EQ(cells.at(5, 5), c.outside);
        EXPECT_EQ(cells.at(9, 9), 3);
    }
}

} // namespace
} // namespace tavrel
