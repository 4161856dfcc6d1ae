/*
 * Plays the beginning of a game with button presses and counted frames, first as a whole up to the
 * stored save and then screen by screen. A screen is advanced and pressed in turn, and reports its
 * end through a listener that sets what the test looks at. The clock stands still unless a test
 * moves it, so the save can show at which moment the time was taken.
 */
#include <gtest/gtest.h>

#include "cartridge_kit/imported_cartridge.h"
#include "game/save/new_game.h"
#include "game/save/save_store.h"
#include "game/world/beginnings/new_game_screen.h"
#include "game/world/beginnings/professor_speech.h"
#include "game/world/beginnings/setup_screens.h"
#include "game/world/naming/name_choices.h"
#include "game/world/naming/naming_screen.h"
#include "test_game/test_game.h"
#include "test_game/test_services.h"

namespace tavrel {
namespace {

class NewGame : public testing::Test {
protected:
    /// Steps a screen and presses these buttons in every frame until it is over.
    static void play(HandheldScreen& screen, const bool& over,
                     std::initializer_list<Button> buttons = {Button::A}) {
        constexpr int PATIENCE = 20000;
        // The flag is a reference because a listener sets it during the loop; a copy would never
        // end the wait early. If the limit is reached it is still false, and the caller has to
        // check.
        for (int frame = 0; !over && frame < PATIENCE; ++frame) {
            screen.advance_frame();
            press(screen, buttons);
        }
    }
    static void press(HandheldScreen& screen, std::initializer_list<Button> buttons) {
        for (const Button button : buttons) {
            screen.handle_button(button);
        }
    }

