/*
 * Steps a text box frame by frame and checks its letters, arrow, page turns, pauses, sounds and
 * redraws. A test gives it a text with show_text(), lets frames pass with run(), presses the
 * button with advance() and compares shown(), which writes "2C 4D v" for C in row 2, D in row 4
 * and the arrow. Box counts the box's signals, and TimedSound stands in for the sound port where
 * waiting matters.
 */
#include "game/render/text/text_box.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "cartridge_kit/imported_cartridge.h"
#include "game/input/input_actions.h"
#include "test_game/test_game.h"
#include "test_game/test_services.h"

namespace tavrel {
namespace {

using testing::ElementsAre;

/// Letters that stand in the box row by row, with "v" for the arrow.
std::string shown(const Gen2TextBox& box) {
    std::map<int, std::string> rows;
    bool arrow = false;
    for (const Gen2TextBox::Glyph& glyph : box.glyphs()) {
        if (glyph.code == Gen2TextBox::CURSOR_CODE) {
            arrow = true;
            EXPECT_EQ(glyph.cell, (Point{18, 5}));
        } else {
            // Letters are joined in the order glyphs() gives them, whatever their column; the map
            // sorts the rows.
            rows[glyph.cell.y] += Gen2Text::character(glyph.code);
        }
    }
    std::string text;
    for (const auto& [row, letters] : rows) {
        text += (text.empty() ? "" : " ") + std::to_string(row) + letters;
    }
    return text + (arrow ? " v" : "");
}

void run(Gen2TextBox& box, int frames) {
    for (int i = 0; i < frames; ++i) {
        box.advance_frame();
    }
}

/// Steps until the box looks otherwise, and says after how many frames.
int frames_until_change(Gen2TextBox& box) {
    const std::string before = shown(box);
    int frames = 0;
    // The limit ends the loop when nothing changes any more; the result is then 500, which no
    // caller expects.
    while (shown(box) == before && frames < 500) {
        box.advance_frame();
        ++frames;
    }
    return frames;
}

// The listeners hold this, so a Box must stay where it was made: in a copy they would still count
// for the old one.
struct Box : Gen2TextBox {
    explicit Box(int frames_for_a_letter = 1) {
        letter_frames = frames_for_a_letter;
        prompt_answered.listen([this](int) { ++clicks; });
        finished.listen([this] { ++ends; });
    }
    int clicks = 0, ends = 0;
};

TEST(TextBox, ALetterAppearsEveryOneThreeOrFiveFrames) {
    for (const int speed : {1, 3, 5}) {
        SCOPED_TRACE(speed);
        Box box(speed);
        box.show_text("abcdefghijklmnopqr\nabcdefghijklmnopqr");
        EXPECT_EQ(box.frames_left(), 36 * speed + 1);
        for (int letter = 1; letter <= 36; ++letter) {
            run(box, speed - 1);
            ASSERT_EQ(box.glyphs().size(), static_cast<std::size_t>(letter - 1));
            run(box, 1);
            // The arrow comes in the same frame as the last letter and makes 37 glyphs, so the
            // count may be larger here.
            ASSERT_GE(box.glyphs().size(), static_cast<std::size_t>(letter));
        }
        EXPECT_FALSE(box.is_revealing());
    }
}

TEST(TextBox, HurriesWhileAButtonIsHeld) {
    const TestGame game(imported_cartridge("quenloe"));
    TestServices services;
    services.options.text_speed = 2; // slow
    Gen2TextBox box(services.services, *game);
    box.show_text("abcdefgh");
    // A slow letter takes five frames: "a" comes with the fifth, and three more already count
    // towards "b".
    run(box, 5 + 3);
    EXPECT_EQ(shown(box), "2a");
    VellInputActions::install(services.actions, services.options.controls);
    services.actions.follow(InputEvent::key(keys::X, true));
    run(box, 3);
    EXPECT_EQ(shown(box), "2abcd");
    services.actions.follow(InputEvent::key(keys::X, false));
    // Three frames from before the press and two after the release make the five that "e" needs.
    run(box, 2);
    EXPECT_EQ(shown(box), "2abcde") << "the three frames waited before still count";
}

TEST(TextBox, BlinksWhileItWaits) {
    Box box;
    box.show_text("Hello");
    run(box, 4);
    EXPECT_EQ(shown(box), "2Hell");
    run(box, 1);
    EXPECT_EQ(shown(box), "2Hello v");
    // One change takes the arrow away and the next brings it back.
    EXPECT_EQ(frames_until_change(box), 16);
    EXPECT_EQ(frames_until_change(box), 16);
    EXPECT_FALSE(box.advance());
    EXPECT_EQ(shown(box), "2Hello") << "the last lines stay";
    EXPECT_EQ(box.clicks, 1);
    EXPECT_EQ(box.ends, 1);
    EXPECT_FALSE(box.advance());
    EXPECT_EQ(box.ends, 1);

    box.show_text("Bye", false);
    run(box, 9);
    EXPECT_EQ(shown(box), "2Bye");
    EXPECT_FALSE(box.advance());
    EXPECT_EQ(box.clicks, 1) << "without the arrow the answer is silent";
}

TEST(TextBox, TurnsPagesAsTheirMarksSay) {
    Box box;
    box.show_text("A\uE000B\uE003C\nD\uE001E\uE002F");
    EXPECT_TRUE(box.advance()) << "a press while letters appear is taken and does nothing";
    run(box, 1);
    EXPECT_EQ(shown(box), "2A v");
    EXPECT_TRUE(box.advance());
    EXPECT_EQ(shown(box), "");
    EXPECT_EQ(frames_until_change(box), 21) << "a paragraph waits for 20 frames";
    EXPECT_EQ(shown(box), "2B v");

    EXPECT_TRUE(box.advance());
    EXPECT_EQ(frames_until_change(box), 1) << "after a prompt the text goes on at once";
    run(box, 1);
    EXPECT_EQ(shown(box), "2C 4D v");
    EXPECT_EQ(box.clicks, 2);

    EXPECT_TRUE(box.advance());
    EXPECT_EQ(shown(box), "1C 3D");
    // A scroll has two halves of five frames: at first the lines stand one row higher, in 1 and 3,
    // then the lower one reaches row 2 and the upper one is gone.
    EXPECT_EQ(box.frames_left(), 10);
    EXPECT_EQ(frames_until_change(box), 5);
    EXPECT_EQ(shown(box), "2D") << "the upper line has left, the lower one is on its way";
    EXPECT_EQ(frames_until_change(box), 6) << "five, and the first letter of the page";
    EXPECT_EQ(shown(box), "2D 4E") << "no arrow: the next scroll comes by itself";
    EXPECT_EQ(box.clicks, 3);

    run(box, 1);
    EXPECT_EQ(shown(box), "1D 3E");
    // Ten frames for the scroll and one for F.
    run(box, 11);
    EXPECT_EQ(shown(box), "2E 4F v");
    EXPECT_EQ(box.clicks, 3);
    EXPECT_THAT(box.page_lines(), ElementsAre("E", "F"));
}

/// A sound that lasts for so many frames.
struct TimedSound : SilentPort {
    // Each poll uses up one frame, so the answer is true seven times after a sound starts. The
    // first test keeps frames from falling below zero.
    bool still_waiting(SoundWatch&, bool) override { return frames > 0 && frames-- > 0; }
    void play_text_sound(int id, bool cry, const GameData*) override {
        played.push_back(cry ? -id : id);
        frames = 7;
    }
    std::vector<int> played;
    int frames = 0;
};

TEST(TextBox, WaitsForItsSoundsAndPauses) {
    const TestGame game(imported_cartridge("quenloe"));
    TestServices parts;
    TimedSound sound;
    // Filled by position, so the order must match the members of Services; sound takes the place
    // of the port that parts would give.
    Services services{parts.folders,  parts.log,     parts.clock,    parts.random,
                      parts.deferred, parts.options, parts.settings, parts.rules,
                      parts.input,    sound,         parts.mods};
    Gen2TextBox box(services, *game);
    box.letter_frames = 1;
    const std::string sfx = Gen2TextStream::sound_token(9),
                      cry = Gen2TextStream::sound_token(25, Gen2TextStream::CRY_MARK),
                      play = Gen2TextStream::sound_token(3, Gen2TextStream::PLAY_MARK);

    box.show_text("ab" + sfx + "c" + play + "d\uE007e" + cry);
    run(box, 2);
    EXPECT_THAT(sound.played, ElementsAre(9));
    // The sound starts together with "b" and is polled at once, which leaves six frames of
    // waiting; the seventh brings "c" and starts sound 3.
    EXPECT_EQ(frames_until_change(box), 7) << "one poll came with the sound itself";
    EXPECT_THAT(sound.played, ElementsAre(9, 3));
    EXPECT_EQ(frames_until_change(box), 1) << "a sound that only plays holds nothing up";
    // The pause lasts 30 frames, and one more brings "e" and the cry.
    EXPECT_EQ(frames_until_change(box), 31);
    EXPECT_EQ(shown(box), "2abcde") << "no arrow while the last sound lasts";
    EXPECT_EQ(frames_until_change(box), 7);
    EXPECT_EQ(shown(box), "2abcde v") << "and at once when it has ended";
    EXPECT_THAT(sound.played, ElementsAre(9, 3, -25));

    box.accelerated = true;
    box.show_text("a\uE007b");
    run(box, 2);
    EXPECT_EQ(shown(box), "2ab v") << "a held button skips pauses";

    sound.played.clear();
    box.show_text("A\uE000" + sfx + "B");
    run(box, 1);
    box.advance();
    // Five frames end within the paragraph's wait, so the sound is still ahead when finish() shows
    // the rest.
    run(box, 5);
    box.finish();
    EXPECT_EQ(shown(box), "2B v");
    // Long enough for a sound that was merely put off to show up.
    run(box, 40);
    EXPECT_THAT(sound.played, ElementsAre()) << "what is finished early stays silent";

    box.letter_frames = 0;
    // With no frames for a letter the text stands there when show_text() returns, and its sound
    // has been played without a single advance_frame().
    box.show_text(sfx + "ab");
    EXPECT_EQ(shown(box), "2ab");
    EXPECT_THAT(sound.played, ElementsAre(9));
}

TEST(TextBox, DrawsOnlyWhenItsLookChanges) {
    const TestGame game(imported_cartridge("quenloe"));
    TestServices services;
    Gen2TextBox box(services.services, *game);
    EXPECT_EQ(box.layer().picture, nullptr) << "hidden at first";
    EXPECT_TRUE(box.occupied_rect().empty());
    box.visible = true;
    box.letter_frames = 3;
    box.show_text("ab");
    int redraws = 0;
    box.redrawn.listen([&] { ++redraws; });
    const Layer first = box.layer();
    EXPECT_EQ(first.y, 96);
    // The first letter needs three frames. Two change nothing and send no signal, so redraws is 1
    // after the third.
    run(box, 2);
    EXPECT_EQ(box.layer(), first);
    run(box, 1);
    EXPECT_NE(box.layer(), first);
    EXPECT_EQ(redraws, 1);

    box.set_field_opacity(0.5);
    // Half of 255 is 127.5, cut down to 127. The pixel lies in the cell inside the frame, where
    // the field shows.
    EXPECT_EQ(box.layer().picture->at(12, 12).a, 127);
    // One shift for each of the 48 pixel rows; 200 is more than the width of 160, so the box is
    // moved out of its picture.
    box.set_raster_scx(std::vector<int>(48, 200));
    EXPECT_EQ(box.layer().picture->at(0, 0), Pixel());
    // 9 and 1 lie eight apart, so both boxes agree when the styles repeat after eight.
    box.set_frame_style(9);
    PixelBuffer composed(160, 48), second(160, 48);
    box.compose(composed, {});
    box.set_frame_style(1);
    box.compose(second, {});
    EXPECT_EQ(composed, second) << "styles are counted round";
}

} // namespace
} // namespace tavrel
