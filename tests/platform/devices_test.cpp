/*
 * Tests the parts that talk to real devices: labels of keys, game pads through SDL, and sound
 * through SDL. Virtual joysticks and SDL's own audio drivers take the place of hardware. Pads
 * change state only when they are polled, and what they do arrives as events in an input chain,
 * where the tests collect it. Sound streams share one device that may need several requests to
 * open, so the tests keep asking until it plays or their patience ends.
 */
#include <SDL.h>
#include <fcntl.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/ioctl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <filesystem>
#include <thread>

#include "game/input/keys.h"
#include "platform/key_labels.h"
#include "platform/sdl_pads.h"
#include "platform/sdl_stream.h"
#include "test_platform.h"

namespace tavrel {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

TEST(KeyLabels, AreReadElsewhereOnceSomebodyWantsThem) {
    test_platform();
    // Both are atomic because the reading function runs on another thread. A reading on this
    // thread would not be counted, so the expected counts also prove where it ran.
    std::atomic<int> readings = 0;
    std::atomic<const char*> printed = "Q"; // on the key that a US keyboard calls A
    const std::thread::id here = std::this_thread::get_id();
    KeyLabels labels([&] {
        readings += std::this_thread::get_id() != here;
        return KeyLabels::Layout{{{keys::A, printed.load()}}};
    });
    int told = 0;
    labels.changed.listen([&] { ++told; });
    // Asking for the label is what sets off a reading, and tick() takes in its answer on this
    // thread, so both are repeated until the label fits.
    const auto becomes = [&](const std::string& label) {
        return wait_until([&] {
            labels.tick();
            return labels.label_of(keys::A) == label;
        });
    };
    labels.forget();
    labels.tick();
    std::this_thread::sleep_for(std::chrono::milliseconds(20)); // a reading would have begun
    EXPECT_EQ(readings, 0) << "nobody has asked";
    EXPECT_TRUE(becomes("Q"));
    EXPECT_EQ(readings, 1);

    printed = "A";
    told = 0;
    labels.forget();
    EXPECT_EQ(told, 1);
    // The old label stays in use until the new one has been read; asking must not block.
    EXPECT_EQ(labels.label_of(keys::A), "Q") << "nobody waits for the answer";
    EXPECT_TRUE(becomes("A"));
    // One call came at once from forget(), the other when the new label arrived.
    EXPECT_EQ(told, 2);
    EXPECT_EQ(readings, 2);
}

TEST(SdlPads, ReportWhatAPadDoesAndLetGoWhenItIsPulledOut) {
    InputChain chain;
    HeldInputs held(chain);
    SdlPads pads(chain, held);
    std::vector<InputEvent> seen;
    // Returning true marks the event as handled at this stage.
    const Connection screen = chain.attach(InputStage::SCREEN, [&](const InputEvent& event) {
        seen.push_back(event);
        return true;
    });
    pads.poll(true);
    const std::size_t real_pads = pads.names().size(); // whoever runs this may have one
    int changes = 0;
    // Counts the changes to the list of pads: one when the pad is attached and one when it is
    // pulled out.
    pads.changed.listen([&] { ++changes; });

    const int index = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, 6, 15, 0);
    ASSERT_GE(index, 0) << SDL_GetError();
    pads.poll(true);
    ASSERT_THAT(pads.names(), SizeIs(real_pads + 1));
    // The index is a place in SDL's current list and can shift as pads come and go; the instance
    // number stays with the pad, and events carry it.
    const int number = SDL_JoystickGetDeviceInstanceID(index);
    SDL_Joystick* const pad = SDL_JoystickFromInstanceID(number);
    // SDL finds a joystick by its number only while it is open, so this also shows that poll() has
    // opened it.
    ASSERT_TRUE(pad);
    seen.clear(); // axes may report where they rest

    // Virtual inputs take effect at SDL's next update, so nothing is seen before the poll below.
    SDL_JoystickSetVirtualButton(pad, SDL_CONTROLLER_BUTTON_B, 1);
    SDL_JoystickSetVirtualAxis(pad, SDL_CONTROLLER_AXIS_LEFTX, -32768);
    pads.poll(true);
    EXPECT_THAT(
        seen, testing::UnorderedElementsAre(InputEvent::pad_button(PadButton::B, true, number),
                                            InputEvent::pad_axis(PadAxis::LEFT_X, -1, 0, number)));

