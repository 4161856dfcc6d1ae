/*
 * Runs the field's weather frame by frame on a white map and checks what becomes of the colours,
 * sprites and sounds. Sky opens a weather and steps it between the palette's transfer and its
 * fade. A test then either calls appear(), which puts the weather up at once, or fades in from
 * black, and counts frames until a change or fade has ended. Smaller tests cover the colour
 * tables, the blending shares and the saved weather numbers that the weather builds on.
 */
#include "game/gen3/field/weather/field_weather.h"

#include <algorithm>

#include "game/gen3/field/weather/color_maps.h"
#include "game/gen3/field/weather/sprite_shares.h"
#include "tests/gen3_field/field_fixture.h"

namespace tavrel {
namespace {

using enum Gen3Weather;

// Packs one level from 0 to 31 into the three 5-bit channels of a colour; grey(31) is 0x7FFF.
constexpr int grey(int level) {
    return level | level << 5 | level << 10;
}
// 25 is what white becomes at light 3 with dark contrast, the light that rain and shade settle on
// here.
constexpr int WHITE = grey(31), DARKER = grey(25);

/// A map with a weather, stepped as a field steps it. Its colours are white, those of the weather's
/// sprites black.
struct Sky {
    explicit Sky(std::string_view edition, Gen3Weather weather)
        : field(edition, {under(weather)}), saved(field.events) {
        weather_ = Gen3FieldWeather::open(field.objects, saved);
        // Fills the background half only; the sprite colours start at 256.
        std::fill_n(palette().unfaded.begin(), 256, WHITE);
    }
    static TestFieldMap under(Gen3Weather weather) {
        TestFieldMap map = meadow();
        map.events.weather = weather;
        return map;
    }

    Gen3FieldWeather* operator->() { return weather_.get(); }
    Gen3Palette& palette() { return *field.objects.stage().palette; }
    // Reads what is shown, after weather and fade, not the colour that was loaded.
    int ground() { return palette().faded[1]; }

    Gen3Requests step() {
        palette().transfer();
        const Gen3Requests told = weather_->step();
        palette().update_fade();
        return told;
    }

    /// The frames until something holds.
    template <typename Condition>
    int until(Condition condition) {
        int frames = 0;
        // Steps before it asks, so the result is at least 1 even if the condition held already. A
        // result of 3000 can mean that it never did.
        do {
            step();
            ++frames;
        } while (!condition() && frames < 3000);
        return frames;
    }

    int all() { return static_cast<int>(weather_->sprites().size()); }