    // Must stand before services_, which refers into it.
    TestServices with_;
    const Services& services_ = with_.services;
    TestGame quenloe_{imported_cartridge("quenloe")};
};

TEST_F(NewGame, EndsWithAStoredGame) {
    Gen2SaveStore store(with_.folder.path() / "slots", with_.clock, with_.log);
    EXPECT_TRUE(store.slots_for(*quenloe_).empty()); // the player has seen them
    NewGameScreen screen(services_, *quenloe_, store, {.slot = 3, .label = "FIRST"});
    std::shared_ptr<Gen2SaveData> made;
    std::string reason;
    bool over = false;
    screen.finished.listen([&](const auto& save) {
        made = save;
        over = true;
    });
    // Failure ends the wait too, so the reason can be shown below.
    screen.failed.listen([&](const std::string& why) {
        reason = why;
        over = true;
    });

    screen.advance_frame();
    EXPECT_EQ(screen.part()->name(), "opening");
    for (int frame = 0; frame < 5000 && screen.part()->name() != "gender"; ++frame) {
        press(screen, {Button::START});
        screen.advance_frame();
        screen.release_button(Button::START);
    }
    ASSERT_EQ(screen.part()->name(), "gender");
    const Picture boy = flatten(screen.frame({160, 144}));
    // B must not choose, and DOWN moves to the second answer. The DOWN that follows A further on
    // comes too late: the save is still female.
    press(screen, {Button::B, Button::DOWN});
    EXPECT_NE(flatten(screen.frame({160, 144})), boy) << "the cursor has moved";
    press(screen, {Button::A, Button::DOWN});
    int dark = 0;
    while (screen.part()->name() == "gender") {
        screen.advance_frame();
        ++dark;
    }
    EXPECT_EQ(dark, 50);
    constexpr std::int64_t ANSWERED = 1'700'000'000;
    with_.clock.set(ANSWERED);
    for (int frame = 0; frame < 5000 && screen.part()->name() == "clock"; ++frame) {
        press(screen, {Button::A});
        screen.advance_frame();
    }
    with_.clock.advance(300); // while the professor speaks

    // Another window begins a game in the same slot, which was free.
    Gen2SaveStore other(with_.folder.path() / "slots", with_.clock, with_.log);
    auto theirs = create_new_game(*quenloe_, 3, "THEIRS", services_.random);
    ASSERT_TRUE(theirs && other.save(*theirs, *quenloe_));
    play(screen, over);
    ASSERT_TRUE(made) << reason;
    EXPECT_EQ(made->player_name, "AAAAAAAAAA") << "typed until the name was full";
    EXPECT_EQ(made->gender, Gen2SaveData::GENDER_FEMALE);
    EXPECT_EQ(made->world->world_hour, 10);
    // The stamp is the time of the answer, without the 300 seconds that passed during the speech.
    EXPECT_EQ(made->world->world_clock_stamp, ANSWERED);
    // Slot 3 was free when this store listed the slots but has been taken since, so the game moves
    // to slot 0 and the other one is not overwritten.
    EXPECT_EQ(made->slot, 0);
    EXPECT_EQ(store.load_result(0, *quenloe_).save->label, "FIRST");
    EXPECT_EQ(store.load_result(3, *quenloe_).save->player_name, "THEIRS");
}

TEST_F(NewGame, SetsTheClock) {
    auto screen = ClockSetScreen::open(services_, *quenloe_);
    ASSERT_TRUE(screen);
    std::pair<int, int> set{-1, -1};
    screen->finished.listen([&](int hour, int minute) { set = {hour, minute}; });
    // Both dials stand behind a text that is read with A; then nothing but the dial moves.
    const auto until_dial = [&](int frames) {
        for (int i = 0; i < frames; ++i) {
            screen->advance_frame();
        }
    };
    for (int pages = 0; pages < 3; ++pages) {
        until_dial(200);
        press(*screen, {Button::A});
    }
    until_dial(100);
    const Picture ten = flatten(screen->frame({160, 144}));
    // Fifteen steps up from 10 pass midnight and end at 1.
    for (int hour = 10; hour < 25; ++hour) {
        press(*screen, {Button::UP});
    }
    EXPECT_NE(flatten(screen->frame({160, 144})), ten) << "the dial tells the hour";
    press(*screen, {Button::A});
    until_dial(100);
    // After this NO the hour is not dialled again, so the 1 in the result shows that the dial kept
    // its place.
    press(*screen, {Button::DOWN, Button::A}); // NO
    until_dial(100);
    press(*screen, {Button::A});
    until_dial(100);
    press(*screen, {Button::A});
    until_dial(100);
    // One step down from minute 0 wraps to 59.
    press(*screen, {Button::DOWN, Button::A});
    until_dial(100);
    press(*screen, {Button::A});
    until_dial(200);
    press(*screen, {Button::A});
    EXPECT_EQ(set.first, -1) << "the remark goes on";
    until_dial(200);
    press(*screen, {Button::A});
    EXPECT_EQ(set, std::pair(1, 59));
}

TEST_F(NewGame, TakesAProposedName) {
    auto speech = ProfessorSpeech::open(services_, *quenloe_, true);
    ASSERT_TRUE(speech);
    bool over = false;
    speech->finished.listen([&] { over = true; });
    // B cannot get past the choice of a name, so this runs to the limit and leaves the speech
    // waiting there. DOWN then passes the entry for a new name and A takes the first proposal.
    play(*speech, over, {Button::B}); // which reads, but chooses no name
    press(*speech, {Button::DOWN, Button::A});
    play(*speech, over, {Button::B});
    EXPECT_TRUE(over);
    EXPECT_EQ(speech->player_name(), "NERRA");
    EXPECT_TRUE(speech->rival_name().empty());
    EXPECT_EQ(ProfessorSpeech::open(services_, *TestGameBuilder("quenloe").build(), true), nullptr);
}

TEST_F(NewGame, TheGuestCriesOnceItsWholeTextStandsThere) {
    struct Ear : SilentPort {
        explicit Ear(std::shared_ptr<bool> cry) : heard(std::move(cry)) {}
        SoundResult play(const Sound& sound) override {
            *heard |= sound.kind == SoundKind::CRY;
            return {};
        }
        // A player made from this port shares the flag, so a cry is heard whichever of them plays
        // it.
        std::unique_ptr<SoundPort> new_player() override { return std::make_unique<Ear>(heard); }
        std::shared_ptr<bool> heard;
    };
    Ear ear(std::make_shared<bool>(false));
    TestServices services(ear);
    const auto speech = ProfessorSpeech::open(services.services, *quenloe_, true);
    int presses = 0;
    for (; presses < 10; ++presses) {
        // Long enough for the text to stand there in full. The cry is looked for before the next
        // press, so presses counts just the ones that led up to it.
        for (int frame = 0; frame < 400; ++frame) {
            speech->advance_frame();
        }
        if (*ear.heard) {
            break;
        }
        press(*speech, {Button::A});
    }
    EXPECT_EQ(presses, 4) << "three for the greeting, and one for a third line";
}

TEST_F(NewGame, TypesOnTheKeyboard) {
    NamingKeyboard keyboard(*quenloe_, NamingKeyboard::Kind::MAIL);
    ASSERT_TRUE(keyboard.usable());
    for (int i = 0; i < 17; ++i) {
        keyboard.press();
    }
    // A line holds 16 letters. The 17th press puts a break at index 16 and its letter after it, so
    // two erasures leave 15 letters: the first takes the 17th and the break, the second the 16th.
    EXPECT_EQ(keyboard.codes()[16], 78) << "the second line has begun";
    EXPECT_EQ(keyboard.text().substr(0, 16), std::string(16, 'A'));
    keyboard.erase();
    keyboard.erase();
    EXPECT_EQ(keyboard.text(), std::string(15, 'A')) << "the break goes with its letter";

    NamingKeyboard name(*quenloe_, NamingKeyboard::Kind::PLAYER);
    // UP from the top row wraps to the bottom one, and LEFT wraps there to the end, where a press
    // returns true. RIGHT wraps back to the case switch, and DOWN returns to the letters, now
    // small.
    name.move(Button::UP);
    name.move(Button::LEFT);
    EXPECT_TRUE(name.press()) << "left of the case lies the end";
    name.move(Button::RIGHT);
    EXPECT_FALSE(name.press());
    name.move(Button::DOWN);
    name.press();
    EXPECT_EQ(name.text(), "a");
    EXPECT_EQ(name_or(*quenloe_, "   ", "X"), "X");
    EXPECT_EQ(name_or(*TestGameBuilder("tarsel").build(), "   ", "X"), "   ");
}

TEST(NameChoices, FitIntoASaveWhateverTheFactsPropose) {
    TestGameBuilder cartridge("quenloe");
    // Names are split at commas, not spaces. The first is cut to ten characters, and the comma at
    // the end adds no empty name.
    cartridge.manifest("words", Record{{"boys_names", "ADA BEN CAROL, DORA,"}});
    EXPECT_EQ(name_choices(*cartridge.build(), false, false),
              (std::vector<std::string>{"NEW NAME", "ADA BEN CA", "DORA"}));
}

} // namespace
} // namespace tavrel