    // The stick comes back while the user is elsewhere: its next push counts from the middle.
    seen.clear();
    SDL_JoystickSetVirtualAxis(pad, SDL_CONTROLLER_AXIS_LEFTX, 0);
    // While unfocused no event is sent, but the position is still followed. Otherwise the push to
    // the right would be reported as coming from -1 instead of 0.
    pads.poll(false);
    EXPECT_THAT(seen, IsEmpty());
    SDL_JoystickSetVirtualAxis(pad, SDL_CONTROLLER_AXIS_LEFTX, 32767);
    pads.poll(true);
    EXPECT_THAT(seen, ElementsAre(InputEvent::pad_axis(PadAxis::LEFT_X, 1, 0, number)));

    seen.clear();
    SDL_JoystickDetachVirtual(index);
    pads.poll(true);
    EXPECT_THAT(pads.names(), SizeIs(real_pads));
    EXPECT_EQ(changes, 2);
    // The button and the stick were still held when the pad went away. Without these events the
    // game would go on as if they were pressed.
    EXPECT_THAT(seen, testing::IsSupersetOf({InputEvent::pad_button(PadButton::B, false, number),
                                             InputEvent::pad_axis(PadAxis::LEFT_X, 0, 1, number)}));
}

TEST(SdlPads, NameOneWhoseButtonsNobodyKnows) {
    InputChain chain;
    HeldInputs held(chain);
    std::vector<std::string> numbers;
    // The third argument is called for a pad that SDL has no button mapping for. It receives the
    // number with which a mapping line for this pad would have to begin.
    SdlPads pads(chain, held, [&](const std::string& /*name*/, const std::string& number) {
        numbers.push_back(number);
    });
    pads.poll(true);
    numbers.clear(); // whoever runs this may have one
    const int index = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_UNKNOWN, 2, 8, 0);
    ASSERT_GE(index, 0) << SDL_GetError();
    pads.poll(true);
    ASSERT_THAT(numbers, SizeIs(1));
    EXPECT_THAT(numbers[0], testing::MatchesRegex("[0-9a-f]+")) << "as a mapping begins";
    SDL_JoystickDetachVirtual(index);
}

/// SDL knows such a pad by letters and by places. We ask for places, and print its letters.
TEST(SdlPads, KnowTheHandheldMakersLetters) {
    // The virtual pad is attached before SdlPads exists, so SDL has to be started here first.
    ASSERT_EQ(SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER), 0);
    SDL_VirtualJoystickDesc letters{};
    letters.version = SDL_VIRTUAL_JOYSTICK_DESC_VERSION;
    letters.type = SDL_JOYSTICK_TYPE_GAMECONTROLLER;
    letters.nbuttons = 15;
    letters.vendor_id = letters.product_id = 0x1234;
    letters.name = "Letters";
    const int index = SDL_JoystickAttachVirtualEx(&letters);
    ASSERT_GE(index, 0) << SDL_GetError();
    InputChain chain;
    HeldInputs held(chain);
    SdlPads pads(chain, held);
    // Without mappings for this pad there is nothing yet to tell letters from places.
    EXPECT_FALSE(pads.has_makers_letters());
    // A GUID is 32 hexadecimal digits, and one more char holds the closing zero.
    std::array<char, 33> number{};
    SDL_JoystickGetGUIDString(SDL_JoystickGetDeviceGUID(index), number.data(),
                              static_cast<int>(number.size()));
    const std::string pad = std::string(number.data()) + ",Letters,";
    const std::string hint = SDL_HINT_GAMECONTROLLER_USE_BUTTON_LABELS;
    // Two mappings for one pad, and the hint decides which of them SDL takes. By letters A is
    // button 0, by places it is button 1.
    SDL_GameControllerAddMapping((pad + "a:b0,b:b1,hint:" + hint + ":=1,").c_str());
    SDL_GameControllerAddMapping((pad + "a:b1,b:b0,hint:!" + hint + ":=1,").c_str());
    EXPECT_TRUE(pads.has_makers_letters());

    std::vector<InputEvent> seen;
    const Connection screen = chain.attach(InputStage::SCREEN, [&](const InputEvent& event) {
        seen.push_back(event);
        return true;
    });
    const int device = SDL_JoystickGetDeviceInstanceID(index);
    // Button 1 is A by places but B by letters, so the event shows which mapping is in force.
    SDL_JoystickSetVirtualButton(SDL_JoystickFromInstanceID(device), 1, 1);
    pads.poll(true);
    EXPECT_THAT(seen, testing::Contains(InputEvent::pad_button(PadButton::A, true, device)));
    SDL_JoystickDetachVirtual(index);
    SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER);
}

