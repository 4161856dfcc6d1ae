/*
 * Checks the rules of play: a mode that sets all quirks at once, exceptions to it, and a challenge
 * that makes trainers harder. The rules keep the chosen mode and store an exception only where a
 * quirk differs from it. mode() gives the chosen mode, while mode_of() names the one that the
 * quirks add up to, or "custom". ActiveRules hands on the quirks of whichever rules object is
 * installed.
 */
#include "game/options/rules.h"

#include <gtest/gtest.h>

#include "game/core/json.h"

namespace tavrel {
namespace {

TEST(Rules, StoreOnlyWhatDiffersFromTheMode) {
    Gen2Rules rules;
    EXPECT_EQ(rules.to_dict(),
              (Record{{"mode", "current"}, {"challenge", "vanilla"}, {"flags", Record{}}}));
    EXPECT_TRUE(rules.reproduces(Quirk::METAL_POWDER_OVERFLOW));
    EXPECT_FALSE(rules.reproduces(Quirk::BELLY_DRUM_BOOSTS_BELOW_HALF_HP));

    // The chosen mode stays current and the quirk is stored as an exception to it. Current without
    // this quirk is the same as qol, so mode_of() says qol.
    rules.set_flag(Quirk::METAL_POWDER_OVERFLOW, false);
    EXPECT_EQ(rules.mode_of(), "qol");
    EXPECT_EQ(record_of(rules.to_dict(), "flags"), (Record{{"metal_powder_overflow", false}}));
    // Setting the quirk back to the mode's own value removes the exception instead of storing
    // true.
    rules.set_flag("metal_powder_overflow", true);
    EXPECT_EQ(rules.mode_of(), "current");
    EXPECT_TRUE(record_of(rules.to_dict(), "flags").empty());

    EXPECT_FALSE(rules.set_flag("no_such_flag", true));
    rules.set_mode("vanilla");
    EXPECT_FALSE(rules.reproduces("no_such_flag"));
}

// An exception lasts until a mode is chosen that agrees with it; then it is dropped and does not
// return with a later mode.
TEST(Rules, AQuirkSetApartOutlivesAChangeOfMode) {
    Gen2Rules rules;
    rules.set_flag(Quirk::BELLY_DRUM_BOOSTS_BELOW_HALF_HP, true);
    rules.set_mode("vanilla");
    EXPECT_TRUE(record_of(rules.to_dict(), "flags").empty()) << "the mode has it on by itself";
    rules.set_flag(Quirk::SHORT_HP_BAR_NUMBER_OFF_BY_ONE, false);
    // Current has this quirk off as well, so the exception ends here, and vanilla turns the quirk
    // on again.
    rules.set_mode("current");
    rules.set_mode("vanilla");
    EXPECT_TRUE(rules.reproduces(Quirk::SHORT_HP_BAR_NUMBER_OFF_BY_ONE));
    EXPECT_EQ(rules.mode_of(), "vanilla");
}

TEST(Rules, ReadWhateverIsStored) {
    struct Case {
        const char* stored;
        const char* mode;
        const char* reads_as;
        const char* challenge;
    };
    // Anything that is not a known mode or challenge falls back to current or vanilla, and case
    // matters: "Hard" is not "hard". The flags are still applied to the mode fallen back to, which
    // is why "custom" with one quirk off reads as qol.
    const Case cases[] = {
        {"7", "current", "current", "vanilla"},
        {R"({"mode": "custom", "challenge": "hard", "flags": {"metal_powder_overflow": false}})",
         "current", "qol", "hard"},
        {R"({"mode": "qol", "challenge": "Hard", "flags": {"belly_drum_boosts_below_half_hp": true,
             "other": true}})",
         "qol", "custom", "vanilla"},
        {R"({"mode": ["vanilla"], "flags": [1]})", "current", "current", "vanilla"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.stored);
        const Gen2Rules rules = Gen2Rules::parse(*parse_json(c.stored));
        EXPECT_EQ(rules.mode(), c.mode);
        EXPECT_EQ(rules.mode_of(), c.reads_as);
        EXPECT_EQ(rules.challenge(), c.challenge);
        EXPECT_TRUE(rules.matches(Gen2Rules::parse(Value(rules.to_dict()))));
    }
}

TEST(Rules, TheHardChallengeRaisesTrainers) {
    Gen2Rules hard;
    ASSERT_TRUE(hard.set_challenge("hard"));
    const Gen2Rules plain;
    // Raised by 15% and rounded down, but by one level at least and to 100 at most: 5 gives 5.75
    // and so 6, 50 gives 57.5 and so 57, 87 gives 100.05 and so 100. Levels of zero or less stay
    // as they are.
    const int levels[][2] = {{-3, -3}, {0, 0},   {1, 2},   {5, 6},    {10, 11},
                             {20, 23}, {50, 57}, {66, 75}, {87, 100}, {100, 100}};
    for (const auto& [imported, raised] : levels) {
        EXPECT_EQ(hard.trainer_level(imported), raised);
        EXPECT_EQ(plain.trainer_level(imported), imported);
    }
    // Hard sets all ten low bits whatever was imported. The plain rules keep only those ten, so
    // 0x1403 becomes 0x0003.
    EXPECT_EQ(hard.ai_move_weights(0), 1023);
    EXPECT_EQ(plain.ai_move_weights(0x1403), 0x0003);
    EXPECT_EQ(hard.ai_item_switch(0xFF), 0x71);
    EXPECT_EQ(plain.ai_item_switch(0xFF), 0x77);
    EXPECT_EQ(hard.gen1_ai_layers({2}), (std::vector{1, 2, 3}));
    EXPECT_EQ(int_of(hard.trainer_stat_exp(), "special"), 65535);
    EXPECT_TRUE(plain.trainer_stat_exp().empty());
    EXPECT_EQ(Gen2Rules::challenge_detail("hard", 1),
              "Every trainer scores with all three of the game's own AI layers and brings a party "
              "15% higher with perfect DVs and full stat experience.");
}

TEST(Rules, ThoseInForceFollowTheInstalledObject) {
    ActiveRules active;
    EXPECT_TRUE(active.hardware(Quirk::METAL_POWDER_OVERFLOW));
    const auto rules = std::make_shared<Gen2Rules>();
    active.install(rules);
    // Changed after it was installed: the object is shared, so no second install is needed.
    rules->set_mode("qol");
    EXPECT_FALSE(active.hardware(Quirk::METAL_POWDER_OVERFLOW));
}

} // namespace
} // namespace tavrel
