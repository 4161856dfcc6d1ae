/*
 * Composes the country's sounds and asks for the voices of creatures, first of two made up by hand
 * to compare sizes, then of those in the kit to see that their shifted pitches stay in range.
 */
#include "cartridge_kit/sound/creature_voice.h"

#include <gtest/gtest.h>

#include "cartridge_kit/gen2/gen2_kit.h"

namespace tavrel {
namespace {

constexpr int CRIES = 68, TOP = 2048;

TEST(CreatureVoice, SmallOnesAreHigherAndQuicker) {
    const CountrySounds sounds = CountrySounds::compose();
    Creature mouse, bear;
    mouse.cry = bear.cry = "growl";
    mouse.inches = 8;
    bear.feet = 7;
    const CreatureVoice small = voice_of(mouse, sounds, CRIES),
                        large = voice_of(bear, sounds, CRIES);
    EXPECT_EQ(small.cry, large.cry);
    EXPECT_GT(small.pitch, large.pitch);
    EXPECT_LT(small.length, large.length);
    mouse.cry = "yodel";
    // A cry that the sounds do not have is told by -1, not by a failure.
    EXPECT_EQ(voice_of(mouse, sounds, CRIES).cry, -1);
}

/// The chip would begin again at the other end.
TEST(CreatureVoice, NobodyLeavesTheRangeOfTheChip) {
    const CountrySounds sounds = CountrySounds::compose();
    Gen2Kit kit("quenloe");
    for (const Creature& creature : read_creatures(kit)) {
        for (const CreatureVoice& voice :
             {voice_of(creature, sounds, CRIES), first_voice_of(creature, sounds)}) {
            // Must hold before the lookup below, which needs a cry that exists.
            ASSERT_GE(voice.cry, 0) << creature.name;
            const ComposedSound& cry = sounds.cries.at(sounds.cry_numbers.name_of(voice.cry));
            EXPECT_GE(cry.lowest + voice.pitch, 0) << creature.name;
            // TOP itself is outside: a highest tone of 2000 may be raised by 47, to 2047, but not
            // by 48.
            EXPECT_LT(cry.highest + voice.pitch, TOP) << creature.name;
        }
    }
}

} // namespace
} // namespace tavrel