// The constructor alone must find a pad that is already plugged in; there is no poll here.
TEST(SdlPads, AreThereFromTheStart) {
    ASSERT_EQ(SDL_InitSubSystem(SDL_INIT_JOYSTICK), 0);
    const int index = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, 6, 15, 0);
    ASSERT_GE(index, 0) << SDL_GetError();
    {
        InputChain chain;
        HeldInputs held(chain);
        EXPECT_THAT(SdlPads(chain, held).names(), testing::Not(IsEmpty()));
    }
    SDL_JoystickDetachVirtual(index);
    SDL_QuitSubSystem(SDL_INIT_JOYSTICK);
}

/// SDL's own drivers stand in for a sound server. As in the program there is one device.
class Sound : public testing::Test {
protected:
    // The list is shared by all tests of this class, so each begins by emptying it.
    Sound() { problems.clear(); }
    // Puts back the driver that was set before the test and drops the device, so the next test
    // does not inherit this one's.
    ~Sound() override { choose(driver_); }

    /// The next device is that driver's.
    void choose(const QByteArray& driver) {
        // SDL reads the variable when it opens a device. The open one must therefore be dropped as
        // well, or the new driver would not be used.
        qputenv("SDL_AUDIODRIVER", driver);
        stream.discard();
    }

    /// Asks for sound in each picture, as players do.
    static bool starts(SdlStream& stream,
                       std::chrono::milliseconds patience = std::chrono::seconds(60)) {
        const auto end = std::chrono::steady_clock::now() + patience;
        // A single start() may not bring sound at once, so it is repeated every 5 ms. The patience
        // matters only on failure, as the loop ends as soon as the stream plays.
        while (!stream.playing() && std::chrono::steady_clock::now() < end) {
            stream.start();
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
        return stream.playing();
    }

    // Static like the device, whose callback writes to it and which outlives each test. It is
    // declared first so that it is also constructed first and destroyed last.
    static inline std::vector<std::string> problems;
    static inline const auto device =
        std::make_shared<SdlDevice>([](const std::string& problem) { problems.push_back(problem); },
                                    std::chrono::milliseconds(20));
    SdlStream stream{device};

private:
    const QByteArray driver_ = qgetenv("SDL_AUDIODRIVER");
};

TEST_F(Sound, TakesATenthOfASecondAndPlaysItAway) {
    EXPECT_EQ(stream.room(), 0);
    ASSERT_TRUE(starts(stream));
    const int whole = stream.room();
    EXPECT_EQ(whole, SampleStream::RATE / 10);

    // Twice as much as fits. Part of it may have been played by the time room is measured, hence
    // the loose bound.
    stream.push(std::vector<StereoSample>(static_cast<std::size_t>(whole) * 2));
    EXPECT_LT(stream.room(), whole / 2) << "what does not fit is left out";
    // Waits up to a second for a tenth of a second of sound to play away.
    for (int i = 0; i < 100 && stream.room() < whole; ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    EXPECT_EQ(stream.room(), whole);

    // Ten rounds must take less than 10 / 60 s, about 0.17 s. If stop() waited for the queue to
    // play out, at a tenth of a second each, they would need a whole second.
    constexpr int TIMES = 10;
    const auto before = std::chrono::steady_clock::now();
    for (int i = 0; i < TIMES; ++i) {
        stream.push(std::vector<StereoSample>(static_cast<std::size_t>(whole)));
        stream.stop();
        EXPECT_FALSE(stream.playing());
        stream.start();
        EXPECT_EQ(stream.room(), whole) << "what was queued is gone";
    }
    const std::chrono::duration<double> taken = std::chrono::steady_clock::now() - before;
    EXPECT_LT(taken.count(), TIMES / 60.0) << "silence must not cost the game a frame";

    stream.discard();
    EXPECT_FALSE(stream.playing());
    EXPECT_TRUE(starts(stream));
}

/// As where the system lends a program only one device.
TEST_F(Sound, IsSharedWithOthers) {
    {
        SdlStream clicks(device);
        EXPECT_TRUE(starts(clicks) && starts(stream));
        // Dropping the device silences both streams, since it is common to them, and each has to
        // ask for sound again.
        stream.discard(); // back from sleep
        EXPECT_FALSE(clicks.playing() || stream.playing());
        EXPECT_TRUE(starts(clicks) && starts(stream));
        EXPECT_TRUE(clicks.playing());
    }
    // Destroying the other stream must not close the device while this one still uses it.
    EXPECT_TRUE(stream.playing());
}

/// As a sound server that is held back: it takes nothing, and does not say so.
TEST_F(Sound, ComesBackFromAServerThatHadStopped) {
    // The process number keeps the pipes of simultaneous runs apart.
    const std::string pipe = testing::TempDir() + "tavrel_sound_" + std::to_string(getpid());
    ASSERT_EQ(mkfifo(pipe.c_str(), 0600), 0);
    // Opened for reading and writing, so that neither this open nor the driver's has to wait for
    // another end. Reads from an empty pipe return at once, which lets the server thread below
    // notice its stop request.
    const int reader = ::open(pipe.c_str(), O_RDWR | O_NONBLOCK);
    qputenv("SDL_DISKAUDIOFILE", pipe.c_str());
    // Lets the driver write about every millisecond instead of in real time, so the pipe is soon
    // full.
    qputenv("SDL_DISKAUDIODELAY", "1");
    choose("disk");
    ASSERT_TRUE(starts(stream));
    // FIONREAD gives the bytes waiting in the pipe. Once they reach its capacity, the driver's
    // next write blocks, and closing the device would have to wait for that write.
    for (int held = 0; held < fcntl(reader, F_GETPIPE_SZ);) { // until it is full
        ASSERT_EQ(ioctl(reader, FIONREAD, &held), 0);
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    const auto before = std::chrono::steady_clock::now();
    // Both calls must return although the old device is still stuck in its write.
    stream.discard();
    stream.start();
    const std::chrono::duration<double> taken = std::chrono::steady_clock::now() - before;
    EXPECT_LT(taken.count(), 1) << "the game goes on";
    // No new device can start while the old one hangs, and the stream must not claim to play.
    EXPECT_FALSE(starts(stream, std::chrono::seconds(1)));

    // Empties the pipe, so the stuck write can finish. The thread ends by itself with the test, as
    // a jthread requests its stop and joins when it is destroyed.
    const std::jthread server([&](const std::stop_token& stop) {
        std::vector<char> taken(1 << 16);
        while (!stop.stop_requested()) {
            [[maybe_unused]] const auto _ = read(reader, taken.data(), taken.size());
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    });
    EXPECT_TRUE(starts(stream));
    // Done while the server still reads, so the disk driver can finish its last write and close.
    choose("dummy");
    EXPECT_TRUE(starts(stream));
    std::filesystem::remove(pipe);
}

TEST_F(Sound, IsAskedForUntilThereIsSome) {
    choose("none-such");
    // Waits up to 600 times 100 ms, a minute, for the first refusal to be reported.
    for (int i = 0; i < 600 && problems.empty(); ++i) {
        EXPECT_FALSE(starts(stream, std::chrono::milliseconds(100)));
    }
    // Goes on asking for half a second, in which the same refusal must not be reported again.
    EXPECT_FALSE(starts(stream, std::chrono::milliseconds(500)));
    EXPECT_THAT(problems, ElementsAre(testing::Not(IsEmpty()))) << "later refusals are no news";
    // Changes the variable without dropping anything: the stream has no device, and its next
    // request must find the new driver by itself.
    qputenv("SDL_AUDIODRIVER", "dummy");
    EXPECT_TRUE(starts(stream));
}

// Six pictures at 60 a second last a tenth of a second, which is all that the stream holds. After
// three of them half of it has been played, give or take one sample for rounding.
TEST(HiddenWindow, SoundsLastAsLongAsItsPictures) {
    const std::unique_ptr<SampleStream> stream = test_platform().open_sound();
    stream->start();
    const int whole = stream->room();
    stream->push(std::vector<StereoSample>(static_cast<std::size_t>(whole)));
    test_platform().run_pictures(3);
    EXPECT_NEAR(stream->room(), whole / 2, 1);
    test_platform().run_pictures(3);
    EXPECT_EQ(stream->room(), whole);
}

} // namespace
} // namespace tavrel
