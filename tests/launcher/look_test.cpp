/*
 * Checks the parts of the launcher's look and sound without opening a window: button colours,
 * icons, display sizes, mixed sounds and the idle picture. Each test calls the code directly and
 * compares what it returns with fixed values or with a second result. Sounds go to a stream that
 * stores the samples instead of playing them, and log sinks catch messages that should not appear.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <QDir>

#include "game/core/files/files.h"
#include "game/launcher/look/display_rules.h"
#include "game/launcher/look/icon.h"
#include "game/launcher/look/idle_panel.h"
#include "game/launcher/look/launcher_audio.h"
#include "game/launcher/look/theme.h"

namespace tavrel {
namespace {

// Compares colours at eight bits a channel, so finer differences left by blending do not count.
// The alpha is part of the text: a clear colour gives "#00000000" and differs from solid black.
std::string hex(const QColor& colour) {
    return colour.name(QColor::HexArgb).toStdString();
}

TEST(Theme, ShowsAButtonsStates) {
    const Gen2LauncherTheme light("light"), dark("dark"), odd("purple");
    // An unknown mode falls back to light.
    EXPECT_EQ(odd.mode(), "light");
    struct Case {
        const char* what;
        const Gen2LauncherTheme& theme;
        Gen2LauncherTheme::Variant variant;
        // These four go to button() in this order. As the cases show, a lit button takes the
        // accent, a tab that is merely active does not, and a disabled button ignores being lit.
        bool lit, active, pressed, enabled;
        QColor fill, ink;
    };
    using T = Gen2LauncherTheme;
    const QColor clear(0, 0, 0, 0);
    const Case cases[] = {
        {"a neutral button stands out", light, T::NEUTRAL, false, false, false, true, light.surface,
         light.on_surface},
        {"and takes the accent once it is reached", dark, T::NEUTRAL, true, false, false, true,
         dark.accent, dark.on_accent},
        {"the current page's tab is no lit tab", light, T::TAB, false, true, false, true,
         light.surface, light.on_surface},
        {"a lit tab is lit, current or not", light, T::TAB, true, true, false, true, light.accent,
         light.on_accent},
        {"a primary button leans to the text's colour", light, T::PRIMARY, true, false, false, true,
         T::blend(light.accent, light.text, 0.14), light.on_accent},
        {"pressed it darkens", light, T::PRIMARY, false, false, true, true,
         T::blend(light.accent, Qt::black, 0.1), light.on_accent},
        {"a disabled one never lights", light, T::QUIET, true, false, false, false, clear,
         light.faint},
        {"nor gets stronger", light, T::DANGER, false, false, false, false,
         T::alpha(light.error, 0.048), light.faint},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        const ButtonPaint paint = c.theme.button(c.variant, c.lit, c.active, c.pressed, c.enabled);
        EXPECT_EQ(hex(paint.fill), hex(c.fill));
        EXPECT_EQ(hex(paint.ink), hex(c.ink));
    }
}

TEST(Icons, AreAllDrawnInTheColourAskedFor) {
    Log log;
    std::vector<std::string> lines;
    log.add_sink([&](LogLevel, const std::string& line) { lines.push_back(line); });
    const QStringList drawings = QDir(":/assets/launcher/icons").entryList();
    // Fails when a drawing is added or lost, and keeps the loop below from passing over an empty
    // folder.
    EXPECT_EQ(drawings.size(), 31);
    for (const QString& file : drawings) {
        // Takes off an ending of four characters and turns dashes into underscores, so "ab-cd.xyz"
        // is asked for as "ab_cd".
        const QString glyph = file.chopped(4).replace('-', '_');
        const QImage image = VellLauncherIcon::raster(glyph, 48, QColor("#4756e7"), log);
        ASSERT_EQ(image.size(), QSize(48, 48)) << glyph.toStdString();
        int inked = 0;
        for (int i = 0; i < 48 * 48; ++i) {
            // Counts through the image row by row: i = 100 is the pixel at x = 4, y = 2.
            const QColor pixel = image.pixelColor(i % 48, i / 48);
            // Pixels at the edges are partly clear and their colour suffers from rounding, so just
            // the opaque ones are judged. Their blue must lie within 3 of 0xE7 = 231, that is from
            // 228 to 234.
            if (pixel.alpha() == 255) {
                ++inked;
                ASSERT_NEAR(pixel.blue(), 0xE7, 3) << glyph.toStdString();
            }
        }
        // Of the 2304 pixels more than 60 must be opaque, so an empty drawing does not pass.
        EXPECT_GT(inked, 60) << glyph.toStdString();
    }
    EXPECT_THAT(lines, testing::IsEmpty());
    // A name that leads out of the icons' folder gives a null image and a single line in the log.
    EXPECT_TRUE(VellLauncherIcon::raster("../sfx/click", 24, Qt::black, log).isNull());
    EXPECT_THAT(lines, testing::ElementsAre("[launcher] Launcher icon '../sfx/click' did not "
                                            "rasterise (error 0)."));
}

TEST(Display, TellsHowLargeAPointIsAndWhatIsCovered) {
    using namespace Gen2LauncherUI;
    struct Case {
        double scale, dots, density;
    };
    // The expected values fit dots / 160 kept between 1 and 4: 480 gives 3, 100 gives 1 and 800
    // would give 5 but stops at 4. A scale of 2.5 goes before the dots, and with false as the last
    // argument the density is 1 throughout.
    for (const Case& c : {Case{1, 480, 3}, {1, 100, 1}, {1, 800, 4}, {2.5, 480, 2.5}}) {
        EXPECT_EQ(display_density({.scale = c.scale, .dots_per_inch = c.dots}, true), c.density);
        EXPECT_EQ(display_density({.scale = c.scale, .dots_per_inch = c.dots}, false), 1);
    }
    EXPECT_EQ(interface_factor(3, 3), 1) << "the system enlarges already";
    EXPECT_EQ(interface_factor(3, 1), 3);
    // A scale of 0 must still give a finite factor.
    EXPECT_EQ(interface_factor(3, 0), 8);
    EXPECT_EQ(window_factor({390, 844}), 1);
    EXPECT_EQ(window_factor({1400, 800}), 1) << "small changes of a window change nothing";
    // The values fit 1280 by 720 as the measure: this window is twice that both ways, while the
    // next is limited by its height, 900 / 720 = 1.25.
    EXPECT_EQ(window_factor({2560, 1440}), 2);
    EXPECT_EQ(window_factor({2560, 900}), 1.25) << "it still fits";

    // The safe area begins 90 below the top and ends at 90 + 2250 = 2340, which leaves 60 at the
    // bottom. Divided by the factor 3, the insets are 30 and 20.
    const DisplayFacts notched{.size = {1200, 2400}, .safe_area = {0, 90, 1200, 2250}};
    EXPECT_EQ(safe_area_insets(notched, 3, true), (SafeArea{0, 30, 0, 20}));
    EXPECT_EQ(safe_area_insets(notched, 3, false), SafeArea());
    EXPECT_EQ(safe_area_insets({}, 3, true), SafeArea());

    EXPECT_EQ(bottom_band({800, 380}), 60) << "a phone held sideways";
    EXPECT_EQ(bottom_band({380, 800}), 72);
}

/// Takes everything, as a device that is listened to would, or nothing while it is `stuck`.
class Recorder : public SampleStream {
public:
    // Both are references to variables of the test, which can empty what was heard and block the
    // stream while the audio owns it.
    Recorder(std::vector<float>& heard, const bool& stuck) : heard_(heard), stuck_(stuck) {}
    void start() override {}
    void stop() override {}
    void discard() override {}
    bool playing() const override { return true; }
    // The same room is reported however much was pushed, so the mixer can deliver at each tick.
    int room() const override { return stuck_ ? 0 : 3276; }
    void push(std::span<const StereoSample> samples) override {
        for (const StereoSample& sample : samples) {
            // The left side is enough for comparing how loud the sounds are.
            heard_.push_back(sample.left);
        }
    }

private:
    std::vector<float>& heard_;
    const bool& stuck_;
};

TEST(Sounds, AreMixedAtTheUsersVolume) {
    Log log;
    // Any line in the log fails the test, so the unknown sound further down has to be passed over
    // in silence.
    log.add_sink([](LogLevel, const std::string& line) { ADD_FAILURE() << line; });
    Gen2Options options;
    std::vector<float> heard;
    bool stuck = false;
    Gen2LauncherAudio audio(options, log, [&] { return std::make_unique<Recorder>(heard, stuck); });
    // Forgets what was heard before, runs 60 ticks and returns the highest peak among the new
    // samples, or 0 if there were none.
    const auto loudest = [&] {
        heard.clear();
        for (int i = 0; i < 60; ++i) {
            audio.tick();
        }
        float peak = 0;
        for (const float sample : heard) {
            peak = std::max(peak, std::abs(sample));
        }
        return peak;
    };
    audio.play("error");
    EXPECT_EQ(loudest(), 0) << "the first request only opens the device";
    options.sfx_volume = 10;
    audio.play("error");
    const float full = loudest();
    EXPECT_GT(full, 0.1F);
    options.sfx_volume = 1;
    audio.play("error");
    // The volume goes from 10 to 1, so the peak falls to a tenth: from 0.5, for example, to 0.05.
    EXPECT_NEAR(loudest(), full / 10, 0.001F) << "20 decibels less";
    options.sfx_volume = 0;
    audio.play("error");
    audio.play("no such sound");
    EXPECT_EQ(loudest(), 0);

    options.sfx_volume = 10;
    // This round asks for one sound more than there are voices, the next for exactly as many.
    // Equal peaks show that the extra sound took the place of one "power" and was neither added to
    // the mix nor dropped.
    for (int i = 0; i < Gen2LauncherAudio::VOICES; ++i) {
        audio.play("power");
    }
    audio.play("hover");
    const float seven = loudest();
    for (int i = 0; i < Gen2LauncherAudio::VOICES - 1; ++i) {
        audio.play("power");
    }
    audio.play("hover");
    EXPECT_EQ(loudest(), seven) << "the seventh cuts the first";

    stuck = true;
    audio.play("power");
    // Runs 60 ticks while the stream has no room. The sound's time passes all the same, so nothing
    // of it may be left once the stream takes samples again.
    loudest();
    stuck = false;
    EXPECT_EQ(loudest(), 0) << "what could not be heard in time is not made up for";
}

TEST(IdlePanel, ShowsACartridgeAndWordsInTheLook) {
    const TemporaryFolder folder;
    const Picture light = idle_panel(folder.folders(), "light", {320, 288});
    const Picture dark = idle_panel(folder.folders(), "dark", {320, 288});
    // The corner shows the background, which has to differ between the two looks.
    EXPECT_NE(light.at(0, 0), dark.at(0, 0));
    // Walks down the middle column of the 320 wide picture and counts the rows whose colour
    // differs from the row above. A plain background gives 0.
    const auto changes_in = [&](int first, int last) {
        int changes = 0;
        for (int y = first + 1; y < last; ++y) {
            changes += light.at(160, y) != light.at(160, y - 1);
        }
        return changes;
    };
    // Compares rows 41 to 139 with the ones above them; more than 5 changes mean that something is
    // drawn there.
    EXPECT_GT(changes_in(40, 140), 5);
}

} // namespace
} // namespace tavrel