    TestField field;
    Gen3SavedWeather saved;

private:
    std::shared_ptr<Gen3FieldWeather> weather_;
};

constexpr int number_of(Gen3Weather weather) {
    return static_cast<int>(weather);
}

TEST(Gen3ColorMaps, DarkenAndBrighten) {
    using Kind = Gen3ColorMaps::Kind;
    const Gen3ColorMaps maps(nullptr, Gen3Group::FP);
    struct Case {
        Kind kind;
        int light;
        std::array<int, 5> shown; ///< of the levels 0, 11, 12, 16 and 31
    };
    constexpr int LEVELS[] = {0, 11, 12, 16, 31};
    // The three levels 11, 12 and 16 show where a table bends: at light 19, 11 stays near itself
    // while 12 already jumps to 31. Kind NONE ignores the light.
    const Case cases[] = {
        {Kind::DARK_CONTRAST, 1, {0, 10, 11, 15, 29}},
        {Kind::DARK_CONTRAST, 3, {0, 8, 9, 13, 25}},
        {Kind::DARK_CONTRAST, 4, {0, 9, 11, 14, 25}},
        {Kind::DARK_CONTRAST, 19, {1, 10, 31, 31, 31}},
        {Kind::CONTRAST, 3, {0, 11, 12, 16, 31}},
        {Kind::CONTRAST, 4, {0, 11, 13, 16, 31}},
        {Kind::CONTRAST, 19, {1, 12, 31, 31, 31}},
        {Kind::NONE, 19, {0, 11, 12, 16, 31}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.light);
        for (std::size_t i = 0; i < c.shown.size(); ++i) {
            EXPECT_EQ(maps.lit(grey(LEVELS[i]), c.light, c.kind), grey(c.shown[i]));
        }
    }
    // The index takes the upper four bits of each channel: 31 gives 15 three times, or 4095. 1057
    // is grey(1), whose only bits are the lowest ones, so it gives 0.
    EXPECT_EQ(Gen3ColorMaps::heat_index(WHITE), 4095);
    EXPECT_EQ(Gen3ColorMaps::heat_index(1057), 0);
}

TEST(Gen3SpriteShares, MoveByTurns) {
    struct Case {
        Gen3SpriteShares::Shares from, to;
        int delay, frames;
    };
    // The two shares move by one in turns, the sprite's first, and each move takes delay + 1
    // frames. From 0 to 12 the sprite needs 12 turns with 11 between them, 23 in all: 46 frames at
    // delay 1 and 207 at delay 8. With both going 16 far, the last move belongs to the other
    // share, which makes 32.
    const Case cases[] = {{{0, 16}, {12, 8}, 1, 46},
                          {{0, 16}, {16, 0}, 0, 32},
                          {{0, 16}, {4, 16}, 0, 7},
                          {{0, 16}, {12, 8}, 8, 207}};
    for (const Case& c : cases) {
        Gen3SpriteShares shares;
        shares.set(c.from);
        shares.approach(c.to, c.delay);
        // Starts at 1 because the step that reports the end is not counted by the loop.
        int frames = 1;
        while (!shares.step() && frames < 1000) {
            ++frames;
        }
        EXPECT_EQ(frames, c.frames);
        // The sprite's share is in the low byte, the one behind it in the next.
        EXPECT_EQ(shares.word(), c.to.sprite | c.to.behind << 8);
    }
}

TEST(Gen3SavedWeather, KnowsWhatNumbersMean) {
    struct Case {
        std::string_view edition;
        int number, stage;
        Gen3Weather meant;
    };
    // What a number means can depend on the edition, as 15 does, and on the stage of the days, as
    // 21 does. A number too large for a byte, 256 + 20, must still name a weather.
    const Case cases[] = {{"falvik", 13, 0, DOWNPOUR},  {"falvik", 15, 0, NONE},
                          {"thessol", 15, 0, ABNORMAL}, {"falvik", 16, 0, NONE},
                          {"falvik", 22, 0, NONE},      {"falvik", 256 + 20, 2, RAIN_THUNDERSTORM},
                          {"falvik", 21, 2, RAIN},      {"falvik", 21, 3, SUNNY}};
    for (const Case& c : cases) {
        SCOPED_TRACE(c.number);
        const auto events = std::make_shared<Gen3EventData>(c.edition);
        Gen3SavedWeather weather(events);
        // Four days more than the stage must change nothing, as the stages repeat: 6 days count as
        // stage 2. The days have to pass before set(), which looks the number up.
        weather.pass_days(c.stage + 4);
        weather.set(c.number);
        EXPECT_EQ(weather.saved(), c.meant);
    }
}

TEST(Gen3SavedWeather, CountsWhenItBeginsToRain) {
    const auto events = std::make_shared<Gen3EventData>("falvik");
    Gen3SavedWeather weather(events);
    for (const Gen3Weather next : {RAIN, RAIN, DOWNPOUR, RAIN_THUNDERSTORM}) {
        weather.set(number_of(next));
    }
    // Four settings of rainy weather add only 2, so setting one does not count by itself.
    EXPECT_EQ(events->stat(40), 2);
}

TEST(Gen3FieldWeather, GrowsDarkStepByStep) {
    Sky sky("falvik", SUNNY);
    sky->appear();
    sky->set(number_of(RAIN));
    EXPECT_TRUE(sky->is_changing());
    std::vector<int> changes;
    for (int frame = 1, before = sky.ground(); frame <= 100; ++frame) {
        sky.step();
        // Puts the new colour into `before` and compares the old one with it, so a frame is noted
        // only when the ground has changed.
        if (std::exchange(before, sky.ground()) != sky.ground()) {
            changes.push_back(frame);
        }
    }
    // One step of light every 20 frames, three steps in all, which takes white from 31 down to 25.
    EXPECT_EQ(changes, (std::vector{20, 40, 60}));
    EXPECT_EQ(sky.ground(), DARKER);
    EXPECT_EQ(sky.palette().faded[14 * 16], WHITE) << "windows stay bright";
}

TEST(Gen3FieldWeather, EachOneTakesItsTimeToGo) {
    struct Case {
        Gen3Weather weather;
        int sprites, frames; ///< until the next weather reigns
    };
    // Weathers with nothing to clear away need the single frame that until() always takes. Snow
    // takes longest, 16 sprites at 37 frames each, or 592 frames.
    const Case cases[] = {
        {NONE, 0, 1},         {SUNNY_CLOUDS, 3, 48},  {FOG_HORIZONTAL, 20, 95},
        {UNDERWATER, 20, 31}, {FOG_DIAGONAL, 20, 49}, {VOLCANIC_ASH, 20, 66},
        {SANDSTORM, 25, 35},  {SNOW, 16, 16 * 37},    {RAIN, 24, 10 * 9 + 1},
        {DROUGHT, 0, 1},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(number_of(c.weather));
        Sky sky("falvik", c.weather);
        sky->appear();
        EXPECT_EQ(sky.all(), c.sprites);
        sky->set(number_of(SUNNY));
        EXPECT_EQ(sky.until([&] { return !sky->is_changing(); }), c.frames);
        // The old weather must have removed its last sprite by the time the change counts as done.
        EXPECT_EQ(sky.all(), 0);
    }
}

/// How white looks on its way out of the dark, sixteenth by sixteenth.
TEST(Gen3FieldWeather, FadesInByItself) {
    Sky sky("falvik", RAIN);
    // The screen has to be black before the fade begins, since the weather brings the colours up
    // from there itself.
    sky.palette().faded.fill(0);
    sky->fade_screen(Gen3ScreenFade::FROM_BLACK);
    // Sprite palettes follow the 256 background colours, so slot 14 begins at 256 + 224 = 480.
    constexpr int SLOT = 14, FIRST = 256 + 16 * SLOT;
    const Bytes white(32, 0xFF);
    sky.palette().load(white, FIRST);
    sky->update_sprite_palette(SLOT);
    EXPECT_EQ(sky.palette().faded[FIRST], 0) << "what is loaded meanwhile stays dark as well";

    sky.step(); // all is put up
    EXPECT_EQ(sky.all(), 24) << "it has been raining for long";
    EXPECT_EQ(sky.ground(), 0);
    for (int frame = 1; frame <= 16; ++frame) {
        EXPECT_TRUE(sky->fades_in());
        sky.step();
        // White heads straight for the rain's level 25, not for 31 first. The shift rounds down:
        // in frame 1, -25 * 15 is -375, which gives -24 and so level 1; in frame 16 nothing is
        // taken off and 25 is reached.
        EXPECT_EQ(sky.ground(), grey(25 + (-25 * (16 - frame) >> 4))) << frame;
    }
    EXPECT_FALSE(sky->fades_in());
}

TEST(Gen3FieldWeather, EveryFadeComesToAnEnd) {
    for (const std::string_view edition : {"falvik", "hadrune", "thessol"}) {
        for (int number = 0; number <= number_of(ABNORMAL); ++number) {
            SCOPED_TRACE(std::string(edition) + " " + std::to_string(number));
            Sky sky(edition, static_cast<Gen3Weather>(number));
            sky->appear();
            const int before = sky.ground();
            sky->fade_screen(Gen3ScreenFade::TO_BLACK);
            sky.until([&] { return !sky.palette().fade_active(); });
            EXPECT_EQ(sky.ground(), 0);
            sky->fade_screen(Gen3ScreenFade::FROM_BLACK);
            // until() gives up at 3000 frames, so the bound also catches a fade that never ends.
            EXPECT_LT(sky.until([&] { return !sky->fades_in(); }), 40);
            EXPECT_NE(sky.ground(), 0);
            // Guards the checks above: a ground that was black from the start would prove nothing
            // about the fade.
            EXPECT_NE(before, 0);

            sky->set(number_of(SUNNY));
            EXPECT_LT(sky.until([&] { return !sky->is_changing(); }), 1000);
        }
    }
}

TEST(Gen3FieldWeather, ChangesUnseenInTheDark) {
    Sky sky("falvik", SUNNY);
    sky->appear();
    sky->fade_screen(Gen3ScreenFade::TO_BLACK);
    sky->set(number_of(RAIN));
    sky.until([&] { return !sky.palette().fade_active(); });
    // In the dark nothing needs to be shown step by step, so the change is over by the time the
    // screen is black.
    EXPECT_FALSE(sky->is_changing());
    for (int frame = 0; frame < 100; ++frame) {
        sky.step();
        // The new weather must not write its colours to the screen while it is black.
        ASSERT_EQ(sky.ground(), 0) << frame;
    }
    sky->fade_screen(Gen3ScreenFade::FROM_BLACK);
    sky.until([&] { return !sky->fades_in(); });
    EXPECT_EQ(sky.ground(), DARKER);
}

TEST(Gen3FieldWeather, GetsDarkFromWhateverLightIsSeen) {
    Sky sky("thessol", RAIN);
    sky->appear();
    sky->set(number_of(SUNNY));
    sky.until([&] { return !sky->is_changing(); });
    sky->fade_screen(Gen3ScreenFade::TO_BLACK);
    // The change is over while the ground is still at the rain's light. The first difference seen
    // must come from the fade, not from the light rising once more. Comparing packed greys works
    // because a higher level gives a higher number.
    sky.until([&] { return sky.ground() != DARKER; });
    EXPECT_LT(sky.ground(), DARKER) << "before the sun is out";
}

TEST(Gen3FieldWeather, ComesOutOfTheDarkBeforeItChanges) {
    Sky sky("thessol", DROUGHT);
    sky->fade_screen(Gen3ScreenFade::FROM_BLACK);
    sky.step();
    sky->set(number_of(DOWNPOUR));
    // The new weather is asked for during the fade, which still runs its 16 frames in the old one;
    // only the step after that makes the change.
    EXPECT_EQ(sky.until([&] { return !sky->fades_in(); }), 16);
    EXPECT_TRUE(sky->is_changing());
    sky.step();
    EXPECT_FALSE(sky->is_changing());
}

TEST(Gen3FieldWeather, LeavesTheColoursToWhoeverWantsThem) {
    Sky sky("thessol", SHADE);
    sky->appear();
    sky.palette().faded.fill(0);
    sky->apply_to_palette(3);
    // Applying the weather touches the named palette alone, so the next one stays black.
    EXPECT_EQ(sky.palette().faded[3 * 16], DARKER);
    EXPECT_EQ(sky.palette().faded[4 * 16], 0);

    // While the palette belongs to a fade out, the change is put off; setting it idle lets the
    // next step finish it.
    sky->set_screen_fade_out();
    sky->set(number_of(SUNNY));
    sky.step();
    EXPECT_TRUE(sky->is_changing()) << "not in the dark";
    sky->set_pal_state_idle();
    sky.step();
    EXPECT_FALSE(sky->is_changing());
}

TEST(Gen3FieldWeather, FogLeavesNobodyPale) {
    Sky sky("falvik", FOG_HORIZONTAL);
    sky->appear();
    constexpr int SLOT = 6, COAT = Gen3Palette::OBJ_OFFSET + SLOT * Gen3Palette::PALETTE_COLORS;
    sky.palette().unfaded[COAT] = 0;
    sky->update_sprite_palette(SLOT);
    // The coat itself is black, so any colour seen on it is the fog's tint, which must be gone
    // when the fog is.
    EXPECT_NE(sky.palette().faded[COAT], 0) << "who comes into the fog";
    sky->set(number_of(SUNNY));
    sky.until([&] { return !sky->is_changing(); });
    EXPECT_EQ(sky.palette().faded[COAT], 0);
}

TEST(Gen3FieldWeather, HeatRisesAndFlickers) {
    struct Case {
        std::string_view edition;
        int frames; ///< until it is hottest
    };
    for (const Case& c : {Case{"falvik", 45}, Case{"thessol", 40}}) {
        SCOPED_TRACE(c.edition);
        Sky sky(c.edition, SUNNY);
        sky->appear();
        sky->set(number_of(DROUGHT));
        sky.until([&] { return !sky->is_changing(); });
        std::vector<int> looks;
        int hottest = 0;
        for (int frame = 1; frame <= 200; ++frame) {
            sky.step();
            if (looks.empty() || looks.back() != sky.ground()) {
                looks.push_back(sky.ground());
                // The seventh different look is the hottest. The test counts looks and not frames,
                // since the editions get there at different speeds; more than ten looks show that
                // the light goes on changing afterwards.
                hottest = looks.size() == 7 ? frame : hottest;
            }
        }
        EXPECT_GT(looks.size(), 10U);
        EXPECT_EQ(hottest, c.frames);
    }
}

TEST(Gen3FieldWeather, RainStaysFromOneKindToTheNext) {
    Sky sky("falvik", RAIN);
    sky->appear();
    sky->set(number_of(DOWNPOUR));
    sky.step();
    // One kind of rain takes over the other's sprites, so no light has to change and no drop has
    // to go first.
    EXPECT_FALSE(sky->is_changing());
    EXPECT_EQ(sky.all(), 24);
}

TEST(Gen3FieldWeather, ThunderWaitsForOtherSounds) {
    Sky sky("falvik", RAIN_THUNDERSTORM);
    sky->appear();
    bool playing = true;
    int asked = 0;
    // Tells the weather whether another sound is playing. It refers to the locals, so the test can
    // end that sound between two steps.
    sky->ask_for_sounds([&] {
        ++asked;
        return playing;
    });
    sky.until([&] { return asked > 0; });
    const std::uint32_t chance = sky.field.events->random.value;
    EXPECT_TRUE(sky.step().empty());
    playing = false;
    const Gen3Requests told = sky.step();
    ASSERT_EQ(told.size(), 1U);
    EXPECT_NE(sky.field.events->random.value, chance);
    // The choice is drawn in the step that plays it: the upper 16 bits of the random value pick
    // "thunder2" when even and "thunder" when odd. A value of 0x00030000 gives 3, so "thunder".
    EXPECT_EQ(told[0].name,
              (sky.field.events->random.value >> 16) % 2 == 0 ? "thunder2" : "thunder");
}

TEST(Gen3FieldWeather, ThessolAlternates) {
    Sky sky("thessol", ABNORMAL);
    sky->appear();
    EXPECT_EQ(sky->current(), DOWNPOUR);
    EXPECT_EQ(sky.until([&] { return sky->is_changing(); }), 601);
    sky.until([&] { return !sky->is_changing(); });
    EXPECT_EQ(sky->current(), DROUGHT);

    // Opens the weather again on the same saved state, as a new map would; the turn it has reached
    // must be kept there and not in the weather object.
    Gen3FieldWeather::open(sky.field.objects, sky.saved);
    EXPECT_EQ(sky.saved.shown(), DROUGHT) << "a warp does not begin it anew";
}

TEST(Gen3FieldWeather, MakesDoWithTheSlotsThatAreFree) {
    Sky sky("falvik", SNOW);
    for (int slot = 0; slot < 40; ++slot) {
        auto picture = std::make_shared<Gen3PictureSprite>();
        // Each picture is listed before the next slot is asked for, so that its own counts as
        // taken.
        picture->sprite_slot = sky.field.objects.sprites().effect_slot();
        sky.field.objects.sprites().pics.push_back(picture);
    }
    sky->appear();
    EXPECT_EQ(sky.all(), 6);
    sky.field.objects.sprites().pics.clear();
    sky.until([&] { return sky.all() == 16; });
    EXPECT_EQ(sky.all(), 16) << "the others come when there is room";
}

TEST(Gen3FieldWeather, BubblesRise) {
    Sky sky("falvik", UNDERWATER_BUBBLES);
    sky->fade_screen(Gen3ScreenFade::FROM_BLACK);
    sky.step();
    // 20 sprites of the water and the first bubble.
    EXPECT_EQ(sky.all(), 20 + 1);
    sky.until([&] { return sky.all() == 22; });
    // The first bubble is 85 frames old when the second appears and lives for 120, so 35 frames
    // later one is left.
    EXPECT_EQ(sky.until([&] { return sky.all() == 21; }), 120 - 85) << "it has lived so long";
}

} // namespace
} // namespace tavrel
